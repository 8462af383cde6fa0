/*
 * Runs the player's ship as a place: it is set up on arrival, its view is framed, leaps to the
 * next zone are staged and deaths aboard are dealt with. Start restores the general state and soon
 * after calls WczytajStaek, which loads the rooms first, because the view, the crew and the
 * captain in his lander all depend on them. After that the page mostly answers events. Deaths
 * raise a counter that decides when the rest of the crew is spared and whether the dead are shown
 * once an attack or a fire is over. For a leap, one method queues the event, one pulls the camera
 * back and one returns the view and opens the map.
 */
#include "game/ship/hub/MyShipPage.h"

#include <algorithm>
#include <utility>

#include "engine/Engine.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "engine/window/Screen.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/captain/Player_Data.h"
#include "game/captain/lander/Statek.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/camera/CameraEffects.h"
#include "game/flow/GameMenager.h"
#include "game/flow/MyEventManager.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/interface/InGameUILoader.h"
#include "game/interiors/Room.h"
#include "game/map/UI_Space.h"
#include "game/places/view/BoundryControll.h"
#include "game/places/view/PlaceView.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/Tu_LecPoZasobyDoNaprStatku.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/SkokDoNastLevelu.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/look/MyShip_Lights.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/sound/AudioManager.h"

// The last three are the methods that CallLater is given as strings below; whoever renames one has
// to change its string as well.
DESCRIBE_FROM(MyShipPage, Generowanie_Miejsca, EdytorMyShipSkr, MyFunctionSkr, KameraDrag, Plan, EfektNaPrzejscie, IleMozeBycRozwalpnychPkoji, IleLudkowMozeBycZabitychPodczasAtaku,
              ZabiCiLudkowieWAtakuNaStatek, LaserIntro, WczytajStaek, UpdateNumericBoundsOnCamera, WlaczTutorial)

static constexpr const char* OpeningDone = Tu_LecPoZasobyDoNaprStatku::Done;

// --- Coming aboard ------------------------------------------------------------------------------------------------------

void MyShipPage::OnEnable() {
    // Each Add here has its Remove in OnDisable with the same method; a new handler needs both.
    Actions::PlayerIsDead.Add(this, &MyShipPage::PlayerIsDead);
    Actions::PomocnikIsDead.Add(this, &MyShipPage::PomocnikDeath);
    Actions::AlarmBroncieStatku.Add(this, &MyShipPage::AlarmBroncieStatku);
    Actions::FinishObronaStatku.Add(this, &MyShipPage::FinishObronaStatku);
    RoomHazards::AllShipFiresExtinguished.Add(this, &MyShipPage::FiresAreOut);
}

void MyShipPage::OnDisable() {
    Actions::PlayerIsDead.Remove(this, &MyShipPage::PlayerIsDead);
    Actions::PomocnikIsDead.Remove(this, &MyShipPage::PomocnikDeath);
    Actions::AlarmBroncieStatku.Remove(this, &MyShipPage::AlarmBroncieStatku);
    Actions::FinishObronaStatku.Remove(this, &MyShipPage::FinishObronaStatku);
    RoomHazards::AllShipFiresExtinguished.Remove(this, &MyShipPage::FiresAreOut);
    if (Engine::Playing() && DataCr::instance) ZalogaManager::UsuwamUmarlychZalogantow();   // who wasn't revived until now never will be
}

void MyShipPage::Start() {
    Ref<GameMenager> flow = GameMenager::instance;
    if (!flow || flow->Players.empty()) return;   // the ship on its own, to be looked at
    DataCr& store = *DataCr::instance;
    if (store.LoadBool(SavedKeys::RunUnfinished)) {
        store.SaveBool(SavedKeys::RunUnfinished, false);
        store.SaveZmienne(false);
    }
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->ForgetPlace();   // what was said on the trip
    flow->CloseLeftWindows();
    TimeScale::Reset();
    Time::SetFixedStep(Time::BaseFixedStep);
    Time::SetLargestDelta(Time::BaseLargestDelta);
    flow->JestemNaInnejPlnecie = false;
    if (AudioManager::instance) AudioManager::instance->LoadMusic(flow->MuzykaStatek, 2);
    if (Ref<Dane_Miejsca_Manager> place = Dane_Miejsca_Manager::instance) {
        place->NameMiejsca = "MyShip";
        place->LoadDane();
        place->WyslijDaneDoDataCR();   // what is kept from now on joins the saved game
    }
    ZasobyNaStatku::instance->ResetZasobyNaStatku();
    Ref<::CameraRig> rig = MyFunctionSkr->CameraRig();
    // Fades in only as long as the opening isn't done.
    if (!store.LoadBool(OpeningDone) && rig) rig->FadeFromBlack();
    CallLater("WczytajStaek", 0.01f);
}

