/*
 * Plays the running game and checks the banner and the hints from outside. The tests begin in a
 * place, hand messages, warnings or hints to the game, let game time pass with Run or RunUntil,
 * and then ask what can be read, where the text stands and which objects have an arrow. Since the
 * banner is reached through a static instance, many tests call ForgetPlace first, before they give
 * it words of their own. The last test plays nothing of this kind: it searches the game's sources
 * for hint names and looks each of them up in the list of hints.
 */
#include "game/hints/Hints.h"

#include <algorithm>
#include <filesystem>
#include <regex>

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/flow/MyEventManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hints/KeptInSight.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/hints/UI_ShortInfo.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "tests/support/Way.h"

static MagaerKomunikatow& Banner() { return *MagaerKomunikatow::instance; }
// Empty whenever the banner is hidden, whatever was told last, so a test can compare with "" to
// ask for silence.
static std::string Now() { return Banner().Shown() ? LastTold() : ""; }
// Asked anew at each call, because the text moves. The tests compare it directly with points from
// WorldToScreen and with Screen::height, so it has to be in screen pixels.
static Rect Box() { return Banner().TextSizeSkr->object->Get<RectTransform>()->WorldRect(); }

// --- What he reads next

TEST(Banner, OneThingIsReadAfterTheOther) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Banner().ForgetPlace();
    Banner().WyswietlKomunikat("Dig here for the ore that you need", 3);
    play.Run(0.5f);
    // Both come while the first is still being read, and the later one takes the place of the
    // earlier. At 3 seconds each, the first would end at about 3 and the second at 6, but the wait
    // below ends at 5. So it only succeeds if the second doesn't get its full time.
    Banner().WyswietlKomunikat("Too old by then", 3);
    Banner().WyswietlKomunikat("And then go home", 3);
    play.Run(0.5f);
    EXPECT_EQ(Now(), "Dig here for the ore that you need");
    EXPECT_TRUE(play.RunUntil([] { return Now() == "And then go home"; }, 4));
    // A warning doesn't queue: it has to be there a tenth of a second later, and to go by itself
    // though no time is given.
    Banner().Warn("The air is running out!");
    play.Run(0.1f);
    EXPECT_EQ(Now(), "The air is running out!");
    EXPECT_TRUE(play.RunUntil([] { return Now() != "The air is running out!"; }, 3));
}

TEST(Banner, ALessonStaysAndItsCountGoesOnAtOnce) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Banner().ForgetPlace();
    // Without a time the message is a lesson: it is still there after the 20 seconds below, and
    // only Schowaj ends it.
    Banner().WyswietlKomunikat("Pirates left: 3");
    play.Run(0.2f);
    Banner().WyswietlKomunikat("Pirates left: 2");
    // No frame has run since the new count was given, so the text has to change within the call
    // itself.
    EXPECT_EQ(Now(), "Pirates left: 2");
    play.Run(20);
    Banner().Warn("Short");
    play.Run(0.1f);
    EXPECT_EQ(Now(), "Short");
    EXPECT_TRUE(play.RunUntil([] { return Now() == "Pirates left: 2"; }, 3)) << "what came between is over";
    Banner().Schowaj();
    play.Run(1);
    EXPECT_EQ(Now(), "");
}

// Whoever has had a glance at it before a fight needn't read it again. What has only just come doesn't flash by.
TEST(Banner, AFightBreaksInOnAllButWarnings) {
    for (const bool read : {false, true}) {
        SCOPED_TRACE(read);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        Banner().ForgetPlace();
        Banner().WyswietlKomunikat("Dig here for the ore that you need", 6);
        // The two cases differ only in how long he could read before the fight: 2.3 seconds count
        // as read, 0.5 don't.
        play.Run(read ? 2.3f : 0.5f);
        {
            // The fight lasts as long as this object lives, so the closing brace ends it.
            const InAFight fight;
            play.Run(0.5f);
            // Half a second into the fight the read message is gone, while the unread one is still
            // up. By 2 seconds that one has to be gone too.
            EXPECT_EQ(Now().empty(), read);
            play.Run(1.5f);
            EXPECT_EQ(Now(), "");
            Banner().Warn("The air is running out!");
            play.Run(0.1f);
            EXPECT_EQ(Now(), "The air is running out!");
            // Lets the warning run out during the fight, so that it can't hold the banner when the
            // message is due again.
            play.Run(3);
        }
        // Only the message that was cut short comes back, and the one he had read stays away.
        EXPECT_EQ(play.RunUntil([] { return Now().starts_with("Dig here"); }, 4), !read);
    }
}

