/*
 * Changes which rooms the ship has and upgrades the devices in them. Building a new room and
 * moving an old one share one placing state: BeginPlacing enters it, the buttons of MyShipSpamer
 * offer the places, and giving up or the delayed SterujLudkiemPoBudowaniu leaves it. Removal and
 * upgrades start from ZaznaczonyRoom and zaznaczonyRoomsUpgradeManager, outside that state.
 * Removal goes through a question, so its conditions are checked once before the window opens and
 * again when the answer arrives.
 */
#include <algorithm>
#include <cmath>

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/render/Camera.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/flow/GameMenager.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hud/buttons/HudButtons.h"
#include "game/interface/InGameUILoader.h"
#include "game/interiors/Room.h"
#include "game/items/store/MyResources.h"
#include "game/places/view/PlaceView.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/hub/IUpgradeable.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/hub/RoomsUpgradeManager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/look/ShipFraming.h"
#include "game/ship/stores/StoreManager.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/UI_OknoRoom.h"

// Everything that changes which rooms the ship has.

// --- The build menu

void MyShip_Manager::BtnClick_BudujUI() {
    // The menu opens only from SterujLudkiem, so a press while a room is being placed or the ship
    // is steered changes nothing.
    if (ObecnyStanInterfacuT != StanInterfacu::SterujLudkiem) return;
    WylaczZaznaczonyRoom();
    ScenKontener->SetActive(false);
    InGameUILoaderSkr->LoadUI();
}

// Undoes BtnClick_BudujUI, but always ends in SterujLudkiem. A caller that wants another state has
// to set it afterwards, as ProbujBudowac does through BeginPlacing.
void MyShip_Manager::WyjscieZBudujUI() {
    ScenKontener->SetActive(true);
    SetObecnyStanInterfacu(StanInterfacu::SterujLudkiem);
    InGameUILoaderSkr->UnloadUI();
}

// --- Placing and moving

// The player sees the whole ship and presses one of the plus buttons, or gives up.
void MyShip_Manager::BeginPlacing() {
    SetObecnyStanInterfacu(StanInterfacu::WtrakcieBudowania);
    WylaczWlaczKameraDrag(true);
    // The short wait lets the caller finish first: ProbujBudowac turns on the editor for the
    // chosen room only after BeginPlacing has returned.
    Tweens::Wait(0.05f, [this] { ShowWholeShip(); }).SetTarget(this);
    // A return to SterujLudkiem may still be pending from the room placed just before. Left alone,
    // it would end this new placing within two seconds.
    CancelCalls("SterujLudkiemPoBudowaniu");
}

// The whole ship with its marks, as large as the part of the screen allows that counters and buttons leave free.
void MyShip_Manager::ShowPlaces(const Camera& camera) {
    constexpr float Counters = 0.15f, Rim = 1.2f;   // of the height; times the mark: its edge and the frame around it
    // The top edge of the give-up button as a share of the screen height: at 216 of 1080 pixels it
    // is 0.2.
    const float buttons = RectTransform::Of(*Btn_NieBuduRezygnuj)->WorldRect().Max().y / static_cast<float>(Screen::height);
    Bounds shown;
    float half = 0;
    // The size of the marks depends on the height of the view, and that height on the marks, so
    // both are worked out in turns. The first pass starts from a view of no size, and each later
    // one uses the half height found before it.
    for (int i = 0; i < 4; ++i) {   // from farther away, marks for thumbs are larger beside the ship
        const float mark = Iko_Plus_PartStatek::Width({2 * half * Screen::Aspect(), 2 * half});
        MyShipSpamer->SpreadButtons(mark);
        shown = ShipFraming::Hull();
        for (const Ref<Object>& place : MyShipSpamer->Buttons()) shown.Include(Bounds(place->Position(), Vector3(mark, mark) * Rim));
        // The larger need wins. With buttons at 0.2, 0.65 of the height is free: extents of 6.5
        // upwards need a half height of 10, while 16 sideways at an aspect of 2 need only 8, so
        // half becomes 10.
        half = std::max(shown.extents.y / (1 - Counters - buttons), shown.extents.x / Screen::Aspect());
    }
    // Moves the view so that the ship sits in the middle of the free band, not of the screen. With
    // half at 10 and buttons at 0.2 the shift is 10 * (0.15 - 0.2) = -0.5: the view looks a little
    // lower and the ship appears higher, clear of the buttons.
    ShowFrom(camera, shown.center + Vector3(0, half * (Counters - buttons)), half);
}

