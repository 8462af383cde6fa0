/*
 * Checks what the game tells the player and when: notices about finds, hints and names for found
 * guns, and the ship's events that run one after another. Most tests start a whole game on a
 * planet or aboard, cause something through the same action, pickup or event queue the game uses,
 * and let time run until the words come or go. Much is reached through static instances and the
 * saved data, so the order of preparing, causing and waiting matters. Where words must not appear,
 * the test waits for a set time and expects the wait to run out.
 */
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
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/fights/Contracts.h"
#include "game/common/Values.h"
#include "game/flow/MyEventManager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hud/bars/HealthBar.h"
#include "game/hud/bars/UI_Weapons.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/items/loot/PickUps.h"
#include "game/progress/missions/UI_Mision_Menager.h"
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
    Ref<Object> stack = Copy(Templates::Find("Hud/Notices"))->FindChild("Safe/Stack");
    for (int amount = 1; amount <= 5; ++amount) {
        // Odd amounts are ore and even ones gems, so each text tells which notice it is. Of five
        // only four stay: 5, 4, 3, 2 from the top, and the first is gone.
        Actions::ZebranoTakieZasoby.Raise(amount % 2 ? Zasoby::Ruda : Zasoby::Gems, amount);
        play.Run(0.2f);
    }
    play.Run(0.5f);
    play.Picture("notices");
    ASSERT_EQ(stack->ChildCount(), 4);
    EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Collected 5 Ore");
    EXPECT_EQ(stack->Child(3)->GetBelow<Label>()->Text(), "Collected 2 Gems");
    Language::Set("Polish");
    // The notice already stands there, so its text has to be made anew from the language and not
    // kept as it was.
    EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Ruda: +5");
    play.Run(5);
    EXPECT_EQ(stack->ChildCount(), 0);
    // No time runs before the check, so a notice has to appear as soon as the action is raised,
    // also after the stack was empty.
    Actions::ZebranoTakieZasoby.Raise(Zasoby::Ruda, 1);
    ASSERT_EQ(stack->ChildCount(), 1);
    EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Ruda: +1");
}

// A found perk is told of in four lines there, and then comes the next one.
TEST(Notices, HoldAllTheirLinesOnAnUprightPhone) {
    Play play("", UprightPhone());
    Object::Create("Camera")->tag = "MainCamera";
    const Ref<Object> stack = Copy(Templates::Find("Hud/Notices"))->FindChild("Safe/Stack");
    // The text is given as a function and can be asked for again later. Copying the pointer is
    // enough, because string literals live as long as the program.
    for (const char* perk : {"FlyingHeart", "SpareHeart"})
        stack->Get<MenagerPowiadomien>()->Add(nullptr, [=] { return Language::Text("PerkFound/Note") + " " + Language::Text(std::string("_Perk_Tytul_ ") + perk) + "\n" + Language::Text(std::string("_Perk_Opis_") + perk); });
    play.Run(1);
    play.Picture("notices-upright");
    ASSERT_EQ(stack->ChildCount(), 2);
    for (Object* one : stack->Children()) {
        const Ref<Label> words = one->GetBelow<Label>();
        const Vector2 room = RectTransform::Of(*words->object)->Size();
        // Asks how high the text would be at the width it really has; a lower box would cut off
        // its last lines.
        EXPECT_GE(room.y, words->PreferredSize(room.x).y) << words->Text();
    }
}

// A chest holds a perk and several kinds of goods: what the perk does is still to be read then.
TEST(Notices, AFindOutlastsWhatIsOnlyCounted) {
    for (const bool upright : {false, true}) {
        SCOPED_TRACE(upright);
        Play play("", upright ? UprightPhone() : Engine::Options{.width = 1600, .height = 900});
        Object::Create("Camera")->tag = "MainCamera";
        const Ref<Object> stack = Copy(Templates::Find("Hud/Notices"))->FindChild("Safe/Stack");
        stack->Get<MenagerPowiadomien>()->Add(nullptr, [] { return Language::Text("PerkFound/Note") + "\n" + Language::Text("_Perk_Opis_Shield"); });
        // With the find these are six for four places. The find is the oldest, yet only counted
        // notices may give way: 5, 4 and 3 remain beside it.
        for (int amount = 1; amount <= 5; ++amount) Actions::ZebranoTakieZasoby.Raise(Zasoby::Ruda, amount);
        play.Run(0.5f);
        play.Picture(upright ? "find-upright" : "find");
        ASSERT_EQ(stack->ChildCount(), 4);
        EXPECT_EQ(stack->Child(0)->GetBelow<Label>()->Text(), "Collected 5 Ore");
        // Four seconds after they came the counted ones have run out, and only the find is left.
        play.Run(3.5f);
        ASSERT_EQ(stack->ChildCount(), 1);
        EXPECT_TRUE(stack->Child(0)->GetBelow<Label>()->Text().starts_with(Language::Text("PerkFound/Note")));
    }
}

