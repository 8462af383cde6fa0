#include <gtest/gtest.h>

#include <optional>
#include <set>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/audio/SoundSource.h"
#include "engine/camera/CameraRig.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Picture.h"
#include "engine/ui/TouchJoystick.h"
#include "engine/window/Screen.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/lander/StatekSteering.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/ScreenPieces.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/places/view/BoundryControll.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/save/DataCr.h"
#include "game/ui/windows/Standstill.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

namespace {

// The lander on flat ground, and somebody who may board it.
struct Landed : Play {
    Ref<MyFunction> board = MyFunction::Shared();
    Ref<Object> captain = Object::Create("Captain");
    Ref<Statek> lander;
    Ref<CameraRig> rig;

    Landed() {
        Ref<Object> view = Object::Create("Main Camera"), ground = Object::Create("Ground");
        view->tag = "MainCamera";
        view->SetPosition({0, 0, -20});
        view->Add<Camera>();
        rig = view->Add<CameraRig>();
        ground->layer = 19;
        ground->SetPosition({0, -1, 0});
        ground->Add<BoxCollider>()->SetSize({400, 2});
        captain->layer = 10;
        captain->SetPosition({-8, 1.2f, 0});
        captain->Add<CapsuleCollider>()->SetSize({1, 2.3f});
        captain->Add<Body>()->freezeRotation = true;
        board->Player = captain;
        lander = Copy(Templates::Find("Game/ParkedLander"), Vector3(0, 1.9f, 0))->Get<Statek>();
        Run(1.5f);
    }
    bool LegsOut() { return !lander->AnimStatku->GetBool("Fly"); }
};

}

TEST(Lander, TakesWhoeverTouchesItAndFollowsTheKeys) {
    Landed play;
    EXPECT_FALSE(play.lander->PlayerIsOnShip);
    EXPECT_TRUE(play.LegsOut());
    play.captain->SetPosition({-1, 1.2f, 0});
    play.Run(1);
    ASSERT_TRUE(play.lander->PlayerIsOnShip);
    EXPECT_FALSE(play.captain->Active());
    EXPECT_TRUE(play.lander->object->Get<SoundSource>()->Playing());   // its engine
    EXPECT_TRUE(play.rig->HasTarget(play.lander->object));

    play.Run(2);
    EXPECT_TRUE(play.lander->PlayerIsOnShip);   // parked, nobody is thrown out
    play.Hold(Key::W);
    play.Run(2);
    play.Release(Key::W);
    EXPECT_GT(play.lander->object->Position().y, 9);
    EXPECT_FALSE(play.LegsOut());
    play.Hold(Key::S);
    ASSERT_TRUE(play.RunUntil([&] { return !play.lander->PlayerIsOnShip; }));
    play.Release(Key::S);
    EXPECT_TRUE(play.captain->Active());
    EXPECT_TRUE(play.LegsOut());
    play.Run(1.5f);
    EXPECT_TRUE(play.rig->HasTarget(play.captain));
    EXPECT_FALSE(play.rig->object->Get<ExitCameraHandoff>());
}

// Some screens show 240 pictures a second.
TEST(Lander, FliesOnAFastScreen) {
    constexpr int Rate = 240;
    Landed play;
    play.captain->SetPosition({-1, 1.2f, 0});
    play.Run(1);
    ASSERT_TRUE(play.lander->PlayerIsOnShip);
    play.Hold(Key::W);
    play.Run(1);
    play.Release(Key::W);
    play.Hold(Key::D);
    float leans = 0;
    for (int i = 0; i < Rate; ++i) {
        play.Frame(1.0f / Rate);
        leans = std::max(leans, std::fabs(DeltaAngle(0, play.lander->object->Angle())));
    }
    EXPECT_LT(leans, 20) << "it staggers";
    EXPECT_GT(play.lander->object->Position().x, 14);
}

// Beside the gate in the sky he lets go of the stick, and slowly sinks.
TEST(Lander, KeepsWhoOnlyHovers) {
    Landed play;
    play.captain->SetPosition({-1, 1.2f, 0});
    play.Run(1);
    ASSERT_TRUE(play.lander->PlayerIsOnShip);
    const auto height = [&] { return play.lander->object->Position().y; };
    play.Hold(Key::W);
    ASSERT_TRUE(play.RunUntil([&] { return height() > 5; }, 4));
    play.Release(Key::W);
    play.Run(1);
    ASSERT_GT(height(), 7) << "it sees no ground";
    ASSERT_TRUE(play.RunUntil([&] { return height() < 6.5f; }, 20));
    play.Run(1);
    EXPECT_TRUE(play.lander->PlayerIsOnShip);
    play.Hold(Key::S);
    EXPECT_TRUE(play.RunUntil([&] { return !play.lander->PlayerIsOnShip; }, 3)) << "now he lands";
}

// To the gate: he has sunk a little, or sees too late that it lets him out.
TEST(Lander, KeepsWhoSteersUp) {
    Landed play;
    play.captain->SetPosition({-1, 1.2f, 0});
    play.Run(1);
    ASSERT_TRUE(play.lander->PlayerIsOnShip);
    const Ref<Body> body = play.lander->object->Get<Body>();
    const auto comeDown = [&] {
        body->SetPosition({0, 15});
        play.Run(0.4f);   // it sees no ground
        body->SetPosition({0, 6});
        body->SetVelocity({0, -6});
    };
    comeDown();
    play.Hold(Key::W);
    play.Run(1.5f);
    EXPECT_TRUE(play.lander->SitsInside());
    play.Release(Key::W);
    comeDown();
    play.Hold(Key::S);
    ASSERT_TRUE(play.RunUntil([&] { return play.lander->WyjsciKlkniete; }, 3));
    play.Release(Key::S);
    play.Hold(Key::W);
    play.Run(1);
    EXPECT_TRUE(play.lander->SitsInside());
    EXPECT_FALSE(play.lander->AnimStatku->GetBool("Open"));
    EXPECT_FALSE(play.rig->object->Get<ExitCameraHandoff>());
}

