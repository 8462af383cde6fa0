/*
 * Rules the ship's hub through two independent states: what the player steers and what the ship
 * goes through. A change of the first runs Leave() on the old state and Enter() on the new one,
 * which swap buttons, joystick blocks and the selection. Clicks on rooms arrive through Actions,
 * set ZaznaczonyRoom and lead to the bar at the bottom and then to a card. The free view and the
 * map borrow the camera, and the way back has to return it to the captain. Calls put off by name
 * let rooms and walls finish their own work before the buttons are refreshed or lessons are
 * checked.
 */
#include "game/ship/hub/MyShip_Manager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Engine.h"
#include "engine/animation/Feedback.h"
#include "engine/camera/CameraRig.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/WorldText.h"
#include "engine/window/Screen.h"
#include "game/captain/ObslugaZachowaniaPlayera.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/controls/ControlSystemManager.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/flow/camera/CameraEffects.h"
#include "game/flow/GameMenager.h"
#include "game/hud/buttons/BottomButtonManager.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/interaction/Boards.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interiors/Room.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/ShipTutorials.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/IUpgradeable.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/Room_Tlo_Btn.h"
#include "game/ship/hub/RoomsUpgradeManager.h"
#include "game/ship/hub/ShipRooms_Manager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/look/MyShip_Lights.h"
#include "game/ship/look/ShipExteriorView.h"
#include "game/ship/look/ShipFraming.h"
#include "game/ship/look/ShipIntroPreview.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "game/sound/AudioManager.h"
#include "game/ui/windows/Standstill.h"

// The methods at the end of the list are those that CallLater and CancelCalls name in strings, so
// a method that is renamed has to change here and in those strings together.
DESCRIBE_ENUM(MyShip_Manager::StanInterfacu, SterujLudkiem, SterujStatkiem, WtrakcieBudowania, TylkoResourcyNaGorze, None)
DESCRIBE_ENUM(MyShip_Manager::StanStatku, None, WLocieDoNastepnejGalaktyki, TutorialWylaczonyInterface, AtakNaStatek, RozladowywanieZdobytychZasobow)
DESCRIBE(MyShip_Manager, Asortyment_Statku, SO_ShipRooms, MyShipSpamer, EdytorMyShipSkr, ScenKontener, ZaznaczenieRoomSprite, ZaznaczonyRoomFeedback,
         OnLevelUpFeedback, TextLevelUpgrade, InGameUILoaderSkr, KamDrag, BudowaObjButton, UpgradeObjButton, TeamObjButton, SelectRoomWithJoystick,
         OdswiezPrzyciskNaprawWszystko, SterujLudkiemPoBudowaniu, SprawdzCzyWlaczycTutorial)

void MyShip_Manager::OnCreate() {
    // If the screen's buttons aren't there yet, the four references stay null, and ShowButtons()
    // and Show() pass over them.
    instance = this;
    if (ZaznaczenieRoomSprite) ZaznaczenieRoomSprite->object->SetActive(false);
    const Ref<HudButtons>& screen = HudButtons::instance;
    if (!screen) return;
    Btn_SterujLudkiem = screen->walk;
    Btn_Map = screen->map;
    BtnInventory = screen->bag;
    Btn_NieBuduRezygnuj = screen->cancel;
}

// Whatever is added here has its counterpart in OnDisable(). A new subscription belongs in both,
// or the action would go on calling a disabled manager.
void MyShip_Manager::OnEnable() {
    RoomHazards::FirePresenceChanged.Add(this, &MyShip_Manager::OdswiezPrzyciskNaprawWszystko);
    Actions::SprawdzNaCoMnieStac.Add(this, &MyShip_Manager::OdswiezPrzyciskNaprawWszystko);
    Actions::RoomKlikniety.Add(this, &MyShip_Manager::RoomClicked);
    Actions::DragNaRoomie.Add(this, &MyShip_Manager::WylaczZaznaczonyRoom);
    Actions::OnScianaStatkuRozwalona.Add(this, &MyShip_Manager::OnWallBroken);
    Actions::ZmianaResousowNaStatku.Add(this, &MyShip_Manager::OnStockChanged);
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->OnControlTypeChanged.Add(this, &MyShip_Manager::OnControlTypeChanged);
}

