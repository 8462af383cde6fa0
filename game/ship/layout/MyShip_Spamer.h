#pragma once

#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/interiors/ConnectionPoint.h"
#include "game/ship/layout/TilemapConnectivityChecker.h"

class BoxLife;
class BuildableShipExit;
class EdytorMyShip;
class EfektRozw;
class FeedbackPlayer;
class Grid;
class Iko_Plus_PartStatek;
class Room;
class ShipHazardScheduler;
class Tile;
class Tilemap;

// Builds the ship: puts rooms on its grid, door to door, takes them away and moves them. After each change it derives
// doors, passages, the way out and the shape of floors from where the rooms stand. EdytorMyShip saves and loads it.
//   MyShip_Spamer.cpp          rooms and their cells, where a new one fits, building it
//   MyShip_SpamerDoors.cpp     doors, passages, the way out
//   MyShip_SpamerMoves.cpp     moving and removing
//   MyShip_SpamerOutline.cpp   walls left over where rooms meet, bounds, refreshes
class MyShip_Spamer : public Component {
public:
    using Direction = ConnectionPoint::ConnectionDirection;
    using Point = Ref<ConnectionPoint>;

    Ref<Room> ExitRoomPrefab;              // template: the way out of a ship whose player built none
    Ref<Room> ExitRoomZesp;                // it, while it stands; in no list
    bool BezWyjscia = false;               // the ship of the opening has none until it is repaired
    Ref<Grid> Grid_Mapa;                   // rooms stand on it and below it
    Ref<Tilemap> Tilemap_Mapa;             // a tile in every cell that a room covers
    Ref<Tile> TestDoZamalowania;           // that tile
    std::vector<Ref<Room>> ListaZespRooms; // the rooms, in the order in which they were placed
    Ref<Object> ButtonDoklejania;          // template of the plus button; carries Iko_Plus_PartStatek
    Ref<EdytorMyShip> EdytorMyShipSkr;
    Ref<EfektRozw> PartNaNewBud, PartBigCenter;   // bursts at each wall of a new room, then in its middle
    Ref<FeedbackPlayer> NaNowyBud;
    Ref<EfektRozw> EfektRozPokoju, EfektRozwSciany;   // a room blows up, and a wall of it

    // --- Building
    void SprawdzCzyMogeZespamowac(const Ref<Room>& WybranyPrefab, const Ref<Room>& RoomZeSceny);   // offers: plus buttons around one room
    void NaClickButton(const Ref<Room>& roomNaScenie, const Point& wybranyDorrNaScenie, const Ref<Room>& roomPrefab,
                       const Point& wybranyDorrWprefabie);   // one was pressed: the room is built there, paid and saved
    void UsunButtonyBudowania();
    const std::vector<Ref<Object>>& Buttons() const { return ButoonyZespamowane; }
    void SpreadButtons(float width);   // those that would touch make way for each other, a little
    // May a room, or a template, stand with this point of its own on that point of the ship?
    bool CzyDaSieZespamowacWtymMiejscu(const Point& Drzwi, const Point& PotencjalneDrzwiPrefaba, const Ref<Room>& WybranyRoomPref) const;
    // Its best point for that; none: it doesn't fit there.
    Point ZnajdzNajlepiejDopasowanyPunkt(const Ref<Room>& roomNaScenie, const Point& punktNaScenie, const Ref<Room>& roomDoDostawienia) const;
    Vector3 PlaceFor(const Point& onShip, const Point& ofRoom) const;   // where the room then stands

    // --- Moving: offers every new place; false when there is none
    bool CzyMoznaPrzesunacPokoj(const Ref<Room>& roomToMove);
    bool RozpocznijPrzesuwanie(const Ref<Room>& roomToMove);
    void NaClickMoveButton(const Ref<Room>& roomToMove, const Ref<Room>& roomNaScenie, const Point& wybranyDorrNaScenie,
                           const Point& wybranyDorrWPrzesuwanymPokoju);
    bool Moves() const { return _roomBeingMoved.Alive(); }   // he looks for another place for a room
    void AnulujPrzesuwanie();              // takes back every offer, those for building too

    // --- Removing
    bool CzyChronionaOstatniaKomoraHibernacyjna(const Ref<Room>& room) const;
    bool CzyMoznaUsunacPokoj(const Ref<Room>& roomToRemove);
    bool UsunPokoj(const Ref<Room>& roomDoUsuniecia, bool zapiszPoUsunieciu);   // false: it may not go
    void UsunPoChamkuBezSprawdzaniaCzyTrzebaZespamowacDrzwi(const Ref<Room>& roomDoUsuniecia);   // blown apart: openings stay

    // --- Rooms and their cells
    Ref<Room> SpamujPokoj(Vector3 Poz, const Ref<Object>& Prefab, const std::string& persistentId);   // empty: a new name
    void OsadzRoom(const Room& room) { Mark(room, true); }
    void UsunRoomZTileMapStatku(const Room& room) { Mark(room, false); }
    bool IsFree(const Room& room, Vector3 place) const;   // no cell that it covers there is taken
    void Clean();
    void ZapiszToCoJestObecnieNaScenie();  // finds the rooms that stand in the scene

