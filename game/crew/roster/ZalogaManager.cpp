/*
 * Keeps two things in step: the saved roster, which holds a record for each crew member, and
 * Zespamowani, the bodies now standing aboard. Records become bodies through SpamujZaloganta,
 * which finds a job and a place and hands the record to the body; before a save,
 * ZapiszDaneOZalodze carries position and current task back. A change that should last must
 * therefore reach the roster, while a body can go and leave its record behind. Helpers on a planet
 * are made separately and don't enter Zespamowani.
 */
#include "game/crew/roster/ZalogaManager.h"

#include <algorithm>
#include <functional>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Skeleton.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/SpriteRenderer.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/mind/ManagerZadan.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/flow/GameMenager.h"
#include "game/interiors/Room.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(ZalogaManager::Job, room)
DESCRIBE(ZalogaManager, PrefabZalogant, SO_ShipRooms, jobs, SpamujCalaZalge, StworzZalogantaDebug)

static Dictionary<std::string, Shared<ZalogantData>> Roster() { return DataCr::instance->InstDataKlas->DictMyZaloganci; }

// Sets the number from the roster's size instead of adding or subtracting one, so calling it twice
// does no harm. It has to follow the change to the roster, or the old size is shown.
static void CountCitizens() {
    const Ref<ZasobyNaStatku>& stock = ZasobyNaStatku::instance;
    if (stock && stock->MyResoOnShip) stock->MyResoOnShip->SetItems(Zasoby::Citizens, static_cast<int>(Roster().size()));
}

void ZalogaManager::OnCreate() {
    instance = this;
    // Kept in a static, because WorkroomOf has no manager to ask for its jobs.
    if (!jobs.empty()) firstJob = jobs.front().room;
    CrewConversation::ResetStatics();
}

void ZalogaManager::OnEnable() { Actions::BeforeSaveZmienne.Add(this, &ZalogaManager::ZapiszDaneOZalodze); }
void ZalogaManager::OnDisable() { Actions::BeforeSaveZmienne.Remove(this, &ZalogaManager::ZapiszDaneOZalodze); }

// Names are the outer loop, so his own room wins wherever it stands in the list, and the first
// job's room is tried after the whole ship was searched. If neither is found, the first room
// aboard has to do; null means the ship has no rooms. The list of jobs must not be empty here,
// since its front is read at once.
Ref<Room> ZalogaManager::WorkplaceOf(const ZalogantData& data) const {
    for (const std::string& name : {data.GdziePracuje, jobs.front().room}) {
        for (const Ref<Room>& room : SO_ShipRooms->AllRoomsStatku) {
            Ref<RoomInfo> info = room->object->Get<RoomInfo>();
            if (info && info->NameRoom == name) return room;
        }
    }
    return SO_ShipRooms->AllRoomsStatku.empty() ? nullptr : SO_ShipRooms->AllRoomsStatku.front();
}

std::string ZalogaManager::WorkroomOf(const ZalogantData& data) {
    const Ref<OB_ObiektyZespamowane> ship = Assets::Find<OB_ObiektyZespamowane>("Ship/Standing");
    // He is sent to the first job's room when his own isn't in the ship and that one is. If both
    // are missing, his own name comes back, so the caller may get a room that doesn't exist.
    const bool helpsOut = ship && !ship->CzyJestObiektOImieniu(data.GdziePracuje) && ship->CzyJestObiektOImieniu(firstJob);
    return helpsOut ? firstJob : data.GdziePracuje;
}

// Strikes out each job whose room is taken and draws from the rest. With jobs A, B and C, a crew
// member in A and one of the others in C, B is the result. When nothing is left the full list is
// used again, so rooms can be shared; an empty string means there are no jobs.
std::string ZalogaManager::WolnaPraca(const std::vector<Shared<ZalogantData>>& others) const {
    std::vector<Job> open = jobs;
    const auto without = [&open](const ZalogantData& member) { std::erase_if(open, [&member](const Job& job) { return job.room == member.GdziePracuje; }); };
    for (const auto& [name, member] : Roster()) without(*member);
    for (const Shared<ZalogantData>& member : others) without(*member);
    if (open.empty()) open = jobs;
    return open.empty() ? std::string() : Random::Of(open).room;
}

