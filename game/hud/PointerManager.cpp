#include "game/hud/PointerManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/captain/OfCaptain.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/guns/EnemyAimPoints.h"
#include "game/flow/Moment.h"
#include "game/flow/values/OnLayer.h"
#include "game/hud/ArrowsKeepOff.h"
#include "game/hud/KeptInSight.h"
#include "game/interaction/Boards.h"
#include "game/interiors/Room.h"
#include "game/interiors/fights/Arena.h"
#include "game/save/ExtensionMethods.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(PointerManager, myFunction, RegularArrow, SmallArrow, SmallArrowRed, ShipArrow, EnemyArrow, Celowniczek, CarryDestinationArrow)
DESCRIBE(Pointer_Manager)
DESCRIBE_ENUM(ArrowSign::Side, Any, Above, Below, Left, Right, AwayFromHim)
DESCRIBE(ArrowSign, picture, at, side, rim)
DESCRIBE(HandInSight)
DESCRIBE(DestinationHintPulse, pulsujacyElement, canvasGroup, pulsePeriod, scaleAmount, minimumAlpha, maximumAlpha)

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

bool PointerManager::HasErrandNear(float within, const Ref<Object>& but) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!instance || !captain) return false;
    for (const auto& [target, pointer] : instance->pointers) {
        const bool sends = pointer.Template == instance->RegularArrow || pointer.Template == instance->CarryDestinationArrow;
        if (sends && target && !(but && but->IsBelow(*target)) && Distance(target->Position().XY(), captain->Position().XY()) < within) return true;
    }
    return false;
}

bool PointerManager::IsEnemy(const Ref<Object>& target) const { return std::ranges::count(myFunction->EnemyList, target) > 0; }

bool PointerManager::BehindHull(const Ref<Object>& target) const {
    if (!door || (aboard && IsEnemy(target))) return false;   // nobody has to go to those outside
    return aboard != MyShip_Manager::instance->SO_ShipRooms->RoomAt(EnemyAimPoints::PlaceOf(target).XY()).Alive();
}

// A full lander takes him in by itself, a board opens under the finger.
static bool ServesItself(Object& target, Vector2 finger) {
    const Ref<Statek> lander = target.Get<Statek>();
    const Ref<BoardUnderFinger> board = target.GetBelow<BoardUnderFinger>();
    return (lander && lander->BtnEnter && lander->BtnEnter->Active()) || (board && board->object->Get<Collider>()->Contains(finger));
}

static bool Touches(const Ref<Object>& arrow, Vector2 pixel) {
    const Ref<Object> look = arrow && arrow->ActiveSelf() ? arrow->FindChild("Look") : nullptr;
    const Ref<RectTransform> box = look && look->Active() ? look->Get<RectTransform>() : nullptr;
    return box && Distance(box->WorldCenter().XY(), pixel) < box->WorldRect().height;
}

std::optional<Vector2> PointerManager::GuidesTo(Vector2 near, Vector2 pixel) const {
    constexpr float Finger = 2.5f;   // world units
    for (const auto& [target, pointer] : pointers) {
        const bool guides = pointer.Rotate && pointer.Template != EnemyArrow && pointer.Template != SmallArrowRed && pointer.Template != Celowniczek;
        if (!guides || !target || !target->Active() || IsEnemy(target)) continue;
        const bool behindHull = BehindHull(target);
        const Vector2 place = behindHull ? door->XY() : target->Position().XY();
        if (Distance(place, near) >= Finger && !Touches(pointer.PointerZesp, pixel)) continue;
        if (behindHull || !myFunction->CzyWKamerze(Vector3(place)) || !ServesItself(*target, near)) return place;
    }
    return std::nullopt;
}

Rect PointerManager::GetViewportRect(bool respectSafeArea, float margin) {
    Vector2 low, high(1, 1);
    if (respectSafeArea && Screen::width >= 1 && Screen::height >= 1) {
        Vector2 pixel(1 / static_cast<float>(Screen::width), 1 / static_cast<float>(Screen::height));
        low = Screen::safeArea.Min() * pixel;
        high = Screen::safeArea.Max() * pixel;
    }
    auto shrink = [margin](float& from, float& to) {
        from += margin;
        to -= margin;
        if (from > to) from = to = (from + to) / 2;
    };
    shrink(low.x, high.x);
    shrink(low.y, high.y);
    return Rect::FromCorners(low, high);
}

