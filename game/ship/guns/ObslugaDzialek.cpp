#include "game/ship/guns/ObslugaDzialek.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/animation/Animator.h"
#include "engine/camera/CameraRig.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/WorldText.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/interaction/Boards.h"
#include "game/interiors/Room.h"
#include "game/ship/attacks/LeechEncounter.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/attacks/WaveSpamerWokolStatku.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/look/ShipFraming.h"
#include "game/ui/windows/Standstill.h"

DESCRIBE(ObslugaDzialek, SO_Statku, myFunction, Celownik, CelownikWidze, CelownikNieWidze, outOfReach, left, toFinger)

static constexpr float Every = 0.1f;   // s from one look at the enemies to the next
static constexpr float Patience = 5;   // s without anybody in reach

void ObslugaDzialek::OnEnable() {
    Actions::AlarmBroncieStatku.Add(this, &ObslugaDzialek::AlarmBroncieStatku);
    Actions::FinishObronaStatku.Add(this, &ObslugaDzialek::FinishObronaStatku);
    Actions::UsuwamTenPokoj.Add(this, &ObslugaDzialek::UsuwamTenPokoj);
    Actions::PlayerIsDead.Add(this, &ObslugaDzialek::OpuscDzialko);
    Actions::PlayerGetHurth.Add(this, &ObslugaDzialek::SendHimInside);
    Gestures::simpleTapped.Add(this, &ObslugaDzialek::OnTapped);
    Celownik->SetActive(false);
}

void ObslugaDzialek::OnDisable() {
    OpuscDzialko();
    Actions::AlarmBroncieStatku.Remove(this, &ObslugaDzialek::AlarmBroncieStatku);
    Actions::FinishObronaStatku.Remove(this, &ObslugaDzialek::FinishObronaStatku);
    Actions::UsuwamTenPokoj.Remove(this, &ObslugaDzialek::UsuwamTenPokoj);
    Actions::PlayerIsDead.Remove(this, &ObslugaDzialek::OpuscDzialko);
    Actions::PlayerGetHurth.Remove(this, &ObslugaDzialek::SendHimInside);
    Gestures::simpleTapped.Remove(this, &ObslugaDzialek::OnTapped);
}

// --- The defence

void ObslugaDzialek::AlarmBroncieStatku() {
    using enum ShipRooms::RodzajCzesciStatku;
    Dzialka.clear();
    for (const KompCzesci& part : SO_Statku->ListaCzesciStatku) {
        if (part.Objekt && (part.JakiRodzajCZesci == Dzialko || part.JakiRodzajCZesci == Dzialko2)) Dzialka.push_back(part.Objekt->Get<Room>());
    }
    if (!std::exchange(ObronaStatku, true)) {
        OstatnioWybnray = nullptr;   // he may still stand where he fought the last time
        reachedAt = Time::Now();
    }
    FindUsefulGuns();
    ShowArrows(!WybraneDzialko);
}

void ObslugaDzialek::FinishObronaStatku() {
    ObronaStatku = false;
    OpuscDzialko();
    ShowArrows(false);
}

static LeechEncounter* Leech() { return WaveSpamerWokolStatku::instance ? WaveSpamerWokolStatku::instance->Encounter() : nullptr; }

static bool LeechComes() { return Leech() || (WaveSpamerWokolStatku::instance && WaveSpamerWokolStatku::instance->BossPortalPending()); }

static void PointAt(const Ref<Object>& place, bool on) {
    const Ref<PointerManager>& arrows = PointerManager::instance;
    if (!arrows || on == arrows->IsThisTargetOnTheList(place)) return;
    if (on) arrows->AddPointer(place, arrows->SmallArrow, true, true, true, 0.04f, false, false);
    else arrows->RemovePointer(place);
}

static bool IsClose(const LeechEncounter& leech) {
    constexpr float Close = 20;   // world units from the hull
    Bounds around = ShipFraming::Hull();
    around.Grow(2 * Close);
    return around.Contains(leech.LastPartPosition);
}