TEST(Notices, LandersCountersShowItsHold) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    for (int i = 0; i < 2; ++i) MenagerMagazynuStatku::instance->Dodanie(Zasoby::Water);
    // This third drop goes elsewhere, so the lander's counter must say 2 and not 3.
    Copy(Templates::Find("Props/WaterDrop"), Captain()->Position())->Get<PickUp_Zasob>()->Collect({});   // into the ship's chest
    const auto& counters = GameMenager::instance->TextResources_Manager_InMiniShip->ZespamowaneDict;
    // A fatal check, because the next line follows the pointer.
    ASSERT_TRUE(counters.Find(Zasoby::Water));
    EXPECT_EQ((*counters.Find(Zasoby::Water))->textS->Text->Text(), "2");
    MenagerMagazynuStatku::instance->UpdateTextAll();   // as on each landing
    // The counters are built again by the update, so the children must be as many as the entries
    // in the dictionary.
    EXPECT_EQ(static_cast<size_t>(GameMenager::instance->TextResources_Manager_InMiniShip->object->ChildCount()), counters.Size()) << "the old ones would stand beside the new ones";
}

// The button of which it speaks is there as long as both guns have shots.
TEST(Notices, TellOfTheFormerGunWhileThereIsOne) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    BiblioBroni& guns = *Captain()->Get<PlayerWeapon>()->BibliotBroni;
    // Calls Collect itself, so a gun is taken at exactly this moment and not when he happens to
    // touch it.
    auto takes = [&](const char* gun) {
        Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position())->Get<PickUp_Weapon>();
        lying->WeponObj = Assets::Find<WeaponObject>(gun);
        lying->Collect({});
    };
    // The text alone is not enough, since the last words told can still be read after the message
    // has gone; the message must be visible too.
    auto told = [] { return MagaerKomunikatow::instance->TextSizeSkr->object->Active() && LastTold().starts_with("You can carry several weapons"); };
    takes("Weapons/Rifle");
    EXPECT_TRUE(play.RunUntil(told, 12));
    play.Run(8);
    EXPECT_FALSE(told());
    takes("Weapons/Shotgun");
    play.Run(2);
    EXPECT_FALSE(told()) << "he knows it";
    // Sets the saved count back, so that the hint can be told once more.
    DataCr::instance->SaveInt("FormerGunTold", 0);
    takes("Weapons/Laser");
    EXPECT_TRUE(play.RunUntil(told, 12));
    // The shotgun was in his hands before the laser, so it is the former gun. Without shots there
    // is nothing to change to, and the hint has to go before its usual time is over.
    guns.GetWeaponClassByGun(Assets::Find<WeaponObject>("Weapons/Shotgun"))->Ile = 0;
    play.Run(2.5f);
    EXPECT_FALSE(told());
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
    // An enemy in the list right beside him makes this a fight.
    const Ref<Object> enemy = Object::Create("Enemy");
    enemy->SetPosition(Captain()->Position());
    MyFunction::Shared()->EnemyList.push_back(enemy);
    play.Run(0.1f);
    EXPECT_TRUE(word.object->Active());
    play.Picture("found-gun-in-a-fight");
    // By now 3.2 seconds have passed with the enemy there, and the word has run out by itself.
    play.Run(3.1f);
    EXPECT_FALSE(word.object->Active());
    const Ref<PickUp_Weapon> another = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
    another->WeponObj = Assets::Find<WeaponObject>("Weapons/WaveGun");
    // The second gun is taken with this set as well, and its name must still appear.
    Captain()->Get<I_CzyWidze>()->CzyWidze = true;
    another->Collect({});
    play.Run(0.1f);
    EXPECT_TRUE(word.object->Active());
    EXPECT_EQ(word.Text(), "Wave gun: for this mission only");
}

