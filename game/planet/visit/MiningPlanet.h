#pragma once

#include <string>

#include "engine/data/Shared.h"
#include "engine/data/Text.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Bibl_SetPlanet;
class Camera;
class Gen_Mapy_Swiata;
class Object;
class UI_Space;
struct Dane_O_Miejscu;
struct PlanetCell;
struct PlayerData;

// Every area after the first has one uninhabited planet, whose terrain stays dug between visits.
class MiningPlanet {
public:
    static constexpr const char* KeyPrefix = "MiningPlanet-area-";

    static std::string Key(int area) { return KeyPrefix + std::to_string(area); }   // its planet's name, everywhere
    static bool IsActive();                       // it is being visited
    static bool IsDestroyed(const std::string& key);
    static bool CanMine(const PlanetCell* cell);
    static bool SuppressCombatPickup(const Ref<Object>& prefab);   // weapons and perks don't lie about there
    // The area's mining planet as a place on the map; none in the first area.
    static Shared<Dane_O_Miejscu> CreatePlace(const Bibl_SetPlanet& library, int area, PlayerData& data);
    static std::string Text(const std::string& polish, const std::string& english);   // the Polish text is the term
    static std::string DestroyedMessage();
    static void PrunePreviousAreas(PlayerData& data);   // forgets the mining planets of all areas but the current one

    // --- On the map (MiningPlanetOnMap.cpp)
    static void RefreshIcon(Dane_O_Miejscu& place);
    static void ShowDescription(const UI_Space& ui, Dane_O_Miejscu& place);
    // Chooses the open place of the shown area that is nearest to a finger; false: none is near enough.
    static bool TrySelectAtScreenPosition(Gen_Mapy_Swiata& map, const Camera& camera, Vector2 position);
};
