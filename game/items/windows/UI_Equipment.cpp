/*
 * Runs the window in which the captain looks at, buys, puts on and puts away his gear. A tile that
 * is clicked, or selected by keys, leads to OnClick or, for an empty slot, to LookAtEmpty; they
 * set WybranyItem and lookedAt, and with them the details and the two buttons. The buttons change
 * SO_CharacterEquipment, whose events call Refresh; then the weapon in hand and the saved game
 * follow. WybranyItem is null while an empty slot is looked at. For keys, LeadTo moves the
 * selection to the next useful button, and PressedTwice ignores a press that comes too soon after
 * it.
 */
#include "game/items/windows/UI_Equipment.h"

#include <algorithm>
#include <utility>

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/Player_Data.h"
#include "game/combat/damage/BlastDamage.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/flow/GameMenager.h"
#include "game/interface/IconFitting.h"
#include "game/interface/Themes.h"
#include "game/interface/InGameUILoader.h"
#include "game/items/loot/ExtraWeapons.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/items/windows/UI_ManagerInventory.h"
#include "game/map/UI_Space.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(Btn_Equipowalny, Ikonka, count, IkonkaTlo, TloZaznaczone)
DESCRIBE(UI_Details, Ikonka, TextTitile, TextOpis, stats, damage, fireRate, range)
DESCRIBE(UI_Equipment, MojaScenaLoader, uiDetails, soCharacterEquipment, slots, shelf, slot, Btn_Equip, Btn_Buy, close, equipText, priceText, purse, health, start, OnEquipClicked,
         OnBuyClicked, BtnExit, BtnNext)

static Ref<PlayerWeapon> Hands() {
    Ref<Object> captain = MyFunction::Shared()->Player;
    // Null without a captain, so callers have to check.
    return captain ? captain->GetBelow<PlayerWeapon>(true) : nullptr;
}

static int Purse() { return MojeZasoby::instance ? MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins) : 0; }

// --- One thing

static const char* PictureOf(TypEkwipunku kind) {
    switch (kind) {
        case TypEkwipunku::PowerUp: return "icons/perk";
        case TypEkwipunku::Gadzets: return "icons/gadget";
        case TypEkwipunku::Pomocnik: return "icons/perk-drone";
        default: return "icons/gun";
    }
}

// Found, and in force on his next trip.
static std::vector<Ref<Perk>> PerksFor(TypEkwipunku kind) {
    // Only the power-up slot can show found perks; for other kinds the list is empty.
    return kind == TypEkwipunku::PowerUp ? Assets::Find<PerkData>("Captain/Perks")->GetPerkiNaStart() : std::vector<Ref<Perk>>();
}

static std::string NamesOf(const std::vector<Ref<Perk>>& perks) {
    std::string names;
    for (const Ref<Perk>& perk : perks) names += (names.empty() ? "" : ", ") + Language::Text(perk->GetTytulNameForTransl());
    return names;
}

// Side by side, each kind once, a bought one first. Returns how many there are.
static size_t ShowKinds(const Ref<Picture>& first, const Ref<SO_Equipment_Item>& bought, const std::vector<Ref<Perk>>& found) {
    constexpr float Room = 102, High = 4;   // canvas units
    constexpr size_t Most = 3;
    std::vector<Ref<Sprite>> icons;
    if (bought) icons.push_back(bought->Ikonka);
    for (const Ref<Perk>& perk : found) {
        // Perks that share an icon show it once, and no more than three icons fit.
        if (icons.size() < Most && std::ranges::find(icons, perk->icon) == icons.end()) icons.push_back(perk->icon);
    }
    // There has to be at least one icon. Show sees to that by coming here only with found perks.
    first->SetSprite(icons.front());
    const float each = Room / static_cast<float>(icons.size());
    // A single icon keeps the place and size it has in the tile.
    for (size_t i = 0; icons.size() > 1 && i < icons.size(); ++i) {
        const Ref<Picture> picture = i == 0 ? first : Copy(first->object, first->object->Parent())->Get<Picture>();
        picture->SetSprite(icons[i]);
        // Centres the row: three icons are 34 wide and sit at -34, 0 and 34; two are 51 wide and
        // sit at -25.5 and 25.5.
        picture->Rectangle().SetAnchoredPosition({(static_cast<float>(i) + 0.5f) * each - Room / 2, High});
        picture->Rectangle().SetSizeDelta({each, each});
    }
    return icons.size();
}

