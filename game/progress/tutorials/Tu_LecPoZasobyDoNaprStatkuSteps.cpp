#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <utility>

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/combat/waves/WaveSpamer.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/PointerManager.h"
#include "game/interaction/Boards.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/doors/FloorHatch.h"
#include "game/interiors/Room.h"
#include "game/items/loot/SpamujWeaponsInGame.h"
#include "game/items/store/MyResources.h"
#include "game/progress/AnalyticsManager.h"
#include "game/progress/tutorials/Tu_LecPoZasobyDoNaprStatku.h"
#include "game/progress/tutorials/TutorialHelp.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/look/MyShip_Lights.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/machines/MaszynaPrzetwarzajaca.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "game/ship/windows/Bud_Window.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/sound/AudioManager.h"

using Hub = MyShip_Manager;
using Kind = ShipRooms::RodzajCzesciStatku;

static const Ref<Object>& Captain() { return MyFunction::Shared()->Player; }
static const ShipRooms& Rooms() { return *Hub::instance->SO_ShipRooms; }
static bool IsGone(const Ref<Object>& one) { return !one || !one->Active(); }

static void Music(const std::string& tune, float fade) {
    if (AudioManager::instance) AudioManager::instance->LoadMusic(tune, fade);
}

void Tu_LecPoZasobyDoNaprStatku::PointAt(const Ref<Object>& target, bool enemy) {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (!target || !pointers || pointers->IsThisTargetOnTheList(target)) return;
    if (enemy) pointers->AddPointer(target, pointers->EnemyArrow, true, true, false, 0.01f, false, false);   // in sight it would lie over his face
    else pointers->AddPointer(target, pointers->RegularArrow, true, true, true, 0.06f, false, false);
    pointedAt.push_back(target);
}

void Tu_LecPoZasobyDoNaprStatku::ForgetPointers() {
    for (const Ref<Object>& target : std::exchange(pointedAt, {})) {
        if (target && PointerManager::instance) PointerManager::instance->RemovePointer(target);
    }
    if (hand) Destroy(std::exchange(hand, nullptr));
}

static bool LeadsOut(Object& door) {
    constexpr float Beside = 1.5f;   // world units
    const Vector2 at = door.Position().XY() + Vector2(0, 1);
    return !Rooms().RoomAt(at - Vector2(Beside, 0)) || !Rooms().RoomAt(at + Vector2(Beside, 0));
}

// All doors aboard stand open, or mind themselves again. A hatch opens only for who comes through: others would fall. Where the
// row of pods was torn off the door stays shut, or he would be shot out there.
static void LetThemIn(bool on) {
    for (const Ref<Doors>& door : FindAll<Doors>()) {
        if (door->object->GetBelow<FloorHatch>()) continue;
        on && !LeadsOut(*door->object) ? door->SetOpen() : door->SetClose();
        if (door->AutoOpenTriger) door->AutoOpenTriger->SetActive(!on);   // opens it anew for who stands there
    }
}

Routine Tu_LecPoZasobyDoNaprStatku::OdpalajKolejno() {
    constexpr float Film = 11;   // s until the captain's pod opens
    co_await Seconds(0.1f);
    Vector3 lander = Hangar::instance->MojStatek->object->Position();
    lander.y -= 0.7f;   // weapons hang where whoever runs along the deck takes them
    Ref<Object> weapon = Pools::Get("P").Take(GameMenager::instance->WeaponPickUpIntro, lander + Vector3(-22, 0));
    if (const Ref<SpamujWeaponsInGame>& weapons = SpamujWeaponsInGame::instance) {
        weapons->SpamujBronNaPozycji(lander + Vector3(-18, 0), 1, 150);
        weapons->SpamujBronNaPozycji(lander + Vector3(6, 0), 3, -6);
    }
    ZasobyNaStatku::instance->ResWSkrzyni->SetItems(Zasoby::Ruda, 35);   // for the holes
    co_await Seconds(Film);

    CaptainsPod()->WyjimijToCoPrzetwarzal();
    if (StatekPaliwo::instance) {
        StatekPaliwo::instance->DodajEnergie(2);   // one more makes it full
        StatekPaliwo::instance->UpdateIleCzegoPotrzbujeEvent();
    }
    awakeningCloseup = missionsManagerSkr->StartRoutine(ShowAwakeningCloseup(CaptainsPod(), 0.15f));
    while (CaptainsPod()->WJakimStanie() == KomoraHibernacyjna::Stan::AnimWychodzi) co_await NextFrame();
    ShowScreen(true);
    Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
    Captain()->Get<PlayerStateMenager>()->MogeSpawac = false;
    Hub::instance->SO_ShipRooms->WybranyZalogantDoAtaku = Captain();   // they look for him
    LetThemIn(true);

    co_await LearnToMove();
    co_await Fight(weapon);
    co_await CleanUp();
    co_await Repair();
    co_await WakeTheOther();
    Say("Tut5");
    co_await Build(Kind::BoilRoom);
    AnalyticsManager::OnboardingStep("fuel_module_built", 4);
    Say("Tut5/Greenhouse");
    co_await Build(Kind::PotatoGreenhouse);
    AnalyticsManager::OnboardingStep("greenhouse_built", 5);
    co_await FillTheLander();
    co_await BoardTheLander();
}

