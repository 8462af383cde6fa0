/*
 * Follows the captain's equipment from the shop window into his hands, to planets and home again,
 * and has gadgets aimed and thrown by keyboard, mouse, finger and gamepad. Each test starts a Play
 * of its own, begins aboard or on a planet where it needs the captain, and drives the game by
 * input or direct calls, with time running in between so that the effects show. The items are
 * shared assets reached through Gear: tests change their counts and slots, then read the outcome
 * from the same objects, the window or the weapon in his hands.
 */
#include <gtest/gtest.h>

#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/UfoGunControll.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/fights/DamageInfo.h"
#include "game/controls/ControlSystemManager.h"
#include "game/effects/MyPartikle.h"
#include "game/flow/GameMenager.h"
#include "game/items/loot/BombaLauncher.h"
#include "game/items/loot/ExtraWeapons.h"
#include "game/items/perks/Escort.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/items/windows/UI_Equipment.h"
#include "game/items/windows/UI_ManagerInventory.h"
#include "game/save/DataCr.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

// Looked up anew on each call, so no reference is kept from one Play to the next.
static Ref<SO_CharacterEquipment> Gear() { return Assets::Find<SO_CharacterEquipment>("Captain/Equipment"); }

TEST(Equipment, HasANameAndIsExplained) {
    Play play;
    for (const Ref<SO_Equipment_Item>& item : Gear()->Items) {
        EXPECT_NE(item->GetTytul(), "");
        EXPECT_NE(item->GetOpis(), "");
    }
    // The message is built when the check fails, and then the log has a first entry, so log[0]
    // isn't read from an empty log.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// What a rocket does is its blast.
TEST(Equipment, ALauncherHitsHarderThanAPistol) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    UI_Equipment::Open();
    play.Run(0.5f);
    UI_Equipment& window = *play.FindA<UI_Equipment>();
    // Selects the item as a click in the shelf would, and reads the damage bar after the window
    // has had time to show it.
    const auto damage = [&](const char* name) {
        window.OnClick(Gear()->GetEquipmentItem(name));
        play.Run(0.1f);
        play.Picture(std::string("equipment-") + name);
        return window.uiDetails->damage->Value();
    };
    // Either call may run first. Each selects its own item before it reads the bar, so the order
    // makes no difference.
    EXPECT_GT(damage("Launcher"), 2 * damage("Gun1"));
}

TEST(Equipment, IsBoughtWornAndTakenInHand) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<PlayerWeapon> hands = MyFunction::Shared()->Player->Get<PlayerWeapon>();
    Ref<SO_Equipment_Item> rifle = Gear()->GetEquipmentItem("Rifle");
    // Two different amounts tell the two stores apart: the window has to show his own 30 coins,
    // not the 110 of the ship, and the price comes off the 30.
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 30);
    ZasobyNaStatku::instance->ResWSkrzyni->SetItems(Zasoby::Coins, 110);

    play.Click(play.Find("Canvas_OnlyKasa/Safe/Face")->Get<RectTransform>()->WorldCenter());
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Equipment"); }, 2));
    play.Run(0.3f);
    // The game behind the window all but stands still, while the window itself goes on opening and
    // taking clicks.
    EXPECT_LT(Time::Scale(), 0.01f);
    Ref<UI_Equipment> window = play.FindA<UI_Equipment>();
    EXPECT_EQ(window->purse->Text(), "30");
    const Object& empty = *window->slots->object->Child(1);   // for a second weapon
    play.Click(RectTransform::Of(empty)->WorldCenter());
    play.Run(0.1f);
    play.Picture("equipment-empty");
    EXPECT_EQ(window->uiDetails->TextOpis->Text(), "A second weapon. Buy one here, or find one on a mission.");
    // An empty slot offers nothing to pay for, so the button is hidden and not merely disabled.
    EXPECT_FALSE(window->Btn_Buy->object->Active());
    window->OnClick(rifle);
    play.Run(0.1f);
    play.Picture("equipment-shop");
    play.Click(RectTransform::Of(*window->Btn_Buy->object)->WorldCenter());
    play.Run(0.2f);
    play.Picture("equipment-bought");
    // Buying does three things at once: it adds one pack, puts the rifle into its slot and gives
    // it to the captain in the scene, without a click on the equip button.
    EXPECT_EQ(rifle->Ile(), rifle->IloscWPaczce);
    EXPECT_TRUE(rifle->CzyEqipowany());
    EXPECT_TRUE(hands->Chose() && hands->WybranaBrom->weaponName == "Rifle");
    // This holds for a price from 16 to 30 coins: the first pack can be paid from 30, and what is
    // left is less than a second one costs.
    EXPECT_FALSE(window->Btn_Buy->Usable()) << "he can't pay another one";
    EXPECT_EQ(MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins), 30 - rifle->CenaZaPaczke);
    // The call goes past the disabled button, so the handler has to refuse by itself; the count
    // stays at one pack.
    window->OnBuyClicked();
    EXPECT_EQ(rifle->Ile(), rifle->IloscWPaczce);
    // The same button works both ways: the first click takes the rifle off, the second puts it on
    // and also back into his hands.
    window->OnEquipClicked();
    EXPECT_FALSE(rifle->CzyEqipowany());
    window->OnEquipClicked();
    EXPECT_EQ(hands->WybranaBrom->weaponName, "Rifle");
    play.Run(0.1f);
    play.Picture("equipment");
    play.Press(Key::Escape);
    // Escape starts the closing, which takes a moment, so the test waits for its end instead of
    // checking at once.
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Equipment"); }, 2));
    EXPECT_TRUE(play.log.empty()) << play.log[0];

    // The next place of the trip brings a captain of its own, who holds it too.
    DataCr::instance->SaveZmienne(true);
    // Each copy of the captain takes up what was saved last, so SaveZmienne has to run before each
    // call, or the copy would know nothing of the latest choice.
    const auto next = [] { return Copy(Templates::Find("Characters/Captain"))->Get<PlayerWeapon>(); };
    const Ref<PlayerWeapon> second = next();
    EXPECT_TRUE(second->Chose() && second->WybranaBrom->weaponName == "Rifle");
    // What is saved is the weapon in his hands, not merely what he owns: he changes from the rifle
    // to the pistol, and the third captain begins with the pistol.
    second->ChooseNext();
    DataCr::instance->SaveZmienne(true);
    const Ref<PlayerWeapon> third = next();
    EXPECT_TRUE(third->Chose() && third->WybranaBrom->weaponName == "Pistol");
    // This one was neither bought nor put into a slot, and it still has to pass to the next
    // captain.
    third->ZebralemBron(Assets::Find<WeaponObject>("Weapons/WaveGun"), 1);
    DataCr::instance->SaveZmienne(true);
    EXPECT_EQ(next()->WybranaBrom->weaponName, "WaveGun") << "found ones, too";
}

