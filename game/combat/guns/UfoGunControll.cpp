/*
 * Turns the gun and fires it. PlayerWeapon calls FireAction, which starts the Burst routine; that
 * shoots, pauses and reloads as long as the trigger is held and the same weapon is in hand. Each
 * Shoot reads the barrel's direction, sends out projectiles or pellets and reports back through
 * OdbierzPocisk, which may change the weapon. Meanwhile Update turns the gun by stick, pointer or
 * the chosen target, depending on Aims. The burst waits for the gun to finish turning when a
 * person aims, so both share RotLufa and AimObjLookAt.
 */
#include "game/combat/guns/UfoGunControll.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/camera/CameraRig.h"
#include "engine/input/Controllers.h"
#include "engine/math/Matrix.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/controls/MyMousePointer.h"
#include "game/items/perks/PerkData.h"
#include "game/save/GameSettingsService.h"
#include "game/save/records/ZalogantData.h"

DESCRIBE(UfoGunControll, CzyJestemPlayerem, PlayerStateMenagerSkr, myFunction, PlayrWeaponClass, RotLufa, AimObjLookAt, AimKoierunek, Lufa, LufaKierune,
         LufaKieruDystans, ExraLufaKierunek, LuskiLauucnherDir, perkData, Sound_Atak, BedzieStrzelal, StrzalPociskEvent, czasOdswiezaniaWrogow, aimSyncToleranceDeg, PoolName,
         OdswiezListeWrogow)

// --- Life

void UfoGunControll::OnEnable() {
    // Flags left over from a burst that was cut off would make FireAction believe that one is
    // still running.
    StopBurst();
    if (!CzyJestemPlayerem) return;
    Actions::ChangeWeapon.Add(this, &UfoGunControll::ChangeWeapon);
    // The call goes by name, so a new name for the method must be changed here and in DESCRIBE
    // too.
    CallLater("OdswiezListeWrogow", 0.01f, czasOdswiezaniaWrogow);
}

void UfoGunControll::Start() {
    if (!PlayrWeaponClass) PlayrWeaponClass = object->Get<PlayerWeapon>();
}

void UfoGunControll::OnDisable() {
    Actions::ChangeWeapon.Remove(this, &UfoGunControll::ChangeWeapon);
    CancelCalls();
}

void UfoGunControll::StopBurst() {
    // A stopped routine doesn't reach the line that clears CzyStrzeeam, so the flags are cleared
    // here.
    burst.Stop();
    CzyStrzeeam = isFireT = isReloading = false;
}

void UfoGunControll::ChangeWeapon(Ref<WeaponObject> WaponObj) {
    // ChangeWeapon is also raised for the weapon he already has, as when he draws it again. That
    // must not count as putting it away.
    if (WaponObj != held) {
        if (held) held->putAwayAt = Time::Now();
        // Before the test for a running reload below, which looks at the magazine that this may
        // fill.
        if (WaponObj && WaponObj->ReloadedMeanwhile()) WaponObj->Reload();
        held = WaponObj;
    }
    if (isReloading && WaponObj == reloaded && WaponObj->AmmoInMagazineT <= 0) return;   // he only drew it
    // Closes the StartReload raised by the burst. It has to come before StopBurst, which clears
    // isReloading.
    if (isReloading) Actions::EndReload.Raise();
    StopBurst();
}

// --- The trigger

void UfoGunControll::FireAction(bool Fire) {
    // Stored before the checks, so letting go reaches a running burst, which ends when its loop
    // next looks. Pulling again in time keeps that burst going instead of starting a second one.
    isFireT = Fire;
    if (!Fire || CzyStrzeeam || !PlayrWeaponClass || !PlayrWeaponClass->WybranaBrom) return;
    if (Sound_Atak && Random::Range(0, 10) < 3) Sound_Atak->Play();
    StartBurst();
}

void UfoGunControll::StartBurst() {
    // Set before the routine starts: should that end at once, its own false must come last.
    CzyStrzeeam = true;
    burst = StartRoutine(Burst());
}

