/*
 * Works the place lab as a developer would, through its fields, keys and status line. Most tests
 * load the lab's own scene through LabPlay; one copies the lab's template into a running game
 * instead. A place is ordered by setting fields and pressing F5 or Page Up, and the next step has
 * to wait until IsReadyForPlanetTest() holds. Results are then read from the shared Place_Manager,
 * DataCr and GameMenager instances, or from the status text.
 */
#include <gtest/gtest.h>

#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/PlanetTutorial.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"
#include "game/save/SavedKeys.h"
#include "game/ship/walls/BoxLife.h"
#include "game/sky/planet/PlanetBackgroundGenerator.h"
#include "tests/support/Way.h"

namespace {

// The scene loads in the base constructor, then `lab` is found, and the constructor's body comes
// last, so it can already wait for the lab.
struct LabPlay : Play {
    LabPlay() : Play("TestowanieMiejsc") {
        EXPECT_TRUE(RunUntil([&] { return lab->IsReadyForPlanetTest(); }, 10)) << lab->status;
    }
    Ref<PlaceDebuggerController> lab = FindA<PlaceDebuggerController>();

    // The place of that seed, the captain in it.
    bool Open(int seed) {
        lab->seed = seed;
        Press(Key::F5);
        // StepOut() is tried only in a place that is ready; when this gives false, the lab's
        // status helps to tell why.
        return RunUntil([&] { return lab->IsReadyForPlanetTest(); }, 30) && StepOut(*this);
    }
};

}

// A seed, F5, and the captain stands there.
TEST(PlaceLab, OpensAnyPlanetByItsSeed) {
    LabPlay play;
    const Ref<PlaceDebuggerController>& lab = play.lab;
    lab->level = 9;
    const float top = static_cast<float>(Screen::height);
    play.Click({280, top - 107});   // the seed's field
    EXPECT_TRUE(Input::Typing());
    play.Press(Key::End);
    play.Type("7");
    // The field started with 100, and a 7 typed behind its last digit makes 1007.
    EXPECT_EQ(lab->seed, 1007);
    ASSERT_TRUE(play.Open(4707)) << lab->status;   // an asteroid all of whose ledges lie beside a chasm
    EXPECT_FALSE(Input::Typing());            // the keys are the captain's again
    EXPECT_EQ(Place_Manager::instance->SeedPlanety, 4707);
    EXPECT_EQ(Place_Manager::instance->SeedWygladuPlanety, 4707);   // the same ground each time
    EXPECT_TRUE(lab->backgroundCity && lab->backgroundCity->HasGenerated());
    play.Press(Key::PageUp);   // and the next one
    // Page Up builds without F5. The manager is checked for null before its seed is read, as the
    // wait runs while places change.
    ASSERT_TRUE(play.RunUntil([&] { return Place_Manager::instance && Place_Manager::instance->SeedPlanety == 4708 && lab->IsReadyForPlanetTest(); }, 10)) << lab->status;
    ASSERT_TRUE(StepOut(play));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Put into a game that runs, it plays there, and that game is as it was when the lab goes.
TEST(PlaceLab, JoinsARunningGameAndLeavesItAsItWas) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr& store = *DataCr::instance;
    // Set to false beforehand, so that the end of the test can tell whether the lab left its own
    // value behind.
    store.SaveBool(SavedKeys::LandingTaught, false);
    const Ref<GameMenager> flow = GameMenager::instance;
    const Ref<PlaceDebuggerController> lab = Copy(Templates::Find("Services/PlaceLab"))->Get<PlaceDebuggerController>();
    ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest(); }, 10)) << lab->status;
    // The lab must take the flow that already runs, not put another in its place.
    EXPECT_EQ(GameMenager::instance, flow);
    // Level 5 and stage 1 differ from the game's own 1 and 0, so a value that leaks into the save
    // or stays behind shows up.
    lab->level = 5;
    lab->stage = 1;
    play.Press(Key::F5);
    ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest(); }, 30) && StepOut(play)) << lab->status;
    EXPECT_EQ(store.InstDataKlas->Level, 5);
    EXPECT_FALSE(MissionsManager::instance->CzyTakaMisjaJestDodana(MissionsManager::instance->Tut_NaPlaneciePierwszRaz_.get())) << "he isn't taught again on each planet";
    for (int i = 0; i < 2; ++i) store.SaveZmienne(true);   // as a pause does on the way home
    Shared<PlayerData> saved;
    bool fromBackup;
    Text error;
    // The file is read back from slot 0: it must hold the game's level 1, although the lab plays
    // at 5.
    ASSERT_TRUE(store.LastLocalSaveSucceeded() && SaveSlotService::TryReadPlayerData(SaveSlotService::GetSavePath(0), saved, fromBackup, error));
    EXPECT_EQ(saved->Level, 1);
    play.Run(0.1f);
    // After the saves the lab's level is in memory again, so the place goes on as it was set up.
    EXPECT_EQ(store.InstDataKlas->Level, 5);
    // Removing the lab's object is what gives the game its level, stage and flags back.
    Destroy(lab->object);
    play.Run(0.1f);
    EXPECT_EQ(store.InstDataKlas->Level, 1);
    EXPECT_EQ(store.InstDataKlas->Stage, 0);
    EXPECT_FALSE(store.LoadBool(SavedKeys::LandingTaught) || flow->DebugPlaceMode || flow->JestemNaInnejPlnecie);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Nothing that is typed hangs it, and a place that fails leaves it ready for the next one.
