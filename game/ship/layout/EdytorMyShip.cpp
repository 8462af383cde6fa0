/*
 * Turns the rooms in the scene into a list of entries and such a list back into rooms. A load
 * clears the shared registers, picks a list, hands each entry to Build, lets BringBack add the
 * needed kinds, and then has MyShip_Spamer settle rooms, doors and paths before the event goes
 * out. A save walks ListaZespRooms the other way and appends keptAside, so an entry that Build
 * refused goes back into the record. Names tie it together: they mark duplicates and are the keys
 * of exitDirections.
 */
#include "game/ship/layout/EdytorMyShip.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Guid.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/interiors/Room.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/save/DataCr.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/SpaceShip_Data.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(EdytorMyShip, BazaPrefabowCzesciStatku, OB_obiektyNaStart, OB_obiektyNaStartTutorial, OB_ToCoNaScenie, MyShipSpamer, Nazwa, EventNaZespStatek,
         ShipRoomsSO, Restart, Edytor_Zapisz_DoSO_NaStart, Edytor_Zapisz_DoSO_NaStartTutorial)

// --- Saving ----------------------------------------------------------------------------------------------------------------

void EdytorMyShip::ZapiszToCoJestNaScenie() {
    OB_ToCoNaScenie->ClearAllSO();
    // The old record is held until the end, because the directions of entries in keptAside exist
    // nowhere else: no room stands for them that could be asked.
    Shared<SpaceShip_Data> before = SpaceShipData;
    SpaceShipData = Shared<SpaceShip_Data>::New(OB_ToCoNaScenie->ComposeObiekty);
    for (const Ref<Room>& room : MyShipSpamer->ListaZespRooms) {
        const ObiektZapisywalny& saved = *room->object->Get<ObiektZapisywalny>();
        // A name is stored once. A second room under the same name is passed over together with
        // its exit direction, which is why Build gives such a room a new name beforehand.
        if (OB_ToCoNaScenie->SprawdzCZyJuzTakiJest(saved.Nazwa)) continue;
        OB_ToCoNaScenie->AddObiekt(saved.Nazwa, saved.NazwaPrefabu, room->object->Position(), room->object->Rotation(), room->object->LocalScale());
        Ref<BuildableShipExit> exit = BuildableShipExit::Of(room);
        if (exit && exit->ExternalConnectionPoint()) SpaceShipData->exitDirections[saved.Nazwa] = exit->ExternalConnectionPoint()->connectionDirection;
    }
    // What waits goes behind the rooms that stand. The next load tries these entries again after
    // them, so they can't take a place from a room that has one now.
    for (const Entry& entry : keptAside) {
        SpaceShipData->obiektyZespamowane->push_back(entry);
        const auto* direction = before && before->exitDirections ? before->exitDirections->Find(entry->Name) : nullptr;
        if (direction) SpaceShipData->exitDirections[entry->Name] = *direction;
    }
    ZapiszNaDysku();
}

void EdytorMyShip::ZapiszNaDysku() {
    // Without DataCr the record still lives in SpaceShipData, but nothing is written.
    if (!DataCr::instance) return;   // a scene on its own
    DataCr::instance->SaveSpaceShipData(Nazwa, SpaceShipData);
    DataCr::instance->SaveZmienne(true);
}

void EdytorMyShip::Restart() {
    OB_ToCoNaScenie->ClearAllSO();
    if (!DataCr::instance) return;
    DataCr::instance->UsunSpaceShipData(Nazwa);
    DataCr::instance->SaveZmienne(true);
}

// --- Loading ---------------------------------------------------------------------------------------------------------------

// A copy, without what is no entry at all.
static std::vector<Shared<ComposeObiekt>> EntriesOf(const List<Shared<ComposeObiekt>>& list) {
    // Only the vector is new. Its entries are the same objects as in the source list, so whoever
    // wants to change one must copy it first, as BringBack does. A null list gives an empty
    // vector.
    std::vector<Shared<ComposeObiekt>> entries;
    if (list) std::ranges::copy_if(*list, std::back_inserter(entries), [](const Shared<ComposeObiekt>& entry) { return entry != nullptr; });
    return entries;
}

