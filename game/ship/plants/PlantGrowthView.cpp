/*
 * Draws a room's plant from its PlantGrowthState. Stems, leaves and plain nodes go into one mesh;
 * where the profile has a template for nodes, copies of it from a pool stand on the cells instead
 * of plain nodes. Initialize comes first, since it makes the mesh, container and layout that the
 * rest works with; Rebuild then fills the mesh anew and ends with SyncNodes. Places, sizes and
 * angles come from hashes of cell and seed, so a cell looks the same after each rebuild, and the
 * owner tells how withered it is.
 */
#include "game/ship/plants/PlantGrowthView.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>
#include <utility>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "game/effects/EfektRozw.h"
#include "game/ship/plants/PlantGrowthPrefabSettings.h"
#include "game/ship/plants/PlantNodeVisual.h"
#include "game/ship/plants/RoomPlantGrowth.h"

DESCRIBE(PlantGrowthView)

uint32_t PlantGrowthView::Hash(uint32_t value, uint32_t seed) {
    // Unsigned arithmetic wraps on overflow by the rules of the language, so the same input gives
    // the same result everywhere. A change to any number here would shift and turn all plants.
    uint32_t x = value ^ seed;
    x ^= x >> 16;
    x *= 0x7FEB352Du;
    x ^= x >> 15;
    x *= 0x846CA68Bu;
    return x ^ x >> 16;
}

// Takes the lowest 24 bits: 0 gives -1, and 0xFFFFFF, which is 16777215, gives 2 - 1 = 1.
float PlantGrowthView::ToSigned01(uint32_t value) { return static_cast<float>(value & 0xFFFFFF) / 8388607.5f - 1; }

// Without the + 1, cell 0 with seed 0 would hash to 0 and get the full offset of -1.
uint32_t PlantGrowthView::CellHash(int cell) const { return Hash(static_cast<uint32_t>(cell + 1), static_cast<uint32_t>(seed)); }

// Hashed once more, so that the angle does not go along with the size, which uses the cell's hash
// directly.
static float Turn(uint32_t hash) { return PlantGrowthView::ToSigned01(PlantGrowthView::Hash(hash, 0x9E3779B9u)); }

Vector3 PlantGrowthView::CellPosition(int cell) const {
    const uint32_t hash = CellHash(cell);
    // Each axis has its own hash, else cells would shift along one diagonal only. A jitter of 0.12
    // moves a cell by at most 0.12 of its width and height.
    Vector3 at = layout.CellCenter(cell) + Vector3(jitter * layout.CellWidth() * ToSigned01(hash), jitter * layout.CellHeight() * ToSigned01(Hash(hash, 0x85EBCA6Bu)));
    // Squeezes the whole plant rather than cutting off its top. In an area 4 high that starts at
    // 0, with a CeilingHeight of 1, a cell at 4 comes down to 3, one at 2 to 1.5, and one at 0
    // stays.
    if (profile) at.y -= profile->CeilingHeight * (at.y - layout.LocalArea.y) / layout.LocalArea.height;
    return at;
}

// All plants share one for each picture.
Ref<Material> PlantGrowthView::GetSharedMaterial(const Ref<Texture>& texture) {
    static std::unordered_map<Ref<Texture>, Ref<Material>> known;
    // For a new picture this puts in an empty entry, which the lines below fill through the
    // reference.
    Ref<Material>& material = known[texture];
    if (!material) {
        material = Material::Make();
        material->texture = texture;
        // Set on the texture itself, so it holds for whatever else draws with it.
        if (texture) texture->wrap = Texture::Wrap::Repeat;   // stems are longer than it
    }
    return material;
}