void PointerManager::LateUpdate() {
    toRemove.clear();
    const Ref<Object>& captain = myFunction->Player;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    door = ship && captain && captain->Active() && !pointers.Empty() ? ship->MyShipSpamer->DoorOfTheHull(captain->Position().XY(), aboard) : std::nullopt;
    constexpr float AtTheDoor = 3, Inside = 2.8f;   // world units: an arrow right there would lie on him, and he has to get in
    if (door && !aboard && Distance(door->XY(), captain->Position().XY()) < AtTheDoor) door = ship->MyShipSpamer->DoorOfTheHull(captain->Position().XY(), aboard, Inside);
    handsFull = ShowsWhereItBelongs();
    for (const auto& [target, pointer] : pointers) {
        if (target && target->Active()) Place(target, pointer);
        else toRemove.push_back(target);
    }
    for (const Ref<Object>& target : toRemove) RemovePointer(target);
    HideCrowded();
}

// Of two arrows at things side by side the newer one stays: over each other nobody can read them. Where marks lie beyond the
// edge, one arrow leads to all of them; so does it where two ways off the screen are the same.
void PointerManager::HideCrowded() const {
    constexpr float SideBySide = 6, Room = 4;   // world units; sizes of an arrow
    struct Shown {
        Vector2 thing, place;
        Ref<Object> arrow;
        bool mark, beyond;   // the screen's edge
        float size;
    };
    std::vector<Shown> shown;
    const Ref<Camera> camera = myFunction->WorldCamera();
    const Rect screen = GetViewportRect(false, 0);
    for (const auto& [target, pointer] : pointers) {
        const Ref<Object>& arrow = pointer.PointerZesp;
        if (!arrow || !arrow->ActiveSelf()) continue;
        const Ref<Object> away = arrow->FindChild("Away");
        const bool mark = away && away->ActiveSelf();
        if (!pointer.Rotate && !mark) continue;
        const Ref<Object> look = mark ? nullptr : arrow->FindChild("Look");   // points from before or behind
        const Vector2 place = look ? look->Get<RectTransform>()->WorldCenter().XY() : arrow->Position().XY();
        const Vector3 thing = EnemyAimPoints::PlaceOf(target);
        const float size = arrow->Get<RectTransform>()->WorldRect().height;
        const Shown one{thing.XY(), place, arrow, mark, camera && !screen.Contains(camera->WorldToViewport(thing).XY()), size};
        std::erase_if(shown, [&](const Shown& older) {
            const float apart = Distance(older.place, one.place);
            const bool sameWay = (older.beyond && one.beyond) || Distance(older.thing, one.thing) < SideBySide;
            const bool crowded = mark && older.mark ? apart < Room * size : sameWay && apart < (size + older.size) / 2;
            if (crowded) older.arrow->SetActive(false);
            return crowded;
        });
        shown.push_back(one);
    }
}

bool PointerManager::IsOfNoUse(const Ref<Object>& target, const Pointer& pointer, bool onScreen) const {
    using enum Moment::Does;
    const Moment::Does looks = Moment::Looks();
    const bool overRooms = looks == LooksAtShip && onScreen && pointer.Rotate;
    if (looks == LooksAtMap || looks == PlacesRoom || overRooms) return true;
    const Ref<PlayerStateMenager> hands = OfCaptain<PlayerStateMenager>();
    const bool worksThere = hands && hands->IsRepairing() && hands->ObiektKtoryNapawiam == target;   // it would hide how far he is
    const bool sitsInIt = Statek::HoldsCaptain() && target->IsBelow(*myFunction->StatekPlayer);
    const bool towed = target->layer == OnLayer::TowLine;   // somebody has it already
    const bool lockedIn = ArenaManager::LocksHimIn() && !IsEnemy(target);
    const bool comesLater = handsFull && pointer.Template == RegularArrow;
    return worksThere || sitsInIt || towed || lockedIn || comesLater;
}

// Who must not be hidden: an arrow does it if its middle comes closer than that. Pixels.
struct Seen {
    Vector2 place;
    float clear = 0;
    bool isCaptain = false;

    bool Under(Vector2 middle) const { return Distance(middle, place) < clear; }
};

// How an arrow lies in this frame. Pixels, where nothing else is said.
struct PointerManager::Aim {
    const Ref<Object>& target;
    const Pointer& pointer;
    const Camera& camera;
    Vector3 goal;                       // in the world: the target, or the door on the way to it
    bool onScreen, behindHull;
    Ref<ArrowSign> sign = {};           // of the target, while the arrow is at it
    std::optional<float> fixed = {};    // degrees: the only way in which it may point there
    Vector2 half = {};                  // of its size
    Vector2 usual = {};                 // its tip, if nothing were in the way
    std::vector<Seen> seen = {};

