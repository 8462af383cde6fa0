#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/RectTransform.h"
#include "game/hud/PointerManager.h"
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
    deposits = {ore, more};
    size_t others = PointerManager::instance->pointers.Size();
    Ref<Dron> drone = Copy(Templates::Find("Perks/Drone"), Vector3(0, 320, 0))->Get<Dron>();
    EXPECT_TRUE(drone->TargetDoKToregoIde == ore || drone->TargetDoKToregoIde == more);
    play.Run(8);
    EXPECT_LT((drone->object->Position() - ore->Position()).Length(), 8);
    EXPECT_EQ(FindAll<OreMark>().size(), 2u);
    EXPECT_EQ(PointerManager::instance->pointers.Size(), others + 1) << "from afar one arrow is enough";
    // In sight one mark is enough for neighbours, and none lies under a button.
    const auto under = [&](const char* shown) { return Camera::Main()->ScreenToPlane(RectTransform::Of(*play.Find(shown))->WorldRect().Center(), 0); };
    const auto marked = [&](Vector2 first, Vector2 second) {
        const auto marks = FindAll<OreMark>();
        marks[0]->object->SetPosition(first), marks[1]->object->SetPosition(second);
        play.Run(0.1f);
        return PointerManager::instance->pointers.Size() - others;
    };
    const Vector2 middle = Camera::Main()->object->Position().XY(), button = under("Canvas_OnlyKasa/Safe/Settings");
    EXPECT_EQ(marked(middle, middle + Vector2(6, 0)), 2u);
    EXPECT_EQ(marked(middle, middle + Vector2(3, 0)), 1u);
    EXPECT_EQ(marked(middle, button), 1u);
    EXPECT_EQ(marked(button, button), 0u);
    for (const Ref<Object>& one : {ore, more}) planet->TmapContrZiemia->OdslonieteSprajtyZResourcami.push_back(one);
    play.Run(0.1f);
    EXPECT_EQ(PointerManager::instance->pointers.Size(), others);
}
