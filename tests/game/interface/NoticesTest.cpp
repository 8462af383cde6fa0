#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/language/Language.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/combat/damage/Contracts.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/flow/MyEventManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/flow/values/Values.h"
#include "game/hud/ArrowsKeepOff.h"
#include "game/hud/PointerManager.h"
#include "game/hud/bars/HealthBar.h"
#include "game/hud/bars/UI_Weapons.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/hud/counters/IleTextAndIcon.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/BeginnersHint.h"
#include "game/interface/MenagerPowiadomien.h"
#include "game/items/loot/PickUps.h"
#include "game/progress/missions/UI_Mision_Menager.h"
#include "game/save/Actions.h"
#include "game/ship/SkokDoNastLevelu.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/attacks/OdpalAtakNaStatek.h"
#include "game/ship/events/NowaCzescStatkuOdbl.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/stores/StoreManager.h"
#include "tests/support/Way.h"

TEST(Notices, FourAtMostTheNewestOnTopAndNoneForLong) {
    Play play;
    Object::Create("Camera")->tag = "MainCamera";
    Ref<Object> stack = Copy(Templates::Find("Hud/Notices"))->FindChild("Stack");
    for (int amount = 1; amount <= 5; ++amount) {
        Actions::ZebranoTakieZasoby.Raise(amount % 2 ? Zasoby::Ruda : Zasoby::Gems, amount);
        play.Run(0.2f);
    }
    play.Run(0.5f);
    play.Picture("notices");
    ASSERT_EQ(stack->ChildCount(), 4);
    EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Collected 5 Ore");
    EXPECT_EQ(stack->Child(3)->GetBelow<Label>()->Text(), "Collected 2 Gems");
    Language::Set("Polish");
    EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Ruda: +5");
    play.Run(5);
    EXPECT_EQ(stack->ChildCount(), 0);
    Actions::ZebranoTakieZasoby.Raise(Zasoby::Ruda, 1);
    ASSERT_EQ(stack->ChildCount(), 1);
    EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Ruda: +1");
}

// A found perk is told of in four lines there, and then comes the next one.
TEST(Notices, HoldAllTheirLinesOnAnUprightPhone) {
    Play play("", UprightPhone());
    Object::Create("Camera")->tag = "MainCamera";
    const Ref<Object> stack = Copy(Templates::Find("Hud/Notices"))->FindChild("Stack");
    for (const char* perk : {"FlyingHeart", "SpareHeart"})
        stack->Get<MenagerPowiadomien>()->Add(nullptr, [=] { return Language::Text("PerkFound/Note") + " " + Language::Text(std::string("_Perk_Tytul_ ") + perk) + "\n" + Language::Text(std::string("_Perk_Opis_") + perk); });
    play.Run(1);
    play.Picture("notices-upright");
    ASSERT_EQ(stack->ChildCount(), 2);
    for (Object* one : stack->Children()) {
        const Ref<Label> words = one->GetBelow<Label>();
        const Vector2 room = RectTransform::Of(*words->object)->Size();
        EXPECT_GE(room.y, words->PreferredSize(room.x).y) << words->Text();
    }
}

// A chest holds a perk and several kinds of goods: what the perk does is still to be read then.
TEST(Notices, AFindOutlastsWhatIsOnlyCounted) {
    for (const bool upright : {false, true}) {
        SCOPED_TRACE(upright);
        Play play("", upright ? UprightPhone() : Engine::Options{.width = 1600, .height = 900});
        Object::Create("Camera")->tag = "MainCamera";
        const Ref<Object> stack = Copy(Templates::Find("Hud/Notices"))->FindChild("Stack");
        stack->Get<MenagerPowiadomien>()->Add(nullptr, [] { return Language::Text("PerkFound/Note") + "\n" + Language::Text("_Perk_Opis_Shield"); });
        for (int amount = 1; amount <= 5; ++amount) Actions::ZebranoTakieZasoby.Raise(Zasoby::Ruda, amount);
        play.Run(0.5f);
        play.Picture(upright ? "find-upright" : "find");
        ASSERT_EQ(stack->ChildCount(), 4);
        EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Collected 5 Ore");
        play.Run(3.5f);
        ASSERT_EQ(stack->ChildCount(), 1);
        EXPECT_TRUE(stack->Child(0)->GetBelow<Label>()->Text().starts_with(Language::Text("PerkFound/Note")));
    }
}

TEST(Notices, LandersCountersShowItsHold) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    for (int i = 0; i < 2; ++i) MenagerMagazynuStatku::instance->Dodanie(Zasoby::Water);
    Copy(Templates::Find("Props/WaterDrop"), Captain()->Position())->Get<PickUp_Zasob>()->Collect({});   // into the ship's chest
    const auto& counters = GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict;
    ASSERT_TRUE(counters.Find(Zasoby::Water));
    EXPECT_EQ((*counters.Find(Zasoby::Water))->textS->Text->Text(), "2");
    MenagerMagazynuStatku::instance->UpdateTextAll();   // as on each landing
    EXPECT_EQ(static_cast<size_t>(GameMenager::instance->TextResources_Manager_InMiniShip->object->ChildCount()), counters.Size()) << "the old ones would stand beside the new ones";
}

