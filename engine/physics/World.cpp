/*
 * Keeps a Box2D world and the engine's objects in agreement. Bodies and colliders that are added
 * get a state of their own, and later changes to them wait in queues until Refresh turns them into
 * shapes, tree entries and masses. Step hands the bodies' settings and requests to the solver,
 * lets it run, and Finish reads the result back into the pair of poses before and now. ShowPoses
 * draws between those two, so the shown pose on the object can differ from the solved one, and
 * BeginStep puts the solved one back. Code that compares or moves poses must therefore know which
 * of shown, now and before it means.
 */
#include "engine/physics/World.h"

#include <algorithm>
#include <utility>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/physics/Joint.h"
#include "engine/time/Time.h"

namespace {

std::unique_ptr<PhysicsWorld> world;
// A cleared engine state drops the world, and the next Get() builds a new one. A reference from
// Get() must not be kept across that moment.
const EngineHook clear(Engine::Moment::ClearState, [] { world.reset(); });

// The solver cuts off what moves farther in one go.
constexpr float FarthestMove = 1.9f;
constexpr int MostParts = 4;
constexpr float FarthestInAll = FarthestMove * MostParts;   // in a step: what fell out of the world would slow all others down

// The solver keeps polygons apart by a skin. They are made smaller by it, so that they meet where they are drawn. A
// thinner one would let bodies that lie still on a line count as colliding anew in every step, and never sleep.
constexpr float Skin = 0.02f;

// Turns the up vector and measures where it points, so a tilt out of the plane still gives an
// angle. A quarter turn around Z sends up to (-1, 0), and atan2(1, 0) gives 90. The result lies
// between -180 and 180, so whole turns are lost here.
float AngleInPlane(const Quaternion& rotation) {
    Vector3 up = rotation * Vector3(0, 1, 0);
    return std::atan2(-up.x, up.y) * RadToDeg;
}

// Corners are compared by index: the same outline begun at another corner counts as different. The
// tolerance grows with the distance from the origin, as float rounding does. For a corner at (600,
// 400) the squared limit is 1e-9 + 1000 * 1000 * 1e-13, which is a distance of about 0.0003.
bool SameShape(const Convex& a, const Convex& b) {
    if (a.count != b.count || std::fabs(a.radius - b.radius) > 1e-5f) return false;
    for (int i = 0; i < a.count; ++i) {
        float size = std::fabs(a.points[i].x) + std::fabs(a.points[i].y);
        if ((a.points[i] - b.points[i]).LengthSquared() > 1e-9f + size * size * 1e-13f) return false;
    }
    return true;
}

}

bool IsSound(Vector2 value, const Component& about, const char* what) {
    if (std::isfinite(value.x) && std::isfinite(value.y)) return true;
    Log::Error(std::string(what) + " of a body is no number; it is left out", &about);
    return false;
}

PhysicsWorld& PhysicsWorld::Get() {
    if (!world) world = std::make_unique<PhysicsWorld>();
    return *world;
}

PhysicsWorld::PhysicsWorld() {
    solver.SetContactFilter(this);
    solver.SetContactListener(this);
    // Step may call the solver several times for one engine step. Forces have to last through all
    // those parts, so they are cleared by hand after the last one.
    solver.SetAutoClearForces(false);
    b2BodyDef still;
    ground = solver.CreateBody(&still);
}

// Takes a world point into the frame of the shown pose, not the solved one. With the body shown at
// (2, 0) and turned by 90 degrees, the point (2, 3) becomes (3, 0).
b2Vec2 BodyState::Frame(Vector2 point) const {
    b2Rot turn(shownAngle * DegToRad);
    return b2MulT(turn, ToB2(point - shown));
}

void BodyState::SetFacing(const Quaternion& given, float at) {
    // What remains of the rotation once the turn in the plane is taken out. RotationAt puts a new
    // turn in front of it, so an object tilted in space keeps its tilt while the solver turns it.
    // Without a tilt the product is skipped.
    facing = Quaternion::AroundZ(-at) * given;
    tilted = facing.x != 0 || facing.y != 0;
}

Quaternion BodyState::RotationAt(float at) const {
    const Quaternion turn = Quaternion::AroundZ(at);
    return tilted ? turn * facing : turn;
}

// --- Objects and their parts

PhysicsWorld::Here& PhysicsWorld::HereOn(Object& object) {
    size_t slot = Living::Slot(object);
    // Grows past the slot asked for, with room to spare: slot 100 makes 214 entries. The entries
    // are held by pointer, so a Here reference stays valid when the table grows.
    if (slot >= here.size()) here.resize(slot * 3 / 2 + 64);
    if (!here[slot]) {
        here[slot] = std::make_unique<Here>();
        object.Watch(Watcher::Physics);
    }
    return *here[slot];
}

PhysicsWorld::Here* PhysicsWorld::Look(const Object& object) const {
    size_t slot = Living::Slot(object);
    return slot < here.size() ? here[slot].get() : nullptr;
}

// Needs an entry to exist for the object. It goes only when neither a body nor a collider is left
// on it, and the watch on the object's moves ends with it.
void PhysicsWorld::Leave(Object& object) {
    std::unique_ptr<Here>& left = here[Living::Slot(object)];
    if (left->body || !left->colliders.empty()) return;
    left.reset();
    object.Watch(Watcher::Physics, false);
}

// The search begins at the object itself and climbs, so the nearest body wins. Null means that no
// body stands on the way up, and a collider there stands by itself.
BodyState* PhysicsWorld::BodyFor(const Object& object) const {
    for (const Object* at = &object; at; at = at->Parent().get()) {
        if (Here* found = Look(*at); found && found->body) return found->body;
    }
    return nullptr;
}