// --- On his feet --------------------------------------------------------------------------------------------------------

static bool Steers() { return (GameMenager::instance->isTouching->Value && !SettingsDialogController::IsOpen) || Captain()->Get<UfoControll>()->Push() != Vector2(); }

Routine Tu_LecPoZasobyDoNaprStatku::LearnToMove() {
    const float start = Captain()->Position().x;
    const auto moves = [&] { return Steers() || std::abs(Captain()->Position().x - start) > 0.5f; };   // or a shot has thrown him
    Say("Tut1");
    showsControls = missionsManagerSkr->StartRoutine(ShowControls());
    co_await Seconds(1.5f);
    SayNothing();   // nobody comes in behind it
    while (!moves()) co_await NextFrame();
    co_await Seconds(0.5f);
}

// Until he has steered, and long enough to be read.
Routine Tu_LecPoZasobyDoNaprStatku::ShowControls() {
    const Ref<Object> hint = GameMenager::instance->HowToMoveKontrols;
    if (!hint) co_return;
    hint->SetActive(true);
    constexpr float Read = 5;   // s
    bool steered = false;
    for (const double began = Time::NowExact(); !steered || Time::NowExact() < began + Read; steered |= Steers()) co_await NextFrame();
    hint->SetActive(false);
}

std::ptrdiff_t Tu_LecPoZasobyDoNaprStatku::Beaten() const { return std::ranges::count_if(ZespKosmici, IsGone); }

bool Tu_LecPoZasobyDoNaprStatku::CzyWszyscyWrogowieSaZaibicie() const {
    constexpr float OutOfTheWorld = -4000;
    bool all = true;
    for (const Ref<Object>& pirate : ZespKosmici) {
        if (IsGone(pirate)) continue;
        if (pirate->Position().y < OutOfTheWorld) pirate->SetActive(false);
        else all = false;
    }
    return all;
}

// Outside, where rooms were torn off, nobody would look for him. He gets on more slowly the farther he is, and drifts back once he
// lets go.
Routine Tu_LecPoZasobyDoNaprStatku::HoldHimAtTheShip() {
    constexpr float Far = 10, Back = 6, Pull = 0.6f;   // world units from where he left it; per second; 1/s
    Vector2 aboard = Captain()->Position().XY();
    float reach = Far;
    while (isMissionActive && Captain() && ListaKomorRoomHiber.size() > 1) {
        const Vector2 here = Captain()->Get<Body>()->Position(), out = here - aboard;
        if (Rooms().IsAboard(here)) {
            aboard = here;
            reach = Far;
        } else if (Captain()->Get<UfoControll>()->Push() == Vector2()) {
            reach = std::max(0.0f, reach - Back * Time::Delta());
        }
        const float beyond = out.Length() - reach;
        if (beyond > 0) Captain()->Get<Body>()->SetPosition(here - out.Normalized() * (beyond * std::min(1.0f, Pull * Time::Delta())));
        co_await NextFrame();
    }
}

// The pistol is left to him.
static void EmptyHisGuns() {
    if (const Ref<SpamujWeaponsInGame>& weapons = SpamujWeaponsInGame::instance) weapons->UsunAmmoWLepszuchBroniach();
    Captain()->Get<PlayerWeapon>()->NextWeapon();
}

