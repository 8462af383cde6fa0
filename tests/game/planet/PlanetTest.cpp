/*
 * Draws planet ground from a forced shape and a fixed seed, then digs, bombs or dresses it and
 * checks that cells, tiles, colliders and dependent objects still agree. Most tests get the ground
 * from the fixture and call `Draw` before they look for a cell, because drawing fills the grid.
 * Earth and rock are separate layers with their own dictionaries and tilemaps, and a third tilemap
 * holds the back wall, whose absence behind a dug cell means open sky. The last three tests do
 * without the fixture and set up their own scene, presets or purse.
 */
#include <gtest/gtest.h>

#include "engine/object/EnumNames.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/effects/BombCascade.h"
#include "game/effects/EfektRozw.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/items/store/MyResources.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/planet/making/GenResourcWSkalach.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/making/SurfaceSights.h"
#include "game/planet/making/PlanetGenerationDebugOverrides.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/save/ObiektZapisywalny.h"
#include "tests/support/Play.h"

using Shape = SO_SetPlanety::TypPlanety;
using Forced = PlanetGenerationDebugOverrides;

// GoogleTest builds a new fixture for each test, so no digging carries over. `play` is declared
// before `ground` so that it exists when the constructor body copies the template, and is
// destroyed after it.
struct Planet : testing::Test {
    Play play;
    Ref<GeneratorPlanety> ground;

    Planet() {
        ground = Copy(Templates::Find("Places/PlanetGround"))->Get<GeneratorPlanety>();
        ground->UstawieniePlanety = Assets::Find<SO_SetPlanety>("Planets/Asteroids");
        play.Frame();
    }
    // The overrides are static and would outlive the fixture; without the reset a forced shape or
    // radius would leak into the next test.
    ~Planet() override { Forced::Reset(); }

    // Forces the shape, then sets up the preset and draws with the same seed. The radius override
    // is left as it stands, so a caller that wants a certain radius sets it beforehand.
    void Draw(Shape shape, int seed) {
        Forced::ForceShape = true;
        Forced::ForcedShape = shape;
        ground->InicujujUstawieniePlanety(seed);
        ground->RysujZSeedem(seed);
    }
};

// Of all cells in their order, with their layers.
static uint32_t Checksum(const GeneratorPlanety& ground) {
    // Each value is mixed in by xor and then a multiplication that wraps at 32 bits, so the order
    // counts: the same cells walked in another order give another sum.
    uint32_t sum = 2166136261u;
    auto add = [&sum](int value) { sum = (sum ^ static_cast<uint32_t>(value)) * 16777619u; };
    for (const auto& [at, cell] : ground.GridCellsDictionary) {
        add(at.x);
        add(at.y);
        for (PlanetCell::Rodzaj kind : cell->warstwy) add(static_cast<int>(kind));
        add(cell->Life);
    }
    return sum;
}

// Planets are made anew from their seeds at each visit: another noise or order of draws would move what players know.
TEST_F(Planet, IsTheSameOneForEver) {
    struct Case {
        Shape shape;
        uint32_t seeds[3];
    };
    // The camera serves the pictures only. With a half height of 92 it shows 184 units from top to
    // bottom.
    Ref<Camera> camera = Object::Create("Camera")->Add<Camera>();
    camera->kind = Camera::Kind::Orthographic;
    camera->halfHeight = 92;
    const Case cases[] = {
        {Shape::Kwadratowa, {131330775u, 2116188356u, 3931371816u}},
        {Shape::Okragla, {2168637799u, 2246005493u, 3022232167u}},
        {Shape::KilkaOkregow, {1887789497u, 2193205576u, 3757079780u}},
        {Shape::Landscape, {1892012350u, 1116883752u, 275922537u}},
        {Shape::Pierscien, {3918912480u, 3383851943u, 569759678u}},
        {Shape::Polksiezyc, {1802669038u, 1078077707u, 3581465751u}},
        {Shape::AsteroidaNieregularna, {2275139919u, 3211608317u, 1107086152u}},
        {Shape::LandscapeGory, {4249492720u, 589159885u, 514924105u}},
        {Shape::LandscapeDolina, {1398547850u, 2461952342u, 121289683u}},
    };
    for (const Case& c : cases) {
        for (int seed = 0; seed < 3; ++seed) {
            Forced::ForceRadius = true;
            // Radius and seed change together: the three columns of the table stand for radius 40
            // with seed 104, 47 with 1101 and 54 with 2098. Changing either formula invalidates
            // every sum.
            Forced::ForcedRadius = 40 + 7 * seed;
            Draw(c.shape, 104 + seed * 997);
            EXPECT_EQ(Checksum(*ground), c.seeds[seed]) << NameOf(c.shape) << " " << seed;
            camera->object->SetPosition(GridManager::instance->GetCenterOfGridInWorldPoz() - Vector3(0, 0, 20));
            play.Frame();
            play.Picture("planet-" + NameOf(c.shape) + "-" + std::to_string(seed));
        }
    }
}

