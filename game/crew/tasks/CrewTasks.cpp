#include "game/crew/tasks/CrewTasks.h"

#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/crew/tasks/CrewWalk.h"
#include "game/interiors/Room.h"
#include "game/save/MyFunction.h"
#include "game/ship/rooms/Jadalnia.h"
#include "game/ship/rooms/Sypialnia.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE_FROM(GoToWork, FireAwareCrewAction)
DESCRIBE_FROM(IdzJedz, FireAwareCrewAction)
DESCRIBE_FROM(IdzSpac, FireAwareCrewAction)
DESCRIBE_FROM(IdzZaPlayerem, TreeTask, Radius, CoIleGenerujPOozycje)

// --- Work

void GoToWork::OnCrewStart() {
    Ref<Room> room = ZalogaManager::instance->WorkplaceOf(*host->ZalogantDataLoaded);
    constexpr float AwayFromTheDoors = 2.2f;
    Bounds bounds = room->GetBounds();
    float half = std::max(bounds.extents.x - AwayFromTheDoors, 0.0f);
    GoTo({bounds.center.x + Random::Range(-half, half), bounds.Min().y});
}

TaskStatus GoToWork::OnCrewUpdate() { return walk->Arrived() ? TaskStatus::Success : TaskStatus::Running; }

// --- Eating

static bool TakeFood() {
    Ref<ZasobyNaStatku> stock = ZasobyNaStatku::instance;
    if (!stock) return false;
    for (Zasoby::ItemType food : {Zasoby::Burger, Zasoby::Zupa, Zasoby::SpaceOwoc2, Zasoby::Potato}) {   // the best first
        if (!stock->CzyMamToWZasobach(food, 1)) continue;
        stock->PobierzZasoby(food, 1);
        return true;
    }
    return false;
}

void IdzJedz::OnCrewStart() {
    eating = false;
    seat = nullptr;
    std::vector<Ref<Jadalnia>> tables = PreferSafe(FindAll<Jadalnia>());
    table = tables.empty() ? nullptr : tables.front();
    if (!table) return;
    for (auto [place, holder] : {std::pair(table->Siedzisko1, &table->OkupantSiedziska1), {table->Siedzisko2, &table->OkupantSiedziska2}}) {
        if (*holder || seat) continue;
        *holder = object;
        seat = place;
    }
    GoTo(seat ? seat->Position() - Vector3(0, CrewWalk::FeetBelow) : table->object->Position());
}

TaskStatus IdzJedz::OnCrewUpdate() {
    if (!walk->Arrived()) return TaskStatus::Running;
    if (!std::exchange(eating, true)) {
        host->WlaczKomunikat(host->KomunikatGarnek);
        if (seat) ShowPose("Siedzi");
        hasFood = TakeFood();
    }
    if (TimeToTick()) host->Jedz(2);
    if (host->ZalogantDataLoaded->Glod > (hasFood ? 0 : 50)) return TaskStatus::Running;
    host->AddMorale(hasFood ? 5 : -5);
    host->UstawStan<StanPracuje>();
    return TaskStatus::Success;
}

void IdzJedz::OnCrewEnd() {
    EndPose();
    if (!table) return;
    for (Ref<Object>* holder : {&table->OkupantSiedziska1, &table->OkupantSiedziska2}) {
        if (*holder == object) *holder = nullptr;
    }
}

// --- Sleeping

void IdzSpac::OnCrewStart() {
    sleeping = false;
    bedroom = nullptr;
    for (const Ref<Sypialnia>& one : PreferSafe(FindAll<Sypialnia>())) {
        if (!bedroom) floor = one->object->Position();
        if (bedroom || one->KtoTutajSpi) continue;
        one->KtoTutajSpi = object;
        bedroom = one;
        floor = {one->PozycjaLozka->Position().x, floor.y};
    }
    GoTo(floor);
}

TaskStatus IdzSpac::OnCrewUpdate() {
    if (!walk->Arrived()) return TaskStatus::Running;
    if (!std::exchange(sleeping, true)) {
        if (bedroom) Get<Body>()->SetPosition(bedroom->PozycjaLozka->Position());
        host->WlaczKomunikat(host->KomunikatSpanie);
        ShowPose("Spi");
    }
    constexpr float OnTheFloor = 0.7f;
    if (TimeToTick()) host->AddOdpoczynek(bedroom ? static_cast<float>(bedroom->SpeedWypoczynku) : OnTheFloor);
    return TaskStatus::Running;   // until he is rested: then his state changes
}

void IdzSpac::OnCrewEnd() {
    EndPose();
    if (!bedroom) return;
    if (bedroom->KtoTutajSpi == object) bedroom->KtoTutajSpi = nullptr;
    if (!std::exchange(sleeping, false)) return;
    Get<Body>()->SetPosition(floor + Vector2(0, CrewWalk::FeetBelow));
    host->AddMorale(static_cast<float>(bedroom->AddMorale));
}

// --- Beside the captain

void IdzZaPlayerem::OnStart() {
    agent = Get<PathAgent>();
    if (MyFunction::Shared()->Player) GoNear();
}

TaskStatus IdzZaPlayerem::OnUpdate() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain) return TaskStatus::Running;
    bool leftBehind = Distance(agent->destination.XY(), captain->Position().XY()) > 2 * Radius;
    float waited = Time::Now() - CzasOstatniegoGenerowania;
    if (waited > (leftBehind ? 0.3f : CoIleGenerujPOozycje)) GoNear();
    return TaskStatus::Running;
}

void IdzZaPlayerem::GoNear() {
    CzasOstatniegoGenerowania = Time::Now();
    agent->destination = Vector3(ZnajdzPOzycjeNaOkreguPlayera());
    agent->Search();
}

Vector2 IdzZaPlayerem::ZnajdzPOzycjeNaOkreguPlayera() const {
    // Each of three has his own side: right, above, left. Below is the ground: who is sent there stands in the captain's way.
    int side = Get<ObslugaZachowania>()->ZalogantDataLoaded->Index % 3;
    float angle = static_cast<float>(-30 + 80 * side + Random::Range(0, 81));
    Vector2 place = MyFunction::Shared()->Player->Position().XY() + Direction(angle) * Radius;
    Ref<Paths> paths = Paths::Active();
    PathNode node = paths ? paths->Nearest(place) : PathNode();
    return node ? node.position : place;   // in its middle his feet are above the ground
}