static Routine ComeToHim(Ref<Object> weapon) {
    constexpr float Speed = 25, Near = 0.5f;   // world units/s, world units
    while (!IsGone(weapon) && Distance(weapon->Position(), Captain()->Position()) > Near) {
        const Vector3 way = Captain()->Position() - weapon->Position();
        weapon->SetPosition(weapon->Position() + way * std::min(1.0f, Speed * Time::Delta() / way.Length()));
        co_await NextFrame();
    }
    if (!IsGone(weapon)) weapon->Get<PickUp_Weapon>()->Collect(Captain());
}

// Large over his head, then it sinks into his hands.
static Routine ShowNewWeapon() {
    constexpr float Above = 3.9f, Hands = 0.3f, Grows = 0.4f, Seen = 1.8f, Sinks = 0.35f;   // world units, s
    const Ref<Object> shown = Copy(Templates::Find("Opening/NewWeapon"), Captain()->Position() + Vector3(0, Above));
    shown->SetLocalScale(0.2f);
    Tweens::Scale(shown, 1, Grows).SetEase(Ease::OutBack);
    Tweens::Scale(shown, 0.2f, Sinks).SetDelay(Seen).SetEase(Ease::InQuad);
    for (float time = 0; time < Seen + Sinks; time += Time::Delta()) {
        shown->SetPosition(Captain()->Position() + Vector3(0, Lerp(Above, Hands, Clamp01((time - Seen) / Sinks))));
        co_await NextFrame();
    }
    Destroy(shown);
}

// How he shoots depends on what he plays with, and he may change that; whoever has beaten one knows.
std::string Tu_LecPoZasobyDoNaprStatku::FightWords(bool armed) const {
    const Ref<Object>& hint = GameMenager::instance->HowToMoveKontrols;
    const bool shown = hint && hint->Active();   // how he shoots
    if (CzyWszyscyWrogowieSaZaibicie()) return armed ? "" : "Tut2/Weapon";
    if (armed) return shown || Beaten() > 0 ? "Tut2/Left" : ForControls("Tut2") + "/Armed";
    return shown ? "Tut2/Shown" : ForControls("Tut2");
}

Routine Tu_LecPoZasobyDoNaprStatku::TellInTheFight(Ref<Object> weapon) {
    MagaerKomunikatow& banner = *MagaerKomunikatow::instance;
    for (std::string told, toldTerm;; co_await Seconds(0.1f)) {
        const std::string term = FightWords(IsGone(weapon)), now = term.empty() ? "" : Format(Language::Text(term), {std::ssize(ZespKosmici) - Beaten()});
        if (!toldTerm.empty() && term != toldTerm) banner.Schowaj();   // a count goes on where it stands
        if (!now.empty() && now != told) banner.WyswietlKomunikat(now);
        told = now;
        toldTerm = term;
    }
}

// Nobody can hurt him, and his gun is strong. It is over when the four pirates are gone.
Routine Tu_LecPoZasobyDoNaprStatku::Fight(Ref<Object> weapon) {
    PointAt(weapon);
    missionsManagerSkr->StartRoutine(HoldHimAtTheShip());
    tellsInTheFight = missionsManagerSkr->StartRoutine(TellInTheFight(weapon));
    for (; !IsGone(weapon); co_await Seconds(0.1f)) {
        if (!Rooms().IsAboard(Captain()->Position().XY())) co_await ComeToHim(weapon);
    }
    ForgetPointers();
    missionsManagerSkr->StartRoutine(ShowNewWeapon());
    Log::Message("MuzykaWalka");
    Music(GameMenager::instance->MuzykaWalka, 0);
    for (const Ref<Object>& pirate : ZespKosmici) {
        if (!IsGone(pirate)) PointAt(pirate, true);
    }
    WaveSpamer& waves = *WaveSpamer::instance;
    waves.SpamScigajacaFaleForIntro(1000, 10);
    co_await Seconds(1);
    waves.SpamScigajacaFaleForIntro(500, 50);
    co_await TearOffHisChamber();

    while (!CzyWszyscyWrogowieSaZaibicie()) co_await Seconds(0.5f);
    tellsInTheFight.Stop();
    SayNow("Tut2/Won");
    waves.SendAway();
    ForgetPointers();
    AnalyticsManager::OnboardingStep("first_pirates_defeated", 1);
    if (const Ref<PlayerVoiceManager>& voice = PlayerVoiceManager::instance) voice->PlayZOpoznieniem(voice->pochwalaPoWalceList, 0.5f);
    constexpr float TheyFlee = 2.8f;   // s
    co_await Seconds(TheyFlee);
    LetThemIn(false);
    SayNothing();
}