// What stands in the interface, such as a ship's room as an icon, touches nothing and is found by nobody.
void PhysicsWorld::Add(Body& body) {
    if (body.object->InInterface()) return;
    auto* state = new BodyState{.body = &body, .object = body.object};
    state->freshFor = search;
    body.state = state;
    // This has to come before the FindAbove calls below, because BodyFor finds bodies through this
    // entry.
    HereOn(*body.object).body = state;

    // A damaged saved game may have put it there; the solver takes no such place.
    if (Vector3 place = body.object->Position(); !std::isfinite(place.x + place.y)) {
        // The sum in the condition is finite only when both coordinates are: infinity plus minus
        // infinity is NaN. The depth z is kept if it is sound by itself.
        Log::Error("A body stands beyond all bounds and is put back to the middle", &body);
        body.object->SetPosition({0, 0, std::isfinite(place.z) ? place.z : 0});
    }
    Quaternion rotation = body.object->Rotation();
    Vector3 position = body.object->Position();
    state->now = state->before = state->shown = position;
    state->z = position.z;
    state->angle = state->angleBefore = state->shownAngle = AngleInPlane(rotation);
    state->SetFacing(rotation, state->angle);
    state->rotation = rotation;
    NoteLocalPose(*state);

    b2BodyDef def;
    def.type = body.kind == BodyKind::Dynamic     ? b2_dynamicBody
               : body.kind == BodyKind::Kinematic ? b2_kinematicBody
                                                  : b2_staticBody;
    def.position = ToB2(state->now);
    def.angle = state->angle * DegToRad;
    def.enabled = body.simulated;
    def.linearVelocity = ToB2(body.velocity);
    def.angularVelocity = body.angularVelocity * DegToRad;
    def.userData.pointer = reinterpret_cast<uintptr_t>(state);
    state->solved = solver.CreateBody(&def);
    bodies.push_back(state);
    WeighAgain(*state);
    FindAbove(*state);

    // Colliders that stood by themselves, or belonged to a body farther up, are its own now.
    std::vector<Object*> open{body.object};
    // Walks the tree below the body. A branch with a body of its own is not entered, since its
    // colliders belong to that one, but that body must learn who is above it now. Colliders are
    // merely queued here; Rebuild hands them over.
    while (!open.empty()) {
        Object* object = open.back();
        open.pop_back();
        if (Here* found = Look(*object)) {
            if (found->body && found->body != state) {
                FindAbove(*found->body);
                continue;
            }
            for (ColliderState* collider : found->colliders) Change(*collider);
        }
        open.insert(open.end(), object->Children().begin(), object->Children().end());
    }
}

void PhysicsWorld::Remove(Body& body) {
    // Taking the state out of the body first makes a second call do nothing.
    BodyState* state = std::exchange(body.state, nullptr);
    if (!state) return;
    body.velocity = {};
    body.angularVelocity = 0;
    Look(*state->object)->body = nullptr;
    Leave(*state->object);
    for (ColliderState* collider : state->colliders) {
        // The pieces go while the collider still names this body and the solver's body still
        // exists, since their fixtures hang on it. Once queued, the collider finds the next body
        // farther up, or stands by itself.
        DropPieces(*collider);
        collider->body = nullptr;
        Change(*collider);
    }
    std::erase(bodies, state);
    std::erase(nested, state);
    // DropPieces above asks for a new weighing of this very body, so the queue has to be cleaned
    // after that loop, or it would keep a pointer to a deleted state.
    std::erase(unweighed, state);
    if (state->strayed) std::erase(strayed, state);
    // Goes over a copy, because FindAbove takes entries out of nested and puts them in again.
    for (BodyState* other : std::vector<BodyState*>(nested)) {
        if (other->above == state) FindAbove(*other);
    }
    for (Joint* joint : joints) {
        // Box2D destroys the joints of a body along with it. They are untied before that, or
        // joint->tied would point to freed memory.
        if (joint->tied && (joint->tied->GetBodyA() == state->solved || joint->tied->GetBodyB() == state->solved))
            Untie(*joint);
    }
    solver.DestroyBody(state->solved);
    delete state;
}

void PhysicsWorld::Add(Collider& collider) {
    if (collider.object->InInterface()) return;
    auto* state = new ColliderState{&collider, collider.object};
    state->freshFor = search;
    collider.state = state;
    state->TakeLayer();
    HereOn(*collider.object).colliders.push_back(state);
    colliders.push_back(state);
    if (!ignoredPairs.empty()) state->ignores = true;
    if (dynamic_cast<TileCollider*>(&collider)) tiled.push_back(state);
    if (dynamic_cast<CompositeCollider*>(&collider)) {
        // Members that were there before their composite are queued again, so that Rebuild finds
        // it and enters them in its list.
        for (const Ref<Collider>& member : collider.object->GetAllBelow<Collider>()) {
            if (member->inComposite && member->state) Change(*member->state);
        }
    }
    Change(*state);
}

void PhysicsWorld::Remove(Collider& collider) {
    ColliderState* state = std::exchange(collider.state, nullptr);
    if (!state) return;
    std::vector<ContactNotice> ends;
    // The notices are gathered while the state and its pairs still exist, and told after the state
    // is deleted. Whatever runs in Tell then finds the lists here already in order.
    if (!collider.object->Active()) ends = EndsOf(*state);
    ForgetPairs(*state);
    DropPieces(*state);
    if (state->composite) std::erase(state->composite->members, state);
    // The members outlive their composite. They lose the pieces made in its name and are queued,
    // to be built again by themselves or for another composite above them.
    for (ColliderState* member : state->members) {
        DropPieces(*member);
        member->composite = nullptr;
        Change(*member);
    }
    if (state->body) {
        std::erase(state->body->colliders, state);
        WeighAgain(*state->body);
    }
    if (state->still) solver.DestroyBody(state->still);
    std::erase(Look(*state->object)->colliders, state);
    Leave(*state->object);
    std::erase(colliders, state);
    std::erase(tiled, state);
    if (state->waits) std::erase(changed, state);
    delete state;
    for (ContactNotice& end : ends) end.Tell();
}

