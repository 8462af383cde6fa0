/*
 * Gives a tester shortcuts into the game: goods, areas, controls, a test planet and a camera for
 * films. CheatsShow draws the panel, stays alive across scenes and calls the other components,
 * which it finds on its own object or below it. They reach the game through shared instances such
 * as GameMenager and DataCr. WlaczSceneTestowa builds a place of its own and has the game load it.
 */
#include "game/devtools/cheats/UI_Setings.h"

#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/crew/CharacterManager.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/devtools/LabFolder.h"
#include "game/devtools/cheats/TrailerCameraProjection.h"
#include "game/flow/GameMenager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/interface/InGameUILoader.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/save/DataCr.h"

DESCRIBE(UI_Setings, Btn_ResetujGreWymazWszystkieDane, BtnAddRuda, BtnAddBaterie, BtnAddKomora, AddLevel, MinusLevel, SetVirtualJoystick)
DESCRIBE_ENUM(BtnAddLevOrStage::Rodzaj, Stage, Level)
DESCRIBE(BtnAddLevOrStage, JakiRodzaj, Add, Minus)
DESCRIBE(Btn_LoadPlanetNr, PlanetNr)
DESCRIBE(Btn_ResetDanePlanety)
DESCRIBE(WlaczSceneTestowa, planet, seed, StartTest)
DESCRIBE(CheatsShow)

// --- Goods, areas, controls -------------------------------------------------------------------------------------------

void UI_Setings::Btn_ResetujGreWymazWszystkieDane() {
    if (!GameMenager::instance) return;
    GameMenager::instance->ResetujGreWymazWszystkieDane();
    Scenes::Load("MainMenu_Parallax");
}

static void Load(Zasoby::ItemType goods) {
    constexpr int Pieces = 11;
    const Ref<GameMenager>& game = GameMenager::instance;
    // Without a MagazynStatkuOB there is nowhere to put the goods, and the button does nothing.
    if (game && game->MagazynStatkuOB) game->MagazynStatkuOB->Dodanie(goods, Pieces);
}

void UI_Setings::BtnAddRuda() { Load(Zasoby::Ruda); }
void UI_Setings::BtnAddBaterie() { Load(Zasoby::Fuel); }
void UI_Setings::BtnAddKomora() { Load(Zasoby::KomoraHiber); }

static void SetArea(int area) {
    PlayerData& data = *DataCr::instance->InstDataKlas;
    // Both get the same number, so the area is unlocked as well. Going down locks again: from 5 to
    // 4, both become 4.
    data.Level = data.OdblokowanyLevel = area;
    Actions::UpdateTextLevel.Raise();
}

void UI_Setings::AddLevel() {
    if (DataCr::instance) SetArea(DataCr::instance->InstDataKlas->Level + 1);
}

void UI_Setings::MinusLevel() {
    // Area 1 is the lowest here.
    if (DataCr::instance) SetArea(std::max(DataCr::instance->InstDataKlas->Level - 1, 1));
}

void UI_Setings::SetVirtualJoystick(bool isOn) {
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->SetFromToggle(isOn);
}

void UI_Setings::SetControlType(ControlType type) {
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    if (!controls) return;
    // The two physical joysticks have requests of their own; the other types are switched
    // directly.
    if (type == ControlType::PhysicJoystick) controls->RequestPhysicalJoystickSelection();
    else if (type == ControlType::PhysicJoystickV2) controls->RequestPhysicalJoystickV2Selection();
    else controls->SwitchSterowanie(type);
}

void BtnAddLevOrStage::Change(int by) {
    if (!DataCr::instance) return;
    PlayerData& data = *DataCr::instance->InstDataKlas;
    // A reference, so the change below goes straight into the player's data.
    int& value = JakiRodzaj == Rodzaj::Level ? data.Level : data.Stage;
    value += by;
    // The floor is 0 for the area and 1 for the stage, and holds only on the way down: stage 1
    // with -1 gives 0 and is raised to 1 again.
    if (by < 0) value = std::max(value, JakiRodzaj == Rodzaj::Level ? 0 : 1);
    Actions::UpdateTextLevel.Raise();
    // Saved at once, unlike the changes made by SetArea.
    DataCr::instance->SaveZmienne(true);
}

