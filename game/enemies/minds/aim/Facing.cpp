/*
 * Tasks that decide which side an enemy faces and that fill the tree's variables with places and
 * distances. Turning keeps the direction variable and the container in step, and its subclasses
 * differ in how they choose the side: by the captain's position, by chance, by the speed on a path
 * or by where a path begins. The others copy a place once and succeed, or keep measuring or
 * rotating and stay Running. Tasks meet only through variables of the tree, so one that fills a
 * variable must run before those that read it.
 */
#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/Conventions.h"

// Where an enemy looks, and the points and distances that its tree works with.

// --- Turning

class Turning : public TreeAction {
public:
    TreeValue<int> Kierunek = 1;
    Shared_Object Kontener;

    void OnAwake() override {   // the figure may have come from a pool
        if (Kontener.Get()) Minds::TurnWorld(Kontener, Kierunek, true);
    }

protected:
    // Also sets the container's z to 0, unlike OnAwake and ZmienKierRand, which keep its tilt.
    void Face(int side) {
        Kierunek = side;
        Minds::TurnWorld(Kontener, side);
    }
    // The captain is to the right (1), to the left (-1), or right above or below.
    int SideOf(const Shared_Vector3Var& him) const {
        float way = him->position.x - Position().x;
        return way > 0 ? 1 : way < 0 ? -1 : 0;
    }
};

class SetKierToPlayer : public Turning {
public:
    Shared_Vector3Var PozPlayera;
    TaskStatus OnUpdate() override {
        int side = SideOf(PozPlayera);
        // Right above or below him the side stays as it is. Without a change nothing is turned, so
        // a tilt of the container is left alone.
        if (side != 0 && side != Kierunek) Face(side);
        return TaskStatus::Success;
    }
};

// Away from him only when it looks right: to turn away in any case take SetKierToPlayer, then ZmienKier.
class SetKierOdPlayera : public Turning {
public:
    Shared_Vector3Var PozPlayera;
    TaskStatus OnUpdate() override {
        // One case gives -1: looking right with him on the right. An enemy that looks left turns
        // right wherever he is.
        Face(Kierunek == 1 && SideOf(PozPlayera) > 0 ? -1 : 1);
        return TaskStatus::Success;
    }
};

class ZmienKier : public Turning {
public:
    TaskStatus OnUpdate() override {
        // Any value but -1 turns to the left, so a variable that was never set to a side gets a
        // valid one.
        Face(Kierunek == -1 ? 1 : -1);
        return TaskStatus::Success;
    }
};

class ZmienKierRand : public Turning {
public:
    TaskStatus OnUpdate() override {
        // Chosen without regard to the present side, so it may well stay as it was.
        Kierunek = Random::Range(0, 2) ? 1 : -1;
        Minds::TurnWorld(Kontener, Kierunek, true);
        return TaskStatus::Success;
    }
};

// The way it flies or walks on its path.
class SetKierToCelAIFind : public Turning {
public:
    TaskStatus OnUpdate() override {
        Ref<PathAgent> agent = object->Get<PathAgent>();
        if (!agent) {
            Log::Warning("There is no PathAgent to tell the direction", tree);
            return TaskStatus::Failure;
        }
        constexpr float Still = 0.05f;
        float speed = agent->Velocity().x;
        // Slow movement keeps the side, so it doesn't flicker while hovering: 0.03 changes
        // nothing, -0.2 turns it left.
        int side = speed > Still ? 1 : speed < -Still ? -1 : Kierunek.Get();
        if (side != Kierunek) Face(side);
        return TaskStatus::Running;
    }
};

// Towards where the way to the captain begins, or away from there. Short ways leave it as it is.
class TurningByPath : public Turning {
public:
    Shared_Vector3Var PozPlayera;
    // Asks once for each start and needs a PathSeeker beside it; the captain's later moves don't
    // count until the task starts again.
    void OnStart() override { path = Get<PathSeeker>()->StartPath(Position().XY(), PozPlayera->position.XY()); }
    TaskStatus OnUpdate() override {
        if (!path->Done()) return TaskStatus::Running;
        // More than three points also make sure that the third one, read below, exists.
        if (path->points.size() <= 3) return TaskStatus::Success;
        // Takes the third point, a little along the way, and tests it against the object's own x
        // axis. For an unturned object at 10 and a point at 7 the product is negative, so it is
        // behind.
        bool behind = Dot(object->Right().XY(), path->points[2] - Position().XY()) < 0;
        // Towards the path, behind gives -1 and ahead gives 1; with away set the two are swapped.
        Kierunek = behind == away ? 1 : -1;
        Minds::TurnLocal(Kontener, Kierunek);
        return TaskStatus::Success;
    }

protected:
    bool away = false;

private:
    std::shared_ptr<Path> path;
};

class SetKierToPlayePathFind : public TurningByPath {};
class SetKierODPlayePathFind1 : public TurningByPath {
public:
    SetKierODPlayePathFind1() { away = true; }
};

// --- Points and distances

class SetMyStartPoz : public TreeAction {
public:
    TreeValue<Vector2> StartPoz;
    TaskStatus OnUpdate() override {
        StartPoz = Position().XY();
        return TaskStatus::Success;
    }
};

