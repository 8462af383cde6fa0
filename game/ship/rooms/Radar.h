#pragma once

#include "engine/object/Component.h"

class FeedbackPlayer;
class Int_Var;
class ProgressBar;

// Shows how long it is until the ship is attacked, and calls everybody to the defence a moment before.
class Radar : public Component {
public:
    Ref<Int_Var> IleCzasuPozsotalo;             // s left
    Ref<ProgressBar> progressBar;               // full when the attack comes
    Ref<FeedbackPlayer> FeedbackGdyJestJuzBlisko;   // the warning; it lasts until it is stopped

    void OnTick();

    void OnEnable();
    void OnDisable() { CancelCalls("OnTick"); }

private:
    float Passed() const;                       // of the time between two attacks, 0 to 1
};
