/*
 * Plays out the captain's injury, death and revival. PlayerIsDead either hands the lead to the
 * next of the crew or starts PlayerIsDeadE, which holds the camera, slows time and, within a run,
 * ends in the revive offer or the game over window. A revive goes through RevivePlayer,
 * RevivePlayerPartTwo and RevivePlayerPartThree, chained by CallLater; the two later parts test
 * the game state again, since it may change during the delays. They share the death flags, the
 * revive counter and the hero held in MyFunctionSkr->Player.
 */
#include <utility>

#include "engine/Engine.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Pool.h"
#include "engine/time/TimeScale.h"
#include "game/captain/Player_Data.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/crew/CharacterManager.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MySetColor.h"
#include "game/flow/camera/CameraControll.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/AdLifecycleDiagnostics.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/interface/InGameUILoader.h"
#include "game/items/perks/PerkData.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ui/windows/ReviveAdRecovery.h"

void GameMenager::PlayerGetHurth() {
    if (FeedbackPlayerHurt) FeedbackPlayerHurt->Play();
}

// When the crew goes on, the method returns before PlayerIsDeadB is set, so the bar isn't paused
// and no death routine starts.
void GameMenager::PlayerIsDead(Ref<Object>) {
    if (DebugPlaceMode) return;
    if (CharacterManagerSkr && CharacterManagerSkr->GoesOn()) {   // the next one leads
        CharacterManagerSkr->RemovePirate();
        MyFunctionSkr->Player = ZespPlayer;
        return KameraNaZajaca();
    }
    PlayerIsDeadB = true;
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Pauzuj = true;
    if (FeedbackPlayerDead) FeedbackPlayerDead->Play();
    StartRoutine(PlayerIsDeadE());
}

// The camera stays where he fell, time slows down for a moment, then a screen opens.
Routine GameMenager::PlayerIsDeadE() {
    Log::Message("PlayerIsDead");
    // Taken before the first wait, because the state may change while the routine sleeps. The test
    // behind the pause loop wants GamePlay both then and now.
    const bool endsARun = CurrentGameStateT == GameState::GamePlay;   // at home the crew looks after him
    MyFunctionSkr->PlayerIsDead = true;
    EfektyNaStartGryKontner.Stop();
    Actions::WylaczSledzenieKamery.Raise();
    KamPoz->SetPosition(MyFunctionSkr->PlayerPoz->position);
    if (Ref<::CameraRig> rig = MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets();
        rig->AddTarget(KamPoz);
    }
    co_await Seconds(0.1f);
    TimeScale::MoveTo(0.3f);
    // RealSeconds, because the time scale is 0.3 by now: one scaled second would last about 3.3
    // real ones.
    co_await RealSeconds(1);
    TimeScale::MoveTo(1);
    while (Pauza) co_await NextFrame();
    if (!endsARun || CurrentGameStateT != GameState::GamePlay) co_return;
    // The counter holds the revives already used, so the offer still comes at 0 to 4 and the game
    // over window opens at 5. It opens at once where there is no phone or no Revive_UI.
    constexpr int MostRevives = 5;
    if (IleByloReviveWTymGamePlay < MostRevives && Engine::IsPhone() && Revive_UI) Revive_UI->LoadUI();
    else OknaGameOver();
}

void GameMenager::OknaGameOver() {
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Wylacz();
    if (!DebugPlaceMode) GameOverUI->LoadUI();
}

// --- Revive, in three timed parts

void GameMenager::RevivePlayer() {
    // The death flags fall here, before a new hero exists; he is made in RevivePlayerPartTwo.
    PlayerIsDeadB = MyFunctionSkr->PlayerIsDead = false;
    ++IleByloReviveWTymGamePlay;
    if (FeedbackNARevivePlayera) {
        FeedbackNARevivePlayera->object->SetPosition(MyFunctionSkr->PlayerPoz->position);
        FeedbackNARevivePlayera->Play();
    }
    CallLater("RevivePlayerPartTwo", 1);
}

