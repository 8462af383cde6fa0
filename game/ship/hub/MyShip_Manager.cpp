#include "game/ship/hub/MyShip_Manager.h"

#include <cmath>
#include <utility>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/input/Gestures.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "game/captain/Player_Data.h"
#include "game/controls/CameraDrag.h"
#include "game/controls/ControlSystemManager.h"
#include "game/crew/ZalogaManager.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/effects/CameraEffects.h"
#include "game/flow/GameMenager.h"
#include "game/flow/MyEventManager.h"
#include "game/hud/BottomButtonManager.h"
#include "game/hud/DropButtonManager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/ShortTexts.h"
#include "game/interiors/Room.h"
#include "game/places/PlaceView.h"
#include "game/save/Actions.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/SkokDoNastLevelu.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/sound/AudioManager.h"
#include "game/ui/WindowTwoBtn_UI.h"

DESCRIBE(MyShip_Manager, SO_ShipRooms, KamDrag, ZaznaczenieRoomSprite, ScenKontener, TellTheWayOut)

void MyShip_Manager::OnCreate() {
    instance = this;
    Ref<Dane_Miejsca_Manager> place = Dane_Miejsca_Manager::instance;
    if (!place) return;
    place->NameMiejsca = "MyShip";
    place->LoadDane();
    place->WyslijDaneDoDataCR();   // what is kept from now on joins the saved game
}

void MyShip_Manager::SetObecnyStanInterfacu(StanInterfacu state) { ObecnyStanInterfacuT = state; }
void MyShip_Manager::SetStanStatkuT(StanStatku state) { StanStatkuTemp = state; }

void MyShip_Manager::Start() {
    Actions::UIScenPrzejscie.Raise(false);
    Actions::ZmianaResousowNaStatku.Add(this, &MyShip_Manager::OnStockChanged);
    RoomHazards::FirePresenceChanged.Add(this, &MyShip_Manager::OdswiezPrzyciskNaprawWszystko);
    if (Ref<EdytorMyShip> layout = FindAny<EdytorMyShip>()) {
        layout->LoadAllZRzeczZ_OB_ObiektyZesp(false);
        FitView(layout->MyShipSpamer->GetTilemapBoundsWithMargin(0));
    }
    Ref<GameMenager> flow = GameMenager::instance;
    if (!flow || flow->Players.empty() || !SO_ShipRooms->Kokpit) return;
    if (AudioManager::instance) AudioManager::instance->LoadMusic(flow->MuzykaStatek, 2);
    MyFunction& board = *flow->MyFunctionSkr;
    Ref<Object> cockpit = SO_ShipRooms->Kokpit->object, hangar = SO_ShipRooms->GetByRodzaj(ShipRooms::RodzajCzesciStatku::HangarZeStatkiem);
    bool landed = SO_ShipRooms->BylNaMisji() && !flow->PlayerIsDeadB && hangar;
    SO_ShipRooms->SetBylNaMisji(false);
    flow->Player_DataSO->ResetLife();   // the crew looks after him
    flow->PlayerIsDeadB = board.PlayerIsDead = flow->NewGameplayStart = false;
    constexpr float FeetBelow = 1.2f;
    captain = Copy(flow->Players[0], (landed ? hangar : cockpit)->FindChild("Captain")->Position() + Vector3(0, FeetBelow));
    board.Player = captain;
    if (std::exchange(flow->EfektPrzejsciaDoNowegoZone, false) && MyEventManager::instance) {
        flow->AskForRateApp([] { MyEventManager::instance->AddEvent(std::make_shared<SkokDoNastLevelu>()); });
    }
    if (ZalogaManager::instance && DataCr::instance) {
        ZalogaManager::instance->DodajZycieZalogantom();
        ZalogaManager::instance->SpamujZalogeNaStatku();
    }
    Ref<::CameraRig> rig = board.CameraRig();
    if (!rig) return;
    board.WylaczZoomToFitTarget();   // it belongs to places
    rig->RemoveAllTargets();
    rig->AddTarget(captain, 1, 0.4f);
    rig->SetHalfHeight(rig->StartScreenSize().y / 2);
    rig->CentreOnTargets();
    CallLater("TellTheWayOut", 1.5f);
}

// The camera and the captain stay near the ship, whatever its shape.
void MyShip_Manager::FitView(const Bounds& ship) {
    Ref<PlaceView> view = object->Get<PlaceView>();
    if (!view) return;
    constexpr float Beside = 7, Above = 4;
    Vector3 low = ship.Min() - object->Position(), high = ship.Max() - object->Position();
    view->left = low.x - Beside;
    view->right = high.x + Beside;
    view->bottom = low.y - Above;
    view->top = high.y + Above;
    view->OnEnable();
}

// Once in a game.
void MyShip_Manager::TellTheWayOut() {
    constexpr const char* Told = "FirstWayOut";
    if (!MagaerKomunikatow::instance || DataCr::instance->LoadBool(Told)) return;
    DataCr::instance->SaveBool(Told, true);
    MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text(Told), 8);
}

void MyShip_Manager::OnDestroy() {
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->Schowaj();   // what was said aboard
    Gestures::simpleTapped.Remove(this, &MyShip_Manager::OnTapped);
    Actions::ZmianaResousowNaStatku.Remove(this, &MyShip_Manager::OnStockChanged);
    RoomHazards::FirePresenceChanged.Remove(this, &MyShip_Manager::OdswiezPrzyciskNaprawWszystko);
    Destroy(captain);
}

