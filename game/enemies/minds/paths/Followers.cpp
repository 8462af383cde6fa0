/*
 * Leaves for behaviour trees that switch, slow, stop or turn a flier, or tell whether something is
 * near, reached or seen. The path tasks work on the agent that PathTask::OnAwake fetched. Some
 * finish in one update and leave their setting behind; others answer Running until a condition
 * holds or the tree ends them. The two that look for enemies share one ray test, Sees.
 */
#include <array>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/paths/PathTask.h"

// Small steps of those who follow paths.

class EnablePathMovment : public PathTask {
public:
    void OnStart() override {
        if (agent) agent->SetEnabled(true);
    }
    // A missing agent gives Failure here, as OnStart passes over it.
    TaskStatus OnUpdate() override { return agent && agent->Enabled() ? TaskStatus::Success : TaskStatus::Failure; }
};

class SetSpeedPath : public PathTask {
public:
    TreeValue<float> speed = 2.0f;
    TaskStatus OnUpdate() override {
        // Stays in force after the task has ended.
        agent->maxSpeed = speed;
        return TaskStatus::Success;
    }
};

class StopPath : public PathTask {
public:
    TaskStatus OnUpdate() override {
        // Its own place becomes the goal, and the agent stays enabled. Aboard, GoTo still clamps:
        // one that hovers 0.5 from a side wall is sent to 1.2.
        GoTo(Position());
        return TaskStatus::Success;
    }
};

// Neither hits nor others push it meanwhile: its shot flies where it has shown.
class StandsFirm : public PathTask {
public:
    void OnStart() override { Hold(true); }
    // Without this, agent and body would stay held. The task never finishes by itself, so the tree
    // has to end it.
    void OnEnd() override { Hold(false); }
    TaskStatus OnUpdate() override { return TaskStatus::Running; }

private:
    void Hold(bool on) {
        const Ref<Body> body = object->Get<Body>();
        if (agent) agent->SetEnabled(!on);
        if (!body) return;
        // Cleared both ways: no old push carries on while it holds, and it starts from rest when
        // let go.
        body->SetVelocity({});
        body->freezeX = body->freezeY = on;
    }
};

class ifDystMniejszyOdPath : public PathTask {
public:
    // Waits for the end of the path; no distance is compared.
    TaskStatus OnUpdate() override { return agent->ReachedEndOfPath() ? TaskStatus::Success : TaskStatus::Running; }
};

class PlayerPoz_Dyst_JesliMniejszy : public TreeCondition {
public:
    Shared_Vector3Var PlayerPoz;
    TreeValue<float> Dystans = 5.0f;
    // Waits rather than fails while he is too far; at exactly Dystans it still waits.
    TaskStatus OnUpdate() override { return Distance(Position(), PlayerPoz->position) < Dystans ? TaskStatus::Success : TaskStatus::Running; }
};

class SetKierToCelPath : public PathTask {
public:
    TreeValue<int> Kierunek = 1;
    TaskStatus OnUpdate() override {
        if (!agent) {
            Log::Warning("There is no PathAgent to tell the direction", tree);
            return TaskStatus::Failure;
        }
        float speed = agent->Velocity().x;
        // Below this speed the old direction stays, so it doesn't flip while hovering.
        if (std::fabs(speed) > 0.01f) Kierunek = speed > 0 ? 1 : -1;
        return TaskStatus::Success;
    }
};

class WlaczRotacjePath : public PathTask {
public:
    TaskStatus OnUpdate() override {
        // Agent and body change together, and WylaczRotacjePath undoes both.
        agent->rotates = true;
        Get<Body>()->freezeRotation = false;
        return TaskStatus::Success;
    }
};

class WylaczRotacjePath : public PathTask {
public:
    TaskStatus OnUpdate() override {
        agent->rotates = false;
        Get<Body>()->freezeRotation = true;
        return TaskStatus::Success;
    }
};

class RotateToPlayerPoz : public TreeAction {
public:
    Shared_Vector3Var PlayerPoz;
    float SmothSpeed = 0.5f, Offset = 0;       // share of the way each frame of sixty, degrees
    TaskStatus OnUpdate() override {
        Ref<Body> body = Get<Body>();
        float wanted = AngleOf((PlayerPoz->position - Position()).XY()) + Offset;
        // Keeps the turn independent of the frame rate. With SmothSpeed 0.5 a frame at 60 per
        // second covers half the way, and one at 30 covers 1 - 0.5 * 0.5 = 0.75, as two short ones
        // would.
        body->SetAngle(LerpAngle(body->Angle(), wanted, 1 - std::pow(1 - Clamp01(SmothSpeed), 60 * Time::Delta())));
        return TaskStatus::Running;
    }
};

