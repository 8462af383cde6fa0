#include <gtest/gtest.h>

#include "engine/scene/ObjectFile.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ui/UI_Equipment.h"
#include "tests/support/Play.h"

TEST(Equipment, AWeaponThatWasFoundCanBeTakenInHand) {
    Play play;
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip") && MyFunction::Shared()->Player; }, 5));
    play.Run(1);
    Ref<PlayerWeapon> hands = MyFunction::Shared()->Player->Get<PlayerWeapon>();
    Ref<WeaponObject> pistol = hands->WybranaBrom, rifle = Assets::Find<WeaponObject>("Weapons/Rifle");
    hands->BibliotBroni->WeaponsInf.push_back({rifle, 40});

    play.Click(play.Find("Canvas_OnlyKasa/Safe/Face")->Get<RectTransform>()->WorldCenter());
    ASSERT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Equipment"); }, 2));
    play.Run(0.3f);
    EXPECT_LT(Time::Scale(), 0.01f);
    Ref<UI_Equipment> window = play.FindA<UI_Equipment>();
    ASSERT_EQ(window->shelf->object->ChildCount(), 10);
    EXPECT_FALSE(window->Btn_Equip->Usable());   // he holds it already
    play.Click(window->shelf->object->Child(2)->Get<RectTransform>()->WorldCenter());
    play.Run(0.2f);
    EXPECT_FALSE(window->Btn_Equip->Usable());   // not found yet
    play.Picture("equipment-unknown");
    play.Click(window->shelf->object->Child(1)->Get<RectTransform>()->WorldCenter());
    play.Run(0.2f);
    play.Click(RectTransform::Of(*window->Btn_Equip->object)->WorldCenter());
    play.Run(0.2f);
    EXPECT_EQ(hands->WybranaBrom, rifle);
    play.Picture("equipment");
    play.Press(Key::Escape);
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_Equipment"); }, 2));
    EXPECT_TRUE(play.log.empty()) << play.log[0];

    // The next place of the trip brings a captain of its own, who holds it too.
    DataCr::instance->SaveZmienne(true);
    GameMenager::instance->ResetAmmo = false;
    EXPECT_EQ(Copy(Templates::Find("Characters/Captain"))->Get<PlayerWeapon>()->WybranaBrom, rifle);
}
