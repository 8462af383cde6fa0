#pragma once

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
// While a large title or a popup at the top is read it waits, also in the middle of its own time.
class MagaerKomunikatow : public Component {
public:
    static inline Ref<MagaerKomunikatow> instance;

    Ref<TextSize> TextSizeSkr;
    Ref<UITweener> UITweenerSkr;
    Ref<RectTransform> row;   // it moves in this one, which lies higher while nothing else stands at the top

    void WyswietlKomunikat(const std::string& Komunikat);
    void WyswietlKomunikat(const std::string& Komunikat, float WylaczPo);   // s of game time, unless a newer one came
    void WyswietlTermin(const std::string& term);   // stays until it is told to go, in the player's language
    void Schowaj();

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnDisable();
    void Update();

private:
    float Raised();         // canvas units
    void SayAgain();
    struct Message {
        std::string text;
        float seconds = 0;
    };
    Message next;               // waits for another
    float remains = Infinity;   // s, of the present one
    bool below = false;         // it would hide what it speaks of
    std::string saidTerm, saidText;
};

// A thing of which messages speak on a trip: they go further down rather than lie over it.
class MessagesKeepOff : public Component {
public:
    static bool AnyBehind(const Rect& message);   // pixels

    bool onlyInFlight = false;   // on foot he digs where the message would go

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