    void SeeWhoIsThere();
    float Rim() const;                  // from the middle of the target to where the arrow ends
};

void PointerManager::Aim::SeeWhoIsThere() {
    for (const Ref<KeptInSight>& one : KeptInSight::Present) {
        if (target->IsBelow(*one->object)) continue;
        const Rect area = one->Area();
        seen.push_back({area.Center(), area.width / 2 + half.y, one->object == MyFunction::Shared()->Player});
    }
}

float PointerManager::Aim::Rim() const {
    if (!onScreen || behindHull) return 0;
    const Ref<Collider> body = target->Get<Collider>();
    const Vector3 extents = body ? body->GetBounds().extents : Vector3();
    const float extent = sign && sign->rim > 0 ? sign->rim : fixed ? extents.y : extents.x;   // world units
    return camera.WorldToScreen(goal + Vector3(extent, 0, 0)).x - camera.WorldToScreen(goal).x;
}

// In the view, and aboard not beyond the hull.
static bool IsFree(Vector2 place) {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    return MyFunction::Shared()->CzyWKamerze(Vector3(place)) && (!ship || ship->SO_ShipRooms->RoomAt(place));
}

// As its sign says. Another thing in a room has it above, or below if it hangs high: beyond the floor or a wall it would point out
// of empty space. Degrees.
static std::optional<float> FixedAngle(const Object& target, const Ref<ArrowSign>& sign, Vector2 place) {
    constexpr float FromLeft = 0, FromBelow = 90, FromRight = 180, FromAbove = 270;
    constexpr float High = 3.2f, Large = 3, Arrow = 2;   // world units over the floor; width of what fills a room; length
    using enum ArrowSign::Side;
    const ArrowSign::Side side = sign ? sign->side : Any;
    if (side == Above) return FromAbove;
    if (side == Below) return FromBelow;
    if (side != Any) {
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        const bool right = side == Right || (side == AwayFromHim && !(captain && captain->Position().x > place.x));
        const Vector2 beside((right ? 1 : -1) * (sign->rim + Arrow), 0);
        return right == (IsFree(place + beside) || !IsFree(place - beside)) ? FromRight : FromLeft;
    }
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Collider> body = target.Get<Collider>();
    if (!ship || (body && body->GetBounds().Size().x > Large)) return std::nullopt;
    const Ref<Room> its = target.GetAbove<Room>(), room = its ? its : ship->SO_ShipRooms->RoomAt(place);   // a hole lies in the wall of its own
    if (!room) return std::nullopt;
    return place.y > room->GetBounds().Min().y + High ? FromBelow : FromAbove;
}

// Degrees. In sight it leads there from the captain, from beyond the edge from the middle of the view, which runs ahead of him.
float PointerManager::Bearing(const Aim& aim) const {
    if (aim.fixed) return *aim.fixed;
    const Ref<Object>& captain = myFunction->Player;
    const bool fromHim = aim.onScreen && (!aim.behindHull || !aboard) && captain && captain->Active();
    return ExtensionMethods::AngleTo((fromHim ? captain : Ref<Object>(aim.camera.object))->Position().XY(), aim.goal.XY());
}

// Beyond the edge it waits there, or in the middle of the screen; none of it is cut off.
static Vector2 UsualTip(const PointerManager::Pointer& pointer, Vector2 view, bool onScreen, Vector2 half) {
    const Vector2 whole = Screen::Size();
    if (onScreen) return view * whole;
    const Rect edge = PointerManager::GetViewportRect(pointer.RespectSafeArea, pointer.OffsetFromEdge);
    const Vector2 nearest(Clamp(view.x, edge.x, edge.Max().x), Clamp(view.y, edge.y, edge.Max().y));
    const Vector2 place = pointer.IndicateDirectionIfOffScreen ? nearest : Vector2(0.5f, 0.5f);
    return {Clamp(place.x * whole.x, half.x, whole.x - half.x), Clamp(place.y * whole.y, half.y, whole.y - half.y)};
}

// A small picture tells what lies beyond the edge. Where it is, from the arrow's tip.
static Vector2 ShowSign(Object& arrow, bool onScreen, bool behindHull) {
    const Ref<Object> sign = arrow.FindChild("Sign"), thing = sign ? sign->FindChild("Thing") : nullptr;
    if (!sign) return {};
    const bool shows = !onScreen && (!thing || (!behindHull && thing->Get<Picture>()->GetSprite()));
    sign->SetActive(shows);
    sign->SetRotation({});
    return shows ? sign->Position().XY() - arrow.Position().XY() : Vector2();
}

