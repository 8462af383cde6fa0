/*
 * Checks that a second reset manager is gone after a frame and that a reset destroys even kept
 * objects but spares the manager itself.
 */
#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "game/flow/startup/GameResetManager.h"
#include "tests/support/Play.h"

TEST(GameResetManager, OnlyItSurvives) {
    Play play;
    Ref<Object> kept = Object::Create("Kept"), house = Object::Create("House"), neighbour = Object::Create("Neighbour", house);
    Scenes::Keep(kept);
    Ref<GameResetManager> manager = Object::Create("Reset", house)->Add<GameResetManager>();
    Ref<GameResetManager> second = Object::Create("Second")->Add<GameResetManager>();
    play.Frame();
    EXPECT_FALSE(second);
    manager->ResetGame();
    // Nothing dies within the call; the two frames below carry it out.
    EXPECT_TRUE(kept);
    play.Frame();
    play.Frame();
    EXPECT_FALSE(kept || neighbour);
    EXPECT_TRUE(manager);
    EXPECT_EQ(GameResetManager::Instance(), manager);
}
