/*
 * Takes the captain through a meal and a night's sleep twice, once with a gamepad and once by
 * touch, to show that neither needs a keyboard. Aboard hides the device behind Steer, WalkTo and
 * PressBottomButton, so the test itself is the same for both. Needs are raised by the test hooks
 * of the hunger and sleep controllers; the captain then has to be brought near soup, table and bed
 * in that order, and left alone there.
 */
#include <gtest/gtest.h>

#include "engine/input/Controllers.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/captain/needs/CaptainSleepController.h"
#include "game/controls/ControlSystemManager.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interface/Themes.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Jadalnia.h"
#include "game/ship/rooms/Sypialnia.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "tests/support/Way.h"

namespace {

// Aboard with one device alone: the stick of a gamepad, or the thumb on a phone.
class Aboard : public Play {
public:
    explicit Aboard(bool phone) : Play("", {.width = 1600, .height = 900, .phone = phone}) {
        StartLaterGame();
        Run(3);
        if (phone) Tap(Find("WindowTwoBtn_UI/Panel/Buttons/Right")->Get<RectTransform>()->WorldCenter());   // the terms
        RunUntil([] { return Scenes::IsLoaded("MyShip"); });
        Run(2);
        if (phone) return;
        // From here on a set pad means gamepad and a null one means touch; the other methods
        // choose their input by that.
        pad = &Controllers::Connect("pad", "Pad");
        // Lets the game take notice of the new pad before the controls are switched to it.
        Frame();
        ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::PhysicJoystickV2);
    }

    void Steer(Vector2 way) {
        // A zero way lets go; anything else is a direction of about unit length. By touch,
        // Steer({1, 0}) puts the thumb down at (300, 300) and pulls it to (390, 300). Let go
        // before steering another way, because each new direction begins the same touch again.
        constexpr Vector2 Thumb{300, 300};
        if (pad) {
            Controllers::AxisMoved(*pad, PadAxis::LeftX, way.x);
            Controllers::AxisMoved(*pad, PadAxis::LeftY, way.y);
        } else if (way == Vector2()) {
            Input::TouchEnded(0, Thumb);
        } else {
            Input::TouchBegan(0, Thumb);
            Run(0.05f);
            Input::TouchMoved(0, Thumb + way * 90);
        }
        Frame();
    }

    void WalkTo(float x) {
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        const float side = captain->Position().x > x ? -1.0f : 1.0f;
        Steer({side, 0});
        // The distance left is counted along his way, so overshooting ends the walk too. Going
        // from 5 to 1, side is -1: at 1.5 there is 0.5 left and he goes on, at 1.3 only 0.3 and he
        // stops. Running out of time is not reported here.
        RunUntil([&] { return (x - captain->Position().x) * side < 0.4f; }, 8);
        Steer({});
    }

    void PressBottomButton() {
        if (pad) Press(*pad, PadButton::B);
        else Tap(RectTransform::Of(*DropButtonManager::instance->dropButton->object)->WorldCenter().XY());
    }

private:
    Controller* pad = nullptr;
};

}

// He fetches a bowl, sits down with it, gets up early and throws the bowl away; then he flies up to bed and sleeps.
TEST(CaptainHabits, NeedNoKeyboard) {
    for (bool phone : {false, true}) {
        SCOPED_TRACE(phone ? "by touch" : "by gamepad");
        Aboard play(phone);
        PlayerData& saved = *DataCr::instance->InstDataKlas;
        saved.Level = saved.OdblokowanyLevel = 3;
        const ShipRooms& ship = *MyShip_Manager::instance->SO_ShipRooms;
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        CaptainHungerController& hunger = *captain->Get<CaptainHungerController>();
        CaptainSleepController& sleep = *captain->Get<CaptainSleepController>();
        // Must come before the walk to the shelf, for he takes soup only while he is hungry.
        hunger.MakeHungryForTest();
        for (const Ref<OnEnablAddMagazineShelf>& one : MyFunction::Shared()->ObiektyMagazynShelfs) {
            if (one->PulkaSkrypt->CoPrzyjmujeNaPulke != Zasoby::Zupa) continue;
            one->PulkaSkrypt->ZaladujTowarNaPulke(2);
            // He isn't told to take anything; standing a step beside the filled shelf has to be
            // enough.
            play.WalkTo(one->object->Position().x - 1);
        }
        ASSERT_TRUE(play.RunUntil([&] { return hunger.HasFood(); }, 3));
        play.WalkTo(ship.ListaJadalni.at(0)->Siedzisko2->Position().x + 1);
        ASSERT_TRUE(play.RunUntil([&] { return hunger.IsSeated(); }, 4));
        play.Run(1);
        // After a second at the table, a short push gets him up early. The soup then counts as
        // gone but the bowl stays in his hands, which gives the button something to throw away.
        play.Steer({1, 0});
        play.Run(0.4f);
        play.Steer({});
        play.Run(0.5f);
        EXPECT_TRUE(hunger.HasBowl() && !hunger.HasFood());
        play.PressBottomButton();
        play.Run(0.3f);
        EXPECT_FALSE(hunger.HasBowl());

        sleep.MakeSleepyForTest();
        play.WalkTo(1);   // the shaft
        play.Steer({0, 1});
        // The bed is on a higher floor, so he has to rise past height 7 before he can walk across
        // to it.
        EXPECT_TRUE(play.RunUntil([&] { return captain->Position().y > 7; }, 5));
        play.Steer({});
        play.WalkTo(ship.ListaSypialni.at(0)->PozycjaLozka->Position().x - 1);
        EXPECT_TRUE(play.RunUntil([&] { return sleep.IsSleeping(); }, 4));
        EXPECT_TRUE(play.RunUntil([&] { return sleep.Fatigue() < 5; }, 12));
        EXPECT_TRUE(play.log.empty()) << play.log[0];
    }
}
