/*
 * Makes, reads and repairs the saved game. Read turns JSON into a PlayerData, or logs the problem
 * and gives null; blank text gives null without a log entry. AfterRead clamps the levels, has
 * SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy make absent parts, and then corrects the captain
 * and the crew, which relies on those parts being there. Reset fills the record for a new game.
 */
#include "game/save/records/PlayerData.h"

#include <climits>

#include "engine/data/Guid.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Record.h"
#include "game/save/records/AchievementState.h"
#include "game/save/records/CharacterEquipData.h"
#include "game/save/records/Dane_Miejsca.h"
#include "game/save/records/InventoryData.h"
#include "game/save/records/LeaderboardState.h"
#include "game/save/records/MiningPlanetState.h"
#include "game/save/records/PlanetaData.h"
#include "game/save/records/SpaceShip_Data.h"
#include "game/save/records/ZalogantData.h"

DESCRIBE(ShipAttackProgress, AttacksStarted, PirateLeechHasAppeared, LastAttackWasPirateLeech)
DESCRIBE(Dane_Miejsca, ListDictInt, ListDictString, DictInt, DictBool, DictFloat, DictString, DictDatatTime, DictZalogantData,
         PierwszeSpamowanieZalogi, DictZaloganci)
DESCRIBE(PlayerData, SeedSwiata, Achievements, Leaderboards, ShipAttacks, Level, OdblokowanyLevel, Stage, IleStageow,
         RouteGenerationStartArea, MapRouteChoices, PoziomTrudnosci, TotalCoins, TotalGems, Kroki, MuzykaValume, SoundValume, Vibrations,
         VoiceReactionOff, CameraShakeOff, VirtualJoystickOn, IntListDict, StringListDict, IntDict, FloatDict, BoolDict, StringDict,
         DateTimeDict, SpaceShipDataDict, MiningPlanet, PlanetaDataDict, DaneMiescDict, DictMyZaloganci, PlayerZalogData, DeathZaloganci,
         Inventory, MiejsceZdobyte, PoziomZdobyciaArea, ItemsUnlock, EquipedItems, CharacterEquipData)

namespace {

// The constant is there for its initializer, which makes the calls while the program's globals are
// set up.
[[maybe_unused]] const bool forgiven = ForgiveDamage("AchievementState") && ForgiveDamage("LeaderboardState");

// Goes through the parts from left to right: one that is set keeps its contents, a null one gets a
// new object.
template <class... T>
void MakeAbsent(Shared<T>&... parts) {
    ((parts ? void() : void(parts = New)), ...);
}

}

// --- Attacks on the ship

bool ShipAttackProgress::ShouldSpawnPirateLeech(float chance, float roll) const {
    if (AttacksStarted < 1) return false;   // never in the first attack
    if (LastAttackWasPirateLeech) return false;
    // Asked before counting, so a count of 5 means the sixth attack: if no leech has come by then,
    // this one brings it whatever the roll.
    if (AttacksStarted >= 5 && !PirateLeechHasAppeared) return true;
    return roll < chance;
}

// Clears the mark of the last attack, so RecordPirateLeechAppeared has to come after this call;
// the other way round its mark is lost. The count stops at INT_MAX because signed overflow is
// undefined.
void ShipAttackProgress::RecordAttackStarted() {
    if (AttacksStarted < INT_MAX) ++AttacksStarted;
    LastAttackWasPirateLeech = false;
}

void ShipAttackProgress::RecordPirateLeechAppeared() { PirateLeechHasAppeared = LastAttackWasPirateLeech = true; }

// --- A place

void Dane_Miejsca::AfterRead() {
    MakeAbsent(ListDictInt, ListDictString, DictInt, DictBool, DictFloat, DictString, DictDatatTime, DictZalogantData, DictZaloganci);
}

// --- The saved game

PlayerData::PlayerData() : Inventory(New), CharacterEquipData(New) {}

Shared<PlayerData> PlayerData::Read(const std::string& json, const std::string& askedBy) {
    if (IsBlank(json)) return nullptr;
    try {
        return FromJson<PlayerData>(json, "save");
    } catch (const std::exception& problem) {
        Log::Error("PlayerData JSON validation failed in " + askedBy + ". JSON length: " + std::to_string(Utf16Length(json)) + " characters.\n" +
                   problem.what());
        return nullptr;
    }
}

