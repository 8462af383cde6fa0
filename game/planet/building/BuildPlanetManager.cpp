/*
 * Runs the placing of a building, from the moment an item is chosen until it stands or is called
 * off. WlaczBudowanieObiektu sets up the pointer; events from it then move this object and say
 * whether the spot will do, which decides the buttons. OnClick leads to PostawBudynek or
 * AnulujBtn, and Wyjscie gives the controls and the camera back. A fixed building skips the
 * buttons and is placed after a short delay. Shop items are paid for and can be placed repeatedly,
 * others once.
 */
#include "game/planet/building/BuildPlanetManager.h"

#include <utility>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/flow/camera/CameraEffects.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/interaction/InteractionController.h"
#include "game/items/store/SO_StoreItem.h"
#include "game/items/windows/UI_Planety.h"
#include "game/planet/building/MyPlaceManager.h"
#include "game/planet/building/Pointer.h"
#include "game/save/DataCr.h"
#include "game/scenery/Anchors.h"

DESCRIBE(BuildPlanetManager, myPlacmentState, ErrorSound, BudujNatychmiastOpoznienie)

void BuildPlanetManager::OnEnable() {
    Actions::PoruszamObiektemPriev.Add(this, &BuildPlanetManager::Poruszam);
    Actions::CzyMogePostawicObieckt.Add(this, &BuildPlanetManager::CzyMogeBudowac);
}

void BuildPlanetManager::OnDisable() {
    Actions::PoruszamObiektemPriev.Remove(this, &BuildPlanetManager::Poruszam);
    Actions::CzyMogePostawicObieckt.Remove(this, &BuildPlanetManager::CzyMogeBudowac);
    if (InteractionController::instance) InteractionController::instance->ReleaseForcedInteraction(this);
    // Leaving in mid-placement must still give the steering back; Wyjscie uses the game manager
    // unchecked, hence the test.
    if (building && GameMenager::instance) Wyjscie();
}

// --- Beginning

void BuildPlanetManager::WlaczBudowanieObiektu(Ref<SO_StoreItem> So, bool CzyBudowanieZeSklepu, bool NiePozwalajNaPrzesuwanie, bool BudujNaPozPlayera,
                                               std::optional<Vector3> PozBudowania) {
    constexpr float AboveCaptain = 8;   // world units
    Ref<MyFunction> board = MyFunction::Shared();
    Wybrany = So;
    BudowanieZeSklepu = CzyBudowanieZeSklepu;
    Vector3 start = BudujNaPozPlayera || !PozBudowania ? board->PlayerPoz->position + Vector3(0, AboveCaptain) : *PozBudowania;
    myPlacmentState->PozPointer->position = start;
    myPlacmentState->Pointer->SetPosition(start);
    if (KamPoz::instance) KamPoz::instance->object->SetPosition(start);   // the view goes there with the pointer
    myPlacmentState->Pointer->Get<UpdatePlayerPoz>()->Stop = NiePozwalajNaPrzesuwanie;
    if (!BudowanieZeSklepu) GameMenager::instance->WylaczZbedneGuiGdyBudouje();
    // Stays false for a fixed building: Wejscie is then not run, CzyMogeBudowac ignores its
    // events, and Wyjscie knows that no steering was taken.
    building = !NiePozwalajNaPrzesuwanie;
    // Starts as "no", so the two-button set waits until an event says that the spot will do.
    CzyMogeTemp = false;
    StartPlacing();
    myPlacmentState->Pointer->SetActive(!NiePozwalajNaPrzesuwanie);   // takes the view, which his till has just let go of
    if (building) Wejscie();
    else CallLater("BudujNatychmiastOpoznienie", 0.1f);
}

void BuildPlanetManager::Wejscie() {
    constexpr float ZoomOut = 6;        // world units of half height
    GameMenager::instance->PostProcessVolume->On();
    MyFunction::Shared()->WylaczZoomToFitTarget();
    MyFunction::Shared()->KamNewZoom(ZoomOut, 1);
    GameMenager::instance->StopSterowanieZajaca();   // what steers, aims and digs moves the building
    Hints::Tell("MoveBuilding", [] { return instance && instance->building && !instance->CzyMogeTemp; });
}

void BuildPlanetManager::StartPlacing() { myPlacmentState->StartPlacment(Wybrany->ItemName()); }

// --- Buttons

std::optional<ButtonSets> BuildPlanetManager::ButtonSetsT() {
    // What doesn't come from the shop gets no buttons at all while it can't stand here; a shop
    // item can still be cancelled.
    if (CzyMogeTemp) return ButtonSets().DwaPrzyciski(true, false, "", "BuildHere", BudowanieZeSklepu, false, "", "CANCEL");
    if (!BudowanieZeSklepu) return std::nullopt;
    return ButtonSets().TylkoDrugiPrzycisk(true, false, "", "CANCEL");
}

void BuildPlanetManager::Poruszam(Vector3 position) { object->SetPosition(position); }

