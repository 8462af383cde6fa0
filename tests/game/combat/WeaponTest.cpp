/*
 * Puts weapons into the captain's hands, works the mouse, the keys, a finger or a gamepad, and
 * counts what is fired, reloaded and hit. Range is the usual place for that: it counts the
 * captain's shots and the reloads by listening to events, and sets up targets around him. Tests
 * that need his equipment begin a whole game instead. A weapon is a shared asset, so its magazine
 * is the same for the test and for the hands that hold it. Input stays as it was left until the
 * test changes it, and time passes only through the likes of Run, RunUntil and Frame.
 */
#include <gtest/gtest.h>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Skeleton.h"
#include "engine/input/Controllers.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/BiblBroniLoaderVer2.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/UfoGunControll.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/combat/shots/TrigerPocisk.h"
#include "game/common/Actions.h"
#include "game/common/fights/DamageInfo.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/enemies/mechs/gun/CreatureQztBurstProjectile2D.h"
#include "game/hud/bars/UI_Weapons.h"
#include "game/interface/texts/TextSize.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/save/records/ZalogantData.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

namespace {

// Gives the shared asset, not a copy. That is why tests can compare the weapon in his hand with it
// directly, and why a magazine that they change here is the one he shoots from.
Ref<WeaponObject> Weapon(const char* name) { return Assets::Find<WeaponObject>(std::string("Weapons/") + name); }

struct Range : Play {
    // The base class has loaded the scene by the time these are looked up. The captain must stay
    // declared before the weapon, as members are filled in that order and the second is asked of
    // the first.
    Ref<Object> captain = Find("Captain");
    Ref<PlayerWeapon> weapon = captain->Get<PlayerWeapon>();
    int shots = 0, reloads = 0;

    explicit Range(Engine::Options options = {}) : Play("Captain", options) {
        // The scene settles before anybody counts. The shots are heard from the captain's own gun,
        // so those of a companion don't get in, while StartReload is one event for the whole game.
        Run(0.3f);
        captain->Get<UfoGunControll>()->StrzalPociskEvent.Add([this](const DamageInfo&) { ++shots; });
        startReload = Actions::StartReload.Add([this](float) { ++reloads; });
    }
    // The handler holds a pointer to this object, and the event lives on after it. Left in place,
    // it would write into a Range that is gone when a later test reloads.
    ~Range() { Actions::StartReload.Remove(startReload); }
    // The target starts with a life of 4, which the tests compare with to see whether it was hit.
    // A Ref to it turns false once it is destroyed, and that is how they notice a kill.
    Ref<Object> Bug(Vector2 away) { return Copy(Templates::Find("Enemies/Target"), captain->Position() + Vector3(away)); }
    Controller& TakeGamepad() {
        Controller& pad = Controllers::Connect("pad", "Test pad");
        Press(pad, PadButton::LeftStick);
        Frame();
        ControlSystemManager::Instance->SwitchSterowanie(ControlType::PhysicJoystickV2);
        return pad;
    }
    // Turns a place beside the captain into a point on the screen, and runs a frame so that the
    // game takes it in. It is worked out once: if he or the camera moves later, the pointer no
    // longer lies on that place.
    void PointAt(Vector2 away) {
        Input::PointerMovedTo(Camera::Main()->WorldToScreen(captain->Position() + Vector3(away)).XY());
        Frame();
    }

private:
    uint64_t startReload;
};

}

TEST(Weapons, TheMouseAimsAndTheMagazineRunsOut) {
    Range play;
    Ref<Object> bug = play.Bug({-6, 1});
    play.Run(0.5f);
    EXPECT_FALSE(play.weapon->HideGunB) << "an enemy in sight calls for the gun";
    EXPECT_FALSE(play.captain->Get<UfoGunControll>()->AimKoierunek->Enabled()) << "his pointer shows where he aims";
    // First he fires away from the bug for a second, which must leave its life at 4. Those shots
    // come out of the same magazine, so the later count of 8 up to the reload includes them.
    play.PointAt({6, 2});
    Input::MouseChanged(MouseButton::Left, true);
    play.Run(1);
    EXPECT_GE(play.shots, 2);
    EXPECT_EQ(bug->Get<Life>()->LifeT, 4) << "he shot the other way";
    play.PointAt({-6, 1.1f});
    play.Run(2.5f);
    EXPECT_FALSE(bug);
    EXPECT_TRUE(play.RunUntil([&] { return play.reloads == 1; }, 3));
    EXPECT_EQ(play.shots, 8);
    Input::MouseChanged(MouseButton::Left, false);
    play.Run(3);
    // The button was let go after the reload had begun. Three seconds later the count is still 8,
    // so a finished reload doesn't fire by itself.
    EXPECT_EQ(play.shots, 8);
    EXPECT_TRUE(play.log.empty());
}

TEST(Weapons, OnAPhoneTheGunFiresAtWhatItSees) {
    Engine::Options phone;
    phone.phone = true;
    Range play(phone);
    Ref<Object> hidden = play.Bug({6, -4});   // in the ground
    play.Run(1);
    EXPECT_EQ(play.shots, 0);
    const Ref<SpriteRenderer> mark = play.captain->Get<UfoGunControll>()->AimKoierunek;
    EXPECT_FALSE(mark->Enabled()) << "it would lead nowhere";
    Ref<Object> seen = play.Bug({-5, 3});
    // The bug may be shot between two checks, so it is tested before its position is read.
    EXPECT_TRUE(play.RunUntil([&] { return mark->Enabled() && seen && Distance(mark->object->Position(), seen->Position()) < 1; }, 2)) << "it lies on the target";
    EXPECT_TRUE(play.RunUntil([&] { return !seen; }, 6));
    EXPECT_EQ(hidden->Get<Life>()->LifeT, 4);
    EXPECT_TRUE(play.log.empty());
}

