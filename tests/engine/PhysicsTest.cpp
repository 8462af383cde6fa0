/*
 * Checks the physics of the engine from the outside: casts and overlaps, the movement of bodies,
 * reports of contacts, joints, buoyancy and tile grids. Tests build small scenes with the helpers
 * Make, Ball, Floor and MakeTarget, advance them mostly by Steps, whose frames last one physics
 * step of 0.02 seconds, and compare places and speeds with values worked out by hand. TouchWitness
 * collects contact calls as text, so that their order and number can be compared as a whole.
 * Questions to Physics need no step in between: they have to reflect changes at once.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/BuoyancyArea.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Shape.h"
#include "engine/render/Camera.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "tests/support/Play.h"

// Writes down whom it touches.
class TouchWitness : public Component {
public:
    std::vector<std::string> log;
    int stays = 0;
    // A copy of the latest begin or end contact, kept so that its normal, points and speed can be
    // examined after the call.
    Contact last;
    bool destroysOther = false, reportsStays = false;

    void OnPress() { log.emplace_back("pressed"); }
    void OnTriggerBegin(const Contact& contact) { Note("in ", contact); }
    void OnTriggerStay(const Contact&) { ++stays; }
    void OnTriggerEnd(const Contact& contact) { Note("out ", contact); }
    void OnCollisionBegin(const Contact& contact) { Note("hit ", contact); }
    void OnCollisionStay(const Contact&) { ++stays; }
    void OnCollisionEnd(const Contact& contact) { Note("left ", contact); }

private:
    // Logs and copies first, because after DestroyNow the other object can no longer be asked for
    // its name. Destroying here, in the middle of a contact call, is what the test with the eater
    // is about.
    void Note(const char* what, const Contact& contact) {
        log.push_back(what + contact.object->name);
        last = contact;
        if (destroysOther) DestroyNow(contact.object);
    }
};
DESCRIBE(TouchWitness)

namespace {

using Log = std::vector<std::string>;

// Creates an object, places it, and then adds the component, which therefore starts at its final
// position. Returns the component; the object is reached through it.
template <class T>
Ref<T> Make(const char* name, Vector2 position, Ref<Object> parent = nullptr) {
    Ref<Object> object = Object::Create(name, parent);
    object->SetPosition(position);
    return object->Add<T>();
}

// The circle is added before the body, so the body finds its shape when it is added. Without
// further arguments it is a dynamic ball of radius 0.5 that falls.
Ref<Body> Ball(const char* name, Vector2 position, float radius = 0.5f, BodyKind kind = BodyKind::Dynamic) {
    Ref<CircleCollider> circle = Make<CircleCollider>(name, position);
    circle->SetRadius(radius);
    Ref<Body> body = circle->object->Add<Body>();
    body->SetKind(kind);
    return body;
}

// A box without a Body, so it stays where it is. The position is its middle: at y = -0.5 with the
// usual height of 1 its surface lies at 0.
Ref<BoxCollider> Floor(Vector2 position, Vector2 size = {20, 1}) {
    Ref<BoxCollider> floor = Make<BoxCollider>("floor", position);
    floor->SetSize(size);
    return floor;
}

class PhysicsTest : public testing::Test {
protected:
    // Each frame lasts exactly one physics step. A speed of 300 therefore shows as 300 * 0.02 = 6
    // units per step, and 50 steps are one second.
    void Steps(int count) {
        for (int i = 0; i < count; ++i) play.Frame(0.02f);
    }
    Play play;
};

// One tile shared by all tests that ask for it; the static reference keeps it alive until the
// program ends.
Ref<Tile> SolidTile() {
    static Ref<Tile> tile = new Tile;
    return tile;
}

// --- Questions: each kind of cast and overlap against each kind of collider, scaled and turned ------------------------

enum class Kind { Circle, Box, RoundBox, Capsule, Polygon, Edge, Outline, Tiles, Composite, Count };

// Builds one collider of the given kind on an object that is placed, turned and scaled before the
// collider is added. A scale of -1 mirrors both axes. The caller destroys the object when it is
// done with it.
Ref<Collider> MakeTarget(Kind kind, Vector2 position, float angle, float scale) {
    Ref<Object> object = Object::Create("target");
    object->SetPose(position, Quaternion::AroundZ(angle));
    object->SetLocalScale(Vector3(scale, scale, 1));
    switch (kind) {
        case Kind::Circle: return object->Add<CircleCollider>();
        case Kind::Box: return object->Add<BoxCollider>();
        case Kind::RoundBox: {
            Ref<BoxCollider> box = object->Add<BoxCollider>();
            box->SetSize({0.6f, 0.6f});
            box->SetEdgeRadius(0.2f);
            return box;
        }
        case Kind::Capsule: {
            Ref<CapsuleCollider> capsule = object->Add<CapsuleCollider>();
            capsule->SetSize({1, 1.6f});
            return capsule;
        }
        case Kind::Polygon: {
            Ref<PolygonCollider> polygon = object->Add<PolygonCollider>();   // an L
            polygon->SetPoints({{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0}, {0, 0}, {0, 0.5f}, {-0.5f, 0.5f}});
            return polygon;
        }
        case Kind::Edge: {
            Ref<EdgeCollider> edge = object->Add<EdgeCollider>();
            edge->SetPoints({{-0.5f, 0.2f}, {0, -0.3f}, {0.5f, 0.2f}});
            return edge;
        }
        case Kind::Outline: {
            Ref<OutlineCollider> outline = object->Add<OutlineCollider>();
            outline->SetPoints({{-0.5f, -0.5f}, {0.5f, -0.5f}, {0, 0.5f}});
            return outline;
        }
        case Kind::Tiles: {
            Ref<Tilemap> map = object->Add<Tilemap>();
            // Three cells around the object's origin, an L like the polygon's, so the tile shape
            // has an inner corner too.
            for (Cell cell : {Cell(-1, -1), Cell(0, -1), Cell(-1, 0)}) map->SetTile(cell, SolidTile());
            return object->Add<TileCollider>();
        }
        default: {
            Ref<CompositeCollider> composite = object->Add<CompositeCollider>();
            // Two boxes side by side on child objects, merged into the parent's composite.
            // Questions must then name the composite as the collider that was hit, not one of its
            // parts.
            for (float x : {-0.4f, 0.4f}) {
                Ref<BoxCollider> part = Object::Create("part", object)->Add<BoxCollider>();
                part->SetOffset({x, 0});
                part->SetInComposite(true);
            }
            return composite;
        }
    }
}

// One form of question, held as plain functions so that a single test can run through all forms.
// The cast and the overlap of an entry must describe the same shape, since the test checks one
// against the other. A form ignores what it has no use for: the ray ignores size and angle, the
// circle the angle.
struct Probe {
    const char* name;
    Convex (*shape)(Vector2 at, float size, float angle);
    RayHit (*cast)(Vector2 from, float size, float angle, Vector2 direction, float length);
    Ref<Collider> (*overlap)(Vector2 at, float size, float angle);
};

const Probe Probes[] = {
    {"ray", [](Vector2 at, float, float) { return Convex::Point(at); },
     [](Vector2 from, float, float, Vector2 way, float length) { return Physics::Ray(from, way, length); },
     [](Vector2 at, float, float) { return Physics::OverlapPoint(at); }},
    {"circle", [](Vector2 at, float size, float) { return Convex::Point(at, size); },
     [](Vector2 from, float size, float, Vector2 way, float length) { return Physics::CircleCast(from, size, way, length); },
     [](Vector2 at, float size, float) { return Physics::OverlapCircle(at, size); }},
    {"box", [](Vector2 at, float size, float angle) { return Convex::Box(FlatPlace::At(at, angle), {size, size * 2}); },
     [](Vector2 from, float size, float angle, Vector2 way, float length) { return Physics::BoxCast(from, {size, size * 2}, angle, way, length); },
     [](Vector2 at, float size, float angle) { return Physics::OverlapBox(at, {size, size * 2}, angle); }},
    {"capsule", [](Vector2 at, float size, float angle) { return Convex::Capsule(FlatPlace::At(at, angle), {size * 3, size}); },
     [](Vector2 from, float size, float angle, Vector2 way, float length) { return Physics::CapsuleCast(from, {size * 3, size}, angle, way, length); },
     [](Vector2 at, float size, float angle) { return Physics::OverlapCapsule(at, {size * 3, size}, angle); }},
};

// Nine kinds of target, three scales, three angles and four forms of question, each asked from
// four sides. What a cast reports is proved by overlaps just before and just after the place of
// the hit.
TEST_F(PhysicsTest, QuestionsAreExactForEveryShape) {
    for (int kind = 0; kind < static_cast<int>(Kind::Count); ++kind) {
        for (float scale : {0.5f, -1.0f, 4.0f}) {
            for (float angle : {0.0f, 30.0f, 135.0f}) {
                Vector2 middle(40, -25);
                Ref<Collider> target = MakeTarget(static_cast<Kind>(kind), middle, angle, scale);
                for (const Probe& probe : Probes) {
                    std::string which = std::string(probe.name) + " to kind " + std::to_string(kind) + ", scale " + std::to_string(scale) +
                                        ", angle " + std::to_string(angle);
                    SCOPED_TRACE(which);
                    float size = 0.3f * std::fabs(scale);
                    int hits = 0;
                    for (float way : {10.0f, 100.0f, 190.0f, 280.0f}) {
                        // Starts four scaled units before the middle and travels six, so it passes
                        // the target and ends two beyond it. With scale 4 that is 16 before and 8
                        // beyond. The small shift keeps the way off the exact centre.
                        Vector2 direction = Direction(way), from = middle - direction * (std::fabs(scale) * 4) + Vector2(0.03f, 0.01f) * scale;
                        float length = std::fabs(scale) * 6;
                        // The start has to be free, or a distance of 0 further down would prove
                        // nothing.
                        EXPECT_FALSE(probe.overlap(from, size, 20));
                        RayHit hit = probe.cast(from, size, 20, direction, length);
                        // A miss is allowed for single directions, as a thin ray can pass beside
                        // an open line or through the hollow of the L; at least two of the four
                        // must hit.
                        if (!hit) continue;
                        ++hits;
                        EXPECT_EQ(hit.collider, target);
                        EXPECT_NEAR(hit.fraction, hit.distance / length, 1e-5f);
                        EXPECT_NEAR(Distance(hit.center, from + direction * hit.distance), 0, 1e-4f);
                        // There it touches, a little earlier it doesn't, a little farther it overlaps.
                        EXPECT_NEAR(Distance(target->ClosestPoint(hit.point), hit.point), 0, 0.001f);
                        EXPECT_FALSE(probe.overlap(from + direction * (hit.distance - 0.001f), size, 20));
                        // A point and a line have no area, so the two don't overlap even where the
                        // ray hit. The checks that need an overlap are left out for this pair.
                        bool bothThin = probe.name == std::string("ray") && (kind == static_cast<int>(Kind::Edge) || kind == static_cast<int>(Kind::Outline));
                        if (bothThin) continue;
                        Vector2 touching = from + direction * (hit.distance + 0.0005f);
                        EXPECT_EQ(probe.overlap(touching, size, 20), target);
                        // A cast that begins inside the target reports it at distance 0, and so
                        // does one without direction or length, which then acts like an overlap.
                        RayHit again = probe.cast(touching, size, 20, direction, length);
                        EXPECT_EQ(again.collider, target);
                        EXPECT_EQ(again.distance, 0);
                        EXPECT_EQ(again.fraction, 0);
                        EXPECT_EQ(probe.cast(touching, size, 20, {}, 0).collider, target);
                    }
                    EXPECT_GE(hits, 2);
                }
                // The next target stands at the same place, so this one has to be gone first.
                DestroyNow(target->object);
            }
        }
    }
}

TEST_F(PhysicsTest, QuestionsFillTheBufferNearestFirst) {
    // Boxes at x = 10, 4, 8, 2 and 6, made out of order so that the sorting can't come from the
    // order of creation. The layer serves as a label: the box on layer n stands at 2n.
    for (int x : {5, 2, 4, 1, 3}) Floor({static_cast<float>(x) * 2, 0}, {1, 1})->object->layer = x;
    Make<BoxCollider>("sensor", {1, 0})->SetTrigger(true);
    std::vector<RayHit> hits(3);
    // Leaving out layer 0 drops the sensor. Five boxes remain for three places, and the nearest
    // three must be the ones kept; the first face is at 2 - 0.5 = 1.5.
    ASSERT_EQ(Physics::Ray({0, 0}, {1, 0}, 80000, LayerMask::All().Without(0), hits), 3);
    EXPECT_EQ(hits[0].collider->object->layer, 1);
    EXPECT_EQ(hits[2].collider->object->layer, 3);
    EXPECT_NEAR(hits[0].distance, 1.5f, 1e-4f);
    hits.resize(10);
    // The filter without further wishes counts the trigger as well, giving 6; with false as its
    // second value triggers are left out, giving 5. With length 3 just the box at 1.5 remains, as
    // the next face is at 3.5.
    EXPECT_EQ(Physics::Ray({0, 0}, {1, 0}, Infinity, {}, hits), 6);
    EXPECT_EQ(Physics::Ray({0, 0}, {1, 0}, Infinity, {LayerMask::All(), false}, hits), 5);
    EXPECT_EQ(Physics::Ray({0, 0}, {1, 0}, 3, {LayerMask::All(), false}, hits), 1);
    std::vector<Ref<Collider>> found(2);
    // Measured from x = 5.2, the box at 6 is 0.3 away and the one at 4 is 0.7. The boxes at 8 and
    // 2 are touched as well, at 2.3 and 2.7, but find no room in the buffer.
    ASSERT_EQ(Physics::OverlapCircle({5.2f, 0}, 3, {}, found), 2);
    EXPECT_EQ(found[0]->object->layer, 3);
    EXPECT_EQ(found[1]->object->layer, 2);
}

TEST_F(PhysicsTest, ARayMayBeShorterThanANumberCanTell) {
    Floor({500, 0}, {1, 1});
    // Near 500 neighbouring floats lie about 0.00003 apart, so adding 1e-5 changes nothing, and
    // the square of 1e-30 is 0 as a float. A ray that starts inside the box must still hit it, and
    // one that starts elsewhere must not.
    for (float length : {1e-5f, 1e-20f, 1e-30f}) {
        EXPECT_TRUE(Physics::Ray({500, 0}, {1, 0}, length)) << length;
        EXPECT_FALSE(Physics::Ray({0, 0}, {1, 0}, length)) << length;
    }
}

// No step runs between a change and the question after it, so moving, scaling and switching have
// to reach the queries at once.
TEST_F(PhysicsTest, QuestionsSeeWhatHappenedInThisFrame) {
    Ref<BoxCollider> box = Floor({0, 0}, {1, 1});
    EXPECT_TRUE(Physics::OverlapPoint({0, 0}));
    box->object->SetPosition({5, 0});
    EXPECT_FALSE(Physics::OverlapPoint({0, 0}));
    EXPECT_TRUE(Physics::OverlapPoint({5, 0}));
    box->object->SetLocalScale(4);
    // Scaled by 4 the box reaches from 3 to 7, so 6.9 lies within.
    EXPECT_TRUE(Physics::OverlapPoint({6.9f, 0}));
    EXPECT_NEAR(box->GetBounds().extents.x, 2, 1e-4f);
    box->SetEnabled(false);
    EXPECT_FALSE(Physics::OverlapPoint({5, 0}));
    box->SetEnabled(true);
    box->object->SetActive(false);
    EXPECT_FALSE(Physics::OverlapPoint({5, 0}));
    // Switched off, the collider is no longer found, yet it still knows its bounds.
    EXPECT_NEAR(box->GetBounds().extents.x, 2, 1e-4f);
    box->object->SetActive(true);
    // A box scaled to nothing has no area left: it must drop out of the questions and not fail.
    box->object->SetLocalScale(0);
    EXPECT_FALSE(Physics::OverlapPoint({5, 0}));
    Ref<Body> body = Ball("ball", {0, 5});
    body->SetSimulated(false);
    EXPECT_FALSE(Physics::OverlapPoint({0, 5}));
    body->SetSimulated(true);
    EXPECT_EQ(Physics::OverlapPoint({0, 5})->GetBody(), body);
    Steps(1);
}

// --- Bodies ---------------------------------------------------------------------------------------------------------------

TEST_F(PhysicsTest, BodiesComeToRestWhereTheirShapesMeet) {
    Floor({0, -0.5f});
    Ref<Tilemap> map = Make<Tilemap>("tiles", {0, -10});
    for (int x = -5; x < 5; ++x) map->SetTile({x, 0}, SolidTile());
    map->object->Add<TileCollider>();
    // The floor's surface is at 0. The tiles' object stands at -10 and its row of cells is one
    // high, so their surface is at -9; the second set of bodies starts below the floor.
    for (float ground : {0.0f, -9.0f}) {
        std::vector<Ref<Collider>> colliders;
        colliders.push_back(Make<CircleCollider>("circle", {-4, ground + 1}));
        colliders.push_back(Make<BoxCollider>("box", {-2, ground + 1}));
        colliders.push_back(Make<CapsuleCollider>("capsule", {0, ground + 1}));
        Ref<BoxCollider> round = Make<BoxCollider>("round", {2, ground + 1});
        round->SetSize({0.5f, 0.5f});
        round->SetEdgeRadius(0.2f);
        colliders.push_back(round);
        for (const Ref<Collider>& collider : colliders) {
            Ref<Body> body = collider->object->Add<Body>();
            // Kept upright, so that the lowest point of each shape can be compared with the
            // ground.
            body->freezeRotation = true;
        }
        Steps(100);
        for (const Ref<Collider>& collider : colliders) {
            EXPECT_NEAR(collider->GetBounds().Min().y, ground, 0.007f) << collider->object->name;
            EXPECT_TRUE(collider->GetBody()->Asleep()) << collider->object->name << " " << ground << " " << collider->GetBody()->Velocity().y;
        }
    }
}

TEST_F(PhysicsTest, MoveRequestsTravelAndAreStoppedByWalls) {
    Floor({5, 0}, {1, 10});
    Ref<Body> body = Ball("ball", {0, 0});
    body->gravityScale = 0;
    body->SetVelocity({0, 1});
    body->MoveTo({1, 0});
    // A velocity written after MoveTo must not cancel the move. It counts for the time after the
    // move, so the ball stands still at 1.
    body->SetVelocity({});
    Steps(1);
    EXPECT_NEAR(body->Position().x, 1, 1e-4f);
    EXPECT_NEAR(body->Velocity().x, 0, 1e-4f);
    // The wall's face is at 4.5 and the ball's radius is 0.5, so a wish for 30 ends at 4.
    body->MoveTo({30, 0});
    Steps(1);
    EXPECT_NEAR(body->Position().x, 4, 0.03f);

    Ref<Body> lift = Ball("lift", {0, 20}, 0.5f, BodyKind::Kinematic);
    lift->MoveTo({0, 30});
    // Ten units in one step of 0.02 seconds make 500. A kinematic body tells this speed as soon as
    // the move is asked for, keeps it through that step and is back at 0 after the next one.
    EXPECT_NEAR(lift->Velocity().y, 500, 0.1f);
    Steps(1);
    EXPECT_EQ(lift->Position().y, 30);
    EXPECT_NEAR(lift->VelocityAt({1, 30}).y, 500, 0.1f);
    Steps(1);
    EXPECT_EQ(lift->Velocity().y, 0);
}

TEST_F(PhysicsTest, WhoWasLedAgainstACeilingFallsWhenLetGo) {
    Floor({0, 2}, {10, 1});
    Ref<Body> body = Ball("ball", {0, 0});
    // Asks for five units upwards in all, though the ceiling's underside at 1.5 leaves the ball
    // only one. What couldn't be travelled must not pile up as speed or as an open request.
    for (int i = 0; i < 100; ++i) {
        body->MoveTo(body->Position() + Vector2(0, 0.05f));
        Steps(1);
    }
    const float held = body->Position().y;
    EXPECT_GT(held, 0.5f);
    // In 0.6 seconds of free fall it drops about 1.8 units, so more than 1 shows that nothing
    // holds it at the ceiling.
    Steps(30);
    EXPECT_LT(body->Position().y, held - 1);
}

TEST_F(PhysicsTest, WritingAPlaceMovesTheBodyAtOnce) {
    Ref<Object> parent = Object::Create("parent");
    Ref<Body> body = Ball("ball", {1, 0});
    body->object->SetParent(parent);
    body->SetVelocity({3, 0});
    Steps(2);
    // Moving the parent takes the body along within the call and leaves its speed alone. The
    // tolerance of 0.02 covers the 0.012 that it fell during the two steps before.
    parent->SetPosition({0, 10});
    EXPECT_NEAR(body->Position().y, 10, 0.02f);
    EXPECT_NEAR(body->Velocity().x, 3, 0.1f);
    // Writing works in both directions, through the object and through the body, and the drawn
    // place follows at once instead of gliding there.
    body->object->SetPosition({7, 7});
    EXPECT_EQ(body->Position(), Vector2(7, 7));
    EXPECT_EQ(body->RenderedPosition(), Vector2(7, 7));
    body->SetPosition({8, 8});
    EXPECT_EQ(body->object->Position().XY(), Vector2(8, 8));
    EXPECT_TRUE(Physics::OverlapPoint({8, 8}));
    Steps(5);
    EXPECT_EQ(parent->Position().XY(), Vector2(0, 10));   // it moves apart from its parent
    EXPECT_LT(body->Position().y, 8);
}

TEST_F(PhysicsTest, BodiesAreDrawnBetweenTheirSteps) {
    Ref<Body> body = Ball("ball", {0, 0});
    body->gravityScale = 0;
    body->SetVelocity({10, 0});
    float last = 0;
    for (int i = 0; i < 30; ++i) {
        // A frame of 1/60 second is shorter than a step, so one frame in six has no step at all.
        // Undrawn in between, the ball would advance by 0.2 or by 0; it has to advance by 10 / 60
        // in each frame.
        play.Frame(1 / 60.0f);
        float x = body->object->Position().x;
        EXPECT_NEAR(x, body->RenderedPosition().x, 1e-4f);
        // The first three frames are left out, as drawing between steps needs earlier steps to
        // draw between.
        if (i > 2) EXPECT_NEAR(x - last, 10 / 60.0f, 0.002f);
        last = x;
    }
    // A turn to the other side does not disturb the way.
    body->object->SetRotation(Quaternion::Euler(0, 180, 0));
    play.Frame(1 / 60.0f);
    EXPECT_NEAR(body->object->Position().x - last, 10 / 60.0f, 0.002f);
    EXPECT_NEAR(body->object->Right().x, -1, 1e-5f);
}

TEST_F(PhysicsTest, FastBodiesAreNotCutShort) {
    Ref<Body> shot = Ball("shot", {0, 0}, 0.1f);
    shot->gravityScale = 0;
    shot->SetVelocity({300, 0});
    Steps(1);
    EXPECT_NEAR(shot->Position().x, 6, 0.001f);
    Floor({30, 0}, {0.2f, 5});
    // Ten steps would carry the shot to 66. At 6 units a step it could leap over a wall 0.2 thick,
    // so the way between two steps has to be checked as well.
    Steps(10);
    EXPECT_LT(shot->Position().x, 30);
}

TEST_F(PhysicsTest, FrozenAxesHold) {
    Ref<Body> rail = Ball("rail", {0, 0}), pin = Ball("pin", {0, 5});
    rail->freezeX = true;
    pin->freezeX = pin->freezeY = true;
    for (int i = 0; i < 25; ++i) {
        // Given anew in each round, since a force lasts for one step.
        rail->AddForce({40, 0});
        pin->AddForce({40, 0});
        pin->AddTorque(1);
        Steps(1);
    }
    EXPECT_NEAR(rail->Position().x, 0, 0.001f);
    EXPECT_LT(rail->Position().y, -1);
    EXPECT_NEAR(Distance(pin->Position(), {0, 5}), 0, 0.001f);
    // Freezing both axes holds the place but not the rotation, so the torque still turns the pin.
    EXPECT_GT(pin->Angle(), 10);
}

TEST_F(PhysicsTest, ForcesAddUpUntilTheNextStep) {
    Ref<Body> body = Ball("ball", {0, 0});
    body->gravityScale = 0;
    body->SetMass(0.01f);
    Steps(1);
    body->AddForce({0.5f, 0});
    // A frame without a step must not swallow the force. Together the halves give 1 * 0.02 / 0.01
    // = 2 units per second, and the step after that adds nothing more.
    play.Frame(0);
    body->AddForce({0.5f, 0});
    Steps(1);
    EXPECT_NEAR(body->Velocity().x, 2, 0.001f);
    Steps(1);
    EXPECT_NEAR(body->Velocity().x, 2, 0.001f);
    // An impulse counts at once, without a step: 0.01 / 0.01 adds 1.
    body->AddImpulse({0.01f, 0});
    EXPECT_NEAR(body->Velocity().x, 3, 0.001f);
    // A full disc has the inertia m * r * r / 2.
    EXPECT_NEAR(body->Inertia(), 0.01f * 0.25f / 2, 1e-5f);
    body->Colliders()[0]->SetEnabled(false);   // a body without a shape has its mass all the same
    body->AddImpulse({0.01f, 0});
    EXPECT_NEAR(body->Velocity().x, 4, 0.001f);
}

TEST_F(PhysicsTest, TilesAreSolidAndSmooth) {
    Ref<Tilemap> map = Make<Tilemap>("ground", {0, 0});
    Ref<TileCollider> ground = map->object->Add<TileCollider>();
    // Eighty columns, three cells deep, with the surface at 0. The sled covers 60 units in its 150
    // steps and ends at 25, so it doesn't run off the end.
    for (int x = -40; x < 40; ++x) {
        for (int y = -3; y < 0; ++y) map->SetTile({x, y}, SolidTile());
    }
    Ref<BoxCollider> sled = Make<BoxCollider>("sled", {-35, 0.5f});
    sled->SetFriction(0);
    Ref<Body> body = sled->object->Add<Body>();
    body->freezeRotation = true;
    body->SetVelocity({20, 0});
    for (int i = 0; i < 150; ++i) {
        Steps(1);
        // Checked in each step, because a catch on the border between two cells may last for a
        // moment and be gone at the end.
        ASSERT_NEAR(body->Velocity().x, 20, 0.01f) << body->Position().x;
        ASSERT_NEAR(body->Position().y, 0.5f, 0.01f) << body->Position().x;
    }
    // Mirrored ground is as good, and a moving one carries what lies on it.
    map->object->SetLocalScale(Vector3(-1, 1, 1));
    // SetPosition leaves the speed as it is, so the sled goes on at 20. The ground is as long to
    // the left as to the right and covers the same stretch when mirrored.
    body->SetPosition({-35, 0.5f});
    for (int i = 0; i < 100; ++i) {
        Steps(1);
        ASSERT_NEAR(body->Velocity().x, 20, 0.01f) << body->Position().x;
        ASSERT_NEAR(body->Position().y, 0.5f, 0.01f) << body->Position().x;
    }
    map->object->SetLocalScale(1);
    Ref<Body> ship = map->object->Add<Body>();
    ship->SetKind(BodyKind::Kinematic);
    ship->SetVelocity({0, 2});
    body->SetPosition({-5, 0.5f});
    body->SetVelocity({});
    Steps(50);
    EXPECT_NEAR(ship->Position().y, 2, 0.01f);
    EXPECT_NEAR(body->Position().y, 2.5f, 0.02f);
    // The ground has risen by 2, so its top row of cells now lies between 1 and 2.
    EXPECT_TRUE(ground->Contains({0.5f, 1.5f}));
    Destroy(Ref<Component>(ship));
    // Destroy leaves the removal for later, so a frame without time is run before the map is put
    // back in its place.
    play.Frame(0);
    map->object->SetPosition({0, 0, 0});
    // Dug away under it.
    body->SetPosition({0.5f, 0.5f});
    body->SetVelocity({});
    Steps(5);
    map->SetTile({0, -1}, nullptr);
    EXPECT_FALSE(ground->Contains({0.5f, -0.5f}));
    EXPECT_TRUE(ground->Contains({0.5f, -1.5f}));
    // A box 1 wide could rest on both rims of a hole 1 wide. At 0.9 it falls in and lies on the
    // next row: -1 + 0.45 = -0.55.
    sled->SetSize({0.9f, 0.9f});
    Steps(40);
    EXPECT_NEAR(body->Position().y, -0.55f, 0.01f);
    // Buried, it is pushed out again.
    body->SetPosition({5.5f, -0.4f});
    Steps(100);
    EXPECT_GT(body->Position().y, 0.4f);
}

// --- Contacts -------------------------------------------------------------------------------------------------------------

TEST_F(PhysicsTest, CollisionsTellWhoHowAndHowFast) {
    Ref<BoxCollider> floor = Floor({0, 0});
    Ref<TouchWitness> ground = floor->object->Add<TouchWitness>();
    Ref<Body> ball = Ball("ball", {0, 3});
    Ref<TouchWitness> witness = ball->object->Add<TouchWitness>();
    Steps(60);
    EXPECT_EQ(witness->log, Log{"hit floor"});
    EXPECT_EQ(ground->log, Log{"hit ball"});
    EXPECT_EQ(witness->last.collider, floor);
    EXPECT_NEAR(witness->last.normal.y, 1, 1e-4f);
    // The ball falls 2 units before it touches, from 3 to 1, and arrives at about 6.3. The
    // relative velocity is the other's minus one's own, so the falling ball sees +6.3 and the
    // floor sees -6.3. The normal points from the other towards whoever is told.
    EXPECT_NEAR(witness->last.relativeVelocity.y, std::sqrt(2 * 9.81f * 2), 0.4f);
    EXPECT_NEAR(ground->last.relativeVelocity.y, -std::sqrt(2 * 9.81f * 2), 0.4f);
    EXPECT_NEAR(witness->last.points[0].y, 0.5f, 0.05f);
    EXPECT_GT(witness->stays, 10);
    ball->SetPosition({0, 5});
    Steps(2);
    EXPECT_EQ(witness->log, (Log{"hit floor", "left floor"}));
}

// Whatever the kind of body, setting its place inside the area has to be noticed, even though a
// static or kinematic one is not moved by forces.
TEST_F(PhysicsTest, TriggersNoticeBodiesHoweverMoved) {
    Ref<BoxCollider> area = Make<BoxCollider>("area", {0, 0});
    area->SetTrigger(true);
    area->SetSize({4, 4});
    Ref<TouchWitness> witness = area->object->Add<TouchWitness>();
    Steps(1);
    EXPECT_TRUE(witness->log.empty());
    for (BodyKind kind : {BodyKind::Dynamic, BodyKind::Kinematic, BodyKind::Static}) {
        SCOPED_TRACE(static_cast<int>(kind));
        witness->log.clear();
        Ref<Body> body = Ball("b", {10, 0}, 0.5f, kind);
        body->gravityScale = 0;
        Steps(2);
        body->object->SetPosition({1, 0});
        Steps(3);
        EXPECT_EQ(witness->log, Log{"in b"});
        body->object->SetPosition({9, 0});
        // A single step is enough to report the leaving.
        Steps(1);
        EXPECT_EQ(witness->log, (Log{"in b", "out b"}));
        if (kind != BodyKind::Static) {
            body->MoveTo({1, 0});
            Steps(2);
            EXPECT_EQ(witness->log.size(), 3u);
        }
        DestroyNow(body->object);
    }
    // The last round used the static body, which was outside when it was destroyed. Its entry and
    // exit are the two lines left, and the destruction adds none.
    EXPECT_EQ(witness->log.size(), 2u);
    EXPECT_GT(witness->stays, 3);
}

TEST_F(PhysicsTest, SwitchingAColliderStartsItsContactsAnewAndReportsNoEnd) {
    Ref<BoxCollider> area = Make<BoxCollider>("area", {0, 0});
    area->SetTrigger(true);
    Ref<Body> body = Ball("ball", {0, 0});
    body->gravityScale = 0;
    Ref<TouchWitness> witness = body->object->Add<TouchWitness>();
    Steps(30);
    // Off and on again between two steps starts the contact anew: another begin comes without an
    // end before it.
    for (int i = 0; i < 3; ++i) {
        area->SetEnabled(false);
        area->SetEnabled(true);
        Steps(2);
    }
    area->SetEnabled(false);
    Steps(2);
    // Round brackets make four equal lines: the first contact and the three restarts. Switching
    // off for good adds no end either.
    EXPECT_EQ(witness->log, Log(4, "in area"));
    area->SetEnabled(true);
    Steps(1);
    witness->log.clear();
    // Unlike switching off the collider alone, making its object inactive or destroying it does
    // report the end, and does so before the call returns.
    area->object->SetActive(false);
    EXPECT_EQ(witness->log, Log{"out area"});   // inside the call, while it can still be looked at
    area->object->SetActive(true);
    Steps(1);
    DestroyNow(area->object);
    EXPECT_EQ(witness->log, (Log{"out area", "in area", "out area"}));
}

TEST_F(PhysicsTest, RebuiltTilesReportNothingToWhoStillTouchesThem) {
    Ref<Tilemap> map = Make<Tilemap>("ground", {0, 0});
    for (int x = -4; x < 4; ++x) map->SetTile({x, -1}, SolidTile());
    map->object->Add<TileCollider>();
    Ref<Body> ball = Ball("ball", {0.5f, 0.5f});
    Ref<TouchWitness> witness = ball->object->Add<TouchWitness>();
    Steps(10);
    // Takes away three cells at the left while the ball rests on the right. The tile shape changes
    // under a contact that lasts, so neither an end nor a second begin may be told.
    for (int x = -4; x < -1; ++x) {
        map->SetTile({x, -1}, nullptr);
        Steps(2);
    }
    EXPECT_EQ(witness->log, Log{"hit ground"});
}

TEST_F(PhysicsTest, CallsOfContactsMayDestroyWhatTheyLike) {
    Ref<TouchWitness> eater = Ball("eater", {0, 0})->object->Add<TouchWitness>();
    eater->destroysOther = true;
    // All five overlap the eater from the start, so several contacts are waiting when the first
    // call destroys its partner. The rest must still be told properly, without an error in the
    // log.
    for (int i = 0; i < 5; ++i) Ball("meal", {0.1f * static_cast<float>(i), 0.2f})->object->Add<TouchWitness>();
    Steps(3);
    EXPECT_GE(eater->log.size(), 5u);
    EXPECT_FALSE(FindObject("meal"));
    EXPECT_TRUE(play.log.empty());
}

TEST_F(PhysicsTest, LayersMasksAndIgnoredPairsDecideWhoMeets) {
    Ref<BoxCollider> floor = Floor({0, 0});
    // Drops a ball from 0.1 above its resting place, lets the caller change it first, and tells
    // whether it went through the floor. In 40 steps a free ball falls about 3 units, so a height
    // below 0 is clear. The ball is destroyed afterwards, so no case affects the next.
    auto falls = [&](auto&& change) {
        Ref<Body> ball = Ball("ball", {0, 1.1f});
        change(ball);
        Steps(40);
        bool fell = ball->Position().y < 0;
        DestroyNow(ball->object);
        return fell;
    };
    EXPECT_FALSE(falls([](Ref<Body>) {}));
    EXPECT_TRUE(falls([](Ref<Body> ball) { ball->object->layer = 3; }));
    EXPECT_TRUE(falls([](Ref<Body> ball) { ball->Colliders()[0]->SetMeets(LayerMask::Of({5})); }));
    EXPECT_TRUE(falls([&](Ref<Body> ball) { Physics::Ignore(*floor, *ball->Colliders()[0]); }));
    // Here the contact exists already when the layer changes; it has to be dropped and not just be
    // refused to newcomers.
    EXPECT_TRUE(falls([&](Ref<Body> ball) {
        Steps(10);
        ball->object->layer = 3;   // while it lies there
    }));
    EXPECT_FALSE(falls([&](Ref<Body> ball) {
        Physics::Ignore(*floor, *ball->Colliders()[0]);
        // The order of the two colliders makes no difference: the pair was set as floor and ball
        // and is asked for as ball and floor.
        EXPECT_TRUE(Physics::Ignored(*ball->Colliders()[0], *floor));
        EXPECT_FALSE(ball->Cast({0, -1}, 5));
        Physics::Ignore(*floor, *ball->Colliders()[0], false);
        // Once the pair is no longer ignored, the gap is 1.1 - 0.5 - 0.5 = 0.1.
        EXPECT_NEAR(ball->Cast({0, -1}, 5).distance, 0.1f, 0.001f);
    }));
    EXPECT_EQ(Layers::Find("13_PickUp"), 13);
    EXPECT_EQ(Layers::Find("13-Loot"), 13);
    EXPECT_EQ(Layers::Find("no such layer"), -1);
}

TEST_F(PhysicsTest, KinematicBodiesTouchWallsWhenAsked) {
    Floor({5, 0}, {1, 10});
    Ref<Body> shot = Ball("shot", {0, 0}, 0.2f, BodyKind::Kinematic);
    Ref<TouchWitness> witness = shot->object->Add<TouchWitness>();
    shot->SetVelocity({20, 0});
    // After 15 steps the shot is at 6 and has gone through the wall without a report.
    Steps(15);
    EXPECT_TRUE(witness->log.empty());
    shot->SetPosition({0, 0});
    // With this it is told of the wall, yet not stopped by it. Twelve steps end at 4.8, still
    // inside, so there is no line for leaving.
    shot->fullKinematicContacts = true;
    Steps(12);
    EXPECT_EQ(witness->log, Log{"hit floor"});
    EXPECT_NEAR(witness->last.normal.x, -1, 1e-3f);
}

// Not-a-number and infinity come in through every call used here; the body must keep a finite
// place, complain in the log, and obey again once it gets proper values.
TEST_F(PhysicsTest, NumbersThatAreNoneHarmNobody) {
    Ref<Body> body = Ball("ball", {0, 0});
    float none = std::nanf("");
    body->SetVelocity({none, 0});
    body->AddForce({Infinity, 0});
    body->MoveTo({Infinity, Infinity});
    body->SetPosition({none, none});
    body->object->SetPosition({none, 0, 0});
    Steps(3);
    EXPECT_TRUE(std::isfinite(body->Position().x));
    EXPECT_TRUE(play.LogHas("is no number"));
    body->object->SetPosition({1, 1, 0});
    Steps(1);
    EXPECT_NEAR(body->Position().x, 1, 0.01f);
    // This fits into a float, but squares of the speeds it leads to do not.
    body->AddForce({1e38f, 0});
    Steps(5);
    EXPECT_TRUE(std::isfinite(body->Position().x));
}

// Makes, moves, turns, scales, switches and destroys whatever comes, while bodies fly about. After each step every
// collider itself must agree with what questions find.
TEST_F(PhysicsTest, QuestionsStayRightWhateverHappensToBodies) {
    // A fixed seed repeats the same sequence in each run, so a failing step can be found again.
    Random::Seed(7);
    auto any = [](float most) { return Vector2(Random::Range(-most, most), Random::Range(-most, most)); };
    std::vector<Ref<Object>> all;
    // The upper bound isn't included, so it fits as an index. The reference may be empty if the
    // object was destroyed earlier in the same step, and callers have to check it.
    auto pick = [&] { return all[static_cast<size_t>(Random::Range(0, static_cast<int>(all.size())))]; };
    auto make = [&] {
        Ref<Collider> target = MakeTarget(static_cast<Kind>(Random::Range(0, static_cast<int>(Kind::Count))), any(10), Random::Range(0.0f, 360.0f), 1);
        // Three out of four get a body; the others remain colliders without one.
        if (Random::Range(0, 4) > 0) target->object->Add<Body>()->SetVelocity(any(30));
        all.push_back(target->object);
    };
    for (int step = 0; step < 600; ++step) {
        // Empty references are cleared out and replaced at the start of each step, which keeps
        // thirty objects in the scene.
        std::erase_if(all, [](const auto& object) { return !object; });
        while (all.size() < 30) make();
        for (int change = 0; change < 4; ++change) {
            Ref<Object> one = pick(), other = pick();
            if (!one || !other) continue;
            Ref<Body> body = one->Get<Body>();
            switch (Random::Range(0, 12)) {
                case 0: DestroyNow(one); break;
                case 1: one->SetActive(!one->ActiveSelf()); break;
                case 2: one->SetPosition(any(10)); break;
                case 3: one->SetLocalScale(Vector3(Random::Range(-2.0f, 2.0f), Random::Range(-1.0f, 2.0f), 1)); break;
                // Hanging an object below its own descendant would close a ring, so in that case
                // it is made free instead.
                case 4: one->SetParent(other->IsBelow(*one) ? nullptr : other); break;
                case 5: one->Get<Collider>()->SetTrigger(!one->Get<Collider>()->Trigger()); break;
                case 6: one->Get<Collider>()->SetEnabled(!one->Get<Collider>()->Enabled()); break;
                case 7: if (body) body->SetKind(static_cast<BodyKind>(Random::Range(0, 3))); break;
                case 8: if (body) body->SetSimulated(!body->Simulated()); break;
                case 9: if (body) body->SetAngularVelocity(Random::Range(-900.0f, 900.0f)), body->SetVelocity(any(100)); break;
                case 10: if (body) body->MoveTo(any(10)); break;
                // The partner may have no body, in which case the joint is left without one.
                default: if (body && one != other) one->Add<SpringJoint>()->connected = other->Get<Body>();
            }
        }
        Steps(1);
        for (int i = 0; i < 10; ++i) {
            Ref<Object> one = pick();
            if (!one) continue;
            Bounds around = one->Get<Collider>()->GetBounds();
            // A point within the bounds falls into the shape or closely beside it, so both answers
            // are put to the test.
            Vector2 at = around.center.XY() + Vector2(Random::Range(-1.0f, 1.0f) * around.extents.x, Random::Range(-1.0f, 1.0f) * around.extents.y);
            // Room for more than there can be: thirty objects with at most three colliders each,
            // as a composite has itself and two parts. A full buffer would look like a collider
            // that wasn't found.
            std::vector<Ref<Collider>> found(200);
            found.resize(static_cast<size_t>(Physics::OverlapPoint(at, {}, found)));
            for (const Ref<Collider>& collider : Physics::AllColliders()) {
                if (collider->InComposite()) continue;   // it may count as another one
                bool has = std::find(found.begin(), found.end(), collider) != found.end();
                // Compared in both directions: nothing may be missing from the question's answer,
                // and nothing may be in it that doesn't contain the point.
                ASSERT_EQ(collider->Contains(at), has) << collider->object->name << " in step " << step;
            }
        }
    }
}

// --- Joints and water -----------------------------------------------------------------------------------------------------

TEST_F(PhysicsTest, JointsHoldUntilTheyBreakOrAreSwitchedOff) {
    Ref<Body> weight = Ball("weight", {0, 0});
    Ref<DistanceJoint> rod = weight->object->Add<DistanceJoint>();
    rod->connectedAnchor = {0, 3};
    Steps(100);
    EXPECT_NEAR(weight->Position().y, 0, 0.01f);
    // At rest the rod carries the whole weight, 1 * 9.81.
    EXPECT_NEAR(rod->Pull(), 9.81f, 0.2f);
    // Less than the load it bears, so the joint breaks, and a broken joint is removed: the
    // reference becomes empty.
    rod->breakForce = 5;
    Steps(2);
    EXPECT_FALSE(rod);
    Steps(20);
    EXPECT_LT(weight->Position().y, -0.5f);

    Ref<TargetJoint> pull = weight->object->Add<TargetJoint>();
    pull->target = {4, 2};
    pull->frequency = 12;
    pull->damping = 1;
    pull->maxForce = 700;
    Steps(50);
    EXPECT_NEAR(Distance(weight->Position(), {4, 2}), 0, 0.01f);
    // A joint that is switched off lets go as well, but stays there.
    pull->SetEnabled(false);
    Steps(20);
    EXPECT_LT(weight->Position().y, 1.5f);

    Ref<Body> front = Ball("front", {0, 10}), rear = Ball("rear", {2, 10});
    front->gravityScale = rear->gravityScale = 0;
    Ref<FixedJoint> weld = rear->object->Add<FixedJoint>();
    weld->connected = front;
    // Just one of the two is set spinning. If the weld holds, the pair turns as one piece, with
    // its distance of 2 and equal angles.
    front->SetAngularVelocity(90);
    front->SetVelocity({0, 0});
    Steps(50);
    EXPECT_NEAR(Distance(front->Position(), rear->Position()), 2, 0.01f);
    EXPECT_NEAR(front->Angle(), rear->Angle(), 1);
}

TEST_F(PhysicsTest, WhatIsLighterThanWaterFloats) {
    Ref<BoxCollider> pool = Make<BoxCollider>("pool", {0, 0});
    pool->SetTrigger(true);
    pool->SetSize({20, 10});
    Ref<BuoyancyArea> water = pool->object->Add<BuoyancyArea>();
    water->surfaceLevel = 2;
    water->density = 1;
    Ref<Body> cork = Ball("cork", {-3, 0}), stone = Ball("stone", {3, 0});
    // The ball's area is about 0.785, so with half of that as its mass it floats half under water,
    // with its middle at the surface level of 2. The stone, at 3, weighs almost four times as much
    // as the water it displaces.
    cork->SetMass(0.39f);     // half of its area
    stone->SetMass(3);
    Steps(400);
    EXPECT_NEAR(cork->Position().y, 2, 0.05f);
    EXPECT_LT(stone->Position().y, -4);
}

TEST_F(PhysicsTest, WhatStandsInTheInterfaceTouchesNothing) {
    Ref<Object> card = RectTransform::Create("card", nullptr)->object;
    Ref<Body> body = Ball("icon", {0, 0});
    // Inactive while it changes its parent, so that the body is switched on when it already stands
    // below the card.
    body->object->SetActive(false);
    body->object->SetParent(card);
    body->object->SetActive(true);
    Steps(20);
    EXPECT_FALSE(Physics::OverlapPoint({0, 0}));
    // Twenty steps of gravity would have moved it by about 0.8.
    EXPECT_EQ(body->object->Position().XY(), Vector2(0, 0));
}

TEST_F(PhysicsTest, APressReachesTheFrontCollider) {
    Ref<Object> eye = Object::Create("eye");
    eye->SetPosition({0, 0, -20});
    eye->Add<Camera>();
    Ref<TouchWitness> back = Floor({0, 0})->object->Add<TouchWitness>(), front = Floor({0, 0})->object->Add<TouchWitness>();
    // Both boxes cover the same place on the screen; the one at depth 0 is nearer to the camera at
    // -20 than the one at 1.
    back->object->SetPosition({0, 0, 1});
    play.Frame();
    Vector2 middle(static_cast<float>(Screen::width) / 2, static_cast<float>(Screen::height) / 2);
    play.Click(middle);
    play.Run(0.1f);
    EXPECT_EQ(front->log, Log{"pressed"});
    EXPECT_TRUE(back->log.empty());
}

// A deck of many boxes is as smooth as one long one: for feet, for balls, along ceilings and up a wall.
TEST_F(PhysicsTest, NobodyStumblesOverTheSeamsBetweenBoxes) {
    constexpr int Blocks = 30;
    constexpr float Wide = 1.5f, Speed = 7;
    for (int i = 0; i < Blocks; ++i) {
        // The deck reaches from 0 to 45, with its top at 0 and its underside at -0.7. The wall's
        // right face is at -50 + 0.28 = -49.72.
        Floor({(static_cast<float>(i) + 0.5f) * Wide, -0.35f}, {Wide, 0.7f})->SetFriction(0);
        Floor({-50, (static_cast<float>(i) + 0.5f) * Wide}, {0.56f, Wide})->SetFriction(0);
    }
    struct Way {
        const char* what;
        Vector2 from, velocity, pressed;   // into the boxes, units/s²
        bool ball;
    };
    const float end = Blocks * Wide;
    // The starting places touch the boxes exactly. Feet 2.3 high have their middle at 1.15 above
    // the deck and at -0.7 - 1.15 = -1.85 below it; beside the wall it is -49.72 + 0.5 = -49.22.
    for (const Way& way : {Way{"running right", {1, 1.15f}, {Speed, 0}, {0, -9.81f}, false}, Way{"running left", {end - 1, 1.15f}, {-Speed, 0}, {0, -9.81f}, false},
                           Way{"heavily", {1, 1.15f}, {Speed, 0}, {0, -40}, false}, Way{"below the deck", {1, -1.85f}, {Speed, 0}, {0, 12}, false},
                           Way{"below it to the left", {end - 1, -1.85f}, {-Speed, 0}, {0, 12}, false}, Way{"a ball", {1, 0.5f}, {Speed, 0}, {0, -9.81f}, true},
                           Way{"up the wall", {-49.22f, 2}, {0, Speed}, {-15, 0}, false}, Way{"down the wall", {-49.22f, end - 2}, {0, -Speed}, {-15, 0}, false}}) {
        Ref<Collider> shape;
        if (way.ball) shape = Make<CircleCollider>("ball", way.from);
        else {
            Ref<CapsuleCollider> feet = Make<CapsuleCollider>("captain", way.from);
            feet->SetSize({1, 2.3f});
            shape = feet;
        }
        shape->SetFriction(0);
        Ref<Body> body = shape->object->Add<Body>();
        body->freezeRotation = true;
        body->gravityScale = 0;
        body->SetVelocity(way.velocity);
        float slowest = Speed;
        for (int step = 0; step < 280; ++step) {
            // The body's own gravity is off, and this takes its place. Multiplied by the mass, the
            // value acts as an acceleration, so the pressure suits every shape alike.
            body->AddForce(way.pressed * body->Mass());
            Steps(1);
            // The part of the velocity along the way. The smallest value of the whole run is kept,
            // because one stumble may be made up for before the end.
            slowest = std::min(slowest, Dot(body->Velocity(), way.velocity) / Speed);
        }
        EXPECT_GT(slowest, Speed * 0.995f) << way.what;
        // 280 steps at speed 7 make 39.2 units, so 38 leaves little room for a halt, and the boxes
        // are long enough for it.
        EXPECT_GT((body->Position() - way.from).Length(), 38) << way.what;
        DestroyNow(body->object);
    }
}

TEST_F(PhysicsTest, NothingFallsThroughASeam) {
    constexpr int Blocks = 30;
    std::vector<Ref<Body>> balls;
    for (int i = 0; i < Blocks; ++i) {
        Floor({static_cast<float>(i) + 0.5f, -0.35f}, {1, 0.7f});
        for (float radius : {0.1f, 0.32f}) {
            // Seams lie at the whole numbers. The shift grows from -0.045 to 0.042 along the row,
            // so balls come down just left of a seam, right on it and just right of it.
            Ref<CircleCollider> ball = Make<CircleCollider>("ball", {static_cast<float>(i) + 0.003f * static_cast<float>(i - Blocks / 2), 2});
            ball->SetRadius(radius);
            ball->SetMeets(LayerMask::Of({0}));
            ball->object->layer = 7;   // they don't meet each other
            balls.push_back(ball->object->Add<Body>());
        }
    }
    Steps(200);
    for (const Ref<Body>& ball : balls) {
        // The first pair lands at the outer edge of the deck, where it may well fall off, so what
        // is near there isn't judged.
        if (ball->Position().x > 0.5f) EXPECT_GT(ball->Position().y, 0.05f) << ball->Position().x;
    }
}

// His feet are round: over the edge of a hole that he hasn't fallen into he goes on.
TEST_F(PhysicsTest, NobodyIsHeldAtTheEdgeOfAHole) {
    for (float side : {-5.0f, 6.5f}) Floor({side, -0.35f}, {10, 0.7f})->SetFriction(0);   // the hole lies between 0 and 1.5
    // The lowest point is at 1.1 - 1.15 = -0.05, a little below the surface, so the round end has
    // to slide up over the rim.
    Ref<CapsuleCollider> feet = Make<CapsuleCollider>("captain", {0.75f, 1.1f});
    feet->SetSize({1, 2.3f});
    feet->SetFriction(0);
    Ref<Body> body = feet->object->Add<Body>();
    body->freezeRotation = true;
    body->gravityScale = 0;
    for (int step = 0; step < 50; ++step) {
        // Asks for 8.5 units in all, which would lead to 9.25 if nothing were in the way.
        body->MoveTo(body->Position() + Vector2(0.17f, 0));   // he flies
        Steps(1);
    }
    EXPECT_GT(body->Position().x, 6);
}

// Ground with a hill in it is solved in several parts, of which one may end in a long flat slope below the surface.
TEST_F(PhysicsTest, HillyGroundCarriesThingsEverywhere) {
    Make<PolygonCollider>("ground", {0, 0})->SetPoints({{-14, -6}, {-14, 0}, {5, 0}, {5, 0.4f}, {8, 0.4f}, {8, 1}, {11, 1}, {11, 2}, {16, 2}, {23, 0}, {34, 0}, {34, -6}});
    std::vector<Ref<Body>> things;
    for (int x = -13; x < 34; ++x) {
        things.push_back(Ball("ball", {static_cast<float>(x), 4}));
        Ref<BoxCollider> box = Make<BoxCollider>("box", {static_cast<float>(x) + 0.5f, 4});
        box->SetSize({0.4f, 0.3f});
        things.push_back(box->object->Add<Body>());
    }
    Steps(300);
    for (const Ref<Body>& thing : things) {
        const float x = thing->Position().x;
        // The surface is at 0 or higher all along this range, so a middle below 0 means the thing
        // sank in. What has rolled off either end isn't counted.
        if (x > -14 && x < 34) EXPECT_GT(thing->Position().y, 0) << thing->object->name << " at " << x;
    }
}

// A step up stays a step.
TEST_F(PhysicsTest, ACornerThatStandsOutStillStops) {
    Floor({0, -0.5f}, {10, 1});
    // Its top is at 0.5, as high as the middle of the ball, and its face is at 5. The ball has to
    // stop near 4.5; the smoothing of seams must not let it over a real step.
    Floor({5.5f, -0.2f}, {1, 1.4f});
    Ref<Body> ball = Ball("ball", {0, 0.5f});
    ball->object->Get<Collider>()->SetFriction(0);
    ball->freezeRotation = true;
    ball->SetVelocity({4, 0});
    Steps(200);
    EXPECT_LT(ball->Position().x, 4.9f);
}

// --- Tiles ----------------------------------------------------------------------------------------------------------------

// Three hundred coins in ground full of holes, heaped one on the other: what doesn't move any more costs nothing.
TEST_F(PhysicsTest, HeapsComeToRest) {
    Ref<Tilemap> map = Object::Create("map")->Add<Tilemap>();
    Ref<Tile> tile = new Tile;
    for (int y = 0; y < 40; ++y) {
        for (int x = 0; x < 60; ++x) {
            // Only where both conditions fail is there a hole, a single cell such as (4, 3) or
            // (13, 10). Many coins start inside solid ground, the first one in cell (3, 5), and
            // must be pushed about until they find rest.
            if (x % 9 != 4 || y % 7 != 3) map->SetTile({x, y}, tile);
        }
    }
    map->object->Add<TileCollider>();
    std::vector<Ref<Body>> coins;
    for (int i = 0; i < 300; ++i) {
        Ref<Object> coin = Object::Create("coin");
        coin->SetPosition({3.3f + static_cast<float>(i % 30) * 1.8f, 5.2f + static_cast<float>(i / 30) * 3.1f, 0});
        coin->Add<CircleCollider>()->SetRadius(0.25f);
        coins.push_back(coin->Add<Body>());
        // Every second coin has the continuous setting, so both ways of moving have to come to
        // rest.
        coins.back()->continuous = i % 2 == 1;
    }
    play.Run(5);
    EXPECT_EQ(std::ranges::count_if(coins, [](const Ref<Body>& coin) { return !coin->Asleep(); }), 0);
}

// Goes from cells to the world and back through a grid that is shifted, turned and scaled. At 1000
// neighbouring floats are about 0.00006 apart, and this rounding must not lead into the next cell.
TEST_F(PhysicsTest, CellsConvertThereAndBack) {
    Ref<Grid> grid = Make<Grid>("grid", {0.3f, -7.1f});
    grid->object->SetRotation(Quaternion::AroundZ(33));
    grid->object->SetLocalScale(Vector3(0.7f, 0.7f, 1));
    grid->cellSize = {0.75f, 0.75f, 0};
    Ref<Tilemap> map = Object::Create("map", grid->object)->Add<Tilemap>();
    for (Vector2 place : {Vector2(1000.1f, 500.3f), Vector2(0.3f, -7.1f)}) {
        grid->object->SetPosition(place);
        for (Cell cell : {Cell(0, 0), Cell(-1, -1), Cell(-17, 33), Cell(200, -150)}) {
            EXPECT_EQ(grid->WorldToCell(grid->CellToWorld(cell)), cell);
            EXPECT_EQ(map->WorldToCell(map->CellToWorld(cell)), cell);
            EXPECT_EQ(map->WorldToCell(grid->CellCenter(cell)), cell);
        }
    }
    map->SetTile({-17, 3}, SolidTile());
    map->SetTile({4, 20}, SolidTile());
    EXPECT_EQ(map->Bounds().low, Cell(-17, 3));
    // Both ends count: 4 + 17 + 1 = 22 wide and 20 - 3 + 1 = 18 high.
    EXPECT_EQ(map->Bounds().size, Cell(22, 18, 1));
    Ref<Object> copy = Copy(grid->object);
    EXPECT_TRUE(copy->GetBelow<Tilemap>()->HasTile({4, 20}));
    map->SetTile({4, 20}, nullptr);
    // Taking away the outer tile shrinks the bounds to the one that is left.
    EXPECT_EQ(map->Bounds().size, Cell(1, 1, 1));
    // The copy has tiles of its own: what is removed from the original stays there.
    EXPECT_TRUE(copy->GetBelow<Tilemap>()->HasTile({4, 20}));
}

}