void Btn_Equipowalny::Show(const Ref<SO_Equipment_Item>& item, TypEkwipunku kind) {
    SO_CzymJestem = item;
    this->kind = kind;
    const std::vector<Ref<Perk>> found = PerksFor(kind);
    const bool empty = !item && found.empty();
    IkonkaTlo->object->SetActive(empty);
    Ikonka->object->SetActive(!empty);
    // Found perks share the tile of the slot, empty or not. A power-up that isn't worn is shown on
    // its own.
    if (!found.empty() && (!item || item->CzyEqipowany())) {
        const size_t seen = ShowKinds(Ikonka, item, found), all = found.size() + (item ? static_cast<size_t>(item->Ile()) : 0);
        // A number appears only when the icons don't tell it: 3 pieces and 2 found perks make 5,
        // more than the three icons at most. One piece and one perk with another icon make 2, and
        // two icons say so.
        return count->SetText(all > seen ? std::to_string(all) : "");
    }
    if (!item) {
        IkonkaTlo->SetSprite(Assets::Find<Sprite>(PictureOf(kind)));
        return count->SetText("<size=75%><color=#B9ABEA>" + Language::Text("Gear/" + ::NameOf(kind)));
    }
    Ikonka->SetSprite(item->Ikonka);
    bool has = item->CzyNieskonczony() || item->Ile() > 0;
    // Faded only if he has none and can't pay for a pack either.
    Ikonka->SetColor(has || item->CenaZaPaczke <= Purse() ? Color::White : Color(1, 1, 1, 0.45f));
    // Something worn shows its number even at 0, while a thing on the shelf that he doesn't have
    // shows none.
    const bool counted = !item->CzyTowarzyszy() && (has || item->CzyEqipowany());
    count->SetText(item->CzyNieskonczony() ? "∞" : counted ? std::to_string(item->Ile()) : "");
    if (count->Text().empty()) Ikonka->Rectangle().SetAnchoredPosition({});   // else it makes room for it
}

// In one shot.
static int PelletsOf(const WeaponObject& weapon) {
    // Needs a particle system with at least one burst; the lower count of the first one is taken.
    return weapon.PartiklePociski ? static_cast<int>(weapon.PartiklePocisk->Get<ParticleSystem>()->emission.bursts.at(0).count.low) : 1;
}

void UI_Details::ShowItem(const SO_Equipment_Item& item) {
    item.ShowIcon(Ikonka);
    TextTitile->SetText(item.GetTytul());
    const std::vector<Ref<Perk>> found = PerksFor(item.TypEkwipunku);
    // Found perks are named only with the power-up he wears, since it is the slot they share.
    TextOpis->SetText(item.GetOpis() + (found.empty() || !item.CzyEqipowany() ? "" : "\n<color=#FFD23E>" + Language::Text("PerkFound") + "</color> " + NamesOf(found)));
    auto* gun = dynamic_cast<const SO_Weapon*>(&item);
    ShowStats(gun);
    if (!gun) return;
    // Full bars: the most that any weapon has, all its pellets counted. How hard and fast the basic one shoots is the captain's own.
    const WeaponObject& weapon = *gun->weaponObject;
    const ZalogantData& captain = *DataCr::instance->InstDataKlas->PlayerZalogData;
    const Ref<BlastDamage> blast = weapon.PrefPocisk ? weapon.PrefPocisk->GetBelow<BlastDamage>(true) : nullptr;
    // The blast is added once for the shot, not for each pellet: damage 1 with 3 pellets and a
    // blast of 3 gives 6 / 6, a full bar.
    damage->Set(static_cast<float>(weapon.GetDamage(captain) * PelletsOf(weapon) + (blast ? static_cast<int>(blast->Damage) : 0)) / 6);
    // A smaller number means a faster gun, so 0.2 fills half the bar. The floor of 0.1 prevents a
    // division by 0 and keeps the bar from going past full.
    fireRate->Set(0.1f / std::max(weapon.GetFireRate(true, captain), 0.1f));
    range->Set(weapon.RangeAtackT / 16);
}

