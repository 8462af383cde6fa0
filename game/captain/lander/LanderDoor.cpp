#include "game/captain/lander/LanderDoor.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Log.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "engine/ui/RectTransform.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/work/Digging.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/interaction/Boards.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/ScreenPieces.h"
#include "game/items/loot/BombaLauncher.h"
#include "game/items/loot/PartLotSpawner.h"
#include "game/planet/visit/Place_Manager.h"

DESCRIBE(WykrywaczWsiadania, statek)

static constexpr float Steers = 0.3f;   // of a full push

// Whoever digs beside it, not who only leans against the ground.
static bool Digs(Object& captain) {
    const Ref<PlayerStateMenager> hands = captain.Get<PlayerStateMenager>();
    return hands && hands->CurrentState() == hands->KopanieState.get() && static_cast<const Kopanie_State&>(*hands->KopanieState).Swings();
}

static bool Shoots(Object& captain) {
    const Ref<PlayerWeapon> gun = captain.Get<PlayerWeapon>();
    return gun && gun->FiresByHand() && gun->Fires();
}

static Vector2 PushOf(Object& captain) {
    const Ref<UfoControll> hero = captain.Get<UfoControll>();
    return hero ? hero->Push() : Vector2();
}

void WykrywaczWsiadania::OnEnable() {
    Gestures::touchStarted.Add(this, &WykrywaczWsiadania::OnTouched);
    Gestures::simpleTapped.Add(this, &WykrywaczWsiadania::OnTapped);
}

void WykrywaczWsiadania::Update() {
    const Ref<Object>& captain = statek->MyFunctionSkr->Player;
    const bool isOut = captain && captain->Active() && !statek->PlayerIsOnShip && !statek->Wsiadam;
    if (!isOut) takesHimIn = false;
    if (statek->PlayerIsOnShip) wasDone = statek->HasDoneEnough;
    statek->ShowWayIn(isOut && MayPress(*captain));
    if (!isOut || !statek->MozeAutoWchodzic) return;
    const bool isAtIt = !IsAway(*captain) && object->Get<Collider>()->Touches(*captain->Get<Collider>());
    WatchHim(*captain, isAtIt);
    if (isAtIt && takesHimIn) {
        touchedAt = Time::Now();
        HoldOn(*captain);
        OfferRing();
    }
    if (InteractionController::HasFocus(object)) RunRing(*captain, isAtIt);
}

Vector2 WykrywaczWsiadania::From(Object& captain) const { return captain.Position().XY() - statek->object->Position().XY(); }

// Farther than he leaps out of it, and below the floor on which it stands. At home his shelves and beds may stand right beside it.
bool WykrywaczWsiadania::IsAway(Object& captain) const {
    constexpr float Above = 6, Below = -4.5f;   // world units
    const float Aside = Place_Manager::instance && Place_Manager::instance->CzyJestemSwojaPlaneta ? 2 : 3.5f;
    const Vector2 way = From(captain);
    const ContactFilter floor(LayerMask::Of({OnLayer::Platforms}), false);
    return std::abs(way.x) > Aside || way.y > Above || way.y < Below || Physics::Line(captain.Position().XY(), statek->object->Position().XY(), floor);
}

// --- The button

// On his way to it as well, and in a pit beside it, as soon as he sees it: whoever flees presses early. Its key also uses other things, and
// the ring takes its place.
bool WykrywaczWsiadania::MayPress(Object& captain) const {
    constexpr float Near = 7, Head = 1.4f;   // world units; the last one over his middle
    const Ref<InteractionController>& eye = InteractionController::instance;
    const Vector2 top = captain.Position().XY() + Vector2(0, Head), button = statek->BtnEnter->Position().XY();
    const bool sees = From(captain).Length() < Near && !Physics::Line(top, button, ContactFilter(statek->MaskaGround, false));
    return (sees || !IsAway(captain)) && !(eye && eye->WybranyObiekt);
}

// A finger on the lander is on the button that shows; on the ring, too, while that runs. A mouse shoots there, and a gadget flies there.
bool WykrywaczWsiadania::IsOnIt(const Gesture& gesture) const {
    const bool rings = InteractionController::HasFocus(object), shows = statek->BtnEnter->Active() || statek->BtnExit->Active();
    if (!ControlSystemManager::IsMobile() || !(shows || rings) || Moment::IsFrozen() || BombaLauncher::instance) return false;
    const bool onRing = rings && InteractionController::instance->CirclePrelObj->object->Get<RectTransform>()->WorldRect().Contains(gesture.start);
    return onRing || BoardUnderFinger::Hits(gesture, *statek->object);
}

