/*
 * Keeps track of the weapon in hand and its shots, and decides each frame whether the trigger is
 * pulled. Update turns sticks, mouse, touch or a seen enemy into a Pulse, which starts the IFire
 * on the same object and lets go a moment later. The gun reports each shot through OdbierzPocisk,
 * which counts it and, when the captain's weapon runs out, moves on to another. Changes of weapon
 * go through WybieramBron, which sets the pause between pulls and, for the captain, raises
 * ChangeWeapon.
 */
#include "game/combat/guns/PlayerWeapon.h"

#include "engine/animation/Animator.h"
#include "engine/data/Log.h"
#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/work/Digging.h"
#include "game/combat/guns/BiblBroniLoaderVer2.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/UfoGunControll.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/fights/Contracts.h"
#include "game/common/GameplayMilestones.h"
#include "game/controls/ControlSystemManager.h"
#include "game/items/loot/BombaLauncher.h"
#include "game/planet/outposts/PlanetOutpostHouse.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(PlayerWeapon, JestemPlayerem_, BibliotBroni, WybranaBrom, Anim, HideGunB, HideGun, HideGunOff, NextWeapon)

const ZalogantData& PlayerWeapon::Record() const {
    // Static, so that the returned reference stays valid for a gunner without a record or a
    // captain without a saved game.
    static const ZalogantData beginner;
    if (!JestemPlayerem_) return Strzelec ? *Strzelec : beginner;
    return DataCr::instance && DataCr::instance->InstDataKlas->PlayerZalogData ? *DataCr::instance->InstDataKlas->PlayerZalogData : beginner;
}

// --- Life

void PlayerWeapon::OnEnable() {
    // If it stayed true after an interrupted FireOff, Update and DubbleTap would never pull the
    // trigger again.
    FireOffEnum = false;
    if (!JestemPlayerem_) return;
    Actions::NextWeapon.Add(this, &PlayerWeapon::ChooseNext);
    Actions::DubbleTap.Add(this, &PlayerWeapon::DubbleTap);
    if (!HideGunB) PlayHold();
    if (MyShip_Manager::instance) return;
    Actions::ShowWeaponUI.Raise(true);
    Actions::ChangeWeapon.Raise(WybranaBrom);   // what he brings along
}

void PlayerWeapon::Start() {
    ObjWithIFire = object->Get<IFire>();
    _iCzyWidze = object->Get<I_CzyWidze>();
}

void PlayerWeapon::OnDisable() {
    if (!JestemPlayerem_) return;
    Actions::NextWeapon.Remove(this, &PlayerWeapon::ChooseNext);
    Actions::DubbleTap.Remove(this, &PlayerWeapon::DubbleTap);
    Actions::ShowWeaponUI.Raise(false);
}

// --- Which weapon

void PlayerWeapon::PlayHold() {
    if (!Anim || !WybranaBrom) return;
    Anim->CrossFadeSeconds(WybranaBrom->AnimSetup, 0.1f, FigureLayer::Gun);
    if (!WybranaBrom->AnimFire.empty()) Anim->Play(WybranaBrom->AnimFire, FigureLayer::Face, 0);
}

void PlayerWeapon::WybieramBron(Ref<WeaponObject> WeaponObjZebrany, bool Silent) {
    if (!WeaponObjZebrany) return WylaczBronKtoraMam();
    WybranaBrom = WeaponObjZebrany;
    // A basic weapon that comes to his hand this way doesn't replace his own choice.
    if (JestemPlayerem_ && BibliotBroni && !WybranaBrom->BronPodstawowa) BibliotBroni->Chosen = WybranaBrom;
    if (!Silent && WybranaBrom->PickUpSound) WybranaBrom->PickUpSound->Play(3, 1);
    if (!HideGunB) PlayHold();
    FireRateTimeToSet = WybranaBrom->GetFireRate(JestemPlayerem_, Record());
    // Fired at 10.0 s with a pause of 0.5 s and drawn again at 10.2 s, it has 0.3 s left. So
    // changing to and fro doesn't shorten the pause. Below 0 means ready.
    if (JestemPlayerem_) FireRateTime = WybranaBrom->firedAt + FireRateTimeToSet - Time::Now();   // each gun has its own pause
    if (JestemPlayerem_) Actions::ChangeWeapon.Raise(WybranaBrom);
}

void PlayerWeapon::WylaczBronKtoraMam() {
    if (Anim) Anim->CrossFadeSeconds("NoGuns", 0.1f, FigureLayer::Gun);
    WybranaBrom = nullptr;
}

void PlayerWeapon::HideGun() {
    // WybranaBrom stays, so HideGunOff can draw the same weapon again.
    HideGunB = true;
    if (ObjWithIFire) ObjWithIFire->FireAction(false);
    if (Anim) Anim->CrossFadeSeconds("NoGuns", 0.1f, FigureLayer::Gun);
}

