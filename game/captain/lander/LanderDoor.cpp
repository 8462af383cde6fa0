#include "game/captain/lander/LanderDoor.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "engine/time/Time.h"
#include "engine/ui/Picture.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/work/Digging.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/hints/Hints.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/ScreenPieces.h"
#include "game/items/loot/PartLotSpawner.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/planet/water/PlanetWater.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(WykrywaczWsiadania, statek, WarstwaPlayera)

// Whoever digs beside it.
static bool Busy(Object& captain) {
    const Ref<PlayerStateMenager> hands = captain.Get<PlayerStateMenager>();
    const Ref<New_Triger_Mine> hammer = captain.Get<New_Triger_Mine>();
    return (hands && hands->CurrentState() == hands->KopanieState.get()) || (hammer && hammer->StrikesRock());
}

static Vector2 PushOf(Object& captain) {
    const Ref<UfoControll> hero = captain.Get<UfoControll>();
    return hero ? hero->Push() : Vector2();
}

// --- Back to it

void WayBack::Begin() {
    letOutAt = idleSince = Time::Now();
    hasWorked = false;
}

void WayBack::Watch(const Ref<Object>& captain) { hasWorked |= !lander.HasDoneEnough || (captain && Busy(*captain)); }

bool WayBack::IsOpen(const Ref<Object>& captain) const {
    return !captain || (hasWorked && lander.HasDoneEnough) || HasGone(*captain) || ComesBack(*captain);
}

bool WayBack::HasGone(Object& captain) const {
    const Vector2 way = captain.Position().XY() - lander.object->Position().XY();
    const float deep = IsJustOut() ? -4.5f : -3;   // he may stop in the pit right below
    const float far = PlanetWater::Covers(captain.Position().XY()) ? 4 : 3;
    return std::abs(way.x) > far || way.y < deep;
}

