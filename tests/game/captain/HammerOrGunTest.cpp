#include <gtest/gtest.h>

#include <functional>
#include <tuple>
#include <utility>

#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Tilemap.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/work/Digging.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/worm/SegmentedWorm2D.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/Hints.h"
#include "game/hud/bars/UI_Weapons.h"
#include "game/interaction/InteractionController.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/Hollow.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/records/InventoryData.h"
#include "game/save/records/PlanetCell.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Nobody is in sight, and his hands are empty. Who fires has the gun at once.
TEST(HammerOrGun, FiringDrawsTheGun) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<PlayerWeapon> weapon = MyFunction::Shared()->Player->Get<PlayerWeapon>();
    ASSERT_TRUE(weapon->HideGunB);
    play.Hold(Key::LeftCtrl);
    play.Run(0.3f);
    EXPECT_FALSE(weapon->HideGunB);
    play.Release(Key::LeftCtrl);
    weapon->HideGun();
    Controller& pad = Controllers::Connect("pad", "Pad");
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    play.Run(0.5f);
    ASSERT_TRUE(weapon->HideGunB);
    Controllers::AxisMoved(pad, PadAxis::RightX, 1);
    play.Run(0.3f);
    EXPECT_FALSE(weapon->HideGunB);
}

// He holds the trigger since he dug. An enemy some way off has no longer to wait than a newly pulled one.
TEST(HammerOrGun, ATriggerHeldSinceHeDugFiresAtWhomHeSees) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<PlayerWeapon> gun = Captain()->Get<PlayerWeapon>();
    const Vector2 start = Captain()->Position().XY();
    const size_t before = EarthCells().Size();
    play.Hold(Key::S);
    play.Hold(Key::LeftCtrl);
    ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 3));
    EXPECT_TRUE(gun->HideGunB);
    play.Release(Key::S);
    const Ref<Object> wasp = Pools::Get("P").Take(Templates::Find("Enemies/Wasp"), start + Vector2(7, 1.5f));
    EXPECT_TRUE(play.RunUntil([&] {
        Captain()->Get<Body>()->SetPosition(start + Vector2(0, 0.2f));
        wasp->SetPosition(start + Vector2(7, 1.5f));
        return !gun->HideGunB && gun->WybranaBrom->AmmoInMagazineT < gun->WybranaBrom->MagazineT;
    }, 1));
}

// The same beside a wall: his gun is not to turn there as he draws it.
TEST(HammerOrGun, ATriggerHeldSinceHeDugFiresOutOfAPit) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 start = Captain()->Position();
    Device stick(With::Gamepad);
    stick.Fire(true, {}, {0, -1});
    ASSERT_TRUE(play.RunUntil([&] { return Captain()->Position().y < start.y - 2; }, 3));
    const Ref<Object> wasp = Copy(Templates::Find("Enemies/Target"), start + Vector3(0.5f, 4));
    stick.Fire(true, {}, (wasp->Position() - Captain()->Position()).XY().Normalized());
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Get<PlayerWeapon>()->Fires(); }, 1));
}

// The block breaks, and he still holds the trigger, or pulls it again at once: only somebody before him is worth the few shots.
TEST(HammerOrGun, ATriggerHeldSinceHeDugCostsNoFoundShots) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<PlayerWeapon> gun = Captain()->Get<PlayerWeapon>();
    const Ref<WeaponObject> rifle = Assets::Find<WeaponObject>("Weapons/Rifle");
    gun->ZebralemBron(rifle, 20);
    const auto shots = [&] { return gun->BibliotBroni->GetWeaponClassByGun(rifle)->Ile; };
    const int before = shots();
    const Vector2 start = Captain()->Position().XY();
    const size_t cells = EarthCells().Size();
    Device stick(With::Gamepad);
    Controllers::AxisMoved(*stick.pad, PadAxis::RightY, -1);
    stick.Steer({0, -1});
    ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < cells; }, 3));
    stick.Steer({});
    Controllers::AxisMoved(*stick.pad, PadAxis::RightY, 0);
    Controllers::AxisMoved(*stick.pad, PadAxis::RightX, 1);
    Actions::WlaczStateWalki.Raise();   // an enemy showed up for a moment
    play.Run(1);
    EXPECT_EQ(shots(), before);
    const Ref<Object> worm = Pools::Get("P").Take(Templates::Find("Worm/Short"), start);   // its body leaves it
    const Ref<Object> head = worm->Get<SegmentedWormFamily2D>()->Living().at(0)->object;
    EXPECT_TRUE(play.RunUntil([&] {
        Captain()->Get<Body>()->SetPosition(start + Vector2(0, 2));
        const Vector2 way = (head->Position() - Captain()->Position()).XY().Normalized();
        Controllers::AxisMoved(*stick.pad, PadAxis::RightX, way.x);
        Controllers::AxisMoved(*stick.pad, PadAxis::RightY, way.y);
        return shots() < before - 5;
    }, 3));
    for (const Ref<Object>& one : std::vector(MyFunction::Shared()->EnemyList)) DestroyNow(one);
    const int then = shots();
    stick.Steer({0, -1});
    Controllers::AxisMoved(*stick.pad, PadAxis::RightX, 0);
    Controllers::AxisMoved(*stick.pad, PadAxis::RightY, -1);
    play.Run(1);
    EXPECT_EQ(shots(), then) << "only the ground is left";
}

// He has dug, lets go, and at once points at a wasp: too far for the gun to find it by itself, but he sees it. On phones the gun
// fires by itself at one that comes close, some seconds after he began to dig.
TEST(HammerOrGun, WhoFiresRightAfterDiggingFires) {
    for (With with : {With::Mouse, With::Gamepad, With::Finger}) {
        SCOPED_TRACE(static_cast<int>(with));
        Play play("", {.phone = with == With::Finger});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        Device device(with);
        play.Run(0.5f);
        const Ref<PlayerWeapon> gun = Captain()->Get<PlayerWeapon>();
        const Ref<WeaponObject> rifle = Assets::Find<WeaponObject>("Weapons/Rifle");
        gun->ZebralemBron(rifle, 20);
        const auto shots = [&] { return gun->BibliotBroni->GetWeaponClassByGun(rifle)->Ile; };
        const int before = shots();
        const Vector2 start = Captain()->Position().XY(), away = with == With::Finger ? Vector2(3, 1) : Vector2(15.8f, 2);
        const auto onScreen = [](Vector2 place) { return Camera::Main()->WorldToScreen(Vector3(place)).XY(); };
        const size_t cells = EarthCells().Size();
        device.Steer({0, -1});
        device.Fire(true, onScreen(start - Vector2(0, 2)), {0, -1});
        ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < cells; }, 4));
        EXPECT_EQ(shots(), before);
        device.LetGo();
        const Ref<Object> wasp = Pools::Get("P").Take(Templates::Find("Enemies/Wasp"), start + away);
        wasp->Get<Life>()->SetLife_(1000);   // the crew shoots, too
        play.Run(0.05f);
        EXPECT_TRUE(play.RunUntil([&] {
            Captain()->Get<Body>()->SetPosition(start + Vector2(0, 1));
            wasp->SetPosition(start + away);
            device.Fire(true, onScreen(start + away), away.Normalized());
            return shots() < before || gun->WybranaBrom->AmmoInMagazineT < gun->WybranaBrom->MagazineT;   // on phones he may take another
        }, with == With::Finger ? 4 : 1));
        play.Picture("fires-after-digging-" + std::to_string(static_cast<int>(with)));
    }
}

