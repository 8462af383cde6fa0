/*
 * Plays the ship's stores inside a running game and checks that units of a resource are neither
 * lost nor paid out for free on their way between lander, chest, shelves, hands and rooms. A
 * fixture starts the game aboard and gives the tests the stock, the shelf for a type and the saved
 * amounts. A typical test puts units in, lets game time run so that flights move, then compares
 * the stock's total with what single places hold. Timing matters: some checks fall while units are
 * under way, others only after they have landed.
 */
#include <gtest/gtest.h>

#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/Odkurzacz.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/machines/CreatorWynalazkow.h"
#include "game/ship/stores/Kosz.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/Smiec.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "tests/support/Way.h"

namespace {

class Stores : public testing::Test {
protected:
    Play play;
    // A fatal failure here keeps the test body from running, so the bodies may use the game's
    // instances without checking that the start worked.
    void SetUp() override { ASSERT_TRUE(BeginAboard(play)); }

    ZasobyNaStatku& stock() { return *ZasobyNaStatku::instance; }
    // Gives the first shelf that accepts the type, or null if none does. The tests use the result
    // at once, so they ask only for types that have a shelf.
    Ref<Pulki> shelf(Zasoby::ItemType type) {
        for (const auto& one : MyFunction::Shared()->ObiektyMagazynShelfs) {
            if (one->PulkaSkrypt->CoPrzyjmujeNaPulke == type) return one->PulkaSkrypt;
        }
        return nullptr;
    }
    // A type is saved under two keys, its name followed by "MyShip" and by "Skrzynia". While units
    // are being unloaded either key may hold them, so only the sum can be compared.
    static int Saved(Zasoby::ItemType type) {
        return DataCr::instance->LoadInt(Zasoby::NameOf(type) + "MyShip") + DataCr::instance->LoadInt(Zasoby::NameOf(type) + "Skrzynia");
    }
};

}

TEST_F(Stores, WhatTheLanderBringsFliesToItsPlaceAndIsNeverLost) {
    Ref<MagazynStatku> hold = GameMenager::instance->MagazynStatkuOB;
    hold->Dodanie(Zasoby::Ruda, 6);
    hold->Dodanie(Zasoby::Burger, 2);   // there is no shelf for these
    MenagerMagazynuStatku::instance->ZrzucToCoMamButton();
    // Eight steps of 0.15 cover the first 1.2 seconds of unloading. Saving at each step and
    // reading back at once shows that units in mid-flight are part of the save as well.
    for (int moment = 0; moment < 8; ++moment) {   // closed at any of these, the game has it all
        play.Run(0.15f);
        DataCr::instance->SaveZmienne(true);
        EXPECT_EQ(Saved(Zasoby::Ruda), 6) << moment;
        EXPECT_EQ(Saved(Zasoby::Burger), 2) << moment;
        if (moment == 7) play.Picture("unloading");
    }
    play.Run(3);
    EXPECT_EQ(shelf(Zasoby::Ruda)->IleMamTowaru(), 6);
    EXPECT_EQ(stock().MyResoOnShip->GetItemsAmmount(Zasoby::Ruda), 6);
    EXPECT_EQ(stock().ResWSkrzyni->GetItemsAmmount(Zasoby::Burger), 2);
    EXPECT_EQ(MyShip_Manager::instance->StanStatkuT(), MyShip_Manager::StanStatku::None);
    play.Picture("unloaded");

    hold->Dodanie(Zasoby::Ruda, 4);   // cut short
    MenagerMagazynuStatku::instance->ZrzucToCoMamButton();
    play.Run(0.15f);
    // Switching the unloading object off after 0.15 seconds interrupts it with units still to
    // come. The 4 new ones must join the 6 from before, giving 10, and the ship's state must
    // return to None instead of staying busy.
    MenagerMagazynuStatku::instance->object->SetActive(false);
    play.Run(2);
    EXPECT_EQ(stock().IleTegoMamWZasobach(Zasoby::Ruda), 10);
    EXPECT_EQ(MyShip_Manager::instance->StanStatkuT(), MyShip_Manager::StanStatku::None);
}