// It stands in their row, or below them, far above his head, and makes way for more of them.
TEST(Notices, MessagesHideNeitherCountersNorWhatHeDoes) {
    struct Device {
        int width, height;
        bool phone;
    };
    for (const Device& device : {Device{1560, 720, true}, Device{720, 1560, true}, Device{1600, 900, false}}) {
        SCOPED_TRACE(device.width);
        Play play("", {.width = device.width, .height = device.height, .phone = device.phone});
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const Ref<Object> box = MagaerKomunikatow::instance->TextSizeSkr->object;
        for (const char* words : {"Tut14", "Tut13", "AirRunsOut"}) {
            MagaerKomunikatow::instance->Warn(Language::Text(words), 10);
            for (int kind = 0; kind < 6; ++kind) {
                const Rect message = box->Get<RectTransform>()->WorldRect();
                play.Run(0.5f);
                ASSERT_TRUE(box->Active());
                if (kind > 0) EXPECT_NEAR(box->Get<RectTransform>()->WorldRect().height, message.height, 1) << "its lines are no others while he reads";
                EXPECT_GT(message.y, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(0, 3)).y);
                for (const auto& [goods, counter] : GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict) {
                    EXPECT_FALSE(counter->object->Get<RectTransform>()->WorldRect().Overlaps(box->Get<RectTransform>()->WorldRect())) << words << kind;
                }
                const Zasoby::ItemType Kinds[] = {Zasoby::Water, Zasoby::Ruda, Zasoby::Gems, Zasoby::Coins, Zasoby::Fuel, Zasoby::BuildingTokens};
                MenagerMagazynuStatku::instance->Dodanie(Kinds[kind]);
            }
            play.Picture("message-" + std::to_string(device.width) + words);
        }
    }
}

// A gun that rests in the middle of the ship doesn't push it down onto the rooms when a notice comes, unless he reads of it.
TEST(Notices, MessagesAboardStayAtTheTop) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(2);
    const Ref<Object>& gun = ShipGuns::Dzialko::Present.front()->AimAxe;
    const Vector2 middle(0.56f * static_cast<float>(Screen::width), 0.83f * static_cast<float>(Screen::height));
    gun->SetPosition(Camera::Main()->ScreenToPlane(middle, 0));
    MagaerKomunikatow::instance->Warn(Format(Language::Text("SleeperThaws"), {6}), 20);
    const auto place = [] { return MagaerKomunikatow::instance->TextSizeSkr->object->Get<RectTransform>()->WorldRect().Center(); };
    play.Run(1);
    const Vector2 before = place();
    FindAny<MenagerPowiadomien>()->DodajPowiadomienie(Zasoby::Coins, 18);
    play.Run(2);
    EXPECT_LT(Distance(place(), before), 2);
    gun->SetPosition(Camera::Main()->ScreenToPlane(place(), 0));
    MagaerKomunikatow::instance->Warn(Language::Text("GunCanImprove"), 20);   // he looks for it
    play.Run(1);
    EXPECT_FALSE(MagaerKomunikatow::instance->TextSizeSkr->object->Get<RectTransform>()->WorldRect().Contains(Camera::Main()->WorldToScreen(gun->Position()).XY()));
}

// A warning is read in a fight, too, but never over himself, and doesn't begin over an enemy.
TEST(Notices, AWarningLeavesHimFreeInAFight) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Warn(Language::Text("CrewFellOutside"), 10);
    play.Run(0.5f);
    const RectTransform& box = *messages.TextSizeSkr->object->Get<RectTransform>();
    const Vector2 before = box.WorldRect().Center();
    for (int i = 0; i < 60; ++i) {
        messages.KeepQuiet();
        Captain()->Get<Body>()->SetPosition(Camera::Main()->ScreenToPlane(before, 0));
        play.Frame();
    }
    EXPECT_TRUE(messages.Shown());
    EXPECT_FALSE(box.WorldRect().Contains(before));

    const Vector2 next = box.WorldRect().Center();
    const Ref<Object> enemy = Object::Create("Wasp");
    enemy->SetPosition(Camera::Main()->ScreenToPlane(next, 0));
    MyFunction::Shared()->EnemyList.push_back(enemy);
    messages.Warn(Language::Text("CrewFellOutside"), 10);
    play.Run(0.5f);
    EXPECT_FALSE(box.WorldRect().Contains(next)) << "there is room beside those who fight";
}

// A large title is read first; who hides what was said before doesn't lose what waits for it.
TEST(Notices, MessagesWaitUntilATitleHasGone) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    auto shown = [&] { return messages.TextSizeSkr->object->Active(); };
    MyEventManager::instance->ShowInTheMiddle("Zone: 2");
    messages.WyswietlKomunikat("Shots last for one trip", 2);
    play.Run(3);
    EXPECT_FALSE(shown());
    messages.Schowaj();
    MyEventManager::instance->ShowInTheMiddle("");
    play.Run(1);
    EXPECT_TRUE(shown());
    EXPECT_EQ(LastTold(), "Shots last for one trip");
    play.Run(2);
    EXPECT_FALSE(shown());
    messages.WyswietlKomunikat("Dig here", 4);   // a popup comes between, and it is still to be read
    GameMenager::instance->OpenShowInfoOpisTop("A perk", false);
    ASSERT_TRUE(play.RunUntil([] { return UI_ShortInfo::instance.Alive(); }, 2));
    play.Run(0.5f);
    EXPECT_FALSE(shown());
    ASSERT_TRUE(play.RunUntil([] { return !UI_ShortInfo::instance; }, 5));
    play.Run(0.5f);
    EXPECT_TRUE(shown());
    Time::SetScale(0.01f);   // a hit holds the game for a moment
    play.Frame();
    Time::SetScale(1);
    EXPECT_FALSE(messages.HasWaiting()) << "he reads on";
    play.Press(Key::Escape);   // the pause covers it
    play.Run(1);
    EXPECT_FALSE(shown());
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_TRUE(shown());
}

