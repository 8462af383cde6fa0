/*
 * Takes a capsule from a shelf, thaws the sleeper in it by the clock and lets him out as a new
 * member of the crew. SetStan applies each state to the shelf, the texts and the figure; CoSekunde
 * moves an empty or thawing pod on, and Update plays the waking until NaKoniecAnimacji empties the
 * pod. A ready pod is opened by focus, tap or click, a thawing one by a paid click. In the opening
 * the same states also serve sleepers without a real clock, and the captain himself.
 */
#include "game/ship/machines/KomoraHibernacyjna.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <utility>

#include "engine/animation/Skeleton.h"
#include "engine/input/Gestures.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/ui/WorldText.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/TimeManager.h"
#include "game/controls/ControlSystemManager.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/interaction/Boards.h"
#include "game/interaction/InteractionController.h"
#include "game/interiors/Room.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/progress/AnalyticsManager.h"
#include "game/save/DataCr.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/PlayFeedback.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(KomoraHibernacyjna, ObiektZapisywalny, InputPulki, IkoCzegoPotrzebuje, TextCzas, SkelAnimPostaci, next, PozSpamowania, ImplseFeedback, ImpGotowy, Odhinernowanie, Zamkniecie, CzasWychodzenia, CoSekunde)

static constexpr const char* PodsSoFar = "KtoraKomora";   // of the whole ship

void KomoraHibernacyjna::Start() {
    // SetStan uses InputPulki without a check. If Start returns here, loaded stays false, and
    // OnEnable then leaves SetStan alone too.
    if (!Dane_Miejsca_Manager::instance || !InputPulki) return;
    LoadDane();
    SetStan(stan);
}

void KomoraHibernacyjna::OnEnable() {
    BeginToSave();
    Gestures::simpleTapped.Add(this, &KomoraHibernacyjna::OnTapped);
    Actions::ZmianaResousowNaStatku.Add(this, &KomoraHibernacyjna::ShowWhoWaits);
    Actions::ZmianaResousowNaStatku.Add(this, &KomoraHibernacyjna::OfferAgain);
    // A value above 0 means that the waking was cut short, so the figure goes back to its bed
    // before the state does.
    if (wakes > 0) ClimbOut(0);   // he was left on his way out
    if (loaded) SetStan(stan == Stan::AnimWychodzi ? Stan::GotwyDoODbioru : stan);
}

void KomoraHibernacyjna::OnDisable() {
    Gestures::simpleTapped.Remove(this, &KomoraHibernacyjna::OnTapped);
    Actions::ZmianaResousowNaStatku.Remove(this, &KomoraHibernacyjna::ShowWhoWaits);
    Actions::ZmianaResousowNaStatku.Remove(this, &KomoraHibernacyjna::OfferAgain);
    // Removes the same three handlers that OnEnable added, then saves while the state is still
    // that of the running pod.
    SaveForTheLastTime();
    CancelCalls();
}

// --- From capsule to crew

