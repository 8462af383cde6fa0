/*
 * Seats the captain when he touches the cockpit, or starts the leap to the next level if one is
 * ready. Seating him stops his body and turns off his gravity; `Update` watches how far he has
 * moved from the seat and `WstanZKokpitu` gives both pose and gravity back.
 */
#include "game/ship/rooms/Kokpit.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/Bateria.h"
#include "game/ship/rooms/Hangar.h"

DESCRIBE(Kokpit, WarstwaPlayera, GreenLight, GotowyDoSkuku, NaDoktniecieKokpitu, NaWlaczenieSilnikow, SetPlayerWKokpicie, WstanZKokpitu, OdbierajEnergiePodczasLotu)

// Areas are won away from the ship, so this is the moment to look.
void Kokpit::OnEnable() {
    SetReady(MyShip_Manager::instance && DataCr::instance && DataCr::instance->LoadBool(GameMenager::AreaWon));
}

void Kokpit::SetReady(bool ready) {
    GotowyDoSkuku = ready;
    if (GreenLight) GreenLight->SetActive(ready);
}

void Kokpit::OnTriggerBegin(const Contact& contact) {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    // Contacts count only in the ship's idle state, so he is not seated in the middle of a flight
    // or unloading.
    if (!ship || ship->StanStatkuT() != MyShip_Manager::StanStatku::None || !contact.object) return;
    if (!WarstwaPlayera.Has(contact.Layer()) || contact.object->tag != "Player") return;
    // A ready leap goes before sitting down.
    if (GotowyDoSkuku) return Leap();
    // If he still counts as sitting in the lander, he is brought out of it first, then seated.
    if (ship->SO_ShipRooms->PlayerSiedziWStatku() && Hangar::instance) Hangar::instance->SetPlayerInKokpit();
    SetPlayerWKokpicie();
}

void Kokpit::Leap() {
    // Cleared first, so another touch does not leap twice.
    SetReady(false);
    MyShipPage::instance->EfektPrzejsciaDoNowejGalaktyki(DataCr::instance->InstDataKlas->Level + 1);
    if (const Ref<Bateria>& battery = Bateria::instance) battery->OdejmijEnergie(battery->MaxPoziomBateri);   // the jump takes it all
    // Keeps draining whatever charge comes in after the jump, one unit a call, until a call finds
    // the battery empty and cancels the rest.
    CallLater("OdbierajEnergiePodczasLotu", 0.1f, 1);
    if (NaDoktniecieKokpitu) NaDoktniecieKokpitu->Play();
    if (NaWlaczenieSilnikow) NaWlaczenieSilnikow->Play();
}

void Kokpit::OdbierajEnergiePodczasLotu() {
    if (Bateria::instance && Bateria::instance->PoziomNaladowania > 0) Bateria::instance->OdejmijEnergie(1);
    else CancelCalls("OdbierajEnergiePodczasLotu");
}

void Kokpit::SetPlayerWKokpicie() {
    Ref<Object> captain = MyFunction::Shared()->Player;
    RigPlayera = captain->Get<Body>();
    if (NaDoktniecieKokpitu) NaDoktniecieKokpitu->Play();
    SiedzeWKokpicie = true;
    Pose(*captain, "Siedzi");
    captain->SetPosition(object->Position());
    if (Ref<PlayerWeapon> gun = captain->Get<PlayerWeapon>()) gun->HideGun();
    captain->Get<CzyWylaczycGrawitacje>()->SetEnabled(false);
    RigPlayera->gravityScale = 0;
    RigPlayera->SetVelocity({});
    // Taken after he has been placed, as the point `Update` measures from: 0.4 away he still sits,
    // at 0.6 he gets up.
    PlayerPozWKokpicie = captain->Position();
}

void Kokpit::Pose(Object& captain, const char* state) {
    constexpr float Fade = 0.2f;   // of its length
    if (Ref<Animator> figure = captain.GetBelow<Animator>()) figure->CrossFade(state, Fade, 0);
}

void Kokpit::Update() {
    constexpr float Leaves = 0.5f;   // world units
    if (!SiedzeWKokpicie) return;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain || Distance(captain->Position(), PlayerPozWKokpicie) > Leaves) WstanZKokpitu();
}

void Kokpit::WstanZKokpitu() {
    // The exchange clears the flag while testing it, so a second call does nothing. The body kept
    // from sitting down is used, as `Update` also comes here when there is no current captain.
    if (!std::exchange(SiedzeWKokpicie, false) || !RigPlayera) return;
    Log::Message("Kokpit WstanZKokpitu", this);
    Pose(*RigPlayera->object, "Idle");
    Ref<CzyWylaczycGrawitacje> gravity = RigPlayera->object->Get<CzyWylaczycGrawitacje>();
    gravity->SetEnabled(true);
    gravity->WylaczGrawitacje(false);
}