void MyShipPage::WczytajStaek() {
    GameMenager& flow = *GameMenager::instance;
    bool opening = !DataCr::instance->LoadBool(OpeningDone);
    // Off until SetKamera has framed the rooms. If there are no rooms or no rig, SetKamera returns
    // early and it stays off.
    KameraDrag->SetActive(false);
    // Added before the load, so that an event raised while the rooms are being made is heard.
    EdytorMyShipSkr->EventNaZespStatek.Add(MyShip_Manager::instance, &MyShip_Manager::NaZespamowanyStatek);
    EdytorMyShipSkr->LoadAllZRzeczZ_OB_ObiektyZesp(opening && !MyFunctionSkr->DebugMode);
    SetKamera();
    const int zone = DataCr::instance->InstDataKlas->Level;
    // Zone 1 counts as 0 and leaves the backdrop at x = 0, while zone 2 puts it at 2 * -670 =
    // -1340 and zone 3 at -2010.
    UstawTloNaStart(zone > 1 ? zone : 0);   // as the leap left it
    if (MyShip_Lights::instance) MyShip_Lights::instance->PrzelaczSwiatlo(MyShip_Lights::Rodzaj::Normalne);
    if (flow.EfektPrzejsciaDoNowegoZone) WylaczRzeczyNiePotrzebnePodczasPRzejscia();
    if (const Ref<ZalogaManager>& crew = ZalogaManager::instance) {
        crew->DodajZycieZalogantom();
        if (!MyShip_Manager::instance->SO_ShipRooms->BylNaMisji()) crew->SpamujZalogeNaStatku();   // else they are in the lander with him
    }
    WlaczRzeczyNiePotrzebneGdyPrzejscieDoNewLewel();
    Actions::UIScenPrzejscie.Raise(false);
    MakeCaptain();
    if (!opening) return;
    DataCr::instance->SaveBool(SavedKeys::OpeningBegun, true);
    if (!MyFunctionSkr->DebugMode) CallLater("WlaczTutorial", 0.001f);
}

// He begins in the lander; the hangar lets him out.
void MyShipPage::MakeCaptain() {
    GameMenager& flow = *GameMenager::instance;
    ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    Ref<Object> room = rooms.GetByRodzaj(ShipRooms::RodzajCzesciStatku::HangarZeStatkiem);
    Ref<Hangar> hangar = room ? room->Get<Hangar>() : nullptr;
    // The captain is made inside the hangar's lander, so without a hangar there is none, and the
    // rest of the ship still loads.
    if (!hangar) return Log::Error("No hangar aboard", this);
    if (Ref<Object> corpse = std::exchange(MyFunctionSkr->ZwlokiPlayera, nullptr)) GiveBackOrDestroy(corpse);   // there is only one of him
    if (!rooms.BylNaMisji()) flow.PlayerIsDeadB = MyFunctionSkr->PlayerIsDead = false;   // who died on a trip comes home like that
    flow.Player_DataSO->ResetLife();   // the crew looks after him
    // Start has made sure that Players isn't empty before it lets the loading begin.
    Ref<Object> lander = hangar->MojStatek->object, captain = Copy(flow.Players.front(), lander->Position());
    captain->SetActive(false);
    captain->SetParent(lander);
    // The lander and MyFunctionSkr must point to the same copy: one lets him out, the other is
    // where the rest of the game finds him.
    MyFunctionSkr->Player = hangar->MojStatek->PlayerTransform = captain;
}

void MyShipPage::WlaczTutorial() {
    MissionsManager& missions = *MissionsManager::instance;
    missions.AddMisionToComplete(missions.Tu_LecPoZasobyDoNaprStatku_.get());
}

void MyShipPage::UsuwanieMiejsca() {
    if (ZalogaManager::instance) ZalogaManager::instance->UsunCalaZespZaloge();
}

void MyShipPage::OnDestroy() {
}

// --- The view -----------------------------------------------------------------------------------------------------------

