#include <gtest/gtest.h>

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/input/Controllers.h"
#include "engine/ui/RectTransform.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/items/perks/PerkData.h"
#include "game/places/ArenaWaves.h"
#include "game/places/UI_Space.h"
#include "game/save/MyFunction.h"
#include "game/sound/AudioManager.h"
#include "tests/support/Way.h"

// Over the map into the arena, through its waves, to the treasure.
TEST(Arena, ThreeWavesThenATreasure) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(OpenMap(play));
    UI_Space::instance->GoToArena();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Arena_Na_Planecie"); }, 5));
    play.Run(1);
    Ref<DeathEffectManager> captain = MyFunction::Shared()->Player->Get<DeathEffectManager>();
    captain->Niesmiertelny = true;

    ArenaWaves& arena = *play.FindA<ArenaWaves>();
    Controller& pad = Controllers::Connect("pad", "Pad");
    int sizes[3] = {};
    play.Run(3);
    play.Picture("arena-timer");
    auto tune = [] { return AudioManager::instance->MusicSource->clip->name; };
    for (int wave = 1; wave <= 3; ++wave) {
        if (wave > 1) {   // a perk first
            ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 5));
            play.Run(1);
            play.Picture("perk-choice");
            if (wave == 2) {
                play.Click(play.Find("Perk choice/Panel/Card 2")->Get<RectTransform>()->WorldCenter());
            } else {   // with a gamepad
                play.Press(pad, PadButton::Start);
                play.Run(0.3f);
                EXPECT_FALSE(play.IsOpen("Pause"));
                play.Press(pad, PadButton::Right);
                play.Run(0.3f);
                play.Press(pad, PadButton::A);
            }
            ASSERT_TRUE(play.RunUntil([&] { return !play.IsOpen("Perk_UI"); }, 2));
            EXPECT_EQ(Assets::Find<PerkData>("Captain/Perks")->Used_perks_List.size(), static_cast<size_t>(wave - 1));
        }
        ASSERT_TRUE(play.RunUntil([&] { return arena.Wave() == wave && arena.Alive() > 0; }, 10)) << wave;
        EXPECT_EQ(tune(), "Muzyka/walka");
        if (wave == 2) play.Run(1.5f), play.Picture("arena");
        // Whoever comes out dies at once.
        bool over = play.RunUntil([&] {
            std::vector<Ref<Object>> enemies = MyFunction::Shared()->EnemyList;
            for (const Ref<Object>& enemy : enemies) {
                if (!enemy || !enemy->Active()) continue;
                ++sizes[wave - 1];
                DamageInfo hit(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
                enemy->Get<ITakeDamage>()->TakeDamage(hit);
            }
            return arena.Wave() > wave || play.IsOpen("Perk_UI");
        }, 60);
        ASSERT_TRUE(over) << "wave " << wave;
    }
    EXPECT_GT(sizes[1], sizes[0]);
    EXPECT_GT(sizes[2], sizes[1]);
    play.Run(1);
    EXPECT_TRUE(arena.Won());
    EXPECT_TRUE(play.Find("Chest(Clone)"));
    play.Picture("arena-won");
    play.Run(8);
    EXPECT_EQ(tune(), "Muzyka/planeta");   // calm again
}
