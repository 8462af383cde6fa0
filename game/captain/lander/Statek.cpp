#include "game/captain/lander/Statek.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/data/Log.h"
#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "engine/ui/Picture.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/PlayerVoiceType.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/work/Digging.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/controls/ControlSystemManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/BeginnersHint.h"
#include "game/interface/ScreenPieces.h"
#include "game/interface/ShortTexts.h"
#include "game/items/loot/PartLotSpawner.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/planet/water/PlanetWater.h"
#include "game/progress/tutorials/PlanetTutorial.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Hangar.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(ExitCameraHandoff)
DESCRIBE(Statek, MyFunctionSkr, MaskaGround, AnimStatku, GrLegs, NigiFalowEfekt, SkeletonWSrodku, BtnEnter, BtnExit, KontEnterDoStatku, WlaczGdyNieWSwoimStatku, Hovers,
         PrzyjecieEfekt, StartEngin, DziekOdlatywanie, DzwiekPrzylatywanie, DzwiekNaRozlozeniNog, DzwiekNaZlozeniNog, DzwiekNaOtwarcieOkna, DzwiekNaZamkniecieOkna,
         OtwieramSzybe, OnWysunNogi, OnSchowajNogi, OnExit, OnEnter, NiePokazujBtnWysiadaniaiWsiadania, NieDodawajDoKamery, AnimujNogiGdyZblizamSieDoZiemi,
         PoJakimCzasiWysuwajNogi, PoJakimCzasiWysiadaj, OnOnEnterClicked, OnOnExitClicked, WysunNogi, SchowajNogi, SchowajNogiImidiatly, OtwieranieSzyby,
         SetStatekOtwartyNaStart, SetMozeWchodzic, Sprawdzaj, StepOut, OdradzajZeZwlok)
DESCRIBE(WykrywaczWsiadania, statek, WarstwaPlayera)

// --- The camera while he steps out

Ref<ExitCameraHandoff> ExitCameraHandoff::Begin(CameraRig& rig) {
    Ref<ExitCameraHandoff> handoff = rig.object->Add<ExitCameraHandoff>();
    handoff->startPosition = rig.object->LocalPosition().XY();
    handoff->startSize = rig.ScreenSize().y / 2;
    return handoff;
}

float ExitCameraHandoff::Blend() const {
    float t = Clamp01(elapsed / BlendDuration);
    return t * t * (3 - 2 * t);
}

Vector2 ExitCameraHandoff::OverridePosition(Vector2 wanted, float) {
    if (elapsed >= BlendDuration) Destroy(Ref<Component>(this));
    return startPosition + (wanted - startPosition) * Blend();
}

float ExitCameraHandoff::OverrideHalfHeight(float wanted, float seconds) {
    if (released) elapsed += std::max(seconds, 0.0f);
    return startSize + (wanted - startSize) * Blend();
}

void Statek::EndHandoff() {
    if (exitCameraHandoff) Destroy(Ref<Component>(exitCameraHandoff));
    exitCameraHandoff = nullptr;
}

// --- Its life

void Statek::OnEnable() {
    HasDoneEnough = false;
    MyFunctionSkr->StatekPlayer = object;
    Actions::GoToTheShip.Add(this, &Statek::GoToTheShip);
    Actions::WlaczAutoWsiadanieDoStatku.Add(this, &Statek::ArmBoarding);
    Actions::OdlatujeStatkiem.Add(this, &Statek::TakeCorpseAlong);
    if (WlaczGdyNieWSwoimStatku && !MyShip_Manager::instance) WlaczGdyNieWSwoimStatku->SetActive(true);
    CallLater("Sprawdzaj", 0, 0.2f);
}

void Statek::OnDisable() {
    EndHandoff();
    CancelCalls();
    Actions::GoToTheShip.Remove(this, &Statek::GoToTheShip);
    Actions::WlaczAutoWsiadanieDoStatku.Remove(this, &Statek::ArmBoarding);
    Actions::OdlatujeStatkiem.Remove(this, &Statek::TakeCorpseAlong);
    StopRoutines();
}

bool Statek::HoldsCaptain() {
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    return lander && lander->Get<Statek>()->PlayerIsOnShip;
}

