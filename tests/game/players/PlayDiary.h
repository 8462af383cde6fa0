#pragma once

#include <functional>
#include <map>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/object/Ref.h"

class KeenHands;
class Object;
class Pulki;

// What happens to somebody who plays: when each thing came first, how often it came, what each trip brought, and where he was
// stuck. Kinds are told by a word before the name: "built Kuchnia", "hit by Wasp", "fired Rifle", "perk Shield".
class PlayDiary {
public:
    PlayDiary();
    ~PlayDiary();
    PlayDiary(const PlayDiary&) = delete;

    void Watch(const KeenHands& hands);   // once a frame
    void Note(const std::string& what, float much = 1);
    std::string Line(int seed) const;     // all of it as one line of JSON

    std::map<std::string, float> first;   // minutes from the start of the game
    std::map<std::string, float> sum;
    std::vector<std::map<std::string, float>> visits;   // of each place: in which zone, how long, what he had more when he left, and what it cost him
    std::vector<std::map<std::string, float>> hours;    // at the end of each: coins in his purse, his area, how many his crew are
    std::vector<std::map<std::string, float>> bills;    // whatever he paid with coins, his own or the ship's: when, how much, how many there were
    std::vector<std::string> stuck;

private:
    struct Wallet {
        float coins = 0;
        bool pays = false;                // when last looked into
    };

    void WatchPlace();
    void WatchHits();
    void WatchTrays();
    void WatchPerks();
    void WatchPurse();
    void Bill(Wallet& wallet, float coins);
    void WatchShop();
    void WatchLevels();
    void WatchStuck(const KeenHands& hands);
    float Now() const;                    // minutes

    std::vector<std::function<void()>> forget;
    double start;
    float sinceLook = 0;
    std::string place;                    // the one he is at; none: aboard, or on the way
    float arrived = 0;
    std::map<std::string, float> brought; // when he came
    std::unordered_set<Ref<Object>> watched;     // who can be hit
    std::unordered_map<Ref<Pulki>, int> trays;   // what lay on each
    std::map<std::string, int> owned;     // of what can be bought
    std::string lastAttacker = "?";
    size_t perks = 0;
    Wallet purse, chest;
    bool trouble = false;                 // something burns or leaks aboard
    float waited = 0;                     // s for the same thing
    std::string lastWish;
    bool stuckHere = false, stuckAway = false;
};
