/*
 * Restocks the shop's shelves by a small state machine that ticks five times a second at most.
 * Each trip has two halves, and both start in Begins: empty hands send him to a storage, filled
 * hands to a shelf. Takes therefore doesn't head for the shelf itself but falls back to None, and
 * the next tick does the rest. The time in since, renewed at each step forward, ends the task when
 * he gets stuck.
 */
#include "game/crew/tasks/Uzupelniaj_Poly.h"

#include <algorithm>

#include "engine/ai/PathAgent.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/TakeZasobyCollector.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/crew/tasks/PomocnikPlayera.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/ship/stores/IShelf.h"
#include "game/ship/stores/ShelfHooks.h"

DESCRIBE_FROM(Uzupelniaj_Poly, TreeTask)

using Stan = Uzupelniaj_Poly::WJakimStanieJestem;

void Uzupelniaj_Poly::OnAwake() {
    // The shop is copied once, here, so a later change in the helper is not seen.
    Ref<PomocnikPlayera> helper = Get<PomocnikPlayera>();
    Asortyment_ = helper->Asortyment_;
    TakeZasobyCollectorSkr = helper->TakeZasobyCollectorSkr;
    toCoNiose = Get<ToCoNiose>();
    agent = Get<PathAgent>();
}

TaskStatus Uzupelniaj_Poly::OnUpdate() {
    constexpr float UpdateCoSekunde = 0.2f, GivesUp = 12, Unloads = 3;   // s
    const float now = Time::Now();
    if (now <= CzasOstatniegoUpdate + UpdateCoSekunde) return TaskStatus::Running;
    CzasOstatniegoUpdate = now;
    // Only the target of the current walk matters; a storage that vanishes while he carries goods
    // to the shelf changes nothing.
    const bool lost = (MyState == Stan::IdeDoMagazynu && !WybranyMagazyn) || (MyState == Stan::IdeDoPolki && !WybranaPolka);
    // Covers a blocked way as well as pieces that stay in flight. The task ends with Success even
    // so, and what he holds stays in his hands.
    if (lost || (MyState != Stan::None && now - since > GivesUp)) {
        MyState = Stan::None;
        return TaskStatus::Success;
    }
    switch (MyState) {
        case Stan::None: return Begins() ? TaskStatus::Running : TaskStatus::Success;
        case Stan::IdeDoMagazynu:
            if (!Arrived()) break;
            MyState = Stan::PobieramZMagazynu;
            since = now;
            break;
        case Stan::PobieramZMagazynu: Takes(); break;
        case Stan::IdeDoPolki:
            if (toCoNiose->items.empty()) MyState = Stan::None;
            else if (Arrived()) {
                MyState = Stan::UzupelniamPolke;
                since = now;
            }
            break;
        case Stan::UzupelniamPolke:   // his hands put it there by themselves
            // After 3 s with goods left over he goes back to None, where Begins looks for a shelf
            // again or ends the task.
            if (toCoNiose->items.empty() || now - since > Unloads) MyState = Stan::None;
            break;
    }
    return TaskStatus::Running;
}

bool Uzupelniaj_Poly::Begins() {
    since = Time::Now();
    if (!toCoNiose->items.empty()) {
        // Goes by the first item alone; what else he holds has its turn in a later round.
        WybranaPolka = JakaPolkaNieJestPelnaZTymItemem(toCoNiose->items.front().typ);
        if (!WybranaPolka) return false;
        MyState = Stan::IdeDoPolki;
        FlyTo(WybranaPolka);
        return true;
    }
    const std::vector<Ref<IShelf>> lacking = ListaPolekKtoreNieSaPelne();
    if (lacking.empty()) return false;
    WybranaPolka = Random::Of(lacking);
    // Can't be none: ListaPolekKtoreNieSaPelne has just let through only shelves whose goods lie
    // ready. FlyTo relies on that, as it uses the shelf unchecked.
    WybranyMagazyn = MagazynZProduktem(WybranaPolka->itemType());
    MyState = Stan::IdeDoMagazynu;
    FlyTo(WybranyMagazyn);
    return true;
}

std::vector<Ref<IShelf>> Uzupelniaj_Poly::ListaPolekKtoreNieSaPelne() const {
    std::vector<Ref<IShelf>> lacking;
    std::ranges::copy_if(Asortyment_->Asortyment, std::back_inserter(lacking),
                         [this](const Ref<IShelf>& shelf) { return shelf && shelf->CzyMogePrzyjacZasob(shelf->itemType()) && MagazynZProduktem(shelf->itemType()); });
    return lacking;
}

// Moves one piece per tick: it leaves the storage's stock first, then flies to his hands as a
// loose item. Both steps must use the same count, or goods would appear or vanish. When nothing is
// in flight and no piece has been taken for 1 s, he leaves with what he has, even if that is
// nothing.
void Uzupelniaj_Poly::Takes() {
    constexpr float NoMoreComes = 1;   // s
    if (WybranyMagazyn && WybranyMagazyn->CzyMamTowar() && toCoNiose->CzyMogePrzyjacObiekt(WybranyMagazyn->itemType())) {
        const Ref<Object> place = WybranyMagazyn->GetTransform();
        WybranyMagazyn->PobieramZasobZPulki(object, 1, false);
        ZasobyEmiter::instance->SpamujZasony(place->Position(), WybranyMagazyn->itemType(), TakeZasobyCollectorSkr->object, SposobPrzenoszenia::Reka, 1, 0.1f, true, {0, 1});
        since = Time::Now();
    } else if (toCoNiose->ZasobyWLocie == 0 && Time::Now() - since > NoMoreComes) {
        MyState = Stan::None;          // with what he has
    }
}

// Gives the first match in the list, not the nearest.
Ref<IShelf> Uzupelniaj_Poly::MagazynZProduktem(Zasoby::ItemType type) const {
    for (const Ref<OnEnablAddMagazineShelf>& hook : MyFunction::Shared()->ObiektyMagazynShelfs) {
        if (hook && hook->MyIShelf && hook->MyIShelf->itemType() == type && hook->MyIShelf->CzyMamTowar()) return hook->MyIShelf;
    }
    return nullptr;
}

Ref<IShelf> Uzupelniaj_Poly::JakaPolkaNieJestPelnaZTymItemem(Zasoby::ItemType type) const {
    for (const Ref<IShelf>& shelf : Asortyment_->Asortyment) {
        if (shelf && shelf->itemType() == type && shelf->CzyMogePrzyjacZasob(type)) return shelf;
    }
    return nullptr;
}

void Uzupelniaj_Poly::FlyTo(const Ref<IShelf>& shelf) {
    const Vector2 there = shelf->GetTransform()->Position().XY();
    Ref<Paths> paths = Paths::Active();
    // He flies to the graph's nearest node, as the shelf itself may lie off the graph. Without a
    // graph or a node the shelf's own position has to do.
    const PathNode node = paths ? paths->Nearest(there) : PathNode();
    agent->destination = Vector3(node ? node.position : there);
    agent->Search();
}

// Measures to the node chosen in FlyTo, not to the shelf. With the node at (10, 4), standing at
// (9, 3) is about 1.41 away and counts; (8, 4) is 2 away and doesn't, unless the agent reports its
// path done.
bool Uzupelniaj_Poly::Arrived() const {
    constexpr float Reach = 1.6f;
    return agent->ReachedDestination() || agent->ReachedEndOfPath() || Distance(agent->destination.XY(), Position().XY()) < Reach;
}