// Along the screen's edge, until neither the arrow nor the picture behind it, `length` from its tip, hides anybody.
static Vector2 StepAside(Vector2 tip, Vector2 way, float length, const Seen& seen, Vector2 half) {
    const Vector2 off = tip - seen.place, last = Screen::Size() - half;
    const float behind = Dot(off, way), beside = off.x * way.y - off.y * way.x;
    if (behind <= -seen.clear || behind >= length + seen.clear || std::abs(beside) >= seen.clear) return tip;
    const bool level = std::abs(way.y) > std::abs(way.x);
    for (const float side : {std::copysign(seen.clear, beside), -std::copysign(seen.clear, beside)}) {
        const Vector2 aside = tip + (level ? Vector2((side - beside) / way.y, 0) : Vector2(0, (beside - side) / way.x));
        if (aside.x >= half.x && aside.y >= half.y && aside.x <= last.x && aside.y <= last.y) return aside;
    }
    return tip;
}

// In sight it hangs over the thing, where there is space, else between him and it: from behind it would send him back. It ends at
// the thing's rim.
void PointerManager::PlaceLook(const Aim& aim, Vector2 tip) const {
    const Ref<Object>& arrow = aim.pointer.PointerZesp;
    const Ref<Object> wayOut = arrow->FindChild("Look/Way out"), look = aim.pointer.Rotate ? arrow->FindChild("Look") : nullptr;
    if (wayOut) wayOut->SetActive(aim.behindHull && aboard);
    if (!look) return;
    const float rim = aim.Rim(), middle = 1.2f * aim.half.x + rim;
    const Vector2 over = tip + Vector2(0, middle), before = tip - middle * Direction(arrow->LocalEulerAngles().z), end = over + Vector2(0, aim.half.x);
    const auto hidesHim = [&](Vector2 place) { return std::ranges::any_of(aim.seen, [&](const Seen& one) { return one.isCaptain && one.Under(place); }); };
    const auto hides = [&](Vector2 place) { return std::ranges::any_of(aim.seen, [&](const Seen& one) { return one.Under(place); }); };
    const bool isFree = aim.onScreen && !aim.fixed && !aim.behindHull && tip == aim.usual;
    const bool hasRoom = isFree && end.y < Screen::Size().y && ArrowsKeepOff::Clear(end, 2 * aim.half.y, false) == end;
    const bool above = hasRoom && !hidesHim(over) && (!hides(over) || hides(before));
    if (above) arrow->SetLocalRotation(Quaternion::Euler({0, 0, 270}));
    look->SetActive(!aim.onScreen || above || !hidesHim(before));   // he is there
    look->SetLocalRotation({});
    look->Get<RectTransform>()->SetAnchoredPosition({-rim / arrow->Get<RectTransform>()->GetCanvas()->ScaleFactor(), 0});
    const Ref<Object> door = wayOut ? wayOut->FindChild("Sign") : nullptr;
    if (!door) return;
    door->SetActive(!aim.onScreen);
    door->SetRotation({});
}

void PointerManager::Place(const Ref<Object>& target, const Pointer& pointer) const {
    const Ref<Camera> camera = myFunction->WorldCamera();
    const Ref<Object>& arrow = pointer.PointerZesp;
    if (!camera || !arrow) return;
    const bool behindHull = BehindHull(target);
    const Ref<ArrowSign> sign = behindHull || IsEnemy(target) ? nullptr : target->GetAbove<ArrowSign>();
    const Vector3 place = sign && sign->at ? sign->at->Position() : EnemyAimPoints::PlaceOf(target), goal = behindHull ? *door : place;
    const Vector3 view = camera->WorldToViewport(goal);
    const Rect screen = GetViewportRect(pointer.RespectSafeArea, 0);
    const bool onScreen = view.z > 0 && view.x > screen.x && view.x < screen.Max().x && view.y > screen.y && view.y < screen.Max().y;
    if (pointer.PowiekszajGdyPozaEkranem) arrow->SetLocalScale(onScreen ? 1.0f : 2.0f);
    arrow->SetActive(!IsOfNoUse(target, pointer, onScreen) && (!onScreen || behindHull || pointer.ShowPointerWhenOnScreen));
    if (!arrow->ActiveSelf()) return;

    Aim aim{target, pointer, *camera, goal, onScreen, behindHull, sign};
    if (onScreen && !behindHull && !IsEnemy(target)) aim.fixed = FixedAngle(*target, sign, goal.XY());
    if (pointer.Rotate) arrow->SetLocalRotation(Quaternion::Euler({0, 0, Bearing(aim)}));
    if (const Ref<RectTransform> box = arrow->Get<RectTransform>()) aim.half = box->WorldRect().Size() / 2;
    aim.usual = UsualTip(pointer, view.XY(), onScreen, aim.half);
    aim.SeeWhoIsThere();

    const Ref<Object> away = arrow->FindChild("Away");
    const Vector2 picture = ShowSign(*arrow, onScreen, behindHull);   // it lies over nothing either
    Vector2 tip = aim.usual;
    if (!onScreen || (!away && pointer.Rotate)) tip = ArrowsKeepOff::Clear(tip + picture / 2, 2 * aim.half.y + picture.Length(), onScreen) - picture / 2;
    const Vector2 way = pointer.Rotate ? Direction(arrow->LocalEulerAngles().z) : Vector2(0, 1);
    const float length = std::max(picture.Length(), pointer.Rotate ? 1.2f * aim.half.x : 0);
    for (const Seen& one : aim.seen) {
        if (!onScreen) tip = StepAside(tip, way, length, one, aim.half);
    }
    arrow->SetPosition(tip);
    if (!away) return PlaceLook(aim, tip);
    // A mark would say that its target lies at the edge of the screen: there, an arrow takes its place.
    away->SetActive(!onScreen);
    away->SetRotation(Quaternion::Euler({0, 0, ExtensionMethods::AngleTo(camera->object->Position().XY(), goal.XY())}));
    arrow->FindChild("Look")->SetActive(onScreen);
}

