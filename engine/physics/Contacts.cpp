/*
 * Keeps one TouchingPair for two colliders that touch and turns its life into begin, stay and end
 * calls. BeginContact and EndContact count the solver's contacts in a pair; FindTouchedTriggers
 * stamps the pairs it finds through the trees with the number of the step. TellContacts must run
 * after both in the same step: it reads count and stamp to choose the callback, and drops pairs
 * that ended. Normal and velocity are stored from `a` to `b` and are turned round for the side
 * that listens.
 */
#include <algorithm>

#include "engine/object/LifeCycle.h"
#include "engine/physics/BuoyancyArea.h"
#include "engine/physics/World.h"

// Who touches whom. The solver tells of solid pairs while it steps, the trees find the others afterwards; the game
// hears of all of them when the step is over, so that it may create, destroy and switch whatever it likes.

namespace {

// The same for both orders of the two, as the smaller id goes into the low half: ids 7 and 3 give
// 7 << 32 | 3 either way.
uint64_t PairKey(const Collider& a, const Collider& b) {
    auto low = static_cast<uint32_t>(std::min(a.Id(), b.Id())), high = static_cast<uint32_t>(std::max(a.Id(), b.Id()));
    return static_cast<uint64_t>(high) << 32 | low;
}

// Holds only for fixtures whose user data was set to their ColliderState; nothing checks it here.
ColliderState& StateOf(b2Fixture& fixture) { return *reinterpret_cast<ColliderState*>(fixture.GetUserData().pointer); }

// The nearest Body wins: the object itself is looked at before its parents.
Body* BodyAbove(const Object& object) {
    for (const Object* at = &object; at; at = at->Parent().get()) {
        for (Component* component : at->Components()) {
            if (auto* body = dynamic_cast<Body*>(component)) return body;
        }
    }
    return nullptr;
}

// A collider without a body in the solver may still have a Body component above it, and that is
// the one the game is told of.
Body* BodyOf(const ColliderState& collider) {
    return collider.body ? collider.body->body : BodyAbove(*collider.object);
}

// Box2D's normal points from fixture A to fixture B, and its A may be the pair's `b`; so it is
// turned where needed to point from `a` to `b`.
void ReadPoints(TouchingPair& pair, b2Contact& contact) {
    b2WorldManifold manifold;
    contact.GetWorldManifold(&manifold);
    pair.pointCount = std::min(contact.GetManifold()->pointCount, 2);
    for (int i = 0; i < pair.pointCount; ++i) pair.points[i] = FromB2(manifold.points[i]);
    bool first = &StateOf(*contact.GetFixtureA()) == pair.a;
    pair.normal = first ? FromB2(manifold.normal) : -FromB2(manifold.normal);
}

// Where they touch by now.
void Renew(TouchingPair& pair) {
    // The contact list hangs on a body, so a side that has one is taken; either side's list would
    // hold the contact.
    const ColliderState& side = pair.a->body ? *pair.a : *pair.b;
    if (!side.body) return;
    for (b2ContactEdge* edge = side.body->solved->GetContactList(); edge; edge = edge->next) {
        ColliderState &a = StateOf(*edge->contact->GetFixtureA()), &b = StateOf(*edge->contact->GetFixtureB());
        // Several contacts may join the same two colliders, one for each two fixtures that meet.
        // The first that touches gives the points; if none does, the pair keeps its old ones.
        if (!edge->contact->IsTouching() || !((&a == pair.a && &b == pair.b) || (&a == pair.b && &b == pair.a)))
            continue;
        ReadPoints(pair, *edge->contact);
        return;
    }
}

// What `own` hears of `other`. `pair` is seen from its side.
bool Hears(ContactNotice& notice, Callback callback, ColliderState& own, ColliderState& other, TouchingPair& pair) {
    // Null when collider and body share an object, so that this object isn't told twice.
    Object* bodyObject = own.body && own.body->object != own.object ? own.body->object : nullptr;
    if (!own.ears.Hear(*own.object, callback) && !(bodyObject && own.body->ears.Hear(*bodyObject, callback))) return false;
    // Only pairs the solver counts are read anew. A pair from the trees keeps the points of its
    // first touch.
    if (callback == Callback::OnCollisionStay && pair.touching > 0) Renew(pair);
    notice.callback = callback;
    notice.bodyObject = bodyObject;
    Contact& contact = notice.contact;
    contact.collider = other.collider;
    contact.body = BodyOf(other);
    contact.object = other.object;
    contact.own = own.collider;
    // The listener wants the normal away from the other one and the other's velocity against its
    // own. Stored are normal `a` to `b` and velocity of `b` minus that of `a`: so for `a` the
    // normal is turned and the velocity is not, and for `b` it is the other way round.
    bool first = &own == pair.a;
    contact.pointCount = pair.pointCount;
    contact.points = {pair.points[0], pair.points[1]};
    contact.normal = first ? -pair.normal : pair.normal;
    contact.relativeVelocity = first ? pair.velocity : -pair.velocity;
    return true;
}

}

