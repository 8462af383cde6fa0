/*
 * Feeds a hungry crew member through a state machine: on each tick OnCrewUpdate looks at MyState,
 * and the helpers it calls walk him, pose him and mostly set the next state themselves. The usual
 * path is free hands, a shelf, the taking, a place, the meal, and then StanPracuje. BedeJadlMieso
 * is set while he looks for food, and later decides both where he eats and when he stops. A seat
 * is occupied before he walks to it. OnCrewEnd gives it back and reads the last MyState to settle
 * his morale, so a finished meal must leave that state alone.
 */
#include "game/crew/tasks/IdzJedz.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Jadalnia.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE_FROM(IdzJedz, CarryingCrewAction)

using Stan = IdzJedz::WJakimStanieJestem;

static ShipRooms& Ship() { return *ZalogaManager::instance->SO_ShipRooms; }

void IdzJedz::OnCrewStart() {
    MyState = Stan::None;
    // Must be cleared here: whoever starts with soup in his hands skips LooksForFood, and an old
    // true would send him to the hangar and make him spit the soup out.
    BedeJadlMieso = false;
}

TaskStatus IdzJedz::OnCrewUpdate() {
    // Chews takes one bite for each call, so this check also sets how fast he eats.
    if (!TimeToTick()) return TaskStatus::Running;
    constexpr float Arrives = 3, Spits = 4;   // s
    switch (MyState) {
        case Stan::None:
            // Soup is asked for before ThrowsAway, or he would get rid of the meal he already
            // holds. When there is no food the task ends with MyState still None, which OnCrewEnd
            // counts as going hungry.
            if (toCoNiose->CzyMamZasob(Zasoby::Zupa)) SzukamMiejscaDoZjedznia();
            else if (ThrowsAway()) MyState = Stan::IdeDoKosza;
            else if (!LooksForFood()) return TaskStatus::Success;
            break;
        case Stan::IdeDoKosza:
            if (!ThrowsAway()) MyState = Stan::None;
            break;
        case Stan::IdePoJedzenie:
            // Checked on each tick of the walk, not just on arrival: an emptied or vanished shelf
            // sends him back to None, where he looks for food anew.
            if (!WybranyMagazyn || !WybranyMagazyn->CzyMamTowar()) MyState = Stan::None;   // somebody was faster
            else if (Arrived()) {
                MyState = TakeFrom(WybranyMagazyn, true) ? Stan::PobieramJedzenie : Stan::None;
                since = Time::Now();
            }
            break;
        case Stan::PobieramJedzenie:
            // The food counts as taken once it is in his hands. If it hasn't come after 3 s he
            // starts over from None, so a failed handover can't hold him here.
            if (!toCoNiose->items.empty()) SzukamMiejscaDoZjedznia();
            else if (Time::Now() - since > Arrives) MyState = Stan::None;
            break;
        case Stan::IdeZjescWJadalni:
            if (Arrived()) SiadamPrzyStole();
            break;
        case Stan::StanZbokuStolika:
        case Stan::IdeZjescDoHangaru:
            if (Arrived()) JemNaStojac();
            break;
        case Stan::JemPrzyStole:
        case Stan::JemGdzieKolwiek:
            Chews();
            break;
        case Stan::FujNieDobreMieso:
            if (Time::Now() - since >= Spits) host->UstawStan<StanPracuje>();
            break;
    }
    return TaskStatus::Running;
}

// --- Food

bool IdzJedz::CzySaMagazynyZJedzniem() const {
    // An empty soup shelf counts too: he then waits for the cook instead of trying raw potatoes.
    return std::ranges::any_of(Asortyment_->Magazyny, [](const Ref<IShelf>& shelf) { return shelf && shelf->itemType() == Zasoby::Zupa; });
}

bool IdzJedz::LooksForFood() {
    const bool cooks = CzySaMagazynyZJedzniem();
    BedeJadlMieso = !cooks;
    const std::vector<Ref<IShelf>> stocked = StoragesWith(cooks ? Zasoby::Zupa : Zasoby::Potato);
    // Nothing stocked: he complains, and the false ends the task. Only where somebody cooks does
    // he also stroll to a pot.
    if (stocked.empty()) {
        host->WlaczKomunikat(host->KomunikatGlodu);
        if (cooks) WaitsByThePot();
        return false;
    }
    WybranyMagazyn = cooks ? stocked.front() : Random::Of(stocked);
    WalkToShelf(WybranyMagazyn);
    MyState = Stan::IdePoJedzenie;
    return true;
}

void IdzJedz::WaitsByThePot() {
    std::vector<Ref<IShelf>> pots = Asortyment_->Magazyny;
    // The same test as in CzySaMagazynyZJedzniem, which was true just before the call, so at least
    // one pot is left for Random::Of.
    std::erase_if(pots, [](const Ref<IShelf>& shelf) { return !shelf || shelf->itemType() != Zasoby::Zupa; });
    constexpr float AwayFromTheWalls = 1.2f;
    // Without this each new try would send him to another spot before he reached the last one.
    if (IsOnHisWay()) return;
    if (Ref<Room> kitchen = Ship().RoomAt(Random::Of(pots)->GetTransform()->Position().XY())) GoSomewhereNear(*kitchen, AwayFromTheWalls);
}