// Once one reaches somebody, the others would only hold him up. Boarders come by, but a leech may not: no gun is of use against it
// before one reaches it, and where it gnaws out of their reach he has to shoot it from outside.
void ObslugaDzialek::FindUsefulGuns() {
    useful = Dzialka;
    std::erase_if(useful, [](const Ref<Room>& room) {
        const Ref<ShipGuns::Dzialko> gun = room ? room->object->GetBelow<ShipGuns::Dzialko>() : nullptr;
        return !gun || !gun->ReachesSomebody();
    });
    if (!useful.empty()) reachedAt = Time::Now();
    const LeechEncounter* leech = useful.empty() ? Leech() : nullptr;
    onlyFromOutside = leech && (onlyFromOutside || (Time::Now() - reachedAt > Patience && IsClose(*leech)));
    if (useful.empty() && !LeechComes() && !AllInside()) useful = Dzialka;
}

void ObslugaDzialek::UsuwamTenPokoj(Ref<Room> room) {
    if (room == WybraneDzialko) OpuscDzialko();
}

bool ObslugaDzialek::AllInside() const {
    const std::vector<Ref<Object>>& enemies = myFunction->EnemyList;
    const Ref<WaveSpamerWokolStatku>& attackers = WaveSpamerWokolStatku::instance;
    if (enemies.empty() || (attackers && !attackers->ListaFalaWrogow.empty())) return false;
    return std::ranges::all_of(enemies, [this](const Ref<Object>& one) { return !one || SO_Statku->IsAboard(one->Position().XY()); });
}

void ObslugaDzialek::ShowArrows(bool on) {
    for (const Ref<Room>& room : Dzialka) {
        if (!room) continue;
        const Ref<GunnerSeat> its = room->object->GetBelow<GunnerSeat>();
        const bool shown = on && std::ranges::find(useful, room) != useful.end();
        const bool manned = shown && its && its->Gotowy;   // by one of the crew
        if (its) its->object->FindChild("Take over")->SetActive(manned);
        if (manned) Hints::Tell("GunManned", [] { return instance && instance->ObronaStatku && !HoldsCaptain(); });
        PointAt(room->RoomBoundry->object, shown);
    }
}

// To a leech that no gun reaches, as long as he is aboard.
void ObslugaDzialek::SendHimOut() {
    const bool goes = onlyFromOutside && CaptainIsHere() && SO_Statku->IsAboard(myFunction->Player->Position().XY());
    if (goes) Hints::Tell("GunReachesNobody");
    if (const LeechEncounter* leech = Leech()) PointAt(leech->Root, goes);
}

bool ObslugaDzialek::CaptainIsHere() const { return myFunction->Player && myFunction->Player->Active() && !myFunction->PlayerIsDead; }

void ObslugaDzialek::Update() {
    if (!ObronaStatku) return ExplainSeats();
    const Ref<ManagerEventowyNaStatku>& attacks = ManagerEventowyNaStatku::instance;
    if (attacks && !attacks->IsNear()) return FinishObronaStatku();   // the radar has called, and nobody came
    const bool looks = Time::Now() >= nextEnemyVisibilityCheckTime;
    if (looks) {
        nextEnemyVisibilityCheckTime = Time::Now() + Every;
        FindUsefulGuns();
        SendHimOut();
    }
    if (WybraneDzialko) return Aim(looks);
    if (looks) ShowArrows(true);
    if (!CaptainIsHere()) return;
    const Vector2 at = myFunction->Player->Position().XY();
    if (OstatnioWybnray && OstatnioWybnray->Contains(at)) return;
    OstatnioWybnray = nullptr;
    for (const Ref<Room>& room : useful) {
        if (room && room->Contains(at)) return WybieramDzialko(room);
    }
}

// Boarders are in the rooms, where the gun doesn't reach: the last ones, or one who bites him in his seat.
void ObslugaDzialek::SendHimInside() {
    const bool aboard = std::ranges::any_of(myFunction->EnemyList, [this](const Ref<Object>& one) { return one && SO_Statku->RoomAt(one->Position().XY()); });
    if (WybraneDzialko && aboard) Hints::Tell("GunInside");
}

// On "Take over", however far away he is.
void ObslugaDzialek::OnTapped(const Gesture& gesture) {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ObronaStatku || WybraneDzialko || !CaptainIsHere()) return;
    using enum MyShip_Manager::StanInterfacu;
    if (!ship || (ship->ObecnyStanInterfacu() != SterujLudkiem && ship->ObecnyStanInterfacu() != None)) return;
    for (const Ref<Room>& room : Dzialka) {
        const Ref<GunnerSeat> its = room ? room->object->GetBelow<GunnerSeat>() : nullptr;
        const Ref<Object> sign = its ? its->object->FindChild("Take over") : nullptr;
        if (sign && sign->Active() && BoardUnderFinger::Hits(gesture, *sign)) return WybieramDzialko(room);
    }
}