TEST(Weapons, NobodyIsSafeAboveAWalkway) {
    auto above = [](Range& range) {
        // The walkway hangs 2.2 above him and the bug 2.3 above that, so a shot from below has to
        // get through the floor.
        Copy(Templates::Find("Pirates/Parts/Gallery"), range.captain->Position() + Vector3(0, 2.2f));
        return range.Bug({1, 4.5f});
    };
    {
        Range range({.phone = true});
        const Ref<Object> bug = above(range);
        EXPECT_TRUE(range.RunUntil([&] { return !bug; }, 6)) << "by itself";
    }
    for (const char* name : {"Shotgun", "Laser"}) {
        Range range;
        const Ref<Object> bug = above(range);
        range.weapon->ZebralemBron(Weapon(name), 20);
        range.PointAt({1, 4.5f});
        Input::MouseChanged(MouseButton::Left, true);
        EXPECT_TRUE(range.RunUntil([&] { return !bug; }, 6)) << name;
        Input::MouseChanged(MouseButton::Left, false);
    }
}

TEST(Weapons, WhoShootsUpwardsShowsHisFaceAndHits) {
    Range range({.phone = true});
    const Ref<Object> muzzle = range.captain->Get<UfoGunControll>()->Lufa;
    for (const Vector2 above : {Vector2(0.4f, 4), Vector2(-0.4f, 7), Vector2(3, 4)}) {
        Ref<Object> bug = range.Bug(above);
        EXPECT_TRUE(range.RunUntil([&] { return range.shots > 0; }, 3));
        // Measured right at the first shot, when the gun has to be in its place already. Two of
        // the targets are almost straight above, 0.4 to either side, where a barrel held towards
        // them would cross his face.
        const float aside = std::fabs(muzzle->Position().x - range.captain->Position().x);
        EXPECT_GT(aside, 0.75f) << "the barrel lies over his face, below " << above.x << ", " << above.y;
        EXPECT_TRUE(range.RunUntil([&] { return !bug; }, 6)) << "at " << above.x << ", " << above.y;
        range.Run(0.5f);
        // The half second before this lets the last shots for the old target be counted. Without
        // it they could pass for the first shot at the next one.
        range.shots = 0;
    }
}

TEST(Weapons, OnAPhoneAFingerOnTheWeaponFires) {
    Range range({.phone = true});
    const Ref<UI_Weapons> corner = range.FindA<UI_Weapons>();
    auto middle = [](const Ref<Control>& button) { return button->object->Get<RectTransform>()->WorldCenter().XY(); };
    Input::TouchBegan(1, middle(corner->trigger));
    range.Run(1);
    EXPECT_GE(range.shots, 2) << "with nobody in sight";
    EXPECT_TRUE(range.RunUntil([&] { return range.reloads == 1; }, 5));
    Input::TouchEnded(1, middle(corner->trigger));
    range.Run(0.1f);
    const int fired = range.shots;
    // Taking a gun stops the pistol's reload halfway. The tap then brings the pistol back with its
    // magazine still not full, and it has to fill up without an enemy and without firing.
    range.weapon->ZebralemBron(Weapon("Rifle"), 3);   // breaks the reload off
    range.Run(0.1f);
    range.Tap(middle(corner->another));
    range.Run(2);
    EXPECT_EQ(range.weapon->WybranaBrom, Weapon("Pistol"));
    EXPECT_EQ(range.shots, fired);
    EXPECT_EQ(range.weapon->WybranaBrom->AmmoInMagazineT, range.weapon->WybranaBrom->MagazineT) << "he didn't wait for an enemy";
}

// Each gun has its own magazine, and he reloads the one that he has put away.
TEST(Weapons, AGunThatHeFindsOrDrawsAgainIsLoaded) {
    Range range;
    const Ref<WeaponObject> rifle = Weapon("Rifle"), pistol = Weapon("Pistol");
    rifle->AmmoInMagazineT = 3;   // of the last one
    pistol->AmmoInMagazineT = 1;
    range.weapon->ZebralemBron(rifle, 20);
    EXPECT_EQ(rifle->AmmoInMagazineT, rifle->MagazineT);
    // Three changes follow: to the pistol, which still has its 1 shot as no time has passed, back
    // to the rifle for the pistol's reload time and a little more, and to the pistol again, which
    // is full by then.
    range.weapon->NextWeapon();
    EXPECT_EQ(pistol->AmmoInMagazineT, 1) << "too soon";
    range.weapon->NextWeapon();
    range.Run(pistol->GetReloadTime() + 0.1f);
    range.weapon->NextWeapon();
    EXPECT_EQ(pistol->AmmoInMagazineT, pistol->MagazineT);

    range.weapon->NextWeapon();
    rifle->AmmoInMagazineT = 0;
    ASSERT_TRUE(range.RunUntil([&] { return range.reloads > 0; }, 1));
    // A second rifle is found while the first is reloading. That has to fill the magazine and
    // break the reload off; otherwise the trigger would do nothing for the half second below.
    range.weapon->ZebralemBron(rifle, 20);
    const int before = range.shots;
    range.PointAt({6, 3});
    Input::MouseChanged(MouseButton::Left, true);
    range.Run(0.5f);
    EXPECT_GT(range.shots, before) << "the new one needs no reload";
}

