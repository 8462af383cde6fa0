// Where a mech can stand: on the planet's own ground, level and wide enough, with room for its body, away from the others.
#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "engine/tiles/Grid.h"
#include "game/common/OnLayer.h"
#include "game/creatures2d/body/CreatureTuning.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/enemies/mechs/finale/CreatureMechPlanetTrial.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/visit/Place_Manager.h"

namespace {

const ContactFilter Ground(LayerMask::Of({OnLayer::Platforms, OnLayer::Earth}), false), Clearance(OnLayer::Walls.With(OnLayer::EnemyBarrier), false);
constexpr float Level = 0.75f;   // least height of a ground's normal

// How far the feet reach from the middle. The tuning is already at its size, so scale touches only
// the fixed parts. Two legs, spread 0.5, length 2 and scale 1 give 0.5 + 0.2 + 0.03 + 0.12 = 0.85.
float FootReach(const CreatureTuning& t, float scale) {
    const float k = t.legCount == 2 ? 0.1f : 0.4f;
    return t.footSpread + k * t.bodyLength + 0.3f * k * scale + 0.12f * scale;
}

bool Solid(const PlanetCell& cell) {
    using Kind = PlanetCell::Rodzaj;
    const auto solid = [](Kind kind) { return kind == Kind::Ziemia || kind == Kind::Kamien || kind == Kind::KamienNieRozwalalny; };
    // One solid layer is enough; a cell without layers counts as empty.
    return cell.warstwy && std::ranges::any_of(*cell.warstwy, solid);
}

}

// --- Budget

bool CreatureMechPlanetTrial::HaveQueryBudget() {
    // The first question in a new frame resets the count. Both numbers are static, so all trials
    // share one budget.
    if (std::exchange(budgetFrame, Time::Frame()) != Time::Frame()) budgetQueries = 0;
    // Keeps room for the dearest test: one ray down, one capsule, five rays for the feet, and a
    // ray and a circle on each side make 11. After 13 queries another test may start, after 14
    // not.
    return budgetQueries + MaximumCandidateQueries <= MaximumPhysicsQueriesPerFrame;
}

// If nobody asked for budget in this frame, the count is left from an older one and reads as 0.
int CreatureMechPlanetTrial::GlobalQueriesThisFrame() { return budgetFrame == Time::Frame() ? budgetQueries : 0; }

// Relies on HaveQueryBudget having been asked in the same frame; otherwise it would add to an old
// count.
void CreatureMechPlanetTrial::CountQuery() {
    ++PhysicsQueries;
    MaximumFrameQueries = std::max(MaximumFrameQueries, ++budgetQueries);
}

// --- What there is

// The ground may have been drawn in this very frame.
void CreatureMechPlanetTrial::FlushOwnedTerrainGeometry() {
    Object& ground = *owner->generatorPlanety->object;
    // Tiles first, then the composites, then the physics, so that each step works on the result of
    // the one before.
    for (const Ref<TileCollider>& tiles : ground.GetAllBelow<TileCollider>(true)) {
        if (tiles->ActiveAndEnabled() && Ground.layers.Has(tiles->object->layer)) tiles->TakeTileChanges();
    }
    for (const Ref<CompositeCollider>& whole : ground.GetAllBelow<CompositeCollider>(true)) {
        if (whole->ActiveAndEnabled() && Ground.layers.Has(whole->object->layer)) whole->Regenerate();
    }
    Physics::Refresh();
}

std::vector<CreatureMechPlanetTrial::Model> CreatureMechPlanetTrial::BuildModels(const CreatureMechEnemyLibrary& library) {
    std::vector<Model> models;
    for (const Entry& entry : library.ValidEntries()) {
        Ref<ProceduralCreature2D> body = entry.Prefab->Get<ProceduralCreature2D>();
        // TrySpawn and JoinBattle need these parts, so a prefab that lacks one is never offered.
        if (!body || !body->profile || !entry.Prefab->Get<CreatureQztEnemyBridge>() || !entry.Prefab->Get<CreatureAgentLife2D>()) continue;
        Model model{.entry = entry, .Scale = body->sizeScale};
        model.Tuning = Shared<CreatureTuning>::New(CreatureScaleUtility2D::Rescale(*body->profile->tuning, body->sizeScale, body->massScaleMode));
        // Whichever is wider, the stance or the body, decides how much room it takes.
        model.HalfWidth = std::max(FootReach(*model.Tuning, model.Scale), model.Tuning->bodyLength / 2 + model.Tuning->bodyRadius);
        models.push_back(std::move(model));
    }
    // Stable, so models of equal width stay in the order of their ids and the choice repeats
    // itself.
    std::ranges::stable_sort(models, {}, &Model::HalfWidth);   // they come by id
    return models;
}