// Who sits down at a gun while nobody attacks from outside. In the opening none is in use yet: he sees a lock, and goes on reading
// what he has to do.
void ObslugaDzialek::ExplainSeats() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || !ship->CaptainWalks() || !CaptainIsHere()) return;
    using enum MyShip_Manager::StanStatku;
    const bool boarded = !myFunction->EnemyList.empty(), opening = ship->StanStatkuT() == TutorialWylaczonyInterface;
    for (const Ref<GunnerSeat>& there : SO_Statku->ListaGunnerSeats) {
        const Ref<Room> room = there ? there->object->GetAbove<Room>() : nullptr;
        const bool here = room && room->Contains(myFunction->Player->Position().XY());
        if (there) there->object->FindChild("Lock")->SetActive(here && opening);
        if (!here || ship->StanStatkuT() != None || !RestsAt(*room)) continue;
        Hints::Tell(boarded ? "GunWaits" : "GunRests", [room] { return room && room->Contains(MyFunction::Shared()->Player->Position().XY()); });
    }
}

// Who only passes is told nothing.
bool ObslugaDzialek::RestsAt(const Room& room) {
    constexpr float Beside = 1.6f, Still = 0.3f;   // units
    constexpr float Rests = 0.25f, Waits = 0.8f;   // s beside the seat, elsewhere in the room
    const Vector2 at = myFunction->Player->Position().XY();
    const Ref<GunnerSeat> there = room.object->GetBelow<GunnerSeat>();
    const bool beside = !there || std::fabs(at.x - there->object->Position().x) < Beside;
    if (Distance(at, restsAt) > Still) {
        restsAt = at;
        rested = 0;
    }
    rested += Time::Delta();
    return rested > (beside ? Rests : Waits);
}

// --- At a gun

static Vector2 WalkingStick() {
    const InputPlayer* player = Controllers::Player(0);
    return player ? Vector2(player->Axis("Move Horizontal"), player->Axis("Move Vertical")) : Vector2();
}

void ObslugaDzialek::WybieramDzialko(Ref<Room> room) {
    Ref<ShipGuns::Dzialko> gun = room->object->GetBelow<ShipGuns::Dzialko>();
    if (!gun) return;
    WybraneDzialko = room;
    WybraneDzialkoSkr = gun;
    Hints::Learnt("GunRests");
    ShowArrows(false);
    Vector3 middle = room->GetBounds().center;
    Celownik->SetPosition(middle + Vector3(0, 11));
    Celownik->SetActive(true);
    if (!view) view = Object::Create("What the gunner looks at", object);
    view->SetPosition(Celownik->Position());
    points = pushes = false;
    walksOn = WalkingStick() != Vector2();
    walkedWith.clear();
    for (const Touch& touch : Input::Touches()) walkedWith.push_back(touch.finger);
    steersUntil = viewSpeed = 0;
    reachesUntil = Time::Now() + Patience;
    GameMenager::instance->StopSterowanieZajaca();
    const Ref<Object>& captain = myFunction->Player;
    if (Ref<DeathEffectManager> intake = captain->Get<DeathEffectManager>()) intake->notSteered = false;   // he can be hit there
    if (Ref<Body> body = captain->Get<Body>()) {
        body->SetVelocity({});
        body->SetKind(BodyKind::Kinematic);
    }
    if ((seat = room->object->GetBelow<GunnerSeat>())) {   // whoever of the crew sat there looks for another one
        seat->ZwolnijPomocnika();
        seat->RezerwujPomocnika(captain);
        seat->DotarlNaMiejsce();
        constexpr float Slips = 0.2f, Speed = 40;   // s into the seat at least, world units/s from far away
        const Vector3 place = seat->object->Position() + Vector3(0, CharacterAnimationController::FeetBelow);
        slips = Tweens::Move(captain, place, std::max(Slips, Distance(captain->Position(), place) / Speed)).SetTime(TweenTime::PhysicsStep);
        Sit(true);
    }
    gun->SterujPlaerem(Celownik);
    gun->OnSelected();   // shows how far it reaches
    TakeView();
    if (BottomButtonManager::instance) BottomButtonManager::instance->ShowExitDzialkoBtn();
    if (const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance) controls->PushVirtualJoystickBlock();   // a finger points
}