// A phone's gun fires by itself, but not while he digs or has just done so: with an enemy near, its button calls for a finger then.
// The other thumb may stay where it is, and he digs on afterwards.
TEST(HammerOrGun, OnAPhoneTheGunCallsForAFingerInAFight) {
    for (const bool upright : {false, true}) {
        SCOPED_TRACE(upright ? "upright" : "flat");
        Play play("", upright ? UprightPhone() : FlatPhone());
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        Device hands(With::Finger);
        const UI_Weapons& button = *play.FindA<UI_Weapons>();
        const Ref<Sprite> hammer = Sprite::Load("weapons/hammer");
        size_t cells = EarthCells().Size();
        hands.Steer({0, -0.3f});   // the thumb needn't go far
        ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < cells; }, 4));
        EXPECT_EQ(button.WeaponImage->GetSprite(), hammer);
        EXPECT_FALSE(button.alarm->Active()) << "nobody is there";

        const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(2, 3));
        bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 500;
        ASSERT_TRUE(play.RunUntil([&] { return button.alarm->Active(); }, 1));
        EXPECT_NE(button.WeaponImage->GetSprite(), hammer);
        EXPECT_TRUE(play.RunUntil([] { return LastTold() == "Digging put your gun away. Press its button!"; }, 1)) << LastTold();
        play.Run(0.5f);
        play.Picture(std::string("gun-calls-") + (upright ? "upright" : "flat"));

        const Ref<WeaponObject>& gun = Captain()->Get<PlayerWeapon>()->WybranaBrom;
        const int loaded = gun->AmmoInMagazineT;
        hands.Touch(true, Device::PlaceOf(*button.trigger->object));
        EXPECT_TRUE(play.RunUntil([&] { return gun->AmmoInMagazineT <= loaded - 4; }, 2)) << "the hammer came back";
        EXPECT_FALSE(button.alarm->Active());
        EXPECT_TRUE(Hints::Knows("GunPutAway"));
        play.Picture(std::string("gun-answers-") + (upright ? "upright" : "flat"));
        cells = EarthCells().Size();
        hands.Touch(false, {});
        play.Run(1);
        EXPECT_FALSE(Captain()->Get<PlayerWeapon>()->HideGunB) << "so little only dodges";
        hands.Steer({0, -1});
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < cells; }, 3));
    }
}

// Both sticks point at ground a few steps off, and somebody is behind him: his few shots are not for the rock.
TEST(HammerOrGun, AnEnemyBehindHimCostsNoFoundShots) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<PlayerWeapon> gun = Captain()->Get<PlayerWeapon>();
    const Vector2 start = Captain()->Position().XY();
    Controller& pad = Controllers::Connect("pad", "Pad");
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    play.Run(0.5f);
    const Ref<WeaponObject> found = Assets::Find<WeaponObject>("Weapons/Shotgun");
    gun->ZebralemBron(found, 8);
    auto shots = [&] { return gun->BibliotBroni->GetWeaponClassByGun(found)->Ile; };
    const Ref<Object> wasp = Pools::Get("P").Take(Templates::Find("Enemies/Wasp"), start + Vector2(0, 5));
    wasp->Get<Life>()->LifeMax = wasp->Get<Life>()->LifeT = 1000;   // his crew shoots, too
    auto hover = [&](float seconds) {
        bool saw = false;
        play.RunUntil([&] {
            Captain()->Get<Body>()->SetPosition(start + Vector2(0, 2.5f));
            wasp->SetPosition(start + Vector2(0, 5));
            saw = saw || Captain()->Get<CzyWidzeWroga_Ufo>()->CzyWidze;
            return false;
        }, seconds);
        return saw;
    };
    ASSERT_TRUE(hover(0.5f));
    const int before = shots();
    for (PadAxis axis : {PadAxis::LeftY, PadAxis::RightY}) Controllers::AxisMoved(pad, axis, -1);
    EXPECT_TRUE(hover(0.7f));
    EXPECT_EQ(shots(), before);
    Controllers::AxisMoved(pad, PadAxis::RightY, 1);
    hover(0.7f);
    EXPECT_LT(shots(), before) << "they are for the enemy";
}

// He pulls the trigger again and again as he begins to push against the ground, be it earth or rock: that is for the hammer.
TEST(HammerOrGun, DiggingCostsNoShots) {
    for (bool hard : {false, true}) {
        SCOPED_TRACE(hard);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = hard;
        const Ref<PlayerWeapon> gun = Captain()->Get<PlayerWeapon>();
        const Ref<WeaponObject> rifle = Assets::Find<WeaponObject>("Weapons/Rifle");
        gun->ZebralemBron(rifle, 20);
        const auto shots = [&] { return gun->BibliotBroni->GetWeaponClassByGun(rifle)->Ile; };
        const int before = shots();
        for (int i = 0; i < 8; ++i) {
            play.Hold(Key::S);
            play.Hold(Key::LeftCtrl);
            play.Run(0.5f);
            play.Release(Key::LeftCtrl);
            if (i % 2) play.Release(Key::S);
            play.Run(0.2f);
            if (i % 2) Actions::WlaczStateWalki.Raise();
        }
        EXPECT_EQ(shots(), before);
    }
}

// Two, into his hand. Answers how many he still has.
static std::function<int()> TakeRockets() {
    const Ref<PlayerWeapon> gun = Captain()->Get<PlayerWeapon>();
    const Ref<WeaponObject> launcher = Assets::Find<WeaponObject>("Weapons/Launcher");
    gun->ZebralemBron(launcher, 2);
    return [=] { return gun->BibliotBroni->GetWeaponClassByGun(launcher)->Ile; };
}

// Both sticks down, still in the air: he means to dig, and the rockets stay in their launcher. With nothing below they fly.
TEST(HammerOrGun, SparesRocketsOnTheWayToTheGround) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Device stick(With::Gamepad);
    const auto shots = TakeRockets();
    const Vector2 ground = Captain()->Position().XY();
    const int before = shots();
    for (float height : {3.5f, 1.0f}) {
        Captain()->Get<Body>()->SetPosition(ground + Vector2(0, height));
        Actions::WlaczStateWalki.Raise();
        stick.Steer({0, -1});
        Controllers::AxisMoved(*stick.pad, PadAxis::RightY, -1);
        play.Run(0.6f);
        stick.Steer({});
        Controllers::AxisMoved(*stick.pad, PadAxis::RightY, 0);
        play.Run(0.2f);
        EXPECT_EQ(shots(), before) << height;
    }
    Captain()->Get<Body>()->SetPosition(ground + Vector2(0, 9));
    play.Run(0.7f);   // he let go of the trigger: now it is for the gun
    Captain()->Get<Body>()->SetPosition(ground + Vector2(0, 9));
    Actions::WlaczStateWalki.Raise();
    Controllers::AxisMoved(*stick.pad, PadAxis::RightX, 1);
    play.Run(0.6f);
    EXPECT_LT(shots(), before);
}