TEST_F(Stores, PaymentsComeOffTheShelvesThenOutOfTheChestAndAreNeverFree) {
    stock().DodajZasobDoSkrzyni(Zasoby::Ruda, 8);
    // This only lays the things on the shelf; the next line books the same 3 units in the stock.
    // The test does both so that shelf and books agree before the payment.
    shelf(Zasoby::Ruda)->AddPrzedmiotOdrazu(3);
    stock().DodajeZasobyDoMagazynow(Zasoby::Ruda, 3);
    // Of the 4 units, 3 come off the shelf and empty it, and the last one comes out of the chest,
    // which goes from 8 to 7.
    stock().PobierzZasoby(Zasoby::Ruda, 4);
    EXPECT_EQ(shelf(Zasoby::Ruda)->IleMamTowaru(), 0);
    EXPECT_EQ(stock().ResWSkrzyni->GetItemsAmmount(Zasoby::Ruda), 7);
    stock().DodajeZasobyDoMagazynow(Zasoby::Ruda, 5);   // booked, but on no shelf
    // The books now hold 5 and the chest 7, together 12, so paying 9 must leave 3 although the
    // shelf itself is empty.
    stock().PobierzZasoby(Zasoby::Ruda, 9);
    EXPECT_EQ(stock().IleTegoMamWZasobach(Zasoby::Ruda), 3);
    // Far more than the 3 that are left, yet still within a 32-bit int. The stock has to stop at 0
    // and not go negative.
    stock().PobierzZasoby(Zasoby::Ruda, 2000000000);
    EXPECT_EQ(stock().IleTegoMamWZasobach(Zasoby::Ruda), 0);
}

TEST_F(Stores, FullShelvesTakeNoMoreAndTheRestStaysInTheChest) {
    stock().DodajZasobDoSkrzyni(Zasoby::Fuel, 26);
    stock().OdpalZrzucanie();
    play.Run(1);
    EXPECT_EQ(stock().IleTegoMamWZasobach(Zasoby::Fuel), 26) << "on their way they can be paid with, too";
    play.Run(4);
    // The 26 units split into 15 on the shelf, 6 at the boiler and 5 that found no room and stay
    // in the chest. The booked amount counts shelf and boiler together, hence 21.
    EXPECT_EQ(shelf(Zasoby::Fuel)->IleMamTowaru(), 15);
    EXPECT_EQ(shelf(Zasoby::Fuel)->PrzedmiotyKtoreDoMnieLeca, 0);
    EXPECT_EQ(stock().MyResoOnShip->GetItemsAmmount(Zasoby::Fuel), 21) << "six of them at the boiler";
    EXPECT_EQ(stock().ResWSkrzyni->GetItemsAmmount(Zasoby::Fuel), 5);
    stock().PobierzZasoby(Zasoby::Fuel, 12);
    play.Run(4);
    // The shelf goes from 15 down to 3 by the payment of 12, then takes the 5 from the chest: 3 +
    // 5 = 8.
    EXPECT_EQ(shelf(Zasoby::Fuel)->IleMamTowaru(), 8) << "the chest fills them again";
}

TEST_F(Stores, WhatWasPaidWithOnItsWayLiesOnNoShelf) {
    stock().DodajZasobDoSkrzyni(Zasoby::Fuel, 10);
    stock().OdpalZrzucanie();
    play.Run(1);
    // Pays the whole amount while it is still flying. The flights must not put anything on the
    // shelf when they end, or the paid units would be there a second time.
    stock().PobierzZasoby(Zasoby::Fuel, 10);
    play.Run(4);
    EXPECT_EQ(shelf(Zasoby::Fuel)->IleMamTowaru(), 0);
}

TEST_F(Stores, WhatLiesInARoomStaysAboardWhenTheRoomGoes) {
    const Ref<Room> boiler = play.Find("BoilRoom")->Get<Room>();
    for (const Ref<Pulki>& tray : boiler->object->GetAllBelow<Pulki>()) tray->AddPrzedmiotOdrazu(2);
    // The workshop becomes a child of the room's object, so it and the invention made in it go
    // when the room is removed. What they held must turn up in the stock.
    const Ref<Object> workshop = Copy(Templates::Find("Machines/Workshop"), boiler->object->Position(), {}, boiler->object);
    ASSERT_TRUE(workshop->Get<CreatorWynalazkow>()->SpamWynalazekByName("Lifeshot|Lifeshot", workshop->Position()));
    ASSERT_TRUE(MyShip_Manager::instance->MyShipSpamer->UsunPokoj(boiler, true));
    EXPECT_EQ(stock().IleTegoMamWZasobach(Zasoby::LifeShot), 1);
    EXPECT_EQ(stock().IleTegoMamWZasobach(Zasoby::Potato), 2);
    EXPECT_EQ(stock().IleTegoMamWZasobach(Zasoby::Fuel), 2);
}