// He buys on the map, which hides him, visits his own planet first, and flies: he holds what he bought, with all its shots.
// What a trip leaves over is taken from him when he comes home.
TEST(Equipment, BoughtShotsComeAlong) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    SO_Equipment_Item& rifle = *Gear()->GetEquipmentItem("Rifle");
    // Asks for the player each time, because another scene brings another captain and a kept
    // reference would point to the old one.
    const auto held = [] { return MyFunction::Shared()->Player->Get<PlayerWeapon>()->WybranaBrom->weaponName; };
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 100);
    ASSERT_TRUE(OpenMap(play));
    EXPECT_TRUE(Gear()->Buy(rifle));
    DataCr::instance->SaveZmienne(true);
    UI_Space::instance->BtnMojaPlaneta();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5));
    ASSERT_TRUE(StepOut(play));
    EXPECT_EQ(held(), "Rifle");
    // The visit to his own planet ends here. It is no mission, so the pack has to come back from
    // it whole.
    GameMenager::instance->BtnKoniecGryPoSukcesie();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    EXPECT_EQ(held(), "Rifle");
    // Still the full pack: neither the visit nor the way to the mission has cost him a shot.
    EXPECT_EQ(rifle.Ile(), rifle.IloscWPaczce);
    // This time a mission ends. He hasn't fired, so a whole pack is left over, and it goes from
    // IloscWPaczce to 0.
    GameMenager::instance->BtnKoniecGry();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    EXPECT_EQ(rifle.Ile(), 0);
}

// It doesn't come along, so no mission empties it; and none fills it.
TEST(Equipment, AWeaponThatIsPutAwayWaitsAtHome) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    SO_Equipment_Item &rifle = *Gear()->GetEquipmentItem("Rifle"), &launcher = *Gear()->GetEquipmentItem("Launcher");
    const int pack = rifle.IloscWPaczce;
    // Enough for one pack and no more, so what the counts below show comes from a single purchase.
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, rifle.CenaZaPaczke);
    ASSERT_TRUE(Gear()->Buy(rifle) && GoToHisPlanet(play));   // that is no mission
    // He takes it off while he is away. The pack has to be whole at home, as if it had been put
    // away there.
    Gear()->UnequipItem(rifle);
    GameMenager::instance->BtnKoniecGry();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    EXPECT_EQ(rifle.Ile(), pack);
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    PlayerWeapon& hands = *Captain()->Get<PlayerWeapon>();
    // The pack that waits at home isn't among the ammunition he has with him, or he would seem to
    // be supplied here.
    EXPECT_FALSE(hands.BibliotBroni->CzyMamAmmoPozaBroniaPodsawoaa());
    // Both guns get 5 shots that belong to this mission alone. The cast to a reference throws if
    // an item is no weapon, so the test can't go on with a null.
    for (const SO_Equipment_Item* gun : {&rifle, &launcher}) hands.ZebralemBron(dynamic_cast<const SO_Weapon&>(*gun).weaponObject, 5);   // he finds some
    // Putting the launcher on and off during the mission must not turn the 5 found shots into
    // stock: at home its count is 0 again.
    Gear()->EquipItem(launcher);
    Gear()->UnequipItem(launcher);
    Gear()->EquipItem(rifle);   // he takes it after all, the program is closed, and the place begins again
    // Loading goes back to the state in which the place began, so the rifle has its pack, and
    // neither 0 nor the pack and 5 more.
    Gear()->Load(GameMenager::AtStart);
    EXPECT_EQ(rifle.Ile(), pack);
    // Taking it and putting it back within the mission has to leave the pack at home as it was,
    // although the mission then ends and takes what he carries.
    Gear()->EquipItem(rifle);
    Gear()->UnequipItem(rifle);   // he only had a look at it
    GameMenager::instance->BtnKoniecGry();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(1);
    EXPECT_EQ(launcher.Ile(), 0);
    EXPECT_EQ(rifle.Ile(), pack);
    // After all this the rifle can be worn as usual, and it comes along to the next mission with
    // the same full pack.
    EXPECT_TRUE(Gear()->EquipItem(rifle));
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    EXPECT_EQ(Captain()->Get<PlayerWeapon>()->WybranaBrom->weaponName, "Rifle");
    EXPECT_EQ(rifle.Ile(), pack);
}

// What he picks up aboard comes along, and what he wears keeps its place, also without a shot.
TEST(Equipment, LosesNothingWhenItsWindowOpens) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    SO_Equipment_Item& rifle = *Gear()->GetEquipmentItem("Rifle");
    // The rifle is worn without having been bought, so its slot holds a weapon with no shots at
    // all.
    Gear()->EquipItem(rifle);
    // Kept as a reference to the asset, so that the check on the planet compares the very weapon
    // and not a name.
    const Ref<WeaponObject> found = dynamic_cast<SO_Weapon&>(*Gear()->GetEquipmentItem("Launcher")).weaponObject;
    MyFunction::Shared()->Player->Get<PlayerWeapon>()->ZebralemBron(found, 1);
    UI_Equipment::Open();
    play.Run(1);
    EXPECT_TRUE(rifle.CzyEqipowany());
    // The second slot shows the rifle with a 0. A window that cleared out empty weapons as it
    // opened would fail here.
    EXPECT_EQ(play.FindA<UI_Equipment>()->slots->object->Child(1)->Get<Btn_Equipowalny>()->count->Text(), "0");
    play.Press(Key::Escape);
    play.Run(1);
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    // The launcher with its single shot is what he holds, since the rifle has none; the rifle
    // keeps its slot all the same.
    EXPECT_EQ(MyFunction::Shared()->Player->Get<PlayerWeapon>()->WybranaBrom, found);
    EXPECT_TRUE(rifle.CzyEqipowany());
}

