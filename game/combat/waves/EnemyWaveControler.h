#pragma once

#include "engine/object/Component.h"

// The clock of a visit to a planet and the times of its waves: one every 15 s, one more for each place farther along the
// route, and chasers while the captain sees nobody. Others bring the enemies. Its object wakes when he has left the lander.
class EnemyWaveControler : public Component {
public:
    int KtoryStage = 0;         // the place's number within its area, from 0
    int IleFall = 0;            // waves
    float TimeNaStage = 0;      // s the air lasts

    bool BringsMore() const;    // a wave is still to come at its time

    void OnEnable();
    void OnDisable() { CancelCalls(); }

private:
    void NaStart();
    void NaStart2();
    void SpamujFale();
    void SprawdzajCoJakisCzas();
    int MaxFalScigajacych = 5;  // looks for chasers that are left
};
