/*
 * Holds the settings of colliders and turns them into convex pieces for the physics world. Setters
 * store the value first and then, while the collider is on, ask the world for as much work as the
 * change needs: Reshape for geometry, ApplyMaterial for friction and bounce, Refilter for layers.
 * Each Build appends its pieces to the list, placed by the given FlatPlace, and adds nothing for a
 * shape without extent. Tile and composite colliders leave Build empty, as their shapes come from
 * elsewhere.
 */
#include "engine/physics/Collider.h"

#include "engine/object/Describe.h"
#include "engine/physics/World.h"

DESCRIBE(Collider, trigger, inComposite, density, friction, bounce, offset, meets)
DESCRIBE_FROM(CircleCollider, Collider, radius)
DESCRIBE_FROM(BoxCollider, Collider, size, edgeRadius)
DESCRIBE_FROM(CapsuleCollider, Collider, size)
DESCRIBE_FROM(PolygonCollider, Collider, points)
DESCRIBE_FROM(EdgeCollider, Collider, points, edgeRadius)
DESCRIBE_FROM(OutlineCollider, EdgeCollider)
DESCRIBE_FROM(TileCollider, Collider, TakeTileChanges)
DESCRIBE_FROM(CompositeCollider, Collider, Regenerate)

void Collider::OnEnable() { PhysicsWorld::Get().Add(*this); }
void Collider::OnDisable() { PhysicsWorld::Get().Remove(*this); }

// Null while off. Use this instead of `state` where shapes or the body are read, so that changes
// still waiting are included.
ColliderState* Collider::Current() const {
    if (state) PhysicsWorld::Get().Refresh();
    return state;
}

// While off there is nothing to do: the fields are kept, and OnEnable hands the collider to the
// world with them.
void Collider::Reshape() {
    if (state) PhysicsWorld::Get().Change(*state);
}

void Collider::SetTrigger(bool on) {
    if (trigger == on) return;
    trigger = on;
    if (!state) return;
    PhysicsWorld& world = PhysicsWorld::Get();
    // Pairs made under the old setting are dropped before the change, so none lives on as the
    // wrong sort of contact.
    world.ForgetPairs(*state);
    world.Change(*state);
    // Members of a composite are changed along with it, as their shapes are part of it.
    for (ColliderState* member : state->members) world.Change(*member);
}

void Collider::SetOffset(Vector2 value) {
    offset = value;
    Reshape();
}

void Collider::SetDensity(float value) {
    density = value;
    // Density matters to the body's mass as well as to the shape, so the body is marked for
    // weighing too. A collider may have no body.
    if (state && state->body) PhysicsWorld::Get().WeighAgain(*state->body);
    Reshape();
}

void Collider::SetFriction(float value) {
    friction = value;
    if (state) PhysicsWorld::Get().ApplyMaterial(*state);
}

void Collider::SetBounce(float value) {
    bounce = value;
    if (state) PhysicsWorld::Get().ApplyMaterial(*state);
}

void Collider::SetMeets(LayerMask layers) {
    if (meets == layers) return;
    meets = layers;
    if (!state) return;
    // The state takes over the new mask before the pairs are filtered again. The shape stays as it
    // is, so no Reshape is needed.
    state->TakeLayer();
    PhysicsWorld::Get().Refilter(*state);
}

void Collider::SetInComposite(bool on) {
    inComposite = on;
    Reshape();
}

// While on, the answer is the body the world has assigned, which may be none. While off, it is
// looked up through the object's parents.
Ref<Body> Collider::GetBody() const {
    if (const ColliderState* now = Current()) return now->body ? now->body->body : nullptr;
    return object->GetAbove<Body>(true);
}

Bounds Collider::GetBounds() const {
    // Starts inside out, so the first piece sets all four sides, and low stays above high if there
    // is none.
    Vector2 low(Infinity, Infinity), high(-Infinity, -Infinity);
    auto include = [&](const Convex& shape) {
        Vector2 from, to;
        shape.Reach(from, to);
        low = {std::min(low.x, from.x), std::min(low.y, from.y)};
        high = {std::max(high.x, to.x), std::max(high.y, to.y)};
    };
    if (const ColliderState* now = Current()) {
        now->EachPiece([&](const ShapePiece& piece) { include(piece.World()); });
    } else {
        std::vector<Convex> shapes;
        // While off there are no stored pieces, so they are built just for this answer. Tile and
        // composite colliders build none and get the empty box below.
        Build(FlatPlace(object->ToWorld()), shapes);
        for (const Convex& shape : shapes) include(shape);
    }
    Vector3 position = object->Position();
    // Without a piece the box has no size and sits at the object, rather than reaching to
    // infinity.
    if (low.x > high.x) return {position, {}};
    return Bounds::FromCorners({low.x, low.y, position.z}, {high.x, high.y, position.z});
}