void Statek::Sprawdzaj() {
    if (PlayerIsOnShip) WatchBelow();
    else WatchCaptain();
}

bool Statek::FliesOn() const {
    constexpr float Down = -0.5f, Aside = 0.3f, Fast = 4;   // of a full push; units/s
    const Vector2 push = ControlSystemManager::GetMovementInput(Controllers::Ready() ? Controllers::Player(0) : nullptr);
    return push.y > Down && (std::fabs(push.x) > Aside || std::fabs(object->Get<Body>()->Velocity().x) > Fast);
}

// Whoever hovers below the gate, or flies up to it, isn't landing.
bool Statek::Lands(float height) const {
    constexpr float Low = 3, Sinks = 1;   // world units from its middle, units/s
    const float rises = object->Get<Body>()->Velocity().y;
    return rises < -Sinks || (height < Low && rises < Sinks);
}

void Statek::WatchBelow() {
    if (!AnimujNogiGdyZblizamSieDoZiemi) return;
    double now = Time::NowExact();
    RayHit ground = Physics::Ray(object->Position(), {0, -1}, 7, MaskaGround);
    const bool pad = ground && ground.collider->object->tag == "Lotnisko";
    if (pad && !nadLotniskiem && MenagerMagazynuStatku::instance) MenagerMagazynuStatku::instance->ZrzucToCoMamButton();
    nadLotniskiem = pad;
    if (!ground) {
        TimeGdyNieByloZiemi = now;
        ByloZblizenieDoLotniska = false;
        return SchowajNogi();
    }
    TimeGdyBylaZIemia = now;
    if (now > TimeGdyNieByloZiemi + PoJakimCzasiWysuwajNogi) WysunNogi();
    if (now <= TimeGdyNieByloZiemi + PoJakimCzasiWysiadaj || WyjsciKlkniete || ByloZblizenieDoLotniska || Wsiadam) return;
    if (FliesOn()) {
        constexpr int Lessons = 2;
        if (Place_Manager::instance) TellABeginner("LandToGetOut", "LandToGetOut", Lessons, 5, [] { return HoldsCaptain(); });
    } else if (Lands(ground.distance)) {
        ByloZblizenieDoLotniska = true;
        OnOnExitClicked();
    }
}

void Statek::WatchCaptain() {
    Ref<Object> captain = MyFunctionSkr->Player;
    if (!captain) Wsiadam = false;   // he fell on his way in
    if (!captain) return;
    Vector2 here = object->Position(), way = captain->Position().XY() - here;
    if (AutoWsiadanie && way.Length() <= 5 && !Physics::Ray(here, way, way.Length(), MaskaGround)) OnOnEnterClicked();
    if (!AnimujNogiGdyZblizamSieDoZiemi) return;
    constexpr float Sinks = 0.5f, Lands = 5, Touches = 2.6f;   // units/s; world units from its middle to the ground
    const Ref<Body> body = object->Get<Body>();
    const float reach = body && body->Velocity().y < -Sinks ? Lands : Touches;   // where it hangs, the ground was dug away below it
    auto groundAt = [&](float aside) { return static_cast<bool>(Physics::Ray(here + Vector2(aside, 0), {0, -1}, reach, MaskaGround)); };
    const bool stands = groundAt(-1) && groundAt(1);
    if (Hovers) Hovers->SetActive(!stands);
    if (stands) WysunNogi();
    else SchowajNogi();
}

void Statek::GoToTheShip() {
    Actions::PlayerVoice.Raise(PlayerVoiceType::GoToTheShip);
    ArmBoarding();
    WhenLevelIsFinishedCzekajNaPlayera = true;
}

void Statek::ArmBoarding() {
    ShowButton(BtnEnter, true);
    AutoWsiadanie = true;
}

Routine Statek::NaOdlatywaniePetla() {
    constexpr float Speed = 10;   // world units/s
    while (true) {
        if (const Ref<Object>& corpse = MyFunctionSkr->ZwlokiPlayera) {
            const Vector3 here = corpse->Position();
            corpse->SetPosition({MoveTowards(here.XY(), object->Position().XY(), Speed * Time::Delta()), here.z});
        }
        co_await NextFrame();
    }
}

