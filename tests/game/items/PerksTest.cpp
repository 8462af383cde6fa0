/*
 * Plays the game in simulated time to check perks: how they are offered, taken, carried to the
 * next place and ended, and what they do to guns, life and enemies. A test builds a Play, brings
 * the captain to a ship or planet, then steps time by seconds or until a condition holds. Most
 * state is shared: the PerkData asset "Captain/Perks" lists what helps him in Used_perks_List, and
 * DataCr::instance holds the Level and Stage on which offers depend. So Level is set before the
 * perks are asked for, and a wait that later lines rely on is mostly an ASSERT.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/language/Language.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/damage/BlastDamage.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/combat/shots/Projectiles.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hud/bars/HealthBar.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/items/loot/PickUp_Perk.h"
#include "game/items/loot/PickUps.h"
#include "game/items/perks/DiscoBall.h"
#include "game/items/perks/FlyingPerks.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/items/perks/PerkWeapons.h"
#include "game/items/perks/Perks_Ikon.h"
#include "game/items/perks/Perks_Window.h"
#include "game/items/perks/TameCloud.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/save/SavedKeys.h"
#include "game/scenery/Switches.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Who leaves a planet takes a perk along to the next one; behind the last place none is offered.
TEST(Perks, AreChosenWhereTheTripGoesOn) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    // Leaving opens the choice of perks while the planet stays loaded; it is unloaded after Enter
    // has taken a card. The check 1.5 seconds later would catch a lander that starts by itself.
    MojaPlaneta::instance->NaWejscieDoTeleportExit();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 3));
    play.Run(1.5f);
    EXPECT_TRUE(Scenes::IsLoaded("Planeta")) << "the lander waits";
    play.Picture("perk-choice");
    play.Press(Key::Enter);
    // Waits for the old planet to go before waiting for a new one. Without this step the next wait
    // would be met at once by the planet he is just leaving.
    ASSERT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("Planeta") && Scenes::IsLoaded("UI_Space"); }, 8));
    EXPECT_EQ(Time::Scale(), 1);
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 12));
    play.Run(1);
    // One card was taken, so one entry must have survived the change of scenes. An empty list
    // would mean that the perk was dropped on arrival, two that it was added again.
    EXPECT_EQ(perks.Used_perks_List.size(), 1u) << "it holds at the next place";
    // The same call from the second place leads to the end of the game. Perk_UI is looked for
    // after GameOver has opened, so a choice that is merely late in the first moments can't decide
    // the result.
    MojaPlaneta::instance->NaWejscieDoTeleportExit();
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 8));
    EXPECT_FALSE(play.IsOpen("Perk_UI"));
}

// On an upright phone what a perk does stands beside its card, and is as much a part of it.
TEST(Perks, AreTakenByTheirDescriptionToo) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginAboard(play));
    Scenes::Load("Perk_UI", LoadMode::OnTop);
    play.Run(1.5f);
    // The perk is noted before the tap, because the card may be gone once it is taken. The last
    // check compares this very object, so taking the neighbour's card would fail although the list
    // has the right length.
    const Ref<Perk> offered = play.Find("Perk choice/Panel/Card 2")->Get<Perks_Ikon>()->perk;
    play.Tap(Device::PlaceOf(*play.Find("Perk choice/Panel/Card 2/Effect")) + Vector2(60, 110));
    play.Run(1);
    const PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    ASSERT_EQ(perks.Used_perks_List.size(), 1u);
    EXPECT_EQ(perks.Used_perks_List[0], offered);
}

// Their cards tell them in words.
TEST(Perks, DoWhatTheirCardsSayInNumbers) {
    Play play;
    // Gives the template that a flying perk brings along. The static_cast isn't checked at run
    // time, so pass names of assets that really are a SpamFlyObiekt; Popcorn, for one, is looked
    // up among the templates instead.
    const auto brought = [](const char* perk) { return static_cast<SpamFlyObiekt&>(*Assets::Find<Perk>(perk)).PrefabDoZesp; };
    const DiscoBall& ball = *brought("Perks/DiscoBall")->Get<DiscoBall>();
    const Ref<Object> shower = brought("Perks/Shower");
    // Pairs the end of a text key with the numbers its card must name. They are read from the
    // running code and the templates, so whoever changes a value there must change the text too.
    // The shower's first number is twice its switchInterval: an interval of 2 has to read as 4.
    const std::pair<const char*, std::vector<float>> cards[] = {
        {"BugSpray", {BugSpray::Interval(1)}},
        {"RedSpray", {BugSpray::Interval(1)}},
        {"FlyingHeart", {PickUp_Life::Heals}},
        {"DiscoBall", {ball.Lasts, ball.Pause}},
        {"Shower", {2 * shower->Get<WlaczWylaczAnim>()->switchInterval, static_cast<float>(shower->GetBelow<CameraSpawner>(true)->liczbaObiektow)}},
        {"Popcorn", {static_cast<float>(Templates::Find("Perks/Pop")->Get<BlastDamage>()->Damage)}},
        {"TameCloud", {brought("Perks/TameCloud")->Get<TameCloud>()->Pause}},
    };
    for (const auto& [perk, numbers] : cards) {
        const std::string text = Language::Text("_Perk_Opis_" + std::string(perk));
        // The blanks on both sides keep a 5 from being found in 15 or 0.5. They also bind the
        // texts: a number at the very end of a card, or right before a comma or a percent sign,
        // isn't found.
        for (float number : numbers) EXPECT_NE(text.find(" " + FormatNumber(number, "0.#") + " "), std::string::npos) << text << " " << number;
    }
}

// Most can be taken again and count twice: their cards say so.
TEST(Perks, TheirCardsSayWhenHeHasOne) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    for (bool has : {false, true}) {
        // The second round replaces the list with all he can find, whatever Enter added in the
        // first. So the mark "Again" must be off on all cards in the first round and on in the
        // second. Nothing is activated here; the list alone decides.
        if (has) perks.Used_perks_List = perks.Found();
        Scenes::Load("Perk_UI", LoadMode::OnTop);
        play.Run(1.5f);
        for (const Ref<Perks_Ikon>& card : play.FindA<Perks_Window>()->perkIcons) EXPECT_EQ(card->object->FindChild("Again")->Active(), has) << card->perk->name;
        play.Press(Key::Enter);
        play.Run(1.5f);
    }
}

// A perk with GO_JakoIkonka is shown by an object below the picture, others by the picture itself.
// One pickup is given both kinds in turn, since pooled pickups are used again and must not keep
// the look of the perk before.
TEST(Perks, AFoundOneMayLookLikeAThing) {
    Play play;
    const Ref<PickUp_Perk> found = Pools::Get("P").Take(Templates::Find("Props/PerkPickUp"), Vector3())->Get<PickUp_Perk>();
    const SpriteRenderer& picture = *found->SpriteRenderer;
    const Ref<Perk> thing = new Perk, shield = Assets::Find<Perk>("Perks/Shield");
    thing->GO_JakoIkonka = true;
    thing->GO_Ikonka = Templates::Find("Props/WeaponPickUp");
    // The order thing, shield, thing tests the change in both directions: children go 1, 0, 1 and
    // the picture's alpha 0, 1, 0. The frame in between leaves time for a removal that isn't done
    // at once.
    for (const Ref<Perk>& perk : {thing, shield, thing}) {
        found->SetImage(perk);
        play.Frame();
        EXPECT_EQ(picture.object->ChildCount(), perk == thing ? 1 : 0);
        EXPECT_EQ(picture.color.a, perk == thing ? 0 : 1);
    }
}

// Between a planet and the pirate ship that ends the area there is no air to save and no ore to find.
TEST(Perks, ForPlanetsAreNotOfferedWhereNoneFollows) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    // The asset's own list is cut down for this test, so a copy is kept and put back at the end.
    // Keep the checks in between as EXPECTs: an ASSERT that fails would return before the list is
    // restored.
    const std::vector<Ref<Perk>> all = perks.AllPerks;
    // What remains are the perks for planets, and Health. A small choice makes it likely that a
    // planet perk shows up where it may, and Health leaves something to offer where it may not.
    std::erase_if(perks.AllPerks, [](const Ref<Perk>& perk) { return !perk->OnlyOnPlanets && perk->name != "Perks/Health"; });
    for (int area : {1, 2}) {
        DataCr::instance->InstDataKlas->Level = area;
        Scenes::Load("Perk_UI", LoadMode::OnTop);
        play.Run(1.5f);
        // A card may be without a perk when there are fewer perks than cards, so the pointer is
        // tested before OnlyOnPlanets is read.
        const bool offered = std::ranges::any_of(play.FindA<Perks_Window>()->perkIcons, [](const Ref<Perks_Ikon>& card) { return card->perk && card->perk->OnlyOnPlanets; });
        EXPECT_EQ(offered, area == 1);
        play.Press(Key::Enter);
        play.Run(1.5f);
    }
    perks.AllPerks = all;
}

// A trip may begin behind a place that is taken already. What he wins on it is for the one after it.
TEST(Perks, WonBeforeATripHoldWhereverItBegins) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    DataCr& store = *DataCr::instance;
    // These two keys say how far he has come: sector 1 of the present zone is taken. The trip
    // therefore begins at Stage 1, which is checked below, and the perks must work there just as
    // they would at the first place.
    store.SaveInt(SavedKeys::LastZone, store.InstDataKlas->Level);
    store.SaveInt(SavedKeys::LastSector, 1);
    // Perks won outside a trip are given by the name of their asset. They wait in GetPerkiNaStart
    // until a trip begins; then Shield shows as Tarcza 1, and Health as a full life after he has
    // stepped out.
    for (const char* won : {"Perks/Shield", "Perks/Health"}) perks.DodajPerkiZdobytePozaGra(won);
    ASSERT_TRUE(GoToAPlanet(play));
    ASSERT_EQ(store.InstDataKlas->Stage, 1);
    EXPECT_EQ(perks.Tarcza, 1);
    const Ref<Object> notes = play.FindA<MenagerPowiadomien>()->object;
    // The note about the shield is the second child, so there must be at least two before it is
    // read.
    ASSERT_GT(notes->ChildCount(), 1);
    EXPECT_EQ(notes->Child(1)->GetBelow<Label>()->Text(), "Helps on this mission: Shield\nEach hit takes 1 heart less, but at least 1.");
    ASSERT_TRUE(StepOut(play));
    EXPECT_EQ(Captain()->Get<Life>()->LifeT, Captain()->Get<Life>()->Full());
    // Won while a trip is still running, so it must not be swept away with the perks that end with
    // it. Back on the ship Tarcza is 0 again, and FireRate alone waits for the next start: neither
    // Shield nor Health may still be in line.
    perks.DodajPerkiZdobytePozaGra("Perks/FireRate");
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    EXPECT_EQ(perks.Tarcza, 0) << "the trip is over";
    ASSERT_EQ(perks.GetPerkiNaStart().size(), 1u);
    EXPECT_EQ(perks.GetPerkiNaStart()[0]->name, "Perks/FireRate");
}

// Closed in a trip's first place he wakes at home, and sets out anew: with what helped him, and no more.
TEST(Perks, OfATripThatBrokeOffAtOnceAreForTheNextOne) {
    // The folder lives outside the loop while Play is made anew in each round. Leaving the round
    // closes the game, and the next one starts from what was saved there.
    const OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    // Names are compared rather than objects, because the perks of a closed game can't be matched
    // with those of the next. Sorting makes the order in which they were added irrelevant.
    const auto names = [](const std::vector<Ref<Perk>>& perks) {
        std::vector<std::string> all;
        for (const Ref<Perk>& perk : perks) all.push_back(perk->name);
        std::ranges::sort(all);
        return all;
    };
    std::vector<std::string> helped;
    for (int trip = 0; trip < 3; ++trip) {
        SCOPED_TRACE(trip);
        Play play("", options);
        SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
        if (trip == 0) {
            ASSERT_TRUE(BeginAboard(play));
            Assets::Find<PerkData>("Captain/Perks")->DodajPerkiZdobytePozaGra("Perks/Shield");
            for (const char* item : {"BugSpray", "FlyingHeart"}) {
                gear.GetEquipmentItem(item)->Dodaj(1);
                ASSERT_TRUE(gear.EquipItem(*gear.GetEquipmentItem(item)));
            }
            // Two sprays were added in all and one was equipped, so 1 is left in store. It must
            // still be 1 on the second and third trip: a start that repeats a broken one may not
            // use up another.
            gear.GetEquipmentItem("BugSpray")->Dodaj(1);
        } else {
            GameLaunchFlow::StartSelectedSlot("GamePlay");
            ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
            play.Run(1);
            // The heart was taken off at the end of the round before, so it is put on again here.
            // The trip must still start with the same three helpers: the shield, the spray and one
            // heart, not two.
            ASSERT_TRUE(gear.EquipItem(*gear.GetEquipmentItem("FlyingHeart")));
        }
        ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
        const std::vector<std::string> help = names(Assets::Find<PerkData>("Captain/Perks")->Used_perks_List);
        if (trip == 0) helped = help;
        EXPECT_EQ(help.size(), 3u);
        EXPECT_EQ(help, helped);
        EXPECT_EQ(gear.GetEquipmentItem("BugSpray")->Ile(), 1);
        // Taken off in the middle of the trip, just before the round ends and the game closes. The
        // next start therefore meets gear that no longer matches the perks already at work.
        gear.UnequipItem(*gear.GetEquipmentItem("FlyingHeart"));   // he looks into his gear there
    }
}

// Whatever flies along does so on a pirate ship, too, and the spray hurts there.
TEST(Perks, HelpOnAPirateShip) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    // Set before Found is called, since that leaves out perks whose FromLevel is higher than the
    // present Level.
    DataCr::instance->InstDataKlas->Level = 3;
    std::vector<Ref<SpamFlyObiekt>> flying;
    for (const Ref<Perk>& perk : perks.Found()) {
        auto* flies = dynamic_cast<SpamFlyObiekt*>(perk.get());
        // Keeps what flies along and the red spray. The cast gives null for a perk that doesn't
        // fly, so RedSpray is won like the others but not put on the list of things to look for,
        // as it has no PrefabDoZesp.
        if (perk->OnlyOnPlanets || (!flies && perk->name != "Perks/RedSpray")) continue;
        perks.DodajPerkiZdobytePozaGra(perk->name);
        if (flies) flying.push_back(Ref<SpamFlyObiekt>(flies));
    }
    ASSERT_TRUE(GoToPirates(play));
    ASSERT_TRUE(play.RunUntil([] { return Captain() && Captain()->Active(); }, 10));
    // A copy bears the name of its template with "(Clone)" added, which is how it is found here.
    // Each gets up to 3 seconds, because they needn't all appear in the same frame.
    for (const Ref<SpamFlyObiekt>& perk : flying) EXPECT_TRUE(play.RunUntil([&] { return play.Find(perk->PrefabDoZesp->name + "(Clone)").Alive(); }, 3)) << perk->name;
    // No wall may lie on the straight line between the captain and the cold bomb. One put down
    // behind a wall would exist, and pass the check before, but be of no use to him.
    EXPECT_FALSE(Physics::Line(Captain()->Position().XY(), play.Find("Cold bomb(Clone)")->Position().XY(), ContactFilter(OnLayer::Walls, false)));
    // The helpers are switched off so that they can't be the ones who hurt the enemy. His 1000
    // life keeps him standing, and a loss of a single point is enough to end the wait.
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) one->SetActive(false);
    const Ref<Object> enemy = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(5, 1));
    const Ref<Life> life = enemy->Get<Life>();
    life->LifeT = life->LifeMax = 1000;
    EXPECT_TRUE(play.RunUntil([&] { return life->LifeT < 1000; }, 12));
}

// Each time he stepped out of his lander there was one more.
TEST(Perks, WhateverFliesAlongComesOnceToEachPlace) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Assets::Find<PerkData>("Captain/Perks")->DodajPerkiZdobytePozaGra("Perks/DiscoBall");
    ASSERT_TRUE(GoToAPlanet(play));
    play.Find("Planet enemies")->SetActive(false);
    ASSERT_TRUE(StepOut(play));
    // Counts anew at each call and leaves out balls that are switched off, so a spent or pooled
    // one doesn't pass for a second.
    const auto balls = [] { return std::ranges::count_if(FindAll<DiscoBall>(), [](const Ref<DiscoBall>& one) { return one->object->Active(); }); };
    ASSERT_TRUE(play.RunUntil([&] { return balls() == 1; }, 3));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    // He is set down 3 units beside the lander before he asks to enter it, wherever he has
    // wandered meanwhile. Then he goes in and out once more, the very step that must not bring
    // another ball.
    Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() + Vector2(3, 0));
    lander.OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
    play.Run(1);
    lander.OnOnExitClicked();
    ASSERT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 3));
    // A second ball wouldn't have to appear at once, so two seconds pass before the count; checked
    // right away, the test could succeed too early.
    play.Run(2);
    EXPECT_EQ(balls(), 1);
    MojaPlaneta::instance->NaWejscieDoTeleportExit();
    ASSERT_TRUE(TakePerk(play));
    ASSERT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("Planeta"); }, 8));
    EXPECT_EQ(balls(), 0);
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 12) && StepOut(play));
    // More than one is allowed here, unlike above: the perk taken on leaving may itself be a disco
    // ball, and that one counts twice.
    EXPECT_TRUE(play.RunUntil([&] { return balls() > 0; }, 3));
}

// It went on freezing whoever came to where it had been.
TEST(Perks, AColdBombGoesOffOnce) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector2 place = Captain()->Position().XY();
    const Ref<Object> bomb = Copy(Templates::Find("Perks/ColdBomb"), place), cloud = bomb->FindChild("Cloud");
    EXPECT_TRUE(play.RunUntil([&] { return cloud->Active(); }, 1));
    play.Run(0.5f);
    play.Picture("cold-bomb");
    ASSERT_TRUE(play.RunUntil([&] { return !cloud->Active(); }, 3));
    // Moves him 4 units off and back again, so that he comes to the place afresh instead of having
    // stood there all the time. The short run between lets physics notice that he was gone.
    Captain()->Get<Body>()->SetPosition(place + Vector2(0, 4));
    play.Run(0.1f);
    Captain()->Get<Body>()->SetPosition(place);
    // An expected false means that the whole second passes without the cloud coming back, so this
    // line costs its full time whenever the test succeeds.
    EXPECT_FALSE(play.RunUntil([&] { return cloud->Active(); }, 1));
}

// He reads what it does when it begins to help him, long after he took it; on an upright phone beside his task.
TEST(Perks, AreExplainedOnTheTripTheyAreFor) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<PickUp_Perk> found = Copy(Templates::Find("Props/PerkPickUp"), Captain()->Position())->Get<PickUp_Perk>();
    // The perk is chosen by hand and collected by a direct call, so neither chance nor a touch
    // decides what he gets. Damage is expected by name in the note further down.
    found->SetImage(Assets::Find<Perk>("Perks/Damage"));
    found->Collect({});
    play.Run(0.5f);
    play.Picture("perk-found");
    GameMenager::instance->GotToMyShipPoWalce();
    // The instance is tested first, because there is no Hangar until the ship's scene has brought
    // one. Setting out has to wait until he has landed.
    ASSERT_TRUE(play.RunUntil([] { return Hangar::instance && Hangar::instance->Wyladowal; }, 15));
    ASSERT_TRUE(GoToAPlanet(play));
    const Ref<Object> notes = play.FindA<MenagerPowiadomien>()->object;
    ASSERT_GT(notes->ChildCount(), 0);
    EXPECT_TRUE(notes->Child(0)->GetBelow<Label>()->Text().starts_with("Helps on this mission: Hot shots\nShots of your pistol"));
    play.Run(0.7f);
    play.Picture("perk-helps");
    constexpr float Task = 400;   // pixels, where a long one begins
    // The right edge of the note must stay left of where the task begins, or the two would overlap
    // on the narrow screen.
    EXPECT_LT(notes->Child(0)->Get<RectTransform>()->WorldRect().Max().x, Task);
}

TEST(Perks, ARocketFliesAtWhomHeFights) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> enemy = Copy(Templates::Find("Enemies/Target"), Captain()->Position() + Vector3(-6, 2));
    enemy->Get<Life>()->LifeMax = enemy->Get<Life>()->LifeT = 100;
    Captain()->GetBelow<RocketLauncher>(true)->Aktywuj(1);
    const auto flies = [] { return FindAny<HomingProjectile>().Alive(); };
    // Together these two lines pin the first launch to between 4.8 and 5.2 seconds after Aktywuj.
    // A change to the launcher's pause has to be followed here.
    EXPECT_FALSE(play.RunUntil(flies, 4.8f));
    ASSERT_TRUE(play.RunUntil(flies, 0.4f));
    EXPECT_LT(FindAny<HomingProjectile>()->object->ToWorld().right.x, -0.7f) << "he stands in a narrow tunnel";
    DestroyNow(enemy);
    // The rocket in flight must be gone first, or the next wait would find it and prove nothing
    // about a launch without an enemy.
    ASSERT_TRUE(play.RunUntil([&] { return !flies(); }, 6));
    EXPECT_TRUE(play.RunUntil(flies, 10)) << "nobody is there";
}

// A longer life is full where it has grown, also after he sat in his lander, and the bar shows it.
TEST(Perks, ABigHeartCanBeSeenAndFelt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Life& life = *captain->Get<Life>();
    // Copied as a number, since life is a reference to the living component and shows the new
    // value after the perk.
    const int before = life.LifeT;
    const float length = FindAny<CaptainGauge>()->object->Get<RectTransform>()->Size().x;
    // Switched off, he is as he is while he sits in the lander. The perk is activated in that
    // state, so the longer life has to be there, and be filled, once he is switched on again.
    captain->SetActive(false);
    Assets::Find<Perk>("Perks/Health")->Activate(*Assets::Find<PerkData>("Captain/Perks"), captain);
    captain->SetActive(true);
    play.Run(2);
    play.Picture("perk-heart");
    // A fifth more, in whole numbers: 20 becomes 24, and 12 becomes 14 because 12 / 5 gives 2.
    EXPECT_EQ(life.LifeT, before + before / 5);
    EXPECT_EQ(life.LifeT, life.Full());
    EXPECT_GT(FindAny<CaptainGauge>()->object->Get<RectTransform>()->Size().x, length);
}

TEST(Perks, AFlyingHeartIsThereForWhoNeedsIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<Life> life = captain->Get<Life>();
    life->LifeT = life->Full() - 3;   // a scratch
    const Ref<Object> heart = Copy(Templates::Find("Perks/FlyingHeart"), captain->Position() + Vector3(3, 2, 0));
    play.Run(3);
    // With 3 points missing the heart must wait; after three seconds it has to be there unused.
    // Once life is down to 5 it comes and heals 3, which makes the 8 expected below.
    ASSERT_TRUE(heart && heart->Active());
    life->LifeT = 5;
    EXPECT_TRUE(play.RunUntil([&] { return life->LifeT == 8; }, 20));
    // The Ref counts as false once its object is destroyed, so a heart that is gone and one that
    // is merely switched off both pass.
    EXPECT_FALSE(heart && heart->Active());
}

// Deals 100 damage at once through ITakeDamage, the way a shot does, with the victim itself named
// as the source. The object must have a component that implements ITakeDamage, as the pointer
// isn't tested.
static void Strike(Object& who) {
    DamageInfo deadly(&who, 100, 0, DamageType::Pocisk);
    who.Get<ITakeDamage>()->TakeDamage(deadly);
}

// What later zones have isn't offered before, nor made, nor found.
TEST(Perks, AreFoundFromTheirZoneOn) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    const Ref<Perk> popcorn = perks.GetPerkByName("Perks/Popcorn");
    // Tests both sides of the border: with a FromLevel of 3, level 2 must not find the popcorn and
    // level 3 must find it exactly once.
    DataCr::instance->InstDataKlas->Level = popcorn->FromLevel - 1;
    EXPECT_EQ(std::ranges::count(perks.Found(), popcorn), 0);
    DataCr::instance->InstDataKlas->Level = popcorn->FromLevel;
    EXPECT_EQ(std::ranges::count(perks.Found(), popcorn), 1);
}

TEST(Perks, ASpareHeartStandsOneDeadlyBlow) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    const Ref<Perk> spare = perks.GetPerkByName("Perks/SpareHeart");
    spare->Activate(perks, nullptr);
    // Put on the list by hand, so that there is an entry for the blow to use up. The list must be
    // empty afterwards, or the heart would save him a second time.
    perks.Used_perks_List.push_back(spare);
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<Life> life = captain->Get<Life>();
    Strike(*captain);
    // Half of his full life, rounded up: 15 gives 8, and so does 16.
    EXPECT_EQ(life->LifeT, (life->Full() + 1) / 2);
    EXPECT_TRUE(perks.Used_perks_List.empty());
    play.Run(0.2f);
    play.Picture("spare-heart");
    Strike(*captain);
    play.Run(0.1f);
    EXPECT_TRUE(MyFunction::Shared()->PlayerIsDead);
}

TEST(Perks, PopcornTakesNeighboursAlong) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    const Ref<Object> captain = MyFunction::Shared()->Player;
    perks.GetPerkByName("Perks/Popcorn")->Activate(perks, nullptr);
    // Comes after Activate, so that the popcorn is already in the perk data when the captain's
    // perks are applied to him.
    captain->Get<PlayerPerkAktywator>()->Aktywuj();
    std::vector<Ref<Object>> crowd;
    // They stand in a row 1.6 apart, at 4, 5.6, 7.2 and 8.8 units from him. The first alone is
    // struck, so the others have to fall by the burst of a neighbour.
    for (int i = 0; i < 4; ++i) crowd.push_back(Copy(Templates::Find("Enemies/Roztocz"), captain->Position() + Vector3(4 + 1.6f * static_cast<float>(i), 3)));
    play.Run(0.1f);
    Strike(*crowd[0]);
    play.Run(0.3f);
    play.Picture("popcorn");
    EXPECT_TRUE(play.RunUntil([&] { return std::ranges::none_of(crowd, [](const Ref<Object>& one) { return one && one->Active(); }); }, 2)) << "one sets off the next";
}

TEST(Perks, ATameCloudStrikesWhoComesNear) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 captain = MyFunction::Shared()->Player->Position();
    const Ref<Object> cloud = Copy(Templates::Find("Perks/TameCloud"), captain + Vector3(-2, 2)), mite = Copy(Templates::Find("Enemies/Roztocz"), captain + Vector3(5, 2));
    const Ref<Object> bolt = cloud->FindChild("Bolt");
    const Ref<Life> life = mite->Get<Life>();
    // Remembers the mite's usual life and raises it to 1000 in one step, so that it is still alive
    // when the bolt comes. Its old life is given back afterwards, so that it can be killed.
    const int usual = std::exchange(life->LifeT, 1000);   // the crew fights, too
    ASSERT_TRUE(play.RunUntil([&] { return bolt->Active(); }, 5));
    life->LifeT = usual;
    play.Run(0.06f);
    play.Picture("tame-cloud");
    EXPECT_TRUE(play.RunUntil([&] { return !mite || !mite->Active(); }, 8));
}

TEST(Perks, AMagnetGathersEnemiesWhereHeCanShootThem) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 captain = MyFunction::Shared()->Player->Position();
    const Ref<Object> magnet = Copy(Templates::Find("Perks/Magnet"), captain + Vector3(-5, 14));   // wherever there is room
    const Ref<Object> wasp = Copy(Templates::Find("Enemies/Wasp"), captain + Vector3(-9, 9));
    wasp->Get<Life>()->LifeT = 1000;
    // Measured anew at each call, as wasp and magnet both move.
    const auto away = [&] { return Distance(wasp->Position().XY(), magnet->Position().XY()); };
    play.Run(3);
    EXPECT_TRUE(play.RunUntil([&] { return away() < 2; }, 10));
    play.Picture("magnet");
    EXPECT_NEAR(magnet->Position().y, captain.y, 2);
    // Having been drawn to within 2 units, the wasp must get more than 4 away again. A magnet that
    // held on for good would keep enemies out of every fight.
    EXPECT_TRUE(play.RunUntil([&] { return away() > 4; }, 10)) << "it never gets to him any more";
}

TEST(Perks, NobodyCanHelpDancingUnderADiscoBall) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Vector3 captain = MyFunction::Shared()->Player->Position();
    const Ref<DiscoBall> ball = Copy(Templates::Find("Perks/DiscoBall"), captain + Vector3(0, 3))->Get<DiscoBall>();
    // The enemies are made just 0.2 seconds before the ball first plays.
    play.Run(ball->First - 0.2f);   // else one may fall into a pit and miss it
    std::vector<Ref<BehaviourTree>> minds;
    // The size is read before the new one is added, so they stand at 3, 5 and 7 units from him and
    // don't overlap.
    for (const char* kind : {"Snowman", "Kaktus_Enemy", "Zelek"}) minds.push_back(Copy(Templates::Find(std::string("Enemies/") + kind), captain + Vector3(3 + 2 * static_cast<float>(minds.size()), 1))->Get<BehaviourTree>());
    for (const Ref<BehaviourTree>& mind : minds) mind->object->Get<Life>()->LifeT = mind->object->Get<Life>()->LifeMax = 1000;   // the crew fights
    auto think = [&] { return std::ranges::count_if(minds, [](const Ref<BehaviourTree>& mind) { return mind->Enabled(); }); };
    ASSERT_TRUE(play.RunUntil([&] { return think() == 0; }, 1));
    play.Run(1.2f);
    play.Picture("disco-ball");
    // More than a second of the party has passed already, so running its full length again goes
    // beyond its end. By then all three must think again, and the next party must not have begun.
    play.Run(ball->Lasts);
    EXPECT_EQ(think(), 3);
    EXPECT_FALSE(ball->Party->Active());
}

// Its card can be taken again, and counts twice.
TEST(Perks, ASecondDiscoBallPlaysWhenTheFirstHasStopped) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> enemy = Copy(Templates::Find("Enemies/Snowman"), Captain()->Position() + Vector3(3, 1));
    enemy->Get<Life>()->LifeT = enemy->Get<Life>()->LifeMax = 1000;
    std::vector<Ref<DiscoBall>> balls;
    // Both balls start at the same point, so the distance of more than 1 checked below shows that
    // they make room for each other.
    for (int i = 0; i < 2; ++i) balls.push_back(Copy(Templates::Find("Perks/DiscoBall"), Captain()->Position() + Vector3(0, 3))->Get<DiscoBall>());
    ASSERT_TRUE(play.RunUntil([&] { return balls[0]->Party->Active(); }, 5));
    EXPECT_FALSE(balls[1]->Party->Active());
    play.Run(1);
    play.Picture("two-disco-balls");
    EXPECT_GT(Distance(balls[0]->object->Position(), balls[1]->object->Position()), 1);
    // Lands after the end of the first ball's party, when the second must have taken over. Both
    // playing at once would waste the second card.
    play.Run(balls[0]->Lasts);
    EXPECT_TRUE(balls[1]->Party->Active() && !balls[0]->Party->Active());
}

// Cards that tell what a perk is worth to the guns of a beginner.
TEST(Perks, ImproveGunsByWhatTheirCardsSay) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const WeaponObject& pistol = *Assets::Find<WeaponObject>("Weapons/Pistol");
    const ZalogantData& captain = *DataCr::instance->InstDataKlas->PlayerZalogData;
    const float pause = pistol.GetFireRate(true, captain);
    // Activated on the data that the pistol itself reads, and after its pause was measured, so
    // that there is a value to compare with.
    for (const char* perk : {"Perks/FireRate", "Perks/Damage"}) Assets::Find<Perk>(perk)->Activate(*pistol.perkData, nullptr);
    const auto says = [](const char* term, const std::string& number) { return Language::Text(term).find(" " + number) != std::string::npos; };
    // GetFireRate gives a pause, so less is faster: from 0.5 to 0.4 seconds is 100 * (0.5 / 0.4 -
    // 1), or 25% more shots. Rounding takes care of float errors.
    EXPECT_TRUE(says("_Perk_Opis_FireRate", std::to_string(std::lround(100 * (pause / pistol.GetFireRate(true, captain) - 1))) + "%"));
    EXPECT_TRUE(says("_Perk_Opis_Damage", std::to_string(pistol.perkData->DamageInc) + " more")) << "the rifle does 2 without it";
}
