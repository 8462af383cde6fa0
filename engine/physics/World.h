#pragma once

#include <box2d/box2d.h>

#include <algorithm>
#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/object/Callbacks.h"
#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Shape.h"

// The inside of the physics room: what stands behind bodies and colliders while they are on. Box2D solves; two trees of
// our own hold every shape where it is at this moment, answer questions and notice who enters triggers.

class Joint;
class BuoyancyArea;
class Tilemap;

inline b2Vec2 ToB2(Vector2 v) { return {v.x, v.y}; }
inline Vector2 FromB2(const b2Vec2& v) { return {v.x, v.y}; }

// One convex part of a collider.
struct ShapePiece {
    // What a search asks first stands first: most of what it comes across is on a layer that isn't meant.
    const ObjectLayer* layer = nullptr;   // of the object that it counts as
    ColliderState* counts = nullptr;      // the collider it counts as: its maker, or the composite above
    const BodyState* body = nullptr;      // none: it stands still
    b2Fixture* fixture = nullptr;         // none for triggers
    int proxy = -1;
    bool inTriggers = false;   // which tree holds it
    Convex local;              // in the frame of its body

    const Convex& World() const;   // most shapes move far more often than somebody looks at them

private:
    mutable Convex world;
    mutable uint32_t seen = 0;   // the body's pose for which it was placed
};

struct TouchingPair;

// The shapes of a tile collider, a chunk of cells at a time. Its pieces are boxes; what bodies slide on is the rim,
// whose parts know their neighbours, so that nothing stumbles over seams.
struct TileShapes {
    struct Edge {
        Vector2 before, from, to, after;
        b2Fixture* fixture;
    };
    struct Box {
        int x, y, width, height;
        int open;                      // bits of the sides that are not all covered: left, right, bottom, top
        ShapePiece* piece;

        bool Same(const Box& other) const {
            return x == other.x && y == other.y && width == other.width && height == other.height && open == other.open;
        }
    };
    struct Chunk {
        uint32_t version = 0;        // of the tilemap's chunk
        b2Body* carrier = nullptr;   // none: its body
        std::vector<Edge> edges;
        std::vector<Box> boxes;
    };
    Ref<Tilemap> map;
    FlatPlace place;
    bool trigger = false;
    uint32_t version = 0;   // of the tilemap
    std::unordered_map<Cell, Chunk> chunks;
};

// What an object's components want to hear, found anew when others stand there.
class Ears {
public:
    uint64_t Of(const Object& object) {   // bits of Callback
        if (version != Object::ComponentsVersion()) Listen(object);
        return heard;
    }
    bool Hear(const Object& object, Callback callback) { return Of(object) >> static_cast<int>(callback) & 1; }

private:
    void Listen(const Object& object);

    uint64_t heard = 0;
    int version = -1;   // of all objects' components
    size_t count = 0;
    const Component* last = nullptr;
};

struct ColliderState {
    Collider* collider;
    Object* object;
    BodyState* body = nullptr;   // none: it stands still by itself
    int layer = 0;               // of its object, as the solver knows it
    LayerMask meets;             // colliders on these, if they want it, too
    int freshFor = 0;            // it changed or moved before this search for touched triggers
    bool ignores = false;        // is part of an ignored pair
    bool waits = false;          // in the list of those to be built anew
    ColliderState* composite = nullptr;
    std::vector<ColliderState*> members;   // of a composite
    std::vector<std::unique_ptr<ShapePiece>> pieces;
    std::vector<TouchingPair*> pairs;
    b2Body* still = nullptr;             // carries its fixtures when there is no body
    std::unique_ptr<TileShapes> tiles;   // of a tile collider

    Ears ears;
    void TakeLayer();
    bool Heard();   // somebody wants to know what it touches

    ColliderState& Counts() { return composite ? *composite : *this; }
    bool Fresh(int search) const;   // or its body is
    // Its shapes in the solver.
    template <class Call>
    void EachFixture(Call&& call) const {
        EachPiece([&](ShapePiece& piece) {
            if (piece.fixture) call(*piece.fixture);
        });
        EachEdge(call);
        for (const ColliderState* member : members) member->EachEdge(call);
    }
    template <class Call>
    void EachEdge(Call&& call) const {
        if (!tiles) return;
        for (const auto& [key, chunk] : tiles->chunks) {
            for (const TileShapes::Edge& edge : chunk.edges) call(*edge.fixture);
        }
    }
    template <class Call>
    void EachPiece(Call&& call) const {
        for (const auto& piece : pieces) call(*piece);
        for (const ColliderState* member : members) {
            for (const auto& piece : member->pieces) call(*piece);
        }
    }
};