// A little before he is down. The launcher still points aside, at a far wall; by gamepad, who only falls points at the ground.
TEST(HammerOrGun, ATriggerPulledTooEarlyOnTheWayDownCostsNoRocket) {
    for (const auto& [with, steers] : {std::pair(With::Keys, 1.0f), {With::Mouse, 1.0f}, {With::Gamepad, 1.0f}, {With::Gamepad, 0.0f}}) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(with) << ", steers " << steers);
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        const Vector2 floor = Captain()->Position().XY();
        for (float x = -6; x <= 6; x += 3) for (float y : {3.0f, 6.0f}) Hollow::OpenAround(Vector3(floor + Vector2(x, y)), 0.1f);
        Device hands(with);
        const auto shots = TakeRockets();
        const int before = shots();
        hands.Steer({1, 0});   // he faces it
        play.Run(0.1f);
        Captain()->Get<Body>()->SetPosition(floor + Vector2(-6, 5));
        const Vector2 aside = Camera::Main()->WorldToScreen(Vector3(floor) + Vector3(6, -3)).XY();
        Input::PointerMovedTo(aside);
        const size_t cells = EarthCells().Size();
        hands.Steer({0, -steers});
        play.Run(0.1f);
        with == With::Keys ? play.Hold(Key::LeftCtrl) : hands.Fire(true, aside, {0, steers > 0 ? 0.0f : -1.0f});
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < cells; }, 3));
        EXPECT_EQ(shots(), before);
    }
}

// He has dug there, so that is where the launcher points; now he pulls the trigger before he tilts the stick.
TEST(HammerOrGun, SparesRocketsWhereHeAimedLast) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Device stick(With::Gamepad);
    const auto shots = TakeRockets();
    const int before = shots();
    stick.Fire(true, {}, {0, -1});
    play.Run(2);
    stick.Fire(false);
    play.Run(1);
    stick.Fire(true);
    play.Run(0.2f);
    EXPECT_EQ(shots(), before);
}

// He holds it all the way down, somebody sits behind the earth below: no rocket for him.
TEST(HammerOrGun, SparesRocketsAsHeBreaksIntoACave) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Device stick(With::Gamepad);
    const auto shots = TakeRockets();
    const int before = shots();
    const Vector2 top = Captain()->Position().XY();
    TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    std::vector<Cell> cave;
    for (const auto& [at, cell] : earth.GridCellsDict) {
        const Vector2 off = earth.tilemap->CellCenter(at).XY() - top;
        if (std::abs(off.x) < 8 && off.y < -6 && off.y > -12) cave.push_back(at);
    }
    for (Cell one : cave) earth.UsunKomorke(one, false);
    const Ref<Object> enemy = Object::Create("Behind the earth");
    enemy->SetPosition(Vector3(top.x, top.y - 15, 0));
    MyFunction::Shared()->EnemyList.push_back(enemy);
    stick.Steer({0, -1});
    Controllers::AxisMoved(*stick.pad, PadAxis::RightY, -1);
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < top.y - 8; }, 12));
    play.Run(0.3f);
    EXPECT_EQ(shots(), before);
}

// Whoever doesn't push, but holds the trigger at the ground below him, digs there, too, also a step away.
TEST(HammerOrGun, DigsWhereHeAims) {
    for (With with : {With::Mouse, With::Gamepad}) for (Vector2 aim : {Vector2(0, -3), Vector2(3, -2)}) {
        SCOPED_TRACE(std::to_string(static_cast<int>(with)) + " " + std::to_string(aim.x));
        Play play;
        Device device(with);
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const size_t before = EarthCells().Size();
        device.Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(aim)).XY(), aim.Normalized());
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 3));
        device.Fire(false);
    }
}

// The gun still points at the ground.
TEST(HammerOrGun, DiggingEndsOnceBothSticksAreLetGo) {
    Play play;
    Device device(With::Gamepad);
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const size_t before = EarthCells().Size();
    device.Fire(true, {}, {0, -1});
    ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 3));
    Controllers::AxisMoved(*device.pad, PadAxis::RightY, 0);   // not the trigger
    play.Run(0.5f);
    const size_t then = EarthCells().Size();
    play.Run(3);
    EXPECT_EQ(EarthCells().Size(), then);
}

// Its middle is farther away than the pointer, and behind the earth at which he seems to aim.
TEST(HammerOrGun, NoHammerForALargeEnemysFace) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 face = Captain()->Position() - Vector3(0, 3), middle = face - Vector3(0, 2);
    const Ref<Object> giant = Copy(Templates::Find("Enemies/Target"), middle);
    giant->SetLocalScale({3, 3, 1});
    const size_t before = EarthCells().Size();
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(face).XY(), {0, -1});
    play.Run(3);
    EXPECT_EQ(EarthCells().Size(), before);
}

// Below him, and so far to his right; world units.
static void OpenPit(float right) {
    TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    const Vector2 top = Captain()->Position().XY();
    std::vector<Cell> pit;
    for (const auto& [at, cell] : earth.GridCellsDict) {
        const Vector2 off = earth.tilemap->CellCenter(at).XY() - top;
        if (off.x > -2 && off.x < right && off.y < 0 && off.y > -5) pit.push_back(at);
    }
    for (Cell one : pit) earth.UsunKomorke(one, false);
}

// The wall is a step away. He goes there, unless the ring at the shuttle's door would lose him.
TEST(HammerOrGun, StepsUpToWhereHeAims) {
    for (const bool boards : {false, true}) {
        SCOPED_TRACE(boards);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        OpenPit(7);
        Device stick(With::Gamepad);
        stick.Steer({-1, 0});
        play.Run(1);   // down to its wall
        stick.Steer({});
        play.Run(0.3f);
        Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(1.5f, 0));
        InteractionController::instance->SetEnabled(false);
        InteractionController::instance->OnlyCircklePrel = boards;
        const size_t before = EarthCells().Size();
        stick.Fire(true, {}, {-1, 0});
        EXPECT_NE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2), boards);
    }
}

// The pointer rests below his boots, and he comes past it while somebody shoots at him. It rests farther below, and somebody draws the
// camera aside, and the pointer with it.
TEST(HammerOrGun, DigsOnAsLongAsHeHoldsTheButton) {
    for (const auto [below, enemy] : {std::pair(1.5f, Vector3(2, -1)), {3.0f, Vector3(-12.5f, -11)}}) {
        SCOPED_TRACE(below);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const Vector3 start = Captain()->Position();
        Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(start - Vector3(0, below)).XY());
        ASSERT_TRUE(play.RunUntil([&] { return Captain()->Position().y < start.y - 2; }, 3));
        Copy(Templates::Find("Enemies/Target"), start + enemy);
        EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < start.y - 8; }, 4));
        EXPECT_NEAR(Captain()->Position().x, start.x, 2);
        EXPECT_TRUE(Captain()->Get<PlayerWeapon>()->HideGunB);
    }
}

// He points elsewhere as he steps into a gap, or just before. The camera comes after him: for a moment the pointer lies on another way.
TEST(HammerOrGun, DigsWhereHePointsOnceTheCameraFollowed) {
    for (const auto& [first, then, later] : {std::tuple(Vector2(-1.6f, 0), Vector2(0, -3), 0.05f), {Vector2(0, -3), Vector2(-2, -2), 0.7f}}) {
        SCOPED_TRACE(later);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const Vector3 start = Captain()->Position() - Vector3(21, 15);
        Hollow::OpenAround(start, 0.1f);
        Captain()->Get<Body>()->SetPosition(start.XY());
        play.Run(1.5f);
        const auto onScreen = [](Vector2 way) { return Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(way)).XY(); };
        const Vector2 at = onScreen(first), elsewhere = onScreen(then);
        const size_t before = EarthCells().Size();
        Device mouse(With::Mouse);
        mouse.Fire(true, at);
        ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 3));
        play.Run(later);
        mouse.Fire(true, elsewhere);
        play.Run(1);
        const Vector2 here = Captain()->Position().XY();
        play.Run(3.6f);
        EXPECT_LT(AngleBetween(Captain()->Position().XY() - here, then), 20);
    }
}

