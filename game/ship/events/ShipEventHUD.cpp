/*
 * Keeps one card for an event aboard for as long as the manager holds that event. OnEnable
 * subscribes to the manager and takes over what is already active; after that the added, updated
 * and removed signals drive AddItem, the card's refresh and its departure. The list of items is
 * the shared state: its order is the order on screen, its first entry is the most urgent, and
 * Relayout turns it into positions. LateUpdate hides the canvas while other views are up and turns
 * the alert button into presses on cards. A press goes through the card's callback to
 * ShipEventNavigation.
 */
#include "game/ship/events/ShipEventHUD.h"

#include <algorithm>

#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/hints/Hints.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventItem.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/events/ShipEventNavigation.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/look/ShipIntroPreview.h"

DESCRIBE(ShipEventHUD, itemTemplate, itemsContainer, collapseDelay, stackSpacing, autoCollapse, AtakNaStatekKomunitkat, SukcessKomunitkat)

bool ShipEventHUD::ShouldHideHUD() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const bool leaps = ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::WLocieDoNastepnejGalaktyki;   // it opens the map itself: a card would open a second one
    return ShipEventNavigation::IsMapViewActive() || ShipEventNavigation::IsIntroActive() || Scenes::IsLoaded("Team_UI") || Scenes::IsLoaded("Budowanie_UI_") ||
           Scenes::IsLoaded("Coins_UI") || ShipIntroPreview::shown || leaps;
}

static bool Fighting() {
    // Asks Instance and not GetOrCreate, so that a mere question each frame never makes a manager.
    return ShipEventManager::Instance && ShipEventManager::Instance->TryGetEvent(ShipEventGameplayBridge::ShipAttackEventId);
}

void ShipEventHUD::OnEnable() {
    Actions::FinishObronaStatku.Add(this, &ShipEventHUD::FinishObronaStatku);
    Ref<ShipEventManager> events = ShipEventManager::GetOrCreate();
    events->EventAdded.Add(this, &ShipEventHUD::HandleEventAdded);
    events->EventUpdated.Add(this, &ShipEventHUD::HandleEventUpdated);
    events->EventRemoved.Add(this, &ShipEventHUD::HandleEventRemoved);
    // These events began before the view was there, so their cards come without slide, hint or
    // sound.
    for (const std::shared_ptr<ShipEvent>& event : events->ActiveEvents()) AddItem(event, false);
}

void ShipEventHUD::OnDisable() {
    Actions::FinishObronaStatku.Remove(this, &ShipEventHUD::FinishObronaStatku);
    // Instance again, since GetOrCreate would make a new manager just to unsubscribe from it.
    if (Ref<ShipEventManager> events = ShipEventManager::Instance) {
        events->EventAdded.Remove(this, &ShipEventHUD::HandleEventAdded);
        events->EventUpdated.Remove(this, &ShipEventHUD::HandleEventUpdated);
        events->EventRemoved.Remove(this, &ShipEventHUD::HandleEventRemoved);
    }
    for (const Ref<ShipEventItem>& item : items) {
        if (item) Destroy(item->object);
    }
    // The list must be empty before the next OnEnable: AddItem skips an event whose card is still
    // found here.
    items.clear();
}

void ShipEventHUD::LateUpdate() {
    Ref<Canvas> canvas = object->Get<Canvas>();
    // Enabled and should-hide being equal means that the canvas is in the wrong state, so it is
    // flipped. Only the canvas goes; this component and its cards keep following events while
    // hidden.
    if (canvas->Enabled() == ShouldHideHUD()) canvas->SetEnabled(!canvas->Enabled());
    const InputPlayer* player = Controllers::Player(0);
    if (player && player->WentDown("Alert") && canvas->Enabled()) PressNext();
    for (size_t i = 0; i < items.size(); ++i) items[i]->object->FindChild("Key")->SetActive(i == Next());   // the sign of that button
    // Compared first, so that SetActive is called only when the fight begins or ends.
    if (AtakNaStatekKomunitkat && AtakNaStatekKomunitkat->ActiveSelf() != Fighting()) AtakNaStatekKomunitkat->SetActive(Fighting());
}

// The most urgent card, then, while the view is still there, those below it.
size_t ShipEventHUD::Next() const {
    constexpr float Goes = 4;   // s
    // With three cards, presses at 10, 12 and 13 s choose cards 0, 1 and 2; a fourth at 14 s finds
    // no card below and starts again at 0. So does a press 4 s or more after the last one. The
    // answer is 0 for an empty list too, so a caller must check that before it uses the index.
    return static_cast<float>(Time::RealNow()) - pressedAt < Goes && pressed + 1 < items.size() ? pressed + 1 : 0;
}

void ShipEventHUD::PressNext() {
    // Remembered even if the button turns out to be unreachable, so the next press goes on to the
    // card below instead of trying the same one again.
    pressed = Next();
    pressedAt = static_cast<float>(Time::RealNow());
    if (!items.empty() && EventSystem::Reachable(*items[pressed]->touchButton)) items[pressed]->HandleClick();
}