// The first cell of a layer that suits.
template <class Suits>
static Shared<PlanetCell> Find(const TilemapControl& layer, Suits suits) {
    for (const auto& [at, cell] : layer.GridCellsDict) {
        if (suits(*cell)) return cell;
    }
    // Most callers use the result without checking it, so the shape and seed they draw must
    // contain a cell that suits.
    return nullptr;
}

TEST_F(Planet, IsOpenInTheVeryFrameInWhichACellBreaks) {
    Draw(Shape::Okragla, 5);
    TilemapControl& earth = *ground->TmapContrZiemia;
    // The cell needs exactly two layers, so that one is left when the front breaks, and tiles
    // above and below it, so that it lies inside the earth.
    Shared<PlanetCell> cell = Find(earth, [&](const PlanetCell& one) { return !one.NieMoznaKopac && one.warstwy->size() == 2 && earth.tilemap->HasTile(one.PozycjaNaGridzie() + Cell(0, 1)) && earth.tilemap->HasTile(one.PozycjaNaGridzie() - Cell(0, 1)); });
    Cell at = cell->PozycjaNaGridzie();
    Vector3 middle = earth.tilemap->CellCenter(at), center;
    std::vector<Cell> told;
    // The handler writes to the local `told`, so it is removed at the end of the test, before that
    // vector dies.
    auto token = Actions::CellIsDestroy.Add([&](Cell one) { told.push_back(one); });
    // Starts as true so that the first hit has to write false; an untouched value would fail the
    // check.
    bool destroyed = true;
    // Earth takes two hits of 1 damage: the first leaves tile and collider, the second removes
    // them. No frame is played in between, so the collider has to be gone as soon as the call
    // returns.
    EXPECT_TRUE(earth.TryMineCellAt(middle, DamageInfo(nullptr, 1, 0, DamageType::Pocisk), center, destroyed));
    EXPECT_FALSE(destroyed);
    EXPECT_TRUE(Physics::OverlapPoint(middle.XY()));
    EXPECT_TRUE(earth.TryMineCellAt(middle, DamageInfo(nullptr, 1, 0, DamageType::Pocisk), center, destroyed));
    EXPECT_TRUE(destroyed);
    EXPECT_EQ(center, middle);
    EXPECT_FALSE(Physics::OverlapPoint(middle.XY()));
    EXPECT_EQ(told, std::vector{at});
    EXPECT_TRUE(ground->TileDrugiPlan->HasTile(at)) << "its back wall shows";
    EXPECT_EQ(*cell->warstwy, std::vector{PlanetCell::Rodzaj::DrugiPlanZiemia}) << "and is saved";
    Actions::CellIsDestroy.Remove(token);
}

TEST_F(Planet, RockWithstandsTheHammerButNoBombs) {
    Draw(Shape::Okragla, 5);
    TilemapControl& rock = *ground->TmapContrKamien;
    Shared<PlanetCell> cell = Find(rock, [](const PlanetCell&) { return true; });
    Vector3 middle = rock.tilemap->CellCenter(cell->PozycjaNaGridzie()), center;
    bool destroyed;
    // The kind of damage decides, not its amount: 20 as `Pocisk` is refused here, while 20 as
    // `Rozerwanie` breaks the same cell below.
    EXPECT_FALSE(rock.TryMineCellAt(middle, DamageInfo(nullptr, 20, 0, DamageType::Pocisk), center, destroyed));
    EXPECT_FALSE(rock.MogeKopac(middle));
    DamageInfo blast(nullptr, 20, 0, DamageType::Rozerwanie);
    blast.HitPoint = middle.XY();
    // The same blast is dealt twice and only this flag differs, so the cell's survival the first
    // time is due to the flag alone.
    cell->NieRozwalalny = true;
    rock.TakeDamage(blast);
    EXPECT_TRUE(rock.tilemap->HasTile(cell->PozycjaNaGridzie()));
    cell->NieRozwalalny = false;
    rock.TakeDamage(blast);
    // Rock also has a tile in the earth's tilemap, so both layers must be empty before nothing of
    // it is seen.
    for (const Ref<TilemapControl>& layer : {ground->TmapContrZiemia, ground->TmapContrKamien}) {
        EXPECT_FALSE(layer->GridCellsDict.Contains(cell->PozycjaNaGridzie()));
        EXPECT_FALSE(layer->tilemap->HasTile(cell->PozycjaNaGridzie())) << "nothing is seen of it";
    }
}

