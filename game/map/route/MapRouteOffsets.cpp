/*
 * Turns the stage numbers of an area's places into positions in a box, the same ones whenever seed
 * and settings are the same. GenerateOffsets sets aside the places off the route, lets Placing
 * scatter the others column by column, and then puts those set aside on the freest point of a
 * grid. Placing draws from one seeded sequence, so an added, dropped or reordered draw changes
 * what comes after it. Random tries come first; fixed heights take over where they fail.
 */
#include "game/map/route/MapRouteOffsets.h"

#include <algorithm>
#include <array>

#include "engine/math/Random.h"

namespace {

// An empty range draws nothing: without horizontal jitter the sequence is used up more slowly, and
// the heights change too.
float Range(SeededRandom& random, float minimum, float maximum) {
    return minimum >= maximum ? minimum : minimum + (maximum - minimum) * static_cast<float>(random.Sample());
}

// Lays out one area, place by place. What it draws, and in which order, decides how every area looks.
class Placing {
public:
    // `orders` is kept by reference and has to outlive this object. The seed is mixed as unsigned,
    // where overflow wraps instead of being undefined.
    Placing(const MapRouteOffsets& settings, int areaSeed, const std::vector<int>& orders, int stages)
        : orders(orders), stages(stages), random(static_cast<int32_t>(static_cast<uint32_t>(areaSeed) * 486187739u + 104729u)) {
        settings.GetHorizontalBounds(left, right);
        step = settings.ColumnStep(stages);
        reach = std::max(0.1f, settings.halfSize.y - std::max(0.0f, settings.mapSafePadding));
        vertical = std::min(std::fabs(settings.verticalJitter), reach);
        horizontal = std::min(std::fabs(settings.horizontalJitter), 0.18f * step);
        // Before sideways jitter, places in neighbouring columns are at most the root of step² +
        // (2 * vertical)² apart, so a larger minimum could not be met. With the default settings
        // and 5 stages, step is 2.48 and vertical 3: the limit is 6.17 and the wanted 3 stands.
        float most = std::max(0.1f, 0.95f * std::sqrt(step * step + 4 * vertical * vertical));
        distance = settings.minimumNodeDistance < 0 ? 0 : std::min(settings.minimumNodeDistance, most);
        separation = Clamp(std::max(distance, settings.branchVerticalSeparation), 0.1f, 2 * reach);
    }

    std::vector<Vector2> Run(int branchOrder) {
        for (size_t i = 0; i < orders.size(); ++i) placed.push_back(PlaceNext(i));
        // Comes last, since the pair is checked against the stages on both sides, which must be
        // placed by then.
        SplitFork(branchOrder);
        return placed;
    }

private:
    float Column(int order) const { return left + step * static_cast<float>(std::clamp(order, 0, std::max(0, stages - 1))); }
    float Inside(float x) const { return Clamp(x, left, right); }

    Vector2 PlaceNext(size_t index) {
        const float column = Column(orders[index]);
        for (int tries = 0; tries < 64; ++tries) {
            float dx = Range(random, -horizontal, horizontal), dy = Range(random, -vertical, vertical);
            Vector2 at(Inside(column + dx), Clamp(dy, -reach, reach));
            if (!WouldMakeFlatTriple(index, at.y) && IsFarEnough(index, at)) return at;
        }
        constexpr std::array Heights = {0.0f, 0.45f, -0.35f, 0.75f, -0.75f, 1.0f, -1.0f};
        for (size_t i = 0; i < Heights.size(); ++i) {
            Vector2 at(column, reach * Heights[(index + i) % Heights.size()]);
            if (!WouldMakeFlatTriple(index, at.y) && IsFarEnough(index, at)) return at;
        }
        // Nothing fits: both checks are dropped, and three heights in turn keep neighbours in the
        // list off one level.
        return {column, reach * Heights[index % 3]};
    }

    // Three stages in a row on one level look like a shelf.
    bool WouldMakeFlatTriple(size_t index, float y) const {
        if (index < 2 || orders[index] != orders[index - 1] + 1 || orders[index - 1] != orders[index - 2] + 1) return false;
        const float tolerance = std::max(0.25f, 0.18f * vertical);
        // Heights are compared from one place to the next, so a gentle slope counts as flat too:
        // with a vertical jitter of 3 the tolerance is 0.54, and 0, 0.5, 1 is refused.
        return std::fabs(y - placed[index - 1].y) < tolerance && std::fabs(placed[index - 1].y - placed[index - 2].y) < tolerance;
    }

    bool IsFarEnough(size_t index, Vector2 at) const { return IsFarEnoughFromOtherStages(orders[index], at); }

    bool IsFarEnoughFromOtherStages(int order, Vector2 at) const {
        for (size_t i = 0; i < placed.size(); ++i) {
            // Places of the same stage are passed over; the gap within a fork is left to
            // SplitFork.
            if (orders[i] != order && (placed[i] - at).LengthSquared() < distance * distance) return false;
        }
        return true;
    }

