/*
 * Builds three still scenes for the tour by one path: rooms are made ready, figures are placed in
 * them, and Shoot gets a callback that puts the captain and the camera where the picture wants
 * them. The den gets a finished ship from its caller, while the other two have their rooms built
 * here by the game's own builders. They work on the shared captain, lists and main camera of the
 * running game and leave them changed. Rooms must stand before figures come, and the far sky is
 * placed last, because its position is worked out from the camera.
 */
#include "game/main/TourTurns.h"

#include <string_view>
#include <vector>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/camera/CameraRig.h"
#include "engine/Engine.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/FigureLayer.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/combat/waves/RunWatchers.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/tasks/PomocnikPlayera.h"
#include "game/hud/PointerManager.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/chain/RoomListContener.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ItemLoot.h"
#include "game/places/stages/Arena_NaPlanecie.h"
#include "game/save/MyFunction.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/sky/space/MyShipSpaceBackdrop.h"

using namespace TourTurns;

// A pirate who stays there, in the room.
static Ref<Object> Bring(const char* kind, const Component& room, Vector2 place, bool looksLeft) {
    // `place` counts from the room's own origin, so the numbers hold wherever the room was put.
    // The kind needs a behaviour tree, a DeathEffectManager and a child called Side, because they
    // are used without a check.
    const Ref<Object> one = Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), room.object->PointToWorld(Vector3(place)));
    one->Get<BehaviourTree>()->SetEnabled(false);
    one->Get<DeathEffectManager>()->Niesmiertelny = true;
    // The figures look left by themselves: 0 degrees leaves them so, 180 about the upright axis
    // turns them right.
    one->FindChild("Side")->SetLocalEulerAngles({0, looksLeft ? 0.0f : 180.0f, 0});
    return one;
}

// The picture becomes a child of the room, so place and size are local to it, and the object is
// named after the picture's path.
static void HangUp(const char* picture, const Component& room, Vector2 place, float size) {
    const Ref<SpriteRenderer> look = Object::Create(picture, room.object)->Add<SpriteRenderer>();
    look->sprite = Sprite::Load(picture);
    look->sortingLayer = "TloMyShip";
    look->order = 3;
    look->object->SetLocalPosition({place.x, place.y});
    look->object->SetLocalScale(size);
}

