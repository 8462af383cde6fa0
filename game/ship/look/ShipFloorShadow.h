#pragma once

#include <unordered_set>
#include <vector>

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Material;
class Room;
class Sprite;
class SpriteRenderer;
class Tilemap;

// Soft shade under every stretch of floor that has none right below it. On the ship, whose own map and rooms lie below.
class ShipFloorShadow : public Component {
public:
    static constexpr int Order = 90;   // after rooms have moved

    Ref<Sprite> shadowSprite;          // stretched; none: no shade
    Ref<Material> shadowMaterial;      // none: the plain one
    float shadowHeight = 3;            // grid units
    float topOffset = 0.08f;           // its upper edge above the middle of the floor's cells
    float opacity = 0.8f;

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    // What the shades were made from.
    struct FloorState {
        Ref<::Room> Room;
        Ref<Tilemap> Floor;
        Matrix ToShip;
        bool Active = false;
    };
    void OnTilesChanged(const Ref<Tilemap>& map);
    std::vector<FloorState> Floors() const;
    void Rebuild();
    Ref<SpriteRenderer> Band(size_t index);

    Ref<Tilemap> shipGrid;
    bool dirty = true;
    int children = 0;
    Ref<Object> shadowRoot;
    std::vector<Ref<SpriteRenderer>> shadows;
    std::vector<FloorState> sources;
};