// Gathers in `heard` one bit for each callback that some component of the object handles: callback
// number 3 sets bit 8. The types are asked again only when the number of components or the last of
// them differs; the version is taken over in either case.
void Ears::Listen(const Object& object) {
    static_assert(static_cast<int>(Callback::Count) <= 64);
    version = Object::ComponentsVersion();
    const std::vector<Component*>& components = object.Components();
    const Component* newest = components.empty() ? nullptr : components.back();
    if (components.size() == count && newest == last) return;
    count = components.size();
    last = newest;
    heard = 0;
    for (const Component* component : components) {
        for (int i = 0; i < static_cast<int>(Callback::Count); ++i) heard |= uint64_t{component->GetType()[static_cast<Callback>(i)] != nullptr} << i;
        if (dynamic_cast<const BuoyancyArea*>(component)) heard |= uint64_t{1} << static_cast<int>(Callback::OnTriggerStay);   // it asks by itself
    }
}

// Keeps the layer and the mask as copies, which MayTouch reads. The collider's own mask can only
// narrow the table: 0110 and 0011 leave 0010. After a change of layer this must run before
// Refilter, which has the copies asked again.
void ColliderState::TakeLayer() {
    layer = object->layer;
    meets = collider->Meets().bits & Layers::MeetWith(layer).bits;
}

// Whether this collider's object or its body's has any use for touches. The other side's listeners
// are not included, so a caller has to ask both.
bool ColliderState::Heard() {
    constexpr auto Bit = [](Callback callback) { return uint64_t{1} << static_cast<int>(callback); };
    constexpr uint64_t Touching = Bit(Callback::OnTriggerBegin) | Bit(Callback::OnTriggerStay) | Bit(Callback::OnTriggerEnd) |
                                  Bit(Callback::OnCollisionBegin) | Bit(Callback::OnCollisionStay) | Bit(Callback::OnCollisionEnd);
    return ((ears.Of(*object) | (body ? body->ears.Of(*body->object) : 0)) & Touching) != 0;
}

void ContactNotice::Tell() {
    // The collider's object comes first, then that of its body. Contact::Layer and Tag reach
    // through `object`, hence the second check for it.
    if (contact.own) contact.own->object->Notify(callback, &contact);
    if (bodyObject && contact.object) bodyObject->Notify(callback, &contact);   // the first one may have destroyed it
}

// Layer and Tag need `object` to be there still; a Contact kept beyond the call may have lost it.
int Contact::Layer() const { return object->layer; }
const std::string& Contact::Tag() const { return object->tag; }

void Physics::Ignore(const Collider& a, const Collider& b, bool ignore) {
    PhysicsWorld& world = PhysicsWorld::Get();
    // Without a change nothing is refiltered, which would wake bodies for no reason.
    if (&a == &b || Ignored(a, b) == ignore) return;
    if (ignore)
        world.ignoredPairs.insert(PairKey(a, b));
    else
        world.ignoredPairs.erase(PairKey(a, b));
    for (ColliderState* state : world.colliders) {
        if (state->collider != &a && state->collider != &b) continue;
        // Only a hint that lets MayTouch skip the lookup. It is set even when ignoring ends, which
        // does no harm, as the set of pairs decides.
        state->ignores = true;
        world.Refilter(*state);
    }
}

