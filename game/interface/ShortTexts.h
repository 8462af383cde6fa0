#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "engine/math/Math.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class InGameUILoader;
class RectTransform;
class TextSize;
class Typewriter;
class UITweener;

// The message banner of the gameplay screen: slides in, types its text, and goes when its time is over or it is told to.
// One thing is read at a time: a new message waits until the one before has been read, and only the newest one does. While a
// large title, a popup or a window is read the banner waits, also in the middle of its own time.
class MagaerKomunikatow : public Component {
public:
    static inline Ref<MagaerKomunikatow> instance;

    Ref<TextSize> TextSizeSkr;
    Ref<UITweener> UITweenerSkr;
    Ref<RectTransform> row;   // it moves in this one, which lies higher while nothing else stands at the top

    void WyswietlKomunikat(const std::string& Komunikat);
    // WylaczPo: s of game time, but never less than it takes to read. It goes, or never comes, once it no longer `holds`.
    void WyswietlKomunikat(const std::string& Komunikat, float WylaczPo, std::function<bool()> holds = {});
    void WyswietlTermin(const std::string& term);   // stays until it is told to go, in the player's language
    void Warn(const std::string& text, float seconds, std::function<bool()> holds = {});   // can't wait until something else has been read
    void TellAfterFight(const std::string& text, std::function<bool()> holds = {});   // each of these is told, one after the other
    void Served();     // what was said is done: it goes as soon as it has been read
    void Schowaj();    // at once
    void ForgetPlace();   // another place begins: only what was to be told after the fight is still of use there
    bool Shown() const;
    bool HasWaiting() const { return !next.text.empty(); }

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void Update();

private:
    struct Message {
        std::string text;
        float seconds = 0;
        std::function<bool()> holds;
        bool afterFight = false;
        bool Holds() const { return !holds || holds(); }
    };
    void Show(const Message& message);
    void Hide();
    void KeepFind();        // he hasn't read yet what he found
    void ShowWaiting();
    float Raised();         // canvas units
    void SayAgain();
    Message now, next;
    std::deque<Message> afterFight;
    float calmFor = 0;          // s
    float stillFor = 0;         // real s that the game has stood still
    float remains = Infinity;   // s, of the present one
    float unread = 0;           // s until one has had the time to read it
    bool below = false;         // it would hide what it speaks of
    std::string saidTerm, saidText;
};

// What messages don't cover: they go to the bottom. A thing in the world counts only in flight; on foot he stands and digs there.
class MessagesKeepOff : public Component {
public:
    static bool AnyBehind(const Rect& message);   // pixels

    void OnEnable() { shown.push_back(this); }
    void OnDisable() { std::erase(shown, this); }

private:
    static inline std::vector<Ref<MessagesKeepOff>> shown;
};

// A short text at the top, in the middle or at the bottom of the screen. It goes by itself after three seconds, or when one
// has had the time to read it.
class UI_ShortInfo : public Component {
public:
    static inline Ref<UI_ShortInfo> instance;

    Ref<TextSize> OpisTextSizeUp, OpisTextSizeMiddle, OpisTextSizeDown;
    Ref<InGameUILoader> MyLoader;

    void SetOpisTextSizeUp(const std::string& textT, bool Animuj);   // Animuj: typed out
    void SetOpisTextSizeMiddle(const std::string& textT, bool Animuj);
    void SetOpisTextSizeDown(const std::string& textT, bool Animuj);
    void Usun();

    void OnCreate();

private:
    void ShowArea(const Ref<TextSize>& area, const std::string& text, bool typed);
    Routine RemoveLater();
    float readIn = 0;   // s, the longest of its texts
};
