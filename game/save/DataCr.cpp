/*
 * Keeps the player's record in memory, reads it from the active slot's JSON file on creation and
 * writes it back in the background. The keyed accessors touch memory only; SaveZmienne turns the
 * record into JSON and queues the write, either directly or after a quiet spell through
 * SaveZmienneWithDelley and Update. FinishWrites collects the outcomes in order and from them sets
 * the success flag, reports failures and starts uploads. LoadZmienne has to run before a save
 * because it sets the path, and files it could not read are copied aside before a new write may
 * replace them.
 */
#include "game/save/DataCr.h"

#include <filesystem>
#include <limits>

#include "engine/Engine.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Record.h"
#include "engine/scene/Background.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/save/GameSettingsService.h"
#include "game/save/records/Dane_Miejsca.h"
#include "game/save/records/PlanetaData.h"
#include "game/save/records/SpaceShip_Data.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SaveSlotService.h"

DESCRIBE(DataCr, SciezkaDoXml, saveDelay, SaveZmienne, SaveZmienneWithDelley, Delete, ZresetujGre)

namespace {

const EngineHook reset(Engine::Moment::BeforeFirstScene, DataCr::ResetIsolatedLocalSaveDirectory);

std::string YesNo(bool value) { return value ? "True" : "False"; }

}

// --- Life

void DataCr::OnCreate() {
    // The first one stays the instance. A later one still loads, but OnPaused ignores it, so it
    // does not save on pause or quit.
    if (!instance) instance = this;
    Engine::paused.Add(this, &DataCr::OnPaused);
    Engine::quits.Add(this, &DataCr::OnQuit);
    // Must exist before LoadZmienne, which resets this object when no file can be read.
    InstDataKlas = New;
    LoadZmienne();
    GameSettingsService::MigrateLegacyIfNeeded();
}

void DataCr::Update() {
    // Collects finished writes each frame without blocking, except where background work has no
    // per-frame limit; there it waits.
    FinishWrites(Background::mostPerFrame == Infinity);   // where nobody watches, the disk's pace changes nothing
    if (!pendingSave || Time::Now() < lastSaveRequestTime + saveDelay) return;
    // Cleared before saving: a listener that asks for a delayed save during the event then starts
    // a new request, which clearing afterwards would wipe out.
    pendingSave = false;
    SaveZmienne(pendingWithEvent);
}

void DataCr::OnDestroy() {
    Engine::paused.Remove(this, &DataCr::OnPaused);
    Engine::quits.Remove(this, &DataCr::OnQuit);
    // Waits for queued writes, since their outcomes can't be collected once this object is gone.
    FinishWrites(true);
}

// The system may end a paused program without another word. What the player did since the last save goes along, whether
// somebody asked for a save or not.
void DataCr::OnPaused(bool pause) {
    // Resuming needs no save, and only the instance may write on pause.
    if (!pause || instance != this) return;
    // Only play raises the revision. A device that is merely put away and taken up again would otherwise seem to be ahead
    // of another one's progress in the cloud.
    if (!std::exchange(pendingSave, false)) --InstDataKlas->Kroki;
    // SaveZmienne adds one to Kroki, which the decrement above cancels out: 41 goes to 40 and back
    // to 41. With a request pending it becomes 42. The event is raised here even if that request
    // had asked for none.
    SaveZmienne(true);
    // Blocks until the file is written, because the program may not get another chance to run.
    FinishWrites(true);
}

void DataCr::OnQuit() { OnPaused(true); }

// --- Loading

std::string DataCr::LocalSaveDirectory() { return IsLocalSaveIsolated() ? isolatedLocalSaveDirectory : Files::Folder(); }

void DataCr::UseIsolatedLocalSaveDirectory(const std::string& directory) {
    // LoadZmienne fixes the path when a DataCr is created, so a directory set later would not
    // apply to it.
    if (instance || IsBlank(directory)) throw std::logic_error("Set the Editor test save directory before DataCr is created.");
    // Made absolute so that a later change of the working directory can't move the saves.
    isolatedLocalSaveDirectory = std::filesystem::absolute(directory).lexically_normal().string();
    Files::CreateFolder(isolatedLocalSaveDirectory);
}