TEST_F(Planet, ABombBreaksEarthAndTwoBreakABoulder) {
    Draw(Shape::Okragla, 5);
    for (const auto& [layer, bombs] : {std::pair(ground->TmapContrZiemia, 1), std::pair(ground->TmapContrKamien, 2)}) {
        const Shared<PlanetCell> cell = Find(*layer, [&](const PlanetCell& one) {
            const Cell above = one.PozycjaNaGridzie() + Cell(0, 1);
            const bool top = !ground->TmapContrZiemia->GridCellsDict.Contains(above) && !ground->TmapContrKamien->GridCellsDict.Contains(above);
            // Nothing may lie above the cell in either layer, or the bomb dropped from 3 units up
            // would land on something else. The last term picks a diggable cell when one bomb is
            // due and an undiggable one when two are.
            return top && !one.NieRozwalalny && !one.NieMoznaKopac == (bombs == 1);
        });
        ASSERT_TRUE(cell);
        const Cell at = cell->PozycjaNaGridzie();
        for (int thrown = 1; thrown <= bombs; ++thrown) {
            // Checked before each throw, which also proves that the boulder outlasts its first
            // bomb.
            EXPECT_TRUE(layer->GridCellsDict.Contains(at));
            Copy(Templates::Find("Shots/Bomb"), layer->tilemap->CellCenter(at) + Vector3(0, 3));
            play.Run(1.5f);
        }
        EXPECT_FALSE(layer->GridCellsDict.Contains(at)) << bombs;
    }
}

// Its stones are drawn in earth, which alone is hit where there is some.
TEST_F(Planet, RockIsSeenEverywhere) {
    Draw(Shape::Okragla, 5);
    const TilemapControl &earth = *ground->TmapContrZiemia, &rock = *ground->TmapContrKamien;
    int bare = 0;
    for (const auto& [at, cell] : rock.GridCellsDict) {
        EXPECT_TRUE(earth.tilemap->HasTile(at)) << at.x << " " << at.y;
        // The tile that draws a stone in the earth's map is solid only where there is an earth
        // cell as well. Elsewhere it is just a picture, and hits have to reach the rock layer.
        EXPECT_EQ(earth.tilemap->Solid(at), earth.GridCellsDict.Contains(at)) << at.x << " " << at.y;
        bare += !earth.GridCellsDict.Contains(at);
    }
    // Makes sure that the loop met rock without earth, the case in which the tile must not be
    // solid.
    EXPECT_GT(bare, 0);
}

TEST_F(Planet, DepositsLieInEarthAndComeOutWithTheirCell) {
    Draw(Shape::Okragla, 5);
    Ref<GenResourcWSkalach> deposits = ground->object->Get<GenResourcWSkalach>();
    // Lists the cells with a deposit in dictionary order, so two drawings can be compared as plain
    // vectors.
    auto places = [&] {
        std::vector<Cell> result;
        for (const auto& [at, cell] : ground->GridCellsDictionary) {
            if (cell->Resource) result.push_back(at);
        }
        return result;
    };
    deposits->DodajResourcesDoPlanety(Zasoby::Ruda, 12, 60, 60, 77);
    std::vector<Cell> first = places();
    EXPECT_EQ(first.size(), 12u);
    TilemapControl& earth = *ground->TmapContrZiemia;
    EXPECT_EQ(earth.ZespRuda.size(), 12u);
    deposits->DodajResourcesDoPlanety(Zasoby::Water, 5, 60, 60, 77);
    // 12 and 5 make 17 only if the water takes none of the cells that already hold ore.
    EXPECT_EQ(places().size(), 17u);

    Shared<PlanetCell> ore = ground->GridCellsDictionary.Get(first[0]);
    EXPECT_FALSE(earth.ZespKreksy.contains(first[0]));
    earth.UsunKomorke(first[0], true);
    EXPECT_EQ(Pools::Get("P").Count(Templates::Find("Props/Ore")), 1);
    EXPECT_FALSE(ore->Resource);
    play.Frame();
    // The entry of the ore that broke out stays in the list as null, so whoever walks `ZespRuda`
    // has to expect gaps.
    EXPECT_EQ(std::ranges::count(earth.ZespRuda, nullptr), 1) << "the next cell that breaks counts what is left";

    Draw(Shape::Okragla, 5);
    deposits->DodajResourcesDoPlanety(Zasoby::Ruda, 12, 60, 60, 77);
    EXPECT_EQ(places(), first) << "the same seed, the same places";
}

TEST_F(Planet, ShowsWhatLiesAroundAHole) {
    Draw(Shape::Kwadratowa, 5);
    TilemapControl& earth = *ground->TmapContrZiemia;
    // Hidden means flagged so and with earth as the last layer. A position without a cell counts
    // as not hidden, which lets the search below probe past the edge.
    auto hidden = [&](Cell at) {
        Shared<PlanetCell> cell = earth.GridCellsDict.Get(at);
        return cell && cell->Ukryty && cell->warstwy->back() == PlanetCell::Rodzaj::Ziemia;
    };
    Shared<PlanetCell> cell = Find(earth, [&](const PlanetCell& one) {
        Cell at = one.PozycjaNaGridzie();
        return hidden(at) && hidden(at + Cell(2, 0)) && hidden(at + Cell(2, 2));
    });
    Cell at = cell->PozycjaNaGridzie();
    earth.UsunKomorke(at, false);
    // Digging uncovers the cell two steps to the side, but not the one two across and two up,
    // about 2.8 away.
    EXPECT_FALSE(hidden(at + Cell(2, 0)));
    EXPECT_TRUE(earth.ZespKreksy.contains(at + Cell(2, 0)));
    EXPECT_TRUE(hidden(at + Cell(2, 2)));
}

