/*
 * Checks where the arrows of PointerManager stand on the screen, what they keep clear of, which of
 * them are shown and what a tap on them does. A test boards the ship or lands, hands a target to
 * AddPointer or relies on an arrow the game itself has set, and lets time pass so that it is
 * placed. The arrow is then found in the manager's pointers, by its target where that is known.
 * Targets live in world units and arrows in pixels, so WorldToScreen and ScreenToPlane carry
 * points from one to the other before they are compared.
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/WorldText.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hints/ArrowSign.h"
#include "game/hints/KeptInSight.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/hud/ImprovedVirtualJoystick.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ExtraWeapons.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/PlaceMissions.h"
#include "game/progress/missions/UI_Mision_Menager.h"
#include "game/save/DataCr.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/windows/BudowanieUI.h"
#include "tests/support/Way.h"

TEST(Arrows, StayBehindWhenTheMapOpens) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PointerManager& arrows = *PointerManager::instance;
    const Ref<Object> thing = Object::Create("Thing");
    thing->SetPosition(Captain()->Position() + Vector3(40, 0));
    arrows.AddPointer(thing, arrows.RegularArrow, true, true, true, 0.06f, false, true);
    play.Frame();
    // Makes sure that the arrow is there before the map opens; otherwise the last check would also
    // pass for an arrow that had never been shown.
    EXPECT_TRUE(arrows.IsSeen(thing));
    ASSERT_TRUE(OpenMap(play));
    EXPECT_FALSE(arrows.IsSeen(thing));
}

// To whatever lies beyond a corner of the screen: the arrow covers neither the captain's face nor a button, nor what he shall do.
TEST(Arrows, KeepOffFaceAndButtons) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // The window is copied from its template straight into the column, so the test has one to keep
    // clear of without starting a mission.
    const Ref<Object> mission = Copy(Templates::Find("Hud/MissionWindow"), play.Find("Missions/Safe/Column"));
    mission->SetActive(true);
    play.Run(0.5f);
    const Ref<Object> safe = HudButtons::instance->object->FindChild("Safe");
    const Vector2 middle = MyFunction::Shared()->WorldCamera()->object->Position().XY();
    PointerManager& arrows = *PointerManager::instance;
    // The targets lie far beyond the screen, to the upper left and upper right, to the left and at
    // two slants between. Their pointers are not removed, so each new arrow is placed while the
    // earlier ones are still there.
    for (Vector2 way : {Vector2(-100, 100), Vector2(100, 100), Vector2(70, 100), Vector2(-100, 0), Vector2(100, 52)}) {
        const Ref<Object> thing = Object::Create("Thing");
        thing->SetPosition(middle + way);
        arrows.AddPointer(thing, arrows.SmallArrow, true, true, true, 0.04f, false, false);
        play.Frame();
        // This one point of the arrow, in pixels, is what gets tested: it has to be on the screen
        // and outside the rectangles of the buttons and of the mission window.
        const Vector2 place = arrows.pointers.Find(thing)->PointerZesp->Position().XY();
        EXPECT_TRUE(Rect(0, 0, static_cast<float>(Screen::width), static_cast<float>(Screen::height)).Contains(place));
        for (const char* name : {"Face", "Settings", "Bag", "Map", "Counters/Resources"}) {
            EXPECT_FALSE(safe->FindChild(name)->Get<RectTransform>()->WorldRect().Contains(place)) << name << " " << place.x << " " << place.y;
        }
        EXPECT_FALSE(mission->Get<RectTransform>()->WorldRect().Contains(place)) << place.x << " " << place.y;
    }
}

// Below his face hang cards that tell what he found, above his weapon his gadgets: there is no way inwards past them.
TEST(Arrows, KeepOffButtonsAboveCards) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
    // Gadgets, rifle and four finds come first and then get a second, so that their buttons and
    // cards are on the screen before the arrow is sent round.
    for (const char* gadget : {"Bombs", "IceBombs", "BlackHoles"}) {
        gear.GetEquipmentItem(gadget)->Dodaj(1);
        gear.EquipItem(*gear.GetEquipmentItem(gadget));
    }
    play.FindA<ExtraWeapon_Manager>()->SpamujToCoMam();
    Captain()->Get<PlayerWeapon>()->ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 1);
    for (Zasoby::ItemType item : {Zasoby::Ruda, Zasoby::Gems, Zasoby::Water, Zasoby::Uranium}) Actions::ZebranoTakieZasoby.Raise(item, 1);
    play.Run(1);
    PointerManager& arrows = *PointerManager::instance;
    const Ref<Object> thing = Object::Create("Thing");
    arrows.AddPointer(thing, arrows.SmallArrow, true, true, true, 0.04f, false, false);
    // Ninety directions, four degrees apart. One and the same target is moved round, so the arrow
    // has to find its new place from where it was before. The camera's position is read anew for
    // each, as the camera is still running here.
    for (int angle = 0; angle < 360; angle += 4) {
        thing->SetPosition(MyFunction::Shared()->WorldCamera()->object->Position().XY() + Direction(static_cast<float>(angle)) * 100);
        play.Frame();
        const Vector2 place = arrows.pointers.Find(thing)->PointerZesp->Position().XY();
        for (const Ref<ArrowsKeepOff>& one : ArrowsKeepOff::Present) {
            const Ref<RectTransform> button = one->object->Get<RectTransform>();
            // What has no RectTransform has no rectangle on the screen and is passed over.
            EXPECT_FALSE(button && button->WorldRect().Contains(place)) << angle << " degrees: " << one->object->name;
        }
    }
    play.Picture("arrow-beside-cards");
}

// Beyond the edge an arrow to it carries a picture, as one to the shuttle does.
static Ref<Object> SomethingWithAPicture() {
    const Ref<Object> thing = Object::Create("Thing");
    thing->Add<ArrowSign>()->picture = ArrowSign::PictureOf(*MyFunction::Shared()->StatekPlayer);
    return thing;
}

// The picture of the shuttle hangs behind the arrow's tip.
TEST(Arrows, TheirPicturesDoNotHideTheTask) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MissionsManager& missions = *MissionsManager::instance;
    missions.UIMisionMenager->AddMisionToComplete(missions.HuntDownTheBugsMision.get(), "Hunt", "3 / 3");
    play.Run(1);
    const Ref<RectTransform> task = play.FindA<OknoZOpisem>()->object->FindChild("Plate")->Get<RectTransform>();
    const Vector2 middle = MyFunction::Shared()->WorldCamera()->object->Position().XY();
    PointerManager& arrows = *PointerManager::instance;
    // Goes through 160 places, forty steps to the right at each of four heights, because the arrow
    // moves along the edge and its picture could meet the plate at just a few of them.
    for (float x = 0; x < 40; x += 1) {
        for (float y : {12.0f, 16.0f, 25.0f, 60.0f}) {
            const Ref<Object> thing = SomethingWithAPicture();
            thing->SetPosition(middle + Vector2(x, y));
            arrows.AddPointer(thing, arrows.ShipArrow, true, true, false, 0.06f, false, true);
            play.Frame();
            const Ref<Object> sign = arrows.pointers.Find(thing)->PointerZesp->FindChild("Sign");
            // A picture that is switched off hides nothing, so it passes wherever it lies. One
            // that is shown must not touch the plate with any part of its rectangle.
            EXPECT_FALSE(sign->Active() && task->WorldRect().Overlaps(sign->Get<RectTransform>()->WorldRect())) << x << ", " << y;
            if (x == 20 && y == 16) play.Picture("arrow-beside-the-task");
            // Takes this arrow away before the next is added, so that arrows do not have to make
            // room for each other.
            arrows.RemovePointer(thing);
        }
    }
}

// Below a message, not beside it.
TEST(Arrows, StayInTheDirectionOfTheirTarget) {
    constexpr float Slides = 60;   // pixels: towards the middle of the screen
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // Arrows step aside for companions, as a later test shows. Without them, what moves this arrow
    // sideways is not one of them.
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) one->SetActive(false);
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    play.Run(2);
    for (const float aside : {-4, 0, 4}) {
        // He is put 40 units below the shuttle, four to its left, straight under it and four to
        // its right. The two seconds after that give camera and arrow time to follow.
        Captain()->Get<Body>()->SetPosition(lander->Position().XY() + Vector2(aside, -40));
        play.Run(2);
        // No pointer is added here: the arrow to the shuttle is the game's own.
        ASSERT_TRUE(PointerManager::instance->IsSeen(lander));
        const Ref<Object> look = PointerManager::instance->pointers.Find(lander)->PointerZesp->FindChild("Look");
        // The shuttle's screen position can be worked out even where it is out of sight. If that
        // gives x 500, the middle of the arrow may lie anywhere from 440 to 560. The height is
        // left open, since the arrow may go below a message.
        EXPECT_NEAR(look->Get<RectTransform>()->WorldCenter().x, MyFunction::Shared()->WorldCamera()->WorldToScreen(lander->Position()).x, Slides) << aside;
    }
}

// Shuttle, crew and captain stand so that each sends it on to the next one, and the last one to the middle of the screen.
TEST(Arrows, AtTheEdgeStayNearIt) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // The places below are given in pixels and turned into world points once. They stay true only
    // as long as the camera does not move.
    MyFunction::Shared()->CameraRig()->SetEnabled(false);
    const Camera& camera = *MyFunction::Shared()->WorldCamera();
    // Those already there are switched off, leaving the three made below. The loop runs over a
    // copy of the list, because switching one off may take it out of Present.
    for (const Ref<KeptInSight>& one : std::vector(KeptInSight::Present)) one->SetEnabled(false);
    // Each area is a rectangle in pixels, and somebody stands at its centre. The first is 156 wide
    // from 481 on, so its centre is at x 559, and size is what the 78 pixels from there to its
    // right side measure in world units.
    for (const Rect& area : {Rect(481, 118, 156, 155), Rect(699, 125, 93, 93), Rect(785, 285, 93, 93)}) {
        const Ref<Object> somebody = Object::Create("Somebody");
        somebody->SetPosition(camera.ScreenToPlane(area.Center(), 0));
        somebody->Add<KeptInSight>()->size = camera.ScreenToPlane(area.Max(), 0).x - somebody->Position().x;
    }
    const Ref<Object> thing = Object::Create("Thing");
    // The target lies 49 pixels outside the edge at y 0, so the arrow's right place is close to
    // that edge.
    thing->SetPosition(camera.ScreenToPlane({592, -49}, 0));
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(thing, arrows.Celowniczek, true, true, true, 0.04f, false, false);
    play.Frame();
    // On a screen 1000 pixels high the arrow has to stay below 300, even though each of the three
    // in its way could push it further in.
    EXPECT_LT(arrows.pointers.Find(thing)->PointerZesp->Position().y, 0.3f * Screen::height);
}

// On a narrow screen, too, whoever hovers there: in the middle of a fight its picture would look like an enemy. Over one it is gone.
TEST(Arrows, KeepOutOfFights) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // Companion and enemy are placed by pixels taken from the arrow. With the camera at rest these
    // still mean the same spot a frame later.
    MyFunction::Shared()->CameraRig()->SetEnabled(false);
    const Camera& camera = *MyFunction::Shared()->WorldCamera();
    const Ref<Object> thing = SomethingWithAPicture(), companion = MiniStatek_Obsluga::instance->PomocnicyZesp.at(0);
    thing->SetPosition(camera.object->Position().XY() + Vector2(100, 0));
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(thing, arrows.ShipArrow, true, true, false, 0.06f, false, true);
    play.Frame();
    const Ref<Object> arrow = arrows.pointers.Find(thing)->PointerZesp;
    // Reads the place anew at each call, since the picture may have moved with the frame in
    // between.
    const auto sign = [&] { return arrow->FindChild("Sign")->Get<RectTransform>()->WorldCenter().XY(); };
    const float before = sign().x;
    companion->SetPosition(camera.ScreenToPlane(sign(), 0));
    play.Frame();
    // The companion now stands right behind the picture, which may give way by no more than one
    // pixel. This differs from KeepOffCompanionsAndTheShuttle, where the arrow on a wide screen
    // has to move.
    EXPECT_NEAR(sign().x, before, 1);
    const Ref<Object> enemy = Object::Create("Enemy");
    enemy->SetPosition(camera.ScreenToPlane(sign(), 0));
    // A bare object is no enemy to the game until it is in this list, so the test enters it by
    // hand.
    MyFunction::Shared()->EnemyList.push_back(enemy);
    play.Frame();
    // Picture and arrow have an opacity of their own each: the picture has to vanish completely
    // while the arrow around it stays visible.
    EXPECT_EQ(arrow->FindChild("Sign")->Get<OpacityGroup>()->Alpha(), 0);
    EXPECT_GT(arrow->Get<OpacityGroup>()->Alpha(), 0.2f) << "it still shows the way";
}

// Rising in a shaft he may come to where it lies.
TEST(Arrows, AtTheEdgeStepAsideForTheCaptain) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Camera& camera = *MyFunction::Shared()->WorldCamera();
    // Otherwise the camera would follow the captain when he is put onto the arrow, and he would
    // not be found under it.
    MyFunction::Shared()->CameraRig()->SetEnabled(false);
    const Ref<Object> thing = SomethingWithAPicture();
    thing->SetPosition(camera.object->Position().XY() + Vector2(0, 100));
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(thing, arrows.ShipArrow, true, true, true, 0.06f, false, true);
    play.Frame();
    const Ref<Object> arrow = arrows.pointers.Find(thing)->PointerZesp;
    // First he is put where the arrow itself is, then where its picture is. That place is read
    // again in the second round, because the arrow has moved away from him in the first.
    for (const char* on : {"Look", "Sign"}) {
        Captain()->SetPosition(camera.ScreenToPlane(arrow->FindChild(on)->Get<RectTransform>()->WorldCenter().XY(), 0));
        play.Frame();
        for (const char* part : {"Look", "Sign"}) {
            const RectTransform& seen = *arrow->FindChild(part)->Get<RectTransform>();
            // Both parts are checked whichever he was put on, so that the one does not dodge by
            // way of the other. The distance from his middle to theirs has to exceed the part's
            // own height: with 80 pixels, 81 is enough.
            EXPECT_GT(Distance(seen.WorldCenter().XY(), camera.WorldToScreen(Captain()->Position()).XY()), seen.WorldRect().height) << on << " " << part;
            // To hide would also keep off him, but then nothing would show the way.
            EXPECT_TRUE(seen.object->Active());
        }
    }
}

// Whoever stands where the shuttle's arrow was sees it change sides, and beyond the edge the shuttle shows one its place.
TEST(Arrows, KeepOffCompanionsAndTheShuttle) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Camera& camera = *MyFunction::Shared()->WorldCamera();
    PointerManager& arrows = *PointerManager::instance;
    const Ref<Object> lander = MyFunction::Shared()->StatekPlayer, thing = Object::Create("Thing");
    ASSERT_FALSE(MiniStatek_Obsluga::instance->PomocnicyZesp.empty());
    const Ref<Object> companion = MiniStatek_Obsluga::instance->PomocnicyZesp[0];
    // One companion is left, so whoever is in the way is known in each round.
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) one->SetActive(one == companion);
    Captain()->Get<Body>()->SetPosition(lander->Position().XY() + Vector2(8, 0));
    // No frame has run since he was moved, so the camera does not follow him and keeps the view it
    // had.
    MyFunction::Shared()->CameraRig()->SetEnabled(false);
    thing->SetPosition(camera.object->Position().XY() + Vector2(100, 0));
    // Three rounds: the companion on the shuttle's arrow, the companion on the thing's arrow, and
    // at last the shuttle itself on the thing's arrow.
    for (const auto& [target, inTheWay] : {std::pair(lander, companion), std::pair(thing, companion), std::pair(thing, lander)}) {
        // The shuttle may already have an arrow from the game, and in the third round the thing
        // has one from the second. Each round is to begin with a fresh one.
        arrows.RemovePointer(target);
        arrows.AddPointer(target, arrows.ShipArrow, true, true, true, 0.06f, false, true);
        play.Frame();
        const Ref<Object> look = arrows.pointers.Find(target)->PointerZesp->FindChild("Look");
        // Puts the obstacle exactly behind the arrow as it is now drawn. After one more frame the
        // arrow has to be further from it than its own height, and still be shown.
        inTheWay->SetPosition(camera.ScreenToPlane(look->Get<RectTransform>()->WorldCenter().XY(), 0));
        play.Frame();
        EXPECT_TRUE(look->Active());
        EXPECT_GT(Distance(look->Get<RectTransform>()->WorldCenter().XY(), camera.WorldToScreen(inTheWay->Position()).XY()), look->Get<RectTransform>()->WorldRect().height) << inTheWay->name;
    }
}

// They lead to a door, whatever lies behind it: from outside, and from aboard.
TEST(Arrows, LeadThroughTheDoorsOfTheHull) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Object> thing = Object::Create("Thing");
    thing->SetPosition(Hangar::instance->object->Position() + Vector3(2, 1));
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(thing, arrows.RegularArrow, true, true, true, 0.04f, false, false);
    const Bounds exit = MyShip_Manager::instance->SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::ShipExit)->Get<Room>()->GetBounds();
    // He starts outside, five units to the left of the room at the exit, while the thing is in the
    // hangar.
    captain->Get<Body>()->SetPosition(exit.Min().XY() + Vector2(-5, 2));
    play.Run(1.5f);
    play.Picture("door-in");
    // The door is taken as a point on the left side of that room, 1.5 units above its floor.
    const Vector2 door = Camera::Main()->WorldToScreen({exit.Min().x, exit.Min().y + 1.5f, 0}).XY();
    const Ref<Object> in = arrows.pointers.Find(thing)->PointerZesp;
    EXPECT_LT(Distance(in->Position().XY(), door), 30);
    EXPECT_LT(in->FindChild("Look")->Get<RectTransform>()->WorldCenter().x, door.x) << "it would lie over who is behind it, and point out";
    play.Tap(door);
    // If the room begins at x -20, he starts at -25 and has to get past -21. The tap went to the
    // door and not to the thing, so reaching the door is enough.
    EXPECT_TRUE(play.RunUntil([&] { return captain->Position().x > exit.Min().x - 1; }, 8)) << "a tap there sends him to it";

    // Now the other way round: he is inside and the thing 40 units above the ship. The same door
    // has to be named, though the thing lies in quite another direction.
    thing->SetPosition(exit.center + Vector3(0, 40));
    captain->Get<Body>()->SetPosition(exit.center.XY() + Vector2(6, 0));
    play.Run(1.5f);
    play.Picture("door-out");
    // Worked out again, because the camera has moved with him and the old pixels no longer mean
    // the door.
    const Vector2 wayOut = Camera::Main()->WorldToScreen({exit.Min().x, exit.Min().y + 1.5f, 0}).XY();
    EXPECT_LT(Distance(arrows.pointers.Find(thing)->PointerZesp->Position().XY(), wayOut), 30);
    play.Tap(wayOut);
    EXPECT_TRUE(play.RunUntil([&] { return captain->Position().x < exit.Min().x + 1; }, 8)) << "a tap there sends him to it";
    play.Run(1);
    play.Picture("door-out-reached");
}

// What lies out of sight above him is reached through the next hatch. A tap there sends him all the way.
TEST(Arrows, ToAnotherDeckStandAtTheHatch) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    // A point on which he can be set down: 1.85 units below the middle of the room. It serves for
    // the target as well as for him.
    const auto floorOf = [&](const char* room) { return play.Find(room)->Get<Room>()->GetBounds().center.XY() - Vector2(0, 1.85f); };
    const Ref<Object> thing = Object::Create("Thing");
    thing->SetPosition(floorOf("Sypialnia"));
    Captain()->Get<Body>()->SetPosition(floorOf("Generator"));
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(thing, arrows.RegularArrow, true, true, true, 0.06f, false, true);
    play.Run(1.5f);
    play.Picture("hatch-up");
    const Ref<Object> arrow = arrows.pointers.Find(thing)->PointerZesp, look = arrow->FindChild("Look");
    const Bounds shaft = play.Find("KorytarzPionowy")->Get<Room>()->GetBounds();
    const Vector2 at = look->Get<RectTransform>()->WorldCenter().XY();
    // The arrow has to be drawn inside the shaft, seen in world units, and not in the room he
    // stands in or straight below the target.
    EXPECT_TRUE(shaft.Contains(Camera::Main()->ScreenToPlane(at, 0)));
    // Right is the direction in which the arrow points. A height above 0.9 means within about 26
    // degrees of straight up.
    EXPECT_GT(arrow->Right().y, 0.9f);
    play.Tap(at);
    // This single tap has to bring him within two units of the thing itself, not just to the
    // shaft.
    EXPECT_TRUE(play.RunUntil([&] { return Distance(Captain()->Position().XY(), thing->Position().XY()) < 2; }, 12));

    // The pointer is kept and its target moved far off to the side. When he steers the ship, that
    // must not put an arrow at the edge.
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
    thing->SetPosition(Captain()->Position() + Vector3(100, 0));
    play.Run(1);
    EXPECT_FALSE(arrow->Active()) << "it would lie over a room, and he looks at the ship";
}

// From deck to deck it goes before him, and never lies under him.
TEST(Arrows, LeadWhoClimbsAllTheWay) {
    Play play("", {.width = 720, .height = 1560});
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> thing = Object::Create("Thing");
    thing->SetPosition(play.Find("Sypialnia")->Get<Room>()->GetBounds().center);
    constexpr float Deck = 6;
    const Vector2 shaft = play.Find("KorytarzPionowy")->Get<Room>()->GetBounds().center.XY();
    // Starts him 7.85 units below the middle of the shaft: one deck of 6, and 1.85 more to stand
    // on its floor.
    Captain()->Get<Body>()->SetPosition(shaft - Vector2(0, Deck + 1.85f));
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(thing, arrows.RegularArrow, true, true, true, 0.06f, false, true);
    play.Run(1.5f);
    const Ref<Object> arrow = arrows.pointers.Find(thing)->PointerZesp, look = arrow->FindChild("Look");
    play.Hold(Key::W);
    // The lead is lost when the arrow or its picture is switched off, or when its middle, turned
    // into world units, is lower than he is.
    const auto loses = [&] {
        const float at = Camera::Main()->ScreenToPlane(look->Get<RectTransform>()->WorldCenter().XY(), 0).y;
        return !arrow->ActiveSelf() || !look->Active() || at < Captain()->Position().y;
    };
    // The wait ends when the lead is lost or when he is above the deck, and loses() asked once
    // more tells which it was. If the time runs out this passes, and the check after it catches
    // that he has not got up there.
    EXPECT_FALSE(play.RunUntil([&] { return loses() || Captain()->Position().y > Deck; }, 5) && loses()) << Captain()->Position().y;
    EXPECT_GT(Captain()->Position().y, Deck);
}

// On a low shelf, and on the boiler's over the heads of those who take them.
TEST(Arrows, PointAtTheCansOnAShelf) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PointerManager& arrows = *PointerManager::instance;
    // Walks over a copy, so that the list may change while shelves are being loaded.
    for (const Ref<OnEnablAddMagazineShelf>& one : std::vector(MyFunction::Shared()->ObiektyMagazynShelfs)) {
        if (one->PulkaSkrypt->CoPrzyjmujeNaPulke != Zasoby::Fuel) continue;
        SCOPED_TRACE(one->object->Parent()->name);
        // The can has to be on the shelf first: it is the child whose position is compared below.
        one->PulkaSkrypt->ZaladujTowarNaPulke(1);
        arrows.AddPointer(one->object, arrows.RegularArrow, true, true, true, 0.04f, false, false);
        play.Run(0.5f);
        const Ref<Object> arrow = arrows.pointers.Find(one->object)->PointerZesp;
        const Vector2 can = Camera::Main()->WorldToScreen(one->object->Child(0)->Position()).XY(), middle = arrow->FindChild("Look")->Get<RectTransform>()->WorldCenter().XY();
        // Compares the way from the arrow's middle to the can with the way it points. Straight at
        // it gives 1, and 45 degrees off gives 0.71, which is too little.
        EXPECT_GT(Dot((can - middle).Normalized(), arrow->Right().XY()), 0.9f);
        arrows.RemovePointer(one->object);
    }
}

// On an upright phone most of the ship lies beyond the edge: a tap on the arrow there does, too.
TEST(Arrows, SendHimWhoTapsOnThem) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> gun = play.Find("Dzialko/Seat");
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(gun, arrows.RegularArrow, true, true, true, 0.04f, false, false);
    play.Run(0.5f);
    // If the seat were in view, the tap might reach the seat itself and prove nothing about the
    // arrow at the edge.
    ASSERT_FALSE(MyFunction::Shared()->CzyWKamerze(gun->Position()));
    play.Tap(arrows.pointers.Find(gun)->PointerZesp->FindChild("Look")->Get<RectTransform>()->WorldCenter().XY());
    EXPECT_TRUE(play.RunUntil([&] { return Distance(Captain()->Position().XY(), gun->Position().XY()) < 2; }, 12));

    // The one below a board, too, which opens only under the finger.
    const Ref<Object>& board = MyShip_Manager::instance->BudowaObjButton;
    // The gun's arrow goes first, so that it neither takes the tap nor pushes the new one aside.
    arrows.RemovePointer(gun);
    arrows.AddPointer(board, arrows.RegularArrow, true, true, true, 0.04f, false, false);
    play.Run(1);
    play.Picture("arrow-at-board");
    play.Tap(arrows.pointers.Find(board)->PointerZesp->FindChild("Look")->Get<RectTransform>()->WorldCenter().XY());
    // It is not enough that he walks to the board: the same tap has to open its window as well.
    EXPECT_TRUE(play.RunUntil([] { return BudowanieUI::instance.Alive(); }, 8));
}

// The stick comes to the thumb there, and arrows make way for it.
TEST(Arrows, SendHimWhoTapsOnThemWhereTheStickIs) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    const auto middle = [&](ShipRooms::RodzajCzesciStatku room) { return rooms.GetByRodzaj(room)->Get<Room>()->GetBounds().center; };
    Captain()->Get<Body>()->SetPosition(middle(ShipRooms::RodzajCzesciStatku::Kokpit).XY());
    const Ref<Object> thing = Object::Create("Thing");
    thing->SetPosition(middle(ShipRooms::RodzajCzesciStatku::Magazyn) - Vector3(0, 1));
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(thing, arrows.RegularArrow, true, true, true, 0.04f, false, false);
    play.Run(1.5f);
    // Taken right before the tap, when he has had time to settle, so that what is measured is the
    // walk it starts.
    const float before = Captain()->Position().x;
    play.Tap(arrows.pointers.Find(thing)->PointerZesp->FindChild("Look")->Get<RectTransform>()->WorldCenter().XY());
    // It is enough that he sets off the right way: from x 10 he has to be left of 7 within three
    // seconds.
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().x < before - 3; }, 3));
}

// Wherever the thing lies at which they point: who sleeps there wakes once it has run out.
TEST(Arrows, LeaveThePodsTimeToBeRead) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> pod = Copy(Templates::Find("Machines/Pod"), Captain()->Position() + Vector3(-6, -1));
    // Gives the new pod a moment to start before someone is put to sleep in it.
    play.Run(0.1f);
    pod->Get<KomoraHibernacyjna>()->PutToSleep("");
    const Camera& camera = *MyFunction::Shared()->WorldCamera();
    PointerManager& arrows = *PointerManager::instance;
    // Three targets about four units above the pod, over its middle and to both sides, so that
    // their arrows come near the time it shows.
    for (Vector2 way : {Vector2(0, 4.25f), Vector2(1.5f, 4), Vector2(-2, 4)}) {
        const Ref<Object> thing = Object::Create("Thing");
        thing->SetPosition(pod->Position() + Vector3(way));
        arrows.AddPointer(thing, arrows.RegularArrow, true, true, true, 0.06f, false, true);
        play.Run(0.1f);
        const Bounds time = pod->FindChild("Time")->Get<WorldText>()->WorldBounds();
        const Ref<Object> look = arrows.pointers.Find(thing)->PointerZesp->FindChild("Look");
        EXPECT_TRUE(look->Active());
        // The text has its bounds in world units. Two opposite corners are turned into pixels and
        // make the rectangle that the arrow must not touch. It must do so by moving, as the check
        // before demands that it is shown.
        EXPECT_FALSE(look->Get<RectTransform>()->WorldRect().Overlaps(Rect::FromCorners(camera.WorldToScreen(time.Min()).XY(), camera.WorldToScreen(time.Max()).XY()))) << way.x;
        arrows.RemovePointer(thing);
    }
}

// Over what lies on the floor, below what hangs under the ceiling: never beyond a wall.
TEST(Arrows, AboardStandInTheRoomOfTheThing) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(1);
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    const Ref<Room> stores = rooms.GetByRodzaj(ShipRooms::RodzajCzesciStatku::Magazyn)->Get<Room>();
    PointerManager& arrows = *PointerManager::instance;
    // Half a unit above the floor and 5.2 above it: from the one the arrow has to go up, from the
    // other down, to remain in the room.
    for (float height : {0.5f, 5.2f}) {
        const Ref<Object> thing = Object::Create("Thing");
        thing->SetPosition({stores->GetBounds().center.x, stores->GetBounds().Min().y + height, 0});
        arrows.AddPointer(thing, arrows.RegularArrow, true, true, true, 0.06f, false, true);
        play.Run(0.1f);
        const Ref<Object> look = arrows.pointers.Find(thing)->PointerZesp->FindChild("Look");
        // An arrow that is switched off could have any position left over, and the room found
        // there would mean nothing.
        ASSERT_TRUE(look->Active());
        // The middle of the arrow is turned back into a world point, and the room at that point
        // has to be the very one the thing is in.
        EXPECT_EQ(rooms.RoomAt(MyFunction::Shared()->WorldCamera()->ScreenToPlane(look->Get<RectTransform>()->WorldCenter().XY(), 0).XY()), stores) << height;
        arrows.RemovePointer(thing);
    }
}

// Also where the captain comes from the other side.
TEST(Arrows, AtASleeperStandInsideTheHull) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    const Bounds last = rooms.GetByRodzaj(ShipRooms::RodzajCzesciStatku::ShipExit)->Get<Room>()->GetBounds();
    // Two units from the outer wall there is little space on that side, so an arrow that went to
    // the left could end up outside the ship.
    const Ref<Object> pod = Copy(Templates::Find("Machines/Pod"), {last.Min().x + 2, last.Min().y, 0});
    StatekPaliwo::instance->PobierzCalePaliwo();   // or he would board the lander
    Captain()->Get<Body>()->SetPosition(last.Min().XY() + Vector2(12, 1.5f));
    // The target is the pod's own shelf object and not the pod itself.
    const Ref<Object> sleeper = pod->Get<KomoraHibernacyjna>()->InputPulki->object;
    PointerManager& arrows = *PointerManager::instance;
    arrows.AddPointer(sleeper, arrows.RegularArrow, true, true, true, 0.06f, false, true);
    play.Run(1.5f);
    play.Picture("arrow-at-a-sleeper");
    const Ref<Object> look = arrows.pointers.Find(sleeper)->PointerZesp->FindChild("Look");
    EXPECT_TRUE(look->Active());
    // Any room will do here. No room at that point means that the arrow lies outside the hull.
    EXPECT_TRUE(rooms.RoomAt(MyFunction::Shared()->WorldCamera()->ScreenToPlane(look->Get<RectTransform>()->WorldCenter().XY(), 0).XY()));
}

// From wherever he comes with fuel: in each zone it stands over the tank that takes it.
TEST(Arrows, ToTheTankPointDownAtIt) {
    for (int zone : {1, 2}) {
        SCOPED_TRACE(zone);
        // A new game for each zone, so that neither fuel nor arrows are left from the one before.
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        DataCr::instance->InstDataKlas->Level = zone;
        // The tank is emptied and he gets fuel into his hands at the boiler. From this the game
        // has to set the arrow by itself, as no pointer is added here.
        StatekPaliwo::instance->PobierzCalePaliwo();
        const Ref<Object> funnel = StatekPaliwo::instance->InputPulki->object;
        Captain()->Get<Body>()->SetPosition(StatekPaliwo::Boilers().front()->InpuShelf()->object->Position().XY() + Vector2(0, 1));
        Captain()->Get<ToCoNiose>()->TakeZasoby(0, Zasoby::Fuel);
        const auto pointsDown = [&] {
            const Vector2 tank = Camera::Main()->WorldToScreen(funnel->Position()).XY();
            // Which target the game has chosen is not known to the test, so it looks through them
            // all for one that stands right.
            for (const auto& [target, pointer] : PointerManager::instance->pointers) {
                const Ref<Object> look = pointer.PointerZesp->FindChild("Look");
                if (!look || !look->Active()) continue;
                const Vector2 at = look->Get<RectTransform>()->WorldCenter().XY();
                // With the tank at pixel (400, 300) an arrow at (405, 360) counts, while one at
                // (415, 360) is too far aside and one at (405, 280) is below it.
                if (std::abs(at.x - tank.x) < 10 && at.y > tank.y) return true;
            }
            return false;
        };
        EXPECT_TRUE(play.RunUntil(pointsDown, 10));
        play.Picture("arrow-to-the-tank-" + std::to_string(zone));
    }
}

// The target is put in the world right behind the middle of the stick, so its mark is drawn where
// the stick rests. The stick then has to fade to less than half of what it was, from 0.8 to below
// 0.4 for instance. Its opacity is read before the pointer is added, or the fading could have
// begun.
TEST(Arrows, MarksShineThroughTheRestingStick) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<OpacityGroup> stick = play.FindA<ImprovedVirtualJoystick>()->background->object->Get<OpacityGroup>();
    const Ref<Object> ore = Object::Create("Ore");
    ore->SetPosition(Camera::Main()->ScreenToPlane(stick->object->Get<RectTransform>()->WorldCenter().XY(), 0));
    const float before = stick->Alpha();
    PointerManager::instance->AddPointer(ore, PointerManager::instance->Celowniczek, true, true, true, 0.04f, false, false);
    play.Run(0.5f);
    EXPECT_LT(stick->Alpha(), before / 2);
}

// Two things side by side: the newer one has the arrow, until it is gone.
TEST(Arrows, DoNotLieOverEachOther) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PointerManager& arrows = *PointerManager::instance;
    Ref<Object> things[2];
    for (int i = 0; i < 2; ++i) {
        things[i] = Object::Create("Thing");
        // Half a unit apart, their arrows would lie on top of each other. The second was added
        // later and is the one that stays.
        things[i]->SetPosition(Captain()->Position() + Vector3(-4, -0.5f * static_cast<float>(i)));
        arrows.AddPointer(things[i], arrows.RegularArrow, true, true, true, 0.04f, false, false);
    }
    auto shown = [&](int i) { return arrows.pointers.Find(things[i])->PointerZesp->ActiveSelf(); };
    play.Frame();
    EXPECT_FALSE(shown(0));
    EXPECT_TRUE(shown(1));
    arrows.RemovePointer(things[1]);
    // The hidden arrow has kept its pointer and comes back by itself, without being added again,
    // but it takes a frame.
    play.Frame();
    EXPECT_TRUE(shown(0));
}

// The shuttle and what he looks for may lie the same way, one far behind the other.
TEST(Arrows, OneLeadsWhereTwoWaysAreTheSame) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    PointerManager& arrows = *PointerManager::instance;
    Ref<Object> things[3];
    for (int i = 0; i < 3; ++i) {
        things[i] = Object::Create("Thing");
        // The things lie 40 and 70 units to the right and 60 to the left. The two on the right
        // share one way, while the third has its own and must not be affected.
        things[i]->SetPosition(Captain()->Position() + Vector3(i == 2 ? -60.0f : 40.0f + 30 * static_cast<float>(i), 0));
        arrows.AddPointer(things[i], i == 0 ? arrows.ShipArrow : arrows.RegularArrow, true, true, false, 0.06f, false, false);
    }
    play.Frame();
    auto shown = [&](int i) { return arrows.pointers.Find(things[i])->PointerZesp->ActiveSelf(); };
    // The shuttle's arrow gives way, although the shuttle is the nearer of the two.
    EXPECT_FALSE(shown(0));
    EXPECT_TRUE(shown(1) && shown(2));
    // Adding a target again gives it another kind of arrow. The shuttle is added last this time,
    // so being the newer one is not what lets the enemy win.
    arrows.AddPointer(things[1], arrows.EnemyArrow, true, true, false, 0.04f, false, false);
    arrows.AddPointer(things[0], arrows.ShipArrow, true, true, false, 0.06f, false, false);
    play.Frame();
    EXPECT_TRUE(shown(1)) << "an enemy";
    EXPECT_FALSE(shown(0));
}

// The many marks on a ship beyond the edge of the screen: one arrow leads there.
TEST(Arrows, LeadToAllMarksTogether) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector2 far = MyFunction::Shared()->WorldCamera()->object->Position().XY() + Vector2(0, 100);
    PointerManager& arrows = *PointerManager::instance;
    std::vector<Ref<Object>> things;
    // Three marks within six units of each other and 100 units above the middle of the view, so
    // from here they all lie in nearly the same direction.
    for (float x : {-4.0f, -1.0f, 2.0f}) {
        things.push_back(Object::Create("Core"));
        things.back()->SetPosition(far + Vector2(x, 0));
        arrows.AddPointer(things.back(), arrows.Celowniczek, false, true, true, 0.04f, false, false);
    }
    play.Frame();
    // Exactly one has to be left, and it does not matter which: none would show no way, and two
    // would lie over each other.
    EXPECT_EQ(std::ranges::count_if(things, [&](const Ref<Object>& one) { return arrows.pointers.Find(one)->PointerZesp->ActiveSelf(); }), 1);
}
