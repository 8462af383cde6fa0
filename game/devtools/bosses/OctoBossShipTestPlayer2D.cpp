/*
 * Flies a small armed test ship and provides a block that can be broken. Update turns keys, or
 * TestMove, into a direction that PhysicsStep makes into velocity, and shoots through FireAt.
 * FireAt copies a shot under an inactive parent, has PrepareShot set it up there, then frees and
 * wakes it. Damage to the ship goes to the Life on the same object, while the block counts its own
 * health.
 */
#include "game/devtools/bosses/OctoBossShipTestPlayer2D.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/object/Value.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/combat/shots/LaserPocisk.h"
#include "game/combat/shots/Projectiles.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/common/AudioEvent_.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/LightExplo.h"

DESCRIBE(OctoBossShipTestPlayer2D, Projectile, WeaponLibrary, ImpactTemplate, UseOriginalEffects, WeaponIndex, Visual, View, MoveSpeed,
         ShotSpeed, ShotInterval, ShotDamage, TargetMask, ProjectileForceOverride, ExternalInput, NextWeapon, ResetPlayer)
DESCRIBE(OctoSawTestBlock2D, health, id, disappearAtZero)

// --- The ship ---------------------------------------------------------------------------------------------------------

void OctoBossShipTestPlayer2D::OnCreate() {
    life = object->Get<::Life>();
    body = object->Get<Body>();
    spawn = object->Position().XY();
    // Stays inactive, so a copy made below it does not wake before PrepareShot is done with it.
    staging = Object::Create("Inactive projectile preparation", object);
    staging->SetActive(false);
    muzzle = Object::Create("Test muzzle", object);
    aim = Object::Create("Test aim", object);
}

int OctoBossShipTestPlayer2D::HitPoints() const { return life ? life->LifeT : 0; }

void OctoBossShipTestPlayer2D::TakeDamage(DamageInfo& info) {
    // Damage that carries the ship's own Side does not count; PrepareShot gives its bullets the
    // same number. Without a Life, HitPoints is 0, so past this line life is set.
    if (info.ID == Side || info.Damage <= 0 || HitPoints() <= 0) return;
    ++ReceivedHits;
    life->SetLife_(std::max(life->LifeT - info.Damage, 0));
}

void OctoBossShipTestPlayer2D::Update() {
    constexpr float Panel = 165, UsualWidth = 1600;
    // Cleared first, so that PhysicsStep stops a ship without hit points instead of flying it on
    // in the last direction.
    move = {};
    if (HitPoints() < 1) return;
    if (Input::WentDown(Key::N)) NextWeapon();
    if (ExternalInput) {
        move = TestMove;
    } else {
        // 1 if one of the keys is held, else 0, so opposite keys cancel out.
        auto way = [](std::initializer_list<Key> keys) { return std::ranges::any_of(keys, [](Key key) { return Input::Held(key); }) ? 1.0f : 0.0f; };
        move = {way({Key::D, Key::Right}) - way({Key::A, Key::Left}), way({Key::W, Key::Up, Key::Space}) - way({Key::S, Key::Down})};
        // Clicks with y in the last 165 of the height do not shoot. Above a width of 1600 that
        // strip grows: at 3200 by 1800 it is 330, which leaves 1470.
        const float free = static_cast<float>(Screen::height) - Panel * std::max(static_cast<float>(Screen::width) / UsualWidth, 1.0f);
        if (Input::Held(MouseButton::Left) && View && Input::Pointer().y < free) FireAt(View->ScreenToWorld(Input::Pointer()).XY());
    }
    if (Visual && std::fabs(move.x) > 0.01f) {
        const Vector3 scale = Visual->LocalScale();
        // The old sign is taken off first; otherwise flying left would flip the picture in every
        // frame.
        Visual->SetLocalScale({std::fabs(scale.x) * Sign(move.x), scale.y, scale.z});
    }
}

void OctoBossShipTestPlayer2D::PhysicsStep() {
    // Two keys at once give (1, 1), which is shortened to length 1, so diagonal flight is no
    // faster.
    if (body) body->SetVelocity(ClampLength(move, 1) * MoveSpeed);
}