// A corner of earth between dark hollows, once dug, is dark, too.
TEST_F(Planet, NoSkyShowsThroughTheEdgeOfACave) {
    for (int seed : {5, 11}) {
        Draw(Shape::Pierscien, seed);
        auto solid = [&](Cell at) { return ground->TmapContrZiemia->tilemap->HasTile(at) || ground->TmapContrKamien->tilemap->HasTile(at); };
        for (const auto& [at, cell] : ground->GridCellsDictionary) {
            // Only solid cells without a back wall matter, since these would show sky once dug.
            if (!solid(at) || ground->TileDrugiPlan->HasTile(at)) continue;
            int dark = 0;
            // Each side counts once if it is solid or has a back wall. With earth to the left and
            // below and a dark hollow to the right the count is 3, so such a cell would have
            // needed a wall of its own.
            for (Cell side : {Cell(1, 0), Cell(-1, 0), Cell(0, 1), Cell(0, -1)}) dark += solid(at + side) || ground->TileDrugiPlan->HasTile(at + side);
            EXPECT_LT(dark, 3) << at.x << " " << at.y;
        }
    }
}

// A hill that was dug away is gone; a pit or a tunnel beside it stays dark.
TEST_F(Planet, TheSkyShowsWhereAHillWas) {
    Draw(Shape::Okragla, 5);
    const Tilemap &soil = *ground->TmapContrZiemia->tilemap, &rock = *ground->TmapContrKamien->tilemap, &wall = *ground->TileDrugiPlan;
    const auto solid = [&](Cell at) { return soil.HasTile(at) || rock.HasTile(at); };
    const auto sky = [&](Cell at) { return !solid(at) && !wall.HasTile(at); };
    int hills = 0, pits = 0, tunnels = 0;
    // Collected before the digging starts, so that no cell is removed while the dictionary is
    // being walked.
    std::vector<Cell> earth;
    for (const auto& [at, cell] : ground->GridCellsDictionary) {
        if (soil.HasTile(at) && wall.HasTile(at)) earth.push_back(at);
    }
    for (Cell at : earth) {
        if (!solid(at)) continue;
        const Cell left = at - Cell(1, 0), right = at + Cell(1, 0), above = at + Cell(0, 1);
        // A hill has sky above and on at least one side, a pit has sky above but solid sides, and
        // a tunnel is solid above and below with sky beside it. No cell can be two of these, as a
        // side or top is never both solid and sky.
        const bool beside = sky(left) || sky(right), hill = sky(above) && beside, pit = sky(above) && solid(left) && solid(right), tunnel = solid(above) && solid(at - Cell(0, 1)) && beside;
        // A cell that is none of the three also gets `tunnels` here, so the next line must turn it
        // away before the count goes up. Two of each kind are dug, six in all.
        int& found = hill ? hills : pit ? pits : tunnels;
        if (found == 2 || !(hill || pit || tunnel)) continue;
        ++found;
        ground->TmapContrZiemia->UsunKomorke(at, false);
        EXPECT_EQ(sky(at), hill) << at.x << ' ' << at.y;
    }
    EXPECT_EQ(hills + pits + tunnels, 6);
}

// However the ground was dug, it stays dark below the land's upmost cells, there wide pits are open, and no wall hangs in the
// air: also at the next visit.
TEST_F(Planet, NoWallHangsInTheAir) {
    Draw(Shape::Okragla, 5);
    const Tilemap &soil = *ground->TmapContrZiemia->tilemap, &rock = *ground->TmapContrKamien->tilemap, &wall = *ground->TileDrugiPlan;
    const auto solid = [&](Cell at) { return soil.HasTile(at) || rock.HasTile(at); };
    const auto sky = [&](Cell at) { return !solid(at) && !wall.HasTile(at); };
    const Cell middle = ground->Grid->WorldToCell(GridManager::instance->GetCenterOfGridInWorldPoz());
    // `corner` is the lower left cell, counted from the middle of the grid. Cells go row by row
    // upwards and are removed from both layers, so it doesn't matter which of them holds the
    // ground.
    const auto dig = [&](Cell corner, int width, int height) {
        for (int i = 0; i < width * height; ++i) {
            for (const Ref<TilemapControl>& layer : {ground->TmapContrZiemia, ground->TmapContrKamien}) layer->UsunKomorke(middle + corner + Cell(i % width, i / width), false);
        }
    };
    // Found before the pit is dug: the highest solid cell in column 4, which lies within the pit's
    // columns 2 to 6. The search starts at 25, the topmost row that shaft and pit reach.
    int top = 25;
    while (!solid(middle + Cell(4, top))) --top;
    dig({-8, 6}, 2, 20);    // a shaft
    dig({2, 6}, 5, 20);     // a pit
    // The first two digs clear rows -9 and -8 and rows -12 and -11, leaving row -10 as a bridge.
    // The third takes that row from column 12 on, so only its columns 9 to 11 remain.
    dig({9, -9}, 30, 2);    // a ledge below a bridge
    dig({9, -12}, 30, 2);
    dig({12, -10}, 30, 1);
    play.Run(1);
    const auto check = [&] {
        EXPECT_FALSE(sky(middle + Cell(-8, 7)));
        EXPECT_FALSE(sky(middle + Cell(4, 7)));
        EXPECT_TRUE(sky(middle + Cell(4, top)));
        for (const auto& [at, cell] : ground->GridCellsDictionary) {
            if (solid(at) || !wall.HasTile(at)) continue;
            // A dug cell that still has its back wall may touch the sky on one side at most; with
            // two it would stick out into the air.
            EXPECT_LT(sky(at + Cell(1, 0)) + sky(at - Cell(1, 0)) + sky(at + Cell(0, 1)) + sky(at - Cell(0, 1)), 2) << at.x << ' ' << at.y;
        }
    };
    check();
    // Dressing the dug ground again stands in for the next visit, and the result must obey the
    // same rules.
    ground->object->Get<GroundLook>()->Dress();
    check();
}