// It shakes and glows before it goes, and nothing closes the torn side until all is mended: whoever was in there gets back in.
Routine Tu_LecPoZasobyDoNaprStatku::TearOffHisChamber() {
    constexpr int Blasts = 8;
    constexpr float Warned = 3.4f;   // s
    RoomInfo& goes = *ListaKomorRoomHiber.at(1);
    goes.WlaczAlarm();
    for (int i = 0; i < Blasts; ++i) {
        co_await Seconds(Warned / Blasts);
        goes.EfektPrzedSxplozj();
    }
    goes.RozwalPokojBezSprawdzaniaCzyMozna();
    ListaKomorRoomHiber.pop_back();
    Room& otherPod = *ListaKomorRoomHiber.front()->RoomSkr;
    const Ref<ConnectionPoint>& torn = otherPod.ConnectionPoints.front();
    if (torn->Door) Destroy(std::exchange(torn->Door, nullptr)->object);
    otherPod.WylaczSciane(torn);
    ZespKoniecStatkuDoIntro->FindChild("Way in")->SetActive(true);
}

// --- The ship is mended -------------------------------------------------------------------------------------------------

void Tu_LecPoZasobyDoNaprStatku::DropJunk() {
    const Bounds stores = Rooms().GetByRodzaj(Kind::Magazyn)->Get<Room>()->GetBounds();
    for (float side : {-3.5f, 0.5f, 4.0f}) {
        Ref<Object> junk = Copy(Rooms().SmiecPrefab, stores.center + Vector3(side, 0));
        junk->SetParent(Hub::instance->ScenKontener);
        junk->Get<Body>()->AddImpulse({0, static_cast<float>(Random::Range(0, 2))});
        SmieciZesp.push_back(junk);
        PointAt(junk);
    }
}

// From now on he picks things up, and would wonder how to get at these.
void Tu_LecPoZasobyDoNaprStatku::SendWreckageAway() {
    constexpr float Fast = 9;   // world units/s
    for (const Ref<Object>& piece : wreckage) {
        if (piece) piece->Get<Body>()->SetVelocity({-Fast, piece->Get<Body>()->Velocity().y});
    }
}

Routine Tu_LecPoZasobyDoNaprStatku::CleanUp() {
    PlayerStateMenager& captain = *Captain()->Get<PlayerStateMenager>();
    captain.MogeZbieracSmieci = captain.MogeSpawac = true;
    if (AudioManager::instance) AudioManager::instance->WylaczMuzeZa(1.5f);
    SayNow("Tut3");
    SendWreckageAway();
    DropJunk();
    // What fell out of the ship counts as collected.
    auto collected = [](const Ref<Object>& junk) { return IsGone(junk) || !Rooms().RoomAt(junk->Position().XY()); };
    while (!std::ranges::all_of(SmieciZesp, collected)) {
        Log::Message("Czekam na smieci");
        co_await Seconds(0.5f);
    }
    for (const Ref<Object>& junk : SmieciZesp) {
        if (!IsGone(junk)) Destroy(junk);
    }
    ForgetPointers();
    MagaerKomunikatow::instance->Schowaj();
}