// He presses it before the card tells that he is knocked out, below which it would lie.
TEST(Equipment, StaysShutForWhoHasFallen) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // The place of the button is taken while he still stands, so that the click lands where it
    // was.
    const Vector2 face = Device::PlaceOf(*play.Find("Canvas_Game/Safe/Face"));
    Captain()->Get<DeathEffectManager>()->TestDeath();
    // Long enough for him to fall, and too short for the card to open; the wait after the click
    // shows that the card does come.
    play.Run(0.3f);
    play.Click(face);
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("GameOver"); }, 5));
    EXPECT_FALSE(play.IsOpen("UI_Equipment"));
}

// Some weapons are only for sale. They are bought once, never run dry, and he keeps them when a trip ends.
// There a route may fork, and he can buy before he chooses.
TEST(Equipment, ShowsHisLifeBetweenTwoPlacesToo) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // An unusual number, so that the window can't show it by chance, as it might with a full life.
    Captain()->Get<Life>()->LifeT = 21;
    Destroy(Captain());
    // From this frame on there is no captain to ask, so the 21 has to come from a value that is
    // kept outside of him.
    play.Frame();
    UI_Equipment::Open();
    play.Run(0.3f);
    EXPECT_EQ(play.FindA<UI_Equipment>()->health->Text(), "21");
}

TEST(Equipment, AWeaponThatNeverRunsDryIsBoughtOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    SO_Equipment_Item& hornet = *Gear()->GetEquipmentItem("Hornet");
    EXPECT_FALSE(hornet.CzyMogeZalozyc()) << "it isn't his yet";
    // Money for two, so that the second purchase is refused because he has the weapon and not
    // because he can't pay.
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 2 * hornet.CenaZaPaczke);
    ASSERT_TRUE(Gear()->Buy(hornet));
    EXPECT_FALSE(Gear()->Buy(hornet));
    // Two trips, because a weapon that is lost or used up on the way home would be noticed on the
    // second.
    for (int trip = 0; trip < 2; ++trip) {
        ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
        PlayerWeapon& hands = *MyFunction::Shared()->Player->Get<PlayerWeapon>();
        EXPECT_EQ(hands.WybranaBrom->weaponName, "Hornet") << trip;
        EXPECT_FALSE(hands.BibliotBroni->CzyMamAmmoPozaBroniaPodsawoaa()) << "or he would find no others";
        GameMenager::instance->BtnKoniecGry();
        ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
        play.Run(1);
    }
}

TEST(Equipment, GadgetsHaveThreeSlotsAndOlderGamesKeepTheirWeapon) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // The record is written by hand in the form that older games have: one list of worn things,
    // with the launcher as the main weapon.
    CharacterEquipData& record = *DataCr::instance->InstDataKlas->CharacterEquipData;
    record.EqipDataItemsList->clear();
    record.EqipDataItemsList->push_back({"Launcher", TypEkwipunku::BronGlowna});
    Gear()->GetEquipmentItem("Launcher")->Dodaj(1);
    Gear()->LoadEquipments();
    // Loading sorts this out: Gun1 takes the main place and the launcher moves to the extra one,
    // so he loses nothing.
    EXPECT_EQ(Gear()->Equipped(TypEkwipunku::BronGlowna).at(0)->ItemName(), "Gun1");
    EXPECT_EQ(Gear()->Equipped(TypEkwipunku::BronExtra).at(0)->ItemName(), "Launcher");
    SO_Equipment_Item& bombs = *Gear()->GetEquipmentItem("Bombs");
    // Three names that belong to no item. If they counted, they would fill the three slots and the
    // bombs below would find none free.
    for (const char* other : {"Gone", "Bombs2", "Bombs3"}) record.Gadzets->push_back({other, TypEkwipunku::Gadzets});
    bombs.Dodaj(4);
    EXPECT_TRUE(Gear()->EquipItem(bombs));   // unknown ones take no slot
    EXPECT_EQ(bombs.Ile(), 4);
    Gear()->UnequipItem(bombs);
    // Putting a gadget on or off moves nothing in or out of stock, so the 4 stay 4.
    EXPECT_EQ(bombs.Ile(), 4);
    EXPECT_TRUE(Gear()->Equipped(TypEkwipunku::Gadzets).empty());
}

// Adds the bombs to the stock, wears them and has the manager make their buttons at once. It needs
// a scene that has that manager, so it comes after the start of the game. The result is the shared
// item itself, so the caller reads the current count from it after a throw.
static SO_Equipment_Item& TakeBombs(Play& play, int count) {
    SO_Equipment_Item& bombs = *Gear()->GetEquipmentItem("Bombs");
    bombs.Dodaj(count);
    Gear()->EquipItem(bombs);
    play.FindA<ExtraWeapon_Manager>()->SpamujToCoMam();
    return bombs;
}