void ObslugaDzialek::Aim(bool looks) {
    if (BehindAWindow()) return;
    if (const Ref<Body> body = myFunction->Player ? myFunction->Player->Get<Body>() : nullptr) body->SetVelocity({});   // or he would glide on over the seat
    Hints::Tell("GunAim", [] { return HoldsCaptain() && instance->Celownik->Active(); });
    const InputPlayer* player = Controllers::Player(0);
    if (Input::WentDown(Key::Escape) || (player && player->WentDown("UICancel"))) return OpuscDzialko();
    MoveMark();
    CountThem();
    if (!looks) return;
    Vector2 mark = Celownik->Position().XY();
    bool seen = WybraneDzialkoSkr->PlayerWidziWroga = WybraneDzialkoSkr->FindEnemy(&mark, Near).Alive();
    CelownikWidze->SetActive(seen);
    const bool reaches = WybraneDzialkoSkr->PointsTo(mark);
    CelownikNieWidze->SetActive(!seen && reaches);
    outOfReach->SetActive(!seen && !reaches);
    const bool anyInReach = WybraneDzialkoSkr->FindEnemy().Alive(), inside = !anyInReach && AllInside();
    Celownik->SetActive(!inside);   // there is nothing to aim at
    if (inside) return SendHimInside();
    if (anyInReach) reachesUntil = Time::Now() + Patience;
    if (Time::Now() > reachesUntil) SendHimInside();
}

void ObslugaDzialek::TakeView() {
    constexpr float Pull = 1.3f;   // of what he looks at: whoever comes is seen beyond it
    constexpr float Time = 0.35f;  // s
    Ref<CameraRig> rig = WybraneDzialko ? myFunction->CameraRig() : nullptr;
    if (!rig) return;
    rig->AddTarget(view, Pull, Pull, Time);
    WidenView();
}

void ObslugaDzialek::WidenView() {
    constexpr float Wider = 8, Time = 0.35f;   // world units of half height; s
    myFunction->WylaczZoomToFitTarget();
    myFunction->KamNewZoom(Wider, Time);
}

void ObslugaDzialek::Sit(bool on) {
    Ref<CharacterAnimationController> figure = myFunction->Player ? myFunction->Player->Get<CharacterAnimationController>() : nullptr;
    if (!figure || !figure->animator) return;
    figure->Stop = on;
    if (on) figure->animator->CrossFadeSeconds("Siedzi", 0.2f, 0);
    else figure->StopPlayedAnimAndPlayIdle(false);
}

void ObslugaDzialek::OpuscDzialko() {
    if (!WybraneDzialko) return;
    OstatnioWybnray = std::exchange(WybraneDzialko, nullptr);
    if (const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance) controls->PopVirtualJoystickBlock();
    if (WybraneDzialkoSkr) {
        WybraneDzialkoSkr->OnDeselected();
        WybraneDzialkoSkr->KoniecSterujPlayerem();
    }
    slips.Kill();
    if (seat) {
        seat->ZwolnijPomocnika();
        Sit(false);
    }
    Celownik->SetActive(false);
    if (Ref<CameraRig> rig = myFunction->CameraRig()) rig->RemoveTarget(view);
    if (BottomButtonManager::instance) BottomButtonManager::instance->Hide();
    if (const Ref<Object>& captain = myFunction->Player) {
        if (Ref<Body> body = captain->Get<Body>()) body->SetKind(BodyKind::Dynamic);
    }
    myFunction->KamZoomReset(0.35f);
    if (!GameMenager::instance) return;   // all of it closes
    GameMenager::instance->StartSterowanieZajaca();
    GameMenager::instance->KameraNaZajaca();
    ShowArrows(ObronaStatku);
}

static constexpr float Edge = 0.05f, BelowMessage = 0.2f;   // of the picture: the mark keeps off it, and pushed below the upper part

static Vector3 InPicture(Vector3 place, float top = Edge) {
    const Vector2 size = Screen::Size();
    const Vector2 least = Camera::Main()->ScreenToPlane(size * Edge, place.z).XY(), most = Camera::Main()->ScreenToPlane({size.x * (1 - Edge), size.y * (1 - top)}, place.z).XY();
    return {std::clamp(place.x, least.x, most.x), std::clamp(place.y, least.y, most.y), place.z};
}

