#include <gtest/gtest.h>

#include <algorithm>

#include "engine/animation/Tween.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Jadalnia.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "tests/support/Way.h"

// From the third area on he gets hungry. With soup in his hands he eats where he stands; who steers him interrupts it.
TEST(CaptainHunger, HeEatsHisSoupWhenNobodySteersHim) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    play.Run(3);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    CaptainHungerController& hunger = *captain->Get<CaptainHungerController>();
    EXPECT_EQ(hunger.Hunger(), 0);
    DataCr::instance->InstDataKlas->OdblokowanyLevel = 3;
    hunger.MakeHungryForTest();
    play.Run(1);
    EXPECT_TRUE(hunger.CanTakeFood());
    captain->Get<PlayerStateMenager>()->WlaczTrybWalki();
    EXPECT_FALSE(hunger.CanTakeFood()) << "he holds his gun";
    EXPECT_TRUE(play.RunUntil([&] { return hunger.CanTakeFood(); }, 5)) << "nobody is left to fight";
    play.Picture("captain-hungry");
    captain->Get<ToCoNiose>()->TakeZasoby(1, Zasoby::Zupa);
    ASSERT_TRUE(play.RunUntil([&] { return hunger.IsEating(); }, 4));
    play.Run(1);
    play.Picture("captain-eats");
    play.Hold(Key::D);   // not as far as to a board
    play.Run(0.15f);
    play.Release(Key::D);
    EXPECT_FALSE(hunger.IsEating());
    EXPECT_TRUE(hunger.HasFood());
    EXPECT_TRUE(hunger.IsHungry());
    ASSERT_TRUE(play.RunUntil([&] { return hunger.Hunger() < 5; }, 12));
    EXPECT_FALSE(hunger.HasBowl());
    play.Run(1);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Who stands beside what he needs with something else in his hands is told why he gets none: hungry beside the soup, and
// beside fuel while the lander lacks some.
TEST(CaptainHunger, FullHandsGetNothingAndAWord) {
    for (const Zasoby::ItemType goods : {Zasoby::Zupa, Zasoby::Fuel}) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        play.Run(3);
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        DataCr::instance->InstDataKlas->OdblokowanyLevel = 3;
        auto shelf = std::ranges::find_if(MyFunction::Shared()->ObiektyMagazynShelfs, [&](const auto& one) { return one->PulkaSkrypt->CoPrzyjmujeNaPulke == goods; });
        ASSERT_NE(shelf, MyFunction::Shared()->ObiektyMagazynShelfs.end());
        (*shelf)->PulkaSkrypt->ZaladujTowarNaPulke(1);
        captain->Get<ToCoNiose>()->TakeZasoby(1, Zasoby::Water);
        captain->SetPosition((*shelf)->object->Position());
        auto told = [] { return LastTold() == "Your hands are full. Drop that first"; };
        play.Run(2);
        EXPECT_FALSE(told()) << "he needs none";
        if (goods == Zasoby::Zupa) captain->Get<CaptainHungerController>()->MakeHungryForTest();
        else StatekPaliwo::instance->PobierzCalePaliwo();
        EXPECT_TRUE(play.RunUntil(told, 7)) << Zasoby::NameOf(goods);
        play.Run(1);
        play.Picture("hands-full-" + Zasoby::NameOf(goods));
        DataCr::instance->InstDataKlas->Level = 2;   // before, nobody is to throw anything away
        play.Run(0.1f);
        DropButtonManager::instance->OnClick();
        EXPECT_TRUE(play.RunUntil([&] { return captain->Get<ToCoNiose>()->CzyMamZasob(goods); }, 3)) << "he needn't step aside first";
    }
}

// At the ship's first table.
static Jadalnia& SitDownToSoup(Play& play) {
    EXPECT_TRUE(BeginAboard(play));
    play.Run(3);
    DataCr::instance->InstDataKlas->OdblokowanyLevel = 3;
    Jadalnia& table = *MyShip_Manager::instance->SO_ShipRooms->ListaJadalni.at(0);
    const Ref<Object>& captain = Captain();
    captain->SetPosition(table.Siedzisko1->Position() + Vector3(1.2f, 0.3f));
    captain->Get<ToCoNiose>()->TakeZasoby(1, Zasoby::Zupa);
    play.RunUntil([&] { return captain->Get<CaptainHungerController>()->IsSeated(); }, 5);
    return table;
}

// Near a table he sits down to it. Who gets up early has an empty bowl left, and is not hungry any more.
TEST(CaptainHunger, ATableDrawsHimAndAnEmptyBowlIsLeft) {
    Play play;
    Jadalnia& room = SitDownToSoup(play);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    CaptainHungerController& hunger = *captain->Get<CaptainHungerController>();
    ASSERT_TRUE(hunger.IsSeated());
    EXPECT_EQ(room.OkupantSiedziska1, captain);
    play.Run(2);
    play.Picture("captain-at-table");
    play.Hold(Key::A);
    play.Run(0.4f);
    play.Release(Key::A);
    play.Run(0.5f);
    EXPECT_FALSE(room.OkupantSiedziska1);
    EXPECT_TRUE(hunger.HasBowl());
    EXPECT_FALSE(hunger.HasFood());
    EXPECT_LT(hunger.Hunger(), 2);
    play.Picture("captain-empty-bowl");
    hunger.DropBowl();
    EXPECT_FALSE(hunger.HasBowl());
}

// Its room may blow up, and his soup stands on that table.
TEST(CaptainHunger, ATableThatGoesLeavesHimHisSoup) {
    Play play;
    const Jadalnia& table = SitDownToSoup(play);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    CaptainHungerController& hunger = *captain->Get<CaptainHungerController>();
    ASSERT_TRUE(hunger.IsSeated());
    const Ref<Room> room = table.object->GetAbove<Room>();
    Tweens::Wait(0.1f, [room] { MyShip_Manager::instance->MyShipSpamer->UsunPoChamkuBezSprawdzaniaCzyTrzebaZespamowacDrzwi(room); });
    ASSERT_TRUE(play.RunUntil([&] { return !room; }, 1));
    EXPECT_FALSE(hunger.IsSeated());
    EXPECT_TRUE(play.RunUntil([&] { return hunger.IsEating(); }, 4)) << "he eats it elsewhere";
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}
