/*
 * Flies the lander to the captain, draws him and his companions in, and keeps the companions with
 * him when he boards or leaves by himself. The pick-up is a chain of timed calls: ZbierzGracza
 * prepares the lander, GonGracza sends it off, SprawdzDystans repeats until it is close, then
 * WciagnijGraczaDoStatku, WsiadaGracz, UstawKamere and NaKoniecWciagania follow. The steps share
 * statek, captain and the two callbacks, and Reset ends the chain. Apart from it, the boarding and
 * leaving events take PomocnicyZesp in and let them step out again.
 */
#include "game/captain/lander/MiniStatek_Obsluga.h"

#include <utility>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Spring.h"
#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/flow/GameMenager.h"
#include "game/save/DataCr.h"
#include "game/scenery/Anchors.h"
#include "game/ship/hub/MyShip_Manager.h"

// The timed steps are called by name, and the names given to CallLater below stand in this list.
DESCRIBE(MiniStatek_Obsluga, MyFunctionSkr, Pomocnik, GonGracza, SprawdzDystans, WciagnijGraczaDoStatku, WciagajPomocnikowDoStatku, WsiadaGracz, UstawKamere,
         NaKoniecWciagania)

static void LetAct(const Ref<Object>& companion, bool on) {
    // Mind and walker go off together, so that neither steers a companion while a tween draws him
    // in.
    if (Ref<BehaviourTree> mind = companion->Get<BehaviourTree>()) mind->SetEnabled(on);
    if (Ref<PathAgent> walker = companion->Get<PathAgent>()) walker->SetEnabled(on);
}

static void ShowTrail(const Ref<Object>& companion, bool on) {
    Ref<CharacterAnimationController> figure = companion->Get<CharacterAnimationController>();
    if (figure && figure->EfektTrail) figure->EfektTrail->SetActive(on);
}

// --- Who comes along

void MiniStatek_Obsluga::OnEnable() {
    // A handler added here needs its Remove in OnDisable, with the same method.
    Actions::WsiadlDoStatku.Add(this, &MiniStatek_Obsluga::CaptainBoarded);
    Actions::WysiadlZeStatku.Add(this, &MiniStatek_Obsluga::CaptainLeft);
    Actions::PomocnikIsDead.Add(this, &MiniStatek_Obsluga::CompanionFell);
}

void MiniStatek_Obsluga::OnDisable() {
    Actions::WsiadlDoStatku.Remove(this, &MiniStatek_Obsluga::CaptainBoarded);
    Actions::WysiadlZeStatku.Remove(this, &MiniStatek_Obsluga::CaptainLeft);
    Actions::PomocnikIsDead.Remove(this, &MiniStatek_Obsluga::CompanionFell);
}

// Replaces the crew: the earlier companions are destroyed, then new ones are made from the
// template and step out at Poz.
void MiniStatek_Obsluga::SpamujPomocnikowNaPozycji(Vector3 Poz) {
    DismissCompanions();   // it may be on its way to him already
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::SpamujPomocnikowNaPlanecie(Pomocnik, Poz)) PomocnicyZesp.push_back(one->object);
    companions = StartRoutine(StepOut(Poz));
}

Routine MiniStatek_Obsluga::StepOut(Vector3 place) {
    for (size_t i = 0; i < PomocnicyZesp.size(); ++i) {
        if (const Ref<Object> companion = PomocnicyZesp[i]) {
            // The tween that drew him in may still be running, and its end would switch him off
            // again.
            Tweens::Kill(companion);
            companion->SetPosition(place);
            LetAct(companion, true);
            companion->SetActive(true);
        }
        co_await RealSeconds(0.1f);
    }
}

// Hears the event raised when he boards by himself. The pick-up boards him without that event, as
// it has drawn the companions in already.
void MiniStatek_Obsluga::CaptainBoarded() {
    if (PomocnicyZesp.empty() || !MyFunctionSkr->StatekPlayer) return;
    statek = MyFunctionSkr->StatekPlayer;
    companionsInside = true;
    WciagajPomocnikowDoStatku();
}

