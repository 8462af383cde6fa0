/*
 * Answers a behaviour tree's questions about footing, distance from home and the captain's side.
 * Three conditions share Grounded, which casts the rays and informs the animator; each of them
 * only turns its result into a status. PrzedPrzepascia casts a ray of its own and also leaves the
 * finding in a tree value. The remaining three use Kierunek as a sign, 1 or -1, and
 * CzyZmieniamKierunek writes it too.
 */
#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/enemies/minds/Conventions.h"

// Where an enemy stands, and whether it should turn round.

// --- Ground below the checkers; the animator hears of it ("Spadam": it falls)

class GroundCheck : public TreeCondition {
public:
    Shared_Objects GroundCheckL;
    TreeValue<float> Dystans = 0.5f;   // units down
    Shared_LayerMask CoJestZiemia;
    Shared_Object ObjWithAnim;

    void OnAwake() override { animator = ObjWithAnim.Get() ? ObjWithAnim->Get<Animator>() : object->GetBelow<Animator>(true); }

protected:
    // One checker with ground below it is enough. With an empty list the result is false, so the
    // animator is told of a fall. byOwnDown follows the checker's rotation, otherwise the ray goes
    // straight down in the world.
    bool Grounded(bool byOwnDown, const std::string& parameter = "Spadam") {
        bool ground = false;
        for (const Ref<Object>& checker : GroundCheckL.Get()) {
            Vector2 down = byOwnDown ? -checker->Up().XY() : Vector2(0, -1);
            // Once ground is found, the || skips the remaining rays.
            ground = ground || Physics::Ray(checker->Position().XY(), down, Dystans, ContactFilter(CoJestZiemia.Get(), false));
        }
        if (animator) animator->SetBool(parameter, !ground);
        return ground;
    }

private:
    Ref<Animator> animator;
};

// Holds its branch in the air.
class CzyJestemNaZiemi : public GroundCheck {
public:
    std::string SpadamBoolName = "Spadam";
    TaskStatus OnUpdate() override { return Grounded(true, SpadamBoolName) ? TaskStatus::Success : TaskStatus::Running; }
};

class CzySpadam : public GroundCheck {
public:
    TaskStatus OnUpdate() override { return Grounded(false) ? TaskStatus::Failure : TaskStatus::Success; }
};

// Same test as CzySpadam with the answers swapped.
class JesliNieNaZiemiFail : public GroundCheck {
public:
    TaskStatus OnUpdate() override { return Grounded(false) ? TaskStatus::Success : TaskStatus::Failure; }
};

// Fails at the edge of a chasm.
class PrzedPrzepascia : public TreeCondition {
public:
    Shared_Object PrzepascCzek;
    float Dystans = 1;
    Shared_LayerMask CoWidzi;
    TreeValue<bool> PrzedPrzepasciaB;
    TaskStatus OnUpdate() override {
        bool floor = static_cast<bool>(Physics::Ray(PrzepascCzek->Position().XY(), {0, -1}, Dystans, ContactFilter(CoWidzi, false)));
        // Written before the answer, so the value is fresh on failure as well.
        PrzedPrzepasciaB = !floor;
        return floor ? TaskStatus::Running : TaskStatus::Failure;
    }
};

// --- Sides

// It has gone far enough from home.
class CzyMamZawrocic : public TreeCondition {
public:
    TreeValue<Vector2> StartPoz;
    TreeValue<float> MaxOdlODStartP = 5.0f;
    TreeValue<int> Kierunek = 1;
    TaskStatus OnUpdate() override {
        // Positive only while it looks away from home. Home at x 5, itself at 12: looking right
        // gives 7, over the limit of 5, so Success; looking left gives -7, as it is already on its
        // way back.
        float away = (Position().x - StartPoz.Get().x) * static_cast<float>(Kierunek.Get());
        return away > MaxOdlODStartP ? TaskStatus::Success : TaskStatus::Failure;
    }
};

// The captain is on the side it looks to.
class CzyPlayPoMojejStr : public TreeCondition {
public:
    Shared_Vector3Var PozPlayera;
    TreeValue<int> Kierunek = 1;
    // At exactly the same x the product is 0, which counts as not on its side.
    TaskStatus OnUpdate() override { return (PozPlayera->position.x - Position().x) * static_cast<float>(Kierunek.Get()) > 0 ? TaskStatus::Success : TaskStatus::Failure; }
};

// Turns round or not, by chance; fails when it did.
class CzyZmieniamKierunek : public TreeCondition {
public:
    TreeValue<int> Kierunek = 1;
    Shared_Object Kontener;
    TaskStatus OnUpdate() override {
        int side = Random::Range(0, 2) ? 1 : -1;
        // Has to be compared before Kierunek is overwritten, or it would never report a turn.
        bool turns = Kierunek != side;
        Kierunek = side;
        Minds::TurnWorld(Kontener, side, true);
        return turns ? TaskStatus::Failure : TaskStatus::Success;
    }
};

DESCRIBE_FROM(GroundCheck, TreeTask, GroundCheckL, Dystans, CoJestZiemia, ObjWithAnim)
DESCRIBE_FROM(CzyJestemNaZiemi, GroundCheck, SpadamBoolName)
DESCRIBE_FROM(CzySpadam, GroundCheck)
DESCRIBE_FROM(JesliNieNaZiemiFail, GroundCheck)
DESCRIBE_FROM(PrzedPrzepascia, TreeTask, PrzepascCzek, Dystans, CoWidzi, PrzedPrzepasciaB)
DESCRIBE_FROM(CzyMamZawrocic, TreeTask, StartPoz, MaxOdlODStartP, Kierunek)
DESCRIBE_FROM(CzyPlayPoMojejStr, TreeTask, PozPlayera, Kierunek)
DESCRIBE_FROM(CzyZmieniamKierunek, TreeTask, Kierunek, Kontener)