Ref<ShipEventItem> ShipEventHUD::Find(const std::string& id) const {
    auto found = std::ranges::find_if(items, [&](const Ref<ShipEventItem>& item) { return item->Event()->EventId == id; });
    return found == items.end() ? nullptr : *found;
}

// A hint; none: its card says enough.
static const char* HowToStop(ShipEventType trouble) {
    if (trouble == ShipEventType::CableDamage) return "ShipEvents/CableDamage/Description";
    if (trouble != ShipEventType::Fire) return nullptr;
    return MyShip_Manager::HasWaterForAllFires() ? "ShipEvents/Fire/How" : "ShipEvents/Fire/Description";   // else no board shows a flame
}

static void LeadHimTo(const std::shared_ptr<ShipEvent>& event) {
    const char* how = HowToStop(event->EventType);
    // Leads to the first source only. The lambda shares ownership of the event, so its state can
    // still be asked after the manager has dropped it.
    if (how && !event->Sources().empty()) Hints::Lead(how, {event->Sources().front()}, [event] { return event->State() == ShipEventState::Active; });
}

void ShipEventHUD::AddItem(const std::shared_ptr<ShipEvent>& event, bool animate) {
    // One card per id: a second call for the same event changes nothing.
    if (Find(event->EventId)) return;
    Ref<Object> card = Copy(itemTemplate, itemsContainer);
    card->name = "ShipEventItem_" + event->EventId;
    Ref<ShipEventItem> item = card->Get<ShipEventItem>();
    // Above those that are less urgent, and above older ones of its rank.
    auto below = std::ranges::find_if(items, [&](const Ref<ShipEventItem>& other) { return other->Event()->Priority <= event->Priority; });
    // With priorities 30, 20, 20 a new 20 lands at index 1, before the first that is not higher.
    // It must be in the list before Initialize, because that already calls back into Relayout,
    // which has to count this card too.
    items.insert(below, item);
    item->Initialize(event, collapseDelay, autoCollapse, [this, event] {
        // The card may still be pressed while the view is hidden; then nobody is told and the
        // camera stays.
        if (ShouldHideHUD()) return;
        AlertClicked.Raise(event);
        ShipEventNavigation::GetOrCreate()->Navigate(event);
    }, [this] { Relayout(true); });
    // Initialize has already started animated moves through its callback. Without animation this
    // second pass kills them and puts the cards in place at once.
    Relayout(animate);
    if (!animate) return;
    LeadHimTo(event);
    item->PlayIn();
    const Ref<AudioEvent_>& lookHere = MyFunction::Shared()->SoundWykrzyknik;
    if (event->IsUrgent && lookHere) lookHere->Play(4, 1);
}

void ShipEventHUD::HandleEventUpdated(const std::shared_ptr<ShipEvent>& event) {
    if (Ref<ShipEventItem> item = Find(event->EventId)) item->RefreshPresentation();
    LeadHimTo(event);   // one flame is out, another one burns
}

void ShipEventHUD::HandleEventRemoved(const std::shared_ptr<ShipEvent>& event) {
    Ref<ShipEventItem> item = Find(event->EventId);
    if (!item) return;
    // Out of the list first: the cards below close the gap while this one still slides away, and
    // an event with the same id could get a new card meanwhile. The card destroys itself at the
    // end of PlayOut.
    std::erase(items, item);
    item->PlayOut();
    Relayout(true);
}

// --- How long cards stay large

void ShipEventHUD::SetAutoCollapse(bool on) {
    autoCollapse = on;
    UpdateCollapsing();
}

void ShipEventHUD::SetCollapseDelay(float seconds) {
    // A negative delay becomes 0, which the cards take as never shrinking.
    collapseDelay = std::max(seconds, 0.0f);
    UpdateCollapsing();
}

void ShipEventHUD::UpdateCollapsing() {
    // Each large card starts its wait anew, so it has the full delay from now on, however long it
    // has been large.
    for (const Ref<ShipEventItem>& item : items) item->SetAutoCollapse(autoCollapse, collapseDelay);
}

void ShipEventHUD::CollapseAll() {
    for (const Ref<ShipEventItem>& item : items) item->SetExpanded(false, true);
}

bool ShipEventHUD::ExpandEvent(const std::string& id) {
    const Ref<ShipEventItem> item = Find(id);
    // The card shrinks again after the usual delay if that is switched on.
    if (item) item->SetExpanded(true, true);
    return item.Alive();
}

// Stacks the cards downwards from 0. With the default sizes a large card above a small one gives
// positions 0 and -124 (112 + 12), and a container 440 wide and 224 high, the last spacing
// included. Heights are those the cards are growing or shrinking to, so nothing has to be laid out
// again when their tweens end.
void ShipEventHUD::Relayout(bool animated) {
    float offset = 0, width = 0;
    for (const Ref<ShipEventItem>& item : items) {
        item->object->SetLastSibling();
        if (!item->Event()) continue;   // it is just being made
        item->MoveToStackPosition(-offset, animated);
        offset += item->CurrentHeight() + stackSpacing;
        width = std::max(width, item->CurrentWidth());
    }
    itemsContainer->Get<RectTransform>()->SetSizeDelta({width, offset});   // arrows keep off it
}
