/*
 * Lets the captain dig on a planet under many ways of steering and judges it by the number of
 * earth cells. Most tests put him on the ground or into a tunnel, keep EarthCells().Size(), steer
 * or fire, and then compare that number, his position or the state in PlayerStateMenager. Fewer
 * cells mean that he dug, an equal number that he left the ground alone. Where the ground matters,
 * a test first writes into its cells, NieMoznaKopac for rock or Life for how long they last, and
 * this has to come before the steering. A cell is 3 wide and high, which explains many of the
 * distances.
 */
#include <gtest/gtest.h>

#include <optional>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/work/Digging.h"
#include "game/captain/work/MineDetectors.h"
#include "game/captain/work/PlanetTapRoutePlanner.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/goods/IleResourcow.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/effects/EfektRozw.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/Hints.h"
#include "game/hud/bars/UI_Weapons.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/Hollow.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/records/PlanetCell.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Push against the ground and hold the trigger: the hammer breaks it, and the captain goes on.
TEST(Digging, OpensAWayThroughTheGround) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const size_t before = EarthCells().Size();
    const Vector3 start = captain->Position();
    play.Hold(Key::S);
    play.Hold(Key::LeftCtrl);
    // Eight pictures cover 2 s, so with the 4 s after them he digs for 6 s in all.
    for (int shot = 1; shot <= 8; ++shot) {
        play.Run(0.25f);
        play.Picture("digging-" + std::to_string(shot));
    }
    play.Run(4);
    play.Release(Key::LeftCtrl);
    play.Release(Key::S);
    play.Picture("dug");
    EXPECT_LT(EarthCells().Size(), before - 2);
    // Six units are two cells: he has to sink into his hole and not just break the ground from
    // above.
    EXPECT_LT(captain->Position().y, start.y - 6);
}

// Out of a shaft: up and against its wall, with the trigger held or not.
TEST(Digging, WhoFliesUpAlongAWallDoesNotDigIntoIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const float surface = captain->Position().y;
    for (Key key : {Key::S, Key::LeftCtrl}) play.Hold(key);
    // The trigger stays down from the first round into the second, where he needs it to dig down
    // again. There it is let go only before he climbs.
    for (bool fires : {true, false}) {
        SCOPED_TRACE(fires);
        play.Hold(Key::S);
        // Two cells deep, so that there is a wall beside him to fly along.
        ASSERT_TRUE(play.RunUntil([&] { return captain->Position().y < surface - 6; }, 8));
        play.Release(Key::S);
        if (!fires) play.Release(Key::LeftCtrl);
        // Counted at the bottom, after he has dug his way down, so that only cells broken during
        // the climb make a difference.
        const size_t before = EarthCells().Size();
        for (Key key : {Key::W, Key::A}) play.Hold(key);
        EXPECT_TRUE(play.RunUntil([&] { return captain->Position().y > surface; }, 2));
        play.Release(Key::A);
        play.Hold(Key::D);   // back over it
        play.Run(0.3f);
        for (Key key : {Key::W, Key::D}) play.Release(key);
        EXPECT_EQ(EarthCells().Size(), before);
    }
}

// Down, to the right and to the left: his blows land where the ground breaks.
TEST(Digging, TheHammerStrikesWhereHeDigs) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const PlayerStateMenager& hands = *captain->Get<PlayerStateMenager>();
    Skeleton& figure = *captain->GetBelow<Skeleton>();
    // Looks the bone up at each call, so a blow is judged by the pose of that very moment.
    auto at = [&](const char* bone) { return figure.WorldPosition(*figure.FindBone(bone)).XY(); };
    int blows = 0;
    float turned = 0;   // s of game time
    captain->GetBelow<AnimPrzekazHitFromAnim>()->OnHitFromAnimEvent.Add([&] {
        constexpr float Swing = 0.5f;
        ++blows;
        if (Time::Now() < turned + Swing) return;   // he had begun it before he turned
        // The line from arm to hand is compared with the line from him to the spot he digs. The
        // three ways are at least 90 degrees apart, so with 35 allowed a blow towards a wrong side
        // can't pass.
        EXPECT_LT(AngleBetween(at("hand_near") - at("arm_near"), (hands.MineTrgiger->Position() - captain->Position()).XY()), 35);
    });
    play.Hold(Key::LeftCtrl);
    for (Key way : {Key::S, Key::D, Key::A}) {
        const int before = blows;
        // Set before the key goes down, because the handler reads it at the first blow after the
        // turn.
        turned = Time::Now();
        play.Hold(way);
        play.Run(way == Key::S ? 4 : 2);
        play.Release(way);
        // At least two blows for each way: the first may fall into the half second that isn't
        // judged, and then a single one would prove nothing.
        EXPECT_GT(blows, before + 1);
    }
}

