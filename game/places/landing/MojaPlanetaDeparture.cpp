/*
 * Takes the captain off the planet in a chain of steps, each starting the next. A full lander or
 * finished missions ask for a fetch; once that passes its checks, the lander collects him, the
 * gate is set above it, it flies there, ship and gate close up, and the progress is saved before
 * GameMenager takes over. JuzOdlecialem lets the fetch begin once, and gone guards the entry into
 * the gate in the same way. On a mining planet Update decides in each frame whether a button may
 * offer the same fetch.
 */
#include <cmath>

#include "engine/animation/Spring.h"
#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/hints/PointerManager.h"
#include "game/interface/Themes.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/flow/GameMenager.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/items/perks/Perks_Window.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/places/view/BoundryControll.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"

// --- The lander fetches him

void MojaPlaneta::OnShipIsFullEvent() {
    LedzPoPlayeraiZabierzGoZTad([] {});
}

void MojaPlaneta::WszystkieMisjeWykonane() {
    // Raised from the callback, so the text comes when the fetch really begins, not while the
    // request is still being put off.
    if (!MiningPlanet::IsActive()) LedzPoPlayeraiZabierzGoZTad([] { Actions::TextLevelClear.Raise(); });
}

// What ends an area has to be beaten, or the area stays as it was.
static bool StillUndecided() { return BitwaKontroler::Rages() && !GameMenager::instance->TripGoesOn(); }

// Whatever asks for it, he leaves once. Who has just fallen isn't chased: he may still be revived.
void MojaPlaneta::LedzPoPlayeraiZabierzGoZTad(std::function<void()> whenItComes) {
    const Ref<Object>& captain = MyFunctionSkr->Player;
    if (GameMenager::instance->DebugPlaceMode || JuzOdlecialem || !MiniStatek_Obsluga::instance || !ZespamowanyStatek) return;
    // Such a request is dropped, not stored. JuzOdlecialem is still false, so a later call can
    // succeed.
    if (StillUndecided()) return;   // a full lander waits: the end of the battle calls it
    if (MyFunctionSkr->PlayerIsDead || !captain) {
        // Every half second all checks run anew. If several requests wait, the first to get
        // through sets JuzOdlecialem and the others end at the first check.
        Tweens::Wait(0.5f, [this, whenItComes] { LedzPoPlayeraiZabierzGoZTad(whenItComes); }).SetTarget(this);
        return;
    }
    // Set before the button is taken away: from now on CanOfferMiningDeparture says no, so the
    // next Update can't bring it back.
    JuzOdlecialem = true;
    HideMiningDeparture();
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Wylacz();
    if (!ZespamowanyStatek->ActiveSelf()) {   // he had come without it
        ZespamowanyStatek->SetPosition(EnterExitFromPlanetSkr->object->Position());
        ZespamowanyStatek->SetActive(true);
    }
    whenItComes();
    MiniStatek_Obsluga::instance->ZbierzGracza(ZespamowanyStatek, captain, [this] { WciagajPlayera4(); });
}

// --- Off through the gate

void MojaPlaneta::WciagajPlayera4() {
    EnterExitFromPlanetSkr->object->SetPosition(ZespamowanyStatek->Position() + Vector3(0, 6, 0));
    const Ref<Object>& end = EnterExitFromPlanetSkr->Koniec;
    if (Ref<CameraRig> rig = MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets(0.5f);
        rig->AddTarget(end, 1, 1, 0.5f);
    }
    Vector3 way = end->Position() - ZespamowanyStatek->Position();
    constexpr float Hull = 1.5f, Swing = 6;   // world units below its middle; how far it takes a run-up where nothing is in the way
    // The run-up leads away from the gate and must not push the hull into the ground. With ground
    // 4.5 units below the middle, room is (4.5 - 1.5) / 6 = 0.5 and the bump 25 instead of 50; at
    // 1.5 or less there is none.
    const RayHit ground = Physics::Ray(ZespamowanyStatek->Position().XY(), {0, -1}, Hull + Swing, ContactFilter(MaskaZiemiIPlanety, false));
    const float room = ground ? Clamp01((ground.distance - Hull) / Swing) : 1;
    ZespamowanyStatek->Get<SpringPose>()->Bump(way.Normalized() * (-50 * room));
    // Called by name, so the string has to change with the method. The delay leaves the run-up its
    // time before the spring gets a new goal.
    CallLater("LecDoTeleportu", 0.3f);
}

void MojaPlaneta::LecDoTeleportu() {
    // The bump may have moved the lander since WciagajPlayera4, so the gate is set above it anew.
    EnterExitFromPlanetSkr->object->SetPosition(ZespamowanyStatek->Position() + Vector3(0, 6, 0));
    EnterExitFromPlanetSkr->Open();
    Ref<SpringPose> spring = ZespamowanyStatek->Get<SpringPose>();
    spring->frequency = {2, 2, 2};
    spring->damping = {0.8f, 0.8f, 0.8f};
    spring->MoveTo(EnterExitFromPlanetSkr->Koniec->Position());
    Actions::OdlatujeStatkiem.Raise();
    StartRoutine(LecDoTeleportu2());
}

