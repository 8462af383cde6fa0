/*
 * Turns what he lacks or can pay for into one small step: a place to walk to, a button to go for,
 * or a key. Spend, Rest and Supply pass a wish to Want and return true while there is something to
 * do; Choice names the button for the window in front, and Press gets to a button by a tap, Enter
 * or one arrow. Nothing here waits: each call takes a single step from the present state, so
 * longer errands live in fields such as improved, shopped, gear and training, and in the clocks
 * here, sincePress and sinceProgress.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Picture.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/captain/needs/CaptainSleepController.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/MyFunction.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/interface/Themes.h"
#include "game/interiors/Room.h"
#include "game/items/perks/Perks_Ikon.h"
#include "game/items/perks/Perks_Window.h"
#include "game/items/store/PodstronaSklepu.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/items/windows/UI_Equipment.h"
#include "game/items/windows/UI_ManagerInventory.h"
#include "game/items/windows/UI_Planety.h"
#include "game/map/UI_Space.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/hub/RoomsUpgradeManager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Sypialnia.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/OknoUpgrade.h"
#include "game/ship/windows/Scroll_Store.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "game/ui/pieces/CrewProfileCard.h"
#include "game/ui/windows/Team_UI.h"
#include "tests/game/players/KeenHands.h"
#include "tests/support/Hands.h"
#include "tests/support/Way.h"

// What he would like to have: every room there is, a crew in form, a better gun. Whoever can pay for something goes and gets it.

// --- Rooms

// The first one of each kind, then second ones; corridors only where nothing else fits. None: he can't pay for it yet.
Ref<SO_StoreShipPart> KeenHands::NextRoom() const {
    using Kind = ShipRooms::RodzajCzesciStatku;
    // The count that the search starts from: a kind with three standing can still be chosen when
    // nothing scarcer turns up, one with four is passed over.
    constexpr int Enough = 3;
    // Such a part is left out altogether. Otherwise a scarce kind that coins can't buy would hold
    // up all the others, because an unaffordable part with the lowest count makes the result none.
    auto lacksToken = [](const SO_StoreShipPart& part) {   // nobody saves for what is only found
        return std::ranges::any_of(part.priceData.ItemsList, [](const ZasobyInfo& price) { return price.Type == Zasoby::BuildingTokens && !ZasobyNaStatku::instance->CzyMamToWZasobach(price.Type, price.ilosc); });
    };
    Ref<SO_StoreShipPart> next;
    int fewest = Enough;
    if (!StoreManager::instance) return nullptr;
    for (const KompZestawStoreI& entry : StoreManager::instance->AllPartsSO->Zestaw) {
        const Ref<SO_StoreShipPart> part = dynamic_cast<SO_StoreShipPart*>(entry.StoreItem.get());
        const bool corridor = part->JakaCzesciaJestem == Kind::KorytarzPoziomy || part->JakaCzesciaJestem == Kind::KorytarzPionowy;
        const int standing = part->Standing();
        // After a room found no place, the first corridor that he can pay for wins at once,
        // whatever has been picked so far. Without crowded, the next line drops corridors.
        if (corridor && crowded && part->Odblkowany && part->czyMnieStac && standing < part->MaxIleMozeBycNaStatku) return part;
        if (corridor || !part->Odblkowany || standing >= part->MaxIleMozeBycNaStatku || standing > fewest || lacksToken(*part)) continue;
        // A scarcer kind replaces the pick even when he can't afford it, so that he saves for it.
        // With a second kitchen affordable at count 1 and a missing room too dear at count 0, the
        // result is none. Between equal counts the first affordable one stays.
        if (standing < fewest || !next) next = part->czyMnieStac ? part : nullptr;
        fewest = standing;
    }
    return next;
}

// Somebody of the crew has fallen, and there is a shot that revives him.
static bool CanRevive() { return !DataCr::instance->InstDataKlas->DeathZaloganci->empty() && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::LifeShot, ZalogaManager::CrewReviveCost); }

// True: he is on his way to a board.
bool KeenHands::Spend() {
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    auto usable = [](const Ref<Object>& board) { return board && board->Active(); };
    // With something in his hands he goes to no board; what he carries has to be delivered first.
    if (!Captain()->Get<ToCoNiose>()->items.empty()) return false;
    // The order of these checks is his order of importance: revive, build, improve the gun, train.
    // In the last 3 of every 12 s the target moves 3 to the side, which gets him off the spot and
    // back again.
    if (usable(ship.TeamObjButton) && CanRevive()) return Want("revive the crew", ship.TeamObjButton, {std::fmod(here, 12.0f) > 9 ? 3.0f : 0.0f, 0}), true;
    if (usable(ship.BudowaObjButton) && NextRoom()) return Want("build a room", ship.BudowaObjButton, {std::fmod(here, 12.0f) > 9 ? -2.6f : 0.0f, 0}), true;   // who still stands there steps aside first
    const Ref<Object> gun = ship.SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Dzialko);
    if (!improved && gun && usable(ship.UpgradeObjButton) && ship.CzyMnieStacnNaUpgrade(gun->Get<RoomsUpgradeManager>())) return Want("improve the gun", ship.UpgradeObjButton), true;
    // training is the lowest price that Choice saw in the crew's window, 50 before he has looked.
    // He doesn't walk there again until he has that much.
    if (saves && usable(ship.TeamObjButton) && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Coins, training)) {
        return Want("train the crew", ship.TeamObjButton, {std::fmod(here, 12.0f) > 9 ? 3.0f : 0.0f, 0}), true;
    }
    return false;
}

// In the view of the ship he taps at the gun, opens its card, and leaves when it is better or nothing came of it.
void KeenHands::ImproveTheGun() {
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    const Ref<Object> gun = ship.SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Dzialko);
    // Patience starts anew only when he comes from another wish. Spend uses the same name for the
    // way to the board, so arriving from there doesn't restart it here.
    if (wish != "improve the gun") sinceProgress = 0;
    wish = "improve the gun";
    constexpr float Patience = 12;   // s
    // Choice also sets improved, as it presses the upgrade button. From then on each call only
    // presses Escape, at least a second apart, until he is out.
    if (!gun || improved || sinceProgress > Patience) {
        improved = true;
        if (sincePress > 1) PressOnce(Key::Escape);
    } else if (device.with == With::Gamepad) {   // the cross leads from room to room
        // Before a room is selected, the middle of the view stands in for it.
        const Vector2 from = ship.ZaznaczonyRoom ? ship.ZaznaczonyRoom->GetBounds().center.XY() : Camera::Main()->object->Position().XY();
        const Vector2 by = gun->Get<Room>()->GetBounds().center.XY() - from;
        // The limit changes every 2 s, so that a wide or offset room can't trap him in one
        // direction. With the gun 5 to the right and 4 up, he presses Right in the first 2 s and
        // Up in the next 2.
        const bool level = std::fabs(by.x) > (std::fmod(here, 4.0f) < 2 ? 3.0f : 8.0f);   // rooms aren't all as wide
        // No distance left means that the gun's own room is selected, and Enter opens it. Half a
        // second between presses leaves the selection time to follow.
        if (sincePress > 0.5f) PressOnce(by == Vector2() ? Key::Enter : level ? (by.x < 0 ? Key::Left : Key::Right) : by.y < 0 ? Key::Down : Key::Up);
    } else if (std::fmod(here, 1.5f) < ThinksEvery) {
        // Two clicks, one every 1.5 s: the first selects the gun's room, the second takes the
        // bottom button, which is used only once that room is the selected one.
        const bool chosen = ship.ZaznaczonyRoom && ship.ZaznaczonyRoom->object == gun;
        device.ClickOn(chosen ? Device::PlaceOf(*BottomButtonManager::instance->Btn->object) : Camera::Main()->WorldToScreen(gun->Get<Room>()->GetBounds().center).XY());
    }
}

// --- Things that he takes along

static int Coins() { return MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins); }

// He restocks once he has less than a full pack: of a pack of 5 he buys again with 4 left, but not
// with 5. After a purchase this turns false, which moves ChooseGear on from buying to putting on.
static bool Affordable(const SO_Equipment_Item& item) { return item.CzyMogeKupic() && item.CenaZaPaczke <= Coins() && item.Ile() < item.IloscWPaczce; }

// Tests the same list by the same rule as Favourite, so while this is true Favourite finds
// something.
static bool WantsGear() { return std::ranges::any_of(Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Items, [](const Ref<SO_Equipment_Item>& item) { return Affordable(*item); }); }

// --- Windows

template <class Part>
static Ref<Object> ButtonOf(const Ref<Part>& control) {
    return control ? Ref<Object>(control->object) : nullptr;
}

// What he wants to press in the window in front; none: whatever is selected.
Ref<Object> KeenHands::Choice() {
    // The first open window in this order decides, and those below it aren't asked.
    if (BudowanieUI::instance) {
        const Ref<SO_StoreShipPart> room = NextRoom();
        if (const Ref<Object>& carousel = BudowanieUI::instance->carousel->object; room && carousel->Active()) {
            const Ref<Object> build = carousel->FindChild("Build");
            const Scroll_Store& shown = *BudowanieUI::instance->carousel;
            // A room that isn't on this page gets the place after the last one, which leads to
            // Next. With the room at 2 and 5 shown he presses Previous.
            const auto place = std::ranges::find(shown.SO_PodstronaSklepu->StoreItems, room) - shown.SO_PodstronaSklepu->StoreItems.begin();
            return build->Get<BudujBtn>()->SoStoreItem == room ? build : carousel->FindChild(place < shown.SelectedIndex ? "Previous" : "Next");
        }
        auto card = std::ranges::find_if(BudowanieUI::instance->Zespamowane, [&](const Ref<Bud_Window>& one) { return room && one->So_Part == room; });
        return card == BudowanieUI::instance->Zespamowane.end() ? nullptr : ButtonOf((*card)->buttonBuy);
    }
    if (UI_OknoRoom::instance && UI_OknoRoom::instance->CzyWlaczoneOkno()) {
        // One press a visit: improved is set before anything is known of the outcome, so a failed
        // purchase isn't tried again.
        return std::exchange(improved, true) ? nullptr : ButtonOf(UI_OknoRoom::instance->OknoUpgradeSkr->BtnUpgrade);
    }
    if (Team_UI::instance) {
        Ref<CrewProfileCard> cheapest;
        for (const Ref<CrewProfileCard>& card : FindAll<CrewProfileCard>()) {
            const bool cures = card->BtnCureForCureShoots->object->Active() && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::LifeShot, 1);
            // A cure goes before any training, and the first card that needs one ends the search.
            if (cures) return ButtonOf(card->BtnCureForCureShoots);
            if (card->BtnBuyUpgrade->object->Active() && (!cheapest || card->Cena < cheapest->Cena)) cheapest = card;
        }
        // Remembered even when he can't pay, since Spend waits for this sum.
        if (cheapest) training = cheapest->Cena;
        return cheapest && cheapest->CzyMnieStac ? ButtonOf(cheapest->BtnBuyUpgrade) : nullptr;
    }
    if (Perks_Window::Instance) {
        // Drawn only before his first step in this window. A new draw at each thought would change
        // the card while he is still moving towards it.
        if (steps == 0) taste = Part();
        const std::vector<Ref<Perks_Ikon>>& cards = Perks_Window::Instance->perkIcons;
        // Taste 0.5 with three cards gives index 1, the middle one.
        return ButtonOf(cards[static_cast<size_t>(taste * static_cast<float>(cards.size()))]->button);
    }
    if (const Ref<UI_Equipment> window = FindAny<UI_Equipment>()) return ChooseGear(*window);
    if (UI_Planety::instance) return ChooseBuilding();
    if (UI_Space::instance && !UI_Space::instance->ActsByItself()) return ChooseOnTheMap();
    return nullptr;
}

// Something for the trip, or his own planet, when he hasn't been there for a while. None: he flies on.
Ref<Object> KeenHands::ChooseOnTheMap() {
    const UI_Space& map = *UI_Space::instance;
    constexpr int Homesick = 9;   // places
    constexpr int Plenty = 200;   // coins: enough for the crew and for himself
    if (map.CurrentGameState() == GameMenager::GameState::StronaGlowna) return map.DolneButtonyStrGlowna->FindChild("Own planet");
    if (flights > Homesick && MyShip_Manager::instance) return map.BtnStronaGlowna;
    // One look at the gear until shopped is cleared again. While he saves for the crew, 200 coins
    // aren't enough for a detour, 201 are.
    return !shopped && (!saves || Coins() > Plenty) && WantsGear() ? FindObject("Gear") : nullptr;
}

// What he sets his heart on: mostly the dearest that he can pay for, at times whatever catches his eye.
static Ref<SO_Equipment_Item> Favourite(float taste) {
    // A copy, because the next line removes entries and the shared list has to stay whole.
    std::vector<Ref<SO_Equipment_Item>> offers = Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Items;
    std::erase_if(offers, [](const Ref<SO_Equipment_Item>& item) { return !Affordable(*item); });
    if (offers.empty()) return nullptr;
    constexpr float Sensible = 0.7f;
    // Spreads the tastes above 0.7 over the list: 0.9 with five offers is 0.67 of the way, 2.67 of
    // 4, so index 2.
    if (taste > Sensible) return offers[static_cast<size_t>((taste - Sensible) / (1 - Sensible) * static_cast<float>(offers.size() - 1))];
    return *std::ranges::max_element(offers, {}, &SO_Equipment_Item::CenaZaPaczke);
}

// Finds it, buys it, takes it along, and is off. For a companion he leaves a cheaper one at home.
Ref<Object> KeenHands::ChooseGear(const UI_Equipment& window) {
    // Chosen once and then kept: after the purchase his coins are fewer, and a new choice would
    // fall on something else.
    if (!std::exchange(shopped, true)) gear = Favourite(taste);
    if (!gear) return nullptr;
    const SO_CharacterEquipment& all = *window.soCharacterEquipment;
    Ref<SO_Equipment_Item> looksAt = gear;
    // No free slot: he turns to the cheapest thing worn of that type, to take it off first. If
    // that one costs as much or more, the swap isn't worth it and he is done.
    if (gear->CzyMogeZalozyc() && !all.MaWolnySlot(*gear)) {
        const std::vector<Ref<SO_Equipment_Item>> worn = all.Equipped(gear->TypEkwipunku);
        looksAt = *std::ranges::min_element(worn, {}, &SO_Equipment_Item::CenaZaPaczke);
        if (looksAt->CenaZaPaczke >= gear->CenaZaPaczke) return nullptr;
    } else if (!Affordable(*gear) && !gear->CzyMogeZalozyc()) {
        return nullptr;
    }
    const std::vector<Ref<Ui_Inventory>>& shelves = window.shelf->PodsrontyList;
    // Turns to the shelf that holds this type, unless it is open already. Something worn needs no
    // shelf.
    for (size_t i = 0; i < shelves.size() && !looksAt->CzyEqipowany(); ++i) {
        if (shelves[i]->Has(looksAt->TypEkwipunku) && window.shelf->Index != static_cast<int>(i)) return ButtonOf(window.shelf->BtnKateg[i]);
    }
    const bool canGetIt = looksAt->CzyMogeZalozyc() || Affordable(*looksAt);
    for (const Ref<Btn_Equipowalny>& one : FindAll<Btn_Equipowalny>()) {
        // With keys, the item that is selected gets pressed again even though it is marked
        // already; otherwise a marked item is left alone and the buttons below follow.
        const bool leadsOn = (canGetIt || looksAt->CzyMogeZdjac()) && EventSystem::KeysInUse() && EventSystem::Current()->Selected() == one->object;   // another press
        if (one->SO_CzymJestem == looksAt && (leadsOn || !one->TloZaznaczone->Active())) return one->object;
    }
    return ButtonOf(Affordable(*gear) ? window.Btn_Buy : window.Btn_Equip);
}

// The gun in his hands is the best that has shots.
void KeenHands::DrawAGun() {
    const Ref<PlayerWeapon> hands = Captain()->Get<PlayerWeapon>();
    // Q only from the basic gun, and 2 s after the last press at the earliest, so that he doesn't
    // switch away from a better gun that he has just drawn.
    if (!hands || hands->HideGunB || !hands->WybranaBrom || !hands->WybranaBrom->BronPodstawowa || sincePress < 2) return;
    if (hands->BibliotBroni->CzyMamAmmoPozaBroniaPodsawoaa()) PressOnce(Key::Q);
}

// --- Food, sleep, and machines

// He sleeps and eats where he stands still.
bool KeenHands::Rest() {
    const Vector3 at = Captain()->Position();
    // Stops him once he is near enough, after Want has named the place. With the captain himself
    // as the place the distance is 0, so he stands still at once.
    auto stay = [&](const std::string& name, const Ref<Object>& place, float near = 2.5f) {
        Want(name, place);
        if (Distance(place->Position(), at) < near) going = false;
        return true;
    };
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    const Ref<CaptainSleepController> sleep = Captain()->Get<CaptainSleepController>();
    if (sleep && sleep->IsSleeping()) return stay("sleep", Captain());
    constexpr float Patience = 25;   // s for the way to a bed
    // After 25 s without progress towards a bed he gives up and goes on to food.
    if (sleep && sleep->IsSleepy() && !(wish == "go to bed" && sinceProgress > Patience) && restless < here) {
        for (const Ref<Sypialnia>& bed : rooms.ListaSypialni) {
            if (bed && (!bed->CzyKtosTuSpi() || bed->KtoTutajSpi == Captain())) return stay("go to bed", bed->PozycjaLozka);
        }
    }
    // Reached with this wish only when the bed was given up or is no longer wanted or free. Giving
    // up at 100 s, he tries none before 160 s.
    if (wish == "go to bed") restless = here + 60;
    const Ref<CaptainHungerController> hunger = Captain()->Get<CaptainHungerController>();
    if (!hunger || !(hunger->IsHungry() || hunger->IsEating())) return false;
    if (hunger->HasFood() || hunger->IsEating()) return stay("eat", Captain());
    for (const Ref<OnEnablAddMagazineShelf>& shelf : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (!shelf->PulkaSkrypt || shelf->PulkaSkrypt->CoPrzyjmujeNaPulke != Zasoby::Zupa || !shelf->PulkaSkrypt->CzyMamTowar()) continue;
        constexpr float InReach = 1.2f;
        const bool handsFull = hunger->HasBowl() || !Captain()->Get<ToCoNiose>()->items.empty();
        // A bowl or a load would keep him from taking soup, so within reach he presses G first, at
        // most once a second.
        if (handsFull && sincePress > 1 && Distance(shelf->object->Position(), at) < InReach) PressOnce(Key::G);
        return stay("fetch soup", shelf->object, InReach);
    }
    return false;
}

// What a machine lacks and a storage has he brings there.
bool KeenHands::Supply() {
    const ToCoNiose& hands = *Captain()->Get<ToCoNiose>();
    for (const Ref<OnEnableAddIshelf>& shelf : MyFunction::Shared()->ObiektyShelf) {
        const Ref<Pulki> tray = shelf && shelf->Shelf ? shelf->Shelf->Get<Pulki>() : nullptr;
        // Fuel and potatoes are left out here, as are trays that are locked or full.
        if (!tray || tray->Zablokowany || !tray->MaMiejsce() || tray->CoPrzyjmujeNaPulke == Zasoby::Fuel || tray->CoPrzyjmujeNaPulke == Zasoby::Potato) continue;
        if (hands.CzyMamZasob(tray->CoPrzyjmujeNaPulke)) return Want("serve " + Zasoby::NameOf(tray->CoPrzyjmujeNaPulke), shelf->object), true;
        // His load doesn't fit this tray, but a later one may take it, so the search goes on
        // without fetching anything.
        if (!hands.items.empty()) continue;
        for (const Ref<OnEnablAddMagazineShelf>& storage : MyFunction::Shared()->ObiektyMagazynShelfs) {
            if (!storage->PulkaSkrypt || storage->PulkaSkrypt->CoPrzyjmujeNaPulke != tray->CoPrzyjmujeNaPulke || !storage->PulkaSkrypt->CzyMamTowar()) continue;
            Want("fetch " + Zasoby::NameOf(tray->CoPrzyjmujeNaPulke), storage->object);
            // Near the storage he stands still. The wish stays the same until the goods are in his
            // hands, and then the line for serving takes over.
            if (Distance(storage->object->Position(), Captain()->Position()) < 1.5f) going = false;
            return true;
        }
    }
    return false;
}

// --- Keys

// Presses it, or an arrow towards it. False: there is no way.
bool KeenHands::Press(const Ref<Object>& button, const Ref<Object>& selected) {
    const Ref<Control> from = selected ? selected->Get<Control>() : nullptr, to = button->GetBelow<Control>();
    // A finger needs no selection. If the button has to be brought into view first, that counts as
    // a press too, and the tap follows on a later call.
    if (to && device.with == With::Finger) {
        if (!EventSystem::Reachable(*to)) return false;
        sincePress = 0;
        if (device.BringIntoView(*to->object)) Device::TapOn(*to->object);
        return true;
    }
    if (!from || !to) return false;
    // Already on the button: Enter. Otherwise each call makes one arrow press, and the caller has
    // to ask again with the new selection.
    if (from == to) return PressOnce(Key::Enter), true;
    // Indexed by the value of MoveDirection, so the order here has to follow that enum. None
    // returns before the lookup.
    static constexpr Key Arrows[] = {Key::Enter, Key::Left, Key::Up, Key::Right, Key::Down};
    const MoveDirection direction = Hands::Towards(*from, *to);
    if (direction == MoveDirection::None) return false;
    PressOnce(Arrows[static_cast<int>(direction)]);
    return true;
}