// He got out high over the ground, or over a pit, and it came down without him.
TEST(Lander, KeepsWhoBoardsItWhereItSankByItself) {
    Landed play;
    play.captain->SetPosition({-1, 1.2f, 0});
    play.Run(1);
    ASSERT_TRUE(play.lander->PlayerIsOnShip);
    play.lander->object->Get<Body>()->SetPosition({0, 11});
    play.Run(0.4f);
    play.lander->Wysiadaj();
    play.Run(0.5f);
    play.captain->SetPosition({-8, 1.2f, 0});
    play.Run(5);
    ASSERT_FALSE(play.lander->PlayerIsOnShip);
    ASSERT_TRUE(play.LegsOut());
    play.lander->OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return play.lander->PlayerIsOnShip; }, 3));
    play.Run(2);
    EXPECT_TRUE(play.lander->PlayerIsOnShip);
}

// From one place to the next, low over the ground.
TEST(Lander, KeepsWhoSteersItAside) {
    Landed play;
    play.captain->SetPosition({-1, 1.2f, 0});
    play.Run(1);
    ASSERT_TRUE(play.lander->PlayerIsOnShip);
    const Ref<Body> body = play.lander->object->Get<Body>();
    body->SetPosition({0, 15});
    play.Run(0.4f);   // it sees no ground
    body->SetPosition({0, 2.5f});
    body->SetVelocity({});
    play.Hold(Key::A);
    play.Run(2);
    EXPECT_TRUE(play.lander->PlayerIsOnShip);
    EXPECT_LT(body->Position().x, -10);
    play.Release(Key::A);
    play.Run(4);
    EXPECT_TRUE(play.lander->PlayerIsOnShip) << "he looks about";
    play.Hold(Key::S);
    EXPECT_TRUE(play.RunUntil([&] { return !play.lander->PlayerIsOnShip; }, 3)) << "now he is there";
}

// He has flown low over the ground, lets go, and steers down for a moment.
TEST(Lander, KeepsWhoOnlyComesDown) {
    Landed play;
    play.lander->OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return play.lander->PlayerIsOnShip; }, 3));
    for (const Key aside : {Key::D, Key::A, Key::D, Key::A}) {
        play.Hold(aside);
        play.Run(1.1f);
        play.Release(aside);
        play.Run(0.15f);
        play.Hold(Key::S);
        play.Run(0.3f);
        play.Release(Key::S);
        play.Run(0.3f);
        ASSERT_TRUE(play.lander->SitsInside());
    }
}

// He has just sat down in it again, and reads that he may fly home or get out.
TEST(Lander, HoversUntilHeSteersOrGetsOut) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(2);
    const Ref<Statek> lander = MojaPlaneta::instance->ZespamowanyStatek->Get<Statek>();
    const auto height = [&] { return lander->object->Position().y; };
    lander->object->Get<Body>()->SetPosition(lander->object->Position().XY() + Vector2(0, 5));
    MyFunction::Shared()->Player->SetPosition(lander->object->Position() + Vector3(0, 3, 0));
    lander->OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander->PlayerIsOnShip; }, 3));
    const float before = height();
    play.Run(8);
    EXPECT_TRUE(lander->PlayerIsOnShip);
    EXPECT_NEAR(height(), before, 1);
}

// He digs away the ground on which it stands: it stays there, on its jets, however often he looks into it.
TEST(Lander, BurnsOnceNothingIsBelowIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    const Vector3 place = lander.object->Position();
    Captain()->Get<Body>()->SetPosition(place.XY() + Vector2(-7, 1));
    play.Run(2);
    EXPECT_FALSE(lander.Hovers->Active());
    const GeneratorPlanety& planet = *Place_Manager::instance->generatorPlanety;
    for (float aside : {-2.5f, 0.0f, 2.5f}) planet.TmapContrZiemia->UsunKomorke(planet.Grid->WorldToCell(place + Vector3(aside, -3)), true);
    play.Run(1);
    EXPECT_TRUE(lander.Hovers->Active());
    EXPECT_NEAR(lander.object->Position().y, place.y, 0.5f);
    for (int times = 0; times < 3; ++times) {
        lander.OnOnEnterClicked();
        ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
        play.Run(1);
        lander.Wysiadaj();
        play.Run(2);
        EXPECT_FALSE(lander.PlayerIsOnShip);
    }
    EXPECT_NEAR(lander.object->Position().y, place.y, 0.5f);
}

// He lines up with the hole that he digs, which may bring him near it again.
TEST(Lander, LeavesWhoDigsBesideItAlone) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    lander.object->SetPosition(lander.object->Position() + Vector3(1.4f, 0));   // between two cells
    Captain()->Get<Body>()->SetPosition(Captain()->Position().XY() + Vector2(1.4f + 2.6f, 0));
    play.Run(1);
    Device hands(With::Keys);
    hands.Steer({0, -1});
    Input::MouseChanged(MouseButton::Left, true);
    const float top = Captain()->Position().y;
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < top - 4; }, 4));
    EXPECT_FALSE(lander.PlayerIsOnShip);
}

// On a calm planet, so far aside of the lander, which would take him in again.
static bool BeginBesideTheLander(Play& play, float aside = 5) {
    if (!BeginOnACalmPlanet(play)) return false;
    const Ref<Statek> lander = MyFunction::Shared()->StatekPlayer->Get<Statek>();
    Captain()->Get<Body>()->SetPosition(lander->object->Position().XY() + Vector2(aside, 0.5f));
    if (!play.RunUntil([&] { return lander->MozeAutoWchodzic; }, 3)) return false;
    play.Run(0.1f);
    return true;
}