void DataCr::LoadZmienne() {
    slot = SaveSlotService::ActiveSlotIndex();
    Assets::Restore();   // they outlive scenes, with what another game left in them
    path = SaveSlotService::GetSavePath(slot, LocalSaveDirectory(), SciezkaDoXml);
    Log::Message("LoadZmienne filePath " + path);

    Shared<PlayerData> loaded;
    // Validates and parses in one go: the accepted record is left in loaded, and a rejected text
    // sets it back to null.
    auto read = [&loaded](const std::string& json) { return (loaded = PlayerData::Read(json, "DataCr")) != nullptr; };
    Text json, error;
    bool fromBackup;
    if (SafeJsonFile::TryReadPrimaryOrBackup(path, read, json, fromBackup, error)) {
        InstDataKlas = loaded;
        if (fromBackup) {
            Log::Warning("Główny save był uszkodzony. Wczytano ostatnią poprawną kopię zapasową.");
            // The unreadable main file is copied aside before the backup's text replaces it. If
            // the copy fails, the path stays in brokenFiles and SaveZmienne tries again before it
            // writes.
            brokenFiles = {path};
            if (!KeepBrokenFilesAside()) error = "the broken file cannot be copied aside";
            else if (SafeJsonFile::TryWrite(path, *json, IsValidPlayerDataJson, error)) error = std::nullopt;
            // error was cleared if the rewrite succeeded, so this reports only a failed copy or a
            // failed write. Play goes on with the backup's record in either case.
            if (error) Log::Error("Nie udało się odtworzyć głównego save'a z kopii: " + *error);
        }
    } else {
        // Both paths are listed before the save below, which must preserve them before it writes
        // the empty record.
        brokenFiles = {path, path + ".backup"};
        if (error) Log::Error("Nie udało się odczytać save'a ani jego kopii. Zachowano uszkodzony plik. " + *error);
        InstDataKlas->Reset();
        // Without the event, so no listener of BeforeSaveZmienne fills the record that was just
        // reset.
        SaveZmienne(false);
    }
    // Loading may have put a different object into InstDataKlas, and the holder has to follow it.
    PlayerDataHolder = InstDataKlas;
    GameplayMilestones::Report(MilestoneKind::SaveLoaded);
}

// Whatever could not be read (broken, or only locked) stays until its bytes are safe under another name.
bool DataCr::KeepBrokenFilesAside() {
    // Drops each path whose copy succeeded and keeps the others for the next attempt. An empty
    // list returns true, so ordinary saves pass straight through.
    std::erase_if(brokenFiles, SafeJsonFile::PreserveCorruptCopy);
    return brokenFiles.empty();
}

// The same reader as in loading, so a text that passes this check before or during a write can
// also be loaded again.
bool DataCr::IsValidPlayerDataJson(const std::string& json) { return PlayerData::Read(json, "DataCr") != nullptr; }

// --- Saving

void DataCr::SaveZmienne(bool wywolajBeforeSave) {
    FinishWrites(false);
    // Set after FinishWrites, which may have just set it to true for an earlier write.
    lastSaveSucceeded = false;
    Log::Message("SaveZmienne");
    for (const auto& [name, member] : InstDataKlas->DictMyZaloganci) {
        if (member) Log::Message("SaveZmienne_DicttIleZalogantow-" + name + " Zdrowie: " + std::to_string(member->Zdrowie));
    }
    if (wywolajBeforeSave) Actions::BeforeSaveZmienne.RaiseGuarded();   // one that fails must not cost the player the rest
    // Raised for saves without the event too, and after it, so its listeners see what the others
    // have put into the record.
    BeforeWriting.Raise(*InstDataKlas);
    Log::Message("SaveZmienne  wywolajBeforeSave " + YesNo(wywolajBeforeSave));
    // Raised before serialising so that the file carries the new number. It stops at the largest
    // int, as going past it would be undefined.
    if (InstDataKlas->Kroki < std::numeric_limits<int>::max()) ++InstDataKlas->Kroki;
    PlayerDataHolder = InstDataKlas;

    // Until the unreadable files are copied aside nothing is written, as the write could destroy
    // their last copy.
    if (!KeepBrokenFilesAside()) {
        return Fail("Błąd bezpiecznego zapisu JSON: the broken file cannot be copied aside");
    }
    std::string json;
    try {
        json = ToJson(*InstDataKlas);
    } catch (const std::exception& error) {
        // No write was queued, so the file on disk stays as it was.
        return Fail("Błąd serializacji zapisu JSON: " + std::string(error.what()));
    }
    // Counts UTF-16 units, not bytes, and the shifts round down: 300000 units are logged as 292 KB
    // and 0 MB.
    size_t length = Utf16Length(json);
    Log::Message("SaveZmienne - Rozmiar JSON po usunięciu formatowania: " + std::to_string(length >> 10) + " KB (~" +
                 std::to_string(length >> 20) + " MB)");
    // json is moved away here, so anything that needs the text must come before this line.
    writes.push_back(SafeJsonFile::WriteSoon(path, std::move(json), IsValidPlayerDataJson));
}

