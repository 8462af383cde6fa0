/*
 * Gives the habits built on it their handling of goods: finding a shelf or bin, walking there,
 * taking a piece and throwing things away. The walking methods only set a goal, and the habit
 * calls again once he has arrived. What he holds is kept in `toCoNiose`, and pieces fly to him
 * through `collector`.
 */
#include "game/crew/tasks/CarryingCrewAction.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/carrying/TakeZasobyCollector.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/crew/tasks/PomocnikPlayera.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Kosz.h"
#include "game/ship/stores/ShelfHooks.h"

DESCRIBE_FROM(CarryingCrewAction, FireAwareCrewAction, Asortyment_)

void CarryingCrewAction::OnAwake() {
    FireAwareCrewAction::OnAwake();
    toCoNiose = Get<ToCoNiose>();
    collector = Get<PomocnikPlayera>()->TakeZasobyCollectorSkr;
}

// The place 0.6 from the middle is preferred. If it is crowded he tries 2.4 to one side, then to
// the other, and if those are crowded too he keeps the first.
void CarryingCrewAction::WalkToShelf(const Ref<IShelf>& shelf) {
    constexpr float Reach = 0.6f, FarReach = 2.4f;   // clear of who stands in the middle
    WalkTo(shelf->GetTransform());
    const Vector2 middle = Goal();
    Vector2 place = middle + Vector2(Reach * Aside(), 0);
    for (float aside : {FarReach, -FarReach}) {
        if (Crowded(place) && !Crowded(middle + Vector2(aside, 0))) place = middle + Vector2(aside, 0);
    }
    GoTo(place);
}

// True only if the new goal lies more than 0.5 from the old one, so the caller doesn't wait for a
// walk that leads nowhere.
bool CarryingCrewAction::MovesOver(const Ref<IShelf>& shelf) {
    if (!shelf || !Crowded(Feet())) return false;
    const Vector2 before = Goal();
    WalkToShelf(shelf);
    return Distance(Goal(), before) > 0.5f;
}

bool CarryingCrewAction::HoldsNothing() const { return toCoNiose->items.empty() && toCoNiose->ZasobyWLocie == 0; }

bool CarryingCrewAction::TakeFrom(const Ref<IShelf>& shelf, bool last) {
    const Zasoby::ItemType type = shelf->itemType();
    const std::vector<Ref<IShelf>> open = StoragesWith(type);   // this one may have been left to the captain since
    if (std::ranges::find(open, shelf) == open.end() || !toCoNiose->CzyMogePrzyjacObiekt(type)) return false;
    const Ref<Object> place = shelf->GetTransform();
    const int piece = last ? place->ChildCount() - 1 : 0;
    // Read before the shelf gives up the piece, which may then no longer be there. An empty shelf
    // uses its own position.
    const Vector3 from = place->ChildCount() > 0 ? place->Child(piece)->Position() : place->Position();
    shelf->PobieramZasobZPulki(object, 1, last);
    ZasobyEmiter::instance->SpamujZasony(from, type, collector->object, SposobPrzenoszenia::Reka, 1, 0.1f, true, {0, 1});
    return true;
}

void CarryingCrewAction::ReachFor(const Ref<Object>& thing) {
    constexpr float Reach = 1.9f;   // above the middle of his body
    WalkTo(thing);
    const Vector2 there = thing->Position().XY(), floor = Goal();
    // The goal is where his feet go. For a low thing that is the floor; for a high one it rises
    // until the middle of his body is 1.9 beneath it.
    GoTo({there.x, std::max(floor.y, there.y - Reach - CharacterAnimationController::FeetBelow)});
}

void CarryingCrewAction::PickUp(Object& thing) { thing.Get<ICollect>()->Collect(collector->object); }

std::vector<Ref<IShelf>> CarryingCrewAction::StoragesWith(Zasoby::ItemType type) const {
    std::vector<Ref<IShelf>> found;
    for (const Ref<OnEnablAddMagazineShelf>& hook : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (hook && !hook->OnlyForTheCaptain && hook->MyIShelf && hook->MyIShelf->itemType() == type && hook->MyIShelf->CzyMamTowar()) found.push_back(hook->MyIShelf);
    }
    return PreferSafe(found, [](const Ref<IShelf>& shelf) { return shelf->GetTransform(); });
}

// --- Bins

Ref<Object> CarryingCrewAction::FindSafeBin() const {
    std::vector<Ref<Object>> bins = Asortyment_->Kosze;
    std::erase_if(bins, [](const Ref<Object>& one) { return !one; });
    return Nearest(bins, [](const Ref<Object>& one) { return one; });
}

// The first call chooses a bin and sets off, and later calls throw once he has arrived. `bin` is
// forgotten when his hands are empty or no bin is left, so the next load starts afresh.
bool CarryingCrewAction::ThrowsAway() {
    Ref<Object> nearest = toCoNiose->items.empty() ? nullptr : FindSafeBin();
    if (!nearest) {
        bin = nullptr;
        return false;
    }
    if (!bin) {
        bin = nearest;
        WalkTo(bin);
    } else if (Arrived()) {
        toCoNiose->WyslijDoKosza(nearest->Get<Kosz>());
    }
    return true;
}
