/*
 * Checks single behaviour tree tasks, a turret and the steering solver on one bare object at the
 * origin. For the tasks, a small tree is written as text around the task, run for one frame, and
 * its status and variables are read back. The turret and steering tests use the same object but
 * add their components directly, then move the hero or a target and look at the resulting angle or
 * direction.
 */
#include <gtest/gtest.h>

#include "engine/ai/Paths.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/object/EnumNames.h"
#include "engine/physics/Collider.h"
#include "game/common/Values.h"
#include "game/enemies/minds/aim/Turret.h"
#include "game/enemies/steering/SteeringBehaviours.h"
#include "tests/support/Play.h"

namespace {

// One task as the mind of somebody who stands at the origin.
struct Mind : Play {
    Ref<Object> self = Object::Create("Self"), side = Object::Create("Side", self);
    Ref<BehaviourTree> tree = self->Add<BehaviourTree>();
    Ref<Vector3Var> hero = Assets::Find<Vector3Var>("Values/PlayerPoz");

    TaskStatus Run(const std::string& task, int looks = 1) {
        // The task is pasted in as the root, so it must be valid JSON: an object with parameters,
        // or a quoted name when it takes none. Each call sets a new tree, so variables start again
        // from these values and nothing carries over from the task before.
        tree->SetTree(TreeAsset::FromText(R"({ "variables": { "Kierunek": )" + std::to_string(looks) + R"(, "Side": "Side", "Hero": "Values/PlayerPoz", "Target": "/Target", "Place": [1, 2, 3] }, "root": )" + task + " }", "test"));
        // Without repeats the task runs once, so a second round cannot turn the direction again
        // before it is read.
        tree->repeats = false;
        tree->StartTree();
        Frame();
        return tree->LastStatus();
    }
    int Looks() { return tree->Value<int>("Kierunek"); }
};

}

TEST(MindTasks, KnowTheirSides) {
    struct Case {
        const char* task;
        float heroX;
        int looks;
        TaskStatus answer;
        int looksThen;
    };
    constexpr TaskStatus Yes = TaskStatus::Success, No = TaskStatus::Failure;
    const char* to = R"({ "SetKierToPlayer": { "Kierunek": "$Kierunek", "Kontener": "$Side", "PozPlayera": "$Hero" } })";
    const char* from = R"({ "SetKierOdPlayera": { "Kierunek": "$Kierunek", "Kontener": "$Side", "PozPlayera": "$Hero" } })";
    const char* ahead = R"({ "CzyPlayPoMojejStr": { "Kierunek": "$Kierunek", "PozPlayera": "$Hero" } })";
    const char* behind = R"({ "CzyTargetZMojejStrony": { "Kierunek": "$Kierunek", "Target": "$Target" } })";
    Mind mind;
    Ref<Object> target = Object::Create("Target");
    // The rows at 0 fix the edge: a hero on the very spot is not ahead, yet a target there counts
    // as behind, and SetKierToPlayer leaves -1 at -1. The three SetKierOdPlayera rows all reverse
    // the look, whichever side the hero is on.
    for (const Case& one : std::initializer_list<Case>{
             {to, 3, -1, Yes, 1}, {to, -3, 1, Yes, -1}, {to, 0, -1, Yes, -1}, {from, 3, 1, Yes, -1}, {from, 3, -1, Yes, 1}, {from, -3, -1, Yes, 1},
             {ahead, 3, 1, Yes, 1}, {ahead, 3, -1, No, -1}, {ahead, 0, 1, No, 1}, {behind, 3, 1, No, 1}, {behind, -3, 1, Yes, 1}, {behind, 0, 1, Yes, 1}}) {
        SCOPED_TRACE(std::string(one.task) + " " + std::to_string(one.heroX) + " " + std::to_string(one.looks));
        // Hero and target get the same x, so one column serves the tasks that read the value and
        // the one that reads the object.
        mind.hero->position = {one.heroX, 0, 0};
        target->SetPosition({one.heroX, 0});
        EXPECT_EQ(mind.Run(one.task, one.looks), one.answer);
        EXPECT_EQ(mind.Looks(), one.looksThen);
    }
    mind.Run(to, -1);
    EXPECT_TRUE(mind.log.empty());
}

