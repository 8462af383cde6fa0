/*
 * Turns the velocity a walker wants into one that keeps it clear of its neighbours. OnEnable puts
 * it into a shared list; Avoid picks the nearest others from there, makes a line from each, and
 * hands the lines to Solve and, if that fails, to BreakLeast. What one walker's Avoid stores is
 * read by the others' calls, so the order of calls shows in the result.
 */
#include "engine/ai/Avoidance.h"

#include <algorithm>
#include <vector>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE(CrowdAvoidance, radius, lookAhead, priority, locked, patience, neighbours)

// Each pair of walkers splits the velocities that would make them collide between them: either one gets a line that its
// velocity must stay on the left of. The velocity nearest to the wanted one that keeps to all lines is taken; when there
// is none, the one that breaks them least.
struct Crowd {
    struct Line {
        Vector2 point, direction;
    };
    std::vector<CrowdAvoidance*> walkers;

    // Cuts the line to the stretch inside the circle of maxSpeed and left of all earlier lines,
    // then picks a point on it. Directions must have length 1: with point (0, 1), direction (1, 0)
    // and speed 2 the stretch runs from -1.73 to 1.73. False when nothing is left.
    static bool AlongLine(const std::vector<Line>& lines, size_t index, float maxSpeed, Vector2 wanted, bool farthest, Vector2& result) {
        const Line& line = lines[index];
        float along = Dot(line.point, line.direction);
        float discriminant = along * along + maxSpeed * maxSpeed - line.point.LengthSquared();
        if (discriminant < 0) return false;
        float root = std::sqrt(discriminant), low = -along - root, high = -along + root;
        for (size_t i = 0; i < index; ++i) {
            float denominator = Cross(line.direction, lines[i].direction), numerator = Cross(lines[i].direction, line.point - lines[i].point);
            // Nearly parallel lines don't cut each other: either the earlier one forbids this
            // whole line or it takes nothing away.
            if (std::fabs(denominator) <= 1e-5f) {
                if (numerator < 0) return false;
                continue;
            }
            float t = numerator / denominator;
            if (denominator >= 0) high = std::min(high, t);
            else low = std::max(low, t);
            if (low > high) return false;
        }
        float t = farthest ? (Dot(wanted, line.direction) > 0 ? high : low) : Clamp(Dot(line.direction, wanted - line.point), low, high);
        result = line.point + line.direction * t;
        return true;
    }

    // A result that keeps to the next line stays the best; otherwise the new best lies on that
    // line itself, so AlongLine is enough. Returns the first line that can't be kept, or
    // lines.size(). With farthest, wanted is a direction of length 1.
    static size_t Solve(const std::vector<Line>& lines, float maxSpeed, Vector2 wanted, bool farthest, Vector2& result) {
        result = farthest ? wanted * maxSpeed : ClampLength(wanted, maxSpeed);
        for (size_t i = 0; i < lines.size(); ++i) {
            if (Cross(lines[i].direction, lines[i].point - result) <= 0) continue;
            Vector2 before = result;
            if (!AlongLine(lines, i, maxSpeed, wanted, farthest, result)) {
                result = before;
                return i;
            }
        }
        return lines.size();
    }

    // Goes on from the line Solve failed at and passes over lines broken no more than worst. For a
    // worse one, each line in between marks where it and an earlier one are broken equally, and
    // the result moves as far to the allowed side as these let it.
    static void BreakLeast(const std::vector<Line>& lines, size_t from, float maxSpeed, Vector2& result) {
        float worst = 0;
        for (size_t i = from; i < lines.size(); ++i) {
            if (Cross(lines[i].direction, lines[i].point - result) <= worst) continue;
            std::vector<Line> between;
            for (size_t k = 0; k < i; ++k) {
                float cross = Cross(lines[i].direction, lines[k].direction);
                Line line;
                if (std::fabs(cross) <= 1e-5f) {
                    if (Dot(lines[i].direction, lines[k].direction) > 0) continue;
                    line.point = (lines[i].point + lines[k].point) * 0.5f;
                } else {
                    line.point = lines[i].point + lines[i].direction * (Cross(lines[k].direction, lines[i].point - lines[k].point) / cross);
                }
                line.direction = (lines[k].direction - lines[i].direction).Normalized();
                between.push_back(line);
            }
            Vector2 before = result;
            if (Solve(between, maxSpeed, lines[i].direction.Perpendicular(), true, result) < between.size()) result = before;
            worst = Cross(lines[i].direction, lines[i].point - result);
        }
    }
};