// A reload that was broken off, by another weapon for example, isn't left for the next enemy.
void UfoGunControll::ReloadInQuiet() {
    if (!CzyJestemPlayerem || CzyStrzeeam || !PlayrWeaponClass || !PlayrWeaponClass->WybranaBrom) return;
    // FireAction isn't needed for this. The empty magazine alone takes Burst into its loop, and
    // after the reload it ends, unless the trigger has been pulled meanwhile.
    if (PlayrWeaponClass->WybranaBrom->AmmoInMagazineT <= 0) StartBurst();
}

// Shot after shot while the trigger is held. A reload that has begun goes on without it.
Routine UfoGunControll::Burst() {
    Ref<WeaponObject> weapon = PlayrWeaponClass->WybranaBrom;
    // Read once, so a change of the record counts from the next burst on.
    float pause = weapon->GetFireRate(CzyJestemPlayerem, PlayrWeaponClass->Record());
    isReloading = weapon->AmmoInMagazineT <= 0;   // it was put away in the middle of one
    while ((isFireT || isReloading) && PlayrWeaponClass->WybranaBrom == weapon) {
        if (isReloading) {
            // Lets ChangeWeapon recognise the weapon and leave its reload running when he only
            // draws it again.
            reloaded = weapon;
            if (CzyJestemPlayerem) Actions::StartReload.Raise(weapon->GetReloadTime());
            if (weapon->AudioReloading) weapon->AudioReloading->Play(2, 0.5f);
            co_await Seconds(weapon->GetReloadTime());
            isReloading = false;
            weapon->Reload();
            if (CzyJestemPlayerem) Actions::EndReload.Raise();
        } else if (Aims() != AimBy::Target && !IsAimSynced()) {
            // No shot is used up while waiting. If the trigger is let go before the gun has
            // turned, the burst ends without a shot.
            co_await NextFrame();   // the gun still turns
        } else {
            --weapon->AmmoInMagazineT;
            Shoot();
            // Shoot reports to OdbierzPocisk, which may have put another gun in his hands. The
            // loop condition then ends the burst, without the empty sound or the pause of the old
            // weapon.
            if (PlayrWeaponClass->WybranaBrom != weapon) continue;   // that was its last shot
            // A magazine of 3 counts down to 2, 1 and 0. At 0 the pause still passes, then the
            // next round of the loop reloads, even if the trigger is let go.
            isReloading = weapon->AmmoInMagazineT <= 0;
            if (isReloading && weapon->AudioEmpty) weapon->AudioEmpty->Play(2, 0.6f);
            co_await Seconds(pause);
        }
    }
    CzyStrzeeam = false;
}

// --- A shot

int UfoGunControll::Damage() const {
    // A gunner's damage comes from his record, whatever weapon he holds.
    if (!CzyJestemPlayerem) return PlayrWeaponClass->Record().Damage;
    const int damage = PlayrWeaponClass->WybranaBrom->GetDamage(PlayrWeaponClass->Record());
    // 12 from the weapon and 3 from the perk make 15, but 0 stays 0.
    return damage == 0 ? 0 : damage + (perkData ? perkData->DamageInc : 0);   // ice must not kill
}

// Shots that a person aims go exactly there, others scatter a little.
Quaternion UfoGunControll::AnglePocisku(Vector2 direction) const {
    // A direction of 30 degrees with a spread of -4 flies at 26.
    float spread = Aims() == AimBy::Target ? static_cast<float>(Random::Range(-5, 5)) : 0;
    return Quaternion::Euler({0, 0, AngleOf(direction) + spread});
}