// The flag keeps a collider from standing in the queue twice, however often it changes before the
// next Refresh. Remove relies on it too, to know whether the queue has to be searched.
void PhysicsWorld::Change(ColliderState& collider) {
    if (collider.waits) return;
    collider.waits = true;
    changed.push_back(&collider);
}

void PhysicsWorld::Refresh() {
    static std::vector<Ref<Object>> moved;
    Object::TakeMoved(Watcher::Physics, moved);
    // All moves are taken before any collider is rebuilt, because Rebuild measures a collider
    // against its body's shown pose. When a body and its colliders moved together, the local shape
    // comes out the same and Shape keeps the pieces.
    for (const Ref<Object>& object : moved) {
        Here* found = Look(*object);
        if (!found) continue;
        if (found->body) TakeMove(*found->body);
        for (ColliderState* collider : found->colliders) Change(*collider);
    }
    for (ColliderState* collider : tiled) {
        if (!collider->waits && TilesChanged(*collider)) Change(*collider);
    }
    if (changed.empty() && unweighed.empty()) return;
    // Goes by index, so that entries added to the queue meanwhile are still reached. The waiting
    // flag falls after Rebuild, so a collider that changes itself during its own rebuild is not
    // queued once more.
    for (size_t i = 0; i < changed.size(); ++i) {
        ColliderState* collider = changed[i];
        Rebuild(*collider);
        collider->waits = false;
    }
    changed.clear();
    // The weighing comes after the rebuilds, because those change the pieces that the mass is
    // summed from.
    for (size_t i = 0; i < unweighed.size(); ++i) {
        if (unweighed[i]->body->kind == BodyKind::Dynamic) UpdateMass(*unweighed[i]);   // others when somebody asks
    }
    unweighed.clear();
}

// --- Shapes

void PhysicsWorld::Rebuild(ColliderState& collider) {
    BodyState* body = BodyFor(*collider.object);
    ColliderState* composite = nullptr;
    if (collider.collider->inComposite) {
        // Climbs from the collider's own object and stops at the first object that carries a
        // composite. The collider itself is left out, so a composite does not become its own
        // member.
        for (Object* at = collider.object; at && !composite; at = at->Parent().get()) {
            Here* found = Look(*at);
            if (!found) continue;
            for (ColliderState* one : found->colliders) {
                if (one != &collider && dynamic_cast<CompositeCollider*>(one->collider)) composite = one;
            }
        }
    }
    if (body != collider.body || composite != collider.composite) {
        // The pieces have to go before the owner is changed: DropPieces has the body that
        // collider.body names weighed again, and that must still be the old one.
        DropPieces(collider);
        if (collider.body) {
            std::erase(collider.body->colliders, &collider);
            WeighAgain(*collider.body);
        }
        if (body) body->colliders.push_back(&collider);
        collider.body = body;
        if (collider.composite) std::erase(collider.composite->members, &collider);
        if (composite) composite->members.push_back(&collider);
        collider.composite = composite;
    }
    // A body that is not simulated keeps its colliders in its list but has no pieces in the trees.
    if (body && !body->body->simulated) {
        ForgetPairs(collider);
        DropPieces(collider);
        return;
    }
    // The object stands at the shown pose, which may lie between two steps. Measuring against
    // shown instead of now gives the right local shape at any moment. Without a body the shape
    // stays in world coordinates.
    FlatPlace place(collider.object->ToWorld());
    if (body)
        place =
            place.SeenFrom(body->shown, std::cos(body->shownAngle * DegToRad), std::sin(body->shownAngle * DegToRad));
    if (dynamic_cast<TileCollider*>(collider.collider)) {
        RebuildTiles(collider, place);
        return;
    }
    static std::vector<Convex> shapes;
    shapes.clear();
    collider.collider->Build(place, shapes);
    Shape(collider, shapes);
}

void PhysicsWorld::Shape(ColliderState& collider, const std::vector<Convex>& shapes) {
    // Equal shapes keep their pieces. This is more than a saving: the solver drops a fixture's
    // contacts with the fixture, so bodies at rest on it would touch anew. A changed trigger flag
    // counts as a difference, since triggers live in another tree and have no fixture.
    auto same = [&] {
        if (shapes.size() != collider.pieces.size()) return false;
        bool trigger = collider.Counts().collider->trigger;
        for (size_t i = 0; i < shapes.size(); ++i) {
            if (collider.pieces[i]->inTriggers != trigger || !SameShape(shapes[i], collider.pieces[i]->local))
                return false;
        }
        return true;
    };
    if (same()) return;
    DropPieces(collider);
    for (const Convex& shape : shapes) collider.pieces.push_back(MakePiece(collider, shape, true));
    collider.Counts().freshFor = search;
    if (collider.body) WeighAgain(*collider.body);
}

std::unique_ptr<ShapePiece> PhysicsWorld::MakePiece(ColliderState& collider, const Convex& local, bool withFixture) {
    auto piece = std::make_unique<ShapePiece>();
    piece->local = local;
    piece->counts = &collider.Counts();
    piece->layer = &piece->counts->object->layer;
    piece->inTriggers = piece->counts->collider->trigger;
    if (withFixture && !piece->inTriggers) piece->fixture = MakeFixture(collider, local, CarrierOf(collider));
    piece->body = collider.body;
    // The free room noted in PlacePieces does not know the new piece yet. Clearing the flag makes
    // the next NoteStray put the body on the list, whatever distance it has moved.
    if (collider.body) collider.body->placed = false;
    PlacePiece(*piece);
    return piece;
}

// The corners are worked out again only when the body's pose count differs from the one they were
// made for. The reference leads to that cache, so its contents change with a later pose. Without a
// body the local shape is already the world one.
const Convex& ShapePiece::World() const {
    if (!body) return local;
    if (seen == body->poses) return world;
    seen = body->poses;
    world.count = local.count;
    world.radius = local.radius;
    const b2Transform& frame = body->solved->GetTransform();
    for (int i = 0; i < local.count; ++i) world.points[i] = FromB2(b2Mul(frame, ToB2(local.points[i])));
    return world;
}