void MyShipPage::SetKamera() {
    const std::vector<Ref<Room>>& rooms = MyShip_Manager::instance->MyShipSpamer->ListaZespRooms;
    const Ref<Object>& anchor = GameMenager::instance->KamPoz;
    Ref<::CameraRig> rig = MyFunctionSkr->CameraRig();
    if (rooms.empty() || !rig) return;
    Vector3 first = rooms.front()->GetBounds().center;
    anchor->SetPosition(first);
    rig->RemoveAllTargets();
    // The anchor in the middle of the first room becomes the only target. The rig then jumps there
    // and its movement is reset, so that it doesn't glide in from where it was before.
    rig->AddTarget(anchor);
    rig->MoveTo(first);
    rig->ResetMovement();
    MyFunctionSkr->WylaczZoomToFitTarget();
    PlaceView::Show(ViewHeight);
    LimitView();
    KameraDrag->SetActive(true);
}

void MyShipPage::Update() {
    if (std::exchange(upright, Screen::Upright()) == upright || UI_Space::instance) return;   // the map has its own view
    PlaceView::Show(ViewHeight);   // a turned phone shows more or less
    LimitView();
}

void MyShipPage::LimitView() {
    constexpr float Attacked = 2, Usually = 1.2f;   // times as wide
    constexpr float Calmly = 1.5f, Quickly = 0.6f;  // s; attackers come and go all the time
    Ref<::CameraRig> rig = MyFunctionSkr->CameraRig();
    Ref<CameraZoomToFit> fit = rig ? rig->object->Get<CameraZoomToFit>() : nullptr;
    if (!fit) return;
    const bool attacked = ManagerEventowyNaStatku::ShipIsAttacked();
    // The widest half height the zoom may reach. With a ViewHeight of 20 it is 10 * 1.2 = 12 as a
    // rule and 10 * 2 = 20 under attack, but never less than half the height the rig started with.
    fit->most = std::max(ViewHeight / 2 * (attacked ? Attacked : Usually), rig->StartScreenSize().y / 2);
    fit->smoothness = attacked ? Calmly : Quickly;
}

Vector3 MyShipPage::BackdropOf(int zone) const {
    constexpr float Zone = -670;   // world units from one zone to the next
    // Only x depends on the zone; height and depth stay those of Plan, which therefore has to
    // exist. UstawTloNaStart checks that first.
    Vector3 place = Plan->Position();
    return {static_cast<float>(zone) * Zone, place.y, place.z};
}

void MyShipPage::UstawTloNaStart(int KtoryLewel) {
    if (Plan) Plan->SetPosition(BackdropOf(KtoryLewel));
}

void MyShipPage::UpdateNumericBoundsOnCameraDelley() { CallLater("UpdateNumericBoundsOnCamera", 0.1f); }

void MyShipPage::UpdateNumericBoundsOnCamera() {
    constexpr int Around = 30;   // cells
    BoundsOfScen = MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(Around);
    // Without any extent there is nothing to enclose, so the camera limits stay as they were and
    // no paths are laid.
    if (BoundsOfScen.extents == Vector3()) return;
    // A centre of 5 with an extent of 40 gives edges at -35 and 45. BoundsOfScen keeps the result,
    // and PrepareCameraForZoneTransition takes its middle from there.
    Vector3 low = BoundsOfScen.center - BoundsOfScen.extents, high = BoundsOfScen.center + BoundsOfScen.extents;
    Ref<::CameraRig> rig = MyFunctionSkr->CameraRig();
    if (Ref<CameraBoundaries> limits = rig ? rig->object->Get<CameraBoundaries>() : nullptr) {
        limits->left = low.x;
        limits->right = high.x;
        limits->bottom = low.y;
        limits->top = high.y;
        limits->useLeft = limits->useRight = limits->useBottom = limits->useTop = true;
    }
    // After the centre the order is top, bottom, left, right, unlike the assignments above.
    if (BoundryControll::instance) BoundryControll::instance->SetBoundry(BoundsOfScen.center, high.y, low.y, low.x, high.x);
    MyShip_Manager::instance->MyShipSpamer->LayPaths();
}

// --- A jump to the next zone --------------------------------------------------------------------------------------------

void MyShipPage::EfektPrzejsciaDoNowejGalaktyki(int) {
    const Ref<MyEventManager>& events = MyEventManager::instance;
    if (AudioManager::instance) AudioManager::instance->WylaczMuzeZa(1);
    Dane_Miejsca_Manager::instance->SaveInt(SavedKeys::AttacksWon, 0);
    if (ManagerEventowyNaStatku::instance) ManagerEventowyNaStatku::instance->KtoryToAtak = 0;
    // At most one leap waits in the queue, so asking twice doesn't skip a zone.
    if (events && !events->CzyTegoRodzajuEventJestWQue(typeid(SkokDoNastLevelu))) events->AddEvent(std::make_shared<SkokDoNastLevelu>());
}