// Each fight breaks in on it: whoever had a fair glance at a lesson isn't told it again, who has just seen it begin is.
TEST(Notices, ALessonThatWasReadStaysAwayAfterAFight) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    DataCr::instance->SaveInt("StaysAtTheShuttle", 5);   // he knows what the shuttle answers
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    for (bool read : {false, true}) {
        SCOPED_TRACE(read);
        ASSERT_TRUE(play.RunUntil([&] { return !messages.Shown() && !messages.HasWaiting(); }, 40));
        messages.TellHere(Language::Text("FindThePad"), 6, [] { return true; }, {});
        play.Run(read ? 2.3f : 1);
        ASSERT_TRUE(messages.Shown());
        messages.KeepQuiet();
        play.Run(0.1f);
        EXPECT_FALSE(messages.Shown());
        play.Run(3);
        EXPECT_EQ(messages.Shown(), !read);
    }
}

// A wasp comes after two seconds, and something else is to be told meanwhile.
TEST(Notices, WhatAFightBrokeIntoComesBackBeforeAnythingElse) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Schowaj();
    messages.WyswietlKomunikat(Language::Text("Tut14"), 6);
    play.Run(2);
    ASSERT_TRUE(messages.Shown());
    messages.WyswietlKomunikat("Can wait", 3);
    messages.KeepQuiet();
    play.Run(0.1f);
    EXPECT_FALSE(messages.Shown());
    messages.Served();   // the lesson ends meanwhile
    messages.WyswietlKomunikat("Waits too", 3);
    EXPECT_TRUE(play.RunUntil([&] { return messages.Shown(); }, 3));
    EXPECT_EQ(LastTold(), Language::Text("Tut14"));
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == "Waits too"; }, 5));
}

// However fast one thing follows the other, each is read; what is old by then is never said.
TEST(Notices, OneMessageIsReadAfterTheOther) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(15);
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Warn("The fuel is ready. Take it", Infinity);
    play.Run(0.5f);
    messages.WyswietlKomunikat("Too late to be said", 5);
    messages.WyswietlKomunikat("Fill up the shuttle", Infinity);
    play.Run(0.5f);
    EXPECT_EQ(LastTold(), "The fuel is ready. Take it");
    play.Run(1.5f);
    EXPECT_EQ(LastTold(), "Fill up the shuttle");
    messages.Served();
    play.Run(1);
    EXPECT_TRUE(messages.TextSizeSkr->object->Active()) << "he still reads it";
    EXPECT_FALSE(messages.HasWaiting());
    bool holds = true;
    messages.WyswietlKomunikat("Q takes the other gun", 20, [&] { return holds; });
    play.Run(1);
    EXPECT_EQ(LastTold(), "Q takes the other gun");
    holds = false;
    play.Run(0.5f);
    EXPECT_FALSE(messages.TextSizeSkr->object->Active());
    messages.Warn("Pirates left: 3", Infinity);
    messages.WyswietlKomunikat("Pirates left: 2", Infinity);
    EXPECT_EQ(LastTold(), "Pirates left: 2") << "a count goes on at once";

    messages.Schowaj();
    MyShip_Manager& ship = *MyShip_Manager::instance;
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    for (const char* perk : {"Magnet", "Drone"}) messages.TellAtHome(perk);
    play.Run(4);
    EXPECT_FALSE(messages.TextSizeSkr->object->Active());
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::None);
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == "Magnet"; }, 4));
    int& untilTheNext = ManagerEventowyNaStatku::instance->CzasDoAtakuNaStatek->Value;
    const int before = std::exchange(untilTheNext, ManagerEventowyNaStatku::Close - 1);
    play.Run(0.1f);
    EXPECT_TRUE(messages.Shown()) << "he has begun to read it, and nobody is there yet";
    untilTheNext = before;
    PointerManager& pointers = *PointerManager::instance;
    pointers.AddPointer(ship.BudowaObjButton, pointers.RegularArrow, true, true, true, 0.06f, false, true);
    play.Run(0.5f);
    EXPECT_FALSE(messages.Shown()) << "he would think that the arrow leads to where a magnet belongs";
    pointers.RemovePointer(ship.BudowaObjButton);
    EXPECT_TRUE(play.RunUntil([&] { return messages.Shown() && LastTold() == "Magnet"; }, 4));
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    play.Run(0.5f);
    EXPECT_FALSE(messages.TextSizeSkr->object->Active()) << "it would lie over who comes";
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::None);
    EXPECT_TRUE(play.RunUntil([&] { return messages.Shown() && LastTold() == "Magnet"; }, 4));
    EXPECT_TRUE(play.RunUntil([] { return LastTold() == "Drone"; }, 6));
    bool led = false;
    messages.TellAtHome("Who slept is awake", {}, [&] { led = true; });
    EXPECT_TRUE(play.RunUntil([&] { return led; }, 3)) << "he might fly off meanwhile";
    EXPECT_TRUE(play.RunUntil([&] { return messages.Shown() && LastTold() == "Drone"; }, 10));

    const std::string tokens = Language::Text("TokensPay");
    messages.TellAtHome(tokens);
    EXPECT_TRUE(play.RunUntil([&] { return messages.Shown() && LastTold() == tokens; }, 10));
    play.Run(2.1f);
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    play.Run(0.5f);
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::None);
    EXPECT_FALSE(play.RunUntil([&] { return messages.Shown(); }, 6)) << "he has seen it, and would think that he found another one";
}