// By itself it leaves whoever stays there alone. Its button takes him in at once: in a fight, in his pit below it or beside it, or as he leaps out.
TEST(Lander, TakesInWhoPressesItsButton) {
    enum Does { Stands, Hides, Shoots, Digs, LeapsOut };
    for (const auto& [with, does] : {std::pair(With::Keys, Stands), {With::Keys, Hides}, {With::Keys, LeapsOut}, {With::Mouse, Digs}, {With::Gamepad, Shoots}, {With::Finger, Shoots}}) {
        SCOPED_TRACE(testing::Message() << "device " << static_cast<int>(with) << ", does " << does);
        const bool phone = with == With::Finger;
        Play play("", phone ? FlatPhone() : Engine::Options());
        if (phone) LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        std::optional<InAFight> fight;
        if (does == Shoots) fight.emplace();
        Device hands(with);
        if (does == Shoots && !phone) hands.Fire(true, {}, {1, 0.5f});
        if (does == Digs) hands.Fire(true, Camera::Main()->WorldToScreen(Captain()->Position() - Vector3(0, 3)).XY());
        if (does == Hides) {
            TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
            const Vector2 pit = earth.tilemap->CellCenter(earth.tilemap->WorldToCell(lander.object->Position() - Vector3(0, 3))).XY();
            earth.UsunKomorke(earth.tilemap->WorldToCell(Vector3(pit)), true);
            lander.object->Get<Body>()->SetPosition({pit.x + 4.3f, lander.object->Position().y});
            Captain()->Get<Body>()->SetPosition(pit);
            play.Run(0.5f);
        }
        if (does == LeapsOut) {
            hands.Strike(Key::E);
            ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
            hands.Strike(Key::E);   // once more, to be sure
            play.Run(1);
            ASSERT_TRUE(lander.SitsInside());
            hands.Strike(Key::E);
            ASSERT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 3));
            play.Run(0.6f);
        } else {
            EXPECT_FALSE(play.RunUntil([&] { return lander.Wsiadam; }, does == Digs ? 1.5f : 6));
        }
        ASSERT_TRUE(lander.BtnEnter->Active());
        if (phone) hands.ClickOn(Camera::Main()->WorldToScreen(lander.BtnEnter->Position()).XY());
        else hands.Strike(Key::E);
        EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 1.2f));
    }
}

// A finger on the lander itself is on its button, as long as that is shown. A mouse shoots there.
TEST(Lander, ATapOnItIsItsButton) {
    for (const auto& [with, aside] : {std::pair(With::Finger, 1.5f), {With::Finger, 8.0f}, {With::Mouse, 1.5f}}) {
        SCOPED_TRACE(testing::Message() << "device " << static_cast<int>(with) << ", stands " << aside << " aside");
        const bool opens = with == With::Finger && aside < 7;
        Play play("", with == With::Finger ? FlatPhone() : Engine::Options());
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() + Vector2(aside, 0.5f));
        play.Run(1);
        Device hands(with);
        const auto tapOnIt = [&] {
            const Vector2 at = Camera::Main()->WorldToScreen(lander.object->Position()).XY();
            hands.Touch(true, at);
            play.Run(0.1f);
            hands.Touch(false, at);
        };
        tapOnIt();
        EXPECT_EQ(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 0.8f), opens);
        if (!opens) continue;
        play.Run(1);
        hands.Steer({0, 1});
        play.Run(0.3f);
        hands.Steer({0, -1});
        play.Run(0.25f);
        tapOnIt();
        EXPECT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 0.5f)) << "the view moved below his finger";
    }
}

// He has come back, and his thumb is on its way to the button when the ring takes its place.
TEST(Lander, ATapOnTheRingNeedsNoPatience) {
    for (const bool onRing : {true, false}) {
        SCOPED_TRACE(onRing);
        Play play("", UprightPhone());
        LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginBesideTheLander(play));
        const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() + Vector2(1.9f, 0));
        ASSERT_TRUE(play.RunUntil([&] { return !lander.BtnEnter->Active(); }, 1));
        play.Run(0.1f);
        const Ref<Object> ring = InteractionController::instance->CirclePrelObj->object;
        Device::TapOn(onRing ? Device::PlaceOf(*ring) : Camera::Main()->WorldToScreen(lander.object->Position()).XY());
        EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 0.5f));
    }
}

// He stands beside it, and its key builds what a shop shows him.
TEST(Lander, StaysShutBehindAWindow) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    ASSERT_TRUE(lander.BtnEnter->Active());
    Standstill window;
    window.Begin(0.005f);
    play.Press(Key::E);
    window.End();
    play.Run(0.5f);
    EXPECT_FALSE(lander.Wsiadam || lander.PlayerIsOnShip);
}

// He has only got out for it, and it lay right below. Air runs down.
TEST(Lander, TakesInAtOnceWhoHasDugHisLastOreBesideIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    EXPECT_FALSE(play.RunUntil([&] { return lander.Wsiadam; }, 4));
    lander.HasDoneEnough = true;
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 1.8f));
}

// His ore is dug, he is told to come back, and on his way he has picked up a sleeper.
TEST(Lander, TakesInAtOnceWhoBringsASleeperOnceHisOreIsDug) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    play.Run(3);
    for (int i = 0; i < 6; ++i) MenagerMagazynuStatku::instance->Dodanie(Zasoby::Ruda);
    ASSERT_TRUE(play.RunUntil([&] { return lander.HasDoneEnough; }, 15));
    const Ref<Object> capsule = MeetTheSleeper();
    ASSERT_TRUE(play.RunUntil([&] { return capsule->layer == OnLayer::TowLine; }, 5));
    Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() + Vector2(0.3f, 3));
    EXPECT_TRUE(play.RunUntil([&] { return lander.Wsiadam; }, 5));
}

// Steered up he would fly it straight through the gate, and the planet would be lost.
TEST(Lander, TakesInWhoStandsInItsDoorNotWhoFliesUpThroughIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() + Vector2(4, 1));
    ASSERT_TRUE(play.RunUntil([&] { return lander.MozeAutoWchodzic; }, 3));
    Device hands(With::Keys);
    hands.Steer({0, 1});
    Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() - Vector2(0, 0.8f));
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y > lander.object->Position().y + 5; }, 4));
    EXPECT_FALSE(lander.PlayerIsOnShip);
    hands.Steer({});
    const auto lit = [] { return Assets::Find<Material>("Materials/Ground")->values.GetColor("_Lamp").b; };   // where his lamp shines
    EXPECT_GT(lit(), 0);
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 9));
    EXPECT_EQ(lit(), 0);
}

