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
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/guns/EnemyAimPoints.h"
#include "game/flow/values/OnLayer.h"
#include "game/hud/ArrowsKeepOff.h"
#include "game/interaction/Boards.h"
#include "game/interiors/Room.h"
#include "game/interiors/fights/Arena.h"
#include "game/map/UI_Space.h"
#include "game/save/ExtensionMethods.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(PointerManager, myFunction, RegularArrow, SmallArrow, SmallArrowRed, ShipArrow, EnemyArrow, Celowniczek, CarryDestinationArrow, GateArrow)
DESCRIBE(Pointer_Manager)
DESCRIBE(ArrowSign, picture)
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
    if (const Ref<Object> thing = arrow->FindChild("Sign/Thing")) {
        const Ref<ArrowSign> sign = target->GetAbove<ArrowSign>();
        thing->Get<Picture>()->SetSprite(sign ? sign->picture : nullptr);
    }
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

// The map is open, a place for a room is being chosen, or the whole ship looked at: where the captain should go is of no use
// then, and would lie over the marks and rooms.
static bool NobodyWalks(bool lookingAtTheShip) {
    using enum MyShip_Manager::StanInterfacu;
    if (UI_Space::instance) return true;
    return MyShip_Manager::instance && MyShip_Manager::instance->ObecnyStanInterfacu() == (lookingAtTheShip ? SterujStatkiem : WtrakcieBudowania);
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
            const bool crowded = mark && older.mark ? apart < Room * size : apart < (size + older.size) / 2 && ((older.beyond && one.beyond) || Distance(older.thing, one.thing) < SideBySide);
            if (crowded) older.arrow->SetActive(false);
            return crowded;
        });
        shown.push_back(one);
    }
}

// What an arrow would hide if its middle came closer than that. Pixels.
struct Seen {
    Vector2 place;
    float clear = 0;
};

static Seen SeenAt(const Camera& camera, Vector3 place, float extent, float arrow) {
    const Vector2 middle = camera.WorldToScreen(place).XY();
    return {middle, camera.WorldToScreen(place + Vector3(extent, 0, 0)).x - middle.x + arrow / 2};
}

constexpr float LanderExtent = 2.8f, PodExtent = 1.6f;   // world units, half their widths
constexpr float LanderHull = 1.9f;                       // its arrow ends there: who stops at that boards it, and uses no board beside it
constexpr float Body = 1.2f;                             // world units; people are taller than wide

static std::vector<Seen> Companions(const Camera& camera, float arrow) {
    std::vector<Seen> all;
    if (!MiniStatek_Obsluga::instance) return all;
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) {
        if (one && one->Active()) all.push_back(SeenAt(camera, one->Position(), Body, arrow));
    }
    return all;
}

// Along the screen's edge, until an arrow and the picture behind it don't lie on it. Pixels; from, to: its parts, behind the tip.
static Vector2 StepAside(Vector2 tip, Vector2 way, float from, float to, const Seen& seen) {
    const float clear = seen.clear;
    const Vector2 off = tip - seen.place;
    const float behind = Dot(off, way), beside = off.x * way.y - off.y * way.x;
    if (behind <= from - clear || behind >= to + clear || std::abs(beside) >= clear) return tip;
    const float more = std::copysign(clear, beside) - beside;
    if (std::abs(way.y) > std::abs(way.x)) tip.x += more / way.y;
    else tip.y -= more / way.x;
    return tip;
}

constexpr float FromTheLeft = 0, FromTheRight = 180;   // degrees

