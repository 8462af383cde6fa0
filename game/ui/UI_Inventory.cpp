/*
 * Shows perks, resources and crew as cards while the run stands still. Start fills the perks and
 * resources; the crew's cards wait for a call to SpamujCrewKarty. Cards are copies of templates,
 * and their clicks carry an index or a type back to the handler that shows the matching text.
 * Leaving goes through BtnExit, also when the run is ended from here.
 */
#include "game/ui/UI_Inventory.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/crew/ZalogaManager.h"
#include "game/crew/ZalogantData.h"
#include "game/flow/GameMenager.h"
#include "game/flow/interface/InGameUILoader.h"
#include "game/hud/IleTextAndIcon.h"
#include "game/items/Bibl_AllZasoby.h"
#include "game/items/Perk.h"
#include "game/items/PerkData.h"
#include "game/save/DataCr.h"
#include "game/ship/ZasobyNaStatku.h"
#include "game/ui/Perks_Ikon.h"
#include "game/ui/Rows.h"

DESCRIBE(UI_Inventory, MojaScenaLoader, KontenerNaZasoby, IleZasobowPrefab, Opis, empty, noPerks, home, PerkPauzaIkonPrefab, CrewKartaPrefab,
         KontenerNaPerki, KontenerNaCrewKarty, ScrollRectNaPerki, ScrollRectNaCrewKarty, perkData, BtnExit, BtnGoHome, SpamujCrewKarty)

void UI_Inventory::Start() {
    standstill.Begin();
    // Without save data the button stays hidden, so BtnGoHome can count on it.
    home->SetActive(DataCr::instance && DataCr::instance->LoadBool("RozgrywkaNieSkonczona"));
    SpamujPerki();
    SpamujZasoby();
}

// In the middle, also when there are few.
static void Arrange(CustomHorizontalLayoutGroup& row, ScrollView& view) {
    // Laid out first, because the width is read right after. A row 300 wide in a view of 800 is
    // stretched to 800; one of 1200 keeps its width and scrolls from the middle.
    row.LayoutElements();
    float room = RectTransform::Of(*view.object)->Size().x;
    row.MyRectTransform->SetSize(Axis::X, std::max(row.MyRectTransform->Size().x, room));
    view.SetPosition({0.5f, 0.5f});
}

// --- Perks

void UI_Inventory::SpamujPerki() {
    for (const Ref<Perk>& perk : perkData->GetPerkiNaStart()) {
        Ref<Perks_Ikon> card = Copy(PerkPauzaIkonPrefab, KontenerNaPerki->object)->Get<Perks_Ikon>();
        card->Show(perk);
        // The size before push_back is the index this perk is about to get: the first card holds
        // 0. Creating the button and adding the perk must stay together.
        card->button->clicked.Add(Ref<Entity>(this), [this, index = static_cast<int>(PerkIkonki.size())] { OnClickPerk(index); });
        PerkIkonki.push_back(perk);
    }
    Arrange(*KontenerNaPerki, *ScrollRectNaPerki);
    noPerks->SetActive(PerkIkonki.empty());
    Log::Message("PoZespamowaniu", this);
}

void UI_Inventory::OnClickPerk(int index) {
    if (index < 0 || index >= static_cast<int>(PerkIkonki.size())) {
        Log::Error("Perk is null at index: " + std::to_string(index), this);
        return;
    }
    std::string text = Language::Text(PerkIkonki[static_cast<size_t>(index)]->GetOpisNameForTransl());
    // A perk without a text opens nothing.
    if (!text.empty() && GameMenager::instance) GameMenager::instance->OpenShowInfoOpisDown(text, true);
}

// --- The crew

void UI_Inventory::SpamujCrewKarty() {
    // Cards that are there already are kept, so opening the crew again doesn't double them.
    if (KontenerNaCrewKarty->object->ChildCount() > 0) return;
    Log::Message("SpamujCrewKarty", this);
    for (const auto& [name, member] : DataCr::instance->InstDataKlas->DictMyZaloganci) {
        Log::Message("zalogantData.Name: " + name);
        // Copied inactive, so the member's looks are loaded before the card is switched on.
        Ref<Perks_Ikon> card = CopyInactive(CrewKartaPrefab, KontenerNaCrewKarty->object)->Get<Perks_Ikon>();
        Ref<Skeleton> figure = card->object->GetBelow<Skeleton>(true);
        if (ZalogaManager::instance) ZalogaManager::instance->WczytahWyglad(*figure, *member);
        card->object->SetActive(true);
        bool dead = member->Zdrowie < 1;
        // A random starting point keeps the figures from moving in step.
        figure->object->Get<Animator>()->Play(dead ? "DethGround" : "Idle", 0, Random::Range(0.0f, 1.0f));
        Vector3 place = figure->object->LocalPosition();
        // The dead are set 15 lower; only figures with Zdrowie below 1 are moved.
        if (dead) figure->object->SetLocalPosition(place - Vector3(0, 15, 0));
        card->nameText->SetText(Language::Text("_" + member->GdziePracuje + "_Tytul"));
    }
    Arrange(*KontenerNaCrewKarty, *ScrollRectNaCrewKarty);
}

// --- What it holds

void UI_Inventory::SpamujZasoby() {
    // Stays false without a ship or when every amount is below 1, and then the empty sign shows.
    bool any = false;
    if (ZasobyNaStatku::instance) {
        for (const Shared<ZasobyInfo>& entry : ZasobyNaStatku::instance->ZwrocCaleZasobyJakieMamWSkrzyniINaStatku()) {
            if (entry->ilosc < 1) continue;
            any = true;
            Ref<Object> shown = Copy(IleZasobowPrefab, KontenerNaZasoby->object);
            shown->SetActive(true);
            shown->Get<IleTextAndIcon>()->UpdateText(entry->Type, std::to_string(entry->ilosc));
            // The type is copied into the callback, as entry lasts only for this turn of the loop.
            shown->Get<Button>()->clicked.Add(Ref<Entity>(this), [this, type = entry->Type] { ClickBtnInventory(type); });
        }
    }
    empty->SetActive(!any);
}

void UI_Inventory::ClickBtnInventory(Zasoby::ItemType typ) {
    Log::Message("ClickBtnInventory typ: " + Zasoby::NameOf(typ), this);
    Text name = Language::Find(Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetItemName(typ));
    // Without a translation the previous description stays.
    if (!name) return;
    Opis->object->SetActive(true);
    Opis->SetText(*name);
}

void UI_Inventory::Update() {
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

void UI_Inventory::BtnExit() {
    // Time runs on at once instead of waiting for the scene to unload. The End in OnDestroy then
    // finds nothing to do.
    standstill.End();
    MojaScenaLoader->UnloadUI();
}

void UI_Inventory::BtnGoHome() {
    GameMenager::instance->Pauza = false;
    // The run is ended before the save, so the save holds that state; the window goes last.
    GameMenager::instance->BtnKoniecGry();
    DataCr::instance->SaveZmienne(true);
    BtnExit();
}