bool Physics::Ignored(const Collider& a, const Collider& b) {
    const auto& pairs = PhysicsWorld::Get().ignoredPairs;
    return !pairs.empty() && pairs.contains(PairKey(a, b));
}

// Both sides must agree: each one's mask needs the other's layer. Colliders of the same body don't
// touch each other, but two without any body pass this test.
bool PhysicsWorld::MayTouch(const ColliderState& a, const ColliderState& b) const {
    if (&a == &b || (a.body && a.body == b.body)) return false;
    if (!a.meets.Has(b.layer) || !b.meets.Has(a.layer)) return false;
    return !(a.ignores && b.ignores && ignoredPairs.contains(PairKey(*a.collider, *b.collider)));
}

// Box2D asks this before it makes a contact, and again for existing ones after a Refilter.
bool PhysicsWorld::ShouldCollide(b2Fixture* a, b2Fixture* b) { return MayTouch(StateOf(*a), StateOf(*b)); }

// Makes Box2D ask ShouldCollide again and wakes the bodies so that the answer takes effect.
// `freshFor` does the same for the tree search, which passes over colliders that aren't fresh.
void PhysicsWorld::Refilter(ColliderState& collider) {
    collider.EachFixture([](b2Fixture& fixture) {
        fixture.Refilter();
        fixture.GetBody()->SetAwake(true);
    });
    collider.freshFor = search;
}

void PhysicsWorld::CheckLayers() {
    const int changes = ObjectLayer::Changes();
    // Stores the new count and compares the old one in one go; as long as no object changed its
    // layer, the colliders aren't walked.
    if (std::exchange(layerChanges, changes) == changes) return;
    for (ColliderState* collider : colliders) {
        if (collider->layer == collider->object->layer) continue;
        collider->TakeLayer();
        Refilter(*collider);
    }
}

// --- Pairs

TouchingPair* PhysicsWorld::FindPair(const ColliderState& a, const ColliderState& b) const {
    // Both lists hold the pair, so the shorter one is enough: a stone with 2 pairs on a ground
    // with 300 costs 2 looks. The order of `a` and `b` doesn't matter.
    const auto& shorter = a.pairs.size() < b.pairs.size() ? a.pairs : b.pairs;
    for (TouchingPair* pair : shorter) {
        if ((pair->a == &a && pair->b == &b) || (pair->a == &b && pair->b == &a)) return pair;
    }
    return nullptr;
}

// A new pair goes into three lists: the world's, where `place` is its index, and one for each
// collider. The order of the arguments fixes which is `a`; a known pair may have them the other
// way round, so callers compare before they store a direction.
TouchingPair& PhysicsWorld::PairOf(ColliderState& a, ColliderState& b) {
    if (TouchingPair* known = FindPair(a, b)) return *known;
    auto* pair = new TouchingPair{&a, &b, static_cast<int>(pairs.size())};
    pairs.push_back(pair);
    a.pairs.push_back(pair);
    b.pairs.push_back(pair);
    return *pair;
}

// The last pair moves into the gap: of five, forgetting place 1 brings the one from place 4 there.
// Whoever walks `pairs` must look at the same index again. The pair is deleted, so no reference to
// it may be used afterwards.
void PhysicsWorld::Forget(TouchingPair& pair) {
    std::erase(pair.a->pairs, &pair);
    std::erase(pair.b->pairs, &pair);
    pairs.back()->place = pair.place;
    pairs[static_cast<size_t>(pair.place)] = pairs.back();
    pairs.pop_back();
    delete &pair;
}

void PhysicsWorld::ForgetPairs(ColliderState& collider) {
    while (!collider.pairs.empty()) Forget(*collider.pairs.back());
}

