/*
 * Places and sizes the icons of one area's route so that they stay apart and in view while the
 * camera moves. Initialize fixes for each icon an offset, a scale and a small drift of its own,
 * all drawn from the area's seed. Place then computes the positions anew from these in each frame
 * and corrects them step by step for the header, the bars, the window and the two places of a
 * choice. What lasts from frame to frame is the header weight and the two glides, lowered and
 * aside. SetChoiceTargets names the icons that must be seen as a pair, by index into the list that
 * Initialize fills, so it has to follow it.
 */
#include "game/map/route/MapRouteBranchLayout.h"

#include <algorithm>
#include <numeric>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/map/Iko_NaMapie.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/scenery/Parallaxa.h"

DESCRIBE(MapRouteBranchLayout)

// --- Once for an area

void MapRouteBranchLayout::Initialize(Vector3 centerT, const std::vector<Shared<Dane_O_Miejscu>>& places, const std::vector<Ref<Parallaxa>>& plans,
                                      int stages, int branchOrder, int areaSeed, const Settings& given) {
    settings = given;
    // The given settings are brought into range once, so the code for each frame can rely on an
    // ordered rectangle within the view, a padding that isn't negative and a tween that takes some
    // time.
    settings.miningHeaderExclusion = NormalizeViewportRect(given.miningHeaderExclusion);
    settings.miningHeaderPadding = std::max(0.0f, given.miningHeaderPadding);
    settings.miningHeaderTweenDuration = std::max(0.05f, given.miningHeaderTweenDuration);
    center = centerT;
    columnStep = settings.box.ColumnStep(stages);
    lane = 0.5f * settings.box.halfSize.y;

    std::vector<int> orders;
    for (const Shared<Dane_O_Miejscu>& place : places) orders.push_back(place->RouteOrder);
    const std::vector<Vector2> offsets = settings.box.GenerateOffsets(areaSeed, orders, stages, branchOrder);
    icons.clear();
    icons.resize(places.size());
    for (size_t i = 0; i < icons.size(); ++i) {
        // Where offsets or plans run short the icon keeps its defaults. Place passes over an icon
        // that has no plan.
        if (i < offsets.size()) icons[i].offset = offsets[i];
        if (i < plans.size()) icons[i].plan = plans[i];
    }
    // Needs the offsets and plans set above, since it measures how near the icons come to each
    // other.
    Size(places, areaSeed);
    // While this is set, a mining planet that starts under the header is moved aside at once
    // instead of sliding there in view.
    isInitializingLayout = true;
    Place();
    isInitializingLayout = false;
}