// Whoever passes goes on, on foot as well; whoever stops there or turns round for it is aboard when the ring has run out.
TEST(Lander, TakesInWhoMeansItAndNobodyElse) {
    Play play;
    ASSERT_TRUE(BeginBesideTheLander(play, 4));
    FindObject("LandedPod(Clone)")->SetActive(false);   // whoever brings a sleeper may only have come for that
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    const Vector2 door = lander.object->Position().XY();
    play.Run(1);
    Device hands(With::Keys);
    hands.Steer({-1, 0});
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().x < door.x - 3; }, 4));
    EXPECT_FALSE(lander.PlayerIsOnShip || lander.Wsiadam);
    hands.Steer({1, 0});
    play.RunUntil([&] { return Captain()->Position().x > door.x - 0.8f; }, 4);
    hands.Steer({});
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 2.5f));
    lander.Wysiadaj();
    ASSERT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 3));
    play.Run(3);
    EXPECT_FALSE(lander.PlayerIsOnShip) << "who has stepped out may stay there";
}

// Under a ledge, say, or in a shaft that he leaves slowly. Who lets go there stays.
TEST(Lander, LeavesWhoSteersUpOverItAlone) {
    Play play;
    ASSERT_TRUE(BeginBesideTheLander(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    const Vector2 door = lander.object->Position().XY();
    Device hands(With::Keys);
    const auto hangsThere = [&] {
        return play.RunUntil([&] {
            Captain()->Get<Body>()->SetPosition(door + Vector2(0.6f, 2));
            return lander.Wsiadam;
        }, 2.5f);
    };
    hands.Steer({0, 1});
    EXPECT_FALSE(hangsThere());
    hands.Steer({});
    EXPECT_TRUE(hangsThere());
}

TEST(Lander, TakesInTheNextOneWhenHeFallsOnHisWay) {
    Landed play;
    play.captain->SetPosition({-5, 1.2f, 0});
    play.lander->OnOnEnterClicked();
    play.Run(0.1f);
    ASSERT_TRUE(play.lander->Wsiadam);
    Destroy(play.captain);
    play.Run(1);
    EXPECT_FALSE(play.lander->PlayerIsOnShip);
    play.board->Player = Object::Create("Revived");
    play.lander->OnOnEnterClicked();
    EXPECT_TRUE(play.RunUntil([&] { return play.lander->PlayerIsOnShip; }, 2));
}

// The air may be running out.
TEST(Lander, TakesInWhoStaysAnywhereAtIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Device hands(With::Gamepad);
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    const Vector2 place = lander.object->Position().XY();
    auto comeTo = [&](Vector2 off) {
        Captain()->Get<Body>()->SetPosition(place + Vector2(5, 0.5f));
        play.Run(1);
        Captain()->Get<Body>()->SetPosition(place + off);
    };
    for (Vector2 off : {Vector2(-1.9f, 0.9f), Vector2(1.9f, -0.7f), Vector2(2.7f, -0.7f), Vector2(0, 2.2f)}) {
        comeTo(off);
        EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 4)) << off.x << ", " << off.y;
        play.Run(1);
        lander.Wysiadaj();
        ASSERT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 3));
        play.Run(2);
    }
}

// He brings it, and may want to fetch more.
TEST(Lander, LeavesWhoBringsSomethingAlone) {
    Play play;
    ASSERT_TRUE(BeginBesideTheLander(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    const Vector2 place = lander.object->Position().XY();
    play.Run(1);
    ZasobyEmiter::instance->SpamujZasony(Vector3(place + Vector2(3, 1)), Zasoby::Gems, lander.object, SposobPrzenoszenia::Niewidoczny, 3, 0.1f, false, {0, 1}, [](int) {});
    Captain()->Get<Body>()->SetPosition(place + Vector2(1.9f, 0));
    EXPECT_FALSE(play.RunUntil([&] { return lander.Wsiadam; }, 5));
    Captain()->Get<Body>()->SetPosition(place + Vector2(5, 0.5f));
    play.Run(0.5f);
    Captain()->Get<Body>()->SetPosition(place + Vector2(1.9f, 0));
    play.Run(0.5f);
    play.Picture("lander-ring");
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 2));
}

// He may fly a little past its middle, or be pushed. He holds on to it over the hole that he dug.
TEST(Lander, TakesInWhoStopsAtIt) {
    for (const std::string does : {"waits", "flies a little past its middle", "is pushed"}) {
        SCOPED_TRACE(does);
        Play play;
        ASSERT_TRUE(BeginBesideTheLander(play));
        const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        const Vector2 place = lander.object->Position().XY();
        play.Run(1);
        TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
        for (const Vector2 hole : {Vector2(0, 3), Vector2(3, 3), Vector2(0, 6), Vector2(3, 6)}) earth.UsunKomorke(earth.tilemap->WorldToCell(Vector3(place + Vector2(hole.x, -hole.y))), true);
        Device hands(With::Gamepad);
        Captain()->Get<Body>()->SetPosition(place + Vector2(1.9f, 0));
        if (does == "flies a little past its middle") {
            hands.Steer({-1, 0});
            play.RunUntil([&] { return Captain()->Position().x < place.x - 0.5f; }, 2);
            hands.Steer({});
        }
        if (does == "is pushed") {
            play.Run(0.8f);
            Captain()->Get<Body>()->SetPosition(place + Vector2(0, 2.2f));
        }
        EXPECT_TRUE(play.RunUntil([&] { return lander.Wsiadam; }, 1.7f));
    }
}

// He stands beside it with somebody before him, or tries his gun. Only then it takes him in once he lets go.
TEST(Lander, LeavesHimOutWhileHeFights) {
    for (const auto& [with, fights] : {std::pair(With::Mouse, true), {With::Gamepad, true}, {With::Gamepad, false}}) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(with) << ", fights " << fights);
        Play play;
        ASSERT_TRUE(BeginBesideTheLander(play));
        const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        const Vector3 place = lander.object->Position(), there = place + Vector3(6, 1.5f);
        const Ref<Object> enemy = Copy(Templates::Find("Enemies/Target"), there);
        enemy->Get<Life>()->LifeT = enemy->Get<Life>()->LifeMax = 10000;
        enemy->SetActive(fights);
        play.Run(1);
        Device hands(with);
        Captain()->Get<Body>()->SetPosition(place.XY() + Vector2(1.9f, 0));
        EXPECT_FALSE(play.RunUntil([&] {
            hands.Fire(true, Camera::Main()->WorldToScreen(there).XY(), {1, 0.3f});
            return lander.Wsiadam;
        }, 10));
        hands.Fire(false);
        EXPECT_EQ(play.RunUntil([&] { return lander.Wsiadam; }, 2), !fights);
    }
}