// --- Legs, canopy, buttons

void Statek::Sound(const Ref<AudioEvent_>& sound, int pool) {
    if (sound) sound->PlayInPoz(object->Position(), pool, 1);
}

void Statek::WysunNogi() {
    if (!AnimStatku->GetBool("Fly")) return;
    AnimStatku->SetBool("Fly", false);
    Sound(DzwiekNaRozlozeniNog);
    if (NigiFalowEfekt) NigiFalowEfekt->SetActive(true);
    OnSchowajNogi.Raise();
    for (const Ref<Object>& leg : GrLegs) leg->SetActive(true);
    if (PlayerIsOnShip) ShowButton(BtnExit, true);
}

void Statek::SchowajNogi() {
    if (AnimStatku->GetBool("Fly")) return;
    AnimStatku->SetBool("Fly", true);
    Sound(DzwiekNaZlozeniNog);
    if (NigiFalowEfekt) NigiFalowEfekt->SetActive(false);
    ShowButton(BtnExit, false);
}

void Statek::SchowajNogiImidiatly() {
    AnimStatku->SetBool("Fly", true);
    Log::Message("SchowajNogiImidiatly", this);
    if (NigiFalowEfekt) NigiFalowEfekt->SetActive(false);
    for (const Ref<Object>& leg : GrLegs) leg->SetActive(false);
}

void Statek::AnimujOdlatywanie() {
    AnimujNogiGdyZblizamSieDoZiemi = false;
    SchowajNogi();
}

void Statek::OtwieranieSzyby() {
    AnimStatku->SetBool("Open", true);
    Sound(DzwiekNaOtwarcieOkna);
}

void Statek::ShowButton(const Ref<Object>& button, bool on) {
    if (!button || (on && NiePokazujBtnWysiadaniaiWsiadania) || (!on && !button->ActiveSelf())) return;
    Tweens::Kill(button);
    if (on) {
        button->SetActive(true);
        button->SetLocalScale(0);
        Tweens::Scale(button, 1, 0.6f).SetEase(Ease::OutBack).SetDelay(0.1f);
    } else {
        Tweens::Scale(button, 0, 0.6f).SetEase(Ease::InBack).OnComplete([button] { button->SetActive(false); });
    }
}

// --- In

void Statek::OnOnEnterClicked() {
    if (MyShip_Manager::instance) return BoardInTheHangar();
    Ref<Object> captain = MyFunctionSkr->Player;
    if (Wsiadam || PlayerIsOnShip || !captain || Distance(captain->Position(), object->Position()) >= 10) return;
    WyjsciKlkniete = false;
    Wsiadam = true;
    if (!AnimStatku->GetBool("Open")) OtwieranieSzyby();
    AnimMovePlayer.Kill();
    Sound(MyFunctionSkr->SmallWhip);
    const Vector3 seat = object->Position();   // behind the window
    AnimMovePlayer = Tweens::Move(captain, seat, Distance(captain->Position(), seat) / 10).SetEase(Ease::InOutQuad).OnComplete([this] {
        Wsiadam = false;
        if (!MyFunctionSkr->Player) return;
        WsiadlDoStatku(true);
        Sound(MyFunctionSkr->HitMaterialGround);
    });
}

void Statek::BoardInTheHangar() {
    const Ref<Hangar>& hangar = Hangar::instance;
    if (!hangar || !MyShip_Manager::instance->CaptainWalks() || hangar->BoardingBlockedUntilExit || hangar->ShipRoomsSO->PlayerSiedziWStatku()) return;
    WyjsciKlkniete = false;
    hangar->WsiadlDoStatku();
    Actions::WsiadlDoStatku.Raise();
}

void Statek::OnlyTarget(const Ref<Object>& target, float blendTime) {
    Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
    if (!rig) return;
    rig->RemoveAllTargets(blendTime);
    rig->AddTarget(target, 1, 1, blendTime);
}