// Whoever stands idle with any weapon in his hands is defended by it, at his back, too. A word beside it says how long he has it.
TEST(Weapons, OnAPhoneEveryWeaponFiresByItself) {
    for (const char* name : {"Launcher", "WaveGun", "Laser", "Freezer"}) {
        SCOPED_TRACE(name);
        Range range({.phone = true});
        const Ref<Label> word = range.FindA<UI_Weapons>()->word->Text;
        const Ref<WeaponObject> weapon = Weapon(name);
        range.weapon->ZebralemBron(weapon, 3);
        EXPECT_TRUE(word->object->Active());
        EXPECT_TRUE(word->Text().ends_with(": for this mission only")) << word->Text();
        // Four units against the direction in which he looks, so the gun must turn round for it. A
        // life of 40 keeps the target standing, as a quick kill could end the fire too early.
        const Ref<Life> big = range.Bug(range.captain->Get<UfoGunControll>()->AimObjLookAt->ToWorld().right.XY() * -4)->Get<Life>();
        big->LifeMax = big->LifeT = 40;
        // After the first shot the rest are taken off by hand until the weapon leaves his hand.
        // That loop ends because an empty gun is changed for another one.
        EXPECT_TRUE(range.RunUntil([&] { return range.shots > 0; }, 2));
        while (range.weapon->WybranaBrom == weapon) range.weapon->OdbierzPocisk();
        EXPECT_TRUE(word->Text().ends_with(": no shots left")) << word->Text();
        range.Run(3.5f);
        EXPECT_FALSE(word->object->Active());
    }
}

// His gun comes 4 s after he began to dig, however near somebody is.
TEST(Weapons, WhoHasJustDugShootsALittleLater) {
    Range range({.phone = true});
    // Sets the time of his last digging to now, so he needs no ground to dig in. With a bug 1.5
    // away he must hold his fire for 3.5 s and have begun by 5 s.
    range.captain->Get<PlayerStateMenager>()->KiedyByloKopanie = Time::Now();
    range.Bug({1.5f, 0});
    range.Run(3.5f);
    EXPECT_EQ(range.shots, 0);
    range.Run(1.5f);
    EXPECT_GT(range.shots, 0);
}

// One of the crew shoots as soon as he may, and hurts none of his friends.
TEST(Weapons, TheCrewShootsWhoeverStandsBetween) {
    Range range;
    // The companion stands 3 to the left and the bug 2.5 to the right, so the captain is in the
    // line of fire. With the behaviour tree off the companion doesn't walk to a better place, and
    // the shots have to pass through his friend.
    const Ref<Object> friendOfHis = Copy(Templates::Find("Characters/Companion"), range.captain->Position() - Vector3(3, 0));
    friendOfHis->Get<BehaviourTree>()->SetEnabled(false);
    int shots = 0;
    friendOfHis->Get<UfoGunControll>()->StrzalPociskEvent.Add([&](const DamageInfo&) { ++shots; });
    range.Bug({2.5f, 0});
    const int life = range.captain->Get<Life>()->LifeT;
    EXPECT_TRUE(range.RunUntil([&] { return shots > 2; }, 4));
    // Shots that are still on their way get another second to arrive before the captain's life is
    // compared.
    range.Run(1);
    EXPECT_EQ(range.captain->Get<Life>()->LifeT, life);
}

// It serves against everybody until it is empty, then the next one that he has taken, then the basic one. His own choice holds.
TEST(Weapons, OnAPhoneTheGunThatHeTookStaysInHisHand) {
    Range range({.phone = true});
    const Ref<WeaponObject> rifle = Weapon("Rifle"), launcher = Weapon("Launcher"), pistol = Weapon("Pistol");
    range.weapon->ZebralemBron(rifle, 4);
    // Put straight into his list, because ZebralemBron would also put the launcher into his hand.
    // Like this the rifle stays there until it is empty.
    range.weapon->BibliotBroni->WeaponsInf.push_back({launcher, 2});
    std::vector<Ref<WeaponObject>> held;
    const auto fight = [&](float seconds) {
        Ref<Object> small;
        // The condition answers false each time, so the whole span passes. Meanwhile it sets up a
        // new bug when the last one has fallen, and notes a weapon when it differs from the one
        // noted before. Twelve seconds give rifle, launcher, pistol, once each.
        range.RunUntil([&] {
            if (!small) small = range.Bug({5, 2});
            if (held.empty() || held.back() != range.weapon->WybranaBrom) held.push_back(range.weapon->WybranaBrom);
            return false;
        }, seconds);
        if (small) Destroy(small);
    };
    fight(12);
    EXPECT_EQ(held, (std::vector{rifle, launcher, pistol}));

    range.weapon->ZebralemBron(rifle, 20);
    // He puts the rifle away himself with 20 shots in it. From then on the pistol has to stay in
    // his hand, though a stronger gun is loaded.
    Actions::NextWeapon.Raise();
    held.clear();
    fight(4);
    EXPECT_EQ(held, std::vector{pistol});
}

// An enemy house is worth them as long as he doesn't fly off.
TEST(Weapons, OnAPhoneNoFoundShotsGoToAHouseThatHeLeaves) {
    Range range({.phone = true});
    range.weapon->ZebralemBron(Weapon("WaveGun"), 5);
    Copy(Templates::Find("Planets/OutpostHouse"), range.captain->Position() + Vector3(8, -1, 0));
    Device thumb(With::Finger);
    range.Run(1);
    ASSERT_GT(range.shots, 0);
    // The gun is still in his hand, so it has shots left. The silence after he turns away is then
    // a decision and not an empty magazine.
    EXPECT_EQ(range.weapon->WybranaBrom, Weapon("WaveGun"));
    thumb.Steer({-1, 0});
    range.Run(0.3f);
    const int before = range.shots;
    range.Run(1);
    EXPECT_EQ(range.shots, before);
}