// Breaks ground three times, and before each time gives all remaining cells the same content:
// none, uranium, then gems. So it doesn't matter which cell he hits.
TEST(Digging, RaysAndChipsFlyOffOreAloneInItsColour) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    EfektRozw& strikes = *Captain()->Get<New_Triger_Mine>()->StrikesOre;
    int bursts = 0;
    strikes.NaRozwalEventB = true;
    strikes.NaRozwalEvent.Add([&] { ++bursts; });
    const auto digThrough = [&](Zasoby::ItemType kind) {
        for (const auto& [at, cell] : EarthCells()) {
            // Each cell gets a record of its own, and a null one means plain earth.
            cell->Resource = kind == Zasoby::None ? nullptr : Shared<IleResourcow>::New(kind, 1);
        }
        const size_t before = EarthCells().Size();
        play.Hold(Key::LeftCtrl);
        play.Hold(Key::S);
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 5));
        play.Release(Key::S);
        play.Release(Key::LeftCtrl);
    };
    digThrough(Zasoby::None);
    EXPECT_EQ(bursts, 0);
    digThrough(Zasoby::Uranium);
    EXPECT_GT(bursts, 1);   // the blow that breaks it, too
    // A copy, because strikes is a reference and its colour changes with the next ore.
    const Color green = strikes.Kolor;
    digThrough(Zasoby::Gems);
    EXPECT_NE(strikes.Kolor, green);
}

// Goes through 240 frames one by one and judges those in which the mark is shown, so that a single
// frame with the mark on his body fails. His face is looked at just once in 60 frames, at 59, 119,
// 179 and 239.
TEST(Digging, HeLooksDeterminedAndTheMarkStaysOffHisBody) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    Object& mark = *captain->Get<PlayerStateMenager>()->DigIkon->object;
    const Ref<Animator> figure = captain->GetBelow<Animator>();
    const auto looks = [&] { return figure->Current(figure->LayerIndex(CharacterFaceController::LayerName)).name; };
    EXPECT_NE(looks(), "Mina_VeryAngry");
    play.Hold(Key::LeftCtrl);
    play.Hold(Key::S);
    int marked = 0;
    for (int frame = 0; frame < 4 * 60; ++frame) {
        play.Frame();
        if (!mark.Active()) continue;
        ++marked;
        EXPECT_GT(Distance(mark.Position(), captain->Position()), 1.5f);
        if (frame % 60 == 59) EXPECT_EQ(looks(), "Mina_VeryAngry");
    }
    // Frames without a mark are skipped above, so this makes sure that enough of them were judged.
    EXPECT_GT(marked, 60);
}

// Whatever steers him: pushed against the ground long enough, he digs.
TEST(Digging, WorksUnderEveryControlType) {
    using enum ControlType;
    for (ControlType type : {KeyboardMouseV2, PhysicJoystickV2, VirtualJoystickV2, Drag, ScreenRelativeDrag, TapToMove}) {
        SCOPED_TRACE(static_cast<int>(type));
        Engine::Options options;
        // The keyboard and the gamepad are tried without a phone, the four kinds of touch with
        // one.
        options.phone = type != KeyboardMouseV2 && type != PhysicJoystickV2;
        Play play("", options);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        ControlSystemManager::Instance->SwitchSterowanieInternal(type);
        play.Run(0.5f);
        const size_t before = EarthCells().Size();
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        const float floor = captain->Position().y;
        // A point 2.6 below his middle lies in the ground. It is turned into screen coordinates
        // before any steering, while the camera still shows him at rest.
        const Vector2 below = Camera::Main()->WorldToScreen(captain->Position() - Vector3(0, 2.6f, 0)).XY();
        if (type == KeyboardMouseV2) {
            play.Hold(Key::S);
            play.Hold(Key::LeftCtrl);
        } else if (type == PhysicJoystickV2) {
            Controller& pad = Controllers::Connect("pad", "Pad");
            play.Frame();
            Controllers::AxisMoved(pad, PadAxis::LeftY, -1);
            Controllers::AxisMoved(pad, PadAxis::RightTrigger, 1);
        } else if (type == VirtualJoystickV2) {
            // The thumb pulls the stick from 200 down to 60 and takes 4 s for it, so he is pushed
            // down all the while.
            play.Drag({220, 200}, {220, 60}, 4);
        } else if (type == TapToMove) {
            play.Tap(below);
        } else {
            // Begins 200 above the point and ends on it. That suits both kinds of dragging, the
            // one that goes by the finger's place and the one that goes by its way.
            play.Drag(below + Vector2(0, 200), below, 4);
        }
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 5));
        play.Run(0.5f);
        EXPECT_LT(captain->Position().y, floor - 1) << "he stands in the hole";
    }
}

// Who drags him over the screen may rest his finger there.
TEST(Digging, AFingerThatTremblesDigsNothing) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    const size_t before = EarthCells().Size();
    const Vector2 finger(900, 400);
    Input::TouchBegan(1, finger);
    play.Frame();
    // Twelve pixels, and then two seconds of rest. Tests that mean to steer him move the finger by
    // 200.
    Input::TouchMoved(1, finger - Vector2(0, 12));
    play.Run(2);
    Input::TouchEnded(1, finger);
    EXPECT_EQ(EarthCells().Size(), before);
}

// Nor does one on a button turn him away from where the other one drags him.
TEST(Digging, AFingerOnAButtonSteersNobody) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    const size_t before = EarthCells().Size();
    const Vector2 finger(780, 350);
    Input::TouchBegan(1, finger);
    play.Frame();
    Input::TouchMoved(1, finger - Vector2(0, 200));
    play.Run(0.3f);
    // The second finger stays on the trigger, while the first still pulls down. At least two cells
    // have to go, so he must keep to his way after the first.
    Input::TouchBegan(2, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before - 1; }, 3));
}

