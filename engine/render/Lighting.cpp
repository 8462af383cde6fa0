/*
 * Works out the scene's darkness, draws light sprites and collects the walls that stop their
 * light. Blockers turn solid tiles or collider boxes into directed edges in world space, with the
 * open side on the left. A blocked light gathers the edges near it, casts rays from its pivot and
 * builds a fan of triangles that ends at the walls. A shared version number, raised whenever a
 * blocker is rebuilt or disabled, tells lights when their cached shape is out of date.
 */
#include "engine/render/Lighting.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"

DESCRIBE(LightingProfile, darkness)
DESCRIBE(LightingManager::Slot, camera, on)
DESCRIBE(LightingManager, cameras, profile)
DESCRIBE_FROM(LightSprite, Renderer, sprite, color, size, blocked, intoWalls, Refresh)
DESCRIBE(LightBlocker, Rebuild)

// --- The manager

static std::vector<Ref<LightingManager>> managers;

// The manager enabled first wins; references that no longer hold one are skipped.
Ref<LightingManager> LightingManager::Instance() {
    for (const Ref<LightingManager>& manager : managers) {
        if (manager) return manager;
    }
    return nullptr;
}

void LightingManager::OnEnable() { managers.emplace_back(this); }
void LightingManager::OnDisable() { std::erase(managers, Ref<LightingManager>(this)); }

// White means no darkening. It is the answer without a manager or profile, and also when no slot
// is both switched on and has a camera.
Color LightingManager::Darkness() {
    Ref<LightingManager> manager = Instance();
    if (!manager || !manager->profile) return Color::White;
    bool lit = std::any_of(manager->cameras.begin(), manager->cameras.end(), [](const Slot& slot) { return slot.on && slot.camera; });
    return lit ? manager->profile->darkness : Color::White;
}

// Writes into the profile, so the change reaches whatever else uses that profile. Without a
// manager or profile it does nothing.
void LightingManager::SetDarkness(Color color) {
    Ref<LightingManager> manager = Instance();
    if (manager && manager->profile) manager->profile->darkness = color;
}

// --- Lights

static Rect AreaOf(const Sprite& sprite, Vector2 size) {
    // Scales the offset along with the size, so the pivot stays at the origin: x -1 and width 2 at
    // size 3 become x -3 and width 6.
    Rect area = sprite.Area();
    return {area.x * size.x, area.y * size.y, area.width * size.x, area.height * size.y};
}

Bounds LightSprite::LocalBounds() {
    if (!sprite) return {};
    Rect area = AreaOf(*sprite, size);
    return {area.Center(), {area.width, area.height, 0}};
}

void LightSprite::Draw(DrawList& list) {
    const Sprite* shape = sprite.get();
    if (!shape || color.a <= 0) return;
    Rect area = AreaOf(*shape, size);
    const Matrix& place = object->ToWorld();
    // Cutting is costly, so the last shape is kept until the sprite, its area, the object's place
    // or the blockers change.
    bool still = cutFor == shape && cutArea == area && cutAt.origin == place.origin && cutAt.right == place.right && cutAt.up == place.up;
    if (!still || version != (blocked ? LightBlocker::Version() : 0)) {
        // 0 stands for an unblocked light. The blockers' count starts at 1 and goes up, so
        // switching blocked on or off forces a new cut.
        version = blocked ? LightBlocker::Version() : 0;
        cutFor = shape;
        cutArea = area;
        cutAt = place;
        Cut(area);
    }
    DrawItem& item = AddItem(list);
    item.Show(vertices, triangles);
    item.texture = shape->texture.get();
    item.color = item.color * color;
    item.look.additive = 255;
    item.look.lit = 0;
}