// Aboard it stands over a thing, or below one that hangs under the ceiling: beyond the floor or a wall it would point out of
// empty space. A sleeper's face it would hide from there: it points from the side where the captain isn't, unless that is outside
// the hull. The lander has its number on top and its tank on the left: it points from the right, if that is in sight. Degrees;
// nothing: it isn't in a room.
static std::optional<float> AngleInItsRoom(const Object& target, Vector2 place) {
    constexpr float High = 3.2f, Down = 270, Up = 90, Large = 3, Arrow = 2;   // world units over the floor; width; length
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (target.GetAbove<KomoraHibernacyjna>()) {
        const float away = captain && captain->Position().x > place.x ? -PodExtent - Arrow : PodExtent + Arrow;
        const auto isAboard = [&](float side) { return ship && ship->SO_ShipRooms->RoomAt(place + Vector2(side, 0)); };
        return (isAboard(away) || !isAboard(-away) ? away : -away) < 0 ? FromTheLeft : FromTheRight;
    }
    if (target.Get<Statek>()) {
        if (!ship || !ship->SO_ShipRooms->RoomAt(place)) return std::nullopt;
        return MyFunction::Shared()->CzyWKamerze(place + Vector2(LanderExtent + Arrow, 0)) ? FromTheRight : FromTheLeft;
    }
    const Ref<Collider> body = target.Get<Collider>();
    if (body && body->GetBounds().Size().x > Large) return std::nullopt;
    const Ref<ForFix> hole = ship ? target.Get<ForFix>() : nullptr;   // it lies in the wall
    const Ref<Room> room = hole ? hole->roomInfo->RoomSkr : ship ? ship->SO_ShipRooms->RoomAt(place) : nullptr;
    if (!room) return std::nullopt;
    return place.y > room->GetBounds().Min().y + High ? Up : Down;
}

// Goods may lie on a shelf above the heads, while who takes them stands below. What is used of a pod lies at its foot; beside that
// an arrow would lie on the floor, between two rooms.
static Vector3 WhereItPoints(const Object& target, Vector3 place) {
    constexpr float Middle = 1.7f;   // world units over the floor
    if (const Ref<Pulki> shelf = target.Get<Pulki>()) return shelf->StartingPoint->Position();
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Room> room = ship && target.GetAbove<KomoraHibernacyjna>() ? ship->SO_ShipRooms->RoomAt(place.XY()) : nullptr;
    if (room) place.y = std::max(place.y, room->GetBounds().Min().y + Middle);
    return place;
}

bool PointerManager::IsOfNoUse(const Ref<Object>& target, const Pointer& pointer, bool onScreen) const {
    const Ref<PlayerStateMenager> hands = OfCaptain<PlayerStateMenager>();
    const bool worksThere = hands && hands->IsRepairing() && hands->ObiektKtoryNapawiam == target;   // it would hide how far he is
    const bool sitsInIt = Statek::HoldsCaptain() && target->IsBelow(*myFunction->StatekPlayer);
    const bool towed = target->layer == OnLayer::TowLine;   // somebody has it already
    const bool lockedIn = ArenaManager::LocksHimIn() && !IsEnemy(target);
    const bool comesLater = handsFull && pointer.Template == RegularArrow;
    return worksThere || sitsInIt || towed || lockedIn || comesLater || NobodyWalks(false) || (onScreen && pointer.Rotate && NobodyWalks(true));
}

// How an arrow lies in this frame. Pixels, where nothing else is said.
struct PointerManager::Aim {
    const Ref<Object>& target;
    const Pointer& pointer;
    const Camera& camera;
    Vector3 goal;                       // in the world: the target, or the door on the way to it
    bool onScreen, behindHull;
    std::optional<float> inRoom = {};   // as AngleInItsRoom says
    Vector2 half = {};                  // of its size
    Vector2 usual = {};                 // its tip, if nothing were in the way
    Seen captain = {};
    std::vector<Seen> companions = {};

    float Rim() const;                  // from the middle of the target to where the arrow ends
};

float PointerManager::Aim::Rim() const {
    float extent = 0;   // world units
    if (inRoom == FromTheLeft || inRoom == FromTheRight) {
        extent = target->Get<Statek>() ? LanderHull : PodExtent;
    } else if (const Ref<Collider> body = onScreen && !behindHull ? target->Get<Collider>() : nullptr) {
        extent = inRoom ? body->GetBounds().extents.y : body->GetBounds().extents.x;
    }
    return camera.WorldToScreen(goal + Vector3(extent, 0, 0)).x - camera.WorldToScreen(goal).x;
}