    // --- What follows a change, in this order
    void OsadzWszsytkieZespamowanePokoje();
    void ZespamujDrzwiJesliPotrzeba();
    void UpdatePAthfinding();              // exits and paths
    void LayPaths();                       // the grid on which the crew finds its way, around the ship as it stands
    void SpamujExitRoom();                 // the repaired ship of the opening gets its way out
    void SprawdzamCzyNieTrzebaZasklepicGdziesOtworuPoDrzwiach();   // closes openings that lead nowhere
    struct WayOut {
        Vector3 door, out;                 // its middle, and the direction in which it leads into space
        bool aboard = false;               // who asks is on this side of it
    };
    std::optional<WayOut> DoorOfTheHull(Vector2 from) const;   // the nearest one

    // --- Floors shared by two rooms, see SharedFloorCollision
    void OdswiezKolizjeWspolnejPodlogi();                            // all, now
    void OdswiezKolizjeWspolnejPodlogi(const Ref<BoxLife>& changed); // around this wall, at the end of the frame
    void ZaplanujOdswiezenieKolizjiWspolnejPodlogi();                // all, in the next frame
    void UpdatInfoS();

    // The ship and so many cells around it; empty without rooms.
    Bounds GetTilemapBoundsWithMargin(int margin) const;

    void OnCreate();
    void LateUpdate();
    void OnEnable();
    void OnDisable();

private:
    struct PodsumowanieKaflaObrysu {       // of one cell with a floor or a wall
        Ref<Room> PierwszyPokoj;
        bool NalezyDoWieluPokoi = false;   // several rooms have one there
        bool MaPokojBezDrzwi = false;      // one of them has no doors
    };
    struct UsunietyKafelObrysu {
        Ref<::Tilemap> Tilemap;
        Cell Komorka;
        Ref<Tile> Kafel;
    };
    struct Fit {                           // the cells that a room would cover
        Cell low, high;                    // both belong to it
        Vector3 origin;
        bool Covers(Cell cell) const { return cell.x >= low.x && cell.y >= low.y && cell.x <= high.x && cell.y <= high.y; }
    };

    // Building
    void Mark(const Room& room, bool taken);
    void StandGunsOnTheRoof();
    void FixTheOnlyOnes();
    Fit FitAt(const Room& room, Vector3 origin) const;
    float PobierzWzglednaPozycjeNaScianie(const Room& room, const ConnectionPoint& point) const;   // 0 to 1 along its wall
    Cell PobierzKomorkeZaWyjsciem(Vector3 connectionWorldPosition, Direction direction) const;
    bool CzyPokojZajmieStrefeWyjscia(const Fit& fit) const;
    bool CzyPokojPolaczySieZWyjsciem(const Room& room, Vector3 origin) const;
    static bool MeetsAt(const Room& room, Vector3 origin, const Room& other);   // door to door
    bool CzyWyjscieMaJednoPolaczenie(const Room& room, Vector3 origin) const;
    Ref<Iko_Plus_PartStatek> MakeButton(const Point& at);   // none: an earlier one lies there
    Routine EfektOsadzenia(Ref<Room> room, float Delley, std::function<void()> NaKoniec);

    // Doors
    void Connect(const Point& first, const Point& second);
    void PutDoor(Room& room, const Point& point);
    static bool CzyPolaczenieDwochWyjsc(const Point& pierwszy, const Point& drugi);
    static void UsunDrzwiNaPolaczeniu(const Point& pierwszy, const Point& drugi);
    static void PolaczIstniejaceDrzwi(const Point& pierwszy, const Point& drugi);
    void ZnajdzKoniecStatkuIOsadzTamPokojExit();
    void UsunAutomatyczneWyjscie();

    // Moving and removing
    bool CzyWszystkieWyjsciaPozostanaPolaczoneZeStatkiem(const Ref<Room>& roomToRemove) const;
    bool StaysJoinedWith(const Ref<Room>& room, Vector3 place) const;   // nobody is cut off when it stands there
    void OdlaczPokojPrzedPrzesunieciem(const Ref<Room>& roomToMove);
    void TakeOff(const Ref<Room>& room);
    void PausePlants(const Ref<Room>& room, bool paused) const;
    Routine ZaznaczPrzyciskPrzesuwaniaWNastepnejKlatce(Ref<Object> przycisk);

    Routine MarkSpaceOutside();            // when the grid has been scanned

    // Left-over walls
    void UsunIzolowaneKafleNaLaczeniachPokoi();
    void PrzywrocUsunieteKafleObrysu();
    void DodajKafleObrysuPokoju(const Ref<Room>& room);
    void DodajKafleTilemapy(const Ref<Room>& room, const Ref<Tilemap>& tilemap);
    void DodajKafleRamPoziomychDrzwi(const Room& room);
    void UsunKafleObrysuPokoju(const Room& room);
    bool CzyKafelJestWewnatrzStatku(Cell komorka) const;
    Routine RefreshFloorsInNextFrame();

    std::vector<Ref<Object>> ButoonyZespamowane;
    Ref<Room> _roomBeingMoved;
    std::unordered_map<Cell, PodsumowanieKaflaObrysu> _kafleObrysu;
    std::unordered_set<Cell> _izolowaneKafleObrysu, _kafleRamPoziomychDrzwi;   // the second ones stay
    std::vector<UsunietyKafelObrysu> _usunieteKafleObrysu;
    bool odswiezenieKolizjiPodlogiZaplanowane = false;
    std::vector<Ref<BoxLife>> zmienioneSegmentyKolizji;
    TilemapConnectivityChecker connectivityChecker;
};
