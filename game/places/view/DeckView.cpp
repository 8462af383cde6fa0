#include "game/places/view/DeckView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"

DESCRIBE(DeckView, ships)

static constexpr float Smooth = 0.35f;   // s

bool DeckView::EnemyOn(float roof, float left, float right) const {
    constexpr float High = 6, Lingers = 5;   // world units above it; beyond the view's edge
    const float beside = watched ? Lingers : 0;
    const auto stands = [&](const Ref<Object>& enemy) {
        if (!enemy || !enemy->Active()) return false;
        const Vector2 place = enemy->Position().XY();
        return place.x > left - beside && place.x < right + beside && place.y > roof && place.y < roof + High;
    };
    const MyFunction& board = *MyFunction::Shared();
    return std::ranges::any_of(board.EnemyList, stands) || std::ranges::any_of(board.EnemyListOutside, stands);
}

bool DeckView::Frame() {
    constexpr float Deck = 9, Plate = 0.4f, Space = 2.2f, Sky = 3.2f, Fight = 7, Least = 16;   // world units: a room; beyond it where there is one more, and where not; the counters lie in the sky, above whom he fights there
    constexpr float Near = 6;   // world units from a hatch
    constexpr int Most = 2;                                             // decks to each side that may count
    const Ref<CameraRig> rig = object->Get<CameraRig>();
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (ships.empty() || !rig || !captain || !captain->Active() || !rig->HasTarget(captain)) return false;
    const Vector2 him = captain->Position().XY();
    constexpr float Beside = 2;   // world units: a deck that just comes into sight makes the view less wide, and would be gone again
    const float aside = rig->ScreenSize().x / 2 + Beside, left = object->Position().x - aside, right = object->Position().x + aside;
    float floor = Infinity;
    bool atHatch = false, leadsUp = false;   // in the floor he stands on; through the ceiling
    std::vector<Bounds> rooms;
    for (const Ref<DungeonCrator>& ship : ships) {
        if (!ship) continue;   // he has left it
        for (const auto* list : {&ship->spawnedRooms, &ship->spawnedDodatkoweRoomy}) {
            for (const Ref<Room>& room : *list) {
                if (!room) continue;
                const Bounds& one = rooms.emplace_back(room->GetBounds());
                if (him.x < one.Min().x || him.x > one.Max().x || him.y < one.Min().y || him.y > one.Min().y + Deck) continue;
                floor = one.Min().y;
                for (const Ref<ConnectionPoint>& way : room->ConnectionPoints) {
                    if (!way->isUsed_ || !way->Vertical()) continue;
                    if (way->connectionDirection == ConnectionPoint::ConnectionDirection::Up) leadsUp = true;
                    else atHatch = std::fabs(way->object->Position().x - him.x) < Near;
                }
            }
        }
    }
    if (floor == Infinity) return false;
    bool seen[2 * Most + 1] = {};
    for (const Bounds& one : rooms) {
        const int deck = static_cast<int>(std::lround((one.Min().y - floor) / Deck));
        if (std::abs(deck) <= Most && one.Max().x > left && one.Min().x < right) seen[deck + Most] = true;
    }
    const auto there = [&](int deck) { return std::abs(deck) <= Most && seen[deck + Most]; };
    if (Screen::Upright()) {   // always as much; the deck to which he may drop lies above stick and buttons
        constexpr float Thumbs = 5.4f;   // world units
        low = floor - (there(-1) ? Deck : 0) - Thumbs;
        high = low + Thumbs + 3 * Deck + Plate;
        return true;
    }
    constexpr float High = 5.5f;   // above his floor: in the upper half of the view the counters would hide him there
    constexpr float Stands = 1.7f, Hops = 3.5f;
    const bool seesAbove = std::fabs(floor + Deck - middle) <= std::fabs(floor - middle);
    const bool looksDown = atHatch && him.y < floor + (seesAbove ? Stands : Hops);   // whom he would drop among
    const bool above = there(1) && (!there(-1) || him.y > floor + High || (!looksDown && (leadsUp || seesAbove)));   // as it is, if that will do
    const int top = above ? 1 : 0, bottom = !above && there(-1) ? -1 : 0;
    const float roof = floor + Deck * static_cast<float>(top + 1);
    watched = !there(top + 1) && EnemyOn(roof, left, right);
    low = floor + Deck * static_cast<float>(bottom) - (there(bottom - 1) ? Plate : Space);
    high = roof + (there(top + 1) ? Plate : watched ? Fight : Sky);
    const float lacking = std::max(Least - (high - low), 0.0f) / 2;
    low -= lacking;
    high += lacking;
    return true;
}

float DeckView::OverrideHalfHeight(float wanted, float seconds) {
    constexpr float Near = 0.02f;
    if (!frames && !leaves) half = wanted, halfSpeed = 0;
    const bool framed = std::exchange(frames, Frame());
    leaves = !frames && (framed || leaves);
    half = SmoothDamp(half, frames ? (high - low) / 2 : wanted, halfSpeed, Smooth, seconds);
    if (leaves && std::fabs(half - wanted) < Near) leaves = false;
    return half;
}

Vector2 DeckView::OverridePosition(Vector2 wanted, float seconds) {
    if (!frames) {
        middle = wanted.y;
        middleSpeed = 0;
        return wanted;
    }
    middle = SmoothDamp(middle, (low + high) / 2, middleSpeed, Smooth, seconds);
    return {wanted.x, middle};
}