// He has dug with the stick, and still points down as he comes back. His found gun spares the ground; in a fight he means to stay.
TEST(Lander, TakesInWhoStillPointsAtTheGround) {
    for (const bool fights : {false, true}) {
        SCOPED_TRACE(fights);
        Play play;
        ASSERT_TRUE(BeginBesideTheLander(play));
        const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        const Vector2 place = lander.object->Position().XY();
        Captain()->Get<PlayerWeapon>()->ZebralemBron(Assets::Find<WeaponObject>("Weapons/Rifle"), 20);
        play.Run(0.5f);
        TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
        for (const float deep : {3.0f, 6.0f}) earth.UsunKomorke(earth.tilemap->WorldToCell(Vector3(place - Vector2(0, deep))), true);
        Device hands(With::Gamepad);
        hands.Fire(true, {}, {0, -1});
        Captain()->Get<Body>()->SetPosition(place + Vector2(0, 0.5f));
        std::optional<InAFight> fight;
        if (fights) fight.emplace();
        EXPECT_EQ(play.RunUntil([&] { return lander.Wsiadam; }, 3), !fights);
    }
}

// He doesn't let go of the stick before he is in, and sees only a little later that he has flown past it.
TEST(Lander, TakesInWhoHoldsTheStickAtIt) {
    for (const bool phone : {false, true}) {
        SCOPED_TRACE(phone);
        Play play("", phone ? UprightPhone() : Engine::Options());
        if (phone) LegalConsentService::AcceptCurrentTerms();
        ASSERT_TRUE(BeginBesideTheLander(play, 7));
        const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        Device hands(phone ? With::Finger : With::Gamepad);
        constexpr float Notices = 0.25f;   // s
        float way = -1, past = 0;
        EXPECT_TRUE(play.RunUntil([&] {
            past = (Captain()->Position().x - lander.object->Position().x) * way > 0 ? past + 1 / 60.0f : 0;
            if (past > Notices) way = -way, past = 0;
            hands.Steer({way, 0});
            return lander.Wsiadam;
        }, 5));
    }
}

// Nothing would tell him that he has to step back to it.
TEST(Lander, TakesInWhoSteppedAsideAndStaysAtItsSide) {
    Play play;
    ASSERT_TRUE(BeginBesideTheLander(play));
    const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    const Vector2 place = lander.object->Position().XY();
    Captain()->Get<Body>()->SetPosition(place + Vector2(1.4f, -0.7f));
    Device hands(With::Gamepad);
    hands.Steer({1, 0});
    play.Run(0.1f);
    hands.Steer({});
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 2)) << Distance(Captain()->Position().XY(), place);
}

// He leans against the ground, but digs nothing.
TEST(Lander, TakesInWhoHoldsDownBesideIt) {
    Play play;
    ASSERT_TRUE(BeginBesideTheLander(play));
    const Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    Captain()->Get<Body>()->SetPosition(lander.object->Position().XY() + Vector2(1.6f, 0));
    Device(With::Keys).Steer({0, -1});
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
}

// He has dug the ground away below it. Held down he goes past it into his shaft, the more so when he has just got out; let go
// beside it he holds on to it, and doesn't fall past.
TEST(Lander, LetsHimPassIntoTheShaftBelow) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    const Vector3 place = lander.object->Position();
    TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    for (float deep : {3.0f, 6.0f, 9.0f, 12.0f}) earth.UsunKomorke(earth.tilemap->WorldToCell(place - Vector3(0, deep)), true);
    Device hands(With::Keys);
    for (bool justOut : {false, true}) {
        SCOPED_TRACE(justOut);
        hands.Steer({0, -1});
        EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < place.y - 5; }, 4));
        EXPECT_FALSE(lander.PlayerIsOnShip || lander.Wsiadam);
        hands.Steer({});
        play.Run(0.5f);
        Captain()->Get<Body>()->SetPosition(place.XY() + Vector2(0.2f, 4));
        hands.Steer({0, -1});
        play.RunUntil([&] { return Captain()->Position().y < place.y + 1; }, 2);
        hands.Steer({});
        play.Run(0.6f);
        play.Picture("lander-over-a-shaft");
        ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 2));
        play.Run(1);
        lander.Wysiadaj();
        ASSERT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 3));
        play.Run(0.3f);
    }
    Captain()->Get<Body>()->SetPosition(place.XY() + Vector2(5, 7));
    play.Run(1);
    Captain()->Get<Body>()->SetPosition(place.XY() + Vector2(0.6f, 7));
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3.5f)) << "he drops onto it, and through it";
}

// On a planet only some things can be clicked at.
TEST(Lander, ItsButtonLetsHimOut) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    play.Run(2);
    lander.OnOnEnterClicked();
    play.Run(2);
    ASSERT_TRUE(lander.PlayerIsOnShip);
    play.Click(Camera::Main()->WorldToScreen(lander.BtnExit->Position()).XY());
    EXPECT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 3));
    // Up from a shaft that he dug straight down, he gets in again.
    play.Run(2);
    ASSERT_FALSE(lander.PlayerIsOnShip);
    for (int i = 0; i < 30; ++i) {
        Captain()->SetPosition(lander.object->Position() - Vector3(0, 5));
        play.Frame();
    }
    Captain()->SetPosition(lander.object->Position());
    EXPECT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
}

// Whoever fetched him from the last place froze him there. He would sit in his lander, and shoot at nobody.
TEST(Lander, LetsHimOutWhateverHeldHimBefore) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    GameMenager::instance->StopSterowanieZajaca();
    ASSERT_TRUE(GoToAPlanet(play));
    play.Find("Planet enemies")->SetActive(false);
    ASSERT_TRUE(StepOut(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    lander.OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
    play.Run(1);
    play.Press(Key::E);
    EXPECT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 2));
}