Routine Tu_LecPoZasobyDoNaprStatku::Repair() {
    const Ref<PlayerVoiceManager>& voice = PlayerVoiceManager::instance;
    Room& otherPod = *ListaKomorRoomHiber.front()->RoomSkr;
    otherPod.SpamDorrr(otherPod.ConnectionPoints.front());   // where the captain's room was
    ZespKoniecStatkuDoIntro->FindChild("Way in")->SetActive(false);
    if (!_roomDestrManager->RepairPoints().empty()) {   // else he has seen to them before he picked anything up
        if (voice) voice->Play(voice->shipHasHolesList);
        Say(_roomDestrManager->RepairPoints().size() > 1 ? "Remarks/Holes" : "Remarks/Hole");
    }
    constexpr float WholeRoom = 6;   // world units: he doesn't know yet that he has to fly up to a hole
    for (const Ref<ForFix>& hole : _roomDestrManager->RepairPoints()) {
        const Ref<OnEnableAddToObiektyInteractable> reach = hole->object->Get<OnEnableAddToObiektyInteractable>();
        reach->Dystans = reach->DystansPrzyciagania = WholeRoom;
        PointAt(hole->object);
    }
    while (!_roomDestrManager->RepairPoints().empty()) co_await Seconds(0.05f);
    ForgetPointers();
    MagaerKomunikatow::instance->Schowaj();
    AnalyticsManager::OnboardingStep("ship_repaired", 2);
    Music(GameMenager::instance->MuzykaStatek, 2);
    if (voice) voice->Play(voice->noMoreHolesList);
    const Ref<Room_DestrManager>& walls = ListaKomorRoomHiber.front()->roomDestrManager;
    walls->AktualizajciaForFix();
    for (const Ref<ForFix>& hole : walls->RepairPoints()) hole->Naprawiony();
    MyShip_Lights::instance->PrzelaczSwiatlo(MyShip_Lights::Rodzaj::Normalne);
    if (ZespKoniecStatkuDoIntro) Destroy(std::exchange(ZespKoniecStatkuDoIntro, nullptr));
    for (const Ref<Object>& piece : std::exchange(wreckage, {})) {
        if (piece) Destroy(piece);
    }
    Hub::instance->MyShipSpamer->SpamujExitRoom();
    MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text("ShipWhole"), 0);
    co_await Seconds(1.5f);   // he looks at it; the next arrow need not wait for its words
}

Routine Tu_LecPoZasobyDoNaprStatku::WakeTheOther() {
    const Ref<KomoraHibernacyjna>& pod = ListaKomor.front();
    Say("Tut4");   // once he has read that
    pod->SetGotowaDoODbioru();
    PointAt(pod->InputPulki->object);
    while (!pod->BedzieSieOtwierac) co_await Seconds(0.1f);
    ForgetPointers();
    MagaerKomunikatow::instance->Schowaj();   // he has done it
    co_await MeetTheOther(pod);
}

// The view stays with them, unless he walks on.
Routine Tu_LecPoZasobyDoNaprStatku::MeetTheOther(Ref<KomoraHibernacyjna> pod) {
    constexpr float Greeting = 2, Turn = 0.5f, Near = 6;   // s, s, world units
    constexpr float Speaks = 3.1f, Half = 1.3f;   // world units to the left of the pod for what is said there; of the captain
    const float right = Clamp(Captain()->Position().x - pod->object->Position().x, 2.6f, 4.5f) + Half;
    const Ref<CameraRig> camera = MyFunction::Shared()->CameraRig();
    camera->RemoveTarget(Captain(), Turn);
    camera->AddTarget(pod->object, 1, 1, Turn, {(right - Speaks) / 2, 2});
    awakeningCloseup = missionsManagerSkr->StartRoutine(ShowAwakeningCloseup(pod, Greeting, Speaks + right));
    for (double wakes = Time::NowExact(); Time::NowExact() < wakes + Greeting && Distance(Captain()->Position(), pod->object->Position()) < Near; co_await NextFrame()) {
        if (pod->WJakimStanie() == KomoraHibernacyjna::Stan::AnimWychodzi) wakes = Time::NowExact();
        else pod->LetHimBeSeen();
    }
    awakeningCloseup.Stop();
    RestoreAwakeningZoom(Turn);
    camera->RemoveTarget(pod->object, Turn);
    camera->AddTarget(Captain(), 1, 1, Turn);
    while (pod->WJakimStanie() == KomoraHibernacyjna::Stan::AnimWychodzi) co_await NextFrame();
}

// --- It grows -----------------------------------------------------------------------------------------------------------