// At the end of a tunnel, with earth all round but behind him. His thumb swings from down to the side, a little above level.
TEST(Digging, ForgetsDownOnceHeIsSteeredAside) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(HideInARock(play));
    const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
    const auto& cells = planet.TmapContrZiemia->GridCellsDict;
    // With no rock left, the first cell to break tells which way he really dug.
    for (const auto& [at, cell] : cells) cell->NieMoznaKopac = false;
    // Two cells to the left is the end of the tunnel, so the next cell on that side is its wall.
    const Cell end = planet.Grid->WorldToCell(Captain()->Position()) + Cell(-2, 0);
    Captain()->Get<Body>()->SetPosition(planet.Grid->CellCenter(end).XY());
    Device hands(With::Finger);
    hands.Steer({0, -1});
    const PlayerStateMenager& state = *Captain()->Get<PlayerStateMenager>();
    ASSERT_TRUE(play.RunUntil([&] { return state.CurrentState() == state.KopanieState.get(); }, 2));
    const size_t before = cells.Size();
    // 165 degrees is to the left and 15 above level, while the work on the cell below him has
    // already begun.
    hands.Steer(Direction(165));
    ASSERT_TRUE(play.RunUntil([&] { return cells.Size() < before; }, 4));
    // The first cell to go has to be the wall at the end. Had he kept on with the one below, this
    // cell would still be there.
    EXPECT_FALSE(cells.Contains(end + Cell(-1, 0))) << "he dug elsewhere";
}

// The air runs out, and he wants up. A corner of rock hangs over him, the shaft is right beside it.
TEST(Digging, WhoLeansTowardsAnOpenShaftFliesUpThere) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(HideInARock(play));
    const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
    const Cell foot = planet.Grid->WorldToCell(Captain()->Position());
    // Opens the three cells above his own, one after the other from their centres, as a shaft.
    for (int up = 1; up <= 3; ++up) Hollow::OpenAround(planet.Grid->CellCenter(foot + Cell(0, up)), 0.1f);
    const Vector2 shaft = planet.Grid->CellCenter(foot).XY();
    // A cell reaches 1.5 from its middle, so at 1.9 he is just outside the shaft, with rock over
    // his head.
    Captain()->Get<Body>()->SetPosition(shaft + Vector2(1.9f, 0));
    play.Run(0.5f);
    const size_t before = EarthCells().Size();
    Device hands(With::Finger);
    // About 12 degrees to the left of straight up. The lean is all that tells where he wants to
    // go.
    hands.Steer({-0.2f, 0.98f});
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y > shaft.y + 5; }, 4));
    EXPECT_EQ(EarthCells().Size(), before);
}

// Where the nearest landing place is rock, he lands elsewhere.
TEST(Digging, TheFirstHoleIsInEarth) {
    for (int world : {8, 11}) {
        SCOPED_TRACE(world);
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        DataCr::instance->InstDataKlas->SeedSwiata = world;
        // Seed and fuel have to be written before the map is opened, since the flight to the
        // planet starts from there.
        DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
        ASSERT_TRUE(OpenMap(play));
        UI_Space::instance->BtnGoToPlanet();
        // The && keeps StepOut from being tried before the planet's scene is loaded.
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5) && StepOut(play));
        const size_t before = EarthCells().Size();
        for (Key key : {Key::S, Key::LeftCtrl}) play.Hold(key);
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2));
    }
}

// No thumb is steady: he stays with a cell until it breaks, and doesn't slide along the ground.
TEST(Digging, FinishesEachCellUnderAnUnsteadyThumb) {
    for (const With device : {With::Gamepad, With::Finger}) {
        SCOPED_TRACE(static_cast<int>(device));
        Play play("", {.phone = device == With::Finger});
        Device hands(device);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const size_t before = EarthCells().Size();
        constexpr float Steep = -140, Unsteady = 14;   // degrees; to the left there is no rock
        for (int frame = 0; frame < 300; ++frame) {
            // The thumb swings between -154 and -126 degrees. A full swing takes about 48 frames,
            // so the 300 frames hold some six of them.
            const Vector2 way = Direction(Steep + Unsteady * std::sin(static_cast<float>(frame) * 0.13f));
            hands.Steer(way);
            if (device == With::Gamepad) hands.Fire(true, {}, way);
            play.Frame();
        }
        play.Picture("digging-unsteady");
        // Five cells in 300 frames leave no time for starting afresh on another cell with each
        // swing.
        EXPECT_GE(before - EarthCells().Size(), 5u);
    }
}

// Slantwise along flat ground he digs steps, at once and both ways, also in a fight. Few sticks reach their corners.
TEST(Digging, GoesDownSlantwise) {
    for (const With device : {With::Gamepad, With::Mouse}) for (const bool attacked : {false, true}) {
        SCOPED_TRACE(std::to_string(static_cast<int>(device)) + (attacked ? " attacked" : ""));
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        // The fight lasts as long as this object does. It begins before he is steered, and ends
        // with the round.
        std::optional<InAFight> fight;
        if (attacked) fight.emplace();
        // All of it can be dug, since a rock on the slant would make him go round it.
        for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = false;
        const Vector3 start = Captain()->Position();
        const size_t before = EarthCells().Size();
        Device hands(device);
        // Both axes at 0.69 make 45 degrees, with a length of 0.98, where a corner would be 1 and
        // 1.
        hands.Steer({0.69f, -0.69f});
        if (device == With::Gamepad) {
            Controllers::AxisMoved(*hands.pad, PadAxis::RightX, 0.69f);
            Controllers::AxisMoved(*hands.pad, PadAxis::RightY, -0.69f);
        } else {
            play.Hold(Key::LeftCtrl);
        }
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 1));
        play.Run(4);
        const Vector3 way = Captain()->Position() - start;
        // More than one cell to the side and more than one down, so neither a shaft nor a tunnel
        // passes.
        EXPECT_GT(way.x, 3);
        EXPECT_LT(way.y, -3);
        play.Picture("digging-steps");
    }
}

