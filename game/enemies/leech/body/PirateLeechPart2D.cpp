/*
 * Keeps the life of one leech segment and what shows it: pictures, damage marks, hurt flash and
 * beak. A blow enters through TakeDamage, which pushes the segment and hands the amount to
 * ApplyDamage; that takes it from armour and then from the inside, and tells the boss the outcome.
 * Being a target for guns follows from four states together (playing, targetable, not destroyed,
 * enabled), so RegisterTarget checks them again whenever one may have changed. Beak animations
 * rely on the scale that ShowBeak recorded.
 */
#include "game/enemies/leech/body/PirateLeechPart2D.h"

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageEffectController.h"
#include "game/common/AudioEvent_.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/effects/MySetColor.h"
#include "game/enemies/leech/PirateLeechBoss2D.h"
#include "game/enemies/leech/show/PirateLeechBreachCharge2D.h"
#include "game/enemies/leech/show/PirateLeechEmissionOverlay2D.h"

DESCRIBE(PirateLeechPart2D, armor, inner, hurtColor, hurtFlashAttack, hurtFlashHold, hurtFlashRelease, armorDamageMarks,
         innerDamageMarks, gutsVariants, armorVariants, beakVariants, beak, headFormationSound, headFormationDuration,
         headFormationEase, engineLights, maxArmor, maxInner, isHead, knockbackMultiplier, maxKnockbackImpulse, targetable)

// --- Life and damage --------------------------------------------------------------------------------------------------

int PirateLeechPart2D::ID() const { return boss ? boss->ID() : 0; }

void PirateLeechPart2D::Start() {
    RegisterTarget();
    ResetDamageMarks();
}

void PirateLeechPart2D::OnDisable() {
    UnregisterTarget();
    StopFormation();
    if (hurtColor) hurtColor->ClearSharedSpriteFlash();
}

void PirateLeechPart2D::Initialize(Ref<PirateLeechBoss2D> owner, int chainIndex) {
    // Must come before Rebind: that registers the segment as a target, which is refused as long as
    // Destroyed is set.
    Restore();
    Rebind(owner, chainIndex);
}

void PirateLeechPart2D::Rebind(Ref<PirateLeechBoss2D> owner, int chainIndex) {
    boss = owner;
    Index = chainIndex;
    RegisterTarget();
}

void PirateLeechPart2D::TakeDamage(DamageInfo& info) {
    // A leech can't hurt its own segments: blows that carry the boss's ID are dropped here.
    if (Destroyed || info.Damage < 1 || (boss && info.ID == boss->ID())) return;
    const Vector2 here = object->Position().XY(), point = info.HitPoint.value_or(here);
    if (boss && boss->UsesFixedJoints() && info.KnockbackStrenght > 0) {
        Vector2 way = info.Direction;
        // A blow without a direction pushes away from the object that dealt it.
        if (way.LengthSquared() < 0.0001f && info.Obiekt) way = here - info.Obiekt->Position().XY();
        // With the default values a strength of 10 is cut to 6, while 4 stays 4.
        const Vector2 impulse = way.Normalized() * std::min(maxKnockbackImpulse, info.KnockbackStrenght * knockbackMultiplier);
        const Ref<Body> body = object->Get<Body>();
        if (body && body->Kind() == BodyKind::Dynamic) body->AddImpulseAt(impulse, point);
        else if (isHead) boss->ApplyHeadKnockback(impulse);
    }
    ApplyDamage(info.Damage, point);
}

void PirateLeechPart2D::ApplyDamage(int amount, Vector2 point) {
    if (amount < 1 || Destroyed) return;
    FlashHurt();
    // What the armour can't absorb goes on to the inside. With 90 armour and 65 inside, a blow of
    // 100 breaks the armour, absorbs 90 and leaves 65 - 10 = 55. Armour that is already at 0
    // doesn't count as breaking again.
    const bool breaks = ArmorLife > 0 && amount >= ArmorLife;
    const int absorbed = std::min(ArmorLife, amount);
    ArmorLife -= absorbed;
    InnerLife = std::max(InnerLife - (amount - absorbed), 0);
    if (breaks && armor) armor->SetEnabled(false);
    RefreshDamageMarks(point);
    const Ref<PirateLeechPart2D> self = this;
    if (InnerLife < 1) {
        // The segment is dead, off the target list and without collision before the boss hears of
        // it, so whatever the boss does in PartDestroyed meets the final state. A blow that breaks
        // the armour and kills at once reports just the death.
        Destroyed = true;
        UnregisterTarget();
        if (const Ref<Collider> solid = object->Get<Collider>()) solid->SetEnabled(false);
        if (boss) boss->PartDestroyed(self, point);
    } else if (boss) {
        if (breaks) boss->PartArmorBroken(self, point);
        else boss->PartHit(self, point);
    }
}