void MyShip_Manager::OnDisable() {
    RoomHazards::FirePresenceChanged.Remove(this, &MyShip_Manager::OdswiezPrzyciskNaprawWszystko);
    Actions::SprawdzNaCoMnieStac.Remove(this, &MyShip_Manager::OdswiezPrzyciskNaprawWszystko);
    Actions::RoomKlikniety.Remove(this, &MyShip_Manager::RoomClicked);
    Actions::DragNaRoomie.Remove(this, &MyShip_Manager::WylaczZaznaczonyRoom);
    Actions::OnScianaStatkuRozwalona.Remove(this, &MyShip_Manager::OnWallBroken);
    Actions::ZmianaResousowNaStatku.Remove(this, &MyShip_Manager::OnStockChanged);
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->OnControlTypeChanged.Remove(this, &MyShip_Manager::OnControlTypeChanged);
    // A refresh may still be waiting from OnWallBroken(). The three blocks are given back as well,
    // because the control system outlives a held block and the joystick would stay off after the
    // ship is left.
    CancelCalls("OdswiezPrzyciskNaprawWszystko");
    BlockJoystick(_shipControlVirtualJoystickBlockActive, false);
    BlockJoystick(_buildingVirtualJoystickBlockActive, false);
    BlockJoystick(leapBlocksJoystick, false);
}

// Ore pays for walls and water for fires, so a change of other goods can't alter what the button
// offers.
void MyShip_Manager::OnStockChanged(Zasoby::ItemType type, int) {
    if (type == Zasoby::Water || type == Zasoby::Ruda) OdswiezPrzyciskNaprawWszystko();
}

// The wall's room counts it in the same frame.
void MyShip_Manager::OnWallBroken() {
    // Cancelling first leaves one call waiting however many walls break at once: three broken
    // walls in a frame cost one refresh.
    CancelCalls("OdswiezPrzyciskNaprawWszystko");
    CallLater("OdswiezPrzyciskNaprawWszystko", 0);
}

// --- What the player steers and sees ------------------------------------------------------------------------------------

void MyShip_Manager::BlockJoystick(bool& held, bool block) {
    // The control system takes pushes and pops, so each reason to block keeps its own flag and
    // they must balance. Asking twice for a block pushes once. Without a control system the flag
    // stays as it was, so that it doesn't claim a push that didn't happen.
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    if (held == block || !controls) return;
    held = block;
    block ? controls->PushVirtualJoystickBlock() : controls->PopVirtualJoystickBlock();
}

// The list is the complete answer for all four buttons: one that isn't in it gets hidden, and an
// empty list hides them all.
void MyShip_Manager::ShowButtons(std::initializer_list<Ref<Object>> shown) {
    for (const Ref<Object>& button : {Btn_SterujLudkiem, Btn_Map, BtnInventory, Btn_NieBuduRezygnuj}) {
        if (button) button->SetActive(std::ranges::count(shown, button) > 0);
    }
}

static void Show(const Ref<Object>& object, bool on) {
    if (object) object->SetActive(on);
}

// A joystick has no pointer: it selects the room in the middle.
static void ShowJoystickSelector(const MyShip_Manager& ship, bool on) {
    // Switching on needs a physical joystick, but switching off always goes through. So the
    // selector also vanishes when the player changes from a joystick to another device within the
    // view.
    on = on && ControlSystemManager::UsesPhysicalJoystick();
    Show(ship.SelectRoomWithJoystick, on);
    if (GameMenager::instance) Show(GameMenager::instance->WskaznikJoystick, on);
}

// He took another device in his hands while he looks at the ship.
void MyShip_Manager::OnControlTypeChanged() { ShowJoystickSelector(*this, ObecnyStanInterfacuT == StanInterfacu::SterujStatkiem); }

// Undoes what Enter() did for the state that is still in ObecnyStanInterfacuT, so it must run
// before that field is written. The states without a branch here have nothing to undo.
void MyShip_Manager::Leave() {
    if (ObecnyStanInterfacuT == StanInterfacu::WtrakcieBudowania) {
        if (MyShipPage::instance) MyShipPage::instance->UnHideRzeczyPodczasBudowania();
        BlockJoystick(_buildingVirtualJoystickBlockActive, false);
        if (HudButtons::instance) HudButtons::instance->placing->object->Parent()->SetActive(false);
    } else if (ObecnyStanInterfacuT == StanInterfacu::SterujStatkiem) {
        if (GameMenager::instance && GameMenager::instance->PostProcessVolume) GameMenager::instance->PostProcessVolume->Off();
        if (UI_OknoRoom::instance) UI_OknoRoom::instance->ZamknijWlaczoneOkno();
        // This must come while the room is still known, because its upgrade manager has to be told
        // that it is no longer selected.
        WylaczZaznaczonyRoom();
        if (ShipRooms_Manager::instance) ShipRooms_Manager::instance->NaExit();
        ShowJoystickSelector(*this, false);
        BlockJoystick(_shipControlVirtualJoystickBlockActive, false);
    }
}