// A tap behind a wall: he digs his way there, straight and slantwise.
TEST(Digging, FollowsATapThroughTheGround) {
    for (Cell offset : {Cell(0, -3), Cell(2, -2), Cell(-2, -2)}) {
        SCOPED_TRACE(std::to_string(offset.x) + " " + std::to_string(offset.y));
        Engine::Options options;
        options.phone = true;
        Play play("", options);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::TapToMove);
        play.Run(0.5f);
        const Ref<GeneratorPlanety>& planet = Place_Manager::instance->generatorPlanety;
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        const Vector3 goal = planet->Grid->CellCenter(planet->Grid->WorldToCell(captain->Position()) + offset);
        std::vector<PlanetRouteStep> way;
        // The planner is asked first for a way to the same goal. If it has none, the ground is to
        // blame and the test stops here; if it has one, a later failure lies in how he follows it.
        ASSERT_TRUE(PlanetTapRoutePlanner::TryBuild(planet, captain->Position(), {goal}, false, way)) << "rock lies there";
        play.Tap(Camera::Main()->WorldToScreen(goal).XY());
        EXPECT_TRUE(play.RunUntil([&] { return Distance(captain->Position().XY(), goal.XY()) < 1; }, 12));
        play.Picture("tapped-" + std::to_string(offset.x));
        play.Run(0.5f);
        Ref<PlayerStateMenager> hands = captain->Get<PlayerStateMenager>();
        // Half a second after he has arrived, the tap must no longer keep him digging.
        EXPECT_NE(hands->CurrentState(), hands->KopanieState.get()) << "he puts the hammer away";
    }
}

// He holds the button on the cell right below him, anywhere on it, and may stand beside its middle.
TEST(Digging, GoesStraightToTheNextCellThatHePointsAt) {
    // Each pair says where he stands and where he points, measured from the middle of his cell.
    // The farthest point is at -1.35, still within the 1.5 to the cell's side, so each time he
    // points at the cell straight below.
    for (const auto& [stands, aside] : {std::pair(0.0f, -1.35f), {0.0f, 1.0f}, {-0.8f, 0.5f}, {0.8f, -1.0f}}) {
        SCOPED_TRACE(testing::Message() << "stands " << stands << ", points " << aside);
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        const TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
        const Vector2 room = earth.tilemap->CellCenter(earth.tilemap->WorldToCell(Captain()->Position())).XY();
        Captain()->Get<Body>()->SetPosition(room + Vector2(stands, 0));
        play.Run(1);
        Device hands(With::Mouse);
        // The cell below begins 1.5 under the middle, so a point at 2.1 lies 0.6 inside it.
        hands.Fire(true, Camera::Main()->WorldToScreen(Vector3(room + Vector2(aside, -2.1f))).XY());
        // The floor of that first cell is 4.5 below the middle. Past 5 he is already in the second
        // one, with the button still held on the same place.
        EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < room.y - 5; }, 3));
        EXPECT_NEAR(Captain()->Position().x, room.x, 1.5f);
    }
}

// He stands at the far side of his tunnel's end, and points at the wall's upper corner.
TEST(Digging, GoesToTheWallAtWhoseCornerHePoints) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    const TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    // Two cells to the left of where he hides, where the tunnel ends.
    const Vector2 end = earth.tilemap->CellCenter(earth.tilemap->WorldToCell(Captain()->Position() - Vector3(6, 0))).XY();
    Captain()->Get<Body>()->SetPosition(end + Vector2(1, 0));
    play.Run(1);
    Device hands(With::Mouse);
    // The wall starts at -1.5 and its top is at 1.5, so this point is 0.2 inside its upper corner,
    // seen from the side and from above.
    hands.Fire(true, Camera::Main()->WorldToScreen(Vector3(end + Vector2(-1.7f, 1.3f))).XY());
    EXPECT_TRUE(play.RunUntil([&] { return !earth.GetPlanetCellFromWorldPos(end - Vector2(3, 0)); }, 3));
    // The cell above the end is close to where he points as well, and has to be left whole.
    EXPECT_TRUE(earth.GetPlanetCellFromWorldPos(end + Vector2(0, 3)));
}

// He points far down, and not quite straight, beside a wall. Others shoot who attacks him.
TEST(Digging, GoesOnStraightDownWhenTheFightIsOver) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    const Vector2 end = Captain()->Position().XY() - Vector2(6, 0);
    Captain()->Get<Body>()->SetPosition(end);
    play.Run(1);
    // Begins the fight at once, before he aims, so that he starts to dig under attack.
    std::optional<InAFight> fight(std::in_place);
    Device hands(With::Mouse);
    // 1.8 to the left and 8 down is about 13 degrees off straight down, with a wall on that side.
    hands.Fire(true, Camera::Main()->WorldToScreen(Vector3(end - Vector2(1.8f, 8))).XY());
    play.Run(0.4f);
    ASSERT_GT(Captain()->Position().y, end.y - 1) << "he has yet to break the first cell";
    // The button is still held with the same aim. What changes is the end of the fight, and he has
    // to keep to the cell below and not turn to the wall.
    fight.reset();
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < end.y - 2; }, 2));
    // Half a cell to either side: he has stayed in the same column.
    EXPECT_NEAR(Captain()->Position().x, end.x, 1.5f);
}

