/*
 * Plays real games up to the GameOver window and checks what a death costs, what is still lost
 * after the program is closed, and what a winner gets to see before he goes home. The cargo is
 * read from the list in the current GameMenager, so a test must first begin a trip and only then
 * fill or count it. Losses are checked twice over, in that list and in the texts on the card. The
 * last test needs neither death nor victory: it only measures two labels of an icon.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/data/Files.h"
#include "engine/language/Language.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/save/DataCr.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/GameOverLeaderboardPanel.h"
#include "game/ui/windows/GameOver_UI.h"
#include "tests/support/Way.h"

// Gives the live list, not a copy, so Hold().clear() empties the ship itself. It goes through
// GameMenager::instance at every call; keep no reference to it from one Play to the next.
static std::vector<Zasoby::ItemType>& Hold() { return GameMenager::instance->MagazynStatkuOB->CoNaStatku; }
// The list has one entry for each piece, so the amount is the number of equal entries: after
// Dodanie(Zasoby::Wood, 7) on an empty hold it is 7.
static int Aboard(Zasoby::ItemType type) { return static_cast<int>(std::ranges::count(Hold(), type)); }

// Half of the common goods, all of the rare ones, nothing of what he can't do without.
TEST(GameOver, DeathTakesPartOfTheCargo) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // Whatever the trip began with would upset the exact counts below.
    Hold().clear();
    // An odd amount shows which way the half is rounded: of 7 pieces 3 are lost and 4 stay. Water
    // keeps its 3 and Fuel its 1, while both BuildingTokens go.
    GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::Wood, 7);
    GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::Water, 3);
    GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::BuildingTokens, 2);
    GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::Fuel, 1);
    MyFunction::Shared()->Player->Get<DeathEffectManager>()->TestDeath();
    // The card does not come at once, so the game runs on until it is open. Without it the counts
    // below would say nothing, hence the assertion that ends the test.
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 5));
    EXPECT_EQ(Aboard(Zasoby::Wood), 4);
    EXPECT_EQ(Aboard(Zasoby::Water), 3);
    EXPECT_EQ(Aboard(Zasoby::BuildingTokens), 0);
    EXPECT_EQ(Aboard(Zasoby::Fuel), 1);
    play.Run(2);
    play.Picture("card-lost");
    std::vector<std::string> shown;
    // Makes one string of each icon: the amount, then, if its Lost label is active, that label and
    // the Use label. Wood gives 7, -3 and "lost: 3", together "7-3 lost: 3". Water lost nothing
    // and stays a bare "3".
    for (Object* icon : play.Find("GameOver/Card/Band/Goods")->Children()) {
        shown.push_back(icon->FindChild("Count/Amount")->Get<Label>()->Text());
        if (icon->FindChild("Lost")->Active()) shown.back() += icon->FindChild("Lost")->Get<Label>()->Text() + " " + icon->FindChild("Use")->Get<Label>()->Text();
    }
    // The amount on the card is the one from before the loss, and the order is that in which the
    // goods were loaded above.
    EXPECT_EQ(shown, (std::vector<std::string>{"7-3 lost: 3", "3", "2-2 lost: 2", "1"}));
    EXPECT_FALSE(play.FindA<GameOver_UI>()->leaderboardPanel);
}

// Whoever ends the program on that card has died all the same: the goods are gone, and nobody offers him the fight again.
TEST(GameOver, ClosingTheGameUndoesNoDeath) {
    // With false the second game opens the folder as the first one left it when it ended; with
    // true it opens the copy taken while the card was still up, as if the program had been cut off
    // there.
    for (bool killed : {false, true}) {
        SCOPED_TRACE(killed);
        // Declared ahead of both games, so the folders are still there when the games are
        // destroyed.
        OwnFolder home, asItLay;
        Engine::Options options;
        options.dataFolder = home.path;
        {
            // Lives only in this inner block: the first game must be over before another starts on
            // the same data.
            Play play("", options);
            ASSERT_TRUE(BeginAboard(play) && GoToPirates(play));
            // A reference to the shared Ref, not a copy, so that the wait below notices the
            // captain even if he is put there only later.
            const Ref<Object>& captain = MyFunction::Shared()->Player;
            ASSERT_TRUE(play.RunUntil([&] { return captain && captain->Active(); }, 10));
            play.Run(1);
            Hold().clear();
            GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::Wood, 7);
            captain->Get<DeathEffectManager>()->TestDeath();
            ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 5));
            play.Frame();
            // The copy on the next line is worth something only if the death has already been
            // written down.
            ASSERT_TRUE(DataCr::instance->LastLocalSaveSucceeded());
            // Has to happen while the first game still runs; whatever its end may write must not
            // get into asItLay.
            for (const std::string& name : Files::List(home.path)) Files::Write(asItLay.path + "/" + name, Files::Read(home.path + "/" + name));
        }
        if (killed) options.dataFolder = asItLay.path;
        Play play("", options);
        GameLaunchFlow::StartSelectedSlot("GamePlay");
        EXPECT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 10));
        // No question may be waiting here, since that is where the lost fight could be offered
        // again.
        EXPECT_FALSE(play.IsOpen("WindowTwoBtn_UI"));
        // The wood may lie in the hold or in the ship's stores by now, so both are added up. Of 7
        // pieces 3 were lost, and the sum has to be 4 wherever they lie.
        EXPECT_EQ(Aboard(Zasoby::Wood) + ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Wood), 4);
    }
}

// The trip waits for the button behind the card, and the button works once.
TEST(GameOver, AWinnerSeesHisBestsAndGoesHome) {
    // One run of the test: the shape of the screen, and the kills written into the expedition.
    // With 0 kills there is no new best to show, and he gets neither perk nor rifle.
    struct Trip {
        bool upright;
        int beaten;
    };
    for (auto [upright, beaten] : {Trip{false, 12}, {true, 12}, {false, 0}}) {
        SCOPED_TRACE(beaten);
        Engine::Options options;
        if (upright) options.width = 720, options.height = 1560;
        Play play("", options);
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        GameMenager& flow = *GameMenager::instance;
        DataCr::instance->InstDataKlas->Leaderboards->CurrentExpeditionKills = beaten;
        flow.WybraneMiejsceNaMapie->setMiejsca->OstaniWArea = true;
        flow.MagazynStatkuOB->Dodanie(Zasoby::Coins, 17);
        flow.MagazynStatkuOB->Dodanie(Zasoby::Ruda, 5);
        for (Zasoby::ItemType type : {Zasoby::Wood, Zasoby::Uranium, Zasoby::Potato, Zasoby::KomoraHiber}) flow.MagazynStatkuOB->Dodanie(type, 2);
        // With the 2 kinds and the 4 kinds above, these 7 make at least 13, so the counters and
        // the card are crowded when their scale is checked.
        const auto many = {Zasoby::Gems, Zasoby::Water, Zasoby::Mieso, Zasoby::NasionaRosliny1, Zasoby::NasionaRosliny2, Zasoby::NasionaRosliny3, Zasoby::NasionaRosliny4};
        for (Zasoby::ItemType type : many) flow.MagazynStatkuOB->Dodanie(type, 1);
        if (beaten > 0) {
            flow.PerkDataSO->DodajPerkiZdobytePozaGra("Perks/Shield");
            Assets::Find<WeaponObject>("Weapons/Rifle")->Wyprobuj();
        }
        play.Run(0.2f);
        play.Picture(upright ? "hold-full-upright" : "hold-full");
        // The row may shrink to fit so many kinds, but must stay above 0.8 of its size.
        EXPECT_GT(play.Find("Canvas_Game/Safe/Counters/Resources")->LocalScale().x, 0.8f) << "too small to tell one from the other";
        flow.PlaceWon();
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 3));
        play.Run(4);
        for (Object* row : play.Find("GameOver/Card/Band")->Children()) EXPECT_GT(row->LocalScale().x, 0.7f);
        play.Picture(upright ? "card-won-goods-upright" : "card-won-goods");
        for (const Ref<Label>& text : play.Find("GameOver/Card/Band")->GetAllBelow<Label>()) EXPECT_NE(text->Text(), "Rifle") << "he leaves it behind";
        play.Run(3);
        play.Picture(upright ? "card-won-upright" : beaten ? "card-won" : "card-won-quiet");
        const GameOver_UI& card = *play.FindA<GameOver_UI>();
        ASSERT_TRUE(card.leaderboardPanel);
        // 12 kills must count as a new best, and 0 must not.
        EXPECT_EQ(card.leaderboardResult.BeastwatchNewBest, beaten > 0);
        // A winner keeps everything: both pieces of wood are still there, where a death would have
        // taken one.
        EXPECT_EQ(Aboard(Zasoby::Wood), 2);
        Ref<Button> button = play.Find("GameOver/Card/Continue")->Get<Button>();
        // Raised twice with no frame in between, like a hasty double click; the second one must
        // change nothing.
        button->clicked.Raise();
        button->clicked.Raise();
        // Both must hold at the same moment: the card is still open while the ship is already
        // loaded behind it.
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver") && Scenes::IsLoaded("MyShip"); }, 15));
        play.Run(1);
        play.Picture(upright ? "card-leap-upright" : "card-leap");
        EXPECT_EQ(GameMenager::instance->TextResources_Manager_InMiniShip->object->ChildCount(), 0u) << "the next trip would begin with these";
    }
}

// A name may be long, but its end must not sink below the upper edge of the Use text. Each perk in
// AllPerks is tried in both languages, on a single copy of the icon whose texts are exchanged.
TEST(GameOver, NoPerksNameRunsIntoWhatItIsFor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> icon = Copy(Templates::Find("Hud/Haul"), play.Find("Canvas_Game/Safe"));
    Label &name = *icon->FindChild("Name")->Get<Label>(), &use = *icon->FindChild("Use")->Get<Label>();
    for (const char* language : {"pl", "en"}) {
        Language::Set(language);
        use.SetText(Language::Text("HaulFor/Perk"));
        // Label position plus a place inside the label gives a height both labels can be compared
        // by. Here it is the upper edge of the first character, taken once per language because
        // the Use text is the same for all perks.
        const float top = use.Rectangle().AnchoredPosition().y + use.AreasOf(0, 1).front().Max().y;
        for (const Ref<Perk>& perk : Assets::Find<PerkData>("Captain/Perks")->AllPerks) {
            name.SetText(Language::Text(perk->GetTytulNameForTransl()));
            // The lower edge of the last character counts, so a wrapped name is judged by its last
            // line. With top at -20, a name that ends at -18 passes and one that ends at -22
            // fails.
            EXPECT_GE(name.Rectangle().AnchoredPosition().y + name.AreasOf(0, name.CharacterCount()).back().y, top) << name.Text();
        }
    }
}