// Returns the tight box in any case, but touches the tree only when that box has left the wide one
// stored there. A negative proxy means the piece is in no tree yet.
b2AABB PhysicsWorld::PlacePiece(ShapePiece& piece, Vector2 moved) {
    Vector2 low, high;
    piece.World().Reach(low, high);
    b2AABB box{ToB2(low), ToB2(high)};
    b2DynamicTree& tree = piece.inTriggers ? triggers : solids;
    if (piece.proxy < 0) {
        piece.proxy = tree.CreateProxy(box, &piece);
        if (piece.inTriggers) ++triggerCount;
    } else if (!tree.GetFatAABB(piece.proxy).Contains(box)) {
        // Some room around it and ahead of it, so that it seldom changes its place in the tree.
        constexpr float Room = 0.15f, Steps = 8;
        // For a step of (0.1, 0) the box grows by 0.15 at the left and by 0.15 + 0.1 * 8 = 0.95 at
        // the right.
        b2AABB wide = box;
        wide.lowerBound -= {Room - std::min(moved.x, 0.0f) * Steps, Room - std::min(moved.y, 0.0f) * Steps};
        wide.upperBound += {Room + std::max(moved.x, 0.0f) * Steps, Room + std::max(moved.y, 0.0f) * Steps};
        // The displacement is zero because the way ahead is already part of the wide box; the tree
        // would stretch it a second time.
        tree.MoveProxy(piece.proxy, wide, {0, 0});
    }
    return box;
}

void PhysicsWorld::NoteStray(BodyState& body) {
    // Tells without looking at the pieces whether one may have left its wide box. The room holds
    // the shifts that all of them can take. A turn moves no corner farther than angle times reach:
    // 0.1 radians at a reach of 2 add 0.2 on every side of the shift. The body must not be on the
    // list yet, or it would stand there twice.
    b2Vec2 way = ToB2(body.now - body.placedAt);
    float swing = std::fabs(body.solved->GetAngle() - body.placedAngle) * body.reach;
    if (body.placed && body.room.Contains({way - b2Vec2(swing, swing), way + b2Vec2(swing, swing)})) return;
    body.strayed = true;
    strayed.push_back(&body);
}

void PhysicsWorld::PlaceStrayed() {
    for (BodyState* body : strayed) PlacePieces(*body);
    strayed.clear();
}

void PhysicsWorld::PlacePieces(BodyState& body) {
    body.strayed = false;
    body.placed = true;
    body.placedAt = body.now;
    body.placedAngle = body.solved->GetAngle();
    body.reach = 0;
    // Starts without limits and shrinks with each piece. If a tight box runs from 0 to 2 and its
    // wide one from -1 to 3, the shift may lie between -1 and 1. A body without pieces keeps the
    // endless room.
    body.room = {{-Infinity, -Infinity}, {Infinity, Infinity}};
    for (ColliderState* collider : body.colliders) {
        for (const auto& piece : collider->pieces) {
            b2AABB box = PlacePiece(*piece, body.now - body.before);
            const b2AABB& wide = (piece->inTriggers ? triggers : solids).GetFatAABB(piece->proxy);
            body.room.lowerBound = b2Max(body.room.lowerBound, wide.lowerBound - box.lowerBound);
            body.room.upperBound = b2Min(body.room.upperBound, wide.upperBound - box.upperBound);
            for (int i = 0; i < piece->local.count; ++i)
                body.reach = std::max(body.reach, piece->local.points[i].Length() + piece->local.radius);
        }
    }
}

// The piece's own inTriggers names the tree, not the collider's present trigger flag, which may
// have changed since. A proxy number means something only in the tree that gave it out.
void PhysicsWorld::DropPiece(ColliderState& collider, ShapePiece& piece) {
    if (piece.fixture) piece.fixture->GetBody()->DestroyFixture(piece.fixture);
    (piece.inTriggers ? triggers : solids).DestroyProxy(piece.proxy);
    if (piece.inTriggers) --triggerCount;
}

void PhysicsWorld::DropPieces(ColliderState& collider) {
    DropTiles(collider);
    if (collider.pieces.empty()) return;
    for (const auto& piece : collider.pieces) DropPiece(collider, *piece);
    collider.pieces.clear();
    if (collider.body) WeighAgain(*collider.body);
}

// A collider without a body gets a static one at the origin, made at the first need and kept until
// the collider is removed. Its local coordinates are therefore world coordinates.
b2Body& PhysicsWorld::CarrierOf(ColliderState& collider) {
    if (collider.body) return *collider.body->solved;
    if (!collider.still) {
        b2BodyDef def;
        collider.still = solver.CreateBody(&def);
    }
    return *collider.still;
}

b2Fixture* PhysicsWorld::MakeFixture(ColliderState& collider, b2Shape& shape, b2Body& carrier) {
    ColliderState& counts = collider.Counts();
    // The density stays at Box2D's default of zero, so fixtures bring no mass of their own.
    // UpdateMass sets the weight by hand.
    b2FixtureDef def;
    def.shape = &shape;
    def.friction = counts.collider->friction;
    def.restitution = counts.collider->bounce;
    def.userData.pointer = reinterpret_cast<uintptr_t>(&counts);
    return carrier.CreateFixture(&def);
}

