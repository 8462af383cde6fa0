#include "game/interaction/Boards.h"

#include <cmath>
#include <utility>

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/interface/InGameUILoader.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ui/windows/UI_DanieNagrody.h"

DESCRIBE(LoadScenOnInput, TekstBtn, CzyWlaczony, MayPause, TimeToOpen, OffsetY, ScenLoader, WlaczNaStart)
DESCRIBE(TablicaUpgradeStatku, TekstBtn, CzyWlaczony, MayPause, TimeToOpen, OffsetY)
DESCRIBE(BoardUnderFinger)
DESCRIBE(Btn_ActionInWorld_Event, OnClickEvent, TextDoWyswietlniaDown, TextDoWyswietlniaUp, CzyTesktUpWlaczonyB, KliknijGdyJestBlisko, BtnFallowTarget, Offset)

using Hub = MyShip_Manager;

bool UsedByStaying::Passes() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<UfoControll> hero = captain ? captain->Get<UfoControll>() : nullptr;
    return hero && std::fabs(hero->MyVelocity.x) > 1;
}

bool UsedByStaying::HasCome(bool can) {
    can = can && !Statek::HoldsCaptain();   // he is about to fly off
    constexpr float Away = 0.6f;   // s without being asked: he has been elsewhere
    const bool stayed = Time::Now() - std::exchange(asked, Time::Now()) < Away;
    late = !can || (late && stayed);
    const bool passes = Passes();
    if (passes || !stayed) stoodSince = Time::Now();
    return !late && !passes && Time::Now() - stoodSince >= MayPause;
}

void UsedByStaying::NotNow() { HasCome(false); }

// --- Windows

// The captain walks about, and nothing hides the ship.
static bool CanOpenWindows() {
    const Ref<Hub>& hub = Hub::instance;
    if (!hub || UI_DanieNagrody::instance || (hub->ScenKontener && !hub->ScenKontener->Active())) return false;
    return hub->StanStatkuT() == Hub::StanStatku::None || hub->StanStatkuT() == Hub::StanStatku::TutorialWylaczonyInterface;
}

// Who carries something brings it somewhere. Only the opening leads him to a board with whatever he holds.
static bool BringsSomething() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<ToCoNiose> hands = captain ? captain->Get<ToCoNiose>() : nullptr;
    return hands && !hands->items.empty() && Hub::instance && Hub::instance->StanStatkuT() == Hub::StanStatku::None;
}

bool LoadScenOnInput::CanInteract(float) {
    return HasCome(CzyWlaczony && CanOpenWindows() && !BringsSomething() && Hub::instance->ObecnyStanInterfacu() != Hub::StanInterfacu::SterujStatkiem);
}

void LoadScenOnInput::OnClick(int) {
    Log::Message("Tablica_Buduj OnClick", this);
    if (!CanOpenWindows()) return;
    Hub::StanInterfacu state = Hub::instance->ObecnyStanInterfacu();
    if (state != Hub::StanInterfacu::SterujStatkiem && state != Hub::StanInterfacu::WtrakcieBudowania) ScenLoader->LoadUI();
    NotNow();   // who closes the window has seen it
}

// --- The view of the ship

bool TablicaUpgradeStatku::CanInteract(float) { return HasCome(!BringsSomething()) && CzyWlaczony && Hub::instance && Hub::instance->StanStatkuT() == Hub::StanStatku::None; }

void TablicaUpgradeStatku::OnClick(int) {
    if (Hub::instance->StanStatkuT() != Hub::StanStatku::None || Hub::instance->ObecnyStanInterfacu() == Hub::StanInterfacu::WtrakcieBudowania) return;
    Hub::instance->Click_Btn_SterujStatkiem();
}

// --- Under a finger

void BoardUnderFinger::OnEnable() { Gestures::simpleTapped.Add(this, &BoardUnderFinger::OnTapped); }
void BoardUnderFinger::OnDisable() { Gestures::simpleTapped.Remove(this, &BoardUnderFinger::OnTapped); }

bool BoardUnderFinger::Hits(const Gesture& gesture, Object& thing) {
    const Ref<Camera> camera = Camera::Main();
    return !gesture.overInterface && camera && thing.Get<Collider>()->Contains(camera->ScreenToPlane(gesture.start).XY());
}

void BoardUnderFinger::OnTapped(const Gesture& gesture) {
    using enum Hub::StanInterfacu;
    const Ref<Hub>& hub = Hub::instance;
    if (!hub || !Hits(gesture, *object)) return;
    const Ref<UsedByStaying> board = object->Parent()->Get<UsedByStaying>();
    const bool opening = hub->StanStatkuT() == Hub::StanStatku::TutorialWylaczonyInterface;
    const bool walks = hub->ObecnyStanInterfacu() == SterujLudkiem || (opening && hub->ObecnyStanInterfacu() == None);
    if (board && board->CzyWlaczony && walks && (opening || hub->StanStatkuT() == Hub::StanStatku::None)) board->OnClick(0);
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
    float before = JakDlugoTuJestem;
    bool near = captain && (captain->Position() - object->Position()).Length() < Near;
    JakDlugoTuJestem = near ? before + Time::Delta() : 0;
    if (before < Stay && JakDlugoTuJestem >= Stay) OnClick(0);
}
