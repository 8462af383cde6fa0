#pragma once

#include "game/crew/tasks/CarryingCrewAction.h"

class Sypialnia;

// The tired one puts away what he holds and sleeps in a free bed. When there is none he lies down on a floor, sleeps badly
// and not for long. The captain wakes whoever he comes close to, and isn't thanked for it.
class IdzSpac : public CarryingCrewAction {
public:
    enum class WJakimStanieJestem : int {
        None, IdeDoKosza /* gets rid of what he holds */, IdeDoMiejscaGdzieBedeSpalNaPodlodze /* walks to a floor */, IdeDoWybranegoMiejsca /* to his bed */,
        IdeSpac /* sleeps in it */, SpieGdzieKolwiek /* sleeps on the floor */, ObudziliMnie /* was woken */
    };
    WJakimStanieJestem MyState = WJakimStanieJestem::None;

protected:
    void OnCrewStart() override { MyState = WJakimStanieJestem::None; }
    TaskStatus OnCrewUpdate() override;
    void OnCrewEnd() override;

private:
    void ChoosesPlace();
    Ref<Sypialnia> WolnaSypialnia() const;   // none: all are taken
    void FindsFloor();
    void FallsAsleep(bool inBed);
    void WakesUp(bool angry);
    void JestemWlozku();
    void NieJestemWLozku();             // gets up, and gives it back

    Ref<Sypialnia> WybranaSypialnia;    // none: the floor
    float wokenAt = 0;                  // game time
};