// Time nearly stands still while he aims; a throw, back or his end gives it free again.
TEST(Equipment, ABombIsAimedAndThrownOrNot) {
    // Of three bombs one is thrown. The later aims are ended by Escape, by the window and by his
    // end, and each of them leaves the count at 2.
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    const SO_Equipment_Item& bombs = TakeBombs(play, 3);
    play.Press(Key::T);
    play.Run(0.3f);
    EXPECT_LT(Time::Scale(), 0.1f);
    ASSERT_TRUE(play.FindA<BombaLauncher>());
    // Turns the aim for a while, so that the throw is also tried from a changed direction.
    play.Hold(Key::D);
    play.Run(0.3f);
    play.Release(Key::D);
    play.Run(0.1f);
    play.Picture("bomb-aimed");
    play.Press(Key::T);
    play.Run(0.5f);
    // Compared exactly: time has to be back at its full pace, not merely faster than during the
    // aim.
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(bombs.Ile(), 2);
    EXPECT_FALSE(play.FindA<BombaLauncher>());
    UI_Equipment::Open();
    play.Run(0.5f);
    play.Press(Key::Escape);
    ASSERT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Equipment"); }, 2));
    // The throw is a good second old and the gadget still cools down. Opening and closing the
    // window in between must not have reset that.
    play.Press(Key::T);
    play.Run(0.3f);
    EXPECT_FALSE(play.FindA<BombaLauncher>()) << "a look at his gear cools nothing down";
    // Enough for the cooldown to pass, so that the next press opens the aim again.
    play.Run(7);
    EXPECT_LT(Distance(Camera::Main()->object->Position().XY(), MyFunction::Shared()->Player->Position().XY()), 8) << "the camera came back: it only looks a little toward enemies";
    play.Press(Key::T);
    play.Run(0.3f);
    play.Press(Key::Escape);
    play.Run(0.3f);
    EXPECT_FALSE(play.FindA<BombaLauncher>());
    EXPECT_EQ(bombs.Ile(), 2) << "he thought better of it, and may aim again at once";
    // Pressed right after Escape: an aim that was given up starts no cooldown, unlike a throw.
    play.Press(Key::T);
    play.Run(0.3f);
    ASSERT_TRUE(play.FindA<BombaLauncher>());
    UI_Equipment::Open();
    play.Run(0.5f);
    EXPECT_FALSE(play.FindA<BombaLauncher>()) << "keys would throw it from within the window";
    play.Press(Key::Escape);
    ASSERT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Equipment"); }, 2));
    play.Press(Key::T);
    play.Run(0.3f);
    ASSERT_TRUE(play.FindA<BombaLauncher>());
    // The flag alone ends the aim. Time has to run again, or the game would stay slowed down after
    // his end.
    MyFunction::Shared()->PlayerIsDead = true;
    play.Run(0.3f);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(play.FindA<BombaLauncher>());
    EXPECT_EQ(bombs.Ile(), 2);
}

// Time would stand still for good.
TEST(Equipment, NobodyAimsABombInTheLander) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    TakeBombs(play, 1);
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    // Beside the lander and not in it, so that he gets aboard in the usual way and the game counts
    // him as a passenger.
    Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() + Vector2(3, 0));
    lander.OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
    play.Run(0.5f);
    play.Picture("bombs-in-the-lander");
    play.Press(Key::T);
    play.Run(0.3f);
    // Time tells whether an aim was opened: it would have brought the scale below 0.1.
    EXPECT_EQ(Time::Scale(), 1);
}

TEST(Equipment, ABombFliesToWhereHeClicks) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    const SO_Equipment_Item& bombs = TakeBombs(play, 2);
    play.Run(0.8f);
    // Here the aim is opened by a click on the gadget's button and not by the key.
    play.Click(RectTransform::Of(*play.FindA<ExtraWeapon_Ikon>()->object)->WorldCenter().XY());
    play.Run(0.3f);
    ASSERT_TRUE(play.FindA<BombaLauncher>());
    const Vector2 captain = Captain()->Position().XY(), there = captain + Vector2(5, 3);
    // The target is a place in the world, while a click needs a place on the screen, so the camera
    // translates it.
    play.Click(Camera::Main()->WorldToScreen(Vector3(there)).XY());
    ASSERT_FALSE(play.FindA<BombaLauncher>());
    EXPECT_EQ(bombs.Ile(), 1);
    // Starts far above the limit, so a bomb that never appears fails the check too.
    float nearest = 100;
    // The bomb is watched frame by frame and the smallest distance kept, because it passes the
    // place in flight and needn't end there.
    for (int i = 0; i < 120; ++i) {
        play.Frame();
        if (const Ref<Object> bomb = play.Find("Bomb(Clone)")) nearest = std::min(nearest, Distance(bomb->Position().XY(), there));
    }
    EXPECT_LT(nearest, 1.5f);
}

// The arc ends at the pointer, whatever his keys do: he still holds the one by which he flew.
TEST(Equipment, ABombIsAimedAtThePointer) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    TakeBombs(play, 1);
    // Held to the end of the test, so that a key that turns the aim competes with the pointer all
    // the time.
    play.Hold(Key::A);
    play.Press(Key::T);
    const Vector2 there = Captain()->Position().XY() + Vector2(6, 3);
    Input::PointerMovedTo(Camera::Main()->WorldToScreen(Vector3(there)).XY());
    play.Run(0.7f);
    play.Picture("bomb-pointed");
    const BombaLauncher& aims = *play.FindA<BombaLauncher>();
    // Translated back after the run and not taken from the place chosen above: the camera may have
    // moved, and then the same point of the screen lies elsewhere in the world.
    const Vector2 pointer = Camera::Main()->ScreenToPlane(Input::Pointer()).XY();
    float nearest = 100;
    for (const Ref<Object>& dot : aims.aim->trajektoria->objectPoints) {
        // Dots that are switched off are no part of the arc he sees, so their places don't count.
        if (dot->Active()) nearest = std::min(nearest, Distance(dot->Position().XY(), pointer));
    }
    EXPECT_LT(nearest, 1);
    EXPECT_TRUE(MyFunction::Shared()->CzyWKamerze(aims.aim->ObjNaKoncu->Position())) << "there he reads how to throw";
}

