/*
 * Brings the game up on screens of several sizes and checks where the things lying over it end up.
 * The tests start aboard or on a planet, cause what they need by events, stores or direct calls,
 * and let some time run so that the view can follow. Then they compare WorldRect, which is in
 * screen pixels with y growing upwards, with the screen, with other controls, or with places of
 * the world projected through the main camera.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hud/SeeThrough.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/UITweener.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

namespace {

// What lies over the game stands on the screen, and nothing covers anything else.
void ExpectRoomForAll(Play& play, const std::vector<const char*>& names) {
    // Holds the place of names[i] at index i, which the message below relies on. A name is
    // compared with those before it, so each pair is checked once: five names make ten pairs. A
    // missing object ends this helper but not the test that called it.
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
            // Adds 1 for a counter that is switched on and 0 for one that is not. ActiveSelf asks
            // the counter alone, whatever its parents are.
            for (const auto& [kind, counter] : GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict) all += counter->object->ActiveSelf();
            return all;
        };
        EXPECT_EQ(shown(), 0) << "he has nothing yet";
        // Starts at 1 and so leaves out the kind with the value 0. Each other kind gets 100,
        // though no more than six of them may show a counter.
        for (int kind = 1; kind < Zasoby::ItemTypeCount; ++kind) {
            for (int i = 0; i < 100; ++i) GameMenager::instance->MagazynStatkuOB->Dodanie(static_cast<Zasoby::ItemType>(kind), 1);
        }
        Language::Set("pl");
        play.Run(0.5f);
        play.Picture("hud-" + std::to_string(width));
        EXPECT_EQ(shown(), 6) << "ore, water, coins, fuel, uranium and gems";
        ExpectRoomForAll(play, {"Canvas_Game/Safe/Life", "Canvas_Game/Safe/Air", "Canvas_Game/Safe/Counters/Resources", "Canvas_Game/Safe/Where", "Canvas_Game/Safe/Pause",
                                "Canvas_Game/Safe/Weapons"});
        play.Run(7);
        EXPECT_EQ(shown(), 6) << "they stay";
        // The language outlives this Play, so it is set back for the next screen size. Nothing
        // after the switch to "pl" may leave the loop early.
        Language::Set("en");
    }
}

TEST(HudPlaces, CardsAndNoticesKeepOffANotch) {
    for (const Engine::Options& phone : {FlatPhone(), UprightPhone()}) {
        SCOPED_TRACE(phone.width);
        Play play("", phone);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginAboard(play));
        // Set once the game is running, so the layout has to follow the change. The flat phone
        // keeps x from 100 to 1460 and y from 40 to 720, the upright one x from 0 to 720 and y
        // from 50 to 1460.
        const Rect seen = Screen::safeArea = phone.width > phone.height ? Rect(100, 40, 1360, 680) : Rect(0, 50, 720, 1410);
        ASSERT_TRUE(Hangar::instance->object->Get<RoomHazards>()->Ignite(2));
        Actions::ZebranoTakieZasoby.Raise(Zasoby::Gems, 1);
        play.Run(1.5f);
        for (const char* list : {"ShipEventHUD/Safe/Cards", "Notices/Safe/Stack"}) {
            const auto& all = play.Find(list)->Children();
            // An empty list would let the loop below pass without checking anything.
            EXPECT_FALSE(all.empty()) << list;
            for (const auto& one : all) {
                const Rect place = RectTransform::Of(*one)->WorldRect();
                EXPECT_TRUE(place.x >= seen.x && place.y >= seen.y && place.Max().x <= seen.Max().x && place.Max().y <= seen.Max().y) << one->name;
            }
        }
        play.Picture("hud-notch-" + std::to_string(phone.width));
    }
}

// A number aboard stands out only while somebody needs what there is none of. A tap tells what for, and where more of it is.
TEST(HudPlaces, TheShipTellsWhatIsMissed) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    for (Zasoby::ItemType kind : {Zasoby::Ruda, Zasoby::Mieso, Zasoby::Water}) stock.DodajZasobDoSkrzyni(kind, 1);
    const auto plate = [&](Zasoby::ItemType kind) {
        // Gives a change made just before the call time to show, so each call also moves the game
        // on by 1.1 seconds. The kind must have a counter, as the result of Find is used
        // unchecked.
        play.Run(1.1f);
        return (*GameMenager::instance->TextResources_Manager_MyShip->ZespamowaneDict.Find(kind))->object->Get<Picture>()->GetSprite();
    };
    const auto takeAll = [&](Zasoby::ItemType kind) { stock.PobierzZasoby(kind, stock.IleTegoMamWZasobach(kind)); };
    const auto tap = [&](Zasoby::ItemType kind) {
        play.Click((*GameMenager::instance->TextResources_Manager_MyShip->ZespamowaneDict.Find(kind))->object->Get<RectTransform>()->WorldCenter());
        play.Run(1);
        return LastTold();
    };
    // The look of a number that nobody misses. The plates of meat and water are compared with this
    // one, so it has to be read before anything is taken away.
    const Ref<Sprite> usual = plate(Zasoby::Ruda);
    EXPECT_EQ(tap(Zasoby::Water), Language::Text("UseOf/Water"));
    for (Zasoby::ItemType kind : {Zasoby::Mieso, Zasoby::Potato, Zasoby::Water}) takeAll(kind);
    play.Run(1.1f);
    for (Zasoby::ItemType kind : {Zasoby::Mieso, Zasoby::Water}) {
        EXPECT_FALSE((*GameMenager::instance->TextResources_Manager_MyShip->ZespamowaneDict.Find(kind))->object->ActiveSelf()) << "nobody is hungry, and the vine has enough";
    }

    // A reference to the crew member's own data, so the hunger set through it is his.
    const auto& hungry = ZalogaManager::instance->Zespamowani.front()->ZalogantDataLoaded;
    hungry->Glod = 100;
    EXPECT_NE(plate(Zasoby::Mieso), usual);
    EXPECT_EQ(tap(Zasoby::Mieso), Language::Text("Missed/Mieso"));
    play.Picture("what-meat-is-missed-for");
    ASSERT_TRUE(Hangar::instance->object->Get<RoomHazards>()->Ignite(2));
    EXPECT_NE(plate(Zasoby::Water), usual);
    // Just the price of putting out the fire: with that in store water is no longer missed, though
    // the test itself puts nothing out.
    stock.DodajZasobDoSkrzyni(Zasoby::Water, MyShip_Manager::ExtinguishAllWaterCost);
    EXPECT_EQ(plate(Zasoby::Water), usual);
}

TEST(HudPlaces, ATurnedPhoneShowsAsMuchOfThePlaceAsBefore) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(2);
    float shown = Camera::Main()->ShownSize().y;
    HoldUpright();
    play.Run(3);
    // Held upright the view is narrower, and more height has to make up for it: from 10 units
    // shown, it must grow beyond 13.
    EXPECT_GT(Camera::Main()->ShownSize().y, shown * 1.3f);
    HoldFlat();
    play.Run(3);
    EXPECT_NEAR(Camera::Main()->ShownSize().y, shown, 1.5f);
}

TEST(HudPlaces, AnUprightPhoneShowsWhatHeDoes) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MissionsManager::instance->UruchomMisje(MissionsManager::MisionType::WydobadzCaleZloto);
    for (Zasoby::ItemType kind : {Zasoby::Water, Zasoby::Ruda, Zasoby::Gems, Zasoby::Coins, Zasoby::Fuel, Zasoby::BuildingTokens, Zasoby::Gold, Zasoby::Uranium}) {
        MenagerMagazynuStatku::instance->Dodanie(kind);
        Actions::ZebranoTakieZasoby.Raise(kind, 1);
    }
    play.Run(1);
    play.Picture("hud-upright-full");
    // The lower edge of each notice and task has to lie in the top 30 percent: on a screen 1560
    // high, above 1092.
    const float most = 0.7f * Screen::height;
    for (const auto& one : play.Find("Notices/Safe/Stack")->Children()) EXPECT_GT(RectTransform::Of(*one)->WorldRect().y, most);
    for (const auto& one : play.Find("Missions/Safe/Column")->Children()) EXPECT_GT(RectTransform::Of(*one)->WorldRect().y, most);
    const auto& counters = GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict;
    // Measures against the first counter, with one pixel to spare.
    for (const auto& [kind, counter] : counters) EXPECT_NEAR(counter->object->Position().y, (*counters.begin()).second->object->Position().y, 1) << "in one row";
}

TEST(HudPlaces, OnAnUprightPhoneHeStandsMidwayBetweenBarsAndThumbs) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(3);
    const float him = Camera::Main()->WorldToScreen(Captain()->Position()).y;
    // The gap he stands in runs from the top edge of the joystick to the bottom edge of the
    // counters. With these at 400 and 1300 the middle is 850, and on a screen 1560 high he may be
    // 78 pixels off it.
    const float bars = RectTransform::Of(*play.Find("Canvas_Game/Safe/Counters/Resources"))->WorldRect().y, thumbs = RectTransform::Of(*play.Find("Joystick/Background"))->WorldRect().Max().y;
    EXPECT_NEAR(him, (bars + thumbs) / 2, 0.05f * Screen::height);
}

// The view doesn't end where the planet does: he and whoever attacks him there would be hidden.
TEST(HudPlaces, NobodyAtAPlanetsEdgeIsUnderTheControls) {
    for (const Engine::Options& screen : {FlatPhone(), UprightPhone(), Engine::Options()}) {
        Play play("", screen);
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const MojaPlaneta& planet = *MojaPlaneta::instance;
        constexpr float Wall = 3;   // world units from the edge, where he can't go on
        for (float x : {planet.CamLeftBoundry + Wall, planet.CamRightBoundry - Wall}) {
            const Vector2 corner(x, planet.CamBottomBoundry + Wall);
            for (int i = 0; i < 240; ++i) {
                // Set anew before each frame, or he would fall or be pushed away while the camera
                // is still coming after him.
                Captain()->Get<Body>()->SetPosition(corner);
                play.Frame();
            }
            const Camera& view = *Camera::Main();
            // A square of 2 by 2 world units around him, turned into pixels corner by corner.
            const Rect him = Rect::FromCorners(view.WorldToScreen(Vector3(corner - Vector2(1, 1))).XY(), view.WorldToScreen(Vector3(corner + Vector2(1, 1))).XY());
            // The second x is this very sum, so it isn't less than it and gets the name "-right".
            play.Picture("planets-edge-" + std::to_string(screen.width) + (x < planet.CamRightBoundry - Wall ? "-left" : "-right"));
            for (const char* control : {"Joystick/Background", "Weapons/Corner"}) {
                const Ref<Object> one = play.Find(control);
                // A control that isn't there or is switched off can't hide him.
                if (one && one->Active()) EXPECT_FALSE(RectTransform::Of(*one)->WorldRect().Overlaps(him)) << screen.width << " " << control << " at " << x;
            }
        }
    }
}

// While he sits in the lander, the resting stick and the corners of the screen show it as they show him.
TEST(HudPlaces, TheLanderThatHeFliesShowsThrough) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToAPlanet(play));
    ASSERT_TRUE(play.RunUntil([] { return MyFunction::Shared()->StatekPlayer && MyFunction::Shared()->CzyWKamerze(MyFunction::Shared()->StatekPlayer->Position()); }, 5));
    // With him switched off, whatever is found below must be the lander.
    ASSERT_FALSE(Captain()->Active());
    const Vector2 at = Camera::Main()->WorldToScreen(MyFunction::Shared()->StatekPlayer->Position()).XY();
    // A square of 40 pixels with the lander in its middle: for a lander at (500, 300), from (480,
    // 280) to (520, 320).
    EXPECT_TRUE(SeeThrough::HidesSomebody({at.x - 20, at.y - 20, 40, 40}));
}

// A perk below the weapon's button would look like another button; the shuttle below a task would not be found.
TEST(HudPlaces, WhatHeLooksForShowsThrough) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MissionsManager::instance->UruchomMisje(MissionsManager::MisionType::WydobadzCaleZloto);
    const Ref<Object> tasks = play.Find("Missions/Safe/Column"), button = play.Find("Weapons/Corner");
    ASSERT_TRUE(play.RunUntil([&] { return !tasks->Children().empty() && tasks->Children()[0]->Active(); }, 10));
    const Ref<Object> task = tasks->Children()[0];
    // The point of the world, on the plane z = 0, that lies behind the middle of something on the
    // screen.
    const auto under = [](const Object& shown) { return Camera::Main()->ScreenToPlane(RectTransform::Of(shown)->WorldRect().Center(), 0); };
    const Rect corner = RectTransform::Of(*button)->WorldRect();
    // Makes sure that nothing lies there yet; otherwise the check after the loop would prove
    // nothing about the perk.
    ASSERT_FALSE(SeeThrough::HidesFinds(corner));
    const Ref<Object> countdown = Copy(Templates::Find("Hud/WaveTimer"), Vector3())->FindChild("Bar");
    countdown->Parent()->SetActive(true);
    const Ref<Object> perk = Copy(Templates::Find("Props/PerkPickUp"), under(*button)), other = Copy(perk, under(*countdown));
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    // The points are worked out again for each frame, because a camera that moves brings another
    // part of the world under the same button. The 150 frames also give the fading time to finish.
    for (int i = 0; i < 150; ++i) {
        perk->SetPosition(under(*button));
        other->SetPosition(under(*countdown));
        lander->SetPosition(under(*task));
        play.Frame();
    }
    EXPECT_TRUE(SeeThrough::HidesFinds(corner));
    EXPECT_LT(button->Get<OpacityGroup>()->Alpha(), 0.3f) << "also the weapon on it";
    EXPECT_NEAR(task->FindChild("Plate")->Get<Picture>()->GetColor().a, 0.6f, 0.01f) << "white words before a white shuttle";
    EXPECT_LT(countdown->FindChild("Plate")->Get<OpacityGroup>()->Alpha(), 0.3f);
    // The fading sits on the plate and not on anything above the number, so the number stays as it
    // is while its plate goes below 0.3.
    EXPECT_FALSE(countdown->FindChild("Number")->GetAbove<OpacityGroup>()) << "how soon do more of them come?";
    play.Picture("finds-show-through");
}

// Not who has just come, nor who is on his way already: by himself, or because the lander fetches him.
TEST(HudPlaces, WhoMayLeaveReadsHowBesideTheGate) {
    for (const bool fetched : {false, true}) {
        SCOPED_TRACE(fetched);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        play.Run(6);
        MojaPlaneta& planet = *MojaPlaneta::instance;
        const Ref<Object> words = planet.EnterExitFromPlanetSkr->WlaczOnExit;
        Statek& lander = *planet.ZespamowanyStatek->Get<Statek>();
        EXPECT_FALSE(words->Active());
        lander.WsiadlDoStatku(true);
        play.Run(1);
        EXPECT_TRUE(words->Active());
        if (fetched) {
            // He gets out and is then fetched by the event, so the words have been shown once and
            // must not come back.
            lander.Wysiadaj();
            play.Run(2);
            planet.OnShipIsFullEvent();
        } else {
            play.Hold(Key::W);
        }
        bool toldAgain = false;
        EXPECT_TRUE(play.RunUntil([&] {
            // The condition is asked again and again while the game runs, so it also serves to
            // watch the words all the way. That counts just for the fetched one; whoever flies by
            // himself may still read them at first, and needs them gone when Perk_UI opens.
            toldAgain |= fetched && words->Active();
            return play.IsOpen("Perk_UI");
        }, 10));
        EXPECT_FALSE(toldAgain || words->Active());
    }
}

// From a pit the gate would lie behind the counters, and behind the very line that tells of it.
TEST(HudPlaces, TheGateIsSeenFromTheLander) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(6);
    const MojaPlaneta& planet = *MojaPlaneta::instance;
    const Ref<Object> gate = planet.EnterExitFromPlanetSkr->object;
    Statek& lander = *planet.ZespamowanyStatek->Get<Statek>();
    // Without this, physics would move the lander between the frames in which it is put back 17
    // units below the gate.
    lander.object->Get<Body>()->SetSimulated(false);
    lander.object->SetPosition(gate->Position() - Vector3(0, 17));
    lander.WsiadlDoStatku(true);
    for (int i = 0; i < 200; ++i) {
        lander.object->SetPosition(gate->Position() - Vector3(0, 17));
        // In 200 frames this comes at 0, 60, 120 and 180.
        if (i % 60 == 0) {   // the counters stay
            for (Zasoby::ItemType kind : {Zasoby::Water, Zasoby::Ruda, Zasoby::Coins}) {
                MenagerMagazynuStatku::instance->Dodanie(kind);
                Actions::ZebranoTakieZasoby.Raise(kind, 1);
            }
        }
        play.Frame();
    }
    play.Picture("gate-from-a-pit");
    const Vector2 ring = Camera::Main()->WorldToScreen(gate->Position()).XY();
    EXPECT_TRUE(Screen::safeArea.Contains(ring));
    EXPECT_TRUE(MagaerKomunikatow::instance->Shown());
    // A box of 100 by 30 pixels around the middle of the gate; neither the message nor the areas
    // beside the gate may reach into it.
    const Rect around(ring.x - 50, ring.y - 15, 100, 30);
    EXPECT_FALSE(RectTransform::Of(*MagaerKomunikatow::instance->UITweenerSkr->object)->WorldRect().Overlaps(around));
    for (const Rect& area : ArrowsKeepOff::Beside(*gate)) EXPECT_FALSE(area.Overlaps(around)) << area.x << " " << area.y;
}