void MyShipPage::PrepareCameraForZoneTransition() {
    constexpr float Farther = 12, Glides = 0.8f;   // world units of half height; s
    constexpr int Around = 2;                      // cells
    // Comes first, because the middle of the ship is read from BoundsOfScen below.
    UpdateNumericBoundsOnCamera();
    CameraDrag& view = *MyShip_Manager::instance->KamDrag;
    // Has to come before the hold: when CameraDrag is enabled, its OnEnable clears the input lock
    // that HoldCameraAtWorldPosition sets.
    MyShip_Manager::instance->WylaczWlaczKameraDrag(true);
    const Ref<Object> camera = Camera::Main()->object;
    const Vector3 from = camera->Position(), middle = BoundsOfScen.center;
    view.HoldCameraAtWorldPosition(middle);
    // The hold has put the camera straight onto the middle. It goes back to where it was, so that
    // the tween can glide there; the lock stays and keeps CameraDrag::Update from pulling against
    // the tween.
    camera->SetPosition(from);
    // Measured afresh with 2 cells around, since BoundsOfScen has 30 and would make the ship look
    // far too small.
    const Vector2 ship = MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(Around).extents.XY();
    // A ship reaching 10 units to each side needs 10 / 0.5 = 20 at an aspect of 0.5. At an aspect
    // of 2 it needs only 5, so the 12 hold.
    const float half = std::max(Farther, ship.x / Camera::Main()->Aspect());   // on an upright phone it is as wide as the screen
    // How much farther back the camera must go for the half height to grow by that much: with a
    // field of view of 60 degrees, 12 / tan(30) is about 20.8, so from -30 it goes to about -50.8.
    const float depth = half / std::tan(Camera::Main()->fieldOfView / 2 * DegToRad);
    Tweens::Move(camera, {middle.x, middle.y, from.z - depth}, Glides);
    GameMenager::instance->KamPoz->SetPosition({middle.x, middle.y, GameMenager::instance->KamPoz->Position().z});
}

void MyShipPage::NaKoniecPrzejscaDoNowejGalaktyki() {
    MyShip_Manager& ship = *MyShip_Manager::instance;
    if (GameMenager::instance->PostProcessVolume2) GameMenager::instance->PostProcessVolume2->Off();
    // ShowTheDead waits for as long as the state is anything but None, so the end of a leap lets
    // it go on.
    ship.SetStanStatkuT(MyShip_Manager::StanStatku::None);
    ManagerEventowyNaStatku::instance->object->SetActive(true);
    WlaczRzeczyNiePotrzebneGdyPrzejscieDoNewLewel();
    ship.KamDrag->RestoreDefaultPlayerZoom();
    ship.BtnClickedMap();
}

// --- What is out of sight meanwhile -------------------------------------------------------------------------------------

// Who is switched off or on may enter or leave the list.
static void ShowAll(std::vector<Ref<Object>>& list, bool on) {
    std::erase_if(list, [](const Ref<Object>& one) { return !one; });
    for (const Ref<Object>& one : std::vector(list)) {
        // Asked again although the empty ones are gone: switching one object may have destroyed a
        // later one in the copy.
        if (one) one->SetActive(on);
    }
}

void MyShipPage::HideRzeczyPodczasBudowania() { ShowAll(MyFunctionSkr->RzeczyToHideKiedyWTrakcieBudowania, false); }
void MyShipPage::UnHideRzeczyPodczasBudowania() { ShowAll(MyFunctionSkr->RzeczyToHideKiedyWTrakcieBudowania, true); }
void MyShipPage::WylaczRzeczyNiePotrzebnePodczasPRzejscia() { ShowAll(MyFunctionSkr->RzeczyDoWylaczniaGdyEfektPrzejscia, false); }
void MyShipPage::WlaczRzeczyNiePotrzebneGdyPrzejscieDoNewLewel() { ShowAll(MyFunctionSkr->RzeczyDoWylaczniaGdyEfektPrzejscia, true); }

// --- Deaths aboard ------------------------------------------------------------------------------------------------------

void MyShipPage::PlayerIsDead() { StartRoutine(ReviveInTheCockpit()); }

