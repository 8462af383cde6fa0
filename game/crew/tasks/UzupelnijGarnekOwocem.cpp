/*
 * Takes one hungry crew member through a single errand: fetch a fruit, bring it to the pot, put it
 * in. OnCrewStart tries to set off and stores the reason if it can't; OnCrewUpdate then either
 * ends at once with that reason or advances the states tick by tick. Hunger and the lack of meat
 * are asked about only at the start, while the pot is checked again on each tick. Every ending
 * goes through AnulujZadanie, which gives back the fruit reserved in the set that the whole crew
 * shares.
 */
#include "game/crew/tasks/UzupelnijGarnekOwocem.h"

#include <algorithm>
#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/items/loot/Collect.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/IShelf.h"

DESCRIBE_ENUM(UzupelnijGarnekOwocem::Stan, None, IdePoOwoc, CzekamNaOwoc, IdeDoGarnka, CzekaPrzyGarnku, OddajeOwoc)
DESCRIBE_FROM(UzupelnijGarnekOwocem, CarryingCrewAction, Debuguj, CoIleSekundLog, CoIleSekundLogStanu)

static constexpr Zasoby::ItemType Fruit = Zasoby::SpaceOwoc2;

static std::string YesNo(bool value) { return value ? "True" : "False"; }

// Clears what an earlier run left before trying anew. The result of the attempt isn't needed here:
// after a failure MyState is still None, and the first update ends the task.
void UzupelnijGarnekOwocem::OnCrewStart() {
    AnulujZadanie();
    _powodZakonczeniaBezUruchamiania.clear();
    SprobujRozpoczacZadanie();
}

TaskStatus UzupelnijGarnekOwocem::OnCrewUpdate() {
    // Stands before TimeToTick, so an errand that never began doesn't hold up the tree until the
    // next tick.
    if (MyState == Stan::None) return AnulujIZakonczObieg(_powodZakonczeniaBezUruchamiania);
    if (!TimeToTick()) return TaskStatus::Running;
    constexpr float LimitCzekaniaNaOwoc = 5, MaksymalnyDystansZbierania = 3.25f;   // s, units
    if (Debuguj && Time::Now() - _czasOstatniegoLoguStanu >= std::max(CoIleSekundLogStanu, 0.2f)) {
        _czasOstatniegoLoguStanu = Time::Now();
        Tell(NameOf(MyState));
    }
    // The reason is put together before the call, while MyState still names the step that failed.
    if (!CzyGarnekIstnieje(_wybranyGarnek)) return AnulujIZakonczObieg(NameOf(MyState) + ": garnek przestal istniec");
    const bool holds = toCoNiose->CzyMamZasob(Fruit);
    switch (MyState) {
        case Stan::IdePoOwoc:
            // His own reservation doesn't count against the fruit, since CzyOwocJestDostepny
            // doesn't look at the reserved ones.
            if (!CzyOwocJestDostepny(_wybranyOwoc)) return AnulujIZakonczObieg("IdePoOwoc: wybrany owoc przestal byc dostepny");
            if (!Arrived()) break;
            // Arrived can also mean that the way ended short of the fruit. At 3 units he still
            // picks it, at 4 he gives up.
            if (Distance(_wybranyOwoc->Position().XY(), Position().XY()) > MaksymalnyDystansZbierania) return AnulujIZakonczObieg("IdePoOwoc: nie ma drogi do owocu");
            if (!toCoNiose->CzyMogePrzyjacObiekt(Fruit)) return AnulujIZakonczObieg("IdePoOwoc: przy celu postac nie moze przyjac " + Zasoby::NameOf(Fruit));
            MyState = Stan::CzekamNaOwoc;
            // State and clock are set before PickUp; from here on only his hands tell whether it
            // worked, for the fruit on the vine may be gone.
            _czasRozpoczeciaZbierania = Time::Now();
            PickUp(*_wybranyOwoc);
            break;
        case Stan::CzekamNaOwoc:
            // Fruit in his hands counts even after the 5 s; the limit only ends a wait that
            // brought nothing.
            if (!holds && Time::Now() - _czasRozpoczeciaZbierania > LimitCzekaniaNaOwoc) {
                return AnulujIZakonczObieg("CzekamNaOwoc: przekroczono 5 sekund, ale owoc nie trafil do ekwipunku");
            }
            if (!holds) break;
            WalkToShelf(_wybranyGarnek);
            MyState = Stan::IdeDoGarnka;
            break;
        case Stan::IdeDoGarnka:
            if (!holds) return ZakonczSukcesem();   // his hands put it there when he came near
            if (Arrived()) MyState = Stan::CzekaPrzyGarnku;
            break;
        default:
            // Covers both CzekaPrzyGarnku and OddajeOwoc. He offers the fruit again on each tick,
            // without a time limit, until it has left his hands or the pot is gone. A piece
            // accepted now is noticed as success on the next tick.
            if (!holds) return ZakonczSukcesem();
            MyState = toCoNiose->WyslijZasobNaPolke(_wybranyGarnek, Fruit) ? Stan::OddajeOwoc : Stan::CzekaPrzyGarnku;
    }
    return TaskStatus::Running;
}

