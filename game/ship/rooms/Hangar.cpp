/*
 * Takes the captain through boarding, the map, the flight home and climbing out again. Boarding
 * plays the departure and opens the map a second later; when the room is enabled again, the lander
 * is parked and he is let out, or the landing is completed at once if he was on a trip. An arrival
 * with animation runs from `AnimacjaWlatywania` to `Ladowanie`, which parks the lander before
 * anybody steps out. `BoardingBlockedUntilExit` keeps him from boarding again straight away, and
 * `ShipRoomsSO` holds whether he sits inside and whether he was on a mission.
 */
#include "game/ship/rooms/Hangar.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "game/captain/ObslugaZachowaniaPlayera.h"
#include "game/captain/Player_Data.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/lander/LanderDoor.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/flow/Interlude.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/interaction/Btn_Ship.h"
#include "game/interaction/InteractionController.h"
#include "game/interface/ScreenPieces.h"
#include "game/interiors/Room.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/StatekPaliwo.h"

DESCRIBE(Hangar, MojStatek, Anim, AnimacjaWlotu, AnimacjaOdlotu, LadowanieFeedback, ShipRoomsSO, AnimZmianaWarstwyStatku, WlaczNogi, WylaczNogi, PrzedLadowaniem,
         Ladowanie, IdzDoKokpitu, WlaczPoChwiliMape, PobierzPaliwo, EfektLeceDoNowejGalaktyki, LandAtOnce)

using Hub = MyShip_Manager;

// --- Its life

void Hangar::OnEnable() {
    if (!Hub::instance) return;   // a room on its own
    Park();
    if (MyFunction::Shared()->PlayerIsDead) MojStatek->SkeletonWSrodku->SetActive(false);
    if (Ref<MenagerMagazynuStatku> hold = MojStatek->object->Get<MenagerMagazynuStatku>()) hold->JestemNaInnejPlanecie = false;
    // `instance` becomes this room in `Start`, so this applies to a hangar that had already
    // started and is enabled again.
    if (ShipRoomsSO->BylNaMisji() && instance == this) CallLater("LandAtOnce", 0);   // the map was opened while it flew in
    // After a mission the landing lets him out, so the flag is cleared here and the climb out
    // below is passed over.
    if (ShipRoomsSO->BylNaMisji()) ShipRoomsSO->SetPlayerSiedziWStatku(false);
    else MojStatek->OtwieranieSzyby();
    // Noted before `ClimbOutAfterTheMap` handles the lander, since the revival check below needs
    // the state from before.
    const bool wasClimbingOut = !ShipRoomsSO->BylNaMisji() && MojStatek->PlayerIsOnShip;
    if (ShipRoomsSO->PlayerSiedziWStatku() || wasClimbingOut) ClimbOutAfterTheMap();   // the map was closed, and he is still in there
    if (OczekujeOdrodzenia || (wasClimbingOut && MyFunction::Shared()->PlayerIsDead)) MojStatek->OdradzajZeZwlok();
}

void Hangar::Start() {
    if (!Hub::instance) return;
    instance = this;
    Hub::instance->HangarSkr = this;
    Hub::instance->NaStartHanagru();
    MyFunction::Shared()->StatekPlayer = MojStatek->object;
}

void Hangar::OnDisable() {
    lookedElsewhere = Time::Now();
    ReleaseArrivalCamera();
    // Otherwise a boarding begun just before could still call for the map after the room has been
    // switched off.
    CancelCalls("WlaczPoChwiliMape");
}

// Takes away the lander and this component but leaves the room's own object standing.
void Hangar::UsunTenObiektGdyWPrieview() {
    if (MojStatek) Destroy(MojStatek->object);
    Destroy(Ref<Component>(this));
}

// Where and as it stands between its flights.
void Hangar::Park() {
    // The animator goes off first, so that it does not write over the pose set below.
    Anim->SetEnabled(false);
    Object& lander = *MojStatek->object;
    // Read at the first parking and kept. Later the flight animation may have moved the lander,
    // and reading again would make that its resting place.
    if (!restKnown) restPlace = lander.LocalPosition();
    restKnown = true;
    lander.SetLocalPosition(restPlace);
    lander.SetLocalEulerAngles({});
    lander.SetLocalScale(1);
    MojStatek->AnimStatku->SetBool("Fly", false);
    ShowBetween("Props_MyShip", 1);
}

void Hangar::ShowBetween(const char* layer, int order) {
    Ref<SortingGroup> group = MojStatek->object->GetOrAdd<SortingGroup>();
    group->sortingLayer = SortingLayer(layer);
    group->order = order;
}

// --- Boarding

