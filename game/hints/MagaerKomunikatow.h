#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/common/Moment.h"

class BannerPlace;
class TextSize;
class UITweener;

enum class Urgency {
    News,      // can wait until he is aboard and nothing else wants him
    Help,      // for what he does now; a fight and whatever he reads go before it
    Warning    // at once
};

struct Message {
    std::function<std::string()> text;   // in the player's language
    float seconds = 5;                   // of game time, but never less than it takes to read; Infinity: until it is told to go
    Urgency urgency = Urgency::Help;
    std::function<bool()> holds;         // it goes, or never comes, once it doesn't
    std::function<void()> seen;          // called once he has had a glance at it
    std::string key;                     // a newer one takes the place of an older one with the same key
    int rank = 0;                        // of two that are as urgent, the lower one goes first
};

// The message banner of the gameplay screen: pops up, types its text, and goes when its time is over or it is told to.
// One thing is read at a time: the most urgent of what waits comes next. Hints (Hints.h) are told here, too.
class MagaerKomunikatow : public Component {
public:
    static inline Ref<MagaerKomunikatow> instance;

    Ref<TextSize> TextSizeSkr;
    Ref<UITweener> UITweenerSkr;
    Ref<BannerPlace> place;

    void WyswietlKomunikat(const std::string& Komunikat);                    // stays until it is told to go
    void WyswietlKomunikat(const std::string& Komunikat, float WylaczPo);    // s; the next one takes its place, if it still waits
    void WyswietlTermin(const std::string& term);                            // like the first one, in the player's language
    void Warn(const std::string& text, float seconds = 0, std::function<bool()> holds = {});   // at once
    void Schowaj();                                                          // what he reads, and what stays
    void Served();                                                           // what stays is done: it goes as soon as it has been read
    void Tell(Message message);
    void Unsay(const std::string& key);   // he need not read that any more, but for a glance at what he has just begun
    void ForgetPlace();   // another place begins: only news are still of use there

    bool Shown() const { return shown != 0; }
    bool IsBeingRead() const;                          // he needs more time for it
    bool Says(const std::string& key) const;           // now
    bool HasNews() const;                              // that he will read as soon as nothing leads him

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void Update();

private:
    struct Said : Message {
        int id = 0;
        std::optional<Moment::Does> during;        // what he did when it was said
        float readFor = 0;                         // s
        bool Stays() const { return seconds == Infinity; }
    };
    Said* Find(int id);
    const Said* Find(int id) const { return const_cast<MagaerKomunikatow*>(this)->Find(id); }
    int Next() const;
    void NoteWhen();           // for what has just been said
    bool HasJustCome(const Said& one) const;
    bool Fits(const Said& one) const;
    void Write(const Said& one, bool typed);
    void Leave();              // he reads something else, or fights
    void Hide();
    void SayAgain();           // in another language

    std::vector<Said> said;    // in the order in which it was
    int shown = 0, last = 0;   // ids; 0: none
    float shownFor = 0;        // s, this time
    float calmFor = 0;         // s that nothing has led him anywhere aboard
};