// --- Aboard

void ZalogaManager::SpamujZalogeNaStatku() {
    DataCr::instance->SaveBool("PierwszeSpamowanieZalogi", true);
    // The method is called by its name as text, so renaming it means changing this string too.
    CallLater("SpamujCalaZalge", 0.1f);
}

void ZalogaManager::SpamujCalaZalge() {
    for (const auto& [name, data] : Roster()) {
        // Whoever has a body is passed over, so this may run again without doubling anybody.
        if (!GetByZalogantData(data)) SpamujZaloganta(data);
    }
}

// Lines the crew up on both sides of the lander and gets their records ready for the ship. Even
// counts go right and odd ones left: +2, -2, +3.2, -3.2 and so on, each held one unit inside the
// hangar walls.
void ZalogaManager::StepOutOfLander(Vector3 lander, const Bounds& hangar) {
    constexpr float First = 2, Apart = 1.2f, Wall = 1;   // world units
    std::vector<Shared<ZalogantData>> crew;
    for (const auto& [name, data] : Roster()) crew.push_back(data);
    // The score is the weaker of energy and fullness, highest first. Energy 80 with hunger 70
    // gives 30, energy 50 with hunger 20 gives 50, so the second man stands ahead.
    std::ranges::sort(crew, std::greater(), [](const Shared<ZalogantData>& one) { return std::min(one->Energia, 100 - one->Glod); });   // the first one fills the lander, the others may rest
    int count = 0;
    for (const Shared<ZalogantData>& data : crew) {
        const float aside = First + Apart * static_cast<float>(count / 2);
        const float x = lander.x + (count++ % 2 == 0 ? aside : -aside);
        // Has to be set before he is spawned below, as SpamujZaloganta reads his place from the
        // record.
        data->SetPozycja({std::clamp(x, hangar.Min().x + Wall, hangar.Max().x - Wall), hangar.Min().y + CharacterAnimationController::FeetBelow, 0});
        data->BhKtoryWykonuje = "StanPracuje_";   // whoever slept when they left has long been awake
        for (Zasoby::ItemType held : *data->ListaRzeczyKtoreNiosa) ZasobyNaStatku::Przechowaj(held, 1);   // his hands are free
        // Emptied once the goods are in the stores, or the next return would store the same things
        // again.
        data->ListaRzeczyKtoreNiosa->clear();
        if (!GetByZalogantData(data)) SpamujZaloganta(data);
    }
    if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->OdpalZrzucanie();   // it is wanted elsewhere
}

// Turns a record into a body aboard. The job comes first, because the fallback place is looked up
// through the workplace; then the place is settled, the copy dressed and linked to its record, and
// at last switched on and listed.
Ref<ObslugaZachowania> ZalogaManager::SpamujZaloganta(Shared<ZalogantData> data) {
    if (data->GdziePracuje.empty()) data->GdziePracuje = WolnaPraca();
    Vector3 place = data->Pozycja();
    // Somebody who was never placed, or whose ship looked otherwise, is nowhere aboard.
    if (place == Vector3() || !SO_ShipRooms->RoomAt(place.XY())) {
        // The middle of his workplace, raised by FeetBelow so that his feet rather than his centre
        // meet the floor.
        Bounds room = WorkplaceOf(*data)->GetBounds();
        place = Vector3(room.center.x, room.Min().y + CharacterAnimationController::FeetBelow);
    }
    // Who is revived stands up where he lay.
    if (Ref<Room> room = SO_ShipRooms->RoomAt(place.XY())) place.y = std::max(place.y, room->GetBounds().Min().y + CharacterAnimationController::FeetBelow);

    // The copy stays switched off until look and record are in place, so whatever starts with it
    // finds them there.
    Ref<Object> member = CopyInactive(PrefabZalogant, object);
    member->name = data->Name.value_or("");
    member->SetPosition(place);
    WygladPostaci::ZadbajOWyglad(*data);
    WygladPostaci::WczytahWyglad(*member->GetBelow<Skeleton>(true), *data);
    Ref<ObslugaZachowania> host = member->Get<ObslugaZachowania>();
    host->ZalogantDataLoaded = data;
    member->SetActive(true);
    // From here on GetByZalogantData finds him and his position is written back before a save.
    Zespamowani.push_back(host);
    GameplayMilestones::Report(MilestoneKind::CrewChanged);
    return host;
}