void KomoraHibernacyjna::SetStan(Stan value) {
    stan = value;
    const bool empty = stan == Stan::CzekamNaWsad, ready = stan == Stan::GotwyDoODbioru;
    // The old calls end first, so two rows of CoSekunde never run side by side. Ready and waking
    // pods get no new ones: they go on by focus, tap or Update.
    CancelCalls("CoSekunde");
    // Nobody can lay in a second capsule while the pod is taken.
    InputPulki->Zablokowany = !empty;
    if (TextCzas) TextCzas->object->SetActive(ready || stan == Stan::Przetwarzam);
    // TextCzas must have a child called Asleep, as the result of the search is used unchecked.
    if (TextCzas) TextCzas->object->FindChild("Asleep")->SetActive(!ready && !ofTheOpening);   // what the number beside it counts
    if (TextCzas && ready) TextCzas->SetText(Language::Text("READY!"));
    if (ImpGotowy && !ready) ImpGotowy->Stop();
    if (ready) Play(ImpGotowy);
    if (ready) CallHim();
    if (IkoCzegoPotrzebuje && !empty) IkoCzegoPotrzebuje->SetActive(false);
    if (SkelAnimPostaci) SkelAnimPostaci->object->SetActive(!empty);
    if (!empty) LadujWyglad();
    // The type is given only to pass the filter in ShowWhoWaits; the amount isn't used there.
    ShowWhoWaits(Zasoby::KomoraHiber, 0);
    if (empty || stan == Stan::Przetwarzam) CallLater("CoSekunde", 1, empty ? 0.25f : 1);
    // Its price no longer holds; the next look of the captain opens it.
    const Ref<InteractionController>& eye = InteractionController::instance;
    if (ready && eye && eye->WybranyObiekt == object) eye->WylaczCurrentInteractable();
    // This has to stay last. If the time has already run out, as after a long absence, CoSekunde
    // calls SetStan again with the ready state, and anything after it would work with outdated
    // values of empty and ready.
    if (stan == Stan::Przetwarzam) CoSekunde();   // or the clock would still say what it said of the last one
}

static int HowManyWait() {
    const Ref<ZasobyNaStatku>& stock = ZasobyNaStatku::instance;
    return stock ? stock->ResWSkrzyni->GetItemsAmmount(Zasoby::KomoraHiber) : 0;
}

static bool MoreWait() { return HowManyWait() > 0; }

// In the chest, but one sees him beside the first pod.
void KomoraHibernacyjna::ShowWhoWaits(Zasoby::ItemType changed, int) {
    if (changed != Zasoby::KomoraHiber || !next) return;
    next->SetActive(stan != Stan::CzekamNaWsad && MoreWait() && FindAny<KomoraHibernacyjna>() == this);
}

void KomoraHibernacyjna::OfferAgain(Zasoby::ItemType changed, int) {
    // The prompt holds whether the price was affordable when ButtonSetsT built it. Closing it when
    // the number of gems changes lets it be built anew.
    if (changed == Zasoby::Gems && InteractionController::HasFocus(object)) InteractionController::instance->WylaczCurrentInteractable();
}

static bool HasChamber() { return MyShip_Manager::instance && !MyShip_Manager::instance->SO_ShipRooms->GetAllRoomInfoKomor().empty(); }

// Those with somebody inside.
static std::vector<Ref<KomoraHibernacyjna>> TakenPods() {
    using enum KomoraHibernacyjna::Stan;
    std::vector<Ref<KomoraHibernacyjna>> taken;
    if (!MyShip_Manager::instance) return taken;
    for (const Ref<RoomInfo>& room : MyShip_Manager::instance->SO_ShipRooms->GetAllRoomInfoKomor()) {
        const Ref<KomoraHibernacyjna> pod = room ? room->object->GetBelow<KomoraHibernacyjna>() : nullptr;
        // Rooms without a pod and pods in the state None are left out as well as empty ones.
        if (pod && pod->WJakimStanie() != CzekamNaWsad && pod->WJakimStanie() != None) taken.push_back(pod);
    }
    return taken;
}

static Ref<KomoraHibernacyjna> PodThat(KomoraHibernacyjna::Stan is) {
    // Searches the taken pods only, so asking for CzekamNaWsad or None gives null.
    const std::vector<Ref<KomoraHibernacyjna>> taken = TakenPods();
    const auto found = std::ranges::find(taken, is, [](const auto& pod) { return pod->WJakimStanie(); });
    return found == taken.end() ? nullptr : *found;
}

static Ref<KomoraHibernacyjna> ReadyPod() { return PodThat(KomoraHibernacyjna::Stan::GotwyDoODbioru); }

