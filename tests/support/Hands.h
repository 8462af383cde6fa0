/*
 * Joins the frames of Play with the input of Device, so that a test can go through the game's
 * menus with any of the four. Use finds a button, then either points at its middle or moves the
 * selection there arrow by arrow. Each arrow comes from a search over EventSystem::Neighbour, and
 * after it some frames pass, so that the next step starts from what is really selected.
 */
#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <map>

#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "tests/support/Device.h"
#include "tests/support/Play.h"

// Plays the whole game with what one player has in hand.
class Hands : public Play, public Device {
public:
    // Play has to stay the first base: it starts the engine, and Device may only be made once that
    // runs.
    Hands(With with, const Engine::Options& options, std::string_view scene = "Loading") : Play(scene, options), Device(with) { Run(2); }

    void Arrow(MoveDirection direction) {
        // Indexed by the number of the direction, so the keys must stand in the order of
        // MoveDirection.
        static constexpr Key Keys[] = {Key::None, Key::Left, Key::Up, Key::Right, Key::Down};
        Strike(Keys[static_cast<int>(direction)]);
        Run(0.1f);
    }

    // The first arrow of the shortest way to a control.
    static MoveDirection Towards(const Control& from, const Control& to) {
        // A breadth-first search: `first` holds, for each control reached, the arrow with which
        // its way began, and also marks it as seen. None comes back if there is no way, or if both
        // are the same control.
        std::map<const Control*, MoveDirection> first{{&from, MoveDirection::None}};
        std::deque<const Control*> open{&from};
        while (!open.empty()) {
            const Control* at = open.front();
            open.pop_front();
            for (MoveDirection direction : {MoveDirection::Left, MoveDirection::Up, MoveDirection::Right, MoveDirection::Down}) {
                const Control* next = EventSystem::Neighbour(*at, direction);
                if (!next || first.contains(next)) continue;
                // Neighbours of the start note their own direction, those behind them inherit it:
                // Right to B, then Down to C, notes Right for C.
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
        // A failed ASSERT leaves only this method; the test that called it goes on.
        ASSERT_TRUE(found) << button;
        Ref<Control> control = found->GetBelow<Control>();
        Vector2 middle = PlaceOf(*control->object);
        if (with == With::Mouse) Click(middle);
        if (with == With::Finger) Tap(middle);
        if (with == With::Keys || with == With::Gamepad) {
            for (int steps = 0; steps < 15; ++steps) {
                Ref<Object> selected = EventSystem::Current()->Selected();
                if (selected == control->object) break;
                Ref<Control> now = selected ? selected->Get<Control>() : nullptr;
                // With nothing selected there is no start for a search, so Down is pressed to get
                // a selection.
                MoveDirection direction = now ? Towards(*now, *control) : MoveDirection::Down;
                ASSERT_NE(direction, MoveDirection::None)
                    << "No way to " << button << " from " << (selected ? selected->name : "nothing");
                Arrow(direction);
            }
            Strike(Key::Enter);
        }
        Run(1.2f);
    }
};