// The board tilts with the speed of who rides it.
class DeskaUpdate : public PathTask {
public:
    Shared_Object Kosc, Kontener;
    TreeValue<int> Kierunek = 1;
    Vector2 MinMaxWychylenie{-10, 10}, MinMaxVelX{-1, 1};   // degrees, units/s
    bool ZmienajTezKierunek = false;
    TaskStatus OnUpdate() override {
        float speed = agent->Velocity().x * static_cast<float>(Kierunek.Get());
        // With the default ranges, speed 0.5 gives 0.75, and so a tilt of -10 + 0.75 * 20 = 5
        // degrees.
        float wanted = Lerp(MinMaxWychylenie.x, MinMaxWychylenie.y, InverseLerp(MinMaxVelX.x, MinMaxVelX.y, speed));
        // VelTemp carries the damping from frame to frame, so it has to be a field.
        SmothZ = SmoothDamp(SmothZ, wanted, VelTemp, 0.1f, Time::Delta());
        if (ZmienajTezKierunek && speed > -3) {
            Kierunek = speed > 3 ? 1 : -1;
            Minds::TurnLocal(Kontener, -Kierunek.Get());     // boards are drawn the other way round
        }
        Kosc->SetLocalEulerAngles({0, 0, SmothZ});
        return TaskStatus::Running;
    }

private:
    float SmothZ = 0, VelTemp = 0;
};

// --- Eyes of those who hunt

namespace AIBehPathFinding {

// Its target can be seen from its eye.
class CzyWidzeTarget : public TreeCondition {
public:
    Shared_Object Oko, Target;
    TreeValue<float> JakDalekoWidzi = 10.0f;
    Shared_LayerMask CoWidzi, LayerWrog;
    bool JesliNieWidziToFalse = false;
    TaskStatus OnUpdate() override {
        TaskStatus nobody = JesliNieWidziToFalse ? TaskStatus::Failure : TaskStatus::Running;
        if (!Target.Get()) return nobody;
        // Whichever enemy the ray meets counts, even if it isn't Target.
        return Sees(Oko->Position().XY(), Target->Position().XY(), JakDalekoWidzi, CoWidzi, LayerWrog) ? TaskStatus::Success : nobody;
    }
    // Judges only the first thing the ray hits. `seen` must hold the enemies' layers and those
    // that block the view, since the ray passes through the rest. `place` gives just the
    // direction: the ray runs the full distance, so whoever it returns may stand before or behind
    // that place.
    static Ref<Object> Sees(Vector2 eye, Vector2 place, float distance, LayerMask seen, LayerMask enemies) {
        RayHit hit = Physics::Ray(eye, place - eye, distance, ContactFilter(seen, false));
        bool counts = hit && enemies.Has(hit.collider->object->layer) && hit.collider->object->tag != "Statek";
        return counts ? Ref<Object>(hit.collider->object) : nullptr;
    }
};

}

// Finds somebody, twice a second.
class WykrywajWroga : public PathTask {
public:
    Shared_Object Oczy, Target;
    TreeValue<float> JakDalekoWidzi = 10.0f;
    Shared_LayerMask CoWidzi, LayerWrog;
    TreeValue<std::string> Spared;                // a tag: whoever has it is left alone
    float CoIleSekundSpawnowac = 0.5f;
    TaskStatus OnUpdate() override {
        if (!Due(CoIleSekundSpawnowac)) return TaskStatus::Running;
        std::array<Ref<Collider>, 5> around;
        Vector2 eye = Oczy->Position().XY();
        // At most five fit in, and the first one seen is taken, not the nearest.
        int count = Physics::OverlapCircle(eye, JakDalekoWidzi, ContactFilter(LayerWrog.Get(), false), around);
        for (int i = 0; i < count; ++i) {
            Vector2 place = around[static_cast<size_t>(i)]->object->Position().XY();
            Ref<Object> seen = AIBehPathFinding::CzyWidzeTarget::Sees(eye, place, JakDalekoWidzi, CoWidzi, LayerWrog);
            // The ray may have met another than the one it was aimed at, so the tag is checked on
            // the one seen.
            if (!seen || (!Spared.Get().empty() && seen->tag == Spared.Get())) continue;
            Target = seen;
            return TaskStatus::Success;
        }
        // A look that finds nobody leaves the former Target in place.
        return TaskStatus::Running;
    }

protected:
    bool IsCondition() const override { return true; }
};

DESCRIBE_FROM(EnablePathMovment, PathTask)
DESCRIBE_FROM(SetSpeedPath, PathTask, speed)
DESCRIBE_FROM(StopPath, PathTask)
DESCRIBE_FROM(StandsFirm, PathTask)
DESCRIBE_FROM(ifDystMniejszyOdPath, PathTask)
DESCRIBE_FROM(PlayerPoz_Dyst_JesliMniejszy, TreeTask, PlayerPoz, Dystans)
DESCRIBE_FROM(SetKierToCelPath, PathTask, Kierunek)
DESCRIBE_FROM(WlaczRotacjePath, PathTask)
DESCRIBE_FROM(WylaczRotacjePath, PathTask)
DESCRIBE_FROM(RotateToPlayerPoz, TreeTask, PlayerPoz, SmothSpeed, Offset)
DESCRIBE_FROM(DeskaUpdate, PathTask, Kosc, Kontener, Kierunek, MinMaxWychylenie, MinMaxVelX, ZmienajTezKierunek)
DESCRIBE_FROM(AIBehPathFinding::CzyWidzeTarget, TreeTask, Oko, Target, JakDalekoWidzi, CoWidzi, LayerWrog, JesliNieWidziToFalse)
DESCRIBE_FROM(WykrywajWroga, PathTask, Oczy, Target, JakDalekoWidzi, CoWidzi, LayerWrog, Spared, CoIleSekundSpawnowac)