// Works in three steps: the sizes are drawn towards the middle one, each icon gets its share of
// drift, and then all shrink together until neighbours have room. The resulting scale is kept
// without the display factor, which Place applies in each frame.
void MapRouteBranchLayout::Size(const std::vector<Shared<Dane_O_Miejscu>>& places, int areaSeed) {
    const size_t count = icons.size();
    std::vector<float> radii;
    for (size_t i = 0; i < count; ++i) {
        Icon& icon = icons[i];
        icon.component = places[i]->ZespIkonkaNaMapie;
        icon.object = icon.component ? Ref<Object>(icon.component->object) : nullptr;
        icon.miningPlanet = places[i]->IsMiningPlanet();
        if (icon.component) icon.sprite = icon.component->Sprite;
        if (!icon.sprite && icon.object) icon.sprite = icon.object->GetBelow<SpriteRenderer>(true);
        icon.scale = icon.object ? icon.object->LocalScale() : Vector3(1, 1, 1);
        const Vector3 half = icon.sprite ? icon.sprite->WorldBounds().extents : Vector3();
        // The larger half side serves as radius. The lower limit keeps the divisions below away
        // from zero when an icon has no sprite.
        radii.push_back(std::max({half.x, half.y, 0.1f}));
    }
    if (radii.empty()) return;

    // Small ones grow and large ones shrink towards the middle size.
    std::vector<float> sorted = radii;
    std::ranges::sort(sorted);
    const float middle = sorted[count / 2];
    for (size_t i = 0; i < count; ++i) {
        // With a middle radius of 1, a radius of 1.5 becomes about 1.15, while 4 would become 1.62
        // and is held at 1.25, and 0.5 would become 0.78 and is held at 0.8. Larger icons thus
        // remain larger, or at least as large, but no longer dwarf the others.
        const float wanted = middle * Clamp(std::pow(radii[i] / middle, 0.35f), 0.8f, 1.25f);
        icons[i].scale *= wanted / radii[i];
        radii[i] = wanted;
    }

    std::vector<int> permutation(count);
    std::iota(permutation.begin(), permutation.end(), 0);
    // The shuffle gives each icon a rank of its own, the same one whenever the area is laid out.
    // The added number differs from the one in MapRouteGenerator::GenerateBranch, so that the two
    // do not draw the same sequence.
    SeededRandom random(static_cast<int32_t>(static_cast<uint32_t>(areaSeed) * 486187739u + 7919u));
    for (int i = static_cast<int>(count) - 1; i > 0; --i) {
        std::swap(permutation[static_cast<size_t>(i)], permutation[static_cast<size_t>(random.Range(0, i + 1))]);
    }
    const Vector2 most(std::min(0.28f * columnStep, 0.55f * settings.travel.x), std::min(0.35f * lane, 0.5f * settings.travel.y));
    // Ranks are spread evenly from -1 to 1: five icons get -1, -0.5, 0, 0.5 and 1 times the most.
    // A single icon is passed over, as count - 1 would be zero, and does not drift.
    for (size_t i = 0; i < count && count > 1; ++i) {
        icons[i].parallax = most * (-1 + 2 * static_cast<float>(permutation[i]) / static_cast<float>(count - 1));
    }

    std::vector<Vector2> offsets;
    std::vector<Ref<Parallaxa>> plans;
    for (const Icon& icon : icons) {
        offsets.push_back(icon.offset);
        plans.push_back(icon.plan);
    }
    const float uniform = CalculateUniformScale(radii, offsets, plans, settings.travel, columnStep, lane);
    for (size_t i = 0; i < count; ++i) {
        const float radius = uniform * radii[i];
        const bool planet = places[i]->Rodzaj == RodzajMiejsca::Rodzaj::Asteroida;
        // The limit gives a radius, and dividing by the present one turns it into a factor. The
        // radius cannot be zero, because both the evened radii and the uniform scale have lower
        // limits above it.
        icons[i].scale *= uniform * (planet ? LimitPlanetDisplayRadius(radius) / radius : 1);
        if (icons[i].object) icons[i].object->SetLocalScale(icons[i].scale);
    }
}

float MapRouteBranchLayout::CalculateUniformScale(const std::vector<float>& radii, const std::vector<Vector2>& offsets,
                                                  const std::vector<Ref<Parallaxa>>& plans, Vector2 travel, float columnStep, float lane) {
    if (radii.empty()) return 1;
    // No icon may outgrow its column or lane: with a column step of 3 and a lane of 2 the limit is
    // 2.7.
    const float limit = std::max(0.1f, std::min(0.9f * columnStep, 1.5f * lane));
    float scale = std::min(1.0f, limit / std::max(0.1f, *std::ranges::max_element(radii)));
    for (size_t i = 0; i < radii.size(); ++i) {
        for (size_t j = i + 1; j < radii.size(); ++j) {
            if (radii[i] + radii[j] <= 0) continue;
            Vector2 shift;
            if (plans[i] && plans[j]) {
                // Plans that move at different speeds bring two icons nearer to each other as the
                // camera travels. That possible approach is taken off the distance, but only up to
                // a share of the column or lane, so that it cannot shrink the icons without end.
                shift.x = std::min(travel.x * std::fabs(plans[i]->ParallaxEffect - plans[j]->ParallaxEffect), 0.24f * columnStep);
                shift.y = std::min(travel.y * std::fabs(plans[i]->ParlaaxEffectY - plans[j]->ParlaaxEffectY), 0.3f * lane);
            }
            // The gap stays positive even where two offsets nearly coincide, so the factor cannot
            // become zero or negative.
            const float gap = std::max(0.1f, Distance(offsets[i], offsets[j]) - shift.Length() - 0.2f);
            scale = std::min(scale, gap / (radii[i] + radii[j]));
        }
    }
    return std::max(0.01f, scale);
}