// The board leads to the menu, where only this room can be had, and costs nothing.
Routine Tu_LecPoZasobyDoNaprStatku::Build(Kind room) {
    Hub& ship = *Hub::instance;
    ZasobyNaStatku::instance->ResWSkrzyni->SetItems(Zasoby::Ruda, 0);
    ZasobyNaStatku::instance->UpdateZasobText(Zasoby::Ruda);
    Actions::SprawdzNaCoMnieStac.Raise();
    UnlockBoard(ship.BudowaObjButton);
    PointAt(ship.BudowaObjButton);
    constexpr float BesideItToo = 4;   // world units: whom the arrow leads there means it
    const Ref<OnEnableAddToObiektyInteractable> board = ship.BudowaObjButton->Get<OnEnableAddToObiektyInteractable>();
    const float usual = std::exchange(board->Dystans, BesideItToo);
    ship.BudowaObjButton->Get<LoadScenOnInput>()->Reads(1);   // he may still stand below it
    bool placing = false;
    Ref<BudowanieUI> led;   // the menu in which he was shown the card
    while (!Rooms().CzyMamTakaCzesc(room)) {
        const Ref<BudowanieUI> menu = BudowanieUI::instance;
        if (menu && led != menu) {
            menu->BtnExitObj->SetActive(false);
            while (menu && menu->ZespamowaneRodzaje.Empty()) co_await NextFrame();   // no other card may be seen open
            if (!menu || BudowanieUI::instance != menu) continue;   // he has closed it
            led = menu;
            if (room == Kind::PotatoGreenhouse) EmptyHisGuns();   // nobody misses them here
            hand = menu->LeadTo(room, GameMenager::instance->RekaTutorial);
        }
        bool now = ship.ObecnyStanInterfacu() == Hub::StanInterfacu::WtrakcieBudowania;
        if (now && !placing) {
            if (ship.Btn_NieBuduRezygnuj) ship.Btn_NieBuduRezygnuj->SetActive(false);
            ForgetPointers();   // he has found the board
            SayNow("Tut6");
        }
        placing = now;
        co_await NextFrame();
    }
    board->Dystans = usual;
    ForgetPointers();
    MagaerKomunikatow::instance->Schowaj();
    co_await Seconds(2.5f);   // he looks at it
}

// --- Fuel ---------------------------------------------------------------------------------------------------------------

static bool IsTankFull() { return StatekPaliwo::instance && StatekPaliwo::instance->CzyZatankowany(); }
static int Carried(Zasoby::ItemType type) { return Captain() ? Captain()->Get<ToCoNiose>()->IleMamZasobu(type) : 0; }
static bool IsTaking() { return Captain() && Captain()->Get<ToCoNiose>()->ZasobyWLocie > 0; }   // a can on its way to him lies nowhere

// What is to be done next, and where, until the tank is full.
struct Errand {
    const char* told;
    Ref<Object> place;
};
static Errand NextForFuel(const IMaszyna& greenhouse, const IMaszyna& boiler) {
    if (Carried(Zasoby::Fuel) > 0) return {"Tut10", StatekPaliwo::instance->InputPulki->object};
    if (boiler.OutputShel()->CzyMamTowar()) return {"Tut9", boiler.OutputShel()->object};
    if (const Ref<Object> stored = StatekPaliwo::WhereItWaits(Zasoby::Fuel)) return {"Tut9", stored};
    const Ref<MaszynaPrzetwarzajaca> device = boiler.InpuShelf()->object->GetAbove<MaszynaPrzetwarzajaca>();
    const MaszynaPrzetwarzajaca::Stan works = device->WJakimStanie();
    const bool hasAll = !boiler.InpuShelf()->MaMiejsce();   // with what flies there; it begins within a second
    if (hasAll || works == MaszynaPrzetwarzajaca::Stan::PobieramToCoWeWsadzie || works == MaszynaPrzetwarzajaca::Stan::Przetwarzam) return {"FuelIsMade", boiler.OutputShel()->object};
    const Ref<Pulki> potatoes = greenhouse.OutputShel();
    const int carried = Carried(Zasoby::Potato), missing = device->IlePotrzebujeT() - boiler.InpuShelf()->PrzedmiotyKtoreDoMnieLeca;
    const bool hasEnough = carried >= missing || (carried > 0 && !potatoes->CzyMamTowar());
    return hasEnough ? Errand{"Tut8/Boiler", device->object} : Errand{"Tut8", potatoes->object};
}