void UI_Details::ShowEmpty(TypEkwipunku kind) {
    // Perks found for the next trip go before the words for an empty slot.
    if (const std::vector<Ref<Perk>> found = PerksFor(kind); !found.empty()) return ShowFound(found);
    ::ShowIcon(Ikonka, Assets::Find<Sprite>(PictureOf(kind)), nullptr);
    TextTitile->SetText(Language::Text("Gear/" + ::NameOf(kind)));
    const std::vector<Ref<Perk>>& now = Assets::Find<PerkData>("Captain/Perks")->Used_perks_List;
    const bool helped = kind == TypEkwipunku::PowerUp && !now.empty();
    // An empty power-up slot names the perks that help him now, if there are some; otherwise the
    // text tells how the slot is filled.
    TextOpis->SetText(helped ? Language::Text("PerkHelps") + " " + NamesOf(now) : Language::Text("Gear/" + ::NameOf(kind) + "/How"));
    ShowStats(false);
}

void UI_Details::ShowFound(const std::vector<Ref<Perk>>& perks) {
    perks.front()->ShowIcon(Ikonka);
    TextTitile->SetText(Language::Text("PerksNext"));
    // A single perk is explained; of several there are only the names.
    TextOpis->SetText(NamesOf(perks) + (perks.size() > 1 ? "" : ": " + Language::Text(perks.front()->GetOpisNameForTransl())));
    ShowStats(false);
}

void UI_Details::ShowStats(bool shown) {
    stats->SetActive(shown);
    const Vector2 right(shown ? 0.52f : 1, 1);   // words have all the room that bars leave
    for (const Ref<Label>& words : {TextTitile, TextOpis}) words->Rectangle().SetAnchors({0, 1}, right);
}

// --- The window

void UI_Equipment::Open() {
    // The window doesn't open for a dead captain, nor a second time on top of itself.
    if (!GameMenager::instance->PlayerIsDeadB && !Scenes::IsLoaded("UI_Equipment")) Scenes::Load("Scenes/UI_Equipment", LoadMode::OnTop);
}

void UI_Equipment::Start() {
    // Begun before the early return below, because OnDestroy ends it in either case.
    standstill.Begin();
    if (!DataCr::instance) return;   // a scene on its own: there is no game
    // Has to come before the main weapon is looked up below: it makes sure that the slot has an
    // entry, without which at(0) would fail.
    soCharacterEquipment->LoadEquipments();
    start->SetActive(UI_Space::instance && UI_Space::instance->BtnGotOPlanet->object->Active() && UI_Space::instance->HasFuel());
    const Ref<Life> life = OfCaptain<Life>();   // none between two places of a trip
    health->SetText(std::to_string(life ? life->LifeT : Assets::Find<Player_Data>("Captain/Life")->Life));
    const std::vector<Ref<SO_Equipment_Item>> extra = soCharacterEquipment->Equipped(TypEkwipunku::BronExtra);
    OnClick(extra.empty() ? soCharacterEquipment->Equipped(TypEkwipunku::BronGlowna).at(0) : extra.front());   // he reads how long he has it
    // Added last, as LoadEquipments may raise one of these events while nothing is chosen yet.
    for (Event<>* change : {&Actions::CzyJestEquipd, &Actions::UpdateInventory}) change->Add(this, &UI_Equipment::Refresh);
}