// His hammer bounces off rock that nobody can dig: he sees and hears it again and again.
TEST(Digging, HardRockTellsThatItIsHard) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    play.Run(1);
    const TilemapControl& ground = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    // Written into each cell of the ground, so he meets hard rock wherever his hammer lands.
    for (const auto& [at, cell] : ground.GridCellsDict) cell->NieMoznaKopac = true;
    int bounces = 0;
    Ref<EfektRozw> effect = captain->Get<New_Triger_Mine>()->TooHard;
    effect->NaRozwalEventB = true;
    effect->NaRozwalEvent.Add([&bounces] { ++bounces; });
    play.Hold(Key::S);
    play.Hold(Key::LeftCtrl);
    play.Run(2);
    // Three to six bounces in 2 s. Fewer would look like a hammer that has stopped, and more would
    // be over three a second.
    EXPECT_GE(bounces, 3);
    EXPECT_LE(bounces, 6);
    Animator& figure = *captain->GetBelow<Animator>();
    EXPECT_TRUE(figure.Current(FigureLayer::Work).Is("Mining"));
    auto told = [] { return LastTold() == "This rock is too hard. Dig around it"; };
    // Other hints may be told first after a landing, so this one has up to 12 s to appear.
    EXPECT_TRUE(play.RunUntil(told, 12)) << LastTold();
    play.Run(0.3f);
    play.Picture("hard-rock");
    play.Release(Key::S);
    play.Run(2.5f);
    EXPECT_TRUE(told()) << "he has turned away, but still reads";
    EXPECT_TRUE(figure.Current(FigureLayer::Work).Is("Idle")) << "the hammer is away";
    // Turning away doesn't cut the hint short, but it must not stay for good: it has 3 s more to
    // go.
    EXPECT_TRUE(play.RunUntil([] { return !Hints::Tells("TooHard"); }, 3));
}

// Pushed slantwise against rock, he digs the way that is left.
TEST(Digging, GoesRoundRock) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    play.Run(1);
    Ref<Object> rock = Object::Create("Rock");
    // The layer and the tag are the same that the tools further down are told to look for, so this
    // box counts as ground to dig.
    rock->layer = 19;
    rock->tag = "Resources";
    rock->SetPosition(captain->Position() + Vector3(2, 0));
    // With its middle 2 to the right of him the box begins 1 from his middle and reaches 6 up and
    // 6 down, so he can't pass it on that side.
    rock->Add<BoxCollider>()->SetSize({2, 12});
    rock->Add<Grid>();
    rock->Add<Tilemap>();
    rock->Add<TilemapControl>();
    const size_t before = EarthCells().Size();
    // Right and down together: the rock blocks the first, so a cell can only go if he turns to the
    // second.
    for (Key key : {Key::D, Key::S, Key::LeftCtrl}) play.Hold(key);
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 5));
}

// A tool that is an object of its own: what it touches is dug, and the work ends when it is taken away.
TEST(Digging, ToolsFeelTheGround) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    Ref<PlayerStateMenager> state = captain->Get<PlayerStateMenager>();
    // His own feeler is switched off, so whatever makes him dig now is the tool of the test.
    captain->Get<New_Triger_Mine>()->SetEnabled(false);
    auto digs = [&] { return state->CurrentState() == state->KopanieState.get(); };
    auto onTheButton = [&] {
        // One frame goes by before the look, so that the button shows what he has in hand by now.
        play.Frame();
        return play.FindA<UI_Weapons>()->WeaponImage->GetSprite();
    };
    const Vector3 ground = captain->Position() - Vector3(0, 2.6f, 0);
    for (bool aims : {false, true}) {
        Ref<Object> tool = Object::Create("Tool");
        tool->SetPosition(ground + Vector3(0, 8, 0));
        // Nothing pulls or pushes a kinematic body, so the tool stays where the test puts it.
        tool->Add<Body>()->SetKind(BodyKind::Kinematic);
        Ref<CircleCollider> shape = tool->Add<CircleCollider>();
        shape->SetRadius(0.1f);
        shape->SetTrigger(true);
        if (aims) {
            Ref<MineWitnhAim> eye = tool->Add<MineWitnhAim>();
            eye->playerStateMenager = state;
            eye->MaskiZasobow = LayerMask::Of({19});
            eye->Kol = shape;
        } else {
            Ref<Triger_Mine> feeler = tool->Add<Triger_Mine>();
            feeler->playerStateMenager = state;
            feeler->MaskiZasobow = LayerMask::Of({19});
            feeler->TagToCheck = "Resources";
        }
        // The tool still hangs 8 above the ground and touches nothing, so he must not have begun.
        play.Run(0.3f);
        EXPECT_FALSE(digs());
        tool->SetPosition(ground);
        EXPECT_TRUE(play.RunUntil(digs, 2)) << aims;
        EXPECT_EQ(onTheButton(), Sprite::Load("weapons/hammer"));
        tool->SetPosition(ground + Vector3(0, 8, 0));
        EXPECT_TRUE(play.RunUntil([&] { return !digs(); }, 2)) << aims;
        // After the tool that aims he holds the pistol at once. After the other he keeps the
        // hammer for a while, and the next line gives him 4 s to change.
        EXPECT_EQ(onTheButton(), Sprite::Load(aims ? "weapons/pistol" : "weapons/hammer")) << "he draws it at once, or not yet";
        EXPECT_TRUE(play.RunUntil([&] { return onTheButton() == Sprite::Load("weapons/pistol"); }, 4)) << aims;
        // Gone before the next round, so that the first tool can't feel the ground while the
        // second is tried.
        DestroyNow(tool);
    }
}