// The order matters: a move still under way is cancelled first, and the menu is left before
// BeginPlacing, because WyjscieZBudujUI would otherwise put the state back to SterujLudkiem.
void MyShip_Manager::ProbujBudowac(const std::string& Name) {
    MyShipSpamer->AnulujPrzesuwanie();
    WyjscieZBudujUI();
    BeginPlacing();
    EdytorMyShipSkr->WlaczEdytorDoklejaniaDanegoPokoju(EdytorMyShipSkr->GetIndexFromName(Name));
    if (const Ref<HudButtons>& screen = HudButtons::instance) {
        // The room doesn't stand yet, so its prefab is searched for a gun. If there is one, the
        // title gets a second, smaller line.
        const bool hasGun = EdytorMyShipSkr->BazaPrefabowCzesciStatku->GetPrefab(Name)->GetBelow<ShipGuns::Dzialko>(true).Alive();
        screen->placing->SetText(Language::Text("_" + Name + "_Tytul") + (hasGun ? "\n<size=75%>" + Language::Text("Build/FromTheRoof") + "</size>" : ""));
        screen->placing->object->Parent()->SetActive(true);
    }
    constexpr float Shown = 6;   // s
    // It goes through instance and captures nothing, so the message can keep it as its condition
    // after this method has returned. It turns false as soon as placing ends or a place appears.
    const auto fitsNowhere = [] { return instance && instance->ObecnyStanInterfacuT == StanInterfacu::WtrakcieBudowania && instance->MyShipSpamer->Buttons().empty(); };
    if (fitsNowhere() && MagaerKomunikatow::instance) MagaerKomunikatow::instance->Tell({.text = [] { return Language::Text("FitsNowhere"); }, .seconds = Shown, .holds = fitsNowhere});
    Tweens::Wait(0.5f, [this] { SelectAPlace(); }).SetTarget(this);   // once the ship is in view
}

// For keys and gamepads: the one nearest to the middle.
void MyShip_Manager::SelectAPlace() {
    Ref<Camera> camera = Camera::Main();
    // The call from ProbujBudowac comes half a second late, and by then the player may have left
    // the placing state.
    if (!camera || ObecnyStanInterfacuT != StanInterfacu::WtrakcieBudowania) return;
    // A button that is gone counts as infinitely far, so it can win only when no live one is left.
    // The check after the search catches that case, and an empty list too.
    auto away = [middle = camera->object->Position().XY()](const Ref<Object>& one) { return one ? Distance(one->Position().XY(), middle) : Infinity; };
    const std::vector<Ref<Object>>& places = MyShipSpamer->Buttons();
    auto nearest = std::ranges::min_element(places, {}, away);
    if (nearest != places.end() && *nearest) (*nearest)->GetBelow<Button>()->Select();
}

// A window or the mouse may have taken it: then the next arrow brings it back.
void MyShip_Manager::SelectAPlaceAgain() {
    const InputPlayer* player = Controllers::Player(0);
    const Ref<EventSystem> events = EventSystem::Current();
    if (!player || !events || events->Selected() || EventSystem::First()) return;
    // Either axis is enough, in either direction: 0.2 and -0.7 give 0.7, which selects a place.
    if (std::max(std::fabs(player->Axis("UIHorizontal")), std::fabs(player->Axis("UIVertical"))) > 0.5f) SelectAPlace();
}

void MyShip_Manager::Btn_NieBudujRezygnuj() {
    MyShipSpamer->AnulujPrzesuwanie();
    SetObecnyStanInterfacu(StanInterfacu::SterujLudkiem);
    WylaczWlaczKameraDrag(false);
}

// Ends the placing with a look at the room: the give-up button goes at once, the control comes
// back two seconds later. Without a room only the camera move is skipped.
void MyShip_Manager::WylaczBtnRezygnujZBudowania(const Ref<Room>& room) {
    constexpr float Look = 2, Near = -30;   // s at the room, from so far
    if (room && KamDrag->ActiveAndEnabled()) {
        // The larger value is the nearer one, so the camera only ever comes closer here. At a
        // scale of 1 a target of -50 becomes -30, while -20 stays.
        KamDrag->targetZ = std::max(KamDrag->targetZ, Near * PlaceView::UprightScale());
        KamDrag->MoveCameraToWorldPosition(room->GetBounds().center, 0.35f);
    }
    if (Btn_NieBuduRezygnuj) Btn_NieBuduRezygnuj->SetActive(false);
    // Cancelled before it is set again, so one call is pending and its two seconds count from the
    // latest room.
    CancelCalls("SterujLudkiemPoBudowaniu");
    CallLater("SterujLudkiemPoBudowaniu", Look);
}