void Hangar::WsiadlDoStatku() {
    // Besides the block, a captain who already sits inside is turned away, so the departure does
    // not start twice.
    if (BoardingBlockedUntilExit || ShipRoomsSO->PlayerSiedziWStatku()) return;
    Log::Message("WsiadlDoStatku", this);
    Statek& lander = *MojStatek;
    Ref<Object> captain = MyFunction::Shared()->Player;
    lander.MozeAutoWchodzic = false;
    lander.PlayerIsOnShip = true;
    lander.PlayerTransform = captain;
    lander.BtnEnter->SetActive(false);
    captain->SetActive(false);
    if (lander.PrzyjecieEfekt) lander.PrzyjecieEfekt->Play();
    lander.SkeletonWSrodku->SetActive(true);
    lander.AnimStatku->SetBool("Open", false);
    if (const Ref<AudioEvent_>& thud = MyFunction::Shared()->HitMaterialGround) thud->PlayInPoz(object->Position(), 2, 1);
    // Must be set before the delayed call comes due: `WlaczPoChwiliMape` gives up when he is not
    // marked as sitting inside.
    ShipRoomsSO->SetPlayerSiedziWStatku(true);
    AnimOdlot();
    // Drops a call still waiting, so that one boarding leads to one map.
    CancelCalls("WlaczPoChwiliMape");
    CallLater("WlaczPoChwiliMape", 1);
}

void Hangar::WlaczPoChwiliMape() {
    // A second has passed since boarding, so everything is checked again: the room may be off,
    // boarding blocked or the captain out of the lander.
    if (!ActiveAndEnabled() || BoardingBlockedUntilExit || !ShipRoomsSO->PlayerSiedziWStatku()) return;
    if (Hub::instance->ScenKontener->Active()) Hub::instance->BtnClickedMap();
}

void Hangar::ClimbOutAfterTheMap() {
    Statek& lander = *MojStatek;
    ShipRoomsSO->SetPlayerSiedziWStatku(false);
    if (!lander.PlayerTransform) return;   // that was in another ship
    // He is put down right at the lander and would board again at once; this block lasts until he
    // has walked away.
    BlockBoarding(false);
    CancelCalls("WlaczPoChwiliMape");
    lander.CancelBoardingForHangarReturn();
    lander.SetPlayerOutsideAndOpenTheStatek(lander.object->Position());
    lander.BtnEnter->SetActive(true);
    lander.BtnEnter->SetLocalScale(1);
    UnloadSoon();   // a leap to another zone came between
}

void Hangar::UnloadSoon() {
    // The call is placed on the hold, not on this room, so `CancelCalls` here does not touch it.
    if (Ref<MenagerMagazynuStatku> hold = MojStatek->object->Get<MenagerMagazynuStatku>()) hold->CallLater("ZrzucToCoWioze", 0.5f);
}

// Whoever is sent elsewhere, or has just closed a window or filled the tank, has a moment to walk on.
float Hangar::RingTime() const {
    constexpr float HasAMoment = 3, ReadsToo = 5;   // s
    if (Hints::HasMoreFor(Hints::ShuttleReady)) return ReadsToo;
    // The longer time wins. If he last looked elsewhere at 100 s, then at 101 s there are 2 s left
    // of the 3, used if that exceeds the normal time. The starting value of -100 gives -97 at time
    // 0 and so adds nothing.
    return std::max(WykrywaczWsiadania::RingTime, lookedElsewhere + HasAMoment - Time::Now());
}

bool Hangar::RingShows() const { return InteractionController::HasFocus(MojStatek->BtnEnter); }

void Hangar::BlockBoarding(bool untilHeSteers) {
    BoardingBlockedUntilExit = true;
    // Picks how `Update` lifts the block: true waits for a push on the controls, false for
    // distance.
    steeringFrees = untilHeSteers;
}

void Hangar::Update() {
    const bool hasFuel = !StatekPaliwo::instance || StatekPaliwo::instance->CzyZatankowany();
    // Renewed every frame while he does not walk or the tank is not full enough, so the moment in
    // `RingTime` counts from the end of that state. Without a `StatekPaliwo` the lander counts as
    // fuelled.
    if (Hub::instance && (!Hub::instance->CaptainWalks() || !hasFuel)) lookedElsewhere = Time::Now();
    constexpr float Margin = 0.25f, WithoutButton = 1.75f, FromLander = 2;   // world units
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // While the captain is inactive, as he is after boarding, the block is left as it stands.
    if (!BoardingBlockedUntilExit || !captain || !captain->Active()) return;
    Ref<Btn_Ship> button = MojStatek->BtnEnter->Get<Btn_Ship>();
    // The margin puts the limit a little beyond the button's own: a cancel distance of 1.5 gives a
    // reach of 1.75.
    float reach = button ? button->DystKiedyCanceluje + Margin : WithoutButton;
    Vector2 his = captain->Position().XY();
    const bool steers = captain->Get<UfoControll>()->Push() != Vector2();
    const bool beside = Distance(his, MojStatek->BtnEnter->Position().XY()) <= reach || Distance(his, MojStatek->object->Position().XY()) <= FromLander;
    // With `steeringFrees` a single push is enough, even right beside the lander. Otherwise he
    // must be beyond both limits, from the button and from the lander, since being near either one
    // keeps the block.
    if (steeringFrees ? !steers : beside) return;
    BoardingBlockedUntilExit = false;
    MojStatek->MozeAutoWchodzic = true;
}