// He has just fought and turns to the wall beside him. Whoever is still in sight costs him no blow, nor does he shake there.
TEST(HammerOrGun, EveryBlowCountsWithAnEnemyInSight) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    OpenPit(7);
    Device stick(With::Gamepad);
    stick.Steer({-1, 0});
    play.Run(1);   // down to its wall
    const Vector2 there = Captain()->Position().XY() + Vector2(3, 4);
    const Ref<Object> wasp = Pools::Get("P").Take(Templates::Find("Enemies/Wasp"), there);
    wasp->Get<Life>()->SetLife_(1000);   // the crew shoots, too
    const size_t before = EarthCells().Size();
    int blows = 0, turns = 0;
    Captain()->GetBelow<AnimPrzekazHitFromAnim>()->OnHitFromAnimEvent.Add([&] { ++blows; });
    float x = Captain()->Position().x, way = 0;
    stick.Fire(true, {}, {-1, 0});
    EXPECT_TRUE(play.RunUntil([&] {
        constexpr float Seen = 0.01f;   // world units in a frame
        wasp->SetPosition(there);
        const float step = Captain()->Position().x - std::exchange(x, Captain()->Position().x);
        if (std::fabs(step) > Seen) turns += std::exchange(way, step) * step < 0 && blows > 0;   // before that he takes his place
        return EarthCells().Size() < before;
    }, 3));
    EXPECT_EQ(blows, 2);
    EXPECT_LE(turns, 2);
}

// Somebody shoots at him from behind as the ground stops him. Who points there shoots, who presses anew and points elsewhere digs, until he
// points at him. On phones he digs wherever he is steered.
TEST(HammerOrGun, DigsOnWithAnEnemyInSight) {
    for (With with : {With::Mouse, With::Gamepad, With::Finger}) {
        SCOPED_TRACE(static_cast<int>(with));
        Play play("", {.phone = with == With::Finger});
        Device device(with);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        OpenPit(8);
        play.Run(1);   // he falls in
        const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(5, 1));
        bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 5000;
        const PlayerStateMenager& hands = *Captain()->Get<PlayerStateMenager>();
        const auto digs = [&] { return hands.CurrentState() == hands.KopanieState.get(); };
        const Vector2 atIt(4, 1), wall(-1, 0);
        const auto pushOn = [&](Vector2 way, Vector2 aim, float seconds) {
            play.RunUntil([&] {
                bug->SetPosition(Captain()->Position() + Vector3(atIt));
                device.Steer(way);
                device.Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(aim)).XY(), aim.Normalized());
                return false;
            }, seconds);
        };
        size_t before = EarthCells().Size();
        if (with != With::Finger) {
            pushOn(wall, atIt, 2);
            EXPECT_EQ(hands.CurrentState(), hands.ComatState.get());
            EXPECT_EQ(EarthCells().Size(), before);
            play.Picture("shoots-at-a-wall-" + std::to_string(static_cast<int>(with)));
        }
        device.Fire(false);
        play.Run(0.1f);
        pushOn(wall, wall * 3, 1.8f);
        EXPECT_TRUE(digs());
        EXPECT_LT(EarthCells().Size(), before);
        DamageInfo bite(bug, 1, 2, DamageType::Pocisk);
        Captain()->Get<ITakeDamage>()->TakeDamage(bite);
        pushOn(wall, wall * 3, 0.3f);
        EXPECT_TRUE(digs()) << "he was hurt";
        play.Picture("digs-with-an-enemy-" + std::to_string(static_cast<int>(with)));
        before = EarthCells().Size();
        pushOn(with == With::Finger ? Vector2() : wall, atIt, 3);
        EXPECT_EQ(hands.CurrentState(), hands.ComatState.get());
        EXPECT_EQ(EarthCells().Size(), before);
    }
}

// He stands on the ground before the door.
TEST(HammerOrGun, NoHammerWhileHeOpensALock) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    PlayerStateMenager& hands = *Captain()->Get<PlayerStateMenager>();
    hands.TransitionToState(hands.Hakowanie_State.get());
    const size_t before = EarthCells().Size();
    Device(With::Finger).Steer({0, -1});
    play.Run(2);
    EXPECT_EQ(EarthCells().Size(), before);
    EXPECT_EQ(hands.CurrentState(), hands.Hakowanie_State.get());
}

// It comes into his hands, which hold the hammer. Then somebody attacks him: he shoots, and flies off meanwhile.
TEST(HammerOrGun, WhoFindsAGunMeanwhileIsNotHeldThere) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    OpenPit(10);
    play.Run(1);
    Device stick(With::Gamepad);
    stick.Steer({-1, 0});
    stick.Fire(true, {}, {-1, 0});
    const PlayerStateMenager& hands = *Captain()->Get<PlayerStateMenager>();
    ASSERT_TRUE(play.RunUntil([&] { return hands.CurrentState() == hands.KopanieState.get(); }, 3));
    const Ref<Object> found = Pools::Get("P").Take(Templates::Find("Props/WeaponPickUp"), Captain()->Position() + Vector3(1.2f, 0.4f));
    ASSERT_TRUE(play.RunUntil([&] { return !found->Active(); }, 1));
    EXPECT_TRUE(hands.PlayerWeaponSkr->HideGunB);
    const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(5, 0.5f));
    bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 5000;
    const float y = Captain()->Position().y;
    stick.Steer({0, 1});
    EXPECT_TRUE(play.RunUntil([&] {
        stick.Fire(true, {}, (bug->Position() - Captain()->Position()).XY().Normalized());
        return Captain()->Position().y > y + 3;
    }, 1.5f));
    EXPECT_FALSE(hands.PlayerWeaponSkr->HideGunB);
}

// There the aiming stick fires, and the button is for the hammer.
TEST(HammerOrGun, TheButtonDigsOnTheOldGamepadScheme) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Device stick(With::Gamepad);
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::PhysicJoystick);
    const size_t before = EarthCells().Size();
    stick.Steer({0, -1});
    stick.Fire(true);
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2));
}

// Rock yields nothing, so the gun needn't wait there. Earth beside it does.
TEST(HammerOrGun, OnAPhoneTheGunWaitsAlsoForEarthAfterRock) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Device thumb(With::Finger);
    thumb.Steer({0, -1});
    for (float struck : {1.0f, 0.1f}) for (bool hard : {true, false}) {
        for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = hard;
        play.Run(hard ? struck : 0.5f);
        EXPECT_EQ(Captain()->Get<PlayerStateMenager>()->GunWaits(), !hard) << struck;
    }
}