bool WayBack::ComesBack(Object& captain) const {
    constexpr float High = 6, Means = -0.5f;   // world units, he leaps less high; of a full push
    const Vector2 way = captain.Position().XY() - lander.object->Position().XY(), push = PushOf(captain);
    const bool sinks = way.y > 0 && way.y < High && push.y < Means;   // past it, to the ground or into his shaft
    return !IsJustOut() && !sinks && Dot(push, way.Normalized()) < Means;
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

// Who lies still there is no longer told to touch it.
void WykrywaczWsiadania::Update() {
    const Ref<Object> captain = statek->MyFunctionSkr->Player;
    if (captain && captain->Active() && FloatsBeside(*captain)) Touch(*captain);
    if (!captain || !StaysAtIt(*captain)) return;
    if (!MyShip_Manager::instance) HoldOn(*captain);
    if (!Shoots(*captain)) OfferRing();
}

void WykrywaczWsiadania::OnTriggerStay(const Contact& contact) {
    Ref<Object> captain = statek->MyFunctionSkr->Player;
    bool his = captain && contact.object && contact.object->IsBelow(*captain);   // not a companion's
    if (his && WarstwaPlayera.Has(contact.Layer())) Touch(*captain);
}

// On land he would stand there and see that a step is missing; water carries him off.
bool WykrywaczWsiadania::FloatsBeside(Object& captain) const {
    constexpr float Aside = 3.8f, Below = 3.3f, Above = 3.5f;   // world units from its middle
    const Vector2 at = captain.Position().XY(), way = at - statek->object->Position().XY();
    return std::abs(way.x) < Aside && way.y > -Below && way.y < Above && PlanetWater::Covers(at);
}

void WykrywaczWsiadania::Touch(Object& captain) {
    constexpr float Break = 0.6f;   // s
    if (!statek->TakesHimIn()) return;
    touched = captain.Position().XY() - statek->object->Position().XY();
    if (!Busy(captain)) return;
    restsAt = captain.Position().XY();
    restsSince = Time::Now() + Break;
}

// --- He stops there

bool WykrywaczWsiadania::StaysAtIt(Object& captain) {
    constexpr float Same = 0.3f;   // world units from where he touched it last
    if (!MeansIt(captain) || !statek->TakesHimIn()) return false;
    const bool touches = Distance(captain.Position().XY() - statek->object->Position().XY(), touched) < Same;
    return touches && !Busy(captain) && Rests(captain);
}

// With ore still to dig he may stand beside it to fight, or to look around; in a fight also right below it.
bool WykrywaczWsiadania::MeansIt(Object& captain) {
    constexpr float Steers = 0.3f, Hull = 1.2f, Feet = 1.85f;   // of a full push; world units: within, ways to it and past it look alike
    const Vector2 push = PushOf(captain), way = captain.Position().XY() - statek->object->Position().XY();
    if (push.Length() > Steers) {
        steeredBeside = std::fabs(way.x) > Hull;
        const bool there = !steeredBeside && way.y > -Feet;
        steeredTo = Dot(push, way) < 0 || (steeredTo && there);   // who flees into it seldom stops in its very middle
    }
    return steeredTo || (!steeredBeside && !Moment::Fights()) || statek->HasDoneEnough;
}

bool WykrywaczWsiadania::Rests(Object& captain) {
    constexpr float Drifts = 0.9f, Steers = 0.3f, Soon = 0.15f;   // world units that he may move; part of a full push; s
    const Vector2 at = captain.Position().XY();
    const bool steers = PushOf(captain).Length() > Steers;   // also down: he works at the ground, or is on his way into a shaft
    const float moved = std::fabs(at.x - restsAt.x);              // who lets go above it sinks into it, not through it
    const bool disturbed = !RingShows() && moved > Drifts;        // later on a hit may shove him along it
    if (steers || disturbed) {
        restsAt = at;
        restsSince = std::max(restsSince, Time::Now());
    }
    return Time::Now() - restsSince > Soon;
}

// Or he would sink into a hole below, and steer up again.
void WykrywaczWsiadania::HoldOn(Object& captain) {
    constexpr float Anywhere = 1, Strong = 3, Still = 0.02f, Gap = 0.1f;   // world units, units/s; s
    if (Time::Now() - heldAt > Gap) holdsOn = captain.Position().XY();
    heldAt = Time::Now();
    if (const Ref<UfoControll> hero = captain.Get<UfoControll>()) hero->RequestInteractionAttraction(holdsOn, Anywhere, Strong, Still, 0.3f);
}

bool WykrywaczWsiadania::Shoots(Object& captain) {
    constexpr float BetweenShots = 1, Flees = 1;   // s
    const Ref<PlayerWeapon> gun = captain.Get<PlayerWeapon>();
    if (gun && gun->FiresByHand()) firedAt = Time::Now(), shownAt = -100;   // the next ring is a whole one
    const bool byItself = gun && gun->Fires() && !RingShows();              // also while he flees
    return Time::Now() - firedAt <= BetweenShots || (byItself && Time::Now() - restsSince <= Flees);
}

bool WykrywaczWsiadania::CanInteract(float) {
    const Ref<Object> captain = statek->MyFunctionSkr->Player;
    return captain && StaysAtIt(*captain) && !Shoots(*captain);
}

// --- The ring

void WykrywaczWsiadania::OfferRing() {
    const Ref<InteractionController>& eye = InteractionController::instance;
    if (MyShip_Manager::instance || !eye || !eye->ActiveAndEnabled()) return OnClick(0);   // the hangar has a ring of its own
    if (eye->SprawdzajWUpdateCzyCoWidzi) {
        eye->StopSprzwdzanieiWlaczTenButton(this, object, ButtonSetsT());
        constexpr float Remembers = 5;   // s after which it begins anew
        if (Time::Now() - shownAt > Remembers) ringLeft = 1, heldFor = 0;
        if (RingShows() && ringLeft < 1) eye->CirclePrelObj->GoOn(ringLeft);
    }
    if (RingShows()) {
        constexpr float Patience = 1.5f;   // s in all
        CirclePrel& ring = *eye->CirclePrelObj;
        const bool waits = heldFor < Patience && OreComesIn();
        ring.Pause(waits);
        if (waits) heldFor += Time::Delta();
        ringLeft = ring.Prel->FillAmount();
        shownAt = Time::Now();
    }
}

std::optional<ButtonSets> WykrywaczWsiadania::ButtonSetsT() {
    constexpr float OverItsRoof = 2.8f;   // world units
    return ButtonSets().OnlyCirkleP(RingTime, OverItsRoof);
}

bool WykrywaczWsiadania::RingShows() const { return InteractionController::HasFocus(object); }

// His, or what others bring.
bool WykrywaczWsiadania::OreComesIn() const {
    return std::ranges::any_of(PartLotSpawner::All(), [this](const Ref<PartLotSpawner>& flight) { return flight && flight->Ile > 0 && flight->Target == statek->object; });
}

void WykrywaczWsiadania::OnClick(int) {
    Log::Message("Wsiadam", this);
    shownAt = -100;   // the next time it is a whole one
    statek->OnOnEnterClicked();
}

void WykrywaczWsiadania::OnUnfocused() { InteractionController::instance->WlaczSpradzanie(); }

// The lander may fly off while the ring shows.
void WykrywaczWsiadania::OnDisable() {
    if (const Ref<InteractionController>& eye = InteractionController::instance) eye->ReleaseForcedInteraction(this);
}
