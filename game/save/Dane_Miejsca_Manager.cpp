/*
 * Keeps the current place's record in memory and gives objects keyed access to it, one dictionary
 * per value type. LoadDane fetches the record from DataCr under NameMiejsca, the setters and
 * getters work on that copy in hand, and the event before a full save hands it back to DataCr.
 * NameMiejsca must therefore be set before LoadDane, and a value set here reaches the disk only
 * with a later save.
 */
#include "game/save/Dane_Miejsca_Manager.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/common/TimeManager.h"
#include "game/save/DataCr.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/records/ZalogantData.h"

DESCRIBE(Dane_Miejsca_Manager, NameMiejsca, OB_ObiektyZaspamowanyScrOBj, OB_MojejPlanety)

void Dane_Miejsca_Manager::OnCreate() { instance = this; }
// While this component is disabled, a full save does not ask it for the place's record.
void Dane_Miejsca_Manager::OnEnable() { Actions::BeforeSaveZmienne.Add(this, &Dane_Miejsca_Manager::WyslijDaneDoDataCR); }
void Dane_Miejsca_Manager::OnDisable() { Actions::BeforeSaveZmienne.Remove(this, &Dane_Miejsca_Manager::WyslijDaneDoDataCR); }

void Dane_Miejsca_Manager::LoadDane() {
    dane_miejsca = DataCr::instance->LoadDaneMiesca(NameMiejsca);
    // A place without a record starts empty, so the accessors below can use dane_miejsca without a
    // null check.
    if (!dane_miejsca) dane_miejsca = New;
    // Remembered only now: if NameMiejsca changes from A to B before the next LoadDane, a save in
    // between still files A's record under A.
    loadedPlace = NameMiejsca;
}

void Dane_Miejsca_Manager::WyslijDaneDoDataCR() {
    // Before the first place was loaded there is nothing that may replace a stored record.
    if (!loadedPlace.empty()) DataCr::instance->SaveDaneMiesca(loadedPlace, dane_miejsca);
}

void Dane_Miejsca_Manager::KasujDane() {
    // The stored entry goes at once, but loadedPlace stays, so the next full save files the new
    // empty record under that name.
    DataCr::instance->UsunDaneMiejsca(NameMiejsca);
    dane_miejsca = New;
}

void Dane_Miejsca_Manager::SaveInt(const std::string& Key, int Value) { dane_miejsca->DictInt[Key] = Value; }
int Dane_Miejsca_Manager::LoadInt(const std::string& Key) const { return dane_miejsca->DictInt->Get(Key); }
void Dane_Miejsca_Manager::DeleteInt(const std::string& Key) { dane_miejsca->DictInt->Remove(Key); }

void Dane_Miejsca_Manager::SaveBool(const std::string& Key, bool Value) { dane_miejsca->DictBool[Key] = Value; }
bool Dane_Miejsca_Manager::LoadBool(const std::string& Key) const { return dane_miejsca->DictBool->Get(Key); }
void Dane_Miejsca_Manager::UsunDaneZBool(const std::string& Key) { dane_miejsca->DictBool->Remove(Key); }

void Dane_Miejsca_Manager::SaveFloat(const std::string& Key, float Value) { dane_miejsca->DictFloat[Key] = Value; }
float Dane_Miejsca_Manager::LoadFloat(const std::string& Key) const { return dane_miejsca->DictFloat->Get(Key); }
void Dane_Miejsca_Manager::UsunDaneZFloat(const std::string& Key) { dane_miejsca->DictFloat->Remove(Key); }

void Dane_Miejsca_Manager::SaveString(const std::string& Key, const std::string& Value) { dane_miejsca->DictString[Key] = Value; }
std::string Dane_Miejsca_Manager::LoadString(const std::string& Key) const { return dane_miejsca->DictString->Get(Key).value_or(""); }
void Dane_Miejsca_Manager::UsunDaneZString(const std::string& Key) { dane_miejsca->DictString->Remove(Key); }

void Dane_Miejsca_Manager::SaveListString(const std::string& Key, List<std::string> Value) { dane_miejsca->ListDictString[Key] = std::move(Value); }
List<std::string> Dane_Miejsca_Manager::LoadListString(const std::string& Key) const {
    if (auto list = dane_miejsca->ListDictString->Get(Key)) return list;   // a saved null counts as missing
    // This new list is not part of the record. What a caller adds to it is lost unless it goes
    // back through SaveListString.
    return New;
}
void Dane_Miejsca_Manager::DeleteListString(const std::string& Key) { dane_miejsca->ListDictString->Remove(Key); }

void Dane_Miejsca_Manager::SaveListInt(const std::string& Key, List<int> Value) { dane_miejsca->ListDictInt[Key] = std::move(Value); }
List<int> Dane_Miejsca_Manager::LoadListInt(const std::string& Key) const {
    if (auto list = dane_miejsca->ListDictInt->Get(Key)) return list;   // a saved null counts as missing
    return New;
}
void Dane_Miejsca_Manager::DeleteListInt(const std::string& Key) { dane_miejsca->ListDictInt->Remove(Key); }

// Times are kept as text, so Text and Parse must stay a matching pair or stored times turn into
// the current time.
void Dane_Miejsca_Manager::SaveDateTime(const std::string& Key, DateTime Value) { dane_miejsca->DictDatatTime[Key] = Value.Text(); }
DateTime Dane_Miejsca_Manager::LoadDataTime(const std::string& Key) const {
    // Text that cannot be parsed also ends as the current time. Ask CzyJestDataTime first where a
    // missing time matters.
    return DateTime::Parse(dane_miejsca->DictDatatTime->Get(Key).value_or("")).value_or(DateTime::UtcNow());
}
// Saved at 12:00 and read with the clock at 11:00, this gives 11:00, so the elapsed time is zero
// and not minus one hour.
DateTime Dane_Miejsca_Manager::LoadPastTime(const std::string& Key) const { return std::min(LoadDataTime(Key), TimeManager::GetAktualnyCzas()); }
bool Dane_Miejsca_Manager::CzyJestDataTime(const std::string& Key) const { return dane_miejsca->DictDatatTime->Contains(Key); }
void Dane_Miejsca_Manager::DeleteDateTime(const std::string& Key) { dane_miejsca->DictDatatTime->Remove(Key); }

void Dane_Miejsca_Manager::SaveZalogaData(const std::string& Key, Shared<ZalogantData> Value) { dane_miejsca->DictZalogantData[Key] = std::move(Value); }
// Reads DictZalogantData, which is separate from the DictZaloganci used by LoadDaneOLudku: the
// same key can stand in both for different records.
Shared<ZalogantData> Dane_Miejsca_Manager::LoadZalogantData(const std::string& Key) const { return dane_miejsca->DictZalogantData->Get(Key, New); }
void Dane_Miejsca_Manager::UsunZalogantData(const std::string& Key) { dane_miejsca->DictZalogantData->Remove(Key); }

void Dane_Miejsca_Manager::LoadDaneOLudku(const std::string& name, Shared<ZalogantData>& zalogantdata) const {
    // Replaces whatever the caller's reference held. A fresh record given for an unknown name is
    // not entered in the dictionary.
    zalogantdata = dane_miejsca->DictZaloganci->Get(name, New);
}
void Dane_Miejsca_Manager::UsunLudka(const std::string& name) { dane_miejsca->DictZaloganci->Remove(name); }