void UfoGunControll::Shoot() {
    Ref<WeaponObject> weapon = PlayrWeaponClass->WybranaBrom;
    WeaponClass* owned = PlayrWeaponClass->BibliotBroni ? PlayrWeaponClass->BibliotBroni->GetWeaponClassByGun(weapon) : nullptr;
    // Without shots nothing is fired or reported. A weapon that can run out therefore needs its
    // entry in BibliotBroni, for gunners too.
    if (!weapon->InfonityAmmo && (!owned || owned->Ile <= 0)) return;

    // Turns the gun to the target's present place before the muzzle and the direction are read
    // from it.
    AimBoneUpdate();
    Vector2 muzzle = Lufa->Position().XY(), direction = LufaKierune->Position().XY() - muzzle;
    Ref<Object> target = Aims() == AimBy::Target && PlayerStateMenagerSkr ? PlayerStateMenagerSkr->TargetDoKtoregoCeluje : nullptr;
    // Without a target, listeners get a point ten times as far from the muzzle as LufaKierune is.
    BedzieStrzelal.Raise(target ? target->Position() : Vector3(muzzle + direction * 10));

    if (weapon->PartiklePociski) FirePellets(pellets, direction);
    else FireProjectile(direction);
    // The extra shots cost no ammunition, as OdbierzPocisk is called once for all of them. Each
    // direction uses the emitter with its own index, so sidePellets needs at least as many places
    // as ExraLufaKierunek has entries.
    for (size_t i = 0; i < ExraLufaKierunek.size() && perkData && perkData->TrippleShot; ++i) {
        if (!ExraLufaKierunek[i]) continue;
        Vector2 aside = ExraLufaKierunek[i]->Position().XY() - muzzle;
        if (weapon->PartiklePociski) FirePellets(sidePellets[i], aside);
        else FireProjectile(aside);
    }
    if (ParticleSystem* light = flash.From(weapon->MuzzleFlash, Lufa)) light->Play();
    // The direction is reversed and the knockback halved: a strength of 4 is passed on as 2,
    // against the shot.
    StrzalPociskEvent.Raise(DamageInfo(Lufa, weapon->DamageT, 0, -direction, weapon->KnockbackStrenghtT * 0.5f, DamageType::Pocisk));
    if (PlayrWeaponClass->Anim && PlayrWeaponClass->Anim->LayerCount() > FigureLayer::Face) PlayrWeaponClass->Anim->Play("Fire", FigureLayer::Face, 0);
    if (weapon->AudioFire) weapon->AudioFire->PlayInPoz(muzzle, CzyJestemPlayerem ? 3 : 2, weapon->AudioFireVolume);
    if (weapon->SpamujLuski) {
        if (ParticleSystem* thrown = casings.From(weapon->PartLuski, LuskiLauucnherDir)) thrown->Emit(1);
    }
    if (weapon->ShakeKamHorizontal && weapon->ShakePresetHorizontal && CzyJestemPlayerem && GameSettingsService::CameraShakeEnabled()) {
        // A copy, so the weapon's shared preset stays as it is. Only the length of its strength is
        // kept: (3, 4) with a shot to the right becomes (-5, 0).
        ShakePreset shake = weapon->ShakePresetHorizontal->shake;   // against the shot
        shake.strength = -direction.Normalized() * shake.strength.Length();
        if (Ref<CameraShake> camera = myFunction->CameraRigShake()) camera->Shake(shake);
    }
    // Last, because it may change WybranaBrom, which FireProjectile and FirePellets read for
    // themselves.
    PlayrWeaponClass->OdbierzPocisk();
}

// At the muzzle, or before whoever or whatever is nearer than that; by stick, which can't point at his feet, also if the barrel lies on his back.
Vector3 UfoGunControll::ShotBegins() const {
    constexpr float Low = 0.5f;   // world units below it
    const Vector3 muzzle = Lufa->Position();
    Ref<CzyWidzeWroga_Ufo> sight = object->Get<CzyWidzeWroga_Ufo>();
    const Vector2 shoulder = RotLufa->Position().XY(), barrel = muzzle.XY() - shoulder;
    // From the shoulder and not from the muzzle, since a barrel that reaches into a wall or an
    // enemy would let the shot begin behind its surface.
    const RayHit near = sight ? Physics::LineAs(OnLayer::Shots, shoulder, muzzle.XY(), LayerMask(sight->MaskaWrogow.bits | sight->MaskaScian.bits)) : RayHit();
    // With something 1.0 from the shoulder and the muzzle at 1.5, the shot begins at 0.7.
    if (near) return Vector3(near.point - barrel.Normalized() * 0.3f, muzzle.z);
    const bool feels = sight && Aims() == AimBy::Stick;
    // A circle of radius 0.5 moved along the barrel finds enemies just beside it. Walls don't
    // count here, and a touch at shoulder height or above is ignored.
    const RayHit under = feels ? Physics::CircleCast(shoulder, Low, barrel.Normalized(), barrel.Length(), ContactFilter(sight->MaskaWrogow, false)) : RayHit();
    return under && under.point.y < shoulder.y ? Vector3(under.point, muzzle.z) : muzzle;
}