void MapRouteBranchLayout::SetChoiceTargets(const std::vector<Ref<Object>>& targets) {
    choiceIndices.clear();
    for (size_t i = 0; i < icons.size(); ++i) {
        if (icons[i].object && std::ranges::count(targets, icons[i].object) > 0) choiceIndices.push_back(i);
    }
    // Sorted by height, so that the first index is the lower place. SeparateChoices relies on this
    // order.
    std::ranges::sort(choiceIndices, {}, [this](size_t index) { return icons[index].offset.y; });
}

// --- Each frame

void MapRouteBranchLayout::LateUpdate() { Place(); }

// Takes the camera of the first plan that has one, and the main camera otherwise. The result may
// be absent, and Place checks for that.
Ref<Camera> MapRouteBranchLayout::MapCamera() const {
    for (const Icon& icon : icons) {
        if (icon.plan && icon.plan->Cam) return icon.plan->Cam->Get<Camera>();
    }
    return Camera::Main();
}

// The order of the steps matters. Each icon is first put where the route wants it, then the whole
// route is shifted, then single icons are pushed clear of the bars. The pair of a choice is
// separated twice: before the shifts are measured, and at the end, because the bars may have
// pushed the two together again.
void MapRouteBranchLayout::Place() {
    const Ref<Camera> camera = MapCamera();
    const Vector2 travel = settings.travel, half = settings.box.halfSize;
    Vector2 away;
    float display = 1;
    if (camera) {
        const Vector2 way = camera->object->Position() - center;
        // The route follows the camera up to the limit of its travel. Beyond that it stays behind
        // and leaves the view.
        away = {Clamp(way.x, -travel.x, travel.x), Clamp(way.y, -travel.y, travel.y)};
        const float view = camera->ShownHalfHeight();
        // Shrinks the route when the view is smaller than its box, but does not enlarge it. With a
        // half height of 8, an aspect of 0.5 and a box half as wide as 7.36, the width gives 3.68
        // / 7.36 = 0.5.
        display = std::min({1.0f, view * camera->Aspect() * 0.92f / std::max(0.1f, half.x), view * 0.72f / std::max(0.1f, half.y)});
    }
    for (Icon& icon : icons) {
        if (!icon.object || !icon.plan) continue;
        if (!icon.component) icon.object->SetLocalScale(icon.scale * display);
        else icon.component->SetMapDisplayScale(icon.scale * display);
        if (icon.component && camera) ShrinkBetweenTheBars(icon, icon.scale * display, *camera);
        // The drift grows with the camera's way: halfway to the limit an icon has gone half of its
        // share. The lower bound prevents a division by zero when no travel is allowed.
        const Vector2 drift(icon.parallax.x * away.x / std::max(travel.x, 0.001f), icon.parallax.y * away.y / std::max(travel.y, 0.001f));
        icon.object->SetPosition(center + Vector3(away + (icon.offset + drift) * display));
        if (icon.miningPlanet && camera) UpdateMiningPlanetHeaderClearance(icon, *camera);
    }
    if (!camera || icons.empty()) return;
    SeparateChoices(*camera);
    // Lets both shifts glide at half a view height per second, in real time. They are measured on
    // positions that do not contain them yet; measured afterwards, each shift would remove its own
    // cause and the route would swing back.
    const float step = Time::RealDelta() * camera->ShownHalfHeight();
    lowered = MoveTowards(lowered, TooHigh(*camera), step);
    aside = MoveTowards(aside, BelowTheWindow(*camera), step);
    const Icon& last = icons.back();   // the mining planet, if there is one: it makes room for whom the bar has pushed down onto it
    float pushed = 0;
    for (const Icon& icon : icons) {
        if (!icon.object || !icon.plan) continue;
        const Vector3 place = icon.object->Position() - Vector3(aside, lowered + (icon.miningPlanet ? pushed : 0), 0);
        icon.object->SetPosition(place);
        // On an upright screen the icons take the common shift alone; the bars and the room for
        // the mining planet do not count there.
        if (Screen::Upright()) continue;
        ClearTheBars(icon, *camera);
        const bool chosen = icon.component && icon.component->SelectionEnlarged();   // it lies over others anyway
        if (chosen || !last.miningPlanet || icon.miningPlanet || !last.sprite || !icon.sprite) continue;
        const Bounds above = icon.sprite->WorldBounds(), mine = last.sprite->WorldBounds();
        // The planet gives way by the smaller of two lengths: how far the bar pushed the icon
        // down, and how deep the two overlap. An icon pushed down by 0.8 that overlaps by 0.5
        // moves the planet by 0.5. As the planet comes last in the list, the largest value is
        // known when its turn comes.
        if (above.Overlaps(mine)) pushed = std::max(pushed, std::min(place.y - icon.object->Position().y, mine.Max().y - above.Min().y));
    }
    SeparateChoices(*camera);
}

