/*
 * Runs a crew member's restocking as a state machine: choose a shelf that lacks something, walk to
 * a storage, load, walk to the shelf, unload, and start over. None is the hub: a trip that falls
 * through goes back there, and OnCrewUpdate reports Success only when Begins finds nothing to do.
 * The claims in helpers and servedByCaptain are static, so the whole crew shares them and spreads
 * over different shelves. Begins makes a claim, and it has to be given back through Serves, or the
 * shelf stays closed to the others.
 */
#include "game/crew/tasks/Uzupelniaj.h"

#include <algorithm>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ParametryPlayera.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/ship/stores/AsortymentStatkuSO.h"

DESCRIBE_FROM(Uzupelniaj_PolkinaStatku, CarryingCrewAction)
DESCRIBE_FROM(UzupelnijDanyProdukt, Uzupelniaj_PolkinaStatku, ITEM_DoUzupelnienia)

using Stan = Uzupelniaj_PolkinaStatku::WJakimStanieJestem;

static constexpr float Patience = 3;   // s he waits for more, or until a shelf has taken what he brings

// Goods left in his hands are dealt with first. With empty hands MyState stays None, and the first
// tick chooses work through Begins.
void Uzupelniaj_PolkinaStatku::OnCrewStart() {
    MyState = Stan::None;
    if (!toCoNiose->items.empty()) CarriesAway();
}

TaskStatus Uzupelniaj_PolkinaStatku::OnCrewUpdate() {
    if (!TimeToTick()) return TaskStatus::Running;
    switch (MyState) {
        case Stan::None: return Begins() ? TaskStatus::Running : TaskStatus::Success;
        case Stan::IdeDoMagazynu:
            // He may already carry half a load from another storage when the trip is dropped;
            // Begins then finds his hands filled and carries that away.
            if (!StillWanted()) MyState = Stan::None;
            else if (Arrived()) {
                MyState = Stan::PobieramZMagazynu;
                // The waiting in Loads counts from his arrival, not from a piece of an earlier
                // trip.
                lastPiece = Time::Now();
            }
            break;
        case Stan::PobieramZMagazynu: Loads(); break;
        case Stan::IdeDoPolki:
            if (HoldsNothing() || !WybranaPolka) MyState = Stan::None;
            else if (Arrived()) {
                MyState = Stan::UzupelniamPolke;
                lastPiece = Time::Now();
            }
            break;
        case Stan::UzupelniamPolke: Unloads(); break;
        case Stan::IdeDoKosza:
            if (!ThrowsAway()) MyState = Stan::None;
            break;
    }
    return TaskStatus::Running;
}

// --- What is to be done

std::optional<Zasoby::ItemType> Uzupelniaj_PolkinaStatku::Lacks(const IShelf& shelf) const {
    // The order of AkceptowaneTypy decides: the first type that has both room on the shelf and
    // stock in a storage is taken.
    for (Zasoby::ItemType type : shelf.AkceptowaneTypy()) {
        if (shelf.CzyMogePrzyjacZasob(type) && SprawdzamCzyDanyItamJestWMoichMagazynach(type)) return type;
    }
    return {};
}

// Potatoes make soup, too, but the lander waits for its fuel.
bool Uzupelniaj_PolkinaStatku::BoilerComesFirst(Zasoby::ItemType type, const IShelf& shelf) const {
    // Holds potatoes back from a shelf with another main product while a shelf for potatoes has
    // room. A pot for Mieso gets none until the tank for Potato is full; the tank is not held
    // back, as its itemType is the type asked about.
    return type == Zasoby::Potato && shelf.itemType() != type && std::ranges::any_of(Asortyment_->PolkiDoUzupelniania, [type](const Ref<IShelf>& other) {
        return other && other->itemType() == type && other->CzyMogePrzyjacZasob(type);
    });
}

std::optional<Zasoby::ItemType> Uzupelniaj_PolkinaStatku::SprobujWybracProdukt(const IShelf& shelf) const {
    const std::optional<Zasoby::ItemType> type = Lacks(shelf);
    return type && !BoilerComesFirst(*type, shelf) ? type : std::nullopt;
}