// Until one is free, rounded up; 0: there is none, or somebody is about to be out.
static int MinutesToFreePod() {
    const std::vector<Ref<KomoraHibernacyjna>> taken = TakenPods();
    // The minimum below needs at least one entry.
    if (taken.empty()) return 0;
    const DateTime free = std::ranges::min(taken, {}, [](const auto& pod) { return pod->KoniecPrzetwarzania; })->KoniecPrzetwarzania;
    // 61 s left give 2 minutes, 60 s give 1. The end of a ready pod lies in the past and would
    // give a negative number, hence the 0.
    return std::max(0, static_cast<int>(std::ceil((free - TimeManager::GetAktualnyCzas()).TotalSeconds() / 60)));
}

// Also true when no pod is taken, since MinutesToFreePod then gives 0.
bool KomoraHibernacyjna::OneIsFreeSoon() { return MinutesToFreePod() < 2; }

void KomoraHibernacyjna::CallHim() const {
    // The hint may outlive this state or the pod itself, so its condition asks for both.
    Hints::Lead("SleeperReady", {object}, [self = Ref<const KomoraHibernacyjna>(this)] { return self && self->stan == Stan::GotwyDoODbioru; });
}

static bool MoreCanBeBuilt() {
    const SO_StoreShipPart& chamber = *Assets::Find<SO_StoreShipPart>("Ship/Parts/KomoraHibernacji");
    return chamber.Standing() < chamber.MaxIleMozeBycNaStatku;
}

// The order counts: building another pod comes before speeding up, and speeding up is mentioned
// only from the level at which CanInteract allows it.
static std::string WhatHelpsThem() {
    if (MoreCanBeBuilt()) return "SleeperWaits";
    return DataCr::instance->InstDataKlas->Level < KomoraHibernacyjna::SpeedUpFromLevel ? "SleeperWaits/AllBuilt" : "SleeperWaits/SpeedUp";
}

// What is told later, perhaps after another trip, must still be true then.
void KomoraHibernacyjna::TellWhoWaits() {
    if (!MoreWait() || ReadyPod()) return;
    if (!HasChamber()) return Hints::Tell("SleeperNeedsChamber", [] { return MoreWait() && !HasChamber(); });
    // The chosen text is kept in the condition and compared with a new choice. If the last chamber
    // has been built meanwhile, "SleeperWaits" no longer fits and its condition fails.
    const std::string told = WhatHelpsThem();
    const auto waits = [told] { return MoreWait() && !ReadyPod() && !OneIsFreeSoon() && WhatHelpsThem() == told; };   // else he is sent there in a moment
    // MinutesToFreePod and HowManyWait are handed over as functions, not as results, so the
    // numbers needn't be those of this moment.
    Hints::Tell(told, waits, MinutesToFreePod, HowManyWait);
}

void KomoraHibernacyjna::CoSekunde() {
    if (stan == Stan::CzekamNaWsad) {
        const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
        const bool opening = ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface;   // he has other things to do
        if (IkoCzegoPotrzebuje) IkoCzegoPotrzebuje->SetActive(!opening);
        // ZostalaZaladowana changes the state and with it the row of calls that led here, so
        // nothing may follow but the return.
        if (InputPulki->CzyMamTowar()) ZostalaZaladowana();
        return;
    }
    // The rest is taken from the fixed end, not counted down, so missed calls don't lengthen the
    // sleep.
    const TimeSpan rest = KoniecPrzetwarzania - TimeManager::GetAktualnyCzas();
    if (rest.TotalSeconds() <= 0) {
        SetStan(Stan::GotwyDoODbioru);
        return CallHim();
    }
    if (TextCzas) TextCzas->SetText(ofTheOpening ? std::to_string(Random::Range(80893, 80903)) : IlePozostalo(rest));   // the story wakes them, no clock
}

std::string KomoraHibernacyjna::IlePozostalo(TimeSpan rest) {
    // 125 s become "02:05"; 3725 s are 62 minutes and become "01h:02".
    const int seconds = static_cast<int>(rest.TotalSeconds()), minutes = seconds / 60;
    char text[32];
    if (minutes < 60) std::snprintf(text, sizeof text, "%02d:%02d", minutes, seconds % 60);
    else std::snprintf(text, sizeof text, "%02dh:%02d", minutes / 60 % 24, minutes % 60);
    return text;
}