// "MyShip-0s-defence": pirates have come, one is aboard already, and somebody sleeps through it in the tub.
void TourTurns::DefendTheShip() {
    ZalogaManager& crew = *ZalogaManager::instance;
    MyShip_Spamer& builder = *FindAny<MyShip_Spamer>();
    builder.BezWyjscia = true;   // an airlock is nothing to look at
    builder.OsadzWszsytkieZespamowanePokoje();
    crew.UsuwamZEspamowaneZalogantowIKasuje();
    const auto hire = [](const char* hair, const char* room, Vector2 place, const char* does) { return Hire(hair, room, does, RoomAboard(room).object->Position() + Vector3(place)); };
    // Here `place` is a world position, while `hire` takes an offset from the room. The walker is
    // halted first, then the figure, and then the pose is started from time 0 on three layers.
    // Call it when the person's behaviour tree is off, or the tree may send him elsewhere.
    const auto sit = [](const Ref<ObslugaZachowania>& one, Vector2 place) {
        const Ref<CharacterAnimationController> figure = one->object->Get<CharacterAnimationController>();
        one->object->Get<PathAgent>()->StayAt(place);
        one->object->Get<PathAgent>()->Rest();
        figure->SetKierunek(1);
        figure->Stop = true;
        figure->animator->Play("Siedzi", 0, 0);
        figure->animator->Play("Types", FigureLayer::Work, 0);
        figure->animator->Play("NoGuns", FigureLayer::Gun, 0);   // he may have swept
    };
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Vector2 upstairs = RoomAboard("KorytarzPionowy").object->Position().XY(), gun = RoomAboard("Dzialko").object->Position().XY();
    const Ref<ObslugaZachowania> gunner = hire("GlowaWlosy3", "Dzialko", {2.9f, 1.15f}, "StanPracuje_");
    hire("GlowaWlosy10", "Spa", {5, 1.15f}, "StanIdeSpac_");
    const Ref<ObslugaZachowania> pilot = hire("GlowaWlosy14", "Kokpit", {6, 1.15f}, "StanPracuje_");
    hire("GlowaWlosy8", "Hangar", {12, 1.15f}, "StanPracuje_");
    captain->Get<Body>()->SetPosition(upstairs + Vector2(1, 1.2f));
    Play(6);
    // After the run, when they have had time to take up their tasks, and before `sit`, so that no
    // tree undoes the pose.
    for (const Ref<ObslugaZachowania>& one : crew.Zespamowani) one->BehaviorTreeSkr->SetEnabled(false);
    sit(gunner, gun + Vector2(2.9f, 1.3f));
    sit(pilot, RoomAboard("Kokpit").object->FindChild("Work")->Position().XY());
    const Ref<GunnerSeat> seat = RoomAboard("Dzialko").object->GetBelow<GunnerSeat>();
    // The seat has to know its gunner before it is told that he has arrived.
    seat->RezerwujPomocnika(gunner->object);
    seat->DotarlNaMiejsce();
    RoomAboard("KorytarzPionowy").object->FindChild("Left looks")->SetActive(false);   // people stand there
    const std::vector<Ref<Object>> pirates{Bring("CiezkiAbordazysta", RoomAboard("KorytarzPionowy"), {1.7f, 2.4f}, false), Bring("Kanonierka", RoomAboard("Dzialko"), {9.4f, 8.4f}, true)};
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    FindAny<MyShipSpaceBackdrop>()->showForegroundAsteroids = false;   // the edge would cut them
    // The captain moves from the spot where he waited during Play. Targets are dropped before
    // MoveTo, for a camera that still follows somebody would leave the given point. A half height
    // of 11 shows 22 units from bottom to top.
    Shoot(pirates, [&] {
        captain->Get<Body>()->SetPosition(upstairs + Vector2(7.1f, 1.2f));
        view->RemoveAllTargets();
        view->MoveTo({10.6f, 7});
        view->SetHalfHeight(11);
    });
    // What follows is done once, after shooting, and the single frame at the end lets it take
    // effect.
    TakeDownSigns();
    RoomAboard("Hangar").object->FindChild("Looks")->SetActive(false);   // behind the ladder
    captain->FindChild("Aim")->SetActive(false);
    RoomAboard("Dzialko").object->FindChild("Window")->SetActive(false);   // behind his head
    for (const Ref<Object>& pirate : pirates) PointerManager::instance->RemovePointer(pirate);
    for (const Ref<SpriteRenderer>& far : FindAll<SpriteRenderer>()) {   // in free space
        if (far->object->name == "Station" || far->object->name == "Moon") far->object->SetActive(false);
        if (far->object->name != "Ringed planet") continue;
        // The depth is read first and used again, so the planet slides to 0.12 across and 0.82 up
        // the view without coming nearer. This needs the camera where the callback left it.
        const float away = Camera::Main()->WorldToViewport(far->object->Position()).z;
        far->object->SetPosition(Camera::Main()->ViewportToWorld({0.12f, 0.82f, away}));
    }
    Engine::Frame(1 / 60.0f);
}