// --- Its shots --------------------------------------------------------------------------------------------------------

Ref<WeaponObject> OctoBossShipTestPlayer2D::SelectedWeapon() const {
    if (!WeaponLibrary || WeaponLibrary->WeaponsInf.empty()) return nullptr;
    // WeaponIndex can be set from outside and may not fit the list: 3 with two weapons picks the
    // last one.
    const int last = static_cast<int>(WeaponLibrary->WeaponsInf.size()) - 1;
    return WeaponLibrary->WeaponsInf[static_cast<size_t>(Clamp(WeaponIndex, 0, last))].JakaBron;
}

std::string OctoBossShipTestPlayer2D::WeaponLabel() const {
    const Ref<WeaponObject> weapon = SelectedWeapon();
    return weapon ? weapon->name : "Test shot";
}

void OctoBossShipTestPlayer2D::NextWeapon() {
    // The max keeps an empty list from dividing by 0. With 4 weapons, 3 goes back to 0.
    if (WeaponLibrary) WeaponIndex = (WeaponIndex + 1) % std::max(static_cast<int>(WeaponLibrary->WeaponsInf.size()), 1);
}

bool OctoBossShipTestPlayer2D::FireAt(Vector2 target) {
    constexpr float BeforeShip = 1.2f;
    float lasts = 4;
    // Moved before the checks below, so a beam fired earlier, which has this object as its
    // AimPoint, follows the target even while no new shot may leave.
    aim->SetPosition(target);
    const Ref<WeaponObject> weapon = SelectedWeapon();
    const Vector2 here = object->Position().XY(), way = (target - here).Normalized();
    // Projectile is used only when no weapon is selected. A weapon with an empty PrefPocisk fires
    // nothing.
    const Ref<Object> source = weapon ? weapon->PrefPocisk : Projectile ? Ref<Object>(Projectile->object) : nullptr;
    if (!source || HitPoints() <= 0 || Time::Now() < nextShot || way == Vector2()) return false;
    ++FiredShots;
    // However small its FireRateT, a weapon waits at least 0.05 s between shots.
    nextShot = Time::Now() + (weapon ? std::max(weapon->FireRateT, 0.05f) : ShotInterval);
    muzzle->SetPosition(here + way * BeforeShip);
    const Ref<Object> shot = Copy(source, muzzle->Position(), Quaternion::AroundZ(AngleOf(way)), staging);   // asleep until it is ready
    PrepareShot(*shot, weapon);
    // Has to leave the inactive parent, or SetActive below could not wake it.
    shot->SetParent(nullptr);
    shot->SetActive(true);
    if (const Ref<LaserPocisk> beam = shot->Get<LaserPocisk>()) {   // awake it looked for the captain's gun
        beam->Lufa = muzzle;
        beam->AimPoint = aim;
        beam->wallMask = LayerMask::Of({OnLayer::Default});
        // Half a second longer than the beam's own time: 2 gives 2.5, while 0.2 is raised to 1.
        lasts = std::max(beam->PoJakimCzasieDespawn + 0.5f, 1.0f);
    }
    // A weapon's shot is not pushed here; its speed goes through ISpeed in PrepareShot.
    if (const Ref<Body> flying = shot->Get<Body>(); flying && !weapon) flying->SetVelocity(way * ShotSpeed);
    if (weapon && weapon->AudioFire) weapon->AudioFire->PlayInPoz(muzzle->Position(), 1, weapon->AudioFireVolume);
    // Shots that are gone leave empty references behind; without this the list would grow until
    // ResetPlayer.
    std::erase_if(spawnedShots, [](const Ref<Object>& one) { return !one; });
    spawnedShots.push_back(shot);
    Destroy(shot, lasts);
    return true;
}