// Counts contacts, since two colliders may meet with several fixtures. Only the first contact of a
// pair not yet told gives points and velocity; the velocity has to be read here, because solving
// the contact changes it.
void PhysicsWorld::BeginContact(b2Contact* contact) {
    ColliderState &a = StateOf(*contact->GetFixtureA()), &b = StateOf(*contact->GetFixtureB());
    TouchingPair& pair = PairOf(a, b);
    if (pair.touching++ > 0 || pair.told) return;
    b2Vec2 velocity =
        contact->GetFixtureB()->GetBody()->GetLinearVelocity() - contact->GetFixtureA()->GetBody()->GetLinearVelocity();
    pair.velocity = pair.a == &a ? FromB2(velocity) : -FromB2(velocity);
    ReadPoints(pair, *contact);
}

// The pair itself stays, so that TellContacts can still tell its end. With two contacts the count
// goes 2, 1, 0, and only 0 can end the touch.
void PhysicsWorld::EndContact(b2Contact* contact) {
    // The pair may be gone: one of them was switched off.
    TouchingPair* pair = FindPair(StateOf(*contact->GetFixtureA()), StateOf(*contact->GetFixtureB()));
    if (pair && pair->touching > 0) --pair->touching;
}

// Finds touches the solver doesn't report: those with triggers, and those of kinematic bodies with
// `fullKinematicContacts` among other solids that aren't dynamic. Colliders that are fresh ask the
// trees with the box of each piece, then the exact gap decides. Pairs in which neither side is
// fresh are carried over at the end.
void PhysicsWorld::FindTouchedTriggers() {
    struct Search {
        PhysicsWorld& world;
        const b2DynamicTree& tree;
        ShapePiece& piece;
        bool solidsOnly;   // a solid kinematic one among other solids
        bool heard;        // somebody wants to know what it touches
        LayerMask meets;
        // Returning true means go on with the next proxy, so each refusal does that. The cheap
        // tests come first and the exact gap last.
        bool QueryCallback(int proxy) {
            auto& other = *static_cast<ShapePiece*>(tree.GetUserData(proxy));
            if (!meets.Has(*other.layer)) return true;
            ColliderState &a = *piece.counts, &b = *other.counts;
            if (!a.body && !b.body) return true;
            // A kinematic body against a dynamic one is solved by Box2D and arrives through
            // BeginContact.
            if (solidsOnly && b.body && b.body->body->kind == BodyKind::Dynamic) return true;
            if ((!heard && !b.Heard()) || !world.MayTouch(a, b)) return true;
            TouchingPair* known = world.FindPair(a, b);
            // Found already in this step, by another piece or from the other side.
            if (known && known->trigger && known->seen == world.step) return true;
            ShapeGap gap = Between(piece.World(), other.World());
            if (gap.distance > 0) return true;
            TouchingPair& pair = known ? *known : world.PairOf(a, b);
            pair.seen = world.step;
            // A lasting touch only gets its new stamp; point, normal and velocity stay those of
            // its beginning.
            if (pair.trigger) return true;
            pair.trigger = true;
            pair.pointCount = 1;
            // Halfway between the nearest points: 1 and 0.8 on one axis give 0.9.
            pair.points[0] = (gap.onA + gap.onB) * 0.5f;
            pair.normal = pair.a == &a ? gap.normal : -gap.normal;
            Vector2 velocity =
                (b.body ? b.body->body->Velocity() : Vector2()) - (a.body ? a.body->body->Velocity() : Vector2());
            pair.velocity = pair.a == &a ? velocity : -velocity;
            return true;
        }
    };
    // Together these tell from a collider's layer alone whether a search among the triggers can be
    // worth it.
    LayerMask triggered, awaited;   // layers that meet a trigger, and one that somebody listens to
    for (ColliderState* collider : colliders) {
        if (triggerCount == 0) break;
        if (!collider->collider->trigger) continue;
        triggered.bits |= collider->meets.bits;
        if (collider->Heard()) awaited.bits |= collider->meets.bits;
    }
    for (ColliderState* collider : colliders) {
        if (triggerCount == 0 && !kinematicsMeet) break;
        if (!collider->Fresh(search)) continue;
        const bool trigger = collider->collider->trigger;
        const Body* body = collider->body ? collider->body->body : nullptr;
        const bool meetsSolids = !trigger && body && body->kind == BodyKind::Kinematic && body->fullKinematicContacts;
        // Some trigger must accept this layer, and somebody must listen: at such a trigger or at
        // this collider.
        const bool meetsTriggers = triggered.Has(collider->layer) && (awaited.Has(collider->layer) || collider->Heard());
        if (!trigger && !meetsSolids && !meetsTriggers) continue;
        // Put off until a collider really searches, as the trees have to be right only then.
        if (!strayed.empty()) PlaceStrayed();
        const bool heard = collider->Heard();
        const LayerMask meets = collider->Counts().meets;
        collider->EachPiece([&](ShapePiece& piece) {
            Vector2 low, high;
            piece.World().Reach(low, high);
            b2AABB box{ToB2(low), ToB2(high)};
            if (meetsTriggers) {
                Search search{*this, triggers, piece, false, heard, meets};
                triggers.Query(&search, box);
            }
            if (trigger || meetsSolids) {
                Search search{*this, solids, piece, !trigger, heard, meets};
                solids.Query(&search, box);
            }
        });
    }
    // A pair of which neither moved still touches.
    for (TouchingPair* pair : pairs) {
        // They weren't searched for, so without this stamp TellContacts would take them for ended.
        // If one side was fresh and wasn't found, the old stamp stays and the end is told.
        if (pair->trigger && pair->seen != step && !pair->a->Fresh(search) && !pair->b->Fresh(search)) pair->seen = step;
    }
    // Only now, as Fresh above still needs the old number. What Refilter marks from here on
    // belongs to the next search.
    ++search;
}

