#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/enemies/minds/Conventions.h"

// What an enemy sees and hears. Most of these answer "running" while there is nothing, and so hold their branch.

// --- Along each eye, with a line that shows where it looks

class Seeing : public TreeCondition {
public:
    Shared_Objects Oczy;                       // eyes
    TreeValue<float> JakDalekoWidzi = 10.0f;   // units
    Shared_LayerMask CoWidzi, LayerWrog;       // what it sees, walls too; whom it looks for
    Shared_Object Target;                      // whom it saw
    TreeValue<std::string> Spared;             // a tag: whoever has it is left alone

    void OnStart() override { ShowLines(ShowsLines()); }
    void OnEnd() override { ShowLines(false); }
    TaskStatus OnUpdate() override {
        for (const Ref<Object>& eye : Oczy.Get()) {
            if (!eye) continue;
            RayHit hit = Minds::Look(*eye, JakDalekoWidzi, CoWidzi);
            if (hit && LayerWrog.Get().Has(hit.collider->object->layer) && (Spared.Get().empty() || hit.collider->object->tag != Spared.Get()) && Counts()) {
                Target = Ref<Object>(hit.collider->object);
                return TaskStatus::Success;
            }
            if (Ref<LineRenderer> line = eye->Get<LineRenderer>()) {
                line->points = {eye->Position(), hit ? Vector3(hit.point) : eye->Position() + eye->Right() * JakDalekoWidzi.Get()};
            }
        }
        return TaskStatus::Running;
    }

protected:
    virtual bool ShowsLines() const { return true; }
    virtual bool Counts() const { return true; }

private:
    void ShowLines(bool on) {
        for (const Ref<Object>& eye : Oczy.Get()) {
            if (Ref<LineRenderer> line = eye ? eye->Get<LineRenderer>() : nullptr) line->SetEnabled(on);
        }
    }
};

// The captain; only from within the picture, if asked.
class CzyWidzePlayera : public Seeing {
public:
    bool CzyZebyWidziecMuszBycWKamerze = true;

protected:
    bool Counts() const override { return !CzyZebyWidziecMuszBycWKamerze || Minds::OnScreen(*object); }
};

// Anybody, unseen.
class CzyWidzeWroga : public Seeing {
protected:
    bool ShowsLines() const override { return false; }
};

// --- Straight at the captain, from the first eye. They differ in who counts and in what they answer when they see nobody.

class SeeingHim : public TreeCondition {
public:
    Shared_Objects Oczy;
    TreeValue<float> JakDalekoWidzi = 10.0f;
    Shared_LayerMask CoWidzi;
    Shared_Vector3Var PozPlayera;
    bool CzyZebyWidziecMuszBycWKamerze = true;

protected:
    TaskStatus LookAtHim(float distance, LayerMask him, TaskStatus nobody) {
        if (Oczy.Get().empty() || !Oczy.Get()[0]) return nobody;
        Vector3 eye = Oczy.Get()[0]->Position();
        RayHit hit = Physics::Ray(eye.XY(), Minds::Towards(eye, PozPlayera->position).XY(), distance, ContactFilter(CoWidzi.Get(), false));
        bool sees = hit && him.Has(hit.collider->object->layer) && (!CzyZebyWidziecMuszBycWKamerze || Minds::OnScreen(*object));
        if (!sees) return nobody;
        seen = hit.collider->object;
        return TaskStatus::Success;
    }
    Ref<Object> seen;
};

class CzyWidzePlayera2 : public SeeingHim {
public:
    Shared_Object Target;
    TaskStatus OnUpdate() override {
        TaskStatus answer = LookAtHim(JakDalekoWidzi, LayerMask::Of({OnLayer::Hero, OnLayer::SightTarget}), TaskStatus::Running);
        if (answer == TaskStatus::Success) Target = seen;
        return answer;
    }
};

class CzyWidzePlayera3 : public SeeingHim {
public:
    Shared_LayerMask PlayerWarstwa = LayerMask::Of({OnLayer::Hero});
    TaskStatus OnUpdate() override { return LookAtHim(JakDalekoWidzi, PlayerWarstwa, TaskStatus::Running); }
};

class CzyWidzePlayera4 : public SeeingHim {
public:
    bool JestliFalseToRobRunning = false;
    TaskStatus OnUpdate() override { return LookAtHim(JakDalekoWidzi, LayerMask::Of({OnLayer::Hero, OnLayer::TowLine}), JestliFalseToRobRunning ? TaskStatus::Running : TaskStatus::Failure); }
};

// Nothing stands between them, however far he is.
class CzyPlayerNieJestZasl : public SeeingHim {
public:
    CzyPlayerNieJestZasl() { CzyZebyWidziecMuszBycWKamerze = false; }
    TaskStatus OnUpdate() override { return LookAtHim(80000, LayerMask::Of({OnLayer::Hero}), TaskStatus::Failure); }
};

// Runs until all of it has been in the picture for a moment: by then he knows of it. Until it is found outside he still does.
class HasBeenSeen : public TreeCondition {
public:
    TreeValue<float> seconds = 0.5f;

