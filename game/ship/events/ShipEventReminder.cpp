/*
 * Waits until the ship is in view and the mining planet of the current level is still unexplored,
 * then registers one event about it after a delay. Update starts, watches and withdraws the
 * reminder, while the routine does the registering. Both share miningReminderId, which stays
 * filled from the start of the wait until the reminder is dropped.
 */
#include "engine/object/Object.h"
#include "game/flow/GameMenager.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/save/records/MiningPlanetState.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/events/ShipEventNavigation.h"
#include "game/ship/hub/MyShip_Manager.h"

static constexpr const char* MiningReminderSaveKey = "MiningPlanetReminderArea";   // the last area that was told of
static constexpr float MiningReminderDelaySeconds = 60;                            // real time

// The saved game, while the player looks at his ship.
static Shared<PlayerData> GameInTheHub() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    bool inView = ship && ship->ActiveAndEnabled() && ship->ScenKontener && ship->ScenKontener->Active() && GameMenager::instance &&
                  GameMenager::instance->CurrentGameState() == GameMenager::GameState::ShowOnlyKasa && !ShipEventNavigation::IsIntroActive();
    return inView && DataCr::instance ? DataCr::instance->InstDataKlas : nullptr;
}

// Needs MyShip_Manager and DataCr to exist, so call it only once GameInTheHub has returned data.
// The saved number settles a level: with 2 saved, level 3 passes, and once 3 is saved nothing
// passes before level 4.
static bool HasUnexploredPlanet(const PlayerData& data) {
    const Ref<Object>& map = MyShip_Manager::instance->Btn_Map;
    if (data.Level < 2 || (map && !map->Active()) || DataCr::instance->LoadInt(MiningReminderSaveKey) >= data.Level) return false;
    if (!data.MiningPlanet || data.MiningPlanet->Area != data.Level) return false;
    std::string planet = MiningPlanet::Key(data.Level);
    return !data.PlanetaDataDict->Contains(planet) && !MiningPlanet::IsDestroyed(planet);
}

void ShipEventManager::Update() {
    Shared<PlayerData> data = GameInTheHub();
    if (!miningReminderId.empty()) {
        // Leaving the view, another saved game, a new level or the planet's destruction ends the
        // reminder, whether it still waits or is already registered.
        if (data && data == miningReminderData && miningReminderId == MiningPlanet::Key(data->Level) && !MiningPlanet::IsDestroyed(miningReminderId)) return;
        miningReminderDelay.Stop();
        TryResolve(miningReminderId);
        ForgetMiningReminder();
    }
    if (!data || !HasUnexploredPlanet(*data)) return;
    miningReminderId = MiningPlanet::Key(data->Level);
    miningReminderData = data;
    miningReminderDelay = StartRoutine(RegisterMiningReminderAfterDelay());
}

void ShipEventManager::ForgetMiningReminder() {
    miningReminderId.clear();
    miningReminderData = nullptr;
}

// Whatever ends the wait early stops it; what is left to ask is whether there is still something to tell.
Routine ShipEventManager::RegisterMiningReminderAfterDelay() {
    co_await RealSeconds(MiningReminderDelaySeconds);
    Shared<PlayerData> data = GameInTheHub();
    if (!data || data != miningReminderData || !HasUnexploredPlanet(*data) ||
        !TryRegister(ShipEventFactory::Create(ShipEventType::UninhabitedPlanet, miningReminderId, object))) {
        // The cleared id lets Update begin a full new wait.
        ForgetMiningReminder();
        co_return;
    }
    // Saved only after registering, so a wait cut short leaves the level untold.
    DataCr::instance->SaveInt(MiningReminderSaveKey, data->Level);
}