// A fight held the words back: he reads them only if they still tell him something.
TEST(FoundGuns, AreNoLongerExplainedAfterAFightInWhichHeUsedThem) {
    // Three ways to spend the fight. Only who merely waits still needs the hint; who fires or
    // changes guns has found out by himself.
    enum { Waits, Fires, Changes };
    for (const int does : {Waits, Fires, Changes}) {
        SCOPED_TRACE(does);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const auto told = [] { return MagaerKomunikatow::instance->Shown() && LastTold().starts_with("You can carry several weapons"); };
        const Ref<PlayerWeapon> hands = Captain()->Get<PlayerWeapon>();
        MagaerKomunikatow::instance->Schowaj();
        // Kept in an optional so that reset can end the fight at a chosen moment, in the middle of
        // the test.
        std::optional<InAFight> fight(std::in_place);
        play.Run(0.1f);
        const Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position())->Get<PickUp_Weapon>();
        lying->WeponObj = Assets::Find<WeaponObject>("Weapons/Rifle");
        lying->Collect({});
        play.Run(0.5f);
        if (does == Fires) hands->OdbierzPocisk();
        for (int i = 0; i < (does == Changes ? 2 : 0); ++i) hands->NextWeapon();   // away from it and back
        // In all three cases nothing may be told while the fight lasts.
        EXPECT_FALSE(play.RunUntil(told, 6));
        fight.reset();
        // RunUntil gives false when the time runs out, so one line checks both the hint that comes
        // and the two that stay away.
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
    // All three are taken without any time between, so their names have to wait for each other.
    for (const char* name : Guns) {
        const Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
        lying->WeponObj = Assets::Find<WeaponObject>(std::string("Weapons/") + name);
        lying->Collect({});
    }
    for (const char* name : Guns) {
        // Expected in the order of taking, each within two seconds of the one before.
        EXPECT_TRUE(play.RunUntil([&] { return corner.word->Text->Text().starts_with(Language::Text(std::string("Weapon_") + name) + ": "); }, 2)) << name;
        // The picture is checked at the moment its name appears, so a name beside the icon of
        // another gun fails.
        EXPECT_EQ(corner.wordImage->GetSprite(), Assets::Find<WeaponObject>(std::string("Weapons/") + name)->IconGun);
    }
}

// Also in a fight, and in place of a better one.
TEST(FoundGuns, ComeIntoHisHands) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<PlayerWeapon> hands = Captain()->Get<PlayerWeapon>();
    const auto weapon = [](const std::string& name) { return Assets::Find<WeaponObject>("Weapons/" + name); };
    // Each case names the gun in hand, the gun found and whether he is firing as he finds it.
    for (const auto& [held, found, fires] : {std::tuple("Pistol", "Launcher", false), std::tuple("Pistol", "Flamer", true), std::tuple("Rifle", "WaveGun", false), std::tuple("Rifle", "Seeker", true)}) {
        SCOPED_TRACE(std::string(held) + " " + found);
        // The store is filled anew in each round, so the found gun is never one that he already
        // has from the case before.
        hands->BibliotBroni->WeaponsInf = {{weapon("Pistol"), 0}, {weapon("Rifle"), 57}};
        hands->WybieramBron(weapon(held), true);
        const Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), Captain()->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
        lying->WeponObj = weapon(found);
        if (fires) {
            hands->HideGunOff();
            // The trigger is held when the gun is collected, and the change must happen all the
            // same.
            hands->OnFireStart(true);
        }
        lying->Collect({});
        EXPECT_EQ(hands->WybranaBrom, weapon(found));
        // Comes with at least one full magazine.
        EXPECT_GE(hands->BibliotBroni->GetWeaponClassByGun(weapon(found))->Ile, weapon(found)->MagazineT);
        const UI_Weapons& corner = *play.FindA<UI_Weapons>();
        // No frame has run since Collect, so the name has to be written directly and not with the
        // next update.
        EXPECT_TRUE(corner.word->Text->Text().starts_with(Language::Text(std::string("Weapon_") + found) + ": ")) << "it is named at once";
        play.Run(0.15f);
        if (fires) play.Picture(std::string("found-in-a-fight-") + found);
        EXPECT_EQ(corner.WeaponImage->GetSprite(), weapon(found)->IconGun) << "he sees where it is";
        // Without this wait the word and shot of one case would reach into the next.
        play.Run(4);   // the word is gone, and his shot
    }
}