// --- The mining planet leaves the screen's head free

Rect MapRouteBranchLayout::NormalizeViewportRect(Rect rect) {
    // A negative size is allowed and means that the rectangle extends the other way: a start of
    // 0.9 with a size of -0.4 becomes 0.5 to 0.9. Both ends are held within the view.
    auto low = [](float start, float size) { return Clamp01(std::min(start, start + size)); };
    auto high = [](float start, float size) { return Clamp01(std::max(start, start + size)); };
    return Rect::FromCorners({low(rect.x, rect.width), low(rect.y, rect.height)}, {high(rect.x, rect.width), high(rect.y, rect.height)});
}

Rect MapRouteBranchLayout::GetViewportBounds(const Icon& icon, const Camera& camera) {
    // Without a sprite the icon counts as a single point at its position.
    if (!icon.sprite) return Rect::FromCorners(camera.WorldToViewport(icon.object->Position()).XY(), camera.WorldToViewport(icon.object->Position()).XY());
    const Bounds area = icon.sprite->WorldBounds();
    return Rect::FromCorners(camera.WorldToViewport(area.Min()).XY(), camera.WorldToViewport(area.Max()).XY());
}

// Offers two ways out of the zone, to the left and downwards, and drops one that would push the
// icon over the edge of the view. The shorter way wins unless the preferred one is possible. For
// an icon 0.2 wide and high at (0.7, 0.8) and a zone beginning at x 0.6 and y 0.85, left costs
// 0.201 and down 0.051, so it goes down. Without a way out, target is left as it was.
MapRouteBranchLayout::HeaderExitDirection MapRouteBranchLayout::TryGetHeaderExit(Rect icon, Rect zone, HeaderExitDirection preferred, Vector2& target) {
    using enum HeaderExitDirection;
    constexpr float Gap = 0.001f;
    const Vector2 half = icon.Size() * 0.5f, middle = icon.Center();
    const Vector2 left(zone.x - half.x - Gap, middle.y), below(middle.x, zone.y - half.y - Gap);
    const bool canLeft = left.x >= half.x, canBelow = below.y >= half.y;
    if (!canLeft && !canBelow) return None;
    HeaderExitDirection way = canLeft && (!canBelow || middle.x - left.x <= middle.y - below.y) ? Left : Below;
    if (preferred == Left && canLeft) way = Left;
    if (preferred == Below && canBelow) way = Below;
    target = way == Left ? left : below;
    return way;
}