void EdytorMyShip::LoadAllZRzeczZ_OB_ObiektyZesp(bool UzyjTegoNaTutorial) {
    // All four resets come before the first Build: it looks for duplicates among the registered
    // names and appends to keptAside, so leftovers would rename rooms without need and save
    // waiting entries twice.
    OB_ToCoNaScenie->ClearAllSO();
    ShipRoomsSO->ResetKasujWszystko();
    ShipRoomsSO->Kokpit = nullptr;
    keptAside.clear();
    MyShip_Spamer& builder = *MyShipSpamer;
    builder.BezWyjscia = UzyjTegoNaTutorial;
    const Ref<DataCr>& data = DataCr::instance;
    if (data && data->CzyJestSpaceShipData(Nazwa)) SpaceShipData = data->LoadSpaceShipData(Nazwa);
    else Log::Message("Nie ma takiego statku");
    // Read even if there is a saved ship, because it is the way out below when none of the saved
    // entries can stand.
    std::vector<Entry> start = EntriesOf(OB_obiektyNaStart->ComposeObiekty);
    if (!SpaceShipData) SpaceShipData = Shared<SpaceShip_Data>::New(List<Entry>::New(start));

    std::vector<Entry> entries = EntriesOf(UzyjTegoNaTutorial ? OB_obiektyNaStartTutorial->ComposeObiekty : SpaceShipData->obiektyZespamowane);
    for (const Entry& entry : entries) Build(entry);
    // Asks for rooms, not for entries: a list whose entries were all refused counts as no ship as
    // well. Those entries stay in keptAside.
    if (builder.ListaZespRooms.empty()) {
        for (const Entry& entry : start) Build(entry);
    }
    // One after another, since each looks for a door among the rooms that stand by then: a Magazyn
    // can join the Hangar that was added a step before.
    for (const char* needed : {"Hangar", "Magazyn", "Kokpit"}) BringBack(needed);
    // With no room at all the event isn't raised, so its listeners don't take an empty ship for a
    // complete one.
    if (builder.ListaZespRooms.empty()) return;

    // Directions come back before the rooms are settled and get their doors. The ship of the
    // tutorial has none here, as its entries don't come from SpaceShipData. A room that Build
    // renamed finds nothing under its new name and keeps the direction it has.
    if (!UzyjTegoNaTutorial && SpaceShipData->exitDirections) {
        for (const Ref<Room>& room : builder.ListaZespRooms) {
            Ref<BuildableShipExit> exit = BuildableShipExit::Of(room);
            const auto* direction = exit ? SpaceShipData->exitDirections->Find(room->object->Get<ObiektZapisywalny>()->Nazwa) : nullptr;
            if (direction) exit->PrzywrocKierunekWyjscia(*direction);
        }
    }
    builder.OsadzWszsytkieZespamowanePokoje();
    builder.ZespamujDrzwiJesliPotrzeba();
    builder.UpdatePAthfinding();
    Bounds ship = builder.GetTilemapBoundsWithMargin(5);
    Log::Message("Zespamowano " + std::to_string(ship.Size().x) + " x " + std::to_string(ship.Size().y));
    EventNaZespStatek();
}

void EdytorMyShip::Build(const Entry& entry) {
    constexpr float Farthest = 10000;
    MyShip_Spamer& builder = *MyShipSpamer;
    // An unknown template, or one without a Room, leaves room null. Then known is false, and the
    // || below stops before IsFree would use it.
    Ref<Object> prefab = BazaPrefabowCzesciStatku->GetPrefab(entry->PrefabName);
    Ref<Room> room = prefab ? prefab->Get<Room>() : nullptr;
    Vector3 place = entry->Position();
    // Has to be asked before the place is turned into a cell: cells are whole numbers, and in C++
    // converting a float that doesn't fit into an int is undefined.
    bool known = room && std::fabs(place.x) < Farthest && std::fabs(place.y) < Farthest;   // false for what is no number, too
    // Saved places may lie a hair below their corner. With cells one unit wide, 2.9999 would fall
    // into cell 2; the added 0.01 makes it 3.0099, so cell 3, and the room goes back to exactly 3.
    if (known) place = builder.Grid_Mapa->CellToWorld(builder.Grid_Mapa->WorldToCell({place.x + 0.01f, place.y + 0.01f, 0}));
    if (!known || !builder.IsFree(*room, place)) {
        Log::Warning("This room can't stand in the ship and waits: " + entry->Name + " (" + entry->PrefabName + ")");
        // The entry waits as it was saved, with its own name and place and not the snapped one, so
        // that nothing of it changes by loading and saving.
        keptAside.push_back(entry);
        return;
    }
    std::string name = entry->Name;
    // Two entries under one name both become rooms; the later one gets its prefab's name and a
    // Guid.
    if (OB_ToCoNaScenie->SprawdzCZyJuzTakiJest(name)) name = entry->PrefabName + "_" + Guid::New();
    Ref<Room> made = builder.SpamujPokoj(place, prefab, name);
    builder.OsadzRoom(*made);
    OB_ToCoNaScenie->AddObiekt(made->object->Get<ObiektZapisywalny>()->Nazwa, entry->PrefabName, place, entry->Rotation(), entry->Scale());
}

