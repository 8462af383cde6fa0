/*
 * Checks path finding in one walled room, from a single request up to agents that walk, wait and
 * fly. The fixture turns the drawn room into solid tiles and scans two grids over it: the first
 * respects the walls, the second ignores them, and a bit mask chooses between them, 1 for the
 * first and 2 for the second. Answers come while the play runs on, so the tests ask, run frames
 * until an answer or an arrival, and then judge lengths and places. After a change of tiles or of
 * a grid's measures, Refresh or ScanNow comes before the next request.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/ai/Avoidance.h"
#include "engine/ai/PathAgent.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/tiles/Tilemap.h"
#include "tests/support/Play.h"

namespace {

// A room of 20 x 20 cells; '#' is solid. The lower left cell is (-10, -10).
const char* const Room[] = {
    "####################",
    "#........#.........#",
    "#........#.........#",
    "#........#....######",
    "#........#....#....#",
    "#........#....#....#",
    "#........#....#....#",
    "#........#....######",
    "#........#.........#",
    "#........#.........#",
    "#..................#",
    "#........#.........#",
    "#........#.........#",
    "#........#.........#",
    "#........#.........#",
    "#........#.........#",
    "#........#.........#",
    "#........#.........#",
    "#........#.........#",
    "####################",
};

class PathTest : public testing::Test {
protected:
    PathTest() {
        for (int y = 0; y < 20; ++y) {
            for (int x = 0; x < 20; ++x) {
                // The text's first row is the top of the room, so row 19 - y belongs to height y.
                // Row 10, with the gap in the middle wall, gives the open cell (-1, -1); the
                // closed chamber's walls span x = 4 to 9 and y = 2 to 6.
                if (Room[19 - y][x] == '#') map->SetTile({x - 10, y - 10}, tile);
            }
        }
        map->object->Add<TileCollider>();
        paths = Object::Create("paths")->Add<Paths>();
        GridGraph graph;
        // A broken count is cut down: 41.4 gives 41 nodes, which at 0.5 apart span the room's 20
        // units.
        graph.SetDimensions(41.4f, 41, 0.5f);
        EXPECT_EQ(graph.width, 41);
        graph.obstacles = LayerMask::Of({0});
        // The list takes a copy, so the same local can be changed for the second grid.
        paths->graphs.push_back(graph);
        graph.obstacles = {};                // a second one that leads through walls
        paths->graphs.push_back(graph);
        paths->ScanNow();
    }

    // Runs one request to its end and returns the finished path. The callback must not come inside
    // Paths::Find, not even when the request fails, and must come within a second of play.
    std::shared_ptr<Path> Find(Vector2 from, Vector2 to, uint32_t graphs = 1) {
        bool answered = false;
        auto path = Paths::Find(from, to, [&](const auto&) { answered = true; }, graphs);
        EXPECT_FALSE(answered);
        play.RunUntil([&] { return answered; }, 1);
        EXPECT_TRUE(answered && path->Done());
        return path;
    }

    // Declared first, so that it exists before the map and the service are created and outlives
    // the references to them.
    Play play;
    Ref<Tile> tile = new Tile;
    Ref<Tilemap> map = Object::Create("map")->Add<Tilemap>();
    Ref<Paths> paths;
};

TEST_F(PathTest, LeadsThroughTheOpening) {
    auto path = Find({-8.5f, 8.5f}, {3.5f, 8.5f});
    EXPECT_FALSE(path->error);
    EXPECT_NEAR(Distance(path->points.back(), {3.5f, 8.5f}), 0, 0.5f);
    // The straight line measures 12. By way of the gap it is about 11 down and 9 up again, so more
    // than 18 proves the wall was respected; the grid without obstacles stays below 12.5.
    EXPECT_GT(path->Length(), 18);
    for (Vector2 point : path->points) EXPECT_FALSE(Physics::OverlapCircle(point, 0.19f));
    EXPECT_LT(Find({-8.5f, 8.5f}, {3.5f, 8.5f}, 2)->Length(), 12.5f);
}

TEST_F(PathTest, LongWaysHaveFewPoints) {
    paths->graphs[0].SetDimensions(200, 200, 0.2f);
    paths->ScanNow();
    auto path = Find({-8.5f, 8.5f}, {3.5f, 8.5f}, 1);
    EXPECT_LE(path->points.size(), Path::MostPoints);
    EXPECT_GT(path->Length(), 18);
    EXPECT_NEAR(Distance(path->points.back(), {3.5f, 8.5f}), 0, 0.2f);
    // Leaving out points must not cut corners: the straight stretch between two neighbours has to
    // miss the walls.
    for (size_t i = 1; i < path->points.size(); ++i) EXPECT_FALSE(Physics::Line(path->points[i - 1], path->points[i]));
}

// Seventy who hunt one captain over a large place: none waits long for his way, and none gets a longer one for it. Digging
// far from all of them holds nobody up, digging through the wall between them does count.
TEST_F(PathTest, ACrowdWithOneGoalSharesTheSearch) {
    paths->graphs[0].SetDimensions(400, 400, 0.05f);
    paths->ScanNow();
    const Vector2 goal(3.5f, 8.5f);
    std::vector<std::shared_ptr<Path>> ways;
    for (int i = 0; i < 70; ++i) {
        // Seven columns and ten rows of seekers, from (-8.5, 8.5) to (-2.5, -0.5), all on the
        // goal's far side of the middle wall.
        ways.push_back(Paths::Find({-8.5f + static_cast<float>(i % 7), 8.5f - static_cast<float>(i / 7)}, goal, {}, 1));
    }
    auto all = [&] { return std::ranges::all_of(ways, [](const auto& way) { return way->Done(); }); };
    EXPECT_TRUE(play.RunUntil([&] {
        Paths::Refresh({5.4f, 3.4f, 0.2f, 0.2f});   // in the closed chamber
        return all();
    }, 0.7f));
    // Samples seekers 0, 23, 46 and 69 and compares each with a lone request made after a fresh
    // scan.
    for (size_t i = 0; i < ways.size(); i += 23) {
        const float shared = ways[i]->Length();
        paths->ScanNow();
        EXPECT_NEAR(shared, Find(ways[i]->from, goal)->Length(), 0.02f);
    }
    EXPECT_GT(ways[0]->Length(), 18);
    // Opens the middle wall at the height of the first seeker, whose way shrinks from over 18 to
    // about 12.
    map->SetTile({-1, 8}, nullptr);
    Paths::Refresh({-1, 8, 1, 1});
    EXPECT_LT(Find(ways[0]->from, goal)->Length(), 13);
}

TEST_F(PathTest, AlwaysAnswers) {
    // Into the closed chamber: as near as one gets.
    auto path = Find({0.5f, 0.5f}, {6.5f, 4});
    // An unreachable goal is no error; the path ends outside the chamber. An empty mask or a
    // destroyed service does give an error, and is still answered.
    EXPECT_FALSE(path->error);
    EXPECT_GT(Distance(path->points.back(), {6.5f, 4}), 1);
    EXPECT_FALSE(paths->Connected(paths->Nearest({0.5f, 0.5f}, 1), paths->Nearest({6.5f, 4}, 1)));
    EXPECT_TRUE(Find({0, 0}, {1, 1}, 0)->error);
    DestroyNow(paths->object);
    EXPECT_TRUE(Find({0, 0}, {1, 1})->error);
}

TEST_F(PathTest, WaitsWhileTheServiceRestsAndSeesWhatWasDug) {
    map->SetTile({4, 1}, nullptr);   // the chamber's left wall
    Paths::Refresh({4, 1, 1, 1});
    paths->SetEnabled(false);
    bool answered = false;
    auto path = Paths::Find({0.5f, 0.5f}, {6.5f, 4.5f}, [&](const auto&) { answered = true; }, 1);
    play.Run(0.2f);
    EXPECT_FALSE(answered);
    paths->SetEnabled(true);
    play.Run(0.1f);
    ASSERT_TRUE(answered);
    EXPECT_GT(Distance(path->points.back(), {6.5f, 4.5f}), 1);
    // Cell (4, 4) belongs to the chamber's left wall, so the same request now gets to within 0.5
    // of its goal.
    map->SetTile({4, 4}, nullptr);
    Paths::Refresh({4, 4, 1, 1});
    EXPECT_NEAR(Distance(Find({0.5f, 0.5f}, {6.5f, 4.5f})->points.back(), {6.5f, 4.5f}), 0, 0.5f);
}

// Sent elsewhere at full speed, who turns slowly comes by the first corner at its side, and doesn't circle round it.
TEST_F(PathTest, SlowTurnersGetRoundCorners) {
    Ref<PathAgent> agent = Object::Create("Slow turner")->Add<PathAgent>();
    agent->maxSpeed = 8;
    // At speed 8 this acceleration bends the way in a circle of radius 8 * 8 / 12, about 5.3
    // units, while the gap is 1 wide.
    agent->acceleration = 12;
    agent->endDistance = 0.4f;
    agent->canSearch = false;
    // How far up he is when the new goal comes: from just beside the gap to four units past it.
    for (float high : {-1.0f, 0.0f, 1.0f, 2.0f, 3.0f, 4.0f}) {
        agent->Teleport({-3, -8});
        agent->destination = {-3, 8};
        agent->Search();
        ASSERT_TRUE(play.RunUntil([&] { return agent->Position().y > high; }, 5));
        agent->destination = {6, -6};
        agent->Search();
        EXPECT_TRUE(play.RunUntil([&] { return agent->ReachedDestination(); }, 6)) << high;
    }
}

TEST_F(PathTest, AgentsArriveAndKeepOutOfWalls) {
    std::vector<Ref<PathAgent>> agents;
    for (int i = 0; i < 8; ++i) {
        Ref<Object> walker = Object::Create("walker");
        walker->layer = 9;
        walker->SetPosition({-8 + static_cast<float>(i % 4), 5 + static_cast<float>(i / 4), 0});
        walker->Add<CircleCollider>()->SetRadius(0.3f);
        walker->Add<Body>()->gravityScale = 0;
        Ref<CrowdAvoidance> crowd = walker->Add<CrowdAvoidance>();
        crowd->radius = 0.35f;
        agents.push_back(walker->Add<PathAgent>());
        EXPECT_EQ(agents.back()->RemainingDistance(), Infinity);
        agents.back()->destination = {3 + static_cast<float>(i % 4) * 1.2f, -4 - static_cast<float>(i / 4) * 1.2f, 0};
        agents.back()->Search();
        EXPECT_TRUE(agents.back()->SearchPending());
        EXPECT_FALSE(agents.back()->ReachedDestination());
    }
    EXPECT_TRUE(play.RunUntil(
        [&] {
            return std::all_of(agents.begin(), agents.end(), [](const Ref<PathAgent>& agent) { return agent->ReachedDestination(); });
        },
        20));
    Ref<PathAgent> agent = agents[0];
    agent->destination = {6.5f, 4, 0};   // closed in
    // Time for the agent to take up the new goal by itself, as Search isn't called here. Asked at
    // once, ReachedEndOfPath could still speak of the old path.
    play.Run(0.7f);
    play.RunUntil([&] { return agent->ReachedEndOfPath(); }, 10);
    EXPECT_TRUE(agent->ReachedEndOfPath());
    EXPECT_FALSE(agent->ReachedDestination());
}

// Two steps aside are no matter; a way through the whole room is.
TEST_F(PathTest, WaitsBeforeWhatIsShutForAMomentOrGoesRoundIt) {
    GridGraph& graph = paths->graphs[0];
    for (const float top : {-6.0f, 8.5f}) {   // of what is shut: the opening is at the bottom
        SCOPED_TRACE(top);
        // With top at -6 the detour over the corners is about 7.7 units instead of 6, so he goes
        // round. With 8.5 he would climb 16 units and come down again, so he has to wait.
        const Rect shut = Rect::FromCorners({-6, -9}, {-4, top});
        graph.SetTag(shut, GridGraph::Shut);
        const Ref<PathAgent> agent = Object::Create("walker")->Add<PathAgent>();
        agent->object->SetPosition({-8, -8, 0});
        agent->object->Get<PathSeeker>()->graphMask = 1;
        agent->acceleration = 80;
        agent->destination = {-2, -8, 0};
        agent->Search();
        const bool round = top < 0;
        const auto arrives = [&] {
            EXPECT_FALSE(graph.IsShut(agent->Position()));
            return agent->ReachedDestination();
        };
        // Within four seconds he arrives just when the detour is short. In the other case he
        // stands until the tag is cleared below.
        EXPECT_EQ(play.RunUntil(arrives, 4), round);
        graph.SetTag(shut, 0);
        EXPECT_TRUE(play.RunUntil([&] { return agent->ReachedDestination(); }, 4));
        DestroyNow(agent->object);
    }
}

// He walks to a wall, flies over it and walks on; that he looks for his way again and again never turns him back.
TEST_F(PathTest, ANewSearchOnTheWayTurnsNobodyBack) {
    paths->graphs[0].airCost = 3;
    paths->ScanNow();
    Ref<Object> walker = Object::Create("walker");
    walker->SetPosition({-8, -8.5f, 0});
    Ref<PathAgent> agent = walker->Add<PathAgent>();
    agent->object->Get<PathSeeker>()->graphMask = 1;
    agent->searchEvery = 0.13f;
    agent->acceleration = 80;
    agent->destination = {8, -8.5f, 0};
    agent->Search();
    int turns = 0;
    Vector2 before;
    EXPECT_TRUE(play.RunUntil([&] {
        // A negative product means the velocity swung by more than a right angle since the last
        // look; standing still gives 0 and isn't counted.
        turns += Dot(agent->Velocity(), before) < 0;
        before = agent->Velocity();
        return agent->ReachedDestination();
    }, 20));
    EXPECT_EQ(turns, 0);
}

}
