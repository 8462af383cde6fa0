/*
 * Connects the leaderboard tracker with the live saved game, the game's milestones and the games
 * service. Bind comes before any use of the tracker, because the saved game can change underneath.
 * Changes in the tracker come back through StateChanged, which asks for a save and starts the sync
 * routine. That routine sends each best that is higher than the last confirmed one and repeats
 * with growing pauses until nothing waits. A generation number separates current requests from
 * those of an earlier session.
 */
#include "game/progress/LeaderboardManager.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/data/Guid.h"
#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/services/GamesServices.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/DataCr.h"

DESCRIBE(LeaderboardConfiguration, deepestJourneyGooglePlayId, beastwatchGooglePlayId)
DESCRIBE(LeaderboardManager)

namespace {

const EngineHook start(Engine::Moment::BeforeFirstScene, LeaderboardManager::Ensure);

// Null is allowed and doesn't count.
bool Counts(const DeathEffectManager* enemy) { return enemy && !enemy->JestemPlayerem && !enemy->JestemPomocnikiemPlayera; }

}

const std::string& LeaderboardConfiguration::GetCurrentPlatformId(LeaderboardKind kind) const {
    return kind == LeaderboardKind::DeepestJourney ? deepestJourneyGooglePlayId : beastwatchGooglePlayId;
}

// --- Life

void LeaderboardManager::Ensure() {
    if (!Instance) Object::Create("LeaderboardManager")->Add<LeaderboardManager>();
}

LeaderboardManager::LeaderboardManager() = default;
LeaderboardManager::~LeaderboardManager() = default;

void LeaderboardManager::OnCreate() {
    Scenes::Keep(object);
    Instance = this;
    configuration = Assets::Find<LeaderboardConfiguration>("Leaderboards/Configuration");
}

void LeaderboardManager::OnEnable() {
    GameplayMilestones::Raised.Add(this, &LeaderboardManager::OnMilestone);
    Actions::BeforeSaveZmienne.Add(this, &LeaderboardManager::BeforeSave);
    MyGooglePlayServices::AuthenticationChanged.Add(this, &LeaderboardManager::AuthenticationChanged);
}

void LeaderboardManager::OnDisable() {
    GameplayMilestones::Raised.Remove(this, &LeaderboardManager::OnMilestone);
    Actions::BeforeSaveZmienne.Remove(this, &LeaderboardManager::BeforeSave);
    MyGooglePlayServices::AuthenticationChanged.Remove(this, &LeaderboardManager::AuthenticationChanged);
}

// Rebinds when either the player data or its leaderboard record is a different object. The old
// tracker goes with its subscription, and ResetSession makes answers to its requests void. The
// context is emptied too, so no enemy gets a receipt until BeginExpedition has run for the new
// data.
bool LeaderboardManager::Bind() {
    PlayerData* data = DataCr::instance ? DataCr::instance->InstDataKlas.get() : nullptr;
    if (!data) return false;
    if (boundData == data && tracker && tracker->State == data->Leaderboards) return true;
    boundData = data;
    if (!data->Leaderboards) data->Leaderboards = New;
    tracker = std::make_unique<LeaderboardTracker>(data->Leaderboards);
    tracker->Changed.Add(this, &LeaderboardManager::StateChanged);
    ResetSession();
    spawnOrdinals.clear();
    gameplayContext.clear();
    return true;
}

// --- Expeditions

void LeaderboardManager::BeginExpedition(bool freshExpedition, int zone, int stage, const std::string& placeName) {
    if (!Bind()) return;
    const std::string known = tracker->State->ExpeditionId.value_or("");
    // A resumed expedition keeps its saved id, so receipts from before the reload still match. A
    // fresh one, or one without an id, gets a new id.
    tracker->BeginExpedition(freshExpedition, zone, freshExpedition || known.empty() ? Guid::New() : known);
    spawnOrdinals.clear();
    // The id is read back from the state because the tracker has the last word on it. The ordinals
    // were cleared just before, so numbering restarts at each place.
    gameplayContext = *tracker->State->ExpeditionId + "|z" + std::to_string(zone) + "|s" + std::to_string(stage) + "|" + (placeName.empty() ? "unknown" : placeName);
    QueueSync();
}

std::string LeaderboardManager::RegisterEnemySpawn(const DeathEffectManager* enemy) {
    if (!Counts(enemy) || !Bind() || !tracker->State->ExpeditionActive || gameplayContext.empty()) return {};
    std::string name = enemy->object->name;
    constexpr std::string_view Mark = "(Clone)";
    // Copies of a template carry the mark in their name; without it "Wolf(Clone)" and "Wolf" share
    // one count.
    for (size_t at; (at = name.find(Mark)) != std::string::npos;) name.erase(at, Mark.size());
    std::string key = gameplayContext + "|" + std::string(Trim(name));
    // The first Wolf of a place ends in "|Wolf|1", the second in "|Wolf|2". Receipts repeat after
    // a reload only if enemies of one name register in the same order.
    return key + "|" + std::to_string(++spawnOrdinals[key]);
}

