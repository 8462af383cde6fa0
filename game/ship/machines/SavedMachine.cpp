/*
 * Ties a machine to the saved game. A subclass loads its data, sets loaded and calls BeginToSave;
 * from then on Save hangs on BeforeSaveZmienne and passes the current place to the subclass's
 * ZapiszDane.
 */
#include "game/ship/machines/SavedMachine.h"

#include "engine/object/Object.h"
#include "game/common/Actions.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"

void SavedMachine::OnCreate() {
    if (!ObiektZapisywalny) ObiektZapisywalny = object->GetAbove<::ObiektZapisywalny>(true);
}

const std::string& SavedMachine::NameTegoObjektu() const { return ObiektZapisywalny ? ObiektZapisywalny->Nazwa : object->name; }

void SavedMachine::BeginToSave() { Actions::BeforeSaveZmienne.Add(this, &SavedMachine::Save); }

void SavedMachine::SaveForTheLastTime() {
    Save();
    Actions::BeforeSaveZmienne.Remove(this, &SavedMachine::Save);
}

void SavedMachine::Save() {
    // Before loading, the fields hold defaults that would overwrite the stored values; after
    // removal, a save would bring deleted keys back.
    if (loaded && !removed && Dane_Miejsca_Manager::instance) ZapiszDane(*Dane_Miejsca_Manager::instance);
}

void SavedMachine::UsunTenObiektGdyWPrieview() {
    removed = true;
    Destroy(Ref<Component>(this));
}

void SavedMachine::UsunZmienneTegoObiektu() {
    removed = true;
    if (Dane_Miejsca_Manager::instance) UsunDane(*Dane_Miejsca_Manager::instance);
}