TEST(Banner, WaitsBehindTitlesPopupsAndWindows) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Banner().ForgetPlace();
    // The title stays until it is replaced by an empty one. The message is given behind it and
    // must not be lost by waiting 3 seconds.
    MyEventManager::instance->ShowInTheMiddle("Zone: 2");
    Banner().WyswietlKomunikat("Shots last for one trip", 8);
    play.Run(3);
    EXPECT_EQ(Now(), "");
    MyEventManager::instance->ShowInTheMiddle("");
    play.Run(0.5f);
    EXPECT_EQ(Now(), "Shots last for one trip");
    GameMenager::instance->OpenShowInfoOpisTop("A perk", false);
    ASSERT_TRUE(play.RunUntil([] { return UI_ShortInfo::instance.Alive(); }, 2));
    play.Run(0.1f);
    EXPECT_EQ(Now(), "");
    // Nobody closes the popup here. It has to go on its own, and the same message then returns
    // without being given again.
    ASSERT_TRUE(play.RunUntil([] { return !UI_ShortInfo::instance; }, 5));
    play.Run(0.1f);
    EXPECT_EQ(Now(), "Shots last for one trip");
    play.Press(Key::Escape);   // the pause
    play.Run(1);
    EXPECT_EQ(Now(), "");
}

// The shuttle doesn't fetch him at the next place. What he found is told at home.
TEST(Banner, APlaceTakesAllButNewsWithIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Hints::Tell("KitchenMeat", {}, {6});
    // 60 seconds outlast all the waits below, which come to less than 46. If the warning is gone,
    // it's the change of place that took it, not its time.
    Banner().Warn("The air is running out!", 60);
    play.Run(0.5f);
    GameMenager::instance->GotToMyShipPoWalce();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(0.2f);
    // The check sits inside the condition so that it is repeated while the test waits for the
    // hint. A warning that showed up for a moment on the way would be caught too.
    EXPECT_TRUE(play.RunUntil([] {
        EXPECT_FALSE(Now().starts_with("The air"));
        return Hints::Tells("KitchenMeat");
    }, 40));
}

// --- Where it stands

TEST(Banner, HidesNeitherCountersNorWhoMustBeSeen) {
    struct Device {
        int width, height;
        bool phone;
    };
    for (const Device& device : {Device{1560, 720, true}, Device{720, 1560, true}, Device{1600, 900, false}}) {
        SCOPED_TRACE(device.width);
        Play play("", {.width = device.width, .height = device.height, .phone = device.phone});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        Banner().Warn(Language::Text("AirRunsOut"), 60);
        const auto stepsAside = [&](const std::function<bool()>& covers) {   // and stays there for half a second
            int clear = 0;   // frames
            // One covered frame sets the count back to 0, so it takes 31 clear frames in a row. A
            // banner that only passes through a free spot, or swings to and fro, runs into the 4
            // seconds and fails.
            return play.RunUntil([&] { return (clear = covers() ? 0 : clear + 1) > 30; }, 4);
        };
        for (Zasoby::ItemType kind : {Zasoby::Water, Zasoby::Ruda, Zasoby::Gems, Zasoby::Coins, Zasoby::Fuel}) {
            MenagerMagazynuStatku::instance->Dodanie(kind);
            play.Run(0.3f);
            // Goes through all the counters after each new kind, not just the newest, because the
            // banner may step off one counter and onto another.
            for (const auto& [goods, counter] : GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict) {
                const RectTransform& shown = *counter->object->Get<RectTransform>();
                EXPECT_TRUE(stepsAside([&] { return shown.WorldRect().Overlaps(Box()); })) << goods;
            }
        }
        play.Picture("message-" + std::to_string(device.width));
        for (const Ref<Object>& one : {Captain(), MyFunction::Shared()->StatekPlayer, Copy(Templates::Find("Props/FireSign"))}) {
            const KeptInSight& seen = *one->Get<KeptInSight>();
            // Puts the middle of the object, which lies "above" over its position, right behind
            // the centre of the text. The place is worked out once, so it's the banner that has to
            // give way.
            const Vector3 below = Camera::Main()->ScreenToPlane(Box().Center(), 0) - Vector3(0, seen.above);
            // The position is set again at each check, before the comparison, so that the object
            // can't clear the text by moving off itself.
            EXPECT_TRUE(stepsAside([&] { return one->SetPosition(below), Box().Contains(Camera::Main()->WorldToScreen(seen.Middle()).XY()); })) << one->name;
            // Stepping aside mustn't bring it down: on the 900 high screen its y has to stay over
            // 630, on the 1560 high one over 1092.
            EXPECT_GT(Box().y, 0.7f * Screen::height) << one->name << ": it comes down over what he does";
        }
    }
}