std::vector<Ref<ObslugaZachowania>> ZalogaManager::SpamujPomocnikowNaPlanecie(const Ref<Object>& companion, Vector3 place) {
    std::vector<Ref<ObslugaZachowania>> came;
    for (const auto& [name, data] : Roster()) {
        // The injured below 1 stay behind, so the result can be shorter than the roster, or empty.
        if (data->Zdrowie >= 1) came.push_back(SpamujPomocnika(companion, data, place));
    }
    return came;
}

// Made like a member aboard, with two differences: he is given a weapon that knows its owner, and
// he isn't entered in Zespamowani. Position and task are thus not written back by
// ZapiszDaneOZalodze, and the caller has to switch him on and keep hold of him.
Ref<ObslugaZachowania> ZalogaManager::SpamujPomocnika(const Ref<Object>& companion, const Shared<ZalogantData>& data, Vector3 place) {
    Ref<Object> member = CopyInactive(companion);
    member->name = data->Name.value_or("");
    member->SetPosition(place);
    WygladPostaci::ZadbajOWyglad(*data);
    WygladPostaci::WczytahWyglad(*member->GetBelow<Skeleton>(true), *data);
    member->Get<PlayerWeapon>()->Strzelec = data;
    Ref<ObslugaZachowania> host = member->Get<ObslugaZachowania>();
    host->ZalogantDataLoaded = data;
    return host;
}

Ref<ObslugaZachowania> ZalogaManager::GetByZalogantData(const Shared<ZalogantData>& data) const {
    for (const Ref<ObslugaZachowania>& one : Zespamowani) {
        // Compares the record itself, not the name: an equal copy of the data would not match.
        // Entries whose body is gone are skipped.
        if (one && one->ZalogantDataLoaded == data) return one;
    }
    return nullptr;
}

void ZalogaManager::UsunCalaZespZaloge() {
    // The list is emptied before the first body goes, so nobody who looks at it meanwhile meets
    // one that is on its way out.
    for (const Ref<ObslugaZachowania>& one : std::exchange(Zespamowani, {})) {
        if (one) Destroy(Ref<Object>(one->object));
    }
}

// Makes death final. TryReviveCrew and DodajZycieZalogantom take names off the list of the dead,
// so whoever was saved in time is not removed here.
void ZalogaManager::UsuwamUmarlychZalogantow() {
    PlayerData& saved = *DataCr::instance->InstDataKlas;
    for (const std::string& name : saved.DeathZaloganci) saved.DictMyZaloganci->Remove(name);
    saved.DeathZaloganci->clear();
    CountCitizens();
}

Ref<ObslugaZachowania> ZalogaManager::ZrobWynalazce() {
    for (const Ref<ObslugaZachowania>& one : Zespamowani) {
        if (!one || one->ZalogantDataLoaded->JakaJednostkaJestem != ZalogantData::RodzajJednostki::Pomocnik) continue;
        one->BadzWynalazca();
        return one;
    }
    return nullptr;
}