// The screen's joystick lies over the lower part of an upright phone, and round his way out.
TEST(Lander, AThumbLetsHimOutThroughTheJoystick) {
    Play play("", UprightPhone());
    LegalConsentService::AcceptCurrentTerms();
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::VirtualJoystickV2);
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    play.Run(2);
    lander.OnOnEnterClicked();
    play.Run(2);
    ASSERT_TRUE(lander.PlayerIsOnShip);
    const Ref<CameraRig> rig = MyFunction::Shared()->CameraRig();
    rig->SetEnabled(false);
    rig->object->SetPosition(rig->object->Position() + Vector3(4, 9));
    play.Run(0.1f);
    const Vector2 button = Camera::Main()->WorldToScreen(lander.BtnExit->Position()).XY();
    const Vector2 otherThumb = button - Vector2(100, 0);
    ASSERT_TRUE(EventSystem::ElementAt(otherThumb)->Get<TouchJoystick>());
    EXPECT_FALSE(EventSystem::ElementAt(button)) << "there it doesn't come to his thumb";
    Input::TouchBegan(1, otherThumb);   // and stays there
    play.Frame();
    play.Tap(button);
    EXPECT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 3));
}

// Nobody could see him there, and he couldn't come down.
TEST(Lander, LetsNobodyOutOverTheSky) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    lander.OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
    play.Run(1);
    const float sky = BoundryControll::Sky();
    lander.object->Get<Body>()->SetPosition({lander.object->Position().x + 12, sky + 8});
    play.Run(0.1f);
    lander.Wysiadaj();
    play.Run(1.5f);
    EXPECT_LT(Captain()->Position().y, sky);
    play.Hold(Key::S);
    EXPECT_TRUE(play.RunUntil([&] { return Captain()->Position().y < sky - 8; }, 3));
}

// It stands on the rims of the shaft that he dug. He presses its button, or holds down.
TEST(Lander, LetsHimOutOverAShaft) {
    for (const Key key : {Key::E, Key::S}) {
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
        const Cell below = earth.tilemap->WorldToCell(lander.object->Position() - Vector3(0, 3));
        lander.object->Get<Body>()->SetPosition({earth.tilemap->CellCenter(below).x, lander.object->Position().y});
        for (int deep = 0; deep < 4; ++deep) earth.UsunKomorke({below.x, below.y - deep}, true);
        lander.OnOnEnterClicked();
        ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
        play.Run(1);
        ASSERT_TRUE(lander.BtnExit->Active());
        play.Hold(key);
        EXPECT_TRUE(play.RunUntil([&] { return !lander.PlayerIsOnShip; }, 2));
    }
}

// The gate hangs right above him: whoever only flies up from the ground, and then steers on, is still on the planet.
// Who only corrects to the left and right in it wants to leave, and so does he whose thumb pushes up a little askew.
TEST(Lander, LeavesWithWhoStaysInTheGate) {
    enum { GoesOnUp, GoesUpAskew, SteersOn, Corrects };
    for (const int then : {GoesOnUp, GoesUpAskew, SteersOn, Corrects}) {
        SCOPED_TRACE(then);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
        play.Run(1.5f);   // until it is a way out
        lander.OnOnEnterClicked();
        ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
        play.Run(1);
        Device hands(then == GoesUpAskew ? With::Gamepad : With::Keys);
        hands.Steer({then == GoesUpAskew ? 0.4f : 0, 1});
        play.Run(0.9f);
        EXPECT_FALSE(MojaPlaneta::instance->JuzOdlecialem);
        for (int tenth = 0; tenth < 20; ++tenth) {
            if (then >= SteersOn) hands.Steer({then == Corrects && tenth % 2 ? 1.0f : -1.0f, 0});
            play.Run(0.1f);
        }
        EXPECT_EQ(MojaPlaneta::instance->JuzOdlecialem, then != SteersOn);
    }
}

// A finger lifts between two strokes. The gate doesn't catch him again meanwhile.
TEST(Lander, StaysWithWhoDrawsItOutOfTheGate) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    ControlSystemManager::Instance->SwitchSterowanieInternal(ControlType::ScreenRelativeDrag);
    play.Run(1.5f);
    lander.OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
    play.Run(1);
    const Ref<Collider>& gate = MojaPlaneta::instance->EnterExitFromPlanetSkr->Kol;
    play.Drag({640, 300}, {640, 500}, 0.2f);
    ASSERT_TRUE(play.RunUntil([&] { return gate->Touches(*lander.object->Get<Collider>()); }, 1));
    play.Run(0.3f);
    for (int strokes = 0; strokes < 4; ++strokes) {
        play.Drag({640, 300}, {760, 400}, 0.3f);
        play.Run(0.15f);
    }
    EXPECT_FALSE(MojaPlaneta::instance->JuzOdlecialem);
}

// At full speed he is through it before he has seen that he was there.
TEST(Lander, LeavesWithWhoFliesIntoTheGateFast) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Statek& lander = *MyFunction::Shared()->StatekPlayer->Get<Statek>();
    play.Run(1.5f);
    lander.OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander.PlayerIsOnShip; }, 3));
    play.Run(1);
    const Vector2 gate = MojaPlaneta::instance->EnterExitFromPlanetSkr->object->Position().XY();
    lander.object->Get<Body>()->SetPosition(gate - Vector2(18, 0));
    Device hands(With::Keys);
    hands.Steer({1, 0});
    ASSERT_TRUE(play.RunUntil([&] { return lander.object->Position().x > gate.x - 4; }, 3));
    play.Run(0.4f);
    hands.Steer({});
    EXPECT_TRUE(play.RunUntil([] { return MojaPlaneta::instance->JuzOdlecialem; }, 4));
}

// Left beside the planet, it waits there: he would never get home.
TEST(Lander, DoesNotFallIntoSpace) {
    Landed play;
    play.Run(1);
    play.lander->object->Get<Body>()->SetPosition({500, 20});
    play.Run(10);
    EXPECT_NEAR(play.lander->object->Position().y, 20, 2);
    play.lander->object->Get<Body>()->SetPosition({0, 9});
    play.Run(5);
    EXPECT_LT(play.lander->object->Position().y, 3) << "above ground it comes down";
}