// What every step reads stands first, ordered by who reads it: it fills two lines of the processor's cache.
struct alignas(64) BodyState {
    Body* body;
    b2Body* solved;
    Vector2 now, before;                // physics poses after and before the last step
    Vector2 shown;                      // where its object stands: at `now`, or drawn in between
    float angle = 0, angleBefore = 0;   // degrees
    float shownAngle = 0;
    float gravityScale = 1;              // of the last step
    uint8_t railKind = 0;                // 1: x, 2: y
    bool moves = false, turns = false;   // requests for the next step
    bool onWay = false;                  // kinematic: the last step moved it by request
    bool rests = false;                  // asleep, and all of its poses are one
    bool strayed = false;                // in the list of those that left their room
    bool placed = false;                 // false: a shape is new
    bool below = false;                  // its object has a parent

    Object* object;
    float z = 0;
    float solvedAngle = NAN;     // of which `solvedRotation` is true
    Quaternion rotation;         // of its object, as written last
    Quaternion solvedRotation;   // the same after the last step
    int stillSteps = 0;          // awake, and yet in the same place
    int freshFor = 0;            // it moved before this search for touched triggers
    uint32_t poses = 1;          // so far
    bool massChanged = false;
    bool tilted = false;         // its object is turned otherwise than in the plane, too

    // Its shapes stay within their boxes in the trees as long as it moves from `placedAt` by no more than `room`.
    b2AABB room;
    Vector2 placedAt;
    float placedAngle = 0, reach = 0;   // radians; how far its shapes reach from its place
    Quaternion facing;                  // its object's rotation without the turn in the plane

    std::vector<ColliderState*> colliders;
    Ears ears;
    BodyState* above = nullptr;   // the next body up the hierarchy
    float inertia = 0;            // about the centre of mass
    // Below a parent, the object's local pose as this room wrote or read it last.
    Vector2 writtenPosition;
    Quaternion writtenRotation;

    // What was requested, and the velocity that waits for the step's end.
    Vector2 target, ownVelocity;
    float targetAngle = 0, ownSpin = 0;
    Vector2 wayVelocity;
    float waySpin = 0;

    b2Joint* rail = nullptr;   // holds x, y or both

    void SetFacing(const Quaternion& rotation, float angle);
    Quaternion RotationAt(float angle) const;
    b2Vec2 Frame(Vector2 world) const;   // a point of the world as the body sees it, its object being where it is shown
};

inline bool ColliderState::Fresh(int search) const {
    return freshFor == search || (body && body->freshFor == search) ||
           std::any_of(members.begin(), members.end(), [search](const ColliderState* member) { return member->Fresh(search); });
}

// Two colliders that touch.
struct TouchingPair {
    ColliderState *a, *b;
    int place = 0;          // in the list of all
    int touching = 0;       // contacts in the solver
    bool trigger = false;   // found by the trees, not by the solver
    bool told = false;
    int seen = 0;   // last step in which the trees found it
    Vector2 points[2];
    int pointCount = 0;
    Vector2 normal;     // from a to b
    Vector2 velocity;   // of b against a, before the impact
};

// One thing to tell the game when the step is over.
struct ContactNotice {
    Callback callback;
    Contact contact;
    Ref<Object> bodyObject;   // of the one who is told, when it is another object than the collider's

    void Tell();
};

struct PhysicsWorld : b2ContactFilter, b2ContactListener {
    b2World solver{{0, -9.81f}};
    b2DynamicTree solids, triggers;
    b2Body* ground;   // never moves; joints without a second body hold on to it
    std::vector<BodyState*> bodies;
    std::vector<BodyState*> nested;   // those with another body above, higher ones first
    std::vector<BodyState*> strayed;
    std::vector<ColliderState*> colliders;
    std::vector<ColliderState*> changed;
    std::vector<ColliderState*> tiled;
    std::vector<Joint*> joints;
    std::vector<BuoyancyArea*> waters;
    std::vector<TouchingPair*> pairs;
    std::unordered_set<uint64_t> ignoredPairs;
    int step = 0;
    int layerChanges = -1;   // of all objects, as far as the solver knows them
    int search = 1;   // for touched triggers, the next one
    bool kinematicsMeet = false;   // some of them, in this step
    std::vector<BodyState*> unweighed;   // bodies whose shapes changed
    int triggerCount = 0;   // pieces in the tree of triggers

