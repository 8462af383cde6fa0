/*
 * Takes the player's view to an event when its card is pressed. Navigate sends the reminder of a
 * planet to the map; for other events it drops dead sources, picks one that is left, sets pointers
 * on the sources and moves the camera. Pointers and camera are undone by routines that wait in
 * real time, so these check the game's objects again when they wake.
 */
#include "game/ship/events/ShipEventNavigation.h"

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"
#include "game/map/UI_Space.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/windows/BudowanieUI.h"

DESCRIBE(ShipEventNavigation)

static constexpr float CameraMoveDuration = 0.35f, FocusZoomAmount = 3;   // s, world units

Ref<ShipEventNavigation> ShipEventNavigation::GetOrCreate() { return instance ? instance : Object::Create("ShipEventNavigation")->Add<ShipEventNavigation>(); }

bool ShipEventNavigation::IsMapViewActive() {
    using State = GameMenager::GameState;
    if (!GameMenager::instance) return false;
    State state = GameMenager::instance->CurrentGameState();
    return state == State::MapaLeveli || state == State::MapaLeveliStartRozgrywki || state == State::MapaLeveliPrzejscieDoNextStaga;
}

bool ShipEventNavigation::IsIntroActive() {
    return MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface;
}

// The reminder of a planet leads to the map, where that planet is chosen.
static bool OpenMapAtPlanet(const std::shared_ptr<ShipEvent>& event) {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<ShipEventManager>& events = ShipEventManager::Instance;
    // The very same event must still be held, not just one with its id. All checks come before the
    // first change, so a refusal leaves the reminder and its card in place.
    if (!ship || !events || events->TryGetEvent(event->EventId) != event || BudowanieUI::instance || !DataCr::instance) return false;
    if (!GameMenager::instance || GameMenager::instance->CurrentGameState() != GameMenager::GameState::ShowOnlyKasa) return false;
    // The id is made from the level, so a reminder from another level is refused here.
    if (event->EventId != MiningPlanet::Key(DataCr::instance->InstDataKlas->Level)) return false;
    // The wish is noted before the map is opened, so that it is already there when the map comes
    // up.
    UI_Space::RequestMiningPlanetSelection();
    events->TryResolve(event->EventId);
    ship->BtnClickedMap();
    return true;
}

bool ShipEventNavigation::Navigate(const std::shared_ptr<ShipEvent>& event) {
    if (IsMapViewActive() || IsIntroActive() || !event || event->State() != ShipEventState::Active) return false;
    if (event->EventType == ShipEventType::UninhabitedPlanet) return OpenMapAtPlanet(event);
    Ref<ShipEventManager> events = ShipEventManager::GetOrCreate();
    ShipEventType type = event->EventType;
    // Leaks, fires and cable damage end here if no valid source is left. An attack, for example,
    // stays active without sources, until it is ended elsewhere.
    events->PruneInvalidSources(event->EventId, type == ShipEventType::OxygenLeak || type == ShipEventType::Fire || type == ShipEventType::CableDamage);
    // Asked again, because the pruning may just have resolved the event; then there is nowhere to
    // fly and the answer is false.
    std::shared_ptr<ShipEvent> held = events->TryGetEvent(event->EventId);
    Ref<Object> source;
    if (!held || !held->TryGetNextValidSource(source)) return false;
    ShowTemporaryPointers(*held);
    constexpr float FocusDuration = 3, AttackFocusDuration = 1.5f;
    // The view stays 1.5 s on an attacker and 3 s on anything else before it goes back.
    return FocusCameraOnTarget(source, type == ShipEventType::ShipAttack ? AttackFocusDuration : FocusDuration);
}

void ShipEventNavigation::ShowTemporaryPointers(const ShipEvent& event) {
    Ref<PointerManager> pointers = PointerManager::instance;
    if (!pointers || !pointers->GetCarryDestinationArrow()) return;
    std::vector<Ref<Object>> added;
    for (const Ref<Object>& source : event.Sources()) {
        // A target that already has a pointer is left out of the list, so that the routine does
        // not later take away a pointer that was set by somebody else.
        if (!ShipEvent::IsSourceValid(source) || pointers->IsThisTargetOnTheList(source)) continue;
        pointers->AddPointer(source, pointers->GetCarryDestinationArrow(), true, true, true, 0.02f, false, true);
        added.push_back(source);
    }
    if (!added.empty()) StartRoutine(RemoveTemporaryPointers(std::move(added)));
}

// Takes the list by value: the routine outlives its caller, so it must own the targets.
Routine ShipEventNavigation::RemoveTemporaryPointers(std::vector<Ref<Object>> targets) {
    co_await RealSeconds(3);
    for (const Ref<Object>& target : targets) {
        // In three seconds a target may have been destroyed or its pointer removed, so both are
        // checked again.
        if (PointerManager::instance && target && PointerManager::instance->IsThisTargetOnTheList(target)) PointerManager::instance->RemovePointer(target);
    }
}

bool ShipEventNavigation::FocusCameraOnTarget(const Ref<Object>& target, float focusDuration) {
    if (!target || IsMapViewActive() || !GameMenager::instance) return false;
    const Ref<MyFunction>& board = GameMenager::instance->MyFunctionSkr;
    Ref<MyShip_Manager> ship = MyShip_Manager::instance;
    // While the player can drag the camera, only its position is moved and no return is planned.
    if (ship && ship->KamDrag && ship->KamDrag->ActiveAndEnabled()) {
        ship->KamDrag->MoveCameraToWorldPosition(target->Position(), CameraMoveDuration);
        return true;   // the player holds the view: it stays there
    }
    board->ZoomToTarget(target, FocusZoomAmount, CameraMoveDuration);
    // Without this an earlier return would cut the new look short: after presses at 0 and 2 s the
    // view would go back at 3 s instead of 5.
    returnToPlayerRoutine.Stop();
    returnToPlayerRoutine = StartRoutine(ReturnCameraToPlayer(focusDuration));
    return true;
}

Routine ShipEventNavigation::ReturnCameraToPlayer(float focusDuration) {
    co_await RealSeconds(focusDuration);
    // The map may have been opened during the wait; the camera is then left alone.
    if (IsMapViewActive() || !GameMenager::instance) co_return;
    GameMenager::instance->MyFunctionSkr->KameraBackToPlayer(CameraMoveDuration);
    // After the move back, so that whoever is at the guns has the last word on the view.
    if (ObslugaDzialek::instance) ObslugaDzialek::instance->TakeView();
}
