#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/data/Map.h"
#include "engine/language/Language.h"
#include "engine/object/Component.h"
#include "game/hints/MagaerKomunikatow.h"

// What a player is told when he needs it: a term with a "hint" in content/terms/hints.json. Of two, the upper one goes first.
struct Hint {
    std::string name;      // not saved: the term, by which code tells it. With "/Gamepad" or "/Phone" behind it: what it says where he plays so
    std::string words;     // another term that says it; empty: its own
    std::string savedAs;   // where a saved game counts it; empty: the name with "Told" behind it
    int times = 3;         // he reads it at most, in one saved game; 0: whenever it is needed
    float seconds = 5;     // it stays, or as long as it takes to read
    float pause = 60;      // s until he may read it again
    Urgency urgency = Urgency::Help;
};

// Tells and shows the player what to do. Whoever sees that something would help him names the hint and says how long it holds;
// when he is free for it is decided here.
class Hints : public Component {
public:
    using Holds = std::function<bool()>;
    using Values = std::initializer_list<FormatValue>;   // for the places of the words
    static constexpr const char* ShuttleReady = "ShuttleReady";   // it can always wait

    static const std::vector<Hint>& All();
    // Once or as long as it is of use. Without `holds` it comes within seconds or not at all.
    static void Tell(const std::string& name, Holds holds = {}, Values values = {});
    static void Tell(const std::string& name, Holds holds, std::function<int()> first, std::function<int()> second);   // numbers that are counted as he reads them
    // The same, and arrows lead him there as long as it holds. One thing leads him at a time: the others wait.
    static void Lead(const std::string& name, std::vector<Ref<Object>> places, Holds holds, Values values = {});
    static void Learnt(const std::string& name);     // he has done it by himself, and needn't be told

    static bool Tells(const std::string& name);      // he reads it now
    static bool Knows(const std::string& name);      // he has read it often enough
    static bool LeadsHim(const std::string& but = "") { return instance && instance->leads && instance->leads->name != but; }   // somewhere now
    static bool HasMoreFor(const std::string& name);   // something that goes before it wants to lead him, now or soon
    static bool IsFreeFor(const std::string& name);  // and nothing else is in its way

    void OnCreate() { instance = this; }
    void Update();
    void OnDisable() { TakeArrowsAway(); }

private:
    struct Errand {
        const Hint* hint = nullptr;
        std::vector<Ref<Object>> places;
        Holds holds;
        std::string words;
    };
    static inline Ref<Hints> instance;
    const Errand* First();                  // of those that hold
    static bool IsBusy();                   // so that nobody may
    void Follow(const Errand& errand);
    void TakeArrowsAway();
    void Say(const Hint& hint, std::function<std::string()> words, Holds holds);

    std::vector<Errand> errands;
    const Hint *leads = nullptr, *next = nullptr;
    double nextSince = 0;   // game time
    std::vector<Ref<Object>> arrows;        // what they point at
    Map<std::string, double> quietUntil;    // game time, by name
};

// The term that tells it for what he plays with: "X" for keyboard and mouse, "X/Gamepad", "X/Phone".
std::string ForControls(const std::string& term);
