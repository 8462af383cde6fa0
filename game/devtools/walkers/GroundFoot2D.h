#pragma once

#include <array>

#include "engine/object/Component.h"
#include "engine/physics/Contact.h"

class CircleCollider;
class GroundWalker2D;

// A foot of a ground walker: a small body of its own that feels what it stands on and what is in its way.
class GroundFoot2D : public Component {
public:
    // What the last refresh found.
    bool Grounded = false;
    Ref<Collider> Support;
    Vector2 Point;           // where it touches the ground
    Vector2 Normal{0, 1};    // of the ground there, towards the foot

    Ref<Collider> IgnoredObstacle;   // contacts with it don't count

    void Refresh(GroundWalker2D& owner);   // once a physics step
    void ClearContact();
    // The contact that stops a move in this direction the most, and the way out of it.
    bool TryBlockingContact(Vector2 desiredDirection, Ref<Collider>& obstacle, Vector2& outward) const;

    const Ref<::Body>& Body();
    const Ref<CircleCollider>& FootCollider();
    float Radius();   // in the world

    void OnCollisionBegin(const Contact& contact) { Feel(contact); }
    void OnCollisionStay(const Contact& contact) { Feel(contact); }

private:
    void Feel(const Contact& contact);
    bool Counts(const Contact& contact) const;

    static constexpr int MostContacts = 16;
    std::array<Contact, MostContacts> contacts, felt;   // of the last refresh; since then
    int contactCount = 0, feltCount = 0;
    Ref<::Body> cachedBody;
    Ref<CircleCollider> cachedCollider;
    Ref<GroundWalker2D> owner;
};
