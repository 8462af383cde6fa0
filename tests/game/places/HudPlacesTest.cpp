#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/render/Camera.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hud/counters/IleTextAndIcon.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/save/Actions.h"
#include "tests/support/Way.h"

namespace {

// What lies over the game stands on the screen, and nothing covers anything else.
void ExpectRoomForAll(Play& play, const std::vector<const char*>& names) {
    std::vector<Rect> places;
    for (const char* name : names) {
        Ref<Object> object = play.Find(name);
        ASSERT_TRUE(object) << name;
        Rect place = RectTransform::Of(*object)->WorldRect();
        EXPECT_TRUE(place.x >= 0 && place.y >= 0 && place.Max().x <= Screen::width && place.Max().y <= Screen::height) << name;
        for (size_t i = 0; i < places.size(); ++i) EXPECT_FALSE(place.Overlaps(places[i])) << name << " and " << names[i];
        places.push_back(place);
    }
}

}

TEST(HudPlaces, NothingCoversAnythingOnAnyScreen) {
    for (auto [width, height] : {std::pair{720, 1560}, {1560, 720}, {1600, 900}, {900, 1200}}) {
        SCOPED_TRACE(std::to_string(width) + " x " + std::to_string(height));
        Engine::Options options;
        options.width = width;
        options.height = height;
        Play play("", options);
        ASSERT_TRUE(BeginAboard(play));
        for (Zasoby::ItemType rare : {Zasoby::Gems, Zasoby::Uranium, Zasoby::Mieso, Zasoby::Gold}) {
            Actions::ZmianaResousowNaStatku.Raise(rare, 12345);
        }
        play.Run(0.5f);
        ExpectRoomForAll(play, {"Canvas_OnlyKasa/Safe/Face", "Canvas_OnlyKasa/Safe/Counters/Resources", "Canvas_OnlyKasa/Safe/Map", "Canvas_OnlyKasa/Safe/Bag",
                                "Canvas_OnlyKasa/Safe/Settings"});
        GoToAPlanet(play);
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
        play.Run(1);
        const auto shown = [] {
            int all = 0;
            for (const auto& [kind, counter] : GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict) all += counter->object->ActiveSelf();
            return all;
        };
        EXPECT_EQ(shown(), 0) << "he has nothing yet";
        for (int kind = 1; kind < Zasoby::ItemTypeCount; ++kind) {
            for (int i = 0; i < 100; ++i) GameMenager::instance->MagazynStatkuOB->Dodanie(static_cast<Zasoby::ItemType>(kind), 1);
        }
        Language::Set("pl");
        play.Run(0.5f);
        play.Picture("hud-" + std::to_string(width));
        EXPECT_EQ(shown(), 6);
        ExpectRoomForAll(play, {"Canvas_Game/Safe/Life", "Canvas_Game/Safe/Air", "Canvas_Game/Safe/Counters/Resources", "Canvas_Game/Safe/Where", "Canvas_Game/Safe/Pause",
                                "Canvas_Game/Safe/Weapons"});
        play.Run(7);
        EXPECT_EQ(shown(), 4) << "ore, water, coins and fuel";
        Language::Set("en");
    }
}

// Food aboard stands out when it runs low, and water once somebody needs it; ore doesn't. A tap on a number tells what for.
TEST(HudPlaces, TheShipTellsWhatRunsLow) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const auto plate = [](Zasoby::ItemType kind, int amount) {
        Actions::ZmianaResousowNaStatku.Raise(kind, amount);
        return (*GameMenager::instance->TextResources_Manager_MyShip->ZespamowaneDict.Find(kind))->object->Get<Picture>()->GetSprite();
    };
    const Ref<Sprite> usual = plate(Zasoby::Ruda, 1);
    EXPECT_NE(plate(Zasoby::Mieso, 2), usual);
    EXPECT_EQ(plate(Zasoby::Mieso, 12), usual);
    EXPECT_NE(plate(Zasoby::Water, 2), usual) << "the vine drinks";
    play.Find("KomoraRozkwitu")->SetActive(false);
    EXPECT_EQ(plate(Zasoby::Water, 2), usual);
    const Ref<Object> number = (*GameMenager::instance->TextResources_Manager_MyShip->ZespamowaneDict.Find(Zasoby::Water))->object;
    play.Run(0.5f);
    play.Click(number->Get<RectTransform>()->WorldCenter());
    play.Run(1);
    play.Picture("what-water-is-for");
    EXPECT_EQ(LastTold(), Language::Text("UseOf/Water"));
    ASSERT_TRUE(Hangar::instance->object->Get<RoomHazards>()->Ignite(2));
    EXPECT_NE(plate(Zasoby::Water, 3), usual);
}

TEST(HudPlaces, ATurnedPhoneShowsAsMuchOfThePlaceAsBefore) {
    Engine::Options options;
    options.width = 1560;
    options.height = 720;
    Play play("", options);
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(2);
    float shown = Camera::Main()->ShownSize().y;
    Screen::SetSize(720, 1560);
    play.Run(3);
    EXPECT_GT(Camera::Main()->ShownSize().y, shown * 1.3f);
    Screen::SetSize(1560, 720);
    play.Run(3);
    EXPECT_NEAR(Camera::Main()->ShownSize().y, shown, 1.5f);
}

TEST(HudPlaces, AnUprightPhoneShowsWhatHeDoes) {
    Play play("", {.width = 720, .height = 1560, .phone = true});
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MissionsManager::instance->UruchomMisje(MissionsManager::MisionType::WydobadzCaleZloto);
    for (Zasoby::ItemType kind : {Zasoby::Water, Zasoby::Ruda, Zasoby::Gems, Zasoby::Coins, Zasoby::Fuel, Zasoby::BuildingTokens, Zasoby::Gold, Zasoby::Uranium}) {
        MenagerMagazynuStatku::instance->Dodanie(kind);
        Actions::ZebranoTakieZasoby.Raise(kind, 1);
    }
    play.Run(1);
    play.Picture("hud-upright-full");
    const float most = 0.74f * Screen::height;
    for (const auto& one : play.Find("Notices/Stack")->Children()) EXPECT_GT(RectTransform::Of(*one)->WorldRect().y, most);
    for (const auto& one : play.Find("Missions/Safe/Column")->Children()) EXPECT_GT(RectTransform::Of(*one)->WorldRect().y, most);
    const auto& counters = GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict;
    for (const auto& [kind, counter] : counters) EXPECT_NEAR(counter->object->Position().y, (*counters.begin()).second->object->Position().y, 1) << "in one row";
}