// The cross opens the aim and lets go. The enemy is on his left.
TEST(Equipment, ABombByGamepadFliesToTheEnemy) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    TakeBombs(play, 1);
    Device pad(With::Gamepad);
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    const Vector3 there = Captain()->Position() + Vector3(-6, 3);
    const Ref<Object> bug = Copy(Templates::Find("Enemies/Target"), there);
    // Enough life for both the limit and the current value, so that it doesn't fall before the
    // bomb has been measured against it.
    bug->Get<Life>()->LifeMax = bug->Get<Life>()->LifeT = 500;
    // Without a gun in sight the bomb is the thing that has to find the enemy.
    Captain()->Get<PlayerWeapon>()->HideGun();
    play.Run(0.5f);
    // The pointer goes to a corner, away from the enemy, so an aim that still followed it would
    // miss.
    Input::PointerMovedTo({1, 1});
    Controllers::ButtonChanged(*pad.pad, PadButton::Up, true);
    play.Run(0.5f);
    play.Picture("bomb-by-gamepad");
    Controllers::ButtonChanged(*pad.pad, PadButton::Up, false);
    play.Run(0.1f);
    play.Press(*pad.pad, PadButton::Up);
    float nearest = 100;
    // The condition is false in any case, so this runs for the whole two seconds and serves to
    // measure the distance as time goes on.
    play.RunUntil([&] {
        if (const Ref<Object> bomb = play.Find("Bomb(Clone)")) nearest = std::min(nearest, Distance(bomb->Position().XY(), there.XY()));
        return false;
    }, 2);
    EXPECT_LT(nearest, 2);
}

// His finger is still on the trigger that threw it, his thumb on the stick that aimed.
TEST(Equipment, TheTriggerThatThrewFiresNoGun) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    TakeBombs(play, 1);
    Device pad(With::Gamepad);
    const Ref<WeaponObject> rifle = Assets::Find<WeaponObject>("Weapons/Rifle");
    const Ref<PlayerWeapon> gun = Captain()->Get<PlayerWeapon>();
    gun->ZebralemBron(rifle, 20);
    // Reads the shots from his own stock of this weapon, so that a single one fired by mistake
    // shows up.
    const auto shots = [&] { return gun->BibliotBroni->GetWeaponClassByGun(rifle)->Ile; };
    const int before = shots();
    pad.Strike(Key::Up);
    play.Run(0.5f);
    ASSERT_TRUE(play.FindA<BombaLauncher>());
    // Trigger and stick together: the stick gives the direction, 0.8 to the right and 0.6 up, and
    // the trigger throws.
    pad.Fire(true, {}, {0.8f, 0.6f});
    play.Run(0.4f);
    EXPECT_FALSE(play.FindA<BombaLauncher>());
    // The trigger is still held after the throw, for the rest of the 0.4 seconds, and the rifle
    // keeps its shots.
    EXPECT_EQ(shots(), before);
    // He has to let go once. The next pull is a new one and belongs to the gun again, which the
    // last check proves.
    Controllers::AxisMoved(*pad.pad, PadAxis::RightTrigger, 0);
    play.Run(0.1f);
    Controllers::AxisMoved(*pad.pad, PadAxis::RightTrigger, 1);
    play.Run(0.4f);
    EXPECT_LT(shots(), before);
}

// Until it falls in on whom it has drawn in.
TEST(Equipment, ABlackHoleStaysOpen) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MyPartikle::instance->SpamujWTymMiejscuBezZmainyKoloru(Templates::Find("Shots/BlackHole"), Captain()->Position() + Vector3(6, 2));
    const Ref<Object> hole = play.Find("Black hole(Clone)");
    ASSERT_TRUE(hole);
    // The two runs put its end between 2.6 and 2.9 seconds after it opened.
    play.Run(2.6f);
    EXPECT_TRUE(hole->Active());
    play.Run(0.3f);
    EXPECT_FALSE(hole->Active());
}

// He was shooting as he took it: letting go throws nothing. Nor does the stick that aimed it, at the ground, shoot or dig afterwards.
TEST(Equipment, ABombByGamepadIsThrownByTheCrossAndSparesHisShots) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const SO_Equipment_Item& bombs = TakeBombs(play, 1);
    Device pad(With::Gamepad);
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    int shots = 0;
    Captain()->Get<UfoGunControll>()->StrzalPociskEvent.Add([&](const DamageInfo&) { ++shots; });
    Controllers::AxisMoved(*pad.pad, PadAxis::RightTrigger, 1);
    play.Run(0.5f);
    // Shows that the trigger does fire here, so that the silence after the throw means something.
    EXPECT_GT(shots, 0);
    play.Press(*pad.pad, PadButton::Up);
    // The trigger was pulled before the aim opened, so letting it go has nothing to do with the
    // bomb, and the count stays at 1.
    Controllers::AxisMoved(*pad.pad, PadAxis::RightTrigger, 0);
    Controllers::AxisMoved(*pad.pad, PadAxis::RightX, 1);
    // With the stick full to the right this points down at the ground, where a gun would shoot or
    // dig.
    Controllers::AxisMoved(*pad.pad, PadAxis::RightY, -0.7f);
    play.Run(0.5f);
    EXPECT_EQ(bombs.Ile(), 1);
    play.Press(*pad.pad, PadButton::Up);
    EXPECT_EQ(bombs.Ile(), 0);
    // Taken after the throw, while the stick is still held. The count mustn't rise from here until
    // he lets go.
    const int before = shots;
    play.Run(0.1f);
    const PlayerStateMenager& hands = *Captain()->Get<PlayerStateMenager>();
    EXPECT_NE(hands.CurrentState(), hands.KopanieState.get());
    play.Run(1);
    EXPECT_EQ(shots, before);
    Controllers::AxisMoved(*pad.pad, PadAxis::RightY, 0);
    // First 0, then 1: the stick comes to rest before it is pushed again, and the new push fires.
    for (const float tilt : {0, 1}) {
        Controllers::AxisMoved(*pad.pad, PadAxis::RightX, tilt);
        play.Run(0.5f);
    }
    EXPECT_GT(shots, before);
}

