/*
 * Keeps a row of counters in step with the amounts reported to it. BuildOnce makes the starting
 * counters; after that OnChange creates, fills, shows or hides one and has the row arranged again
 * when needed. A row that follows the ship listens for changes while it is enabled, and ShowMissed
 * decides about the needed counters. If some types are lasting, the others pass through the
 * passing list until HidePassing hides them, so that list may hold only types that have a counter.
 */
#include "game/hud/counters/TextResources_Manager.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/common/Actions.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/interface/Rows.h"
#include "game/interface/texts/TextSize.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(TextResources_Manager, PrefabIleTextAndIcon, horizontalLayGroupCustom, CoPokazuje, DodawajDynamicznie, PokazujTylkoGdySaZasoby,
         lasting, needed, ResourcyNaMyShip, ArramhChildDelley, HidePassing, ShowMissed)

static bool Has(const std::vector<Zasoby::ItemType>& list, Zasoby::ItemType type) { return std::find(list.begin(), list.end(), type) != list.end(); }

void TextResources_Manager::OnCreate() {
    auto gems = std::find(CoPokazuje.begin(), CoPokazuje.end(), Zasoby::Gems);
    if (!Engine::IsPhone() && gems != CoPokazuje.end()) {
        Log::Warning("Usuwam Gems z CoPokazuje, bo nie jest potrzebne na PC", this);
        CoPokazuje.erase(gems);
    }
    // Comes after the removal above, since the counters are made from CoPokazuje.
    BuildOnce();
}

void TextResources_Manager::OnEnable() {
    if (!ResourcyNaMyShip) return;
    if (!needed.empty()) CallLater("ShowMissed", 0, 1);
    Actions::ZmianaResousowNaStatku.Add(this, &TextResources_Manager::ZmianaResousowNaStatku);
    Ref<TextResources_Manager> shipRow = GameMenager::instance ? GameMenager::instance->TextResources_Manager_MyShip : nullptr;
    if (!shipRow || !ZasobyNaStatku::instance) return;
    // The ship's row may not have been created yet, and Shown reads its counters, so they must be
    // built first.
    shipRow->BuildOnce();
    // Changes made while this row was disabled went unheard, so the amounts are asked for again.
    for (Zasoby::ItemType type : shipRow->Shown()) ZasobyNaStatku::instance->UpdateZasobText(type);
    for (Zasoby::ItemType type : PokazujTylkoGdySaZasoby) ZasobyNaStatku::instance->UpdateZasobText(type);
}

void TextResources_Manager::OnDisable() {
    Actions::ZmianaResousowNaStatku.Remove(this, &TextResources_Manager::ZmianaResousowNaStatku);
    CancelCalls("ShowMissed");
}

// Lasting types come first, even those still without a counter; counters that are hidden at
// present are included too.
std::vector<Zasoby::ItemType> TextResources_Manager::Shown() const {
    std::vector<Zasoby::ItemType> types = lasting;
    for (const auto& [type, counter] : ZespamowaneDict) {
        if (!Has(types, type)) types.push_back(type);
    }
    return types;
}

void TextResources_Manager::BuildOnce() {
    if (!built) SpamujeToCoPotrzebuje();
}

Ref<IleTextAndIcon> TextResources_Manager::MakeCounter(Zasoby::ItemType type) {
    Ref<Object> made = Copy(PrefabIleTextAndIcon, horizontalLayGroupCustom->object);
    made->SetLocalScale(1);
    made->SetLocalPosition({});
    made->SetActive(true);
    return ZespamowaneDict[type] = made->Get<IleTextAndIcon>();
}

void TextResources_Manager::SpamujeToCoPotrzebuje() {
    built = true;
    // This forgets the old counters without destroying them; UsunWszysktie does that. A type
    // listed twice in CoPokazuje still gets one counter.
    ZespamowaneDict = {};
    for (Zasoby::ItemType type : CoPokazuje) {
        if (!ZespamowaneDict.Find(type)) MakeCounter(type)->UpdateText(type, "0");
    }
    horizontalLayGroupCustom->ArrangeChildren();
}

// Needs ZasobyNaStatku::instance, which ShowMissed checks before it asks about anything.
static bool Lacks(Zasoby::ItemType type, int amount = 1) { return !ZasobyNaStatku::instance->CzyMamToWZasobach(type, amount); }

static bool Starves(const Ref<ObslugaZachowania>& one) { return one && one->ZalogantDataLoaded->Glod >= 100; }

static bool DriesUp(const RoomPlantGrowth& vine) { return vine.HasRootSeed() && vine.WaterNormalized() <= 0; }

// Mieso is missed when Potato has run out too and somebody's Glod has reached 100. Other types
// follow the rule for water: during a fire they are missed below the cost of putting everything
// out, even if some is left; otherwise when none is left and a rooted vine is dry.
static bool IsMissed(Zasoby::ItemType type) {
    if (type == Zasoby::Mieso) return Lacks(type) && Lacks(Zasoby::Potato) && ZalogaManager::instance && std::ranges::any_of(ZalogaManager::instance->Zespamowani, Starves);
    if (!MyShip_Manager::instance->BurningShipRooms().empty()) return Lacks(type, MyShip_Manager::ExtinguishAllWaterCost);
    return Lacks(type) && std::ranges::any_of(FindAll<RoomPlantGrowth>(), [](const Ref<RoomPlantGrowth>& vine) { return DriesUp(*vine); });
}

