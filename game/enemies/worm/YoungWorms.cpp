#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/Conventions.h"
#include "game/enemies/worm/SegmentedWorm2D.h"

// A worm leaves him alone for a while: it swims in circles round a place of its own.
class SwimsInCircles : public TreeAction {
public:
    Shared_Object Lure;   // it follows this meanwhile

    void OnStart() override {
        worm = object->GetAbove<SegmentedWorm2D>(true);
        prey = FindObjectWithTag("Player");
        if (!prey) return;
        began = Time::Now();
        middle = worm->object->Position().XY();
        middle = Middle();
        Lure->SetActive(true);
        worm->SetTarget(Lure);
    }
    void OnPhysicsStep() override {
        constexpr float Wide = 1.5f, Fast = 225;   // degrees/s: no worm catches up with it
        if (prey) Lure->SetPosition(middle + Direction(Fast * (Time::Now() - began)) * Wide);
    }
    void OnEnd() override {
        if (Lure.Get()) Lure->SetActive(false);
        if (worm) worm->SetTarget(prey);
    }

protected:
    virtual Vector2 Middle() const = 0;   // the old one where it finds no better

    Ref<SegmentedWorm2D> worm;
    Ref<Object> prey;
    Vector2 middle;
    float began = 0;
};

// After a bite: a little way off, to where there is room. When its time is over, or when he gets away, it comes for him again.
class CoilsUp : public SwimsInCircles {
public:
    TreeValue<float> seconds = 3.0f;

    TaskStatus OnUpdate() override {
        constexpr float TooFar = 9;
        return prey && Time::Now() < began + seconds && Distance(prey->Position(), Position()) < TooFar ? TaskStatus::Running : TaskStatus::Success;
    }

private:
    // The farthest from him that it gets without gnawing; he still sees it there.
    Vector2 Middle() const override {
        constexpr int Ways = 12;
        constexpr float Far = 4, Coiled = 1.8f;
        const ContactFilter ground(worm->obstacleMask, false);
        const Vector2 here = worm->object->Position().XY(), him = (prey->Position().XY() - here).Normalized();
        Vector2 best = here;
        float most = 0;
        for (int i = 0; i < Ways; ++i) {
            const Vector2 way = Direction(360.0f / Ways * static_cast<float>(i));
            const RayHit wall = Physics::CircleCast(here, worm->headRadius, way, Far, ground);
            const float free = wall ? wall.distance : Far, tight = Physics::OverlapCircle(here + way * free, Coiled, ground) ? 0.5f : 1;
            const float worth = free * (1 - Dot(way, him)) * tight;
            if (worth <= most) continue;
            most = worth;
            best = here + way * free;
        }
        return best;
    }
};

// Whether he flies so high above all ground that a young worm can't reach him.
class FliesHigh : public TreeCondition {
public:
    Shared_LayerMask Ground;
    TaskStatus OnUpdate() override {
        constexpr float High = 4.5f;
        const Ref<Object> prey = FindObjectWithTag("Player");
        return prey && !Physics::OverlapCircle(prey->Position().XY(), High, ContactFilter(Ground, false)) ? TaskStatus::Success : TaskStatus::Failure;
    }
};

// It waits in the ground below him until he comes down.
class LurksBelow : public SwimsInCircles {
public:
    TaskStatus OnUpdate() override {
        if (!prey) return TaskStatus::Success;
        middle = Middle();
        return TaskStatus::Running;
    }

private:
    Vector2 Middle() const override {
        constexpr float Lowest = 60, Deep = 2.5f;
        const RayHit ground = Physics::Ray(prey->Position().XY(), {0, -1}, Lowest, ContactFilter(worm->obstacleMask, false));
        return ground ? ground.point - Vector2(0, Deep) : middle;
    }
};

DESCRIBE_FROM(CoilsUp, TreeTask, Lure, seconds)
DESCRIBE_FROM(FliesHigh, TreeTask, Ground)
DESCRIBE_FROM(LurksBelow, TreeTask, Lure)