// It passes over the one that he has just thrown.
TEST(Equipment, ByGamepadTheCrossTakesAnotherGadgetWhileHeAims) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    // Together with the bombs this fills three slots with two pieces each, so the final counts
    // tell which of them were thrown.
    for (const char* name : {"IceBombs", "Sentry"}) {
        Gear()->GetEquipmentItem(name)->Dodaj(2);
        Gear()->EquipItem(*Gear()->GetEquipmentItem(name));
    }
    TakeBombs(play, 2);
    Device pad(With::Gamepad);
    ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
    Controllers::AxisMoved(*pad.pad, PadAxis::RightY, 1);   // ever farther, to this
    constexpr float Strongest = 26;
    // Up aims the first gadget, Right goes on to the second and Up throws it. Up aims the first
    // again, Right now skips the second and takes the third, and Up throws that. So 2, 2, 2
    // becomes 2, 1, 1.
    for (PadButton button : {PadButton::Up, PadButton::Right, PadButton::Up, PadButton::Up, PadButton::Right, PadButton::Up}) {
        play.Press(*pad.pad, button);
        play.Run(0.3f);
        // The change of gadget keeps the strength that he has built up, instead of starting again
        // from a weak throw.
        if (button == PadButton::Right) EXPECT_EQ(BombaLauncher::instance->aim->trajektoria->velocity, Strongest) << "he aims on";
    }
    std::vector<int> left;
    for (const Ref<ExtraWeapon_Ikon>& one : play.FindA<ExtraWeapon_Manager>()->ListaZespamowanych) left.push_back(one->gadget->Ile());
    EXPECT_EQ(left, (std::vector{2, 1, 1}));
}

// In a fight nobody lets go of the stick after a throw. Whoever does, and pushes it anew, means his gun.
TEST(Equipment, ByGamepadTheStickThatAimedAGadgetFiresSoonAfterwards) {
    // The first value tells whether he lets go and pushes again, the second how many seconds the
    // gun may take to fire: 0.6 if he just holds on, 0.15 after a new push.
    for (const auto& [anew, soon] : {std::pair(false, 0.6f), {true, 0.15f}}) {
        SCOPED_TRACE(anew);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        TakeBombs(play, 1);
        Device pad(With::Gamepad);
        ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
        Controllers::AxisMoved(*pad.pad, PadAxis::RightY, 1);
        // The first press opens the aim and the second throws. The comma makes the wait a part of
        // the loop, so the game sees two separate presses.
        for (int press = 0; press < 2; ++press) play.Press(*pad.pad, PadButton::Up), play.Run(0.1f);
        ASSERT_FALSE(BombaLauncher::instance);
        // A tenth of a second after the throw the held stick must not fire yet, so the gun has to
        // come in later than that but within the time given above.
        EXPECT_FALSE(Captain()->Get<PlayerWeapon>()->Fires()) << "he has only thrown it";
        if (anew) {
            Controllers::AxisMoved(*pad.pad, PadAxis::RightY, 0);
            play.Run(0.1f);
            Controllers::AxisMoved(*pad.pad, PadAxis::RightY, 1);
        }
        EXPECT_TRUE(play.RunUntil([] { return Captain()->Get<PlayerWeapon>()->Fires(); }, soon));
    }
}

// Beside the shuttle it would take him aboard. Until he has a gadget it steers him, and in the shuttle always.
TEST(Equipment, ByGamepadUpOnTheCrossOnlyThrows) {
    for (const bool has : {true, false}) {
        SCOPED_TRACE(has);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        if (has) TakeBombs(play, 1);
        Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        const Device hands(With::Gamepad);
        play.Run(3);
        const float stood = Captain()->Position().y, parked = lander.object->Position().y;
        // Two presses of 0.2 seconds each with a pause after them. With a gadget they go to the
        // aim, without one they lift him.
        for (const bool down : {true, false, true, false}) Controllers::ButtonChanged(*hands.pad, PadButton::Up, down), play.Run(0.2f);
        // Read it both ways: with a gadget he must stay within 0.1 of his height, and without one
        // he must leave it.
        EXPECT_EQ(std::fabs(Captain()->Position().y - stood) < 0.1f, has);
        if (!has) continue;
        // Here a false result is the good one: for two seconds he doesn't begin to get in.
        EXPECT_FALSE(play.RunUntil([&] { return lander.Wsiadam; }, 2));
        // Boarding is called directly, since the cross has just been shown not to do it.
        lander.OnOnEnterClicked();
        ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
        Controllers::ButtonChanged(*hands.pad, PadButton::Up, true);
        // In the shuttle the same button flies, although a gadget is in its slot: more than 3
        // units up within two seconds.
        EXPECT_TRUE(play.RunUntil([&] { return lander.object->Position().y > parked + 3; }, 2));
    }
}

TEST(Equipment, TheButtonOfAnotherGadgetTakesThatOneInstead) {
    for (const bool phone : {false, true}) {
        SCOPED_TRACE(phone);
        Play play("", phone ? FlatPhone() : Engine::Options());
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        SO_Equipment_Item& ice = *Gear()->GetEquipmentItem("IceBombs");
        ice.Dodaj(2);
        Gear()->EquipItem(ice);
        // Worn after the ice bombs, so the ice bombs have the first button and these the second.
        TakeBombs(play, 2);
        play.Run(0.3f);
        const Device hand(phone ? With::Finger : With::Mouse);
        const auto& buttons = play.FindA<ExtraWeapon_Manager>()->ListaZespamowanych;
        ASSERT_EQ(buttons.size(), 2u);
        play.Press(Key::T);
        play.Run(0.3f);
        // Refers to the static itself and is no copy, so the second check sees the launcher that
        // has taken the place of the first.
        const Ref<BombaLauncher>& aims = BombaLauncher::instance;
        ASSERT_TRUE(aims && aims->bombLauncherSo == buttons[0]->gadget->extraWeapon);
        hand.ClickOn(Device::PlaceOf(*buttons[1]->object));
        play.Run(0.3f);
        // The change costs nothing: the gadget that he aimed first keeps both pieces.
        EXPECT_EQ(buttons[0]->gadget->Ile(), 2);
        if (phone) {
            EXPECT_EQ(buttons[1]->gadget->Ile(), 1) << "a tap throws";
        } else {
            ASSERT_TRUE(aims && aims->bombLauncherSo == buttons[1]->gadget->extraWeapon);
            // With the mouse the click only changes the gadget, so the aim, and with it the slow
            // time, goes on.
            EXPECT_LT(Time::Scale(), 0.1f);
        }
    }
}

