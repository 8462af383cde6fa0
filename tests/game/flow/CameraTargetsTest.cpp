/*
 * Films a bare scene with one camera and a hero at the origin, and checks whom the camera rig
 * holds as targets while enemies, bosses, fingers and the ground come and go. The director chooses
 * the targets from the shared board, from raised Actions and from registered bosses. Starting to
 * track bosses or releasing one shows at once, but after an object has moved the tests let time
 * pass before they look.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/flow/camera/CameraControll.h"
#include "tests/support/Play.h"

namespace {

// Play is the base, so the game exists before board asks for the shared MyFunction. The
// constructor sets board and Player before its one frame, so the director's first update finds
// both.
struct Filmed : Play {
    Ref<MyFunction> board = MyFunction::Shared();
    Ref<CameraRig> rig;
    Ref<CameraControll> director;

    Filmed() {
        Ref<Object> view = Object::Create("Main Camera");
        view->tag = "MainCamera";
        view->Add<Camera>();
        rig = view->Add<CameraRig>();
        director = Object::Create("Director")->Add<CameraControll>();
        director->myFunction = board;
        board->Player = Someone("Hero", 0);
        Frame();
    }
    static Ref<Object> Someone(const char* name, float x) {
        Ref<Object> one = Object::Create(name);
        one->SetPosition({x, 0, 0});
        return one;
    }
};

}

TEST(CameraTargets, EnemiesComeIntoViewWhileTheyAreNear) {
    Filmed play;
    // The hero stands at 0, so these two lie on either side of the limit: 20 still counts as near,
    // 21 doesn't.
    Ref<Object> nearOne = play.Someone("Near", 20), farOne = play.Someone("Far", 21);
    play.board->EnemyList = {nearOne, farOne};
    play.Run(2.5f);
    EXPECT_FALSE(play.rig->HasTarget(nearOne));   // nobody asked for it yet
    Actions::WlaczSledzenieKamery.Raise();
    play.Run(1.2f);
    EXPECT_TRUE(play.rig->HasTarget(nearOne));
    EXPECT_FALSE(play.rig->HasTarget(farOne));
    nearOne->SetPosition({30, 0, 0});
    play.Run(2.5f);
    EXPECT_FALSE(play.rig->HasTarget(nearOne));
    // Near again, so that distance can't be the reason when the target is gone after the second
    // event.
    nearOne->SetPosition({5, 0, 0});
    play.Run(1.2f);
    Actions::WylaczSledzenieKamery.Raise();
    play.Run(0.3f);
    EXPECT_FALSE(play.rig->HasTarget(nearOne));
}

// Else it would draw the view away from whom he fights now.
TEST(CameraTargets, WhomHeLeftBehindIsNotKeptInViewOnceItIsOffTheList) {
    Filmed play;
    const Ref<Object> enemy = play.Someone("Sleeper", 5);
    play.board->EnemyList = {enemy};
    Actions::WlaczSledzenieKamery.Raise();
    play.Run(1.2f);
    EXPECT_TRUE(play.rig->HasTarget(enemy));
    // Off the list first and only then far away: the rig must let go of somebody the board no
    // longer names.
    play.board->EnemyList.clear();
    enemy->SetPosition({60, 0, 0});
    play.Run(2.5f);
    EXPECT_FALSE(play.rig->HasTarget(enemy));
}

TEST(CameraTargets, TheTwoNearestBossesAreShownAndHoldOn) {
    Filmed play;
    Ref<Object> owner = Object::Create("Fight");
    std::vector<Ref<Object>> bosses = {play.Someone("A", 30), play.Someone("B", 31.6f), play.Someone("C", 33.2f)};
    std::vector<CameraControll::Lease> leases;
    // Registering alone shows nobody. The shared owner ties the three to the fight that
    // BeginBossTracking starts, and the leases allow single ones to be released.
    for (const Ref<Object>& boss : bosses) leases.push_back(play.director->RegisterBossTarget(boss, owner));
    auto shown = [&] {
        std::string names;
        for (const Ref<Object>& boss : bosses) {
            if (play.rig->HasTarget(boss)) names += boss->name;
        }
        return names;
    };
    EXPECT_EQ(shown(), "");
    play.director->BeginBossTracking(owner);
    EXPECT_EQ(shown(), "AB");
    // B is now 0.2 farther than C, yet keeps its place: so small a lead must not make the view
    // jump between them.
    bosses[1]->SetPosition({33.4f, 0, 0});
    play.Run(0.6f);
    EXPECT_EQ(shown(), "AB");
    bosses[1]->SetPosition({60, 0, 0});
    play.Run(0.6f);
    EXPECT_EQ(shown(), "AC");
    bosses[0]->SetPosition({60, 0, 0});
    play.Run(0.6f);
    EXPECT_EQ(shown(), "AC");   // farther than a new one may be, but not gone
    // A stays alone, as B at 60 is too far to take the free place.
    play.director->ReleaseBossTarget(leases[2]);
    EXPECT_EQ(shown(), "A");

    // A and B are still registered, so three more make five, and a sixth gets no lease.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(play.director->RegisterBossTarget(play.Someone("More", 0), owner));
    EXPECT_FALSE(play.director->RegisterBossTarget(play.Someone("Too many", 0), owner));
}

// A thumb on the stick calms the view until it lifts; a second finger that taps, or a mouse that fires, changes nothing.
TEST(CameraTargets, FollowCalmlyUnderAFinger) {
    Filmed play;
    play.director->FallowSmothWhenTouch = 0.5f;
    // Read before any input, to prove later that lifting the finger restores exactly this value.
    const float brisk = play.rig->smoothnessX;
    play.Click({300, 300});
    play.Run(0.2f);
    EXPECT_FLOAT_EQ(play.rig->smoothnessX, brisk);
    Input::TouchBegan(1, {300, 300});
    play.Run(0.2f);
    EXPECT_FLOAT_EQ(play.rig->smoothnessX, 0.5f);
    // Finger 2 lifts while finger 1 still rests. If any lifted finger ended the calm, the old
    // value would be back here.
    play.Tap({900, 300}, 2);
    play.Run(0.2f);
    EXPECT_FLOAT_EQ(play.rig->smoothnessY, 0.5f);
    Input::TouchEnded(1, {300, 300});
    play.Run(0.2f);
    EXPECT_FLOAT_EQ(play.rig->smoothnessX, brisk);
}

TEST(CameraTargets, TheGroundBelowIsOneOfThem) {
    Filmed play;
    // Switched off while the component gets its fields, so that it is enabled with its board and
    // layer already set.
    play.board->Player->SetActive(false);
    Ref<PlayerGroundPoint> below = play.board->Player->Add<PlayerGroundPoint>();
    below->myFunction = play.board;
    below->GroundLayer = Layers::Mask({"22-Ziemia"});
    play.board->Player->SetActive(true);
    // Asked twice, the point must still be only one target.
    for (int i = 0; i < 2; ++i) below->DodajDOKamery();
    EXPECT_EQ(play.rig->targets.size(), 1u);
    play.Frame();
    EXPECT_FLOAT_EQ(below->GroundPoint->Position().y, -30) << "there is none";
    Ref<Object> ground = play.Someone("Ground", 0);
    ground->layer = Layers::Find("22-Ziemia");
    ground->SetPosition({0, -6, 0});
    ground->Add<BoxCollider>()->SetSize({10, 2});
    play.Run(0.1f);
    // The box is 2 high around -6, so its top lies at -6 + 1 = -5.
    EXPECT_NEAR(below->GroundPoint->Position().y, -5, 0.05f);
    play.board->Player->SetActive(false);
    EXPECT_TRUE(play.rig->targets.empty());
}

TEST(CameraTargets, TheCaptainHasHisGroundAndTheBossWithHimWhenItComesBack) {
    Filmed play;
    const Ref<Object> boss = play.Someone("Boss", 10), captain = play.board->Player, follower = play.Someone("Follower", 2);
    for (const Ref<Object>& one : {captain, follower}) one->Add<PlayerGroundPoint>()->myFunction = play.board;
    play.director->RegisterBossTarget(boss, boss);
    play.board->ZoomToTarget(follower, 0, 0);
    // Has to drop the follower again and leave three targets: the captain, his ground point and
    // the boss. The follower has a ground point too, which would make a fourth.
    play.board->KameraBackToPlayer(0);
    for (const Ref<Object>& shown : {captain, captain->Get<PlayerGroundPoint>()->GroundPoint, boss}) EXPECT_TRUE(play.rig->HasTarget(shown)) << shown->name;
    EXPECT_EQ(play.rig->targets.size(), 3u) << "a party has one leader";
}
