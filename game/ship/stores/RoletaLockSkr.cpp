/*
 * Moves a shutter by changing the drawn height of its picture, and decides when it stays open for
 * good. While enabled it follows three events of its shelf; the ship's rooms are checked shortly
 * after enabling, on NaZbudowanieStatku and before saving. All permanent opening ends in
 * isUnlocked, which brings the flag here, the shelf and the captain's limits into line. Once
 * Unlocked is set, OpenRoleta and CloseRoleta do nothing.
 */
#include "game/ship/stores/RoletaLockSkr.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/captain/carrying/ParametryPlayera.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(RoletaLockSkr, Unlocked, myExtrName, obiektZapisywalny, pulka, RoletaSpraite, rolls, UnlockFromShipRooms)

static constexpr float RollTime = 0.5f;   // s

void RoletaLockSkr::OnEnable() {
    pulka->RoletIsUnlockedEvent.Add(this, &RoletaLockSkr::isUnlocked);
    pulka->OpenRoletaEvent.Add(this, &RoletaLockSkr::OpenRoleta);
    pulka->CloseRoletaEvent.Add(this, &RoletaLockSkr::CloseRoleta);
    Actions::BeforeSaveZmienne.Add(this, &RoletaLockSkr::SaveDane);
    Actions::NaZbudowanieStatku.Add(this, &RoletaLockSkr::ScheduleRoomUnlockCheck);
    ScheduleRoomUnlockCheck();
}

void RoletaLockSkr::OnDisable() {
    if (pulka) {
        pulka->RoletIsUnlockedEvent.Remove(this, &RoletaLockSkr::isUnlocked);
        pulka->OpenRoletaEvent.Remove(this, &RoletaLockSkr::OpenRoleta);
        pulka->CloseRoletaEvent.Remove(this, &RoletaLockSkr::CloseRoleta);
    }
    Actions::BeforeSaveZmienne.Remove(this, &RoletaLockSkr::SaveDane);
    Actions::NaZbudowanieStatku.Remove(this, &RoletaLockSkr::ScheduleRoomUnlockCheck);
    CancelCalls();
    // Left set without a CloseSoon to clear it, this flag would keep OpenRoleta from rolling the
    // shutter up.
    _isClosingScheduled = false;
    _tween.Kill();
    // Before Start has measured the picture closedHeight is 0, and the height must stay untouched,
    // for Start still has to read it.
    if (RoletaSpraite && closedHeight > 0) SetRoletTo(Unlocked ? 0 : closedHeight, 0);
}

void RoletaLockSkr::Start() {
    if (!obiektZapisywalny) obiektZapisywalny = object->GetAbove<ObiektZapisywalny>();
    LoadDane();
    // The height in the template is the closed one. It has to be read before the next two calls,
    // which may set it to 0.
    closedHeight = RoletaSpraite->size.y;
    UnlockFromShipRooms();
    // Needed for a locked shutter, too: the shelf's RoletIsUnlocked is true by default and would
    // otherwise contradict Unlocked.
    isUnlocked(Unlocked);
}

// --- Up and down

void RoletaLockSkr::isUnlocked(bool flag) {
    Unlocked = pulka->RoletIsUnlocked = flag;
    // A false flag doesn't block the shelf; it leaves Zablokowany as it was.
    if (flag) {
        pulka->Zablokowany = false;
        if (Ref<ParametryPlayera> limits = Assets::Find<ParametryPlayera>("Captain/Carrying")) limits->Pozwol(pulka->CoPrzyjmujeNaPulke);
    }
    SetRoletTo(flag ? 0 : closedHeight, 0);
}

void RoletaLockSkr::SetRoletTo(float height, float seconds) {
    _tween.Kill();
    SpriteRenderer& picture = *RoletaSpraite;
    if (seconds <= 0) {
        picture.size.y = height;
        return;
    }
    if (rolls) rolls->PlayInPoz(object->Position(), 2, 0.6f);
    // Starts from the height drawn now, so a shutter that turns round half way doesn't jump.
    _tween = Tweens::To(RoletaSpraite, picture.size.y, height, seconds);
}

void RoletaLockSkr::OpenRoleta(bool PoChwiliZamknij) {
    if (Unlocked) return;
    if (!_isClosingScheduled) SetRoletTo(0, RollTime);
    // Another call within the second neither starts the roll again nor puts off the closing.
    if (!PoChwiliZamknij || _isClosingScheduled) return;
    _isClosingScheduled = true;
    StartRoutine(CloseSoon());
}

Routine RoletaLockSkr::CloseSoon() {
    co_await Seconds(1);
    // CloseRoleta looks at Unlocked again, so a shutter that was opened for good during the wait
    // stays up.
    CloseRoleta();
    _isClosingScheduled = false;
}

void RoletaLockSkr::CloseRoleta() {
    if (!Unlocked) SetRoletTo(closedHeight, RollTime);
}

// --- Open for good

void RoletaLockSkr::ScheduleRoomUnlockCheck() {
    // Several requests in a short time end in one check.
    if (!CallPending("UnlockFromShipRooms")) CallLater("UnlockFromShipRooms", 0.01f);
}

void RoletaLockSkr::UnlockFromShipRooms() {
    using Room = ShipRooms::RodzajCzesciStatku;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (Unlocked || !pulka->MagazynNaStatku || !ship || !ship->SO_ShipRooms) return;
    Room needs = Room::None;
    // Just these three storages are tied to a room; for other types the shutter opens only through
    // the saved game, the template or the shelf's event.
    switch (pulka->CoPrzyjmujeNaPulke) {
        case Zasoby::Mieso: needs = Room::Kuchnia; break;
        case Zasoby::Potato: needs = Room::BoilRoom; break;
        case Zasoby::Uranium: needs = Room::ProdGadzetow; break;
        default: return;
    }
    // Uranium has two rooms that open it: Bateria is enough without ProdGadzetow.
    const bool burnt = pulka->CoPrzyjmujeNaPulke == Zasoby::Uranium && ship->SO_ShipRooms->CzyMamTakaCzesc(Room::Bateria);
    if (burnt || ship->SO_ShipRooms->CzyMamTakaCzesc(needs)) isUnlocked(true);
}

// --- The saved game

std::string RoletaLockSkr::Key() const { return obiektZapisywalny->Name() + "RUnlo" + myExtrName; }

void RoletaLockSkr::LoadDane() {
    if (obiektZapisywalny && Dane_Miejsca_Manager::instance) Unlocked = Unlocked || Dane_Miejsca_Manager::instance->LoadBool(Key());
}

void RoletaLockSkr::SaveDane() {
    // The check put off by ScheduleRoomUnlockCheck may still be waiting, so the rooms are asked
    // once more before the flag is written.
    UnlockFromShipRooms();
    if (obiektZapisywalny && Dane_Miejsca_Manager::instance) Dane_Miejsca_Manager::instance->SaveBool(Key(), Unlocked);
}

void RoletaLockSkr::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }

void RoletaLockSkr::UsunZmienneTegoObiektu() {
    if (obiektZapisywalny && Dane_Miejsca_Manager::instance) Dane_Miejsca_Manager::instance->UsunDaneZBool(Key());
}
