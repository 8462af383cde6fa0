/*
 * Keeps one arrow for each target and places it anew every frame. AddPointer() takes the arrow
 * from a pool and RemovePointer() gives it back; LateUpdate() runs Place() for those whose target
 * is active, removes the others, and then lets HideCrowded() thin out what overlaps. Place() asks
 * for the way to the target, puts a hatch before it when a ladder has to be taken first, and hands
 * over to PlaceInSight() or PlaceAtEdge(), mostly by whether the next stop can be seen.
 * MyFunction's methods at the end keep their own list of the targets they added.
 */
#include "game/hints/PointerManager.h"

#include <algorithm>

#include "engine/ai/Ladder.h"
#include "engine/ai/Paths.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/common/ExtensionMethods.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/common/OnLayer.h"
#include "game/hints/ArrowSign.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hints/KeptInSight.h"

DESCRIBE(PointerManager, myFunction, RegularArrow, SmallArrow, SmallArrowRed, ShipArrow, EnemyArrow, Celowniczek, CarryDestinationArrow)
DESCRIBE(Pointer_Manager)

static void GiveArrowBack(const Ref<Object>& arrow) {
    if (arrow) Pools::Get("GUI").GiveBack(arrow);
}

void PointerManager::AddPointer(Ref<Object> target, Ref<Object> pointerPrefab, bool rotate, bool indicateDirectionIfOffScreen,
                                bool showPointerWhenOnScreen, float offsetFromEdgeT, bool PowiekszajGdyPozaEkranem, bool respectSafeArea) {
    if (!target || !pointerPrefab) {
        Log::Warning("Target or PointerZesp is null. Pointer not added.", this);
        return;
    }
    if (IsThisTargetOnTheList(target)) {
        Log::Warning("A pointer for this target already exists. Updating existing pointer.", this);
        // The old arrow goes back first, or the assignment below would overwrite the map's
        // reference to it and the pool would not get it back.
        RemovePointer(target);
    }
    constexpr Vector3 OutOfSight{8000, 8000, 0};
    Ref<Object> arrow = Pools::Get("GUI").Take(pointerPrefab, OutOfSight, {}, myFunction->UIPool() ? myFunction->UIPool()->object : nullptr);
    if (const Ref<Object> thing = arrow->FindChild("Sign/Thing")) thing->Get<Picture>()->SetSprite(ArrowSign::PictureOf(*target));
    pointers[target] = {arrow, rotate, indicateDirectionIfOffScreen, showPointerWhenOnScreen, offsetFromEdgeT, PowiekszajGdyPozaEkranem, respectSafeArea, pointerPrefab};
}

void PointerManager::RemovePointer(Ref<Object> target) {
    const Pointer* pointer = pointers.Find(target);
    if (!pointer) return;
    GiveArrowBack(pointer->PointerZesp);
    pointers.Remove(target);
}

bool PointerManager::IsSeen(const Ref<Object>& target) const {
    const Pointer* pointer = pointers.Find(target);
    return pointer && pointer->PointerZesp && pointer->PointerZesp->ActiveSelf();
}

bool PointerManager::ShowsWhereItBelongs() const {
    for (const auto& [target, pointer] : pointers) {
        if (pointer.Template == CarryDestinationArrow) return true;
    }
    return false;
}

bool PointerManager::Leads(const Pointer& pointer) const {
    return pointer.Template != EnemyArrow && pointer.Template != SmallArrowRed && pointer.Template != Celowniczek;
}

bool PointerManager::HasErrandNear(float within, const Ref<Object>& but) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!instance || !captain) return false;
    for (const auto& [target, pointer] : instance->pointers) {
        const bool sends = instance->Leads(pointer) && target && !(but && but->IsBelow(*target));
        if (sends && Distance(target->Position().XY(), captain->Position().XY()) < within) return true;
    }
    return false;
}

static bool Touches(const Ref<Object>& arrow, Vector2 pixel) {
    const Ref<Object> look = arrow && arrow->ActiveSelf() ? arrow->FindChild("Look") : nullptr;
    const Ref<RectTransform> box = look && look->Active() ? look->Get<RectTransform>() : nullptr;
    return box && Distance(box->WorldCenter().XY(), pixel) < box->WorldRect().height;
}