// "Kosmos_ObcyStatek-0s-fight": he bursts in among pirates who have other things to do.
void TourTurns::RaidTheDen(const DungeonCrator& ship) {
    constexpr float Around = 4.9f;   // units of space
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // Needs at least two spawned rooms in this order, because the positions below are measured for
    // them.
    const Room &galley = *ship.spawnedRooms.at(0), &bunks = *ship.spawnedRooms.at(1);
    for (Object* one : bunks.object->Children()) {
        if (one->name == "Floor slot" || one->name == "Wall slot") one->SetActive(false);   // people are there
    }
    HangUp("pirates/treasure-map", bunks, {8.6f, 5.3f}, 1.5f);
    // Goes over a copy, so the loop holds even if hiding an enemy takes him off the list. It comes
    // before Bring, or the new pirates could vanish with the old.
    for (const Ref<Object>& one : std::vector(MyFunction::Shared()->EnemyList)) one->SetActive(false);
    const std::vector<Ref<PomocnikPlayera>> crew = FindAll<PomocnikPlayera>();
    for (const Ref<PomocnikPlayera>& one : crew) one->object->SetActive(false);
    if (!crew.empty()) StandBeside(crew.front()->object, bunks.object->PointToWorld({10.4f, 1.2f, 0}).XY());
    // The one at 7 looks right and the one at 10.9 looks left, so they face each other.
    for (const Ref<Object>& player : {Bring("Kaktus_EnemyDlugi", galley, {7, 1.2f}, false), Bring("Kaktus_Enemy", galley, {10.9f, 1}, true)}) player->GetBelow<Skeleton>()->SetAttachment("gun", "");   // it leans somewhere
    Bring("Kaktus_Wysoki_Madry", galley, {4.1f, 1}, true);
    const Ref<Object> sleeper = Bring("Kaktus_Wysoki", bunks, {3.1f, 5.4f}, true), target = Bring("Pajak", bunks, {4.6f, 0.8f}, false);
    // Physics goes off before he is tipped by 70 degrees, or his body could fall or be pushed from
    // its place.
    sleeper->Get<Body>()->SetSimulated(false);
    sleeper->SetAngle(70);
    sleeper->GetBelow<Skeleton>()->SetAttachment("eyes", "closed");
    const Ref<SkeletonRenderer> look = sleeper->GetBelow<SkeletonRenderer>();
    look->sortingLayer = "Props_MyShip";
    // Below 0, so that things of this layer with order 0 or more are drawn over him.
    look->order = -1;
    const Bounds all = ship.GetShipBoundaries(0);
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    view->object->Get<CameraZoomToFit>()->SetEnabled(false);
    Shoot({target}, [&] {
        captain->Get<Body>()->SetPosition(bunks.object->PointToWorld({7.3f, 1.3f, 0}).XY());
        for (const Ref<Object>& loot : std::vector(MyFunction::Shared()->ObiektyDoZebrania)) {
            const Ref<ItemLoot> item = loot->Get<ItemLoot>();
            // Loot without an ItemLoot fails the first test and is hidden with the rest.
            if (item && item->CoDajeSet == Zasoby::KomoraHiber) loot->Get<Body>()->SetPosition(bunks.object->PointToWorld({1.7f, 0.8f, 0}).XY());   // a prisoner
            else loot->SetActive(false);
        }
        for (const Ref<ZwlokiAnim>& dead : FindAll<ZwlokiAnim>()) dead->object->SetActive(false);
        for (const Ref<TrigerPocisk>& shot : FindAll<TrigerPocisk>()) {
            if (!bunks.Contains(shot->object->Position().XY())) shot->object->SetActive(false);   // of those out there
        }
        view->RemoveAllTargets();
        view->MoveTo(all.center.XY() + Vector2(0.6f, 1.6f));
        // The view's middle is 1.6 above the ship's, so a margin of 4.9 leaves 6.5 units free
        // above the ship and 3.3 below it.
        view->SetHalfHeight(all.extents.y + Around);
        MyFunction::Shared()->StatekPlayer->Get<Body>()->SetPosition(bunks.object->PointToWorld({4.6f, 11.1f, 0}).XY());
    });
    captain->FindChild("Aim")->SetActive(false);
    for (const Ref<SpriteRenderer>& far : FindAll<SpriteRenderer>()) {   // one planet, in free space
        if (far->object->name == "Sun" || far->object->name == "Moon") far->object->SetActive(false);
        if (far->object->name != "Planet") continue;
        far->object->SetPosition(Camera::Main()->ViewportToWorld({0.9f, 0.84f, Camera::Main()->WorldToViewport(far->object->Position()).z}));
        far->object->SetLocalScale(30);
    }
    Engine::Frame(1 / 60.0f);
}

