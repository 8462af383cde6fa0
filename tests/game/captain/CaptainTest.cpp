/*
 * Tests the captain by himself in his own small scene: running and flying, each way of steering,
 * fighting, animations, his face and his lean. Yard starts the scene and keeps hold of his main
 * parts. The tests feed raw key, pointer, touch or pad events or set his state directly, let time
 * run, and read the result from his body, animator or skeleton. Touch controls need a Yard made
 * with Phone(), and a control type other than the default has to be switched on before any input
 * is sent.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/TapToMoveController.h"
#include "game/captain/UfoControll.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/UfoGunControll.h"
#include "game/controls/ControlSystemManager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "tests/support/Play.h"

using enum ControlType;

namespace {

// The members are filled after the Play base has loaded the scene, in the order they are declared.
// So captain has to stay first, as the others are taken from it. The half second in the
// constructor lets him come to rest.
struct Yard : Play {
    Ref<Object> captain = Find("Captain");
    Ref<Body> body = captain->Get<Body>();
    Ref<UfoControll> control = captain->Get<UfoControll>();
    Ref<CharacterAnimationController> looks = captain->Get<CharacterAnimationController>();

    explicit Yard(Engine::Options options = {}) : Play("Captain", options) { Run(0.5f); }
    // The name of the animation now playing, not the state that PlayerStateMenager is in.
    std::string State() { return std::string(looks->animator->Current().name); }
    // Turns an offset from the captain, in world units, into a place on the screen. It holds for
    // the camera and captain of this moment; take it again once either has moved.
    Vector2 OnScreen(Vector2 offset) { return Camera::Main()->WorldToScreen(captain->Position() + Vector3(offset)).XY(); }
    // Hides Play's own Hold, which leaves the key down. This one lets go again, and its last frame
    // lets the game see that.
    void Hold(Key key, float seconds) {
        Input::KeyChanged(key, true);
        Run(seconds);
        Input::KeyChanged(key, false);
        Frame();
    }
};

Engine::Options Phone() {
    Engine::Options options;
    options.phone = true;
    return options;
}

}

TEST(CaptainTest, RunsStopsFliesAndFalls) {
    Yard yard;
    EXPECT_EQ(yard.State(), "Idle");
    Vector2 start = yard.body->Position();
    Input::KeyChanged(Key::D, true);
    yard.Run(0.4f);
    EXPECT_EQ(yard.State(), "Move");
    EXPECT_EQ(yard.looks->Kierunek(), 1);
    Input::KeyChanged(Key::D, false);
    yard.Run(0.05f);
    // Measured just after the key is released, with a moment for braking. The check after another
    // 0.3 seconds allows 0.02 units, so he may not slide on.
    float stopped = yard.body->Position().x;
    EXPECT_GT(stopped, start.x + 2);
    yard.Run(0.3f);
    EXPECT_NEAR(yard.body->Position().x, stopped, 0.02f);
    EXPECT_EQ(yard.State(), "Idle");

    yard.Hold(Key::W, 0.4f);
    float height = yard.body->Position().y;
    EXPECT_GT(height, start.y + 2);
    EXPECT_FALSE(yard.looks->isGrounded);
    yard.Run(1.5f);
    EXPECT_GT(yard.body->Position().y, height + 0.5f) << "he glides on, and hangs there for a moment";
    EXPECT_TRUE(yard.RunUntil([&] { return yard.looks->isGrounded; }, 3));
    // Touching the ground comes first; the landing needs this time to give way to Idle.
    yard.Run(0.5f);
    EXPECT_NEAR(yard.body->Position().y, start.y, 0.05f);
    EXPECT_EQ(yard.State(), "Idle");
    EXPECT_TRUE(yard.log.empty());
}

TEST(CaptainTest, IsThrownByABlastWhileHeGlides) {
    Yard yard;
    yard.Hold(Key::W, 0.3f);
    yard.Run(0.2f);
    float x = yard.body->Position().x;
    // Multiplying by his mass makes it a change of speed by (-8, 2) whatever he weighs. Unbraked,
    // 0.4 seconds at 8 would carry him 3.2 units; the check asks for 1.5, so his own steering may
    // slow the blast but not swallow it.
    yard.body->AddImpulse(Vector2(-8, 2) * yard.body->Mass());
    yard.Run(0.4f);
    EXPECT_LT(yard.body->Position().x, x - 1.5f);
}

TEST(CaptainTest, ObeysEveryControlType) {
    for (ControlType type : {KeyboardMouse, KeyboardMouseV2, PhysicJoystick, PhysicJoystickV2, VirtualJoystick, VirtualJoystickV2, Drag, ScreenRelativeDrag, TapToMove}) {
        SCOPED_TRACE(static_cast<int>(type));
        bool touch = ControlSystemManager::UsesVirtualJoystick(type) || type == Drag || type == ScreenRelativeDrag || type == TapToMove;
        // Joystick on the screen, drags and taps are tried on a phone, the rest on a desktop.
        Yard yard(touch ? Phone() : Engine::Options());
        ControlSystemManager::Instance->SwitchSterowanieInternal(type);
        yard.Run(0.2f);
        float start = yard.body->Position().x;
        if (ControlSystemManager::UsesKeyboardMouse(type)) {
            yard.Hold(Key::D, 0.3f);
        } else if (ControlSystemManager::UsesPhysicalJoystick(type)) {
            Controller& pad = Controllers::Connect("pad", "Pad");
            yard.Frame();
            Controllers::AxisMoved(pad, PadAxis::LeftX, 1);
            yard.Run(0.3f);
            Controllers::AxisMoved(pad, PadAxis::LeftX, 0);
        } else if (ControlSystemManager::UsesVirtualJoystick(type)) {
            Vector2 stick(220, 200);
            yard.Drag(stick, stick + Vector2(150, 0), 0.4f);
        } else if (type == TapToMove) {
            yard.Tap(yard.OnScreen({3, 0}));
            yard.Run(1);
            // The tap was 3 units to his right. He must stop about there and have no goal left, or
            // he would go on pushing towards it.
            EXPECT_NEAR(yard.body->Position().x, start + 3, 0.4f);
            EXPECT_FALSE(yard.captain->Get<TapToMoveController>()->HasMovementIntent());
        } else {
            // Both kinds of drag begin beside him and not on him, so it is the movement of the
            // finger that counts.
            Vector2 middle = yard.OnScreen({-3, 3});
            yard.Drag(middle, middle + Vector2(200, 0), 0.4f);
        }
        // Holds for all the types: over 0.8 units means that he obeyed, and the upper limit of 8
        // catches one that flings him or doesn't let him stop.
        EXPECT_GT(yard.body->Position().x, start + 0.8f);
        float moved = yard.body->Position().x - start;
        EXPECT_LT(moved, 8);
        EXPECT_TRUE(yard.log.empty());
    }
}

TEST(CaptainTest, SlidesDownBesideALedge) {
    Yard yard;
    yard.body->SetPosition({5.4f, 2});   // leans on the side of the floating block
    yard.Run(0.2f);
    EXPECT_FALSE(yard.looks->isGrounded);
    yard.Run(1.5f);
    EXPECT_TRUE(yard.looks->isGrounded);
    // He started at height 2; sticking to the block's side would leave him hanging there.
    EXPECT_LT(yard.body->Position().y, -1.5f);
}

TEST(CaptainTest, SitsUntilHeIsSteered) {
    Yard yard;
    yard.control->SetDiningMovementHold(true);
    yard.Run(0.2f);
    EXPECT_TRUE(yard.control->IsDiningMovementHeld());
    // Asks for a pull towards a point on his right while he is held. The key then steers him left,
    // and that must end both the hold and the pull.
    yard.control->RequestInteractionAttraction(yard.body->Position() + Vector2(2, 0), 5, 4, 0.5f, 0.1f);
    yard.Hold(Key::A, 0.1f);
    EXPECT_FALSE(yard.control->IsDiningMovementHeld());
    float x = yard.body->Position().x;
    yard.Run(0.1f);
    EXPECT_NEAR(yard.body->Position().x, x, 0.05f) << "steering ends the pull";
}

TEST(CaptainTest, FightsAndHangsStillAtLocks) {
    Yard yard;
    Ref<PlayerStateMenager> states = yard.captain->Get<PlayerStateMenager>();
    Ref<PlayerWeapon> gun = yard.captain->Get<PlayerWeapon>();
    EXPECT_TRUE(gun->HideGunB);
    states->WlaczTrybWalki();
    EXPECT_FALSE(gun->HideGunB);

    yard.body->SetPosition({-1, 1});   // out of reach of the targets
    states->TransitionToState(states->Hakowanie_State.get());
    yard.Run(1);
    // In this state he must not sink: a second after being put at height 1 he is still there.
    EXPECT_NEAR(yard.body->Position().y, 1, 0.1f);
    // No state at all is a caller's mistake and throws, unlike a state refused for the moment,
    // which leaves him in the one he has.
    EXPECT_THROW(states->TransitionToState(nullptr), std::invalid_argument);

    // The attack is known to the ship's manager, so the test puts one in place before it sets that
    // condition.
    MyShip_Manager::instance = Object::Create("Ship")->Add<MyShip_Manager>();
    MyShip_Manager::instance->SetStanStatkuT(MyShip_Manager::StanStatku::AtakNaStatek);
    states->TransitionToState(states->IdleState.get());
    EXPECT_EQ(states->CurrentState(), states->IdleState.get());
    states->TransitionToState(states->Hakowanie_State.get());
    EXPECT_EQ(states->CurrentState(), states->IdleState.get()) << "no time for locks while the ship is attacked";
    yard.Run(2);
    // The refused state must not have taken his weight away either, so he falls to the ground.
    EXPECT_TRUE(yard.looks->isGrounded);
}

TEST(CaptainTest, PlaysOneAnimationAtATime) {
    Yard yard;
    yard.looks->PlayAnimation("Land", false);
    yard.Run(0.1f);
    yard.looks->PlayAnimation("Teleport", true);
    // Half a second has passed since Land began, 0.4 since Teleport replaced it. The end of the
    // first must not cut off the second or clear its Stop, which stays set until Teleport itself
    // is over.
    yard.Run(0.4f);   // the first one would be over
    EXPECT_EQ(yard.State(), "Teleport");
    EXPECT_TRUE(yard.looks->Stop);
    yard.Run(0.6f);
    EXPECT_EQ(yard.State(), "Idle");
    EXPECT_FALSE(yard.looks->Stop);
}

TEST(CaptainTest, ShowsInHisFaceWhatMattersMost) {
    using enum CharacterFaceController::Expression;
    Yard yard;
    CharacterFaceController& face = *yard.looks->FaceController;
    Ref<Skeleton> figure = face.object->Get<Skeleton>();
    // Each call lets 0.1 seconds pass so that the face can change, and these add up against the
    // timed expressions below.
    auto eyes = [&] {
        yard.Run(0.1f);
        return figure->FindSlot("eyes")->Attachment();
    };
    face.SetMood(VeryHappy);
    EXPECT_EQ(eyes(), "happy");
    yard.captain->Get<DeathEffectManager>()->TestHurt();
    EXPECT_EQ(eyes(), "surprised");
    face.ShowFireFear(2);
    // A shorter fright must not cut the longer one short: 1.1 seconds later only the first call,
    // with its 2 seconds, can still be at work.
    face.ShowFireFear(0.1f);
    yard.Run(1);
    EXPECT_EQ(eyes(), "afraid");
    EXPECT_FALSE(face.BeginConversation(yard.captain, nullptr, Talking));
    EXPECT_TRUE(face.BeginConversation(yard.captain, &face, Sad));
    // The captain object holds the conversation now. Another owner can neither take it over nor,
    // with EndConversation, end it, so the eyes stay sad. They do so about 1.2 seconds into the 2
    // seconds of fear, which shows that a conversation outranks fear.
    EXPECT_FALSE(face.BeginConversation(yard.body, &face, Talking));
    face.EndConversation(yard.body);
    EXPECT_EQ(eyes(), "sad");
    yard.looks->animator->Play("Spi", 0, 0);
    // Sleep goes before all else, even the conversation that is still open.
    EXPECT_EQ(eyes(), "closed");
    EXPECT_FALSE(face.CanConverse());
    face.EndConversation(yard.captain);
    yard.looks->animator->Play("Idle", 0, 0);
    // Long enough for the fear to run out; what is left is the mood set at the start.
    yard.Run(2);
    EXPECT_EQ(eyes(), "happy");
    face.SetShipAttackActive(true);
    EXPECT_EQ(eyes(), "open") << "nobody is merry while the ship is attacked";
    EXPECT_TRUE(yard.RunUntil([&] { return face.HasSadOrScaredExpression(); }, 3));
}

TEST(CaptainTest, HoversWhereNoGroundIsInReach) {
    Yard yard;
    // Shortened so that from height 8 the ground is beyond his reach. He may settle for two
    // seconds, but then must keep his height.
    yard.captain->Get<CzyWylaczycGrawitacje>()->RaycastDistance = 4;
    yard.body->SetPosition({-1, 8});
    yard.Run(2);
    float height = yard.body->Position().y;
    EXPECT_GT(height, 6);
    yard.Run(0.5f);
    EXPECT_NEAR(yard.body->Position().y, height, 0.05f);
}

TEST(CaptainTest, LeansWhereHeFlies) {
    Yard yard;
    Ref<Skeleton> figure = yard.captain->GetBelow<Skeleton>();
    auto lean = [&] {   // how far his head is ahead of his hips
        return figure->WorldPosition(*figure->FindBone("head")).x - figure->WorldPosition(*figure->FindBone("hips")).x;
    };
    float standing = lean();
    // Lifted off the ground first, because it is in flight that he leans.
    yard.body->SetPosition({-1, 1});
    yard.Hold(Key::D, 0.4f);
    EXPECT_GT(lean(), standing + 0.3f);
    yard.body->SetPosition({3, 1});
    yard.Hold(Key::A, 0.5f);
    EXPECT_LT(lean(), standing - 0.3f);
    yard.Run(3);
    // Facing left, his figure is mirrored: a head 0.1 ahead of the hips to the right is now at
    // -0.1.
    EXPECT_NEAR(lean(), -standing, 0.05f) << "on his feet again, turned around";
    Ref<Object> wall = Object::Create("Wall");
    wall->layer = 19;
    wall->SetPosition({0, 1});
    // The wall is 2 wide around x = 0, and he flies at it from 4. With the key held for 1.5
    // seconds he is pressed against it, where he must stand nearly as straight as on the ground.
    wall->Add<BoxCollider>()->SetSize({2, 12});
    yard.body->SetPosition({4, 1});
    yard.Hold(Key::A, 1.5f);
    EXPECT_GT(lean(), -standing - 0.1f) << "his head isn't in the wall that stops him";
}

// He faces whom he shoots at, and backs away from him.
TEST(CaptainTest, LeansBackWhereHeBacksAway) {
    Yard yard;
    const Ref<Skeleton> figure = yard.captain->GetBelow<Skeleton>();
    const auto lean = [&] { return figure->WorldPosition(*figure->FindBone("head")).x - figure->WorldPosition(*figure->FindBone("hips")).x; };
    // Only the size of the lean is wanted, whichever way he faces at the start.
    const float standing = std::fabs(lean());
    yard.Find("Bug0")->SetPosition({6, 2});
    Input::PointerMovedTo(yard.OnScreen({12, 4}));
    yard.body->SetPosition({1, 1});
    yard.captain->Get<PlayerStateMenager>()->WlaczTrybWalki();
    yard.Run(0.4f);
    // Put back, since he has been sinking while he turned to his target.
    yard.body->SetPosition({1, 1});
    yard.Hold(Key::A, 0.5f);
    EXPECT_EQ(yard.looks->Kierunek(), 1);
    // He faces right but flies left, so his head must trail behind his back, to the left of where
    // it is when he stands.
    EXPECT_LT(lean(), -standing - 0.2f);
}

TEST(CaptainTest, WalksOnAfterAFlickUntilATap) {
    Yard yard(Phone());
    ControlSystemManager::Instance->SwitchSterowanieInternal(ScreenRelativeDrag);
    yard.Run(0.2f);
    Vector2 middle = yard.OnScreen({-3, 3});
    // Lets the time pass itself and gives back how far he came in it, negative to the left.
    auto moved = [&](float seconds) {
        float before = yard.body->Position().x;
        yard.Run(seconds);
        return yard.body->Position().x - before;
    };
    yard.Drag(middle, middle + Vector2(60, 0), 0.15f);
    yard.Run(0.3f);
    // The finger has been up for 0.3 seconds already, so this distance comes from the flick alone.
    EXPECT_GT(moved(0.5f), 2);
    yard.Tap(middle);
    yard.Run(0.4f);
    EXPECT_NEAR(moved(0.4f), 0, 0.05f);

    yard.Drag(middle, middle - Vector2(60, 0), 0.15f);
    yard.control->SetDiningMovementHold(true);
    yard.Run(0.6f);
    yard.control->SetDiningMovementHold(false);
    // The walk must be forgotten and not merely paused, or he would set off again as soon as the
    // hold is lifted.
    EXPECT_NEAR(moved(0.4f), 0, 0.05f) << "a meal ends the walk";
}

// He boards his lander, or falls, and comes back.
TEST(CaptainTest, AFingerLiftedWhileHeIsAwayDoesNotFlingHim) {
    Yard yard(Phone());
    ControlSystemManager::Instance->SwitchSterowanieInternal(ScreenRelativeDrag);
    yard.Run(0.2f);
    const Vector2 here = yard.OnScreen({-6, 3}), there = yard.OnScreen({0, 3});
    Input::TouchBegan(0, here);
    yard.Run(0.2f);
    yard.captain->SetActive(false);
    // The finger goes up while he is inactive, when his own scripts don't run. Were the touch
    // still remembered at the old place, the later tap 6 units further right would look like a
    // long drag and send him off.
    Input::TouchEnded(0, here);
    yard.Run(0.2f);
    yard.captain->SetActive(true);
    yard.Run(0.5f);
    const float x = yard.body->Position().x;
    yard.Tap(there);
    yard.Run(0.3f);
    EXPECT_NEAR(yard.body->Position().x, x, 0.1f);
}

TEST(CaptainTest, ADoubleTapShootsThere) {
    Yard yard(Phone());
    ControlSystemManager::Instance->SwitchSterowanieInternal(ScreenRelativeDrag);
    yard.Run(0.2f);
    Vector2 aim;
    auto shot = yard.captain->Get<UfoGunControll>();
    shot->BedzieStrzelal.Add([&](Vector3 place) { aim = place.XY(); });
    Vector2 target = yard.OnScreen({-6, 2});
    yard.Tap(target);
    // Two taps on one spot with so short a pause count as a double tap.
    yard.Run(0.05f);
    yard.Tap(target);
    yard.Run(0.2f);
    // Measured from where he is now. The target lay 6 to the left and 2 up, and the limits ask
    // only for the rough direction, as he may have moved a little.
    Vector2 way = aim - yard.captain->Position().XY();
    EXPECT_LT(way.x, -3);
    EXPECT_GT(way.y, 1);
}