// Ends on nearness or on time, whichever comes first: a lander held up on its way still goes into
// the gate after 3 s. Depth doesn't count.
Routine MojaPlaneta::LecDoTeleportu2() {
    constexpr float Near = 3, Longest = 3;   // world units, s
    for (float passed = 0; passed < Longest; passed += Time::Delta()) {
        if (Distance(ZespamowanyStatek->Position().XY(), EnterExitFromPlanetSkr->Koniec->Position().XY()) <= Near) break;
        co_await NextFrame();
    }
    NaWejscieDoTeleportExit();
}

void MojaPlaneta::NaWejscieDoTeleportExit() {
    // The first call gets the old value, false, and goes on; later ones return, so the tweens and
    // the timer below start once.
    if (std::exchange(gone, true)) return;
    if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->RemovePointer(EnterExitFromPlanetSkr->object);   // he is there
    if (GameMenager::instance->TripGoesOn() && PerkiTriger::instance) PerkiTriger::instance->Uruchom();   // time stands still meanwhile
    JuzOdlecialem = true;
    HideMiningDeparture();
    ToCoCiagnieNaLinie::WszyscyOddaja();   // it is in the hold when the goods are counted
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Wylacz();
    const Vector3 end = EnterExitFromPlanetSkr->Koniec->Position();
    const Ref<Object>& captain = MyFunctionSkr->Player;
    // An active captain counts as the ship himself, otherwise the lander does. Hence each
    // component is tested before it is used.
    Ref<Object> ship = captain && captain->Active() ? captain : ZespamowanyStatek;   // in which he sits
    if (Ref<Statek> lander = ship->Get<Statek>()) {
        lander->LockIn();
        if (lander->DziekOdlatywanie) lander->DziekOdlatywanie->PlayInPoz(ship->Position(), 2, 1);
    }
    // Spring and body are stopped first, or they would work against the tween that moves the ship.
    if (Ref<SpringPose> spring = ship->Get<SpringPose>()) spring->SetEnabled(false);
    if (Ref<Body> body = ship->Get<Body>()) {
        body->SetVelocity({});
        body->SetSimulated(false);
    }
    // The shrinking starts 0.1 s late and takes 0.2 s, so it ends together with the move at 0.3 s,
    // before the gate closes at 0.5 s.
    Tweens::Move(ship, {end.x, end.y, ship->Position().z}, 0.3f);
    Tweens::Scale(ship, 0.01f, 0.2f).SetDelay(0.1f);
    CallLater("ZamknijTeleportIBajBaj", 0.5f);
}

void MojaPlaneta::ZamknijTeleportIBajBaj() {
    if (EnterExitFromPlanetSkr->EfektExit) EnterExitFromPlanetSkr->EfektExit->RozwalTo(EnterExitFromPlanetSkr->object->Position());
    EnterExitFromPlanetSkr->Close([this] { Wyjscie(); });
}

void MojaPlaneta::Wyjscie() {
    ToCoCiagnieNaLinie::WszyscyOddaja();   // what was towed since comes along, too
    const Place_Manager& visit = *Place_Manager::instance;
    const bool fled = StillUndecided();
    // Has to precede the save, which is to hold the mark. A mining planet isn't marked, yet it
    // ends in PlaceWon below unless he fled or CzyJestemSwojaPlaneta is set.
    if (!visit.CzyJestemSwojaPlaneta && !MiningPlanet::IsActive() && !fled) DataCr::instance->InstDataKlas->MiejsceZdobyte[visit.PlanetaNanme] = true;   // the next one waits
    DataCr::instance->SaveZmienne(true);
    GameMenager::instance->StartSterowanieZajaca();
    if (visit.CzyJestemSwojaPlaneta || fled) GameMenager::instance->BtnKoniecGryPoSukcesie();
    else GameMenager::instance->PlaceWon();
}

void MojaPlaneta::UsuwanieMiejsca() {
    // Gives back the button, whose callback holds a pointer to this place, and its usual size.
    HideMiningDeparture();
    Place_Manager::instance->SaveAndReleaseMiningPlanet();
    if (Pool* pool = Pools::Find("P")) pool->ReturnAll();
    if (MiniStatek_Obsluga::instance) MiniStatek_Obsluga::instance->Reset();
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Wylacz();
    if (BoundryControll::instance) BoundryControll::instance->WylaczBoundry();
    Destroy(ZespamowanyStatek);
    Destroy(ZespamowanyPlayer);
    Actions::WyjscieZGamePlajuGry.Raise();
}

// --- From a mining planet, when he likes