void PlayerWeapon::HideGunOff() {
    // Cleared before WybieramBron, which plays the hold only while the gun isn't put away.
    HideGunB = false;
    if (!WybranaBrom && BibliotBroni && !BibliotBroni->WeaponsInf.empty()) WybranaBrom = BibliotBroni->WeaponsInf[0].JakaBron;
    WybieramBron(WybranaBrom, false);
}

void PlayerWeapon::NextWeapon() {
    if (!JestemPlayerem_ || !BibliotBroni || BibliotBroni->WeaponsInf.empty()) return;
    WybieramBron(BibliotBroni->After(WybranaBrom), false);
}

void PlayerWeapon::ChooseNext() {
    NextWeapon();
    // Unlike WybieramBron, this makes a basic weapon his choice as well.
    if (BibliotBroni) BibliotBroni->Chosen = WybranaBrom;
}

bool PlayerWeapon::Chose() const { return WybranaBrom && BibliotBroni && BibliotBroni->Chosen == WybranaBrom; }

void PlayerWeapon::WybierzNajlepszaBron() {
    if (!BibliotBroni || BibliotBroni->WeaponsInf.empty()) return;
    const WeaponClass* best = &BibliotBroni->WeaponsInf[0];
    for (const WeaponClass& one : BibliotBroni->WeaponsInf) {
        // At a tie the earlier one stays: of 20, 50 and 50 shots the second entry wins.
        if (one.Ile > best->Ile) best = &one;
    }
    WybieramBron(best->JakaBron, false);
}

// A new weapon brings a second load along.
void PlayerWeapon::ZebralemBron(Ref<WeaponObject> WeaponObjZebrany, int Ammo) {
    if (!BibliotBroni || !WeaponObjZebrany) return;
    // With Ammo 30 a new weapon ends up with 60 shots, while an owned one with 12 left gets 42.
    if (!BibliotBroni->GetWeaponClassByGun(WeaponObjZebrany)) BibliotBroni->WeaponsInf.push_back({WeaponObjZebrany, Ammo});
    BibliotBroni->GetWeaponClassByGun(WeaponObjZebrany)->Ile += Ammo;
    WeaponObjZebrany->Reload();
    WybranaBrom = WeaponObjZebrany;
    const Ref<PlayerStateMenager> hands = object->Get<PlayerStateMenager>();
    // While he carries or digs, the weapon is only selected and HideGunB stays as it is. Otherwise
    // HideGunOff draws it.
    const bool full = hands && (hands->CurrentState() == hands->NiesieState.get() || hands->CurrentState() == hands->KopanieState.get());
    full ? WybieramBron(WybranaBrom, false) : HideGunOff();
}

void PlayerWeapon::OdbierzPocisk() {
    WeaponClass* owned = BibliotBroni ? BibliotBroni->GetWeaponClassByGun(WybranaBrom) : nullptr;
    if (!owned) return;
    if (!WybranaBrom->InfonityAmmo) --owned->Ile;
    if (JestemPlayerem_) {
        WybranaBrom->firedAt = Time::Now();
        Actions::ChangeAmmo.Raise(owned->Ile);
    }
    // A gunner keeps his weapon at 0 shots; only the captain changes to another.
    if (WybranaBrom->InfonityAmmo || owned->Ile >= 1 || !JestemPlayerem_) return;
    // Emptied first, so that the last line of the method can tell whether TakeInHand gave him
    // something. If not, NextWeapon looks for one.
    WybranaBrom = BibliotBroni->Chosen = nullptr;
    const Ref<BiblBroniLoaderVer2> worn = object->Get<BiblBroniLoaderVer2>();
    if (worn && DataCr::instance && !BibliotBroni->CzyMamAmmoPozaBroniaPodsawoaa()) worn->TakeInHand();
    WybranaBrom ? WybieramBron(WybranaBrom, false) : NextWeapon();
}

// --- The trigger

std::optional<bool> PlayerWeapon::TriggerInHand() const {
    if (!JestemPlayerem_) return {};
    if (BombaLauncher::instance || threw) return false;   // it is for the bomb in his hand
    const ControlType type = ControlSystemManager::ActiveType();
    const InputPlayer* player = Controllers::Player(0);
    if (ControlSystemManager::UsesPhysicalJoystick(type)) return player && PullsByStick(*player, type);
    if (ControlSystemManager::UsesKeyboardMouse(type)) return ControlSystemManager::GetFireButton(player);
    // True only in the frame in which OnFireHold was called. Without a finger the answer is none
    // and not false, which leaves AutoFire its turn in Update.
    if (touchedAt == Time::Now()) return true;
    return {};
}

static float Tilt(const InputPlayer& player) { return Vector2(player.Axis("Look Horizontal"), player.Axis("Look Vertical")).Length(); }

bool PlayerWeapon::PullsByStick(const InputPlayer& player, ControlType type) const {
    const float tilt = Time::Now() < aimsGadgetUntil ? 0 : Tilt(player);
    // A tilt of 0.6 fires with PhysicJoystickV2, while the other type needs the full 1. While a
    // gadget is aimed the tilt counts as 0, but the Fire button still works in V2.
    return type == ControlType::PhysicJoystickV2 ? tilt > 0.25f || player.Held("Fire") : tilt >= 1;
}