// At home, in words that are still true when he reads them in a later zone, and not zones before it is of use.
TEST(Notices, TellWhatABuildingTokenIsFor) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // A reference into the saved data, so the loop itself moves the player from zone to zone. It
    // ends with 3, and the token raised after it is the first that may be explained.
    int& zone = DataCr::instance->InstDataKlas->Level;
    for (zone = 1; zone < 3; ++zone) {
        Actions::ZebranoTakieZasoby.Raise(Zasoby::BuildingTokens, 1);
        EXPECT_FALSE(play.RunUntil([] { return Hints::Tells("TokensPay"); }, 4)) << zone;
    }
    Actions::ZebranoTakieZasoby.Raise(Zasoby::BuildingTokens, 1);
    ASSERT_TRUE(play.RunUntil([] { return LastTold().starts_with("You found a building token."); }, 20)) << LastTold();
    // Told in zone 3, the words must name zone 4 outright; "the next zone" would be wrong for who
    // reads them later.
    EXPECT_NE(LastTold().find("zone 4"), std::string::npos) << LastTold() << ": no room takes one before";
}

namespace {

// Waits until it is told to end; `started` writes down who began.
struct Turn : MyEvent {
    // The list is held by reference, so several events write into the same one and their order can
    // be read from it.
    Turn(std::string name, std::vector<std::string>& started) : name(std::move(name)), started(started) {}
    void StartEvent(MyEventManager&) override {
        started.push_back(name);
        isRunning = true;
    }
    void CancelEvent() override {}
    std::string name;
    std::vector<std::string>& started;
};
// Adds nothing but a type of its own, which the queue can tell from Turn.
struct Jump : Turn {
    using Turn::Turn;
};
// Begins, but waits until the ship allows it.
struct Attack : Turn {
    using Turn::Turn;
    // Does not set isRunning, unlike Turn, so the manager cannot conclude from that flag alone
    // that it has begun.
    void StartEvent(MyEventManager&) override { started.push_back(name); }
};
// Over as soon as it begins.
struct Flash : Turn {
    using Turn::Turn;
    void StartEvent(MyEventManager& manager) override {
        started.push_back(name);
        // Completes itself while the manager is still inside its StartEvent, so the next event
        // begins within this call.
        manager.EventCompleted(this);
        started.push_back(name + " is over");
    }
};

}

TEST(ShipEvents, RunOneAfterTheOther) {
    Play play;
    Ref<MyEventManager> manager = Object::Create("events")->Add<MyEventManager>();
    std::vector<std::string> started;
    // The test keeps its own pointer, since it has to name this event when it ends it.
    auto attack = std::make_shared<Turn>("attack", started);
    manager->AddEvent(attack);
    manager->AddEvent(std::make_shared<Flash>("flash", started));
    auto jump = std::make_shared<Jump>("jump", started);
    manager->AddEvent(jump);
    // The first begins at once because nothing else runs; the other two only wait.
    EXPECT_EQ(started, (std::vector<std::string>{"attack"}));
    EXPECT_TRUE(manager->CzyTegoRodzajuEventJestWQue(typeid(Jump)));
    // The running event still counts as being in the queue.
    EXPECT_TRUE(manager->CzyTegoRodzajuEventJestWQue(typeid(Turn)));
    manager->EventCompleted(attack.get());
    // Ending the attack starts the flash, which ends itself and so starts the jump before its own
    // last line is written. That is why "jump" stands before "flash is over".
    EXPECT_EQ(started, (std::vector<std::string>{"attack", "flash", "jump", "flash is over"}));
    EXPECT_FALSE(manager->CzyTegoRodzajuEventJestWQue(typeid(Turn)));   // a derived one does not count
    play.Frame();
    // The jump is running and a call without an event must not begin it again, so the list keeps
    // its four entries.
    manager->EventCompleted(nullptr);   // nobody's end frees the manager, but what runs isn't started twice
    EXPECT_EQ(started.size(), 4u);
    manager->EventCompleted(jump.get());
    EXPECT_TRUE(manager->EventsInQue.empty());
    manager->AddEvent(std::make_shared<Attack>("attack", started));
    // The attack has written the fifth entry and is not running by its flag. Being started is
    // enough: it must not be started a second time.
    manager->EventCompleted(nullptr);
    EXPECT_EQ(started.size(), 5u);
}