// The ground hides its middle, but a shot would hit it.
TEST(HammerOrGun, WhoPointsAtAPartOfAHouseShoots) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector2 top = Captain()->Position().XY();
    Copy(Templates::Find("Planets/OutpostHouse"), Vector3(top) + Vector3(9, -0.9f));
    for (float x = -3; x <= 3; x += 0.5f) for (float y = -4; y < 1; y += 0.5f) Hollow::OpenAround(Vector3(top + Vector2(x, y)), 0.1f);
    play.Run(0.3f);
    const CzyWidzeWroga_Ufo& sight = *Captain()->Get<CzyWidzeWroga_Ufo>();
    for (float depth = 0; depth < 4; depth += 0.2f) for (float angle = -20; angle < 60; ++angle) {
        Captain()->SetPosition(Vector3(top - Vector2(0, depth)));
        sight.AimObjLookAt->SetEulerAngles({0, 0, angle});
        const Vector2 eye = Captain()->Position().XY(), ahead = sight.AimObjLookAt->Right().XY();
        const RayHit hit = Physics::LineAs(OnLayer::Shots, eye, eye + ahead * 15, LayerMask(sight.MaskaWrogow.bits | sight.MaskaScian.bits));
        if (hit && sight.MaskaWrogow.Has(hit.collider->object->layer)) EXPECT_TRUE(sight.PointsAtSomebody()) << depth << " deep, " << angle;
    }
}

// It is some steps away, and he has few shots. Somebody who stood before it is dead.
TEST(HammerOrGun, GoesToTheWallAtWhichHePoints) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    PlayerWeapon& hands = *Captain()->Get<PlayerWeapon>();
    hands.ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 100);
    const auto shots = [&] { return hands.BibliotBroni->GetWeaponClassByGun(hands.WybranaBrom)->Ile; };
    const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(3, 0));
    bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 5000;
    const int before = shots();
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(bug->Position() + Vector3(4, 0)).XY());
    ASSERT_TRUE(play.RunUntil([&] { return shots() < before - 6; }, 2));
    DestroyNow(bug);
    const int then = shots();
    const size_t earth = EarthCells().Size();
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < earth; }, 3));
    EXPECT_EQ(shots(), then);
}

// Nor does he fly past it to the earth behind.
TEST(HammerOrGun, WhoPointsAtACrateShootsAtIt) {
    Play play;
    ASSERT_TRUE(HideInARock(play));
    const Vector3 start = Captain()->Position();
    const Ref<Object> crate = Copy(Templates::Find("Props/Crate"), start + Vector3(3, -0.9f));
    play.Run(0.5f);
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(crate->Position() + Vector3(0, 0.5f)).XY());
    EXPECT_TRUE(play.RunUntil([] { return Captain()->Get<PlayerWeapon>()->Fires(); }, 0.3f));
    EXPECT_LT(Distance(Captain()->Position(), start), 0.3f);
}

// Earth lies behind it.
TEST(HammerOrGun, NobodyGoesThroughTheWallOfAHouse) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    const Vector3 here = Captain()->Position();
    const Ref<Object> wall = Object::Create("Wall");
    wall->layer = OnLayer::ShipWalls;
    wall->SetPosition(here + Vector3(3, 0));
    wall->Add<BoxCollider>()->SetSize({0.4f, 6});
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(here + Vector3(7.5f, 0)).XY());
    EXPECT_TRUE(play.RunUntil([] { return Captain()->Get<PlayerWeapon>()->Fires(); }, 1));
}

// A window is open, or somebody holds him.
TEST(HammerOrGun, WhoCannotBeSteeredGoesToNoWall) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    GameMenager::instance->StopSterowanieZajaca();
    play.Run(0.2f);
    const Vector3 here = Captain()->Position();
    Device(With::Gamepad).Fire(true, {}, {1, 0});
    play.Run(1);
    EXPECT_LT(Distance(Captain()->Position(), here), 0.5f);
}

// The pointer slips off him onto the earth. Whoever turns away to other earth wants to dig.
TEST(HammerOrGun, APressAtSomebodyStaysWithTheGun) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    const Vector3 here = Captain()->Position();
    Copy(Templates::Find("Enemies/Target"), here + Vector3(4, 0))->Get<Life>()->LifeT = 5000;
    const size_t before = EarthCells().Size();
    Device mouse(With::Mouse);
    for (Vector3 at : {Vector3(4, 0), Vector3(3, -1.6f)}) {
        mouse.Fire(true, Camera::Main()->WorldToScreen(here + at).XY());
        play.Run(1.5f);
        EXPECT_EQ(EarthCells().Size(), before);
    }
    mouse.Fire(true, Camera::Main()->WorldToScreen(here + Vector3(-1, -2)).XY());
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2));
}

// With few shots he points at somebody behind it: it is struck, be it rock.
TEST(HammerOrGun, DigsOnWithSomebodyBehindTheGround) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->Get<PlayerWeapon>()->ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 20);
    const Vector3 below = Captain()->Position() - Vector3(0, 8);
    Hollow::OpenAround(below, 0.1f);
    Copy(Templates::Find("Enemies/Target"), below);
    const size_t before = EarthCells().Size();
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(below).XY());
    ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2));
    for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = true;
    int sparks = 0;
    const Ref<EfektRozw> effect = Captain()->Get<New_Triger_Mine>()->TooHard;
    effect->NaRozwalEventB = true;
    effect->NaRozwalEvent.Add([&] { ++sparks; });
    EXPECT_TRUE(play.RunUntil([&] { return sparks > 1; }, 1.5f));
}

// The pointer rests a little beside somebody far off.
TEST(HammerOrGun, NobodyWhomHeWouldMissKeepsHimFromIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 there = Captain()->Position() + Vector3(12, 2);
    Copy(Templates::Find("Enemies/Target"), there)->Get<Life>()->LifeT = 5000;
    Input::PointerMovedTo(Camera::Main()->WorldToScreen(there + Vector3(0, 3.5f)).XY());
    play.Run(0.5f);
    const size_t before = EarthCells().Size();
    for (Key key : {Key::S, Key::LeftCtrl}) play.Hold(key);
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2));
}

// A found gun, too, and with nobody in sight: his finger is on it.
TEST(HammerOrGun, OnAPhoneAGunPressedRightAfterDiggingFires) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const auto shots = TakeRockets();
    const int before = shots();
    const size_t cells = EarthCells().Size();
    Device hands(With::Finger);
    hands.Steer({0, -1});
    ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < cells; }, 4));
    hands.Steer({});
    play.Frame();
    hands.Touch(true, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
    EXPECT_TRUE(play.RunUntil([&] { return shots() < before; }, 0.5f));
}

// The ground breaks, and he falls into a cave. His thumb still pushes down, and the button shows the hammer.
TEST(HammerOrGun, OnAPhoneAPressAsHeBreaksThroughCostsNoRocket) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const auto shots = TakeRockets();
    const int before = shots();
    for (float deep = 5.5f; deep < 18; deep += 3) Hollow::OpenAround(Captain()->Position() - Vector3(0, deep), 0.1f);
    const size_t cells = EarthCells().Size();
    Device hands(With::Finger);
    hands.Steer({0, -1});
    ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < cells; }, 4));
    hands.Touch(true, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
    play.Run(0.5f);
    EXPECT_EQ(shots(), before);
}

// His other thumb steers him down, and nobody is there.
TEST(HammerOrGun, OnAPhoneAGunPressedOnTheWayToTheGroundFires) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const auto shots = TakeRockets();
    const int before = shots();
    Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(0, 6));
    play.Run(0.1f);
    Device hands(With::Finger);
    hands.Steer({0, -0.6f});
    play.Run(0.1f);
    hands.Touch(true, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
    EXPECT_TRUE(play.RunUntil([&] { return shots() < before; }, 0.5f));
}

