#pragma once

#include "engine/object/Component.h"

class FeedbackPlayer;
class Label;
class ProgressBar;
class SpringPose;

// The clock of a visit to a planet: how long the air lasts. Towards its end the ground quakes; then the visit is over.
class UI_Tlen_Pasek : public Component {
public:
    static inline Ref<UI_Tlen_Pasek> Instance;

    Ref<FeedbackPlayer> FeedbackCraks;      // the ground cracks
    Ref<ProgressBar> progressBar;           // with the seconds that are left
    Ref<SpringPose> SpringEfektText;        // these seconds; jumps with each
    Ref<Object> KontKtorySektor, KontZegar; // what holds the next two
    Ref<Label> TextSektorCyfry, TextTime;   // the stage of how many; minutes and seconds
    float MaxCzas = 45, ObecnyCzas = 0;     // s of a full clock, s left
    bool RozwalPlanete = false;             // the ground quakes
    bool Pauzuj = false;                    // it stands still: he is dead

    void WlaczOdliczanie();                 // from the full clock on; not on a mining planet
    void Wylacz();
    void WczesniejszeRozwalniePlanety();    // the end comes early, in 12 s
    void UpdateText(const std::string& text);
    bool Counting() const;

    void OnCreate() { Instance = this; }
    void OnEnable();
    void OnDisable();
    void Tick();                            // ten times a second
    void TickSecond();
    void WylaczLewel();                     // the visit is over

private:
    bool StandsStill() const;               // the captain sits in the lander, or is dead
    void OnGameIsBegin();
    void ShowTime();
    Routine Pass(float seconds);            // as the clock counts them
    Routine Quakes(bool early);
    Routine TellHim(bool early);
};