// He stands on its edge, or aims past it.
TEST(Digging, FindsTheEarthBesideRock) {
    for (const auto& [right, aim] : {std::pair{1.2f, Vector2(0, -1)}, {0.5f, Vector2(0.7f, -0.7f)}}) {   // of the rock's middle
        SCOPED_TRACE(right);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
        // Just the cell under him is to become rock, and its neighbours stay as they are.
        const Cell here = planet.Grid->WorldToCell(Captain()->Position());
        (*planet.TmapContrZiemia->GridCellsDict.Find(here + Cell(0, -1)))->NieMoznaKopac = true;
        // At 1.2 he is still above the rock, 0.3 from its edge, and aims straight down. At 0.5 he
        // is near its middle, but aims slantwise past it. His height isn't changed.
        Captain()->Get<Body>()->SetPosition({planet.Grid->CellCenter(here).x + right, Captain()->Position().y});
        const size_t before = EarthCells().Size();
        Device(With::Gamepad).Fire(true, {}, aim);
        EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2));
    }
}

// He runs against a wall and lets go of the stick: he still faces it, and the trigger alone digs there.
TEST(Digging, WhoLetsGoOfTheStickStillFacesTheWall) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    Device hands(With::Gamepad);
    // He runs for 1.5 s in the first round and 1.71 in the last, so the stick is let go at eight
    // different moments of his run against the wall.
    for (int wait = 0; wait < 8; ++wait) {
        hands.Steer({1, 0});
        play.Run(1.5f + 0.03f * static_cast<float>(wait));
        hands.Steer({});
        play.Run(0.2f);
        EXPECT_EQ(Captain()->Get<CharacterAnimationController>()->Kierunek(), 1) << wait;
    }
    const size_t before = EarthCells().Size();
    // Fired without any direction, so just the side he faces can tell him where to dig.
    hands.Fire(true);
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 1.5f));
}

// No thumb is exact.
TEST(Digging, ALeaningThumbSlidesDownAShaft) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<TilemapControl>& earth = Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    // The walls of the shaft could all be dug, so it is not their hardness that keeps them whole.
    for (const auto& [at, cell] : earth->GridCellsDict) cell->NieMoznaKopac = false;
    const Cell top = earth->tilemap->WorldToCell(Captain()->Position());
    // Nine cells make a shaft 27 deep, enough for the 24 that he has to fall.
    for (int down = 1; down <= 9; ++down) earth->UsunKomorke(top - Cell(0, down), false);
    Captain()->Get<Body>()->SetPosition(earth->tilemap->CellCenter(top).XY());
    const size_t before = EarthCells().Size();
    const float start = Captain()->Position().y;
    // 25 degrees off straight down, so he leans on the left wall all the way. The test counts on
    // the steering to outlast this temporary Device.
    Device(With::Finger).Steer(Direction(-115));
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < start - 24; }, 5));
    EXPECT_EQ(EarthCells().Size(), before);
}

// He dragged as a window opened, or lifts the finger and touches a button.
TEST(Digging, ALiftedFingerSteersNobody) {
    for (ControlType type : {ControlType::ScreenRelativeDrag, ControlType::Drag}) {
        SCOPED_TRACE(static_cast<int>(type));
        Play play("", FlatPhone());
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        ControlSystemManager::Instance->SwitchSterowanieInternal(type);
        const Vector2 finger(780, 350);
        Input::TouchBegan(1, finger);
        play.Frame();
        Input::TouchMoved(1, finger - Vector2(0, 200));
        play.Run(0.3f);
        // Steering is stopped while the finger is down, and the finger goes up before it starts
        // again. So the end of the touch falls into the pause and has to be noticed there.
        GameMenager::instance->StopSterowanieZajaca();
        play.Run(0.1f);
        Input::TouchEnded(1, finger);
        play.Run(0.1f);
        GameMenager::instance->StartSterowanieZajaca();
        const size_t before = EarthCells().Size();
        // Another finger, and on the trigger. If the first drag were still believed in, he would
        // be pushed down and dig within these 3 s.
        Input::TouchBegan(2, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object));
        play.Run(3);
        EXPECT_EQ(EarthCells().Size(), before);
    }
}