b2Fixture* PhysicsWorld::MakeFixture(ColliderState& collider, const Convex& shape, b2Body& carrier) {
    if (shape.count == 1) {
        if (shape.radius < 0.0005f) return nullptr;
        b2CircleShape circle;
        circle.m_p = ToB2(shape.points[0]);
        circle.m_radius = shape.radius;
        return MakeFixture(collider, circle, carrier);
    }
    Convex body = shape;
    if (shape.count == 2) {
        Vector2 along = shape.points[1] - shape.points[0];
        float length = along.Length();
        // Two points that nearly coincide have no direction to build a box along, so they become a
        // circle, or nothing if the radius is tiny as well.
        if (length < 0.0005f) return MakeFixture(collider, Convex::Point(shape.points[0], shape.radius), carrier);
        if (shape.radius < Skin) {
            b2EdgeShape edge;
            edge.SetTwoSided(ToB2(shape.points[0]), ToB2(shape.points[1]));
            // Box2D gives edges a skin of their own. Without it the line lies where it is drawn,
            // and the skin of the polygon on it makes the distance.
            edge.m_radius = 0;
            return MakeFixture(collider, edge, carrier);
        }
        // A capsule is a thin box with a thick skin.
        Vector2 ahead = along * (shape.radius * 0.02f / length), side = ahead.Perpendicular();
        // With a radius of 0.5 and ends at (0, 0) and (2, 0), the box runs from -0.01 to 2.01 and
        // is 0.02 high. The skin of 0.49 around it brings it to 0.5 beyond each end and to each
        // side.
        Vector2 start = shape.points[0] - ahead, end = shape.points[1] + ahead;
        body.count = 0;
        body.radius = shape.radius * 0.98f;
        for (Vector2 corner : {start - side, end - side, end + side, start + side}) body.Add(corner);
    }
    // The skin is taken off each side, where the shape is thick enough for it.
    int count = body.count;
    Vector2 outward[Convex::Most];
    float thickness = Infinity;
    for (int i = 0; i < count; ++i) {
        Vector2 side = body.points[(i + 1) % count] - body.points[i];
        // Points outward only when the corners run counterclockwise: the side (1, 0) along the
        // bottom gives (0, -1).
        outward[i] = Vector2(side.y, -side.x).Normalized();
        float most = 0;
        // The depth behind a side is that of the corner farthest from it, and the smallest depth
        // of all sides is the thickness. A box of 2 by 0.5 has the depths 2 and 0.5, so 0.5
        // counts.
        for (int k = 0; k < count; ++k) most = std::max(most, -Dot(body.points[k] - body.points[i], outward[i]));
        thickness = std::min(thickness, most);
    }
    if (thickness < 0.0002f) return nullptr;
    // A shape rounded by more than the skin needs none taken off. A thin one gives up less than
    // half from each side, so that a core remains: at a thickness of 0.02 it is 0.009 twice, which
    // leaves 0.002.
    float skin = body.radius > Skin ? 0 : std::min(Skin, thickness * 0.45f);
    // Filled in by hand, because b2PolygonShape::Set welds corners that lie close together, and a
    // very thin core could collapse in it.
    b2PolygonShape polygon;
    polygon.m_count = count;
    polygon.m_radius = body.radius + skin;
    b2Vec2 sum(0, 0);
    for (int i = 0; i < count; ++i) {
        Vector2 before = outward[(i + count - 1) % count], after = outward[i];
        // Moves the corner so that both sides next to it draw in by exactly the skin. At a right
        // angle the dot product is 0, and the corner goes one skin along each normal. The floor of
        // 0.2 takes hold at corners sharper than about 37 degrees, which would otherwise shoot far
        // into the shape.
        Vector2 corner = body.points[i] - (before + after) * (skin / std::max(1 + Dot(before, after), 0.2f));
        polygon.m_vertices[i] = ToB2(corner);
        polygon.m_normals[i] = ToB2(after);
        sum += polygon.m_vertices[i];
    }
    // The mean of the corners, which lies inside a convex shape. It need not be the true centre of
    // mass, since UpdateMass works that out from the pieces.
    polygon.m_centroid = (1.0f / static_cast<float>(count)) * sum;
    return MakeFixture(collider, polygon, carrier);
}

void PhysicsWorld::ApplyMaterial(ColliderState& collider) {
    collider.EachFixture([&](b2Fixture& fixture) {
        fixture.SetFriction(collider.collider->friction);
        fixture.SetRestitution(collider.collider->bounce);
        // Box2D mixes friction and bounce when a contact begins and keeps the result. Contacts
        // that already exist have to be told, or a body at rest would go on with the old values.
        for (b2ContactEdge* edge = fixture.GetBody()->GetContactList(); edge; edge = edge->next) {
            edge->contact->ResetFriction();
            edge->contact->ResetRestitution();
        }
    });
}

void PhysicsWorld::UpdateMass(BodyState& body) {
    body.massChanged = false;
    // Sums the pieces up to a mass and a centre first, then shifts each piece's inertia to that
    // common centre, which is known only after the first pass. Pieces of no mass, such as lines
    // without thickness, are left out.
    float mass = 0, inertia = 0;
    Vector2 moment;
    struct Part {
        float mass, inertia;
        Vector2 center;
    };
    std::vector<Part> parts;
    // Triggers weigh only where there is nothing else.
    for (bool triggers : {false, true}) {
        for (ColliderState* collider : body.colliders) {
            for (const auto& piece : collider->pieces) {
                if (piece->inTriggers != triggers) continue;
                Part part{};
                part.mass = piece->local.Spread(part.center, part.inertia) * collider->collider->density;
                part.inertia *= collider->collider->density;
                if (part.mass <= 0) continue;
                parts.push_back(part);
                mass += part.mass;
                moment += part.center * part.mass;
            }
        }
        if (mass > 0) break;
    }
    Vector2 center = mass > 0 ? moment / mass : Vector2();
    for (const Part& part : parts) inertia += part.inertia + part.mass * (part.center - center).LengthSquared();
    // A mass set by hand replaces the sum but keeps the way it is spread: shapes that sum up to 4
    // with a wanted mass of 2 give half the inertia. Where nothing has mass, a tenth of the wanted
    // mass stands in as inertia.
    float wanted = body.body->massFromShapes && mass > 0 ? mass : body.body->mass;
    inertia = mass > 0 ? inertia * wanted / mass : wanted * 0.1f;
    // The solver wants it about the body's place and takes that share off again: it must outlast the rounding.
    body.inertia = std::max({inertia, 1e-8f, wanted * center.LengthSquared() * 1e-5f});
    // The inertia is noted on the state before this, so it is known for bodies of other kinds too.
    if (body.solved->GetType() != b2_dynamicBody) return;
    b2MassData data;
    data.mass = wanted;
    data.center = ToB2(center);
    data.I = body.inertia + wanted * center.LengthSquared();
    body.solved->SetMassData(&data);
}