bool DataCr::LastLocalSaveSucceeded() {
    // May block the caller for as long as the queued writes take.
    FinishWrites(true);
    return lastSaveSucceeded;
}

// Handles writes oldest first. Without wait it stops at the first unfinished one, even if later
// ones are done; with wait, get blocks until each is finished.
void DataCr::FinishWrites(bool wait) {
    while (!writes.empty()) {
        if (!wait && writes.front().wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        SafeJsonFile::Outcome outcome = writes.front().get();
        writes.pop_front();
        // A success counts only when no write is left behind it: of two good writes the first
        // gives false, the second true. If the second fails, the flag ends false.
        lastSaveSucceeded = outcome.written && writes.empty();
        if (!outcome.written) {
            Fail("Błąd bezpiecznego zapisu JSON: " + outcome.error.value_or(""));
            continue;
        }
        // Ends the row of failures, so the next one is told to the player again.
        failing = false;
        UploadSoon();
    }
}

// The player hears of the first failure in a row: the disk may be full for hours.
void DataCr::Fail(const std::string& why) {
    Log::Error(why);
    if (!std::exchange(failing, true)) tellOfFailure = true;
}

void DataCr::SaveZmienneWithDelley(bool wywolajBeforeSave) {
    // Each request restarts the wait. With a saveDelay of 2, requests at 10 and 11 lead to one
    // save at 13, and requests that keep coming faster than that keep putting it off.
    lastSaveRequestTime = Time::Now();
    if (pendingSave) return;   // the first request of a burst decides about the event
    pendingSave = true;
    pendingWithEvent = wywolajBeforeSave;
}

// Resets memory only; the file keeps the old record until the next save. Delete writes the reset
// record as well.
void DataCr::RestujDane() { InstDataKlas->Reset(); }

void DataCr::Delete() {
    Log::Message("Delete");
    InstDataKlas->Reset();
    SaveZmienne(false);
}

Routine DataCr::ZresetujGre() {
    // Clears no data itself, it only returns to the main menu after a tenth of a second.
    co_await Seconds(0.1f);
    Scenes::Load("MainMenu_Parallax");
}

// --- Values under keys

void DataCr::SaveInt(const std::string& Key, int Value) { InstDataKlas->IntDict[Key] = Value; }
int DataCr::LoadInt(const std::string& Key) const { return InstDataKlas->IntDict->Get(Key); }
void DataCr::UsunDaneZInt(const std::string& Key) { InstDataKlas->IntDict->Remove(Key); }

void DataCr::SaveBool(const std::string& Key, bool Value) { InstDataKlas->BoolDict[Key] = Value; }
bool DataCr::LoadBool(const std::string& Key) const { return InstDataKlas->BoolDict->Get(Key); }
void DataCr::UsunDaneZBool(const std::string& Key) { InstDataKlas->BoolDict->Remove(Key); }

void DataCr::SaveFloat(const std::string& Key, float Value) { InstDataKlas->FloatDict[Key] = Value; }
float DataCr::LoadFloat(const std::string& Key) const { return InstDataKlas->FloatDict->Get(Key); }

void DataCr::SaveString(const std::string& Key, const std::string& Value) { InstDataKlas->StringDict[Key] = Value; }
std::string DataCr::LoadString(const std::string& Key) const { return InstDataKlas->StringDict->Get(Key).value_or(""); }
void DataCr::UsunDaneZString(const std::string& Key) { InstDataKlas->StringDict->Remove(Key); }

void DataCr::SaveListInt(const std::string& Key, List<int> Value) { InstDataKlas->IntListDict[Key] = std::move(Value); }
List<int> DataCr::LoadListInt(const std::string& Key) const {
    if (auto list = InstDataKlas->IntListDict->Get(Key)) return list;   // a saved null counts as missing
    // The new list is not entered in the record, so changes to it must be handed back through
    // SaveListInt.
    return New;
}
void DataCr::SaveListString(const std::string& Key, List<std::string> Value) { InstDataKlas->StringListDict[Key] = std::move(Value); }
List<std::string> DataCr::LoadListString(const std::string& Key) const {
    if (auto list = InstDataKlas->StringListDict->Get(Key)) return list;   // a saved null counts as missing
    return New;
}

void DataCr::SaveDateTime(const std::string& Key, DateTime Value) { InstDataKlas->DateTimeDict[Key] = Value.Text(); }
DateTime DataCr::LoadDataTime(const std::string& Key) const {
    // A missing or unreadable time becomes the current one; CzyDatatTimeZawietaKlucz tells whether
    // the key exists.
    return DateTime::Parse(InstDataKlas->DateTimeDict->Get(Key).value_or("")).value_or(DateTime::UtcNow());
}
bool DataCr::CzyDatatTimeZawietaKlucz(const std::string& Key) const { return InstDataKlas->DateTimeDict->Contains(Key); }
void DataCr::UsunDaneZDataTime(const std::string& Key) { InstDataKlas->DateTimeDict->Remove(Key); }

void DataCr::SaveSpaceShipData(const std::string& Key, Shared<SpaceShip_Data> Value) { InstDataKlas->SpaceShipDataDict[Key] = std::move(Value); }
// No fresh record is made up for a missing key here, unlike with lists, so callers have to deal
// with its absence.
Shared<SpaceShip_Data> DataCr::LoadSpaceShipData(const std::string& Key) const { return InstDataKlas->SpaceShipDataDict->Get(Key); }
bool DataCr::CzyJestSpaceShipData(const std::string& Key) const { return InstDataKlas->SpaceShipDataDict->Contains(Key); }
void DataCr::UsunSpaceShipData(const std::string& Key) { InstDataKlas->SpaceShipDataDict->Remove(Key); }
void DataCr::UsunWszystkieDaneOStatku() { InstDataKlas->SpaceShipDataDict->Clear(); }

void DataCr::SavePlanetData(const std::string& Key, Shared<PlanetaData> Value) {
    // Null and planets that aren't mining planets are ignored without notice, and an entry already
    // stored under the key stays unchanged.
    if (Value && Value->IsMiningPlanet) InstDataKlas->PlanetaDataDict[Key] = std::move(Value);
}
Shared<PlanetaData> DataCr::LoadPlanetData(const std::string& Key) const { return InstDataKlas->PlanetaDataDict->Get(Key); }
bool DataCr::CzyJestPlanetData(const std::string& Key) const { return InstDataKlas->PlanetaDataDict->Contains(Key); }
void DataCr::UsunPlanetData(const std::string& Key) { InstDataKlas->PlanetaDataDict->Remove(Key); }

void DataCr::SaveDaneMiesca(const std::string& Key, Shared<Dane_Miejsca> Value) { InstDataKlas->DaneMiescDict[Key] = std::move(Value); }
Shared<Dane_Miejsca> DataCr::LoadDaneMiesca(const std::string& Key) const { return InstDataKlas->DaneMiescDict->Get(Key); }
// Looks among the place records in DaneMiescDict; planet records are asked for with
// CzyJestPlanetData.
bool DataCr::CzyJestPlanetDataCr(const std::string& Key) const { return InstDataKlas->DaneMiescDict->Contains(Key); }
void DataCr::UsunDaneMiejsca(const std::string& Key) { InstDataKlas->DaneMiescDict->Remove(Key); }
void DataCr::UsunWszystkieDaneMiejsc() { InstDataKlas->DaneMiescDict->Clear(); }

void DataCr::SaveDabeOLudku(const std::string& name, Shared<ZalogantData> data) {
    // data must not be null, as its Zdrowie is read here, and this has to happen before the move
    // below.
    Log::Message("SaveDabeOLudku " + name + " Life: " + std::to_string(data->Zdrowie));
    InstDataKlas->DictMyZaloganci[name] = std::move(data);
}
bool DataCr::CzyTakiLudekIstniatje(const std::string& name) const { return InstDataKlas->DictMyZaloganci->Contains(name); }