// Whatever a state switches on here and the next one doesn't reset by itself has to be switched
// off in Leave(). The counters at the top are settled for all states at once: they go with None
// alone.
void MyShip_Manager::Enter(StanInterfacu state) {
    Ref<GameMenager> flow = GameMenager::instance;
    if (flow && flow->TextResources_Manager_MyShip) flow->TextResources_Manager_MyShip->object->Parent()->SetActive(state != StanInterfacu::None);
    switch (state) {
        case StanInterfacu::SterujLudkiem:
            if (const Ref<ObslugaZachowaniaPlayera>& walker = ObslugaZachowaniaPlayera::instance) walker->TurnOfAutoSterowanie();
            WylaczZaznaczonyRoom();
            // Before the opening is done, map and bag are left just as they are, shown or hidden.
            // ShowButtons() would decide about them, so the other two are hidden one by one.
            if (DataCr::instance->LoadBool(SavedKeys::OpeningDone) || MyFunction::Shared()->DebugMode) {
                ShowButtons({Btn_Map, BtnInventory});
            } else {   // the opening shows map and bag when it gets there
                Show(Btn_SterujLudkiem, false);
                Show(Btn_NieBuduRezygnuj, false);
            }
            break;
        case StanInterfacu::SterujStatkiem:
            ShowButtons({Btn_SterujLudkiem});
            if (flow && flow->PostProcessVolume) flow->PostProcessVolume->On();
            ShowJoystickSelector(*this, true);
            if (ShipRooms_Manager::instance) ShipRooms_Manager::instance->OnEnter();
            BlockJoystick(_shipControlVirtualJoystickBlockActive, true);
            break;
        case StanInterfacu::WtrakcieBudowania:
            ShowButtons({Btn_NieBuduRezygnuj});
            if (MyShipPage::instance) MyShipPage::instance->HideRzeczyPodczasBudowania();
            BlockJoystick(_buildingVirtualJoystickBlockActive, true);
            break;
        case StanInterfacu::TylkoResourcyNaGorze:
        case StanInterfacu::None: ShowButtons({}); break;
    }
}

// None normally means that nobody is steered, as in an attack. The opening is the exception: it
// also runs with None, yet he walks. While the map is open, ScenKontener is inactive and the
// answer is no, although the state is SterujLudkiem.
bool MyShip_Manager::CaptainWalks() const {
    const bool opening = StanStatkuTemp == StanStatku::TutorialWylaczonyInterface && ObecnyStanInterfacuT == StanInterfacu::None;
    return (ObecnyStanInterfacuT == StanInterfacu::SterujLudkiem || opening) && ScenKontener->Active() && !BehindAWindow();
}

// The field is written after Enter(), so code called from Leave() or Enter() still reads the old
// state. The refresh comes last because it has to see the new one. With the same state twice, a
// joystick block is popped and pushed again, which keeps the count at one.
void MyShip_Manager::SetObecnyStanInterfacu(StanInterfacu state) {
    Leave();
    Enter(state);
    ObecnyStanInterfacuT = state;
    OdswiezPrzyciskNaprawWszystko();
}

// Writes the same one again: its effects are repeated.
void MyShip_Manager::SetStanStatkuT(StanStatku state) {
    // The old state is needed until the field is written further down: for the end of an attack
    // and for the check of whether None is new.
    const Ref<MyShipPage>& page = MyShipPage::instance;
    // Placing a room hides the same things as an attack. If an attack ends while a room is being
    // placed, they stay hidden, and Leave() shows them when the placing ends.
    if (page && StanStatkuTemp == StanStatku::AtakNaStatek && ObecnyStanInterfacuT != StanInterfacu::WtrakcieBudowania) page->UnHideRzeczyPodczasBudowania();
    if (page && state == StanStatku::AtakNaStatek) page->HideRzeczyPodczasBudowania();
    // A jump and the unloading have no light of their own and keep the one that burns.
    if (const Ref<MyShip_Lights>& lights = MyShip_Lights::instance) {
        using enum MyShip_Lights::Rodzaj;
        if (state == StanStatku::AtakNaStatek) lights->PrzelaczSwiatlo(Fioletowe);
        if (state == StanStatku::TutorialWylaczonyInterface) lights->PrzelaczSwiatlo(Przyciemnione);
        if (state == StanStatku::None) lights->PrzelaczSwiatlo(Normalne);
    }
    if (state == StanStatku::None && StanStatkuTemp != state) CallLater("SprawdzCzyWlaczycTutorial", 0);   // before he is sent for fuel
    StanStatkuTemp = state;
    // Any state but the jump releases this block, so the jump needs no separate clean-up.
    BlockJoystick(leapBlocksJoystick, state == StanStatku::WLocieDoNastepnejGalaktyki);   // a film: nobody steers
}