TEST(PlaceLab, SurvivesWhateverItIsAskedFor) {
    LabPlay play;
    const Ref<PlaceDebuggerController>& lab = play.lab;
    // Level and radius stay this extreme for the three kinds of place below; building must still
    // end within 30 seconds.
    lab->level = 2000000000;
    lab->forceRadius = true;
    lab->forcedRadius = 1000000;
    for (auto kind : {PlaceDebuggerController::DebugCategory::Planeta, PlaceDebuggerController::DebugCategory::StrefaMapy, PlaceDebuggerController::DebugCategory::StatekPiracki}) {
        lab->category = kind;
        // The highest int: one step up wraps round to the lowest, -2147483648, and the status has
        // to name that seed.
        lab->seed = 2147483647;
        play.Press(Key::PageUp);   // one beyond the last
        ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest(); }, 30)) << lab->status;
        EXPECT_TRUE(lab->status.ends_with(", seed -2147483648.")) << lab->status;
    }
    // Checked before the failing preset comes; whether that failure is logged is left open.
    EXPECT_TRUE(play.log.empty()) << play.log[0];

    lab->category = PlaceDebuggerController::DebugCategory::Planeta;
    lab->customPlanetPreset = new SO_SetPlanety;   // it has no ground
    play.Press(Key::F5);
    ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest(); }, 30)) << lab->status;
    // Being ready means that the lab takes the next order, not that a place was made. After a
    // failure only the status tells the difference.
    EXPECT_TRUE(lab->status.starts_with("Błąd: ")) << lab->status;
    lab->customPlanetPreset = nullptr;
    EXPECT_TRUE(play.Open(100));
    EXPECT_TRUE(lab->status.starts_with("Miejsce gotowe")) << lab->status;
}

