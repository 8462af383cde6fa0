#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <map>

#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/RectTransform.h"
#include "tests/support/Play.h"

enum class With { Mouse, Keys, Gamepad, Finger };

// Plays the whole game with what one player has in hand: mouse and keyboard, keys alone, a gamepad alone, or fingers.
class Hands : public Play {
public:
    Hands(With with, const Engine::Options& options, std::string_view scene = "Loading") : Play(scene, options), with(with) {
        if (with == With::Gamepad) pad = &Controllers::Connect("pad", "Gamepad");
        Run(2);
    }

    void Arrow(MoveDirection direction) {
        static const std::map<MoveDirection, std::pair<Key, PadButton>> Buttons{{MoveDirection::Left, {Key::Left, PadButton::Left}},
                                                                                {MoveDirection::Right, {Key::Right, PadButton::Right}},
                                                                                {MoveDirection::Up, {Key::Up, PadButton::Up}},
                                                                                {MoveDirection::Down, {Key::Down, PadButton::Down}}};
        with == With::Keys ? Press(Buttons.at(direction).first) : Press(*pad, Buttons.at(direction).second);
        Run(0.1f);
    }

    // The first arrow of the shortest way to a control.
    static MoveDirection Towards(const Control& from, const Control& to) {
        std::map<const Control*, MoveDirection> first{{&from, MoveDirection::None}};
        std::deque<const Control*> open{&from};
        while (!open.empty()) {
            const Control* at = open.front();
            open.pop_front();
            for (MoveDirection direction : {MoveDirection::Left, MoveDirection::Up, MoveDirection::Right, MoveDirection::Down}) {
                const Control* next = EventSystem::Neighbour(*at, direction);
                if (!next || first.contains(next)) continue;
                first[next] = at == &from ? direction : first[at];
                if (next == &to) return first[next];
                open.push_back(next);
            }
        }
        return MoveDirection::None;
    }

    // Presses a button by whatever the player has in hand.
    void Use(const std::string& button) {
        Ref<Object> found = Find(button);
        ASSERT_TRUE(found) << button;
        Ref<Control> control = found->GetBelow<Control>();
        Vector2 middle = RectTransform::Of(*control->object)->WorldCenter().XY();
        if (with == With::Mouse) Click(middle);
        if (with == With::Finger) Tap(middle);
        if (with == With::Keys || with == With::Gamepad) {
            for (int steps = 0; steps < 15; ++steps) {
                Ref<Object> selected = EventSystem::Current()->Selected();
                if (selected == control->object) break;
                Ref<Control> now = selected ? selected->Get<Control>() : nullptr;
                MoveDirection direction = now ? Towards(*now, *control) : MoveDirection::Down;
                ASSERT_NE(direction, MoveDirection::None)
                    << "No way to " << button << " from " << (selected ? selected->name : "nothing");
                Arrow(direction);
            }
            with == With::Keys ? Press(Key::Enter) : Press(*pad, PadButton::A);
        }
        Run(1.2f);
    }

    // Steers him until the next call; nothing lets go.
    void Steer(Vector2 way) {
        if (with == With::Gamepad) {
            Controllers::AxisMoved(*pad, PadAxis::LeftX, way.x);
            Controllers::AxisMoved(*pad, PadAxis::LeftY, way.y);
        } else if (with == With::Finger) {
            constexpr Vector2 Stick(220, 200);
            if (way == steered) return;
            if (thumb != Vector2()) Input::TouchEnded(1, thumb);   // the stick follows a thumb that only slides
            thumb = {};
            steered = way;
            Frame();
            if (way == Vector2()) return;
            Input::TouchBegan(1, Stick);
            Frame();
            thumb = Stick + way * 130;
            Input::TouchMoved(1, thumb);
        } else {
            for (auto [key, on] : {std::pair{Key::A, way.x < -0.4f}, {Key::D, way.x > 0.4f}, {Key::S, way.y < -0.4f}, {Key::W, way.y > 0.4f}}) {
                if (on) Hold(key);
                else if (Input::Held(key)) Release(key);
            }
        }
    }

    // Aims at a place on the screen, `way` from the captain's middle, and fires or digs. On a phone he does both by himself.
    void Fire(bool on, Vector2 at = {}, Vector2 way = {}) {
        if (with == With::Gamepad) {
            Controllers::AxisMoved(*pad, PadAxis::RightX, on ? way.x : 0);
            Controllers::AxisMoved(*pad, PadAxis::RightY, on ? way.y : 0);
            Controllers::AxisMoved(*pad, PadAxis::RightTrigger, on ? 1 : 0);
        } else if (with != With::Finger) {
            if (on) Input::PointerMovedTo(at);
            if (on != Input::Held(MouseButton::Left)) Input::MouseChanged(MouseButton::Left, on);
        }
    }

    With with;
    Controller* pad = nullptr;

private:
    Vector2 thumb, steered;
};