void MyShip_Manager::SterujLudkiemPoBudowaniu() {
    // Two seconds have passed since the call was set. If the build menu is open by now or the ship
    // is on its way to the next galaxy, the state is left as it is.
    if (BudowanieUI::instance || StanStatkuTemp == StanStatku::WLocieDoNastepnejGalaktyki) return;
    SetObecnyStanInterfacu(StanInterfacu::SterujLudkiem);
    WylaczWlaczKameraDrag(false);
}

void MyShip_Manager::BtnMoveOnClick() {
    Ref<Room> room = ZaznaczonyRoom;
    if (!room) return;
    // The move is started only if the first check allows it, and both refusals end in the same
    // message. The room's window closes after a successful start, so a refused move leaves it
    // open.
    if (!MyShipSpamer->CzyMoznaPrzesunacPokoj(room) || !MyShipSpamer->RozpocznijPrzesuwanie(room)) return BtnMoveCantMove();
    UI_OknoRoom::instance->WylaczOknoZUpgradami();
    BeginPlacing();
}

void MyShip_Manager::BtnMoveCantMove() {
    ZasobyNaStatku::PlayRefused();
    GameMenager::instance->WindowOneButtonOneText(Language::Text("PrzesunPokoj"), Language::Text("NieMoznaPrzesunacPokoju"), "Ok", nullptr);
}

// --- Removing

std::string MyShip_Manager::PobierzNazweZasobu(Zasoby::ItemType type) {
    // Without a purse, its resources or their library, the plain name of the type is used.
    const Ref<MojeZasoby>& purse = MojeZasoby::instance;
    Ref<Bibl_AllZasoby> library = purse && purse->myResources ? purse->myResources->biblAllZasoby : nullptr;
    return library ? library->GetItemName(type) : Zasoby::NameOf(type);
}

std::string MyShip_Manager::ZbudujOpisRozbiorki(const std::vector<ZasobyInfo>& odzysk) {
    std::string text = Language::Text("CzyNaPeewnoChceszUsunacTenPokoj") + "\n\n<size=80%><color=#ADD8E6>" + Language::Text("Odzysk") + " (" +
                       std::to_string(StoreManager::ProcentOdzyskuZaRozbiorke) + "%):</color>\n";
    for (const ZasobyInfo& one : odzysk) {
        // The same name picks the icon and serves as the key of the translation, so it has to
        // exist in both.
        std::string name = PobierzNazweZasobu(one.Type);
        text += "<sprite name=" + name + "> " + std::to_string(one.ilosc) + " " + Language::Text(name) + "\n";
    }
    if (odzysk.empty()) text += Language::Text("BrakOdzysku");
    return text + "\n<size=70%><color=#B8B8B8>" + Language::Text("UlepszeniaBezZwrotu") + "</color></size>";
}

void MyShip_Manager::BtnDestroyOnClick() {
    Ref<Room> room = ZaznaczonyRoom;
    if (_czyTrwaRozbieraniePokoju || !room) return;
    if (MyShipSpamer->CzyChronionaOstatniaKomoraHibernacyjna(room)) return BtnDestroyCantDestroy();
    std::vector<ZasobyInfo> salvage;
    // Worked out before the question and copied into the answer, so the player receives the
    // amounts the window showed. Without a StoreManager the list stays empty and the text says
    // that nothing is recovered.
    if (StoreManager::instance) salvage = StoreManager::instance->PobierzOdzyskZaPokoj(room);
    ZasobyNaStatku::PlayPaid();
    GameMenager::instance->Window2ButtonsInfo(
        Language::Text("UsunPokoj"), ZbudujOpisRozbiorki(salvage), Language::Text("Yes"), Language::Text("No"),
        [this, room, salvage] {
            Log::Message("BtnDestroyOnClick", this);
            DestroyRoom(room, salvage);
        },
        [this] { Log::Message("BtnDestroyOnClick - Nie", this); }, nullptr, true);
}