// Whether it was shown there or still waited: the shuttle doesn't fetch him at the next place. What he found is told there.
TEST(Notices, APlaceTakesItsMessagesWithIt) {
    for (bool waits : {false, true}) {
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
        messages.TellAtHome("A perk");
        messages.Warn("The air is running out!", 6);
        if (waits) GameMenager::instance->OpenShowInfoOpisTop("A popup", false);
        play.Run(0.5f);
        EXPECT_NE(messages.Shown(), waits);
        GameMenager::instance->GotToMyShipPoWalce();
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
        play.Run(0.2f);
        bool air = false;
        EXPECT_TRUE(play.RunUntil([&] {
            air |= messages.Shown() && LastTold().starts_with("The air");
            return messages.Shown() && LastTold() == "A perk";
        }, 20));
        EXPECT_FALSE(air);
    }
}

// The button of which it speaks is there as long as both guns have shots.
TEST(Notices, TellOfTheFormerGunWhileThereIsOne) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    BiblioBroni& guns = *Captain()->Get<PlayerWeapon>()->BibliotBroni;
    auto takes = [&](const char* gun) {
        Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position())->Get<PickUp_Weapon>();
        lying->WeponObj = Assets::Find<WeaponObject>(gun);
        lying->Collect({});
    };
    auto told = [] { return MagaerKomunikatow::instance->TextSizeSkr->object->Active() && LastTold().starts_with("You can carry several weapons"); };
    takes("Weapons/Rifle");
    EXPECT_TRUE(play.RunUntil(told, 6));
    play.Run(8);
    EXPECT_FALSE(told());
    takes("Weapons/Shotgun");
    play.Run(2);
    EXPECT_FALSE(told()) << "he knows it";
    DataCr::instance->SaveInt("FormerGunTold", 0);
    takes("Weapons/Laser");
    EXPECT_TRUE(play.RunUntil(told, 6));
    guns.GetWeaponClassByGun(Assets::Find<WeaponObject>("Weapons/Shotgun"))->Ile = 0;
    play.Run(0.5f);
    EXPECT_FALSE(told());
}

// A warning is for the fight, all else waits until it is over.
TEST(Notices, WaitUntilHeHasFought) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    const Ref<Object> enemy = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(3, 1));
    enemy->Get<Life>()->LifeMax = enemy->Get<Life>()->LifeT = 100;
    ASSERT_TRUE(play.RunUntil([&] { return messages.HeFights(); }, 3));
    messages.Schowaj();
    messages.WyswietlKomunikat("Dig here", 5);
    play.Run(3);
    EXPECT_FALSE(messages.Shown());
    messages.Warn("The air is running out!", 2);
    EXPECT_TRUE(messages.Shown());
    messages.Schowaj();
    messages.WyswietlKomunikat("Dig here", 5);
    Destroy(enemy);
    EXPECT_TRUE(play.RunUntil([&] { return messages.Shown() && LastTold() == "Dig here"; }, 12));
}

// He has beaten one, and the next is near: it would be gone before he could read it. Who never comes doesn't hold it up for good.
TEST(Notices, DontBeginBetweenTwoEnemies) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    const auto told = [&] { return messages.Shown(); };
    for (const bool goesAway : {true, false}) {
        SCOPED_TRACE(goesAway);
        const Ref<Object> next = Object::Create("Behind the ground");
        next->SetPosition(Captain()->Position() - Vector3(0, 12));
        MyFunction::Shared()->EnemyList.push_back(next);
        messages.Schowaj();
        messages.KeepQuiet();
        messages.WyswietlKomunikat("Dig here", 5);
        EXPECT_FALSE(play.RunUntil(told, 4));
        if (goesAway) next->SetActive(false);
        EXPECT_TRUE(play.RunUntil(told, goesAway ? 0.2f : 3));
    }
}

// What he reads when enemies come makes room for them, wherever his gun points; a warning stays at the top edge.
TEST(Notices, MakeRoomWhenEnemiesCome) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Schowaj();
    messages.WyswietlKomunikat(Language::Text("FindThePad"), 20);
    play.Run(0.5f);
    ASSERT_TRUE(messages.Shown());
    const Ref<Object> enemy = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(3, 1)), above = Object::Create("Pirate");
    enemy->Get<Life>()->LifeMax = enemy->Get<Life>()->LifeT = 1000;
    ASSERT_TRUE(play.RunUntil([&] { return !messages.Shown(); }, 1));
    play.Run(0.5f);
    play.Picture("planet-fight");
    const Ref<Object> stack = FindAny<MenagerPowiadomien>()->object;
    Actions::ZebranoTakieZasoby.Raise(Zasoby::Ruda, 1);
    ASSERT_GT(stack->ChildCount(), 0) << "he sees at once what he has picked up";
    EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Collected 1 Ore");

    messages.Warn(Language::Text("AirRunsOut"), 20);
    play.Run(0.5f);
    const auto box = [&] { return messages.TextSizeSkr->object->Get<RectTransform>()->WorldRect(); };
    const Vector2 first = box().Center();
    MyFunction::Shared()->EnemyListOutside.push_back(above);
    for (int i = 0; i < 30; ++i) {
        above->SetPosition(Camera::Main()->ScreenToPlane(first, 0));
        play.Run(0.1f);
    }
    EXPECT_TRUE(messages.Shown());
    EXPECT_LT(Distance(box().Center(), first), 2);
    Destroy(above);
}