void UI_Equipment::OnDestroy() {
    // Has to name the same events as Start, or one of them would call a window that is gone.
    for (Event<>* change : {&Actions::CzyJestEquipd, &Actions::UpdateInventory}) change->Remove(this, &UI_Equipment::Refresh);
    standstill.End();
}

void UI_Equipment::Add(const Ref<RectTransform>& row, const Ref<SO_Equipment_Item>& item, TypEkwipunku kind) {
    Ref<Object> shown = Copy(slot, row->object);
    shown->SetActive(true);
    Ref<Btn_Equipowalny> btn = shown->Get<Btn_Equipowalny>();
    btn->Show(item, kind);
    btn->TloZaznaczone->SetActive(item && item == WybranyItem);
    shown->Get<Button>()->clicked.Add(Ref<Entity>(this), [this, item, kind] {
        if (item) {
            // Read before OnClick, which makes this item the chosen one, so that it would be true
            // each time.
            const bool looked = item == WybranyItem;
            OnClick(item);
            // For keys the first press looks and the second goes on to a button: taking or buying
            // if possible, else putting away.
            if (looked && EventSystem::KeysInUse() && !GoOn() && item->CzyMogeZdjac()) LeadTo(Btn_Equip);   // the way down leads over other things
            return;
        }
        for (size_t i = 0; i < shelf->PodsrontyList.size(); ++i) {   // an empty slot shows what he could put there
            if (shelf->PodsrontyList[i]->Has(kind)) shelf->MoveToIndex(static_cast<int>(i));
        }
        // Sets lookedAt to a kind that the page turned to above has, so Update leaves this view
        // alone when it notices the new page.
        LookAtEmpty(kind);
    });
    BtnsList.push_back(btn);
}

void UI_Equipment::ShowAll() {
    const Ref<EventSystem> keys = EventSystem::Current();
    const Ref<Object> selected = keys ? keys->Selected() : nullptr;
    // Found out before the tiles are destroyed, since afterwards the selected one can't be matched
    // with them.
    const bool onTile = selected && std::ranges::any_of(BtnsList, [&](const Ref<Btn_Equipowalny>& btn) { return btn->object == selected; });
    for (const Ref<Btn_Equipowalny>& btn : BtnsList) DestroyNow(btn->object);
    BtnsList.clear();
    for (auto [kind, places] : {std::pair{TypEkwipunku::BronGlowna, size_t{1}}, {TypEkwipunku::BronExtra, size_t{1}}, {TypEkwipunku::PowerUp, size_t{1}},
                                {TypEkwipunku::Gadzets, SO_CharacterEquipment::MostGadgets}, {TypEkwipunku::Pomocnik, SO_CharacterEquipment::MostCompanions}}) {
        std::vector<Ref<SO_Equipment_Item>> worn = soCharacterEquipment->Equipped(kind);
        // Fills up with null for free slots, so the loop below can read each place.
        worn.resize(places);
        for (size_t i = 0; i < places; ++i) {
            // With one gadget worn, the first place shows it, the second is the empty slot, and
            // the third is left out because the one before it is empty, too.
            if (i == 0 || worn[i] || worn[i - 1]) Add(slots, worn[i], kind);   // one empty slot tells it all
        }
    }
    for (const Ref<SO_Equipment_Item>& item : soCharacterEquipment->Items) {
        Ref<Ui_Inventory> page = shelf->PageOf(item->TypEkwipunku);
        // The shelf has what he doesn't wear and either has or can buy. A kind without a page is
        // left out.
        if (page && !item->CzyEqipowany() && (item->CzyMogeKupic() || item->Ile() > 0)) Add(page->Kontener, item, item->TypEkwipunku);
    }
    for (const Ref<Btn_Equipowalny>& btn : BtnsList) {
        // The tile that was selected is gone, so its successor is selected instead. onTile can
        // only be true with an EventSystem, so keys needs no check.
        if (onTile && btn->SO_CzymJestem && btn->SO_CzymJestem == WybranyItem) keys->Select(btn->object);   // keys go on from there
    }
    purse->SetText(std::to_string(Purse()));
}

