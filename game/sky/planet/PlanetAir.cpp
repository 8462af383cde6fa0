/*
 * Draws a planet's look from space into one mesh and fades it as the view comes near. Build marks
 * which cells hold ground, blurs that map once for the ground's soft edge and again for the air,
 * turns both into vertex colours and lays a sharp outline with moss over them. LateUpdate then
 * sets one opacity for all renderers below, from the distance or, after the first walk outside,
 * from a short fade. Build must have run before, as LateUpdate does nothing without its renderer.
 */
#include "game/sky/planet/PlanetAir.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/sky/space/PlanetAtmosphere.h"

DESCRIBE(PlanetAir, MyFunctionSkr, Clouds, gone, whole)

namespace {

constexpr int Margin = 9;   // cells of air around the grid

// How much ground lies around each corner of the cells: 1 deep inside, 0 far outside, and 0.5 along a smooth edge.
class Nearness {
public:
    // Cells are shifted by Margin, so the glow has room on all sides: a grid of 100 by 60 gives
    // 118 by 78 corners.
    explicit Nearness(const GeneratorPlanety& planet, Cell cells) : columns(cells.x + 2 * Margin), rows(cells.y + 2 * Margin), values(static_cast<size_t>(columns * rows)) {
        for (const auto& [place, cell] : planet.GridCellsDictionary) {
            const Ref<Tilemap> shown[] = {planet.TmapContrZiemia->tilemap, planet.TmapContrKamien->tilemap, planet.TileDrugiPlan};
            if (std::ranges::none_of(shown, [&](const Ref<Tilemap>& map) { return map && map->HasTile(place); })) continue;   // open air
            const Cell at = place + Cell(Margin, Margin);
            if (at.x >= 0 && at.y >= 0 && at.x < columns && at.y < rows) values[Index(at.x, at.y)] = 1;
        }
    }
    void Blur(int reach, int times) {
        for (int i = 0; i < times; ++i) {
            // Values lie column after column, so a step of rows walks along x and a step of 1
            // along y. Blurring one axis after the other equals a square blur at less cost.
            Pass(columns, rows, rows, 1, reach);
            Pass(rows, columns, 1, rows, reach);
        }
    }
    // Around all ground, in corners; a planet without any counts as one corner.
    Bounds Edge() const {
        std::optional<Bounds> land;
        for (int x = 0; x < columns; ++x) {
            for (int y = 0; y < rows; ++y) {
                const Vector3 at(static_cast<float>(x), static_cast<float>(y));
                if ((*this)(x, y) < 0.5f) continue;
                if (land) land->Include(at);
                else land = Bounds(at, {2, 2, 0});
            }
        }
        // The size of 2 also keeps the extents above zero for a single corner or none; Build
        // divides by them.
        return land.value_or(Bounds({}, {2, 2, 0}));
    }
    float operator()(int x, int y) const { return values[Index(x, y)]; }
    // Beyond the map counts as open, so ground at its border still gets an edge.
    bool Solid(int x, int y) const { return x >= 0 && y >= 0 && x < columns && y < rows && (*this)(x, y) > 0.5f; }
    const int columns, rows;

private:
    size_t Index(int x, int y) const { return static_cast<size_t>(x * rows + y); }
    // Each value becomes the mean of those around it in its line.
    void Pass(int length, int lines, int step, int between, int reach) {
        std::vector<float> line(static_cast<size_t>(length));
        for (int i = 0; i < lines; ++i) {
            float* first = &values[static_cast<size_t>(i * between)];
            // Works from a copy, since the sum still has to subtract old values that have been
            // overwritten by then.
            for (int k = 0; k < length; ++k) line[static_cast<size_t>(k)] = first[k * step];
            float sum = 0;
            // A running sum that starts early to fill its window. With a reach of 1, k = -1 adds
            // the first value, k = 0 adds the second and writes their sum divided by 3. What lies
            // past the ends counts as 0, so values fade there.
            for (int k = -reach; k < length; ++k) {
                if (k + reach < length) sum += line[static_cast<size_t>(k + reach)];
                if (k - reach - 1 >= 0) sum -= line[static_cast<size_t>(k - reach - 1)];
                if (k >= 0) first[k * step] = sum / static_cast<float>(2 * reach + 1);
            }
        }
    }
    std::vector<float> values;
};

Color Over(Color front, Color back) {
    // The usual blend of two see-through colours: with 0.5 over 0.5 the alpha is 0.75, and the
    // front has two thirds of the colour. The check below avoids dividing by zero where both are
    // clear.
    const float alpha = front.a + back.a * (1 - front.a);
    return alpha > 0 ? Lerp(back, front, front.a / alpha).WithAlpha(alpha) : Color::Clear;
}

// Eased share of the way between the two; they must differ.
float Rise(float from, float to, float value) { return SmoothStep(0, 1, (value - from) / (to - from)); }

// The sun stands at the upper left, as on every drawing. 1: right below it, -1: midnight. `place`: from the planet's middle,
// in half widths.
float Daylight(Vector2 place) { return Clamp(Dot(place, {-0.55f, 0.83f}), -1, 1); }

struct Tones {
    // Light is mixed from horizon, so horizon has to stay declared before it.
    Color horizon, light = Lerp(horizon, Color::White, 0.22f), night = Color::Hex(0x150e33);