// --- Out of it

void Hangar::SetPlayerInKokpit() {
    Wyladowal = true;
    Ref<Object> cockpit = ShipRoomsSO->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Kokpit);
    // With no cockpit to put him in, he is left where he is.
    if (!cockpit) return Log::Error("No cockpit aboard", this);
    Ref<PlayerWeapon> gun = MojStatek->PlayerTransform->Get<PlayerWeapon>();
    if (gun) gun->HideGunB = true;
    MojStatek->SetPlayerOutsideAndOpenTheStatek(cockpit->Get<Room>()->GetBounds().center);
    if (gun) gun->HideGun();
    MojStatek->BtnEnter->SetActive(true);
    Log::Message("SetPlayerInKokpit", this);
}

void Hangar::LudekWysiadaZeStatku() {
    using enum Hub::StanStatku;
    Log::Message("Ladowanie", this);
    MojStatek->Wysiadaj();
    Ref<Object> captain = MojStatek->PlayerTransform;
    // Waits for a push instead of distance, because he stands beside the lander now and may want
    // to board again without walking off first.
    BlockBoarding(true);
    MyFunction::Shared()->Player = captain;
    if (Ref<PlayerHealthManager> life = captain->Get<PlayerHealthManager>()) life->ResetLifeToMax();
    Hub& ship = *Hub::instance;
    Hub::StanStatku state = ship.StanStatkuT();
    // In any other state he still gets out and is healed, but camera and controls stay as that
    // state has them.
    if (state != None && state != RozladowywanieZdobytychZasobow && state != WLocieDoNastepnejGalaktyki) return;
    MyFunction::Shared()->WylaczZoomToFitTarget();
    // On the way to the next galaxy the camera can still be dragged, and control does not pass to
    // him.
    if (state == WLocieDoNastepnejGalaktyki) return ship.WylaczWlaczKameraDrag(true);
    ship.WylaczWlaczKameraDrag(false);
    ship.SetObecnyStanInterfacu(Hub::StanInterfacu::SterujLudkiem);
}

// --- The arrival

void Hangar::AnimacjaWlatywania() {
    Log::Message("AnimacjaWlatywania", this);
    Wyladowal = false;
    BoardingBlockedUntilExit = true;   // nobody takes off with it before he is home
    if (StatekPaliwo::instance) StatekPaliwo::instance->InputPulki->Zablokowany = true;   // or the trip would burn what is brought now
    if (PointerManager::instance) PointerManager::instance->RemovePointer(MojStatek->object);
    Hub& ship = *Hub::instance;
    ship.SetObecnyStanInterfacu(Hub::StanInterfacu::None);
    MyShipPage::instance->UpdateNumericBoundsOnCamera();
    ship.WylaczWlaczKameraDrag(true);
    MyFunction::Shared()->WylaczZoomToFitTarget();
    Vector3 middle = object->Get<Room>()->GetBounds().center;
    GameMenager::instance->KamPoz->SetPosition(middle);
    // Set before the routine starts, because `HurryHome` waits for this to become empty and would
    // otherwise end immediately.
    arrivalCamera = ship.KamDrag;
    arrivalCamera->HoldCameraAtWorldPosition(middle);
    StartRoutine(HurryHome());

    MojStatek->PlayerIsOnShip = true;
    MojStatek->WylaczBtnEnter();
    MojStatek->AnimStatku->SetBool("Open", false);
    MojStatek->AnimStatku->SetBool("Fly", true);
    MojStatek->SkeletonWSrodku->SetActive(!MyFunction::Shared()->PlayerIsDead);
    for (const Ref<Object>& leg : MojStatek->GrLegs) leg->SetActive(true);
    // The layers follow the flight: behind the hull at first, before the building from
    // `AnimZmianaWarstwyStatku` on, and among the ship's props once `Park` runs.
    ShowBetween("TloMyShip", -100);   // behind the hull
    Anim->SetEnabled(true);
    Anim->Play(AnimacjaWlotu, 0, 0);
    // Advancing by zero applies the first pose now, so the lander is not seen at its resting place
    // for a frame.
    Anim->Advance(0);
    if (MojStatek->DzwiekPrzylatywanie) MojStatek->DzwiekPrzylatywanie->PlayInPoz(object->Position(), 2, 1);
}