// Each one less is seen where he looks, also while a message stands there.
void ObslugaDzialek::CountThem() {
    const int now = WaveSpamerWokolStatku::instance ? WaveSpamerWokolStatku::instance->HowManyLeft() : 0;
    const Ref<Object> sign = left->object->Parent();
    sign->SetActive(now > 0);
    const bool told = MagaerKomunikatow::instance && MagaerKomunikatow::instance->Shown();
    sign->SetPosition(InPicture(Celownik->Position() + Vector3(2.4f, 1.2f), told ? BelowMessage : Edge));
    if (now < counted) Tweens::PunchScale(sign, {0.6f, 0.6f, 0}, 0.5f, 3);
    if (now != std::exchange(counted, now)) left->SetText(std::to_string(now));
}

// Whoever is near there, and can be seen.
Ref<Object> ObslugaDzialek::CaughtAt(Vector2 place) const {
    const Ref<Object> near = WybraneDzialkoSkr->FindEnemy(&place, Near);
    return near && myFunction->CzyWKamerze(near->Position()) ? near : nullptr;
}

// While nobody steers it the mark goes towards whoever is nearest, so that the view shows where they come from. A mouse or a
// finger puts it on whoever is near there, a stick or the keys for walking on whoever is near where they push it. Who lets go leaves
// it to itself again. What brought him to the gun does nothing until he let go of it.
void ObslugaDzialek::MoveMark() {
    constexpr float Speed = 22;   // units/s
    constexpr float Keeps = 1.5f; // s after he let go
    Vector3 place = Celownik->Position();
    const std::vector<Touch>& touches = Input::Touches();
    std::erase_if(walkedWith, [&](int finger) { return std::ranges::find(touches, finger, &Touch::finger) == touches.end(); });
    const auto touch = std::ranges::find_if(touches, [this](const Touch& one) { return std::ranges::find(walkedWith, one.finger) == walkedWith.end(); });
    const bool touched = touch != touches.end();
    if (touched || Input::PointerMoved().Length() > 0) {
        points = true;
        pointer = touched ? touch->position : Input::Pointer();
        steersUntil = touched || Engine::IsPhone() ? Time::Now() + Keeps : Infinity;   // a mouse is never let go
    }
    points = points && Time::Now() < steersUntil;
    Ref<Object> caught;
    if (points) {
        const bool finger = steersUntil < Infinity;
        const float toTheTop = std::max(static_cast<float>(Screen::height) * (1 - Edge) - pointer.y, 0.0f);
        const Vector2 above(0, finger ? std::min({AboveFinger(), pointer.y / 2, toTheTop / 2}) : 0);   // he sees what he hits, and reaches both edges all the same
        auto inWorld = [&](Vector2 pixel) { return Camera::Main()->ScreenToPlane(pixel, place.z).XY(); };
        const Vector2 at = inWorld(pointer + above), between = inWorld(pointer + above / 2);
        caught = CaughtAt(between);   // whether he presses on him or below him
        place = Vector3(caught ? caught->Position().XY() : at, place.z);
    }
    if (const InputPlayer* player = Controllers::Player(0)) {
        const Vector2 walks = WalkingStick();
        walksOn = walksOn && walks != Vector2();
        const Vector2 push = Vector2(player->Axis("Look Horizontal"), player->Axis("Look Vertical")) + (walksOn ? Vector2() : walks);
        if (push != Vector2()) {
            if (!pushes || !lastCaught) pushedTo = Celownik->Position();   // it goes no farther than the gun reaches
            pushedTo = Pushed(pushedTo, push * (Speed * Time::Delta()));
            points = false;
            steersUntil = Time::Now() + Keeps;
        }
        pushes = push != Vector2();
        if (!points && Time::Now() < steersUntil) {
            const Vector2 at = (pushes ? pushedTo : place).XY();
            caught = CaughtAt(at);
            place = Vector3(caught ? caught->Position().XY() : at, place.z);
        }
    }
    LeadShots(caught);
    const Vector2 gun = WybraneDzialkoSkr->object->Position().XY();
    Ref<Object> enemy;
    if (Time::Now() >= steersUntil) {
        enemy = WybraneDzialkoSkr->FindEnemy();   // in reach, or else whoever comes
        if (!enemy) enemy = WybraneDzialkoSkr->FindEnemy(&gun, Infinity);
    }
    if (enemy) place = Pushed(place, MoveTowards(place.XY(), Ahead(enemy->Position().XY()), Speed * Time::Delta()) - place.XY());
    Celownik->SetPosition(points && !caught ? InPicture(place) : place);
    ShowFinger(points && touched);
    MoveView();
}