// --- The view of the whole ship -----------------------------------------------------------------------------------------

void MyShip_Manager::WylaczWlaczKameraDrag(bool Wlacz, bool) {
    // Hands the camera and the touches over between the free view and the captain. It doesn't
    // change the interface's state: callers pair it with SetObecnyStanInterfacu(). KamDrag has to
    // exist, which is why Click_Btn_SterujStatkiem() asks first.
    constexpr int Buttons = 1;   // layer of those that hang in the world
    GameMenager& flow = *GameMenager::instance;
    Show(KamDrag->object, Wlacz);
    // Rooms can be picked in the free view alone; otherwise a touch meant for the captain would
    // select the room behind him. Buttons in the world work in both cases.
    Gestures::pickLayers = Wlacz ? LayerMask::Of({Buttons, OnLayer::Rooms}) : LayerMask::Of({Buttons});
    const Ref<Object>& captain = flow.MyFunctionSkr->Player;
    // Below ScenKontener he is hidden and shown together with the ship.
    if (captain && ScenKontener) captain->SetParent(ScenKontener);
    // What follows is the way back to the captain: the depth the player had chosen, no blur or
    // tint of the view, his steering, and the camera on him.
    if (Wlacz) return flow.StopSterowanieZajaca();
    KamDrag->RestoreDefaultPlayerZoom();
    if (flow.PostProcessVolume) flow.PostProcessVolume->Off();
    flow.StartSterowanieZajaca();
    flow.KameraNaZajaca();
    if (captain) flow.TryOpenComercialBreak();
}

void MyShip_Manager::Click_Btn_SterujStatkiem() {
    if (!KamDrag) return;
    WylaczWlaczKameraDrag(true);
    SetObecnyStanInterfacu(StanInterfacu::SterujStatkiem);
    Tweens::Wait(0.05f, [this] { ShowWholeShip(); }).SetTarget(this);   // the first time it starts at the present depth
}

// From as far away as that needs, but not so far that its hull closes.
void MyShip_Manager::ShowWholeShip() {
    // Finds the middle and half the height of what the camera must show. Height and width each ask
    // for a distance and the larger wins. A hull 14 high and 24 wide on a screen of aspect 2 needs
    // 7 / 0.7 = 10 for its height and 12 / 2 = 6 for its width, so 10. The middle then moves by 10
    // * (0.1 - 0.2) = -1, which leaves 2 units free above the ship and 4 below it, a tenth and a
    // fifth of 20.
    Ref<Camera> camera = Camera::Main();
    if (!MyShipSpamer || !camera || !KamDrag->ActiveAndEnabled()) return;   // he may have left the view already
    constexpr float Counters = 0.1f, Buttons = 0.2f;   // of the height, above and below the ship
    // Noted before the branch for placing, or Update() would take the screen for newly turned in
    // each frame while a room waits for its place.
    shownUpright = Screen::Upright();
    if (ObecnyStanInterfacuT == StanInterfacu::WtrakcieBudowania) return ShowPlaces(*camera);
    const Bounds ship = ShipFraming::Hull();
    float half = std::max(ship.extents.y / (1 - Counters - Buttons), ship.extents.x / Screen::Aspect());
    if (Ref<ShipExteriorView> hull = MyShipSpamer->object->Get<ShipExteriorView>()) {
        half = std::min(half, hull->ClosesFrom());   // or it would close
    }
    ShowFrom(*camera, ship.center + Vector3(0, half * (Counters - Buttons)), half);
}

void MyShip_Manager::ShowFrom(const Camera& camera, Vector3 middle, float halfHeight) {
    // The camera stands at a negative depth, so the smaller number is farther away. With a field
    // of view of 60 degrees, half a height of 10 gives -10 / tan 30 = -17.3. If minFOV were -20,
    // that would win: the ship is then shown from farther off than it needs, never from nearer
    // than minFOV.
    KamDrag->targetZ = std::min(-halfHeight / std::tan(camera.fieldOfView / 2 * DegToRad), KamDrag->minFOV);
    KamDrag->MoveCameraToWorldPosition(middle, 0.4f);
}