// Also from afar, and be he gone before it arrives: not the shot, but who fired it.
TEST(Weapons, WhoeverHurtsHimIsMarked) {
    for (bool falls : {false, true}) {
        SCOPED_TRACE(falls);
        Range range({.phone = true});
        // His own gun is put away and switched off, as it would shoot the gunner by itself before
        // he could hit the captain.
        range.weapon->HideGun();
        range.weapon->SetEnabled(false);
        const Ref<Object> gunner = Pools::Get("P").Take(Templates::Find("Enemies/Kaktus_Enemy"), range.captain->Position() + Vector3(7, 0, 0));
        const Ref<Object> ring = range.captain->FindChild("Attacker/Ring");
        const Ref<Life> his = range.captain->Get<Life>();
        const int whole = his->LifeT;
        const auto inFlight = [] { return std::ranges::any_of(FindAll<TrigerPocisk>(), [](const Ref<TrigerPocisk>& shot) { return shot->Shooter.Alive(); }); };
        ASSERT_TRUE(range.RunUntil([&] {
            // The gunner goes back to the pool while his shot is in the air. Asking whether he is
            // active first keeps him from being given back twice. He is inactive then but not
            // destroyed, so his position can still be compared with the ring.
            if (falls && gunner->Active() && inFlight()) GiveBackOrDestroy(gunner);
            return his->LifeT < whole;
        }, 15));
        EXPECT_EQ(gunner->Active(), !falls);
        range.Run(0.3f);
        EXPECT_TRUE(ring->Get<SpriteRenderer>()->Enabled());
        EXPECT_LT(Distance(ring->Position(), gunner->Position()), 1);
        GiveBackOrDestroy(gunner);
        EXPECT_TRUE(range.RunUntil([&] { return !ring->Get<SpriteRenderer>()->Enabled(); }, 3));
    }
}

TEST(Weapons, SwitchToTheNextOneWithShots) {
    Range play;
    // A reference to the captain's own list, so each assignment below changes what he carries.
    auto& owned = play.weapon->BibliotBroni->WeaponsInf;
    owned = {{Weapon("Pistol"), 0}, {Weapon("Rifle"), 5}, {Weapon("Launcher"), 0}};
    // He holds the empty launcher at the end of the list. The pistol would be next in the circle,
    // but the rifle has shots and goes first. The third press leads from the pistol to the rifle
    // again, past the empty launcher.
    play.weapon->WybieramBron(Weapon("Launcher"), true);
    for (const char* expected : {"Rifle", "Pistol", "Rifle"}) {
        Actions::NextWeapon.Raise();
        EXPECT_EQ(play.weapon->WybranaBrom, Weapon(expected));
    }
    Ref<UI_Weapons> corner = play.FindA<UI_Weapons>();
    EXPECT_EQ(corner->TextIleAmmo->Text(), "5");
    play.Frame();
    EXPECT_TRUE(corner->another->object->Active());
    // The fifth shot empties the rifle and the pistol comes by itself. Its 0 in the list stands
    // for no limit, so the corner shows the endless sign and no number.
    for (int i = 0; i < 5; ++i) play.weapon->OdbierzPocisk();
    EXPECT_EQ(corner->TextIleAmmo->Text(), "");
    EXPECT_TRUE(corner->IkoNieskonczonosci->Active()) << "it never runs dry";
    EXPECT_EQ(play.weapon->WybranaBrom, Weapon("Pistol")) << "the last shot was fired";
    // After the rifle's one shot there is a choice between the pistol and a launcher with 3, and
    // the one that has shots wins.
    owned = {{Weapon("Pistol"), 0}, {Weapon("Launcher"), 3}, {Weapon("Rifle"), 1}};
    play.weapon->WybieramBron(Weapon("Rifle"), true);
    play.weapon->OdbierzPocisk();
    EXPECT_EQ(play.weapon->WybranaBrom, Weapon("Launcher")) << "the next one with shots";
    owned = {{Weapon("Pistol"), 0}, {Weapon("Rifle"), 0}, {Weapon("Launcher"), 0}};
    play.Frame();
    EXPECT_FALSE(corner->another->object->Active());
    play.weapon->ZebralemBron(Weapon("Launcher"), 3);
    EXPECT_EQ(play.weapon->WybranaBrom, Weapon("Launcher"));
    // The launcher was in the list with 0 already, so its shots are added to that entry.
    EXPECT_EQ(owned[2].Ile, 3);
    // The reload is only announced through the event, without firing. The ring has to empty on
    // StartReload and be full again half a second after EndReload.
    Actions::StartReload.Raise(2);
    play.Run(0.5f);
    EXPECT_EQ(corner->ProgressBar->FillAmount(), 0) << "the ring is empty while he reloads";
    Actions::EndReload.Raise();
    play.Run(0.5f);
    EXPECT_EQ(corner->ProgressBar->FillAmount(), 1);
}

// A found gun has just come into his hand when he presses the key to be rid of the pistol.
TEST(Weapons, APressRightAfterAFindDoesNotBringThePistolBack) {
    for (const float later : {0.1f, 1.0f}) {
        SCOPED_TRACE(later);
        Range play;
        play.weapon->BibliotBroni->WeaponsInf = {{Weapon("Pistol"), 0}};
        play.weapon->WybieramBron(Weapon("Pistol"), true);
        // It lies 30 away, where he can't touch it. Collect is what gives him the rifle, at a
        // moment that the test knows.
        const Ref<PickUp_Weapon> lying = Copy(Templates::Find("Props/WeaponPickUp"), play.captain->Position() + Vector3(30, 0))->Get<PickUp_Weapon>();
        lying->WeponObj = Weapon("Rifle");
        lying->Collect({});
        play.Run(later);
        play.Press(Key::Q);
        // A press 0.1 s after the find is ignored, as he meant it for the pistol. After 1 s it
        // counts and takes the rifle out of his hand.
        EXPECT_EQ(play.weapon->WybranaBrom, Weapon(later < 0.5f ? "Rifle" : "Pistol"));
    }
}