LeaderboardResult LeaderboardManager::FinishExpedition(int fallbackZone) {
    if (!Bind()) return {.Zone = fallbackZone, .DeepestJourneyBest = fallbackZone};
    // Read before finalizing, which closes the expedition. A second call finds it closed and so
    // asks for no further save here.
    bool open = tracker->State->ExpeditionActive && !tracker->State->ExpeditionFinalized;
    LeaderboardResult result = tracker->FinalizeExpedition(fallbackZone);
    if (open) DataCr::instance->SaveZmienne(false);
    QueueSync();
    return result;
}

void LeaderboardManager::OnMilestone(const GameplayMilestone& milestone) {
    if (milestone.Kind == MilestoneKind::LeaveExpedition) {
        FinishExpedition(DataCr::instance ? DataCr::instance->InstDataKlas->Level : 0);
    } else if (milestone.Kind == MilestoneKind::EnemyDied) {
        auto* enemy = dynamic_cast<const DeathEffectManager*>(milestone.Source.get());
        if (!Counts(enemy) || !Bind()) return;
        // An enemy that carries no receipt is registered at its death. If that gives an empty one,
        // the tracker refuses the kill.
        tracker->RecordKill(enemy->LeaderboardKillReceipt.empty() ? RegisterEnemySpawn(enemy) : enemy->LeaderboardKillReceipt);
    }
}

void LeaderboardManager::StateChanged() {
    if (DataCr::instance) DataCr::instance->SaveZmienneWithDelley(true);
    QueueSync();
}

// --- The games service

void LeaderboardManager::AuthenticationChanged(bool authenticated) {
    // Requests of the previous sign-in state are given up first, so their answers can't be
    // credited to the next account.
    ResetSession();
    if (authenticated && Bind()) QueueSync();
}

// Both steps belong together: the new generation silences late answers, and the emptied map lets
// TrySubmit send the same boards again.
void LeaderboardManager::ResetSession() {
    ++generation;
    pending.clear();
}

// One routine is enough, since each of its rounds reads the current bests.
void LeaderboardManager::QueueSync() {
    if (!syncRoutine.Running() && ActiveAndEnabled()) syncRoutine = StartRoutine(Sync());
}

Routine LeaderboardManager::Sync() {
    // Changes made within one frame are gathered into one round.
    co_await NextFrame();
    // The pauses are 8, 16, 32, 64 and then 120 seconds. The loop ends when there is no saved game
    // or when Flush has nothing left to confirm.
    for (float delay = 8; Bind() && Flush(); delay = std::min(delay * 2, 120.0f)) {
        co_await RealSeconds(delay);
        if (!pending.empty()) ResetSession();   // no answer came: once more
    }
}

bool LeaderboardManager::Flush() {
    if (!GamesServices::SignedIn()) {
        ResetSession();
        return false;
    }
    LeaderboardState& state = *tracker->State;
    state.Normalize();
    if (state.SubmittedAccountId != GamesServices::AccountId()) {   // a new account gets both bests
        state.SubmittedAccountId = GamesServices::AccountId();
        state.SubmittedDeepestJourney = state.SubmittedBeastwatchKills = 0;
        StateChanged();
    }
    // Both results are stored first; joined directly with ||, a waiting first board would keep the
    // second from being sent.
    bool journey = TrySubmit(LeaderboardKind::DeepestJourney, state.DeepestJourney, state.SubmittedDeepestJourney);
    bool kills = TrySubmit(LeaderboardKind::Beastwatch, state.BestBeastwatchKills, state.SubmittedBeastwatchKills);
    return journey || kills;
}

// True means a confirmation is still awaited, so Sync goes on. A board without an id gives false
// and doesn't keep the routine alive.
bool LeaderboardManager::TrySubmit(LeaderboardKind kind, int value, int submitted) {
    if (submitted >= value) return false;
    if (pending.contains(kind)) return true;
    std::string board = configuration ? configuration->GetCurrentPlatformId(kind) : "";
    if (IsBlank(board)) return false;
    // Entered before the request, so that an answer given at once finds the entry to erase.
    pending[kind] = value;
    GamesServices::SubmitScore(board, value, [self = Ref<LeaderboardManager>(this), kind, value, epoch = generation](bool accepted) {
        if (!self || self->generation != epoch) return;
        self->pending.erase(kind);
        if (!accepted) return;
        // What was sent is recorded, not the present best. If 7 was sent and the best has since
        // become 9, 7 is stored and 9 goes out in a later round. A refused score leaves the stored
        // one as it was and is tried again.
        LeaderboardState& state = *self->tracker->State;
        (kind == LeaderboardKind::DeepestJourney ? state.SubmittedDeepestJourney : state.SubmittedBeastwatchKills) = value;
        self->StateChanged();
    });
    return true;
}

// Without a saved game, a sign-in or a board id, the caller gets an empty rank at once.
void LeaderboardManager::RequestBeastwatchWorldRank(const std::function<void(std::optional<int64_t>)>& completed) {
    if (!completed) return;
    std::string board = configuration ? configuration->beastwatchGooglePlayId : "";
    if (Bind() && GamesServices::SignedIn() && !IsBlank(board)) GamesServices::LoadRank(board, completed);
    else completed(std::nullopt);
}
