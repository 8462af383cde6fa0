/*
 * Points arrows at things far outside the view and checks where on the screen they are drawn. Each
 * round sets one thing 100 units or so from the camera, adds its arrow and looks at it after a
 * single frame.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/hud/PointerManager.h"
#include "game/hud/buttons/HudButtons.h"
#include "tests/support/Way.h"

// To whatever lies beyond a corner of the screen: the arrow covers neither the captain's face nor a button.
TEST(Arrows, KeepOffFaceAndButtons) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> safe = HudButtons::instance->object->FindChild("Safe");
    const Vector2 middle = MyFunction::Shared()->WorldCamera()->object->Position().XY();
    PointerManager& arrows = *PointerManager::instance;
    for (Vector2 way : {Vector2(-100, 100), Vector2(100, 100), Vector2(70, 100), Vector2(-100, 0)}) {
        // Earlier things and their arrows stay, so later rounds run with several at once.
        const Ref<Object> thing = Object::Create("Thing");
        thing->SetPosition(middle + way);
        arrows.AddPointer(thing, arrows.SmallArrow, true, true, true, 0.04f, false, false);
        play.Frame();
        const Vector2 place = arrows.pointers.Find(thing)->PointerZesp->Position().XY();
        EXPECT_TRUE(Rect(0, 0, static_cast<float>(Screen::width), static_cast<float>(Screen::height)).Contains(place));
        // Only the arrow's position is tested, not its whole picture.
        for (const char* name : {"Face", "Settings", "Bag", "Map"}) {
            EXPECT_FALSE(safe->FindChild(name)->Get<RectTransform>()->WorldRect().Contains(place)) << name << " " << place.x << " " << place.y;
        }
    }
}