// The selection, the joystick block and the room icons are cleared by Leave() within the change of
// state, so nothing of that is repeated here.
void MyShip_Manager::Click_Btn_SterujLudkiem() {
    WylaczWlaczKameraDrag(false);
    SetObecnyStanInterfacu(StanInterfacu::SterujLudkiem);
}

// The button has to be visible too, so the key can do no more than a press on the button could.
bool MyShip_Manager::TakesCancelKey() const { return ObecnyStanInterfacuT == StanInterfacu::WtrakcieBudowania && Btn_NieBuduRezygnuj && Btn_NieBuduRezygnuj->ActiveSelf(); }

void MyShip_Manager::Update() {
    Room_Tlo_Btn::DiagnoseRawTouches();
    if (shownUpright != Screen::Upright() && KamDrag && KamDrag->ActiveAndEnabled()) ShowWholeShip();   // he turned his phone
    const bool covered = BehindAWindow() || (UI_OknoRoom::instance && UI_OknoRoom::instance->CzyWlaczoneOkno()) || ShipIntroPreview::shown;
    // Keeps what was true in the last frame. A card is open in frame 1; Escape closes it in frame
    // 2, where covered is false but wasCovered still true, so the key is ignored. From frame 3 on
    // it leads out of the view.
    const bool wasCovered = std::exchange(viewCovered, covered);   // the press that closes a card doesn't lead out of the view, too
    // This stands before the test for the view of the ship, because that one returns while a room
    // is being placed. It ends the frame, so the same press can't also lead back to the captain.
    if (TakesCancelKey() && !covered && !wasCovered && DialogNavigationUtility::IsCancelPressedThisFrame()) return Btn_NieBudujRezygnuj();
    if (ObecnyStanInterfacuT == StanInterfacu::WtrakcieBudowania) SelectAPlaceAgain();
    if (ObecnyStanInterfacuT != StanInterfacu::SterujStatkiem || covered || wasCovered) return;
    if (Input::WentDown(Key::Escape)) Click_Btn_SterujLudkiem();
}

// Selects a room, and does so in the view of the ship alone and with no card open. A click that
// gets past both tests on the room already selected clears the selection.
void MyShip_Manager::RoomClicked(Ref<Room> room) {
    Log::Message("RoomClicked " + room->object->name, this);
    if (ObecnyStanInterfacuT != StanInterfacu::SterujStatkiem) return Log::Message("[ShipRoomInput] RoomClicked rejected: interface=" + ::NameOf(ObecnyStanInterfacuT), this);
    if (UI_OknoRoom::instance && UI_OknoRoom::instance->CzyWlaczoneOkno()) return Log::Message("[ShipRoomInput] RoomClicked rejected: windowBlock=true room=" + room->object->name, this);
    Log::Message("[ShipRoomInput] RoomClicked accepted room=" + room->object->name, this);
    if (room == ZaznaczonyRoom) return WylaczZaznaczonyRoom();

    ZaznaczonyRoom = room;
    Bounds area = room->GetBounds();
    // Kept in the shared record of rooms, where it replaces the cockpit's middle that
    // NaZespamowanyStatek() put there.
    SO_ShipRooms->PozKliknitegoPokoju = area.center;
    if (ZaznaczenieRoomSprite) {
        ZaznaczenieRoomSprite->object->SetPosition({area.center.x, area.center.y, 0});
        ZaznaczenieRoomSprite->size = room->GetBoundry();
        ZaznaczenieRoomSprite->object->SetActive(true);
    }
    if (ZaznaczonyRoomFeedback) ZaznaczonyRoomFeedback->PlayAt(area.center);
    // ShowRoomButton() may put another manager in this field, so the old one is told before that.
    if (zaznaczonyRoomsUpgradeManager) zaznaczonyRoomsUpgradeManager->Deselected();
    // ShowRoomButton() returns early for a damaged room and doesn't touch the text, which would
    // then still show the level of the room before.
    if (TextLevelUpgrade) TextLevelUpgrade->object->SetActive(false);   // of the one before
    ShowRoomButton();
}