TEST(Weapons, WhoHoldsTheTriggerFiresOnWithTheGunThatHeFinds) {
    for (const bool phone : {true, false}) {
        SCOPED_TRACE(phone);
        Range play({.phone = phone});
        // The finger or the button stays down until the end and isn't pressed again for the found
        // guns. A gun that waited for a new press would stay silent.
        if (phone) Input::TouchBegan(1, play.FindA<UI_Weapons>()->trigger->object->Get<RectTransform>()->WorldCenter().XY());
        else {
            play.PointAt({6, 4});
            Input::MouseChanged(MouseButton::Left, true);
        }
        play.Run(0.5f);
        for (const char* found : {"Rifle", "WaveGun"}) {
            play.weapon->ZebralemBron(Weapon(found), 10);
            play.Run(0.2f);   // what he has just fired flies on
            const int fired = play.shots;
            play.Run(1);
            EXPECT_GT(play.shots, fired) << found;
            EXPECT_EQ(play.weapon->WybranaBrom, Weapon(found));
        }
    }
}

TEST(Weapons, LieAboutUntilTheCaptainTakesThem) {
    Range play;
    play.Frame();
    // Two units beside the rifle are too far to take it, even after 0.3 s. Half a second of
    // walking to the left brings him onto it.
    play.captain->Get<Body>()->SetPosition(play.Find("Rifle")->Position().XY() + Vector2(2, 0));
    play.Run(0.3f);
    EXPECT_NE(play.weapon->WybranaBrom, Weapon("Rifle"));
    Input::KeyChanged(Key::A, true);
    play.Run(0.5f);
    EXPECT_EQ(play.weapon->WybranaBrom, Weapon("Rifle"));
    EXPECT_FALSE(play.Find("Rifle"));
    EXPECT_TRUE(play.log.empty());
}

// Also those that never run out: only the pistol and pellets are as strong as he is.
TEST(Weapons, HurtAsMuchAsTheySay) {
    // The captain's damage of 2 shows through in the first two. The other three keep their own 6,
    // 3 and 1, whether that is more than his or less.
    const ZalogantData captain = [] { ZalogantData one; one.Damage = 2; return one; }();
    for (const auto& [name, damage] : {std::pair("Pistol", 2), std::pair("Blunderbuss", 2), std::pair("Boomerang", 6), std::pair("Fireworks", 3), std::pair("Launcher", 1)}) {
        EXPECT_EQ(Weapon(name)->GetDamage(captain), damage) << name;
    }
}

TEST(Weapons, AShotFliesOnWithTheDamageThatIsLeft) {
    Range play;
    Ref<Object> first = play.Bug({3, 6}), second = play.Bug({5, 6}), third = play.Bug({7, 6});
    Ref<Object> shot = Pools::Get("P").Take(Templates::Find("Shots/Bullet"), first->Position() - Vector3(1.5f, 0));
    // Each of the three bugs has a life of 4. The shot spends 4 on the first and 4 on the second,
    // and the last 1 takes the third down to 3. With nothing left it ends there.
    shot->Get<TrigerPocisk>()->SetupDamage(9);
    shot->Get<ISpeed>()->SetupSpeed(24);
    play.Run(0.4f);
    EXPECT_FALSE(first);
    EXPECT_FALSE(second);
    EXPECT_EQ(third->Get<Life>()->LifeT, 3);
    EXPECT_FALSE(shot->Active());
}

// Each of them does what it is for: it fells, or it freezes.
class EachWeapon : public testing::TestWithParam<int> {};

TEST_P(EachWeapon, ReachesWhomItIsAimedAt) {
    for (Vector2 away : {Vector2(4, 3), Vector2(0.9f, 0.2f)}) {   // the second one stands nearer than the muzzle
        Range play;
        // The parameter is a place in the list of weapons, and at() throws if the list is shorter
        // than the parameters expect.
        Ref<WeaponObject> weapon = Assets::Find<BiblioBroni>("Weapons/All")->WeaponsInf.at(static_cast<size_t>(GetParam())).JakaBron;
        Ref<Object> target = play.Bug(away);
        play.Run(0.3f);
        play.weapon->ZebralemBron(weapon, 50);
        play.PointAt(away);
        Input::MouseChanged(MouseButton::Left, true);
        // A weapon with no damage can't kill, so it has done its work when the target's life is
        // down to 1. The others have to remove the target, which may mean destroyed or just
        // inactive.
        bool freezes = weapon->DamageT == 0;
        EXPECT_TRUE(play.RunUntil([&] { return !target || !target->Active() || (freezes && target->Get<Life>()->LifeT == 1); }, 9)) << weapon->weaponName << " at " << away.x;
        // The first line of the log is read only when the check fails, and then there is one. On
        // success the part behind << isn't run, so an empty log does no harm.
        EXPECT_TRUE(play.log.empty()) << play.log.front();
    }
}

TEST_P(EachWeapon, HurtsWhatStandsStill) {
    for (const char* kind : {"Planets/OutpostHouse", "Pirates/Parts/Detonator"}) {   // a house is a trigger, and neither has a body
        Range play;
        Ref<WeaponObject> weapon = Assets::Find<BiblioBroni>("Weapons/All")->WeaponsInf.at(static_cast<size_t>(GetParam())).JakaBron;
        // A freezer has nothing to take from a house or a detonator. This leaves the test for that
        // weapon, not just this pass of the loop.
        if (weapon->DamageT == 0) return;
        Ref<Object> target = Copy(Templates::Find(kind), play.captain->Position() + Vector3(3.4f, 1.5f, 0));
        target->SetActive(true);
        const int whole = target->Get<Life>()->LifeT;
        play.weapon->ZebralemBron(weapon, 50);
        play.PointAt({3.4f, 2});
        Input::MouseChanged(MouseButton::Left, true);
        EXPECT_TRUE(play.RunUntil([&] { return target->Get<Life>()->LifeT < whole; }, 5)) << weapon->weaponName << " at " << kind;
        EXPECT_TRUE(play.log.empty()) << play.log.front();
    }
}

