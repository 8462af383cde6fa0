/*
 * Tells where a place lies relative to a ladder, which ladder joins two places, and who may climb.
 * Holds lies within Beside, and Beside within Around, so a change to Beside shifts all three.
 */
#include "engine/ai/Ladder.h"

#include <algorithm>
#include <cmath>

#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"

DESCRIBE(Ladder, height, middle)

static constexpr float Step = 0.25f;   // world units above a floor, or below it

bool Ladder::Holds(Vector2 place) const {
    constexpr float Aside = 0.4f;
    return Beside(place) && std::fabs(place.x - Foot().x) < Aside;
}

bool Ladder::Beside(Vector2 place) const {
    constexpr float Near = 3;
    return std::fabs(place.x - Foot().x) < Near && place.y > Foot().y + Step && place.y < Head().y - Step;
}

bool Ladder::Around(Vector2 place) const {
    constexpr float Near = 1.5f, Floor = 1;
    return Beside(place) || (std::fabs(place.x - Foot().x) < Near && place.y > Foot().y - Floor && place.y < Head().y + Floor);
}

bool Ladder::Take(const Ref<PathAgent>& who, bool up) {
    // Climbers don't sign off: whoever is gone, climbs elsewhere or asks again is dropped here, at
    // the next request.
    std::erase_if(climbers, [&](const Climber& one) { return !one.who || one.who == who || one.who->Climbs() != this; });
    // Several may climb in one direction. Who is on it already gets his turn even against others,
    // or he would be stuck there.
    if (!Holds(who->Position()) && std::ranges::any_of(climbers, [&](const Climber& one) { return one.up != up; })) return false;
    climbers.push_back({who, up});
    return true;
}

Ref<Ladder> Ladder::At(Vector2 place) {
    const auto found = std::ranges::find_if(Present, [&](const Ref<Ladder>& one) { return one->Holds(place); });
    return found == Present.end() ? nullptr : *found;
}

Ref<Ladder> Ladder::Between(Vector2 from, Vector2 to) {
    constexpr float Opening = 4;   // world units: so far beside it at most
    Ref<Ladder> nearest;
    float least = Opening;
    for (const Ref<Ladder>& one : Present) {
        const float floor = one->Through();
        if ((from.y < floor) == (to.y < floor)) continue;
        // Where the way crosses the floor: from (0, 0) to (4, 8) with the floor at 6, x is 3. The
        // check above rules out equal heights, and so a division by zero.
        const float aside = std::fabs(Lerp(from, to, (floor - from.y) / (to.y - from.y)).x - one->Foot().x);
        if (aside >= least) continue;
        least = aside;
        nearest = one;
    }
    return nearest;
}