std::optional<Vector2> PointerManager::GuidesTo(Vector2 near, Vector2 pixel) const {
    constexpr float Finger = 2.5f;   // world units
    for (const auto& [target, pointer] : pointers) {
        const auto way = target && target->Active() && Leads(pointer) ? Moment::WayTo(target->Position()) : std::nullopt;
        // Touching either the next stop or the arrow will do; what comes back is that stop, not
        // the target behind it.
        if (way && (Distance(way->next.XY(), near) < Finger || Touches(pointer.PointerZesp, pixel))) return way->next.XY();
    }
    return std::nullopt;
}

Rect PointerManager::GetViewportRect(bool respectSafeArea, float margin) {
    const Rect free = respectSafeArea ? Screen::SafePart() : Rect(0, 0, 1, 1);
    Vector2 low = free.Min(), high = free.Max();
    auto shrink = [margin](float& from, float& to) {
        from += margin;
        to -= margin;
        // A margin of 0.06 turns 0 to 1 into 0.06 to 0.94. A side only 0.1 long would turn over,
        // 0.06 to 0.04, and shrinks to its middle at 0.05 instead, which keeps the bounds for
        // Clamp() in order.
        if (from > to) from = to = (from + to) / 2;
    };
    shrink(low.x, high.x);
    shrink(low.y, high.y);
    return Rect::FromCorners(low, high);
}

void PointerManager::LateUpdate() {
    // Targets to drop are gathered first, since RemovePointer() changes the map that is being
    // walked through.
    toRemove.clear();
    for (auto& [target, pointer] : pointers) {
        if (target && target->Active()) Place(target, pointer);
        else toRemove.push_back(target);
    }
    for (const Ref<Object>& target : toRemove) RemovePointer(target);
    // Last, since it compares where the arrows have come to stand. What it hides is judged afresh
    // in the next Place().
    HideCrowded();
}

// Of two arrows over each other, which nobody could read, the newer one stays, or that to an enemy; marks beyond the edge need more room.
void PointerManager::HideCrowded() const {
    constexpr float Marks = 4;   // their sizes
    struct Shown {
        Ref<Object> arrow;
        Vector2 place;
        float room;
        bool toEnemy;
    };
    std::vector<Shown> shown;
    for (const auto& [target, pointer] : pointers) {
        const Ref<Object>& arrow = pointer.PointerZesp;
        const Ref<Object> away = arrow ? arrow->FindChild("Away") : nullptr;
        // An arrow whose "Away" is off is a mark lying on a target in sight, and takes no part.
        if (!arrow || !arrow->ActiveSelf() || (away && !away->ActiveSelf())) continue;
        const Vector2 place = (away ? away : arrow->FindChild("Look"))->Get<RectTransform>()->WorldCenter().XY();
        shown.push_back({arrow, place, arrow->Get<RectTransform>()->WorldRect().height * (away ? Marks : 1), pointer.Template == EnemyArrow});
    }
    // Arrows to enemies go to the end and the others keep their order, because below an arrow is
    // compared only with those after it and gives way to them.
    std::ranges::stable_sort(shown, {}, &Shown::toEnemy);
    for (auto one = shown.begin(); one != shown.end(); ++one) {
        // The smaller room decides: two marks 40 high keep 160 apart, but a mark and an arrow 50
        // high only 50.
        const auto covers = [&](const Shown& other) { return Distance(other.place, one->place) < std::min(other.room, one->room); };
        if (std::any_of(one + 1, shown.end(), covers)) one->arrow->SetActive(false);
    }
}

// Pictures on an arrow stay upright.
static void ShowSign(const Ref<Object>& sign, bool shown) {
    if (!sign) return;
    sign->SetActive(shown);
    sign->SetRotation({});
}

// How an arrow stands at something in sight. Pixels.
struct Stand {
    Vector2 tip, way;   // it points that way
    float rim, half;    // from the tip to where the arrow ends; of its size

    // With the tip at x 500, rim 30, half 20 and way (1, 0), the middle lies at 446 and the end at
    // 426; the front stops 4 short of the rim.
    Vector2 Middle() const { return tip - (rim + 1.2f * half) * way; }
    Vector2 End() const { return Middle() - half * way; }
    bool Hides(const KeptInSight& one) const { return Distance(Middle(), one.Area().Center()) < one.Area().width / 2 + half; }
    bool HidesSomebodyBut(const Object& target) const;
    bool IsFree(const Object& target, const Camera& camera) const;
};

// Whoever comes to the thing himself needs no arrow any more.
bool Stand::HidesSomebodyBut(const Object& target) const {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return std::ranges::any_of(KeptInSight::Present, [&](const Ref<KeptInSight>& one) { return one->object != captain && !target.IsBelow(*one->object) && Hides(*one); });
}