void Btn_LoadPlanetNr::OnCreate() {
    // PlanetNr is read at the click, so a later change to it counts.
    object->Get<Button>()->clicked.Add(Ref<Entity>(this), [this] { GameMenager::instance->StartPlanet(PlanetNr); });
}

void Btn_ResetDanePlanety::Start() {
    object->Get<Button>()->clicked.Add(Ref<Entity>(this), [] { Actions::ResetAllDataPlanety.Raise(); });
}

// --- A place at once --------------------------------------------------------------------------------------------------

Routine WlaczSceneTestowa::Start() {
    // StartTest gives up without a word if GameMenager or DataCr is not there yet; the wait gives
    // them three frames to appear.
    co_await Frames(3);
    StartTest();
}

void WlaczSceneTestowa::StartTest() {
    const Ref<GameMenager>& game = GameMenager::instance;
    // Made once and used again by later calls, so changing planet or seed afterwards has no
    // effect. A place that is already set wins over planet.
    if (!DaneOMiejscu && planet) {
        DaneOMiejscu = Shared<Dane_O_Miejscu>::New();
        DaneOMiejscu->NamePlanety = "Test planet";
        DaneOMiejscu->Seed = seed;
        DaneOMiejscu->setMiejsca = Shared<SetMiejsca>::New();
        DaneOMiejscu->setMiejsca->WybranySetPlanety = planet;
        DaneOMiejscu->setMiejsca->SeedMiejsca = seed;
    }
    if (!DaneOMiejscu || !game || !DataCr::instance) return;
    Log::Message("NamePlaney " + DaneOMiejscu->NamePlanety, this);
    // Data kept under this name from an earlier test is removed before loading, so that the place
    // begins anew.
    DataCr::instance->UsunPlanetData(DaneOMiejscu->NamePlanety);
    DataCr::instance->UsunDaneMiejsca(DaneOMiejscu->NamePlanety);
    game->WybraneMiejsceNaMapie = DaneOMiejscu;
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->object->SetActive(false);
    // A place that is still running has to be closed before the next one loads.
    if (game->GenerowanieMiejscaSkr) game->ZamknijGamePlay();
    // Loading waits in the callback until the ship's interface is unloaded. The place is captured
    // by value, so it stays alive even if this component is gone by then.
    game->MyShipScenLoader->UnloadUI([place = DaneOMiejscu] { GameMenager::instance->LoadPlaneta(place); });
}

// --- The panel over the game ------------------------------------------------------------------------------------------

void CheatsShow::OnCreate() {
    UseLabFolder("cheats");
    // Start leaves this scene right away, and the panel would go with it.
    Scenes::Keep(object);
}

void CheatsShow::Start() { Scenes::Load("Loading"); }
void CheatsShow::OnEnable() { Panels::drawing.Add(this, &CheatsShow::Draw); }
void CheatsShow::OnDisable() { Panels::drawing.Remove(this, &CheatsShow::Draw); }

// The lock lives in statics that outlast this object, so it must be dropped here.
void CheatsShow::OnDestroy() { TrailerCameraProjection::ResetLock(); }

void CheatsShow::Update() {
    if (Input::WentDown(Key::F1)) shown = !shown;
    // Hidden as long as there is no DataCr, even when the panel is open.
    object->FindChild("Strip")->SetActive(shown && DataCr::instance);
    const Ref<Camera> camera = trailerCamera ? Camera::Main() : nullptr;
    const Ref<CameraRig> rig = camera ? camera->object->Get<CameraRig>() : nullptr;
    if (!rig) return;
    // The lock fails in the first frame and when another rig has become the main one, as after a
    // change of scene. Then the present rig is locked instead.
    if (!TrailerCameraProjection::TryEnforceLock(rig)) TrailerCameraProjection::Lock(rig, TrailerCameraProjection::DefaultSize, -40);
}

void CheatsShow::EndTrailerCamera() {
    // This only forgets the rig, so the projection and both zooms are put back by hand below. It
    // comes before the camera check, so the lock ends even without a camera.
    TrailerCameraProjection::ResetLock();
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    camera->kind = Camera::Kind::Perspective;
    const Ref<MyFunction> board = MyFunction::Shared();
    board->WlaczZoomToFitTarget();
    board->WlaczZoomBasedSpeed();
    board->KamZoomReset(1);
}