void UfoGunControll::FireProjectile(Vector2 direction) {
    const WeaponObject& weapon = *PlayrWeaponClass->WybranaBrom;
    // Nothing flies then, but Shoot still counts the shot.
    if (!weapon.PrefPocisk) return;
    Ref<Object> shot = Pools::Get(PoolName).Take(weapon.PrefPocisk, ShotBegins(), AnglePocisku(direction));
    // Set at each shot, as one from the pool may still carry the damage and speed of its last
    // flight.
    if (Ref<ISetDamage> hit = shot->Get<ISetDamage>()) hit->SetupDamage(Damage());
    if (Ref<ISpeed> motion = shot->Get<ISpeed>()) motion->SetupSpeed(weapon.Speed);
}

void UfoGunControll::FirePellets(Emitter& barrel, Vector2 direction) {
    const WeaponObject& weapon = *PlayrWeaponClass->WybranaBrom;
    ParticleSystem* burst = barrel.From(weapon.PartiklePocisk, Lufa);
    if (!burst) return;
    // The emitter is used again and again, so its place, angle, damage and speed are renewed
    // before Play lets out the next pellets.
    burst->object->SetPosition(ShotBegins());
    burst->object->SetRotation(AnglePocisku(direction));
    if (Ref<ISetDamage> hit = burst->object->Get<ISetDamage>()) hit->SetupDamage(Damage());
    burst->startSpeed = weapon.Speed;
    burst->Play();
}

ParticleSystem* UfoGunControll::Emitter::From(const Ref<Object>& wanted, const Ref<Object>& place) {
    if (!wanted || !place) return nullptr;
    // One copy serves until another source is wanted. A new place alone doesn't move it, and a
    // pointer from an earlier call must not be kept, as its object is destroyed on a change.
    if (!made || source != wanted) {
        Destroy(made);
        made = Copy(wanted, place);
        made->SetLocalPosition({});
        source = wanted;
    }
    return made->Get<ParticleSystem>().get();
}

// --- Where it points

UfoGunControll::AimBy UfoGunControll::Aims() const {
    // Gunners are dealt with first, so the player's controls never steer their guns. The captain
    // gets Target when he uses neither a physical stick nor a mouse.
    if (!CzyJestemPlayerem) return AimBy::Target;
    if (ControlSystemManager::UsesPhysicalJoystick()) return AimBy::Stick;
    return ControlSystemManager::UsesKeyboardMouse() ? AimBy::Pointer : AimBy::Target;
}

void UfoGunControll::Aim(Vector2 direction) {
    // A direction this short has no usable angle; the gun stays as it was.
    if (direction.LengthSquared() < 1e-8f) return;
    for (const Ref<Object>& part : {RotLufa, AimObjLookAt}) {
        if (part) part->SetAngle(AngleOf(direction));
    }
}

void UfoGunControll::AimAtPlace(Vector3 place) { Aim((place - RotLufa->Position()).XY()); }

bool UfoGunControll::IsAimSynced() const {
    // With a part missing there is nothing to compare, and false would keep Burst waiting for
    // good.
    if (!RotLufa || !AimObjLookAt) return true;
    return AngleBetween(RotLufa->ToWorld().right.XY(), AimObjLookAt->ToWorld().right.XY()) <= aimSyncToleranceDeg;
}

void UfoGunControll::AimBoneUpdate() {
    // Shoot calls this for everyone, so an aim by stick or pointer has to be left alone here.
    if (Aims() != AimBy::Target) return;
    Ref<Object> target = PlayerStateMenagerSkr ? PlayerStateMenagerSkr->TargetDoKtoregoCeluje : nullptr;
    if (target) Aim((target->Position() - RotLufa->Position()).XY());
}