void MiniStatek_Obsluga::CaptainLeft() {
    // The flag is cleared as it is read, so they step out once for each time they followed him in.
    if (std::exchange(companionsInside, false) && statek) companions = StartRoutine(StepOut(statek->Position()));
}

// On a trip nobody is left behind: he comes home with the others, and is well again there.
void MiniStatek_Obsluga::CompanionFell(Ref<Object> corpse, const std::string&) {
    if (!MyShip_Manager::instance) fallen.push_back(corpse);
}

void MiniStatek_Obsluga::Reset() {
    // After this neither callback of a running pick-up comes any more, so nobody may go on waiting
    // for naZakonczenie.
    CancelCalls();
    naZakonczenie = PrzedWciagnieciemPlayera = nullptr;   // it may have been on its way to him
    JakDlugoGoniePlayera = 0;
    DismissCompanions();
}

// The routine is stopped before the list is emptied, since StepOut goes through that list between
// its waits. Corpses are merely forgotten here, while the companions are destroyed.
void MiniStatek_Obsluga::DismissCompanions() {
    fallen.clear();
    companions.Stop();
    companionsInside = false;
    for (const Ref<Object>& one : PomocnicyZesp) Destroy(one);
    PomocnicyZesp.clear();
}

// Over him: beside him it would sink into the ground that he stands on.
Vector3 MiniStatek_Obsluga::Place() const {
    constexpr float Above = 0.8f;   // world units
    // Without a captain the aim is the lander's own position, so statek must be set by then.
    return captain ? captain->Position() + Vector3(0, Above) : statek->Position();
}

// The lander needs a Statek and a SpringPose on it. Without a lander the call ends at once and the
// callbacks given are not kept. The player may be null: the chase then ends at its first check.
void MiniStatek_Obsluga::ZbierzGracza(Ref<Object> statekT, Ref<Object> player, std::function<void()> naZakonczenieT, std::function<void()> PrzedWCiagnieciemPlayera) {
    Log::Message("ZbierzGracza", this);
    JakDlugoGoniePlayera = 0;
    statek = statekT;
    if (!statek) return;
    captain = player;
    naZakonczenie = std::move(naZakonczenieT);
    PrzedWciagnieciemPlayera = std::move(PrzedWCiagnieciemPlayera);
    if (Ref<DeathEffectManager> intake = player ? player->Get<DeathEffectManager>() : nullptr) intake->Niesmiertelny = true;
    Actions::WylaczSledzenieKamery.Raise();

    Ref<Statek> lander = statek->Get<Statek>();
    lander->SchowajNogi();
    lander->WylaczNogiPoSekundzie();
    // Otherwise Sprawdzaj would put the legs out again as soon as ground is near.
    lander->AnimujNogiGdyZblizamSieDoZiemi = false;
    lander->NiePokazujBtnWysiadaniaiWsiadania = true;
    lander->MozeAutoWchodzic = lander->AutoWsiadanie = false;   // he is pulled in from here
    // This call is due 1 s after he got out, and would set MozeAutoWchodzic again in the middle of
    // the pick-up.
    lander->CancelCalls("SetMozeWchodzic");
    if (lander->BtnEnter) lander->BtnEnter->SetActive(false);
    if (Ref<Collider> shape = statek->Get<Collider>()) shape->SetEnabled(false);
    Ref<SortingGroup> group = statek->GetOrAdd<SortingGroup>();
    group->sortingLayer = SortingLayer("PrzedPostaciami");
    group->order = 100;
    for (const Ref<IStopSterowanie>& control : statek->GetAllBelow<IStopSterowanie>()) control->iSterowanie(true);

    // From here the spring moves the lander, so its own speed and gravity must not add to that.
    // Both axes are freed for the flight, and it is kept from turning.
    if (Ref<Body> body = statek->Get<Body>()) {
        body->SetVelocity({});
        body->gravityScale = 0;
        body->freezeX = body->freezeY = false;
        body->freezeRotation = true;
    }
    Vector3 way = Place() - statek->Position();
    // A direction of length 1, or zero if it is at the spot already, which avoids a division by
    // zero. Without a captain it points sideways.
    Vector3 direction = !captain ? Vector3(1, 0, 0) : way.Length() > 0 ? way / way.Length() : Vector3();
    Ref<SpringPose> spring = statek->Get<SpringPose>();
    spring->SetEnabled(true);
    spring->SetNow(statek->Position());
    spring->damping = {1, 1, 1};   // or it would swing down through the floor that he stands on
    constexpr float Hull = 1.5f, Swing = 6;   // world units around its middle; how far back it takes a run-up where no ground is in the way
    const RayHit ground = Physics::Ray(statek->Position().XY(), -direction.XY(), Hull + Swing, ContactFilter(Layers::Mask({"19_WallPlatform", "22-Ziemia"}), false));
    // The push goes away from him and shrinks with the room behind. Ground 4.5 units back gives
    // (4.5 - 1.5) / 6 = 0.5, so a push of 25 instead of 50; at 1.5 units or less there is none.
    spring->Bump(direction * (-50 * (ground ? Clamp01((ground.distance - Hull) / Swing) : 1)));
    MyFunctionSkr->WlaczZoomToFitTarget();
    MyFunctionSkr->KamNewZoom(10, 1);
    // Leaves 0.3 s for the swing back before it turns towards him.
    CallLater("GonGracza", 0.3f);
}