// His other thumb digs, and nobody is there: the button does what it shows.
TEST(HammerOrGun, OnAPhoneAPressedHammerDigsOn) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const UI_Weapons& button = *play.FindA<UI_Weapons>();
    const auto showsHammer = [&] { return button.WeaponImage->GetSprite() == Sprite::Load("weapons/hammer"); };
    const auto shots = TakeRockets();
    const int before = shots();
    Device hands(With::Finger);
    hands.Steer({0, -1});
    ASSERT_TRUE(play.RunUntil(showsHammer, 2));
    hands.Touch(true, Device::PlaceOf(*button.trigger->object));
    const size_t cells = EarthCells().Size();
    play.Run(2);
    EXPECT_TRUE(showsHammer());
    EXPECT_EQ(shots(), before);
    EXPECT_LT(EarthCells().Size(), cells - 1);
    hands.Steer({});
    play.Run(0.5f);
    EXPECT_EQ(shots(), before) << "by the press that dug";
    hands.Touch(false, Device::PlaceOf(*button.trigger->object));
    play.Run(0.4f);
    hands.Touch(true, Device::PlaceOf(*button.trigger->object));
    EXPECT_TRUE(play.RunUntil([&] { return shots() < before; }, 0.5f));
    EXPECT_FALSE(showsHammer());
}

// The gun would aim at the one in the tunnel by itself. Once he lets go of the stick he finishes the cell, and no other.
TEST(HammerOrGun, ByGamepadAStickAgainstTheGroundDigsInAFight) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(4, 0))->Get<Life>()->LifeT = 5000;
    const Ref<TilemapControl>& earth = Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    for (const auto& [at, cell] : earth->GridCellsDict) cell->Life = 4;
    const size_t before = EarthCells().Size();
    Device hands(With::Gamepad);
    hands.Steer({0, 1});
    Controllers::AxisMoved(*hands.pad, PadAxis::RightTrigger, 1);
    int blows = 0;
    Captain()->GetBelow<AnimPrzekazHitFromAnim>()->OnHitFromAnimEvent.Add([&] { ++blows; });
    ASSERT_TRUE(play.RunUntil([&] { return blows == 1; }, 2));
    hands.Steer({});
    play.Run(4);
    EXPECT_EQ(EarthCells().Size(), before - 1);
}

// By trigger alone he means what he is steered against: the earth below, though his gun would find the one before him, or whoever is nearer.
TEST(HammerOrGun, ByTriggerAloneTheStickTellsWhatHeMeans) {
    for (const auto& [way, bugAt, digs] : {std::tuple(Vector2(0, -1), Vector2(-3, 0), true), {Vector2(1, 0), Vector2(1.2f, 0), false}}) {
        SCOPED_TRACE(std::to_string(bugAt.x) + " " + std::to_string(bugAt.y));
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        Device hands(With::Gamepad);
        const Vector2 here = Captain()->Position().XY();
        const float wall = Physics::Ray(here, {1, 0}, 20, ContactFilter(OnLayer::Walls, false)).distance;
        Captain()->Get<Body>()->SetPosition(here + Vector2(wall - 1.6f, 0));
        hands.Steer({bugAt.x / 4, 0});   // he faces it
        play.Run(0.05f);
        hands.Steer({});
        const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(bugAt));
        play.Run(0.5f);
        const size_t before = EarthCells().Size();
        hands.Steer(way);
        hands.Fire(true);
        EXPECT_TRUE(play.RunUntil([&] { return !bug || EarthCells().Size() < before; }, 3));
        EXPECT_EQ(bug.Alive(), digs);
    }
}

// A click is a blow. By gamepad he faces the ground, and no stick is tilted.
TEST(HammerOrGun, AQuickPressStrikesOnce) {
    for (With with : {With::Mouse, With::Gamepad}) {
        SCOPED_TRACE(static_cast<int>(with));
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        Device hand(with);
        const auto shots = TakeRockets();
        const int before = shots();
        Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() - Vector2(Physics::Ray(Captain()->Position().XY(), {-1, 0}, 20, ContactFilter(OnLayer::Walls, false)).distance - 1, 0));
        hand.Steer({-0.4f, 0});
        play.Run(0.3f);
        hand.Steer({});
        play.Run(0.3f);
        const size_t cells = EarthCells().Size();
        const Vector2 down = Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(0, -2)).XY();
        for (int click = 0; click < 12 && EarthCells().Size() == cells; ++click) {
            hand.pad ? Controllers::AxisMoved(*hand.pad, PadAxis::RightTrigger, 1) : hand.Touch(true, down);
            play.Run(0.1f);
            hand.pad ? Controllers::AxisMoved(*hand.pad, PadAxis::RightTrigger, 0) : hand.Touch(false, down);
            play.Run(0.25f);
        }
        EXPECT_LT(EarthCells().Size(), cells);
        EXPECT_EQ(shots(), before);
    }
}

// He clicks at somebody while he leans against the ground. Between the clicks he gets ready to dig.
TEST(HammerOrGun, ClicksAtSomebodyAreForTheGun) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    PlayerWeapon& gun = *Captain()->Get<PlayerWeapon>();
    gun.ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 30);
    const auto shots = [&] { return gun.BibliotBroni->GetWeaponClassByGun(gun.WybranaBrom)->Ile; };
    const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(4, 0));
    bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 5000;
    const int before = shots();
    const size_t cells = EarthCells().Size();
    Device mouse(With::Mouse);
    mouse.Steer({0, -1});
    play.Run(0.5f);
    for (int click = 0; click < 8; ++click) {
        mouse.Touch(true, Camera::Main()->WorldToScreen(bug->Position()).XY());
        play.Run(0.1f);
        mouse.Touch(false, {});
        play.Run(0.2f);
    }
    EXPECT_LE(shots(), before - 8);
    EXPECT_EQ(EarthCells().Size(), cells);
}

// Somebody flits across the line of his pointer, which rests, and stays beside it.
TEST(HammerOrGun, DigsOnAfterSomebodyPassedThePointer) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    for (const auto& [at, cell] : EarthCells()) cell->Life = 1000;
    const Vector3 here = Captain()->Position(), beside = here + Vector3(4, 2.1f);
    Hollow::OpenAround(here + Vector3(3, 3), 0.1f);
    const Ref<Object> wasp = Copy(Templates::Find("Enemies/Target"), beside);
    wasp->Get<Life>()->LifeMax = wasp->Get<Life>()->LifeT = 5000;
    Input::PointerMovedTo(Camera::Main()->WorldToScreen(here + Vector3(6, 0)).XY());
    for (Key key : {Key::S, Key::LeftCtrl}) play.Hold(key);
    play.Run(1);
    wasp->SetPosition(here + Vector3(4, 0));
    play.Run(0.3f);
    wasp->SetPosition(beside);
    play.Run(1);
    EXPECT_TRUE(Captain()->Get<PlayerWeapon>()->HideGunB);
}

// Somebody is still there, but he turns to the earth below him.
TEST(HammerOrGun, WhoTurnsFromAnEnemyToTheGroundSparesHisShots) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    PlayerWeapon& hands = *Captain()->Get<PlayerWeapon>();
    hands.ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 100);
    const auto shots = [&] { return hands.BibliotBroni->GetWeaponClassByGun(hands.WybranaBrom)->Ile; };
    Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(5, 0))->Get<Life>()->LifeT = 5000;
    Device stick(With::Gamepad);
    const int before = shots();
    stick.Fire(true, {}, {1, 0});
    play.Run(1);
    ASSERT_LT(shots(), before);
    const int then = shots();
    const size_t cells = EarthCells().Size();
    stick.Fire(true, {}, {0, -1});
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < cells; }, 2));
    EXPECT_EQ(shots(), then);
}