void PlantGrowthView::Initialize(const RoomPlantGrowthSettings& ofRoom, const RoomPlantGridLayout& grid, const Ref<RoomPlantGrowth>& growth) {
    // Keeps the address, not a copy: the room's settings have to outlive this view.
    settings = &ofRoom;
    layout = grid;
    owner = growth;
    // Stays null without a template or without the component on it; the looks then come from the
    // room's settings or from fixed numbers further down.
    profile = settings->PlantPrefab ? settings->PlantPrefab->Get<PlantGrowthPrefabSettings>() : nullptr;
    seed = profile ? profile->VisualSeed : settings->VisualSeed;
    jitter = profile ? profile->Jitter : settings->Jitter;
    scaleJitter = profile ? profile->ScaleJitter : settings->ScaleJitter;
    rotationJitter = profile ? profile->RotationJitter : settings->RotationJitter;
    container = Object::Create("PlantGrowthView", object);
    container->SetLocalPosition({});
    mesh = Mesh::Make("PlantGrowth_RoomMesh");
    Ref<MeshRenderer> renderer = container->Add<MeshRenderer>();
    const Ref<Texture> stem = profile && profile->StemTexture ? profile->StemTexture : Texture::White();
    renderer->mesh = mesh;
    renderer->material = GetSharedMaterial(stem);
    // The order has to be that of the parts in Rebuild: stems, nodes, leaves. Without a
    // LeafTexture the third part is empty, as AddStem then adds no leaves.
    renderer->more = {GetSharedMaterial(profile && profile->NodeTexture ? profile->NodeTexture : stem)};
    if (profile && profile->LeafTexture) renderer->more.push_back(GetSharedMaterial(profile->LeafTexture));
    renderer->sortingLayer = SortingLayer(profile ? profile->SortingLayerName : settings->SortingLayerName);
    renderer->order = profile ? profile->SortingOrder : settings->SortingOrder;
}

void PlantGrowthView::OnDestroy() { Discard(mesh); }

bool PlantGrowthView::UsesVisualRootPrefab() const { return profile && profile->UseVisualRootOnNodes && profile->VisualRoot; }

void PlantGrowthView::Rebuild(const PlantGrowthState& state, int newlyGrownCell) {
    if (!settings || !mesh) return;
    mesh->Clear();
    // These lists hold indices into the mesh's vertices, so they have to go when the mesh is
    // cleared.
    nodeTriangles.clear();
    leafTriangles.clear();
    const std::vector<int>& grown = state.OccupiedCells;
    if (!profile || profile->GenerateStems) AddStems(state);
    if (!UsesVisualRootPrefab()) {
        for (int cell : grown) AddMeshNode(cell);
    }
    // All kinds share one list of vertices, and each gets its own range of indices. The stems'
    // indices are in the mesh already, the others are appended: 12 for stems, 6 for nodes and none
    // for leaves give the parts {0, 12}, {12, 6} and {18, 0}.
    for (const std::vector<uint32_t>* part : {&std::as_const(mesh->triangles), &std::as_const(nodeTriangles), &std::as_const(leafTriangles)}) {
        const auto first = mesh->parts.empty() ? 0 : static_cast<uint32_t>(mesh->triangles.size());
        if (part != &mesh->triangles) mesh->triangles.insert(mesh->triangles.end(), part->begin(), part->end());
        mesh->parts.push_back({first, static_cast<uint32_t>(part->size())});
    }
    mesh->Changed();
    SyncNodes(state, newlyGrownCell);
}

// --- The mesh

Color PlantGrowthView::Withered(Color healthy, int cell) const {
    // Without an owner nothing withers.
    const float progress = owner ? std::clamp(owner->GetWitherProgress(cell), 0.0f, 1.0f) : 0;
    return progress > 0 ? Lerp(healthy, owner->GetWitherTargetColor(cell), progress) : healthy;
}