// It is whole, in the room of the thing, and hides nothing that must be seen.
bool Stand::IsFree(const Object& target, const Camera& camera) const {
    // Clear() hands back the same point when nothing on the canvases pushes it away, hence the
    // comparison.
    const bool isSeen = Rect::FromCorners({}, Screen::Size()).Contains(End()) && ArrowsKeepOff::Clear(Middle(), 2 * half, true) == Middle();
    if (!isSeen || HidesSomebodyBut(target)) return false;
    const Vector3 end = camera.ScreenToPlane(End(), 0);
    const std::optional<WayThere> way = Moment::WayTo(end);
    // The arrow's end must be reachable without a door, and no wall of the ship may lie between it
    // and the tip; otherwise it would seem to belong to the next room.
    const bool beyondHull = !way || way->IsDoor();
    return !beyondHull && !Physics::Line(camera.ScreenToPlane(tip, 0).XY(), end.XY(), LayerMask::Of({OnLayer::ShipWalls}));
}

// Beside the thing, or before the door on the way to it.
void PointerManager::PlaceInSight(const Object& target, Object& arrow, const WayThere& way, const Ref<ArrowSign>& sign) const {
    const Ref<Object> look = arrow.FindChild("Look");
    const Camera& camera = *myFunction->WorldCamera();
    const Vector2 tip = camera.WorldToScreen(way.next).XY();
    const float unit = camera.WorldToScreen(way.next + Vector3(1, 0)).x - tip.x;   // pixels
    const Ref<Collider> body = target.Get<Collider>();
    const Vector3 size = body ? body->GetBounds().extents : Vector3();
    Stand stand{tip, way.through, 0, arrow.Get<RectTransform>()->WorldRect().height / 2};
    if (!way.IsDoor()) {
        stand.way = ArrowSign::WayAt(sign, way.next.XY());
        // The thing's half size in pixels along the arrow: half extents of 1 by 2 at 50 pixels per
        // unit give 100 for an upright arrow. A rim set on the sign goes first; with neither that
        // nor a collider it is 0.
        stand.rim = unit * (sign && sign->rim > 0 ? sign->rim : stand.way.x == 0 ? size.y : size.x);
        Stand opposite = stand;
        opposite.way = stand.way * -1;
        // Only a free opposite side is worth the change; if both are taken, the arrow keeps its
        // usual one.
        if (!stand.IsFree(target, camera) && opposite.IsFree(target, camera)) stand = opposite;
    }
    const Ref<KeptInSight> captain = OfCaptain<KeptInSight>();
    look->SetActive(!captain || !stand.Hides(*captain));   // he is there
    // The arrow itself stands at the tip and turns there, so its look is drawn back by the rim
    // along its own axis, in canvas units.
    look->Get<RectTransform>()->SetAnchoredPosition({-stand.rim / look->Get<RectTransform>()->GetCanvas()->ScaleFactor(), 0});
    arrow.SetLocalRotation(Quaternion::Euler({0, 0, ExtensionMethods::AngleTo({}, stand.way)}));
    // Clear() may shift the middle; the tip moves by the same amount.
    arrow.SetPosition(tip + ArrowsKeepOff::Clear(stand.Middle(), 2 * stand.half, true) - stand.Middle());
}

// How strong something shows there, at least so `faint`: an enemy beside it has to be seen, and it must not look like another one.
static float StrengthAt(Vector2 place, float faint) {
    constexpr float Near = 2, Far = 4;   // world units
    MyFunction& board = *MyFunction::Shared();
    const Vector2 there = board.WorldCamera()->ScreenToPlane(place, 0).XY();
    // Starting at Far means that no enemy gives full strength. With `faint` 0.4, one at 3 units
    // gives 0.7, and one within 2 gives 0.4.
    float nearest = Far;
    for (const auto* enemies : {&board.EnemyList, &board.EnemyListOutside}) {
        for (const Ref<Object>& one : *enemies) {
            if (one && one->Active()) nearest = std::min(nearest, Distance(one->Position().XY(), there));
        }
    }
    return Lerp(faint, 1.0f, Clamp((nearest - Near) / (Far - Near), 0, 1));
}