// Degrees. In sight it leads there from the captain, from beyond the edge from the middle of the view, which runs ahead of him.
float PointerManager::Bearing(const Aim& aim) const {
    if (aim.inRoom) return *aim.inRoom;
    const Ref<Object>&captain = myFunction->Player, &lander = myFunction->StatekPlayer;
    const bool fromHim = aim.onScreen && (!aim.behindHull || !aboard) && captain && captain->Active();
    const Ref<Object> from = aim.pointer.Template == GateArrow && lander ? lander : fromHim ? captain : Ref<Object>(aim.camera.object);
    return ExtensionMethods::AngleTo(from->Position().XY(), aim.goal.XY());
}

// Beyond the edge it waits there, or in the middle of the screen; none of it is cut off.
static Vector2 UsualTip(const PointerManager::Pointer& pointer, Vector2 view, bool onScreen, Vector2 half) {
    const Vector2 whole = Screen::Size();
    if (onScreen) return view * whole;
    const Rect edge = PointerManager::GetViewportRect(pointer.RespectSafeArea, pointer.OffsetFromEdge);
    const Vector2 place = pointer.IndicateDirectionIfOffScreen ? Vector2(Clamp(view.x, edge.x, edge.Max().x), Clamp(view.y, edge.y, edge.Max().y)) : Vector2(0.5f, 0.5f);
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

// Along the edge, where it hides neither the captain nor, if there is room, his companions and the lander.
Vector2 PointerManager::BesideThem(const Aim& aim, Vector2 tip) const {
    const Ref<Object>&arrow = aim.pointer.PointerZesp, &lander = myFunction->StatekPlayer;
    const Ref<Object> sign = arrow->FindChild("Sign");
    const Vector2 way = aim.pointer.Rotate ? Direction(arrow->LocalEulerAngles().z) : Vector2(0, 1), whole = Screen::Size();
    const float from = aim.pointer.Rotate ? 1.2f * aim.half.x : 0, to = sign ? Distance(sign->Position().XY(), arrow->Position().XY()) : from;
    std::vector<Seen> others = aim.companions;
    if (lander && lander->Active() && lander != aim.target) others.push_back(SeenAt(aim.camera, lander->Position(), LanderExtent, 2 * aim.half.y));
    for (const Seen& one : others) {
        const Vector2 aside = StepAside(tip, way, from, to, one);
        if (aside.x >= aim.half.x && aside.y >= aim.half.y && aside.x <= whole.x - aim.half.x && aside.y <= whole.y - aim.half.y) tip = aside;
    }
    return StepAside(tip, way, from, to, aim.captain);
}

// In sight it hangs over the thing, where there is space, else between him and it: from behind it would send him back. It ends at
// the thing's rim.
void PointerManager::PlaceLook(const Aim& aim, Vector2 tip) const {
    const Ref<Object>& arrow = aim.pointer.PointerZesp;
    const Ref<Object> wayOut = arrow->FindChild("Look/Way out"), look = aim.pointer.Rotate ? arrow->FindChild("Look") : nullptr;
    if (wayOut) wayOut->SetActive(aim.behindHull && aboard);
    if (!look) return;
    const float rim = aim.Rim();
    const Vector2 way = Direction(arrow->LocalEulerAngles().z), up(0, 1), end = tip + up * (2.2f * aim.half.x + rim);
    const auto hides = [&](const Seen& seen, Vector2 side) { return Distance(tip + side * (1.2f * aim.half.x + rim), seen.place) < seen.clear; };
    const auto hidesSomebody = [&](Vector2 side) { return std::ranges::any_of(aim.companions, [&](const Seen& one) { return hides(one, side); }); };
    const bool hasRoom = aim.onScreen && !aim.inRoom && !aim.behindHull && aim.pointer.Template != GateArrow && end.y < Screen::Size().y && tip == aim.usual && ArrowsKeepOff::Clear(end, 2 * aim.half.y, false) == end;
    const bool above = hasRoom && !hides(aim.captain, up) && (!hidesSomebody(up) || hidesSomebody(-way) || hides(aim.captain, -way));
    if (above) arrow->SetLocalRotation(Quaternion::Euler({0, 0, 270}));
    look->SetActive(!aim.onScreen || above || !hides(aim.captain, -way));   // he is there
    look->SetLocalRotation({});
    look->Get<RectTransform>()->SetAnchoredPosition({-rim / arrow->Get<RectTransform>()->GetCanvas()->ScaleFactor(), 0});
    const Ref<Object> door = wayOut ? wayOut->FindChild("Sign") : nullptr;
    if (!door) return;
    door->SetActive(!aim.onScreen);
    door->SetRotation({});
}

void PointerManager::Place(const Ref<Object>& target, const Pointer& pointer) const {
    const Ref<Camera> camera = myFunction->WorldCamera();
    const Ref<Object>&arrow = pointer.PointerZesp, &captain = myFunction->Player;
    if (!camera || !arrow) return;
    const bool behindHull = BehindHull(target);
    const Vector3 goal = behindHull ? *door : WhereItPoints(*target, EnemyAimPoints::PlaceOf(target)), view = camera->WorldToViewport(goal);
    const Rect screen = GetViewportRect(pointer.RespectSafeArea, 0);
    const bool onScreen = view.z > 0 && view.x > screen.x && view.x < screen.Max().x && view.y > screen.y && view.y < screen.Max().y;
    if (pointer.PowiekszajGdyPozaEkranem) arrow->SetLocalScale(onScreen ? 1.0f : 2.0f);
    arrow->SetActive(!IsOfNoUse(target, pointer, onScreen) && (!onScreen || behindHull || pointer.ShowPointerWhenOnScreen));
    if (!arrow->ActiveSelf()) return;

    Aim aim{target, pointer, *camera, goal, onScreen, behindHull};
    if (onScreen && !behindHull && !IsEnemy(target)) aim.inRoom = AngleInItsRoom(*target, goal.XY());
    if (pointer.Rotate) arrow->SetLocalRotation(Quaternion::Euler({0, 0, Bearing(aim)}));
    if (const Ref<RectTransform> box = arrow->Get<RectTransform>()) aim.half = box->WorldRect().Size() / 2;
    aim.usual = UsualTip(pointer, view.XY(), onScreen, aim.half);
    if (captain && captain->Active()) aim.captain = SeenAt(*camera, captain->Position(), Body, 2 * aim.half.y);
    aim.companions = Companions(*camera, 2 * aim.half.y);

    const Ref<Object> away = arrow->FindChild("Away");
    const Vector2 sign = ShowSign(*arrow, onScreen, behindHull);   // it lies over nothing either
    const bool below = aim.inRoom && target->Get<ForFix>();        // so is the arrow, of whatever hangs beside the hole
    Vector2 tip = aim.usual;
    if (!onScreen || (!away && pointer.Rotate && !below)) tip = ArrowsKeepOff::Clear(tip + sign / 2, 2 * aim.half.y + sign.Length(), onScreen) - sign / 2;
    if (!onScreen) tip = BesideThem(aim, tip);
    arrow->SetPosition(tip);
    if (!away) return PlaceLook(aim, tip);
    // A mark would say that its target lies at the edge of the screen: there, an arrow takes its place.
    away->SetActive(!onScreen);
    away->SetRotation(Quaternion::Euler({0, 0, ExtensionMethods::AngleTo(camera->object->Position().XY(), goal.XY())}));
    arrow->FindChild("Look")->SetActive(onScreen);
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