// --- Telling

void PhysicsWorld::TellContacts() {
    // Gathered first and told afterwards: a call may add or forget pairs, which would upset the
    // walk over `pairs`.
    std::vector<ContactNotice> notices;
    auto add = [&notices](Callback callback, TouchingPair& pair) {
        ContactNotice notice;
        if (Hears(notice, callback, *pair.a, *pair.b, pair)) notices.push_back(notice);
        if (Hears(notice, callback, *pair.b, *pair.a, pair)) notices.push_back(notice);
    };
    for (size_t i = 0; i < pairs.size();) {
        TouchingPair& pair = *pairs[i];
        // A pair from the tree search may also join two solids, one of them kinematic; it gets the
        // collision calls.
        bool noticed = pair.trigger && (pair.a->collider->trigger || pair.b->collider->trigger);
        bool touches = pair.touching > 0 || (pair.trigger && pair.seen == step);
        // A touch that began and ended within step 10 gets its begin in step 10 and its end in
        // step 11.
        if (!pair.told) {
            // One that came and went within the step still happened.
            pair.told = true;
            add(noticed ? Callback::OnTriggerBegin : Callback::OnCollisionBegin, pair);
        } else if (touches) {
            add(noticed ? Callback::OnTriggerStay : Callback::OnCollisionStay, pair);
        } else {
            add(noticed ? Callback::OnTriggerEnd : Callback::OnCollisionEnd, pair);
            // Another pair now lies at `i`, so `i` must not move on.
            Forget(pair);
            continue;
        }
        ++i;
    }
    for (ContactNotice& notice : notices) {
        // An earlier call may have switched off one of them.
        const Contact& contact = notice.contact;
        if (contact.own && contact.collider && contact.own->ActiveAndEnabled() && contact.collider->ActiveAndEnabled())
            notice.Tell();
    }
}

// The ends that the others hear when `leaving` goes; TellContacts would drop them, as it wants
// both sides active. Must run before ForgetPairs empties the list. Pairs whose beginning was not
// told get no end, and the caller has to send the notices.
std::vector<ContactNotice> PhysicsWorld::EndsOf(ColliderState& leaving) const {
    std::vector<ContactNotice> notices;
    for (TouchingPair* pair : leaving.pairs) {
        ColliderState& other = pair->a == &leaving ? *pair->b : *pair->a;
        if (!pair->told || !other.object->Active()) continue;
        bool noticed = leaving.collider->Trigger() || other.collider->Trigger();
        ContactNotice notice;
        if (Hears(notice, noticed ? Callback::OnTriggerEnd : Callback::OnCollisionEnd, other, leaving, *pair))
            notices.push_back(notice);
    }
    return notices;
}
