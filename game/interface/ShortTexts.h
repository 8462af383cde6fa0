#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/math/Math.h"
#include "engine/object/Component.h"

class InGameUILoader;
class RectTransform;
class TextSize;
class Typewriter;
class UITweener;

// The message banner of the gameplay screen: pops up, types its text, and goes when its time is over or it is told to.
// One thing is read at a time: a new message waits until the one before has been read, and only the newest one does. While a
// large title, a popup or a window is read the banner waits, also in the middle of its own time, and while he fights on a trip
// or lies there beaten. What he is told there on foot goes as soon as he sits in the lander.
class MagaerKomunikatow : public Component {
public:
    static inline Ref<MagaerKomunikatow> instance;

    Ref<TextSize> TextSizeSkr;
    Ref<UITweener> UITweenerSkr;
    Ref<RectTransform> row;   // it stands in this one

    void WyswietlKomunikat(const std::string& Komunikat);
    // WylaczPo: s of game time, but never less than it takes to read. It goes, or never comes, once it no longer `holds`.
    // `shown`: called once he sees it begin.
    void WyswietlKomunikat(const std::string& Komunikat, float WylaczPo, std::function<bool()> holds = {}, std::function<void()> shown = {});
    // Fits only where he is now: on a trip it waits no longer than a glance at one that doesn't.
    void TellHere(const std::string& text, float seconds, std::function<bool()> holds, std::function<void()> shown);
    // What he wonders about at this moment. What he reads comes back after it, if it can wait; else false: he doesn't see it yet.
    bool Answer(const std::string& text, float seconds, std::function<bool()> holds);
    void WyswietlTermin(const std::string& term);   // stays until it is told to go, in the player's language
    void Warn(const std::string& text, float seconds, std::function<bool()> holds = {});   // can't wait until something else has been read
    // Aboard, once it is calm and he is sent nowhere; each of these is told, one after the other, and once.
    void TellAtHome(const std::string& text, std::function<bool()> holds = {}, std::function<void()> shown = {});
    bool HasNews() const { return !atHome.empty(); }   // of that kind
    void Served();     // what was said is done: it goes as soon as it has been read
    void Schowaj();    // at once
    void ForgetPlace();   // another place begins: only what is told at home is still of use there
    bool Shown() const;
    static bool HeFights();   // on a trip, or sees an enemy come; what can wait is told after it
    void KeepQuiet();         // so does a fight in which he may not see his enemy just now; each frame anew
    bool HasWaiting(bool here = false) const { return next.KeepsOut(here) || interrupted.KeepsOut(here); }   // here: that would keep out one told here
    bool Says(const char* term) const;
    bool IsBeingRead() const { return Shown() && unread > 0; }
    bool IsBeingRead(const char* term) const { return IsBeingRead() && Says(term); }
    bool SendsHim() const { return IsBeingRead() && !now.atHome && !now.urgent; }   // somewhere, and he hasn't read it all

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void Update();

private:
    struct Message {
        std::string text;
        float seconds = 0;
        std::function<bool()> holds;
        std::function<void()> shown;
        float unread = 0;   // s, of one that comes back
        bool atHome = false, urgent = false, here = false, typed = false;   // typed: he has seen it begin
        bool onFoot = false;                                                // told to who walks about on a trip
        bool Holds() const;
        bool KeepsOut(bool another) const { return !text.empty() && (here || !another) && Holds(); }
    };
    void Tell(Message message);
    void Show(const Message& message);
    void LookForEnemies();
    bool IsCalm() const;
    bool GivesWay() const;  // the present one, to the next
    void Hide();
    void Postpone();        // what he reads comes back later
    void KeepFind();        // he has hardly seen what he found
    void ShowWaiting();
    Vector2 Room(float gap = 10) const;    // pixels that it takes; gap: canvas units around it
    Vector2 InRow(Vector2 pixels) const;   // canvas units from the middle of the top
    void FindPlace(bool anew);             // or as near as it can be to where it is
    void MakeWay();
    bool AnotherSpeaks() const;
    void SayAgain();
    Message now, interrupted, next;   // the second one comes back first
    std::deque<Message> atHome;
    float calmFor = 0;          // s
    double foughtAt = -Infinity, lookedAt = -Infinity;   // game time
    float stillFor = 0;         // s of real time that the game has stood still
    float remains = Infinity;   // s, of the present one
    float unread = 0;           // s until one has had the time to read it
    float widest = 0;           // canvas units that its lines may take
    Vector2 place, speed;       // pixels, of its middle; canvas units per s
    float hidesFor = 0;         // s that an enemy has been below it
    bool madeWay = false;
    std::string saidTerm, saidText;
};

// A short text at the top, in the middle or at the bottom of the screen. It goes by itself after three seconds.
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
};