void BuildPlanetManager::CzyMogeBudowac(bool CzyMogePostawic) {
    if (!building || !InteractionController::instance) return;
    bool shown = InteractionController::instance->currentInteractable == Ref<IInteractable>(this);
    // Buttons are set anew only when the answer changed or something else has taken their place,
    // not at every event.
    if (CzyMogeTemp == CzyMogePostawic && shown) return;
    CzyMogeTemp = CzyMogePostawic;
    InteractionController::instance->StopSprzwdzanieiWlaczTenButton(this, object, ButtonSetsT());
}

void BuildPlanetManager::OnClick(int IndexBtnu) {
    if (IndexBtnu == 1) return AnulujBtn();
    if (IndexBtnu != 0) return;
    // Asked before PostawBudynek, because a failed placement there would end the whole thing; here
    // the player hears the error and can go on moving it.
    if (myPlacmentState->CanIPlaceStructure()) PostawBudynek(true);
    else if (ErrorSound) ErrorSound->Play(1, 1);
    // Reached after a refused press too, but not after cancelling, which returns above.
    DataCr::instance->SaveZmienne(true);
}

void BuildPlanetManager::BudujNatychmiastOpoznienie() {
    PostawBudynek(false);
    DataCr::instance->SaveZmienne(true);
}

bool BuildPlanetManager::TakesCancelKey() {
    // AnulujBtn clears building at once, so the frame number keeps the key taken for whoever asks
    // later in that frame. Called off in frame 500, this is still true in 500 and false in 501.
    return instance && instance->BudowanieZeSklepu && (instance->building || instance->calledOff == Time::Frame());
}

void BuildPlanetManager::Update() {
    const bool inFront = Time::Scale() > 0.5f;   // no window holds the time
    if (building && BudowanieZeSklepu && inFront && DialogNavigationUtility::IsCancelPressedThisFrame()) AnulujBtn();
}

// --- The end

void BuildPlanetManager::PostawBudynek(bool CheckCanIPlace) {
    Ref<Object> built = myPlacmentState->PlaceStructure(CheckCanIPlace);
    // An item from elsewhere gets one try: the extra interface comes back and placing ends,
    // whether or not it was built.
    if (!BudowanieZeSklepu) {
        GameMenager::instance->WlaczZbedneGuiGdyKonczeBudowac();
        return Wyjscie();
    }
    if (built) {
        // Paid only once the object exists, and before the check below, so that check sees what is
        // left. At a price of 30, 70 leaves 40 and another round; then 40 leaves 10 and placing
        // ends.
        for (const ZasobyInfo& price : Wybrany->priceData.ItemsList) MojeZasoby::instance->myResources->ZabierzZasoby(price.Type, price.ilosc);
    }
    if (!built || !Wybrany->priceData.CheckIfICanBuy()) return Wyjscie();
    StartPlacing();
    StartRoutine(StepAside());
}

// The next one begins where the last one stands, so that a double press buys no second one.
Routine BuildPlanetManager::StepAside() {
    constexpr float Still = 0.5f;   // world units; no thumb rests quite still
    const Ref<Object> pointer = myPlacmentState->Pointer;
    // Remembered before the wait, to tell afterwards whether the player has moved on by himself.
    const Vector3 last = pointer->Position();
    co_await Seconds(0.5f);
    while (pointer->Get<Pointer>()->Held()) co_await NextFrame();
    // Placing may have ended during the wait. A drift of 0.3 still counts as resting and the
    // pointer steps aside; after 0.8 it stays where he put it.
    if (!myPlacmentState->Placing() || Distance(pointer->Position(), last) > Still) co_return;   // he has moved it
    myPlacmentState->StepAside();
    if (KamPoz::instance) KamPoz::instance->object->SetPosition(pointer->Position());
}

void BuildPlanetManager::AnulujBtn() {
    // Noted before Wyjscie clears building, for TakesCancelKey.
    calledOff = Time::Frame();
    myPlacmentState->CancelPlacement();
    Wyjscie();
    // The shop opens last, when the steering and camera are already given back.
    if (BudowanieZeSklepu) UI_Planety::PowrodDoSklepu();
}

void BuildPlanetManager::Wyjscie() {
    // Steering is returned only if Wejscie took it, and the flag is cleared in the same step, so a
    // second call can't return it twice. The rest below runs for fixed buildings as well.
    if (std::exchange(building, false)) GameMenager::instance->StartSterowanieZajaca();
    myPlacmentState->Pointer->SetActive(false);
    GameMenager::instance->PostProcessVolume->Off();
    // The camera goes back to the captain only if he still exists.
    if (MyFunction::Shared()->Player) GameMenager::instance->KameraNaZajaca();
    MyFunction::Shared()->WlaczZoomToFitTarget();
    if (!InteractionController::instance) return;
    // Lets go of the buttons that CzyMogeBudowac forced, so that other things can offer theirs
    // again.
    InteractionController::instance->ReleaseForcedInteraction(this);
    InteractionController::instance->WlaczSpradzanie();
}
