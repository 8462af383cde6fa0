/*
 * Keeps the captain's life in an asset while his bodies come and go. A body takes the stored
 * values over when it is created or enabled, and writes what it has left back when it is hurt or
 * disabled.
 */
#include "game/captain/Player_Data.h"

#include "engine/object/Describe.h"
#include "game/combat/damage/Life.h"
#include "game/common/MyFunction.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"

DESCRIBE(Player_Data, Life, lifeMax)
DESCRIBE(PlayerHealthManager, playerData, ResetLifeToMax, ModifyHealth)

void Player_Data::ResetLife() {
    Shared<ZalogantData> captain = DataCr::instance->InstDataKlas->PlayerZalogData;
    // Works out the record's values for his level first, so that the maximum read below is up to
    // date.
    captain->PrzeliczWlasciwosciNaPodstawieLevelUp(captain->LevelUp);
    Life = lifeMax = captain->MaxZdrowie;
}

void PlayerHealthManager::GiveLife() {
    // Filled up first and then lowered: with 3 of 5 stored, the body has 5 for a moment and
    // SetLife_ takes it to 3.
    lifeScript->LifeMax = lifeScript->LifeT = playerData->lifeMax;
    lifeScript->SetLife_(playerData->Life);   // what is missing shows as a loss
}

void PlayerHealthManager::OnCreate() {
    lifeScript = object->Get<::Life>();
    if (lifeScript) GiveLife();
}

void PlayerHealthManager::OnEnable() {
    if (lifeScript) GiveLife();
}

void PlayerHealthManager::OnDisable() {
    // By then the new body may hold the asset's life, and the old one would overwrite it.
    if (!lifeScript || MyFunction::Shared()->Player != Ref<Object>(object)) return;   // the one left aboard goes after the next one came
    playerData->Life = lifeScript->LifeT;
    lifeScript->LifeMax = playerData->lifeMax;
}

void PlayerHealthManager::ResetLifeToMax() {
    if (lifeScript) GiveLife();
}

// The amount is ignored: the body's present life is copied whole, so a repeated call can't count a
// wound twice.
void PlayerHealthManager::ModifyHealth(int) { playerData->Life = lifeScript->LifeT; }