// A stem runs on without a kink from a cell through the first that grew from it; others branch off.
void PlantGrowthView::AddStems(const PlantGrowthState& state) {
    std::unordered_map<int, Vector2> ways;   // of the stem where it passes a cell
    std::unordered_map<int, int> next;
    // Only cells that have an entry in both lists are drawn, should their lengths differ.
    const size_t count = std::min(state.OccupiedCells.size(), state.ParentCells.size());
    const auto way = [&](int from, int to) { return (CellPosition(to) - CellPosition(from)).XY().Normalized(); };
    const std::unordered_set<int> grown(state.OccupiedCells.begin(), state.OccupiedCells.end());
    // Runs over the whole list before the directions are worked out, since a cell's direction
    // depends on a child that stands later in it. try_emplace keeps the first child found, the one
    // that grew earliest.
    for (size_t i = 0; i < count; ++i) {
        if (grown.contains(state.ParentCells[i])) next.try_emplace(state.ParentCells[i], state.OccupiedCells[i]);
    }
    for (size_t i = 0; i < count; ++i) {
        // The direction at a cell leads from its parent to its first child. With a parent at (0,
        // 0), the cell at (1, 0) and the child at (1, 1) it is the diagonal, about (0.71, 0.71).
        // At a root or a tip the cell itself stands in for the one that is lacking.
        const int cell = state.OccupiedCells[i], from = grown.contains(state.ParentCells[i]) ? state.ParentCells[i] : cell;
        const auto on = next.find(cell);
        ways[cell] = way(from, on == next.end() ? cell : on->second);
    }
    for (size_t i = 0; i < count; ++i) {
        const int cell = state.OccupiedCells[i], from = state.ParentCells[i];
        // The first child leaves along the parent's own direction, so that both curves meet
        // without a kink; a branch heads straight for its cell. A cell whose parent is gone gets
        // no stem.
        if (grown.contains(from)) AddStem(from, cell, next[from] == cell ? ways[from] : way(from, cell), ways[cell]);
    }
}

void PlantGrowthView::AddStem(int from, int cell, Vector2 leaving, Vector2 arriving) {
    const Vector2 start = CellPosition(from).XY(), end = CellPosition(cell).XY(), way = end - start;
    const float length = way.Length();
    // The length is a divisor below.
    if (length <= 0.001f) return;
    const float side = std::min(layout.CellWidth(), layout.CellHeight()), width = side * (profile ? profile->StemWidth : 0.22f);
    // The picture repeats once for each stem's width of length, so it keeps its proportions: a
    // length of 1 at a width of 0.25 gives 4 repeats.
    const float repeats = std::max(1.0f, length / std::max(0.01f, width));
    // Square to the stem; the hash of the cell chooses the side and how far.
    const Vector2 bend = Vector2(-way.y, way.x) / length * (side * (profile ? profile->CurveAmount : 0) * ToSigned01(CellHash(cell)));
    // The two inner points of a cubic Bezier curve. They lie a third of the length along each
    // end's direction, so the curve leaves and arrives in these directions, apart from the bend.
    const Vector2 first = start + leaving * (length / 3) + bend, second = end - arriving * (length / 3) + bend;
    const Color32 color(Withered(profile ? profile->StemTint : Color(), cell));
    auto curve = [&](float t) {
        const float left = 1 - t;
        return start * (left * left * left) + first * (3 * left * left * t) + second * (3 * left * t * t) + end * (t * t * t);
    };
    // Taken from two nearby points of the curve; at the ends one of them is the end itself.
    auto tangent = [&](float t) { return (curve(std::min(1.0f, t + 0.01f)) - curve(std::max(0.0f, t - 0.01f))).Normalized(); };
    const int segments = profile ? std::max(profile->CurveSegments, 1) : 1;
    const auto corner = static_cast<uint32_t>(mesh->vertices.size());
    // One more row of two vertices than there are segments: 2 segments make 6 vertices and 4
    // triangles.
    for (int i = 0; i <= segments; ++i) {
        const float t = static_cast<float>(i) / static_cast<float>(segments);
        const Vector2 middle = curve(t), along = tangent(t), half = Vector2(-along.y, along.x) * (width * 0.5f);
        mesh->vertices.push_back({middle - half, {0, repeats * t}, color, {}});
        mesh->vertices.push_back({middle + half, {1, repeats * t}, color, {}});
    }
    for (uint32_t i = 0; i < static_cast<uint32_t>(segments); ++i) {
        const uint32_t at = corner + 2 * i;
        // The row at the start of a segment is at and at + 1, the next one at + 2 and at + 3; the
        // two triangles share the edge between at + 1 and at + 2.
        mesh->triangles.insert(mesh->triangles.end(), {at, at + 2, at + 1, at + 1, at + 2, at + 3});
    }
    if (!profile || !profile->LeafTexture) return;
    constexpr float Places[] = {0.3f, 0.62f}, Turned = 55;   // along the stem; degrees
    constexpr uint32_t FlowerEvery = 5;                      // stems
    const int column = cell % layout.Columns, row = cell / layout.Columns;
    // Only cells in the outermost rows and columns go on. With 10 columns and 6 rows, cell 23 is
    // in column 3 and row 2, so it gets no leaves.
    if (column > 0 && column < layout.Columns - 1 && row > 0 && row < layout.Rows - 1) return;   // thick along the walls: it frames the room
    const uint32_t hash = Hash(CellHash(cell), 0xC2B2AE35u);
    for (size_t i = 0; i < std::size(Places); ++i) {
        const bool flower = i == 0 && hash % FlowerEvery == 0;
        // As i is 0 and then 1, the two lie on opposite sides of the stem, and the hash chooses
        // which side comes first.
        const float aside = (i + hash / 8) % 2 == 0 ? Turned : -Turned;
        AddLeaf(curve(Places[i]), AngleOf(tangent(Places[i])) + aside, side * profile->LeafSize * (1 + scaleJitter * ToSigned01(Hash(hash, static_cast<uint32_t>(i)))), flower, color);
    }
}