// A power-up takes a piece for each trip. A companion is bought once and always comes along.
TEST(Equipment, CompanionsAndPowerUpsHelpOnTrips) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 100);
    SO_Equipment_Item &drone = *Gear()->GetEquipmentItem("Drone"), &shield = *Gear()->GetEquipmentItem("Shield");
    UI_Equipment::Open();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Equipment"); }, 2));
    play.Run(0.3f);
    Ref<UI_Equipment> window = play.FindA<UI_Equipment>();
    play.Click(RectTransform::Of(*window->shelf->BtnKateg[2]->object)->WorldCenter());
    play.Run(0.5f);
    EXPECT_EQ(window->shelf->Index, 2);
    window->OnClick(&drone);
    play.Run(0.1f);
    play.Picture("equipment-companions");
    window->OnBuyClicked();
    EXPECT_TRUE(drone.CzyEqipowany());
    EXPECT_FALSE(drone.CzyMogeKupic()) << "one is enough";
    window->OnClick(&shield);
    // Unlike the companion a power-up can be bought again while he has one, and two pieces are
    // needed for the trips below.
    window->OnBuyClicked();
    window->OnBuyClicked();
    EXPECT_EQ(shield.Ile(), 2);
    play.Run(0.1f);
    play.Picture("equipment-worn");

    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    for (int trip = 1; trip <= 3; ++trip) {
        // Called once for each trip. The two shields last for the first two, 2 to 1 to 0, so
        // Tarcza is 1, 1 and then 0, while the companion is in the list each time.
        perks.ResetOnNewGame();
        EXPECT_EQ(perks.Tarcza, trip < 3 ? 1 : 0) << "trip " << trip;
        EXPECT_EQ(perks.ListaObjDoZespawnowania.size(), 1u);
    }
    // With the last piece gone the shield also leaves its slot, so the slot is free for something
    // else.
    EXPECT_FALSE(shield.CzyEqipowany());
}

// He learns what his coins would get him before he pays.
TEST(Equipment, ItsWindowTellsWhatIsThere) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    // Three different gadgets take the three slots, so that a fourth finds none.
    for (const char* name : {"Bombs", "IceBombs", "Sentry"}) {
        Gear()->GetEquipmentItem(name)->Dodaj(1);
        ASSERT_TRUE(Gear()->EquipItem(*Gear()->GetEquipmentItem(name)));
    }
    // Far more than he needs, so that a button can't be disabled for want of money.
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, 5000);
    UI_Equipment::Open();
    play.Run(0.5f);
    UI_Equipment& window = *play.FindA<UI_Equipment>();
    EXPECT_EQ(window.uiDetails->TextTitile->Text(), "Pistol");
    play.Click(Device::PlaceOf(*window.shelf->BtnKateg[2]->object));
    play.Run(0.5f);
    play.Picture("equipment-page");
    // Turning the page changes the details too, so they don't go on describing the pistol from the
    // page before.
    EXPECT_EQ(window.uiDetails->TextTitile->Text(), "Helper");
    EXPECT_FALSE(window.Btn_Buy->object->Active());
    window.shelf->MoveToIndex(1);
    play.Run(0.5f);
    window.OnClick(Gear()->GetEquipmentItem("BlackHoles"));
    play.Run(0.1f);
    play.Picture("equipment-no-slot");
    // A full set of slots prevents wearing, not buying: he may pay for it now and make room later.
    // The button says why it can't be used.
    EXPECT_TRUE(window.Btn_Buy->Usable());
    EXPECT_FALSE(window.Btn_Equip->Usable());
    EXPECT_EQ(window.equipText->Text(), "No free slot");
    window.OnClick(Gear()->GetEquipmentItem("Blunderbuss"));
    play.Run(0.1f);
    play.Picture("equipment-blunderbuss");
    EXPECT_GE(window.uiDetails->damage->Value(), 1) << "all its pellets count";
}

// What he found for his next trip is seen where a bought perk would be, and beside one.
TEST(Equipment, ShowsPerksThatWereFound) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Assets::Find<PerkData>("Captain/Perks")->DodajPerkiZdobytePozaGra("Perks/Damage");
    UI_Equipment::Open();
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Equipment"); }, 2));
    play.Run(0.3f);
    const Ref<UI_Equipment> window = play.FindA<UI_Equipment>();
    // Finds the slot anew for each check, so that it doesn't depend on a button from before the
    // window was brought up to date.
    const auto slot = [&] { return window->slots->object->Child(2)->Get<Btn_Equipowalny>(); };
    EXPECT_EQ(slot()->Ikonka->GetSprite(), Assets::Find<Perk>("Perks/Damage")->icon);
    play.Click(slot()->object->Get<RectTransform>()->WorldCenter());
    play.Run(0.1f);
    play.Picture("equipment-found");
    EXPECT_TRUE(window->uiDetails->TextOpis->Text().starts_with("Hot shots"));
    Assets::Find<PerkData>("Captain/Perks")->DodajPerkiZdobytePozaGra("Perks/Shower");
    // The perk was added without the window knowing, so the event has to tell it. Wearing the
    // shield below needs no such call.
    Actions::UpdateInventory.Raise();
    play.Run(0.1f);
    play.Picture("equipment-found-two");
    EXPECT_EQ(slot()->count->Text(), "") << "he sees both";
    Gear()->GetEquipmentItem("Shield")->Dodaj(1);
    Gear()->EquipItem(*Gear()->GetEquipmentItem("Shield"));
    play.Run(0.1f);
    play.Click(slot()->object->Get<RectTransform>()->WorldCenter());
    play.Run(0.1f);
    play.Picture("equipment-found-and-bought");
    // The found perks come last in the text, in the order in which he found them, after whatever
    // is told about the shield.
    EXPECT_TRUE(window->uiDetails->TextOpis->Text().ends_with("Hot shots, Hot shower"));
    // The bought perk gives the slot its main picture, which the first found one had until now.
    EXPECT_EQ(slot()->Ikonka->GetSprite(), Assets::Find<Perk>("Perks/Shield")->icon);
    EXPECT_EQ(slot()->count->Text(), "") << "he sees all three";
}

