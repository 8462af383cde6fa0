#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/math/Curve.h"
#include "engine/object/Component.h"
#include "game/common/fights/Contracts.h"

class AudioEvent_;
class DamageEffectController;
class EnemyAimPoints;
class MySetColor;
class PirateLeechBoss2D;
class Sprite;
class SpriteRenderer;

// A segment of a leech: its head, one of its body, or the tail. Armour takes the blows first; below it is soft. It looks
// to the right.
class PirateLeechPart2D : public Component, public ITakeDamage {
public:
    Ref<SpriteRenderer> armor, inner;
    Ref<MySetColor> hurtColor;                       // added when it is missing
    float hurtFlashAttack = 0.008f, hurtFlashHold = 0.045f, hurtFlashRelease = 0.14f;   // s
    Ref<DamageEffectController> armorDamageMarks, innerDamageMarks;
    std::vector<Ref<Sprite>> gutsVariants, armorVariants, beakVariants;   // one is drawn by lot
    Ref<SpriteRenderer> beak;                        // shown on heads
    Ref<AudioEvent_> headFormationSound;
    float headFormationDuration = 2.8f;              // s until a new head is there
    Ease headFormationEase = Ease::OutBack;
    std::vector<Ref<SpriteRenderer>> engineLights;   // they pulse, and never flash
    int maxArmor = 90, maxInner = 65;
    bool isHead = false;
    float knockbackMultiplier = 1, maxKnockbackImpulse = 6;
    bool targetable = true;                          // guns may aim at it

    int ID() const override;
    int HitPoints() const override { return Destroyed ? 0 : ArmorLife + InnerLife; }
    void TakeDamage(DamageInfo& info) override;

    int Index = 0;                                   // in its leech; 0: the head
    int ArmorLife = 0, InnerLife = 0;
    bool Destroyed = false;

    Vector2 MouthPosition() const;
    Vector2 MouthDirection() const;
    bool HurtFlashActive() const;

    // --- For its leech
    void Initialize(Ref<PirateLeechBoss2D> owner, int chainIndex);   // whole
    void Rebind(Ref<PirateLeechBoss2D> owner, int chainIndex);       // as it is
    void PromoteToHead();
    void SetTargetable(bool value);
    void ApplyDamage(int amount, Vector2 point);     // without a push
    void VisualTick(float time);                     // each frame
    void PlaySwarmCharge(float duration);            // the beak trembles
    void StopSwarmCharge();
    void PlayHeadFormation();                        // a beak grows
    void ShakeHeadFormation();
    std::vector<Ref<SpriteRenderer>> OwnSprites() const;   // without lights, glows and those of other segments

    void OnCreate() { Restore(); }
    void OnEnable() { RegisterTarget(); }
    void Start();
    void OnDisable();

private:
    void Restore();
    void ResetDamageMarks();
    void RefreshDamageMarks(Vector2 point);
    void SelectArt();
    void ShowBeak();
    void FlashHurt();
    void StopFormation();
    void RegisterTarget();
    void UnregisterTarget();

    Ref<PirateLeechBoss2D> boss;
    Ref<EnemyAimPoints> aimProvider;
    Vector3 beakScale;
    Tween swarmCharge;
    Quaternion beakAtRest;
    std::vector<Tween> formation;
    bool artSelected = false, flashReady = false;
};