// While this lives, potatoes and fuel are left to the captain: the crew doesn't fetch them, and the pot, which lies on the way
// to the boiler, takes no potatoes.
class LeftToTheCaptain {
public:
    LeftToTheCaptain(const IMaszyna& greenhouse, const IMaszyna& boiler) {
        for (const Ref<OnEnablAddMagazineShelf>& tray : MyFunction::Shared()->ObiektyMagazynShelfs) {
            if (tray && (tray->PulkaSkrypt == greenhouse.OutputShel() || tray->PulkaSkrypt == boiler.OutputShel())) trays.push_back(tray);
        }
        for (const Ref<IShelf>& shelf : Hub::instance->Asortyment_Statku->PolkiDoUzupelniania) {
            if (shelf && shelf != boiler.InpuShelf() && shelf->CzyMogePrzyjacZasob(Zasoby::Potato)) shut.push_back(shelf->GetTransform()->Get<Pulki>());
        }
        Set(true);
    }
    ~LeftToTheCaptain() { Set(false); }
    LeftToTheCaptain(const LeftToTheCaptain&) = delete;

private:
    void Set(bool on) {
        for (const Ref<OnEnablAddMagazineShelf>& tray : trays) {
            if (tray) tray->OnlyForTheCaptain = on;
        }
        for (const Ref<Pulki>& shelf : shut) {
            if (shelf) shelf->Zablokowany = on;
        }
    }

    std::vector<Ref<OnEnablAddMagazineShelf>> trays;
    std::vector<Ref<Pulki>> shut;
};

Routine Tu_LecPoZasobyDoNaprStatku::FillTheLander() {
    const Hub& ship = *Hub::instance;
    const AsortymentStatkuSO& machines = *ship.Asortyment_Statku;
    const Ref<IMaszyna> greenhouse = machines.GreenHousePotetoList.at(0), boiler = machines.BoilRoomListPolki.at(0);
    const Ref<Pulki> potatoes = greenhouse->OutputShel(), tank = StatekPaliwo::instance->InputPulki;
    const LeftToTheCaptain lesson(*greenhouse, *boiler);
    UnlockShelf(Zasoby::Potato);
    if (int missing = 3 - potatoes->IleMamTowaru(); missing > 0) potatoes->ZaladujTowarNaPulke(missing);   // nobody waits for the first ones
    Say("Tut7");
    PointAt(potatoes->object);
    constexpr float BothFit = 14, Pull = 0.7f, Turn = 0.5f;   // world units on an upright screen; of his own; s
    const Ref<CameraRig> camera = MyFunction::Shared()->CameraRig();
    const bool near = std::abs(potatoes->object->Position().x - Captain()->Position().x) < BothFit;
    if (near) camera->AddTarget(potatoes->object, Pull, 0, Turn);   // else he may see only the sprouts beside them
    constexpr float Read = 3;   // s, unless he has some before
    for (const double said = Time::NowExact(); Time::NowExact() < said + Read && Carried(Zasoby::Potato) == 0;) co_await NextFrame();
    Errand shown{"Tut7", potatoes->object};
    bool hadFuel = false;
    for (; !IsTankFull(); co_await Seconds(0.1f)) {
        if (IsTaking() || tank->PrzedmiotyKtoreDoMnieLeca > 0 || tank->CzyMamTowar()) continue;
        const Errand next = NextForFuel(*greenhouse, *boiler);
        if (next.place != shown.place) {
            ForgetPointers();
            PointAt(next.place);
            camera->RemoveTarget(potatoes->object, Turn);
        }
        if (std::string_view(next.told) != shown.told) SayNow(next.told);
        shown = next;
        if (hadFuel || Carried(Zasoby::Fuel) == 0) continue;
        hadFuel = true;
        EmptyHisGuns();   // more lay about
    }
    ForgetPointers();
    AnalyticsManager::OnboardingStep("ship_refueled", 6);
}

Routine Tu_LecPoZasobyDoNaprStatku::BoardTheLander() {
    SayNow("Tut11");
    const Ref<Statek>& lander = Hangar::instance->MojStatek;
    PointAt(lander->BtnEnter);
    constexpr float Again = 2.5f;   // s
    double shown = -Again;
    while (true) {   // until he boards
        Hub::instance->BudowaObjButton->Get<LoadScenOnInput>()->NotNow();
        if (lander->PrzyjecieEfekt && Time::NowExact() > shown + Again) {
            lander->PrzyjecieEfekt->Play();
            shown = Time::NowExact();
        }
        co_await Seconds(0.1f);
    }
}
