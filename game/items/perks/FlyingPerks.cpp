/*
 * Brings companions to each place, lets a shower fall from above the view, freezes what touches a
 * growing bomb and pulls light enemies to a magnet. The companions come one by one from a list in
 * the perk data, and the counter beside it remembers how far this has gone, so a new start goes on
 * from there. Shower and bomb begin when they are enabled; the magnet works through the shared
 * enemy list each frame.
 */
#include "game/items/perks/FlyingPerks.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/common/Values.h"
#include "game/items/perks/PerkData.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(SpamujFlyPowerupy, perkData, PlayerPoz, Spamuj, Zrzuc)
DESCRIBE(CameraSpawner, myFunction, prefabDoSpawnu, wysokoscWSwiecie, liczbaObiektow)
DESCRIBE(FrozenBomb, SkalaEnd, Trwa, Wrogowie, Znika)
DESCRIBE(Magnet, Range, MyFunction)

// --- What comes along

// Once for each place, however often he steps out of his lander there or is revived.
Routine SpamujFlyPowerupy::Drop() {
    if (MiningPlanet::IsActive() || MyShip_Manager::instance) co_return;
    while (perkData->BroughtHere < perkData->ListaObjDoZespawnowania.size()) {
        // The counter moves on before room is sought: a thing that finds none is passed over, not
        // tried again. It also moves before the wait below, so a second routine running meanwhile
        // can't take the same entry.
        const Ref<Object> next = perkData->ListaObjDoZespawnowania[perkData->BroughtHere++];
        Vector3 place;
        if (FreePlace(*next, place)) Pools::Get("P").Take(next, place);
        co_await Seconds(0.1f);
    }
}

bool SpamujFlyPowerupy::FreePlace(const Object& thing, Vector3& place) const {
    static const LayerMask Solid = Layers::Mask({"Default", "19_WallPlatform", "22-Ziemia", "23-KolStatku"});
    const Ref<Body> body = thing.Get<Body>();
    const bool falls = body && body->gravityScale > 0;   // into space or the sea, unless ground is below
    constexpr float Deep = 2 * SpawnRadius;              // below an overhang it would fall out of his sight
    // Place is written on every try, so after false it holds a spot that was turned down; use it
    // only after true.
    for (int i = 0; i < MaxProby; ++i) {
        place = PlayerPoz->position + Vector3(Random::Range(-SpawnRadius, SpawnRadius), Random::Range(-SpawnRadius, SpawnRadius));
        // What has gravity needs a wall or ground within 30 units below. What floats may be put
        // anywhere that passes the other two tests.
        const bool stays = !falls || Physics::Ray(place.XY(), {0, -1}, Deep, ContactFilter(OnLayer::Walls, false));
        // A free line from the captain keeps things out of closed hollows on the other side of a
        // wall.
        const bool reached = !Physics::Line(PlayerPoz->position.XY(), place.XY(), ContactFilter(Solid, false));
        if (stays && reached && !Physics::OverlapCircle(place.XY(), 0.5f, Solid)) return true;
    }
    return false;
}

// --- The shower

void CameraSpawner::OnEnable() {
    Ref<Camera> camera = myFunction->WorldCamera();
    if (!camera || !prefabDoSpawnu) return;
    // The camera needs a distance from itself, not a world depth: a camera at -10 and a shower at
    // 0 give 10.
    float depth = std::abs(wysokoscWSwiecie - camera->object->Position().z);
    Vector3 left = camera->ViewportToWorld({0, 1.1f, depth}), right = camera->ViewportToWorld({1, 1.1f, depth});
    for (int i = 0; i < liczbaObiektow; ++i) {
        // Spreads them evenly from edge to edge: of 20, the first is at 0/19 and the last at
        // 19/19. A single one would divide by zero without the lower limit, and is put at the left
        // edge.
        Vector3 place = Lerp(left, right, static_cast<float>(i) / static_cast<float>(std::max(1, liczbaObiektow - 1)));
        place.z = wysokoscWSwiecie;
        Ref<Object> drop = Pools::Get("P").Take(prefabDoSpawnu, place, Quaternion::AroundZ(-20));
        // Speed runs against its own up, which is tilted, so it falls aslant along its length.
        if (Ref<Body> body = drop ? drop->Get<Body>() : nullptr) body->SetVelocity(drop->Up().XY() * -static_cast<float>(Random::Range(15, 20)));
    }
}

// --- The cold bomb and the magnet

void FrozenBomb::OnEnable() {
    // Set anew on each enabling: hiding only switches the object off and leaves it at its full
    // size.
    object->SetLocalScale(0.01f);
    Tweens::Scale(object, SkalaEnd, 1);
    CallLater("Znika", Trwa);
}

void FrozenBomb::OnTriggerBegin(const Contact& contact) {
    Ref<ITakeDamage> intake = contact.object && Wrogowie.Has(contact.object->layer) ? contact.object->Get<ITakeDamage>() : nullptr;
    if (!intake) return;
    DamageInfo cold(object, 0, 0, DamageType::Frozen);
    intake->TakeDamage(cold);
}

void Magnet::Update() {
    constexpr float Speed = 5, TooHeavy = 10;   // units/s, mass
    for (const Ref<Object>& enemy : MyFunction->EnemyList) {
        Ref<Body> body = enemy ? enemy->Get<Body>() : nullptr;
        Vector2 way = body ? (object->Position() - enemy->Position()).XY() : Vector2();
        float distance = way.Length();
        // A missing body gives a zero distance and ends here before its mass is read. The lower
        // limit also keeps the division below from zero; a mass of exactly 10 is already too
        // heavy.
        if (!body || distance > Range || distance < 0.001f || body->Mass() >= TooHeavy || body->Kind() != BodyKind::Dynamic) continue;
        // Shifts the place and leaves the velocity alone, so enemies keep their own motion while
        // they are drawn in by 0.1 units in 0.02 s.
        enemy->SetPosition(enemy->Position() + Vector3(way / distance * (Time::Delta() * Speed)));
    }
}