// One that reads 0 and misses nothing would only make him wonder: the pot may be full.
void TextResources_Manager::ShowMissed() {
    if (!ZasobyNaStatku::instance || !MyShip_Manager::instance) return;
    bool changed = false;
    for (Zasoby::ItemType type : needed) {
        const Ref<IleTextAndIcon>* counter = ZespamowaneDict.Find(type);
        if (!counter) continue;
        const bool missed = IsMissed(type), shown = missed || !Lacks(type);
        (*counter)->ShowMissed(missed);
        // Compared before SetActive changes the state, so the row is arranged again only if a
        // counter appeared or vanished.
        changed |= shown != (*counter)->object->ActiveSelf();
        (*counter)->object->SetActive(shown);
    }
    if (changed) horizontalLayGroupCustom->ArrangeChildren();
}

void TextResources_Manager::OnChange(Zasoby::ItemType typ, int Ile) {
    BuildOnce();
    bool onlyWhileThereAreAny = Has(PokazujTylkoGdySaZasoby, typ);
    const Ref<IleTextAndIcon>* known = ZespamowaneDict.Find(typ);
    Ref<IleTextAndIcon> counter = known ? *known : nullptr;
    // For these types nothing left means no counter: an existing one is hidden, and none is
    // created just to read 0.
    if (onlyWhileThereAreAny && Ile < 1) {
        if (!counter || !counter->object->ActiveSelf()) return;
        counter->object->SetActive(false);
        horizontalLayGroupCustom->ArrangeChildren();
        return;
    }
    bool wasShown = counter && counter->object->ActiveSelf();
    // A lasting type gets its counter with the first unit. Later, at 0, the counter stays, because
    // this test concerns creation alone.
    if (!counter && (onlyWhileThereAreAny || DodawajDynamicznie || (Ile > 0 && Has(lasting, typ)))) {
        counter = MakeCounter(typ);
        PutInOrder();
    }
    if (!counter) return;
    const std::string amount = std::to_string(Ile);
    if (!lasting.empty() && !Has(lasting, typ)) {
        // The same amount can be reported again, for example after OnEnable asks for it, and that
        // must not bring a passing counter back.
        if (counter->textS->Text->Text() == amount) return;
        ShowForAMoment(typ);
    }
    counter->object->SetActive(true);
    counter->UpdateText(typ, amount);
    // A counter that reappears needs its place in the row even if its text is as wide as before.
    // The flag is cleared afterwards, so one change doesn't arrange the row twice.
    if (counter->BylaZmiana || !wasShown) horizontalLayGroupCustom->ArrangeChildren();
    counter->BylaZmiana = false;
}

// Those that last on the left, each always at its place; what comes and goes moves none of them.
void TextResources_Manager::PutInOrder() {
    // Index 0 is the right end, so each call pushes the earlier ones further left. Lasting A and
    // B, then passing C, read A, B, C from the left.
    const auto putRight = [](const Ref<IleTextAndIcon>& counter) { counter->object->SetSiblingIndex(0); };
    for (Zasoby::ItemType type : lasting) {
        if (const Ref<IleTextAndIcon>* counter = ZespamowaneDict.Find(type)) putRight(*counter);
    }
    for (const auto& [type, counter] : ZespamowaneDict) {
        if (!Has(lasting, type)) putRight(counter);
    }
}

void TextResources_Manager::ShowForAMoment(Zasoby::ItemType type) {
    constexpr size_t Most = 2;   // at once
    constexpr float Seen = 6;    // s
    // A type that changes again moves to the end as the newest. With ore and gold passing, another
    // change of ore gives gold, ore; a third type then hides gold.
    std::erase(passing, type);
    passing.push_back(type);
    if (passing.size() > Most) {
        ZespamowaneDict[passing.front()]->object->SetActive(false);
        passing.erase(passing.begin());
    }
    // One timer serves all passing counters, so a new change prolongs the time of those already
    // there.
    CancelCalls("HidePassing");
    CallLater("HidePassing", Seen);
}

void TextResources_Manager::HidePassing() {
    for (Zasoby::ItemType type : passing) ZespamowaneDict[type]->object->SetActive(false);
    passing.clear();
    horizontalLayGroupCustom->ArrangeChildren();
}

void TextResources_Manager::ZmianaResousowNaStatku(Zasoby::ItemType typ, int ile) { OnChange(typ, ile); }

void TextResources_Manager::Restuj() {
    for (const auto& [type, counter] : ZespamowaneDict) counter->UpdateText(type, "0");
}

// The row stays marked as built, so BuildOnce won't refill it; SpamujeToCoPotrzebuje has to be
// called for that.
void TextResources_Manager::UsunWszysktie() {
    for (const auto& [type, counter] : ZespamowaneDict) {
        counter->object->SetActive(false);
        counter->object->SetParent(nullptr);   // new ones may take their places in this frame
        Destroy(Ref<Object>(counter->object));
    }
    ZespamowaneDict = {};
    // A HidePassing that is still due looks these types up in the dictionary, where their counters
    // no longer exist.
    passing.clear();
    horizontalLayGroupCustom->ArrangeChildren();
}

void TextResources_Manager::ArramhChildDelley() { horizontalLayGroupCustom->ArrangeChildren(); }