Ref<Object> GameMenager::SapmujPlayera() {
    Ref<Object> hero = Copy(MyFunctionSkr->PlayerPrefab, MyFunctionSkr->PlayerPoz->position);
    MyFunctionSkr->Player = hero;
    // The field is emptied before the body is given back, so nobody can reach a pooled or
    // destroyed object through it.
    if (MyFunctionSkr->ZwlokiPlayera) GiveBackOrDestroy(std::exchange(MyFunctionSkr->ZwlokiPlayera, nullptr));   // there is only one of him
    if (Ref<::CameraRig> rig = MyFunctionSkr->CameraRig()) {
        rig->RemoveAllTargets();
        rig->AddTarget(hero);
    }
    if (Ref<PlayerGroundPoint> ground = hero->Get<PlayerGroundPoint>()) ground->DodajDOKamery();
    for (const Ref<EfektRozw>& effect : hero->GetAllBelow<EfektRozw>(true)) {
        // Only the first effect of this name goes off. A hero without one returns with no blast.
        if (effect->object->name != "BombaOnRevive") continue;
        effect->Rozwal();   // clears the ground about him
        break;
    }
    return hero;
}

void GameMenager::RestoreCameraAfterRevive(float duration) {
    Ref<::CameraRig> rig = MyFunctionSkr->CameraRig();
    if (!rig) return;
    rig->StopZoom();
    if (Ref<CameraZoomToFit> fit = rig->object->Get<CameraZoomToFit>()) fit->ResetSize();
    MyFunctionSkr->WlaczZoomToFitTarget();
    MyFunctionSkr->KamZoomReset(duration);
}

void GameMenager::RevivePlayerPartTwo() {
    if (CurrentGameStateT != GameState::GamePlay) return;
    Player_DataSO->ResetLife();
    // Added after the reset, on top of what it gives, just as StartGry adds it to lifeMax.
    Player_DataSO->Life += PerkDataSO->MaxHealthIncrease;
    Ref<Object> hero = ZespPlayer = ZespanowanyPlayerZRevive = SapmujPlayera();   // also in the next place of an arena's list
    StartSterowanieZajaca();   // he who fell was stopped, and gone before anybody let him go
    RestoreCameraAfterRevive(1);
    if (Ref<Animator> animator = hero->GetBelow<Animator>()) animator->Play("Inkubator", 0, 0);
    // Stays on through the delay of 3, until RevivePlayerPartThree sets it anew.
    if (Ref<DeathEffectManager> intake = hero->Get<DeathEffectManager>()) intake->Niesmiertelny = true;
    if (Ref<MySetColor> color = hero->GetBelow<MySetColor>()) {
        if (!color->Inicjalized) color->Inicjalizacja();
        color->KolorExtra = Color::White;
    }
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Pauzuj = false;
    CallLater("RevivePlayerPartThree", 3);
}

void GameMenager::RevivePlayerPartThree() {
    // Read again from MyFunctionSkr, as the hero may have been replaced or removed during the
    // delay.
    Ref<Object> hero = MyFunctionSkr->Player;
    if (CurrentGameStateT != GameState::GamePlay || !hero) return;
    if (Ref<Animator> animator = hero->GetBelow<Animator>()) animator->Play("Idle", 0, 0);
    const Ref<MiniStatek_Obsluga>& lander = MiniStatek_Obsluga::instance;
    // Ends the protection given in RevivePlayerPartTwo, unless the lander is fetching this very
    // hero; then it stays on.
    if (Ref<DeathEffectManager> intake = hero->Get<DeathEffectManager>()) intake->Niesmiertelny = lander && lander->Fetches(hero);
    Actions::WlaczSledzenieKamery.Raise();
    DataCr& store = *DataCr::instance;
    if (!ReviveAdRecovery::HasConfirmed(store.InstDataKlas.get())) return;
    // Life is stored before the confirmation is cleared, so a stop between the two leaves the
    // confirmation standing.
    store.SaveInt(SavedKeys::CaptainsLife, Player_DataSO->Life);
    ReviveAdRecovery::Clear();
    AdLifecycleDiagnostics::Log("revive_completed_live");
}

void GameMenager::WyjscieZGamePlajuGry() {
    Log::Message("WyjscieZGamePlajuGry");
    Destroy(ZespanowanyPlayerZRevive);
    ZespanowanyPlayerZRevive = nullptr;
}