float KomoraHibernacyjna::OkerslamIleCzasuBedziePrzetwarzany() const {
    constexpr float First = 6, EachMore = 360, Day = 86400;   // s
    // With a count of 0 it takes 6 s, with 1 it takes 366 s, and from 240 on the limit of a day
    // holds. A negative saved count is treated as 0.
    return std::min(First + EachMore * static_cast<float>(std::max(Dane_Miejsca_Manager::instance->LoadInt(PodsSoFar), 0)), Day);
}

void KomoraHibernacyjna::ZostalaZaladowana() {
    const bool firstArea = DataCr::instance->InstDataKlas->Level <= 1;   // in later ones each needs longer than the one before
    InputPulki->PobieramZasobZPulki(nullptr, 1, false);
    // Counted before the length is worked out, so the first pod filled in a later area already
    // takes 366 s if the count was 0. The first area leaves the count alone.
    if (!firstArea) Dane_Miejsca_Manager::instance->SaveInt(PodsSoFar, Dane_Miejsca_Manager::instance->LoadInt(PodsSoFar) + 1);
    IleSekundTrwaPrzetwarzanie = OkerslamIleCzasuBedziePrzetwarzany();
    StartPrzetwarzania = TimeManager::GetAktualnyCzas();
    // The end must be set before SetStan, which calls CoSekunde at once: with the end of the last
    // sleeper the new one would be ready immediately.
    KoniecPrzetwarzania = StartPrzetwarzania + TimeSpan::FromSeconds(IleSekundTrwaPrzetwarzanie);
    // Also before SetStan, which puts the look of this person on the figure.
    LosujPostac();
    Play(ImplseFeedback);
    SetStan(Stan::Przetwarzam);
    if (!firstArea) TellHowLong(false);
    if (firstArea && MoreWait()) Hints::Tell("SleepersInTurn", [pod = Ref<KomoraHibernacyjna>(this)] { return pod && pod->stan == Stan::Przetwarzam; });
    if (!firstArea) DataCr::instance->SaveZmienne(true);
}

// Somebody for work that nobody does yet, if there is such; not one who sleeps in another pod.
void KomoraHibernacyjna::LosujPostac() {
    std::vector<Shared<ZalogantData>> others;
    for (const Ref<KomoraHibernacyjna>& pod : FindAll<KomoraHibernacyjna>()) {
        // An emptied pod keeps the data of whoever left it, so the state is asked too. Otherwise
        // someone already in the crew would count as a sleeper.
        if (pod != this && pod->stan != Stan::CzekamNaWsad && pod->ZalogantData_W_Hiber) others.push_back(pod->ZalogantData_W_Hiber);
    }
    ZalogantData_W_Hiber = ZalogaManager::NewZalogantInicjacja();
    // The job is set before the look is drawn, because the look depends on it.
    if (ZalogaManager::instance) ZalogantData_W_Hiber->GdziePracuje = ZalogaManager::instance->WolnaPraca(others);
    WygladPostaci::LosujWyglad(*ZalogantData_W_Hiber, others);   // who likes that room
}

void KomoraHibernacyjna::LadujWyglad() {
    // Without data the figure keeps the look it has, which WlaczPrzetwarzaniePlayera relies on.
    if (SkelAnimPostaci && ZalogantData_W_Hiber) WygladPostaci::WczytahWyglad(*SkelAnimPostaci, *ZalogantData_W_Hiber);
}

void KomoraHibernacyjna::WyjimijToCoPrzetwarzal() {
    // Thawing is allowed here because a paid click ends it early. A pod that is already waking is
    // refused, so another tap doesn't start the animation again.
    if (stan != Stan::GotwyDoODbioru && stan != Stan::Przetwarzam) return;
    BedzieSieOtwierac = true;
    SetStan(Stan::AnimWychodzi);
    wakes = 0;
    Play(Odhinernowanie);
    if (SkelAnimPostaci) {
        // Remembered before the figure moves; ClimbOut starts from here and also returns it to
        // this place.
        bed = SkelAnimPostaci->object->LocalPosition();
        SkelAnimPostaci->PlayOnce("Wake");
    }
    if (UtworzPlayera) return;
    if (const Ref<PlayerVoiceManager>& captain = PlayerVoiceManager::instance) captain->PlayZOpoznieniem(captain->newZalogantList, 1.7f);
}

