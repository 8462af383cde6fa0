/*
 * Lays pages of slots one below another in a container and slides that container until the page at
 * Index stands in the window. Buttons, swipes, the wheel and MoveNext all end in MoveToIndex,
 * which clamps the number and starts the slides. Every page is active while something moves; at
 * rest only the present one is.
 */
#include "game/items/windows/UI_ManagerInventory.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"

DESCRIBE(Ui_Inventory, Rodzaje, Kontener)
DESCRIBE(UI_ManagerInventory, BtnKateg, ZaznacznikBtn, PodsrontyList, Kontener, Index, MoveNext)

bool Ui_Inventory::Has(TypEkwipunku kind) const { return std::ranges::count(Rodzaje, kind) > 0; }

// Acts only when the answer changes, so a page that someone has scrolled isn't thrown back to its
// top in each frame.
void Ui_Inventory::LateUpdate() {
    const Ref<ScrollView> view = object->Get<ScrollView>();
    const bool longer = Kontener->Size().y > RectTransform::Of(*object)->Size().y;
    if (longer == view->Enabled()) return;
    view->SetEnabled(longer);
    Kontener->SetAnchoredPosition({});
}

void UI_ManagerInventory::Start() {
    for (size_t i = 0; i < BtnKateg.size(); ++i) BtnKateg[i]->clicked.Add(Ref<Entity>(this), [this, i] { MoveToIndex(static_cast<int>(i)); });
    SetupPage();
    ShowOnly(Index);
}

float UI_ManagerInventory::PageHeight() const {
    constexpr float Gap = 24;
    return object->Get<RectTransform>()->Size().y + Gap;
}

void UI_ManagerInventory::SetupPage() {
    for (size_t i = 0; i < PodsrontyList.size(); ++i) {
        Ref<RectTransform> page = PodsrontyList[i]->object->Get<RectTransform>();
        // Page 2 lies two heights down and the container goes two heights up for Index 2, so the
        // offsets cancel out and that page fills the window.
        page->SetAnchoredPosition({page->AnchoredPosition().x, -PageHeight() * static_cast<float>(i)});
    }
    Kontener->SetAnchoredPosition({0, PageHeight() * static_cast<float>(Index)});
}

Ref<Ui_Inventory> UI_ManagerInventory::PageOf(TypEkwipunku kind) const {
    auto found = std::ranges::find_if(PodsrontyList, [kind](const Ref<Ui_Inventory>& page) { return page->Has(kind); });
    return found == PodsrontyList.end() ? nullptr : *found;
}

void UI_ManagerInventory::ShowOnly(int index) {
    for (size_t i = 0; i < PodsrontyList.size(); ++i) PodsrontyList[i]->object->SetActive(index < 0 || static_cast<int>(i) == index);
}

void UI_ManagerInventory::MoveToIndex(int index) {
    constexpr float Seconds = 0.2f;
    SetupPage();   // the window may have been turned
    // A step beyond either end, such as -1, slides back to the nearest page. There must be at
    // least one page, as clamp needs bounds in order.
    Index = std::clamp(index, 0, static_cast<int>(PodsrontyList.size()) - 1);
    ShowOnly(-1);
    auto slide = [](const Ref<RectTransform>& what, Vector2 goal) {
        return Tweens::To(Ref<Entity>(what), [what] { return Vector3(what->AnchoredPosition()); }, [what](Vector3 at) { what->SetAnchoredPosition(at.XY()); }, Vector3(goal), Seconds)
            .SetEase(Ease::OutSine).SetRealTime();
    };
    // The old slide goes first, or two of them would write the same position.
    moving.Kill();
    moving = slide(Kontener, {0, PageHeight() * static_cast<float>(Index)}).OnComplete([this] { ShowOnly(Index); });
    marking.Kill();
    marking = slide(ZaznacznikBtn, BtnKateg[static_cast<size_t>(Index)]->object->Get<RectTransform>()->AnchoredPosition());
}

void UI_ManagerInventory::MoveNext() { MoveToIndex(Index + 1 < static_cast<int>(PodsrontyList.size()) ? Index + 1 : 0); }

// --- Swipes

void UI_ManagerInventory::OnDragBegin(PointerEvent&) {
    moving.Kill();
    ShowOnly(-1);
}

void UI_ManagerInventory::OnDrag(PointerEvent& event) {
    const RectTransform& view = *object->Get<RectTransform>();
    Vector2 from, to;
    // Both points are measured anew from the start of the drag, so errors don't add up.
    if (!view.ScreenToLocal(event.start, from) || !view.ScreenToLocal(event.position, to)) return;
    dragged = to.y - from.y;
    Kontener->SetAnchoredPosition({0, PageHeight() * static_cast<float>(Index) + dragged});
}

void UI_ManagerInventory::OnDragEnd(PointerEvent&) {
    // A view 600 high makes pages of 624, so a swipe turns the page beyond 104 units. The exchange
    // leaves zero for the next swipe.
    const float enough = PageHeight() / 6, way = std::exchange(dragged, 0.0f);
    MoveToIndex(way > enough ? Index + 1 : way < -enough ? Index - 1 : Index);
}

void UI_ManagerInventory::OnScroll(PointerEvent& event) {
    if (event.scroll.y != 0) MoveToIndex(event.scroll.y < 0 ? Index + 1 : Index - 1);
}