// A trip that goes on after the game was closed still has companions that no card offers.
TEST(Equipment, AnEscortShootsAndIsThereAgainWhenATripGoesOn) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    SO_Equipment_Item& escort = *Gear()->GetEquipmentItem("Escort");
    MojeZasoby::instance->myResources->SetItems(Zasoby::Coins, escort.CenaZaPaczke);
    // A step is tried when the one before it has worked, so he doesn't fly without the escort.
    ASSERT_TRUE(Gear()->Buy(escort) && GoToAPlanet(play) && StepOut(play));
    // The planet's own enemies are switched off, so the escort has the wasp below to shoot at.
    play.Find("Planet enemies")->SetActive(false);
    ASSERT_TRUE(play.RunUntil([&] { return play.FindA<Escort>().Alive(); }, 3));
    // He can't hurt the wasp himself, so a loss of life comes from the escort.
    MyFunction::Shared()->Player->Get<PlayerWeapon>()->HideGun();
    const Ref<Object> wasp = Copy(Templates::Find("Enemies/Wasp"), MyFunction::Shared()->Player->Position() + Vector3(5, 3));
    const int life = wasp->Get<Life>()->LifeT;
    // The wasp may be dead and gone by then, so this is asked first, before its life is read.
    EXPECT_TRUE(play.RunUntil([&] { return !wasp || wasp->Get<Life>()->LifeT < life; }, 5));

    PerkData& perks = *Assets::Find<PerkData>("Captain/Perks");
    // Saved before the trip ends, so that loading has something to bring back: the list has to
    // hold the one escort again.
    perks.SavePerkList();
    perks.EndTrip();
    perks.LoadPerki();
    EXPECT_EQ(perks.ListaObjDoZespawnowania.size(), 1u);
}

TEST(Equipment, AThrownSentryStaysWhereItComesDown) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> sentry = Pools::Get("P").Take(Templates::Find("Shots/Sentry"), MyFunction::Shared()->Player->Position(), Quaternion::AroundZ(40));
    // Thrown the way it faces, 40 degrees up, with a speed of 5.
    sentry->Get<Body>()->SetVelocity(Direction(40) * 5);
    // Time to come down. In the second after it the sentry may move less than 0.1, so it neither
    // slides nor rolls on.
    play.Run(1.5f);
    const Vector3 place = sentry->Position();
    play.Run(1);
    EXPECT_LT(Distance(sentry->Position(), place), 0.1f);
}

TEST(Equipment, AWeaponWornAsAPowerUpTellsWhatItsNextLevelChanges) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    SO_Weapon& rifle = *dynamic_cast<SO_Weapon*>(Gear()->GetEquipmentItem("Rifle").get());
    rifle.GetStats();
    // As a weapon it has no figures to show here, so those below come from its being a power-up.
    EXPECT_TRUE(rifle.StatsToShow.empty());
    // The item is a shared asset, so its type and damage are put back at the end; a check that
    // stops the test earlier would leave them changed.
    rifle.TypEkwipunku = TypEkwipunku::PowerUp;
    rifle.weaponObject->Demage = {2, 5};
    // Level 0 has damage 2 and gains 5 - 2 = 3 by the next. Level 1 is the last, so it gains 0.
    // Level 7 lies past the list and is treated like the last.
    for (auto [level, value, change] : {std::tuple{0, 2, 3}, {1, 5, 0}, {7, 5, 0}}) {
        rifle.SavePoziomUpgradu(level);
        rifle.GetStats();
        // One entry each time, so GetStats starts its list afresh and doesn't add to that of the
        // level before.
        ASSERT_EQ(rifle.StatsToShow.size(), 1u);
        EXPECT_EQ(rifle.StatsToShow[0].Value, value) << level;
        EXPECT_EQ(rifle.StatsToShow[0].ChangeAfterUpgrade, change) << level;
    }
    rifle.TypEkwipunku = TypEkwipunku::BronExtra;
    rifle.weaponObject->Demage.clear();
}

// A thumb that rests on the stick doesn't aim, and no way of pressing leaves him in slow motion.
TEST(Equipment, OnAPhoneATapOnTheBombThrowsIt) {
    Play play("", FlatPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const SO_Equipment_Item& bombs = TakeBombs(play, 3);
    play.Run(0.2f);
    const Vector2 button = Device::PlaceOf(*play.FindA<ExtraWeapon_Ikon>()->object);
    // Two fingers, since the stick and the button are touched at the same time.
    Device thumb(With::Finger), other(With::Finger);
    // The thumb holds the stick to the right during the tap, which must still be taken as a throw
    // and not as the start of an aim.
    thumb.Steer({1, 0});
    play.Run(0.2f);
    play.Tap(button, 3);
    play.Run(0.3f);
    thumb.LetGo();
    EXPECT_EQ(bombs.Ile(), 2);
    EXPECT_EQ(Time::Scale(), 1);
    play.Run(7);   // it cools down

    other.Touch(true, button);
    play.Run(0.3f);
    play.Picture("bomb-pressed");
    // The finger is drawn 90 to the left and 60 up without being lifted, which turns the press
    // into an aim and slows time.
    other.Touch(true, button + Vector2(-90, 60));
    play.Run(0.4f);
    EXPECT_LT(Time::Scale(), 0.1f);
    play.Picture("bomb-drawn");
    const Ref<SterowanieTrajektoria> aim = play.FindA<SterowanieTrajektoria>();
    ASSERT_TRUE(aim);
    // The arc follows the way from the button to the finger: (-90, 60) is about 146 degrees,
    // counted from the right.
    EXPECT_NEAR(aim->trajektoria->object->Angle(), AngleOf({-90, 60}), 1);
    // The finger still lies there after seven seconds, and the aim has ended by itself, so time
    // runs on.
    play.Run(7);   // he forgot it
    EXPECT_EQ(Time::Scale(), 1);
    // Lifting it now comes too late to throw: the count stays at 2 and no aim is left.
    other.Touch(false, {});
    play.Run(0.3f);
    EXPECT_EQ(bombs.Ile(), 2);
    EXPECT_FALSE(play.FindA<BombaLauncher>());
}