TEST_F(Planet, TheSkyShowsInTheMiddleOfARingAndInACrescent) {
    for (Shape shape : {Shape::Pierscien, Shape::Polksiezyc}) {
        Draw(shape, 104);
        // The hollow of the crescent lies to the right of the grid's middle, so its probe is moved
        // 12 units that way.
        const Vector3 middle = GridManager::instance->GetCenterOfGridInWorldPoz() + Vector3(shape == Shape::Polksiezyc ? 12.0f : 0.0f, 0);
        EXPECT_FALSE(ground->TileDrugiPlan->HasTile(ground->Grid->WorldToCell(middle))) << NameOf(shape);
    }
}

TEST_F(Planet, BreaksUpAtTheEnd) {
    Draw(Shape::Okragla, 5);
    TilemapControl& earth = *ground->TmapContrZiemia;
    MyFunction::Shared()->PlayerPoz->position = GridManager::instance->GetCenterOfGridInWorldPoz();
    int before = earth.tilemap->Count();
    earth.RozwalPlanete();
    play.Run(1);
    EXPECT_LT(earth.tilemap->Count(), before - 50);
    // Some earth must still be left after a second of breaking up, since the first remaining cell
    // is used here. It must refuse to be mined.
    Vector3 left = earth.tilemap->CellCenter(earth.GridCellsDict.begin()->first), center;
    bool destroyed;
    EXPECT_FALSE(earth.TryMineCellAt(left, DamageInfo(nullptr, 1, 0, DamageType::Pocisk), center, destroyed));
}

TEST_F(Planet, HasSpotsToStandAndToLand) {
    Draw(Shape::Landscape, 5);
    Ref<SpamPozNaPlanecie> finder = SpamPozNaPlanecie::instance;
    List<Vector3> standing = finder->PozycjeNaPowierzchni();
    ASSERT_GT(standing->size(), 5u);
    for (Vector3 spot : standing) {
        EXPECT_FALSE(Physics::OverlapPoint(spot.XY()));
        EXPECT_TRUE(Physics::OverlapPoint(spot.XY() - Vector2(0, 3)));
    }
    // Both calls hand out one list, so after this line `standing` holds the spots for the ship.
    // The loop below therefore tests those, against a box far larger than the single point used
    // above.
    EXPECT_EQ(finder->PozycjeNaPowierzchniDlaStatku(), standing) << "the same list, filled anew";
    for (Vector3 spot : standing) EXPECT_FALSE(Physics::OverlapBox(spot.XY(), {8, 2.8f}));
    EXPECT_GT(finder->PozycjaPozaMApaKtoraNieKolidujeZZiemia()->size(), 0u);
}