void MyShip_Manager::OnStockChanged(Zasoby::ItemType type, int) {
    if (type == Zasoby::Water || type == Zasoby::Ruda) OdswiezPrzyciskNaprawWszystko();
}

void MyShip_Manager::BtnInventoryClick() {
    const Ref<InGameUILoader>& window = GameMenager::instance->InventoryUI;
    if (window && ObecnyStanInterfacuT != StanInterfacu::WtrakcieBudowania) window->LoadUI();
}

void MyShip_Manager::BtnTeamClick() {
    const Ref<InGameUILoader>& window = GameMenager::instance->UI_Team;
    if (!window || ObecnyStanInterfacuT == StanInterfacu::WtrakcieBudowania) return;
    Click_Btn_SterujLudkiem();
    window->LoadUI();
}

// --- The view of the whole ship --------------------------------------------------------------------------------------

void MyShip_Manager::WylaczWlaczKameraDrag(bool Wlacz, bool) {
    GameMenager& flow = *GameMenager::instance;
    KamDrag->object->SetActive(Wlacz);
    if (const Ref<PostProcesingVolumeOnOff>& plan = flow.PostProcessVolume) Wlacz ? plan->On() : plan->Off();
    if (Wlacz) {
        flow.StopSterowanieZajaca();
        return;
    }
    KamDrag->RestoreDefaultPlayerZoom();
    flow.StartSterowanieZajaca();
    if (Ref<::CameraRig> rig = flow.MyFunctionSkr->CameraRig()) rig->AddTarget(captain, 1, 0.4f);
}

void MyShip_Manager::Click_Btn_SterujStatkiem() {
    if (ObecnyStanInterfacuT == StanInterfacu::SterujStatkiem || !KamDrag) return;
    ObecnyStanInterfacuT = StanInterfacu::SterujStatkiem;
    WylaczWlaczKameraDrag(true);
    constexpr float WholeShip = -30;
    Tweens::Wait(0.05f, [this] { KamDrag->targetZ = WholeShip * PlaceView::UprightScale(); }).SetTarget(this);   // the first time it starts at the present depth
    Gestures::simpleTapped.Add(this, &MyShip_Manager::OnTapped);
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PushVirtualJoystickBlock();
    OdswiezPrzyciskNaprawWszystko();
}

void MyShip_Manager::Click_Btn_SterujLudkiem() {
    if (ObecnyStanInterfacuT != StanInterfacu::SterujStatkiem) return;
    ObecnyStanInterfacuT = StanInterfacu::SterujLudkiem;
    WylaczZaznaczonyRoom();
    Gestures::simpleTapped.Remove(this, &MyShip_Manager::OnTapped);
    WylaczWlaczKameraDrag(false);
    if (ControlSystemManager::Instance) ControlSystemManager::Instance->PopVirtualJoystickBlock();
}

void MyShip_Manager::Update() {
    bool back = DialogNavigationUtility::IsCancelPressedThisFrame();
    if (back && ObecnyStanInterfacuT == StanInterfacu::SterujStatkiem && !WindowTwoBtn_UI::instance && !DropButtonManager::TakesCancelKey()) Click_Btn_SterujLudkiem();
}

void MyShip_Manager::OnTapped(const Gesture& gesture) {
    if (gesture.overInterface) return;
    Vector2 world = Camera::Main()->ScreenToPlane(gesture.position).XY();
    for (const Ref<Room>& room : SO_ShipRooms->AllRoomsStatku) {
        if (!room) continue;
        if (room->Contains(world)) return RoomClicked(room);
    }
    WylaczZaznaczonyRoom();
}

void MyShip_Manager::RoomClicked(Ref<Room> room) {
    Log::Message("RoomClicked " + room->object->name, this);
    if (room == ZaznaczonyRoom) return WylaczZaznaczonyRoom();
    ZaznaczonyRoom = room;
    ZaznaczenieRoomSprite->object->SetPosition(room->RoomBoundry->object->Position());
    ZaznaczenieRoomSprite->size = room->GetBoundry();
    ZaznaczenieRoomSprite->object->SetActive(true);
    if (BottomButtonManager::instance) ShowRoomButton();
}

void MyShip_Manager::ShowRoom(Ref<Room> room) {
    Click_Btn_SterujStatkiem();
    if (room && room != ZaznaczonyRoom) RoomClicked(room);
}

void MyShip_Manager::WylaczBtnRezygnujZBudowania() {
    if (ObecnyStanInterfacuT == StanInterfacu::WtrakcieBudowania) SetObecnyStanInterfacu(StanInterfacu::SterujStatkiem);
}

void MyShip_Manager::WylaczZaznaczonyRoom() {
    ZaznaczonyRoom = nullptr;
    if (ZaznaczenieRoomSprite) ZaznaczenieRoomSprite->object->SetActive(false);
    OdswiezPrzyciskNaprawWszystko();
}

void MyShip_Manager::BtnBottomClicked() {
    if (!ZaznaczonyRoom) return;
    const std::string& name = ZaznaczonyRoom->object->Get<RoomInfo>()->NameRoom;
    Log::Message("BtnBottomClicked " + name, this);
    GameMenager::instance->WindowOneButtonOneText(Language::Text("_" + name + "_Tytul"), Language::Text("_" + name + "_Opis"), Language::Text("Close"), nullptr);
}