// He reads at the fountain what it gives, not what he was told on his way there.
TEST(Notices, WhatFitsNowComesFirst) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Schowaj();
    messages.WyswietlKomunikat(Language::Text("FindThePad"), 6);
    messages.WyswietlKomunikat("Can wait", 6);
    EXPECT_TRUE(TellABeginner("Fountain", "FountainGives", 1, 5, [] { return true; }));
    play.Run(1);
    EXPECT_EQ(LastTold(), Language::Text("FindThePad")) << "nothing flashes by";
    play.Run(2);
    EXPECT_EQ(LastTold(), Language::Text("FountainGives"));
}

// What he read on foot hides nothing of what the lander's first words say, be it that a fight had broken into it.
TEST(Notices, OfWhoWalksGoWhenHeGetsIn) {
    for (bool fought : {false, true}) {
        SCOPED_TRACE(fought);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
        messages.ForgetPlace();
        messages.TellHere(Language::Text("TowsOre"), 20, [] { return true; }, {});
        play.Run(0.5f);
        ASSERT_EQ(LastTold(), Language::Text("TowsOre"));
        if (fought) messages.KeepQuiet();
        play.Run(0.1f);
        Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        lander.WsiadlDoStatku(true);
        EXPECT_TRUE(play.RunUntil([&] { return messages.Shown() && LastTold() == Language::Text("IntoTheRing/Ore"); }, fought ? 1.6f : 0.1f)) << LastTold();
        play.Run(0.5f);
        play.Picture(fought ? "notice-boards-after-a-fight" : "notice-boards");
    }
}

// Whoever never saw it is told the next time.
TEST(Notices, ALessonCountsOnceItIsSeen) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Warn("He reads this", 10);
    EXPECT_TRUE(TellABeginner("Lesson", "RopesFull", 1));
    messages.WyswietlKomunikat("Something newer", 1);
    play.Run(6);
    messages.Schowaj();
    EXPECT_TRUE(TellABeginner("Lesson", "RopesFull", 1));
    EXPECT_EQ(LastTold(), Language::Text("RopesFull"));
    EXPECT_FALSE(TellABeginner("Lesson", "RopesFull", 1));
}

TEST(Notices, ALessonComesBackOnlyAfterAnotherTrip) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    const auto told = [&] {
        messages.Schowaj();
        return TellABeginner("Lesson", "MachineFull", 5);
    };
    EXPECT_TRUE(told());
    EXPECT_FALSE(told());
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->Wyladowal && Captain() && Captain()->Active(); }, 15));
    EXPECT_TRUE(told());
}

// A window that opens over it later doesn't begin it anew.
TEST(Notices, WhatHeHasReadIsntSaidAgain) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Warn("Seven", 6);
    play.Run(3);
    HudButtons::instance->Pause();
    play.Run(1);
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_FALSE(messages.Shown() && LastTold() == "Seven");
}

// What tells of a moment comes soon or never; what still holds comes however late.
TEST(Notices, NothingIsToldOfWhatIsLongDone) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(8);   // its own lessons
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    for (bool holds : {false, true}) {
        messages.Warn("He reads something that is a great deal longer than that, and it takes him all of these seconds", 8);
        EXPECT_TRUE(TellABeginner("SleeperTold", "SleeperFound", 2, 5, holds ? [] { return true; } : std::function<bool()>()));
        play.Run(9);
        EXPECT_EQ(LastTold() == Language::Text("SleeperFound"), holds);
    }
}

// It stands still for who reads it, and makes way once, for an enemy who stays below it.
TEST(Notices, MakeWayForAnEnemyOnce) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    play.Run(2);
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Warn("Your gunner is at the gun. Take over there", 20);
    play.Run(0.5f);
    const auto box = [&] { return messages.TextSizeSkr->object->Get<RectTransform>()->WorldRect(); };
    const Ref<Object> pirate = Object::Create("Pirate");
    MyFunction::Shared()->EnemyListOutside.push_back(pirate);
    const auto follow = [&](float seconds) {
        for (float gone = 0; gone < seconds; gone += 0.1f) {
            pirate->SetPosition(Camera::Main()->ScreenToPlane(box().Center(), 0));
            play.Run(0.1f);
        }
    };
    const Vector2 first = box().Center();
    follow(0.6f);
    EXPECT_LT(Distance(box().Center(), first), 2) << "he only flies past";
    pirate->SetPosition(Camera::Main()->ScreenToPlane(first, 0));
    play.Run(2);
    const Vector2 second = box().Center();
    EXPECT_FALSE(box().Contains(Camera::Main()->WorldToScreen(pirate->Position()).XY()));
    follow(3);
    EXPECT_LT(Distance(box().Center(), second), 2);
    EXPECT_GE(box().y, static_cast<float>(Screen::height) / 2);
    EXPECT_TRUE(messages.Shown());
    Destroy(pirate);
    const Vector3 him = Camera::Main()->ScreenToPlane(box().Center(), 0);
    for (int i = 0; i < 60; ++i) {
        Captain()->Get<Body>()->SetPosition(him.XY());
        play.Frame();
    }
    EXPECT_FALSE(box().Contains(Camera::Main()->WorldToScreen(Captain()->Position()).XY())) << "he wants to see himself at once";
}