// Steered against the corner where a shaft leaves a tunnel, his body is thrown back again and again.
TEST(Digging, WhoLetsGoUnderACornerStops) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(HideInEarth(play));
    const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
    // The same for all cells, so that the work at the corner doesn't depend on what this planet
    // put there.
    for (const auto& [at, cell] : planet.TmapContrZiemia->GridCellsDict) cell->Life = 12;
    const Vector3 middle = planet.Grid->CellCenter(planet.Grid->WorldToCell(Captain()->Position()));
    // Opens the cell above his own, which makes the corner between tunnel and shaft.
    Hollow::OpenAround(middle + Vector3(0, 3), 0.1f);
    play.Run(0.5f);
    Device hand(With::Finger);
    const PlayerStateMenager& state = *Captain()->Get<PlayerStateMenager>();
    // Tries many starting places in small steps, from -1.45 to about -0.9 across and up to about
    // 0.6 above the middle, as a single one could easily miss the spot where he is thrown back.
    for (float x = -1.45f; x <= -0.9f; x += 0.05f) for (float y = 0; y <= 0.6f; y += 0.1f) {
        Captain()->Get<Body>()->SetPosition(middle.XY() + Vector2(x, y));
        // Speed left from the round before would carry him off the place he was just given.
        Captain()->Get<Body>()->SetVelocity({});
        // To the left and about 29 degrees up, at full push, right against the corner.
        hand.Steer(Vector2(-1, 0.55f).Normalized());
        play.Run(0.4f);
        hand.Steer({});
        // He may still be digging as the thumb goes up, but has to be out of that state within
        // half a second.
        EXPECT_TRUE(play.RunUntil([&] { return state.CurrentState() != state.KopanieState.get(); }, 0.5f)) << x << " " << y;
        play.Run(0.1f);
    }
}

// A thumb that misses the gun's button a little; then the one that drags him is lifted.
TEST(Digging, OnlyTheFingerThatDragsHimSteers) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    play.Run(0.5f);
    for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = false;
    const Vector2 start = Captain()->Position().XY(), finger(780, 350);
    Input::TouchBegan(1, finger);
    play.Frame();
    Input::TouchMoved(1, finger - Vector2(0, 200));
    play.Run(0.3f);
    // 110 to the left of the middle of the button, so this touch lands beside it and could be
    // taken for one that steers.
    Input::TouchBegan(2, Device::PlaceOf(*play.FindA<UI_Weapons>()->trigger->object) - Vector2(110, 0));
    play.Run(3);
    EXPECT_LT(Captain()->Position().y, start.y - 4);
    // Half a cell to either side: the second finger hasn't pulled him away from his shaft.
    EXPECT_NEAR(Captain()->Position().x, start.x, 1.5f);
    // From here on the second finger is the only one down. The 0.3 s let him finish what he has
    // begun before the cells are counted.
    Input::TouchEnded(1, finger - Vector2(0, 200));
    play.Run(0.3f);
    const size_t before = EarthCells().Size();
    play.Run(3);
    EXPECT_EQ(EarthCells().Size(), before);
}

// With a thumb that isn't exact: along his tunnel he flies, at its end he digs down beside the rock.
TEST(Digging, AThumbDigsAsideOnlyWhereTheWayEnds) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(HideInEarth(play));
    const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
    const Cell end = planet.Grid->WorldToCell(Captain()->Position()) + Cell(2, 0);
    // Rock for each column to the right of the end, earth for all the rest. So where his way ends,
    // the ground below him can still be dug.
    for (const auto& [at, cell] : planet.TmapContrZiemia->GridCellsDict) cell->NieMoznaKopac = at.x > end.x;
    // Four cells before the end, so that he has a stretch of open tunnel to fly along.
    Captain()->Get<Body>()->SetPosition(planet.Grid->CellCenter(end - Cell(4, 0)).XY());
    const size_t before = EarthCells().Size();
    // To the right and 30 degrees down: the thumb presses him against the floor the whole way.
    Device(With::Finger).Steer(Direction(-30));
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().x > planet.Grid->CellCenter(end - Cell(1, 0)).x; }, 3));
    // He has passed the last cell before the end and must not have touched the floor on his way.
    // Only then may the next line see a cell go.
    EXPECT_EQ(EarthCells().Size(), before);
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 3));
}

// With the trigger pulled, too.
TEST(Digging, HeSlidesOverRock) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = true;
    const float start = Captain()->Position().x;
    // Nothing here can be dug, so pushing down leads nowhere. He has to slide to the right by more
    // than 4 in 2 s and not stay at the rock.
    for (Key key : {Key::D, Key::S, Key::LeftCtrl}) play.Hold(key);
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().x > start + 4; }, 2));
}

// Nearer his hammer would swing inside it, farther off he wouldn't reach a bend of his tunnel.
TEST(Digging, HeStandsAnArmsLengthFromTheWall) {
    for (const float away : {0.4f, 1.85f}) {
        SCOPED_TRACE(away);
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        // Keeps the wall standing for the half second of the test; if it broke, the next wall
        // would be measured.
        for (const auto& [at, cell] : EarthCells()) cell->Life = 50;
        // Measures from his middle to the next wall on his right, anew at each call, so the same
        // function places him and judges him.
        const auto wall = [] { return Physics::Ray(Captain()->Position().XY(), {1, 0}, 20, ContactFilter(OnLayer::Walls, false)).distance; };
        // Moves him by the distance to the wall less the gap wanted, which leaves exactly that
        // gap. One is too small and one too large, and both have to end between 1.3 and 1.5.
        Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(wall() - away, 0));
        for (Key key : {Key::D, Key::LeftCtrl}) play.Hold(key);
        play.Run(0.5f);
        EXPECT_NEAR(wall(), 1.4f, 0.1f);
    }
}