// This Range belongs to the test library and is not the struct above. It gives the numbers 0 to 9,
// so a weapon added at the end of the list needs a higher second number here.
INSTANTIATE_TEST_SUITE_P(All, EachWeapon, testing::Range(0, 10));

TEST(Weapons, HitTheGunOnAHouse) {
    Range play;
    const Ref<Object> house = Copy(Templates::Find("Planets/OutpostHouse"), play.captain->Position() + Vector3(4, -3.3f, 0));   // only its gun stands as high as his
    house->SetActive(true);
    const int whole = house->Get<Life>()->LifeT;
    play.weapon->ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 50);
    play.PointAt({4, 0});
    Input::MouseChanged(MouseButton::Left, true);
    EXPECT_TRUE(play.RunUntil([&] { return house->Get<Life>()->LifeT < whole; }, 2));
}

TEST(Weapons, TheArmReachesForTheGunAndThatPointsThere) {
    Range play;
    // An enemy in sight makes him draw, and without the gun in his hand there would be no arm to
    // measure.
    play.Bug({-4, 5});
    play.Run(0.5f);
    Ref<Skeleton> figure = play.captain->GetBelow<Skeleton>();
    const Ref<Object> gun = play.captain->FindChild("Gun/Held");
    for (Vector2 way : {Vector2(5, 3), Vector2(-5, 2), Vector2(-4, -4)}) {   // he turns round for the last two
        play.PointAt(way);
        play.Run(0.5f);
        // The shoulder is read anew for each direction, because he turns round in between. Both
        // the arm and the line to the gun start there, and they may differ by 8 at most; the
        // barrel may be off the pointed way by as much.
        const Vector3 shoulder = figure->WorldPosition(*figure->FindBone("arm_far"));
        const Vector2 arm = (figure->WorldPosition(*figure->FindBone("hand_far")) - shoulder).XY();
        EXPECT_LT(AngleBetween(arm, (gun->Position() - shoulder).XY()), 8) << way.x;
        EXPECT_LT(AngleBetween(gun->Right().XY(), way), 8) << way.x;
    }
}

TEST(Weapons, PuttingAnEmptyOneAwaySparesNoReload) {
    Range play;
    Ref<WeaponObject> launcher = Weapon("Launcher");
    play.weapon->ZebralemBron(launcher, 50);
    play.PointAt({6, 4});
    Input::MouseChanged(MouseButton::Left, true);
    ASSERT_TRUE(play.RunUntil([&] { return play.reloads == 1; }, 10));
    // The two changes lead away from the empty launcher and straight back. It must then still take
    // its reload time: nothing at 0.8 of it, a shot by 1.8.
    Actions::NextWeapon.Raise();
    Actions::NextWeapon.Raise();
    ASSERT_EQ(play.weapon->WybranaBrom, launcher);
    int before = play.shots;
    play.Run(launcher->ReloadTimeT * 0.8f);
    EXPECT_EQ(play.shots, before);
    play.Run(launcher->ReloadTimeT);
    EXPECT_GT(play.shots, before);
}

TEST(Weapons, TheLastShotChangesTheWeaponInTheMiddleOfABurst) {
    Range play;
    play.weapon->ZebralemBron(Weapon("Rifle"), 2);   // four shots, with those of a new one
    play.PointAt({6, 4});
    Input::MouseChanged(MouseButton::Left, true);
    // Four shots come from the rifle, so more than 5 means that the pistol took over while the
    // button was held. Neither magazine runs out on the way, hence no reload.
    play.Run(2);
    EXPECT_EQ(play.weapon->WybranaBrom, Weapon("Pistol"));
    EXPECT_GT(play.shots, 5) << "the pistol goes on";
    EXPECT_EQ(play.reloads, 0);
}

// Both endless guns are his. The button beside the weapon leads to the other one.
TEST(Weapons, AfterTheLastShotAnEndlessOneThatHeDoesNotWearStaysAway) {
    for (const char* worn : {"Pistol", "Hornet"}) {
        SCOPED_TRACE(worn);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
        for (const char* endless : {"Hornet", "Boomerang"}) gear.GetEquipmentItem(endless)->Dodaj(1);
        // Both other endless guns are owned in either pass, and at most one is worn. The pistol
        // isn't put on through the equipment, so nothing is done for it.
        if (Weapon(worn) != Weapon("Pistol")) gear.EquipItem(*gear.GetEquipmentItem(worn));
        PlayerWeapon& hands = *Captain()->Get<PlayerWeapon>();
        hands.ZebralemBron(Weapon("Rifle"), 1);
        while (hands.WybranaBrom == Weapon("Rifle")) hands.OdbierzPocisk();
        EXPECT_EQ(hands.WybranaBrom, Weapon(worn));
        play.Frame();
        EXPECT_TRUE(play.FindA<UI_Weapons>()->another->object->Active());
    }
}

// That one is slow, but he hasn't fired it yet.
TEST(Weapons, AfterTheLastShotTheNextOneFiresAtOnce) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    PlayerWeapon& hands = *Captain()->Get<PlayerWeapon>();
    hands.ZebralemBron(Weapon("Laser"), 3);
    hands.ZebralemBron(Weapon("Rifle"), 1);
    // A found gun brings the shots of its magazine along, so its count is set back to 1. The first
    // shot then comes from the rifle and the second has to come from the laser, both within a
    // second.
    hands.BibliotBroni->GetWeaponClassByGun(Weapon("Rifle"))->Ile = 1;
    int shots = 0;
    Captain()->Get<UfoGunControll>()->StrzalPociskEvent.Add([&](const DamageInfo&) { ++shots; });
    Device(With::Mouse).Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() + Vector3(3, 4)).XY());
    EXPECT_TRUE(play.RunUntil([&] { return shots == 2; }, 1));
    EXPECT_EQ(hands.WybranaBrom, Weapon("Laser"));
}

