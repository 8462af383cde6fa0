/*
 * Decides when the lander puts out its legs, lets the captain out and takes him in, and hands the
 * camera over between them. Sprawdzaj looks at the ground while he is inside and at him while he
 * is outside; what it decides goes through the same calls as the buttons, OnOnExitClicked and then
 * StepOut, or OnOnEnterClicked and then WsiadlDoStatku. PlayerIsOnShip tells which side he is on,
 * WyjsciKlkniete bars an exit, Wsiadam a second entry, and passedAt keeps when he last went
 * through. In the hangar, boarding is left to Hangar.
 */
#include "game/captain/lander/Statek.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/data/Log.h"
#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerVoiceType.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/hints/Hints.h"
#include "game/places/view/BoundryControll.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ui/windows/Standstill.h"

DESCRIBE(ExitCameraHandoff)
DESCRIBE(Statek, MyFunctionSkr, MaskaGround, AnimStatku, GrLegs, NigiFalowEfekt, SkeletonWSrodku, BtnEnter, BtnExit, KontEnterDoStatku, WlaczGdyNieWSwoimStatku, Hovers,
         PrzyjecieEfekt, StartEngin, DziekOdlatywanie, DzwiekPrzylatywanie, DzwiekNaRozlozeniNog, DzwiekNaZlozeniNog, DzwiekNaOtwarcieOkna, DzwiekNaZamkniecieOkna,
         OtwieramSzybe, OnWysunNogi, OnSchowajNogi, OnExit, OnEnter, NiePokazujBtnWysiadaniaiWsiadania, NieDodawajDoKamery, AnimujNogiGdyZblizamSieDoZiemi,
         PoJakimCzasiWysuwajNogi, PoJakimCzasiWysiadaj, OnOnEnterClicked, OnOnExitClicked, WysunNogi, SchowajNogi, SchowajNogiImidiatly, OtwieranieSzyby,
         SetStatekOtwartyNaStart, SetMozeWchodzic, PressDoor, Sprawdzaj, StepOut, OdradzajZeZwlok)

// --- The camera while he steps out

Ref<ExitCameraHandoff> ExitCameraHandoff::Begin(CameraRig& rig) {
    // Sits on the rig's own object and keeps the view of this moment as the start of the blend,
    // the size as half the screen height.
    Ref<ExitCameraHandoff> handoff = rig.object->Add<ExitCameraHandoff>();
    handoff->startPosition = rig.object->LocalPosition().XY();
    handoff->startSize = rig.ScreenSize().y / 2;
    return handoff;
}

float ExitCameraHandoff::Blend() const {
    // Starts and ends with no speed, so the camera doesn't jerk. A quarter of the time gives
    // 0.0625 * 2.5, about 0.16 of the way; half the time gives 0.5.
    float t = Clamp01(elapsed / BlendDuration);
    return t * t * (3 - 2 * t);
}

Vector2 ExitCameraHandoff::OverridePosition(Vector2 wanted, float) {
    // Time is counted in OverrideHalfHeight alone, or it would run twice as fast. By now the blend
    // is 1 and yields the wanted position, so nothing jumps when the handoff goes.
    if (elapsed >= BlendDuration) Destroy(Ref<Component>(this));
    return startPosition + (wanted - startPosition) * Blend();
}

float ExitCameraHandoff::OverrideHalfHeight(float wanted, float seconds) {
    // Until it is released the blend stays at 0 and the camera holds the old view. Negative time
    // is ignored, so it can't run backwards.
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
    // The lander enabled last is the one that others find as the current one, as HoldsCaptain
    // does.
    MyFunctionSkr->StatekPlayer = object;
    Actions::GoToTheShip.Add(this, &Statek::GoToTheShip);
    Actions::WlaczAutoWsiadanieDoStatku.Add(this, &Statek::ArmBoarding);
    Actions::OdlatujeStatkiem.Add(this, &Statek::TakeCorpseAlong);
    if (WlaczGdyNieWSwoimStatku && !MyShip_Manager::instance) WlaczGdyNieWSwoimStatku->SetActive(true);
    // Runs at once and then every 0.2 s until OnDisable cancels it, so what it starts must bear
    // being called again and again.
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
    // Asks the current lander, which needn't be this one; without one the answer is no.
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    return lander && lander->Get<Statek>()->PlayerIsOnShip;
}

void Statek::Sprawdzaj() {
    if (PlayerIsOnShip) WatchBelow();
    else WatchCaptain();
}

