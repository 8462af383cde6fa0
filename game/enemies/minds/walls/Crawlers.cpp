#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/enemies/minds/Conventions.h"

// What crawlers do besides crawling.

// Off the surface, then ahead.
class JumpUpFWD : public TreeAction {
public:
    Shared_Object ObjRig;                      // none: the tree's own
    float JumpForce = 10, JumpForceInDirection = 5;
    TreeValue<int> Kierunek = 1;

    void OnAwake() override { body = (ObjRig.Get() ? ObjRig.Get().get() : object)->Get<Body>(); }
    void OnStart() override {
        body->SetVelocity({body->Velocity().x, 0});
        body->AddImpulse(Vector2(0, 10) + body->object->Up().XY() * JumpForce);
        StartRoutine(Ahead());
    }

private:
    Routine Ahead() {
        co_await Seconds(0.2f);
        if (body) body->AddImpulse(body->object->Right().XY() * (JumpForceInDirection * static_cast<float>(Kierunek.Get())));
    }
    Ref<Body> body;
};

// The captain walks below, with nothing between.
class HeIsBelow : public TreeCondition {
public:
    Shared_Vector3Var PlayerPoz;
    Shared_LayerMask Ground;
    float Deep = 10, Wide = 1.3f;              // units
    TaskStatus OnUpdate() override {
        Vector2 way = (PlayerPoz->position - Position()).XY();
        bool below = way.y < -2 && way.y > -Deep && std::fabs(way.x) < Wide && Minds::OnScreen(*object);
        return below && !Physics::Ray(Position().XY(), way, way.Length(), ContactFilter(Ground.Get(), false)) ? TaskStatus::Success : TaskStatus::Running;
    }
};

// Falls off walls and ceilings, until there is ground below.
class LetGo : public TreeAction {
public:
    Shared_LayerMask Ground;
    void OnStart() override {
        body = Get<Body>();
        damping = body->linearDamping;
        gravity = body->gravityScale;
        body->linearDamping = 0;
        body->gravityScale = 3;
        since = 0;
    }
    void OnEnd() override {
        if (!body) return;
        body->linearDamping = damping;
        body->gravityScale = gravity;
    }
    TaskStatus OnUpdate() override {
        constexpr float Longest = 3, Start = 0.2f, Near = 0.7f;   // s, s, units
        since += Time::Delta();
        bool landed = since > Start && Physics::Ray(Position().XY(), {0, -1}, Near, ContactFilter(Ground.Get(), false));
        return landed || since > Longest ? TaskStatus::Success : TaskStatus::Running;
    }

private:
    Ref<Body> body;
    float damping = 0, gravity = 0, since = 0;
};

// --- Its target. Two of the names say the opposite of what is answered; trees count on the answers.

class LookingNowAndThen : public TreeAction {
public:
    Shared_Object Target;
    float CoIleSekundSprawdzam = 1;            // s
    TaskStatus OnUpdate() override {
        CzasSprawdzania += Time::Delta();
        if (CzasSprawdzania <= CoIleSekundSprawdzam) return TaskStatus::Running;
        return Look();
    }

protected:
    virtual TaskStatus Look() = 0;
    void Rest() { CzasSprawdzania = 0; }

private:
    float CzasSprawdzania = 1;                 // at once for the first time
};

// Succeeds when the target is too far away.
class CzyTargetNieJestZaDaleko : public LookingNowAndThen {
public:
    TreeValue<float> Odleglosc = 10.0f;

protected:
    TaskStatus Look() override {
        if (!Target.Get()) return TaskStatus::Running;
        Rest();
        return Distance(Position(), Target->Position()) > Odleglosc ? TaskStatus::Success : TaskStatus::Running;
    }
};

// Succeeds when the target has left the picture; then the flag is off.
class CzyTargetPozaEkranem : public LookingNowAndThen {
public:
    Ref<MyFunction> myFunction;
    TreeValue<bool> CzyPozaEkranem;

protected:
    TaskStatus Look() override {
        Rest();
        CzyPozaEkranem = !Target.Get() || myFunction->CzyWKamerze(Target->Position());
        return CzyPozaEkranem ? TaskStatus::Running : TaskStatus::Success;
    }
};

// Succeeds when the target is behind the enemy, or right above or below it.
class CzyTargetZMojejStrony : public TreeCondition {
public:
    TreeValue<int> Kierunek = 1;
    Shared_Object Target;
    TaskStatus OnUpdate() override {
        if (!Target.Get()) return TaskStatus::Failure;
        float ahead = (Target->Position().x - Position().x) * static_cast<float>(Kierunek.Get());
        return ahead > 0 ? TaskStatus::Failure : TaskStatus::Success;
    }
};

DESCRIBE_FROM(JumpUpFWD, TreeTask, ObjRig, JumpForce, JumpForceInDirection, Kierunek)
DESCRIBE_FROM(HeIsBelow, TreeTask, PlayerPoz, Ground, Deep, Wide)
DESCRIBE_FROM(LetGo, TreeTask, Ground)
DESCRIBE_FROM(LookingNowAndThen, TreeTask, Target, CoIleSekundSprawdzam)
DESCRIBE_FROM(CzyTargetNieJestZaDaleko, LookingNowAndThen, Odleglosc)
DESCRIBE_FROM(CzyTargetPozaEkranem, LookingNowAndThen, myFunction, CzyPozaEkranem)
DESCRIBE_FROM(CzyTargetZMojejStrony, TreeTask, Kierunek, Target)