// --- Poses

void PhysicsWorld::FindAbove(BodyState& body) {
    Object* parent = body.object->Parent().get();
    // The search starts at the parent, or the body would find itself.
    body.above = parent ? BodyFor(*parent) : nullptr;
    std::erase(nested, &body);
    if (!body.above) return;
    auto depth = [](const BodyState* state) {
        int steps = 0;
        for (Object* at = state->object; at; at = at->Parent().get()) ++steps;
        return steps;
    };
    int mine = depth(&body);
    // Keeps nested sorted by depth, with bodies farther up first. SettleNested relies on it to
    // carry a move down through several levels in one pass.
    auto place = std::find_if(nested.begin(), nested.end(), [&](BodyState* other) { return depth(other) > mine; });
    nested.insert(place, &body);
}

void PhysicsWorld::NoteLocalPose(BodyState& body) {
    // Remembers the local pose that was last written, so that TakeMove can tell a body moved by
    // its parent from one that was moved itself.
    body.below = static_cast<bool>(body.object->Parent());
    if (!body.below) return;
    body.writtenPosition = body.object->LocalPosition();
    body.writtenRotation = body.object->LocalRotation();
}

void PhysicsWorld::TakeMove(BodyState& body) {
    Object& object = *body.object;
    Vector3 position = object.Position();
    Quaternion rotation = object.Rotation();
    if (!IsSound(position, *body.body, "The place")) {
        body.z = std::isfinite(position.z) ? position.z : 0;
        // Writes the last good pose back over the unsound one, and the solver never sees the
        // latter.
        Write(body, body.now, body.angle);
        return;
    }
    // The angle counts on beyond a full turn, while AngleInPlane does not. Shown at 370 and read
    // as 15, the body gets 375, so drawing between two steps does not spin it backwards.
    float angle = body.shownAngle + DeltaAngle(body.shownAngle, AngleInPlane(rotation));
    // A pose that went through a parent comes back a little different.
    float tolerance = object.Parent() ? 1e-6f + 3e-7f * (std::fabs(position.x) + std::fabs(position.y)) : 0;
    Vector2 shift = position.XY() - body.shown;
    bool moved = std::fabs(shift.x) > tolerance || std::fabs(shift.y) > tolerance;
    bool turned = std::fabs(angle - body.shownAngle) > 0.001f;
    // When its own place in its parent is the same, the parent carried it: it keeps its lead over the drawn pose.
    const Vector2 local = object.LocalPosition(), written = body.below ? body.writtenPosition : body.shown;
    const bool carried = local.x == written.x && local.y == written.y &&
                         object.LocalRotation() == (body.below ? body.writtenRotation : body.rotation);
    body.z = position.z;
    body.SetFacing(rotation, angle);
    // NaN equals nothing, so Write cannot take up the stored rotation, which was made with the old
    // facing.
    body.solvedAngle = NAN;
    body.rotation = rotation;
    if (object.Parent() || body.above) FindAbove(body);
    NoteLocalPose(body);
    if (!moved && !turned) return;
    // Say a body is drawn at 1.0 while the solver has it at 1.4. If its parent carries it by 3,
    // the target is 4.4 and the lead of 0.4 stays. If it was itself set to 4.0, that place is
    // meant exactly, and the lead is dropped.
    Vector2 target = !moved ? body.now : carried ? body.now + shift : position.XY();
    float targetAngle = !turned ? body.angle : carried ? body.angle + (angle - body.shownAngle) : angle;
    Vector2 before = body.before + shift;
    if (moved) body.shown = position;
    if (turned) body.shownAngle = angle;
    Put(body, target, targetAngle);
    // Put has made before equal to the new place, which is right for a jump. A carried body goes
    // on being drawn between its two poses, so the old start is put back, shifted along.
    if (moved && carried) body.before = before;
}

void PhysicsWorld::Put(BodyState& body, Vector2 position, float angle) {
    Vector2 shift = position - body.now;
    float turn = angle - body.angle;
    body.rests = false;
    body.now = position;
    body.angle = angle;
    // With before and now alike, nothing is drawn on the way between the old place and the new
    // one.
    if (shift.LengthSquared() > 0) body.before = position;
    if (turn != 0) body.angleBefore = angle;
    body.solved->SetTransform(ToB2(position), angle * DegToRad);
    // The rail is anchored at the old place and would pull the body back. As railKind stays set
    // while the rail is gone, HoldRail makes a new one at the next step.
    if (body.rail) {
        solver.DestroyJoint(body.rail);
        body.rail = nullptr;
    }
    // What lay on it or leaned against it must notice.
    if (body.body->kind == BodyKind::Dynamic) body.solved->SetAwake(true);
    for (b2ContactEdge* edge = body.solved->GetContactList(); edge; edge = edge->next) edge->other->SetAwake(true);
    NoteMove(body);
}

void PhysicsWorld::Write(BodyState& body, Vector2 position, float angle) {
    // Going back to the angle the solver gave last takes the rotation stored by Finish, which
    // saves the work of building it again.
    if (angle != body.shownAngle) body.rotation = angle == body.solvedAngle ? body.solvedRotation : body.RotationAt(angle);
    body.shown = position;
    body.shownAngle = angle;
    body.object->SetPose({position.x, position.y, body.z}, body.rotation, Watcher::Physics);
    if (body.below) NoteLocalPose(body);
}

