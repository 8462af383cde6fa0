/*
 * Moves an enemy's body for a behaviour tree: patrols, approaches, leaps and pushes. MovingTask
 * finds the body and animator in OnAwake, and its helpers set the sideways speed, turn the figure
 * and cast rays for the tasks derived from it. Walking tasks set their speed anew in their updates
 * and rely on the base OnEnd to stop them. Those that push once, and LiesStill, which only
 * watches, replace OnStart and OnEnd with their own, so that no Walk(0) follows. The tasks at the
 * end change tags, layers or the path agent instead of the speed.
 */
#include "game/enemies/minds/ground/Walking.h"

#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/combat/damage/TriggerDamage.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"

void MovingTask::OnAwake() {
    body = (ObiektZRig.Get() ? ObiektZRig.Get().get() : object)->Get<Body>();
    animator = ObjWithAnim.Get() ? ObjWithAnim->Get<Animator>() : object->GetBelow<Animator>(true);
}

// A derived task that overrides this without calling it keeps its sideways speed when it ends.
void MovingTask::OnEnd() {
    Animate(false);
    Walk(0);
}

void MovingTask::Animate(bool on) {
    if (animator && !SetAnimParamBool.empty()) animator->SetBool(SetAnimParamBool, on);
}

// The vertical speed is passed back unchanged; a 0 there would halt a fall or a jump at each call.
void MovingTask::Walk(float speed) {
    if (body) body->SetVelocity({speed, body->Velocity().y});
}

// side is 1 or -1, since speeds and impulses are multiplied by it.
void MovingTask::Turn(int side) {
    Kierunek = side;
    if (Konterner.Get()) Minds::TurnWorld(Konterner, side, true);
}

// The offset to him times the direction: he at x 3, itself at 5, looking left, gives -2 * -1 = 2,
// so true. At the same x it is false for both directions.
bool MovingTask::FacesHim(const Shared_Vector3Var& him) const { return (him->position.x - Position().x) * static_cast<float>(Kierunek.Get()) > 0; }

// A missing checker counts as meeting nothing. For a wall checker that means a free way, but for
// the one that looks for the floor it means a chasm.
bool MovingTask::Meets(const Ref<Object>& checker, Vector2 way, float distance, LayerMask layers) {
    return checker && Physics::Ray(checker->Position().XY(), way, distance, ContactFilter(layers, false));
}

// --- To and fro, until something stops it

// Turns at walls; fails at a chasm, and when it met two walls in a moment.
class Patrol2d : public MovingTask {
public:
    Shared_Objects CheckWalls;               // look along their negative x axis
    Shared_Object WyrkywaczPrzepasci;        // ahead of the feet
    Shared_LayerMask Sciany;
    TreeValue<bool> HurtPauza;               // it was pushed: leave the body alone
    float Dystans = 0.5f, DystansCzyPrzep = 1;

    void OnStart() override {
        MovingTask::OnStart();
        // Well above Moment, so the first wall after a start only turns it round.
        sinceWall = 10;
    }
    TaskStatus OnUpdate() override {
        // Only the speed is left alone during the pause; walls and chasms are still looked for.
        if (!HurtPauza) {
            // Eases towards the wanted speed, so a turn from 3 to -3 passes through the values
            // between. VelS carries the smoothing from one update to the next.
            SpeedSmoth = SmoothDamp(SpeedSmoth, Speed * static_cast<float>(Kierunek.Get()), VelS, 0.1f, Time::Delta());
            Walk(SpeedSmoth);
        }
        sinceWall += Time::Delta();
        bool wall = false;
        for (const Ref<Object>& checker : CheckWalls.Get()) wall = wall || (checker && Meets(checker, -checker->Right().XY(), Dystans, Sciany));
        if (wall) {
            Turn(-Kierunek.Get());
            constexpr float Moment = 0.5f;
            // exchange hands back the time since the last wall and restarts the count. A second
            // wall 0.3 s after the first gives 0.3 < 0.5 and fails, with the turn already made.
            if (std::exchange(sinceWall, 0.0f) < Moment) return TaskStatus::Failure;
        }
        return Meets(WyrkywaczPrzepasci, {0, -1}, DystansCzyPrzep, Sciany) ? TaskStatus::Running : TaskStatus::Failure;
    }

private:
    float SpeedSmoth = 0, VelS = 0, sinceWall = 10;
};

// Never finishes by itself; the tree has to end it.
class Move2d : public MovingTask {
public:
    TaskStatus OnUpdate() override {
        Walk(Speed * static_cast<float>(Kierunek.Get()));
        return TaskStatus::Running;
    }
};