bool IdzJedz::CzyGarnekJestPelnyLubGotuje() const {
    // Looks for a shelf set to Mieso that takes SpaceOwoc2 as well, and is full or Zablokowany.
    // OnCrewEnd then spares him the loss of morale for going hungry.
    return std::ranges::any_of(Asortyment_->PolkiDoUzupelniania, [](const Ref<IShelf>& shelf) {
        Ref<Pulki> pot = shelf ? shelf->GetTransform()->Get<Pulki>() : nullptr;
        return pot && pot->CoPrzyjmujeNaPulke == Zasoby::Mieso && pot->CzyAkceptujeZasob(Zasoby::SpaceOwoc2) && (pot->CzyJestemPelny() || pot->Zablokowany);
    });
}

// --- A place

static std::vector<Ref<Jadalnia>> Tables() {
    // A copy, so dropping the null entries leaves the ship's own list as it is.
    std::vector<Ref<Jadalnia>> tables = Ship().ListaJadalni;
    std::erase(tables, nullptr);
    return tables;
}

Ref<Jadalnia> IdzJedz::JadalniaZWolnymSiedziskiem() const {
    std::vector<Ref<Jadalnia>> free = Tables();
    std::erase_if(free, [](const Ref<Jadalnia>& one) { return !one->CzyJestWolneSiedzisko(); });
    return free.empty() ? nullptr : PreferSafe(free).front();
}

void IdzJedz::SzukamMiejscaDoZjedznia() {
    // Raw food is eaten in the hangar even when there are tables. Without a hangar the first room
    // of the ship serves, so that list must not be empty.
    if (Tables().empty() || BedeJadlMieso) {
        Ref<Object> hangar = Ship().GetByRodzaj(ShipRooms::RodzajCzesciStatku::HangarZeStatkiem);
        constexpr float AwayFromTheWalls = 2;
        GoSomewhereIn(hangar ? *hangar->Get<Room>() : *Ship().AllRoomsStatku.front(), AwayFromTheWalls);
        host->Say(host->SoundZly);
        MyState = Stan::IdeZjescDoHangaru;
        return;
    }
    WybranaJadalnia = JadalniaZWolnymSiedziskiem();
    if (WybranaJadalnia) {   // the seat is his from now on, so that no two walk to one
        WynrameSiedzisko = WybranaJadalnia->WolneSiedzisko();
        WybranaJadalnia->OkupujWybraneSiedzisko(object, WynrameSiedzisko);
        WalkTo(WynrameSiedzisko);
        MyState = Stan::IdeZjescWJadalni;
        return;
    }
    // All seats are taken: he picks a table just to stand near it, and WynrameSiedzisko stays
    // null. Tables() can't be empty here, as that case has returned above.
    WybranaJadalnia = Random::Of(PreferSafe(Tables()));
    constexpr float AwayFromTheWalls = 1.2f;
    GoSomewhereNear(*WybranaJadalnia->object->Get<Room>(), AwayFromTheWalls);
    MyState = Stan::StanZbokuStolika;
}

void IdzJedz::SiadamPrzyStole() {
    constexpr int BehindTheTable = -1;
    MyState = Stan::JemPrzyStole;
    const Ref<Object> plate = WybranaJadalnia->Plate(WynrameSiedzisko);
    toCoNiose->HoldAt(plate ? plate : figure->PozCzegos);
    ShowPose("JedzNaSiedzaco");
    DrawAmongFurniture(BehindTheTable);
    figure->SetKierunek(WybranaJadalnia->Kierunek(WynrameSiedzisko));
}

void IdzJedz::JemNaStojac() {
    MyState = Stan::JemGdzieKolwiek;
    toCoNiose->HoldAt(figure->PozCzegos);
    ShowHands("JedzNaStojaco");
}

// --- The meal

void IdzJedz::Chews() {
    constexpr int Bite = 2;
    constexpr float CantStandMore = 50;
    // He bites first and is measured afterwards. With raw food he stops at a Glod of 50 or less:
    // at 51 he goes on, at 50 he spits. The raw case is asked first, so it never gets to the
    // second branch, where soup is eaten down to 0.
    host->Jedz(Bite);
    const float hunger = host->ZalogantDataLoaded->Glod;
    if (BedeJadlMieso && hunger <= CantStandMore) {
        Fed();
        host->Say(host->SoundSorrow);
        ShowHands("Fuj2");
        host->WlaczKomunikat(host->KomunikatGarnek);
        since = Time::Now();
        MyState = Stan::FujNieDobreMieso;
    } else if (hunger <= 0) {
        // MyState stays at the table or standing, because OnCrewEnd pays 5 for the one and 1 for
        // the other.
        Fed();
        host->UstawStan<StanPracuje>();
    }
}

void IdzJedz::Fed() {
    if (!toCoNiose->items.empty()) toCoNiose->UsuwamItem(toCoNiose->items.back().typ, toCoNiose->items.back().ZespamowanaIkonka);
}

void IdzJedz::OnCrewEnd() {
    // Takes the last state and resets it in one step. None means that he got no food; the walking
    // and taking states fall to default and leave his morale alone.
    switch (std::exchange(MyState, Stan::None)) {
        case Stan::JemPrzyStole: host->AddMoraleZOpoznieniem(5, 0); break;
        case Stan::JemGdzieKolwiek: host->AddMoraleZOpoznieniem(1, 0); break;
        case Stan::FujNieDobreMieso: host->AddMorale(-5); break;
        case Stan::None:
            if (!CzyGarnekJestPelnyLubGotuje()) host->AddMoraleZOpoznieniem(-1, 3);
            break;
        default: break;
    }
    toCoNiose->HoldAbove();
    EndPose();
    if (WybranaJadalnia) WybranaJadalnia->ZwolnijSiedzisko(object);
    WybranaJadalnia = nullptr;
    WynrameSiedzisko = nullptr;
}