TEST(Lander, StaysInTheView) {
    Landed play;
    Ref<CameraBoundaries> view = play.rig->object->Add<CameraBoundaries>();
    view->useTop = true;
    view->top = 14;
    play.captain->SetPosition({-1, 1.2f, 0});
    play.Run(1);
    ASSERT_TRUE(play.lander->PlayerIsOnShip);
    play.Hold(Key::W);
    play.Run(5);
    EXPECT_GT(play.lander->object->Position().y, 9);
    EXPECT_LT(play.lander->object->Position().y, 14);
}

TEST(Lander, SettlesWhereItWasLedWhenASceneSwitchesItsSteeringOff) {
    Landed play;
    Ref<UseTargetJointToMove> steering = play.lander->object->Get<UseTargetJointToMove>();
    steering->TargetJoint2D->target = {6, 9};
    steering->Sterowanie(true);
    play.Run(3);
    EXPECT_LT(play.lander->object->Position().y, 3);
    play.Run(5);
    EXPECT_LT(Distance(play.lander->object->Position().XY(), Vector2(6, 9)), 1);
}

TEST(Lander, BoardsByItselfWhenTheCaptainIsCalledAndSeen) {
    Landed play;
    Ref<Object> wall = Object::Create("Wall");
    wall->layer = 19;
    wall->SetPosition({-2.6f, 3, 0});
    wall->Add<BoxCollider>()->SetSize({0.2f, 6});
    play.captain->SetPosition({-4, 1.2f, 0});
    Actions::GoToTheShip.Raise();
    play.Run(1);
    EXPECT_FALSE(play.lander->PlayerIsOnShip);
    Destroy(wall);
    play.Run(1.5f);
    EXPECT_TRUE(play.lander->PlayerIsOnShip);
}

TEST(Lander, CollectsTheCaptainAndWhoFoughtBesideHim) {
    Landed play;
    Ref<MiniStatek_Obsluga> service = Object::Create("Service")->Add<MiniStatek_Obsluga>();
    service->MyFunctionSkr = play.board;
    Ref<Object> friendOfHis = Object::Create("Friend");
    friendOfHis->SetPosition({-20, 2, 0});
    service->PomocnicyZesp = {friendOfHis};
    play.captain->SetPosition({-18, 1.2f, 0});
    std::string steps;
    service->ZbierzGracza(nullptr, play.captain, [&] { steps += "never"; });
    play.Run(1);
    service->ZbierzGracza(play.lander->object, play.captain, [&] { steps += " aboard"; }, [&] { steps += "reached"; });
    play.Run(0.25f);
    EXPECT_GT(play.lander->object->Position().x, 1);   // it swings away first
    ASSERT_TRUE(play.RunUntil([&] { return steps == "reached aboard"; }));
    EXPECT_TRUE(play.lander->PlayerIsOnShip);
    EXPECT_FALSE(friendOfHis->Active());
    EXPECT_LT(play.lander->object->Position().x, -14);
}

// On a planet the crew flies beside the captain, and is back aboard when he is.
TEST(Lander, BringsTheCrewAlong) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    const std::vector<Ref<Object>>& crew = MiniStatek_Obsluga::instance->PomocnicyZesp;
    size_t members = DataCr::instance->InstDataKlas->DictMyZaloganci.size();
    ASSERT_EQ(crew.size(), members);
    ASSERT_GT(members, 0u);
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    captain->SetPosition(captain->Position() + Vector3(14, 6, 0));
    auto within = [&](float units) { return std::all_of(crew.begin(), crew.end(), [&](const Ref<Object>& one) { return Distance(one->Position(), captain->Position()) < units; }); };
    EXPECT_TRUE(play.RunUntil([&] { return within(10); }, 15));   // one may stand on a ledge beside him
    play.Picture("crew-on-a-trip");
    play.Hold(Key::D);
    play.Run(8);
    play.Release(Key::D);
    EXPECT_TRUE(play.RunUntil([&] { return within(10); }, 5)) << "they catch up with him";
    std::vector<Ref<Object>> came = crew;
    GameMenager::instance->GotToMyShipPoWalce();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    play.Run(0.5f);
    EXPECT_TRUE(std::none_of(came.begin(), came.end(), [](const Ref<Object>& one) { return one.Alive(); }));
    EXPECT_TRUE(ZalogaManager::instance->Zespamowani.empty()) << "they are still in the lander";
    ASSERT_TRUE(play.RunUntil([] { return Hangar::instance->Wyladowal; }, 15));
    play.Picture("crew-home");
    play.Run(0.5f);
    EXPECT_EQ(ZalogaManager::instance->Zespamowani.size(), members);
}

// Nobody is left behind: who boards by himself takes them along, and they come out with him.
TEST(Lander, TheCrewBoardsWithHim) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const std::vector<Ref<Object>>& crew = MiniStatek_Obsluga::instance->PomocnicyZesp;
    const Ref<Statek> lander = MyFunction::Shared()->StatekPlayer->Get<Statek>();
    const auto outside = [&] { return std::ranges::count_if(crew, [](const Ref<Object>& one) { return one->Active(); }); };
    const auto all = outside();
    ASSERT_GT(all, 0);
    lander->OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander->PlayerIsOnShip; }, 3));
    play.Run(0.2f);
    play.Picture("crew-boards");
    play.Run(0.8f);
    EXPECT_EQ(outside(), 0);
    lander->OnOnExitClicked();
    play.Run(3);
    EXPECT_EQ(outside(), all);
    for (const Ref<Object>& one : crew) EXPECT_GT(Distance(one->Position(), lander->object->Position()), 1) << "he is stuck there";
}

// The lander may stand higher than all ground.
TEST(Lander, TheCrewFollowsHimAsHighAsHeFlies) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MojaPlaneta& place = *MojaPlaneta::instance;
    place.CamTopBoundry += 30;   // world units
    place.UpdateNumericBoundsOnCamera();
    const Vector2 high(Captain()->Position().x, place.CamTopBoundry - 8);
    EXPECT_TRUE(play.RunUntil([&] {
        Captain()->Get<Body>()->SetPosition(high);
        return std::ranges::all_of(MiniStatek_Obsluga::instance->PomocnicyZesp, [&](const Ref<Object>& one) { return Distance(one->Position().XY(), high) < 10; });
    }, 25));
}