void UI_Equipment::OnClick(const Ref<SO_Equipment_Item>& item) {
    WybranyItem = item;
    lookedAt = item->TypEkwipunku;
    ShowAll();
    uiDetails->ShowItem(*item);
    // Remembers which button holds the selection before the lines below hide or disable it.
    const Ref<Button> at = Btn_Buy->IsSelected() ? Btn_Buy : Btn_Equip->IsSelected() ? Btn_Equip : nullptr;
    const bool takes = item->CzyMogeZalozyc(), full = !item->CzyEqipowany() && !soCharacterEquipment->MaWolnySlot(*item);   // said before he buys it
    // With all slots taken the button is still shown, but can't be pressed, so that its text can
    // tell why.
    Btn_Equip->object->SetActive(takes || full || item->CzyMogeZdjac());
    Btn_Equip->SetInteractable(!full);
    equipText->SetText(Language::Text(full ? "Gear/Full" : takes ? "Take it" : "Put it away"));
    Btn_Buy->object->SetActive(item->CzyMogeKupic());
    Btn_Buy->SetInteractable(item->CenaZaPaczke <= Purse());
    const std::string price = "<sprite name=purse>" + std::to_string(item->CenaZaPaczke);
    const char* pack = item->TypEkwipunku == TypEkwipunku::BronExtra ? "Buy/Shots" : "Buy/Pack";
    // A pack of several pieces names their number and the price; a single piece only the price.
    priceText->SetText(item->IloscWPaczce > 1 ? Format(Language::Text(pack), {item->IloscWPaczce, price}) : Language::Text("Buy") + "  " + price);
    if (!at) return;
    const bool bought = at == Btn_Buy && !at->Usable(), taken = at == Btn_Equip && item->CzyMogeZdjac();   // or the next press would undo it
    // After buying the last he can, or taking something, the selection moves on to the start
    // button, or to the close button if there is no start.
    if (bought || taken) return LeadTo(start->Active() ? start->Get<Button>() : close);
    // Stays where it is if the button still works; otherwise GoOn tries the other one, and only if
    // that fails is the empty slot of this kind selected.
    if (at->Usable() || GoOn()) return;
    const auto slot = std::ranges::find_if(BtnsList, [&](const Ref<Btn_Equipowalny>& btn) { return !btn->SO_CzymJestem && btn->kind == item->TypEkwipunku; });
    if (slot != BtnsList.end()) (*slot)->object->Get<Button>()->Select();   // he has put it away, and nothing is left of it
}

void UI_Equipment::LookAtEmpty(TypEkwipunku kind) {
    WybranyItem = nullptr;
    lookedAt = kind;
    // The tiles stay as they are and only the mark moves. ShowAll makes at most one empty tile for
    // each kind, so one at most is marked.
    for (const Ref<Btn_Equipowalny>& btn : BtnsList) btn->TloZaznaczone->SetActive(!btn->SO_CzymJestem && btn->kind == kind);
    uiDetails->ShowEmpty(kind);
    // Both handlers use WybranyItem unchecked, so the buttons must not be there while it is null.
    for (const Ref<Button>& one : {Btn_Equip, Btn_Buy}) one->object->SetActive(false);
}

bool UI_Equipment::GoOn() {
    // WybranyItem has to be set. Taking goes before buying, and a disabled button is no goal.
    const bool takes = WybranyItem->CzyMogeZalozyc() && Btn_Equip->Usable();   // only who asks for it is led to putting it away
    if (!takes && !Btn_Buy->Usable()) return false;
    LeadTo(takes ? Btn_Equip : Btn_Buy);
    return true;
}