void PlayerData::Reset() {
    auto id = Guid::NewBytes();
    // Four bytes of a new id, lowest first, with the top bit masked off so that the seed is not
    // negative: 01 02 00 80 gives 513. Zero becomes 1 because GetPlanetAppearanceSeed takes 0 as a
    // world without a seed.
    SeedSwiata = id[0] | id[1] << 8 | id[2] << 16 | (id[3] & 0x7f) << 24;
    if (SeedSwiata == 0) SeedSwiata = 1;

    Achievements = New;
    Leaderboards = New;
    ShipAttacks = New;
    Level = OdblokowanyLevel = RouteGenerationStartArea = PoziomTrudnosci = 1;
    Stage = IleStageow = TotalCoins = TotalGems = 0;
    MuzykaValume = 0.3f;
    SoundValume = 1;
    Vibrations = true;
    VoiceReactionOff = CameraShakeOff = VirtualJoystickOn = false;

    // New ones: whoever still holds an old list keeps it as it was.
    MapRouteChoices = New;
    IntListDict = New;
    StringListDict = New;
    IntDict = New;
    FloatDict = New;
    BoolDict = New;
    for (const char* key : {"Music", "SoundFx", "Wibracje"}) BoolDict[key] = true;
    StringDict = New;
    DateTimeDict = New;
    SpaceShipDataDict = New;
    PlanetaDataDict = New;
    DaneMiescDict = New;
    DictMyZaloganci = New;
    PlayerZalogData = New;
    PlayerZalogData->JestemPlayerem = true;
    DeathZaloganci = New;
    Inventory = New;
    MiejsceZdobyte = New;
    PoziomZdobyciaArea = New;
    ItemsUnlock = New;
    EquipedItems = New;
    CharacterEquipData = New;
}

void PlayerData::SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy() {
    if (PoziomTrudnosci == 0) PoziomTrudnosci = 1;
    // Has to come before MakeAbsent, which fills IntDict and would hide that it was null.
    if (!IntDict) Log::Warning("IntDict był null – został utworzony.");
    MakeAbsent(IntListDict, StringListDict, IntDict, FloatDict, BoolDict, StringDict, DateTimeDict, SpaceShipDataDict, PlanetaDataDict,
               DaneMiescDict, DictMyZaloganci, PlayerZalogData, DeathZaloganci, Inventory, MiejsceZdobyte, MapRouteChoices, Leaderboards,
               PoziomZdobyciaArea, ItemsUnlock, EquipedItems, CharacterEquipData);
    Leaderboards->Normalize();
    MakeAbsent(ShipAttacks);
    // Starts after the areas already reached or unlocked: Level 4 with 6 unlocked gives 7.
    if (RouteGenerationStartArea == 0) RouteGenerationStartArea = std::max(Level, OdblokowanyLevel) + 1;
}

void PlayerData::AfterRead() {
    // Nobody gets that far. A damaged file may say anything, and areas grow with their number.
    constexpr int HighestLevel = 9999;
    // Clamped before the call below, which adds 1 to the higher level and would overflow at
    // INT_MAX.
    Level = std::clamp(Level, 0, HighestLevel);
    OdblokowanyLevel = std::clamp(OdblokowanyLevel, 0, HighestLevel);
    SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
    PlayerZalogData->JestemPlayerem = true;
    PlayerZalogData->LevelUp = std::clamp(PlayerZalogData->LevelUp, 0, HighestLevel);
    for (auto& [name, member] : DictMyZaloganci) {
        // The reference leads into the dictionary, so a null entry is replaced in place before
        // Mend is called on it.
        if (!member) member = New;
        member->Mend(name);
    }
}

// FNV-1a hashing, fed with whole values where the usual form takes bytes: world seed, planet seed,
// then the UTF-16 units of the id. It is unsigned so that it may wrap, and the last mask keeps the
// result from being negative. Without a world seed, planetSeed comes back unchanged.
int PlayerData::GetPlanetAppearanceSeed(int planetSeed, const Text& planetId) const {
    if (SeedSwiata == 0) return planetSeed;
    constexpr uint32_t Basis = 2166136261, Prime = 16777619;
    uint32_t hash = (static_cast<uint32_t>(SeedSwiata) ^ Basis) * Prime;
    hash = (hash ^ static_cast<uint32_t>(planetSeed)) * Prime;
    for (char16_t unit : ToUtf16(planetId.value_or(""))) hash = (hash ^ unit) * Prime;
    return static_cast<int>(hash & 0x7fffffff);
}