// The stick that steers him stays where it is.
TEST(HammerOrGun, AQuickPressStrikesOnceAlsoWhileHeIsSteered) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    Device hands(With::Gamepad);
    hands.Steer({0, -1});
    play.Run(0.5f);
    int blows = 0;
    Captain()->GetBelow<AnimPrzekazHitFromAnim>()->OnHitFromAnimEvent.Add([&] { ++blows; });
    Controllers::AxisMoved(*hands.pad, PadAxis::RightTrigger, 1);
    play.Run(0.1f);
    Controllers::AxisMoved(*hands.pad, PadAxis::RightTrigger, 0);
    play.Run(2);
    EXPECT_EQ(blows, 1);
}

// Also while he digs on and on.
TEST(HammerOrGun, OnAPhoneTheGunCallsHoweverLongHeHasDug) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = false;
    Device(With::Finger).Steer({0, -1});
    play.Run(6);
    Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(0, 3))->Get<Life>()->LifeT = 5000;
    EXPECT_TRUE(play.RunUntil([&] { return play.FindA<UI_Weapons>()->alarm->Active(); }, 1));
}

// He lets go of both, and clicks again at once.
TEST(HammerOrGun, OnAPhoneANewPressRightAfterOneThatDugFires) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const auto shots = TakeRockets();
    const int before = shots();
    const Vector2 button = Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object);
    Device hands(With::Finger);
    hands.Steer({0, -1});
    play.Run(0.5f);
    hands.Touch(true, button);
    play.Run(0.3f);
    hands.LetGo();
    play.Run(0.15f);
    EXPECT_EQ(shots(), before);
    hands.Touch(true, button);
    EXPECT_TRUE(play.RunUntil([&] { return shots() < before; }, 0.5f));
}

// The gun's button is held already. His rockets are for nobody in the ground.
TEST(HammerOrGun, WhoHoldsTheGunsButtonCanBeginToDrag) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    const auto shots = TakeRockets();
    Input::TouchBegan(2, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
    play.Run(0.5f);
    const int before = shots();
    const size_t cells = EarthCells().Size();
    play.Drag({780, 350}, {780, 150}, 3, 1);
    EXPECT_LT(EarthCells().Size(), cells);
    EXPECT_EQ(shots(), before);
}

TEST(HammerOrGun, WhoHoldsTheGunsButtonCanDodgeByDragging) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    Input::TouchBegan(2, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
    play.Run(0.5f);
    const float before = Captain()->Position().y;
    play.Drag({780, 300}, {780, 500}, 0.5f, 1);
    EXPECT_GT(Captain()->Position().y, before + 2);
}

// The one at whom he shot dies, another one stands beside: the hammer isn't for the moment between.
TEST(HammerOrGun, OnAPhoneThePressedGunGoesOnToTheNextEnemy) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(HideInEarth(play));
    const PlayerStateMenager& state = *Captain()->Get<PlayerStateMenager>();
    const auto comes = [](float x) {
        const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(x, 0.3f));
        bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 5000;
        return bug;
    };
    const Ref<Object> bugs[] = {comes(2.2f), comes(-2.6f), comes(3.8f)};
    Device hands(With::Finger);
    hands.Steer({0, -1});
    hands.Touch(true, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
    play.Run(0.6f);
    for (const Ref<Object>& one : {bugs[0], bugs[1]}) {
        DestroyNow(one);
        EXPECT_FALSE(play.RunUntil([&] { return state.CurrentState() == state.KopanieState.get(); }, 0.5f));
    }
}

// By mouse, too: he digs down, turns to one and shoots it. Until he points at the next one the hammer has to wait.
TEST(HammerOrGun, TheGunGoesOnToTheNextEnemy) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    const PlayerStateMenager& state = *Captain()->Get<PlayerStateMenager>();
    const auto digs = [&] { return state.CurrentState() == state.KopanieState.get(); };
    const auto comes = [](float x) {
        const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(x, 0.3f));
        bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 5000;
        return bug;
    };
    const Ref<Object> first = comes(4);
    comes(-4);
    Device mouse(With::Mouse);
    mouse.Steer({0, -1});
    for (Vector3 at : {Captain()->Position() - Vector3(0, 3), first->Position()}) {
        mouse.Fire(true, Camera::Main()->WorldToScreen(at).XY());
        play.Run(0.5f);
    }
    ASSERT_FALSE(digs());
    DestroyNow(first);
    EXPECT_FALSE(play.RunUntil(digs, 0.3f));
}

// Earth lies far ahead of him.
static bool TakeARifle(Play& play, float aside = -4) {
    if (!HideInEarth(play)) return false;
    Captain()->Get<PlayerWeapon>()->ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 20);
    Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(aside, 0));
    play.Run(0.5f);
    return true;
}

// He has just found it. Where he can't go to dig, a shot shows what it does.
TEST(HammerOrGun, WhoTriesAFoundGunAtAFarWallShoots) {
    for (const auto& [with, steers] : {std::pair(With::Mouse, 0.0f), {With::Mouse, -1.0f}, {With::Gamepad, 0.0f}, {With::Gamepad, -1.0f}}) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(with) << ", steers " << steers);
        Play play;
        ASSERT_TRUE(TakeARifle(play));
        Device hand(with);
        hand.Steer({steers, 0});
        hand.Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(9, 0)).XY(), {1, 0});
        EXPECT_TRUE(play.RunUntil([&] { return Captain()->Get<PlayerWeapon>()->Fires(); }, 0.3f));
    }
}

// He runs the other way, but it isn't too far to be dug; he comes up to it, slowly or from farther off; or he runs to other ground.
TEST(HammerOrGun, NoShotsThatRunOutGoIntoGroundSomeStepsAway) {
    for (const auto& [with, aside, steers] : {std::tuple(With::Mouse, 3.0f, -1.0f), {With::Gamepad, 3.0f, 0.45f}, {With::Mouse, -3.0f, 1.0f}, {With::Keys, -3.0f, -1.0f}}) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(with) << ", steers " << steers);
        Play play;
        ASSERT_TRUE(TakeARifle(play, aside));
        const Vector2 there = Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(5, 0)).XY();
        Input::PointerMovedTo(there);
        Device hand(with);
        hand.Steer({steers, 0});
        play.Run(0.1f);
        with == With::Keys ? play.Hold(Key::LeftCtrl) : hand.Fire(true, there);
        EXPECT_FALSE(play.RunUntil([&] { return Captain()->Get<PlayerWeapon>()->Fires(); }, 0.3f));
    }
}

// The trigger is still held as somebody falls.
TEST(HammerOrGun, AfterAKillOnlyAFreshPressTriesTheWall) {
    for (With with : {With::Mouse, With::Gamepad}) {
        SCOPED_TRACE(static_cast<int>(with));
        Play play;
        ASSERT_TRUE(TakeARifle(play));
        const PlayerWeapon& gun = *Captain()->Get<PlayerWeapon>();
        const Vector3 there = Captain()->Position() + Vector3(5, 0);
        const Ref<Object> enemy = Copy(Templates::Find("Enemies/Target"), there);
        Device hand(with);
        const auto press = [&] { hand.Fire(true, Camera::Main()->WorldToScreen(there).XY(), {1, 0}); };
        press();
        ASSERT_TRUE(play.RunUntil([&] { return !enemy; }, 5));
        play.Run(0.5f);
        EXPECT_FALSE(play.RunUntil([&] { return gun.Fires(); }, 1));
        hand.Fire(false);
        play.Run(0.5f);
        press();
        EXPECT_TRUE(play.RunUntil([&] { return gun.Fires(); }, 0.5f));
    }
}