// Unlike the base choice, this one does not ask BoilerComesFirst.
std::optional<Zasoby::ItemType> UzupelnijDanyProdukt::SprobujWybracProdukt(const IShelf& shelf) const {
    if (shelf.itemType() == ITEM_DoUzupelnienia) return Lacks(shelf);
    const bool fits = shelf.CzyMogePrzyjacZasob(ITEM_DoUzupelnienia) && SprawdzamCzyDanyItamJestWMoichMagazynach(ITEM_DoUzupelnienia);
    return fits ? std::optional(ITEM_DoUzupelnienia) : std::nullopt;
}

std::vector<Uzupelniaj_PolkinaStatku::OpcjaUzupelnienia> Uzupelniaj_PolkinaStatku::ZnajdzOpcjeUzupelnienia() const {
    std::vector<OpcjaUzupelnienia> options;
    for (const Ref<IShelf>& shelf : Asortyment_->PolkiDoUzupelniania) {
        auto helper = shelf ? helpers.find(shelf->GetTransform()->Id()) : helpers.end();
        // A claim blocks the shelf only while its holder is alive and is somebody else; his own
        // entry and that of a destroyed helper are passed over.
        if (shelf == servedByCaptain || (helper != helpers.end() && helper->second && helper->second->object != object)) continue;
        if (std::optional<Zasoby::ItemType> type = shelf ? SprobujWybracProdukt(*shelf) : std::nullopt) options.push_back({shelf, *type});
    }
    return PreferSafe(options, [](const OpcjaUzupelnienia& one) { return one.Polka->GetTransform(); });
}

// To the nearest that fills his hands, or else comes closest to that.
bool Uzupelniaj_PolkinaStatku::GoesToStorageOf(Zasoby::ItemType type) {
    const std::vector<Ref<IShelf>> storages = StoragesWith(type);
    if (storages.empty()) return false;
    const int free = toCoNiose->ParametryPlayera->Limit(type) - static_cast<int>(toCoNiose->items.size());
    // Compares the pieces he could take first, negated so that more comes first, and the way only
    // on a tie. With 3 free, storages holding 5 and 3 both give -3 and the nearer wins; one
    // holding 2 gives -2 and loses even next door.
    WybranyMagazyn = std::ranges::min(storages, {}, [this, free](const Ref<IShelf>& shelf) {
        const Ref<Object> place = shelf->GetTransform();
        return std::pair(-std::min(free, place->ChildCount()), WayTo(place));
    });
    WalkToShelf(WybranyMagazyn);
    MyState = Stan::IdeDoMagazynu;
    return true;
}

// Moves his claim to this shelf. The old entry is erased only if it is his or its holder is gone:
// somebody else may have claimed that id since, and his claim must stay.
void Uzupelniaj_PolkinaStatku::Serves(const Ref<IShelf>& shelf) {
    auto mine = helpers.find(served);
    if (mine != helpers.end() && (!mine->second || mine->second->object == object)) helpers.erase(mine);
    served = shelf ? shelf->GetTransform()->Id() : 0;
    if (shelf) helpers[served] = this;
}

void Uzupelniaj_PolkinaStatku::LeaveToTheCaptain(const Ref<IShelf>& shelf) { servedByCaptain = shelf; }

// Counts pieces in flight and those still to be taken, not those already in his hands. With a
// limit of 4, 1 held, 1 in flight and 5 in the storage, 2 are free, so it gives 1 + 2 = 3. Once he
// leaves the storage it gives 0.
int Uzupelniaj_PolkinaStatku::Fetched(const Ref<IShelf>& shelf) {
    const auto found = helpers.find(shelf->GetTransform()->Id());
    const Ref<Uzupelniaj_PolkinaStatku> helper = found != helpers.end() ? found->second : nullptr;
    if (!helper || !helper->WybranyMagazyn || (helper->MyState != Stan::IdeDoMagazynu && helper->MyState != Stan::PobieramZMagazynu)) return 0;
    const ToCoNiose& hands = *helper->toCoNiose;
    const int free = hands.ParametryPlayera->Limit(helper->WybranyMagazyn->itemType()) - static_cast<int>(hands.items.size()) - hands.ZasobyWLocie;
    return hands.ZasobyWLocie + std::min(free, helper->WybranyMagazyn->GetTransform()->ChildCount());
}