void KomoraHibernacyjna::LetHimBeSeen() const {
    constexpr float Aside = 2.6f, Deck = 3, Speed = 6;   // world units, the last one a second
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain || !captain->Active() || UsedByStaying::CaptainRuns()) return;
    const Vector3 way = captain->Position() - object->Position();
    // Beyond 5.2 units to the side or 3 in height the captain is left alone.
    if (std::abs(way.x) > 2 * Aside || std::abs(way.y) > Deck) return;
    // He is moved to the right until he stands 2.6 units from the pod. From 0.5 there are 2.1 to
    // go, which takes 0.35 s at this speed. The smaller of step and rest keeps him from going past
    // that point.
    if (std::abs(way.x) < Aside) captain->SetPosition(captain->Position() + Vector3(std::min(Speed * Time::Delta(), Aside - way.x), 0));
    if (const Ref<CharacterAnimationController> figure = captain->Get<CharacterAnimationController>()) figure->BedzieStrzlaal(object->Position());   // he looks who it is
}

// Nor does he stay in front of who sleeps, unless he has something to do there.
void KomoraHibernacyjna::LetSleeperBeSeen() {
    constexpr float Rest = 1, Left = -1.3f;   // s, world units
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<PlayerStateMenager> hands = captain ? captain->Get<PlayerStateMenager>() : nullptr;
    const bool idle = hands && hands->CurrentState() == hands->IdleState.get() && !hands->HasAttackTargetInRange();
    const bool busy = !idle || UsedByStaying::CaptainRuns() || (InteractionController::instance && InteractionController::instance->SeesTrouble());
    // Without a captain hands is null, so busy is true and the position is never read. Each frame
    // in which he is busy or left of the limit starts the wait anew, so he is moved only after
    // more than 1 s of rest.
    if (busy || captain->Position().x < object->Position().x + Left) restsSince = Time::Now();
    if (Time::Now() - restsSince > Rest) LetHimBeSeen();
}

// Nobody wakes him then.
static bool ShipIsAttacked() { return MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek; }

void KomoraHibernacyjna::Update() {
    if (stan == Stan::Przetwarzam) LetSleeperBeSeen();
    if (stan == Stan::GotwyDoODbioru && TextCzas) TextCzas->object->SetActive(!ShipIsAttacked());
    if (stan != Stan::AnimWychodzi) return;
    if (!UtworzPlayera) LetHimBeSeen();
    wakes += Time::Delta();
    constexpr float CaptainLooksAbout = 1.2f;   // s more
    constexpr float Opens = 0.4f;               // s in which the press that opened it doesn't skip the rest
    constexpr float Climbs = 0.3f;              // s to the place where he goes on living
    constexpr float Hurry = 0.65f;              // of the usual time, while another one waits for the pod
    // With a CzasWychodzenia of 4 s this gives 5.2 s for the captain, 2.6 s for a sleeper while
    // another one waits, and otherwise 4 s.
    const float end = UtworzPlayera ? CzasWychodzenia + CaptainLooksAbout : CzasWychodzenia * (MoreWait() ? Hurry : 1);
    // A press jumps to the start of the climb, so the hop is still seen. The larger value keeps a
    // late press from turning the time back.
    if (wakes >= Opens && ControlSystemManager::WantsToGoOn()) wakes = std::max(wakes, end - Climbs);
    // Stays 0 until the last 0.3 s; with 0.15 s left it is 0.5.
    ClimbOut(Clamp01(1 - (end - wakes) / Climbs));
    if (wakes >= end) NaKoniecAnimacji();
}