// Bodies below others: the solver moved a parent. Free ones stay where they are, the others ride along.
void PhysicsWorld::SettleNested() {
    for (BodyState* body : nested) {
        // Parents come first in nested, so the pose read here already contains what was done to
        // the bodies above.
        Vector3 position = body->object->Position();
        float angle = AngleInPlane(body->object->Rotation());
        Vector2 shift = position.XY() - body->shown;
        float turn = DeltaAngle(body->shownAngle, angle);
        if (shift.LengthSquared() < 1e-12f && std::fabs(turn) < 1e-3f) continue;
        if (body->body->kind == BodyKind::Dynamic) {
            // The shown pose is in world coordinates. Writing it again gives the object a new
            // local pose that cancels the parent's move.
            Write(*body, body->shown, body->shownAngle);
        } else {
            body->shown = position;
            body->shownAngle += turn;
            body->rotation = body->object->Rotation();
            Put(*body, body->now + shift, body->angle + turn);
        }
    }
}

void PhysicsWorld::BeginStep() {
    Refresh();
    for (BodyState* body : bodies) {
        // Takes the drawn in-between pose off the objects, so that what runs in the step finds the
        // solved one. The Refresh before it takes in poses set from outside, which would be
        // overwritten here otherwise.
        if (body->shown.x != body->now.x || body->shown.y != body->now.y || body->shownAngle != body->angle)
            Write(*body, body->now, body->angle);
    }
    SettleNested();
}

void PhysicsWorld::ShowPoses() {
    Refresh();
    // The share of a fixed step that has passed since the last one. With a step of 0.02, the last
    // at 1.00 and the clock at 1.005, it is 0.25, and a body that went from 2 to 4 is drawn at
    // 2.5.
    float t = Clamp01((Time::Now() - Time::LastStep()) / Time::FixedStep());
    for (BodyState* body : bodies) {
        const bool still = body->before.x == body->now.x && body->before.y == body->now.y && body->angleBefore == body->angle;
        if (!still && body->body->interpolate) Write(*body, Lerp(body->before, body->now, t), Lerp(body->angleBefore, body->angle, t));
    }
    SettleNested();
}

// --- Steps

void PhysicsWorld::HoldRail(BodyState& body) {
    // Bit 1 stands for a frozen X, bit 2 for a frozen Y. Both together pin the centre of mass to
    // the ground, where it can still spin. One alone gives a wheel joint whose axis is the free
    // direction: a frozen X leaves (0, 1).
    uint8_t kind = (body.body->freezeX ? 1 : 0) | (body.body->freezeY ? 2 : 0);
    if (body.solved->GetType() != b2_dynamicBody) kind = 0;
    if (kind == body.railKind && (body.rail || !kind)) return;
    if (body.rail) solver.DestroyJoint(body.rail);
    body.rail = nullptr;
    body.railKind = kind;
    if (!kind) return;
    b2Vec2 center = body.solved->GetWorldCenter();
    if (kind == 3) {
        b2RevoluteJointDef def;
        def.Initialize(ground, body.solved, center);
        def.collideConnected = true;
        body.rail = solver.CreateJoint(&def);
    } else {
        b2WheelJointDef def;
        def.Initialize(ground, body.solved, center, kind == 1 ? b2Vec2(0, 1) : b2Vec2(1, 0));
        def.collideConnected = true;
        body.rail = solver.CreateJoint(&def);
    }
}

// The velocity that takes a body where a request wants it.
void PhysicsWorld::Lead(BodyState& state, float seconds) {
    b2Body& solved = *state.solved;
    // The body's own velocity is set aside for Arrive, since the one set below serves just to
    // cover the way: 1 unit in 0.02 seconds is 50 per second.
    state.ownVelocity = FromB2(solved.GetLinearVelocity());
    state.ownSpin = solved.GetAngularVelocity();
    float spin = state.turns ? (state.targetAngle - state.angle) * DegToRad / seconds : state.ownSpin;
    Vector2 velocity = state.ownVelocity;
    if (state.moves) {
        // The solver moves the centre of mass.
        b2Rot turned(state.angle * DegToRad + spin * seconds);
        // The target names the body's origin. The centre of mass is therefore taken to where it
        // will be after the turn, or a body with its weight off the origin would miss the place.
        b2Vec2 center = ToB2(state.target) + b2Mul(turned, solved.GetLocalCenter());
        velocity = FromB2(center - solved.GetWorldCenter()) / seconds;
        // Gravity and damping would bend the way to the target. Prepare sets both anew in every
        // step, so nothing has to be restored.
        solved.SetGravityScale(0);
        solved.SetLinearDamping(0);
    }
    if (state.turns) solved.SetAngularDamping(0);
    solved.SetLinearVelocity(ToB2(velocity));
    solved.SetAngularVelocity(spin);
}

void PhysicsWorld::Prepare(BodyState& state, float seconds, float& fastest) {
    const Body& body = *state.body;
    b2Body& solved = *state.solved;
    if (body.kind == BodyKind::Static || !body.simulated) return;
    kinematicsMeet |= body.fullKinematicContacts && body.kind == BodyKind::Kinematic;
    // A sleeping body is not moved by the solver and would not notice that its gravity has
    // changed.
    if (body.gravityScale != state.gravityScale) solved.SetAwake(true);
    solved.SetGravityScale(state.gravityScale = body.gravityScale);
    solved.SetLinearDamping(body.linearDamping);
    solved.SetAngularDamping(body.angularDamping);
    solved.SetBullet(body.continuous);
    if (body.neverSleep == solved.IsSleepingAllowed()) solved.SetSleepingAllowed(!body.neverSleep);
    if (body.freezeRotation != solved.IsFixedRotation()) {
        solved.SetFixedRotation(body.freezeRotation);
        // SetFixedRotation makes Box2D work out the mass anew from the fixtures, which have no
        // density here, so the right values must be set again.
        UpdateMass(state);
    }
    if (body.freezeX || body.freezeY || state.railKind) HoldRail(state);
    if (state.moves || state.turns) Lead(state, seconds);
    if (!solved.IsAwake()) return;
    const float speed = solved.GetLinearVelocity().LengthSquared();
    fastest = std::max(fastest, speed);
    if (speed * seconds * seconds < FarthestMove * FarthestMove || state.moves) return;   // roots take long
    const float move = std::sqrt(speed) * seconds;
    // With a step of 0.02, a speed of 500 would cover 10 units. It is scaled by 7.6 / 10 to 380.
    // Bodies led to a target are exempt, as they would fall short of it.
    if (move > FarthestInAll) solved.SetLinearVelocity(FarthestInAll / move * solved.GetLinearVelocity());
}

