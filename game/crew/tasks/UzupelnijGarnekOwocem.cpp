#include "game/crew/tasks/UzupelnijGarnekOwocem.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/crew/tasks/CrewWalk.h"
#include "game/items/loot/Collect.h"
#include "game/save/MyFunction.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/IShelf.h"

DESCRIBE_FROM(UzupelnijGarnekOwocem, CarryingCrewAction)

static constexpr Zasoby::ItemType Fruit = Zasoby::SpaceOwoc2;

void UzupelnijGarnekOwocem::OnCrewStart() {
    AnulujZadanie();
    SprobujRozpoczacZadanie();
}

TaskStatus UzupelnijGarnekOwocem::OnCrewUpdate() {
    if (MyState == Stan::None) return TaskStatus::Success;
    if (!TimeToTick()) return TaskStatus::Running;
    constexpr float LimitCzekaniaNaOwoc = 5, WaitsForRoom = 15;   // s
    if (!CzyGarnekIstnieje(_wybranyGarnek)) return TaskStatus::Success;
    const bool holds = toCoNiose->CzyMamZasob(Fruit);
    switch (MyState) {
        case Stan::IdePoOwoc:
            if (!CzyOwocJestDostepny(_wybranyOwoc)) return TaskStatus::Success;
            if (!walk->Arrived()) break;
            MyState = Stan::CzekamNaOwoc;
            _czasRozpoczeciaZbierania = Time::Now();
            PickUp(*_wybranyOwoc);
            break;
        case Stan::CzekamNaOwoc:
            if (!holds && Time::Now() - _czasRozpoczeciaZbierania > LimitCzekaniaNaOwoc) return TaskStatus::Success;
            if (!holds) break;
            WalkToShelf(_wybranyGarnek);
            MyState = Stan::IdeDoGarnka;
            break;
        case Stan::IdeDoGarnka:
            if (!holds) return TaskStatus::Success;   // it lies in the pot, or is lost
            if (!walk->Arrived()) break;
            MyState = Stan::OddajeOwoc;
            _czasRozpoczeciaZbierania = Time::Now();
            break;
        default:
            if (!holds || Time::Now() - _czasRozpoczeciaZbierania > WaitsForRoom) return TaskStatus::Success;
            toCoNiose->WyslijZasobNaPolke(_wybranyGarnek, Fruit);
    }
    return TaskStatus::Running;
}

// --- Whether, and which

bool UzupelnijGarnekOwocem::CzyPowinienSzukacOwocu() const {
    constexpr float Hungry = 80;
    if (host->ZalogantDataLoaded->Glod < Hungry || !StoragesWith(Zasoby::Mieso).empty()) return false;
    return toCoNiose->CzyMamZasob(Fruit) || (HoldsNothing() && toCoNiose->CzyMogePrzyjacObiekt(Fruit));
}

bool UzupelnijGarnekOwocem::SprobujRozpoczacZadanie() {
    if (!CzyPowinienSzukacOwocu()) return false;
    _wybranyGarnek = ZnajdzNajblizszyGarnek();
    if (!_wybranyGarnek) return false;
    if (toCoNiose->CzyMamZasob(Fruit)) {
        WalkToShelf(_wybranyGarnek);
        MyState = Stan::IdeDoGarnka;
        return true;
    }
    _wybranyOwoc = ZnajdzNajblizszyDojrzalyOwoc();
    if (!_wybranyOwoc) return false;
    ZarezerwowaneOwoce.insert(reserved = _wybranyOwoc->Id());
    ReachFor(_wybranyOwoc);
    MyState = Stan::IdePoOwoc;
    return true;
}

bool UzupelnijGarnekOwocem::CzyGarnekIstnieje(const Ref<IShelf>& polka) {
    if (!polka || !polka->GetTransform()->Active() || polka->itemType() != Zasoby::Mieso) return false;
    const std::vector<Zasoby::ItemType> takes = polka->AkceptowaneTypy();
    return std::ranges::find(takes, Fruit) != takes.end();
}

Ref<IShelf> UzupelnijGarnekOwocem::ZnajdzNajblizszyGarnek() const {
    std::vector<Ref<IShelf>> pots;
    std::ranges::copy_if(Asortyment_->PolkiDoUzupelniania, std::back_inserter(pots), CzyGarnekIstnieje);
    return Nearest(pots, [](const Ref<IShelf>& pot) { return pot->GetTransform(); });
}

bool UzupelnijGarnekOwocem::CzyOwocJestDostepny(const Ref<Object>& kandydat) const {
    Ref<ICollect> fruit = kandydat && kandydat->Active() ? kandydat->Get<ICollect>() : nullptr;
    return fruit && fruit->CoDaje() == Fruit;
}

Ref<Object> UzupelnijGarnekOwocem::ZnajdzNajblizszyDojrzalyOwoc() const {
    std::vector<Ref<Object>> ripe;
    std::ranges::copy_if(MyFunction::Shared()->ObiektyDoZebrania, std::back_inserter(ripe),
                         [this](const Ref<Object>& one) { return CzyOwocJestDostepny(one) && !ZarezerwowaneOwoce.contains(one->Id()); });
    return Nearest(ripe, [](const Ref<Object>& one) { return one; });
}

void UzupelnijGarnekOwocem::AnulujZadanie() {
    ZarezerwowaneOwoce.erase(std::exchange(reserved, 0));
    _wybranyOwoc = nullptr;
    _wybranyGarnek = nullptr;
    MyState = Stan::None;
}