// Where the gun fires by itself. A house shoots, but follows nobody: no shots that can run out go to one that he leaves behind.
bool PlayerWeapon::KeepsShots() const {
    constexpr float Near = 6;   // world units
    const Ref<CzyWidzeWroga_Ufo> sight = object->Get<CzyWidzeWroga_Ufo>();
    const Ref<UfoControll> steering = object->Get<UfoControll>();
    const Ref<Object> enemy = sight ? sight->WybranyWrogTenDoKtoregoCeluje : nullptr;
    if (WybranaBrom->InfonityAmmo || !steering || !enemy || !enemy->GetAbove<PlanetOutpostHouse>()) return false;
    const Vector2 way = (enemy->Position() - object->Position()).XY();
    // A negative product means he is steered away: the enemy at (8, 0) and a push of (-1, 0) give
    // -8. Standing still gives 0, so the gun goes on firing.
    return way.Length() > Near && Dot(steering->Push(), way) < 0;
}

void PlayerWeapon::Update() {
    FireRateTime -= Time::Delta();
    const InputPlayer* player = Controllers::Player(0);
    // It feeds on its own last value: set by the press made while the launcher is there, it stays
    // true until the button is up, even if the launcher is gone by then.
    threw = ControlSystemManager::GetFireButton(player) && (threw || (BombaLauncher::instance && player && player->WentDown("Fire")));
    constexpr float LetsGo = 0.5f;   // s; no thumb is off the stick at once
    // Moved on each frame while the launcher exists. If that goes at 20.0 s, the tilt is ignored
    // until 20.5 s, or until the stick is back at 0.
    if (BombaLauncher::instance) aimsGadgetUntil = Time::Now() + LetsGo;
    else if (!player || Tilt(*player) == 0) aimsGadgetUntil = 0;
    const std::optional<bool> trigger = TriggerInHand();
    const Ref<New_Triger_Mine> hammer = trigger == true ? object->Get<New_Triger_Mine>() : nullptr;
    if (hammer && hammer->TakesTrigger()) return;
    if (trigger == true && HideGunB && !MyShip_Manager::instance) return Actions::WlaczStateWalki.Raise();   // he draws it; it has yet to turn to where he aims
    // Must come before the release below, or a trigger that is let go would cut a pulse short.
    if (HideGunB || !WybranaBrom || FireOffEnum) return;
    if (trigger == false) return OnFireRelase(true);
    const bool seesOne = _iCzyWidze && _iCzyWidze->CzyWidze && _iCzyWidze->CzyMogeStrzelac;
    if (FireRateTime <= 0 && (trigger == true || (WybranaBrom->AutoFire && seesOne && !KeepsShots()))) Pulse();
}

void PlayerWeapon::DubbleTap(Vector3 Pos) {
    constexpr float Near = 3;
    if (!ControlSystemManager::UsesTouch() || Distance(object->Position().XY(), Pos.XY()) <= Near) return;   // a mouse has a trigger
    if (HideGunB && !MyShip_Manager::instance) Actions::WlaczStateWalki.Raise();   // he draws it, unless his hands are full
    bool seesOne = _iCzyWidze && _iCzyWidze->CzyWidze;
    // An AutoFire weapon that sees an enemy fires by itself, so a tap doesn't turn it away from
    // him.
    if (HideGunB || !WybranaBrom || FireOffEnum || FireRateTime > 0 || (WybranaBrom->AutoFire && seesOne)) return;
    // Turned before the Pulse, as the burst may shoot at once.
    if (Ref<UfoGunControll> gun = object->Get<UfoGunControll>()) gun->AimAtPlace(Pos);
    Pulse();
}

void PlayerWeapon::Pulse() {
    OnFireStart(true);
    StartRoutine(FireOff());
}

void PlayerWeapon::OnFireStart(bool CzyPlayer) {
    if (!ObjWithIFire || HideGunB || FireRateTime > 0) return;
    if (JestemPlayerem_ && CzyPlayer) GameplayMilestones::Report(MilestoneKind::PlayerDefense, nullptr, "", 0, 0, 0);
    FireRateTime = FireRateTimeToSet;   // before its last shot brings the next gun to his hand
    ObjWithIFire->FireAction(true);
}

void PlayerWeapon::OnFireHold(bool) { touchedAt = Time::Now(); }
bool PlayerWeapon::ShotsRunOut() const { return WybranaBrom && !WybranaBrom->InfonityAmmo; }

bool PlayerWeapon::WasTouched() const {
    constexpr float Moment = 0.3f;   // s
    return Time::Now() - touchedAt < Moment;
}

void PlayerWeapon::OnFireRelase(bool) {
    if (ObjWithIFire) ObjWithIFire->FireAction(false);
}

Routine PlayerWeapon::FireOff() {
    // Keeps Update from starting a second pulse during the wait. It is cleared after the release,
    // so that the two can't overlap.
    FireOffEnum = true;
    co_await RealSeconds(0.1f);
    OnFireRelase(true);
    FireOffEnum = false;
}