    void OnStart() override { since = Time::Now(); }
    TaskStatus OnUpdate() override {
        const Bounds all = object->Get<Collider>()->GetBounds();
        if (!MyFunction::Shared()->CzyWKamerze(all.Min()) || !MyFunction::Shared()->CzyWKamerze(all.Max())) {
            known = false;
            since = Time::Now();
        }
        known = known || Time::Now() >= since + seconds;
        return known ? TaskStatus::Success : TaskStatus::Running;
    }

private:
    bool known = false;
    float since = 0;
};

// He can step out of the way of what comes from above. In a narrow shaft he can't.
class HasRoomAside : public TreeCondition {
public:
    Shared_Vector3Var PozPlayera;
    Shared_LayerMask Ground;
    TaskStatus OnUpdate() override {
        constexpr float Wide = 4.5f;   // units from wall to wall
        float room = 0;
        for (const Vector2 way : {Vector2(-1, 0), Vector2(1, 0)}) {
            const RayHit wall = Physics::Ray(PozPlayera->position.XY(), way, Wide, ContactFilter(Ground, false));
            room += wall ? wall.fraction * Wide : Wide;
        }
        return room < Wide ? TaskStatus::Failure : TaskStatus::Success;
    }
};

// Fails as soon as a wall is near.
class CzyWidzeSciane : public TreeCondition {
public:
    Shared_Objects Oczy;
    float Dystans = 1;
    Shared_LayerMask CoWidzi;
    TaskStatus OnUpdate() override {
        for (const Ref<Object>& eye : Oczy.Get()) {
            if (eye && Minds::Look(*eye, Dystans, CoWidzi)) return TaskStatus::Failure;
        }
        return TaskStatus::Running;
    }
};

// --- Others

// Some enemy is near the home point; only to the side.
class CzyEnemyBLisko : public TreeCondition {
public:
    TreeValue<Vector2> StartPoz;
    TreeValue<float> MaxStartPozOdleglosc = 5.0f;
    TaskStatus OnUpdate() override {
        for (const Ref<Object>& enemy : MyFunction::Shared()->EnemyList) {
            if (enemy && std::fabs(enemy->Position().x - StartPoz.Get().x) < MaxStartPozOdleglosc) return TaskStatus::Success;
        }
        return TaskStatus::Failure;
    }
};

// The carrier can drop more of them.
class CzyMamJeszczeJednostki : public TreeCondition {
public:
    Shared_Object ObiektZWrogami;
    TaskStatus OnUpdate() override { return ObiektZWrogami->Get<I_CzyMamJeszczeJednostki>()->CzyMamJeszczeJednostki() ? TaskStatus::Success : TaskStatus::Failure; }
};

// What comes through the ground listens: it hears who goes or digs on, and finds who keeps still later.
class HearsHim : public TreeCondition {
public:
    Shared_Vector3Var PlayerPoz;
    TreeValue<float> seconds = 20.0f;

    void OnStart() override {
        began = Time::Now();
        stood = PlayerPoz->position.XY();
    }
    TaskStatus OnUpdate() override {
        constexpr float Step = 2;              // units; who was only pushed keeps still
        return Distance(stood, PlayerPoz->position.XY()) > Step || Time::Now() > began + seconds ? TaskStatus::Success : TaskStatus::Running;
    }

private:
    float began = 0;
    Vector2 stood;
};

DESCRIBE_FROM(Seeing, TreeTask, Oczy, JakDalekoWidzi, CoWidzi, LayerWrog, Target, Spared)
DESCRIBE_FROM(CzyWidzePlayera, Seeing, CzyZebyWidziecMuszBycWKamerze)
DESCRIBE_FROM(CzyWidzeWroga, Seeing)
DESCRIBE_FROM(SeeingHim, TreeTask, Oczy, JakDalekoWidzi, CoWidzi, PozPlayera, CzyZebyWidziecMuszBycWKamerze)
DESCRIBE_FROM(CzyWidzePlayera2, SeeingHim, Target)
DESCRIBE_FROM(CzyWidzePlayera3, SeeingHim, PlayerWarstwa)
DESCRIBE_FROM(CzyWidzePlayera4, SeeingHim, JestliFalseToRobRunning)
DESCRIBE_FROM(CzyPlayerNieJestZasl, SeeingHim)
DESCRIBE_FROM(HasBeenSeen, TreeTask, seconds)
DESCRIBE_FROM(HasRoomAside, TreeTask, PozPlayera, Ground)
DESCRIBE_FROM(CzyWidzeSciane, TreeTask, Oczy, Dystans, CoWidzi)
DESCRIBE_FROM(CzyEnemyBLisko, TreeTask, StartPoz, MaxStartPozOdleglosc)
DESCRIBE_FROM(CzyMamJeszczeJednostki, TreeTask, ObiektZWrogami)
DESCRIBE_FROM(HearsHim, TreeTask, PlayerPoz, seconds)