// Whatever becomes of a flight, each unit is handed over once.
TEST_F(Stores, FlightsLoseNothing) {
    // One row for each way a flight can end: what is done to it, how many units the callback must
    // report, and how many must end up in the stock instead. In each row the two numbers add up to
    // the 4 units sent.
    struct Case {
        const char* what;
        void (*happens)(Ref<Object> receiver);
        int announced, chest;
    };
    const Case cases[] = {
        {"arrives", [](Ref<Object>) {}, 4, 0},
        {"is switched off", [](Ref<Object>) { Pools::Get("ZasobyLot").ReturnAll(); }, 4, 0},
        {"has nobody to go to", [](Ref<Object> receiver) { DestroyNow(receiver); }, 0, 4},
    };
    for (const Case& one : cases) {
        Ref<Object> receiver = Object::Create("Receiver");
        receiver->SetPosition({3, 2});
        // Read anew for each case, because units that an earlier case left in the stock stay
        // there. The callback writes to came by reference, so the flights have to be over before
        // this round ends.
        int came = 0, before = stock().IleTegoMamWZasobach(Zasoby::Gems);
        ZasobyEmiter::instance->SpamujZasony({0, 2}, Zasoby::Gems, receiver, SposobPrzenoszenia::Niewidoczny, 4, 0.2f, false, {0, 1}, [&came](int count) { came += count; });
        play.Run(0.1f);
        EXPECT_EQ(ZasobyEmiter::WLocie(Zasoby::Gems), 4);
        one.happens(receiver);
        play.Run(6);
        EXPECT_EQ(came, one.announced) << one.what;
        EXPECT_EQ(stock().IleTegoMamWZasobach(Zasoby::Gems) - before, one.chest) << one.what;
        EXPECT_EQ(ZasobyEmiter::WLocie(Zasoby::Gems), 0) << one.what;
    }
    // The message is evaluated only when the check fails, so log[0] is not touched while the log
    // is empty.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Who merely passes the chute keeps what he carries; who stays there finds it in the stores.
TEST_F(Stores, TheChuteLosesNothing) {
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<ToCoNiose> hands = captain->Get<ToCoNiose>();
    const Vector3 chute = MyFunction::Shared()->ObiektyKosz.front()->object->Position();
    const int before = stock().IleTegoMamWZasobach(Zasoby::Fuel);
    for (int i = 0; i < 3; ++i) hands->TakeZasoby(1, Zasoby::Fuel);
    play.Run(2);
    captain->SetPosition(chute);
    play.Run(0.6f);
    // After 0.6 seconds at the chute all three units must still be in his hands; only a longer
    // stay may empty them. The stock is given extra time afterwards, since units leave the hands
    // before they are counted there.
    EXPECT_EQ(hands->items.size(), 3u);
    ASSERT_TRUE(play.RunUntil([&] { return hands->items.empty(); }, 4));
    EXPECT_TRUE(play.RunUntil([&] { return stock().IleTegoMamWZasobach(Zasoby::Fuel) == before + 3; }, 3));
    play.Run(1);
    play.Picture("chute");
}

TEST_F(Stores, TrashIsClearedAwayForMetal) {
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<PlayerStateMenager> hands = captain->Get<PlayerStateMenager>();
    Ref<Object> trash = Object::Create("Trash");
    trash->layer = 14;
    trash->SetPosition(captain->Position() + Vector3(1.5f, 0));
    trash->Add<CircleCollider>()->SetTrigger(true);
    Ref<Smiec> junk = trash->Add<Smiec>();
    trash->Add<OnEnableAddToObiektyInteractable>();
    const int metal = stock().IleTegoMamWZasobach(Zasoby::MetalJunk);
    play.Run(3);
    EXPECT_TRUE(trash) << "he hasn't learnt it yet";
    // Until this call the junk has to be left alone, which the three seconds before it have shown.
    junk->AllowCollectionOutsideTutorial();
    ASSERT_TRUE(play.RunUntil([&] { return hands->IsRepairToolWorking(); }, 3));
    play.Run(0.1f);
    // Forces the idle state in the middle of the work. The junk still lies within reach, so the
    // tool must start again without any input.
    hands->TransitionToState(hands->IdleState.get());
    EXPECT_FALSE(hands->IsRepairToolWorking());
    ASSERT_TRUE(play.RunUntil([&] { return hands->IsRepairToolWorking(); }, 3)) << "after an interruption he goes on by himself";
    play.Run(0.2f);
    EXPECT_TRUE(hands->odkurzacz->Pracuj);
    play.Picture("trash");
    // The reference turns false once its object is destroyed, which makes it the sign that
    // clearing is done. The metal is waited for separately, as it may reach the stock later.
    ASSERT_TRUE(play.RunUntil([&] { return !trash; }, 3));
    EXPECT_FALSE(hands->odkurzacz->Pracuj);
    EXPECT_TRUE(play.RunUntil([&] { return stock().IleTegoMamWZasobach(Zasoby::MetalJunk) == metal + 1; }, 6));
}
