/*
 * Runs the carousel of rooms together with its cells, its build button and its texts. Show stores
 * the items and sets the count; cells then look up their item by index. A change of selection
 * raises OnSelectEvent with the item, and the button and texts have handlers that take it. Whether
 * a room is locked, and its texts, are read from the menu's card for that item, so each item needs
 * a card there.
 */
#include "game/ship/windows/Scroll_Store.h"

#include "engine/animation/Feedback.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/interface/Themes.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/BudowanieUI.h"

DESCRIBE(Scroll_Store, menu, scrollView, SO_PodstronaSklepu, OnSelectEvent, OnSelectionChanged)
DESCRIBE(myStoreCell, KontToSpamIkon, padlock, light)
DESCRIBE(BudujBtn, customButton, menu, refused, later, OnSelekted, OnClick)
DESCRIBE(TitleText, customText, menu, describes, OnSelekted)

void Scroll_Store::Show(const std::vector<Ref<SO_StoreItem>>& items) {
    // Before the count is set, because ShowItem looks its item up in this list.
    SO_PodstronaSklepu->StoreItems = items;
    scrollView->SetCount(static_cast<int>(items.size()));
}

void Scroll_Store::ShowUnlocked() {
    for (const Ref<myStoreCell>& cell : scrollView->object->GetAllBelow<myStoreCell>()) cell->ShowState();
    // Raised again for the same index, so that listeners, too, take up the changed locks and
    // prices.
    OnSelectionChanged(SelectedIndex);
}

void Scroll_Store::OnSelectionChanged(int index) {
    SelectedIndex = index;
    // `at` throws for an index outside the list.
    OnSelectEvent.Raise(SO_PodstronaSklepu->StoreItems.at(static_cast<size_t>(index)));
}

void myStoreCell::ShowItem(Carousel& carousel, int item) {
    // Looked up once and kept, as a cell may be given another item later.
    if (!ScrollStoreSkr) ScrollStoreSkr = carousel.object->GetAbove<Scroll_Store>(true);
    SoStoreItem = ScrollStoreSkr->SO_PodstronaSklepu->StoreItems.at(static_cast<size_t>(item));
    SoStoreItem->ShowIcon(KontToSpamIkon);
    ShowState();
}

void myStoreCell::ShowState() {
    // A cell that has not been given an item yet is left as it is.
    if (!SoStoreItem) return;
    const bool locked = ScrollStoreSkr->menu->CardOf(SoStoreItem)->Locked;
    padlock->SetActive(locked);
    constexpr Color Half(0.5f, 0.5f, 0.5f, 0.5f);
    // A lock outweighs the price: red if locked, even when he could pay; otherwise white if he can
    // pay and half-transparent grey if not.
    light->Get<Graphic>()->SetColor(locked ? Color::Red : SoStoreItem->czyMnieStac ? Color::White : Half);
}

void BudujBtn::OnSelekted(Ref<SO_StoreItem> item) {
    SoStoreItem = item;
    const Bud_Window& card = *menu->CardOf(item);
    // Button and `later` exclude each other: a locked room shows its card's text about the level
    // in place of the button.
    customButton->object->SetActive(!card.Locked);
    customButton->SetOneLineText(Language::Text("BuildRoom"));
    customButton->ChangeStyle(item->czyMnieStac ? Style::Secondary : Style::Disable);
    later->object->SetActive(card.Locked);
    later->SetText(card.TextFromLevel->Text());
}

void BudujBtn::OnClick() {
    if (!SoStoreItem->czyMnieStac) Log::Message("Nie stać Cię", this);
    if (customButton->style == Style::Disable) refused->Play();
    // Called even when refused: BtnBuduj checks price and lock itself and then leaves the menu
    // open.
    menu->BtnBuduj(dynamic_cast<SO_StoreShipPart*>(SoStoreItem.get()));
}

void TitleText::OnSelekted(Ref<SO_StoreItem> item) {
    const Bud_Window& card = *menu->CardOf(item);
    // The same class serves as title and as description; `describes` picks which of the card's
    // texts is copied.
    customText->SetText((describes ? card.Tyl_OpisText : card.nameText)->Text());
}