// The figure hops out of the pod: `part` of the way, 0 to 1.
void KomoraHibernacyjna::ClimbOut(float part) {
    if (!SkelAnimPostaci || !PozSpamowania) return;
    constexpr float High = 0.5f;
    // Both ends are local positions, so the spawn point and the figure need the same parent. Only
    // its x is used; the floor is at height 0.
    const Vector3 floor(PozSpamowania->LocalPosition().x, 0, 0);
    // The sine is 0 at both ends and 1 halfway, so the figure rises by 0.5 in the middle and lands
    // exactly on its goal.
    SkelAnimPostaci->object->SetLocalPosition(Lerp(bed, floor, part) + Vector3(0, High * std::sin(Pi * part), 0));
}

void KomoraHibernacyjna::NaKoniecAnimacji() {
    if (stan != Stan::AnimWychodzi) return;
    // Puts the figure back into its bed for the next sleeper. The time is reset with it, or
    // OnEnable would take the waking for unfinished.
    ClimbOut(0);
    wakes = 0;
    SetStan(Stan::CzekamNaWsad);
    if (Odhinernowanie) Odhinernowanie->Stop();
    Play(Zamkniecie);
    ofTheOpening = false;
    // The flag is cleared as it is read, so the next one to wake here is an ordinary sleeper. The
    // captain gets no entry in the crew.
    if (std::exchange(UtworzPlayera, false)) return LetCaptainOut();
    if (!DataCr::instance->LoadBool(SavedKeys::OpeningDone)) AnalyticsManager::OnboardingStep("crew_awakened", 3);
    const Vector3 place = PozSpamowania ? PozSpamowania->Position() : object->Position();
    if (ZalogaManager::instance) ZalogaManager::instance->TworzeZalogantaZKomory(place, ZalogantData_W_Hiber)->Greet();
    if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->NowyMagazyn();   // another capsule may wait in the chest
}

// --- The opening

void KomoraHibernacyjna::SleepForLong() {
    constexpr float Rest = 80902;   // s
    // Set before SetStan, which reads it for the text and, through CoSekunde, for the number
    // shown. It also keeps ZapiszDane from writing this sleeper.
    ofTheOpening = true;
    KoniecPrzetwarzania = TimeManager::GetAktualnyCzas() + TimeSpan::FromSeconds(Rest);
    SetStan(Stan::Przetwarzam);
}

void KomoraHibernacyjna::PutToSleep(const std::string& hair) {
    LosujPostac();
    if (!hair.empty()) {
        ZalogantData_W_Hiber->WybraneWlosy = hair;
        // The helmet drawn with the random look may not go with the given hair, so it is drawn
        // again for it. With an empty hair the random look stays.
        ZalogantData_W_Hiber->WybranyHelm = WygladPostaci::WylosujJedenHelm(hair);
    }
    SleepForLong();
}

// The template shows him, as long as nobody else was drawn.
void KomoraHibernacyjna::WlaczPrzetwarzaniePlayera() {
    // Makes Update give the waking more time and NaKoniecAnimacji call LetCaptainOut instead of
    // creating a crew member.
    UtworzPlayera = true;
    ZalogantData_W_Hiber = nullptr;
    if (Ref<Object> hearts = object->FindChild("Waking/Hearts")) hearts->SetActive(false);   // he wakes amid a disaster
    SleepForLong();
}

void KomoraHibernacyjna::LetCaptainOut() {
    Log::Message("Spamuje playera Komora Hiber", this);
    // Needs the hangar with its lander and, further down, PozSpamowania; neither is checked on
    // this path.
    Statek& lander = *Hangar::instance->MojStatek;
    Ref<PlayerWeapon> gun = lander.PlayerTransform->Get<PlayerWeapon>();
    if (gun) gun->HideGunB = true;
    lander.SetPlayerOutsideAndOpenTheStatek(PozSpamowania->Position());
    if (gun) gun->HideGun();
    lander.BtnEnter->SetActive(true);
    if (const Ref<PlayerVoiceManager>& captain = PlayerVoiceManager::instance) captain->PlayZOpoznieniem(captain->Intro, 0.1f);
}

