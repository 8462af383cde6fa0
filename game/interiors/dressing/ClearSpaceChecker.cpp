/*
 * Picks one of several things for a place by seed and shows the first that fits. The selector
 * hides all its candidates, draws one and asks its ClearSpaceChecker; a refusal strikes it off and
 * the next is drawn from the rest. A checker probes the physics with its rectangles: some must be
 * clear, others must touch something. The seed comes from the dungeon's seed and a counter in
 * MyFunction that all selectors using it share, so the order of their calls decides what each one
 * gets.
 */
#include "game/interiors/dressing/ClearSpaceChecker.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/MyFunction.h"
#include "game/interiors/rooms/TloForDestr.h"
#include "game/interiors/dressing/Ozdoba.h"
#include "game/scenery/RandomChildActivator.h"

DESCRIBE(ClearSpaceChecker, BoundyKtoreMajaBycWKoliderzeEnable, boundryWScianie, boundary, MaskaZTlem, ObjektDoWlaczenia, DodatkoweDoWlaczenia, collisionLayerMask,
         IgonreObjectWithTag, TagiDoIgnorowania, DebugOn, Inicjacja)
DESCRIBE_ENUM(SafeAreaRandomSelector::JakWlaczaj, PoWygengrowaniuDungeona, PrzyWlaczeniu, PrzyWlaczeniuZOpoznieniem)
DESCRIBE(SafeAreaRandomSelector, DebugOn, JakMaSieWlaczac, MyFunctionSkr, UsunTlo, usunTloPodSpodem, CheckRandomChild)

// --- One thing

// What lies in the rectangle: all of it, since the first one may be the thing's own.
static std::vector<Ref<Collider>> Probe(const Ref<SpriteRenderer>& rectangle, LayerMask layers) {
    if (!rectangle) return {};
    std::array<Ref<Collider>, 64> found;
    const Bounds local = rectangle->LocalBounds();
    const Vector3 scale = rectangle->object->WorldScale();
    // A mirrored thing has a negative scale, and a box needs positive sides: 2 by 1 at a scale of
    // (-3, 2) gives 6 by 2.
    const Vector2 size(std::fabs(local.Size().x * scale.x), std::fabs(local.Size().y * scale.y));
    const int count = Physics::OverlapBox(rectangle->object->PointToWorld(local.center).XY(), size, rectangle->object->Angle(), layers, found);
    return {found.begin(), found.begin() + count};
}

// Climbs from the child's parent upwards, so an object isn't its own child. The limit bounds the
// climb: what lies deeper than ten levels counts as a stranger.
bool ClearSpaceChecker::IsChildOf(const Ref<Object>& parent, const Ref<Object>& child) {
    Ref<Object> at = child;
    for (int level = 0; level < 10 && at; ++level) {
        at = at->Parent();
        if (at && at == parent) return true;
    }
    return false;
}

bool ClearSpaceChecker::Blocks(const Object& other) const {
    if (IsChildOf(Ref<Object>(object), Ref<Object>(const_cast<Object*>(&other)))) return false;
    // The tags count only while the switch is on; otherwise the list is ignored.
    return !IgonreObjectWithTag || std::ranges::find(TagiDoIgnorowania, other.tag) == TagiDoIgnorowania.end();
}

bool ClearSpaceChecker::CheckCollision() {
    for (const Ref<SpriteRenderer>& rectangle : boundary) {
        for (const Ref<Collider>& hit : Probe(rectangle, MaskaZTlem)) {
            if (!Blocks(*hit->object)) continue;
            if (DebugOn) Log::Message("koliderKoliduje z: " + hit->object->name, this);
            return true;
        }
    }
    if (!BoundyKtoreMajaBycWKoliderzeEnable) return false;
    // One rectangle that touches nothing is enough to refuse. A missing one refuses, too, as its
    // probe comes back empty, whereas among those that must be clear it does no harm. Blocks isn't
    // asked here, so the thing's own colliders count as touched.
    return std::ranges::any_of(boundryWScianie, [this](const Ref<SpriteRenderer>& rectangle) { return Probe(rectangle, collisionLayerMask).empty(); });
}