void MapRouteBranchLayout::UpdateMiningPlanetHeaderClearance(Icon& icon, const Camera& camera) {
    const Vector3 at = camera.WorldToViewport(icon.object->Position());
    // A point behind the camera has no useful place in the view.
    if (at.z <= 0) return;
    HeaderClearanceState& state = icon.header;
    // The index is worked out from the address, so the icon passed in must be an element of icons
    // and not a copy.
    const size_t index = static_cast<size_t>(&icon - icons.data());
    const float padding = settings.miningHeaderPadding;
    const Rect area = GetViewportBounds(icon, camera), head = settings.miningHeaderExclusion;
    const Rect zone(head.x - padding, head.y - padding, head.width + 2 * padding, head.height + 2 * padding);
    Vector2 target;
    // Tested at the position that Place has just computed, before the icon is moved aside.
    // Otherwise it would count as free once it had moved, and would swing to and fro.
    const bool inside = area.Overlaps(zone);
    // A tween starts when the state changes, not in each frame. The direction is kept when the
    // icon is free again, so that it returns the way it went.
    if (inside && !state.IsAvoiding) {
        const HeaderExitDirection way = TryGetHeaderExit(area, zone, HeaderExitDirection::None, target);
        if (way == HeaderExitDirection::None) return;
        state.IsAvoiding = true;
        state.Direction = way;
        TweenHeaderClearance(index, 1);
    } else if (!inside && state.IsAvoiding) {
        state.IsAvoiding = false;
        TweenHeaderClearance(index, 0);
    }
    if (state.Weight <= 0 || TryGetHeaderExit(area, zone, state.Direction, target) == HeaderExitDirection::None) return;
    // At a weight of 0.5 the icon stands halfway to the exit. The difference is measured from the
    // middle of the sprite but added to the object's position, as the two need not coincide.
    const Vector2 moved = at.XY() + (target - area.Center()) * state.Weight;
    icon.object->SetPosition(camera.ViewportToWorld({moved.x, moved.y, at.z}));
}

void MapRouteBranchLayout::TweenHeaderClearance(size_t index, float weight) {
    HeaderClearanceState& state = icons[index].header;
    // The former tween ends first, so that two do not write the same weight. The new one starts
    // from the present weight, which lets the planet turn back midway without a jump.
    state.Tween.Kill();
    if (isInitializingLayout) {
        state.Weight = weight;
        return;
    }
    state.Tween = Tweens::To(this, [this, index] { return icons[index].header.Weight; }, [this, index](float now) { icons[index].header.Weight = now; }, weight,
                             settings.miningHeaderTweenDuration);
    state.Tween.SetEase(Ease::InOutSine).SetRealTime();
}

// --- A choice must be seen as one

void MapRouteBranchLayout::SeparateChoices(const Camera& camera) {
    constexpr float Apart = 0.24f;   // of the view's height
    // Anything but a pair is left alone, so a route without a fork is not touched.
    if (choiceIndices.size() != 2) return;
    const Ref<Object>&lower = icons[choiceIndices[0]].object, &upper = icons[choiceIndices[1]].object;
    const Vector3 a = camera.WorldToViewport(lower->Position()), b = camera.WorldToViewport(upper->Position());
    if (b.y - a.y >= Apart) return;
    // Places at heights 0.5 and 0.6 have their middle at 0.55 and move to 0.43 and 0.67. The
    // limits on the middle keep the pair between 0.15 and 0.85 of the view.
    const float middle = Clamp((a.y + b.y) / 2, 0.27f, 0.73f);
    lower->SetPosition(camera.ViewportToWorld({a.x, middle - Apart / 2, a.z}));
    upper->SetPosition(camera.ViewportToWorld({b.x, middle + Apart / 2, b.z}));
}