// --- Shapes

void CircleCollider::SetRadius(float value) {
    radius = value;
    Reshape();
}

void CircleCollider::Build(const FlatPlace& place, std::vector<Convex>& shapes) const {
    // A circle stays a circle under uneven scale and takes the larger one: radius 0.5 at scale 2
    // by 3 becomes 1.5. A negative radius counts as positive.
    float size = std::fabs(radius) * place.LargestScale();
    if (size > 0) shapes.push_back(Convex::Point(place.Point(offset), size));
}

void BoxCollider::SetSize(Vector2 value) {
    size = value;
    Reshape();
}

void BoxCollider::SetEdgeRadius(float value) {
    edgeRadius = value;
    Reshape();
}

void BoxCollider::Build(const FlatPlace& place, std::vector<Convex>& shapes) const {
    FlatPlace there = place;
    // The offset is placed with the object's turn and scale and becomes the new origin, so the box
    // is centred on it.
    there.origin = place.Point(offset);
    Convex box =
        Convex::Box(there, {std::fabs(size.x), std::fabs(size.y)}, std::max(edgeRadius, 0.0f) * place.LargestScale());
    // A flat box is kept if it is rounded, since the radius still gives it thickness. Without one,
    // an area up to 1e-8 is dropped.
    if (box.Area() > 1e-8f || box.radius > 0) shapes.push_back(box);
}

void CapsuleCollider::SetSize(Vector2 value) {
    size = value;
    Reshape();
}

void CapsuleCollider::Build(const FlatPlace& place, std::vector<Convex>& shapes) const {
    FlatPlace there = place;
    there.origin = place.Point(offset);
    Convex capsule = Convex::Capsule(there, size);
    // A capsule without a radius is left out.
    if (capsule.radius > 0) shapes.push_back(capsule);
}

void PolygonCollider::SetPoints(std::vector<Vector2> value) {
    points = std::move(value);
    Reshape();
}

void PolygonCollider::Build(const FlatPlace& place, std::vector<Convex>& shapes) const {
    std::vector<Vector2> outline;
    // The offset is added in the object's own space, before turn and scale. The outline may be
    // concave; CutConvex splits it into the convex pieces the solver can take.
    for (Vector2 point : points) outline.push_back(place.Point(point + offset));
    std::vector<Convex> pieces = CutConvex(std::move(outline));
    shapes.insert(shapes.end(), pieces.begin(), pieces.end());
}

void EdgeCollider::SetPoints(std::vector<Vector2> value) {
    points = std::move(value);
    Reshape();
}

void EdgeCollider::SetEdgeRadius(float value) {
    edgeRadius = value;
    Reshape();
}

void EdgeCollider::Build(const FlatPlace& place, std::vector<Convex>& shapes) const {
    float radius = std::max(edgeRadius, 0.0f) * place.LargestScale();
    // Four points give three segments, and fewer than two give none. The line stays open and
    // encloses nothing.
    for (size_t i = 1; i < points.size(); ++i) {
        shapes.push_back(Convex::Segment(place.Point(points[i - 1] + offset), place.Point(points[i] + offset), radius));
    }
}

void OutlineCollider::Build(const FlatPlace& place, std::vector<Convex>& shapes) const {
    EdgeCollider::Build(place, shapes);
    // With two points the closing segment would lie on top of the first. From three on it joins
    // the last to the first, so three points give three segments.
    if (points.size() < 3) return;
    float radius = std::max(edgeRadius, 0.0f) * place.LargestScale();
    shapes.push_back(
        Convex::Segment(place.Point(points.back() + offset), place.Point(points.front() + offset), radius));
}

void TileCollider::Build(const FlatPlace&, std::vector<Convex>&) const {}   // see PhysicsWorld::RebuildTiles
void TileCollider::TakeTileChanges() { Physics::Refresh(); }

void CompositeCollider::Build(const FlatPlace&, std::vector<Convex>&) const {}   // its members have the shapes
void CompositeCollider::Regenerate() { Physics::Refresh(); }
