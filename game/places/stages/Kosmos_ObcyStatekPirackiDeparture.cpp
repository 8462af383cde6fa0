/*
 * Ends the visit to the ship in one of several ways: the lander comes to the pad, it fetches the
 * captain from a ship that blows up, or he steps into a teleport. Leave marks the visit as ending
 * and lets one way win; the steps after it are delayed calls and tweens that lead to
 * LevelSkonczony, which saves and completes the level once. On the pad the lander may also stand
 * and wait, and then boarding, a countdown or steering upwards decides when TakeOff runs. The ways
 * by lander save the place as won before the flight.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/animation/Spring.h"
#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/language/Language.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "engine/ui/TermLabel.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/lander/LanderDoor.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/lander/StatekSteering.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/camera/CameraControll.h"
#include "game/flow/GameMenager.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/ScreenPieces.h"
#include "game/interiors/rooms/WaysOut.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/PickUps.h"
#include "game/items/perks/Perks_Window.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/places/stages/Teleport.h"
#include "game/save/DataCr.h"

// True for the first caller only; every later one gets false until StartGenerowanieMiejsca clears
// the flag. Whoever gets true has to see the departure through to LevelSkonczony.
bool Kosmos_ObcyStatekPiracki::Leave() { return !std::exchange(StatekOdlecial, true); }

// --- From the landing pad

static constexpr float AFewSteps = 25;   // world units

// Sleepers who still lie here.
static std::vector<Ref<Object>> Sleepers() {
    // A copy, so the erasing below leaves the shared list alone. Null entries, things off the loot
    // layer and loot that gives something other than KomoraHiber drop out.
    std::vector<Ref<Object>> left = MyFunction::Shared()->ObiektyDoZebrania;
    std::erase_if(left, [](const Ref<Object>& one) {
        const Ref<ItemLoot> loot = one && one->layer == OnLayer::Loot ? one->Get<ItemLoot>() : nullptr;
        return !loot || loot->CoDaje() != Zasoby::KomoraHiber;
    });
    return left;
}

// He has seen one of them.
static bool SleeperWaits() {
    // Seen means that an arrow points to it. Without a PointerManager none counts as seen.
    const Ref<PointerManager>& arrows = PointerManager::instance;
    return arrows && std::ranges::any_of(Sleepers(), [&](const Ref<Object>& one) { return arrows->IsThisTargetOnTheList(one); });
}

// It fetches him if nothing is left here. Else it comes down and stands there: what he tows leaps into it, and he boards like
// anywhere else, or goes back for more.
void Kosmos_ObcyStatekPiracki::StatekLecNaLotnisko(Ref<Lotnisko> pad) {
    Log::Message("StatekLecNaLotnisko", this);
    const Ref<Object>& ship = ZespamowanyStatek;
    // The exchange stands last, so onThePad is set only if there is a lander and nobody is leaving
    // yet. A second call finds it set and returns.
    if (!ship || StatekOdlecial || std::exchange(onThePad, true)) return;
    Ref<Statek> lander = ship->Get<Statek>();
    if (lander->SkeletonWSrodku) lander->SkeletonWSrodku->SetActive(false);
    StopControls();
    // The lander enters 20 above the pad at its own x, then goes to 30 above it: with the pad at
    // (100, 10) and the lander at x 40, from (40, 30) to (100, 40).
    const Vector3 goal = pad->PozycjaLadowania->Position(), from(ship->Position().x, goal.y + 20, 0), above = goal + Vector3(0, 30, 0);
    // Leave has to be the last condition: it marks the visit as ending, which may happen only if
    // nothing is left. Marked too early, BoardedOnThePad would ignore him when he climbs in.
    const bool fetches = Sleepers().empty() && LootLeft(goal.XY(), AFewSteps, false).empty() && Leave();
    if (Ref<Body> body = ship->Get<Body>()) body->SetSimulated(false);
    ship->SetPosition(from);
    ship->SetActive(true);
    lander->WysunNogi();
    if (lander->DzwiekPrzylatywanie) lander->DzwiekPrzylatywanie->PlayInPoz(from, 3, 1);
    Tweens::Path(ship, {from, above}, 1.2f).SetEase(Ease::InOutQuad).OnComplete([this, ship, goal, fetches] {
        if (fetches) return ShipZabieraPlayera();
        Tweens::Move(ship, goal, 1.3f).SetEase(Ease::OutQuad).OnComplete([this] { StandOnThePad(); });
    });
}

void Kosmos_ObcyStatekPiracki::StandOnThePad() {
    Statek& lander = *ZespamowanyStatek->Get<Statek>();
    if (Ref<Body> body = ZespamowanyStatek->Get<Body>()) {
        // Speed left from before would carry the lander off the pad as soon as physics is on
        // again.
        body->SetVelocity({});
        body->SetSimulated(true);
    }
    lander.OtwieranieSzyby();
    // From here to the loop this takes back what MakeLander and StepOut switched off, so that he
    // can board and get out as usual.
    lander.NiePokazujBtnWysiadaniaiWsiadania = false;
    for (const Ref<WykrywaczWsiadania>& touch : ZespamowanyStatek->GetAllBelow<WykrywaczWsiadania>(true)) touch->object->SetActive(true);
    lander.MozeAutoWchodzic = true;
    lander.HasDoneEnough = true;
    const Ref<PointerManager>& pointers = PointerManager::instance;
    // Removed first, so the lander doesn't end up with two arrows.
    pointers->RemovePointer(ZespamowanyStatek);
    pointers->AddPointer(ZespamowanyStatek, pointers->ShipArrow, true, true, false, 0.06f, false, true);   // he may go back, or outside
}

void Kosmos_ObcyStatekPiracki::BoardedOnThePad() {
    constexpr float Stands = 3;   // s that he has to think better of it
    // The event comes for boarding at other times, too; it means a departure only while the lander
    // stands on the pad.
    if (!onThePad || StatekOdlecial) return;
    if (const Ref<UseTargetJointToMove> steering = ZespamowanyStatek->Get<UseTargetJointToMove>()) steering->iSterowanie(true);
    const std::string loot = LootLeft(ZespamowanyStatek->Position().XY(), AFewSteps, sentBack);
    // A sleeper he has seen goes before loot: only one of the two messages is shown.
    const std::string lies = loot.empty() ? "" : Format(Language::Text("LootLeft"), {loot}), left = SleeperWaits() ? Language::Text("Castaway/Left") : lies;
    sentBack |= !left.empty();
    if (!left.empty() && MagaerKomunikatow::instance) MagaerKomunikatow::instance->Warn(left, Infinity, [] { return Statek::HoldsCaptain(); });
    // With nothing left he takes off after 3 s. With something left no countdown runs, the ring
    // stands still, and he has to steer up or get out again.
    if (left.empty()) CallLater("TakeOff", Stands);
    ShowTakeOff(left.empty() ? Stands : Infinity);
    steersUpFor = 0;
    // The repeat of 0.1 s must match the 0.1 that WatchSteering adds at each call.
    CallLater("WatchSteering", 0.1f, 0.1f);
}

// Told each frame while a finger is down. The stroke that has brought him aboard means nothing more.
void Kosmos_ObcyStatekPiracki::OnSwiped(const Gesture& gesture) {
    constexpr float Meant = 30;   // pixels
    // Renewed as long as he is outside, so a finger that came down at 10.0 and is still there when
    // he boards at 12.0 doesn't count; one that comes down at 12.5 does.
    if (!Statek::HoldsCaptain()) drawnOutside = Time::RealNow();
    const bool steers = ControlSystemManager::ActiveType() == ControlType::ScreenRelativeDrag && !gesture.overInterface && gesture.since > drawnOutside;
    // A swipe of (20, 50) counts, (60, 50) doesn't. The flag stays set until WatchSteering takes
    // it.
    drawnUp |= steers && gesture.swipe.y > std::max(Meant, std::fabs(gesture.swipe.x));   // rather up than aside
}

// Who steers up means to go, as in the ring over a planet.
void Kosmos_ObcyStatekPiracki::WatchSteering() {
    constexpr float Means = 0.4f, Up = 0.5f;   // s; of a full push
    // The exchange uses up the swipe, so a finger has to keep reporting. It takes about four calls
    // in a row to reach 0.4 s; one without an upward push starts the count again.
    const bool up = std::exchange(drawnUp, false) || ControlSystemManager::GetMovementInput(Controllers::Player(0)).y > Up;
    steersUpFor = up ? steersUpFor + 0.1f : 0;
    if (steersUpFor < Means) return;
    // The countdown may still be pending and would call TakeOff a second time.
    CancelCalls("TakeOff");
    TakeOff();
}

// With all the time in the world the ring stands still.
void Kosmos_ObcyStatekPiracki::ShowTakeOff(float seconds) {
    constexpr float OverTheExit = 5;   // world units above the lander's middle
    const Ref<InteractionController>& eye = InteractionController::instance;
    // Without the ring the departure still works: the countdown belongs to BoardedOnThePad, and
    // the ring only displays it.
    if (!eye || !eye->ActiveAndEnabled()) return;
    eye->StopSprzwdzanieiWlaczTenButton(this, ZespamowanyStatek, ButtonSets().OnlyCirkleP(seconds, OverTheExit));
    const Ref<Object>& sign = eye->CirclePrelObj->TakesOff;
    eye->CirclePrelObj->Show(sign);
    sign->GetBelow<TermLabel>()->SetTerm(seconds < Infinity ? "TakesOff" : "WaitsForHim");
}

bool Kosmos_ObcyStatekPiracki::CanInteract(float) { return ZespamowanyStatek && ZespamowanyStatek->Get<Statek>()->SitsInside(); }

void Kosmos_ObcyStatekPiracki::OnUnfocused() { InteractionController::instance->WlaczSpradzanie(); }

void Kosmos_ObcyStatekPiracki::LeftOnThePad() {
    if (!onThePad) return;
    // He thought better of it: countdown and watch both end, and the next boarding starts them
    // afresh.
    CancelCalls("TakeOff");
    CancelCalls("WatchSteering");
    MyFunctionSkr->KamZoomReset(1);
    if (const Ref<PlayerGroundPoint> ground = MyFunctionSkr->Player->Get<PlayerGroundPoint>()) ground->DodajDOKamery();
}

void Kosmos_ObcyStatekPiracki::TakeOff() {
    CancelCalls("WatchSteering");
    Statek& lander = *ZespamowanyStatek->Get<Statek>();
    // Tested again, since he may have got out by the time the call comes.
    if (!lander.SitsInside()) return;
    lander.LockIn();
    SaveAsWon();
    if (ChoosesAPerk()) PerkiTriger::instance->Uruchom();
    // Leave isn't called here, because StatekOdlatuje calls it and would give up if the visit were
    // already marked.
    CallLater("StatekOdlatuje", 0.3f);
}

// --- Out of a ship that blows up

void Kosmos_ObcyStatekPiracki::NiechStatekPodleciPodPlayera() {
    // Leaving is claimed at once, so no other way out can begin while the blast is still being
    // watched.
    if (!ZespamowanyStatek || !Leave()) return;
    Log::Message("NiechStatekPodleciPodPlayera", this);
    Ref<Statek> lander = ZespamowanyStatek->Get<Statek>();
    ZespamowanyStatek->SetActive(true);
    if (lander->SkeletonWSrodku) lander->SkeletonWSrodku->SetActive(false);
    if (lander->DzwiekPrzylatywanie) lander->DzwiekPrzylatywanie->PlayInPoz(ZespamowanyStatek->Position(), 3, 1);
    lander->SchowajNogiImidiatly();
    constexpr float UntilTheBlastIsSeen = 2.5f;
    // The method is called by its name as a string, so renaming it means changing the string as
    // well.
    CallLater("ShipZabieraPlayera", UntilTheBlastIsSeen);
}

// --- Aboard

// He may close the game before the lander is gone.
void Kosmos_ObcyStatekPiracki::SaveAsWon() const {
    // Handed over before the saving below, so that it is counted. The saved flag remembers that a
    // perk is still to be chosen.
    ToCoCiagnieNaLinie::WszyscyOddaja();   // what he tows is his, too
    DataCr::instance->SaveBool(PerkiTriger::Waits, ChoosesAPerk());
    GameMenager::instance->SavePlaceWon();
}

void Kosmos_ObcyStatekPiracki::ShipZabieraPlayera() {
    const Ref<Object>& captain = MyFunctionSkr->Player;
    // Asks again every 0.1 s. It stands before SaveAsWon, so the place isn't won while he is dead.
    if (!captain || !captain->Active() || MyFunctionSkr->PlayerIsDead) return CallLater("ShipZabieraPlayera", 0.1f);   // he may be revived
    SaveAsWon();
    if (Ref<Body> body = ZespamowanyStatek->Get<Body>()) body->SetSimulated(true);
    MiniStatek_Obsluga::instance->ZbierzGracza(ZespamowanyStatek, captain, [this] { AfterPickUp(); });
}

bool Kosmos_ObcyStatekPiracki::ChoosesAPerk() const {
    const GameMenager& flow = *GameMenager::instance;
    // The last place of a route offers no perk, since no place follows where it would help. A
    // place off the route, or none chosen, does offer one.
    const bool lastOfTrip = flow.WybraneMiejsceNaMapie && flow.WybraneMiejsceNaMapie->IsOnRoute() && !flow.TripGoesOn();
    return PerkiTriger::instance && !lastOfTrip;
}

void Kosmos_ObcyStatekPiracki::AfterPickUp() {
    if (ChoosesAPerk()) PerkiTriger::instance->Uruchom();
    ZespamowanyStatek->Get<SpringPose>()->Bump({-50, 0, 0});
    CallLater("LecDoTeleportu", 0.3f);
}

void Kosmos_ObcyStatekPiracki::LecDoTeleportu() {
    // The flight waits until the perk is chosen, looking again every 0.1 s.
    if (PerkiTriger::instance && PerkiTriger::instance->Choosing()) return CallLater("LecDoTeleportu", 0.1f);
    StopCameraHere();
    Ref<SpringPose> spring = ZespamowanyStatek->Get<SpringPose>();
    spring->frequency = {2, 2, 2};
    spring->damping = {0.8f, 0.8f, 0.8f};
    // It needn't get there: the level ends 0.3 s later, however far the spring has carried it.
    spring->MoveTo(ZespamowanyStatek->Position() + Vector3(800, 0, 0));
    Actions::OdlatujeStatkiem.Raise();
    constexpr float Gone = 0.3f;   // s
    CallLater("LevelSkonczony", Gone);
}

// --- By teleport

void Kosmos_ObcyStatekPiracki::LeaveByTeleport() {
    if (!Leave()) return;
    ToCoCiagnieNaLinie::WszyscyOddaja();   // or it drops from his lines as he vanishes
    if (const Ref<Object>& captain = MyFunctionSkr->Player) captain->SetActive(false);
    if (const Ref<MiniStatek_Obsluga>& crew = MiniStatek_Obsluga::instance) crew->TakeCompanionsInto(TeleportEnd->object);
    CallLater("LevelSkonczony", 1);
}

// --- He boards the lander by himself

// It sees the lander off.
void Kosmos_ObcyStatekPiracki::StopCameraHere() {
    const Ref<Object>& anchor = GameMenager::instance->KamPoz;
    anchor->SetPosition(ZespamowanyStatek->Position());
    if (Ref<CameraRig> rig = MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets();
        rig->AddTarget(anchor);
    }
    MyFunctionSkr->WylaczZoomToFitTarget();
}

void Kosmos_ObcyStatekPiracki::StatekOdlatuje() {
    if (PerkiTriger::instance && PerkiTriger::instance->Choosing()) return CallLater("StatekOdlatuje", 0.1f);
    Actions::OdlatujeStatkiem.Raise();
    Log::Message("StatekOdlatuje", this);
    if (!ZespamowanyStatek || !Leave()) return;
    StopControls();
    const Ref<Object> ship = ZespamowanyStatek;
    StopCameraHere();
    MyFunctionSkr->KamNewZoom(4, 1);
    Ref<Statek> lander = ship->Get<Statek>();
    if (lander->StartEngin) lander->StartEngin->PlayInPoz(ship->Position(), 4, 1);
    lander->NieDodawajDoKamery = true;
    lander->AnimujOdlatywanie();
    if (Ref<Body> body = ship->Get<Body>()) body->SetSimulated(false);
    const Vector3 from = ship->Position();
    // First a short pull back, then up and away: from (100, 10) to (99, 10) in 1 s, then to (99,
    // 60) in 1.5 s. The level ends when the second move is complete.
    Tweens::Move(ship, from - Vector3(1, 0, 0), 1).SetEase(Ease::InQuad).OnComplete([this, ship, lander, from] {
        if (lander->DziekOdlatywanie) lander->DziekOdlatywanie->PlayInPoz(ship->Position(), 3, 1);
        Tweens::Move(ship, from + Vector3(-1, 50, 0), 1.5f).SetEase(Ease::InQuad).OnComplete([this] { LevelSkonczony(); });
    });
}

// --- The end

void Kosmos_ObcyStatekPiracki::LevelSkonczony() {
    // Several ways lead here, and a second arrival must not save or complete the level again.
    if (std::exchange(ended, true)) return;
    ToCoCiagnieNaLinie::WszyscyOddaja();   // what he tows comes along
    DataCr::instance->SaveZmienne(true);
    GameMenager::instance->TriggerLevelComplete({});
}