// Where nothing is free, companions can be covered, a sign that he reads can't.
TEST(Banner, LeavesASignInSightAmidACrowd) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Banner().Warn(Language::Text("AirRunsOut"), 60);
    play.Run(0.5f);
    // Something this big to be kept in sight leaves the banner no free place, so it has to choose
    // what to cover.
    Object::Create("Crowd")->Add<KeptInSight>()->size = 1000;
    const Ref<Object> sign = Copy(Templates::Find("Props/FireSign"));
    const KeptInSight& seen = *sign->Get<KeptInSight>();
    sign->SetPosition(Camera::Main()->ScreenToPlane(Box().Center(), 0) - Vector3(0, seen.above));
    play.Run(1.5f);
    EXPECT_FALSE(Box().Contains(Camera::Main()->WorldToScreen(seen.Middle()).XY()));
}

TEST(Banner, GoesAlongWithAWindowThatGrows) {
    Play play("", {.width = 1280, .height = 720});
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Banner().Warn(Language::Text("AirRunsOut"), 60);
    play.Run(0.5f);
    Screen::SetSize(2560, 1440);
    play.Run(0.5f);
    // 0.7 of the new height is 1008, more than the whole old window of 720, so a banner that kept
    // its old place would fail.
    EXPECT_GT(Box().y, 0.7f * 1440);
}

// --- Hints

TEST(Hints, ComeAsOftenAsTheirRowSaysAndOnlyOnceSeen) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Banner().ForgetPlace();
    const auto told = [] { return DataCr::instance->LoadInt("TowTold"); };
    Banner().Warn("He reads something that is a great deal longer than that, and it takes him a while");
    // Given without a condition while the banner is busy, so it lapses. The same hint with a
    // condition that still holds, further down, waits for its turn.
    Hints::Tell("TowsOre");
    play.Run(10);
    EXPECT_EQ(told(), 0) << "it told of a moment that is long gone";
    Hints::Tell("TowsOre", [] { return true; });
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("TowsOre"); }, 10));
    play.Run(2);
    // The count is looked up after the hint has been up for 2 seconds, as it is being seen that
    // counts, not the call to Tell.
    EXPECT_EQ(told(), 1);
    play.Run(70);
    Hints::Tell("TowsOre", [] { return true; });
    EXPECT_FALSE(play.RunUntil([] { return Hints::Tells("TowsOre"); }, 5)) << "once is enough";
    Hints::Learnt("LandToGetOut");
    Hints::Tell("LandToGetOut", [] { return true; });
    EXPECT_FALSE(play.RunUntil([] { return Hints::Tells("LandToGetOut"); }, 5)) << "he knows";
}

