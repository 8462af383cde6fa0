#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Component.h"
#include "game/ship/plants/PlantGrowthState.h"
#include "game/ship/plants/RoomPlantGrowthSettings.h"

class Material;
class Mesh;
class PlantGrowthPrefabSettings;
class RoomPlantGrowth;
class Texture;

// Draws a room's plant: a curved stem from each cell to the one it grew from, all in one mesh, and a copy of the plant's
// node on each cell. What looks random follows from the cell's number, so it looks the same each time.
class PlantGrowthView : public Component {
public:
    void Initialize(const RoomPlantGrowthSettings& settings, const RoomPlantGridLayout& layout, const Ref<RoomPlantGrowth>& owner);
    void Rebuild(const PlantGrowthState& state, int newlyGrownCell);   // that one sprouts
    Vector3 GetNodeWorldPosition(int cell) const;
    Ref<Object> GetNodeAnchorTransform(int cell) const;          // what hangs there follows it
    void PlayCutEffect(int cell);
    bool UsesVisualRootPrefab() const;

    static uint32_t Hash(uint32_t value, uint32_t seed);
    static float ToSigned01(uint32_t value);            // -1 to 1

    void OnDestroy();

private:
    struct Node {
        Ref<Object> object;
        Vector3 scale;                                  // as the template has it
        int cell = -1;                                  // that it shows
    };
    uint32_t CellHash(int cell) const;
    Vector3 CellPosition(int cell) const;               // in the room
    Color Withered(Color healthy, int cell) const;
    void AddStems(const PlantGrowthState& state);
    void AddStem(int from, int cell, Vector2 leaving, Vector2 arriving);   // the ways it takes at its ends
    void AddLeaf(Vector2 foot, float angle, float size, bool flower, Color32 color);
    void AddMeshNode(int cell);
    void SyncNodes(const PlantGrowthState& state, int newlyGrownCell);
    void Configure(Node& node, int cell);
    const Node* NodeOf(int cell) const;
    static Ref<Material> GetSharedMaterial(const Ref<Texture>& texture);

    const RoomPlantGrowthSettings* settings = nullptr;
    RoomPlantGridLayout layout;
    Ref<RoomPlantGrowth> owner;
    Ref<PlantGrowthPrefabSettings> profile;
    Ref<Object> container;
    Ref<Mesh> mesh;
    std::vector<uint32_t> nodeTriangles, leafTriangles;
    std::vector<Node> nodes;                            // those that show nothing are used again
    std::unordered_map<int, size_t> shown;              // cell to node
    int seed = 0;
    float jitter = 0, scaleJitter = 0, rotationJitter = 0;
};