namespace {

Crowd crowd;
const EngineHook clear(Engine::Moment::ClearState, [] { crowd.walkers.clear(); });

}

void CrowdAvoidance::OnEnable() {
    position = object->Position();
    velocity = {};
    crowd.walkers.push_back(this);
}
void CrowdAvoidance::OnDisable() { std::erase(crowd.walkers, this); }

Vector2 CrowdAvoidance::Avoid(Vector2 at, Vector2 wanted, float maxSpeed) {
    position = at;
    idle = wanted.LengthSquared() < 1e-6f;
    if (locked) return velocity = {};
    struct Near {
        float squared;
        CrowdAvoidance* other;
    };
    // Kept between calls to spare allocations, so Avoid must not run on two threads at once.
    static std::vector<Near> near;
    near.clear();
    float reach = maxSpeed * lookAhead * 2 + radius * 2;
    for (CrowdAvoidance* other : crowd.walkers) {
        float squared = (other->position - position).LengthSquared();
        if (other != this && squared < reach * reach) near.push_back({squared, other});
    }
    size_t count = std::min(near.size(), static_cast<size_t>(std::max(neighbours, 0)));
    // The Id settles equal distances, so the choice doesn't hang on the order in which walkers
    // joined.
    std::partial_sort(near.begin(), near.begin() + static_cast<std::ptrdiff_t>(count), near.end(),
                      [](const Near& a, const Near& b) { return a.squared != b.squared ? a.squared < b.squared : a.other->Id() < b.other->Id(); });
    static std::vector<Crowd::Line> lines;
    lines.clear();
    for (size_t i = 0; i < count; ++i) {
        const CrowdAvoidance& other = *near[i].other;
        Vector2 apart = other.position - position, against = velocity - other.velocity;
        float both = radius + other.radius, squared = apart.LengthSquared();
        Crowd::Line line;
        Vector2 change;
        if (squared > both * both) {
            // Away from the cone of velocities that meet within the time looked ahead.
            Vector2 from = against - apart / lookAhead;
            float length = from.Length(), dot = Dot(from, apart);
            // The cone's tip is round; where it is the nearest edge this branch is taken,
            // elsewhere one of the two sides. With apart (4, 0), both 1, lookAhead 2 and against
            // (1.8, 0) the change is (-0.3, 0).
            if (dot < 0 && dot * dot > both * both * length * length) {
                Vector2 unit = length > 0 ? from / length : Vector2(0, 1);
                line.direction = {unit.y, -unit.x};
                change = unit * (both / lookAhead - length);
            } else {
                float leg = std::sqrt(squared - both * both);
                if (Cross(apart, from) > 0) line.direction = Vector2(apart.x * leg - apart.y * both, apart.x * both + apart.y * leg) / squared;
                else line.direction = -Vector2(apart.x * leg + apart.y * both, -apart.x * both + apart.y * leg) / squared;
                change = line.direction * Dot(against, line.direction) - against;
            }
        } else {
            // They overlap already: apart within a short time.
            constexpr float Soon = 0.1f;
            Vector2 from = against - apart / Soon;
            float length = from.Length();
            // Without a direction to part in, the lower Id goes right and the other left.
            Vector2 unit = length > 1e-5f ? from / length : Vector2(Id() < other.Id() ? 1.0f : -1.0f, 0);
            line.direction = {unit.y, -unit.x};
            change = unit * (both / Soon - length);
        }
        // Who has less priority gives way more, who stands about steps aside, and a locked one stays.
        float weight = Clamp(0.5f + (other.priority - priority) * 0.5f, 0.0f, 1.0f);
        if (idle != other.idle) weight = idle ? 0.9f : 0.1f;
        if (other.locked) weight = 1;
        line.point = velocity + change * weight;
        lines.push_back(line);
    }
    Vector2 result;
    size_t failed = Crowd::Solve(lines, maxSpeed, wanted, false, result);
    if (failed < lines.size()) Crowd::BreakLeast(lines, failed, maxSpeed, result);
    constexpr float GetsOn = 0.2f, Moment = 0.6f;   // of its speed at least; s
    // The count starts anew while the walker makes more than a fifth of its wanted speed the
    // wanted way. Held longer than patience, it goes as wanted despite all lines for 0.6 s: with
    // patience 1, from 1 to 1.6 s. With patience 0 it never does.
    const float now = Time::Now(), held = now - heldSince;
    if (idle || Dot(result, wanted) > GetsOn * wanted.LengthSquared() || held > patience + Moment) heldSince = now;
    else if (patience > 0 && held > patience) result = wanted;
    return velocity = result;
}