// The upper row of the list goes first, and its words come with its arrow.
TEST(Hints, OneThingLeadsHimAtATime) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    StatekPaliwo::instance->DodajEnergie(StatekPaliwo::instance->IlePotrzebujeT());
    play.Run(3);
    const PointerManager& pointers = *PointerManager::instance;
    const Ref<Object> wreck = Object::Create("Wreck"), pod = Object::Create("Pod");
    // The hint's condition holds a reference to this, so setting it to false later ends the hint
    // without another call.
    bool sleeps = true;
    Hints::Lead("SleeperReady", {pod}, [&] { return sleeps; });
    EXPECT_TRUE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(pod); }, 10));
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("SleeperReady"); }, 0.2f));
    Hints::Lead("ShipEvents/DebrisField/How", {wreck}, [] { return true; });
    EXPECT_TRUE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(wreck); }, 10));
    EXPECT_FALSE(pointers.IsThisTargetOnTheList(pod));
    EXPECT_FALSE(Hints::IsFreeFor("SleeperReady"));
    // The condition of this hint is true forever, so the loss of its only target has to end it.
    Destroy(wreck);
    EXPECT_TRUE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(pod); }, 10)) << "the other one still waits";
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    play.Run(0.1f);
    EXPECT_FALSE(Hints::LeadsHim()) << "the ship is attacked";
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::None);
    EXPECT_TRUE(play.RunUntil([&] { return pointers.IsThisTargetOnTheList(pod); }, 10));
    sleeps = false;
    play.Run(0.1f);
    EXPECT_FALSE(pointers.IsThisTargetOnTheList(pod));
}

// The crew may do it just when he begins to read.
TEST(Hints, StayForAGlanceWhenTheirTimeIsOver) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    StatekPaliwo::instance->DodajEnergie(StatekPaliwo::instance->IlePotrzebujeT());
    play.Run(3);
    const Ref<Object> pod = Object::Create("Pod"), wreck = Object::Create("Wreck");
    bool sleeps = true;
    Hints::Lead("SleeperReady", {pod}, [&] { return sleeps; });
    ASSERT_TRUE(play.RunUntil([] { return Hints::Tells("SleeperReady"); }, 10));
    // The reason for the hint ends just as its words appear. They stay for at least 1.5 seconds
    // all the same, and the next hint waits with both its words and its arrow.
    sleeps = false;
    Hints::Lead("ShipEvents/DebrisField/How", {wreck}, [] { return true; });
    play.Run(1.5f);
    EXPECT_TRUE(Hints::Tells("SleeperReady"));
    EXPECT_FALSE(PointerManager::instance->IsThisTargetOnTheList(wreck)) << "an arrow comes with its own words";
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("ShipEvents/DebrisField/How"); }, 3));
    EXPECT_TRUE(PointerManager::instance->IsThisTargetOnTheList(wreck));
}

// Else nobody would be told, and only a log would say so.
TEST(Hints, EachThatCodeNamesIsThere) {
    Play play;
    // The second group takes the first argument up to a comma or semicolon, and the other pattern
    // then finds each quoted name in it. So a choice between two names gives both, and a name
    // passed in a variable gives none.
    const std::regex call("Hints::(Tell|Lead|Learnt|Tells|Knows|IsFreeFor)\\(([^,;]*)"), word("\"([^\"]+)\"");
    int named = 0;
    // The path is relative: the test must be started from the folder that holds "game", else the
    // iterator throws.
    for (const auto& file : std::filesystem::recursive_directory_iterator("game")) {
        if (file.path().extension() != ".cpp") continue;
        const std::string code = Files::Read(std::filesystem::absolute(file.path()).string());
        for (std::sregex_iterator one(code.begin(), code.end(), call), end; one != end; ++one) {
            // Has to be a named string, because the iterator below keeps pointing into it.
            const std::string names = (*one)[2];
            for (std::sregex_iterator name(names.begin(), names.end(), word); name != end; ++name, ++named) {
                EXPECT_TRUE(std::ranges::count(Hints::All(), (*name)[1].str(), &Hint::name)) << file.path() << ": " << (*name)[1];
            }
        }
    }
    // Without this the test would pass when the pattern or the folder no longer matches anything.
    EXPECT_GT(named, 30);
}