// It may stand half over a pit, or over the mouth of a shaft.
RayHit Statek::GroundBelow() const {
    // Looks down from the middle and from 1.8 units to either side, and the nearest hit wins. A
    // ledge under one side is enough, even with nothing below the middle. The result is empty if
    // there is no ground within 7 units.
    constexpr float Rim = 1.8f, SeesGround = 7;   // world units from its middle
    RayHit nearest;
    for (const float aside : {0.0f, -Rim, Rim}) {
        const RayHit ground = Physics::Ray(object->Position().XY() + Vector2(aside, 0), {0, -1}, SeesGround, MaskaGround);
        if (ground && (!nearest || ground.distance < nearest.distance)) nearest = ground;
    }
    return nearest;
}

bool Statek::FliesOn() const {
    // Pushing down by half or more means landing, whatever his speed. A push of (0.5, 0) flies on,
    // one of (0.5, -0.6) doesn't.
    constexpr float Down = -0.5f, Aside = 0.3f, Fast = 4;   // of a full push; units/s
    const Vector2 push = ControlSystemManager::GetMovementInput(Controllers::Ready() ? Controllers::Player(0) : nullptr);
    return push.y > Down && (std::fabs(push.x) > Aside || std::fabs(object->Get<Body>()->Velocity().x) > Fast);
}

static constexpr float Means = 1.5f;   // world units from it; a quarter of a push

// At his arrival it comes down by itself. Later on he holds down on the ground: others only come down there, or fly past.
bool Statek::Lands(const RayHit& ground) {
    constexpr float Low = 3, Sinks = 1, Holds = 0.8f;   // world units from its middle, units/s, s
    const bool low = ground && ground.distance < Low;
    const float rises = object->Get<Body>()->Velocity().y;
    const Vector2 way = Steered();
    // Before his first exit it opens when it sinks faster than 1 unit/s, or is low and not rising
    // faster than that. Steering up prevents it, and so does an approach that has been used
    // already.
    if (!hasBeenOut) return !ByloZblizenieDoLotniska && !SteersUp() && (rises < -Sinks || (low && rises < Sinks));
    // Holds the last moment at which he was not steering down on low ground. An aim of (1, -3)
    // keeps the time running; (2, -3) is too far aside and starts it anew.
    if (!low || way.y > -Means || std::fabs(way.x) > -way.y / 2) holdsDownSince = Time::Now();
    // Time before he last went through doesn't count, so it can't open right after he boards.
    return Time::Now() - std::max(holdsDownSince, passedAt) > Holds;
}

Vector2 Statek::Steered() const {
    const Ref<TargetJoint> pull = object->Get<TargetJoint>();
    // How far the aim lies from its middle. Without an enabled joint it is zero, which counts as
    // steering nowhere.
    return pull && pull->Enabled() ? pull->target - object->Position().XY() : Vector2();
}

bool Statek::SteersUp() const { return Steered().y > Means; }

// A thumb never goes quite straight up.
bool Statek::SteersAway() const {
    // With the aim 6 units up he may be 3 to the side before it counts as away. Near the lander
    // 1.5 units are allowed, and never more than 6.
    constexpr float Askew = 0.5f, Most = 6;   // of the way up; world units
    const Vector2 way = Steered();
    return way.y < -Means || std::fabs(way.x) > std::clamp(way.y * Askew, Means, Most);
}

void Statek::WatchBelow() {
    // Off while it is fetched or takes off, when neither legs nor door may follow the ground.
    if (!AnimujNogiGdyZblizamSieDoZiemi) return;
    double now = Time::NowExact();
    const RayHit ground = GroundBelow();
    const bool lands = Lands(ground);   // asked each time: it counts how long he holds down
    const bool pad = ground && ground.collider->object->tag == "Lotnisko";
    // Done when it comes over the pad, not at each check above it, since nadLotniskiem keeps the
    // last answer.
    if (pad && !nadLotniskiem && MenagerMagazynuStatku::instance) MenagerMagazynuStatku::instance->ZrzucToCoMamButton();
    nadLotniskiem = pad;
    if (!ground) {
        TimeGdyNieByloZiemi = now;
        // Losing the ground ends the approach, so the next one may open by itself again, unless an
        // exit is under way.
        ByloZblizenieDoLotniska &= WyjsciKlkniete;   // who climbs out over a pit was let out here
        return SchowajNogi();
    }
    TimeGdyBylaZIemia = now;
    // Ground must have been below without a break for this long, so a ledge it merely passes
    // doesn't bring the legs out. The exit has a delay of its own.
    if (now > TimeGdyNieByloZiemi + PoJakimCzasiWysuwajNogi) WysunNogi();
    if (now <= TimeGdyNieByloZiemi + PoJakimCzasiWysiadaj || WyjsciKlkniete || Wsiadam) return;
    if (FliesOn()) {
        if (Place_Manager::instance) Hints::Tell("LandToGetOut", HoldsCaptain);
    } else if (lands) {
        // Marks an exit that he didn't ask for, which StepOut may still call off.
        opensByItself = true;
        OnOnExitClicked();
    }
}