// The picture's left half is a leaf, its right half a flower.
void PlantGrowthView::AddLeaf(Vector2 foot, float angle, float size, bool flower, Color32 color) {
    // A leaf starts at its foot, while a flower is moved back by half its size and so has the foot
    // at its centre.
    const Vector2 up = Direction(angle) * size, half = Vector2(up.y, -up.x) * 0.5f, low = flower ? foot - up * 0.5f : foot;
    const float left = flower ? 0.5f : 0;
    const auto first = static_cast<uint32_t>(mesh->vertices.size());
    mesh->vertices.push_back({low - half, {left, 0}, color, {}});
    mesh->vertices.push_back({low + half, {left + 0.5f, 0}, color, {}});
    mesh->vertices.push_back({low + half + up, {left + 0.5f, 1}, color, {}});
    mesh->vertices.push_back({low - half + up, {left, 1}, color, {}});
    // Kept apart from the mesh's own triangles, to which later stems are still added; mixed in
    // there, they would be drawn as part of the stems.
    leafTriangles.insert(leafTriangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void PlantGrowthView::AddMeshNode(int cell) {
    const uint32_t hash = CellHash(cell);
    const float half = std::min(layout.CellWidth(), layout.CellHeight()) * (profile ? profile->NodeSize : 0.65f) * (1 + scaleJitter * ToSigned01(hash)) * 0.5f;
    const Quaternion turn = Quaternion::AroundZ(Turn(hash) * rotationJitter);
    const Color32 color(Withered(profile ? profile->NodeTint : settings->PlaceholderColor, cell));
    const Vector3 center = CellPosition(cell);
    const auto first = static_cast<uint32_t>(mesh->vertices.size());
    // Each corner is also its place in the picture; times 2 minus 1 turns 0 and 1 into -1 and 1
    // around the centre.
    for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
        mesh->vertices.push_back({center + turn * Vector3((corner.x * 2 - 1) * half, (corner.y * 2 - 1) * half), corner, color, {}});
    }
    nodeTriangles.insert(nodeTriangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

// --- Nodes

const PlantGrowthView::Node* PlantGrowthView::NodeOf(int cell) const {
    const auto found = shown.find(cell);
    // A node whose object is gone counts as not shown.
    return found != shown.end() && nodes[found->second].object ? &nodes[found->second] : nullptr;
}

void PlantGrowthView::SyncNodes(const PlantGrowthState& state, int newlyGrownCell) {
    if (!UsesVisualRootPrefab()) return;
    const std::vector<int>& grown = state.OccupiedCells;
    // Frees the nodes of cells that are gone before new ones are handed out, so that the second
    // loop can use them again. Their objects are only switched off.
    for (Node& node : nodes) {
        if (node.cell < 0 || std::ranges::find(grown, node.cell) != grown.end()) continue;
        shown.erase(node.cell);
        node.cell = -1;
        if (node.object) node.object->SetActive(false);
    }
    // Moves only forward: the nodes behind it are in use by then, so one run over the pool serves
    // all new cells.
    size_t next = 0;
    for (size_t i = 0; i < grown.size(); ++i) {
        const int cell = grown[i];
        if (const auto known = shown.find(cell); known != shown.end()) {
            // The cell is the same, so this only brings its withering up to date.
            Configure(nodes[known->second], cell);
            continue;
        }
        while (next < nodes.size() && nodes[next].cell >= 0) ++next;
        if (next == nodes.size()) {
            Ref<Object> made = CopyInactive(profile->VisualRoot, container);
            made->name = "PlantNodeVisual_" + std::to_string(next);
            // The template's own scale is noted before Configure changes it; later scales are
            // worked out from it and so do not pile up when the node is used again.
            nodes.push_back({made, made->LocalScale(), -1});
        }
        // Taken after push_back, which may move the nodes and would leave an earlier reference
        // dangling.
        Node& node = nodes[next];
        // Has to come before node.cell is set, since Configure places the node only if the two
        // differ. The object is switched on last, when it already stands in its place.
        Configure(node, cell);
        node.cell = cell;
        shown[cell] = next;
        node.object->SetActive(true);
        // Only the cell that has just grown is animated; others that are new to the view simply
        // appear.
        Ref<PlantNodeGrowthAnimation> growth = cell == newlyGrownCell ? node.object->GetBelow<PlantNodeGrowthAnimation>(true) : nullptr;
        if (!growth) continue;
        const int parent = i < state.ParentCells.size() ? state.ParentCells[i] : -1;
        parent >= 0 ? growth->PlayGrowthFrom(GetNodeWorldPosition(parent)) : growth->PlayGrowth();
    }
}

void PlantGrowthView::Configure(Node& node, int cell) {
    if (!node.object) return;
    if (node.cell != cell) {
        const uint32_t hash = CellHash(cell);
        // Width and height follow the cell's smaller side, depth stays as it was. For a cell of 1
        // by 0.8 with a CellScale of 0.6 and no jitter the factor is 0.48.
        const float factor = (1 + ToSigned01(hash) * scaleJitter) * std::min(layout.CellWidth(), layout.CellHeight()) * profile->CellScale;
        node.object->SetLocalPosition(CellPosition(cell));
        node.object->SetLocalRotation(Quaternion::AroundZ(Turn(hash) * rotationJitter));
        node.object->SetLocalScale({node.scale.x * factor, node.scale.y * factor, node.scale.z});
    }
    // Outside the condition above, because withering goes on while the node keeps its cell.
    if (owner) node.object->GetOrAdd<PlantNodeWitherVisual>()->SetProgress(owner->GetWitherProgress(cell), owner->GetWitherTargetColor(cell));
}

Vector3 PlantGrowthView::GetNodeWorldPosition(int cell) const {
    const Node* node = NodeOf(cell);
    // Where plain mesh nodes are drawn there is no object to ask, so the place is worked out from
    // the cell.
    return node && node->object->Active() ? node->object->Position() : container->PointToWorld(CellPosition(cell));
}

Ref<Object> PlantGrowthView::GetNodeAnchorTransform(int cell) const {
    const Node* node = NodeOf(cell);
    // Without a node this is the root of the whole plant, not the place of the cell.
    return node ? node->object : container;
}

void PlantGrowthView::PlayCutEffect(int cell) {
    // Has to be called while the cell is still shown: once SyncNodes has freed its node, nothing
    // is found here and no effect plays.
    const Node* node = NodeOf(cell);
    if (!node) return;
    const Vector3 at = node->object->Position();
    const Ref<PlantNodeVisual> look = node->object->GetBelow<PlantNodeVisual>(true);
    // The node's own look goes first; the EfektRozw below it is used only if there is no such look
    // or it returns false.
    if (look && look->PlayCutEffect(at)) return;
    if (Ref<EfektRozw> effect = node->object->GetBelow<EfektRozw>(true)) effect->RozwalTo(at);
}
