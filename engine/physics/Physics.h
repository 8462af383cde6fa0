#pragma once

#include <concepts>
#include <span>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"
#include "engine/physics/Layers.h"

class Body;
class Collider;
class Object;
struct Convex;

// Which colliders a question is about.
struct ContactFilter {
    LayerMask layers = LayerMask::All();   // tested on the collider's own object
    bool triggers = true;
    float nearest = -Infinity, farthest = Infinity;   // z of the collider's object

    ContactFilter() = default;
    ContactFilter(LayerMask layers, bool triggers = true)
        : layers(layers), triggers(triggers) {}   // NOLINT: meant to convert
    ContactFilter(std::integral auto bits, bool triggers = true)   // NOLINT: meant to convert
        : layers(static_cast<uint32_t>(bits)), triggers(triggers) {}
};

struct RayHit {
    Ref<Collider> collider;
    Ref<Body> body;       // the collider's; may be none
    Vector2 point;        // on the collider
    Vector2 normal;       // of its surface there
    Vector2 center;       // of the shape that was cast, when it touches
    float distance = 0;   // travelled until then; 0 when it started inside or touching
    float fraction = 0;   // of the length of the cast

    explicit operator bool() const { return collider.Alive(); }
};

// Questions to the world as it stands at this moment: whatever was created, moved, switched or dug earlier in the same
// frame counts. Lengths are world units, angles degrees.
//
// Each question has two forms: one answers the nearest hit; the other fills the caller's buffer, nearest first, and
// answers the count. A full buffer may mean that there were more; the nearest ones stay.
//
// The caller's own colliders are found too. A cast of length or direction zero asks what the shape touches where it is.
namespace Physics {

RayHit Ray(Vector2 from, Vector2 direction, float distance = Infinity, const ContactFilter& filter = {});
int Ray(Vector2 from, Vector2 direction, float distance, const ContactFilter& filter, std::span<RayHit> hits);
RayHit Line(Vector2 from, Vector2 to, const ContactFilter& filter = {});
int Line(Vector2 from, Vector2 to, const ContactFilter& filter, std::span<RayHit> hits);
// What something on this layer would touch first: it passes colliders whose "meets" leave the layer out.
RayHit LineAs(int layer, Vector2 from, Vector2 to, const ContactFilter& filter = {});

RayHit CircleCast(Vector2 from, float radius, Vector2 direction, float distance = Infinity,
                  const ContactFilter& filter = {});
int CircleCast(Vector2 from, float radius, Vector2 direction, float distance, const ContactFilter& filter,
               std::span<RayHit> hits);
RayHit BoxCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance = Infinity,
               const ContactFilter& filter = {});
int BoxCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance, const ContactFilter& filter,
            std::span<RayHit> hits);
// The capsule is round at the ends of its longer side.
RayHit CapsuleCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance = Infinity,
                   const ContactFilter& filter = {});
int CapsuleCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance, const ContactFilter& filter,
                std::span<RayHit> hits);

// What a place touches; touching counts from 0 distance on.
Ref<Collider> OverlapPoint(Vector2 point, const ContactFilter& filter = {});
int OverlapPoint(Vector2 point, const ContactFilter& filter, std::span<Ref<Collider>> found);
Ref<Collider> FrontAt(Vector2 point, const ContactFilter& filter = {});   // of those there, the nearest to the viewer
Ref<Collider> OverlapCircle(Vector2 center, float radius, const ContactFilter& filter = {});
int OverlapCircle(Vector2 center, float radius, const ContactFilter& filter, std::span<Ref<Collider>> found);
Ref<Collider> OverlapBox(Vector2 center, Vector2 size, float angle = 0, const ContactFilter& filter = {});
int OverlapBox(Vector2 center, Vector2 size, float angle, const ContactFilter& filter, std::span<Ref<Collider>> found);
Ref<Collider> OverlapCapsule(Vector2 center, Vector2 size, float angle = 0, const ContactFilter& filter = {});
int OverlapCapsule(Vector2 center, Vector2 size, float angle, const ContactFilter& filter,
                   std::span<Ref<Collider>> found);

// Two colliders that shall not touch each other, whatever their layers say.
void Ignore(const Collider& a, const Collider& b, bool ignore = true);
bool Ignored(const Collider& a, const Collider& b);

Vector2 Gravity();
void SetGravity(Vector2 gravity);

std::vector<Ref<Collider>> AllColliders();   // that are on, of all scenes

// The shapes of all solid colliders on these layers that come near a box, as they stand.
void SolidShapes(Vector2 low, Vector2 high, LayerMask layers, std::vector<Convex>& shapes);

// Every question does this by itself: bodies and colliders take in what happened to their objects.
void Refresh();

// --- For the engine's frame
void BeginStep();   // objects stand where their bodies are
void Step();        // the solver, then the contacts
void ShowPoses();   // objects stand where their bodies are drawn
void TellPresses();   // OnPress for the front collider under a press that the interface did not take

}