void UfoGunControll::OdswiezListeWrogow() {
    enemyList.clear();
    if (!myFunction) return;
    for (const Ref<Object>& enemy : myFunction->EnemyList) EnemyAimPoints::AppendTargets(enemy, enemyList);
}

void UfoGunControll::AimWithHelp(Vector2 direction, bool help) {
    constexpr float TurnsEachSecond = 10;
    float best = 5;   // degrees
    celowanyWrog = nullptr;
    Vector2 place = RotLufa->Position().XY();
    for (const Ref<Object>& enemy : enemyList) {
        // The list is renewed only at intervals, so an entry may have become unusable since then.
        if (!help || !EnemyAimPoints::IsTargetUsable(enemy)) continue;
        float off = AngleBetween(direction, enemy->Position().XY() - place);
        // The limit shrinks with each find: of enemies 4, 2 and 3 degrees off, the one at 2 is
        // taken. Exactly 5 is already too far.
        if (off >= best) continue;
        best = off;
        celowanyWrog = enemy;
    }
    if (!celowanyWrog) return Aim(direction);
    float wanted = AngleOf(celowanyWrog->Position().XY() - place);
    // From where it points now; a big turn is not for the help to slow down.
    float from = std::fabs(DeltaAngle(RotLufa->Angle(), wanted)) > 10 ? AngleOf(direction) : RotLufa->Angle();
    // At 0.02 s a frame it covers a fifth of the way: 8 degrees off, it turns by 1.6.
    Aim(Direction(LerpAngle(from, wanted, Time::Delta() * TurnsEachSecond)));
}

// He doesn't carry it pointing behind him, and turns with it to whom he is steered towards.
void UfoGunControll::TurnWithHim() {
    const Ref<CharacterAnimationController> figure = object->Get<CharacterAnimationController>();
    const Ref<CzyWidzeWroga_Ufo> sight = object->Get<CzyWidzeWroga_Ufo>();
    const Ref<UfoControll> steering = object->Get<UfoControll>();
    const bool fights = sight && sight->CzyWidze && PlayrWeaponClass && !PlayrWeaponClass->HideGunB;
    // His own place stands for no enemy. The difference is then 0, and the next line doesn't turn
    // him.
    const Vector3 enemy = fights ? sight->WybranyWrogTenDoKtoregoCeluje->Position() : object->Position();
    if (steering && PlayerStateMenagerSkr && (enemy - object->Position()).x * steering->Push().x > 0) PlayerStateMenagerSkr->OdwrocWKierunkucelu(enemy);
    const Vector2 ahead = AimObjLookAt ? AimObjLookAt->Right().XY() : Vector2();
    // Asked after he may have been turned. Facing left with Kierunek at -1, an aim with x 0.6
    // gives -0.6 and is mirrored; the small limit leaves an upright barrel alone.
    const bool behind = figure && ahead.x * static_cast<float>(figure->Kierunek()) < -0.01f;
    Aim({behind ? -ahead.x : ahead.x, ahead.y});   // the gun itself, too: he may just have drawn it
}

// Who pulls the trigger and leaves the stick alone means the one before him, or towards whom he is steered.
void UfoGunControll::AimAhead() {
    constexpr float Before = 60;   // degrees to each side
    const Ref<CharacterAnimationController> figure = object->Get<CharacterAnimationController>();
    const Ref<CzyWidzeWroga_Ufo> sight = object->Get<CzyWidzeWroga_Ufo>();
    const Ref<UfoControll> steering = object->Get<UfoControll>();
    if (!figure || !steering || !sight || !sight->CzyWidze) return;
    const Vector2 way = (sight->WybranyWrogTenDoKtoregoCeluje->Position() - RotLufa->Position()).XY(), push = steering->Push();
    // Without a push there is no direction to compare, and only the way he faces counts.
    const bool isThere = push != Vector2() && AngleBetween(way, push) < Before;
    if (isThere || AngleBetween(way, {static_cast<float>(figure->Kierunek()), 0}) < Before) Aim(way);
}