class SetPlayerPozToCel : public TreeAction {
public:
    TreeValue<Vector3> CelPoz;
    Shared_Vector3Var PlayerPoz;
    TaskStatus OnUpdate() override {
        // A copy of where he is now; the destination doesn't move with him afterwards.
        CelPoz = PlayerPoz->position;
        return TaskStatus::Success;
    }
};

class TargetDoCel : public TreeAction {
public:
    Shared_Object Target;
    TreeValue<Vector3> WybranyCel;
    TaskStatus OnUpdate() override {
        if (!Target.Get()) return TaskStatus::Failure;   // he may have died
        WybranyCel = Target->Position();
        return TaskStatus::Success;
    }
};

// Moves the destination ahead and up, by as much or by any amount up to the second one.
class DodajDoCelu : public TreeAction {
public:
    TreeValue<Vector3> WybranyCel;
    TreeValue<int> Kierunek = 1;
    Vector3 DoDodania, DoDodaniaR;
    bool Randomizuj = false;
    TaskStatus OnUpdate() override {
        Vector2 by = DoDodania.XY();
        // Ahead and up are drawn separately, each between its two values.
        if (Randomizuj) by = {Random::Range(DoDodania.x, DoDodaniaR.x), Random::Range(DoDodania.y, DoDodaniaR.y)};
        const Vector3& from = WybranyCel.Get();
        // Ahead follows the direction: (5, 2) with (3, 1) added while looking left becomes (2, 3),
        // and z is set to 0. The result replaces the destination, so a second run moves it again.
        WybranyCel = Vector3(from.x + by.x * static_cast<float>(Kierunek.Get()), from.y + by.y, 0);
        return TaskStatus::Success;
    }
};

class UpdDystOdPlayer : public TreeAction {
public:
    TreeValue<float> DystansOdPlayera;
    Shared_Vector3Var PozPlayera;
    TaskStatus OnUpdate() override {
        DystansOdPlayera = Distance(Position().XY(), PozPlayera->position.XY());
        // Stays Running so that the distance is kept up to date beside other tasks; it doesn't end
        // by itself.
        return TaskStatus::Running;
    }
};

class UpdDystOdTarget : public TreeAction {
public:
    TreeValue<float> DystansOdPlayera;
    Shared_Object Target;
    TaskStatus OnUpdate() override {
        // The distance keeps its last value when the target is gone, and the failure tells the
        // tree.
        if (!Target.Get()) return TaskStatus::Failure;
        DystansOdPlayera = Distance(Position().XY(), Target->Position().XY());
        return TaskStatus::Running;
    }
};

class SetLayerCr : public TreeAction {
public:
    Shared_Object ObiektZRig;
    int LayerNR = 9;
    TaskStatus OnUpdate() override {
        // Lasts beyond the task, since nothing here puts the former layer back.
        ObiektZRig->layer = LayerNR;
        return TaskStatus::Success;
    }
};

class ObacajZ : public TreeAction {
public:
    Shared_Object CoObracac;
    float Speed = 200;   // degrees/s
    TaskStatus OnUpdate() override {
        // Multiplied on the right, so it spins about its own z axis. At 200 degrees/s an update of
        // 0.02 s turns it by 4, and a full turn takes 1.8 s.
        CoObracac->SetLocalRotation(CoObracac->LocalRotation() * Quaternion::AroundZ(Speed * Time::Delta()));
        return TaskStatus::Running;
    }
};

DESCRIBE_FROM(Turning, TreeTask, Kierunek, Kontener)
DESCRIBE_FROM(SetKierToPlayer, Turning, PozPlayera)
DESCRIBE_FROM(SetKierOdPlayera, Turning, PozPlayera)
DESCRIBE_FROM(ZmienKier, Turning)
DESCRIBE_FROM(ZmienKierRand, Turning)
DESCRIBE_FROM(SetKierToCelAIFind, Turning)
DESCRIBE_FROM(TurningByPath, Turning, PozPlayera)
DESCRIBE_FROM(SetKierToPlayePathFind, TurningByPath)
DESCRIBE_FROM(SetKierODPlayePathFind1, TurningByPath)
DESCRIBE_FROM(SetMyStartPoz, TreeTask, StartPoz)
DESCRIBE_FROM(SetPlayerPozToCel, TreeTask, CelPoz, PlayerPoz)
DESCRIBE_FROM(TargetDoCel, TreeTask, Target, WybranyCel)
DESCRIBE_FROM(DodajDoCelu, TreeTask, WybranyCel, Kierunek, DoDodania, DoDodaniaR, Randomizuj)
DESCRIBE_FROM(UpdDystOdPlayer, TreeTask, DystansOdPlayera, PozPlayera)
DESCRIBE_FROM(UpdDystOdTarget, TreeTask, DystansOdPlayera, Target)
DESCRIBE_FROM(SetLayerCr, TreeTask, ObiektZRig, LayerNR)
DESCRIBE_FROM(ObacajZ, TreeTask, CoObracac, Speed)