// Nobody fires rockets faster by changing to and fro.
TEST(Weapons, EachHasAPauseOfItsOwn) {
    Range play;
    play.weapon->BibliotBroni->WeaponsInf = {{Weapon("Pistol"), 0}, {Weapon("Launcher"), 8}};
    play.weapon->WybieramBron(Weapon("Launcher"), false);
    play.weapon->HideGunOff();
    play.PointAt({4, 3});
    Input::MouseChanged(MouseButton::Left, true);
    ASSERT_TRUE(play.RunUntil([&] { return play.shots == 1; }, 1));
    // The launcher has just fired. The pistol must shoot within 0.2 s all the same, and back at
    // the launcher the same 0.2 s must pass without a shot, as its pause has gone on running.
    for (const auto& [name, waits] : {std::pair("Pistol", false), std::pair("Launcher", true)}) {
        play.weapon->NextWeapon();
        ASSERT_EQ(play.weapon->WybranaBrom, Weapon(name));
        const int before = play.shots;
        play.Run(0.2f);
        EXPECT_EQ(play.shots == before, waits) << name;
    }
}

// The shots that he bought took the place of his endless gun. On the next mission he has none either.
TEST(Weapons, AfterTheLastBoughtShotHeHoldsTheEndlessOneThatHeFiredLast) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    SO_CharacterEquipment& gear = *Assets::Find<SO_CharacterEquipment>("Captain/Equipment");
    PlayerWeapon& hands = *Captain()->Get<PlayerWeapon>();
    for (const char* endless : {"Boomerang", "Hornet"}) gear.GetEquipmentItem(endless)->Dodaj(1);
    hands.WybieramBron(Weapon("Boomerang"), true);
    // One shot makes the boomerang the endless gun that he fired last. The hornet is owned as well
    // but hasn't been fired, so it must not be chosen when the bought shots run out.
    hands.OdbierzPocisk();
    gear.GetEquipmentItem("Rifle")->Dodaj(2);
    gear.EquipItem(*gear.GetEquipmentItem("Rifle"));
    hands.WybieramBron(Weapon("Rifle"), true);
    while (hands.WybranaBrom == Weapon("Rifle")) hands.OdbierzPocisk();
    EXPECT_EQ(hands.WybranaBrom, Weapon("Boomerang"));
    // Forgets his choice and takes a weapon in hand again, the way a new mission would begin. The
    // boomerang has to be found without Chosen.
    hands.BibliotBroni->Chosen = nullptr;
    hands.object->Get<BiblBroniLoaderVer2>()->TakeInHand();
    EXPECT_EQ(hands.WybranaBrom, Weapon("Boomerang"));
}

TEST(Weapons, PutOutTheLampsTheyHit) {
    Range play;
    for (const char* shot : {"Shots/Bullet", "Particles/Pellets"}) {
        Ref<Object> lamp = Copy(Templates::Find("Pirates/Parts/Lamp"), play.captain->Position() + Vector3(0, 6));
        play.Frame();
        // It starts 2 to the left of the lamp and a little below. At a speed of 20 the bullet
        // covers 3 units in the 0.15 s, enough to reach it. The pellets have no ISpeed, so they
        // are played as particles instead.
        Ref<Object> fired = Copy(Templates::Find(shot), lamp->Position() + Vector3(-2, -0.35f));
        if (Ref<ISpeed> motion = fired->Get<ISpeed>()) motion->SetupSpeed(20);
        else fired->Get<ParticleSystem>()->Play();
        play.Run(0.15f);
        EXPECT_FALSE(lamp->FindChild("Light")->Active()) << shot;
    }
    EXPECT_TRUE(play.log.empty());
}

TEST(Weapons, ATriggerWithoutTheStickHitsWhoeverIsAhead) {
    Range play;
    Controller& pad = play.TakeGamepad();
    // Makes him face left before the trigger is pulled. The right stick isn't touched, so his
    // facing is what decides who is ahead.
    play.captain->Get<CharacterAnimationController>()->BedzieStrzlaal(play.captain->Position() + Vector3(-1, 0));
    const Ref<Object> ahead = play.Bug({-4, 2.5f}), behind = play.Bug({5, 3});
    play.Run(0.5f);
    Controllers::AxisMoved(pad, PadAxis::RightTrigger, 1);
    EXPECT_TRUE(play.RunUntil([&] { return !ahead; }, 4));
    // Here the wait has to run out. He must not turn to the right for the full 2 s, though the
    // trigger is still held and the one behind him is the last left.
    EXPECT_FALSE(play.RunUntil([&] { return play.captain->Get<CharacterAnimationController>()->Kierunek() == 1; }, 2)) << "nor for the moment of a shot";
    EXPECT_TRUE(behind) << "he doesn't turn by himself";
}

// He aimed the other way before, and has let go of that stick.
TEST(Weapons, ATriggerWithoutTheStickHitsWhomHeIsSteeredTowards) {
    Range play;
    Controller& pad = play.TakeGamepad();
    const Ref<Object> bug = play.Bug({-7, 1});
    // The right stick goes to the right and back to the middle, which leaves him facing right with
    // the bug at his back. A light push of the other stick to the left then has to win over that.
    for (const float aims : {0.9f, 0.0f}) {
        Controllers::AxisMoved(pad, PadAxis::RightX, aims);
        play.Run(0.5f);
    }
    EXPECT_EQ(play.captain->Get<CharacterAnimationController>()->Kierunek(), 1);
    Controllers::AxisMoved(pad, PadAxis::LeftX, -0.4f);
    Controllers::AxisMoved(pad, PadAxis::RightTrigger, 1);
    EXPECT_TRUE(play.RunUntil([&] { return !bug; }, 3));
}