// When he lifts his finger, the view has moved.
void WykrywaczWsiadania::OnTouched(const Gesture& gesture) {
    if (IsOnIt(gesture)) finger = gesture.finger;
    else if (finger == gesture.finger) finger = -1;
}

void WykrywaczWsiadania::OnTapped(const Gesture& gesture) {
    if (gesture.finger == finger) statek->PressDoor();
}

// --- The ring

// Not whoever has stayed at it since he got out, nor who fights, digs or brings something there: he may have more to do.
void WykrywaczWsiadania::WatchHim(Object& captain, bool isAtIt) {
    const bool digs = Digs(captain), isDone = statek->HasDoneEnough && !wasDone;   // else he got out for something else
    if (digs) dugAt = Time::Now();
    if (isDone || IsAway(captain)) takesHimIn = true;
    else if (isAtIt && (Moment::Fights() || digs || ThingsComeIn())) takesHimIn = false;
}

// His, or what others bring.
bool WykrywaczWsiadania::ThingsComeIn() const {
    return std::ranges::any_of(PartLotSpawner::All(), [this](const Ref<PartLotSpawner>& one) { return one && one->Ile > 0 && one->Target == statek->object; });
}

// Where he let go of the controls, or he would sink into a hole below, and steer up again.
void WykrywaczWsiadania::HoldOn(Object& captain) {
    constexpr float Anywhere = 1, Strong = 3, Still = 0.02f, Well = 0.3f;   // world units, units/s
    const Vector2 at = captain.Position().XY();
    const bool drifts = PushOf(captain).Length() > Steers || Distance(at, holdsOn) > Anywhere;
    if (drifts) holdsOn = MoveTowards(at, statek->object->Position().XY(), Well);   // or he would fall out of its reach again
    if (const Ref<UfoControll> hero = captain.Get<UfoControll>()) hero->RequestInteractionAttraction(holdsOn, Anywhere, Strong, Still, Steers);
}

void WykrywaczWsiadania::OfferRing() {
    const Ref<InteractionController>& eye = InteractionController::instance;
    if (!eye || !eye->ActiveAndEnabled()) return OnClick(0);
    if (eye->SprawdzajWUpdateCzyCoWidzi) eye->StopSprzwdzanieiWlaczTenButton(this, object, ButtonSetsT());
}

// Also for who has just flown past it: he may turn round.
bool WykrywaczWsiadania::CanInteract(float) {
    constexpr float Turns = 1;   // s
    return takesHimIn && statek->TakesHimIn() && Time::Now() - touchedAt < Turns;
}

// Who holds the stick at it flies past its middle before he turns round: the ring waits for him.
void WykrywaczWsiadania::RunRing(Object& captain, bool isAtIt) {
    constexpr float Same = 0.8f, Lower = 0.8f, Break = 0.6f;   // so much of his push goes on as he came; world units to his middle, where both stand; s between two strokes
    CirclePrel& ring = *InteractionController::instance->CirclePrelObj;
    const Vector2 push = PushOf(captain);
    Vector2 way = From(captain);
    if (way.y < 0) way.y = std::min(way.y + Lower, 0.0f);
    const bool away = push.Length() > Steers && Dot(push, way) > 0;
    if (!away) cameBy = push.Normalized();
    const bool leaves = away && Dot(push.Normalized(), cameBy) < Same;
    if (leaves || Shoots(captain) || Time::Now() - dugAt < Break) ring.BeginAnew();
    ring.Wait(away || !isAtIt);
}

std::optional<ButtonSets> WykrywaczWsiadania::ButtonSetsT() {
    constexpr float OverItsRoof = 2.8f;   // world units
    return ButtonSets().OnlyCirkleP(RingTime, OverItsRoof);
}

void WykrywaczWsiadania::OnClick(int) {
    Log::Message("Wsiadam", this);
    statek->OnOnEnterClicked();
}

void WykrywaczWsiadania::OnUnfocused() { InteractionController::instance->WlaczSpradzanie(); }

// The lander may fly off while the ring shows.
void WykrywaczWsiadania::OnDisable() {
    Gestures::touchStarted.Remove(this, &WykrywaczWsiadania::OnTouched);
    Gestures::simpleTapped.Remove(this, &WykrywaczWsiadania::OnTapped);
    if (const Ref<InteractionController>& eye = InteractionController::instance) eye->ReleaseForcedInteraction(this);
}