// What the bar at the bottom offers for the selected room, and what shows above it.
void MyShip_Manager::ShowRoomButton() {
    // Repair goes first: a room that costs something to mend offers that and neither card nor
    // level. In that case zaznaczonyRoomsUpgradeManager keeps pointing to an earlier room, so
    // don't take it for the manager of ZaznaczonyRoom.
    const Ref<BottomButtonManager>& bar = BottomButtonManager::instance;
    Ref<Room_DestrManager> damage = DamageOfSelected();
    if (KosztNaprawyPokju(damage) > 0) {
        if (bar) bar->ShoFixButton(damage);
        return;
    }
    zaznaczonyRoomsUpgradeManager = ZaznaczonyRoom->object->Get<RoomsUpgradeManager>();
    const Ref<RoomsUpgradeManager>& upgrades = zaznaczonyRoomsUpgradeManager;
    // Asking about the price also runs Inicjalizacja() if that hasn't happened yet, which has to
    // come before UpgradableObjects is read below.
    if (bar) bar->ShowButtom(ZaznaczonyRoom->object->Get<RoomInfo>(), upgrades && CzyMnieStacnNaUpgrade(upgrades));
    if (upgrades) upgrades->OnSelected();
    bool levels = upgrades && !upgrades->UpgradableObjects.empty();
    if (TextLevelUpgrade) TextLevelUpgrade->object->SetActive(levels);
    if (levels && TextLevelUpgrade) {
        // Levels count from 0 in the data and from 1 on the screen: a CurrentLevel of 0 is shown
        // as 1. The first device speaks for the whole room.
        int level = upgrades->UpgradableObjects.front()->GetUpgradeData().at(0).CurrentLevel + 1;
        constexpr float AboveFloor = 0.9f;   // world units: clear of faces, and of the sight in the room's middle
        const Bounds area = ZaznaczonyRoom->GetBounds();
        TextLevelUpgrade->object->SetPosition(Vector3(area.center.x, area.Min().y + AboveFloor));
        TextLevelUpgrade->SetText("<size=50%>" + Language::Text("Level") + "</size><size=50%> " + std::to_string(level));
    }
    if (ShipRooms_Manager::instance) ShipRooms_Manager::instance->WylaczIkoStacMnieNaTo(ZaznaczonyRoom->object);
}

// May be called with nothing selected, as a drag or a change of state does. The manager is told
// before the pointer to it is dropped. The refresh comes last, so that it finds no room selected.
void MyShip_Manager::WylaczZaznaczonyRoom() {
    if (zaznaczonyRoomsUpgradeManager) zaznaczonyRoomsUpgradeManager->Deselected();
    if (ZaznaczenieRoomSprite) ZaznaczenieRoomSprite->object->SetActive(false);
    if (TextLevelUpgrade) TextLevelUpgrade->object->SetActive(false);
    zaznaczonyRoomsUpgradeManager = nullptr;
    ZaznaczonyRoom = nullptr;
    OdswiezPrzyciskNaprawWszystko();
}

void MyShip_Manager::BtnBottomClicked() {
    if (!ZaznaczonyRoom || !UI_OknoRoom::instance) return;
    std::string name = ZaznaczonyRoom->object->Get<RoomInfo>()->NameRoom;
    Log::Message("BtnBottomClicked " + name, this);
    // Asked from the room again rather than taken from zaznaczonyRoomsUpgradeManager, which can
    // belong to an earlier room when this one was damaged.
    Ref<RoomsUpgradeManager> upgrades = ZaznaczonyRoom->object->Get<RoomsUpgradeManager>();
    if (upgrades && !upgrades->UpgradableObjects.empty()) {
        UI_OknoRoom::instance->WlaczOknoZUpgradami(ZaznaczonyRoom, upgrades->UpgradableObjects, name, CzyMnieStacnNaUpgrade(upgrades));
    } else {
        UI_OknoRoom::instance->WlaczOknoTylkoZOpisem(ZaznaczonyRoom);
    }
    if (BottomButtonManager::instance) BottomButtonManager::instance->Hide();
}

// Looks at the first device alone, and there at the currency and price of its first line. If that
// line costs 30 coins, the answer depends on 30 coins in stock, whatever further lines or devices
// say.
bool MyShip_Manager::CzyMnieStacnNaUpgrade(const Ref<RoomsUpgradeManager>& upgrades) const {
    if (!upgrades) {
        Log::Error("roomsUpgradeManager == null");
        return false;
    }
    // The devices are gathered on first use, so the list can't be judged as empty before this.
    if (!upgrades->isInitialized) upgrades->Inicjalizacja();
    if (upgrades->UpgradableObjects.empty()) return false;
    std::vector<DaneOUpgradzie> lines = upgrades->UpgradableObjects.front()->GetUpgradeData();
    // An empty list of lines ends here as well, because none_of is true for it. So front() below
    // has a line to read.
    if (std::ranges::none_of(lines, &DaneOUpgradzie::Rises)) return false;   // it has no higher level
    return ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(lines.front().CuurrencyType, lines.front().Cena);
}