    // The two places of a fork stand one above the other.
    void SplitFork(int branchOrder) {
        // Expects the first `stages` entries to be stages 0, 1, 2 and so on, one each, with the
        // fork's second place after them: in 0, 1, 2, 1 with three stages, entries 1 and 3 are the
        // pair.
        if (branchOrder < 0 || branchOrder >= stages || orders.size() <= static_cast<size_t>(stages)) return;
        auto side = std::find(orders.begin() + stages, orders.end(), branchOrder);
        if (side == orders.end()) return;
        Vector2 &main = placed[static_cast<size_t>(branchOrder)], &other = placed[static_cast<size_t>(side - orders.begin())];
        const float column = left + step * static_cast<float>(branchOrder);
        const float extra = std::max(0.0f, std::min(0.35f * vertical, 2 * reach - separation));
        auto fits = [&](Vector2 at) { return IsFarEnoughFromOtherStages(branchOrder, at); };

        for (int tries = 0; tries < 96; ++tries) {
            // The middle stays `half` away from both edges: with a reach of 4.2 and a half of 2 it
            // lies within -2.2 and 2.2, so neither place leaves the box.
            float half = (separation + Range(random, 0, extra)) * 0.5f, middle = Range(random, half - reach, reach - half);
            float way = random.Range(0, 2) == 1 ? -half : half;
            float dx1 = Range(random, -horizontal, horizontal), dx2 = Range(random, -horizontal, horizontal);
            Vector2 a(Inside(column + dx1), middle + way), b(Inside(column + dx2), middle - way);
            if (!fits(a) || !fits(b)) continue;
            main = a;
            other = b;
            return;
        }
        constexpr std::array Heights = {-1.0f, -0.75f, -0.5f, -0.25f, 0.0f, 0.25f, 0.5f, 0.75f, 1.0f};
        const std::array sideways = {0.0f, -horizontal, horizontal};
        for (float low : Heights) {
            // Runs against `low`, so the widest pair comes first. With a reach of 4.2 and a
            // separation of 3.5, -1 is tried with 1 down to 0; -0.25 would be only 3.15 away.
            for (size_t i = Heights.size(); i-- > 0;) {
                const float high = Heights[i];
                if (std::fabs(reach * low - reach * high) < separation) continue;
                for (float xa : sideways) {
                    Vector2 a(Inside(column + xa), reach * low);
                    if (!fits(a)) continue;
                    for (size_t j = sideways.size(); j-- > 0;) {
                        Vector2 b(Inside(column + sideways[j]), reach * high);
                        if (!fits(b)) continue;
                        main = a;
                        other = b;
                        return;
                    }
                }
            }
        }
        // Too narrow for that, as on an upright screen: where most room is. Two places on one spot would shrink all to nothing.
        float most = 0;
        for (float low : Heights) {
            for (float high : Heights) {
                const Vector2 a(column, reach * low), b(column, reach * high);
                const float room = std::min({Distance(a, b), RoomAt(branchOrder, a), RoomAt(branchOrder, b)});
                // The tightest of the three distances counts. As `most` starts at 0, a pair on one
                // spot is never taken.
                if (room <= most) continue;
                most = room;
                main = a;
                other = b;
            }
        }
    }

    // To the nearest place of another stage.
    float RoomAt(int order, Vector2 at) const {
        float room = Infinity;
        for (size_t i = 0; i < placed.size(); ++i) {
            if (orders[i] != order) room = std::min(room, Distance(placed[i], at));
        }
        return room;
    }

    const std::vector<int>& orders;
    int stages;
    SeededRandom random;
    std::vector<Vector2> placed;
    float left = 0, right = 0, step = 0, reach = 0, vertical = 0, horizontal = 0, distance = 0, separation = 0;
};

// Of a grid over the area, the point farthest from all places.
Vector2 FreestPoint(const std::vector<Vector2>& places, float left, float right, float reach) {
    constexpr int Columns = 25, Rows = 17;
    Vector2 best;
    float most = -1;
    for (int i = 0; i < Columns; ++i) {
        for (int j = 0; j < Rows; ++j) {
            Vector2 at(left + (right - left) * static_cast<float>(i) / (Columns - 1), 2 * reach * static_cast<float>(j) / (Rows - 1) - reach);
            float room = places.empty() ? 1 : Infinity;
            for (Vector2 place : places) room = std::min(room, (place - at).LengthSquared());
            if (room <= most) continue;
            most = room;
            best = at;
        }
    }
    return best;
}

}

void MapRouteOffsets::GetHorizontalBounds(float& left, float& right) const {
    const float padding = std::max(0.0f, mapSafePadding);
    left = padding - 0.52f * halfSize.x;
    right = 0.44f * halfSize.x - padding;
    // Padding can eat up a narrow box: a half width of 1.5 with a padding of 0.8 gives 0.02 and
    // -0.14, so -0.375 and 0.375 are taken instead.
    if (right > left) return;
    left = -0.25f * halfSize.x;
    right = 0.25f * halfSize.x;
}

float MapRouteOffsets::ColumnStep(int stages) const {
    float left, right;
    GetHorizontalBounds(left, right);
    return (right - left) / static_cast<float>(std::max(1, stages - 1));
}

std::vector<Vector2> MapRouteOffsets::GenerateOffsets(int areaSeed, const std::vector<int>& routeOrders, int stages, int branchOrder) const {
    if (routeOrders.empty() || stages <= 0) return {};
    std::vector<int> onRoute;
    for (int order : routeOrders) {
        if (order >= 0) onRoute.push_back(order);
    }
    const std::vector<Vector2> route = Placing(*this, areaSeed, onRoute, stages).Run(branchOrder);
    if (onRoute.size() == routeOrders.size()) return route;
    float left, right;
    GetHorizontalBounds(left, right);
    const Vector2 free = FreestPoint(route, left, right, std::max(0.1f, halfSize.y - std::max(0.0f, mapSafePadding)));
    std::vector<Vector2> all;
    size_t next = 0;
    // Puts the results back in the caller's order: 0, -1, 1 gives route[0], the free point,
    // route[1].
    for (int order : routeOrders) all.push_back(order < 0 ? free : route[next++]);
    return all;
}
