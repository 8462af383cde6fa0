/*
 * Decides when boards aboard react to the captain. For boards based on UsedByStaying, each
 * CanInteract calls Watch to record where he is and how long he has stood, then HasCome to judge
 * whether he means to use the board. Opening one ends in NotNow, which keeps it shut until he has
 * been away. BoardUnderFinger skips this wait and calls OnClick directly, so OnClick checks the
 * ship's state again. Btn_ActionInWorld_Event stands apart and raises its event on a click or
 * after a short stay nearby.
 */
#include "game/interaction/Boards.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/captain/lander/Statek.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/hints/Hints.h"
#include "game/hud/ImprovedVirtualJoystick.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/InGameUILoader.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ui/windows/UI_DanieNagrody.h"

DESCRIBE(LoadScenOnInput, TekstBtn, CzyWlaczony, TimeToOpen, OffsetY, ScenLoader, WlaczNaStart)
DESCRIBE(TablicaUpgradeStatku, TekstBtn, CzyWlaczony, TimeToOpen, OffsetY)
DESCRIBE(BoardUnderFinger)
DESCRIBE(Btn_ActionInWorld_Event, OnClickEvent, TextDoWyswietlniaDown, TextDoWyswietlniaUp, CzyTesktUpWlaczonyB, KliknijGdyJestBlisko, BtnFallowTarget, Offset)

using Hub = MyShip_Manager;

bool UsedByStaying::CaptainRuns() {
    const Ref<UfoControll> hero = OfCaptain<UfoControll>();
    return hero && std::fabs(hero->MyVelocity.x) > 1;
}

static constexpr float Away = 0.6f;   // s without being asked: he has been elsewhere

static float WhereHeIs() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return captain ? captain->Position().x : 0;
}

// While the map hides the ship, or he fights, he doesn't look for what he can use.
static int LooksSoFar() { return InteractionController::instance ? InteractionController::instance->looks : 0; }

// Must run at each ask, before HasCome, because the gaps between asks show whether he stayed.
void UsedByStaying::Watch() {
    constexpr float Step = 0.2f, Aside = 1;   // world units
    // The exchange returns the time of the previous ask and stores the present one, so a second
    // call in the same moment finds no gap.
    const bool stayed = Time::Now() - std::exchange(asked, Time::Now()) < Away;
    const int looks = LooksSoFar() - std::exchange(lookAsked, LooksSoFar());   // more than this one: it wasn't within his reach
    const float moved = std::fabs(WhereHeIs() - seenFrom);
    // A gap in time alone doesn't end the patience: the controller must also have looked without
    // asking this board. Moving more than 1 unit from where Later was called ends it in either
    // case.
    if ((!stayed && looks > 1) || moved > Aside) patience = 0, wanted = false;
    // After Reads a small step of 0.2 is enough, where NotNow asks for a whole unit.
    if (moved > Step && reads) patience = 0;
    if (!stayed || CaptainRuns()) stoodSince = Time::Now();
    const Ref<UfoControll> hero = OfCaptain<UfoControll>();
    cameByHimself = hero && hero->WasDrawnAside();
}

// Patience 0 lets him in as soon as he stops running, and Infinity never does. If he was drawn
// aside rather than came himself, the board opens only after Now has marked it as wanted.
bool UsedByStaying::HasCome() const {
    if (cameByHimself && !wanted) return false;
    return !CaptainRuns() && !Statek::HoldsCaptain() && Time::Now() - stoodSince >= patience;   // in the lander he is about to fly off
}

void UsedByStaying::Later(float seconds) {
    // The asking times are renewed as well, so the time before this call doesn't count as an
    // absence at the next Watch.
    asked = stoodSince = Time::Now();
    lookAsked = LooksSoFar();
    seenFrom = WhereHeIs();
    patience = seconds;
    reads = false;
}

void UsedByStaying::Reads(float seconds) {
    Later(seconds);
    reads = true;
}

void UsedByStaying::Now() {
    Later(0);
    wanted = true;
}

void UsedByStaying::NotNow() { Later(Infinity); }

void UsedByStaying::StaysShut(const char* why) {
    constexpr float Wonders = 0.1f;   // s
    // How long he had stood at the previous ask, taken before Watch overwrites both times. The
    // hint comes at the ask that crosses 0.1 s: with asks at 0.08 and 0.12 it is told at the
    // second, and not again while he keeps standing.
    const float before = asked - stoodSince;
    Watch();
    if (before < Wonders && Time::Now() - stoodSince >= Wonders) {
        // The state is remembered now, so the hint holds just until the ship's state changes.
        const auto still = [state = Hub::instance->StanStatkuT()] { return Hub::instance && Hub::instance->StanStatkuT() == state; };
        Hints::Tell(why, still);
    }
}

std::optional<ButtonSets> UsedByStaying::ButtonSetsT() { return ButtonSets().OnlyCirkleP(TimeToOpen, OffsetY); }

// --- Windows

