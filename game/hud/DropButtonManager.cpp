/*
 * Lets several owners compete for one button: each registers a label, a callback and a priority,
 * and the winner is shown and called. Each request, release or change of the tutorial condition
 * leads to a new choice, which sets the label and hides the button when nothing is left. A click
 * and the gamepad's cancel button both end in the same handler.
 */
#include "game/hud/DropButtonManager.h"

#include <vector>

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "game/flow/input/ControlSystemManager.h"
#include "game/flow/interface/Themes.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"

DESCRIBE(DropButtonManager, dropButton, KontenerDropButtonManager, IkonkaB, OnClick)

void DropButtonManager::OnCreate() {
    instance = this;
}

void DropButtonManager::Start() {
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->OnControlTypeChanged.Add(this, &DropButtonManager::ApplyDropLabel);
    RefreshActiveAction();
}

void DropButtonManager::RequestAction(Ref<Entity> owner, std::string label, std::function<void()> callback, int priority) {
    if (!callback || !owner) return;
    // An owner has one entry: asking again replaces it and takes a new sequence number, which puts
    // it ahead of others of equal priority.
    actions[owner] = {std::move(label), std::move(callback), priority, ++actionSequence};
    RefreshActiveAction();
}

void DropButtonManager::ReleaseAction(Ref<Entity> owner) {
    if (!owner) return;
    actions.Remove(owner);
    RefreshActiveAction();
}

void DropButtonManager::RefreshActiveAction() {
    hideTutorialDrop = ShouldHideTutorialDrop();
    std::vector<Ref<Entity>> deadOwners;
    activeOwner = nullptr;
    // The highest priority wins, then the latest request: of priorities 1, 5 and 5 with sequences
    // 3, 1 and 2, the last is chosen. This points into the map, so it is used before entries are
    // removed below.
    const BottomAction* best = nullptr;
    for (const auto& [owner, action] : actions) {
        // Only noted here, since removing an entry would change the map while it is walked.
        if (!owner) deadOwners.push_back(owner);
        else if (hideTutorialDrop && action.Label == "Wyrzuć") continue;
        else if (!best || action.Priority > best->Priority || (action.Priority == best->Priority && action.Sequence > best->Sequence)) {
            best = &action;
            activeOwner = owner;
        }
    }
    if (dropButton) {
        if (best) dropButton->SetOneLineText(best->Label);
        dropButton->object->SetActive(best != nullptr);
    }
    for (const Ref<Entity>& owner : deadOwners) actions.Remove(owner);
    ApplyDropLabel();
}

// True on level 1 aboard "MyShip"; while the data or the place isn't there yet, nothing is hidden.
bool DropButtonManager::ShouldHideTutorialDrop() {
    const Ref<DataCr>& store = DataCr::instance;
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    return store && store->InstDataKlas && store->InstDataKlas->Level == 1 && place && place->NameMiejsca == "MyShip";
}

// On a keyboard the cancelling key is the one that pauses: there the button is clicked.
static bool ByGamepad() {
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    return controls && ControlSystemManager::UsesPhysicalJoystick(controls->ActiveControlType);
}

void DropButtonManager::ApplyDropLabel() {
    if (IkonkaB) IkonkaB->SetActive(ByGamepad());
}

void DropButtonManager::Update() {
    // Level and place can change without a request or a release, so the condition is compared with
    // the one used for the last choice.
    if (ShouldHideTutorialDrop() != hideTutorialDrop) RefreshActiveAction();
    const InputPlayer* player = Controllers::Player(0);
    if (player && player->WentDown("UICancel") && ByGamepad() && dropButton && dropButton->object->Active()) OnClick();
}

void DropButtonManager::OnClick() {
    const BottomAction* active = ActiveAction();
    if (std::function<void()> callback = active ? active->Callback : nullptr) callback();   // it may release itself
}