// Takes body, list entry and roster entry together, then corrects the count and saves at once. The
// search goes through those aboard, so a name without a body changes nothing, even if it is in the
// roster.
void ZalogaManager::UsunZalgantaNaPlanecie(const std::string& name) {
    auto found = std::ranges::find_if(Zespamowani, [&name](const Ref<ObslugaZachowania>& one) { return one && one->ZalogantDataLoaded->Name == name; });
    if (found == Zespamowani.end()) return;
    const std::string his = name;   // it may be his own
    Destroy(Ref<Object>((*found)->object));
    Zespamowani.erase(found);
    Roster()->Remove(his);
    CountCitizens();
    DataCr::instance->SaveZmienne(true);
}

void ZalogaManager::DeleteZalogant() {
    if (!Zespamowani.empty() && Zespamowani.back()) UsunZalgantaNaPlanecie(Zespamowani.back()->ZalogantDataLoaded->Name.value_or(""));
}

void ZalogaManager::UsunZaloganta(const Ref<ObslugaZachowania>& member) {
    if (!member) return;
    std::erase(Zespamowani, member);
    // The name is read from the body's record, so this must come before the body is destroyed. The
    // roster is left alone.
    if (const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance) place->UsunLudka(member->ZalogantDataLoaded->Name.value_or(""));
    Destroy(Ref<Object>(member->object));
}

void ZalogaManager::UsuwamZEspamowaneZalogantowIKasuje() {
    // Walks a copy, because each call erases an entry from Zespamowani and would upset a loop over
    // the list itself.
    for (const Ref<ObslugaZachowania>& one : std::vector(Zespamowani)) {
        if (one) UsunZalgantaNaPlanecie(one->ZalogantDataLoaded->Name.value_or(""));
    }
}

void ZalogaManager::EvrybodyHappy() {
    for (const Ref<ObslugaZachowania>& one : Zespamowani) {
        if (!one) continue;
        one->Say(one->SoundVerryHappy);
        one->AddMoraleZOpoznieniem(5, 3);
    }
}

void ZalogaManager::DodajZycieZalogantom() {
    for (const auto& [name, data] : Roster()) data->Zdrowie = data->MaxZdrowie;
    // Without this, UsuwamUmarlychZalogantow would still strike out members who have just been
    // healed.
    DataCr::instance->InstDataKlas->DeathZaloganci->clear();
}

// --- The dead

bool ZalogaManager::CanReviveCrew(const std::string& name) {
    if (!DataCr::instance) return false;
    const Shared<ZalogantData>* data = Roster()->Find(name);
    // A name already struck from the roster finds no record, so reviving has to come before
    // UsuwamUmarlychZalogantow.
    return data && (*data)->Zdrowie <= 0;
}

// Everything that can refuse comes before the first change, so a false result leaves stores and
// crew as they were. After that the old body and corpse are cleared away, the record is made
// healthy, and a new body is spawned from it.
bool ZalogaManager::TryReviveCrew(const std::string& name, bool spendLifeShot) {
    if (!CanReviveCrew(name) || !MyShip_Manager::instance) return false;
    if (spendLifeShot) {
        if (!ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::LifeShot, CrewReviveCost)) {
            ZasobyNaStatku::PlayRefused();
            GameMenager::instance->BrakujeKasu(Zasoby::LifeShot, CrewReviveCost);
            return false;
        }
        ZasobyNaStatku::instance->PobierzZasoby(Zasoby::LifeShot, CrewReviveCost);
    }
    Shared<ZalogantData> data = Roster()->At(name);
    if (Ref<ObslugaZachowania> body = GetByZalogantData(data)) {
        // Read from the body before it goes. The entry is erased as well, so that the record has
        // one body in the list after SpamujZaloganta.
        data->SetPozycja(body->object->Position());
        Destroy(Ref<Object>(body->object));
        std::erase(Zespamowani, body);
    }
    if (const Ref<MyShipPage>& page = MyShipPage::instance; page && page->ZwlokiZabitychPomocnikow.contains(name)) {
        Ref<Object> corpse = page->ZwlokiZabitychPomocnikow[name];   // he gets up where he fell
        // The corpse counts if it is still marked as his and switched on; otherwise the place
        // already in the record stands. The entry is dropped in either case.
        if (Ref<ZwlokiAnim> his = corpse ? corpse->Get<ZwlokiAnim>() : nullptr; his && his->IsCrewCorpse(name) && corpse->ActiveSelf()) {
            constexpr float Space = -400;
            Vector3 place = corpse->Position();
            // A corpse far below the ship is brought back to height 0: y = -450 becomes 0, while y
            // = -30 stays.
            data->SetPozycja({place.x, place.y < Space ? 0 : place.y, place.z});
            GiveBackOrDestroy(corpse);
        }
        page->ZwlokiZabitychPomocnikow.erase(name);
    }
    data->Zdrowie = data->MaxZdrowie;
    data->Morale = data->Energia = 100;
    data->Glod = 0;
    // Off the list of the dead before the save, or the next clearing would remove a living man.
    std::erase(*DataCr::instance->InstDataKlas->DeathZaloganci, name);
    SpamujZaloganta(data);
    DataCr::instance->SaveZmienne(true);
    if (spendLifeShot) ZasobyNaStatku::PlayPaid();
    // Raised last, so listeners find him aboard, healthy and saved.
    CrewRevived.Raise(name);
    Actions::SprawdzNaCoMnieStac.Raise();
    return true;
}