void ClearSpaceChecker::Show(bool on) {
    if (ObjektDoWlaczenia) ObjektDoWlaczenia->SetActive(on);
    for (const Ref<Object>& more : DodatkoweDoWlaczenia) {
        if (more) more->SetActive(on);
    }
}

void ClearSpaceChecker::WylaczAllBoundry() {
    for (const auto* rectangles : {&boundryWScianie, &boundary}) {
        for (const Ref<SpriteRenderer>& rectangle : *rectangles) {
            if (rectangle) rectangle->object->SetActive(false);
        }
    }
}

void ClearSpaceChecker::Inicjacja() {
    // Emptied first, so that a second run doesn't list the rectangles twice.
    boundryWScianie.clear();
    boundary.clear();
    for (const Ref<SpriteRenderer>& one : object->GetAllBelow<SpriteRenderer>(true)) {
        if (one->object->tag == "RoomBoundryInKol") boundryWScianie.push_back(one);
        if (one->object->tag == "RoomBoundry") boundary.push_back(one);
    }
}

// --- The choice

// First draws of neighbouring seeds are alike, and so would be the things of a room.
static int32_t Mixed(int32_t seed) { return static_cast<int32_t>(static_cast<uint32_t>(seed) * 2654435761u >> 1); }

void SafeAreaRandomSelector::OnCreate() {
    childrenBoundaries = object->GetAllBelow<ClearSpaceChecker>(true);
    for (const Ref<ClearSpaceChecker>& one : childrenBoundaries) one->Show(false);
}

void SafeAreaRandomSelector::OnEnable() {
    if (JakMaSieWlaczac == JakWlaczaj::PrzyWlaczeniu) CheckRandomChild();
    // The third mode does nothing here: CheckRandomChild is then left to whoever knows that the
    // chain stands.
    if (JakMaSieWlaczac == JakWlaczaj::PrzyWlaczeniuZOpoznieniem) CallLater("CheckRandomChild", 0.5f);
}

void SafeAreaRandomSelector::CheckRandomChild() {
    // The counter moves on even if nothing fits in the end. One more call anywhere earlier shifts
    // the seed of every later one.
    const auto seed = static_cast<int32_t>(static_cast<uint32_t>(MyFunctionSkr->SeedDungeona) + static_cast<uint32_t>(++MyFunctionSkr->IndexSafeAreaRandomSelector));
    std::vector<Ref<ClearSpaceChecker>> available;
    for (const Ref<ClearSpaceChecker>& one : childrenBoundaries) {
        if (!one) continue;
        one->Show(false);
        available.push_back(one);
    }
    // Has to come before the probes, since back walls are among what stands in a thing's way by
    // default.
    if (UsunTlo && usunTloPodSpodem) usunTloPodSpodem->CheckCollisionWithLayer();
    while (!available.empty()) {
        // The generator starts afresh in each round, so the draw depends on the seed and on how
        // many are left. Each refusal shortens the list, so the loop ends; if nothing fits,
        // everything stays hidden.
        auto drawn = available.begin() + SeededRandom(Mixed(seed)).Range(0, static_cast<int>(available.size()));
        Ref<ClearSpaceChecker> one = *drawn;
        if (DebugOn) Log::Message("Wybrano " + one->object->name + " z " + std::to_string(available.size()), this);
        if (one->CheckCollision()) {
            available.erase(drawn);
            continue;
        }
        one->Show(true);
        one->WylaczAllBoundry();
        // What is chosen inside the thing gets the same seed, so it repeats along with the thing.
        for (const Ref<RandomChildActivator>& inner : one->object->GetAllBelow<RandomChildActivator>()) inner->ActivateRandomChildWithSeed(seed);
        for (const Ref<ZestawOzdob>& pictures : one->object->GetAllBelow<ZestawOzdob>()) pictures->Losuj(seed);
        return;
    }
}