TEST(MindTasks, AnswerWithoutEyesAndFeet) {
    Mind mind;
    // With nothing to feel the ground, both tasks answer as if he were in the air: falling
    // succeeds, and the one that fails off the ground fails.
    EXPECT_EQ(mind.Run(R"({ "CzySpadam": {} })"), TaskStatus::Success);
    EXPECT_EQ(mind.Run(R"({ "JesliNieNaZiemiFail": {} })"), TaskStatus::Failure);
    EXPECT_EQ(mind.Run(R"({ "CzyPlayerNieJestZasl": { "PozPlayera": "$Hero" } })"), TaskStatus::Failure);
    EXPECT_EQ(mind.Run(R"("LeceDoKrawedziSwiata")"), TaskStatus::Failure) << "there is no planet";
    EXPECT_EQ(mind.Run(R"("DespawnujZPooli")"), TaskStatus::Failure) << "it came from no pool";
    EXPECT_TRUE(mind.self);
    EXPECT_EQ(mind.Run(R"({ "DodajDoCelu": { "WybranyCel": "$Place", "Kierunek": "$Kierunek", "DoDodania": [2, 1, 5] } })", -1), TaskStatus::Success);
    // The direction -1 turns only the x of the addition: 1 - 2 = -1 and 2 + 1 = 3. The z comes out
    // as 0, not 3 + 5.
    EXPECT_EQ(mind.tree->Value<Vector3>("Place"), Vector3(-1, 3, 0));
    EXPECT_TRUE(mind.log.empty());
}

// The nearer end of its arc, where the target is out of it.
TEST(Turrets, TurnWithinTheirArc) {
    Mind mind;
    Ref<Object> barrel = Object::Create("Barrel", mind.self);
    Ref<Dzialko::CzyWidzeTarget> turret = mind.self->Add<Dzialko::CzyWidzeTarget>();
    turret->UseOwnUpdate = turret->UsePlayerPoz = true;
    turret->PlayerPoz = mind.hero;
    turret->DzialkoDoObracania = barrel;
    turret->IleStrzlowWSeri = 0;
    turret->MinAngle = 0;
    turret->MaxAngle = 90;
    // At -150 the end at 90 is 120 degrees away and the end at 0 is 150, so 90 is nearer; at -40
    // it is 0. The 45 lies within the arc and is met directly.
    for (auto [hero, angle] : {std::pair(-150.0f, 90.0f), {-40.0f, 0.0f}, {45.0f, 45.0f}}) {
        mind.hero->position = Vector3(Direction(hero) * 5);
        mind.Play::Run(2);
        EXPECT_NEAR(barrel->Angle(), angle, 1);
        // Holds for the two heroes outside the arc as well; only the distance of 50 below stops
        // it.
        EXPECT_TRUE(turret->Strzelam);
    }
    mind.hero->position = {50, 0, 0};
    mind.Play::Run(0.1f);
    EXPECT_FALSE(turret->Strzelam);
}

// To the right, but for a wall there: then up or down.
TEST(Steering, WeighsWishesAgainstWalls) {
    Mind mind;
    AIData& knows = *mind.self->Add<AIData>();
    Ref<ContextSolver> solver = mind.self->Add<ContextSolver>();
    Ref<SeekBehaviour> seek = mind.self->Add<SeekBehaviour>();
    Ref<ObstacleAvoidanceBehaviourWithRaycasts> walls = mind.self->Add<ObstacleAvoidanceBehaviourWithRaycasts>();
    walls->obstacleLayer = LayerMask::Of({19});
    Ref<Object> target = Object::Create("Target");
    target->SetPosition({8, 0});
    EXPECT_EQ(solver->GetDirectionToMove({seek, walls}, knows), Vector2()) << "nobody is there";
    knows.targets = {target};
    Vector2 free = solver->GetDirectionToMove({seek, walls}, knows);
    EXPECT_NEAR(free.x, 1, 0.01f);
    Ref<Object> wall = Object::Create("Wall");
    wall->layer = 19;
    // The wall covers x 0.75 to 1.25 and y -4.5 to 0.5, so it bars the way right but reaches only
    // 0.5 above him; the shorter way round is up.
    wall->SetPosition({1, -2});
    wall->Add<BoxCollider>()->SetSize({0.5f, 5});
    mind.Frame();
    Vector2 blocked = solver->GetDirectionToMove({seek, walls}, knows);
    EXPECT_GT(blocked.y, 0.3f);
}

// Who has hung on one spot for twenty votes goes anywhere but on.
TEST(Steering, WhoHangsTriesAnotherWay) {
    Mind mind;
    AIData& knows = *mind.self->Add<AIData>();
    const Ref<ContextSolver> solver = mind.self->Add<ContextSolver>();
    const Ref<SeekBehaviour> seek = mind.self->Add<SeekBehaviour>();
    const Ref<Object> target = Object::Create("Target");
    target->SetPosition({8, 0});
    knows.targets = {target};
    mind.self->SetPosition({1, 0});
    // No frame passes and he does not move, so the solver counts calls, not time. Twenty votes
    // still point at the target; the next one, with the same input, must not.
    for (int vote = 0; vote < 20; ++vote) EXPECT_GT(solver->GetDirectionToMove({seek}, knows).x, 0.9f);
    EXPECT_LT(solver->GetDirectionToMove({seek}, knows).x, 0.1f);
}