// Runs however the task ends. The map is static, so a claim left behind would outlast the task and
// keep the others from the shelf.
void Uzupelniaj_PolkinaStatku::OnCrewEnd() {
    Serves(nullptr);
    MyState = Stan::None;
}

bool Uzupelniaj_PolkinaStatku::Begins() {
    // The old claim goes first, even when he only has leftovers to deliver; such a delivery claims
    // no shelf.
    Serves(nullptr);
    if (!toCoNiose->items.empty()) {   // something came to him meanwhile
        CarriesAway();
        return MyState != Stan::None;
    }
    std::vector<OpcjaUzupelnienia> options = ZnajdzOpcjeUzupelnienia();
    // Types his hands can't take are dropped before the draw, or he might walk to a storage for
    // nothing.
    std::erase_if(options, [this](const OpcjaUzupelnienia& one) { return !toCoNiose->CzyMogePrzyjacObiekt(one.Typ); });
    if (options.empty()) return false;
    const OpcjaUzupelnienia& chosen = Random::Of(options);
    WybranaPolka = chosen.Polka;
    Serves(WybranaPolka);
    return GoesToStorageOf(chosen.Typ);
}

// --- Carrying

bool Uzupelniaj_PolkinaStatku::StillWanted() const { return WybranyMagazyn && WybranaPolka && WybranaPolka->CzyMogePrzyjacZasob(WybranyMagazyn->itemType()); }

void Uzupelniaj_PolkinaStatku::Loads() {
    // The order matters: StillWanted is false when the storage is gone, so the right side does not
    // touch a dead WybranyMagazyn.
    const bool enough = !StillWanted() || !toCoNiose->CzyMogePrzyjacObiekt(WybranyMagazyn->itemType());
    if (!enough && TakeFrom(WybranyMagazyn, false)) {
        lastPiece = Time::Now();
        return;
    }
    // Pieces in flight still belong to this load, so he waits for them, but no longer than
    // Patience in case one doesn't arrive.
    if (toCoNiose->ZasobyWLocie > 0 && Time::Now() - lastPiece < Patience) return;
    if (toCoNiose->items.empty()) MyState = Stan::None;
    else if (enough || (Time::Now() - lastPiece >= 1 && !GoesToStorageOf(WybranyMagazyn->itemType()))) CarriesAway();   // with half a load, when there is no more
}

// Needs something in his hands, as it reads the front item. A chosen shelf that still takes the
// type is kept; otherwise he gets the first of the preferred ones, and with none left a bin.
// Without a bin either, MyState falls to None and the goods stay with him.
void Uzupelniaj_PolkinaStatku::CarriesAway() {
    const Zasoby::ItemType type = toCoNiose->items.front().typ;
    auto takes = [type](const Ref<IShelf>& shelf) { return shelf && shelf->CzyMogePrzyjacZasob(type); };
    if (!takes(WybranaPolka)) {
        std::vector<Ref<IShelf>> shelves;
        std::ranges::copy_if(Asortyment_->PolkiDoUzupelniania, std::back_inserter(shelves), [&](const Ref<IShelf>& shelf) { return takes(shelf) && !BoilerComesFirst(type, *shelf); });
        shelves = PreferSafe(shelves, [](const Ref<IShelf>& shelf) { return shelf->GetTransform(); });
        WybranaPolka = shelves.empty() ? nullptr : shelves.front();
    }
    if (WybranaPolka) {
        WalkToShelf(WybranaPolka);
        MyState = Stan::IdeDoPolki;
    } else {
        MyState = ThrowsAway() ? Stan::IdeDoKosza : Stan::None;
    }
}

// Sends one piece per tick, the last one first. If the shelf moves he walks after it, and arriving
// again restarts the wait. After Patience without a piece accepted he lets go of the shelf, so
// that CarriesAway searches afresh.
void Uzupelniaj_PolkinaStatku::Unloads() {
    if (toCoNiose->items.empty()) {
        MyState = Stan::None;
    } else if (MovesOver(WybranaPolka)) {
        MyState = Stan::IdeDoPolki;
    } else if (toCoNiose->WyslijZasobNaPolke(WybranaPolka, toCoNiose->items.back().typ)) {
        lastPiece = Time::Now();
    } else if (Time::Now() - lastPiece >= Patience) {
        WybranaPolka = nullptr;
        CarriesAway();
    }
}