void Statek::WsiadlDoStatku(bool SendMassegWsiadlDoStatku) {
    EndHandoff();
    Log::Message("WsiadlDoStatku", this);
    PlayerTransform = MyFunctionSkr->Player;
    PlayerTransform->SetActive(false);
    PlayerTransform->SetParent(object);
    MozeAutoWchodzic = AutoWsiadanie = false;
    CancelCalls("SetMozeWchodzic");
    PlayerIsOnShip = true;
    WyjsciKlkniete = false;
    if (Hovers) Hovers->SetActive(false);
    OnEnter.Raise();
    if (SkeletonWSrodku) SkeletonWSrodku->SetActive(true);
    if (PrzyjecieEfekt) PrzyjecieEfekt->Play();
    AnimStatku->SetBool("Open", false);
    Sound(DzwiekNaZamkniecieOkna);
    if (SendMassegWsiadlDoStatku) Actions::WsiadlDoStatku.Raise();
    ShowButton(BtnExit, true);
    ShowButton(BtnEnter, false);
    if (!NieDodawajDoKamery) OnlyTarget(object, 0.2f);
    if (WhenLevelIsFinishedCzekajNaPlayera) Actions::NiechStatejOdleci.Raise();
    Wsiadam = false;
}

// --- Out

void Statek::LockIn() {
    WyjsciKlkniete = true;
    ShowButton(BtnExit, false);
}

void Statek::OnOnExitClicked() {
    if (WyjsciKlkniete || !PlayerIsOnShip) return;
    WyjsciKlkniete = ByloZblizenieDoLotniska = true;
    EndHandoff();
    Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
    if (rig && !MyFunctionSkr->PlayerIsDead) exitCameraHandoff = ExitCameraHandoff::Begin(*rig);
    Log::Message("OnOnExitClicked", this);
    ShowButton(BtnExit, false);
    OtwieramSzybe.Raise();
    OtwieranieSzyby();
    CallLater("StepOut", 0.2f);
}

void Statek::StepOut() {
    if (!PlayerTransform) return;   // his visit ended meanwhile
    OnExit.Raise();
    if (PrzyjecieEfekt) PrzyjecieEfekt->Play();
    AnimMovePlayer.Kill();
    PlayerTransform->SetPosition(object->Position());
    if (MyFunctionSkr->PlayerIsDead && MyShip_Manager::instance) return BringOutCorpse();
    SetPlayerIsOut();
    LeaveHimAlone();
    Ref<Object> captain = PlayerTransform;
    constexpr float High = 4, Head = 1.3f;   // he leaps out, but not into a ceiling
    const RayHit ceiling = Physics::Ray(captain->Position().XY(), {0, 1}, High + Head, ContactFilter(MaskaGround, false));
    const float leap = ceiling ? std::max(0.0f, ceiling.distance - Head) : High;
    AnimMovePlayer = Tweens::Move(captain, captain->Position() + Vector3(0, leap, 0), 0.2f).SetEase(Ease::OutQuad).OnComplete([this, captain] {
        if (Ref<Body> body = captain->Get<Body>()) body->SetVelocity({0, 2});
        if (exitCameraHandoff) exitCameraHandoff->released = true;
    });
}

void Statek::SetPlayerIsOut() {
    PlayerIsOnShip = false;
    if (PlayerTransform) AfterLeaving();
}

void Statek::AfterLeaving() {
    Log::Message("UstawieniaPlayeraPoWyjsciuZStatku", this);
    if (SkeletonWSrodku) SkeletonWSrodku->SetActive(false);
    PlayerTransform->SetParent(MyShip_Manager::instance ? MyShip_Manager::instance->ScenKontener : nullptr);   // the map hides him with the ship
    PlayerTransform->SetAngle(0);
    PlayerTransform->SetActive(true);
    OnlyTarget(PlayerTransform, exitCameraHandoff ? 0 : 0.2f);
    MyFunctionSkr->WlaczZoomToFitTarget();
    Actions::WysiadlZeStatku.Raise();
    if (Ref<PlayerWeapon> gun = PlayerTransform->Get<PlayerWeapon>()) gun->HideGun();
}

// Whoever digs beside it.
static bool Busy(Object& captain) {
    const Ref<PlayerStateMenager> hands = captain.Get<PlayerStateMenager>();
    const Ref<New_Triger_Mine> hammer = captain.Get<New_Triger_Mine>();
    return (hands && hands->CurrentState() == hands->KopanieState.get()) || (hammer && hammer->StrikesRock());
}

