/*
 * Shows what the ship holds, the perks for the run and the crew while the game stands nearly
 * still. The window listens for stock changes as long as it is enabled, and Update rebuilds the
 * counters when the changed flag is set. Clicking a counter writes the name of its goods into
 * Opis; with keys in use, selecting one raises the same click. Both ways out end in BtnExit, which
 * lifts the standstill.
 */
#include "game/ui/windows/UI_Inventory.h"

#include <algorithm>
#include <utility>

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/common/Actions.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/flow/GameMenager.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Rows.h"
#include "game/items/perks/PerkData.h"
#include "game/items/perks/Perks_Ikon.h"
#include "game/items/store/MyResources.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(UI_Inventory, MojaScenaLoader, KontenerNaZasoby, IleZasobowPrefab, Opis, empty, noPerks, home, PerkPauzaIkonPrefab, CrewKartaPrefab,
         KontenerNaPerki, KontenerNaCrewKarty, perkData, BtnExit, BtnGoHome, SpamujCrewKarty)

void UI_Inventory::OnEnable() { Actions::ZmianaResousowNaStatku.Add(this, &UI_Inventory::OnStockChanged); }
// Matches the Add in OnEnable, so that a disabled window is no longer called.
void UI_Inventory::OnDisable() { Actions::ZmianaResousowNaStatku.Remove(this, &UI_Inventory::OnStockChanged); }

void UI_Inventory::Start() {
    standstill.Begin();
    // Going home makes sense just for a run that is still unfinished in the saved game.
    home->SetActive(DataCr::instance && DataCr::instance->LoadBool(SavedKeys::RunUnfinished));
    PerkIkonki = perkData->GetPerkiNaStart();
    CardRows::ShowPerks(*KontenerNaPerki, PerkPauzaIkonPrefab, PerkIkonki);
    noPerks->SetActive(PerkIkonki.empty());
}

void UI_Inventory::SpamujCrewKarty() {
    // Cards already there are kept, so calling this again doesn't double them; a hidden container
    // isn't filled.
    if (!KontenerNaCrewKarty->object->Active() || KontenerNaCrewKarty->object->ChildCount() > 0) return;
    CardRows::ShowCrew(KontenerNaCrewKarty->object, CrewKartaPrefab);
    KontenerNaCrewKarty->LayoutElements();
    // The flag tells whether the cards are wider than the frame around them. They are laid out
    // beforehand, as this compares the resulting width.
    CardRows::LetKeysIn(*KontenerNaCrewKarty->object, RectTransform::Of(*KontenerNaCrewKarty->object)->Size().x > RectTransform::Of(*KontenerNaCrewKarty->object->Parent())->Size().x);
    KontenerNaCrewKarty->object->GetAbove<ScrollView>()->SetHorizontalPosition(0);
}

// --- What it holds

void UI_Inventory::SpamujZasoby() {
    // Exchange empties the list before the old counters go, and their rows are hidden with them. A
    // row comes back below if something is still to be shown in it.
    for (const Ref<Object>& counter : std::exchange(counters, {})) {
        counter->Parent()->SetActive(false);
        Destroy(counter);
    }
    if (ZasobyNaStatku::instance) {
        const std::vector<Shared<ZasobyInfo>>& inChest = ZasobyNaStatku::instance->ResWSkrzyni->ZasobyInfoList;
        for (const Shared<ZasobyInfo>& entry : ZasobyNaStatku::instance->ZwrocCaleZasobyJakieMamWSkrzyniINaStatku()) {
            if (entry->ilosc < 1) continue;
            // Citizens go to the crew row wherever they are stored. Of the rest, an entry found in
            // the chest's own list belongs to the chest, and what remains lies on the shelves.
            const char* place = entry->Type == Zasoby::Citizens ? "Crew" : std::ranges::count(inChest, entry) > 0 ? "Chest" : "Shelves";
            const Ref<Object> row = KontenerNaZasoby->object->FindChild(place);
            row->SetActive(true);
            const Ref<Object>& counter = counters.emplace_back(Copy(IleZasobowPrefab, row));
            counter->SetActive(true);
            counter->Get<IleTextAndIcon>()->UpdateText(entry->Type, std::to_string(entry->ilosc));
            // The type is captured by value, because the entry is a loop variable and gone by the
            // time of the click.
            counter->Get<Button>()->clicked.Add(Ref<Entity>(this), [this, type = entry->Type] { ClickBtnInventory(type); });
        }
    }
    empty->SetActive(counters.empty());
}

void UI_Inventory::ClickBtnInventory(Zasoby::ItemType typ) {
    Log::Message("ClickBtnInventory typ: " + Zasoby::NameOf(typ), this);
    Text name = Language::Find(Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetItemName(typ));
    // Without a known name the label stays as it was.
    if (!name) return;
    Opis->object->SetActive(true);
    Opis->SetText(*name);
}

// Keys need no press to be told its name.
void UI_Inventory::NameWhatIsSelected() {
    const Ref<EventSystem> events = EventSystem::Current();
    const Ref<Object> now = events && EventSystem::KeysInUse() ? events->Selected() : nullptr;
    // Acts on a change of selection only. Otherwise the click would be raised in each frame while
    // a counter stays selected.
    if (!now || std::exchange(selected, now) == now) return;
    // Hidden first, so that moving on to something that isn't a counter leaves no old name
    // standing.
    Opis->object->SetActive(false);
    if (std::ranges::count(counters, now) > 0) now->Get<Button>()->clicked.Raise();
}

void UI_Inventory::Update() {
    // Taking the flag here means several changes between two frames cost a single rebuild.
    if (std::exchange(changed, false)) SpamujZasoby();
    NameWhatIsSelected();
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

void UI_Inventory::BtnExit() {
    standstill.End();
    MojaScenaLoader->UnloadUI();
}

void UI_Inventory::BtnGoHome() {
    GameMenager::instance->Pauza = false;
    GameMenager::instance->BtnKoniecGry();
    // Saved after BtnKoniecGry, so that whatever ending the run changes in the saved data is
    // written too.
    DataCr::instance->SaveZmienne(true);
    BtnExit();
}