// No ship is without these: where it stood in a new ship, or where else there is a door for it.
void EdytorMyShip::BringBack(const std::string& prefabName) {
    MyShip_Spamer& builder = *MyShipSpamer;
    if (OB_ToCoNaScenie->CzyJestObiektOImieniu(prefabName)) return;
    std::vector<Entry> start = EntriesOf(OB_obiektyNaStart->ComposeObiekty);
    auto found = std::ranges::find(start, prefabName, [](const Entry& entry) { return entry->PrefabName; });
    Ref<Object> prefab = BazaPrefabowCzesciStatku->GetPrefab(prefabName);
    if (found == start.end() || !prefab) return;
    const char* missing = prefabName == "Hangar" ? "hangaru" : prefabName == "Magazyn" ? "magazynu" : "kokpitu";
    Log::Message("Nie ma " + std::string(missing) + ", dodaje go z obiektow na start");
    Ref<Room> room = prefab->Get<Room>();
    // A real copy: SetPosition below would otherwise move the entry in the ship of a new game
    // itself.
    Entry entry = Entry::New(**found);
    bool joined = false;
    for (const Ref<Room>& other : builder.ListaZespRooms) {
        for (const Ref<ConnectionPoint>& its : other->ConnectionPoints) {
            for (const Ref<ConnectionPoint>& own : room->ConnectionPoints) {
                if (!its || !own || its->connectionDirection != ConnectionPoint::PobierzPrzeciwnyKierunek(own->connectionDirection)) continue;
                // The old place counts as joined if it is the very corner that PlaceFor gives for
                // some pair of doors that face each other.
                joined |= builder.PlaceFor(its, own) == entry->Position();
            }
        }
    }
    if (!joined || !builder.IsFree(*room, entry->Position())) {
        for (const Ref<Room>& other : builder.ListaZespRooms) {
            for (const Ref<ConnectionPoint>& its : other->ConnectionPoints) {
                // Takes the first door that fits, in the order of rooms and their doors, and looks
                // for no better one.
                Ref<ConnectionPoint> own = its ? builder.ZnajdzNajlepiejDopasowanyPunkt(other, its, room) : nullptr;
                if (!own) continue;
                entry->SetPosition(builder.PlaceFor(its, own));
                return Build(entry);
            }
        }
    }
    // Reached if the old place is good, or if no door fits anywhere. In the second case, as in a
    // ship still without rooms, Build tries the old place all the same and puts the entry aside if
    // it is taken.
    Build(entry);
}

// --- Building --------------------------------------------------------------------------------------------------------------

int EdytorMyShip::GetIndexFromName(const std::string& Name) const {
    const std::vector<PrefabComposition>& prefabs = BazaPrefabowCzesciStatku->Prefabs;
    auto found = std::ranges::find(prefabs, Name, &PrefabComposition::Nazwa);
    if (found != prefabs.end()) return static_cast<int>(found - prefabs.begin());
    Log::Error("Nie znaleziono prefabu o nazwie: " + Name);
    // Can be handed straight on: WlaczEdytorDoklejaniaDanegoPokoju returns at once for an index
    // out of range.
    return -1;
}

void EdytorMyShip::WlaczEdytorDoklejaniaDanegoPokoju(int Index) {
    const std::vector<PrefabComposition>& prefabs = BazaPrefabowCzesciStatku->Prefabs;
    if (Index < 0 || Index >= static_cast<int>(prefabs.size())) return;
    // The offers below depend on the cells that are taken, so the ship is settled first.
    MyShipSpamer->OsadzWszsytkieZespamowanePokoje();
    Ref<Room> room = prefabs[static_cast<size_t>(Index)].Prefab->Get<Room>();
    for (const Ref<Room>& onShip : MyShipSpamer->ListaZespRooms) MyShipSpamer->SprawdzCzyMogeZespamowac(room, onShip);
}

void EdytorMyShip::Edytor_Zapisz_DoSO_NaStart() { WriteTo(*OB_obiektyNaStart); }
void EdytorMyShip::Edytor_Zapisz_DoSO_NaStartTutorial() { WriteTo(*OB_obiektyNaStartTutorial); }

void EdytorMyShip::WriteTo(OB_ObiektyZespamowane& target) {
    target.ClearAllSO();
    MyShipSpamer->ZapiszToCoJestObecnieNaScenie();
    for (const Ref<Room>& room : MyShipSpamer->ListaZespRooms) {
        Ref<ObiektZapisywalny> saved = room->object->Get<ObiektZapisywalny>();
        // Before Nazwa is read, as the entry is stored under it.
        saved->UstawNazweNaScenie();
        target.AddObiekt(saved->Nazwa, saved->NazwaPrefabu, room->object->Position(), room->object->Rotation(), room->object->LocalScale());
    }
    // The list was gathered for this pass alone. Loading asks whether it is empty to decide on the
    // ship of a new game, so it isn't left filled.
    MyShipSpamer->ListaZespRooms.clear();
}