void Statek::LeaveHimAlone() {
    letOutAt = Time::Now();
    MozeAutoWchodzic = staysThere = hasWorked = false;
    CancelCalls("SetMozeWchodzic");
    CallLater("SetMozeWchodzic", 1);
}

void Statek::HeBroughtSomebody() {
    const bool hurries = UI_Tlen_Pasek::Instance && UI_Tlen_Pasek::Instance->RozwalPlanete;
    const bool onAPlanet = Place_Manager::instance.Alive();   // who has reached the pirates' pad wants to leave
    if (onAPlanet && !hurries && !Wsiadam && !HoldsCaptain()) LeaveHimAlone();
}

// He has to go away first, or he would fall right back in: aside, or down a shaft that he digs. Whoever stays and steers back to
// it later on has thought better of it, and who has dug all his ore is done. Whoever just stands there on a foreign planet, with
// nothing to read, nobody to fight and no ore to dig, sees a slower ring.
void Statek::SetMozeWchodzic() {
    if (BtnEnter && !BtnEnter->ActiveSelf()) ShowButton(BtnEnter, true);
    const Ref<Object> captain = MyFunctionSkr->Player;
    const bool hasToDig = OreGoal::IsOpen();
    hasWorked |= hasToDig || (captain && Busy(*captain));
    MozeAutoWchodzic = !captain || (hasWorked && !hasToDig) || HasGone(*captain) || ComesBack(*captain);
    staysThere = !MozeAutoWchodzic && StandsOn(*captain, hasToDig);
    if (!MozeAutoWchodzic) CallLater("SetMozeWchodzic", 0.05f);
}

static Vector2 PushOf(Object& captain) {
    const Ref<UfoControll> hero = captain.Get<UfoControll>();
    return hero ? hero->Push() : Vector2();
}

bool Statek::StandsOn(Object& captain, bool hasToDig) {
    constexpr float Wonders = 2.5f, Stops = 0.5f;   // s; by then he was told what to dig, and the next message has come
    const Ref<MagaerKomunikatow>& messages = MagaerKomunikatow::instance;
    const bool reads = messages && messages->IsBeingRead() && !answered;
    const bool fights = messages && messages->HeFights();   // nobody has told him yet what to do here
    const bool idles = Place_Manager::instance && !Place_Manager::instance->CzyJestemSwojaPlaneta && PushOf(captain) == Vector2() && !Busy(captain) && !reads && !fights;
    if (!idles) {
        idleSince = Time::Now();
        return answered = false;
    }
    const bool wonders = Time::Now() - letOutAt > Wonders && Time::Now() - idleSince > (hasToDig ? Wonders : Stops);
    if (!answered && wonders) answered = TellABeginner("StaysAtTheShuttle", hasToDig ? "StaysAtTheShuttle/Ore" : "StaysAtTheShuttle", 5, 4, [self = Ref<Statek>(this)] { return self && !self->MozeAutoWchodzic && !self->PlayerIsOnShip; });
    return wonders && !hasToDig;
}

float Statek::RingTime() const {
    constexpr float LooksAround = 3;   // s
    return MozeAutoWchodzic ? WykrywaczWsiadania::RingTime : LooksAround;
}

bool Statek::HasGone(Object& captain) const {
    const Vector2 way = captain.Position().XY() - object->Position().XY();
    const float deep = IsJustOut() ? -4.5f : -3;   // he may stop in the pit right below
    const float far = PlanetWater::Covers(captain.Position().XY()) ? 4 : 3;
    return std::abs(way.x) > far || way.y < deep;
}

bool Statek::ComesBack(Object& captain) const {
    constexpr float High = 6, Means = -0.5f;   // world units, he leaps less high; of a full push
    const Vector2 way = captain.Position().XY() - object->Position().XY(), push = PushOf(captain);
    const bool sinks = way.y > 0 && way.y < High && push.y < Means;   // past it, to the ground or into his shaft
    return !IsJustOut() && !sinks && Dot(push, way.Normalized()) < Means;
}