void Statek::WatchCaptain() {
    Ref<Object> captain = MyFunctionSkr->Player;
    if (!captain) Wsiadam = false;   // he fell on his way in
    if (!captain) return;
    Vector2 here = object->Position(), way = captain->Position().XY() - here;
    // He is taken in from up to 5 units, but not through ground. Later checks do no harm, as
    // Wsiadam bars a second entry.
    if (AutoWsiadanie && way.Length() <= 5 && !Physics::Ray(here, way, way.Length(), MaskaGround)) OnOnEnterClicked();
    if (!AnimujNogiGdyZblizamSieDoZiemi) return;
    constexpr float Sinks = 0.5f, Lands = 5, Touches = 2.6f;   // units/s; world units from its middle to the ground
    const Ref<Body> body = object->Get<Body>();
    // Sinking, it puts the legs out from 5 units; otherwise ground must be within 2.6. With ground
    // 4 units below, a sinking lander gets its legs out, while a hanging one keeps them in and
    // shows Hovers.
    const float reach = body && body->Velocity().y < -Sinks ? Lands : Touches;   // where it hangs, the ground was dug away below it
    auto groundAt = [&](float aside) { return static_cast<bool>(Physics::Ray(here + Vector2(aside, 0), {0, -1}, reach, MaskaGround)); };
    // Both sides need ground, unlike in GroundBelow, where one is enough.
    const bool stands = groundAt(-1) && groundAt(1);
    if (Hovers) Hovers->SetActive(!stands);
    if (stands) WysunNogi();
    else SchowajNogi();
}

void Statek::GoToTheShip() {
    Actions::PlayerVoice.Raise(PlayerVoiceType::GoToTheShip);
    ArmBoarding();
    // WsiadlDoStatku reads this and raises NiechStatejOdleci once he is in.
    WhenLevelIsFinishedCzekajNaPlayera = true;
}

void Statek::ArmBoarding() {
    ShowButton(BtnEnter, true);
    AutoWsiadanie = true;
}

// Has no end of its own and runs until its routine is stopped, as OnDisable does. The corpse is
// looked up in each frame, so one that appears later is drawn along too; from 30 units away it
// takes 3 s.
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
    // The animator's own flag is the state of the legs, so the calls from each check do nothing
    // until it changes.
    if (!AnimStatku->GetBool("Fly")) return;
    AnimStatku->SetBool("Fly", false);
    Sound(DzwiekNaRozlozeniNog);
    if (NigiFalowEfekt) NigiFalowEfekt->SetActive(true);
    OnSchowajNogi.Raise();
    for (const Ref<Object>& leg : GrLegs) leg->SetActive(true);
    if (PlayerIsOnShip) ShowButton(BtnExit, true);
}

// Leaves the objects in GrLegs on. SchowajNogiImidiatly switches them off at once and makes no
// sound.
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
    // Must be off, or WatchBelow would put the legs out again while the ground is still near.
    AnimujNogiGdyZblizamSieDoZiemi = false;
    SchowajNogi();
}

void Statek::OtwieranieSzyby() {
    AnimStatku->SetBool("Open", true);
    Sound(DzwiekNaOtwarcieOkna);
}

void Statek::ShowButton(const Ref<Object>& button, bool on) {
    // A barred button can still be hidden, but not shown. Hiding one that is off already does
    // nothing.
    if (!button || (on && NiePokazujBtnWysiadaniaiWsiadania) || (!on && !button->ActiveSelf())) return;
    // A hiding tween left running would switch the button off after it has been shown again.
    Tweens::Kill(button);
    if (on) {
        button->SetActive(true);
        button->SetLocalScale(0);
        Tweens::Scale(button, 1, 0.6f).SetEase(Ease::OutBack).SetDelay(0.1f);
    } else {
        // Until the tween ends the button still counts as active.
        Tweens::Scale(button, 0, 0.6f).SetEase(Ease::InBack).OnComplete([button] { button->SetActive(false); });
    }
}

void Statek::CloseCanopy() {
    AnimStatku->SetBool("Open", false);
    Sound(DzwiekNaZamkniecieOkna);
}