// --- After him

void MiniStatek_Obsluga::GonGracza() {
    if (!statek) return;
    statek->Get<SpringPose>()->MoveTo(Place());
    // The first check comes at once, the next ones every 0.1 s until SprawdzDystans cancels them.
    CallLater("SprawdzDystans", 0, 0.1f);
}

void MiniStatek_Obsluga::SprawdzDystans() {
    // The aim is renewed at each check, because he keeps moving. A missing lander or captain
    // counts as arrival, so that the chain doesn't hang.
    if (statek && captain && Distance(statek->Position(), Place()) >= 1) {
        statek->Get<SpringPose>()->MoveTo(Place());
        JakDlugoGoniePlayera += 0.1f;
        if (JakDlugoGoniePlayera <= 5) return;
        JakDlugoGoniePlayera = 0;   // he can't be caught: he is pulled in
        if (GameMenager::instance) GameMenager::instance->StopSterowanieZajaca();
        // The checks go on meanwhile. With him at the lander's middle, Place() lies 0.8 above it,
        // which is under the limit of 1 and ends the chase.
        Tweens::Move(captain, statek->Position(), 1).SetEase(Ease::InQuad);
        return;
    }
    // The repeating check must end first, or he would be drawn in again 0.1 s later.
    CancelCalls("SprawdzDystans");
    if (PrzedWciagnieciemPlayera) PrzedWciagnieciemPlayera();
    if (statek) WciagnijGraczaDoStatku();
}

// --- Everybody aboard

void MiniStatek_Obsluga::WciagnijGraczaDoStatku() {
    Log::Message("WciagnijGraczaDoStatku", this);
    ToCoCiagnieNaLinie::WszyscyOddaja();
    if (GameMenager::instance) {
        GameMenager::instance->StopSterowanieZajaca();
        if (GameMenager::instance->KamPoz) GameMenager::instance->KamPoz->SetPosition(statek->Position());
    }
    if (Ref<CameraRig> rig = MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets(0.5f);
        rig->AddTarget(statek, 1, 1, 0.5f);
    }
    if (Ref<Collider> shape = captain ? captain->Get<Collider>() : nullptr) shape->SetEnabled(false);
    // He arrives after 0.4 s, just before WsiadaGracz seats him at 0.5 s.
    if (captain) Tweens::Move(captain, statek->Position(), 0.4f).SetEase(Ease::InQuad);
    statek->Get<Statek>()->OtwieranieSzyby();
    WciagajPomocnikowDoStatku();
    CallLater("WsiadaGracz", 0.5f);
}