void Statek::SetStatekOtwartyNaStart() {
    WyjsciKlkniete = ByloZblizenieDoLotniska = true;
    if (BtnExit) BtnExit->SetActive(false);
    OtwieramSzybe.Raise();
    OtwieranieSzyby();
    PlayerIsOnShip = false;
    OnExit.Raise();
    SetMozeWchodzic();
}

void Statek::SetPlayerOutsideAndOpenTheStatek(Vector3 PlayerPoz) {
    EndHandoff();
    Log::Message("SetPlayerOutsideAndOpenTheStatek", this);
    OnExit.Raise();
    AnimStatku->SetBool("Open", true);
    if (SkeletonWSrodku) SkeletonWSrodku->SetActive(false);
    PlayerIsOnShip = false;
    PlayerTransform->SetParent(MyShip_Manager::instance ? MyShip_Manager::instance->ScenKontener : nullptr);
    PlayerTransform->SetAngle(0);
    PlayerTransform->SetPosition(PlayerPoz);
    PlayerTransform->SetActive(true);
    MyFunctionSkr->Player = PlayerTransform;
    OnlyTarget(PlayerTransform, 0.2f);
    MyFunctionSkr->WlaczZoomToFitTarget();
}

std::optional<ButtonSets> WykrywaczWsiadania::ButtonSetsT() {
    constexpr float OverItsRoof = 2.8f;   // world units
    return ButtonSets().OnlyCirkleP(statek->RingTime(), OverItsRoof);
}

// His, or what others bring.
bool WykrywaczWsiadania::OreComesIn() const {
    return std::ranges::any_of(PartLotSpawner::All(), [this](const Ref<PartLotSpawner>& flight) { return flight && flight->Ile > 0 && flight->Target == statek->object; });
}

bool WykrywaczWsiadania::RingShows() const {
    const Ref<InteractionController>& eye = InteractionController::instance;
    return eye && eye->WybranyObiekt == object;
}

bool WykrywaczWsiadania::Rests(Object& captain) {
    constexpr float Drifts = 0.9f, Steers = 0.3f, Soon = 0.15f;   // world units that he may move; part of a full push; s
    const Vector2 at = captain.Position().XY();
    const bool steers = PushOf(captain).Length() > Steers;   // also down: he works at the ground, or is on his way into a shaft
    const float moved = std::fabs(at.x - restsAt.x);              // who lets go above it sinks into it, not through it
    const bool disturbed = !RingShows() && moved > Drifts;        // later on a hit may shove him along it
    if (steers || disturbed) {
        restsAt = at;
        restsSince = std::max(restsSince, Time::Now());
    }
    return Time::Now() - restsSince > Soon;
}

bool WykrywaczWsiadania::Shoots(Object& captain) {
    constexpr float BetweenShots = 1, Flees = 1;   // s
    const Ref<PlayerWeapon> gun = captain.Get<PlayerWeapon>();
    if (gun && gun->FiresByHand()) firedAt = Time::Now(), shownAt = -100;   // the next ring is a whole one
    const bool byItself = gun && gun->Fires() && !RingShows();              // also while he flees
    return Time::Now() - firedAt <= BetweenShots || (byItself && Time::Now() - restsSince <= Flees);
}

// With ore still to dig he may stand beside it to fight, or to look around; in a fight also right below it.
bool WykrywaczWsiadania::MeansIt(Object& captain) {
    constexpr float Steers = 0.3f, Hull = 1.2f, Feet = 1.85f;   // of a full push; world units: within, ways to it and past it look alike
    const Vector2 push = PushOf(captain), way = captain.Position().XY() - statek->object->Position().XY();
    if (push.Length() > Steers) {
        steeredBeside = std::fabs(way.x) > Hull;
        const bool there = !steeredBeside && way.y > -Feet;
        steeredTo = Dot(push, way) < 0 || (steeredTo && there);   // who flees into it seldom stops in its very middle
    }
    const Ref<MagaerKomunikatow>& messages = MagaerKomunikatow::instance;
    const bool fights = messages && messages->HeFights();
    return steeredTo || (!steeredBeside && !fights) || !OreGoal::IsOpen();
}