// Up to the captain: off any ledge, but up none.
class ComeNear : public MovingTask {
public:
    Shared_Vector3Var PlayerPoz;
    Shared_LayerMask Sciany;
    TreeValue<float> Reach = 1.7f, GiveUp = 15.0f;   // units; farther away it fails
    TreeValue<bool> Hunts;                   // it never gives up
    TaskStatus OnUpdate() override {
        Vector2 way = (PlayerPoz->position - Position()).XY();
        // Hunts lifts only the limit on distance; his death still ends the approach.
        if (MyFunction::Shared()->PlayerIsDead || (!Hunts && way.Length() > GiveUp)) return TaskStatus::Failure;
        // Height counts here: straight below him by 3 units it is not near enough, so it stands
        // and keeps running.
        if (way.Length() < Reach) return TaskStatus::Success;
        constexpr float Below = 0.5f;
        int side = way.x > 0 ? 1 : -1;
        // Within half a unit to the side it doesn't turn, or it would flip to and fro while he is
        // right above or below.
        if (std::fabs(way.x) > Below && side != Kierunek) Turn(side);
        // If he is more than 1.5 units lower, a drop of up to 16 is accepted, otherwise 2.5. When
        // the way is barred it waits instead of failing.
        bool walks = std::fabs(way.x) > Below && CanWalk(side, way.y < -1.5f ? 16 : 2.5f);
        Animate(walks);
        Walk(walks ? Speed * static_cast<float>(side) : 0);
        return TaskStatus::Running;
    }

private:
    // Needs no wall ahead and, below a point 0.9 units ahead, ground within deepest.
    bool CanWalk(int side, float deepest) const {
        constexpr float Step = 0.9f;
        Vector2 here = Position().XY(), ahead(static_cast<float>(side) * Step, 0);
        ContactFilter ground(Sciany.Get(), false);
        return !Physics::Ray(here, ahead, Step, ground) && Physics::Ray(here + ahead, {0, -1}, deepest, ground);
    }
};

// --- Pushes

class Jump2D : public MovingTask {
public:
    TreeValue<Vector2> MocSkoku = Vector2(7, 12);   // ahead and up
    void OnStart() override {}
    // Left empty because the base version would call Walk(0) right after the push.
    void OnEnd() override {}
    TaskStatus OnUpdate() override {
        body->AddImpulse({MocSkoku.Get().x * static_cast<float>(Kierunek.Get()), MocSkoku.Get().y});
        return TaskStatus::Success;
    }
};

// The same, but no farther than to him: it lands where he stands.
class LeapAt : public MovingTask {
public:
    Shared_Vector3Var PlayerPoz;
    TreeValue<Vector2> Jump = Vector2(7, 12);   // ahead at most, and up
    // Clears a leap that was broken off, so the next run begins with a new one.
    void OnStart() override { again = 0; }
    void OnEnd() override {}
    TaskStatus OnUpdate() override {
        constexpr float Above = 0.25f;   // s
        if (Time::Now() < again) return TaskStatus::Running;
        // Above 0 means the leap was made and the wait is over. The sideways speed is set a second
        // time, while the vertical one stays as it is.
        if (again > 0) {
            again = 0;
            body->SetVelocity({speed, body->Velocity().y});   // whoever stood in its way took it
            return TaskStatus::Success;
        }
        // Dividing by the mass gives the speeds an impulse of Jump would add, but here they
        // replace the old velocity.
        float fall = -Physics::Gravity().y * body->gravityScale, up = Jump.Get().y / body->Mass();
        // Rise and fall take 2 * up / fall, for a landing at the height of the start. With mass 1,
        // Jump (7, 12) and fall 24 that is 1 s: he is 4 units away, so speed 4; at 10 units it is
        // held to 7. Without downward gravity 1 s is assumed, which avoids a division by zero.
        float inTheAir = fall > 0 ? 2 * up / fall : 1, farthest = Jump.Get().x / body->Mass();
        speed = Clamp((PlayerPoz->position.x - Position().x) / inTheAir, -farthest, farthest);
        body->SetVelocity({speed, up});
        again = Time::Now() + Above;
        return TaskStatus::Running;
    }

private:
    float speed = 0, again = 0;
};

// It has come to rest, on whatever: nobody may stay in the air on somebody's head.
class LiesStill : public MovingTask {
public:
    void OnStart() override { since = Time::Now(); }
    void OnEnd() override {}
    TaskStatus OnUpdate() override {
        constexpr float Slow = 1, Long = 0.2f;   // at the top of a leap it is as slow, but not for as long
        // Any faster moment restarts the count. With a gravity of 20, a leap straight up is slower
        // than 1 for 2 * 1 / 20 = 0.1 s, too short for Long.
        if (body->Velocity().Length() > Slow) since = Time::Now();
        return Time::Now() - since > Long ? TaskStatus::Success : TaskStatus::Running;
    }

private:
    float since = 0;
};