Ref<Sprite> ArrowSign::PictureOf(const Object& thing) {
    Ref<ArrowSign> sign = thing.GetAbove<ArrowSign>();
    while (sign && !sign->picture) sign = sign->object->Parent() ? sign->object->Parent()->GetAbove<ArrowSign>() : nullptr;
    return sign ? sign->picture : nullptr;
}

void Pointer_Manager::AddPointer(Ref<Object> target, Ref<Object> pointerPrefab, bool rotate, bool indicateDirectionIfOffScreen) {
    constexpr float FromEdge = 0.02f;
    PointerManager::instance->AddPointer(target, pointerPrefab, rotate, indicateDirectionIfOffScreen, true, FromEdge, false, false);
}

// --- Hands

void HandInSight::LateUpdate() {
    constexpr float Reach = 1.36f, Tilt = 60;            // of its height, when it has breathed in; degrees
    static constexpr Vector2 BesideTheWords(37, -65);   // canvas units along the tilted hand
    const RectTransform& box = *object->Get<RectTransform>();
    RectTransform& look = *object->Child(0)->Get<RectTransform>();
    if (!usual) usual = look.AnchoredPosition(), height = box.WorldRect().height;
    const bool low = object->Position().y < Reach * height;
    object->SetRotation(Quaternion::Euler({0, 0, low ? Tilt : 0}));
    const Ref<Object> key = object->Parent()->FindChild("Key/Cap");   // of the gamepad, below a round button: it points at that
    const Rect sign = key && key->Active() ? key->Get<RectTransform>()->WorldRect() : Rect();
    const bool hides = sign.height > 0 && sign.Max().y < object->Position().y;
    const float lower = hides ? (sign.y - object->Position().y) * box.Size().y / height : usual->y;
    look.SetAnchoredPosition(low ? BesideTheWords : Vector2(usual->x, lower));
}

// --- Pulse

void DestinationHintPulse::OnEnable() {
    if (!pulsujacyElement && object->ChildCount() > 0) pulsujacyElement = object->Child(0)->Get<RectTransform>();
    if (!canvasGroup) canvasGroup = object->Get<OpacityGroup>();
    if (pulsujacyElement) baseScale = pulsujacyElement->object->LocalScale();
    Apply(0);
}

void DestinationHintPulse::Update() {
    Apply(static_cast<float>(std::sin(Time::RealNow() * 2 * Pi / pulsePeriod)) * 0.5f + 0.5f);
}

void DestinationHintPulse::OnDisable() {
    if (pulsujacyElement) pulsujacyElement->object->SetLocalScale(baseScale);
    if (canvasGroup) canvasGroup->SetAlpha(maximumAlpha);
}

void DestinationHintPulse::Apply(float pulse) {
    if (pulsujacyElement) pulsujacyElement->object->SetLocalScale(baseScale * (1 - scaleAmount + scaleAmount * pulse));
    if (canvasGroup) canvasGroup->SetAlpha(minimumAlpha + Clamp(pulse, 0, 1) * (maximumAlpha - minimumAlpha));
}
