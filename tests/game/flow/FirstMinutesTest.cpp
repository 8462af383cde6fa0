/*
 * Plays the first trip three times, by mouse, gamepad and touch: from the title aboard, down to a
 * planet, and home from the next one. Saved prepares a data folder in an earlier game, and
 * FirstMinutes then starts on that folder. PlayThem is the script, and one script serves all three
 * devices because it acts through Hands. Dig, Fly and Fight read positions anew as they go instead
 * of replaying fixed timings, and each has a limit, so a captain who is stuck can't hold the test
 * forever.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/planet/grid/GridManager.h"
#include "game/save/SavedKeys.h"
#include "tests/support/Hands.h"
#include "tests/support/Way.h"

namespace {

// A game behind its opening, and whoever plays it from the title on.
struct FirstMinutes : Hands {
    FirstMinutes(std::string name, With with, const Engine::Options& options) : Hands(with, options), name(std::move(name)) {}

    // The earlier game ends with this function, so only what it has put into the folder reaches
    // the next one.
    static Engine::Options Saved(const OwnFolder& folder, int width, int height, bool phone) {
        Engine::Options options;
        options.dataFolder = folder.path;
        Play before("", options);
        EXPECT_TRUE(BeginAboard(before));
        DataCr::instance->InstDataKlas->SeedSwiata = 1;
        DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
        before.Run(2);
        // Set after the earlier game was built from these options, so size and phone matter only
        // to the game that is played.
        options.width = width;
        options.height = height;
        options.phone = phone;
        return options;
    }

    // Counts first, then names: the third call of the mouse run gives "first-mouse-03-map". The
    // zero keeps the pictures in order when sorted by name.
    void Look(const std::string& what) { ++step, Picture("first-" + name + "-" + (step < 10 ? "0" : "") + std::to_string(step) + "-" + what); }
    // Lets go of the stick even when the place isn't reached; the failure is noted and the script
    // goes on.
    void SteerUntil(Vector2 way, const std::function<bool()>& there, float mostSeconds) {
        Steer(way);
        EXPECT_TRUE(RunUntil(there, mostSeconds)) << name << " " << step;
        Steer({});
    }

    // Down through the ground; where that is too hard, beside it.
    bool Dig() {
        auto cells = [] { return Place_Manager::instance->generatorPlanety->TmapContrZiemia->GridCellsDict.size(); };
        const size_t before = cells();
        // Asking also shoots: each call aims anew at two units below him, as he sinks while he
        // digs. Two cells fewer than at the start count as dug.
        auto dug = [&] {
            Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() - Vector3(0, 2)).XY(), {0, -1});
            return cells() + 2 <= before;
        };
        for (int i = 0; i < 8 && !dug(); ++i) {
            Steer({0, -1});
            if (RunUntil(dug, 2.5f)) break;
            Steer({0, 1});                              // out of the hole
            Run(0.5f);
            // Right for 0.4 s, left for 0.8, right for 1.2: he ends up on alternate sides of where
            // he began.
            Steer({i % 2 == 0 ? 1.0f : -1.0f, 0.2f});   // farther to either side each time
            Run(0.4f * static_cast<float>(i + 1));
        }
        Steer({});
        // Asked before the trigger is released, because asking fires again.
        const bool deeper = dug();
        Fire(false);
        Run(0.5f);
        Look("dug");
        return deeper;
    }

    // Up into the open, over to a place, and down to it.
    bool Fly(const std::function<Vector3()>& place, const std::function<bool()>& there) {
        const float top = MyFunction::Shared()->StatekPlayer->Position().y + 6;   // the lander would take him in
        for (int i = 0; i < 12 && !there() && Captain()->Position().y < top; ++i) {
            const float before = Captain()->Position().y;
            Steer({0, 1});
            RunUntil([&] { return there() || Captain()->Position().y > top; }, 1);
            // More than one unit gained in this second means that the way up is free; otherwise he
            // slips aside, a little longer each time.
            if (Captain()->Position().y > before + 1) continue;
            Steer({i % 2 == 0 ? 1.0f : -1.0f, 0});      // something hangs over him
            Run(0.2f * static_cast<float>(i + 1));
        }
        // At most 240 steps of 0.05 s, so 12 s, to come within half a unit sideways. Below the top
        // he also pushes upwards, so as not to sink on the way.
        for (int i = 0; i < 240 && !there() && std::fabs(place().x - Captain()->Position().x) > 0.5f; ++i) {
            Steer({Sign(place().x - Captain()->Position().x), Captain()->Position().y < top ? 0.6f : 0});
            Run(0.05f);
        }
        Steer({0, -0.6f});
        RunUntil([&] { return there() || Captain()->Position().y < place().y; }, 8);
        Steer({});
        return RunUntil(there, 4);   // the lander takes in who stays, and may just be on its way to him
    }

    // The nearest one, for five seconds.
    void Fight() {
        Ref<Object> enemy;
        for (const Ref<Object>& one : MyFunction::Shared()->EnemyList) {
            if (one && one->Active() && (!enemy || Distance(one->Position(), Captain()->Position()) < Distance(enemy->Position(), Captain()->Position()))) enemy = one;
        }
        if (!enemy) return;
        // The enemy may die during the flight. Then the place becomes his own position and the
        // second function says he has arrived, so an empty Ref is never followed.
        Fly([&] { return enemy ? enemy->Position() : Captain()->Position(); }, [&] { return !enemy || !enemy->Active() || Distance(enemy->Position(), Captain()->Position()) < 5; });
        Look("fight");
        for (int i = 0; i < 50 && enemy && enemy->Active(); ++i) {
            Fire(true, Camera::Main()->WorldToScreen(enemy->Position()).XY(), (enemy->Position() - Captain()->Position()).XY().Normalized());
            Run(0.1f);
        }
        Fire(false);
    }

    // From the title aboard, to a planet, and home from the next one.
    void PlayThem() {
        Look("title");
        Use("Button_NEW_GAME");
        Use("Slot_01");
        if (with == With::Finger) {
            Run(2);
            Use("WindowTwoBtn_UI/Panel/Buttons/Right");
        }
        // A failed ASSERT leaves PlayThem here, as nothing after it could work without the scene.
        ASSERT_TRUE(RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 8));
        Run(2);
        Look("aboard");
        SteerUntil({-1, 0}, [&] { return Captain()->Position().x < 1.3f; }, 12);
        SteerUntil({0, -1}, [&] { return Captain()->Position().y < -4; }, 5);
        const float door = Hangar::instance->MojStatek->BtnEnter->Position().x;
        SteerUntil({-1, 0}, [&] { return Captain()->Position().x < door + 0.5f; }, 5);
        ASSERT_TRUE(RunUntil([] { return UI_Space::instance.Alive(); }, 5));
        Run(1.5f);
        Look("map");
        Use("Screen/Safe/Fly");
        ASSERT_TRUE(RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
        ASSERT_TRUE(StepOut(*this));
        Look("landed");
        Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;   // he fights badly, which is no matter here
        // Remembered now, while the lander still stands below the gate; the way up later steers
        // back to this x.
        const float gate = MyFunction::Shared()->StatekPlayer->Position().x;

        const bool dug = Dig();
        EXPECT_TRUE(RunUntil([] { return !MyFunction::Shared()->EnemyList.empty(); }, 10));
        constexpr float Home = 40;   // s of air that he keeps for the way back
        for (int i = 0; i < 3 && FindAny<UI_Tlen_Pasek>()->ObecnyCzas > Home; ++i) Fight();
        // Digs again only if the first attempt failed.
        EXPECT_TRUE(dug || Dig());   // once he may have stood on hard ground
        const Ref<Object> lander = MyFunction::Shared()->StatekPlayer;
        const auto board = [&] { return Fly([&] { return lander->Position(); }, [&] { return lander->Get<Statek>()->PlayerIsOnShip; }); };
        bool aboard = board();
        for (int i = 0; i < 3 && !aboard; ++i) {   // it takes nobody in while an enemy sees him
            Fight();
            aboard = board();
        }
        EXPECT_TRUE(aboard);
        Run(1);
        for (int i = 0; i < 200 && !IsOpen("Perk_UI"); ++i) {   // up, to the gate through which he came
            // Full tilt from three units away, less when nearer: 1.5 units off gives 0.5, so the
            // lander doesn't swing past the gate.
            Steer({Clamp((gate - lander->Position().x) / 3, -1.0f, 1.0f), 1});
            Run(0.05f);
        }
        Steer({});
        Run(1);
        Look("perks");
        Use("Perk choice/Panel/Card 1");
        // Waits for the old planet to go before waiting for the next. Both have the same scene
        // name, so the second wait alone would end at once.
        EXPECT_TRUE(RunUntil([&] { return !Scenes::IsLoaded("Planeta"); }, 8));
        ASSERT_TRUE(RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 12));
        ASSERT_TRUE(StepOut(*this));
        Look("next-planet");

        if (with == With::Gamepad) Press(*pad, PadButton::Start);
        else if (with == With::Finger) Use("Canvas_Game/Safe/Pause");
        else Press(Key::Escape);
        Run(0.7f);
        Use("Pause/Panel/Buttons/Home");
        Use("WindowTwoBtn_UI/Panel/Buttons/Right");
        EXPECT_TRUE(RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 15));
        Run(2);
        Look("home");
        EXPECT_TRUE(log.empty()) << log[0];
    }

    std::string name;
    int step = 0;
};

}

TEST(FirstMinutes, ByMouseAndKeys) {
    // Declared first, so the folder outlives the game that is played in it.
    OwnFolder folder;
    FirstMinutes("mouse", With::Mouse, FirstMinutes::Saved(folder, 1600, 900, false)).PlayThem();
}

TEST(FirstMinutes, ByGamepadAlone) {
    OwnFolder folder;
    FirstMinutes("gamepad", With::Gamepad, FirstMinutes::Saved(folder, 1600, 900, false)).PlayThem();
}

TEST(FirstMinutes, ByTouch) {
    OwnFolder folder;
    FirstMinutes("touch", With::Finger, FirstMinutes::Saved(folder, 1560, 720, true)).PlayThem();
}
