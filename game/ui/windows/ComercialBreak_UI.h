#pragma once

#include "engine/object/Component.h"
#include "engine/time/TimeScale.h"

class FeedbackPlayer;
class InGameUILoader;
class Label;
class Picture;

// A short countdown before an ad. Without an ad it just closes.
class ComercialBreak_UI : public Component {
public:
    static inline Ref<ComercialBreak_UI> instance;

    float JakDlugoOdliczaj = 3;           // s of real time
    float CzasOdliczania = 0;             // counted so far
    Ref<InGameUILoader> MyLoader;
    Ref<Label> TitleText;                 // the seconds left
    Ref<Picture> progressBar;             // full at the start
    Ref<FeedbackPlayer> FedbackOnSecond;
    bool StopOdliczanie = false;          // the countdown is held
    bool AnulujReklame = false;           // no ad at its end

    void ResetTime();
    void BtnWlaczOferte();                // to the store instead; it waits meanwhile
    void ExitScen();

    void OnCreate();
    void Start();
    void OnDestroy();

private:
    Routine CountDown();
    Routine Failsafe(float seconds);      // closes it when the ad never reports its end
    void NaOdliczanieComplete();
    void ShowTime();
    void OnFocusChanged(bool now) { focused = now; }
    int IleSekund = 0;                    // left
    bool focused = true;                  // the game's window
    TimeHold hold;
};