// A thin line says whose sight that is, above his finger.
void ObslugaDzialek::ShowFinger(bool touched) {
    constexpr float Rim = 1.6f;   // units: the sight's
    const Vector3 mark = Celownik->Position(), finger = Camera::Main()->ScreenToPlane(pointer, mark.z), way = finger - mark;
    toFinger->object->SetActive(touched && way.Length() > Rim);
    toFinger->points = {mark + way.Normalized() * Rim, finger};
}

// It stops at the picture's edge, and below a message at the top; from higher up it slides there.
Vector3 ObslugaDzialek::Pushed(Vector3 place, Vector2 by) {
    Vector3 pushed = InPicture(place + Vector3(by));
    pushed.y = std::min(pushed.y, std::max(InPicture(pushed, BelowMessage).y, place.y - by.Length()));
    return pushed;
}

// Shots meet whom he has caught, however that one moves: some fly, others are carried along a way.
void ObslugaDzialek::LeadShots(const Ref<Object>& caught) {
    constexpr float Smooth = 0.15f;   // s
    Vector2& moves = WybraneDzialkoSkr->targetMoves;
    const bool same = caught && caught == lastCaught;
    const Vector2 now = caught ? caught->Position().XY() : Vector2();
    if (same && Time::Delta() > 0) moves = Lerp(moves, (now - caughtAt) / Time::Delta(), std::min(Time::Delta() / Smooth, 1.0f));
    else if (!same) moves = {};
    lastCaught = caught;
    caughtAt = now;
}

Vector2 ObslugaDzialek::Ahead(Vector2 place) const {
    constexpr float Around = 24;   // units from the gun
    const Vector2 gun = WybraneDzialkoSkr->object->Position().XY(), way = place - gun;
    const Ref<Object> nearest = WybraneDzialkoSkr->FindEnemy(&gun, Infinity);   // a leech may gnaw at the far end of a large ship
    const float farthest = std::max(Around, nearest ? Distance(nearest->Position().XY(), gun) : 0);
    return gun + way.Normalized() * std::min(way.Length(), farthest);
}

// The view rests, or whoever flies by would seem to move twice, and whoever a finger presses on wouldn't stay under it. Only with
// the mark at the picture's edge, where nobody is, it goes on, and to the attackers when none of them can be seen.
void ObslugaDzialek::MoveView() {
    constexpr float Looks = 10, Starts = 25;   // units/s, units/s²
    constexpr float Margin = 0.08f;            // of the picture
    const Ref<CameraRig> rig = myFunction->CameraRig();
    const Ref<CameraZoomToFit> fit = rig ? rig->object->Get<CameraZoomToFit>() : nullptr;
    if (fit && fit->ActiveAndEnabled()) WidenView();   // the attack has just begun, and the ship wants to show all of them
    const Vector2 pixel = points ? pointer : Camera::Main()->WorldToScreen(Celownik->Position()).XY();
    const Vector2 at(pixel.x / static_cast<float>(Screen::width), pixel.y / static_cast<float>(Screen::height));
    const bool atEdge = std::min({at.x, at.y, 1 - at.x, 1 - at.y - (points ? 0 : BelowMessage)}) < Margin;
    const bool anySeen = std::ranges::any_of(myFunction->EnemyList, [this](const Ref<Object>& one) { return one && myFunction->CzyWKamerze(one->Position()); });
    const Vector2 gun = WybraneDzialkoSkr->object->Position().XY();
    const Ref<Object> hidden = anySeen ? nullptr : WybraneDzialkoSkr->FindEnemy(&gun, Infinity);
    viewSpeed = MoveTowards(viewSpeed, hidden || (atEdge && !lastCaught) ? Looks : 0, Starts * Time::Delta());
    const Vector3 place = view->Position();
    view->SetPosition(Vector3(MoveTowards(place.XY(), Ahead((hidden ? hidden : Celownik)->Position().XY()), viewSpeed * Time::Delta()), place.z));
}