// He is told to go to the shuttle, and flies about: the words never stay on it, and don't run from it at each of his steps.
TEST(Notices, NeverStayOnTheLander) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(1);
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    messages.Warn("Well dug! Take more, or fly off: stop at the shuttle to get in", 60);
    play.Run(0.5f);
    const auto box = [&] { return messages.TextSizeSkr->object->Get<RectTransform>()->WorldRect(); };
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    const auto rest = [&](Vector3 place, float seconds) {
        play.RunUntil([&] { return lander->SetPosition(place), false; }, seconds);
    };
    for (int times = 0; times < 2; ++times) {
        SCOPED_TRACE(times);
        const Vector3 below = Camera::Main()->ScreenToPlane(box().Center(), 0);
        rest(below, 2.5f);
        play.Picture("message-beside-the-lander-" + std::to_string(times));
        EXPECT_FALSE(box().Contains(Camera::Main()->WorldToScreen(lander->Position()).XY()));
        const Vector2 now = box().Center();
        rest(below + Vector3(now.x > Camera::Main()->WorldToScreen(below).x ? 1.2f : -1.2f, 0, 0), 2);
        EXPECT_LT(Distance(box().Center(), now), 2);
    }
}

// The shuttle comes up below it: its way to a free place leads past the clock.
TEST(Notices, SlideOverNoCounter) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(1);
    MagaerKomunikatow& messages = *MagaerKomunikatow::instance;
    Object& box = *messages.TextSizeSkr->object;
    messages.Warn(Language::Text("Tut13/Phone"), 60);
    play.Run(0.5f);
    const float before = box.Position().x;
    MenagerMagazynuStatku::instance->Dodanie(Zasoby::Ruda);
    play.Run(0.5f);
    EXPECT_NEAR(box.Position().x, before, 1) << "the first counter comes up beside it";
    const Ref<Object> companion = Copy(Templates::Find("Characters/Companion"), Captain()->Position());
    play.RunUntil([&] {
        MyFunction::Shared()->StatekPlayer->SetPosition(Camera::Main()->ScreenToPlane({662, 640}, 0));
        companion->SetPosition(Camera::Main()->ScreenToPlane({920, 650}, 0));
        for (const Rect& counter : ArrowsKeepOff::Beside(box)) EXPECT_FALSE(counter.Overlaps(box.Get<RectTransform>()->WorldRect()));
        return false;
    }, 2);
    EXPECT_GT(std::abs(box.Position().x - before), 200);
}

TEST(Notices, LeaveSignsReadable) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    DataCr::instance->SaveInt("StaysAtTheShuttle", 5);   // he knows what the shuttle answers
    const Ref<Object> sign = Copy(Templates::Find("Props/FireSign"));
    const auto box = [] { return MagaerKomunikatow::instance->TextSizeSkr->object->Get<RectTransform>()->WorldRect(); };
    play.Run(3);   // his first lesson begins
    MagaerKomunikatow::instance->Warn("Drive them out", 20);
    play.Run(0.5f);
    const Vector2 first = box().Center();
    for (Zasoby::ItemType kind : {Zasoby::Water, Zasoby::Gems, Zasoby::Coins, Zasoby::Fuel}) MenagerMagazynuStatku::instance->Dodanie(kind);
    play.Run(1);
    ASSERT_GT(Distance(box().Center(), first), 2) << "off the counters: that was no way made for a sign";
    const Vector3 board = Camera::Main()->ScreenToPlane(box().Center(), 0);
    sign->SetPosition(board - Vector3(0, 4.1f));
    play.Run(2);
    play.Picture("message-beside-sign");
    EXPECT_FALSE(box().Contains(Camera::Main()->WorldToScreen(board).XY()));
    sign->SetActive(false);
    const Ref<Object> progress = Copy(Templates::Find("Props/HackedDoor"))->FindChild("Progress");   // it has moved once: what a door says counts all the same
    progress->SetActive(true);
    progress->SetPosition(Camera::Main()->ScreenToPlane(box().Center(), 0));
    play.Run(2);
    play.Picture("message-beside-locked-door");
    for (const Rect& words : WorkBar::Areas()) EXPECT_FALSE(box().Overlaps(words));
}

// Also in a fight he reads that they don't last.
TEST(FoundGuns, AreHisForThisTrip) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
    lying->WeponObj = Assets::Find<WeaponObject>("Weapons/Rifle");
    lying->Collect({});
    const Label& word = *play.FindA<UI_Weapons>()->word->Text;
    EXPECT_EQ(word.Text(), "Rifle: for this mission only");
    const Ref<Object> enemy = Object::Create("Enemy");
    enemy->SetPosition(Captain()->Position());
    MyFunction::Shared()->EnemyList.push_back(enemy);
    play.Run(0.1f);
    EXPECT_TRUE(word.object->Active());
    play.Picture("found-gun-in-a-fight");
    play.Run(3.1f);
    EXPECT_FALSE(word.object->Active());
    const Ref<PickUp_Weapon> another = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
    another->WeponObj = Assets::Find<WeaponObject>("Weapons/WaveGun");
    Captain()->Get<I_CzyWidze>()->CzyWidze = true;
    another->Collect({});
    play.Run(0.1f);
    EXPECT_TRUE(word.object->Active());
    EXPECT_EQ(word.Text(), "Wave gun: for this mission only");
}

