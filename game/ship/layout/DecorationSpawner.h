#pragma once

#include <unordered_set>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/ship/layout/ShipRooms.h"

class Tilemap;

// One kind of thing on the hull, and what must lie beside it.
struct DecorationPrefab {
    Ref<ShipRooms> SO_Statku;
    Ref<Object> prefab;                            // template
    Cell size{1, 1};                               // cells that it takes
    // On this side all neighbours must be cells of the ship; otherwise none may be.
    bool MaSasiadaZLewej = false, MaSasiadaZPrawej = false, MaSasiadaZGory = false, MaSasiadaZDolu = false;   // left, right, above, below
    ShipRooms::RodzajCzesciStatku over = ShipRooms::RodzajCzesciStatku::None;   // its child "Joined" shows at the middle of such a room, where it stands if it can
    bool onlyThere = false;                        // at no other room
    bool endsDeck = false;                         // only above the left end of a deck
    Vector2 spawnOffset;                           // of its place from the lower left corner of its cells
};

// Dresses the hull whenever the ship was built: engines at the stern, rounds in its corners, lamps, a dish. Kinds come in
// their order; each takes every place that it still finds.
class DecorationSpawner : public Component {
public:
    Ref<ShipRooms> SO_Statku;                      // gets the lights of what it places
    Ref<Tilemap> TilemapStatku;                    // a tile in each cell of the ship
    std::vector<DecorationPrefab> PrefabOzdobny;
    int SeedUzyty = 0;                             // the same one dresses the same ship alike; 0: differently each time
    std::vector<Ref<Object>> Zespamowane;          // what stands now

    void SpamujOzdoby();
    void UsunOzdoby();                             // a bare hull
    void OnEnable();
    void OnDisable();

private:
    std::unordered_set<Cell> OverLowRooms() const; // hull without a room behind it
    void LeaveRoom(std::unordered_set<Cell>& taken) const;
    void RoundCorners(const std::unordered_set<Cell>& covered) const;   // of rooms that stick out
};
