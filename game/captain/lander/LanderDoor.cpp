#include "game/captain/lander/LanderDoor.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/work/Digging.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/common/OnLayer.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/hints/Hints.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/ScreenPieces.h"
#include "game/items/loot/PartLotSpawner.h"
#include "game/planet/visit/Place_Manager.h"

DESCRIBE(WykrywaczWsiadania, statek)

static constexpr float Steers = 0.3f;   // of a full push

// Whoever digs beside it, not who only leans against the ground.
static bool Busy(Object& captain) {
    const Ref<PlayerStateMenager> hands = captain.Get<PlayerStateMenager>();
    return hands && hands->CurrentState() == hands->KopanieState.get() && static_cast<const Kopanie_State&>(*hands->KopanieState).Swings();
}

static Vector2 PushOf(Object& captain) {
    const Ref<UfoControll> hero = captain.Get<UfoControll>();
    return hero ? hero->Push() : Vector2();
}

// --- Back to it

void WayBack::Begin() {
    constexpr float LeapsOut = 5;   // world units; steered aside he stays up there for a while
    letOutAt = idleSince = Time::Now();
    hasWorked = hasFired = false;
    leapsTo = lander.object->Position().y + LeapsOut;
    flewAt = -Infinity;
}

void WayBack::Watch(const Ref<Object>& captain) {
    hasWorked |= !lander.HasDoneEnough || (captain && Busy(*captain));
    const Ref<PlayerWeapon> gun = OfCaptain<PlayerWeapon>();
    const bool pulls = gun && gun->FiresByHand();
    hasFired |= pulls;
    hurries = IsJustOut() ? Flees() : hurries || (hasFired && LosesFight());
    if (captain) WatchFlight(*captain);
    if (captain && pulls && Busy(*captain)) flewAt = -Infinity;   // he has come down to dig
}

// Who leaps hasn't flown, and who comes down beside it isn't back. Who has stopped there may take a step.
void WayBack::WatchFlight(Object& captain) {
    constexpr float Leap = 2.5f, High = 1, Beside = 1.2f;   // world units; the last two from its middle
    const Vector2 way = From(captain);
    const float height = captain.Position().y;
    leapsTo = std::min(leapsTo, height + Leap);
    if (HasLanded() || height > leapsTo) flewAt = Time::Now();
    if (way.y > High || std::abs(way.x) > Beside || Busy(captain)) stoppedAt = Time::Now();
}

// Who digs on, or goes somewhere, has come down for that.
bool WayBack::HasLanded() const {
    constexpr float Soon = 1.5f, Stays = 1;   // s
    return stoppedAt < flewAt + Soon && Time::Now() - stoppedAt >= Stays;
}

bool WayBack::IsOpen(const Ref<Object>& captain) const {
    if (!captain || (hasWorked && lander.HasDoneEnough) || HasGone(*captain)) return true;
    return !IsJustOut() && (hurries || ComesBack(*captain) || HasLanded());
}

bool WayBack::Flees() {
    const bool breaksUp = UI_Tlen_Pasek::Instance && UI_Tlen_Pasek::Instance->RozwalPlanete;
    return breaksUp || LosesFight();
}

bool WayBack::LosesFight() {
    const Ref<Life> life = OfCaptain<Life>();
    return Moment::Fights() && life && 2 * life->LifeT <= life->Full();
}

Vector2 WayBack::From(Object& captain) const { return captain.Position().XY() - lander.object->Position().XY(); }

bool WayBack::HasGone(Object& captain) const {
    const Vector2 way = From(captain);
    const float deep = IsJustOut() ? -4.5f : -3;   // he may stop in the pit right below
    constexpr float Far = 3.5f;                    // there he no longer touches it
    return std::abs(way.x) > Far || way.y < deep;
}

bool WayBack::ComesBack(Object& captain) const {
    constexpr float High = 6, Means = -0.5f;   // world units, he leaps less high; of a full push
    const Vector2 way = From(captain), push = PushOf(captain);
    const bool sinks = way.y > 0 && way.y < High && push.y < Means;   // past it, to the ground or into his shaft
    return !sinks && Dot(push, way.Normalized()) < Means;
}

void WayBack::AnswerWhoStays(Object& captain) {
    constexpr float Wonders = 2.5f;   // s
    const bool abroad = Place_Manager::instance && !Place_Manager::instance->CzyJestemSwojaPlaneta;
    const bool idles = Moment::Walks() && PushOf(captain) == Vector2() && !Busy(captain);
    if (!abroad || !idles || lander.HasDoneEnough || BitwaKontroler::Rages()) idleSince = Time::Now();
    if (Time::Now() - idleSince < Wonders) return;
    idleSince = Time::Now();
    Hints::Tell("StaysAtTheShuttle", [self = Ref<Statek>(&lander), who = Ref<Object>(&captain)] {
        return self && !self->MozeAutoWchodzic && !self->PlayerIsOnShip && who && !Busy(*who);   // until he digs
    });
}

// --- He comes to it