void PirateLeechPart2D::Restore() {
    SelectArt();
    Destroyed = false;
    ArmorLife = maxArmor;
    InnerLife = maxInner;
    for (const Ref<SpriteRenderer>& picture : {armor, inner}) {
        if (!picture) continue;
        picture->color = Color();
        picture->SetEnabled(true);
    }
    if (const Ref<Collider> solid = object->Get<Collider>()) solid->SetEnabled(true);
    ResetDamageMarks();
}

void PirateLeechPart2D::ResetDamageMarks() {
    for (const Ref<DamageEffectController>& marks : {armorDamageMarks, innerDamageMarks}) {
        if (marks) marks->InitializeScene();
    }
    // The marks were just set up afresh, so they are given the present life again, with the
    // segment's own middle as the point.
    RefreshDamageMarks(object->Position().XY());
}

void PirateLeechPart2D::RefreshDamageMarks(Vector2 point) {
    if (armorDamageMarks) {
        // The maximum is kept at 1 or more, so a segment set up with no armour doesn't pass on a
        // maximum of zero.
        armorDamageMarks->ProcessLifeChanges(static_cast<float>(ArmorLife), static_cast<float>(std::max(maxArmor, 1)), point);
        armorDamageMarks->object->SetActive(ArmorLife > 0 && !Destroyed);
    }
    if (innerDamageMarks) {
        innerDamageMarks->ProcessLifeChanges(static_cast<float>(InnerLife), static_cast<float>(std::max(maxInner, 1)), point);
        innerDamageMarks->object->SetActive(!Destroyed);
    }
}

// --- Guns find it -----------------------------------------------------------------------------------------------------

void PirateLeechPart2D::SetTargetable(bool value) {
    targetable = value;
    if (value) RegisterTarget();
    else UnregisterTarget();
}

void PirateLeechPart2D::RegisterTarget() {
    // Callers needn't check anything themselves: OnEnable, Start, Rebind and SetTargetable all end
    // up here, and a call at the wrong time does nothing.
    if (!Engine::Playing() || !targetable || Destroyed || !ActiveAndEnabled()) return;
    if (!aimProvider) aimProvider = object->GetOrAdd<EnemyAimPoints>();
    EnemyAimPoints::Point region;
    region.label = "Leech part";
    region.aimCollider = object->Get<Collider>();
    region.healthSource = this;
    aimProvider->Configure(object, {region});
    aimProvider->SetEnabled(true);
    std::vector<Ref<Object>>& enemies = MyFunction::Shared()->EnemyList;
    // Several of those calls may follow one another, so the object is added just when it isn't in
    // the list yet.
    if (std::ranges::find(enemies, Ref<Object>(object)) == enemies.end()) enemies.push_back(object);
}

void PirateLeechPart2D::UnregisterTarget() {
    if (aimProvider) aimProvider->SetEnabled(false);
    std::erase(MyFunction::Shared()->EnemyList, Ref<Object>(object));
}

// --- Pictures ---------------------------------------------------------------------------------------------------------

// Keeps the width of what was there.
static void ChooseSprite(const Ref<SpriteRenderer>& picture, const std::vector<Ref<Sprite>>& variants) {
    if (!picture || variants.empty()) return;
    const Ref<Sprite>& chosen = Random::Of(variants);
    if (!chosen) return;
    // A sprite 3 wide at scale 0.8 covers 2.4; a chosen one that is 4 wide then gets scale 0.6. An
    // empty renderer is taken as 2.4 wide.
    const float width = picture->sprite ? picture->sprite->Size().x * picture->object->LocalScale().x : 2.4f;
    picture->sprite = chosen;
    picture->object->SetLocalScale(width / std::max(chosen->Size().x, 0.01f));
}

void PirateLeechPart2D::SelectArt() {
    // The lot is drawn once per segment, so Restore can run again without changing how it looks.
    if (std::exchange(artSelected, true)) return;
    ChooseSprite(inner, gutsVariants);
    ChooseSprite(armor, armorVariants);
    ShowBeak();
}

void PirateLeechPart2D::ShowBeak() {
    if (!beak) return;
    if (isHead) {
        if (!beak->sprite && !beakVariants.empty()) {
            beak->sprite = Random::Of(beakVariants);
        }
        beak->object->SetLocalScale(1);
    }
    beak->SetEnabled(isHead);
    // PlayHeadFormation grows the beak to this scale and StopFormation puts it back, so it has to
    // be read while no tween is changing it.
    beakScale = beak->object->LocalScale();
}

void PirateLeechPart2D::PromoteToHead() {
    isHead = true;
    ShowBeak();
}

