/*
 * Checks how the game teaches a player to dig ore on his first planets, by arrows, messages and a
 * mission. Each test lands on a planet, quiets or removes the enemies where they would disturb it,
 * and then asks PointerManager which pieces of the planet's ore list have a pointer. The first
 * tests follow the lesson itself, which is over when its Done flag is saved; the next ones cover
 * the marks in zones three and four. The last ones move the ore or the captain about to see which
 * pieces are chosen and how long they keep their marks.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/PointerManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/UI_Mision_Menager.h"
#include "game/progress/tutorials/PlanetTutorial.h"
#include "tests/support/Way.h"

// An arrow stands at the lander.
static bool IsSentOff() {
    // A pointer to the lander isn't enough: it has to be one that stays visible while the lander
    // is on the screen.
    const PointerManager::Pointer* way = PointerManager::instance->pointers.Find(MyFunction::Shared()->StatekPlayer);
    return way && way->ShowPointerWhenOnScreen;
}

// On his first planet arrows lead to ore; three of them in the hold, and he knows how it is done.
TEST(PlanetTutorial, LeadsToTheOreOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr& store = *DataCr::instance;
    // The lesson runs only while this flag is unset, so it is cleared before the landing.
    store.SaveBool(Tut_NaPlaneciePierwszRaz::Done, false);
    ASSERT_TRUE(GoToAPlanet(play));
    const MissionsManager& missions = *MissionsManager::instance;
    ASSERT_TRUE(play.RunUntil([&] { return missions.CzyTakaMisjaJestDodana(missions.Tut_NaPlaneciePierwszRaz_.get()); }, 5));
    ASSERT_TRUE(play.RunUntil([] { return UI_Tlen_Pasek::Instance->Counting(); }, 5));
    play.Find("Planet enemies")->SetActive(false);   // it has started the clock
    ASSERT_TRUE(StepOut(play));
    const auto& ore = Place_Manager::instance->generatorPlanety->TmapContrZiemia->ZespRuda;
    // Counts the pieces of ore that have a pointer now. The list is read anew at each call, so it
    // follows what the planet adds or removes.
    const auto shown = [&] { return std::ranges::count_if(ore, [](const Ref<Object>& one) { return PointerManager::instance->IsThisTargetOnTheList(one); }); };
    EXPECT_TRUE(play.RunUntil([&] { return shown() > 0; }, 10));
    play.Run(1);
    play.Picture("tutorial-planet");
    const float air = UI_Tlen_Pasek::Instance->ObecnyCzas;
    play.Run(3);
    // Three seconds of play have to cost three seconds of air, give or take 0.3.
    EXPECT_NEAR(UI_Tlen_Pasek::Instance->ObecnyCzas, air - 3, 0.3f) << "it runs while he learns to dig, too";
    const ToCoCiagnieNaLinie& ropes = *Captain()->Get<ToCoCiagnieNaLinie>();
    Captain()->Get<Body>()->SetPosition(MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(-18, 4));   // where they don't fly into the hold
    Pools::Get("P").Take(Templates::Find("Props/Ore"), Captain()->Position() + Vector3(1, 0.5f));
    EXPECT_FALSE(play.RunUntil([] { return LastTold() == Language::Text("TowsOre"); }, 2)) << "he would go back with one piece";
    // Two more make three on his ropes. Only with the last may he be told to tow them home.
    for (int i = 0; i < 2; ++i) Pools::Get("P").Take(Templates::Find("Props/Ore"), Captain()->Position() + Vector3(1, 0.5f));
    ASSERT_TRUE(play.RunUntil([&] { return ropes.ListaObiektowKtoreNiose.size() == 3; }, 5));
    play.Run(1);
    EXPECT_FALSE(store.LoadBool(Tut_NaPlaneciePierwszRaz::Done)) << "they still hang on his ropes";
    // Puts the ore straight into the hold. Hanging on the ropes it doesn't count yet, as the check
    // above shows.
    for (int i = 0; i < 3; ++i) MenagerMagazynuStatku::instance->Dodanie(Zasoby::Ruda);
    EXPECT_TRUE(play.RunUntil([&] { return store.LoadBool(Tut_NaPlaneciePierwszRaz::Done); }, 20));
    EXPECT_EQ(shown(), 0);
    play.Run(1);
    EXPECT_TRUE(play.RunUntil([] { return IsSentOff() && LastTold() == Language::Text("Tut14"); }, 3));
    EXPECT_TRUE(play.RunUntil([&] { return !missions.CzyTakaMisjaJestDodana(missions.Tut_NaPlaneciePierwszRaz_.get()); }, 12));
}

// Enemies come as soon as he is out.
TEST(PlanetTutorial, TellsHowToDigInAFightToo) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->SaveBool(Tut_NaPlaneciePierwszRaz::Done, false);
    ASSERT_TRUE(GoToAPlanet(play));
    CalmThePlanet(play);
    ASSERT_TRUE(StepOut(play));
    // Has a name so that it lasts until the end of the test; a temporary would be gone before the
    // wait begins.
    const InAFight fight;
    EXPECT_TRUE(play.RunUntil([] { return MagaerKomunikatow::instance->Shown() && LastTold() == Language::Text("Tut13"); }, 8));
}

// He may need longer than his air lasts.
TEST(PlanetTutorial, BeginsAgainOnTheNextPlanet) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->SaveBool(Tut_NaPlaneciePierwszRaz::Done, false);
    ASSERT_TRUE(GoToAPlanet(play));
    const auto taught = [] { return MagaerKomunikatow::instance->Shown() && LastTold() == Language::Text("Tut13"); };
    ASSERT_TRUE(play.RunUntil([] { return UI_Tlen_Pasek::Instance->Counting(); }, 5));
    CalmThePlanet(play);
    ASSERT_TRUE(StepOut(play) && play.RunUntil(taught, 8));
    play.Run(60);
    // This wait has to run out: a minute without digging must not bring the message that follows
    // the ore.
    EXPECT_FALSE(play.RunUntil([] { return LastTold() == Language::Text("Tut14"); }, 8)) << "the ground broke, and he hasn't dug";
    // The way on to the next planet: a perk, the map, and the planet's scene once more. The flag
    // was never saved as done, so the lesson has to start over.
    ASSERT_TRUE(TakePerk(play));
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("UI_Space"); }, 20));
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 20));
    CalmThePlanet(play);
    ASSERT_TRUE(StepOut(play));
    EXPECT_TRUE(play.RunUntil(taught, 8));
}

// There may be no ore in sight where he lands next: some is marked until he has brought enough.
TEST(PlanetTutorial, MarksOreOnTheNextPlanetsToo) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ReachZone(3);
    ASSERT_TRUE(GoToAPlanet(play));
    CalmThePlanet(play);
    ASSERT_TRUE(StepOut(play));
    const auto& ore = Place_Manager::instance->generatorPlanety->TmapContrZiemia->ZespRuda;
    const auto shown = [&] { return std::ranges::count_if(ore, [](const Ref<Object>& one) { return PointerManager::instance->IsThisTargetOnTheList(one); }); };
    Captain()->Get<Body>()->SetPosition(MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(-7, 0));   // the lander takes in who waits there
    EXPECT_TRUE(play.RunUntil([&] { return shown() > 0; }, 3));
    // Loops over a copy, as destroying a piece may change the planet's own list. Only the marked
    // ones go, so that new marks have to be given.
    for (const Ref<Object>& one : std::vector(ore)) {
        if (PointerManager::instance->IsThisTargetOnTheList(one)) Destroy(one);
    }
    play.Run(1.5f);
    EXPECT_GT(shown(), 0) << "the next ones";
    EXPECT_FALSE(IsSentOff());
    // Adds ore to the hold and then lets 1.1 seconds pass, so that the marks have caught up before
    // they are counted.
    const auto bring = [&](int pieces) {
        for (int i = 0; i < pieces; ++i) MenagerMagazynuStatku::instance->Dodanie(Zasoby::Ruda);
        play.Run(1.1f);
        return shown();
    };
    EXPECT_GT(bring(5), 0) << "one is missing";
    // Five and one make six, and with the sixth the last mark goes.
    EXPECT_EQ(bring(1), 0);
    EXPECT_TRUE(play.RunUntil([] { return IsSentOff() && LastTold() == Language::Text("EnoughOre"); }, 10));
}

// He knows by then what ore is for.
TEST(PlanetTutorial, LeavesWhoHasReachedTheFourthZoneToHimself) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ReachZone(4);
    ASSERT_TRUE(GoToAPlanet(play));
    play.Find("Planet enemies")->SetActive(false);
    ASSERT_TRUE(StepOut(play));
    // Six pieces, which were enough to be sent home in zone three. Here they bring neither the
    // arrow nor a mission window.
    for (int i = 0; i < 6; ++i) MenagerMagazynuStatku::instance->Dodanie(Zasoby::Ruda);
    play.Run(3);
    EXPECT_FALSE(IsSentOff());
    EXPECT_TRUE(MissionsManager::instance->UIMisionMenager->OknaMisji.Empty());
}

// The arrow would lead him to rock that his hammer doesn't break.
TEST(PlanetTutorial, LeadsToOreThatHeCanDigTo) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->Get<Body>()->SetPosition(MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(-7, 0));   // the lander takes in who waits there
    const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
    const auto isMarked = [](const Ref<Object>& one) { return PointerManager::instance->IsThisTargetOnTheList(one); };
    std::vector<Ref<Object>> ore = planet.TmapContrZiemia->ZespRuda;
    ASSERT_TRUE(play.RunUntil([&] { return std::ranges::any_of(ore, isMarked); }, 3));
    // Leaves only active ore without a mark. The last of these becomes the one he can reach, and
    // the first stands for the rest, so at least two are needed.
    std::erase_if(ore, [&](const Ref<Object>& one) { return !one->Active() || isMarked(one); });
    ASSERT_GE(ore.size(), 2u);
    ore.back()->SetPosition(Captain()->Position() + Vector3(0, 60));   // far away, with nothing before it
    for (const Ref<Object>& one : std::vector(planet.TmapContrZiemia->ZespRuda)) {
        // Makes the cell of each other piece undiggable. The marked ones are destroyed as well, so
        // that a new choice has to be made under these conditions.
        if (one != ore.back()) planet.GridCellsDictionary.Get(planet.Grid->WorldToCell(one->Position()))->NieMoznaKopac = true;
        if (isMarked(one)) Destroy(one);
    }
    play.Run(1.5f);
    EXPECT_TRUE(isMarked(ore.back()));
    EXPECT_FALSE(isMarked(ore.front()));
}

// An arrow leads to the same piece wherever he turns, and the mark itself shows only where the ore lies.
TEST(PlanetTutorial, MarksDoNotMoveWithHim) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const auto& ore = Place_Manager::instance->generatorPlanety->TmapContrZiemia->ZespRuda;
    MyFunction& board = *MyFunction::Shared();
    const auto marked = [&] {
        std::vector<Ref<Object>> now = ore;
        std::erase_if(now, [](const Ref<Object>& one) { return !PointerManager::instance->IsThisTargetOnTheList(one); });
        return now;
    };
    const Vector3 start = Captain()->Position();
    std::vector<Ref<Object>> before;
    // Each x is measured from where he started, not from the last stop: he is 60, 50, 70 and again
    // 50 to the left.
    for (float x : {-60.0f, -50.0f, -70.0f, -50.0f}) {
        Captain()->Get<Body>()->SetPosition(start.XY() + Vector2(x, 40));   // the sky
        play.Run(1.2f);
        // From the second stop on, the marked pieces have to be the same as at the stop before.
        if (!before.empty()) EXPECT_EQ(marked(), before) << x;
        before = marked();
        EXPECT_EQ(before.size(), 1u);
        const Rect screen = PointerManager::GetViewportRect(false, 0);
        for (const Ref<Object>& one : before) {
            const Ref<Object>& mark = PointerManager::instance->pointers.Find(one)->PointerZesp;
            // Holds both ways: Look is on while the ore is inside the view and off while it is
            // outside.
            EXPECT_EQ(mark->FindChild("Look")->ActiveSelf(), screen.Contains(board.WorldCamera()->WorldToViewport(one->Position()).XY()));
        }
    }
}

// While he walks about, other ore comes into view and some leaves it for a moment.
TEST(PlanetTutorial, KeepsItsMarksWhileHeWalksAbout) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->Get<Body>()->SetPosition(MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(-7, 0));   // the lander takes in who waits there
    play.Run(2);
    std::vector<Ref<Object>> all = Place_Manager::instance->generatorPlanety->TmapContrZiemia->ZespRuda;
    std::erase_if(all, [](const Ref<Object>& one) { return !one->Active(); });
    ASSERT_GE(all.size(), 4u);
    const Camera& camera = *MyFunction::Shared()->WorldCamera();
    // Keeps the ore at the given places for 1.5 seconds. The condition always returns false and
    // serves only to set the pieces again at each check. Those without a place go nine screen
    // widths to the left.
    const auto lies = [&](const std::vector<Vector2>& places) {   // parts of the screen
        play.RunUntil([&] {
            for (size_t i = 0; i < all.size(); ++i) {
                const Vector2 at = i < places.size() ? places[i] : Vector2(-9, 0);
                all[i]->SetPosition(camera.ScreenToPlane(at * Vector2(static_cast<float>(Screen::width), static_cast<float>(Screen::height)), 0));
            }
            return false;
        }, 1.5f);
    };
    const auto isMarked = [](const Ref<Object>& one) { return PointerManager::instance->IsThisTargetOnTheList(one); };
    lies({{0.3f, 0.4f}, {0.4f, 0.4f}});
    ASSERT_TRUE(isMarked(all[0]) && isMarked(all[1]));
    // The first piece is now a fifth of a screen beyond the left edge and the second still in
    // view. Both keep their marks, although two others have come nearer to the middle.
    lies({{-0.2f, 0.4f}, {0.1f, 0.4f}, {0.5f, 0.4f}, {0.6f, 0.4f}});
    EXPECT_TRUE(isMarked(all[0]) && isMarked(all[1]));
    // At 0.9 and 0.6 of a screen beyond the edge they are too far away, and the marks pass to the
    // two in view.
    lies({{-0.9f, 0.4f}, {-0.6f, 0.4f}, {0.5f, 0.4f}, {0.6f, 0.4f}});
    EXPECT_TRUE(isMarked(all[2]) && isMarked(all[3])) << "the others are far away";
}

// There he would have to dig below his own thumb.
TEST(PlanetTutorial, MarksNoOreUnderAButtonWhileOtherOreIsInSight) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->Get<Body>()->SetPosition(MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(-7, 0));   // the lander takes in who waits there
    play.Run(2);
    const auto& ore = Place_Manager::instance->generatorPlanety->TmapContrZiemia->ZespRuda;
    const std::vector<Ref<Object>> all(ore.begin(), ore.end());
    ASSERT_GE(all.size(), 2u);
    const Camera& camera = *MyFunction::Shared()->WorldCamera();
    const auto isMarked = [](const Ref<Object>& one) { return PointerManager::instance->IsThisTargetOnTheList(one); };
    // The same trick as above: the condition is never true and only holds the ore in place, one
    // piece behind the weapon button, one in the open, and all others far to the left.
    play.RunUntil([&] {
        for (const Ref<Object>& one : all) one->SetPosition(Vector3(-500, 0));
        all[0]->SetPosition(camera.ScreenToPlane(play.Find("Weapons")->Get<RectTransform>()->WorldCenter().XY(), 0));
        all[1]->SetPosition(camera.ScreenToPlane({780, 200}, 0));
        return false;
    }, 2);
    play.Picture("ore-marks-phone");
    // With a free piece in sight, the one behind the button has to stay unmarked.
    EXPECT_FALSE(isMarked(all[0]));
    EXPECT_TRUE(isMarked(all[1]));
}