// The first time, switching it on is enough.
void CheatsShow::GoToTheTestPlanet() {
    const Ref<Object> test = object->FindChild("Test planet");
    // Once active, its Start has already been used up, so the test must be called directly.
    // Switching it on runs Start, which calls StartTest by itself; doing both would load twice.
    if (test->ActiveSelf()) test->Get<WlaczSceneTestowa>()->StartTest();
    else test->SetActive(true);
}

// The whole crew goes in the captain's place.
void CheatsShow::SendTheParty() {
    const Ref<MyFunction> board = MyFunction::Shared();
    const Ref<GameMenager>& game = GameMenager::instance;
    // Needs a place that is running and a captain in it to replace.
    if (!game || !game->GenerowanieMiejscaSkr || !board->Player) return;
    game->CharacterManagerSkr->Reset();   // of an earlier party
    // At once and not at some later point, so the old captain is gone before SpamPlayer puts the
    // crew there.
    DestroyNow(board->Player);
    game->SpamPlayer(GameMenager::RodzajSterowania::CalaZaloga);
}

void CheatsShow::Draw() {
    if (!shown) return;
    const Ref<UI_Setings> cheats = object->Get<UI_Setings>();
    Panel::Window("Cheats (F1)", window, [&] {
        if (Panel::Button("11 ore into the lander")) cheats->BtnAddRuda();
        if (Panel::Button("11 fuel")) cheats->BtnAddBaterie();
        if (Panel::Button("11 sleepers")) cheats->BtnAddKomora();
        // The crew can be changed only while its manager exists, so the row is missing elsewhere.
        if (const Ref<ZalogaManager>& crew = ZalogaManager::instance) {   // aboard
            Panel::Row([&] {
                if (Panel::Button("Crew -", 70)) crew->DeleteZalogant();
                if (Panel::Button("Crew +", 70)) crew->StworzZalogantaDebug();
            });
        }
        Panel::Row([&] {
            if (Panel::Button("Area -", 70)) cheats->MinusLevel();
            if (Panel::Button("Area +", 70)) cheats->AddLevel();
        });
        // One row for each such component below this object; a further one added there gets its
        // buttons without a change here.
        for (const Ref<BtnAddLevOrStage>& one : object->GetAllBelow<BtnAddLevOrStage>()) {
            const std::string what = one->JakiRodzaj == BtnAddLevOrStage::Rodzaj::Level ? "Saved area" : "Saved stage";
            Panel::Row([&] {
                if (Panel::Button(what + " -", 100)) one->Minus();
                if (Panel::Button(what + " +", 100)) one->Add();
            });
        }
        if (Panel::Button("Test planet")) GoToTheTestPlanet();
        if (Panel::Button("Send out the party")) SendTheParty();
        // The second test sees the value after the click, so this runs only at the moment of
        // switching off. Switching on needs nothing here, as Update takes the lock.
        if (Panel::Toggle("Trailer camera", trailerCamera) && !trailerCamera) EndTrailerCamera();
        Panel::Header("Controls");
        if (Panel::Toggle("Joystick on the screen", joystick)) cheats->SetVirtualJoystick(joystick);
        using enum ControlType;
        // The text on the button and the type it selects; a type gets a button only if it is
        // listed here.
        static constexpr std::pair<const char*, ControlType> Types[] = {
            {"Drag", Drag}, {"VirtualJoystick", VirtualJoystick}, {"VirtualJoystickV2", VirtualJoystickV2}, {"TapToMove", TapToMove},
            {"ScreenRelativeDrag", ScreenRelativeDrag}, {"PhysicJoystick", PhysicJoystick}, {"PhysicJoystickV2", PhysicJoystickV2},
            {"KeyboardMouse", KeyboardMouse}, {"KeyboardMouseV2", KeyboardMouseV2}};
        for (const auto& [name, type] : Types) {
            if (Panel::Button(name)) UI_Setings::SetControlType(type);
        }
        if (Panel::Button("Delete everything")) cheats->Btn_ResetujGreWymazWszystkieDane();
    });
}