// --- The captain at the pod

std::optional<ButtonSets> KomoraHibernacyjna::ButtonSetsT() {
    if (stan != Stan::Przetwarzam) return std::nullopt;
    constexpr float BelowTheFloor = -1.6f;   // world units: it covers neither him nor the sleeper
    ButtonSets prompt = ButtonSets().JedenPrzycisk(true, BelowTheFloor, true, "Speed Up", "<sprite name=Gems>" + std::to_string(SpeedUpPrice));
    // Only marks the prompt; OnClick compares the price again before anything is paid.
    prompt.affordable = ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Gems) >= SpeedUpPrice;
    return prompt;
}

bool KomoraHibernacyjna::CanInteract(float) {
    // A ready pod can be used at any level, a thawing one only once speeding up is unlocked.
    return stan == Stan::GotwyDoODbioru || (stan == Stan::Przetwarzam && DataCr::instance->InstDataKlas->Level >= SpeedUpFromLevel);
}

void KomoraHibernacyjna::OnFocused(Ref<Object>) {
    // The captain's focus is enough to open a ready pod, without a press.
    if (stan == Stan::GotwyDoODbioru) WyjimijToCoPrzetwarzal();
}

void KomoraHibernacyjna::OnTapped(const Gesture& gesture) {
    // Sleepers of the opening don't answer a tap while they thaw, as their end is only a stand for
    // the story.
    const bool thaws = stan == Stan::Przetwarzam && !ofTheOpening;
    if ((!thaws && stan != Stan::GotwyDoODbioru) || ShipIsAttacked() || !BoardUnderFinger::Hits(gesture, *object)) return;
    if (thaws) TellHowLong(true);
    else WyjimijToCoPrzetwarzal();
}

// Whoever sees minutes there may think that he has to wait.
void KomoraHibernacyjna::TellHowLong(bool asked) const {
    constexpr float Minute = 60;   // s
    // Rounded to the nearest minute: 366 s give 6, while 85 s give 1 and so no message at all.
    const int minutes = RoundToInt(static_cast<float>((KoniecPrzetwarzania - TimeManager::GetAktualnyCzas()).TotalSeconds()) / Minute);
    if (minutes < 2 || !MagaerKomunikatow::instance) return;
    const auto looksHere = [room = object->GetAbove<Room>()] {   // not at another room, in the view of the whole ship
        // With no room chosen the message may be shown as well.
        const Ref<Room> chosen = MyShip_Manager::instance ? MyShip_Manager::instance->ZaznaczonyRoom : nullptr;
        return !chosen || chosen == room;
    };
    if (asked) MagaerKomunikatow::instance->Warn(Format(Language::Text("SleeperThaws"), {minutes}), 0, looksHere);
    else Hints::Tell("SleeperThaws", [pod = Ref<Object>(object)] { return pod && pod->Active(); }, {minutes});
}

void KomoraHibernacyjna::OnClick(int) {
    // For a ready pod a click does the same as focus; in the other states OnFocused does nothing.
    if (stan != Stan::Przetwarzam) return OnFocused(nullptr);
    ZasobyNaStatku& stock = *ZasobyNaStatku::instance;
    if (stock.IleTegoMamWZasobach(Zasoby::Gems) < SpeedUpPrice) {
        ZasobyNaStatku::PlayRefused();
        return GameMenager::instance->BrakujeKasu(Zasoby::Gems, SpeedUpPrice);
    }
    // Changes the state before the gems are taken, so a further click finds no thawing pod and
    // isn't charged.
    WyjimijToCoPrzetwarzal();
    if (InteractionController::instance) InteractionController::instance->WylaczCurrentInteractable();
    stock.PobierzZasoby(Zasoby::Gems, SpeedUpPrice);
    DataCr::instance->SaveZmienne(true);
    Actions::SprawdzNaCoMnieStac.Raise();
    ZasobyNaStatku::PlayPaid();
}

