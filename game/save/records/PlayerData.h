#pragma once

#include <string>

#include "engine/data/Map.h"
#include "engine/data/Shared.h"
#include "engine/data/Text.h"

struct AchievementState;
struct CharacterEquipData;
struct Dane_Miejsca;
struct InventoryData;
struct LeaderboardState;
struct MiningPlanetState;
struct PlanetaData;
struct SpaceShip_Data;
struct ZalogantData;

// Attacks on the player's ship, and when they bring the pirate leech.
struct ShipAttackProgress {
    int AttacksStarted = 0;
    bool PirateLeechHasAppeared = false;
    bool LastAttackWasPirateLeech = false;

    // Asked before the attack is counted; `roll` is a random number from 0 to 1.
    bool ShouldSpawnPirateLeech(float chance, float roll) const;
    void RecordAttackStarted();
    void RecordPirateLeechAppeared();
};

// The whole saved game of one slot. Subsystems share its parts and edit them in place. Its JSON is read by older and
// newer versions of the game: names and order stay.
struct PlayerData {
    int SeedSwiata = 0;   // seed of this world; 0 in games older than it
    Shared<AchievementState> Achievements;
    Shared<LeaderboardState> Leaderboards;
    Shared<ShipAttackProgress> ShipAttacks = New;
    int Level = 0;              // current area, from 1
    int OdblokowanyLevel = 0;   // highest area unlocked
    int Stage = 0;              // within the area, from 0
    int IleStageow = 0;         // number of stages of the area
    int RouteGenerationStartArea = 0;   // the first area whose route follows today's rules
    Dictionary<std::string, Text> MapRouteChoices;
    int PoziomTrudnosci = 0;    // difficulty, at least 1
    int TotalCoins = 0, TotalGems = 0;
    int Kroki = 0;              // revision: one more with every save
    // Copies of the device's settings.
    float MuzykaValume = 0, SoundValume = 0;
    bool Vibrations = false, VoiceReactionOff = false, CameraShakeOff = false, VirtualJoystickOn = false;
    // What subsystems keep under keys of their own.
    Dictionary<std::string, List<int>> IntListDict = New;
    Dictionary<std::string, List<std::string>> StringListDict = New;
    Dictionary<std::string, int> IntDict = New;
    Dictionary<std::string, float> FloatDict = New;
    Dictionary<std::string, bool> BoolDict = New;
    Dictionary<std::string, Text> StringDict = New;
    Dictionary<std::string, Text> DateTimeDict = New;
    Dictionary<std::string, Shared<SpaceShip_Data>> SpaceShipDataDict = New;
    Shared<MiningPlanetState> MiningPlanet;
    Dictionary<std::string, Shared<PlanetaData>> PlanetaDataDict = New;
    Dictionary<std::string, Shared<Dane_Miejsca>> DaneMiescDict = New;         // places by name
    Dictionary<std::string, Shared<ZalogantData>> DictMyZaloganci = New;       // the crew by name
    Shared<ZalogantData> PlayerZalogData;                                      // the captain
    List<std::string> DeathZaloganci = New;                                    // crew members who died
    Shared<InventoryData> Inventory;
    Dictionary<std::string, bool> MiejsceZdobyte = New;                        // conquered places
    Dictionary<int, float> PoziomZdobyciaArea = New;                           // conquest of each area, 1 is complete
    Dictionary<std::string, bool> ItemsUnlock = New;
    List<std::string> EquipedItems = New;
    Shared<::CharacterEquipData> CharacterEquipData;

    PlayerData();

    // Absent when the text is no saved game; the log then says why, and who asked.
    static Shared<PlayerData> Read(const std::string& json, const std::string& askedBy);

    void Reset();   // a new game; the revision goes on
    void SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();   // makes what an older saved game lacks
    void AfterRead();

    // The same planet looks different in every world.
    int GetPlanetAppearanceSeed(int planetSeed, const Text& planetId) const;
};