// Whoever presses once more, to be sure, doesn't want to turn round.
void Statek::PressDoor() {
    constexpr float PressesTwice = 0.5f;   // s
    // If he boards at 10.0 s, a press at 10.3 s is ignored.
    if (Time::Now() - passedAt < PressesTwice || BehindAWindow()) return;
    if (PlayerIsOnShip) OnOnExitClicked();
    else OnOnEnterClicked();
}

// --- In

void Statek::OnOnEnterClicked() {
    if (MyShip_Manager::instance) return BoardInTheHangar();
    Ref<Object> captain = MyFunctionSkr->Player;
    if (Wsiadam || PlayerIsOnShip || !captain || Distance(captain->Position(), object->Position()) >= 10) return;
    WyjsciKlkniete = false;
    // Bars a second entry while he is drawn in. It is cleared at the end of the tween, or by
    // WatchCaptain if he is gone.
    Wsiadam = true;
    if (!AnimStatku->GetBool("Open")) OtwieranieSzyby();
    AnimMovePlayer.Kill();
    Sound(MyFunctionSkr->SmallWhip);
    const Vector3 seat = object->Position();   // behind the window
    // At 10 units/s on average: from 5 units it takes 0.5 s, and less than 1 s at most, given the
    // limit above.
    AnimMovePlayer = Tweens::Move(captain, seat, Distance(captain->Position(), seat) / 10).SetEase(Ease::InOutQuad).OnComplete([this] {
        // Cleared before the check, so that his death on the way doesn't bar the next boarding.
        Wsiadam = false;
        if (!MyFunctionSkr->Player || MyFunctionSkr->PlayerIsDead) return;   // he fell on his way, maybe just now
        WsiadlDoStatku(true);
        Sound(MyFunctionSkr->HitMaterialGround);
    });
}

// The hangar seats him, without a flight to the seat. The event is still raised for its listeners,
// such as the companions in MiniStatek_Obsluga.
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

// Player must be set, as both callers here check first. The flag is false in the pick-up, where
// the companions are drawn in separately.
void Statek::WsiadlDoStatku(bool SendMassegWsiadlDoStatku) {
    // The blend from his last exit may still be running, and would hold the camera back from the
    // lander.
    EndHandoff();
    Log::Message("WsiadlDoStatku", this);
    PlayerTransform = MyFunctionSkr->Player;
    PlayerIsOnShip = true;   // what he tows comes along
    passedAt = Time::Now();
    PlayerTransform->SetActive(false);
    PlayerTransform->SetParent(object);
    MozeAutoWchodzic = AutoWsiadanie = false;
    // If he comes back within 1 s of getting out, this call would still show BtnEnter with him
    // inside.
    CancelCalls("SetMozeWchodzic");
    WyjsciKlkniete = false;
    if (Hovers) Hovers->SetActive(false);
    OnEnter.Raise();
    if (SkeletonWSrodku) SkeletonWSrodku->SetActive(true);
    if (PrzyjecieEfekt) PrzyjecieEfekt->Play();
    CloseCanopy();
    if (SendMassegWsiadlDoStatku) Actions::WsiadlDoStatku.Raise();
    ShowButton(BtnExit, true);
    ShowButton(BtnEnter, false);
    if (!NieDodawajDoKamery) OnlyTarget(object, 0.2f);
    if (WhenLevelIsFinishedCzekajNaPlayera) Actions::NiechStatejOdleci.Raise();
    Wsiadam = false;
}

// --- Out

void Statek::LockIn() {
    // With this set, neither a press nor a landing lets him out. Boarding clears it again.
    WyjsciKlkniete = true;
    ShowButton(BtnExit, false);
}

void Statek::OnOnExitClicked() {
    if (WyjsciKlkniete || !PlayerIsOnShip) return;
    WyjsciKlkniete = ByloZblizenieDoLotniska = true;
    EndHandoff();
    Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
    // Taken before AfterLeaving changes the target, so that the blend starts from the view he had
    // inside.
    if (rig && !MyFunctionSkr->PlayerIsDead) exitCameraHandoff = ExitCameraHandoff::Begin(*rig);
    Log::Message("OnOnExitClicked", this);
    ShowButton(BtnExit, false);
    OtwieramSzybe.Raise();
    OtwieranieSzyby();
    CallLater("StepOut", 0.2f);
}