// The end of a request: the body has its own velocity again.
void PhysicsWorld::Arrive(BodyState& state, float seconds) {
    b2Body& solved = *state.solved;
    // A kinematic body is set exactly on its target, which takes away the rounding of the way
    // there. The speed it had on the way is kept, with the spin in degrees. A dynamic body stays
    // where the solver left it, since something may have stopped it.
    if (state.body->kind == BodyKind::Kinematic) {
        state.onWay = true;
        state.wayVelocity = state.moves ? (state.target - state.now) / seconds : state.ownVelocity;
        state.waySpin = state.turns ? (state.targetAngle - state.angle) / seconds : state.ownSpin * RadToDeg;
        solved.SetTransform(state.moves ? ToB2(state.target) : solved.GetPosition(),
                            state.turns ? state.targetAngle * DegToRad : solved.GetAngle());
    }
    if (state.moves) solved.SetLinearVelocity(ToB2(state.ownVelocity));
    if (state.turns) solved.SetAngularVelocity(state.ownSpin);
    state.moves = state.turns = false;
}

// The pose in state.now is the one from before this step, as Finish calls this ahead of taking
// over the new one.
[[gnu::cold]] static void StopLost(BodyState& state) {
    Log::Error("A body was pushed beyond all bounds; it stops where it was", state.body);
    state.solved->SetLinearVelocity({0, 0});
    state.solved->SetAngularVelocity(0);
    state.solved->SetTransform(ToB2(state.now), state.angle * DegToRad);
}

void PhysicsWorld::Finish(BodyState& state, float seconds) {
    b2Body& solved = *state.solved;
    // Read before Arrive, because setting a velocity can wake the body.
    const bool led = state.moves || state.turns, awake = solved.IsAwake();
    if (state.rests && !led && !awake) return;
    state.onWay = false;
    if (led) Arrive(state, seconds);
    if (!std::isfinite(solved.GetPosition().x + solved.GetPosition().y + solved.GetAngle())) StopLost(state);
    const Vector2 position = FromB2(solved.GetPosition());
    // Degrees and radians there and back: a body that did not turn keeps its angle to the last digit.
    const float turned = solved.GetAngle() - state.angle * DegToRad;
    const float angle = std::fabs(turned) < 1e-6f ? state.angle : solved.GetAngle() * RadToDeg;
    const bool moved = position.x != state.now.x || position.y != state.now.y || angle != state.angle;
    // What is buried, or lies on a heap, can count as colliding anew in every step and keeps all its neighbours awake.
    constexpr int Still = 50;   // steps
    const bool stays = (position - state.now).LengthSquared() < 1e-10f && std::fabs(turned) < 1e-4f;
    // Who was led against something would hang there for ever.
    state.stillSteps = stays && !led && solved.IsAwake() ? state.stillSteps + 1 : 0;
    if (state.stillSteps >= Still && solved.GetType() == b2_dynamicBody && solved.IsSleepingAllowed()) solved.SetAwake(false);
    state.before = state.now;
    state.angleBefore = state.angle;
    state.now = position;
    state.angle = angle;
    if (moved) NoteMove(state);
    if (moved || state.shown.x != position.x || state.shown.y != position.y || state.shownAngle != angle) {
        const bool turns = angle != state.shownAngle;
        Write(state, position, angle);
        // Write has just built the rotation for this angle. It is stored, so that BeginStep can
        // return to it after drawing has shown other angles.
        if (turns) {
            state.solvedAngle = angle;
            state.solvedRotation = state.rotation;
        }
    }
    // Set only after a step without a move, when before and now already agree. The early return
    // above can then leave both as they are, and ShowPoses sees a body that stands still.
    state.rests = !moved && !awake;
}

void PhysicsWorld::Step(float seconds) {
    ++step;
    Refresh();
    CheckLayers();
    float fastest = 0;   // squared
    kinematicsMeet = false;
    // Runs after Refresh, so masses and shapes are current, and before the parts are counted,
    // because it finds the fastest body.
    for (BodyState* body : bodies) Prepare(*body, seconds, fastest);
    const float farthest = std::min(std::sqrt(fastest) * seconds, FarthestInAll);
    TieJoints();
    if (!waters.empty()) Float(seconds);

    // Where nothing moves by more than the smallest thing is thick, nothing can pass through anything.
    constexpr float Quick = 0.08f;
    solver.SetContinuousPhysics(farthest > Quick);
    // What is too fast for the solver takes the step in parts.
    int parts = Clamp(CeilToInt(farthest / FarthestMove), 1, MostParts);
    for (int part = 0; part < parts; ++part) solver.Step(seconds / static_cast<float>(parts), 8, 3);
    solver.ClearForces();

    for (BodyState* body : bodies) {
        if (body->solved->GetType() != b2_staticBody && body->solved->IsEnabled()) Finish(*body, seconds);
    }
    SettleNested();
    // The solver's joints hold the impulses of its last part alone, so the time passed on is that
    // of one part and not of the whole step.
    BreakJoints(seconds / static_cast<float>(parts));
    FindTouchedTriggers();
    // Contacts are told last, when all poses are written and whoever listens finds the objects
    // where the step has left them.
    TellContacts();
}

// The solver reads the clock several times for every group of touching bodies, which took a quarter of its time. Nobody
// asks what it measured.
b2Timer::b2Timer() {}
// Box2D's own definitions of these three must stay out of the build, or they would exist twice.
// The times in the solver's profile all read zero.
void b2Timer::Reset() {}
float b2Timer::GetMilliseconds() const { return 0; }
