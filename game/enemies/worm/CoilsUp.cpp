#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/Conventions.h"
#include "game/enemies/worm/SegmentedWorm2D.h"

// A worm lets him go: it swims a little way off, to where there is room, and coils up there. When its time is over, or when
// he gets away, it comes for him again.
class CoilsUp : public TreeAction {
public:
    Shared_Object Lure;                       // it follows this meanwhile
    TreeValue<float> seconds = 3.0f;

    void OnStart() override {
        worm = object->GetAbove<SegmentedWorm2D>(true);
        prey = FindObjectWithTag("Player");
        if (!prey) return;
        middle = Room();
        began = Time::Now();
        Lure->SetActive(true);
        worm->SetTarget(Lure);
    }
    TaskStatus OnUpdate() override {
        constexpr float TooFar = 9;
        return prey && Time::Now() < began + seconds && Distance(prey->Position(), Position()) < TooFar ? TaskStatus::Running : TaskStatus::Success;
    }
    void OnPhysicsStep() override {
        constexpr float Wide = 1.5f, Fast = 225;   // degrees/s: no worm catches up with it
        Lure->SetPosition(middle + Direction(Fast * (Time::Now() - began)) * Wide);
    }
    void OnEnd() override {
        if (Lure.Get()) Lure->SetActive(false);
        if (worm) worm->SetTarget(prey);
    }

private:
    // The farthest from him that it gets without gnawing; he still sees it there.
    Vector2 Room() const {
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

    Ref<SegmentedWorm2D> worm;
    Ref<Object> prey;
    Vector2 middle;
    float began = 0;
};

DESCRIBE_FROM(CoilsUp, TreeTask, Lure, seconds)
