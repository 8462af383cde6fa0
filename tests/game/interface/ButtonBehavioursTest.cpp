/*
 * Checks small behaviours added to buttons: shrinking while pressed, scrolling a list to the
 * selected entry and moving the ship's view to the selected room. Everything is built by hand in
 * an otherwise empty game, with input and selections sent straight to the engine. In the last two
 * tests a selection made with true as second argument must move nothing, while one made without it
 * does.
 */
#include <gtest/gtest.h>

#include "engine/camera/CameraRig.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollView.h"
#include "game/interface/ButtonBehaviours.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "tests/support/Play.h"

namespace {

// The base Play is constructed before the members, so the game already runs when the event system
// and the canvas are created. A test needs only this one object.
struct Menu : Play {
    Ref<EventSystem> events = Object::Create("Events")->Add<EventSystem>();
    Ref<Object> canvas = Object::Create("Menu");
    Menu() { canvas->Add<Canvas>(); }

    Ref<Object> AddButton(Ref<Object> parent, Vector2 at) {
        Ref<RectTransform> place = RectTransform::Create("Button", parent);
        place->SetAnchoredPosition(at);
        // The leading colons are needed: inside Menu the plain name Picture finds the method
        // inherited from Play, not the component.
        place->object->Add<::Picture>();
        place->object->Add<Button>();
        return place->object;
    }
};

}

TEST(ButtonBehaviours, PressedButtonsShrinkWhileTheGameStandsStill) {
    Menu play;
    Ref<Object> button = play.AddButton(play.canvas, {0, 0});
    button->Add<ButtonScaleOnPress>();
    play.Frame();
    // With the scale at 0 game time stands still, so the button can reach 0.9 and return to 1 only
    // if its animation does not depend on that time.
    Time::SetScale(0);
    Input::PointerMovedTo({640, 360});
    Input::MouseChanged(MouseButton::Left, true);
    play.Run(0.2f);
    EXPECT_NEAR(button->LocalScale().x, 0.9f, 0.001f);
    Input::MouseChanged(MouseButton::Left, false);
    play.Run(0.2f);
    EXPECT_NEAR(button->LocalScale().x, 1, 0.001f);
    // A button that cannot be used must not answer the press, so its size stays at 1 with the
    // mouse button down.
    button->Get<Button>()->SetInteractable(false);
    Input::MouseChanged(MouseButton::Left, true);
    play.Run(0.2f);
    EXPECT_NEAR(button->LocalScale().x, 1, 0.001f);
    // The scale is static and not part of this Play, so it is put back.
    Time::SetScale(1);
}

TEST(ButtonBehaviours, ListsBringWhatKeysSelectToTheMiddle) {
    Menu play;
    Ref<RectTransform> list = RectTransform::Create("List", play.canvas);
    list->SetSize({300, 100});
    Ref<ScrollView> view = list->object->Add<ScrollView>();
    Ref<RectTransform> content = RectTransform::Create("Content", list->object);
    // Content of 1200 in a list of 300 can shift by up to 450 to either side, so an entry 200 from
    // the middle can really be centred.
    content->SetSize({1200, 100});
    view->viewport = list;
    view->content = content;
    view->horizontal = true;
    view->vertical = false;
    Ref<Object> entry = play.AddButton(content->object, {200, 0});
    entry->Add<ScrollToSelfOnSelect>();
    play.Frame();
    float middle = list->WorldCenter().x;
    // Here the list must stay where it is, with the entry about 200 right of the middle. Selecting
    // the same entry again in the other way must still scroll.
    play.events->Select(entry, true);
    play.Run(0.5f);
    EXPECT_GT(entry->Position().x, middle + 50);
    play.events->Select(entry);
    play.Run(0.5f);
    EXPECT_NEAR(entry->Position().x, middle, 1);
}

TEST(ButtonBehaviours, TheShipsViewGlidesToTheSelectedRoom) {
    Menu play;
    Ref<Object> camera = Object::Create("Camera");
    camera->tag = "MainCamera";
    camera->SetPosition({0, 0, -25});
    camera->Add<Camera>();
    camera->Add<CameraRig>();
    Ref<MyShip_Manager> hub = Object::Create("Hub")->Add<MyShip_Manager>();
    // No scene is loaded, so the hub is given its view by hand.
    hub->KamDrag = Object::Create("View")->Add<CameraDrag>();
    play.Frame();
    const auto addRoom = [](Vector2 place) {
        Ref<Object> room = Object::Create("Room");
        room->SetPosition(place);
        room->Add<OnSelectedMoveCamera>();
        return room;
    };
    // The first room is 40 away from the camera and has to be travelled to. The second lies only 6
    // beside the first, so it is visible once the camera has arrived.
    const Ref<Object> room = addRoom({40, 3}), neighbour = addRoom({46, 3});
    play.events->Select(room, true);
    play.Run(0.4f);
    EXPECT_EQ(camera->Position().x, 0);
    // An arrow key goes down before the selection that has to move the view, as when somebody
    // walks the rooms by keys.
    play.Press(Key::Right);
    play.events->Select(room);
    play.Run(0.4f);
    EXPECT_EQ(camera->Position().XY(), Vector2(40, 3));
    play.events->Select(neighbour);
    play.Run(0.4f);
    EXPECT_EQ(camera->Position().XY(), Vector2(40, 3)) << "it is in sight already";
}