// Just now, whoever it was.
class HasBitten : public TreeCondition {
public:
    void OnAwake() override { bite = object->GetBelow<OnTriggerDamage>(true); }
    TaskStatus OnUpdate() override {
        constexpr float Just = 0.5f;   // s
        // Without the test for > 0, a time of 0 would pass for a bite during the first half second
        // of the clock.
        return bite && bite->TouchedAt() > 0 && Time::Now() - bite->TouchedAt() < Just ? TaskStatus::Success : TaskStatus::Running;
    }

private:
    Ref<OnTriggerDamage> bite;
};

class Skok : public MovingTask {
public:
    Vector2 Sila{7, 12};
    void OnStart() override {}
    void OnEnd() override {}
    TaskStatus OnUpdate() override {
        body->AddImpulse({Sila.x * static_cast<float>(Kierunek.Get()), Sila.y});
        return TaskStatus::Success;
    }
};

// Away from the captain.
class Odrzut : public MovingTask {
public:
    Shared_Vector3Var PozPlayera;
    Vector2 MocOdrzutu{10, 20};
    void OnStart() override {}
    void OnEnd() override {}
    TaskStatus OnUpdate() override {
        // Points from him to itself. Both parts are scaled separately, so at equal height there is
        // no lift, and from below him it is pushed down.
        Vector3 away = Minds::Towards(PozPlayera->position, Position());
        body->AddImpulse({away.x * MocOdrzutu.x, away.y * MocOdrzutu.y});
        return TaskStatus::Success;
    }
};

// While it is thrown about its colliders bear another tag; afterwards they are as they were.
class OdrzutHit : public TreeAction {
public:
    Shared_Objects Kolidery;
    bool AmmoOff = false, WlaczNiesmiertelnosc = true;
    TaskStatus OnUpdate() override {
        for (const Ref<Object>& one : Kolidery.Get()) {
            // With the switch off nothing is changed, yet the task still succeeds. The layer is
            // not touched here.
            if (WlaczNiesmiertelnosc && one) one->tag = AmmoOff ? "AmmoOff" : "Untagged";
        }
        return TaskStatus::Success;
    }
};

// Sets a fixed layer and tag whatever the colliders bore before, since OdrzutHit saves nothing.
class OdrzutKoniec : public TreeAction {
public:
    Shared_Objects Koliders;
    TaskStatus OnUpdate() override {
        for (const Ref<Object>& one : Koliders.Get()) {
            if (!one) continue;
            one->layer = OnLayer::Enemies;
            one->tag = "Untagged";
        }
        return TaskStatus::Success;
    }
};

class DisablePathMovement : public TreeAction {
public:
    void OnStart() override {
        if (Ref<PathAgent> agent = object->Get<PathAgent>()) agent->SetEnabled(false);
    }
    TaskStatus OnUpdate() override {
        Ref<PathAgent> agent = object->Get<PathAgent>();
        // Answers by the agent's actual state; without an agent it fails.
        return agent && !agent->Enabled() ? TaskStatus::Success : TaskStatus::Failure;
    }
};

// Only settings are listed; working state such as sinceWall or again stays out.
DESCRIBE_FROM(MovingTask, TreeTask, ObiektZRig, ObjWithAnim, Kierunek, Konterner, Speed, SetAnimParamBool)
DESCRIBE_FROM(Patrol2d, MovingTask, CheckWalls, WyrkywaczPrzepasci, Sciany, HurtPauza, Dystans, DystansCzyPrzep)
DESCRIBE_FROM(Move2d, MovingTask)
DESCRIBE_FROM(ComeNear, MovingTask, PlayerPoz, Sciany, Reach, GiveUp, Hunts)
DESCRIBE_FROM(Jump2D, MovingTask, MocSkoku)
DESCRIBE_FROM(LeapAt, MovingTask, PlayerPoz, Jump)
DESCRIBE_FROM(LiesStill, MovingTask)
DESCRIBE_FROM(HasBitten, TreeTask)
DESCRIBE_FROM(Skok, MovingTask, Sila)
DESCRIBE_FROM(Odrzut, MovingTask, PozPlayera, MocOdrzutu)
DESCRIBE_FROM(OdrzutHit, TreeTask, Kolidery, AmmoOff, WlaczNiesmiertelnosc)
DESCRIBE_FROM(OdrzutKoniec, TreeTask, Koliders)
DESCRIBE_FROM(DisablePathMovement, TreeTask)