// While he stays where he is, they fly about him, each to one place after the other.
TEST(Lander, TheCrewFliesAboutHimOnATrip) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(3);
    const std::vector<Ref<Object>>& crew = MiniStatek_Obsluga::instance->PomocnicyZesp;
    std::vector<std::set<std::pair<int, int>>> been(crew.size());   // places three units wide, from him
    constexpr float Often = 0.5f;   // s
    for (int look = 0; look < 60; ++look) {
        play.Run(Often);
        for (size_t i = 0; i < crew.size(); ++i) {
            const Vector2 off = crew[i]->Position().XY() - Captain()->Position().XY();
            EXPECT_LT(off.Length(), 12);
            been[i].emplace(RoundToInt(off.x / 3), RoundToInt(off.y / 3));
        }
    }
    for (const auto& places : been) EXPECT_GT(places.size(), 3u);
}

// He flies to and fro among them, and nobody is inside another for more than a moment.
TEST(Lander, TheCrewKeepsApartOnATrip) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    std::vector<Ref<Object>> people = MiniStatek_Obsluga::instance->PomocnicyZesp;
    ASSERT_GE(people.size(), 2u);
    people.push_back(MyFunction::Shared()->Player);
    people.back()->Get<Body>()->SetPosition(people.back()->Position().XY() + Vector2(9, 9));
    play.Run(3);
    constexpr float Body = 1.6f;   // world units
    constexpr float Elbows = 2.8f;
    int pairs = 0, inside = 0, atHisElbows = 0;
    for (int look = 0; look < 200; ++look) {   // 20 s
        const Key way = look / 20 % 2 ? Key::A : Key::D;
        if (look % 20 == 0) play.Hold(way), play.Hold(Key::W);
        if (look % 20 == 6) play.Release(Key::W);
        if (look % 20 == 11) play.Release(way);
        play.Run(0.1f);
        for (size_t a = 0; a < people.size(); ++a) {
            for (size_t b = 0; b < a; ++b, ++pairs) inside += Distance(people[a]->Position().XY(), people[b]->Position().XY()) < Body;
            atHisElbows += a + 1 < people.size() && Distance(people[a]->Position().XY(), Captain()->Position().XY()) < Elbows;
        }
    }
    EXPECT_LT(inside, pairs / 100);
    EXPECT_LT(atHisElbows, pairs / 30) << "he is found at once";
}

// Below it he sees it under the counters, at their left; far below he is in the middle again. Nothing jerks on the way.
TEST(Lander, StaysInSightOfWhoDigsBelowIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Vector2 lander = MyFunction::Shared()->StatekPlayer->Position().XY();
    const Ref<CameraRig> rig = MyFunction::Shared()->CameraRig();
    for (const Ref<Collider>& shape : captain->GetAllBelow<Collider>()) shape->SetEnabled(false);   // he sinks through the ground
    const auto sink = [&](float from, float to) {   // world units, one a second; the view's fastest move
        float fastest = 0;
        for (float depth = from; depth < to; depth += 1 / 60.0f) {
            const float before = rig->object->Position().y;
            captain->Get<Body>()->SetVelocity({});
            captain->Get<Body>()->SetPosition(lander + Vector2(5, -depth));
            play.Run(1 / 60.0f);
            if (depth > 1) fastest = std::max(fastest, std::fabs(rig->object->Position().y - before) * 60);
        }
        return fastest;
    };
    EXPECT_LT(sink(0, 5.5f), 3);
    const float top = rig->object->Position().y + rig->ScreenSize().y / 2;
    EXPECT_GT(top - lander.y, 0.24f * rig->ScreenSize().y);
    EXPECT_LT(sink(5.5f, 16), 4);
    EXPECT_NEAR(rig->object->Position().y - captain->Position().y, 1, 0.4f);
}

// He sits down in it again, looks about from higher up, and steps out: the view is what it was.
TEST(Lander, GivesTheViewBackEachTimeHeStepsOut) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    play.Run(2);
    const Ref<CameraRig> rig = MyFunction::Shared()->CameraRig();
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<Statek> lander = MojaPlaneta::instance->ZespamowanyStatek->Get<Statek>();
    const float before = rig->HalfHeight();
    captain->SetPosition(lander->object->Position() + Vector3(0, 3, 0));
    lander->OnOnEnterClicked();
    ASSERT_TRUE(play.RunUntil([&] { return lander->PlayerIsOnShip; }, 3));
    play.Run(1.5f);
    lander->Wysiadaj();
    ASSERT_TRUE(play.RunUntil([&] { return !lander->PlayerIsOnShip; }, 3));
    play.Run(3);
    EXPECT_NEAR(rig->HalfHeight(), before, 1.5f);
}

TEST(Lander, CanBePushedBySwipes) {
    Play play;
    Ref<Object> ship = Object::Create("Ship");
    Ref<Body> body = ship->Add<Body>();
    body->gravityScale = 0;
    ship->Add<StatekMover>();
    play.Drag({300, 300}, {700, 300}, 0.4f);
    EXPECT_GT(body->Velocity().x, 0.5f);
    EXPECT_NEAR(body->Velocity().y, 0, 0.1f);
}

// Something may call it as he steps out, just before the crew does.
TEST(Lander, FetchesWhoHasJustSteppedOut) {
    Play play;
    ASSERT_TRUE(BeginAboard(play) && GoToAPlanet(play));
    CalmThePlanet(play);
    ASSERT_TRUE(play.RunUntil([] { return MojaPlaneta::instance->WyszedlPierwszyRazZEStatku; }, 10));
    MojaPlaneta::instance->OnShipIsFullEvent();
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("Perk_UI"); }, 15));
}

// Its run-up to whoever is above it, and then to the gate, leads away from them, but not into the ground.
TEST(Lander, FetchesHimWithoutDivingIntoTheGround) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> lander = MyFunction::Shared()->StatekPlayer;
    Captain()->Get<Body>()->SetPosition(lander->Position().XY() + Vector2(0.5f, 5));
    play.Run(0.1f);
    const float stood = lander->Position().y;
    float lowest = stood;
    MojaPlaneta::instance->OnShipIsFullEvent();
    play.RunUntil([&] {
        if (lander) lowest = std::min(lowest, lander->Position().y);
        return !lander;
    }, 3);
    EXPECT_GT(lowest, stood - 0.5f);
}