// --- The saved game

void KomoraHibernacyjna::LoadDane() {
    loaded = true;
    stan = Stan::CzekamNaWsad;
    // Without a name there is no key to read from, and the pod stays empty.
    if (!ObiektZapisywalny || ObiektZapisywalny->Nazwa.empty()) return;
    const Dane_Miejsca_Manager& place = *Dane_Miejsca_Manager::instance;
    const int saved = place.LoadInt(Key("HiberStan"));
    // 2 to 4 are the states with somebody inside; with any other number the pod is empty. These
    // numbers stand in saved games, so the values of Stan must not change.
    if (saved < 2 || saved > 4) return;
    stan = saved == 2 ? Stan::Przetwarzam : Stan::GotwyDoODbioru;   // who was just waking has to be woken again
    const float length = place.LoadFloat(Key("HiberIleSekundTrwaPrzetwarzanie"));
    // A length that isn't finite becomes 0, others are held between 0 and a day. With 0 the end
    // equals the start, and the sleeper is ready at the first look at the clock.
    IleSekundTrwaPrzetwarzanie = std::isfinite(length) ? std::clamp(length, 0.0f, 86400.0f) : 0;
    StartPrzetwarzania = place.LoadPastTime(Key("HiberStartPrzetwarzania"));
    // Only start and length are saved; the end is worked out from them, as in ZostalaZaladowana.
    KoniecPrzetwarzania = StartPrzetwarzania + TimeSpan::FromSeconds(IleSekundTrwaPrzetwarzanie);
    ZalogantData_W_Hiber = place.LoadZalogantData(Key("HiberZalData"));
    // A taken pod needs a person, so a missing or nameless one is replaced by a new draw.
    if (!ZalogantData_W_Hiber || ZalogantData_W_Hiber->Name.value_or("").empty()) LosujPostac();
}

void KomoraHibernacyjna::ZapiszDane(Dane_Miejsca_Manager& place) {
    if (ofTheOpening || !ObiektZapisywalny || ObiektZapisywalny->Nazwa.empty()) return;
    place.SaveInt(Key("HiberStan"), static_cast<int>(stan));
    place.SaveDateTime(Key("HiberStartPrzetwarzania"), StartPrzetwarzania);
    place.SaveFloat(Key("HiberIleSekundTrwaPrzetwarzanie"), IleSekundTrwaPrzetwarzanie);
    if (ZalogantData_W_Hiber) place.SaveZalogaData(Key("HiberZalData"), ZalogantData_W_Hiber);
}

void KomoraHibernacyjna::UsunZmienneTegoObiektu() {
    // Before loading, stan doesn't yet tell who is inside, so nothing can be handed on.
    if (removed || !loaded) return;
    // A ready or waking sleeper joins the crew with his data. For one still thawing only a capsule
    // goes back into stock, so the next pod draws a new person for it.
    const bool thawed = stan == Stan::GotwyDoODbioru || stan == Stan::AnimWychodzi;
    // Who is ready to wake gets up, where he will work. Who still sleeps goes on in another one.
    if (thawed && !ofTheOpening && ZalogaManager::instance) ZalogaManager::instance->TworzeZalogantaZKomory({}, ZalogantData_W_Hiber);
    else if (stan != Stan::CzekamNaWsad && !ofTheOpening) ZasobyNaStatku::Przechowaj(Zasoby::KomoraHiber, 1);
    SavedMachine::UsunZmienneTegoObiektu();
}

void KomoraHibernacyjna::UsunDane(Dane_Miejsca_Manager& place) {
    // These must remain the four keys that ZapiszDane writes, or remains of this pod stay in the
    // save.
    place.DeleteInt(Key("HiberStan"));
    place.DeleteDateTime(Key("HiberStartPrzetwarzania"));
    place.UsunDaneZFloat(Key("HiberIleSekundTrwaPrzetwarzanie"));
    place.UsunZalogantData(Key("HiberZalData"));
}