// The wall breaks, behind it is a cave, and he still points there: his hammer rests until he has come to its other end.
TEST(Digging, NoHammerSwingsOnTheWayThroughACave) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    // The cave lies 12 and 15 to the right. He is then put at 6, so the cell at 9 is the wall
    // between him and it.
    for (float x : {12.0f, 15.0f}) Hollow::OpenAround(Captain()->Position() + Vector3(x, 0), 0.1f);
    Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(6, 0));
    play.Run(0.3f);
    int sparks = 0;
    const Ref<EfektRozw> effect = Captain()->Get<New_Triger_Mine>()->TooHard;
    effect->NaRozwalEventB = true;
    // Counts the effect of hard rock, which would show that his hammer still swings after the wall
    // is gone.
    effect->NaRozwalEvent.Add([&] { ++sparks; });
    const float start = Captain()->Position().x;
    // He points 5 ahead of himself, beyond the wall and just inside the cave.
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(5, 0)).XY());
    // Seven further on he is at 13, through the wall and well inside the cave.
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().x > start + 7; }, 5));
    play.Run(0.5f);
    EXPECT_EQ(sparks, 0);
}

// He is there, and rock lies beside.
TEST(Digging, WhoWasLedByATapStrikesNoRock) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(HideInARock(play));
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::TapToMove);
    // All the ground is rock, so the tap can lead him only through what is already open.
    for (const auto& [at, cell] : EarthCells()) cell->NieMoznaKopac = true;
    play.Run(0.5f);
    int blows = 0;
    Captain()->GetBelow<AnimPrzekazHitFromAnim>()->OnHitFromAnimEvent.Add([&] { ++blows; });
    // The tap is 4 to the left and 1.3 up, and nothing is pressed after it. A blow in the 3 s that
    // follow could come only from the way it leads him.
    play.Tap(Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(-4, 1.3f)).XY());
    play.Run(3);
    EXPECT_EQ(blows, 0);
}

// He flies down a shaft right beside its edge, and holds the trigger.
TEST(Digging, PassesAnEdgeWithoutDiggingIt) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
    const Vector3 middle = planet.Grid->CellCenter(planet.Grid->WorldToCell(Captain()->Position()));
    // Opens the three cells below his own, which makes a shaft under him.
    for (float down : {3.0f, 6.0f, 9.0f}) Hollow::OpenAround(middle - Vector3(0, down), 0.1f);
    // The shaft ends 1.5 from its middle, so at 1.15 he falls with 0.35 between his middle and its
    // edge.
    Captain()->Get<Body>()->SetPosition(middle.XY() + Vector2(1.15f, 0.5f));
    const size_t before = EarthCells().Size();
    for (Key key : {Key::S, Key::LeftCtrl}) play.Hold(key);
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < middle.y - 6; }, 2));
    EXPECT_EQ(EarthCells().Size(), before);
}

// Somebody is in his tunnel. He points at the ground, slantwise: he stays and digs there.
TEST(Digging, DigsWhereHePointsInAFight) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    Captain()->Get<PlayerWeapon>()->ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 20);
    // A life of 5000 keeps the target standing while he works, so the fight isn't over before he
    // digs.
    Copy(Templates::Find("Enemies/Target"), Captain()->Position() - Vector3(4, 0))->Get<Life>()->LifeT = 5000;
    const Vector2 start = Captain()->Position().XY();
    const size_t before = EarthCells().Size();
    // The point is about 2.6 to the right and 1.5 down, on the side away from the target, so he
    // can't be taken to aim at it.
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(Vector3(start + Direction(-30) * 3)).XY());
    play.Run(0.3f);
    // Looked at after 0.3 s, before the cell breaks: until then he must not set off towards the
    // point.
    EXPECT_LT(Distance(Captain()->Position().XY(), start), 0.5f);
    EXPECT_TRUE(play.RunUntil([&] { return EarthCells().Size() < before; }, 2));
}

// Nor does he fly there, or dig beside him.
TEST(Digging, WhoMissesSomebodyShoots) {
    for (const float miss : {-30.0f, -40.0f}) {
        SCOPED_TRACE(miss);
        Play play;
        ASSERT_TRUE(HideInEarth(play));
        // The target is seen at about 17 degrees above level. Missed by 30 and by 40 he points at
        // about 13 and 23 below it, so towards the floor of his tunnel.
        const Vector2 start = Captain()->Position().XY() - Vector2(2, 0), there(5, 1.5f);
        Captain()->Get<Body>()->SetPosition(start);
        play.Run(0.3f);
        Copy(Templates::Find("Enemies/Target"), Vector3(start + there))->Get<Life>()->LifeT = 5000;
        const size_t before = EarthCells().Size();
        Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(Vector3(start + Direction(AngleOf(there) + miss) * 5)).XY());
        // He has to shoot within a second although nobody is where he points. The two checks after
        // it make sure that he neither dug nor left his place instead.
        EXPECT_TRUE(play.RunUntil([&] { return Captain()->Get<PlayerWeapon>()->Fires(); }, 1));
        EXPECT_EQ(EarthCells().Size(), before);
        EXPECT_LT(Distance(Captain()->Position().XY(), start), 0.5f);
    }
}