Vector2 PirateLeechPart2D::MouthPosition() const {
    constexpr float WithoutBeak = 2.1f;
    if (!beak || !beak->sprite) return object->Position().XY() + object->Right().XY() * WithoutBeak;
    const Rect area = beak->sprite->Area();
    // The middle of the sprite's right edge, taken in the beak's own space so that its turn and
    // scale count.
    return beak->object->PointToWorld(Vector2(area.Max().x, area.Center().y)).XY();
}

// Taken from the beak if there is one, so the direction swings along while PlaySwarmCharge shakes
// it.
Vector2 PirateLeechPart2D::MouthDirection() const { return (beak ? beak->object : object)->Right().XY(); }

std::vector<Ref<SpriteRenderer>> PirateLeechPart2D::OwnSprites() const {
    std::vector<Ref<SpriteRenderer>> own;
    for (const Ref<SpriteRenderer>& picture : object->GetAllBelow<SpriteRenderer>(true)) {
        const bool light = std::ranges::find(engineLights, picture) != engineLights.end();
        // Other segments may hang below this one, so a picture counts just if the nearest segment
        // above it is this one.
        if (light || picture->object->GetAbove<PirateLeechPart2D>(true).get() != this) continue;
        if (picture->object->GetAbove<PirateLeechBreachCharge2D>(true) || picture->object->GetAbove<PirateLeechEmissionOverlay2D>(true)) continue;
        own.push_back(picture);
    }
    return own;
}

void PirateLeechPart2D::FlashHurt() {
    constexpr Color White;
    if (boss) boss->SuspendBreachChargeColor(*this);
    // The sprites are gathered at the first blow and kept; a picture added to the segment later
    // won't flash.
    if (!std::exchange(flashReady, true)) {
        if (!hurtColor) hurtColor = object->GetOrAdd<MySetColor>();
        hurtColor->SpirtisSFShadow = OwnSprites();
        hurtColor->SharedSpriteFlash = true;
        hurtColor->MyFuctionSkr = MyFunction::Shared();
        hurtColor->InitializeSharedSpriteFlash();
    }
    hurtColor->ChangeKolorOverlayTween(White, hurtFlashAttack, hurtFlashHold, hurtFlashRelease);
}

bool PirateLeechPart2D::HurtFlashActive() const { return hurtColor && hurtColor->SharedFlashActive(); }

void PirateLeechPart2D::VisualTick(float time) {
    // The flash advances by the frame's delta, while the time passed in drives just the lights.
    // Without this tick a flash that has begun would stand still.
    if (HurtFlashActive()) hurtColor->TickSharedSpriteFlash(Time::Delta());
    // Swings between 0.3 and 1 about twice a second; green follows from 0.286 to 0.44.
    const float glow = 0.65f + 0.35f * std::sin(13 * time);
    for (const Ref<SpriteRenderer>& light : engineLights) {
        if (light) light->color = {1, 0.22f * glow + 0.22f, 0.04f, glow};
    }
}

// --- The beak ---------------------------------------------------------------------------------------------------------

void PirateLeechPart2D::PlaySwarmCharge(float duration) {
    if (!isHead || !beak || !ActiveAndEnabled()) return;
    // Ends a running shake first, which turns the beak back; otherwise a tilted rotation would be
    // stored as the one at rest.
    StopSwarmCharge();
    beakAtRest = beak->object->LocalRotation();
    swarmCharge = Tweens::ShakeRotation(beak->object, {0, 0, 8}, duration, 24, 60);
}

void PirateLeechPart2D::StopSwarmCharge() {
    if (!swarmCharge) return;
    swarmCharge.Kill();
    beak->object->SetLocalRotation(beakAtRest);
}

void PirateLeechPart2D::PlayHeadFormation() {
    if (!isHead || !beak || !ActiveAndEnabled()) return;
    beak->object->SetLocalScale(0.001f);
    // OutBack shoots a little past the full size before it settles there.
    formation.push_back(Tweens::Scale(beak->object, beakScale, headFormationDuration).SetEase(headFormationEase));
    if (headFormationSound) headFormationSound->PlayInPoz(object->Position(), 1, 0.55f, this);
}

void PirateLeechPart2D::ShakeHeadFormation() {
    for (const Ref<SpriteRenderer>& picture : {armor, inner, beak}) {
        // Broken armour has its picture switched off and is left out, as is the beak of a segment
        // that isn't a head.
        if (picture && picture->ActiveAndEnabled()) {
            formation.push_back(Tweens::ShakePosition(picture->object, {0.12f, 0.18f, 0}, headFormationDuration, 20, 60));
        }
    }
}

void PirateLeechPart2D::StopFormation() {
    StopSwarmCharge();
    for (Tween& one : formation) one.Kill();
    formation.clear();
    // A zero scale means that ShowBeak has not recorded one yet; setting it would make the beak
    // vanish.
    if (beak && beakScale != Vector3()) beak->object->SetLocalScale(beakScale);
}