// In the direction of its target, or in the middle of the screen; none of it is cut off.
void PointerManager::PlaceAtEdge(const Pointer& pointer, Vector2 view) const {
    Object& arrow = *pointer.PointerZesp;
    const Vector2 whole = Screen::Size(), half = arrow.Get<RectTransform>()->WorldRect().Size() / 2;
    const Rect edge = GetViewportRect(pointer.RespectSafeArea, pointer.OffsetFromEdge);
    const Vector2 nearest(Clamp(view.x, edge.x, edge.Max().x), Clamp(view.y, edge.y, edge.Max().y));
    const Vector2 place = (pointer.IndicateDirectionIfOffScreen ? nearest : Vector2(0.5f, 0.5f)) * whole;
    const Vector2 tip(Clamp(place.x, half.x, whole.x - half.x), Clamp(place.y, half.y, whole.y - half.y));
    const Ref<Object> sign = arrow.FindChild("Sign");
    const Vector2 picture = sign && sign->ActiveSelf() ? sign->Position().XY() - arrow.Position().XY() : Vector2();
    // Arrow and picture are cleared as one thing, around the point between them and large enough
    // for both. Afterwards half the way to the picture is taken off again to get the arrow's own
    // place.
    const Vector2 middle = ArrowsKeepOff::Clear(tip + picture / 2, 2 * half.y + picture.Length(), false);
    arrow.SetPosition(middle - picture / 2);
    if (!Leads(pointer)) return;
    // From here on the prefab needs an OpacityGroup, on itself and on its "Sign" if it has one.
    const Ref<OpacityGroup> pulse = arrow.Get<OpacityGroup>();
    pulse->SetAlpha(pulse->Alpha() * StrengthAt(arrow.Position().XY(), 0.4f));
    if (sign) sign->Get<OpacityGroup>()->SetAlpha(StrengthAt(sign->Position().XY(), 0));
}

// He goes as the crew would.
void PointerManager::LookForHatch(const Ref<Object>& target, Pointer& pointer, Vector2 place) {
    constexpr float Pause = 0.3f, Lid = 0.6f;    // s, world units
    constexpr uint32_t OnFoot = 1, Inside = 1;   // graph and tag
    const Vector2 captain = MyFunction::Shared()->Player->Position().XY();
    // Once he is more than 0.6 past the hatch, the next one is asked for without waiting: a hatch
    // at height 10 leading up is done with at 10.7.
    const bool isThrough = pointer.hatch && Dot(captain - pointer.hatch->next.XY(), pointer.hatch->through) > Lid;
    if (!isThrough && Time::RealNow() < pointer.looksAgain) return;
    pointer.looksAgain = Time::RealNow() + Pause;
    // The pointer is looked up again rather than kept by reference, since it may have been removed
    // before the answer comes.
    const auto answer = [self = Ref<PointerManager>(this), target](const std::shared_ptr<Path>& path) {
        Pointer* asked = self ? self->pointers.Find(target) : nullptr;
        if (!asked) return;
        asked->hatch = std::nullopt;
        for (size_t i = 1; i < path->points.size() && !asked->hatch; ++i) {
            const Vector2 from = path->points[i - 1], to = path->points[i];
            const Ref<Ladder> ladder = Ladder::Between(from, to);
            // The place is the upper end of the ladder, whether he goes up or down; only `through`
            // differs.
            if (ladder) asked->hatch = WayThere{ladder->object->Position().XY() + Vector2(0, ladder->height), {0, to.y > from.y ? 1.0f : -1.0f}};
        }
    };
    Paths::Find(captain, place, answer, OnFoot, Inside);
}

