/*
 * Scatters pieces of junk that can be fetched for a limited time, and keeps the event card and the
 * guiding arrow up to date. BeginAttack has to come before the pieces of an attack: while it runs
 * they get no deadline, and ConsumeSpawnedDuringAttack gives them one at the end. The pieces share
 * the list ActiveDebris, which they enter through Register and leave in OnDisable; both publish
 * the new state.
 */
#include "game/ship/attacks/ShipAttackDebris.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/Smiec.h"

DESCRIBE(ShipAttackDebris)

static constexpr float DefaultLifetimeSeconds = 30, SpawnChance = 0.65f;
static constexpr size_t MaxActiveDebris = 15;
// The flags are static and would otherwise carry over into the next game state.
static const EngineHook clear(Engine::Moment::ClearState, [] { ShipAttackDebris::ConsumeSpawnedDuringAttack(); });

// --- All of it

void ShipAttackDebris::ForgetGone() {
    // References to destroyed pieces test as empty; they have to go before the list is counted or
    // its pieces are used.
    std::erase_if(ActiveDebris, [](const Ref<ShipAttackDebris>& piece) { return !piece; });
}

void ShipAttackDebris::BeginAttack() {
    // Initialize sets spawnedDuringAttack outside attacks too, so it must start out false here.
    spawnedDuringAttack = leads = false;
    attackInProgress = true;
}

bool ShipAttackDebris::ConsumeSpawnedDuringAttack() {
    attackInProgress = leads = false;
    ForgetGone();
    // A second call returns false and leaves the running deadlines alone.
    if (!std::exchange(spawnedDuringAttack, false)) return false;
    // Applies to all listed pieces, also to those that lay there before the attack.
    for (const Ref<ShipAttackDebris>& piece : ActiveDebris) piece->expiresAt = Time::Now() + DefaultLifetimeSeconds;
    PublishHudState();
    return true;
}

void ShipAttackDebris::TellHowToGetIt() {
    ForgetGone();
    if (ActiveDebris.empty()) return;
    leads = true;
    LeadToNearest();
}

void ShipAttackDebris::LeadToNearest() {
    constexpr float Aboard = 1000, Nearer = 4;   // world units; the arrow doesn't waver between two
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!leads || !captain || !GameMenager::instance || ActiveDebris.empty()) return;   // the last ones go with the game
    auto way = [&](const Ref<Object>& piece) {
        const Vector2 at = piece->Position().XY();
        // The addition puts pieces inside a room last: one 30 units away outside beats one 5 units
        // away aboard, which counts as 1005.
        return Distance(at, captain->Position().XY()) + (GameMenager::instance->SO_ShipRooms->RoomAt(at) ? Aboard : 0);
    };
    const Ref<Object> nearest = (*std::ranges::min_element(ActiveDebris, {}, [&](const Ref<ShipAttackDebris>& piece) { return way(piece->object); }))->object;
    if (!nearest->Active()) return;   // the ship is being hidden, piece by piece
    // With the present target 10 away, another at 7 doesn't take over, but one at 6 does.
    if (ledTo && ledTo->Active() && way(ledTo) < way(nearest) + Nearer) return;
    ledTo = nearest;
    Hints::Lead("ShipEvents/ShipAttackDebris/How", {ledTo}, [] { return leads && ledTo && ledTo->Active(); });
}

bool ShipAttackDebris::CanSpawn(float spawnRoll) {
    ForgetGone();
    // The limit also holds for guaranteed pieces; their roll of 0 only passes the chance.
    return ActiveDebris.size() < MaxActiveDebris && spawnRoll < SpawnChance;
}

Ref<ShipAttackDebris> ShipAttackDebris::SpawnAt(Vector3 position, bool guaranteed) {
    if (!CanSpawn(guaranteed ? 0 : Random::Range(0.0f, 1.0f))) return nullptr;
    Ref<Object> source = GameMenager::instance->SO_ShipRooms->SmiecPrefab;
    if (!source) {
        Log::Warning("Nie utworzono szczątków rakietki: brak SmiecPrefab.");
        return nullptr;
    }
    Ref<Object> made = Copy(source, position, {}, MyShip_Manager::instance ? MyShip_Manager::instance->ScenKontener : nullptr);   // or it would lie on the map
    if (Ref<Smiec> junk = made->GetBelow<Smiec>(true)) junk->AllowCollectionOutsideTutorial();
    Ref<ShipAttackDebris> piece = made->Add<ShipAttackDebris>();
    if (!GameMenager::instance->SO_ShipRooms->RoomAt(position.XY())) piece->InitializeSpawnMotion(made->Get<Body>());   // aboard it falls to the floor
    piece->Initialize(DefaultLifetimeSeconds);
    return piece;
}