// A place, with frame and marks while it is chosen, lies between the bar above and the buttons below.
static constexpr float Buttons = 0.16f, Bar = 0.84f;   // of the view's height

void MapRouteBranchLayout::ShrinkBetweenTheBars(const Icon& icon, Vector3 scale, const Camera& camera) {
    // Half the frame lies below the icon's middle and the rest above it. With a half height of 8
    // the room is 16 * 0.68 = 10.88, so an icon that needs 12 is scaled by about 0.91.
    const float height = icon.component->HeightAbove() + icon.component->FrameWidth() / 2, room = 2 * camera.ShownHalfHeight() * (Bar - Buttons);
    if (height > room) icon.component->SetMapDisplayScale(scale * (room / height));
}

void MapRouteBranchLayout::ClearTheBars(const Icon& icon, const Camera& camera) {
    const Vector3 middle = icon.object->Position(), seen = camera.WorldToViewport(middle);
    // Gives the world height of a share of the view at the icon's own depth.
    auto at = [&](float share) { return camera.ViewportToWorld({seen.x, share, seen.z}).y; };
    const bool chosen = icon.component && icon.component->SelectionEnlarged();
    const float size = chosen ? 1 : 1 / Iko_NaMapie::Enlarged;
    const float below = icon.component ? size * icon.component->FrameWidth() / 2 : 0, above = chosen ? icon.component->HeightAbove() : below;
    // The lower limit is applied last, so it wins if an icon does not fit between the two.
    icon.object->SetPosition({middle.x, std::max(std::min(middle.y, at(Bar) - above), at(Buttons) + below), middle.z});
}

// On an upright screen the window that tells of one place must not hide the other.
float MapRouteBranchLayout::TooHigh(const Camera& camera) const {
    // The result is negative when the pair lies below this height; Place subtracts it, which then
    // raises the route.
    constexpr float Free = 0.42f;    // of the view's height: the middle between that window and the buttons
    if (choiceIndices.size() != 2 || !Screen::Upright()) return 0;
    const Vector3 middle = (icons[choiceIndices[0]].object->Position() + icons[choiceIndices[1]].object->Position()) * 0.5f;
    const Vector3 seen = camera.WorldToViewport(middle);
    return middle.y - camera.ViewportToWorld({seen.x, Free, seen.z}).y;
}

// Beside the route a window tells of one place: the others make room for it.
float MapRouteBranchLayout::BelowTheWindow(const Camera& camera) const {
    constexpr float Gap = 0.01f, Buttons = 0.08f;   // of the view's width: before the window, and for the way to other areas
    const Ref<OknoZOpisem>& told = OknoZOpisem::ofPlace;
    if (Screen::Upright() || !told || !told->object->Active()) return 0;
    const Rect window = told->Okno->WorldRect();
    const float width = static_cast<float>(Screen::width);
    // Both are in pixels: over is how far an icon at the window's height reaches past its left
    // edge, gap included, and left is where the leftmost icon begins.
    float over = 0, left = width;
    for (const Icon& icon : icons) {
        if (!icon.sprite || !icon.object->Active()) continue;
        const Vector3 middle = icon.object->Position(), half = icon.sprite->WorldBounds().extents;
        const Vector2 low = camera.WorldToScreen(middle - half).XY(), high = camera.WorldToScreen(middle + half).XY();
        left = std::min(left, low.x);
        if (high.y > window.y && low.y < window.Max().y) over = std::max(over, high.x + Gap * width - window.x);
    }
    // The route moves left as far as the window demands, but no further than the space kept at the
    // left edge allows. On a screen 1920 wide, with the window at 1400 and an icon reaching 1450,
    // over is 69.2; a leftmost icon at 300 would allow 146.4, so 69.2 pixels remain, which in a
    // view 32 units wide are about 1.15 units.
    return std::max(std::min(over, left - Buttons * width), 0.0f) / width * camera.ShownSize().x;
}