// A fight held the words back: he reads them only if they still tell him something.
TEST(FoundGuns, AreNoLongerExplainedAfterAFightInWhichHeUsedThem) {
    enum { Waits, Fires, Changes };
    for (const int does : {Waits, Fires, Changes}) {
        SCOPED_TRACE(does);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const auto told = [] { return MagaerKomunikatow::instance->Shown() && LastTold().starts_with("You can carry several weapons"); };
        const Ref<PlayerWeapon> hands = Captain()->Get<PlayerWeapon>();
        MagaerKomunikatow::instance->Schowaj();
        MagaerKomunikatow::instance->KeepQuiet();
        const Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position())->Get<PickUp_Weapon>();
        lying->WeponObj = Assets::Find<WeaponObject>("Weapons/Rifle");
        lying->Collect({});
        play.Run(0.5f);
        if (does == Fires) hands->OdbierzPocisk();
        for (int i = 0; i < (does == Changes ? 2 : 0); ++i) hands->NextWeapon();   // away from it and back
        play.RunUntil([&] {
            MagaerKomunikatow::instance->KeepQuiet();
            return told();
        }, 6);
        EXPECT_FALSE(told());
        EXPECT_EQ(play.RunUntil(told, 4), does == Waits);
    }
}

TEST(FoundGuns, EachIsNamedBesideItsPicture) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> enemy = Object::Create("Enemy");   // in a fight, too
    enemy->SetPosition(Captain()->Position());
    MyFunction::Shared()->EnemyList.push_back(enemy);
    const UI_Weapons& corner = *play.FindA<UI_Weapons>();
    const char* const Guns[] = {"WaveGun", "Launcher", "Rifle"};
    for (const char* name : Guns) {
        const Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
        lying->WeponObj = Assets::Find<WeaponObject>(std::string("Weapons/") + name);
        lying->Collect({});
    }
    for (const char* name : Guns) {
        EXPECT_TRUE(play.RunUntil([&] { return corner.word->Text->Text().starts_with(Language::Text(std::string("Weapon_") + name) + ": "); }, 2)) << name;
        EXPECT_EQ(corner.wordImage->GetSprite(), Assets::Find<WeaponObject>(std::string("Weapons/") + name)->IconGun);
    }
}

// Also in a fight, and in place of a better one.
TEST(FoundGuns, ComeIntoHisHands) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<PlayerWeapon> hands = Captain()->Get<PlayerWeapon>();
    const auto weapon = [](const std::string& name) { return Assets::Find<WeaponObject>("Weapons/" + name); };
    for (const auto& [held, found, fires] : {std::tuple("Pistol", "Launcher", false), std::tuple("Pistol", "Flamer", true), std::tuple("Rifle", "WaveGun", false), std::tuple("Rifle", "Seeker", true)}) {
        SCOPED_TRACE(std::string(held) + " " + found);
        hands->BibliotBroni->WeaponsInf = {{weapon("Pistol"), 0}, {weapon("Rifle"), 57}};
        hands->WybieramBron(weapon(held), true);
        const Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
        lying->WeponObj = weapon(found);
        if (fires) {
            hands->HideGunOff();
            hands->OnFireStart(true);
        }
        lying->Collect({});
        EXPECT_EQ(hands->WybranaBrom, weapon(found));
        EXPECT_GE(hands->BibliotBroni->GetWeaponClassByGun(weapon(found))->Ile, weapon(found)->MagazineT);
        const UI_Weapons& corner = *play.FindA<UI_Weapons>();
        EXPECT_TRUE(corner.word->Text->Text().starts_with(Language::Text(std::string("Weapon_") + found) + ": ")) << "it is named at once";
        play.Run(0.15f);
        if (fires) play.Picture(std::string("found-in-a-fight-") + found);
        EXPECT_EQ(corner.WeaponImage->GetSprite(), weapon(found)->IconGun) << "he sees where it is";
        play.Run(4);   // the word is gone, and his shot
    }
}

// At home, in words that are still true when he reads them in a later zone, and not zones before it is of use.
TEST(Notices, TellWhatABuildingTokenIsFor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    int& zone = DataCr::instance->InstDataKlas->Level;
    for (zone = 1; zone < 3; ++zone) {
        Actions::ZebranoTakieZasoby.Raise(Zasoby::BuildingTokens, 1);
        EXPECT_FALSE(MagaerKomunikatow::instance->HasNews()) << zone;
    }
    Actions::ZebranoTakieZasoby.Raise(Zasoby::BuildingTokens, 1);
    ASSERT_TRUE(play.RunUntil([] { return LastTold().starts_with("You found a building token."); }, 20)) << LastTold();
    EXPECT_NE(LastTold().find("zone 4"), std::string::npos) << LastTold() << ": no room takes one before";
}

namespace {

// Waits until it is told to end; `started` writes down who began.
struct Moment : MyEvent {
    Moment(std::string name, std::vector<std::string>& started) : name(std::move(name)), started(started) {}
    void StartEvent(MyEventManager&) override {
        started.push_back(name);
        isRunning = true;
    }
    void CancelEvent() override {}
    std::string name;
    std::vector<std::string>& started;
};
struct Jump : Moment {
    using Moment::Moment;
};
// Begins, but waits until the ship allows it.
struct Attack : Moment {
    using Moment::Moment;
    void StartEvent(MyEventManager&) override { started.push_back(name); }
};
// Over as soon as it begins.
struct Flash : Moment {
    using Moment::Moment;
    void StartEvent(MyEventManager& manager) override {
        started.push_back(name);
        manager.EventCompleted(this);
        started.push_back(name + " is over");
    }
};

}