// Leaves of the sprite's area what can be seen from its pivot.
void LightSprite::Cut(Rect area) {
    // Starts as the plain sprite quad, which is the final shape when no edge is near.
    vertices.resize(4);
    triangles.assign(std::begin(SpriteShape::QuadTriangles), std::end(SpriteShape::QuadTriangles));
    SpriteShape::Simple(*sprite, area, vertices.data());
    static std::vector<LightBlocker::Edge> edges;
    edges.clear();
    if (blocked) LightBlocker::Near(WorldBounds(), edges);
    if (edges.empty()) return;

    // In the light's own space: its pivot is the origin.
    Matrix toLocal = object->ToLocal();
    // A mirrored object swaps left and right, so the ends are swapped to keep the open side on the
    // left.
    bool mirrored = cutAt.right.x * cutAt.up.y < cutAt.right.y * cutAt.up.x;
    std::erase_if(edges, [&](LightBlocker::Edge& edge) {
        edge = {toLocal.Point(edge.a), toLocal.Point(edge.b)};
        if (mirrored) std::swap(edge.a, edge.b);
        // Keeps edges that have the pivot on their left. A wall from (2, -1) to (2, 1) gives 0 * 1
        // - 2 * -2 = 4 and stays; the same wall turned round gives -4 and goes.
        return Cross(edge.b - edge.a, -edge.a) <= 0;   // seen from behind, it lets the light out
    });
    // From world units to the light's own: 0.5 at scale 2 is 0.25. The lower limit avoids a
    // division by zero.
    float into = intoWalls / std::max(object->WorldScale().x, 0.001f);
    Vertex corner = vertices[0];
    Vector2 uvStep((vertices[2].uv.x - corner.uv.x) / (vertices[2].position.x - corner.position.x),
                   (vertices[2].uv.y - corner.uv.y) / (vertices[2].position.y - corner.position.y));
    Rect filled = Rect::FromCorners(corner.position, vertices[2].position);

    static std::vector<float> angles;
    angles.clear();
    auto look = [&](Vector2 at) {
        float angle = AngleOf(at);
        // Rays just beside an edge's end tell apart what hits the wall and what passes it; without
        // them the shadow's border would slant from the corner to the next ray.
        for (float beside : {-0.02f, 0.0f, 0.02f}) angles.push_back(angle + beside);
    };
    for (const auto& edge : edges) {
        look(edge.a);
        look(edge.b);
    }
    // The rectangle's corners need rays of their own, or the fan would cut them off.
    for (float x : {filled.x, filled.x + filled.width}) {
        for (float y : {filled.y, filled.y + filled.height}) angles.push_back(AngleOf({x, y}));
    }
    // Every 7.5 degrees from -180 to 172.5, so that the fan has no wide gaps where no edge ends.
    for (int i = 0; i < 48; ++i) angles.push_back(static_cast<float>(i) * 7.5f - 180);
    std::sort(angles.begin(), angles.end());

    vertices.clear();
    triangles.clear();
    auto add = [&](Vector2 at) {
        Vertex vertex;
        vertex.position = at;
        vertex.uv = {corner.uv.x + (at.x - corner.position.x) * uvStep.x, corner.uv.y + (at.y - corner.position.y) * uvStep.y};
        vertices.push_back(vertex);
    };
    // If the pivot lies outside the sprite's area, the nearest point of the area becomes the fan's
    // centre.
    Vector2 middle(Clamp(0.0f, filled.x, filled.x + filled.width), Clamp(0.0f, filled.y, filled.y + filled.height));
    add(middle);
    for (float angle : angles) {
        Vector2 way = Direction(angle);
        // Out of the rectangle.
        float reach = Infinity;
        if (way.x != 0) reach = std::min(reach, (way.x > 0 ? filled.x + filled.width : filled.x) / way.x);
        if (way.y != 0) reach = std::min(reach, (way.y > 0 ? filled.y + filled.height : filled.y) / way.y);
        // Negative when the rectangle lies behind this ray.
        reach = std::max(reach, 0.0f);
        for (const auto& edge : edges) {
            Vector2 along = edge.b - edge.a;
            float across = Cross(way, along);
            // Ray and edge are parallel and have no single crossing.
            if (std::fabs(across) < 1e-6f) continue;
            // Solves way * distance = a + along * place. For the wall from (2, -1) to (2, 1) and
            // way (1, 0), across is 2, so distance is 4 / 2 = 2 and place is 1 / 2, its middle.
            float distance = Cross(edge.a, along) / across, place = Cross(edge.a, way) / across;
            // The slack at both ends keeps light from slipping through where two edges meet.
            if (distance > 0 && place >= -1e-4f && place <= 1.0001f) reach = std::min(reach, distance + into);
        }
        add(way * reach);
    }
    auto count = static_cast<uint32_t>(vertices.size());
    for (uint32_t i = 1; i < count; ++i) {
        // Vertex 0 is the centre, and the last triangle closes the ring: with 5 vertices it is 0,
        // 4, 1.
        for (uint32_t index : {0u, i, i + 1 < count ? i + 1 : 1u}) triangles.push_back(index);
    }
}

// --- Blockers

static std::vector<LightBlocker*> blockers;
static int blockersVersion = 1;

int LightBlocker::Version() { return blockersVersion; }