TEST(ShipEvents, OnlyTheShipIsSeenWhileItLeaps) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Looked up before the leap and kept, as it will be hidden when it is checked.
    const Ref<Object> buttons = play.Find("Canvas_OnlyKasa/Safe");
    MyEventManager& events = *MyEventManager::instance;
    // The leap needs an area that has been won, so this is saved before the event is added.
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    events.AddEvent(std::make_shared<SkokDoNastLevelu>());
    play.Run(2.5f);
    play.Picture("leap");
    EXPECT_FALSE(buttons->Active());
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 8));   // then the map hides the ship
    // ActiveSelf asks for the object's own switch. Active would also be false because of something
    // hidden above it.
    EXPECT_TRUE(buttons->ActiveSelf());
    auto leaps = [&] { return events.CzyTegoRodzajuEventJestWQue(typeid(SkokDoNastLevelu)); };
    EXPECT_TRUE(leaps()) << "others wait until he is back";
    EXPECT_TRUE(play.RunUntil([&] { return !leaps(); }, 20));
    // After the leap the camera has to follow the captain again.
    EXPECT_TRUE(MyFunction::Shared()->CameraRig()->HasTarget(MyFunction::Shared()->Player));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Who has seen one leap sees the next ones at more than twice the pace, and then time runs as ever.
TEST(ShipEvents, LaterLeapsAreShorter) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Further on than the start, so this is not his first leap.
    DataCr::instance->InstDataKlas->Level = DataCr::instance->InstDataKlas->OdblokowanyLevel = 3;
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    MyEventManager::instance->AddEvent(std::make_shared<SkokDoNastLevelu>());
    // The first leap above may take over ten seconds to reach the map; this one gets 4.5.
    EXPECT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 4.5f));
    EXPECT_TRUE(play.RunUntil([] { return !UI_Space::instance; }, 5));
    play.Run(0.5f);
    // A faster pace that was not taken back would still be seen in the time scale.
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
    // Counts the time of both waits together, since the lambda holds it by reference.
    float took = 0;
    const auto hurriesUntil = [&](const std::function<bool()>& there) {
        // One turn is a press of two frames and a quarter of a second, about 0.28 seconds, so the
        // limit of five allows some seventeen presses. The bound of 20 ends the loop if the map
        // never comes.
        for (; !there() && took < 20; took += 0.25f + 2 / 60.0f) play.Press(Key::Enter), play.Run(0.25f);
    };
    hurriesUntil([] { return UI_Space::instance.Alive(); });
    hurriesUntil([] { return !UI_Space::instance; });
    EXPECT_LT(took, 5);
    // The shortened leap must still do its work: the zone rises from 2 to 3, and the won area is
    // used up.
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
    // While this is set the leap may not begin; after two seconds it is still in the queue.
    ManagerEventowyNaStatku::instance->JestAtakNaStatek = true;
    events.AddEvent(std::make_shared<SkokDoNastLevelu>());
    play.Run(2);
    EXPECT_FALSE(events.EventsInQue.empty());
    ManagerEventowyNaStatku::instance->JestAtakNaStatek = false;
    // This test never saves AreaWon, so once the attack is over there is nothing to leap for, and
    // the event has to leave the queue by itself.
    EXPECT_TRUE(play.RunUntil([&] { return events.EventsInQue.empty(); }, 3));
}

// He boards when it is due, and comes back with the area won: the lander opens only after the leap.
TEST(ShipEvents, AnAttackThatWaitsForHimHoldsUpNoLeap) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr::instance->SaveBool(GameMenager::AreaWon, true);
    // Puts the ship into the state in which the attack has to wait for him.
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::RozladowywanieZdobytychZasobow);
    MyEventManager::instance->AddEvent(std::make_shared<OdpalAtakNaStatek>());
    play.Run(1);
    // Added a second after the attack and therefore behind it; the map appears in time only if the
    // waiting attack lets the leap pass.
    MyEventManager::instance->AddEvent(std::make_shared<SkokDoNastLevelu>());
    EXPECT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 15));
}

// The opening leads him through the build menu, which the announcement would take from him.
TEST(ShipEvents, NewRoomsAreAnnouncedAfterTheOpening) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr& store = *DataCr::instance;
    // With the third level open there are rooms to announce, so only the opening decides whether
    // it happens.
    store.InstDataKlas->OdblokowanyLevel = 3;
    // False comes first, so that an announcement queued in the other round cannot be found in this
    // one.
    for (bool done : {false, true}) {
        store.SaveBool(SavedKeys::OpeningDone, done);
        StoreManager::instance->UpdateNaCoMnieStac();
        EXPECT_EQ(MyEventManager::instance->CzyTegoRodzajuEventJestWQue(typeid(NowaCzescStatkuOdbl)), done);
    }
}