// --- New members

std::string ZalogaManager::TworzeImieZaglanta() {
    std::string name;
    do {
        // Size and random number are joined without a gap, so different pairs can give the same
        // name: 12 members and 345, or 1 member and 2345, both make "Johny 12345". Hence the check
        // against the roster.
        name = "Johny " + std::to_string(Roster().size()) + std::to_string(Random::Range(0, 100000));
    } while (Roster()->Contains(name));
    return name;
}

Shared<ZalogantData> ZalogaManager::NewZalogantInicjacja() {
    Shared<ZalogantData> data = New;
    // Taken from the present size: with three in the roster he gets 3. Two made before either is
    // entered get the same Index.
    data->Index = static_cast<int>(Roster().size());
    data->Name = TworzeImieZaglanta();
    data->BhKtoryWykonuje = "StanPracuje_";
    data->Morale = 80;
    data->PrzeliczWlasciwosciNaPodstawieLevelUp(1);
    return data;
}

// The record goes in under its name first, and the count follows, since it reads the roster.
Shared<ZalogantData> ZalogaManager::TrzoeNowegoZaloganta() {
    Shared<ZalogantData> data = NewZalogantInicjacja();
    DataCr::instance->SaveDabeOLudku(*data->Name, data);
    CountCitizens();
    return data;
}

Ref<ObslugaZachowania> ZalogaManager::TworzeZalogantaZKomory(Vector3 place, const Shared<ZalogantData>& data) {
    // The record may have been made a while ago and its name given away since. He is renamed
    // before being filed, as the roster is keyed by name.
    if (Roster()->Contains(data->Name.value_or(""))) data->Name = TworzeImieZaglanta();
    data->SetPozycja(place);
    DataCr::instance->SaveDabeOLudku(*data->Name, data);
    CountCitizens();
    return SpamujZaloganta(data);
}

// Runs before the save's variables are written. The body knows best where he is and what he does,
// so both are copied into the record; the task is stored as a name, which is what StepOutOfLander
// and NewZalogantInicjacja write there too.
void ZalogaManager::ZapiszDaneOZalodze() {
    for (const Ref<ObslugaZachowania>& one : Zespamowani) {
        if (!one || !one->obecnyStan) continue;   // gone, or only just coming to life
        one->ZalogantDataLoaded->SetPozycja(one->object->Position());
        one->ZalogantDataLoaded->BhKtoryWykonuje = one->ManagerZadanSO->NameZadaniaPoBH(one->BehaviorTreeSkr->Tree());
        DataCr::instance->SaveDabeOLudku(*one->ZalogantDataLoaded->Name, one->ZalogantDataLoaded);
    }
}
