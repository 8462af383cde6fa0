/*
 * Sets a drone loose near two pieces of ore and counts the markers: they have to appear as it
 * finds the ore and go once the ore is uncovered.
 */
#include <gtest/gtest.h>

#include "engine/scene/ObjectFile.h"
#include "game/hints/PointerManager.h"
#include "game/items/perks/Dron.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "tests/support/Way.h"

TEST(Drone, MarksOreUntilItComesToLight) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<GeneratorPlanety> planet = Copy(Templates::Find("Places/PlanetGround"), Vector3(0, 300, 0))->Get<GeneratorPlanety>();
    play.Frame();
    planet->UstawieniePlanety = Assets::Find<SO_SetPlanety>("Planets/Asteroids");
    planet->InicujujUstawieniePlanety(3);
    planet->RysujZSeedem(3);
    Ref<Object> ore = Object::Create("Ore");
    ore->SetPosition({20, 320, 0});
    Ref<Object> more = Object::Create("More ore");
    more->SetPosition({24, 320, 0});
    std::vector<Ref<Object>>& deposits = planet->TmapContrZiemia->ZespRuda;
    // The reference reaches the planet's own list, so this replaces the generated deposits. It has
    // to happen before the drone is copied, whose target is checked at once.
    deposits = {ore, more};
    // Other pointers may be there already, so the checks below compare with this number.
    size_t others = PointerManager::instance->pointers.Size();
    Ref<Dron> drone = Copy(Templates::Find("Perks/Drone"), Vector3(0, 320, 0))->Get<Dron>();
    EXPECT_TRUE(drone->TargetDoKToregoIde == ore || drone->TargetDoKToregoIde == more);
    play.Run(8);
    EXPECT_LT((drone->object->Position() - ore->Position()).Length(), 8);
    EXPECT_EQ(FindAll<OreMark>().size(), 2u);
    EXPECT_EQ(PointerManager::instance->pointers.Size(), others + 2) << "all that it has found stays marked";
    // Being in this list is what makes a piece count as uncovered.
    for (const Ref<Object>& one : {ore, more}) planet->TmapContrZiemia->OdslonieteSprajtyZResourcami.push_back(one);
    play.Run(0.1f);
    EXPECT_EQ(PointerManager::instance->pointers.Size(), others);
}