TEST_F(Planet, ThingsInItNoticeTheDigging) {
    Draw(Shape::Kwadratowa, 5);
    TilemapControl& earth = *ground->TmapContrZiemia;
    auto bury = [&](const char* name) {
        // Looks for the middle of a block of 5 by 5 cells that are all earth and free of rock.
        // Holes dug for an earlier thing rule a block out, so later ones are buried in untouched
        // ground.
        Shared<PlanetCell> cell = Find(earth, [&](const PlanetCell& one) {
            Cell at = one.PozycjaNaGridzie();
            for (int x = -2; x <= 2; ++x) {
                for (int y = -2; y <= 2; ++y) {
                    if (!earth.GridCellsDict.Contains(at + Cell(x, y)) || ground->TmapContrKamien->GridCellsDict.Contains(at + Cell(x, y))) return false;
                }
            }
            return true;
        });
        Ref<Object> thing = Copy(Templates::Find(std::string("Planets/") + name), cell->PozWSwiecie(), {});
        play.Run(0.2f);
        return std::pair(thing, cell->PozycjaNaGridzie());
    };
    auto [chest, chestCell] = bury("BuriedChest");
    EXPECT_FALSE(chest->FindChild("Free")->Active());
    earth.UsunKomorke(chestCell, false);
    // Checked without a frame in between: the chest must react during the removal itself.
    EXPECT_TRUE(chest->FindChild("Free")->Active());

    auto [bones, bonesCell] = bury("Bones");
    earth.UsunKomorke(bonesCell, false);
    EXPECT_FALSE(bones->Active());
    EXPECT_GT(Pools::Get("P").Count(Templates::Find("Props/Coin")), 0);

    auto [bomb, bombCell] = bury("BombaWSkale");
    // This cell is at the edge of the block, two above the bomb. Opening it only makes the bomb
    // warn; the fuse stays off while the bomb's own cell is whole.
    earth.UsunKomorke(bombCell + Cell(0, 2), false);
    EXPECT_TRUE(bomb->FindChild("Warns")->Active()) << "it has come to light";
    EXPECT_FALSE(bomb->FindChild("Fuse")->Active());
    earth.UsunKomorke(bombCell, false);
    EXPECT_TRUE(earth.GridCellsDict.Contains(bombCell + Cell(1, 0)));
    EXPECT_TRUE(play.RunUntil([&] { return !earth.GridCellsDict.Contains(bombCell + Cell(1, 0)); }, 3)) << "it tears a hole";
    EXPECT_FALSE(bomb->Active());
}

TEST_F(Planet, BarrelsInTheGroundWarnAndSetEachOtherOff) {
    Draw(Shape::Kwadratowa, 5);
    TilemapControl& earth = *ground->TmapContrZiemia;
    const Shared<PlanetCell> first = Find(earth, [&](const PlanetCell& one) {
        const Cell at = one.PozycjaNaGridzie();
        return earth.GridCellsDict.Contains(at + Cell(1, 0)) && earth.GridCellsDict.Contains(at + Cell(2, 0));
    });
    std::vector<Ref<Object>> fuses;
    for (int x = 0; x < 3; ++x) {
        const Vector3 place = ground->Grid->CellToWorld(first->PozycjaNaGridzie() + Cell(x, 0));
        fuses.push_back(Copy(Templates::Find("Planets/BombaWSkale"), place, {})->FindChild("Fuse"));
    }
    play.Run(0.2f);
    // Only the first barrel is dug free. The other two have to be set off by the blast of a
    // neighbour.
    earth.UsunKomorke(first->PozycjaNaGridzie(), false);
    EXPECT_TRUE(fuses[0]->Active());
    EXPECT_FALSE(fuses[1]->Active());
    EXPECT_FLOAT_EQ(fuses[0]->FindChild("BlastWarning/Reach")->LocalScale().x, fuses[0]->Get<EfektRozw>()->SizeBomba) << "the ring is as large as the blast";
    play.Run(0.6f);
    EXPECT_NEAR(fuses[0]->FindChild("BlastWarning/Reach/Grows")->LocalScale().x, 0.55f, 0.05f) << "nobody looks there, and yet it burns down";
    play.Run(5);
    for (const Ref<Object>& fuse : fuses) EXPECT_FALSE(fuse->Active());
    // The barrels lit by a blast must share one cascade. Testing `chain` first keeps two missing
    // cascades from passing as equal.
    const auto chain = fuses[1]->Get<BombCascadeMember>()->Cascade;
    EXPECT_TRUE(chain && chain == fuses[2]->Get<BombCascadeMember>()->Cascade);
}

TEST_F(Planet, PlantsGoWithTheirGround) {
    Draw(Shape::Landscape, 5);
    const List<Vector3> spots = SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    // The indices need a list of at least ten spots, which this shape and seed have to provide.
    for (const auto& [name, spot] : {std::pair("Planets/Bush", (*spots)[3]), std::pair("Planets/CactusTree", (*spots)[9])}) {
        SCOPED_TRACE(name);
        Ref<Object> plant = Copy(Templates::Find(name), spot, {});
        play.Run(0.2f);
        Cell below = ground->Grid->WorldToCell(spot - Vector3(0, 3));
        // News of a broken cell beside the plant's ground must leave it alone; only the cell right
        // below counts.
        Actions::CellIsDestroy.Raise(below + Cell(1, 0));
        EXPECT_TRUE(plant->Active());
        // Both layers are cleared, since either may hold the ground under the plant.
        ground->TmapContrZiemia->UsunKomorke(below, false);
        ground->TmapContrKamien->UsunKomorke(below, false);
        EXPECT_FALSE(plant->Active());
    }
}