void WykrywaczWsiadania::OnTriggerStay(const Contact& contact) {
    Ref<Object> captain = statek->MyFunctionSkr->Player;
    bool his = captain && contact.object && contact.object->IsBelow(*captain);   // not a companion's
    if (his && WarstwaPlayera.Has(contact.Layer())) Touch(*captain);
}

void WykrywaczWsiadania::Touch(Object& captain) {
    constexpr float Break = 0.6f;   // s
    if (!statek->TakesHimIn()) return;
    touched = captain.Position().XY() - statek->object->Position().XY();
    if (!Busy(captain)) return;
    restsAt = captain.Position().XY();
    restsSince = Time::Now() + Break;
}

// On land he would stand there and see that a step is missing; water carries him off.
bool WykrywaczWsiadania::FloatsBeside(Object& captain) const {
    constexpr float Aside = 3.8f, Below = 3.3f, Above = 3.5f;   // world units from its middle
    const Vector2 at = captain.Position().XY(), way = at - statek->object->Position().XY();
    return std::abs(way.x) < Aside && way.y > -Below && way.y < Above && PlanetWater::Covers(at);
}

// Who lies still there is no longer told to touch it.
void WykrywaczWsiadania::Update() {
    const Ref<Object> captain = statek->MyFunctionSkr->Player;
    if (captain && captain->Active() && FloatsBeside(*captain)) Touch(*captain);
    if (!captain || !StaysAtIt(*captain)) return;
    if (!MyShip_Manager::instance) HoldOn(*captain);
    if (!Shoots(*captain)) OfferRing();
}

// Or he would sink into a hole below, and steer up again.
void WykrywaczWsiadania::HoldOn(Object& captain) {
    constexpr float Anywhere = 1, Strong = 3, Still = 0.02f, Gap = 0.1f;   // world units, units/s; s
    if (Time::Now() - heldAt > Gap) holdsOn = captain.Position().XY();
    heldAt = Time::Now();
    if (const Ref<UfoControll> hero = captain.Get<UfoControll>()) hero->RequestInteractionAttraction(holdsOn, Anywhere, Strong, Still, 0.3f);
}

// The lander may fly off while the ring shows.
void WykrywaczWsiadania::OnDisable() {
    if (const Ref<InteractionController>& eye = InteractionController::instance) eye->ReleaseForcedInteraction(this);
}

void WykrywaczWsiadania::OfferRing() {
    const Ref<InteractionController>& eye = InteractionController::instance;
    if (MyShip_Manager::instance || !eye || !eye->ActiveAndEnabled()) return OnClick(0);   // the hangar has a ring of its own
    if (eye->SprawdzajWUpdateCzyCoWidzi) {
        eye->StopSprzwdzanieiWlaczTenButton(this, object, ButtonSetsT());
        constexpr float Remembers = 5;   // s after which it begins anew
        if (Time::Now() - shownAt > Remembers) ringLeft = 1, heldFor = 0;
        if (RingShows() && ringLeft < 1) eye->CirclePrelObj->GoOn(ringLeft);
    }
    if (RingShows()) {
        constexpr float Patience = 1.5f;   // s in all
        CirclePrel& ring = *eye->CirclePrelObj;
        const bool waits = heldFor < Patience && OreComesIn();
        ring.Pause(waits);
        if (waits) heldFor += Time::Delta();
        ringLeft = ring.Prel->FillAmount();
        shownAt = Time::Now();
    }
}

bool WykrywaczWsiadania::StaysAtIt(Object& captain) {
    constexpr float Same = 0.3f;   // world units from where he touched it last
    if (!MeansIt(captain) || !statek->TakesHimIn()) return false;
    const bool touches = Distance(captain.Position().XY() - statek->object->Position().XY(), touched) < Same;
    return touches && !Busy(captain) && Rests(captain);
}

bool WykrywaczWsiadania::CanInteract(float) {
    const Ref<Object> captain = statek->MyFunctionSkr->Player;
    return captain && StaysAtIt(*captain) && !Shoots(*captain);
}

void WykrywaczWsiadania::OnClick(int) {
    Log::Message("Wsiadam", this);
    shownAt = -100;   // the next time it is a whole one
    statek->OnOnEnterClicked();
}

void WykrywaczWsiadania::OnUnfocused() { InteractionController::instance->WlaczSpradzanie(); }