// --- Windows ------------------------------------------------------------------------------------------------------------

void MyShip_Manager::BtnInventoryClick() {
    // While rooms are chosen or placed the bag stays shut, or its window would lie over the places
    // on offer.
    const Ref<InGameUILoader>& window = GameMenager::instance->InventoryUI;
    if (window && !BudowanieUI::instance && ObecnyStanInterfacuT != StanInterfacu::WtrakcieBudowania) window->LoadUI();
}

// --- The map ------------------------------------------------------------------------------------------------------------

void MyShip_Manager::BtnClickedMap() {
    // Leaves the ship for the map without unloading it. The order matters: selection and views are
    // closed while the ship is still active, then the game is saved, then loose things are tied to
    // ScenKontener, and that is hidden last.
    if (BudowanieUI::instance || MyShipSpamer->ListaZespRooms.empty()) return;   // what is built below the map doesn't work
    GameMenager& flow = *GameMenager::instance;
    if (AudioManager::instance) AudioManager::instance->LoadMusic(flow.MuzykaMapa, 0);
    WylaczZaznaczonyRoom();
    // Otherwise the pending return to the captain after building would run while the map is open
    // and take the camera back.
    CancelCalls("SterujLudkiemPoBudowaniu");
    const bool views = ObecnyStanInterfacuT == StanInterfacu::SterujStatkiem || ObecnyStanInterfacuT == StanInterfacu::WtrakcieBudowania;
    if (views) SetObecnyStanInterfacu(StanInterfacu::SterujLudkiem);   // an alert's card leads here from there, too
    if (KamDrag) KamDrag->object->SetActive(false);   // the map has the camera for itself
    // Set before SaveZmienne(), so that the saved game holds it.
    DataCr::instance->InstDataKlas->Stage = 0;
    ToCoCiagnieNaLinie::WszyscyOddaja();   // or it drops from his lines as he vanishes
    DataCr::instance->SaveZmienne(true);
    if (flow.MyFunctionSkr->Player) flow.MyFunctionSkr->Player->SetParent(ScenKontener);
    // Walks over a copy, so a change of ObiektyDoZebrania during the loop can't invalidate it.
    // Entries that are already gone are skipped.
    for (const Ref<Object>& find : std::vector(flow.MyFunctionSkr->ObiektyDoZebrania)) {
        if (find) find->SetParent(ScenKontener);   // or it would lie on the map
    }
    flow.MyFunctionSkr->WylaczZoomToFitTarget();
    // The rig would otherwise go on following targets that are about to be hidden.
    if (Ref<::CameraRig> rig = flow.MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets();
        rig->ResetMovement();
    }
    ScenKontener->SetActive(false);
    flow.GdzieWczesniejBylem = GameMenager::Podstrona::HubStatek;
    flow.SetCurrentGameState(GameMenager::GameState::MapaLeveli);
}

// BtnClickedMap() backwards. The ship's own state isn't touched by the trip to the map, so an
// attack that still runs is found here and decides about music, interface and camera.
void MyShip_Manager::WylaczMape() {
    GameMenager& flow = *GameMenager::instance;
    bool attacked = StanStatkuTemp == StanStatku::AtakNaStatek;
    if (AudioManager::instance) AudioManager::instance->LoadMusic(attacked ? flow.MuzykaWalka2 : flow.MuzykaStatek, 0);
    flow.SetCurrentGameState(GameMenager::GameState::ShowOnlyKasa);
    MyShipPage::instance->SetKamera();
    ScenKontener->SetActive(true);
    // Under attack the buttons and counters stay away, as None demands; otherwise the captain is
    // steered again.
    SetObecnyStanInterfacu(attacked ? StanInterfacu::None : StanInterfacu::SterujLudkiem);
    WylaczWlaczKameraDrag(false);
    if (attacked) {
        flow.MyFunctionSkr->WlaczZoomToFitTarget();   // the attackers come into view again
        const Ref<FeedbackPlayer>& alarm = ManagerEventowyNaStatku::instance->FedbackStartSpamowanieWrogow;
        // Stopped first, so that the alarm begins anew instead of going on from where it was.
        alarm->Stop();
        alarm->Play();
    }
    MyShipPage::instance->WlaczRzeczyNiePotrzebneGdyPrzejscieDoNewLewel();
}