int ShipAttackDebris::SpawnBurstAt(Vector3 position, int count, float radius) {
    constexpr int Tries = 8;
    constexpr float Size = 0.5f;
    const LayerMask hull = Layers::Mask({"23-KolStatku"});
    auto free = [&](Vector3 place) { return !Physics::OverlapCircle(place.XY(), Size, hull); };
    count = std::min(count, static_cast<int>(MaxActiveDebris));
    for (int made = 0; made < count; ++made) {
        Vector3 place = position;
        for (int i = 0; i < Tries; ++i) {
            // The root spreads the places evenly over the disc: a roll of 0.25 lands at half the
            // radius, which encloses a quarter of the area. Without it they would crowd in the
            // middle.
            Vector3 tried = position + Vector3(Direction(Random::Range(0.0f, 360.0f)) * (std::sqrt(Random::Range(0.0f, 1.0f)) * std::max(radius, 0.0f)));
            if (!free(tried)) continue;
            place = tried;
            break;
        }
        // If no try was free, the place is still the middle itself. When that is blocked too, or
        // SpawnAt refuses, the burst ends and returns how many were made.
        if (!free(place) || !SpawnAt(place, true)) return made;
    }
    return std::max(count, 0);
}

// What the card says: how long the last piece stays, and how many there are.
void ShipAttackDebris::PublishHudState() {
    const Ref<ShipEventManager>& events = ShipEventManager::Instance;
    ForgetGone();
    // Comes before the check for the event manager, because the arrow doesn't need it.
    LeadToNearest();
    if (ActiveDebris.empty() || !events) return;
    float last = 0;
    for (const Ref<ShipAttackDebris>& piece : ActiveDebris) last = std::max(last, piece->expiresAt - Time::Now());
    constexpr const char* Id = ShipEventGameplayBridge::ShipAttackDebrisEventId;
    // One piece without a deadline makes the maximum infinite, which can't be cast to int, so no
    // time is passed on. The small subtraction absorbs rounding: 30.002 s left shows 30, not 31.
    events->TrySetRemainingSeconds(Id, std::isinf(last) ? std::nullopt : std::optional(static_cast<int>(std::ceil(last - 0.01f))));
    events->TrySetRemainingRewards(Id, static_cast<int>(ActiveDebris.size()));
}

// --- One piece

void ShipAttackDebris::InitializeSpawnMotion(Ref<Body> body) {
    if (!body) return;
    debrisBody = body;
    movementStopped = false;
    stopMovementAt = Time::Now() + Random::Range(1.0f, 3.0f);
    body->gravityScale = 0;
    body->linearDamping = 1.75f;
    body->angularDamping = 0;
    // Works like a push: twice the mass gets half the added speed.
    body->SetVelocity(body->Velocity() + Direction(Random::Range(0.0f, 360.0f)) * (Random::Range(0.2f, 0.55f) / body->Mass()));
    body->SetAngularVelocity(Random::Range(25.0f, 70.0f) * (Random::Range(0, 2) == 0 ? -1.0f : 1.0f));
}

void ShipAttackDebris::Initialize(float lifetimeSeconds) {
    if (std::exchange(initialized, true)) return;
    // OnEnable adds the time since hiddenAt, so it needs a sensible value before the first
    // OnDisable.
    hiddenAt = Time::Now();   // in case it is
    expiresAt = attackInProgress ? Infinity : Time::Now() + std::max(lifetimeSeconds, 0.01f);
    spawnedDuringAttack = true;
    Register();
}

void ShipAttackDebris::Register() {
    // Both Initialize and OnEnable lead here, and a piece listed twice would be counted twice.
    if (std::ranges::find(ActiveDebris, Ref<ShipAttackDebris>(this)) == ActiveDebris.end()) ActiveDebris.push_back(this);
    ShipEventGameplayBridge::TryAddShipAttackDebrisTarget(object);
    PublishHudState();
}

void ShipAttackDebris::OnEnable() {
    // Before Initialize the piece has no deadline to shift and isn't to be listed.
    if (!initialized) return;
    // Hidden at 100 with a deadline of 110 and back at 150, it now ends at 160. An infinite
    // deadline stays infinite.
    expiresAt += Time::Now() - hiddenAt;   // nobody could fetch it
    // ConsumeSpawnedDuringAttack reaches only listed pieces, and hidden ones aren't in the list.
    if (!attackInProgress && std::isinf(expiresAt)) expiresAt = Time::Now() + DefaultLifetimeSeconds;   // the attack ended while it was hidden
    Register();
}

void ShipAttackDebris::OnDisable() {
    if (!initialized) return;
    hiddenAt = Time::Now();
    // A hidden piece no longer counts towards MaxActiveDebris, nor can the arrow choose it.
    std::erase(ActiveDebris, Ref<ShipAttackDebris>(this));
    ShipEventGameplayBridge::TryRemoveShipAttackDebrisTarget(object);
    PublishHudState();
}

void ShipAttackDebris::Update() {
    if (!initialized) return;
    if (!movementStopped && debrisBody && Time::Now() >= stopMovementAt) {
        movementStopped = debrisBody->freezeX = debrisBody->freezeY = true;   // it only spins on
        debrisBody->SetVelocity({});
    }
    // Has to come before the cast below, which an infinite value wouldn't survive.
    if (std::isinf(expiresAt)) return;
    if (Time::Now() >= expiresAt) return Destroy(Ref<Object>(object));
    int second = static_cast<int>(std::ceil(expiresAt - Time::Now()));
    // Publishes only when the whole second changes, not in each frame.
    if (std::exchange(displayedSecond, second) != second) PublishHudState();
}
