/*
 * Moves the perk names of a run to and from the save, under a key apart from those gained outside.
 */
#include "game/items/PerkData.h"

#include "engine/object/Describe.h"
#include "game/save/DataCr.h"

DESCRIBE(PerkData, Tarcza, DamageInc, FireRateIncrease, ReloadSpeedIncrease, TrippleShot)

static constexpr const char* UsedInRun = "PerkiWGrze";
static constexpr const char* GainedOutside = "PerkiNaStart";

void PerkData::SavePerkList() {
    // A list of its own, so later changes to PerkiWGrze reach it only through another save.
    auto names = List<std::string>::New();
    *names = PerkiWGrze;
    DataCr::instance->SaveListString(UsedInRun, names);
}

void PerkData::LoadPerki() { PerkiWGrze = *DataCr::instance->LoadListString(UsedInRun); }

void PerkData::KasujeUzbieranePerkiNaMyShip() { DataCr::instance->SaveListString(GainedOutside, List<std::string>::New()); }
