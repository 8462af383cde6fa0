#include <gtest/gtest.h>

#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/Life.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/items/perks/Perks_Ikon.h"
#include "game/items/perks/Perks_Window.h"
#include "game/save/MyFunction.h"
#include "game/save/SavedKeys.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Who leaves a planet takes a perk along to the next one; behind the last place none is offered.
TEST(Perks, AreChosenWhereTheTripGoesOn) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    MojaPlaneta::instance->NaWejscieDoTeleportExit();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 3));
    play.Run(1.5f);
    EXPECT_TRUE(Scenes::IsLoaded("Planeta")) << "the lander waits";
    play.Picture("perk-choice");
    play.Press(Key::Enter);
    ASSERT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("Planeta") && Scenes::IsLoaded("UI_Space"); }, 8));
    EXPECT_EQ(Time::Scale(), 1);
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 12));
    play.Run(1);
    EXPECT_EQ(perks.Used_perks_List.size(), 1u) << "it holds at the next place";
    MojaPlaneta::instance->NaWejscieDoTeleportExit();
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 8));
    EXPECT_FALSE(play.IsOpen("Perk_UI"));
}

// On an upright phone what a perk does stands beside its card, and is as much a part of it.
TEST(Perks, AreTakenByTheirDescriptionToo) {
    Play play("", {.width = 720, .height = 1560, .phone = true});
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    Scenes::Load("Perk_UI", LoadMode::OnTop);
    play.Run(1.5f);
    const Ref<Perk> offered = play.Find("Perk choice/Panel/Card 2")->Get<Perks_Ikon>()->perk;
    play.Tap(Device::PlaceOf(*play.Find("Perk choice/Panel/Card 2/Effect")) + Vector2(60, 110));
    play.Run(1);
    const PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    ASSERT_EQ(perks.Used_perks_List.size(), 1u);
    EXPECT_EQ(perks.Used_perks_List[0], offered);
}

// A trip may begin behind a place that is taken already. What he wins on it is for the one after it.
TEST(Perks, WonBeforeATripHoldWhereverItBegins) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    DataCr& store = *DataCr::instance;
    store.SaveInt(SavedKeys::LastZone, store.InstDataKlas->Level);
    store.SaveInt(SavedKeys::LastSector, 1);
    perks.DodajPerkiZdobytePozaGra("Perks/Shield");
    ASSERT_TRUE(GoToAPlanet(play));
    ASSERT_EQ(store.InstDataKlas->Stage, 1);
    EXPECT_EQ(perks.Tarcza, 1);
    perks.DodajPerkiZdobytePozaGra("Perks/FireRate");
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    EXPECT_EQ(perks.Tarcza, 0) << "the trip is over";
    ASSERT_EQ(perks.GetPerkiNaStart().size(), 1u);
    EXPECT_EQ(perks.GetPerkiNaStart()[0]->name, "Perks/FireRate");
}

TEST(Perks, AFlyingHeartIsThereForWhoNeedsIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<Life> life = captain->Get<Life>();
    life->LifeT = life->Full();
    const Ref<Object> heart = Copy(Templates::Find("Perks/FlyingHeart"), captain->Position() + Vector3(3, 2, 0));
    play.Run(3);
    ASSERT_TRUE(heart && heart->Active());
    life->LifeT = 5;
    EXPECT_TRUE(play.RunUntil([&] { return life->LifeT == 8; }, 20));
    EXPECT_FALSE(heart && heart->Active());
}