// The captain walks about, and nothing hides the ship.
static bool CanOpenWindows() {
    const Ref<Hub>& hub = Hub::instance;
    // Without a ScenKontener there is nothing that could be hidden, which counts as visible.
    return hub && hub->IsCalm() && !UI_DanieNagrody::instance && (!hub->ScenKontener || hub->ScenKontener->Active());
}

bool LoadScenOnInput::CanInteract(float) {
    // Stands before the plain Watch, since StaysShut needs the times as the previous ask left
    // them.
    if (Hub::instance && Hub::instance->StanStatkuT() == Hub::StanStatku::RozladowywanieZdobytychZasobow) StaysShut("BoardWaits/Unloading");
    Watch();
    if (!CzyWlaczony || !CanOpenWindows()) return false;
    const Hub::StanInterfacu state = Hub::instance->ObecnyStanInterfacu();
    if (state == Hub::StanInterfacu::WtrakcieBudowania || state == Hub::StanInterfacu::SterujStatkiem) {
        NotNow();   // whoever wants another room comes again
        return false;
    }
    return HasCome();
}

void LoadScenOnInput::OnClick(int) {
    Log::Message("Tablica_Buduj OnClick", this);
    if (!CanOpenWindows()) return;
    Hub::StanInterfacu state = Hub::instance->ObecnyStanInterfacu();
    if (state != Hub::StanInterfacu::SterujStatkiem && state != Hub::StanInterfacu::WtrakcieBudowania) ScenLoader->LoadUI();
    NotNow();   // who closes the window has seen it
}

// --- The view of the ship

bool TablicaUpgradeStatku::CanInteract(float) {
    // Called before the conditions, so that his staying is recorded even while the board can't be
    // used.
    Watch();
    return HasCome() && CzyWlaczony && Hub::instance && Hub::instance->StanStatkuT() == Hub::StanStatku::None;
}

void TablicaUpgradeStatku::OnClick(int) {
    // A tap arrives here without CanInteract, and a window still loading would open over the view
    // of the ship.
    if (Hub::instance->StanStatkuT() != Hub::StanStatku::None || !Hub::instance->CaptainWalks() || InGameUILoader::AnyOnItsWay()) return;
    Hub::instance->Click_Btn_SterujStatkiem();
    NotNow();
    const auto wonders = [] { return !Hub::instance->ZaznaczonyRoom && Hub::instance->BurningShipRooms().empty(); };   // who sees flames wants the button below
    Hints::Tell("Board/Ship", [wonders] { return Moment::Captain() == Moment::Does::LooksAtShip && wonders(); });
}

// --- Under a finger

void BoardUnderFinger::OnEnable() { Gestures::simpleTapped.Add(this, &BoardUnderFinger::OnTapped); }
void BoardUnderFinger::OnDisable() { Gestures::simpleTapped.Remove(this, &BoardUnderFinger::OnTapped); }

bool BoardUnderFinger::IsInWorld(const Gesture& gesture) {
    const bool steers = gesture.overInterface && gesture.picked && gesture.picked->Get<ImprovedVirtualJoystick>();   // he would, if he moved the finger
    return !gesture.overInterface || steers;
}

bool BoardUnderFinger::Hits(const Gesture& gesture, Object& thing) {
    const Ref<Camera> camera = Camera::Main();
    // The point where the finger went down decides, not where it was lifted.
    return IsInWorld(gesture) && camera && thing.Get<Collider>()->Contains(camera->ScreenToPlane(gesture.start).XY());
}

void BoardUnderFinger::OnTapped(const Gesture& gesture) {
    const Ref<Hub>& hub = Hub::instance;
    if (!hub || Statek::HoldsCaptain() || !Hits(gesture, *object)) return;
    // The collider for the finger sits on a child of the board's object.
    const Ref<UsedByStaying> board = object->Parent()->Get<UsedByStaying>();
    if (board && board->CzyWlaczony && hub->CaptainWalks() && hub->IsCalm()) board->OnClick(0);
}

// --- Whatever its event says

std::optional<ButtonSets> Btn_ActionInWorld_Event::ButtonSetsT() {
    return ButtonSets().JedenPrzycisk(BtnFallowTarget, Offset, CzyTesktUpWlaczonyB, TextDoWyswietlniaUp, TextDoWyswietlniaDown);
}

void Btn_ActionInWorld_Event::OnClick(int) {
    Log::Message("Kliknieto", this);
    OnClickEvent.Raise();
}

void Btn_ActionInWorld_Event::Update() {
    constexpr float Near = 3, Stay = 0.5f;   // world units, s
    if (!KliknijGdyJestBlisko) return;
    // Clicks in the one frame in which the stay crosses half a second, for instance from 0.49 to
    // 0.51. Leaving sets the time back to 0, so coming again clicks again.
    float before = JakDlugoTuJestem;
    bool near = captain && (captain->Position() - object->Position()).Length() < Near;
    JakDlugoTuJestem = near ? before + Time::Delta() : 0;
    if (before < Stay && JakDlugoTuJestem >= Stay) OnClick(0);
}