TEST_F(Planet, NothingFloatsInItsCaves) {
    Draw(Shape::Kwadratowa, 5);
    TilemapControl& earth = *ground->TmapContrZiemia;
    const Tilemap& furniture = *ground->object->Get<GroundLook>()->furniture;
    const Cell first = Find(earth, [](const PlanetCell&) { return true; })->PozycjaNaGridzie();
    const auto stands = [&](Cell at) { return earth.tilemap->HasTile(at) || ground->TmapContrKamien->tilemap->HasTile(at); };
    const auto dig = [&](Cell at) {
        earth.UsunKomorke(at, false);
        ground->TmapContrKamien->UsunKomorke(at, false);
    };
    int seen = 0;
    // The first pass digs every second row, 15 tunnels of 30 cells, which leaves floors and
    // ceilings for furniture. The pass over the odd rows takes these away, so whatever hung or
    // stood on them must go too.
    for (int y = 0; y < 30; y += 2) {   // tunnels, and then all between them
        for (int x = 0; x < 30; ++x) dig(first + Cell(x, y));
    }
    const auto check = [&] {
        furniture.Bounds().Each([&](Cell at) {
            if (!furniture.HasTile(at)) return;
            ++seen;
            // Furniture fills a free cell and needs ground directly above or below it.
            EXPECT_TRUE(!stands(at) && (stands(at + Cell(0, 1)) || stands(at - Cell(0, 1))));
        });
    };
    check();
    EXPECT_GT(seen, 0);
    for (int y = 1; y < 30; y += 2) {
        for (int x = 0; x < 30; ++x) dig(first + Cell(x, y));
    }
    check();
}

// Mossy stones lean on a wall, large things stand on the ground, and both go with it.
TEST_F(Planet, NothingFloatsOnItsSurface) {
    Draw(Shape::Okragla, 5);
    play.Run(0.6f);
    const SurfaceSights& look = *ground->object->Get<SurfaceSights>();
    const auto stands = [&](Cell at) { return ground->TmapContrZiemia->tilemap->HasTile(at) || ground->TmapContrKamien->tilemap->HasTile(at); };
    const auto count = [&](const Tilemap& map, auto&& held) {
        // A cell without a tile passes. One with a tile must be free, have ground beneath it and
        // meet the extra condition of its map: a wall at one side for `banks`, nothing more for
        // `sights`.
        map.Bounds().Each([&](Cell at) { EXPECT_TRUE(!map.HasTile(at) || (!stands(at) && stands(at - Cell(0, 1)) && held(at))) << at.x << ' ' << at.y; });
        return map.Count();
    };
    const auto check = [&] {
        return std::pair(count(*look.banks, [&](Cell at) { return stands(at - Cell(1, 0)) || stands(at + Cell(1, 0)); }), count(*look.sights, [](Cell) { return true; }));
    };
    const auto [banks, sights] = check();
    EXPECT_GT(banks, 4);
    EXPECT_GT(sights, 0);
    std::vector<Cell> third;
    for (const auto& [at, cell] : ground->GridCellsDictionary) {
        if (at.x % 3 == 0) third.push_back(at);
    }
    // Taking every third column cuts away both floors and side walls. The counts aren't compared
    // afterwards, because losing things is expected; what remains just has to be held.
    for (Cell at : third) ground->TmapContrZiemia->UsunKomorke(at, false);
    check();
}

TEST_F(Planet, ALadderLeadsDownANarrowShaft) {
    for (bool fromBelow : {true, false}) {
        Draw(Shape::Landscape, 5);
        const Tilemap &soil = *ground->TmapContrZiemia->tilemap, &rock = *ground->TmapContrKamien->tilemap;
        const GroundLook& look = *ground->object->Get<GroundLook>();
        const auto earth = [&](Cell at) { return soil.HasTile(at) && !rock.HasTile(at); };
        // The mouth is the top middle of a block three wide and four deep that is earth without
        // rock, with open sky above. A shaft one cell wide thus gets a wall on each side.
        const Cell mouth = Find(*ground->TmapContrZiemia, [&](const PlanetCell& one) {
            const Cell at = one.PozycjaNaGridzie();
            for (int i = 0; i < 12; ++i) {
                if (!earth(at + Cell(i % 3 - 1, -i / 3))) return false;
            }
            return !soil.HasTile(at + Cell(0, 1)) && !rock.HasTile(at + Cell(0, 1)) && !ground->TileDrugiPlan->HasTile(at + Cell(0, 1));
        })->PozycjaNaGridzie();
        const auto ladder = [&] {
            int length = 0;
            while (look.furniture->GetTile(mouth - Cell(0, length)) == (length == 0 ? look.ladderTopTile : look.ladderTile)) ++length;
            return length;
        };
        for (int down = 0; down < 3; ++down) {
            ground->TmapContrZiemia->UsunKomorke(mouth - Cell(0, down), false);
            // A hole one cell deep gets no ladder. The second cell brings one of length 2, the
            // third one of length 3.
            EXPECT_EQ(ladder(), down == 0 ? 0 : down + 1);
        }
        for (int i = 0; i < 30; ++i) {
            // These 30 cells form a hall three wide and ten deep that begins right below the
            // shaft. Dug from below, it is a finished cave when the shaft opens into it and the
            // ladder stays at 3; dug from above, the ladder follows down to 8.
            const int dug = fromBelow ? 29 - i : i;
            for (const Ref<TilemapControl>& layer : {ground->TmapContrZiemia, ground->TmapContrKamien}) layer->UsunKomorke(mouth - Cell(dug % 3 - 1, 3 + dug / 3), false);
        }
        EXPECT_EQ(ladder(), fromBelow ? 3 : 8) << "he has broken into a deep cave, or dug one at its foot";
        const int length = ladder();
        for (int dug = 0; dug < 6; ++dug) {
            EXPECT_EQ(ladder(), length) << "a wall still holds it";
            // Takes the walls of the shaft right, left, then one row lower: (1, 0), (-1, 0), (1,
            // -1) and so on to (-1, -2). The length is checked before each removal, so a single
            // wall cell in the lowest row must still hold the whole ladder.
            ground->TmapContrZiemia->UsunKomorke(mouth + Cell(dug % 2 ? -1 : 1, -dug / 2), false);
            play.Run(0.6f);   // where the sky shows now, the wall behind it fades
        }
        EXPECT_EQ(ladder(), 0) << "nothing holds it";
    }
}

