/*
 * Plays whole stretches of the game through its scenes, from the ship over the map to planets and
 * other places and home again, and checks what the captain has on arrival. A test builds a Play,
 * brings the game to a starting point, then moves objects or presses keys and lets time run until
 * a scene or window appears. State is read through shared instances such as MyFunction, DataCr and
 * GameMenager, which the scenes have to fill before they are used; hence the waits ahead of nearly
 * every step. The tests about closing and resuming start a second Play on the same data folder or
 * on a copy of it.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/data/Files.h"
#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/object/Record.h"
#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/fights/Contracts.h"
#include "game/common/fights/Contracts.h"
#include "game/common/fights/DamageInfo.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/captain/lander/Statek.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/places/DaneWygMiejsca.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/save/DataCr.h"
#include "game/save/GameSettingsService.h"
#include "game/save/records/AchievementState.h"
#include "game/save/records/PlayerData.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SaveSlotService.h"
#include "game/save/SavedKeys.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/GameOver_UI.h"
#include "tests/support/Way.h"

// From a chosen slot aboard, out through the hatch, over the map down to a planet, and on through its gate.
TEST(Road, LeadsFromTheShipToAPlanetAndOn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // The reference is held across the scene changes, so Player and StatekPlayer are read through
    // it again afterwards and not from an earlier copy.
    MyFunction& board = *MyFunction::Shared();
    ASSERT_TRUE(board.Player);
    play.Picture("aboard");

    EXPECT_TRUE(WalkOutOfTheShip(play));
    play.Run(0.5f);
    UI_Space::instance->BtnGoToPlanet();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
    EXPECT_FALSE(Scenes::IsLoaded("MyShip"));
    play.Run(0.3f);
    play.Picture("planet");
    play.Run(1);
    play.Picture("planet-gate");
    ASSERT_TRUE(StepOut(play));
    play.Picture("first-contact");
    // Stepping out is what earns this, so it must be unlocked before any more time runs.
    EXPECT_TRUE(DataCr::instance->InstDataKlas->Achievements->Unlocked->Contains(AchievementId::FirstContact));
    play.Run(1.5f);
    ASSERT_TRUE(board.Player);
    EXPECT_TRUE(board.Player->Active());
    EXPECT_EQ(board.Player->Get<Life>()->LifeT, board.Player->Get<Life>()->Full());
    play.Picture("landed");
    EXPECT_EQ(GameMenager::instance->CurrentGameState(), GameMenager::GameState::GamePlay);

    play.Press(Key::Escape);
    play.Run(0.3f);
    EXPECT_TRUE(play.IsOpen("Pause"));
    // Pausing slows time to a two-hundredth and does not stop it, so a comparison with zero would
    // fail here.
    EXPECT_NEAR(Time::Scale(), 0.005f, 0.0001f);
    EXPECT_EQ(play.Find("Pause/Panel/Crew/Cards")->ChildCount(), DataCr::instance->InstDataKlas->DictMyZaloganci.size());
    EXPECT_FALSE(play.Find("Pause/Panel/Perks")->Active()) << "there are none yet";
    play.Picture("pause");
    play.Click(play.Find("Pause/Panel/Buttons/Resume")->Get<RectTransform>()->WorldCenter());
    play.Run(0.3f);
    EXPECT_FALSE(play.IsOpen("Pause"));
    EXPECT_EQ(Time::Scale(), 1);

    // Touching the lander boards him; the gate is open above it.
    const Ref<Object>& ship = board.StatekPlayer;
    // He is first set down four units to the side for a second, so that the jump back onto the
    // lander begins a new contact.
    board.Player->SetPosition(ship->Position() + Vector3(4, 0.5f, 0));
    play.Run(1);
    board.Player->SetPosition(ship->Position());
    ASSERT_TRUE(play.RunUntil([&] { return ship->Get<Statek>()->PlayerIsOnShip; }, 3));
    play.Run(1);
    play.Picture("boarded");
    // The key stays down while the picture is taken, so it shows the lander on its way up through
    // the gate.
    play.Hold(Key::W);
    play.Run(1.2f);
    play.Picture("gate-home");
    play.Release(Key::W);
    EXPECT_TRUE(TakePerk(play));
    // The next place is the same scene again. Without waiting first for the old one to go, the
    // wait below would be met at once by the planet he is just leaving.
    EXPECT_TRUE(play.RunUntil([] { return !Scenes::IsLoaded("Planeta"); }, 8));
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 12));
    // The place behind him is entered as won and the next in number is chosen: after Asteroida100
    // comes Asteroida101.
    EXPECT_TRUE(DataCr::instance->InstDataKlas->MiejsceZdobyte->Get("Asteroida100"));
    EXPECT_EQ(GameMenager::instance->WybraneMiejsceNaMapie->NamePlanety, "Asteroida101") << "another one comes next";
}

// Whoever turns back at once is at the gate before it lets anybody out.
TEST(Road, LeadsOnAlsoForWhoWaitsInTheGate) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToAPlanet(play));
    MyFunction& board = *MyFunction::Shared();
    // He must have left the lander once before he is sent back. The pointer is tested before
    // Active() is called on it, because the condition is also asked while there is no captain.
    ASSERT_TRUE(play.RunUntil([&] { return MojaPlaneta::instance->WyszedlPierwszyRazZEStatku && board.Player && board.Player->Active(); }, 10));
    // These are copies of the references, so they go on meaning this lander and this gate whatever
    // the board points to later.
    const Ref<Object> ship = board.StatekPlayer, gate = MojaPlaneta::instance->EnterExitFromPlanetSkr->object;
    ship->Get<Statek>()->WsiadlDoStatku(true);
    EXPECT_TRUE(play.RunUntil([&] {
        // The lander is put back onto the gate whenever the condition is asked, so it cannot drift
        // off while the gate is still shut. It may be gone by then, hence the check.
        if (ship) ship->SetPosition(gate->Position());
        return play.IsOpen("Perk_UI");
    }, 12));
}

// He leaps out right below the gate, and into it.
TEST(Road, TheLanderDoesNotLeaveWithoutHim) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    play.Run(6);   // the gate lets out who comes
    const MojaPlaneta& planet = *MojaPlaneta::instance;
    const Ref<Object> ship = planet.ZespamowanyStatek, gate = planet.EnterExitFromPlanetSkr->object;
    Statek& lander = *ship->Get<Statek>();
    lander.WsiadlDoStatku(true);
    play.Run(1);
    // The timing is the point: he gets out with the lander 4.5 below the gate, and a tenth of a
    // second later it is 1 below, so it arrives while he is still climbing out.
    ship->Get<Body>()->SetPosition(gate->Position().XY() - Vector2(0, 4.5f));
    lander.Wysiadaj();
    play.Run(0.1f);
    ship->Get<Body>()->SetPosition(gate->Position().XY() - Vector2(0, 1));   // it drifts on while he climbs out
    play.Run(2);
    // Neither half is enough alone: the planet must not count as left, and both he and the lander
    // must still be there to go on with.
    EXPECT_FALSE(planet.JuzOdlecialem);
    EXPECT_TRUE(Captain()->Active() && ship->Active());
}

// A death has to run its course. Escape opens no pause menu, neither between the blow and the
// window nor over the window, and the window's button takes him back to the ship, where he has
// full life again.
TEST(Road, EndsWhenHeFallsAndBeginsAgainAboard) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    MyFunction& board = *MyFunction::Shared();
    DamageInfo hit;
    hit.Damage = 1000;
    // The blow goes through the same interface as any hit in a fight, so that everything that
    // follows a death is set off. Lowering the life by hand might pass that by.
    board.Player->Get<ITakeDamage>()->TakeDamage(hit);
    play.Run(0.3f);
    play.Press(Key::Escape);   // to go home with all he has
    play.Run(0.3f);
    EXPECT_FALSE(play.IsOpen("Pause"));
    bool over = play.RunUntil([&] { return play.IsOpen("GameOver"); }, 5);
    ASSERT_TRUE(over);
    play.Run(1);
    play.Press(Key::Escape);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("Pause"));
    play.Picture("game-over");
    play.FindA<GameOver_UI>()->object->GetBelow<Button>()->clicked.Raise();
    // Both are waited for, since the ship could be loaded while the window still covers it.
    EXPECT_TRUE(play.RunUntil([&] { return Scenes::IsLoaded("MyShip") && !play.IsOpen("GameOver"); }, 8));
    ASSERT_TRUE(play.RunUntil([&] { return board.Player && !board.PlayerIsDead; }, 15));   // the lander brings him, the crew looks after him
    play.Run(1);
    EXPECT_EQ(board.Player->Get<Life>()->LifeT, board.Player->Get<Life>()->Full());
    play.Picture("after-death");
}

// Nobody's trip ends because he fell at home just before it.
TEST(Road, GoesOnForWhoFellAboardAndFlewOffAtOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->SaveInt(SavedKeys::FuelAboard, 3);
    DamageInfo hit;
    hit.Damage = 1000;
    Captain()->Get<ITakeDamage>()->TakeDamage(hit);
    // No frame runs between the blow and this call, so the death is still under way when he
    // leaves.
    MyShip_Manager::instance->BtnClickedMap();
    // The instance is asked whether it lives before it is used, as it belongs to a scene that is
    // still loading.
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 5));
    play.Run(0.3f);
    UI_Space::instance->BtnGoToPlanet();
    EXPECT_TRUE(StepOut(play));
    // A leftover of the death at home would show itself here, on the planet.
    EXPECT_FALSE(play.IsOpen("GameOver"));
}

// On a phone the terms come before the ship: three seconds pass and it is still not loaded, until
// the right-hand button is tapped.
TEST(Road, LeadsOverTheMapOnAPhoneOnceTheTermsAreAccepted) {
    Engine::Options options;
    options.phone = true;
    Play play("", options);
    StartLaterGame();
    play.Run(3);
    EXPECT_FALSE(Scenes::IsLoaded("MyShip"));
    Ref<Object> accept = play.Find("WindowTwoBtn_UI/Panel/Buttons/Right");
    ASSERT_TRUE(accept);
    play.Tap(accept->Get<RectTransform>()->WorldCenter());
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    ASSERT_TRUE(OpenMap(play));
    // The tap goes to a spot on the screen and not to the button itself, so anything lying on top
    // would catch it and the planet would never load.
    play.Tap(play.Find("Screen/Safe/Fly")->Get<RectTransform>()->WorldCenter());   // no joystick lies over it
    EXPECT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
}

// Mostly a round for the pictures. What it checks is that the pirates' place has a captain, that
// the way back to the map works from there, and that the arena can be reached from the map
// afterwards.
TEST(Road, LeadsOverTheMapToOtherPlaces) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToPirates(play));
    EXPECT_FALSE(Scenes::IsLoaded("MyShip"));
    play.Run(0.25f);
    play.Picture("between");
    play.Run(2);
    EXPECT_TRUE(MyFunction::Shared()->Player);
    play.Picture("pirates");
    MyFunction::Shared()->Player->SetPosition({-6, 1.3f, 0});
    play.Run(4);
    play.Picture("pirates-door");
    MyFunction::Shared()->Player->SetPosition({14, 1.3f, 0});
    play.Run(1.5f);
    play.Picture("pirates-treasure");
    GameMenager::instance->BackToMapaLeveli();
    // The map has to be loaded again first, because the arena is chosen through its instance.
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("UI_Space"); }, 5));
    play.Run(0.5f);
    UI_Space::instance->BtnArena();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Arena_Na_Planecie"); }, 5));
    play.Run(6);
    play.Picture("arena");
}

// Whoever closes the window, however suddenly, finds everything again.
TEST(Road, GoesOnAfterTheProgramWasClosed) {
    // Declared before both Plays and so destroyed after them: the folder outlasts the programs
    // that write to it.
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    auto goAboard = [](Play& play) {
        StartLaterGame();
        return play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5);
    };
    {
        Play play("", options);
        // The second program selects no slot. That slot 1 was chosen has to be remembered as well,
        // or the coins below would not be found.
        SaveSlotService::TrySelectSlot(1);
        ASSERT_TRUE(goAboard(play));
        play.Run(1);
        MojeZasoby::instance->myResources->AddItems(Zasoby::Coins, 7, false);
        MyFunction::Shared()->Player->Get<PlayerWeapon>()->ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 20);
        // No save is asked for by hand; the end of this block is the closing of the window, and
        // everything must be on disk after it.
        GameSettingsService::SetMusicVolume(0.5f);
    }
    Play play("", options);
    // Inspected before the game starts, so this judges the file just as the first program left it.
    // A game rescued from the backup does not count as a good save.
    SaveSlotInfo slot = SaveSlotService::InspectSlot(1);
    EXPECT_TRUE(slot.IsValid && slot.IsActive() && !slot.LoadedFromBackup) << slot.Error.value_or("");
    ASSERT_TRUE(goAboard(play));
    play.Run(1);
    EXPECT_EQ(MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins), 7);
    Ref<BiblioBroni> weapons = MyFunction::Shared()->Player->Get<PlayerWeapon>()->BibliotBroni;
    ASSERT_EQ(weapons->WeaponsInf.size(), 2u);
    // 20 was handed over above and 40 is expected here, so that argument is not simply the number
    // that is kept.
    EXPECT_EQ(weapons->WeaponsInf[1].Ile, 40);
    EXPECT_EQ(GameSettingsService::MusicVolume(), 0.5f);
}

// Areas, statistics and bodies are made from these numbers.
TEST(Road, BeginsWithADamagedSavedGameThatClaimsAbsurdNumbers) {
    // The largest int there is: adding even one to it overflows, so every sum made from a level
    // has to be guarded.
    constexpr int Absurd = std::numeric_limits<int>::max();
    Play play;
    PlayerData damaged;
    damaged.Reset();
    damaged.Level = damaged.PlayerZalogData->LevelUp = Absurd;
    // Written before anything is loaded, into slot 0, as no other slot is selected in this test.
    Files::Write(SaveSlotService::GetSavePath(0), ToJson(damaged));
    EXPECT_TRUE(BeginOnAPlanet(play));
    EXPECT_GT(MyFunction::Shared()->Player->Get<Life>()->LifeT, 0);
    // An overflow in the price could bring it out at zero or below, which would make upgrades free
    // or even pay for them.
    EXPECT_GT(MyFunction::PrzelicznikCenyUpgraduPlayera(DataCr::instance->InstDataKlas->PlayerZalogData->LevelUp), 0);
}

// It was saved before there was an opening, in the third area.
TEST(Road, AGameOfTheFirstDaysGoesOnAboard) {
    Play play;
    // copy_file throws if the source is missing or if a file already lies at the target, so the
    // slot has to be empty here.
    std::filesystem::copy_file("tests/game/fixtures/saved-game.json", SaveSlotService::GetSavePath(0));
    // The scene asked for is GamePlay, yet he has to arrive in MyShip, with his level of 3
    // untouched.
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    // A reference to the board's own field: it sees the captain once the scene has set him, where
    // a copy taken now would not.
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    EXPECT_TRUE(play.RunUntil([&] { return Scenes::IsLoaded("MyShip") && captain && captain->Active(); }, 5));
    EXPECT_EQ(DataCr::instance->InstDataKlas->Level, 3);
}

// Wounds belong to the saved game they were received in. Slot 0 is left at half life, and slot 1
// must still begin at full.
TEST(Road, BeginsWithFullLifeInAnotherSavedGame) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<Life> life = MyFunction::Shared()->Player->Get<Life>();
    life->SetLife_(life->Full() / 2);
    play.Run(0.5f);
    // Shows that the wound has not healed by itself; otherwise the comparison at the end would
    // prove nothing.
    EXPECT_LT(life->LifeT, life->Full());
    Scenes::Load("MainMenu_Parallax");
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("MainMenu_Parallax"); }, 3));
    ASSERT_TRUE(SaveSlotService::TrySelectSlot(1));
    ASSERT_TRUE(BeginAboard(play));
    // Fetched anew, because the one held so far belongs to the captain of the game that was left.
    life = MyFunction::Shared()->Player->Get<Life>();
    EXPECT_EQ(life->LifeT, life->Full());
}

// The captain flies as far as the view goes, whatever he tries.
TEST(Road, HasEdgesThatNobodyLeaves) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    play.Run(2);
    Ref<Object> captain = MyFunction::Shared()->Player;
    const DaneWygMiejsca::Edges edges = DaneWygMiejsca::Shared()->Bounds;
    // For either side he climbs for six seconds and then pushes on into the upper corner for
    // fourteen. The second round starts wherever the first one left him.
    for (Key way : {Key::A, Key::D}) {
        play.Hold(Key::W);
        play.Run(6);
        play.Hold(way);
        play.Run(14);
        play.Release(way);
        play.Release(Key::W);
        Vector3 there = captain->Position();
        // Without this, a captain who never left the ground would pass the check of the edges
        // below.
        EXPECT_GT(there.y, edges.top - 10);   // he did fly
        EXPECT_TRUE(there.x > edges.left && there.x < edges.right && there.y < edges.top) << there.x << " " << there.y;
    }
}

// Coins that were picked up before the program was closed midway can't be kept and picked up once more, and what they bought
// goes with them.
TEST(Road, ARunLeftMidwayBeginsItsStageWithWhatTheCaptainHadThen) {
    OwnFolder folder;
    Engine::Options options;
    options.dataFolder = folder.path;
    auto coins = [] { return MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins); };
    // The items are looked up by name in a shared asset and returned by reference, so Dodaj
    // changes the very equipment the game uses.
    auto gear = [](const char* name) -> SO_Equipment_Item& { return *Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->GetEquipmentItem(name); };
    {
        Play play("", options);
        ASSERT_TRUE(BeginAboard(play));
        MojeZasoby::instance->myResources->AddItems(Zasoby::Coins, 7, false);
        gear("Rifle").Dodaj(9);
        DataCr::instance->SaveInt(SavedKeys::LastZone, DataCr::instance->InstDataKlas->Level);
        DataCr::instance->SaveInt(SavedKeys::LastSector, 1);   // as far as he came before
        // What he has at this moment is what a resumed run must give back: 7 coins, 9 for the
        // rifle, no bombs and no ore.
        GoToAPlanet(play);
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
        play.Run(1);
        // From here on it is the run's own: coins go from 7 to 12, the rifle from 9 to 5, bombs
        // from 0 to 3, and 2 ore lie in the lander.
        MojeZasoby::instance->myResources->AddItems(Zasoby::Coins, 5, false);
        GameMenager::instance->MagazynStatkuOB->Dodanie(Zasoby::Ruda, 2);
        gear("Rifle").Dodaj(-4);
        gear("Bombs").Dodaj(3);
        Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->EquipItem(gear("Bombs"));
    }
    // Ore in the lander and ore in the ship's store are added up, so none can hide by having been
    // unloaded.
    auto ore = [] { return std::ranges::count(GameMenager::instance->MagazynStatkuOB->CoNaStatku, Zasoby::Ruda) + ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda); };
    auto answer = [](Play& play, const char* button) {
        StartLaterGame();
        // An ASSERT leaves just this lambda; the test that called it runs on after a failure.
        ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("WindowTwoBtn_UI"); }, 5));
        play.Run(0.5f);
        play.Picture("resume");
        Engine::paused.Raise(true);   // a phone that is put away meanwhile
        Engine::paused.Raise(false);
        play.Click(play.Find(std::string("WindowTwoBtn_UI/Panel/Buttons/") + button)->Get<RectTransform>()->WorldCenter());
    };
    OwnFolder other;
    // Both answers need the same interrupted run. The copy is made before the first one is given,
    // since playing on may change the files.
    std::filesystem::copy(folder.path, other.path, std::filesystem::copy_options::recursive);
    {
        Play play("", options);
        answer(play, "Right");
        EXPECT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("UI_Space"); }, 5));
        // The 5 coins of the run are gone and so is what was done with the equipment: the rifle is
        // back at 9, and the bombs are neither owned nor worn.
        EXPECT_EQ(coins(), 7);
        EXPECT_EQ(ore(), 0);
        EXPECT_EQ(gear("Rifle").Ile(), 9);
        EXPECT_TRUE(gear("Bombs").Ile() == 0 && !gear("Bombs").CzyEqipowany());
        play.Run(1);
        play.Picture("map-resumed");
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 8)) << "it flies on by itself";
        EXPECT_EQ(DataCr::instance->InstDataKlas->Stage, 1);
    }
    // Who stays at home instead keeps what he had.
    options.dataFolder = other.path;
    // The first start answers the question with a no. The second expects to get aboard with no
    // window to click, so that answer must have settled the matter for good.
    for (int start = 0; start < 2; ++start) {
        Play play("", options);
        if (start == 0) answer(play, "Left");
        else StartLaterGame();
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
        play.Run(1);
        // Here the run's changes stay: 7 + 5 coins, and 9 - 4 for the rifle.
        EXPECT_EQ(coins(), 12);
        EXPECT_EQ(gear("Rifle").Ile(), 5);
        EXPECT_TRUE(gear("Bombs").Ile() == 3 && gear("Bombs").CzyEqipowany());
        // Exactly 2 in both rounds: the ore must not be unloaded a second time when the game is
        // started again.
        EXPECT_TRUE(play.RunUntil([&] { return ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Ruda) == 2; }, 5)) << "it is unloaded";
    }
}

// Killed on the map, behind the gate of a place.
TEST(Road, WhatAPlaceBroughtIsHisOnceItIsBehindHim) {
    OwnFolder folder, left;
    Engine::Options options;
    options.dataFolder = folder.path;
    {
        Play play("", options);
        ASSERT_TRUE(BeginOnAPlanet(play));
        MojeZasoby::instance->myResources->AddItems(Zasoby::Coins, 5, false);
        GameMenager::instance->MagazynStatkuOB->SentAhead = {Zasoby::Gems};
        const Ref<Object> lander = MyFunction::Shared()->StatekPlayer, gate = MojaPlaneta::instance->EnterExitFromPlanetSkr->object;
        lander->Get<Statek>()->WsiadlDoStatku(true);
        ASSERT_TRUE(play.RunUntil([&] {
            lander->SetPosition(gate->Position());
            return play.IsOpen("Perk_UI");
        }, 12));
        ASSERT_TRUE(TakePerk(play) && play.RunUntil([] { return Scenes::IsLoaded("UI_Space"); }, 10));
        // The copy below is worth nothing unless the last save went through.
        ASSERT_TRUE(DataCr::instance->LastLocalSaveSucceeded());
        // Taken while the program still runs, so whatever an orderly end would write is missing
        // from it. That is how being killed looks on disk.
        std::filesystem::copy(folder.path, left.path, std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    }
    options.dataFolder = left.path;
    Play play("", options);
    StartLaterGame();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("WindowTwoBtn_UI"); }, 5));
    play.Run(0.5f);
    play.Click(play.Find("WindowTwoBtn_UI/Panel/Buttons/Right")->Get<RectTransform>()->WorldCenter());
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 12));
    // The coins, the perk and the load sent ahead were all won before the gate, so resuming behind
    // it must not take them back or count them twice.
    EXPECT_EQ(MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins), 5);
    EXPECT_EQ(Assets::Find<PerkData>("Captain/Perks")->Used_perks_List.size(), 1u);
    EXPECT_EQ(std::ranges::count(GameMenager::instance->MagazynStatkuOB->SentAhead, Zasoby::Gems), 1) << "the card that ends the trip tells of it";
}

// What he won before is behind him: his own planet and the arena are no fight to return to.
TEST(Road, NobodyReturnsToAPlaceThatIsOnNoRoute) {
    // Pointers to the two map buttons, so that the same story is played for both places, each time
    // in a fresh folder.
    for (void (UI_Space::*there)() : {&UI_Space::BtnMojaPlaneta, &UI_Space::BtnArena}) {
        OwnFolder folder;
        Engine::Options options;
        options.dataFolder = folder.path;
        {
            Play play("", options);
            ASSERT_TRUE(BeginAboard(play));
            DataCr::instance->SaveInt(SavedKeys::LastZone, 1);
            DataCr::instance->SaveInt(SavedKeys::LastSector, 2);
            ASSERT_TRUE(OpenMap(play));
            ((*UI_Space::instance).*there)();
            // He must really be there, away from the ship and active, before the coins are added
            // and the program ends.
            ASSERT_TRUE(play.RunUntil([] { return MyFunction::Shared()->Player && !Scenes::IsLoaded("MyShip") && MyFunction::Shared()->Player->Active(); }, 15));
            MojeZasoby::instance->myResources->AddItems(Zasoby::Coins, 5, false);
        }
        Play play("", options);
        // The second start has to lead straight aboard, and the 5 coins earned there stay his.
        EXPECT_TRUE(BeginAboard(play));
        EXPECT_EQ(MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins), 5);
    }
}

TEST(Road, LeadsFromAPlanetToTheTitle) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    play.Run(3);   // the camera looks at the ground below him
    Scenes::Load("MainMenu_Parallax");
    play.Run(1);
    // The message is evaluated just when the check fails, so log[0] is never read from an empty
    // log.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Nobody needs a mouse or a finger: the lander in the hangar shows the map, from which he flies.
TEST(Road, AGamepadIsEnough) {
    Play play;
    Controller& pad = Controllers::Connect("pad", "Pad");
    ASSERT_TRUE(BeginAboard(play));
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    auto walk = [&](PadAxis axis, float way, auto&& there) {
        Controllers::AxisMoved(pad, axis, way);
        // An EXPECT and not an ASSERT, so that the stick is centred even if he does not get there.
        EXPECT_TRUE(play.RunUntil(there, 8));
        Controllers::AxisMoved(pad, axis, 0);
    };
    // The way through the ship: left to the shaft, down it below -4, then more slowly left to the
    // lander.
    walk(PadAxis::LeftX, -1, [&] { return captain->Position().x < 1.3f; });
    walk(PadAxis::LeftY, -1, [&] { return captain->Position().y < -4; });
    walk(PadAxis::LeftX, -0.6f, [&] { return captain->Position().x < -9; });
    // No button was pressed for this; arriving at the lander is enough to bring up the map.
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("UI_Space"); }, 5));
    play.Run(0.5f);
    play.Press(pad, PadButton::A);
    EXPECT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
}
