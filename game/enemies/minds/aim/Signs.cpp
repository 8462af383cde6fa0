#include <cmath>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/common/AudioEvent_.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/effects/myPart.h"
#include "game/enemies/minds/Conventions.h"

// What enemies show, sound like, leave behind and bring along.

// Marks in a tree; they only succeed.
class PokazWykrzyk : public TreeAction {};
class OzlacanieEfekt : public TreeAction {};

class PokazObStrzalka : public TreeAction {
public:
    TaskStatus OnUpdate() override {
        MyFunction::Shared()->PokazObiektStrzalka(object, false);
        return TaskStatus::Success;
    }
};

class StrzlkaOff : public TreeAction {
public:
    TaskStatus OnUpdate() override {
        MyFunction::Shared()->UsunStrzalke(object);
        return TaskStatus::Success;
    }
};

// The line along which a dash will go, with a crosshair at its end.
class PokazTrajekt : public TreeAction {
public:
    TreeValue<Vector3> PozAtaku;
    TreeValue<Ref<LineRenderer>> LineR;
    float OddsetSpeed = 5;                   // its picture runs on by so many lengths of itself a second
    Shared_Object Celownik;

    void OnStart() override { Show(true); }
    void OnEnd() override { Show(false); }
    TaskStatus OnUpdate() override {
        if (Celownik.Get()) Celownik->SetPosition(PozAtaku);
        if (!LineR.Get()) return TaskStatus::Running;
        LineR->points = {Position(), PozAtaku};
        if (LineR->material) LineR->material->textureOffset.x = -std::fmod(Time::Now() * OddsetSpeed, 1.0f);
        return TaskStatus::Running;
    }

private:
    void Show(bool on) {
        if (Celownik.Get()) Celownik->SetActive(on);
        if (LineR.Get()) LineR->SetEnabled(on);
    }
};

// Where a way ends: at its goal, or at the first wall before it.
class StopsAtWall : public TreeAction {
public:
    TreeValue<Vector3> Goal, End;
    TaskStatus OnUpdate() override {
        const Vector3 goal = Goal;
        const RayHit wall = Physics::LineAs(object->layer, Position().XY(), goal.XY(), ContactFilter(OnLayer::Walls, false));
        End = wall ? Vector3(wall.point) : goal;
        return TaskStatus::Running;
    }
};

class PlayAudioE : public TreeAction {
public:
    std::vector<Ref<AudioEvent_>> AudioEvent__;   // one of them
    Shared_AudioEvent_ AudioEvent_Shared;         // and this one
    float Vel = 1;                                // volume
    int Source = 1;
    TaskStatus OnUpdate() override {
        if (!AudioEvent__.empty()) Play(Random::Of(AudioEvent__));
        Play(AudioEvent_Shared);
        return TaskStatus::Success;
    }

private:
    void Play(const Ref<AudioEvent_>& sound) {
        if (sound) sound->PlayInPoz(Position(), Source, Vel);
    }
};

// Only what came from the pool goes back to it.
class DespawnujZPooli : public TreeAction {
public:
    std::string PoolName = "P";
    TaskStatus OnUpdate() override {
        Pool* pool = Pools::Find(PoolName);
        return pool && pool->Gave(object) && pool->GiveBack(object) ? TaskStatus::Success : TaskStatus::Failure;
    }
};

class SpamCoin : public TreeAction {
public:
    Ref<Object> Coin;                             // template
    TaskStatus OnUpdate() override {
        Pools::Get("P").Take(Coin, Position());
        return TaskStatus::Success;
    }
};

// A thief is caught: it goes up in golden smoke, and a coin stays.
class SpamEfektGold : public SpamCoin {
public:
    TaskStatus OnUpdate() override {
        if (myPart::instance) myPart::instance->SpamGoldSmoke(Position());
        SpamCoin::OnUpdate();
        GiveBackOrDestroy(Ref<Object>(object));
        return TaskStatus::Success;
    }
};

// The carrier opens its bay.
class SpamujWrogowZeStatku : public TreeAction {
public:
    Shared_Object ObiektZWrogami;
    TaskStatus OnUpdate() override {
        if (!ObiektZWrogami->Get<I_CzyMamJeszczeJednostki>()->CzyMamJeszczeJednostki()) return TaskStatus::Failure;
        ObiektZWrogami->SetActive(true);
        return TaskStatus::Success;
    }
};

DESCRIBE_FROM(PokazWykrzyk, TreeTask)
DESCRIBE_FROM(OzlacanieEfekt, TreeTask)
DESCRIBE_FROM(PokazObStrzalka, TreeTask)
DESCRIBE_FROM(StrzlkaOff, TreeTask)
DESCRIBE_FROM(PokazTrajekt, TreeTask, PozAtaku, LineR, Celownik, OddsetSpeed)
DESCRIBE_FROM(StopsAtWall, TreeTask, Goal, End)
DESCRIBE_FROM(PlayAudioE, TreeTask, AudioEvent__, AudioEvent_Shared, Vel, Source)
DESCRIBE_FROM(DespawnujZPooli, TreeTask, PoolName)
DESCRIBE_FROM(SpamCoin, TreeTask, Coin)
DESCRIBE_FROM(SpamEfektGold, SpamCoin)
DESCRIBE_FROM(SpamujWrogowZeStatku, TreeTask, ObiektZWrogami)