    // ground, air: how much of it is around, 0 to 1
    Color At(float ground, float air, float day) const {
        // The rim is strongest on the smooth edge: 1 at a ground of 0.5, 0.5 at 0.25, and 0 both
        // deep inside and far outside.
        const float inside = Rise(0.3f, 0.7f, ground), rim = Clamp01(1 - std::fabs(ground - 0.5f) * 2), sun = Rise(-0.8f, 0.7f, day), outside = Clamp01(air * 2);
        const Color glow = Lerp(Lerp(night, horizon, 0.45f), light, sun).WithAlpha(rim * (0.12f + 0.3f * sun));
        const Color lit = light.WithAlpha(inside * 0.36f * Rise(0.1f, 1, day)), dark = night.WithAlpha(inside * 0.7f * Rise(-0.35f, 0.85f, -day));
        // Squaring makes the halo thin out quickly: air of 0.25 gives an outside of 0.5, and so a
        // quarter of the strength. The factor with inside keeps it off the ground.
        const Color halo = horizon.WithAlpha((1 - inside) * outside * outside * (0.12f + 0.28f * sun));
        // From back to front: halo, night, daylight, and the glowing rim on top.
        return Over(glow, Over(lit, Over(dark, halo)));
    }
};

// The ground's edge as one sees it from space: an inked line all around, and moss that hangs over what is open above.
class Edging {
public:
    Edging(Mesh& mesh, float cell, Color moss) : mesh(mesh), cell(cell), moss(moss) {}
    void Draw(const Nearness& ground, Vector3 first) {
        for (bool line : {true, false}) {   // moss lies over all lines
            for (int x = 0; x < ground.columns; ++x) {
                for (int y = 0; y < ground.rows; ++y) {
                    if (!ground.Solid(x, y)) continue;
                    const Vector2 middle = first.XY() + Vector2(static_cast<float>(x), static_cast<float>(y)) * cell;
                    const bool open = !ground.Solid(x, y + 1);
                    // A side is inked only where its neighbour is open, so no lines run through
                    // the ground. Each line is longer than the cell by its own thickness, which
                    // closes the corners.
                    if (line && !ground.Solid(x - 1, y)) Box(middle - Vector2(cell / 2, 0), {Line, cell + Line}, Ink);
                    if (line && !ground.Solid(x + 1, y)) Box(middle + Vector2(cell / 2, 0), {Line, cell + Line}, Ink);
                    if (line && !ground.Solid(x, y - 1)) Box(middle - Vector2(0, cell / 2), {cell + Line, Line}, Ink);
                    if (open) Hang(middle + Vector2(0, cell / 2), line);
                }
            }
        }
    }

private:
    static constexpr float Line = 0.7f, Deep = 0.9f;   // world units
    static constexpr Color Ink = Color::Hex(0x241a3d);
    void Box(Vector2 middle, Vector2 size, Color color) {
        const Vector2 half = size / 2;
        Fan({middle + Vector2(-half.x, -half.y), middle + Vector2(-half.x, half.y), middle + Vector2(half.x, half.y), middle + Vector2(half.x, -half.y)}, color);
    }
    void Hang(Vector2 top, bool line) {
        // Called once for ink and once for moss. The ink shape is larger by half a line on each
        // side, and that border stays visible around the moss.
        const float more = line ? Line : 0;
        Box(top - Vector2(0, Deep / 2), {cell + more, Deep + more}, line ? Ink : moss);
        for (float side : {-0.25f, 0.25f}) {
            const float radius = cell / 4 + more / 2;
            std::vector<Vector2> lobe;
            // Half a circle downwards in seven points. Two such lobes, a quarter cell to either
            // side of the middle and as wide in radius, span the cell.
            for (int i = 0; i <= 6; ++i) lobe.push_back(top + Vector2(side * cell + radius * std::cos(Pi * static_cast<float>(i) / 6), -Deep - radius * std::sin(Pi * static_cast<float>(i) / 6)));
            Fan(lobe, line ? Ink : moss);
        }
    }
    // Triangles spread from the first corner, so the corners must go around a convex shape in
    // order: four give two triangles, seven give five.
    void Fan(const std::vector<Vector2>& corners, Color color) {
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (Vector2 at : corners) mesh.vertices.push_back({at, {}, Color32(color), {}});
        for (uint32_t i = 2; i < corners.size(); ++i) mesh.triangles.insert(mesh.triangles.end(), {first, first + i - 1, first + i});
    }
    Mesh& mesh;
    const float cell;
    const Color moss;
};

}