Routine Hangar::HurryHome() {
    // The condition holds from level 2 on; level 1 or a missing `DataCr` gives false. As a local
    // of the routine, the interlude lasts until the arrival camera is released, by the landing or
    // by `OnDisable`.
    const Interlude arrives(DataCr::instance && DataCr::instance->InstDataKlas->Level > 1);
    co_await arrives.Until([this] { return !arrivalCamera; });
}

void Hangar::AnimZmianaWarstwyStatku() { ShowBetween("PrzedBudynkiem", 100); }

void Hangar::WlaczNogi() {
    MojStatek->AnimStatku->SetBool("Fly", false);
    if (LadowanieFeedback) LadowanieFeedback->Play();
}

void Hangar::WylaczNogi() { MojStatek->AnimStatku->SetBool("Fly", true); }

void Hangar::PrzedLadowaniem() {
    Log::Message("PrzedLadowaniem", this);
    // On a flight to a new galaxy the goods are not thrown out at this mark.
    if (!MenagerMagazynuStatku::CzyLeceDoNowejGalaktyki()) MojStatek->object->Get<MenagerMagazynuStatku>()->ZrzucToCoWioze();
}

void Hangar::Ladowanie() {
    ReleaseArrivalCamera();
    // Read before the flag is cleared on the next line; the crew steps out only after a real trip.
    const bool wasAway = ShipRoomsSO->BylNaMisji();
    ShipRoomsSO->SetBylNaMisji(false);
    // The lander must be back at rest before its position is used to let out the crew and the
    // captain.
    Park();
    PobierzPaliwo();   // the crew sees at once what it lacks
    if (const Ref<ZalogaManager>& crew = ZalogaManager::instance; crew && wasAway) crew->StepOutOfLander(MojStatek->object->Position(), object->Get<Room>()->GetBounds());
    CallLater("EfektLeceDoNowejGalaktyki", 0.1f);
    if (!MenagerMagazynuStatku::CzyLeceDoNowejGalaktyki()) return LudekWysiadaZeStatku();
    ShipRoomsSO->SetPlayerSiedziWStatku(true);   // he stays inside until the map closes
    EfektLeceDoNowejGalaktyki();
}

void Hangar::LandAtOnce() {
    // The same two marks in the order the animation gives them, goods first and then the landing,
    // without the flight between.
    PrzedLadowaniem();
    Ladowanie();
}

void Hangar::PobierzPaliwo() {
    Wyladowal = true;
    if (StatekPaliwo::instance) StatekPaliwo::instance->PobierzCalePaliwo();
}

void Hangar::EfektLeceDoNowejGalaktyki() { MojStatek->object->Get<MenagerMagazynuStatku>()->KartaBedzieszLecialDoNowejGalaktyki(); }

void Hangar::ReleaseArrivalCamera() {
    if (arrivalCamera) arrivalCamera->SetInputLocked(false);
    // Emptying this ends the wait in `HurryHome` and makes a second release, as when `OnDisable`
    // follows a landing, do nothing.
    arrivalCamera = nullptr;
}

void Hangar::AnimOdlot() {
    ShowBetween("PrzedBudynkiem", 100);
    // The animator stays on after the departure; the next `Park` stops it and brings the lander
    // back.
    Anim->SetEnabled(true);
    Anim->Play(AnimacjaOdlotu, 0, 0);
    if (MojStatek->DziekOdlatywanie) MojStatek->DziekOdlatywanie->PlayInPoz(object->Position(), 2, 0.7f);
}

// --- By himself

void Hangar::IdzDoKokpitu() {
    const Ref<ObslugaZachowaniaPlayera>& walker = ObslugaZachowaniaPlayera::instance;
    // Does nothing unless the ship view is the current state, so a captain under direct control is
    // not sent walking.
    if (!walker || !walker->object->Active() || Hub::instance->ObecnyStanInterfacu() != Hub::StanInterfacu::SterujStatkiem) return;
    walker->WlaczAutoSterowanie();
    walker->IdzDoKompitu();
    constexpr float Glides = 0.6f;   // s
    // Without a cockpit the camera stays where it is.
    if (const Ref<Object> cockpit = ShipRoomsSO->GetByRodzaj(ShipRooms::RodzajCzesciStatku::Kokpit)) Hub::instance->KamDrag->MoveCameraToWorldPosition(cockpit->Get<Room>()->GetBounds().center, Glides);
}