void UI_Equipment::LeadTo(const Ref<Button>& next) {
    next->Select();
    // PressedTwice measures from here, so a selection that has to be guarded must be moved through
    // LeadTo.
    led = Time::RealNow();
}

bool UI_Equipment::PressedTwice() const {
    constexpr double AtOnce = 0.4;   // s
    // Led there at 10.0 s, a press at 10.3 is ignored and one at 10.5 counts. Without keys in use
    // no press is held back.
    return EventSystem::KeysInUse() && Time::RealNow() - led < AtOnce;
}

void UI_Equipment::OnEquipClicked() {
    // Only putting away is guarded, so a quick press can still take the thing.
    if (WybranyItem->CzyEqipowany() && PressedTwice()) return;
    if (WybranyItem->CzyEqipowany()) soCharacterEquipment->UnequipItem(*WybranyItem);
    else soCharacterEquipment->EquipItem(*WybranyItem);
    HoldLastChosen();
    // Comes after HoldLastChosen, so that the weapon chosen there is already set.
    DataCr::instance->SaveZmienne(true);
}

// Of weapons.
void UI_Equipment::HoldLastChosen() const {
    auto* gun = dynamic_cast<SO_Weapon*>(WybranyItem.get());
    if (!gun) return;
    // The gun was put away, so the main weapon takes its place in his hands.
    if (!gun->CzyEqipowany()) gun = dynamic_cast<SO_Weapon*>(soCharacterEquipment->Equipped(TypEkwipunku::BronGlowna).at(0).get());
    gun->Choose();
    // Between two places there may be no captain; the choice above is kept all the same.
    if (const Ref<PlayerWeapon> hands = Hands()) hands->WybieramBron(gun->weaponObject, false);
}

void UI_Equipment::OnBuyClicked() {
    if (PressedTwice()) return;
    // A refusal ends here, before a weapon is chosen or the game is saved.
    if (!soCharacterEquipment->Buy(*WybranyItem)) return ZasobyNaStatku::PlayRefused();
    ZasobyNaStatku::PlayPaid();
    HoldLastChosen();
    DataCr::instance->SaveZmienne(true);
}

void UI_Equipment::Update() {
    for (const Ref<Btn_Equipowalny>& btn : BtnsList) {   // keys look at what they select
        // The marked tile is passed over; otherwise the one that keys select would be looked at
        // again on each frame.
        if (btn->TloZaznaczone->ActiveSelf() || !EventSystem::KeysInUse() || !btn->object->Get<Button>()->IsSelected()) continue;
        btn->SO_CzymJestem ? OnClick(btn->SO_CzymJestem) : LookAtEmpty(btn->kind);
        // OnClick has rebuilt BtnsList by now, so the loop must not go on over it.
        break;
    }
    // Stores the new page while comparing the old one, so this runs once for each turn of the
    // shelf.
    if (std::exchange(page, shelf->Index) != shelf->Index) {   // he reads what lies there
        const Ui_Inventory& shown = *shelf->PodsrontyList[static_cast<size_t>(page)];
        // A thing or slot of a kind that the page has stays in view; otherwise the page's first
        // kind is looked at.
        if (!shown.Has(lookedAt)) LookAtEmpty(shown.Rodzaje.front());
    }
    // With another scene on top, Escape isn't for this window.
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

void UI_Equipment::BtnExit() {
    if (Ref<ExtraWeapon_Manager> gadgets = FindAny<ExtraWeapon_Manager>()) gadgets->SpamujToCoMam();
    MojaScenaLoader->UnloadUI();
}

void UI_Equipment::BtnNext() {
    if (PressedTwice()) return;
    // What is handed over uses nothing of this window, and looks for the map only when it runs.
    MojaScenaLoader->UnloadUI([] {
        if (UI_Space::instance) UI_Space::instance->BtnGoToPlanet();
    });
}