void PlanetAir::Build(const KolorystykaPlanet& scheme) {
    const GridManager& grid = *GridManager::instance;
    Nearness ground(*GeneratorPlanety::instance, {grid.width, grid.height});
    // Copied before the blur, because the outline follows whole cells. The air in turn starts from
    // the blurred ground and spreads further.
    const Nearness solid = ground;
    ground.Blur(1, 2);
    Nearness air = ground;
    air.Blur(3, 2);
    const Tones tones{PlanetAtmosphere::HorizonColor(scheme)};
    const Bounds land = ground.Edge();
    // Corner (Margin, Margin) falls half a tile inside the grid's bottom left, the middle of its
    // first cell.
    const Vector3 corner = grid.GetBottmLeftOfGridInWorldPoz() - Vector3(Margin - 0.5f, Margin - 0.5f) * grid.tileSize;

    if (!shown) shown = object->GetOrAdd<MeshRenderer>();
    // The mesh is made once and refilled, so Build can run again for another scheme.
    if (!drawn) drawn = shown->mesh = Mesh::Make("PlanetAir");
    Mesh& mesh = *drawn;
    mesh.Clear();
    for (int x = 0; x < ground.columns; ++x) {
        for (int y = 0; y < ground.rows; ++y) {
            const Vector3 at(static_cast<float>(x), static_cast<float>(y)), from = at - land.center;
            // Measured from the land's middle in half widths, as Daylight wants it.
            const float day = Daylight({from.x / land.extents.x, from.y / land.extents.y});
            mesh.vertices.push_back({corner + at * grid.tileSize, {}, Color32(tones.At(ground(x, y), air(x, y), day)), {}});
        }
    }
    const auto rows = static_cast<uint32_t>(ground.rows), corners = static_cast<uint32_t>(mesh.vertices.size());
    // Corners are stored column by column: i + 1 is the one above, i + rows the one to the right.
    // The top of a column is skipped, as its i + 1 already belongs to the next column; so are
    // squares that are clear at all four corners.
    for (uint32_t i = 0; i + rows + 1 < corners; ++i) {
        const uint32_t around[] = {i, i + 1, i + rows + 1, i + rows};
        const bool seen = std::ranges::any_of(around, [&](uint32_t one) { return mesh.vertices[one].color.a > 0; });
        if (seen && (i + 1) % rows != 0) mesh.triangles.insert(mesh.triangles.end(), {i, i + 1, i + rows + 1, i, i + rows + 1, i + rows});
    }
    constexpr Color Moss = Color::Hex(0x4fb9ae);
    // Added after the air's triangles, so that it is drawn over them within the same mesh.
    Edging(mesh, grid.tileSize, Lerp(Moss, scheme.LeafColor, scheme.LeafColor.a).WithAlpha(1)).Draw(solid, corner);
    mesh.Changed();

    if (!Clouds) return;
    Clouds->SetPosition(corner + land.center * grid.tileSize);
    Clouds->SetLocalScale(std::max(land.extents.x, land.extents.y) * grid.tileSize);
    for (const Ref<SpriteRenderer>& cloud : Clouds->GetAllBelow<SpriteRenderer>()) {
        // With the parent scaled to the land, local positions are taken as half widths and go
        // straight into Daylight.
        cloud->color = Lerp(Lerp(tones.night, tones.horizon, 0.5f), Lerp(tones.horizon, Color::White, 0.6f), InverseLerp(-0.9f, 0.4f, Daylight(cloud->object->LocalPosition().XY())));
    }
}

void PlanetAir::LateUpdate() {
    if (!shown) return;
    const Ref<Camera> camera = MyFunctionSkr->WorldCamera();
    if (!camera) return;
    // Once he has been outside, there are holes in the ground that it doesn't know.
    const bool visited = MojaPlaneta::instance && MojaPlaneta::instance->WyszedlPierwszyRazZEStatku;
    constexpr float Fades = 0.5f;   // s
    // Before the first walk, a distance of 70 lies halfway between 45 and 95 and gives 0.5.
    // Afterwards the value only falls, by 0.2 for a frame of 0.1 s; from the initial -1 it goes to
    // 0 at once, so no fade plays.
    const float away = visited ? std::max(shownAway - Time::Delta() / Fades, 0.0f) : Rise(gone, whole, object->Position().z - camera->object->Position().z);
    // Renderers are touched only when the value changes. The initial -1 can't equal a real value,
    // so the first frame is applied.
    if (std::exchange(shownAway, away) == away) return;
    for (const Ref<Renderer>& part : object->GetAllBelow<Renderer>()) {
        part->forceOff = away <= 0;
        // Starts from the renderer's present values, so that only the colour is replaced.
        ShaderValues own = part->Values();
        own.Set("_Color", Color::White.WithAlpha(away));
        part->SetValues(own);
    }
}

void PlanetAir::OnDestroy() { Discard(drawn); }
