#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/common/fights/Contracts.h"

class AudioEvent_;
class Collider;
class MyFunction;
class SpriteRenderer;
class Vector3Var;
struct Contact;

// Glass that breaks when it is touched or hit. It is whole again when it is switched on.
class Szyba : public Component, public ITakeDamage {
public:
    Ref<MyFunction> MyFunctionSkr;
    LayerMask ZCzymKoliduje = LayerMask(0);     // whose touch breaks it
    Ref<Collider> MyKol;
    Ref<SpriteRenderer> SpriteR;
    std::vector<Ref<Object>> SpamPoz;           // where pieces fly from
    Ref<Object> PartGlass;                      // template of flying glass
    Ref<AudioEvent_> GlassSound;
    bool SpamujSkrawwekSVG = false;             // pieces of wall fly as well
    bool SpamujSkrawkiDsziury = false;          // one stays in the hole
    Ref<Object> RzeczyDoWlaczeniaPoRozw;        // on while it is broken
    std::vector<Ref<Object>> ZespSrkawki;
    Ref<Object> ZespamowaneSkrawki;

    int ID() const override { return 0; }
    int HitPoints() const override { return 0; }
    void TakeDamage(DamageInfo& damageInfo) override { Rozwal(damageInfo.Obiekt); }
    void Rozwal(Ref<Object> breaker);

    void OnEnable();
    void OnDestroy();
    void OnTriggerBegin(const Contact& contact);
};

// Something good that flies from enemy to hero and back.
class FlyPowerUp : public Component {
public:
    Ref<MyFunction> myFunction;
    Ref<Vector3Var> PlayerPoz;
    Vector3 CelPoz;                             // where to
    float Speed = 4, SpeeSmot = 0.3f;           // world units/s; s that its turns take
    void OnEnable() { StartRoutine(ChooseGoals()); }
    void Update();

private:
    Routine ChooseGoals();
    float AngleS = 0, SmothS = 0;
};