void MojaPlaneta::Update() { UpdateMiningDeparture(Time::Delta()); }

void MojaPlaneta::UpdateMiningDeparture(float deltaTime) {
    if (!MiningPlanet::IsActive()) return;
    if (Time::RealNow() >= nextMiningResourceCheck) {
        nextMiningResourceCheck = Time::RealNow() + 1;
        miningResourcesLow = Place_Manager::instance->HasFewMiningResources(miningDepartureLowResourceThreshold);
    }
    if (!CanOfferMiningDeparture()) return HideMiningDeparture();
    RequestMiningShipAttraction();
    // Only unbroken time counts, as HideMiningDeparture sets it to 0: after 0.6 s by the lander
    // and a step out of reach, the full second starts over.
    miningNearShipTime += std::max(0.0f, deltaTime);
    if (miningNearShipTime < miningDepartureDelay) return;
    // Stands before the return below, because the pulse has to go on in the frames after the
    // button was requested.
    UpdateMiningDeparturePulse(deltaTime);
    if (offered || !DropButtonManager::instance) return;
    offered = true;
    DropButtonManager::instance->RequestAction(this, MiningPlanet::Text("Odleć", "Depart"), [this] { DepartMiningPlanet(); }, 110);
}

// Pointers are tested before the calls that need them. With few resources left the distance
// doesn't matter: 8 units away he gets the offer then, otherwise only within 6.
bool MojaPlaneta::CanOfferMiningDeparture() const {
    const Ref<GameMenager>& flow = GameMenager::instance;
    const Ref<Object>& captain = MyFunctionSkr->Player;
    if (!MiningPlanet::IsActive() || JuzOdlecialem || !WyszedlPierwszyRazZEStatku || !flow || flow->IsPlayerInputStopped()) return false;
    if (flow->CurrentGameState() != GameMenager::GameState::GamePlay || Time::Scale() <= 0 || MyFunctionSkr->PlayerIsDead) return false;
    if (!captain || !captain->Active() || !ZespamowanyStatek || !ZespamowanyStatek->Active()) return false;
    return miningResourcesLow || Distance(captain->Position().XY(), ZespamowanyStatek->Position().XY()) <= miningDepartureRange;
}

// Runs in each frame without an offer, too; repeated calls change nothing more. The scale is
// restored before the target is forgotten.
void MojaPlaneta::HideMiningDeparture() {
    miningNearShipTime = 0;
    if (miningPulseTarget) miningPulseTarget->SetLocalScale(miningPulseBaseScale);
    miningPulseTarget = nullptr;
    if (std::exchange(offered, false) && DropButtonManager::instance) DropButtonManager::instance->ReleaseAction(this);
}

void MojaPlaneta::RequestMiningShipAttraction() {
    if (!attractPlayerToMiningShip || miningShipAttractionRange <= 0 || miningShipAttractionSpeed <= 0) return;
    constexpr float Low = 0.7f;   // world units below its middle: there he stands on the ground
    const Ref<UfoControll> steering = MyFunctionSkr->Player->Get<UfoControll>();
    if (!steering) return;
    steering->RequestInteractionAttraction(ZespamowanyStatek->Position().XY() - Vector2(0, Low), miningShipAttractionRange, miningShipAttractionSpeed,
                                           miningShipAttractionStopDistance, miningShipAttractionInputThreshold);
}

// The button swells while little is left to dig.
void MojaPlaneta::UpdateMiningDeparturePulse(float deltaTime) {
    constexpr float Swell = 0.06f, Period = 1.4f;   // part of its size, s
    Ref<DropButtonManager> buttons = DropButtonManager::instance;
    Ref<Object> target = miningResourcesLow && buttons && buttons->dropButton ? Ref<Object>(buttons->dropButton->object) : nullptr;
    // The base size is read only when the target changes. Read in every frame, it would include
    // the last swelling and the button would keep growing.
    if (target != miningPulseTarget) {
        if (miningPulseTarget) miningPulseTarget->SetLocalScale(miningPulseBaseScale);
        miningPulseTarget = target;
        miningPulseTime = 0;
        if (target) miningPulseBaseScale = target->LocalScale();
    }
    if (!target) return;
    miningPulseTime += std::max(0.0f, deltaTime);
    // The factor is 1 at the start, 1.06 after 0.7 s, where the cosine is -1, and 1 again after
    // 1.4 s.
    target->SetLocalScale(miningPulseBaseScale * (1 + Swell * 0.5f * (1 - std::cos(2 * Pi * miningPulseTime / Period))));
}

void MojaPlaneta::DepartMiningPlanet() {
    // Checked again at the press, since he may have walked off or the game may have stopped
    // meanwhile.
    if (!CanOfferMiningDeparture() || miningNearShipTime < miningDepartureDelay) return HideMiningDeparture();
    OnShipIsFullEvent();
}