// Who lies still there isn't told to touch it.
void WykrywaczWsiadania::Update() {
    const Ref<Object> captain = statek->MyFunctionSkr->Player;
    const bool isThere = captain && IsAtIt(*captain);
    if (isThere) {
        if (!CanInteract(0)) cameAt = Time::Now();
        touchedAt = Time::Now();
        HoldOn(*captain);
        OfferRing();
    }
    if (captain && InteractionController::HasFocus(object)) RunRing(*captain, isThere);
}

// Also who has just flown past it: he may turn round.
bool WykrywaczWsiadania::CanInteract(float) {
    constexpr float Turns = 1;   // s
    const Ref<Object>& captain = statek->MyFunctionSkr->Player;
    return captain && captain->Active() && statek->TakesHimIn() && Time::Now() - touchedAt < Turns;
}

// Not who digs there, nor who floats below the floor on which it stands.
bool WykrywaczWsiadania::IsAtIt(Object& captain) {
    constexpr float Break = 0.6f;   // s between two strokes
    if (!captain.Active() || !statek->TakesHimIn() || !object->Get<Collider>()->Touches(*captain.Get<Collider>())) return false;
    if (Busy(captain)) dugAt = Time::Now();
    const ContactFilter floor(LayerMask::Of({OnLayer::Platforms}), false);
    return Time::Now() - dugAt > Break && !Physics::Line(captain.Position().XY(), statek->object->Position().XY(), floor);
}

// Where he let go of the controls, or he would sink into a hole below, and steer up again.
void WykrywaczWsiadania::HoldOn(Object& captain) {
    constexpr float Anywhere = 1, Strong = 3, Still = 0.02f, Well = 0.3f;   // world units, units/s
    const Vector2 at = captain.Position().XY();
    const bool drifts = PushOf(captain).Length() > Steers || Distance(at, holdsOn) > Anywhere;
    if (drifts) holdsOn = MoveTowards(at, statek->object->Position().XY(), Well);   // or he would fall out of its reach again
    if (const Ref<UfoControll> hero = captain.Get<UfoControll>()) hero->RequestInteractionAttraction(holdsOn, Anywhere, Strong, Still, Steers);
}

// --- The ring

void WykrywaczWsiadania::OfferRing() {
    const Ref<InteractionController>& eye = InteractionController::instance;
    if (!eye || !eye->ActiveAndEnabled()) return OnClick(0);
    if (eye->SprawdzajWUpdateCzyCoWidzi) eye->StopSprzwdzanieiWlaczTenButton(this, object, ButtonSetsT());
}

// Who holds the stick at it flies past its middle before he turns round: the ring waits for him.
void WykrywaczWsiadania::RunRing(Object& captain, bool isThere) {
    constexpr float Same = 0.8f, Lower = 0.8f;   // so much of his push goes on as he came; world units to his middle, where both stand
    CirclePrel& ring = *InteractionController::instance->CirclePrelObj;
    const Vector2 push = PushOf(captain);
    Vector2 way = captain.Position().XY() - statek->object->Position().XY();
    if (way.y < 0) way.y = std::min(way.y + Lower, 0.0f);
    const bool away = push.Length() > Steers && Dot(push, way) > 0;
    if (!away) cameBy = push.Normalized();
    const bool leaves = away && Dot(push.Normalized(), cameBy) < Same;
    if (leaves || MayStay(captain)) ring.BeginAnew();
    ring.Wait(away || !isThere);
}

// Who pulls the trigger fights on, unless he only points at ground that his gun spares. That, a gun that fires by itself, or ore that comes in
// gives him a moment.
bool WykrywaczWsiadania::MayStay(Object& captain) const {
    constexpr float Patience = 2;   // s
    if (WayBack::Flees()) return false;
    const Ref<PlayerWeapon> gun = captain.Get<PlayerWeapon>();
    const bool pulls = gun && gun->FiresByHand(), fires = gun && gun->Fires();
    if (pulls && (fires || Moment::Fights())) return true;
    return (OreComesIn() || pulls || fires) && Time::Now() - cameAt < Patience;
}

std::optional<ButtonSets> WykrywaczWsiadania::ButtonSetsT() {
    constexpr float OverItsRoof = 2.8f;   // world units
    return ButtonSets().OnlyCirkleP(RingTime, OverItsRoof);
}

// His, or what others bring.
bool WykrywaczWsiadania::OreComesIn() const {
    return std::ranges::any_of(PartLotSpawner::All(), [this](const Ref<PartLotSpawner>& one) { return one && one->Ile > 0 && one->Target == statek->object; });
}

void WykrywaczWsiadania::OnClick(int) {
    Log::Message("Wsiadam", this);
    statek->OnOnEnterClicked();
}

void WykrywaczWsiadania::OnUnfocused() { InteractionController::instance->WlaczSpradzanie(); }

// The lander may fly off while the ring shows.
void WykrywaczWsiadania::OnDisable() {
    if (const Ref<InteractionController>& eye = InteractionController::instance) eye->ReleaseForcedInteraction(this);
}