void MiniStatek_Obsluga::WciagajPomocnikowDoStatku() {
    Ref<Object> door = statek->Get<Statek>()->BtnEnter;
    TakeCompanionsInto(door ? door : statek);
}

void MiniStatek_Obsluga::TakeCompanionsInto(const Ref<Object>& way) {
    // A StepOut still under way would switch companions on again while they are drawn in.
    companions.Stop();
    const Vector3 goal = way->Position();
    // The list is emptied before the loop, so no corpse is drawn in twice. One that is inactive or
    // has no body is dropped from it.
    for (const Ref<Object>& one : std::exchange(fallen, {})) {
        const Ref<Body> body = one && one->Active() ? one->Get<Body>() : nullptr;
        if (!body) continue;
        // The body would pull against the tween. It is simulated again before the corpse is given
        // back, so that it isn't left switched off.
        body->SetSimulated(false);
        Tweens::Move(one, {goal.x, goal.y, one->Position().z}, 0.3f).SetEase(Ease::InQuad).OnComplete([one, body] {
            body->SetSimulated(true);
            GiveBackOrDestroy(one);
        });
    }
    for (size_t i = 0; i < PomocnicyZesp.size(); ++i) {
        Ref<Object> companion = PomocnicyZesp[i];
        if (!companion) continue;
        Log::Message(companion->name, this);
        Ref<ObslugaZachowania> host = companion->Get<ObslugaZachowania>();
        if (host && host->ZalogantDataLoaded) DataCr::instance->SaveDabeOLudku(companion->name, host->ZalogantDataLoaded);
        LetAct(companion, false);
        // They go in one after the other: the third starts at 0.3 s and is in at 0.5 s. The index
        // counts empty entries too, which leave a gap.
        Tweens::Move(companion, {goal.x, goal.y, companion->Position().z}, 0.2f)
            .SetEase(Ease::InQuad)
            .SetDelay(0.1f + 0.1f * static_cast<float>(i))
            .OnStart([board = MyFunctionSkr, companion] {
                if (board->BigWhip) board->BigWhip->PlayInPoz(companion->Position(), 4, 1);
                ShowTrail(companion, true);
            })
            .OnComplete([companion] {
                // He is switched off, not destroyed, since StepOut brings the same companion out
                // again.
                ShowTrail(companion, false);
                companion->SetActive(false);
            });
    }
}

void MiniStatek_Obsluga::WsiadaGracz() {
    // With false no WsiadlDoStatku event is raised, which would have CaptainBoarded draw the
    // companions in a second time. If he or the lander is gone, the chain still runs on to
    // naZakonczenie.
    if (statek && MyFunctionSkr->Player) statek->Get<Statek>()->WsiadlDoStatku(false);
    CallLater("UstawKamere", 0.5f);
}

void MiniStatek_Obsluga::UstawKamere() {
    if (KamPoz::instance && statek) KamPoz::instance->object->SetPosition(statek->Position());
    // The fitting zoom, on since ZbierzGracza, goes off before the fixed zoom is set.
    MyFunctionSkr->WylaczZoomToFitTarget();
    MyFunctionSkr->KamNewZoom(10, 0.2f);
    CallLater("NaKoniecWciagania", 0.05f);
}

void MiniStatek_Obsluga::NaKoniecWciagania() {
    // Empty if Reset came first or the caller gave none. It stays set after the call until Reset
    // or the next ZbierzGracza.
    if (naZakonczenie) naZakonczenie();
}
