#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

namespace PlayerSkrypt {

class Player;

// Plays all earlier runs beside the new one: a white clone for each jumps when and where the hero did. A run begins with
// its scene.
class TimeLoopManager : public Component {
public:
    struct Skok {
        float _CzasWKtorymBylSkok;     // s since the run began
        Vector2 _PrekodscZajaca;       // units/s
        Vector3 _PozycjaZajaca;
        int KierunekWalk = 0;          // as he goes on where he lands
        bool BedeChwytSufit = false;   // or holds on
    };
    static inline std::vector<std::vector<Skok>> Runs;   // kept from one run to the next
    static inline Ref<TimeLoopManager> instance;

    Ref<Object> PozycjaStartowa;       // where clones appear
    Ref<Object> ZajacPrefab;           // template of the hero
    std::vector<Ref<Player>> ZspamowaneZajace;   // the clones, by run
    std::vector<size_t> Krok;          // the next jump of each

    float Seconds() const;             // since this run began
    void NextRun();
    void Reset();                      // forgets all runs, and begins the first one

    void OnCreate();
    void Start();
    void PhysicsStep();

private:
    Ref<Player> Spawn() const;
    void SkokZajaca(size_t KotryZajac);

    float began = 0;
};

// Records the hero's jumps.
class KlonZajaca : public Component {
public:
    int KtorymZajacemJestem = -1;      // his run; -1: not yet known

    Routine Start();
    void OnEnable();
    void OnDisable();

private:
    void Jump(Vector2 direction);
};

}