// He digs, and somebody comes so close that he stands right before him.
TEST(HammerOrGun, WhoDigsShootsWhomHePointsAtAtHisElbow) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    Device hand(With::Gamepad);
    const size_t earth = EarthCells().Size();
    hand.Fire(true, {}, {0, -1});
    ASSERT_TRUE(play.RunUntil([&] { return EarthCells().Size() < earth; }, 3));
    const Ref<Object> enemy = Copy(Templates::Find("Enemies/Target"), Captain()->Position() - Vector3(0, 0.8f));
    enemy->Get<Life>()->LifeT = 5000;
    EXPECT_TRUE(play.RunUntil([&] {
        enemy->SetPosition(Captain()->Position() - Vector3(0, 0.8f));
        return Captain()->Get<PlayerWeapon>()->Fires();
    }, 1));
}

// Earth lies behind. The gun finds nobody so far away by itself, and he points a little above one that flits about.
TEST(HammerOrGun, FewShotsAreForWhomHePointsAt) {
    for (const auto& [weapon, there, above] : {std::tuple("Shotgun", Vector3(8, 0.5f), 0.0f), {"Rifle", Vector3(5, -0.5f), 1.3f}}) {
        SCOPED_TRACE(weapon);
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        PlayerWeapon& gun = *Captain()->Get<PlayerWeapon>();
        gun.ZebralemBron(Assets::Find<WeaponObject>(std::string("Weapons/") + weapon), 20);
        Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() - Vector2(4, 0));
        play.Run(0.5f);
        const Vector3 bug = Captain()->Position() + there;
        Copy(Templates::Find("Enemies/Target"), bug);
        Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(bug + Vector3(0, above)).XY());
        EXPECT_TRUE(play.RunUntil([&] { return gun.Fires(); }, 0.5f));
    }
}

// He clicks his way up to the open sky.
TEST(HammerOrGun, AClickRightAfterTheLastBlowCostsNoRocket) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = false, cell->Life = 2;
    const auto shots = TakeRockets();
    const int before = shots();
    const Vector3 top = Captain()->Position(), cave = top - Vector3(0, 5.5f);
    Hollow::OpenAround(cave, 0.1f);
    Captain()->Get<Body>()->SetPosition(cave.XY());
    play.Run(1);
    Device mouse(With::Mouse);
    mouse.Steer({0, 1});
    for (int click = 0; click < 30 && Captain()->Position().y < top.y - 2; ++click) {
        mouse.Touch(true, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(0, 3)).XY());
        play.Run(0.1f);
        mouse.Touch(false, {});
        play.Run(0.15f);
    }
    EXPECT_GT(Captain()->Position().y, top.y - 2);
    EXPECT_EQ(shots(), before);
}

// It bites him from behind.
TEST(HammerOrGun, SomebodyAtHisBackKeepsHimFromNoWall) {
    for (With with : {With::Mouse, With::Gamepad}) {
        SCOPED_TRACE(static_cast<int>(with));
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        const Vector2 here = Captain()->Position().XY();
        const float wall = Physics::Ray(here, {1, 0}, 20, ContactFilter(OnLayer::Walls, false)).distance;
        Captain()->Get<Body>()->SetPosition(here + Vector2(wall - 1.4f, 0));
        play.Run(0.3f);
        Copy(Templates::Find("Enemies/Target"), Captain()->Position() - Vector3(0.9f, 0))->Get<Life>()->LifeT = 5000;
        const size_t before = EarthCells().Size();
        Device(with).Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(2, 0)).XY(), {1, 0});
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2));
    }
}

// He digs past the place at which he pointed.
TEST(HammerOrGun, ATremblingHandDigsOn) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 start = Captain()->Position();
    const Vector2 at = Camera::Main()->WorldToScreen(start - Vector3(0, 1.5f)).XY();
    Device mouse(With::Mouse);
    float trembles = 0;   // pixels
    EXPECT_TRUE(play.RunUntil([&] {
        mouse.Touch(true, at + Vector2(trembles = 2 - trembles, 0));
        return Captain()->Position().y < start.y - 12;
    }, 5));
}

// Else the camera, which comes after him, would send him to and fro.
TEST(HammerOrGun, WhoPointsAtHimselfStaysThere) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    const Vector3 here = Captain()->Position();
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(here + Vector3(0.05f, 0)).XY());
    play.Run(1.5f);
    EXPECT_LT(Distance(Captain()->Position(), here), 0.1f);
}

// It comes after him into his shaft, and lies on him.
TEST(HammerOrGun, AWormOnHimKeepsHimFromNoGround) {
    for (With with : {With::Mouse, With::Gamepad}) {
        SCOPED_TRACE(static_cast<int>(with));
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        const Vector3 start = Captain()->Position();
        Pools::Get("P").Take(Templates::Find("Worm/Short"), start + Vector3(4, 0));
        Device hand(with);
        hand.Steer({0, -1});
        EXPECT_TRUE(play.RunUntil([&] {
            hand.Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() - Vector3(0, 3)).XY(), {0, -1});
            return Captain()->Position().y < start.y - 20;
        }, 8));
    }
}

// It stays there. Whoever presses anew at the ground digs, whoever presses at it shoots.
TEST(HammerOrGun, OneThatTouchesHimIsShotWhereHePointsAtIt) {
    for (With with : {With::Mouse, With::Gamepad}) {
        SCOPED_TRACE(static_cast<int>(with));
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        const Vector3 here = Captain()->Position();
        Copy(Templates::Find("Enemies/Target"), here + Vector3(0.4f, 0.3f))->Get<Life>()->LifeT = 5000;
        play.Run(0.5f);
        Device hand(with);
        const size_t earth = EarthCells().Size();
        hand.Fire(true, Camera::Main()->WorldToScreen(here - Vector3(0, 2)).XY(), {0, -1});
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < earth; }, 1.5f));
        hand.Fire(false);
        play.Run(0.5f);
        Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(0.4f, 0.3f))->Get<Life>()->LifeT = 5000;
        play.Run(0.2f);
        hand.Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(0.8f, 0.6f)).XY(), {0.8f, 0.6f});
        EXPECT_TRUE(play.RunUntil([&] { return Captain()->Get<PlayerWeapon>()->Fires(); }, 0.5f));
    }
}

// He digs, somebody comes, and his finger is on the button at once: the rocket is for that one, not for the ground at his feet.
TEST(HammerOrGun, OnAPhoneThePressedGunFindsItsEnemyAtOnce) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(HideInEarth(play));
    for (const auto& [at, cell] : EarthCells()) cell->Life = 1000;
    const auto shots = TakeRockets();
    const int before = shots();
    const Vector2 button = Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object);
    Device hands(With::Finger);
    hands.Steer({0, -1});
    play.Run(1);
    const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(-4, 0.3f));
    bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 5000;
    hands.Touch(true, button);
    ASSERT_TRUE(play.RunUntil([&] { return shots() < before; }, 0.5f));
    const Vector2 aim = Captain()->Get<CzyWidzeWroga_Ufo>()->AimObjLookAt->Right().XY();
    EXPECT_LT(AngleBetween(aim, (bug->Position() - Captain()->Position()).XY()), 20);
}