void MyShip_Manager::DestroyRoom(const Ref<Room>& room, const std::vector<ZasobyInfo>& salvage) {
    // Asked again because the ship may have changed while the window was open: a chamber that
    // wasn't the last one then may be now.
    if (room && MyShipSpamer->CzyChronionaOstatniaKomoraHibernacyjna(room)) return BtnDestroyCantDestroy();
    if (_czyTrwaRozbieraniePokoju || !room || room->NieMoznaUsuwacZeStatku) return;
    // The flag is cleared on leaving the method by any way, including the return after a refused
    // removal. If it stayed on, later presses of the button would be ignored.
    struct Running {
        bool& on;
        ~Running() { on = false; }
    } running{_czyTrwaRozbieraniePokoju = true};
    // Salvage is handed out only after the room has really been removed, so a refusal gives
    // nothing.
    if (!MyShipSpamer->UsunPokoj(room, false)) return;
    for (const ZasobyInfo& one : salvage) ZasobyNaStatku::instance->DodajZasobDoSkrzyni(one.Type, one.ilosc);
    if (!salvage.empty()) GameplayMilestones::Report(MilestoneKind::ModuleSalvaged, this);
    EdytorMyShipSkr->ZapiszToCoJestNaScenie();
    ZasobyNaStatku::PlayPaid();
    UI_OknoRoom::instance->WylaczOknoZUpgradami();
    WylaczZaznaczonyRoom();
}

void MyShip_Manager::BtnDestroyCantDestroy() {
    bool last = ZaznaczonyRoom && MyShipSpamer->CzyChronionaOstatniaKomoraHibernacyjna(ZaznaczonyRoom);
    std::string why = Language::Text(last ? "NieMoznaUsunacOstatniejKomoryHibernacyjnej" : "NieMoznaUsunacPokoju");
    // The sound, the closing of the window and the end of the selection wait until the player
    // presses Ok.
    GameMenager::instance->WindowOneButtonOneText(Language::Text("UsunPokoj"), why, "Ok", [this] {
        ZasobyNaStatku::PlayRefused();
        UI_OknoRoom::instance->WylaczOknoZUpgradami();
        WylaczZaznaczonyRoom();
    });
}

// --- Upgrades

void MyShip_Manager::BtnUpgradeClicked() {
    Ref<RoomsUpgradeManager> upgrades = zaznaczonyRoomsUpgradeManager;
    if (!upgrades || upgrades->UpgradableObjects.empty()) return;
    // One price covers the whole room: two devices with a price of 50 on the first cost 50
    // together. It is copied before the upgrades, so a price that changes with the level doesn't
    // alter what is taken below.
    DaneOUpgradzie price = upgrades->UpgradableObjects.front()->GetUpgradeData().at(0);
    if (!CzyMnieStacnNaUpgrade(upgrades)) {
        ZasobyNaStatku::PlayRefused();
        return GameMenager::instance->BrakujeKasu(price.CuurrencyType, price.Cena);
    }
    // Goes over a copy, so an upgrade that changes UpgradableObjects can't upset the loop.
    for (const Ref<IUpgradeable>& device : std::vector(upgrades->UpgradableObjects)) {
        device->OnUpgrade();
        GameplayMilestones::Report(MilestoneKind::PlayerDefense, this);
    }
    DataCr::instance->SaveBool(SavedKeys::GunsTaught, true);   // whoever does it needs no lesson any more
    ZasobyNaStatku::instance->PobierzZasoby(price.CuurrencyType, price.Cena);
    ZasobyNaStatku::PlayPaid();
    // Saved after both the upgrades and the payment, so that neither is written without the other.
    DataCr::instance->SaveZmienne(true);
    Log::Message("BtnUpgradeClicked", this);
    // Opened again with the new data. What the player can afford is asked anew, as the stock has
    // just shrunk.
    UI_OknoRoom::instance->WlaczOknoZUpgradami(upgrades->room, upgrades->UpgradableObjects, upgrades->object->Get<RoomInfo>()->NameRoom, CzyMnieStacnNaUpgrade(upgrades));
    if (OnLevelUpFeedback) OnLevelUpFeedback->Restart();
    Actions::SprawdzNaCoMnieStac.Raise();
}
