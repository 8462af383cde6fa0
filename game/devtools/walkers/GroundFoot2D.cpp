/*
 * Boils the contacts that physics reports for one foot down to what it stands on and what bars its
 * way. Reports pile up in one array until Refresh swaps it with the older one and picks the
 * support from it. The blocking query reads that same refreshed set, and it needs the owner that
 * Refresh stores, because the walker decides what is ground.
 */
#include "game/devtools/walkers/GroundFoot2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/devtools/walkers/GroundWalker2D.h"

DESCRIBE(GroundFoot2D)

const Ref<Body>& GroundFoot2D::Body() {
    if (!cachedBody) cachedBody = object->Get<::Body>();
    return cachedBody;
}

const Ref<CircleCollider>& GroundFoot2D::FootCollider() {
    if (!cachedCollider) cachedCollider = object->Get<CircleCollider>();
    return cachedCollider;
}

float GroundFoot2D::Radius() {
    const Vector3 scale = object->WorldScale();
    return FootCollider()->Radius() * std::max(std::fabs(scale.x), std::fabs(scale.y));
}

void GroundFoot2D::Feel(const Contact& contact) {
    // Once 16 contacts are held, further ones are dropped until the next refresh.
    if (feltCount < MostContacts) felt[static_cast<size_t>(feltCount++)] = contact;
}

bool GroundFoot2D::Counts(const Contact& contact) const {
    return owner->IsGround(contact.collider) && contact.collider != IgnoredObstacle;
}

void GroundFoot2D::Refresh(GroundWalker2D& walker) {
    owner = &walker;
    ClearContact();
    std::swap(contacts, felt);
    contactCount = std::exchange(feltCount, 0);
    float best = walker.MinGroundNormalY();
    for (int i = 0; i < contactCount; ++i) {
        const Contact& contact = contacts[static_cast<size_t>(i)];
        // Starting from the walker's limit, the flattest ground wins, and on a tie the later
        // contact.
        if (contact.normal.y < best || !Counts(contact)) continue;
        best = contact.normal.y;
        Grounded = true;
        Support = contact.collider;
        Point = contact.points[0];
        Normal = contact.normal;
    }
}

void GroundFoot2D::ClearContact() {
    Support = nullptr;
    Grounded = false;
    Normal = {0, 1};
}

bool GroundFoot2D::TryBlockingContact(Vector2 direction, Ref<Collider>& obstacle, Vector2& outward) const {
    constexpr float AgainstIt = -0.2f, Shortest = 0.1f;
    obstacle = nullptr;
    outward = {};
    if (!owner || direction.LengthSquared() < Shortest * Shortest) return false;
    float best = AgainstIt;
    for (int i = 0; i < contactCount; ++i) {
        const Contact& contact = contacts[static_cast<size_t>(i)];
        const float along = Dot(direction, contact.normal);
        // Only a normal that opposes the move counts: going (1, 0), a wall's (-1, 0) gives -1, a
        // floor's (0, 1) gives 0 and is passed over.
        if (along >= best || !Counts(contact)) continue;
        best = along;
        obstacle = contact.collider;
        outward = contact.normal;
    }
    return obstacle.Alive();
}
