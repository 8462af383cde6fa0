/*
 * Keeps one request for each owner and lends a single button to the best of them. RequestAction
 * and ReleaseAction change the map and end in RefreshActiveAction, which picks the winner anew,
 * sets the label and clears out requests whose owner is gone. Update follows the key, the place on
 * the screen and the tutorial rule, and OnClick finds the winner through activeOwner.
 */
#include "game/hud/buttons/DropButtonManager.h"

#include <vector>

#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectTransform.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interface/ScreenPieces.h"
#include "game/interface/texts/TermOrText.h"
#include "game/interface/Themes.h"
#include "game/items/loot/BombaLauncher.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(DropButtonManager, dropButton, KontenerDropButtonManager, aboard, IkonkaB, OnClick)

void DropButtonManager::OnCreate() {
    instance = this;
    Language::changed.Add(this, &DropButtonManager::RefreshActiveAction);
}

void DropButtonManager::Start() {
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->OnControlTypeChanged.Add(this, &DropButtonManager::ApplyDropLabel);
    RefreshActiveAction();
}

void DropButtonManager::RequestAction(Ref<Entity> owner, std::string label, std::function<void()> callback, int priority) {
    // A request without a callback is ignored and is no release: what the owner asked for earlier
    // stays.
    if (!callback || !owner) return;
    // The sequence grows with repeated requests too, so asking again puts an owner ahead of others
    // with the same priority.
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
    // Removed only after the loop and after the label is read: the loop walks the map and best
    // points into it, so it must not change before.
    std::vector<Ref<Entity>> deadOwners;
    activeOwner = nullptr;
    const BottomAction* best = nullptr;
    // The order of the map doesn't matter: priority 80 with sequence 7 beats 80 with 5, but loses
    // to 100 with 1.
    for (const auto& [owner, action] : actions) {
        if (!owner) deadOwners.push_back(owner);
        else if (hideTutorialDrop && action.Label == ThrowAway && action.Priority >= DropsGoods) continue;
        else if (!best || action.Priority > best->Priority || (action.Priority == best->Priority && action.Sequence > best->Sequence)) {
            best = &action;
            activeOwner = owner;
        }
    }
    if (dropButton) {
        if (best) dropButton->SetOneLineText(TermOrText(best->Label));
        dropButton->object->SetActive(best != nullptr);
        if (Ref<SetSizeToText> box = dropButton->object->Get<SetSizeToText>()) box->SetSizeOfImageToText();
    }
    for (const Ref<Entity>& owner : deadOwners) actions.Remove(owner);
    ApplyDropLabel();
}

bool DropButtonManager::ShouldHideTutorialDrop() {
    const Ref<DataCr>& store = DataCr::instance;
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    return store && store->InstDataKlas && store->InstDataKlas->Level == 1 && place && place->NameMiejsca == "MyShip";
}

void DropButtonManager::ApplyDropLabel() {
    if (IkonkaB) IkonkaB->SetActive(!ControlSystemManager::UsesTouch());
}

void DropButtonManager::Update() {
    KontenerDropButtonManager->Get<RectTransform>()->SetAnchoredPosition(MyShip_Manager::instance ? aboard->AnchoredPosition() : Vector2());
    // Nothing tells this class when the level or the place changes, so it compares on each update
    // and picks anew only on a difference.
    if (ShouldHideTutorialDrop() != hideTutorialDrop) RefreshActiveAction();
    const InputPlayer* player = Controllers::Player(0);
    const bool pressed = player && player->WentDown("BottomAction") && !BombaLauncher::instance;   // by gamepad it only puts the bomb away
    // The key counts only while the button is shown and can be reached.
    if (pressed && dropButton && dropButton->object->Active() && EventSystem::Reachable(*dropButton->_button)) OnClick();
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    using enum MyShip_Manager::StanInterfacu;
    const bool looksAtShip = ship && (ship->ObecnyStanInterfacu() == SterujStatkiem || ship->ObecnyStanInterfacu() == WtrakcieBudowania);
    KontenerDropButtonManager->SetActive(!looksAtShip && !ObslugaDzialek::HoldsCaptain());   // last: the press that leaves the gun drops nothing
}

void DropButtonManager::OnClick() {
    const BottomAction* active = ActiveAction();
    // The callback is copied before the call: if it releases its owner, the entry in the map goes
    // away, and with it the function that would still be running.
    if (std::function<void()> callback = active ? active->Callback : nullptr) callback();   // it may release itself
}
