#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

class KeenHands;

// What happens to somebody who plays: when each thing came first, how often it came, and where he was stuck.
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
    std::vector<std::string> stuck;

private:
    std::vector<std::function<void()>> forget;
    double start;
    float waited = 0;                     // s for the same thing
    std::string lastWish;
    bool stuckHere = false;
};
