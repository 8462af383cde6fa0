#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/data/Set.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/interiors/ConnectionPoint.h"

class BoxLife;
class EdytorMyShip;
class EfektRozw;
class FeedbackPlayer;
class Grid;
class Room;
class ShipHazardScheduler;
class Tile;
class Tilemap;

// Builds the ship: puts rooms on its grid, door to door, takes them away and moves them. After each change it derives
// doors, passages, the way out and the shape of floors from where the rooms stand. EdytorMyShip saves and loads it.
class MyShip_Spamer : public Component {
public:
    using Direction = ConnectionPoint::ConnectionDirection;

    Ref<Room> ExitRoomPrefab;              // template: the way out of a ship whose player built none
    Ref<Room> ExitRoomZesp;                // it, while it stands; in no list
    Ref<Grid> Grid_Mapa;                   // rooms stand on it and below it
    Ref<Tilemap> Tilemap_Mapa;             // a tile in every cell that a room covers
    Ref<Tile> TestDoZamalowania;           // that tile
    std::vector<Ref<Room>> ListaZespRooms; // the rooms, in the order in which they were placed
    Ref<Object> ButtonDoklejania;          // template of the plus button; carries Iko_Plus_PartStatek
    Ref<EdytorMyShip> EdytorMyShipSkr;
    Ref<EfektRozw> PartNaNewBud, PartBigCenter;   // bursts at each wall of a new room, then in its middle
    Ref<FeedbackPlayer> NaNowyBud;

    // --- Building. The buttons call back the two NaClick… below.
    void SprawdzCzyMogeZespamowac(const Ref<Room>& WybranyPrefab, const Ref<Room>& RoomZeSceny);   // plus buttons around one room
    void NaClickButton(const Ref<Room>& roomNaScenie, const Ref<ConnectionPoint>& wybranyDorrNaScenie, const Ref<Room>& roomPrefab,
                       const Ref<ConnectionPoint>& wybranyDorrWprefabie);                          // builds the room there and saves
    void UsunButtonyBudowania();
    const std::vector<Ref<Object>>& Buttons() const { return ButoonyZespamowane; }

    // --- Moving: offers every new place; false when there is none
    bool CzyMoznaPrzesunacPokoj(const Ref<Room>& roomToMove);
    bool RozpocznijPrzesuwanie(const Ref<Room>& roomToMove);
    void NaClickMoveButton(const Ref<Room>& roomToMove, const Ref<Room>& roomNaScenie, const Ref<ConnectionPoint>& wybranyDorrNaScenie,
                           const Ref<ConnectionPoint>& wybranyDorrWPrzesuwanymPokoju);
    void AnulujPrzesuwanie();              // takes back every offer, those for building too

    // --- Removing
    bool CzyChronionaOstatniaKomoraHibernacyjna(const Ref<Room>& room) const;
    bool CzyMoznaUsunacPokoj(const Ref<Room>& roomToRemove);
    bool UsunPokoj(const Ref<Room>& roomDoUsuniecia, bool zapiszPoUsunieciu);      // false: it may not go
    void UsunPoChamkuBezSprawdzaniaCzyTrzebaZespamowacDrzwi(const Ref<Room>& roomDoUsuniecia);   // blown apart: openings stay

    // --- The passes after a change, in the order in which they belong
    Ref<Room> SpamujPokoj(Vector3 Poz, const Ref<Object>& Prefab, const std::string& persistentId);   // a new one takes a new name
    void OsadzWszsytkieZespamowanePokoje();
    void ZespamujDrzwiJesliPotrzeba();
    void UpdatePAthfinding();
    void SpamujExitRoom();                 // the repaired ship of the opening gets its way out
    void SprawdzamCzyNieTrzebaZasklepicGdziesOtworuPoDrzwiach();   // openings that lead nowhere are closed
    void ZapiszToCoJestObecnieNaScenie();  // finds the rooms that stand in the scene

    // --- Floors shared by two rooms (SharedFloorCollision)
    void OdswiezKolizjeWspolnejPodlogi();                            // all, now
    void OdswiezKolizjeWspolnejPodlogi(const Ref<BoxLife>& changed); // around this wall, at the end of the frame
    void ZaplanujOdswiezenieKolizjiWspolnejPodlogi();                // all, in the next frame
    void UpdatInfoS();

    // The ship and so many cells around it; empty without rooms.
    Bounds GetTilemapBoundsWithMargin(int margin) const;
};