    // What stands on an object, found by the object's slot.
    struct Here {
        BodyState* body = nullptr;
        std::vector<ColliderState*> colliders;
    };
    std::vector<std::unique_ptr<Here>> here;

    static PhysicsWorld& Get();
    PhysicsWorld();

    // Objects and their parts
    Here& HereOn(Object& object);
    Here* Look(const Object& object) const;
    void Leave(Object& object);                       // when nothing is left on it
    BodyState* BodyFor(const Object& object) const;   // on it or above it
    void Add(Body& body);
    void Remove(Body& body);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Change(ColliderState& collider);   // its shapes are to be built anew
    void Refresh();

    // Shapes
    void Rebuild(ColliderState& collider);
    void Shape(ColliderState& collider, const std::vector<Convex>& shapes);
    bool TilesChanged(const ColliderState& collider) const;
    void RebuildTiles(ColliderState& collider, const FlatPlace& place);
    void RebuildChunk(ColliderState& collider, TileShapes::Chunk& chunk, Cell low);
    void DropBoxes(ColliderState& collider, const std::vector<TileShapes::Box>& boxes);
    void DropChunk(ColliderState& collider, TileShapes::Chunk& chunk);
    std::unique_ptr<ShapePiece> MakePiece(ColliderState& collider, const Convex& local, bool withFixture);
    void DropPiece(ColliderState& collider, ShapePiece& piece);
    void DropPieces(ColliderState& collider);
    void DropTiles(ColliderState& collider);
    b2Fixture* MakeFixture(ColliderState& collider, const Convex& shape, b2Body& carrier);
    b2Fixture* MakeFixture(ColliderState& collider, b2Shape& shape, b2Body& carrier);
    b2Body& CarrierOf(ColliderState& collider);
    b2AABB PlacePiece(ShapePiece& piece, Vector2 moved = {});   // since the last step; answers its own box
    void PlacePieces(BodyState& body);
    void NoteMove(BodyState& body) {   // its shapes are placed in the trees when somebody asks
        ++body.poses;
        body.freshFor = search;
        if (!body.strayed) NoteStray(body);
    }
    void NoteStray(BodyState& body);   // if it left its room
    void PlaceStrayed();
    void PrepareQuestion() {
        Refresh();
        if (!strayed.empty()) PlaceStrayed();
    }
    void UpdateMass(BodyState& body);
    void WeighAgain(BodyState& body) {
        if (!std::exchange(body.massChanged, true)) unweighed.push_back(&body);
    }
    void ApplyMaterial(ColliderState& collider);

    // Poses
    void TakeMove(BodyState& body);                               // its object was moved by somebody else
    static void NoteLocalPose(BodyState& body);
    void Put(BodyState& body, Vector2 position, float angle);     // at once
    void Write(BodyState& body, Vector2 position, float angle);   // to its object
    void FindAbove(BodyState& body);
    void SettleNested();

    // Steps
    void BeginStep();
    void Step(float seconds);
    void Prepare(BodyState& body, float seconds, float& fastest);   // squared
    static void Lead(BodyState& body, float seconds);
    void Finish(BodyState& body, float seconds);
    void Arrive(BodyState& body, float seconds);
    void HoldRail(BodyState& body);
    void TieJoints();
    void BreakJoints(float seconds);   // of the solver's last step
    void Untie(Joint& joint);
    void Float(float seconds);
    void ShowPoses();

    // Contacts
    bool MayTouch(const ColliderState& a, const ColliderState& b) const;
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
    void BeginContact(b2Contact* contact) override;
    void EndContact(b2Contact* contact) override;
    void PreSolve(b2Contact* contact, const b2Manifold* before) override;   // Seams.cpp
    TouchingPair* FindPair(const ColliderState& a, const ColliderState& b) const;
    TouchingPair& PairOf(ColliderState& a, ColliderState& b);
    void Forget(TouchingPair& pair);
    void ForgetPairs(ColliderState& collider);
    void CheckLayers();
    void FindTouchedTriggers();
    void TellContacts();
    std::vector<ContactNotice> EndsOf(
        ColliderState& leaving) const;   // for when its object is deactivated or destroyed
    void Refilter(ColliderState& collider);
};

// The solver ends the program over a value that is no number. False for such a one, which is logged and left out.
bool IsSound(Vector2 value, const Component& about, const char* what);

// Whether a question with this filter is about the collider.
bool Passes(const ContactFilter& filter, const ColliderState& collider);