void PointerManager::Place(const Ref<Object>& target, Pointer& pointer) {
    using enum Moment::Does;
    const Ref<Camera> camera = myFunction->WorldCamera();
    if (!camera || !pointer.PointerZesp) return;
    Object& arrow = *pointer.PointerZesp;
    const Ref<ArrowSign> sign = target->GetAbove<ArrowSign>();
    const Vector3 thing = sign && sign->at ? sign->at->Position() : EnemyAimPoints::PlaceOf(target);
    const Moment::Does looks = Moment::Looks();
    // Only an arrow that leads, and only while Looks() says Nothing, follows a way; otherwise it
    // points straight at the thing. Where there is no way, the arrow is hidden below.
    std::optional<WayThere> way = Leads(pointer) && looks == Nothing ? Moment::WayTo(thing) : WayThere{thing};
    const bool looksElsewhere = looks == LooksAtShip ? pointer.ShowPointerWhenOnScreen : looks != Nothing;   // the others tell him where a room is
    if (!way || looksElsewhere || Moment::IsAt(*target)) return arrow.SetActive(false);

    const Rect screen = GetViewportRect(pointer.RespectSafeArea, 0);
    const auto isInSight = [&](Vector3 place) {
        const Vector3 view = camera->WorldToViewport(place);
        // What is behind the camera can still project into the rectangle, so the depth has to be
        // checked.
        return view.z > 0 && view.x > screen.x && view.x < screen.Max().x && view.y > screen.y && view.y < screen.Max().y;
    };
    bool onScreen = isInSight(way->next);
    // A hatch matters only while the next stop is aboard and out of sight; forgetting it here
    // keeps an old one from turning up later.
    if (onScreen || !way->isAboard) pointer.hatch = std::nullopt;
    else LookForHatch(target, pointer, way->next.XY());
    if (pointer.hatch) {
        constexpr float AtIt = 3.6f, Beyond = 5;   // world units: who is there already has to get through
        way = pointer.hatch;
        // Within 3.6 units the goal moves 5 beyond: with a hatch at height 10 leading up and him
        // at 8, it lies at 15, so the arrow points through the opening instead of at it.
        if (Distance(way->next, MyFunction::Shared()->Player->Position()) < AtIt) way->next += way->through * Beyond;
        onScreen = isInSight(way->next);
    }
    constexpr float Before = 3;   // world units from a door, or from a hatch to the middle of his deck
    if (!onScreen) way->next -= way->through * Before;
    // Scaled before it is placed, because PlaceInSight() and PlaceAtEdge() measure the arrow's
    // WorldRect().
    if (pointer.PowiekszajGdyPozaEkranem) arrow.SetLocalScale(onScreen ? 1.0f : 2.0f);
    arrow.SetActive(!onScreen || pointer.ShowPointerWhenOnScreen || way->IsDoor());
    if (!arrow.ActiveSelf()) return;

    // A mark lies on its target. Beyond the edge an arrow takes its place: it would say that the target lies there.
    const Ref<Object> look = arrow.FindChild("Look"), away = arrow.FindChild("Away"), picture = arrow.FindChild("Sign/Thing");
    look->SetActive(onScreen || !away);
    // Undoes the offset that PlaceInSight() gave it in an earlier frame.
    look->Get<RectTransform>()->SetAnchoredPosition({});
    if (away) away->SetActive(!onScreen);
    if (const Ref<Object> wayOut = look->FindChild("Way out")) wayOut->SetActive(way->leadsOut);
    if (onScreen && pointer.Rotate && !away) PlaceInSight(*target, arrow, *way, sign);
    else if (onScreen) arrow.SetPosition(camera->WorldToScreen(way->next).XY());
    else if (pointer.Rotate || away) arrow.SetLocalRotation(Quaternion::Euler({0, 0, ExtensionMethods::AngleTo(camera->object->Position().XY(), way->next.XY())}));
    // After the arrow has been turned, for the signs are set upright in the world; and before
    // PlaceAtEdge(), which makes room for a sign only if it is on.
    ShowSign(look->FindChild("Way out/Sign"), !onScreen);
    ShowSign(arrow.FindChild("Sign"), !onScreen && !way->leadsOut && (!picture || picture->Get<Picture>()->GetSprite()));
    if (!onScreen) PlaceAtEdge(pointer, camera->WorldToViewport(way->next).XY());
}

void Pointer_Manager::AddPointer(Ref<Object> target, Ref<Object> pointerPrefab, bool rotate, bool indicateDirectionIfOffScreen) {
    constexpr float FromEdge = 0.02f;
    // Needs a PointerManager to be there, unlike the methods below, which do without one.
    PointerManager::instance->AddPointer(target, pointerPrefab, rotate, indicateDirectionIfOffScreen, true, FromEdge, false, false);
}

// --- On the blackboard

void MyFunction::PokazObiektStrzalka(Ref<Object> obiekt, bool WylaczGdyNaEkranie) {
    const Ref<PointerManager>& arrows = PointerManager::instance;
    // An arrow that somebody else put there is left alone and not entered in Pointers, so
    // UsunStrzalke() won't take it away.
    if (!arrows || arrows->IsThisTargetOnTheList(obiekt)) return;
    arrows->AddPointer(obiekt, PointerPref, true, true, !WylaczGdyNaEkranie, 0.06f, false, true);
    Pointers.push_back(obiekt);
}

void MyFunction::UsunStrzalke(Ref<Object> obiekt) {
    if (std::erase(Pointers, obiekt) > 0 && PointerManager::instance) PointerManager::instance->RemovePointer(obiekt);
}

void MyFunction::UsunWszystkieStrzalki() {
    // Goes through a copy, as UsunStrzalke() erases from Pointers.
    for (const Ref<Object>& one : std::vector(Pointers)) UsunStrzalke(one);
}
