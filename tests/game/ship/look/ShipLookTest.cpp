/*
 * Puts room templates or bare objects into a fresh Play, changes them through their own methods
 * and reads back what would be seen: active blocks, colours, widths, scales. What changes over
 * time is read after play.Run has moved the frames on. Turning walls on or off, ending an alarm
 * and tearing off rooms are read straight away, so they must take effect within the call.
 */
#include <gtest/gtest.h>

#include "engine/render/Lighting.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/interiors/Room.h"
#include "game/planet/shop/ZestawKolorow.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/look/IntroRoomBreakup.h"
#include "game/ship/look/MyShip_Lights.h"
#include "game/ship/look/ShipFloorShadow.h"
#include "game/ship/look/SkalaWzrostuSkala.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"
#include "tests/support/Play.h"

// The kind is the template's name below "Ship/". Without a ship the copy gets a null parent.
static Ref<Room> Put(const char* kind, float x, float y, const Ref<Object>& ship = nullptr) {
    return Copy(Templates::Find(std::string("Ship/") + kind), {x, y, 0}, {}, ship)->Get<Room>();
}

// --- Walls

TEST(WallBlocks, StepAsideForOpeningsAndKeepTheirNumbers) {
    Play play;
    Ref<Room> room = Put("Sypialnia", 0, 0);
    // Fetched once, before an opening is made, so the same eight blocks are asked again after some
    // have been switched off.
    std::vector<Ref<BoxLife>> walls = room->ScianyFront->object->GetAllBelow<BoxLife>(true);
    ASSERT_EQ(walls.size(), 8u);
    auto solid = [&](float x, float y) {   // is there a wall block at this cell?
        // An inactive block doesn't count. The places asked for are middles of cells 1.5 wide:
        // 0.75 is the first, 2.25 the second, 5.25 the fourth.
        return std::any_of(walls.begin(), walls.end(), [&](const Ref<BoxLife>& one) { return one->object->Active() && Distance(one->object->Position(), Vector3(x, y, 0)) < 0.1f; });
    };
    room->WylaczSciane(room->ConnectionPoints[0]);   // to the left
    // The opening takes the two lowest cells of the left column. The fourth cell of that column
    // and the wall on the right must stay.
    EXPECT_FALSE(solid(0.75f, 0.75f) || solid(0.75f, 2.25f));
    EXPECT_TRUE(solid(0.75f, 5.25f) && solid(6.75f, 0.75f));
    room->WlaczSciane(room->ConnectionPoints[0]);
    EXPECT_TRUE(solid(0.75f, 0.75f) && solid(0.75f, 2.25f));
    // One that broke takes its tile itself, and stays to be repaired.
    walls[0]->WylaczTakJakbyBylZabity();
    EXPECT_TRUE(walls[0]->object->Active());
    // A copy of a room that stands has no second set.
    EXPECT_EQ(Copy(room->object)->GetAllBelow<BoxLife>(true).size(), room->object->GetAllBelow<BoxLife>(true).size());
}

// --- Light

TEST(MyShip_Lights, ColoursTheHullsLightsInTurn) {
    Play play("Rooms");
    Ref<MyShip_Lights> lights = Object::Create("Lights")->Add<MyShip_Lights>();
    lights->SO_Statku = Assets::Find<ShipRooms>("Ship/Rooms");
    lights->LightSprajt_Normalny = Assets::Find<ZestawKolorow>("ShipLights/Normal");
    lights->LightSprajt_Fioletowy = Assets::Find<ZestawKolorow>("ShipLights/Violet");
    std::vector<Ref<LightSprite>> hull;
    for (int i = 0; i < 3; ++i) hull.push_back(Object::Create("Light")->Add<LightSprite>());
    lights->SO_Statku->LightSprajtStatku = hull;
    const auto& violet = lights->LightSprajt_Fioletowy->ZestawyKolorow;

    // The ship's list still holds three entries, the first of them dead. Were colours dealt by
    // index, hull[1] would get Kolor[1] instead of Kolor[0].
    DestroyNow(hull[0]->object);   // its decoration went: it uses up no colour
    lights->SetJakiRodzajOswietlenia(MyShip_Lights::Rodzaj::Fioletowe);
    EXPECT_EQ(hull[1]->color, violet[0].Kolor[0]);
    EXPECT_EQ(hull[2]->color, violet[0].Kolor[1]);
    play.Run(1.2f);
    // The first set of colours goes to the hull's lights, while the darkness takes the first
    // colour of the second set.
    EXPECT_NEAR(LightingManager::Darkness().g, violet[1].Kolor[0].g, 0.01f);
    // Changed in the middle of a change, the last one wins.
    lights->SetJakiRodzajOswietlenia(MyShip_Lights::Rodzaj::Normalne);
    // Short enough to break into the running change. If that one went on, the darkness would not
    // end at the violet value.
    play.Run(0.3f);
    lights->SetJakiRodzajOswietlenia(MyShip_Lights::Rodzaj::Fioletowe);
    play.Run(1.2f);
    EXPECT_NEAR(LightingManager::Darkness().g, violet[1].Kolor[0].g, 0.01f);
}