// --- How it ends

TaskStatus UzupelnijGarnekOwocem::AnulujIZakonczObieg(const std::string& powod) {
    // The floor of 0.5 s holds even if CoIleSekundLog is set to 0. The last time starts at
    // -Infinity, so the first line is let through.
    if (Debuguj && Time::Now() - _czasOstatniegoLogu >= std::max(CoIleSekundLog, 0.5f)) {
        _czasOstatniegoLogu = Time::Now();
        Tell("ANULOWANO: " + powod);
    }
    AnulujZadanie();
    return TaskStatus::Success;
}

TaskStatus UzupelnijGarnekOwocem::ZakonczSukcesem() {
    if (Debuguj) Tell(Zasoby::NameOf(Fruit) + " trafil do garnka");
    AnulujZadanie();
    return TaskStatus::Success;
}

void UzupelnijGarnekOwocem::Tell(const std::string& line) { Log::Message(line, Get<ObslugaZachowania>().get()); }

std::string UzupelnijGarnekOwocem::ZbudujOpisWarunkowStartu() const {
    // The 80 in this text repeats Hungry in CzyPowinienSzukacOwocu; change both together, or the
    // log misleads.
    return "dane=True, glod=" + std::to_string(host->ZalogantDataLoaded->Glod) + "/80, miesoWMagazynie=" + YesNo(CzyJestMiesoWMagazynie()) + ", niesione=" + std::to_string(toCoNiose->items.size()) +
           ", zasobyWLocie=" + std::to_string(toCoNiose->ZasobyWLocie) + ", mozePrzyjacOwoc=" + YesNo(toCoNiose->CzyMogePrzyjacObiekt(Fruit));
}

// --- Whether, and which

bool UzupelnijGarnekOwocem::CzyPowinienSzukacOwocu() const {
    constexpr float Hungry = 80;
    // At 79 he doesn't go, at 80 he does, provided no storage has meat.
    if (host->ZalogantDataLoaded->Glod < Hungry || CzyJestMiesoWMagazynie()) return false;
    // A fruit already in his hands is enough, whatever else he holds; otherwise they must be empty
    // and able to take one.
    return toCoNiose->CzyMamZasob(Fruit) || (HoldsNothing() && toCoNiose->CzyMogePrzyjacObiekt(Fruit));
}

bool UzupelnijGarnekOwocem::SprobujRozpoczacZadanie() {
    auto fails = [this](const std::string& reason) {
        _powodZakonczeniaBezUruchamiania = "SprobujRozpoczacZadanie: " + reason;
        return false;
    };
    if (!CzyPowinienSzukacOwocu()) return fails("warunki startowe sa niespelnione; " + ZbudujOpisWarunkowStartu());
    _wybranyGarnek = ZnajdzNajblizszyGarnek();
    // With fruit in hand the vine is skipped: nothing is reserved, and _wybranyOwoc stays empty.
    if (toCoNiose->CzyMamZasob(Fruit)) {
        if (!_wybranyGarnek) return fails("pomocnik ma juz owoc, ale nie znaleziono garnka");
        WalkToShelf(_wybranyGarnek);
        MyState = Stan::IdeDoGarnka;
        return true;
    }
    _wybranyOwoc = ZnajdzNajblizszyDojrzalyOwoc();
    if (!_wybranyGarnek || !_wybranyOwoc) return fails("brak celu; garnekZnaleziony=" + YesNo(_wybranyGarnek.Alive()) + ", owocZnaleziony=" + YesNo(_wybranyOwoc.Alive()));
    // Reserved only once both pot and fruit are found, so a failed start leaves no entry behind.
    // The id is kept apart because the fruit may no longer exist when the entry has to go.
    ZarezerwowaneOwoce.insert(reserved = _wybranyOwoc->Id());
    ReachFor(_wybranyOwoc);
    MyState = Stan::IdePoOwoc;
    return true;
}

// Doesn't ask whether there is room: a full pot still counts, and he waits beside it.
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
    // Leaves out what others have reserved, so two hungry ones don't fly to the same fruit.
    std::ranges::copy_if(MyFunction::Shared()->ObiektyDoZebrania, std::back_inserter(ripe),
                         [this](const Ref<Object>& one) { return CzyOwocJestDostepny(one) && !ZarezerwowaneOwoce.contains(one->Id()); });
    return Nearest(ripe, [](const Ref<Object>& one) { return one; });
}

// Can be called again without harm: after the first call reserved is 0, which stands for none.
void UzupelnijGarnekOwocem::ZwolnijRezerwacjeOwocu() { ZarezerwowaneOwoce.erase(std::exchange(reserved, 0)); }

// The reservation is shared and the rest is his own, so this must run at each ending, also when
// the tree breaks the task off.
void UzupelnijGarnekOwocem::AnulujZadanie() {
    ZwolnijRezerwacjeOwocu();
    _wybranyOwoc = nullptr;
    _wybranyGarnek = nullptr;
    MyState = Stan::None;
}
