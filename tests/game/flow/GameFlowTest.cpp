/*
 * Plays trips from a planet or from aboard and checks what is left when they are paused, won, lost
 * or broken off: the flow of time, open windows, saves and the number of captains. The tests steer
 * through GameMenager and other shared instances, or through real keys, pad buttons and clicks.
 * Scenes and windows need time to come and go, so a step is usually followed by Run or RunUntil
 * before its result is read. The shared instances belong to the running game and are fetched only
 * once it has begun.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/render/Camera.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/Actions.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/captain/UfoControll.h"
#include "game/crew/CharacterManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Rows.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/items/perks/Perks_Window.h"
#include "game/items/windows/UI_Equipment.h"
#include "game/places/ScenaMiejsceLoader.h"
#include "game/save/DataCr.h"
#include "game/scenery/OffScreen.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/windows/Pause_UI.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

using State = GameMenager::GameState;

// What lies far outside the view sleeps; a look around once a second wakes and sleeps it.
TEST(GameFlow, ThingsFarFromTheViewAreSwitchedOff) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    play.Run(2);
    Ref<Object> thing = Object::Create("thing"), watch = Object::Create("watch");
    // Inactive until its fields are set. The watcher sits on an object of its own, since one on
    // the thing itself would be switched off along with it.
    watch->SetActive(false);
    Ref<AddTuTurnOffWhenOffScreen> listed = watch->Add<AddTuTurnOffWhenOffScreen>();
    listed->MyFunctionSkr = MyFunction::Shared();
    listed->ObiektDoSprawdzenia = thing;
    watch->SetActive(true);
    float height = MyFunction::Shared()->CameraRig()->ScreenSize().y;
    Vector3 middle = MyFunction::Shared()->WorldCamera()->object->Position();
    // Counted in view heights from the middle, where the edge is at 0.5: 0.7 lies just outside and
    // stays awake, 2 lies 1.5 heights beyond the edge and sleeps, and 0 has to wake it again.
    for (auto [away, seen] : {std::pair(0.7f, true), {2.0f, false}, {0.0f, true}}) {   // 1: half a view beyond its edge; enemies pull the view
        thing->SetPosition({middle.x, middle.y + away * height, 0});
        play.Run(1.1f);
        EXPECT_EQ(thing->ActiveSelf(), seen) << away;
    }
}

// Whoever leaves in the middle of slow motion finds time and physics as usual.
TEST(GameFlow, SlowMotionEndsWithTheRun) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    MyFunction::Shared()->SlowMooo(0.02f, 0.4f);
    play.Run(0.3f);
    // Proves that time really was slow; without it the checks below could pass for nothing.
    ASSERT_LT(Time::Scale(), 0.5f);
    GameMenager::instance->FinishCurrentGameplay(false);
    EXPECT_TRUE(play.RunUntil([] { return Time::Scale() == 1; }, 15)) << "the way home is shown a little faster";
    // The scale alone isn't enough: physics would go on in steps of another size if these two kept
    // their slow-motion values.
    EXPECT_FLOAT_EQ(Time::FixedStep(), Time::BaseFixedStep);
    EXPECT_FLOAT_EQ(Time::LargestDelta(), Time::BaseLargestDelta);
}

TEST(GameFlow, PauseHoldsTimeOnceAndARunThatEndsInItLeavesNoneBehind) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    GameMenager& flow = *GameMenager::instance;
    int saves = 0;
    Event<>::Token count = Actions::BeforeSaveZmienne.Add([&saves] { ++saves; });
    flow.BtnPauza();
    // The second press must neither end the pause nor save again.
    flow.BtnPauza();
    play.Run(0.1f);
    // A pause slows time to a hundredth and doesn't stop it.
    EXPECT_NEAR(Time::Scale(), 0.01f, 0.0001f);
    EXPECT_EQ(saves, 1);
    // Removed before he leaves, so that saves on the way home aren't counted and the local counter
    // isn't used after the test.
    Actions::BeforeSaveZmienne.Remove(count);
    flow.GotToMyShipPoWalce();
    EXPECT_TRUE(play.RunUntil([] { return Time::Scale() == 1; }, 15)) << "the way home is shown a little faster";
    EXPECT_FALSE(flow.Pauza);
}

// He opens something as the shuttle leaves, and goes away from the device for an hour.
TEST(GameFlow, NothingHappensToWhoIsAway) {
    for (const std::string window : {"Pause", "UI_Equipment", "Perk_UI"}) {
        SCOPED_TRACE(window);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        MojaPlaneta& planet = *MojaPlaneta::instance;
        planet.OnShipIsFullEvent();
        ASSERT_TRUE(play.RunUntil([] { return Statek::HoldsCaptain(); }, 10));
        if (window == "Pause") play.Press(Key::Escape);
        if (window == "UI_Equipment") UI_Equipment::Open();
        // Nothing above opens Perk_UI: it comes by itself once the shuttle holds him, so for that
        // one waiting is enough.
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen(window); }, 8));
        play.Run(6);
        // An hour as 3600 frames of one second each.
        for (int second = 0; second < 3600; ++second) play.Frame(1);
        EXPECT_TRUE(Scenes::IsLoaded("Planeta"));
        // The perks may not come up while another window is open; they wait until he closes it.
        EXPECT_EQ(play.IsOpen("Perk_UI"), window == "Perk_UI");
        play.Press(Key::Escape);
        ASSERT_TRUE(play.RunUntil([&] { return !play.IsOpen(window); }, 3));
        // After a pause or the equipment the perks come now; after the perks themselves the planet
        // is left.
        EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI") || !Scenes::IsLoaded("Planeta"); }, 8)) << "the trip goes on";
    }
}

// He presses "Pause" just before they come, and would take one unseen with his next press.
TEST(GameFlow, PerksToChooseFromLieAboveAPause) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    GameMenager::instance->PauseUILoader->LoadUI();
    // Asked for right behind the pause, without a frame between them, so the two windows come up
    // together.
    PerkiTriger::instance->Uruchom();
    play.Run(1.5f);
    play.Picture("perks-above-a-pause");
    ASSERT_TRUE(play.IsOpen("Pause") && play.IsOpen("Perk_UI"));
    // Clicks on the screen where the card is, and not on the card itself: if the pause lay on top
    // it would take the click, and the perks would stay open.
    play.Click(Device::PlaceOf(*play.Find("Perk choice/Panel/Card 1")));
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("Perk_UI"));
}

// He opened one just before the place ended, perhaps below the card that ends a trip.
TEST(GameFlow, NoWindowFollowsHimFromAPlace) {
    // Four windows and two ways to end make eight games, each begun afresh.
    for (const std::string window : {"Pause", "UI_Equipment", "UI_Inventory", "Team_UI"}) {
        for (const bool home : {false, true}) {
            SCOPED_TRACE(window + (home ? " home" : " on"));
            Play play;
            ASSERT_TRUE(BeginOnACalmPlanet(play));
            Scenes::Load("Scenes/" + window, LoadMode::OnTop);
            play.Run(6);
            if (home) GameMenager::instance->BtnKoniecGryPoSukcesie();
            else GameMenager::instance->PlaceWon();
            // Hangar::instance is asked for first, as there is none until the ship's scene is
            // there.
            EXPECT_TRUE(play.RunUntil([&] { return home ? Hangar::instance && Hangar::instance->Wyladowal : Scenes::IsLoaded("UI_Space"); }, 10));
            play.Run(0.1f);
            EXPECT_FALSE(play.IsOpen(window));
            // Not exactly 1, because the way home may run faster; a pause left behind would give
            // far less.
            EXPECT_GE(Time::Scale(), 1);
        }
    }
}

// Another window may open by itself over the settings, and either may go first.
TEST(GameFlow, WindowsGiveHimBackAsHeWas) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<DeathEffectManager> captain = MyFunction::Shared()->Player->Get<DeathEffectManager>();
    // Returns the points that one blow of 1 costs him: 0 while a window shields him.
    auto hit = [&] {
        DamageInfo damage(captain->object, 1, 0, DamageType::Pocisk);
        const int before = captain->HitPoints();
        captain->TakeDamage(damage, false);
        return before - captain->HitPoints();
    };
    SettingsDialogController::Show();
    play.Run(0.5f);
    GameMenager::instance->PauseUILoader->LoadUI();
    play.Run(0.5f);
    EXPECT_EQ(hit(), 0);
    // The window opened first also closes first. If each put back what it had found, the settings
    // would make him vulnerable under the pause, and the pause would then leave him shielded for
    // good.
    SettingsDialogController::Close();
    play.Run(0.5f);
    Pause_UI::instance->BtnExit();
    play.Run(0.5f);
    EXPECT_GE(hit(), 1);
}

// B leaves the window in front, and only that one.
TEST(GameFlow, AGamepadLeavesThePause) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    Controller& pad = Controllers::Connect("pad", "Pad");
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::PhysicJoystickV2);
    play.Frame();
    // Waits after each press, so that the window has opened or closed before the next one.
    auto press = [&](PadButton button) {
        play.Press(pad, button);
        play.Run(0.6f);
    };
    press(PadButton::Start);
    ASSERT_TRUE(play.IsOpen("Pause"));
    press(PadButton::Left);   // past the end of the trip
    press(PadButton::Left);
    press(PadButton::A);
    EXPECT_TRUE(SettingsDialogController::IsOpen);
    // Three presses of B do three different things: close the settings, bring the focus back to
    // "Resume", and only then close the pause.
    press(PadButton::B);
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    EXPECT_TRUE(play.IsOpen("Pause"));
    press(PadButton::B);   // back to "Resume"
    EXPECT_TRUE(play.IsOpen("Pause"));
    press(PadButton::B);
    EXPECT_FALSE(play.IsOpen("Pause"));
    EXPECT_EQ(Time::Scale(), 1);
}

// It costs him the zone's way, and one tap is soon done.
TEST(GameFlow, EndingATripAsksFirst) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // Opens the pause with Escape, so it has to be closed beforehand, or the key would close it
    // instead. A failed ASSERT in here leaves only the lambda, not the test.
    const auto answer = [&](const std::string& button) {
        play.Press(Key::Escape);
        play.Run(0.7f);
        play.Click(Device::PlaceOf(*play.Find("Pause/Panel/Buttons/Home")));
        play.Run(0.7f);
        play.Picture("end-mission");
        ASSERT_TRUE(play.IsOpen("WindowTwoBtn_UI"));
        play.Click(Device::PlaceOf(*play.Find("WindowTwoBtn_UI/Panel/Buttons/" + button)));
        play.Run(0.7f);
    };
    // "Left" stays on the trip, "Right" ends it.
    answer("Left");
    EXPECT_TRUE(play.IsOpen("Pause") && play.IsOpen("Planeta"));
    // With "Home" in focus the first Enter brings up the question, and the second, 0.2 s later,
    // may already answer it. That answer must not be the one that ends the trip.
    play.Find("Pause/Panel/Buttons/Home")->Get<Button>()->Select();
    for (int i = 0; i < 2; ++i) {   // a double press, by keys or gamepad
        play.Press(Key::Enter);
        play.Run(0.2f);
    }
    play.Run(0.5f);
    EXPECT_TRUE(play.IsOpen("Pause") && play.IsOpen("Planeta"));
    // Closes the pause, because the next answer opens it again with the same key.
    play.Press(Key::Escape);
    play.Run(0.7f);
    EXPECT_EQ(Time::Scale(), 1);
    answer("Right");
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("MyShip"); }, 5));
}

// And five perks, however the phone is held; of more he sees at once that the list goes on.
TEST(GameFlow, ThePauseShowsSixOfTheCrewWhole) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnAPlanet(play));
    auto& roster = DataCr::instance->InstDataKlas->DictMyZaloganci;
    // A copy, so that it stays valid while the roster grows around it.
    const auto one = roster.begin()->second;
    for (int i = 0; std::size(roster) < 14; ++i) roster["Another " + std::to_string(i)] = one;
    std::vector<Ref<Perk>>& perks = GameMenager::instance->PerkDataSO->Used_perks_List;
    // Both lists are filled before the pause is loaded, which shows them as cards.
    perks.assign(5, GameMenager::instance->PerkDataSO->AllPerks.front());
    GameMenager::instance->PauseUILoader->LoadUI();
    for (const bool upright : {false, true}) {
        SCOPED_TRACE(upright);
        if (upright) HoldUpright();
        play.Run(1);
        play.Picture(upright ? "pause-crew-upright" : "pause-crew");
        const Ref<Object> crew = Pause_UI::instance->KontenerNaCrewKarty;
        // One unit wider on each side, so that rounding doesn't count as cut off: a view from 100
        // to 300 accepts 99 to 301.
        const Rect view = RectTransform::Of(*crew->Parent())->WorldRect(), almost(view.x - 1, view.y - 1, view.width + 2, view.height + 2);
        const auto card = [&](int which) { return RectTransform::Of(*crew->Child(which))->WorldRect(); };
        for (int i = 0; i < 6; ++i) EXPECT_TRUE(almost.Contains(card(i).Min()) && almost.Contains(card(i).Max())) << i;
        // Index 6 is the seventh card and 12 the thirteenth, the first one that no longer fits
        // whole.
        const Rect next = card(upright ? 12 : 6);
        // One corner inside the view and the other outside: the card is cut by the edge, which
        // tells him that the list goes on.
        EXPECT_TRUE(view.Contains(next.Max() - Vector2(1, 1)) && !almost.Contains(next.Min()));
        const Object& row = *Pause_UI::instance->KontenerNaPerki->object;
        const auto area = [](const Object& one) { return RectTransform::Of(one)->WorldRect(); };
        // The first one's lower corner and the fifth one's upper corner are inside, so the perks
        // between them in the row are too.
        EXPECT_TRUE(area(*row.Parent()).Contains(area(*row.Child(0)).Min()) && area(*row.Parent()).Contains(area(*row.Child(4)).Max()));
    }
}

// Ends the ordinary trip and loads the planet again with the whole crew. The place has to be known
// to the flow and started before StartGryZaloga sends them out. The callback refers to locals of
// this function, so the run at the end, in which the scene loads, must stay here.
static void BeginWithAParty(Play& play) {
    ASSERT_TRUE(BeginOnAPlanet(play));
    GameMenager& flow = *GameMenager::instance;
    flow.ZamknijGamePlay();
    play.Run(0.5f);
    flow.SetCurrentGameState(State::GamePlay);
    flow.ScenaMiejsceLoaderSkr->LoadScene("Planeta", [&](Ref<Generowanie_Miejsca> place) {
        flow.GenerowanieMiejscaSkr = place;
        place->object->Get<Place_Manager>()->StartPlanety(1, false, "Party", 1, nullptr);
        flow.StartGryZaloga();
    });
    play.Run(3);
}

// With the whole crew out, whoever falls is followed by the next one; nothing ends while somebody stands.
TEST(GameFlow, InAPartyTheNextOneLeads) {
    Play play;
    BeginWithAParty(play);
    GameMenager& flow = *GameMenager::instance;
    // A reference to the board's own Player, not a copy: when the lead passes on, this name means
    // the new leader.
    const Ref<Object>& leader = MyFunction::Shared()->Player;
    ASSERT_EQ(flow.CharacterManagerSkr->pirateQueue.size(), 4u);
    float start = leader->Position().x;
    play.Hold(Key::D);
    play.Run(1.5f);
    play.Release(Key::D);
    play.Run(1);
    EXPECT_GT(leader->Position().x, start + 3);
    Ref<Object> next = flow.CharacterManagerSkr->pirateQueue.front();
    EXPECT_NEAR(next->Position().x, leader->Position().x - 0.9f, 0.3f);   // they keep up, in a line behind him
    play.Picture("party");
    const Ref<Object> wall = Object::Create("Wall");
    wall->layer = 19;
    wall->SetPosition(leader->Position() + Vector3(1.5f, 0));
    wall->Add<BoxCollider>()->SetSize({0.5f, 50});
    // He stood 1.5 left of the wall and is now 2.5 right of it, while the others are still behind
    // it. It is 50 high, so they can't simply go around.
    leader->Get<Body>()->SetPosition(leader->Position().XY() + Vector2(4, 0));
    play.Run(3);
    EXPECT_LT(Distance(next->Position(), leader->Position()), 3) << "a wall doesn't part them";
    const auto kill = [&](const Ref<Object>& who) {
        DamageInfo end;
        end.Damage = 1000;
        who->Get<ITakeDamage>()->TakeDamage(end);
        play.Run(3);
    };
    // Five set out. The leader, a follower and two more leaders fall, which leaves one; only the
    // fifth death may open "GameOver".
    kill(leader);
    EXPECT_EQ(leader, next);
    kill(flow.CharacterManagerSkr->pirateQueue.back());   // a follower
    EXPECT_EQ(leader, next);
    kill(leader);
    kill(leader);
    EXPECT_FALSE(play.IsOpen("GameOver"));
    kill(leader);
    EXPECT_TRUE(play.IsOpen("GameOver"));
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

TEST(GameFlow, APartyLeavesNobodyBehind) {
    Play play;
    BeginWithAParty(play);
    // The leader and the four in his queue; after the trip one captain has to be left.
    EXPECT_EQ(FindAll<UfoControll>(true).size(), 5u);
    GameMenager::instance->FinishCurrentGameplay(true);
    play.Run(4);
    EXPECT_EQ(FindAll<UfoControll>(true).size(), 1u);
}

// Behind the last ship of the list he goes home, and the map opens the next area.
TEST(GameFlow, TheLastShipOfTheListWinsTheArea) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToPirates(play));
    play.Run(1);
    GameMenager::instance->WybraneMiejsceNaMapie = nullptr;
    DataCr& store = *DataCr::instance;
    // Sets the stage to the length of the level's list, so that the win raised next counts as the
    // last one.
    store.InstDataKlas->Stage = static_cast<int>(GameMenager::instance->GameStageManager->GetGameStageList(store.InstDataKlas->Level).size());
    Actions::TriggerLevelComplete.Raise(Vector3());
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("MyShip"); }, 15));
    // The win is kept in the store, because the window that tells him of it opens only later,
    // aboard.
    EXPECT_TRUE(store.LoadBool(GameMenager::AreaWon));
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 20)) << "nothing told him";
    play.Run(2);
    play.Picture("arena-list-won");
    play.Press(Key::Enter);
    EXPECT_TRUE(play.RunUntil([&] { return store.InstDataKlas->Level == 3; }, 20));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("MyShip") && !Scenes::IsLoaded("UI_Space"); }, 20));
}

// Whoever falls there with the last enemy and is revived flies on to the ships of its list, and leaves nobody behind.
TEST(GameFlow, ThereIsOneCaptainBehindAnArena) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && OpenMap(play));
    UI_Space::instance->BtnArena();
    // The scene may be loaded before he is there, so his being present and active is awaited too.
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Arena_Na_Planecie") && Captain() && Captain()->Active(); }, 8));
    play.Run(3);
    Destroy(Captain());
    play.Run(0.1f);
    // The last enemies go while he is down, so the arena is won without a captain. The loop uses a
    // copy, as switching one off may change the list.
    for (const Ref<Object>& enemy : std::vector(MyFunction::Shared()->EnemyList)) enemy->SetActive(false);
    GameMenager::instance->RevivePlayer();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 15));
    play.Run(4);
    // The revived captain and one brought in with the next scene must not both remain.
    EXPECT_EQ(FindAll<UfoControll>(true).size(), 1u);
}

// The way to the next stage is on the screen when the player goes home: he stays there.
TEST(GameFlow, WhoeverGoesHomeBetweenStagesIsNotTakenAlong) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToPirates(play));
    play.Run(1);
    GameMenager::instance->WybraneMiejsceNaMapie = nullptr;   // a ship of the stage list, not of the map's way
    Actions::TriggerLevelComplete.Raise(Vector3());
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Progress"); }, 5));
    GameMenager::instance->BtnKoniecGry();
    // Long enough for the next stage to show up, if it were still on its way.
    play.Run(4);
    EXPECT_TRUE(play.IsOpen("MyShip"));
    EXPECT_FALSE(play.IsOpen("Kosmos_ObcyStatek") || play.IsOpen("UI_Progress"));
}