// A broken wall turns the room's alarm lamp red until it is whole again.
TEST(AlarmLamp, BurnsWhileAWallIsBroken) {
    Play play("Rooms");
    Ref<RoomInfo> kitchen = play.Find("Kuchnia")->Get<RoomInfo>();
    Ref<Object> red = kitchen->object->FindChild("Alarm/Red");
    play.Run(0.1f);
    EXPECT_FALSE(red->Active());
    kitchen->WlaczAlarm();
    play.Run(1);
    EXPECT_TRUE(red->Active());
    play.Picture("alarm");
    kitchen->WylaczAlram();
    // Read without a frame in between: the lamp goes out within the call.
    EXPECT_FALSE(red->Active());
}

// --- Shade under floors

static std::vector<float> Bands(const Object& ship) {   // width of each shade that is seen
    std::vector<float> widths;
    Ref<Object> all = ship.FindChild("CieniePodlogStatku");
    // Without the holder the result is empty. The children's order is kept, since whole lists are
    // compared below.
    for (Object* band : all ? all->Children() : std::vector<Object*>()) {
        if (band->Active()) widths.push_back(band->Get<SpriteRenderer>()->size.x);
    }
    return widths;
}

TEST(ShipFloorShadow, FollowsTheRooms) {
    Play play;
    Ref<Object> ship = Object::Create("Ship");
    // Cells are 1.5 wide, so a band of 6 spans four of them.
    ship->Add<Grid>()->cellSize = {1.5f, 1.5f, 0};
    ship->Add<Tilemap>();
    ship->Add<ShipFloorShadow>()->shadowSprite = Sprite::Load("ship/floor-shade");
    Ref<Room> left = Put("Sypialnia", 0, 0, ship), right = Put("Grzadka", 6, 0, ship);
    play.Run(0.1f);
    EXPECT_EQ(Bands(*ship), (std::vector<float>{12, 12}));   // their common floor and ceiling
    right->object->SetPosition({6, -6, 0});                  // now its ceiling lies right of the other one's floor
    play.Run(0.1f);
    // Three heights now have an edge: one room's floor, the line that both rooms share (6 + 6 =
    // 12), and the other one's ceiling.
    EXPECT_EQ(Bands(*ship), (std::vector<float>{6, 12, 6}));
    right->object->SetActive(false);
    play.Run(0.1f);
    EXPECT_EQ(Bands(*ship), (std::vector<float>{6, 6}));
    left->Podloga->SetTile({1, -1}, nullptr);                // a hole
    play.Run(0.1f);
    // The missing second cell splits the floor's 6 into 1.5 on its left and 3 on its right. The
    // ceiling keeps its 6.
    EXPECT_EQ(Bands(*ship), (std::vector<float>{1.5f, 3, 6}));
}

// --- Torn off

TEST(IntroRoomBreakup, LetsPicturesDriftAndBringsTheRoomsBack) {
    Play play;
    std::vector<Ref<RoomInfo>> pods;
    for (int i = 0; i < 5; ++i) pods.push_back(Put("KomoraHibernacji", -6.0f * static_cast<float>(i), 0)->object->Get<RoomInfo>());
    // A torn-off room stays where it is with its own sprite forced off, while a picture drifts in
    // its stead.
    auto seen = [](const Ref<RoomInfo>& room) { return !room->object->FindChild("Pod")->Get<SpriteRenderer>()->forceOff; };
    Ref<IntroRoomBreakup> breakup = Object::Create("Breakup")->Add<IntroRoomBreakup>();
    // The pods up to and including the one named here stay whole. The three after it are torn off.
    breakup->Begin(pods, pods[1]);
    EXPECT_TRUE(seen(pods[0]) && seen(pods[1]));
    EXPECT_FALSE(seen(pods[2]) || seen(pods[4]));
    Vector3 middle = pods[4]->object->Position() + Vector3(3, 3, 0);
    play.Run(4);
    play.Picture("torn-off");
    // Counted from 0, this is torn-off pod 2, so its speed is 0.65 + 0.96 = 1.61. Over 3.5 of the
    // four seconds that makes about 5.6 to the left.
    EXPECT_NEAR(breakup->VisualPosition(pods[4], middle).x, middle.x - (0.65f + 0.48f * 2) * 3.5f, 0.1f);
    EXPECT_EQ(breakup->VisualPosition(pods[1], middle), middle);
    // Gives back where the picture had drifted to and shows the room's own sprite again.
    Vector3 place = breakup->Remove(pods[4]);
    EXPECT_LT(place.x, middle.x - 4);
    EXPECT_TRUE(seen(pods[4]));
    breakup->Clear();
    EXPECT_TRUE(seen(pods[2]) && seen(pods[3]));
    play.Run(0.1f);
    EXPECT_EQ(breakup->object->ChildCount(), 0);
}

TEST(SkalaWzrostuSkala, GrowsWhileTheGameStandsStill) {
    Play play;
    Ref<SkalaWzrostuSkala> growth = Object::Create("Plant")->Add<SkalaWzrostuSkala>();
    growth->Target = {growth->object};
    growth->SetAnim(0);
    EXPECT_NEAR(growth->object->LocalScale().x, 0.1f, 0.001f);
    // Game time stops here, so the growth below can only come from real time.
    Time::SetScale(0);
    growth->SetAnim(3);   // long ripe
    play.Run(0.5f);
    // A value far past ripeness ends at full size and doesn't grow beyond it.
    EXPECT_NEAR(growth->object->LocalScale().x, 1, 0.001f);
}