// A wall that the captain's hammer breaks sets off a breach; one that anything else breaks doesn't.
TEST(PlaceLab, BuriesAWreckToDigInto) {
    LabPlay play;
    const Ref<PlaceDebuggerController>& lab = play.lab;
    lab->spawnPirateWreck = true;
    ASSERT_TRUE(play.Open(4707)) << lab->status;
    const Ref<DungeonCrator> wreck = lab->spawnedDebugWreck;
    ASSERT_TRUE(wreck);
    // The signed turn from 0, so a wreck at 330 degrees counts as -30 and may lean to either side.
    const float tilt = DeltaAngle(0, wreck->object->Angle());
    EXPECT_GE(std::fabs(tilt), 30);
    EXPECT_LT(std::fabs(tilt), 45);
    EXPECT_GT(lab->carvedWreckCells, 0);
    EXPECT_EQ(Place_Manager::instance->generatorPlanety->WygenerowanyTypPlanety, SO_SetPlanety::TypPlanety::LandscapeGory);
    const std::vector<Ref<BoxLife>> walls = wreck->object->GetAllBelow<BoxLife>(true);
    EXPECT_EQ(static_cast<int>(walls.size()), lab->mineableWreckWalls);
    // Counts afresh at each call, so a wait can poll it.
    const auto broken = [&] { return std::ranges::count_if(walls, [](const Ref<BoxLife>& wall) { return wall->IsDestroyed(); }); };
    DamageInfo shot(Object::Create("Shot"), 5, 0, {1, 0}, 0, DamageType::Pocisk);
    walls.front()->TakeDamage(shot);
    play.Run(1);
    // A full second later still only the wall that was shot is broken: a projectile starts no
    // breach.
    EXPECT_EQ(broken(), 1);
    // The highest wall still standing. Broken ones count as minus infinity, so the one just shot
    // can't be picked.
    const Ref<BoxLife>& roof = *std::ranges::max_element(walls, {}, [](const Ref<BoxLife>& wall) { return wall->IsDestroyed() ? -Infinity : wall->Middle().y; });
    const Vector2 above = roof->Middle() + Vector2(0, 1.5f);
    play.Hold(Key::S);
    play.Hold(Key::LeftCtrl);
    // The condition also acts: at each check it puts him back above the roof, where he hammers
    // downwards. The shot broke one wall and the hammer's first makes two, so more than two means
    // that others followed.
    EXPECT_TRUE(play.RunUntil([&] {
        MyFunction::Shared()->Player->Get<Body>()->SetPosition(above);   // or he slides off
        return broken() > 2;
    }, 10)) << lab->status;
    play.Release(Key::LeftCtrl);
    play.Release(Key::S);

    lab->spawnPirateWreck = false;
    ASSERT_TRUE(play.Open(4708)) << lab->status;
    // A Ref turns false once its object is destroyed, so the old wreck went with its place.
    EXPECT_FALSE(wreck);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Company and weapons belong to the place they were called into: they need one to exist, and the
// companion goes when the next is opened.
TEST(PlaceLab, SendsTheCaptainCompanyAndWeapons) {
    LabPlay play;
    const Ref<PlaceDebuggerController>& lab = play.lab;
    // The lab is ready here but has made no place yet, so key 0 gets a refusal.
    play.Press(Key::Digit0);
    EXPECT_TRUE(lab->status.starts_with("Najpierw wygeneruj miejsce")) << lab->status;
    ASSERT_TRUE(play.Open(100)) << lab->status;
    const size_t crew = DataCr::instance->InstDataKlas->DictMyZaloganci.size();
    play.Press(Key::Digit0);
    play.Press(Key::Digit0);
    EXPECT_TRUE(lab->status.ends_with(" [test 2]. Klawisz 0 dodaje kolejnego.")) << lab->status;
    // Cuts the companion's name out of the status, from behind the first ": " up to and including
    // "]". From "Xyz: Ola [test 2]." that takes 16 - 3 - 1 = 12 characters from position 5, "Ola
    // [test 2]".
    const Ref<Object> second = play.Find(lab->status.substr(lab->status.find(": ") + 2, lab->status.find("]") - lab->status.find(": ") - 1));
    EXPECT_TRUE(second);
    EXPECT_EQ(DataCr::instance->InstDataKlas->DictMyZaloganci.size(), crew);   // nobody joins for good
    play.Press(Key::Minus);
    EXPECT_TRUE(lab->status.starts_with("Zespawnowano latające bronie/power-upy: 5.")) << lab->status;
    // Time for the weapons to fly, so that complaints of theirs reach the log.
    play.Run(4);
    ASSERT_TRUE(play.Open(101)) << lab->status;
    EXPECT_FALSE(second);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}
