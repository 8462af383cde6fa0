/*
 * Writes a list of item types to the save as names and reads it back, replacing what the list
 * held.
 */
#include "game/captain/MagazynStatku.h"

#include "engine/object/Describe.h"
#include "game/save/DataCr.h"

DESCRIBE(MagazynStatku)

void MagazynStatku::SaveToCoMam() {
    auto names = List<std::string>::New();
    for (Zasoby::ItemType type : CoNaStatku) names->push_back(Zasoby::NameOf(type));
    DataCr::instance->SaveListString("CoNaStatku", names);
}

void MagazynStatku::LoadToCoMialemNaStatku() {
    CoNaStatku.clear();
    for (const std::string& name : DataCr::instance->LoadListString("CoNaStatku")) {
        Zasoby::ItemType type;
        // A name that can't be parsed is dropped.
        if (Zasoby::TryParse(name, type)) CoNaStatku.push_back(type);
    }
}
