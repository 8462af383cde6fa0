#pragma once

#include <string>
#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/Object.h"
#include "game/common/IUsun.h"
#include "game/ship/hazards/RoomHazardState.h"
#include "game/ship/plants/RoomPlantGrowthSettings.h"

class Grid;
class ObiektZapisywalny;
class Room;
class RoomHazards;
class RoomPlantGrowth;
class ShipHazardScheduler;
class ShipHazardSettings;
class ShipHazardView;
class SoundSource;
class ToCoNiose;

// A way from one room to the next one. Doors don't stop a fire.
struct HazardWay {
    Vector3 place;            // the door's
    Ref<RoomHazards> beyond;
};

// The fires and torn cables of one room, on the cells on which its plant grows: row 0 is the floor, the last one the ceiling.
// The ship's builder calls Initialize once.
class RoomHazards : public Component, public IUsun {
public:
    static inline Event<> FirePresenceChanged;       // a room caught fire, or burns no more
    static inline Event<> AllShipFiresExtinguished;

    RoomHazardState State;
    RoomPlantGridLayout Layout;
    int Columns() const { return Layout.Columns; }
    int Rows() const { return Layout.Rows; }
    void Initialize(const Ref<Room>& owner, const Ref<ObiektZapisywalny>& persistent, const Ref<Grid>& grid, const Ref<ShipHazardScheduler>& clock);
    const ShipHazardSettings& Settings() const;
    bool IsSimulating() const;
    bool HasFire() const;
    bool IsVentingToSpace() const;                   // through a torn wall or the outer door, or a room behind an open passage does: nothing burns
    static const std::vector<Ref<RoomHazards>>& ActiveRooms() { return activeRooms; }
    static bool IsPositionNearFlames(Vector3 position, float radius);
    static bool IsPositionOnFire(Vector3 position);          // the room there burns somewhere
    static bool IsTargetOnFire(const Ref<Object>& target);   // the room it belongs to

    // --- Cells
    bool ValidCell(int cell) const { return cell >= 0 && cell < Layout.CellCount(); }
    bool IsEdgeCell(int cell) const;
    Vector3 CellWorld(int cell) const;
    Vector3 FireWorld(int cell) const;               // not quite in the middle; always the same place
    int EntryCell(Vector3 world) const;              // the one nearest to a door
    std::vector<HazardWay> Ways() const;
    bool ContainsWorldPosition(Vector3 world) const;
    bool CanInteractFrom(Vector3 playerPosition, bool includeConnectedRoom) const;
    const Map<int, Ref<ShipHazardView>>& Fires() const { return fires; }   // by cell
    Ref<ShipHazardView> FindNearestFire(Vector3 playerPosition) const;      // that can be put out from there

    // --- What happens
    void Tick(float delta);
    bool Ignite(int cell);                           // false: it burns already, or is foamed
    bool HasPlant(int cell) const;                   // one that burns well
    void Extinguish(int cell, float amount, bool useFoam);
    void ExtinguishAllFires();
    void Repair(int cell, float delta);              // a cable, by its first cell
    float Progress(int cell, bool isFire) const;     // 1: done
    const std::vector<int>& FindCableSites();        // first cells where one may tear
    bool SpawnRandomCable() { return TrySpawnRandomCable(false); }

    // --- For developers
    void SpawnRandomCableFromContextMenu() { TrySpawnRandomCable(true); }   // and tells the log where, or why not
    void DiagnoseCableSites() const;                 // tells the log where a cable may tear, and what is in the way elsewhere
    std::string CableSpawnDiagnostics() const;

    // --- Fuel near a fire
    void TryExplodeStoredFuel();                                                      // the hangar's: on shelves, in the lander's tank
    static bool TryExplodeCarriedFuelNearFireOnShip(const Ref<ToCoNiose>& carried);   // true: it blew up
    bool TryExplodeCarriedFuelOnContact(const Ref<ToCoNiose>& carried);               // who carries it touches a flame
    void StartFuelExplosion(Vector3 center, float radius);                            // world units

    void UsunTenObiektGdyWPrieview() override { SetEnabled(false); }
    void UsunZmienneTegoObiektu() override;

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    struct FuelExplosionCell {
        Ref<RoomHazards> room;
        int cell = 0;
        float ignitionAt = 0;                        // s after the blast
    };
    struct FuelExplosionWave {
        std::vector<FuelExplosionCell> cells;        // in the order in which they catch
        size_t next = 0;
        float elapsed = 0;                           // s
    };
    void TickFuelExplosions(float delta);
    bool CanIgniteCarriedFuelHere(const Ref<ToCoNiose>& carried) const;
    bool ExplodeCarriedFuel(const Ref<ToCoNiose>& carried, Vector3 center);

    static bool ShipBurns();
    void Load();
    void SaveState();
    void Changed();
    bool IsDirectlyVentingToSpace() const;
    void ExtinguishCell(int cell, float amount, bool useFoam);   // whether the game runs or not
    void ShareGlow();
    float Loudness() const;                          // of its flames to the captain: 0 to 1
    enum class Way : uint8_t { AlongTheEdge, Inwards, AlongThePlant };
    void Spread(int cell, Way how);
    bool BurnPlant(size_t fire, float delta);   // false: nothing grows there
    void IgnitePlantFromRoomHeat();
    // Is the ceiling whole there, with no way through it near by? `checkOccupied`: nothing burns or hangs there either.
    bool CanPlaceCable(int cell, bool checkOccupied, std::string* diagnostic = nullptr) const;   // gets the reason why not
    bool TrySpawnRandomCable(bool logResult);
    std::string ManualSpawnBlockReason() const;      // why nothing happens in this room
    void ForgetCablesWithoutCeiling(float delta);
    void ReportResolved(const char* what);           // the whole ship is free of it
    void ShowCable(const CableDamageState& cable);
    void ShowFire(const FireCellState& fire);
    Ref<ShipHazardView> MakeView(const Ref<Object>& source, Vector3 place, int cell, bool fire);

    static inline std::vector<Ref<RoomHazards>> activeRooms;
    Ref<Room> room;
    Ref<RoomPlantGrowth> plant;                      // may be none
    Ref<ShipHazardScheduler> scheduler;
    std::string saveKey;
    std::string achievementHazardSession;            // tells what was put right here from what was elsewhere
    int achievementHazardsResolved = 0;
    bool initialized = false, reportedFirePresence = false;
    Map<int, Ref<ShipHazardView>> cables, fires;     // by cell
    Map<int, float> foamProtection;                  // s left
    std::vector<int> sites;
    Ref<SoundSource> fireSound;                      // one for all its flames
    float soundTimer = 0, geometryTimer = 0;         // s
    std::vector<FuelExplosionWave> fuelExplosionWaves;
    bool consumingStoredFuel = false;
};
