/*
 * Plays the way from the title to the map with simulated input, four times with different devices
 * and screens. Learn presses the menu buttons and then loops: it calls Build while the building
 * window is open or a room is being placed, and Play otherwise. Play takes its goal from the
 * arrows the game shows and turns it into steering through WayTo. Build and Play both advance the
 * game and add to one frame count, which limits the run and also times the pauses.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"
#include "game/interiors/Room.h"
#include "game/map/UI_Space.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/windows/BudowanieUI.h"
#include "tests/support/Hands.h"
#include "tests/support/Way.h"

namespace {

// Somebody who has never seen the game: he goes where the arrows point, fights what comes, and presses what a hand points at.
struct NewPlayer : Hands {
    NewPlayer(std::string name, With with, const Engine::Options& options) : Hands(with, options), name(std::move(name)) {}

    static MyShip_Manager& Ship() { return *MyShip_Manager::instance; }
    void Look(const std::string& what) { ++step, Picture("new-" + name + "-" + (step < 10 ? "0" : "") + std::to_string(step) + "-" + what); }

    static Ref<Object> Nearest(const std::vector<Ref<Object>>& things) {
        Ref<Object> nearest;
        for (const Ref<Object>& one : things) {
            if (one && one->Active() && (!nearest || Distance(one->Position(), Captain()->Position()) < Distance(nearest->Position(), Captain()->Position()))) nearest = one;
        }
        return nearest;
    }

    // Along the deck, through doors, and from deck to deck through a shaft.
    static Vector2 WayTo(Vector2 goal) {
        constexpr float Deck = 6, Standing = 1.15f;
        const Vector2 at = Captain()->Position().XY();
        // A deck begins 0.6 below its floor line: at a height of 5.5 he is already on deck 1, as
        // 6.1 / 6 is just above one.
        const float deck = std::floor((at.y + 0.6f) / Deck), wanted = std::floor((goal.y + 0.6f) / Deck);
        Vector2 next = goal;
        if (deck != wanted) {
            std::vector<Ref<Object>> shafts;
            for (const Ref<Room>& room : Ship().SO_ShipRooms->AllRoomsStatku) {
                if (room && room->object->name.starts_with("KorytarzPionowy")) shafts.push_back(room->object);
            }
            next.x = Nearest(shafts)->Get<Room>()->GetBounds().center.x;
            // He goes up or down only within half a unit of the shaft's middle. Just the sign
            // counts: from deck 0 to deck 2 this asks for 2 more, and the last line makes 1 of it.
            next.y = at.y + (std::fabs(next.x - at.x) > 0.5f ? 0 : wanted - deck);
        }
        constexpr float DoorHeight = 3, Beside = 1.7f;
        // To a goal more than 4.5 above the deck he rises 1.7 to the near side of it.
        if (deck == wanted && goal.y - deck * Deck > DoorHeight + 1.5f) next.x += at.x < goal.x ? -Beside : Beside;   // not from within a door
        Vector2 way = next - at;
        if (std::fabs(way.x) > (deck == wanted ? 0.5f : 1.5f)) way.y = deck * Deck + Standing - at.y;
        // Too high up, he first sinks straight down: at 4 on deck 0 with a distant goal, way.y is
        // 1.15 - 4 = -2.85, and the sideways part becomes zero.
        const bool falls = deck == wanted && way.y < -1;
        return {std::fabs(way.x) > 0.15f && !falls ? Clamp(way.x, -1.0f, 1.0f) : 0, std::fabs(way.y) > 0.25f ? Sign(way.y) : 0};
    }

    void PressThere(Vector2 at) {
        Steer({});
        Fire(false);
        if (with == With::Gamepad) Press(*pad, PadButton::A);
        else if (with == With::Finger) Tap(at);
        else Click(at);
        Run(1);
    }

    void Build() {
        // A flat 2.5 seconds at 60 frames, as long as the menu with one press takes. Without it a
        // window that stays open would keep Learn's loop going for ever.
        frames += 150;
        if (BudowanieUI::instance) {
            Run(1.5f);
            Look("menu");
            Ref<Object> hand = Find("PointingHand(Clone)");
            if (hand) PressThere(RectTransform::Of(*hand->Parent())->WorldCenter().XY());
        } else {
            Run(1);
            Look("place");
            const Ref<Object> plus = Nearest(Ship().MyShipSpamer->Buttons());
            if (plus) PressThere(Camera::Main()->WorldToScreen(plus->Position()).XY());
            Run(2);
        }
    }

    void Play() {
        const std::vector<Ref<Object>>& enemies = MyFunction::Shared()->EnemyList;
        const Ref<Object> enemy = Nearest(enemies);
        std::vector<Ref<Object>> shown;
        // Enemies that have pointers are left out, so that the goal is a task and not somebody to
        // shoot.
        for (const auto& [target, pointer] : PointerManager::instance->pointers) {
            if (std::ranges::find(enemies, target) == enemies.end()) shown.push_back(target);
        }
        const Ref<Object> goal = Nearest(shown);
        if (goal && goal->name != sought) {
            sought = goal->name;
            Look("goal");
        }
        const Vector3 way = enemy ? enemy->Position() - Captain()->Position() : Vector3();
        Fire(enemy && way.Length() < 12, enemy ? Camera::Main()->WorldToScreen(enemy->Position()).XY() : Vector2(), way.XY().Normalized());
        const bool there = goal && (Captain()->Get<PlayerStateMenager>()->IsRepairing() || Distance(goal->Position(), Captain()->Position()) < 2.5f);
        // At the goal he stands still for seven of every eight seconds and steers again in the
        // first, which corrects a stop a little off the right place.
        const bool waits = there && frames % 480 > 60;   // it happens by itself
        if (goal) Steer(waits ? Vector2() : WayTo(goal->Position().XY()));
        else if (enemy && way.Length() > 4) Steer(WayTo(enemy->Position().XY()));
        else Steer(frames % 240 < 20 ? Vector2(1, 0) : Vector2());
        for (int i = 0; i < 3; ++i) Frame();
        frames += 3;
    }

    // From the title to the map: within eight minutes.
    void Learn() {
        Use("Button_NEW_GAME");
        Use("Slot_01");
        if (with == With::Finger) {
            Run(2);
            Use("WindowTwoBtn_UI/Panel/Buttons/Right");
        }
        ASSERT_TRUE(RunUntil([] { return Scenes::IsLoaded("MyShip") && Captain() && Captain()->Active(); }, 30));
        // Only what Build and Play count uses up the limit; the wait for the ship above has its
        // own thirty seconds.
        while (!UI_Space::instance && frames < 8 * 60 * 60) {
            if (BudowanieUI::instance || Ship().ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::WtrakcieBudowania) Build();
            else Play();
        }
        Steer({});
        Run(1);
        Look("end");
        EXPECT_TRUE(UI_Space::instance) << "he looks for " << sought << " at " << Captain()->Position().x << " " << Captain()->Position().y;
        EXPECT_TRUE(log.empty()) << log[0];
    }

    std::string name, sought;
    int step = 0;
    long frames = 0;
};

}

TEST(OpeningByHand, MouseAndKeys) { NewPlayer("mouse", With::Mouse, {.width = 800, .height = 450}).Learn(); }
TEST(OpeningByHand, Gamepad) { NewPlayer("gamepad", With::Gamepad, {.width = 800, .height = 450}).Learn(); }
TEST(OpeningByHand, UprightPhone) { NewPlayer("upright", With::Finger, UprightPhone()).Learn(); }
TEST(OpeningByHand, WidePhone) { NewPlayer("wide", With::Finger, FlatPhone()).Learn(); }