// It hangs over him, or waits at the foot of a shaft.
TEST(Weapons, ATriggerWithoutTheStickHitsWhomHeFliesTowards) {
    for (const float up : {1.0f, -1.0f}) {
        Range play;
        Controller& pad = play.TakeGamepad();
        const Vector2 here = play.captain->Position().XY() + Vector2(0, 6);
        // The offsets count from where he stood at first. He is held 6 above that, and the bug is
        // at 10 or at 2, so it is 4 over him or 4 under him.
        const Ref<Object> bug = play.Bug({0.3f, 6 + 4 * up});
        Controllers::AxisMoved(pad, PadAxis::LeftY, up);
        Controllers::AxisMoved(pad, PadAxis::RightTrigger, 1);
        EXPECT_TRUE(play.RunUntil([&] {
            // Puts him back each time the wait asks, because the stick would fly him to the bug.
            // It has to be a shot that fells it.
            play.captain->Get<Body>()->SetPosition(here);
            return !bug;
        }, 4)) << up;
    }
}

TEST(Weapons, TheGamepadAimsFiresAndSwitches) {
    Range play;
    Controller& pad = play.TakeGamepad();
    play.weapon->BibliotBroni->WeaponsInf = {{Weapon("Pistol"), 0}, {Weapon("Rifle"), 20}};
    Ref<Object> bug = play.Bug({-6, -0.2f});
    play.Run(0.5f);
    Controllers::AxisMoved(pad, PadAxis::RightX, -0.9f);
    Controllers::AxisMoved(pad, PadAxis::RightTrigger, 1);
    EXPECT_TRUE(play.RunUntil([&] { return !bug; }, 4));
    Controllers::AxisMoved(pad, PadAxis::RightTrigger, 0);
    play.Press(pad, PadButton::LeftShoulder);
    play.Run(0.2f);
    EXPECT_EQ(play.weapon->WybranaBrom, Weapon("Rifle"));
    play.weapon->NextWeapon();
    // The right trigger is at 0 from here on. The stick pushed to its end is enough to fire, and
    // the shotgun found meanwhile must go on with it.
    Controllers::AxisMoved(pad, PadAxis::RightX, -1);
    play.Run(0.5f);
    play.weapon->ZebralemBron(Weapon("Shotgun"), 10);   // found while he aims
    const int fired = play.shots;
    EXPECT_TRUE(play.RunUntil([&] { return play.shots > fired + 2; }, 3));
    EXPECT_TRUE(play.log.empty());
}

// It creeps about his feet: the barrel lies over its back.
TEST(Weapons, TheGamepadHitsTheLittleOneThatTouchesHim) {
    Range play;
    Controller& pad = play.TakeGamepad();
    const Ref<Object> slime = Copy(Templates::Find("Enemies/Zelek2"), play.captain->Position() + Vector3(1.8f, -0.7f));
    play.Run(0.2f);
    // The trigger isn't used: the stick at its end aims and fires. The slime is 1.8 away and 0.7
    // lower, so a shot that started at the muzzle could pass over it.
    Controllers::AxisMoved(pad, PadAxis::RightX, 1);
    EXPECT_TRUE(play.RunUntil([&] { return !slime; }, 4));
}

// A wasp hovers over his barrel, or creeps below it: the pointer tells exactly whom he means.
TEST(Weapons, TheMouseHitsWhomItPointsAt) {
    for (float beside : {0.8f, -0.8f}) {
        Range play;
        const Ref<Object> there = play.Bug({6, 0}), near = play.Bug({1.2f, beside});
        play.PointAt({6, 0});
        Input::MouseChanged(MouseButton::Left, true);
        EXPECT_TRUE(play.RunUntil([&] { return !there; }, 3)) << beside;
        // The near one has to keep its full life of 4. It sits 0.8 above or below the line of
        // fire, where a gun that picks the closest enemy would have turned to it.
        EXPECT_TRUE(near && near->Get<Life>()->LifeT == 4) << beside;
    }
}

// Its own object stays where it came out, and its shot is gone by then.
TEST(Weapons, AMechThatHurtsHimIsMarkedToo) {
    Range range;
    const Ref<Object> mech = Pools::Get("P").Take(Templates::Find("Mechs/Scout"), range.captain->Position() + Vector3(9, 2, 0));
    range.Run(0.5f);
    const Ref<Object> bolt = Pools::Get("P").Take(Templates::Find("Mechs/Bolt"), range.captain->Position() + Vector3(3, 0, 0));
    // The bolt is launched by hand, 3 to the right of the captain and flying left, with the mech
    // named as its shooter. So the hit comes at a known time and doesn't depend on the mech's own
    // aim.
    const CreatureShotRequest2D shot{.shooter = mech->Get<ProceduralCreature2D>(), .team = 2, .direction = {-1, 0}, .maximumDistance = 9};
    bolt->Get<CreatureQztBurstProjectile2D>()->Launch(shot, 20, 1, nullptr);
    range.Run(0.4f);
    range.Picture("mech-hits-him");
    const Ref<Object> ring = range.captain->FindChild("Attacker/Ring");
    EXPECT_TRUE(ring->Get<SpriteRenderer>()->Enabled());
    // Compared with the place of the mech's body, as its object doesn't move along with it. A ring
    // that followed the object would lie where the mech came out.
    EXPECT_LT(Distance(ring->Position().XY(), mech->Get<ProceduralCreature2D>()->Position()), 1);
}