std::vector<CreatureMechPlanetTrial::Candidate> CreatureMechPlanetTrial::BuildCandidates() const {
    const GeneratorPlanety& planet = *owner->generatorPlanety;
    const float half = std::max(planet.GridCellSize, 0.1f) / 2;
    std::vector<Candidate> found;
    for (const auto& [key, cell] : planet.GridCellsDictionary) {
        const Shared<PlanetCell>* above = planet.GridCellsDictionary.Find(key + Cell(0, 1));
        // A surface is a solid cell with no solid one above; a missing upper cell counts as open.
        if (!cell || !Solid(*cell) || (above && *above && Solid(**above))) continue;
        // Without a grid the cell's position is taken as its lower left corner, hence the half
        // cell in both directions.
        const Vector2 centre = planet.Grid ? planet.Grid->CellCenter(key).XY() : cell->PozWSwiecie().XY() + Vector2(half, half);
        found.push_back({key, centre + Vector2(0, half)});
    }
    // The shuffle repeats for a seed only if it starts from the same order, so the keys are sorted
    // first.
    std::ranges::sort(found, {}, [](const Candidate& one) { return std::tuple(one.Key.x, one.Key.y, one.Key.z); });

    CreatureMechSeed2D seed(owner->SeedPlanety, 0x504C4143);
    // Swaps the last open place with a random one up to it. The cut to MaximumCandidates comes
    // afterwards, so it keeps places from all over the planet and not just the leftmost.
    for (int left = static_cast<int>(found.size()); left >= 2; --left) {
        std::swap(found[static_cast<size_t>(left) - 1], found[static_cast<size_t>(seed.Next(left))]);
    }
    if (found.size() > MaximumCandidates) found.resize(MaximumCandidates);
    return found;
}

// --- The test of a place

bool CreatureMechPlanetTrial::OwnGround(const RayHit& hit) const {
    const Object& at = *hit.collider->object;
    return at.GetScene() == owner->object->GetScene() && (at.IsBelow(*owner->object) || at.IsBelow(*owner->generatorPlanety->object));
}

// Finds the planet's own ground below a point, passing over hits on other things. hit means
// something only when true is returned.
bool CreatureMechPlanetTrial::GroundRay(Vector2 from, float distance, RayHit& hit) {
    CountQuery();
    const int found = Physics::Ray(from, {0, -1}, distance, Ground, hits);
    // A full buffer may have lost hits, so the place is refused.
    if (found == static_cast<int>(hits.size())) return false;
    for (int i = 0; i < found; ++i) {
        hit = hits[static_cast<size_t>(i)];
        if (hit && OwnGround(hit)) return true;
    }
    return false;
}

bool CreatureMechPlanetTrial::Spaced(Vector2 point, float halfWidth) const {
    // Only the sideways distance counts here, at whatever height.
    if (GridManager::instance && std::abs(point.x - GridManager::instance->GetCenterOfGridInWorldPoz().x) < halfWidth + 6) return false;   // there the captain comes down
    for (size_t i = 0; i < records.size(); ++i) {
        // Half widths of 1.5 and 1.5 make 7, so the floor of 8 applies; 3 and 3 make 10.
        if (Distance(point, records[i].Position) < std::max(occupiedHalfWidths[i] + halfWidth + 4, 8.0f)) return false;
    }
    return true;
}

// centre is written before the last tests, so it counts only when true is returned. The tests run
// from one ray to the many, and the first failure spares the rest.
bool CreatureMechPlanetTrial::Validate(Vector2 surface, const Model& model, bool requirePatrol, Vector2& centre) {
    const CreatureTuning& t = *model.Tuning;
    RayHit ground;
    const float above = t.standHeight + t.bodyRadius;
    // With stand height 1 and radius 0.5 the ray starts 1.75 above the surface, is 2.25 long and
    // so ends 0.5 below it.
    if (!GroundRay(surface + Vector2(0, above + 0.25f), above + 0.75f, ground) || ground.normal.y < Level) return false;
    // A hit too far from the cell's edge belongs to some other ledge than this candidate.
    if (std::abs(ground.point.y - surface.y) > std::max(owner->generatorPlanety->GridCellSize, 0.65f)) return false;
    centre = ground.point + Vector2(0, t.standHeight + 0.05f);

    CountQuery();
    // Leaves 0.08 of air on each side of the body.
    const Vector2 body(t.bodyLength + 2 * t.bodyRadius + 0.16f, 2 * t.bodyRadius + 0.16f);
    if (Physics::OverlapCapsule(centre, body, 0, Clearance, overlaps) > 0) return false;
    return HasFooting(centre, model, ground.point.y) && (!requirePatrol || HasRoomToWalk(centre, model, ground.point.y));
}

bool CreatureMechPlanetTrial::HasFooting(Vector2 centre, const Model& model, float ground) {
    const CreatureTuning& t = *model.Tuning;
    // A slope limit of 30 degrees asks for 0.87; one of 50 would allow 0.64, so Level takes over.
    const float reach = FootReach(t, model.Scale), steepest = std::max(std::cos(t.maxSlope * DegToRad), Level);
    // Five rays: with a reach of 2 they fall at -2, -1, 0, 1 and 2. One gap or step refuses the
    // place.
    for (int i = -2; i <= 2; ++i) {
        RayHit foot;
        if (!GroundRay(centre + Vector2(reach * static_cast<float>(i) / 2, 0), t.legLength + 0.2f, foot)) return false;
        if (foot.normal.y < steepest || std::abs(foot.point.y - ground) > 0.13f * model.Scale) return false;
    }
    return true;
}

bool CreatureMechPlanetTrial::HasRoomToWalk(Vector2 centre, const Model& model, float ground) {
    const CreatureTuning& t = *model.Tuning;
    const float aside = t.bodyLength / 2 + t.bodyRadius + 0.28f * model.Scale + 1;
    // Both sides have to be open. The ground may differ by a step here, while HasFooting wants it
    // nearly level.
    for (float side : {-aside, aside}) {
        const Vector2 next = centre + Vector2(side, 0);
        RayHit foot;
        if (!GroundRay(next, t.legLength + 0.2f, foot) || foot.normal.y < Level || std::abs(foot.point.y - ground) > t.maxStepUp) return false;
        CountQuery();
        if (Physics::OverlapCircle(next, t.bodyRadius + 0.08f, Clearance, overlaps) > 0) return false;
    }
    return true;
}
