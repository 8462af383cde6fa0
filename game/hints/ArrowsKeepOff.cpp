#include "game/hints/ArrowsKeepOff.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/common/MyFunction.h"
#include "game/hints/KeptInSight.h"

DESCRIBE(ArrowsKeepOff, showsThrough)

Rect ArrowsKeepOff::Area() const {
    if (const Ref<RectTransform> box = object->Get<RectTransform>()) return box->WorldRect();
    const Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    if (!camera) return {};
    const Bounds text = object->Get<Renderer>()->WorldBounds();
    return Rect::FromCorners(camera->WorldToScreen(text.Min()).XY(), camera->WorldToScreen(text.Max()).XY());
}

// From the screen's edge towards its middle, until it has left that area: the arrow still lies where its target is.
static Vector2 Inwards(Vector2 place, const Rect& area) {
    const Vector2 way = Screen::Size() / 2 - place, low = area.Min(), high = area.Max();
    const float across = way.x == 0 ? Infinity : ((way.x > 0 ? high.x : low.x) - place.x) / way.x;
    const float along = way.y == 0 ? Infinity : ((way.y > 0 ? high.y : low.y) - place.y) / way.y;
    return place + way * std::min({across, along, 1.0f});
}

// Along that edge of the screen at which it lies, to the nearer end of that area where there is still room.
static Vector2 Aside(Vector2 place, const Rect& area, float room) {
    const Vector2 screen = Screen::Size(), off = place - screen / 2;
    const auto beside = [room](float at, float low, float high, float end) {
        const bool down = at - low < high - at ? low > room : high > end - room;
        return down ? low : high;
    };
    if (std::abs(off.x) * screen.y > std::abs(off.y) * screen.x) place.y = beside(place.y, area.y, area.Max().y, screen.y);
    else place.x = beside(place.x, area.x, area.Max().x, screen.x);
    return place;
}

// Past that area along the edge of the screen at which it lies, towards the middle of that edge.
static Vector2 Along(Vector2 place, const Rect& area) {
    const Vector2 screen = Screen::Size(), off = place - screen / 2;
    if (std::abs(off.x) * screen.y > std::abs(off.y) * screen.x) place.y = off.y < 0 ? area.Max().y : area.y;
    else place.x = off.x < 0 ? area.Max().x : area.x;
    return place;
}

static bool Covers(const Rect& area, Vector2 place) { return area.Overlaps(Rect(place.x, place.y, 0, 0)); }   // not at its rim

Vector2 ArrowsKeepOff::Clear(Vector2 place, float size, bool inSight, int tries) {
    const Vector2 begin = place;
    std::optional<Rect> first;   // what lies there
    const float height = static_cast<float>(Screen::height), around = std::max(0.05f * height, size / 2);
    const auto widened = [around](const Rect& area) { return Rect(area.x - around, area.y - around, area.width + 2 * around, area.height + 2 * around); };
    for (int pass = 0; pass < 2; ++pass) {   // away from one it may come to lie under another
        for (const Ref<ArrowsKeepOff>& one : Present) {
            if (inSight && one->showsThrough) continue;
            const Rect area = one->Area(), wide = widened(area);
            if (area.width <= 0 || !Covers(wide, place)) continue;   // a list without entries
            if (!first) first = wide;
            if (!inSight) place = Inwards(place, wide);
            else if (area.height > 1.5f * area.width) place.x = area.Center().x > static_cast<float>(Screen::width) / 2 ? wide.x : wide.Max().x;
            else place.y = !one->object->Get<RectTransform>() || area.Center().y > height / 2 ? wide.y : wide.Max().y;   // in the world in its own room
        }
        if (inSight) continue;
        for (const Rect& area : KeptInSight::Areas()) {
            if (Covers(widened(area), place)) place = Aside(place, widened(area), around);
        }
    }
    constexpr float Farthest = 0.3f;   // of the screen's height: from one to the next it would come to lie in the middle
    if (inSight || Distance(begin, place) < Farthest * height) return place;
    return first && tries > 1 ? Clear(Along(begin, *first), size, false, tries - 1) : begin;
}

bool ArrowsKeepOff::Cover(Vector3 thing) {
    constexpr float Mark = 0.1f;   // of the screen's height
    const Vector2 place = MyFunction::Shared()->WorldCamera()->WorldToScreen(thing).XY();
    return Clear(place, Mark * static_cast<float>(Screen::height), true) != place;
}

std::vector<Rect> ArrowsKeepOff::Beside(const Object& box) {
    std::vector<Rect> areas;
    for (const Ref<ArrowsKeepOff>& one : Present) {
        const Rect area = one->Area();
        if (!one->object->IsBelow(box) && area.width > 0 && one->object->Get<RectTransform>()) areas.push_back(area);
    }
    return areas;
}

std::optional<Vector2> ArrowsKeepOff::FreePlace(Vector2 size, std::optional<Vector2> now, const Object& box, const std::vector<Rect>& seen) {
    constexpr float Touching = 0.5f;   // pixels
    const Rect& screen = Screen::safeArea;
    const float middle = screen.Center().x, lowest = screen.y + (seen.empty() ? 0 : 0.7f * screen.height);
    std::vector<Rect> taken = Beside(box);
    std::vector<float> tops{screen.Max().y}, places{middle};
    if (now) tops.push_back(now->y + size.y / 2), places.push_back(now->x);
    taken.insert(taken.end(), seen.begin(), seen.end());
    for (const Rect& area : taken) {
        tops.push_back(area.y);
        places.push_back(area.x - size.x / 2);
        places.push_back(area.Max().x + size.x / 2);
    }
    std::ranges::sort(tops, std::greater());
    std::ranges::sort(places, {}, [&](float place) { return std::abs(place - middle); });
    std::optional<Vector2> nearest;
    for (float high : tops) {
        if (high - size.y < lowest) break;
        for (float place : places) {
            const Rect at(place - size.x / 2 + Touching, high - size.y + Touching, size.x - 2 * Touching, size.y - 2 * Touching);
            if (at.x < screen.x || at.Max().x > screen.Max().x || at.Max().y > screen.Max().y) continue;
            if (std::ranges::any_of(taken, [&](const Rect& area) { return area.Overlaps(at); })) continue;
            if (!now) return at.Center();
            if (!nearest || Distance(at.Center(), *now) < Distance(*nearest, *now)) nearest = at.Center();
        }
    }
    return nearest;
}