// A board appears when somebody has shown the captain what it is for.
void MyShip_Manager::SprawdzCzyWlaczycTutorial() {
    // Offers one lesson at most in a call, and none while another mission is open. The ship's
    // comes first and needs a gun aboard; the crew's waits until that is done and somebody has
    // been hired. With level 2 and 50 coins both can come, with 49 neither.
    constexpr int FirstLevel = 2, Price = 50;   // coins for a first improvement
    DataCr& store = *DataCr::instance;
    const bool ship = store.LoadBool(Tu_UpgradeStatku::Done), crew = store.LoadBool(Tut_TeemUI::Done);
    const Ref<MissionsManager>& missions = MissionsManager::instance;
    const bool free = missions && missions->MissionsToComplete.empty();
    if (free && store.InstDataKlas->Level >= FirstLevel && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Coins, Price)) {
        const bool hasGun = SO_ShipRooms->CzyMamTakaCzesc(ShipRooms::RodzajCzesciStatku::Dzialko), hasCrew = !store.InstDataKlas->DictMyZaloganci->Empty();
        if (!ship && hasGun && missions->Tu_UpgradeStatku_->IsDue()) missions->AddMisionToComplete(missions->Tu_UpgradeStatku_.get());
        else if (ship && !crew && hasCrew && missions->Tut_TeemUI_->IsDue()) missions->AddMisionToComplete(missions->Tut_TeemUI_.get());
    }
    // Boards appear even if no lesson can be offered now, since this depends on what was saved as
    // done and not on level or coins.
    if (ship && UpgradeObjButton) UpgradeObjButton->SetActive(true);
    if (crew && TeamObjButton) TeamObjButton->SetActive(true);
    // FindBoards() sets the check going again and again; it ends itself here once both lessons are
    // done.
    if (ship && crew) CancelCalls("SprawdzCzyWlaczycTutorial");
}

// The cockpit, which every ship has, carries them.
void MyShip_Manager::FindBoards() {
    // Needs rooms that already stand, so it is called from NaZespamowanyStatek(). If two rooms
    // carried the same board, the later one in the list would count.
    for (const Ref<Room>& room : SO_ShipRooms->AllRoomsStatku) {
        if (Ref<TablicaUpgradeStatku> board = room->object->GetBelow<TablicaUpgradeStatku>(true)) UpgradeObjButton = board->object;
        // The scene a board opens tells which it is: Team_UI makes it the crew's, any other the
        // one for building.
        for (const Ref<LoadScenOnInput>& board : room->object->GetAllBelow<LoadScenOnInput>(true)) {
            (board->ScenLoader->ScenName == "Team_UI" ? TeamObjButton : BudowaObjButton) = board->object;
        }
    }
    // Brings the boards in line with the saved game at once, without waiting for the first check.
    // The one for building isn't touched.
    if (UpgradeObjButton) UpgradeObjButton->SetActive(ShipTutorial::HasBoard(Tu_UpgradeStatku::Done));
    if (TeamObjButton) TeamObjButton->SetActive(ShipTutorial::HasBoard(Tut_TeemUI::Done));
    CallLater("SprawdzCzyWlaczycTutorial", 5, 5);
}

// --- The ship stands ----------------------------------------------------------------------------------------------------

void MyShip_Manager::NaZespamowanyStatek() {
    Log::Message("NaZespamowanyStatek", this);
    MyShipPage::instance->UpdateNumericBoundsOnCameraDelley();
    // Until a room is clicked, the cockpit's middle stands in as the last clicked place.
    if (SO_ShipRooms->Kokpit) SO_ShipRooms->PozKliknitegoPokoju = SO_ShipRooms->Kokpit->GetBounds().center;
    FindBoards();
}

// Decides how the captain appears. Before the opening is done it leaves him alone, unless in debug
// mode. Back from a mission he flies in with the lander, and if he already sits in the ship
// nothing is left to do. In the remaining case he is put into the cockpit and steered from there.
void MyShip_Manager::NaStartHanagru() {
    if (!DataCr::instance->LoadBool(SavedKeys::OpeningDone) && !MyFunction::Shared()->DebugMode) return;
    Log::Message("NaStartHanagru - BylNaMisji " + std::string(SO_ShipRooms->BylNaMisji() ? "True" : "False"), this);
    if (SO_ShipRooms->BylNaMisji()) return HangarSkr->AnimacjaWlatywania();
    if (SO_ShipRooms->PlayerSiedziWStatku()) return;
    HangarSkr->SetPlayerInKokpit();
    HangarSkr->UnloadSoon();   // the program was closed on a trip
    WylaczWlaczKameraDrag(false);
    SetObecnyStanInterfacu(StanInterfacu::SterujLudkiem);
    MyFunction::Shared()->ZoomOutAndZoomIn(8, 0.01f, 2);
}