TEST(ShipEvents, RunOneAfterTheOther) {
    Play play;
    Ref<MyEventManager> manager = Object::Create("events")->Add<MyEventManager>();
    std::vector<std::string> started;
    auto attack = std::make_shared<Moment>("attack", started);
    manager->AddEvent(attack);
    manager->AddEvent(std::make_shared<Flash>("flash", started));
    auto jump = std::make_shared<Jump>("jump", started);
    manager->AddEvent(jump);
    EXPECT_EQ(started, (std::vector<std::string>{"attack"}));
    EXPECT_TRUE(manager->CzyTegoRodzajuEventJestWQue(typeid(Jump)));
    EXPECT_TRUE(manager->CzyTegoRodzajuEventJestWQue(typeid(Moment)));
    manager->EventCompleted(attack.get());
    EXPECT_EQ(started, (std::vector<std::string>{"attack", "flash", "jump", "flash is over"}));
    EXPECT_FALSE(manager->CzyTegoRodzajuEventJestWQue(typeid(Moment)));   // a derived one does not count
    play.Frame();
    manager->EventCompleted(nullptr);   // nobody's end frees the manager, but what runs isn't started twice
    EXPECT_EQ(started.size(), 4u);
    manager->EventCompleted(jump.get());
    EXPECT_TRUE(manager->EventsInQue.empty());
    manager->AddEvent(std::make_shared<Attack>("attack", started));
    manager->EventCompleted(nullptr);
    EXPECT_EQ(started.size(), 5u);
}

TEST(ShipEvents, OnlyTheShipIsSeenWhileItLeaps) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> buttons = play.Find("Canvas_OnlyKasa/Safe");
    MyEventManager& events = *MyEventManager::instance;
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    events.AddEvent(std::make_shared<SkokDoNastLevelu>());
    play.Run(2.5f);
    play.Picture("leap");
    EXPECT_FALSE(buttons->Active());
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 8));   // then the map hides the ship
    EXPECT_TRUE(buttons->ActiveSelf());
    auto leaps = [&] { return events.CzyTegoRodzajuEventJestWQue(typeid(SkokDoNastLevelu)); };
    EXPECT_TRUE(leaps()) << "others wait until he is back";
    EXPECT_TRUE(play.RunUntil([&] { return !leaps(); }, 20));
    EXPECT_TRUE(MyFunction::Shared()->CameraRig()->HasTarget(MyFunction::Shared()->Player));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Who has seen one leap sees the next ones at more than twice the pace, and then time runs as ever.
TEST(ShipEvents, LaterLeapsAreShorter) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->InstDataKlas->Level = DataCr::instance->InstDataKlas->OdblokowanyLevel = 3;
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    MyEventManager::instance->AddEvent(std::make_shared<SkokDoNastLevelu>());
    EXPECT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 4.5f));
    EXPECT_TRUE(play.RunUntil([] { return !UI_Space::instance; }, 5));
    play.Run(0.5f);
    EXPECT_EQ(Time::Scale(), 1);
}

// Whoever presses something on the way gets there at once, and all has happened.
TEST(ShipEvents, APressShortensALeap) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PlayerData& saved = *DataCr::instance->InstDataKlas;
    saved.Level = saved.OdblokowanyLevel = 2;
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    MyEventManager& events = *MyEventManager::instance;
    events.AddEvent(std::make_shared<SkokDoNastLevelu>());
    float took = 0;
    const auto hurriesUntil = [&](const std::function<bool()>& there) {
        for (; !there() && took < 20; took += 0.25f + 2 / 60.0f) play.Press(Key::Enter), play.Run(0.25f);
    };
    hurriesUntil([] { return UI_Space::instance.Alive(); });
    hurriesUntil([] { return !UI_Space::instance; });
    EXPECT_LT(took, 5);
    EXPECT_EQ(saved.Level, 3);
    EXPECT_FALSE(DataCr::instance->LoadBool(GameMenager::AreaWon));
    EXPECT_TRUE(play.RunUntil([&] { return !events.CzyTegoRodzajuEventJestWQue(typeid(SkokDoNastLevelu)); }, 5));
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// One that had to wait for the end of an attack is dropped when the map has opened the area meanwhile.
TEST(ShipEvents, ALeapIsNotMadeTwice) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MyEventManager& events = *MyEventManager::instance;
    ManagerEventowyNaStatku::instance->JestAtakNaStatek = true;
    events.AddEvent(std::make_shared<SkokDoNastLevelu>());
    play.Run(2);
    EXPECT_FALSE(events.EventsInQue.empty());
    ManagerEventowyNaStatku::instance->JestAtakNaStatek = false;
    EXPECT_TRUE(play.RunUntil([&] { return events.EventsInQue.empty(); }, 3));
}

// He boards when it is due, and comes back with the area won: the lander opens only after the leap.
TEST(ShipEvents, AnAttackThatWaitsForHimHoldsUpNoLeap) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::RozladowywanieZdobytychZasobow);
    MyEventManager::instance->AddEvent(std::make_shared<OdpalAtakNaStatek>());
    play.Run(1);
    MyEventManager::instance->AddEvent(std::make_shared<SkokDoNastLevelu>());
    EXPECT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 15));
}

// The opening leads him through the build menu, which the announcement would take from him.
TEST(ShipEvents, NewRoomsAreAnnouncedAfterTheOpening) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr& store = *DataCr::instance;
    store.InstDataKlas->OdblokowanyLevel = 3;
    for (bool done : {false, true}) {
        store.SaveBool(SavedKeys::OpeningDone, done);
        StoreManager::instance->UpdateNaCoMnieStac();
        EXPECT_EQ(MyEventManager::instance->CzyTegoRodzajuEventJestWQue(typeid(NowaCzescStatkuOdbl)), done);
    }
}