// Nor does he stand with his back to where he aims.
void UfoGunControll::FaceAim() {
    constexpr float Aside = 0.2f;
    const Ref<CharacterAnimationController> figure = object->Get<CharacterAnimationController>();
    const Vector3 ahead = AimObjLookAt ? AimObjLookAt->Right() : Vector3();
    // A barrel within about 11 degrees of upright doesn't turn him, so small movements there don't
    // flip him from side to side.
    if (figure && PlayrWeaponClass && !PlayrWeaponClass->HideGunB && std::fabs(ahead.x) > Aside) figure->BedzieStrzlaal(object->Position() + ahead);
}

// Where the gun aims by itself the mark lies on its target.
void UfoGunControll::ShowAim() {
    if (!AimKoierunek) return;
    const Ref<CzyWidzeWroga_Ufo> sight = object->Get<CzyWidzeWroga_Ufo>();
    const Ref<Object> target = Aims() == AimBy::Target && sight && sight->CzyWidze ? sight->WybranyWrogTenDoKtoregoCeluje : nullptr;
    AimKoierunek->SetEnabled(PlayrWeaponClass && !PlayrWeaponClass->HideGunB && (target || Aims() == AimBy::Stick));
    constexpr float Ahead = 3.1f;   // world units
    if (target) AimKoierunek->object->SetPosition(EnemyAimPoints::PlaceOf(target));
    else AimKoierunek->object->SetLocalPosition({Ahead, 0, 0});
    // The mark stays upright, however the gun is turned.
    AimKoierunek->object->SetRotation({});
}

void UfoGunControll::Update() {
    ShowAim();
    ReloadInQuiet();
    if (!RotLufa) return;
    const InputPlayer* player = Controllers::Player(0);
    auto stick = [&](const char* x, const char* y) { return player ? Vector2(player->Axis(x), player->Axis(y)) : Vector2(); };
    constexpr float Tilted = 0.1f;
    switch (Aims()) {
        case AimBy::Stick: {
            Vector2 look = stick("Look Horizontal", "Look Vertical");
            if (look.Length() <= Tilted) {
                TurnWithHim();
                // After TurnWithHim, so that an enemy found by AimAhead has the last word on the
                // angle.
                return player && player->Held("Fire") ? AimAhead() : void();
            }
            AimWithHelp(look.Normalized(), true);
            return FaceAim();
        }
        case AimBy::Pointer: {
            Ref<Camera> camera = Camera::Main();
            if (!camera) return;
            Vector2 way = (camera->ScreenToPlane(Input::Pointer(), RotLufa->Position().z) - RotLufa->Position()).XY();
            // With the pointer this near to the shoulder, tiny movements would swing the gun
            // around, so it keeps its angle. KeyboardMouseV2 gets no help in aiming.
            if (way.Length() > 0.3f) AimWithHelp(way.Normalized(), ControlSystemManager::ActiveType() != ControlType::KeyboardMouseV2);
            return FaceAim();
        }
        case AimBy::Target: break;
    }
    Ref<I_CzyWidze> sight = object->Get<I_CzyWidze>();
    if (sight && sight->CzyWidze) return AimBoneUpdate();
    // Nobody to aim at: where he goes, or straight ahead.
    Vector2 move = CzyJestemPlayerem ? stick("Move Horizontal", "Move Vertical") : Vector2();
    if (move.Length() > Tilted) return Aim(move.Normalized());
    // A burst still running keeps the gun on its target, or where it pointed, instead of lowering
    // it.
    if (CzyStrzeeam) return AimBoneUpdate();
    Ref<CharacterAnimationController> figure = CzyJestemPlayerem && ControlSystemManager::UsesVirtualJoystick() ? nullptr : object->Get<CharacterAnimationController>();
    if (!figure) return;
    // The crew lowers its guns meanwhile, each a little differently.
    const float lowered = CzyJestemPlayerem ? 0 : -48 - static_cast<float>(Id() & 7) * 4;
    const Vector2 way = Direction(lowered);
    // Mirrored by the way he faces, so a lowered gun points before him on both sides.
    Aim({way.x * static_cast<float>(figure->Kierunek()), way.y});
}
