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

DESCRIBE(Scroll_Store, scrollView, SO_PodstronaSklepu, OnSelectEvent, OnSelectionChanged)
DESCRIBE(myStoreCell, KontToSpamIkon, padlock, light)
DESCRIBE(BudujBtn, customButton, later, menu, refused, ribbon, OnSelekted, OnClick)
DESCRIBE(TitleText, customText, term, OnSelekted)

void Scroll_Store::Show(const std::vector<Ref<SO_StoreItem>>& items) {
    SO_PodstronaSklepu->StoreItems = items;
    scrollView->SetCount(static_cast<int>(items.size()));
}

void Scroll_Store::ShowUnlocked() {
    for (const Ref<myStoreCell>& cell : scrollView->object->GetAllBelow<myStoreCell>()) cell->ShowState();
    OnSelectionChanged(SelectedIndex);
}

void Scroll_Store::OnSelectionChanged(int index) {
    SelectedIndex = index;
    OnSelectEvent.Raise(SO_PodstronaSklepu->StoreItems.at(static_cast<size_t>(index)));
}

void myStoreCell::ShowItem(Carousel& carousel, int item) {
    if (!ScrollStoreSkr) ScrollStoreSkr = carousel.object->GetAbove<Scroll_Store>(true);
    SoStoreItem = ScrollStoreSkr->SO_PodstronaSklepu->StoreItems.at(static_cast<size_t>(item));
    SoStoreItem->ShowIcon(KontToSpamIkon);
    ShowState();
}

void myStoreCell::ShowState() {
    if (!SoStoreItem) return;
    padlock->SetActive(!SoStoreItem->Odblkowany);
    constexpr Color Half(0.5f, 0.5f, 0.5f, 0.5f);
    light->Get<Graphic>()->SetColor(!SoStoreItem->Odblkowany ? Color::Red : SoStoreItem->czyMnieStac ? Color::White : Half);
}

void BudujBtn::OnSelekted(Ref<SO_StoreItem> item) {
    SoStoreItem = item;
    const Ref<SO_StoreShipPart> part = dynamic_cast<SO_StoreShipPart*>(item.get());
    const Ref<Bud_Window> card = menu->CardOf(part);
    menu->ShowRibbon(*ribbon, card && card->Locked ? nullptr : part);
    const bool open = item->Odblkowany || !card;
    object->SetActive(open);
    later->object->SetActive(!open);
    if (!open) return later->SetText(Format(Language::Text("Build/FromZone"), {card->FromZone()}));
    const std::string first = card && card->Locked ? menu->WhatComesFirst() : "";
    customButton->SetOneLineText(first.empty() ? Language::Text("BuildRoom") : first);
    customButton->ChangeStyle(item->czyMnieStac && !(card && card->Locked) ? Style::Secondary : Style::Disable);
}

void BudujBtn::OnClick() {
    if (!SoStoreItem->czyMnieStac) Log::Message("Nie stać Cię", this);
    if (customButton->style == Style::Disable) refused->Play();
    menu->BtnBuduj(dynamic_cast<SO_StoreShipPart*>(SoStoreItem.get()));
}

void TitleText::OnSelekted(Ref<SO_StoreItem> item) {
    const auto* room = term == "Opis" ? dynamic_cast<const SO_StoreShipPart*>(item.get()) : nullptr;
    std::string text = room ? room->Purpose() : Language::Text("_" + item->ItemName() + "_" + term);
    if (room && room->Standing() > 0) text += "\n<size=80%>" + Format(Language::Text("Build/OwnedCount"), {room->Standing()}) + "</size>";
    if (room && room->TakesToken()) text += "\n<size=80%>" + Language::Text("Build/TakesToken") + "</size>";
    customText->SetText(text);
}
