/*
 * Runs the cheat panel and the trailer camera lock against loaded scenes and checks the resulting
 * game state. The first two tests wait for the main menu and then enter a game before pressing
 * anything, since the cheats act on that running game. Results are read from the player data, the
 * loaded scenes and the number of heroes found.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/devtools/cheats/TrailerCameraProjection.h"
#include "game/devtools/cheats/UI_Setings.h"
#include "game/flow/GameMenager.h"
#include "game/save/DataCr.h"
#include "tests/support/Way.h"

// An ordinary game begins below the panel; what it gives arrives.
TEST(Cheats, ChangeTheGameBelowThem) {
    Play play("Cheats");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MainMenu_Parallax"); }, 20));
    StartLaterGame();
    // The instance is part of the condition because it is dereferenced below.
    ASSERT_TRUE(play.RunUntil([] { return DataCr::instance && Scenes::IsLoaded("MyShip"); }, 20));
    play.Picture("cheats");
    const Ref<UI_Setings> cheats = play.FindA<UI_Setings>();
    // A reference to the live data, so each cheat's change shows without fetching it again.
    PlayerData& data = *DataCr::instance->InstDataKlas;
    data.Level = 1;
    // Level 1 is the floor for this call, whereas the buttons below bring Level down to 0.
    cheats->MinusLevel();
    EXPECT_EQ(data.Level, 1);
    cheats->AddLevel();
    EXPECT_EQ(data.Level, 2);
    EXPECT_EQ(data.OdblokowanyLevel, 2);
    for (const Ref<BtnAddLevOrStage>& one : FindAll<BtnAddLevOrStage>()) {
        // Level enters the loop at 2 and must end at 0, with Stage at 1, however many presses are
        // left over.
        for (int i = 0; i < 4; ++i) one->Minus();
    }
    EXPECT_EQ(data.Level, 0);
    EXPECT_EQ(data.Stage, 1);
}

// A planet after a planet, a party after a party: what was there before goes.
TEST(Cheats, LeadToPlacesFromAnywhere) {
    Play play("Cheats");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MainMenu_Parallax"); }, 20));
    ASSERT_TRUE(BeginAboard(play));
    const Ref<CheatsShow> cheats = play.FindA<CheatsShow>();
    cheats->SendTheParty();   // nobody lands a party aboard
    for (int i = 0; i < 2; ++i) {
        cheats->GoToTheTestPlanet();
        // On the second pass a Planeta is already loaded, so without this run the wait below could
        // be met by the old scene.
        play.Run(0.5f);
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5) && StepOut(play));
        EXPECT_EQ(std::ranges::count(Scenes::Loaded(), "Planeta", &Scene::name), 1);
        EXPECT_EQ(FindAll<UfoControll>(true).size(), 1u);
    }
    for (int i = 0; i < 2; ++i) {
        cheats->SendTheParty();
        play.Run(1);
        // Five after both passes: a second party added to the first would raise the count.
        EXPECT_EQ(FindAll<UfoControll>(true).size(), 5u);
    }
    // The message is evaluated only when the check fails, so an empty log is never indexed.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST(Cheats, HoldTheCameraForFilms) {
    Play play("Weapons");
    const Ref<CameraRig> rig = play.FindA<CameraRig>();
    TrailerCameraProjection::Lock(rig, NAN, 0);
    for (int i = 0; i < 60; ++i) {
        // Enforced before each of the 60 frames, and it must report true for as long as the lock
        // is held.
        EXPECT_TRUE(TrailerCameraProjection::TryEnforceLock(rig));
        play.Frame();
    }
    EXPECT_EQ(Camera::Main()->halfHeight, 20);
    EXPECT_EQ(Camera::Main()->object->Position().z, -40);
    TrailerCameraProjection::Unlock(rig);
    // Once unlocked, the same call reports false.
    EXPECT_FALSE(TrailerCameraProjection::TryEnforceLock(rig));
}
