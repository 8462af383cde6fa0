#include <utility>

#include "engine/animation/Spring.h"
#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/flow/GameMenager.h"
#include "game/interiors/rooms/WaysOut.h"
#include "game/items/perks/Perks_Window.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/places/stages/Teleport.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/sound/AudioEvent_.h"

bool Kosmos_ObcyStatekPiracki::Leave() { return !std::exchange(StatekOdlecial, true); }

// --- From the landing pad

void Kosmos_ObcyStatekPiracki::StatekLecNaLotnisko(Ref<Lotnisko> pad) {
    Log::Message("StatekLecNaLotnisko", this);
    const Ref<Object>& ship = ZespamowanyStatek;
    if (!ship || !Leave()) return;
    Ref<Statek> lander = ship->Get<Statek>();
    if (lander->SkeletonWSrodku) lander->SkeletonWSrodku->SetActive(false);
    StopControls();
    const Vector3 goal = pad->PozycjaLadowania->Position(), from(ship->Position().x, goal.y + 20, 0);
    if (Ref<Body> body = ship->Get<Body>()) body->SetSimulated(false);
    ship->SetPosition(from);
    ship->SetActive(true);
    lander->WysunNogi();
    if (lander->DzwiekPrzylatywanie) lander->DzwiekPrzylatywanie->PlayInPoz(from, 3, 1);
    Tweens::Path(ship, {from, goal + Vector3(0, 35, 0)}, 2).SetEase(Ease::OutQuad).OnComplete([this] { CallLater("ShipZabieraPlayera", 0.5f); });
}

// --- Out of a ship that blows up

void Kosmos_ObcyStatekPiracki::NiechStatekPodleciPodPlayera() {
    if (!ZespamowanyStatek || !Leave()) return;
    Log::Message("NiechStatekPodleciPodPlayera", this);
    Ref<Statek> lander = ZespamowanyStatek->Get<Statek>();
    ZespamowanyStatek->SetActive(true);
    if (lander->SkeletonWSrodku) lander->SkeletonWSrodku->SetActive(false);
    if (lander->DzwiekPrzylatywanie) lander->DzwiekPrzylatywanie->PlayInPoz(ZespamowanyStatek->Position(), 3, 1);
    lander->SchowajNogiImidiatly();
    constexpr float UntilTheBlastIsSeen = 2.5f;
    CallLater("ShipZabieraPlayera", UntilTheBlastIsSeen);
}

// --- Aboard

void Kosmos_ObcyStatekPiracki::ShipZabieraPlayera() {
    const Ref<Object>& captain = MyFunctionSkr->Player;
    if (!captain || !captain->Active() || MyFunctionSkr->PlayerIsDead) return CallLater("ShipZabieraPlayera", 0.1f);   // he may be revived
    if (Ref<Body> body = ZespamowanyStatek->Get<Body>()) body->SetSimulated(true);
    MiniStatek_Obsluga::instance->ZbierzGracza(ZespamowanyStatek, captain, [this] { AfterPickUp(); });
}

void Kosmos_ObcyStatekPiracki::AfterPickUp() {
    const GameMenager& flow = *GameMenager::instance;
    const bool lastOfTrip = flow.WybraneMiejsceNaMapie && flow.WybraneMiejsceNaMapie->IsOnRoute() && !flow.TripGoesOn();
    if (PerkiTriger::instance && !lastOfTrip) PerkiTriger::instance->Uruchom();
    ZespamowanyStatek->Get<SpringPose>()->Bump({-50, 0, 0});
    CallLater("LecDoTeleportu", 0.3f);
}

void Kosmos_ObcyStatekPiracki::LecDoTeleportu() {
    if (PerkiTriger::instance && PerkiTriger::instance->Choosing()) return CallLater("LecDoTeleportu", 0.1f);
    StopCameraHere();
    Ref<SpringPose> spring = ZespamowanyStatek->Get<SpringPose>();
    spring->frequency = {2, 2, 2};
    spring->damping = {0.8f, 0.8f, 0.8f};
    spring->MoveTo(ZespamowanyStatek->Position() + Vector3(800, 0, 0));
    Actions::OdlatujeStatkiem.Raise();
    constexpr float Gone = 0.3f;   // s
    CallLater("LevelSkonczony", Gone);
}

// --- By teleport

void Kosmos_ObcyStatekPiracki::LeaveByTeleport() {
    if (!Leave()) return;
    if (const Ref<Object>& captain = MyFunctionSkr->Player) captain->SetActive(false);
    if (const Ref<MiniStatek_Obsluga>& crew = MiniStatek_Obsluga::instance) crew->TakeCompanionsInto(TeleportEnd->object);
    CallLater("LevelSkonczony", 1);
}

// --- He boards the lander by himself

// It sees the lander off.
void Kosmos_ObcyStatekPiracki::StopCameraHere() {
    const Ref<Object>& anchor = GameMenager::instance->KamPoz;
    anchor->SetPosition(ZespamowanyStatek->Position());
    if (Ref<CameraRig> rig = MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets();
        rig->AddTarget(anchor);
    }
    MyFunctionSkr->WylaczZoomToFitTarget();
}

void Kosmos_ObcyStatekPiracki::StatekOdlatuje() {
    Actions::OdlatujeStatkiem.Raise();
    Log::Message("StatekOdlatuje", this);
    if (!ZespamowanyStatek || !Leave()) return;
    StopControls();
    const Ref<Object> ship = ZespamowanyStatek;
    StopCameraHere();
    MyFunctionSkr->KamNewZoom(4, 1);
    Ref<Statek> lander = ship->Get<Statek>();
    if (lander->StartEngin) lander->StartEngin->PlayInPoz(ship->Position(), 4, 1);
    lander->NieDodawajDoKamery = true;
    lander->AnimujOdlatywanie();
    if (Ref<Body> body = ship->Get<Body>()) body->SetSimulated(false);
    const Vector3 from = ship->Position();
    Tweens::Move(ship, from - Vector3(1, 0, 0), 1).SetEase(Ease::InQuad).OnComplete([this, ship, lander, from] {
        if (lander->DziekOdlatywanie) lander->DziekOdlatywanie->PlayInPoz(ship->Position(), 3, 1);
        Tweens::Move(ship, from + Vector3(-1, 50, 0), 1.5f).SetEase(Ease::InQuad).OnComplete([this] { LevelSkonczony(); });
    });
}

// --- The end

void Kosmos_ObcyStatekPiracki::LevelSkonczony() {
    if (std::exchange(ended, true)) return;
    ToCoCiagnieNaLinie::WszyscyOddaja();   // what he tows comes along
    DataCr::instance->SaveZmienne(true);
    GameMenager::instance->TriggerLevelComplete({});
}
