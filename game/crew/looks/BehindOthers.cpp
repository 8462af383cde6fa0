/*
 * Tints a skeleton darker while another figure overlaps it, and fades the tint out afterwards.
 */
#include "game/crew/looks/BehindOthers.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/save/MyFunction.h"

DESCRIBE(BehindOthers)

bool BehindOthers::Covered() const {
    constexpr float Wide = 1.6f, High = 2.2f, Middle = 1.15f;   // world units: of two bodies that touch; above his feet
    const Vector2 here = object->Position().XY() + Vector2(0, Middle);
    const auto covers = [&](const Ref<Object>& one) {
        if (!one || !one->Active()) return false;
        const Vector2 off = one->Position().XY() - here;
        // Measured between the middles of both bodies: 1.5 aside and 2 above still covers, 1.7
        // aside doesn't.
        return std::fabs(off.x) < Wide && std::fabs(off.y) < High;
    };
    const MyFunction& board = *MyFunction::Shared();
    return covers(board.Player) || std::ranges::any_of(board.EnemyList, covers);
}

void BehindOthers::Show(float part) {
    constexpr Color Darkest{0.7f, 0.66f, 0.84f};
    const Ref<Skeleton> figure = object->Get<Skeleton>();
    // The colour is replaced only if it is still the one set last time, computed from the same
    // dark. That is why dark may change only after this line.
    if (figure->color == Lerp(Color::White, Darkest, dark)) figure->color = Lerp(Color::White, Darkest, part);   // who burns has a colour of his own
    dark = part;
}

void BehindOthers::LateUpdate() {
    constexpr float Fades = 0.25f;   // s
    const float part = MoveTowards(dark, Covered() ? 1.0f : 0.0f, Time::Delta() / Fades);
    if (part != dark) Show(part);
}

// No LateUpdate follows to fade the tint, so it goes at once.
void BehindOthers::OnDisable() { Show(0); }