// "Arena_Na_Planecie-0s-ruin": he has got at their treasure, and next door nobody has heard it.
void TourTurns::StormTheRuin() {
    constexpr int Seed = 1;        // the rooms lie side by side
    constexpr float High = 9.6f;   // half of the view
    Play(6);
    FindAny<StageFinishValidator>()->SetEnabled(false);
    const std::vector<Ref<DungeonCrator>> ruins = FindAny<Arena_NaPlanecie>()->ZespamowaneDungeony;
    for (size_t i = 1; i < ruins.size(); ++i) ruins[i]->object->SetActive(false);   // the edge would cut them
    DungeonCrator& ruin = *ruins[0];
    ruin.RoomListContener = Assets::Find<RoomListContener>("Pirates/Hoard");
    // List and seed go in before CreateDungeon. The positions below are measured in the rooms that
    // this pair gives, so a change of either means placing the scene anew.
    ruin.Seed = Seed;
    ruin.CreateDungeon();
    // Runs before the rooms and the enemy list are read, so that what the new dungeon brings at
    // its start is there to be hidden.
    Play(1);
    const Room &cellar = *ruin.spawnedRooms.at(0), &hoard = *ruin.spawnedRooms.at(1);
    for (const Room* room : {&cellar, &hoard}) {
        for (Object* one : room->object->Children()) {
            if (one->name == "Floor slot" || one->name == "Wall slot" || one->name == "Banner" || one->name == "Crate") one->SetActive(false);   // people are there
        }
    }
    for (const Ref<Object>& one : std::vector(MyFunction::Shared()->EnemyList)) one->SetActive(false);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    captain->Get<DeathEffectManager>()->Niesmiertelny = true;
    for (const Ref<Object>& player : {Bring("Kaktus_EnemyDlugi", cellar, {4.7f, 1.2f}, false), Bring("Kaktus_Enemy", cellar, {9.1f, 1}, true)}) player->GetBelow<Skeleton>()->SetAttachment("gun", "");   // it leans somewhere
    // Halfway between the two players: (4.7 + 9.1) / 2 = 6.9.
    HangUp("pirates/cards", cellar, {6.9f, 0.1f}, 1.25f);
    HangUp("places/hen", cellar, {2.4f, 4.6f}, 1.1f);
    HangUp("pirates/darts", cellar, {9, 5.6f}, 1.5f);
    HangUp("pirates/treasure-map", hoard, {3.3f, 5.2f}, 1.5f);
    HangUp("pirates/laundry", hoard, {8.8f, 5.8f}, 1.4f);
    HangUp("props/coins", hoard, {2.95f, 0.5f}, 1.2f);
    HangUp("ground/mushroom-orange", cellar, {14.1f, -1}, 1);
    HangUp("places/totem", cellar, {15.9f, -1}, 0.8f);
    Copy(Templates::Find("Planets/CampLamp"), cellar.object->PointToWorld({7.9f, 8, 0}));
    cellar.object->FindChild("Lamp")->SetActive(false);
    Bring("Kaktus_Pink", hoard, {4.6f, 10.6f}, true);
    const Ref<Object> target = Bring("Heavy", hoard, {9.7f, 1.2f}, true);
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    view->object->Get<CameraZoomToFit>()->SetEnabled(false);
    captain->FindChild("Aim")->SetActive(false);
    // The manager is switched off before its arrows are hidden, so that it cannot show them again.
    // An entry may hold no arrow yet.
    PointerManager::instance->SetEnabled(false);   // he knows the way back
    for (const auto& [there, arrow] : PointerManager::instance->pointers) {
        if (arrow.PointerZesp) arrow.PointerZesp->SetActive(false);
    }
    const Vector2 place = hoard.object->PointToWorld({4.9f, 1.3f, 0}).XY();
    captain->Get<Body>()->SetPosition(place);
    Engine::Frame(1 / 60.0f);
    const Vector2 middle = ruin.GetShipBoundaries(0).center.XY() + Vector2(0, 0.9f);
    Shoot({target}, [&] {
        captain->Get<Body>()->SetPosition(place);
        for (const Ref<Object>& loot : std::vector(MyFunction::Shared()->ObiektyDoZebrania)) loot->SetActive(false);
        for (const Ref<ZwlokiAnim>& dead : FindAll<ZwlokiAnim>()) dead->object->SetActive(false);
        view->RemoveAllTargets();
        view->MoveTo(middle);
        view->SetHalfHeight(High);
        for (const Ref<SpriteRenderer>& far : FindAll<SpriteRenderer>()) {   // in free space
            // Done after the camera has been set, because the place is worked out from the view.
            // The depth is kept, so repeated calls do not let the planet drift away.
            if (far->object->name == "Planet") far->object->SetPosition(Camera::Main()->ViewportToWorld({0.1f, 0.86f, Camera::Main()->WorldToViewport(far->object->Position()).z}));
        }
    }, 3.3f);
}