Routine MyShipPage::ReviveInTheCockpit() {
    MyShip_Manager& ship = *MyShip_Manager::instance;
    co_await Seconds(1);
    while (!ship.ScenKontener->Active()) co_await NextFrame();   // the map or the build menu is open
    Vector3 place = ship.SO_ShipRooms->Kokpit->GetBounds().center;
    if (const Ref<FeedbackPlayer>& effect = GameMenager::instance->FeedbackNARevivePlayera) effect->PlayAt(place);
    if (ship.HangarSkr) ship.HangarSkr->MojStatek->OdradzajNaStatku(place);
}

void MyShipPage::PomocnikDeath(Ref<Object> obj, const std::string& Name) {
    // The count goes up on the left of the &&, so deaths outside an attack are counted too and
    // FinishObronaStatku finds them after a fire. With the limit of 1 that an alarm sets, the
    // first death in an attack already spares everyone else.
    if (++ZabiCiLudkowieWAtakuNaStatek >= IleLudkowMozeBycZabitychPodczasAtaku && ManagerEventowyNaStatku::ShipIsAttacked()) SpareCrew(true);   // no flame spares them
    List<std::string> dead = DataCr::instance->InstDataKlas->DeathZaloganci;
    // A name is kept once, however often its bearer falls, while the map below holds the latest
    // body. Without a body the name still counts among the dead.
    if (std::ranges::count(dead, Name) == 0) dead->push_back(Name);
    ZwlokiZabitychPomocnikow[Name] = obj;
    const Ref<ZwlokiAnim> corpse = obj ? obj->Get<ZwlokiAnim>() : nullptr;
    if (!corpse) return;
    if (MyShip_Manager::instance) obj->SetParent(MyShip_Manager::instance->ScenKontener);   // hidden with the floor on which it lies
    corpse->BindCrewRevive(Name);
}

void MyShipPage::SpareCrew(bool on) {
    if (!ZalogaManager::instance) return;
    // Reaches only those who are aboard at this moment; whoever joins later keeps his own setting.
    for (const Ref<ObslugaZachowania>& member : ZalogaManager::instance->Zespamowani) {
        if (Ref<DeathEffectManager> body = member ? member->object->Get<DeathEffectManager>() : nullptr) body->Niesmiertelny = on;
    }
}

// Every alarm starts afresh: one death allowed, none counted, and the crew vulnerable again after
// an earlier attack spared it.
void MyShipPage::AlarmBroncieStatku() {
    IleMozeBycRozwalpnychPkoji = IleLudkowMozeBycZabitychPodczasAtaku = 1;
    ZabiCiLudkowieWAtakuNaStatek = 0;
    SpareCrew(false);
}

void MyShipPage::FinishObronaStatku() {
    SpareCrew(false);
    // Reads the count and clears it in one go. If the attack ends and the fires go out afterwards,
    // the second call finds 0 and doesn't show the dead twice.
    if (std::exchange(ZabiCiLudkowieWAtakuNaStatek, 0) == 0) return;
    // Stays true until ShowTheDead has finished, whether or not the screen was opened.
    ShowsTheDeadSoon = true;
    StartRoutine(ShowTheDead());
}

void MyShipPage::FiresAreOut() {
    // During an attack this would clear the count and make a spared crew vulnerable again, so
    // there the end of the attack does it.
    if (!ManagerEventowyNaStatku::ShipIsAttacked()) FinishObronaStatku();   // who fell in them can be revived, too
}

// As soon as the captain has his legs back, or while he looks at the map: before he can leave without them.
Routine MyShipPage::ShowTheDead() {
    const auto busy = [] {
        const MyShip_Manager& ship = *MyShip_Manager::instance;
        if (ship.StanStatkuT() != MyShip_Manager::StanStatku::None) return true;
        // With the state at None, either is enough: the captain on his feet or the map in front.
        return !ship.CaptainWalks() && !InGameUILoader::IsInFront("UI_Space");
    };
    // Lets at least one frame pass before the first look, even if nothing is in the way.
    do co_await NextFrame();
    while (busy());
    const Ref<InGameUILoader>& screen = GameMenager::instance->UI_Team;
    // The screen opens only if at least one of the dead can be revived. The wait after it counts
    // real seconds, because game time may stand still by then.
    if (screen && std::ranges::any_of(DataCr::instance->InstDataKlas->DeathZaloganci, ZalogaManager::CanReviveCrew)) {
        screen->LoadUI();
        co_await RealSeconds(1);   // it is open then, and holds the time
    }
    ShowsTheDeadSoon = false;
}