void Statek::StepOut() {
    if (!PlayerTransform) return;   // his visit ended meanwhile
    // He may call off an exit that came by itself by steering up during the 0.2 s; one that he
    // pressed for goes through. The mark is cleared either way.
    if (std::exchange(opensByItself, false) && SteersUp()) return StayInside();
    OnExit.Raise();
    if (PrzyjecieEfekt) PrzyjecieEfekt->Play();
    AnimMovePlayer.Kill();
    constexpr float High = 4, Head = 1.3f;   // he leaps out, but not into a ceiling, nor over the sky, from where he wouldn't get down
    const Vector3 here = object->Position();
    PlayerTransform->SetPosition({here.x, std::min(here.y, BoundryControll::Sky() - Head), here.z});
    if (MyFunctionSkr->PlayerIsDead && MyShip_Manager::instance) return BringOutCorpse();
    SetPlayerIsOut();
    MozeAutoWchodzic = false;
    CancelCalls("SetMozeWchodzic");
    // The way back in opens 1 s later. An older call is cancelled first, or it could come too
    // early.
    CallLater("SetMozeWchodzic", 1);
    Ref<Object> captain = PlayerTransform;
    // The leap is the room above him less 1.3 for his head. A ceiling 3 units up leaves 1.7, none
    // at all gives the full 4, and one at 1 unit gives no leap.
    const RayHit ceiling = Physics::Ray(captain->Position().XY(), {0, 1}, High + Head, ContactFilter(MaskaGround, false));
    const float room = std::min(ceiling ? ceiling.distance : High + Head, BoundryControll::Sky() - captain->Position().y);
    const float leap = std::max(0.0f, room - Head);
    // The small speed upwards carries him on, so that he doesn't stop dead at the top.
    AnimMovePlayer = Tweens::Move(captain, captain->Position() + Vector3(0, leap, 0), 0.2f).SetEase(Ease::OutQuad).OnComplete([captain] {
        if (Ref<Body> body = captain->Get<Body>()) body->SetVelocity({0, 2});
    });
    Tweens::Wait(0.2f, [this] {   // also if he falls meanwhile, and is revived
        if (exitCameraHandoff) exitCameraHandoff->released = true;
    }).SetTarget(this);
}

void Statek::StayInside() {
    // Takes back what OnOnExitClicked set, so that he can press again or land anew. OnExit has not
    // been raised by then, so its listeners need nothing undone.
    WyjsciKlkniete = ByloZblizenieDoLotniska = false;
    if (exitCameraHandoff) exitCameraHandoff->released = true;
    CloseCanopy();
    ShowButton(BtnExit, true);
}

void Statek::SetPlayerIsOut() {
    PlayerIsOnShip = false;
    // From now on Lands wants him to hold down, instead of opening on arrival.
    hasBeenOut = true;
    passedAt = Time::Now();
    if (PlayerTransform) AfterLeaving();
}

void Statek::AfterLeaving() {
    Log::Message("UstawieniaPlayeraPoWyjsciuZStatku", this);
    if (SkeletonWSrodku) SkeletonWSrodku->SetActive(false);
    PlayerTransform->SetParent(MyShip_Manager::instance ? MyShip_Manager::instance->ScenKontener : nullptr);   // the map hides him with the ship
    PlayerTransform->SetAngle(0);
    PlayerTransform->SetActive(true);
    // With a handoff the rig changes target at once, since the handoff does the blending; two
    // blends would add up.
    OnlyTarget(PlayerTransform, exitCameraHandoff ? 0 : 0.2f);
    MyFunctionSkr->WlaczZoomToFitTarget();
    // Lets the companions who followed him in step out as well.
    Actions::WysiadlZeStatku.Raise();
    if (Ref<PlayerWeapon> gun = PlayerTransform->Get<PlayerWeapon>()) gun->HideGun();
}

void Statek::SetMozeWchodzic() {
    // Showing a visible button again would start it from size 0.
    if (BtnEnter && !BtnEnter->ActiveSelf()) ShowButton(BtnEnter, true);
    MozeAutoWchodzic = true;
}

void Statek::ShowWayIn(bool on) {
    if (!BtnEnter || BtnEnter->ActiveSelf() == on) return;
    // Goes off at once, without the shrinking of ShowButton.
    if (on) ShowButton(BtnEnter, true);
    else BtnEnter->SetActive(false);
}

// Starts the visit with the captain outside already. He isn't moved, and WysiadlZeStatku isn't
// raised; BtnExit goes off at once instead of shrinking.
void Statek::SetStatekOtwartyNaStart() {
    WyjsciKlkniete = ByloZblizenieDoLotniska = true;
    if (BtnExit) BtnExit->SetActive(false);
    OtwieramSzybe.Raise();
    OtwieranieSzyby();
    PlayerIsOnShip = false;
    hasBeenOut = true;
    OnExit.Raise();
    CallLater("SetMozeWchodzic", 1);
}

// Puts him at the given place at once, with no leap and no camera handoff. PlayerTransform must be
// set already. WysiadlZeStatku isn't raised, so companions inside don't follow him out.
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