// Appends to what the caller passes in. Whole parts are ruled out by their box first, then single
// edges by theirs, so an edge may be found that only comes close to the area.
void LightBlocker::Near(const Bounds& area, std::vector<Edge>& found) {
    Rect near = Rect::FromCorners(area.Min(), area.Max());
    auto apart = [&](Vector2 low, Vector2 high) {
        return high.x < near.x || low.x > near.x + near.width || high.y < near.y || low.y > near.y + near.height;
    };
    for (const LightBlocker* blocker : blockers) {
        for (const auto& [key, part] : blocker->parts) {
            if (apart(part.low, part.high)) continue;
            for (const Edge& edge : part.edges) {
                if (!apart({std::min(edge.a.x, edge.b.x), std::min(edge.a.y, edge.b.y)}, {std::max(edge.a.x, edge.b.x), std::max(edge.a.y, edge.b.y)})) {
                    found.push_back(edge);
                }
            }
        }
    }
}

void LightBlocker::OnEnable() {
    blockers.push_back(this);
    Rebuild();
}

// The parts are kept, so enabling it again on an unmoved map only outlines chunks that changed
// meanwhile.
void LightBlocker::OnDisable() {
    std::erase(blockers, this);
    ++blockersVersion;
}

void LightBlocker::Part::Add(Edge edge) {
    // The box starts at the first edge; otherwise it would always reach to the origin.
    if (edges.empty()) low = high = edge.a;
    for (Vector2 end : {edge.a, edge.b}) {
        low = {std::min(low.x, end.x), std::min(low.y, end.y)};
        high = {std::max(high.x, end.x), std::max(high.y, end.y)};
    }
    edges.push_back(edge);
}

// Must run after the tiles or colliders change. Tilemaps are redone chunk by chunk, and other
// objects start afresh.
void LightBlocker::Rebuild() {
    ++blockersVersion;
    Ref<Tilemap> map = object->Get<Tilemap>();
    if (!map) {
        parts.clear();
        for (const Ref<Collider>& collider : object->GetAll<Collider>()) {
            Bounds bounds = collider->GetBounds();
            Vector2 low = bounds.Min(), high = bounds.Max(), corners[] = {low, {high.x, low.y}, high, {low.x, high.y}};
            // The corners run counterclockwise and are joined backwards, which puts the outside on
            // the left. Colliders count as their bounding boxes, whatever their shape.
            for (int i = 0; i < 4; ++i) parts[{}].Add({corners[(i + 1) % 4], corners[i]});
        }
        return;
    }
    // Three cells show any shift, turn or scaling of the grid; the edges are in world space and
    // would all be wrong after one.
    std::array<Vector3, 3> place{map->CellToWorld({0, 0}), map->CellToWorld({1, 0}), map->CellToWorld({0, 1})};
    if (place != builtAt) parts.clear();   // the map was moved
    builtAt = place;
    std::erase_if(parts, [&](const auto& part) { return !map->Chunks().contains(part.first); });
    for (const auto& [key, chunk] : map->Chunks()) {
        Part& part = parts[key];
        if (part.version == chunk->solidVersion) continue;
        // Also empties the edges and resets the box before the new outline.
        part = {chunk->solidVersion};
        Outline(*map, chunk->low, part);
    }
}

// Sides between a solid cell and an open one in a chunk of the map, joined to long edges row by row and column by column.
void LightBlocker::Outline(const Tilemap& map, Cell low, Part& part) {
    for (bool rows : {true, false}) {
        for (int direction : {1, -1}) {
            for (int line = 0; line < Tilemap::ChunkSize; ++line) {
                int start = -1;
                // Goes one step past the chunk to close an edge that runs up to its end. Edges
                // therefore stop at chunk borders, even where the wall goes on.
                for (int at = 0; at <= Tilemap::ChunkSize; ++at) {
                    Cell cell = low + (rows ? Cell(at, line) : Cell(line, at));
                    bool open = at < Tilemap::ChunkSize && map.Solid(cell) && !map.Solid(cell + (rows ? Cell(0, direction) : Cell(direction, 0)));
                    if (open && start < 0) start = at;
                    if (open || start < 0) continue;
                    // Solid cells 2 to 4 in row 0 with open cells above give start 2, at 5 and
                    // border 1: an edge from (2, 1) to (5, 1).
                    int border = line + (direction > 0 ? 1 : 0);
                    Vector2 a = map.CellToWorld(low + (rows ? Cell(start, border) : Cell(border, start)));
                    Vector2 b = map.CellToWorld(low + (rows ? Cell(at, border) : Cell(border, at)));
                    bool forward = rows == (direction > 0);   // the open side on the left
                    part.Add(forward ? Edge{a, b} : Edge{b, a});
                    start = -1;
                }
            }
        }
    }
}