// What a preset lacks is missed by players only, and what the database lacks never comes back.
TEST(PlanetPresets, AreComplete) {
    Play play;
    Ref<SO_BazaPrefabow> saved = Assets::Find<SO_BazaPrefabow>("Planets/Prefabs");
    for (const Ref<SO_SetPlanety>& preset : Assets::FindAll<SO_SetPlanety>("Planets")) {
        SCOPED_TRACE(preset->name);
        EXPECT_TRUE(preset->SO_TilesNoiseZiemi && preset->SO_TilesNoiseKamienie && preset->So_TileDrugiePlan);
        EXPECT_TRUE(preset->GetKolorystykaPlanet(1));
        EXPECT_FALSE(preset->JakieMogaSieWylosowac.empty());
        for (SO_SetPlanety::TypPlanety shape : preset->JakieMogaSieWylosowac) EXPECT_TRUE(SO_SetPlanety::CzyTypJestZaimplementowany(shape)) << NameOf(shape);
        for (const auto* things : {&preset->Rosliny, &preset->ObiektyWPlanecie}) {
            EXPECT_FALSE(things->empty());
            for (const SO_SetPlanety::ComposePref& one : *things) {
                Ref<ObiektZapisywalny> identity = one.Prefab ? one.Prefab->Get<ObiektZapisywalny>() : nullptr;
                // An assertion, because the next lines read `identity`; a missing prefab or
                // component ends the test here.
                ASSERT_TRUE(identity);
                Ref<Object> found;
                // The name has to lead back to this very prefab, so two prefabs that share a name
                // are caught as well.
                EXPECT_TRUE(saved->TryGetPrefab(identity->NazwaPrefabu, found) && found == one.Prefab) << identity->NazwaPrefabu;
            }
        }
    }
}

TEST(PlanetScene, GroundGoesWhereItIsTouched) {
    Play play("Planets");
    play.Run(0.5f);
    TilemapControl& earth = *GeneratorPlanety::instance->TmapContrZiemia;
    Cell at = earth.GridCellsDict.begin()->first;
    play.Click(Camera::Main()->WorldToScreen(earth.tilemap->CellCenter(at)).XY());
    EXPECT_FALSE(earth.GridCellsDict.Contains(at));
    play.Picture("planets");
}

TEST(PlanetWater, FliesToTheCaptain) {
    Play play("Captain");
    MojeZasoby& purse = *Object::Create("Purse")->Add<MojeZasoby>();
    purse.myResources = Assets::Find<MyResources>("Resources/Captain");
    // The resources must be assigned first, as initialising the purse comes after it has something
    // to hold.
    purse.Inicialize();
    Ref<ZasobyEmiter> flights = Object::Create("Flights")->Add<ZasobyEmiter>();
    flights->BiblPartLootZasobow = Assets::Find<Bibl_PartLootZasobow>("Goods/Flights");
    flights->ForceFieldObj = Templates::Find("Goods/Pull");
    Ref<Object> all = Copy(Templates::Find("Places/PlanetGround"), Vector3(-90, -190), {});
    Ref<GeneratorPlanety> ground = all->Get<GeneratorPlanety>();
    play.Run(0.5f);
    ground->UstawieniePlanety = Assets::Find<SO_SetPlanety>("Planets/FirstArea");
    ground->RysujRandom();
    TilemapControl& earth = *ground->TmapContrZiemia;
    // The pair is copied, but `cell` still refers to the grid's own cell, so the water set on it
    // is what the digging finds. The copied `at` also stays valid once the entry is removed.
    auto [at, cell] = *earth.GridCellsDict.begin();
    cell->Resource = Shared<IleResourcow>::New(Zasoby::Water, 4);
    // The purse uses a stored asset that needn't start at zero, so the gain of 4 is measured from
    // here.
    int before = purse.myResources->GetItemsAmmount(Zasoby::Water);
    earth.UsunKomorke(at, true);
    EXPECT_TRUE(play.RunUntil([&] { return purse.myResources->GetItemsAmmount(Zasoby::Water) == before + 4; }, 15));
}