void OctoBossShipTestPlayer2D::PrepareShot(Object& shot, const Ref<WeaponObject>& weapon) const {
    constexpr int ShotLayer = 2;
    const LayerMask meets = TargetMask.With(0);
    // With a template, each effect below the shot takes over its described fields, copied by
    // offset, so that different weapons look alike on impact.
    if (!UseOriginalEffects && ImpactTemplate) {
        for (const Ref<EfektRozw>& effect : shot.GetAllBelow<EfektRozw>(true)) {
            for (const Field& field : TypeOf<EfektRozw>().fields) {   // all but its sound
                if (field.name == "SoundToPlay" || field.name == "VolumeSound") continue;
                field.value->Copy(reinterpret_cast<std::byte*>(effect.get()) + field.offset, reinterpret_cast<const std::byte*>(ImpactTemplate.get()) + field.offset);
            }
            // The sound stayed the shot's own, so this switch must follow it and not the template.
            effect->SoundPlay = effect->SoundToPlay.Alive();
        }
    }
    // FireAt sets the lifetime with its own Destroy call, so these are switched off while the shot
    // still sleeps.
    for (const Ref<UsunPoCzasie>& remover : shot.GetAllBelow<UsunPoCzasie>(true)) remover->SetEnabled(false);
    for (const Ref<Collider>& solid : shot.GetAllBelow<Collider>(true)) {
        solid->object->layer = ShotLayer;
        solid->SetMeets(meets);
    }
    if (const Ref<TrigerPocisk> bullet = shot.Get<TrigerPocisk>()) {
        bullet->UseID = true;
        bullet->SetupID(Side);
        bullet->ScianaZiemia = LayerMask::Of({OnLayer::Default});
        bullet->RozwalajSciany = false;
        bullet->ObiektyITD_Metal = bullet->WybuchajNaWarstwieLayer = LayerMask(0);
        bullet->ObiektyITD_Body = TargetMask;
        if (ProjectileForceOverride >= 0) bullet->ForceOdrzutu = ProjectileForceOverride;
        // Without an effect for bodies, a hit on one shows the effect for walls.
        if (!bullet->HitBodyEfekt) bullet->HitBodyEfekt = bullet->HitWalEfekt;
    }
    if (const Ref<ISetDamage> damage = shot.Get<ISetDamage>()) damage->SetupDamage(weapon ? weapon->DamageT : ShotDamage);
    if (const Ref<ISpeed> speed = shot.Get<ISpeed>()) speed->SetupSpeed(weapon ? weapon->Speed : ShotSpeed);
    if (const Ref<HomingProjectile> seeker = shot.Get<HomingProjectile>()) seeker->targetLayer = TargetMask;
}

void OctoBossShipTestPlayer2D::ResetPlayer() {
    // The member is emptied before the first Destroy, and the loop walks the old list on its own.
    for (const Ref<Object>& shot : std::exchange(spawnedShots, {})) {
        if (shot) Destroy(shot);
    }
    if (life) life->SetLife_(life->LifeMax);
    if (body) {
        body->SetPosition(spawn);
        body->SetVelocity({});
    }
    ReceivedHits = FiredShots = 0;
    nextShot = 0;
    TestMove = move = {};
}

// --- The block --------------------------------------------------------------------------------------------------------

void OctoSawTestBlock2D::OnCreate() {
    // The health set in the scene is what ResetBlock goes back to, so it is kept before the first
    // hit.
    initialHealth = health;
    initialPosition = object->Position();
    initialRotation = object->Rotation();
}

void OctoSawTestBlock2D::TakeDamage(DamageInfo& info) {
    // A hit of 0 damage counts here, unlike on the ship.
    if (info.ID == id || health <= 0 || info.Damage < 0) return;
    // Decided before health changes: 80 on a health of 70 is the last hit and leaves 0, not -10.
    const bool last = info.Damage >= health;
    health = std::max(health - info.Damage, 0);
    ++Hits;
    if (last && disappearAtZero) object->SetActive(false);
}

void OctoSawTestBlock2D::ResetBlock() {
    Hits = 0;
    health = initialHealth;
    // The last hit may have switched the block off.
    object->SetActive(true);
    object->SetPose(initialPosition, initialRotation);
    if (const Ref<Body> body = object->Get<Body>()) {
        body->SetVelocity({});
        body->SetAngularVelocity(0);
    }
}
