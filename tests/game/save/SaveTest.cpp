/*
 * Checks what keeps a player's game through damaged files, failed writes and a killed process.
 * FromJson and ToJson turn text into PlayerData and back, SafeJsonFile puts text on disk with a
 * backup, and DataCr holds the live record and saves it under the path that SaveSlotService gives
 * for the slot. These classes meet in the same files and preferences, so a test often lays a file
 * in the slot first and then opens a store on it. DataCr::instance refers to one store, so the old
 * one is destroyed before the next is opened.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/ptrace.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <set>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/math/Random.h"
#include "engine/object/Record.h"
#include "game/common/Actions.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/GameSettingsService.h"
#include "game/save/records/AchievementState.h"
#include "game/save/records/GridPlacement.h"
#include "game/save/records/LeaderboardState.h"
#include "game/save/records/PlanetaData.h"
#include "game/save/records/PlanetCell.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SaveSlotService.h"
#include "tests/support/Way.h"

namespace {

// The path is resolved against the working directory, so the tests must be started from the folder
// that holds tests/.
std::string StoredGame() { return Files::Read(std::filesystem::absolute("tests/game/fixtures/saved-game.json")); }

// A store in a scene of its own, with whatever lies in the slot.
Ref<DataCr> OpenStore() { return Object::Create("Store")->Add<DataCr>(); }

// Looks at the prefix alone, so a test decides by its text what counts as valid. A cut text passes
// too, which is why whole texts are compared as well.
bool IsGood(const std::string& text) { return text.starts_with("good"); }

}

// --- The form of saved games: players have files like this one

TEST(SavedGame, ReadsAndWritesTheSameText) {
    Play play;
    std::string stored = StoredGame();
    Shared<PlayerData> data = FromJson<PlayerData>(stored);
    ASSERT_TRUE(data);
    EXPECT_EQ(data->DictMyZaloganci["Johny 012"]->Zdrowie, 8);
    EXPECT_EQ(data->StringDict["Uwagi"], "Zażółć \"gęślą\" jaźń\n👨‍🚀");
    // A null string is not an empty one: it is read as no text and must be written back as null.
    EXPECT_FALSE(data->StringDict["Puste"]);
    EXPECT_EQ(data->PoziomZdobyciaArea[2], 0.75f);
    EXPECT_EQ(data->PlanetaDataDict["MiningPlanet-area-3"]->gridData.size(), 0u);
    // Compares the whole text, so a field that is added, renamed or written in another order fails
    // here, as it would change the form of players' files.
    EXPECT_EQ(ToJson(*data, true) + "\n", stored);
    std::string compact = ToJson(*data);
    // Uwagi holds a line break, yet none may appear in compact text: it has to be written as an
    // escape.
    EXPECT_EQ(compact.find_first_of("\n\r"), std::string::npos);
    EXPECT_EQ(compact.substr(0, 40), R"({"SeedSwiata":123456789,"Achievements":{)");
}

TEST(SavedGame, OldAndDamagedRecordsGetWhatTheyLack) {
    Play play;
    // Mixes fields that are missing, null, out of range or unknown. The null collections come back
    // usable and a PoziomTrudnosci of 0 becomes 1, while Achievements, missing here, stays null.
    Shared<PlayerData> old = FromJson<PlayerData>(R"({"Level":4,"OdblokowanyLevel":6,"PoziomTrudnosci":0,"Unknown":[{}],
        "FloatDict":{"a":1.0,"b":1E-05,"c":"NaN"},"StringListDict":null,"ItemsUnlock":null,"EquipedItems":null,"PoziomZdobyciaArea":null,
        "CharacterEquipData":null,"DaneMiescDict":{"MyShip":{"DictInt":null}},"Leaderboards":{"ExpeditionKillReceipts":null}})");
    EXPECT_EQ(old->SeedSwiata, 0);
    EXPECT_FALSE(old->Achievements);
    EXPECT_EQ(old->PoziomTrudnosci, 1);
    EXPECT_EQ(old->RouteGenerationStartArea, 7);
    EXPECT_EQ(old->ShipAttacks->AttacksStarted, 0);
    EXPECT_TRUE(old->PlayerZalogData->JestemPlayerem);
    EXPECT_EQ(old->FloatDict["b"], 1e-5f);
    EXPECT_TRUE(std::isnan(old->FloatDict["c"]));
    EXPECT_TRUE(old->StringListDict && old->ItemsUnlock && old->EquipedItems && old->PoziomZdobyciaArea && old->CharacterEquipData);
    EXPECT_TRUE(old->DaneMiescDict["MyShip"]->DictInt && old->Leaderboards->ExpeditionKillReceipts && old->MapRouteChoices);
    // NaN is not equal to itself, hence isnan; it must also survive being written and read again.
    EXPECT_TRUE(std::isnan(FromJson<PlayerData>(ToJson(*old))->FloatDict["c"]));

    // Damaged achievements or bests cost only themselves.
    old = FromJson<PlayerData>(R"({"Level":4,"Achievements":{"ModulesBuilt":3,"Unlocked":"x"},"Leaderboards":7,"Stage":2})");
    // Stage stands after both damaged fields, so 4 + 2 = 6 shows that reading went on past them.
    EXPECT_EQ(old->Level + old->Stage, 6);
    // Inside the damaged record the good field is kept: ModulesBuilt survives beside an Unlocked
    // of the wrong type.
    EXPECT_EQ(old->Achievements->ModulesBuilt, 3);
    EXPECT_TRUE(old->Leaderboards && old->Leaderboards->ExpeditionKillReceipts);

    // The text null is valid and gives an empty pointer, so a caller must test for it; the texts
    // below throw instead.
    EXPECT_FALSE(FromJson<PlayerData>("null"));
    // Empty and cut text, a root that is no object, wrong types, a number beyond int (4000000000 >
    // 2147483647) and text left over after the closing brace.
    for (const char* broken : {"", "{", "[]", "7", R"({"Level":"x"})", R"({"Level":4000000000})", R"({"IntDict":[]})", R"({"Level":1} x)"}) {
        EXPECT_THROW(FromJson<PlayerData>(broken), JsonError) << broken;
    }
}

TEST(SavedGame, LeavesOutWhatItsRecordsSay) {
    Play play;
    PlanetaData planet;
    Shared<PlanetCell> cell = New;
    planet.gridData->emplace_back(Cell(1, 2, 0), PlacmentData({Cell(1, 2, 0)}, 5, 7, cell));
    std::string text = ToJson(planet);
    EXPECT_NE(text.find(R"("gridData":[{"PosX":1,"PosY":2,"PosZ":0,"Data":{"SerializedOccupiedPositions":[{"x":1,"y":2,"z":0}],"ObiektKomorki":{)"
                        R"("PozycjaNaGridzie2D_serialized":{"x":0,"y":0},)"), std::string::npos) << text;
    EXPECT_NE(text.find(R"("Resource":null,"warstwy":null},"ID":5,"PlacedObjectIndex":7}}])"), std::string::npos) << text;
    Shared<PlanetaData> again = FromJson<PlanetaData>(text);
    ASSERT_EQ(again->gridData.size(), 1u);
    // The text holds ID 5 but reading gives 0: ID is written and not read back, while the
    // positions are restored from their serialized form.
    EXPECT_EQ(again->gridData[0].Data.ID, 0);
    EXPECT_EQ(again->gridData[0].Data.OccupiedPositions(), std::vector{Cell(1, 2, 0)});
    // A mining planet is written without its grid, even though the cell added above is still in
    // memory.
    planet.IsMiningPlanet = true;
    EXPECT_EQ(ToJson(planet).find("gridData"), std::string::npos);
}

TEST(SavedGame, PlanetSeedsAndLeechesFollowTheirRules) {
    PlayerData data;
    // Before SeedSwiata is set, the planet's own seed comes back as it is, even a negative one.
    EXPECT_EQ(data.GetPlanetAppearanceSeed(-5, "Zefir"), -5);
    data.SeedSwiata = 1;
    EXPECT_EQ(data.GetPlanetAppearanceSeed(0, {}), data.GetPlanetAppearanceSeed(0, ""));
    EXPECT_NE(data.GetPlanetAppearanceSeed(0, "Zefir"), data.GetPlanetAppearanceSeed(0, "Zefiż"));
    // h = (1 ^ basis) * prime, then the same with the planet's seed 2, by hand.
    EXPECT_EQ(data.GetPlanetAppearanceSeed(2, {}), static_cast<int>((((1u ^ 2166136261u) * 16777619u) ^ 2u) * 16777619u & 0x7fffffffu));

    ShipAttackProgress attacks;
    EXPECT_FALSE(attacks.ShouldSpawnPirateLeech(1, 0));
    for (int started = 1; started <= 5; ++started) {
        attacks.RecordAttackStarted();
        // The arguments stay the same in all five rounds; the answer is no for 1 to 4 and yes at
        // 5, so here the count of attacks decides.
        EXPECT_EQ(attacks.ShouldSpawnPirateLeech(0, 0.5f), started == 5);
    }
    attacks.RecordPirateLeechAppeared();
    // Once the leech has appeared the answer is no, although five attacks were reached.
    EXPECT_FALSE(attacks.ShouldSpawnPirateLeech(1, 0));
}

// --- The file that survives

TEST(SafeJsonFile, KeepsTheLastGoodTextWhateverHappens) {
    Play play;
    const std::string path = Files::Folder() + "/deep/save.json";
    Text text, error;
    bool fromBackup;
    // No file at all is not an error: the call returns false and leaves error empty, which tells
    // an unused path from a damaged one.
    EXPECT_FALSE(SafeJsonFile::TryReadPrimaryOrBackup(path, IsGood, text, fromBackup, error));
    EXPECT_FALSE(error);

    EXPECT_TRUE(SafeJsonFile::TryWrite(path, "good 1", IsGood, error));
    EXPECT_FALSE(Files::Exists(path + ".backup"));
    // The second good write turns the former text into the backup; the first had nothing to back
    // up.
    EXPECT_TRUE(SafeJsonFile::TryWrite(path, "good 2", IsGood, error));
    EXPECT_EQ(Files::Read(path + ".backup"), "good 1");

    EXPECT_FALSE(SafeJsonFile::TryWrite(path, "bad", IsGood, error));
    EXPECT_EQ(error, "Temporary save did not pass JSON validation.");
    // A check that throws counts as a refusal: the exception's text ends in error and the caller
    // sees no exception.
    EXPECT_FALSE(SafeJsonFile::TryWrite(path, "good", [](const std::string&) -> bool { throw std::runtime_error("no"); }, error));
    EXPECT_EQ(error, "no");
    EXPECT_FALSE(Files::Exists(path + ".tmp"));
    EXPECT_EQ(Files::Read(path), "good 2");

    Files::Write(path, "broken by something");
    EXPECT_TRUE(SafeJsonFile::TryReadPrimaryOrBackup(path, IsGood, text, fromBackup, error));
    EXPECT_TRUE(fromBackup);
    EXPECT_EQ(text, "good 1");
    EXPECT_TRUE(SafeJsonFile::TryWrite(path, "good 3", IsGood, error));
    EXPECT_EQ(Files::Read(path + ".backup"), "good 1");   // never the broken one

    Files::Write(path, "broken");
    Files::Delete(path + ".backup");
    EXPECT_FALSE(SafeJsonFile::TryReadPrimaryOrBackup(path, IsGood, text, fromBackup, error));
    EXPECT_EQ(error, "Primary: JSON validation failed; backup: missing");
    // Two broken primaries were met, and both are kept aside under names of their own.
    EXPECT_EQ(Files::List("deep", "save.json.corrupt-*").size(), 2u);
}

TEST(SafeJsonFile, AFullDiskCostsNothingOld) {
    Play play;
    const std::string path = Files::Folder() + "/save.json";
    Text error;
    ASSERT_TRUE(SafeJsonFile::TryWrite(path, "good 1", IsGood, error));
    ASSERT_TRUE(SafeJsonFile::TryWrite(path, "good 2", IsGood, error));
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    rlimit full = usual;
    // Lowers the soft limit alone; the hard limit stays, so the usual value can be set again.
    full.rlim_cur = 4096;
    // Past the limit the kernel sends SIGXFSZ, which would end the process. When it is ignored,
    // the write fails with an error, much as on a full disk.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    bool written = SafeJsonFile::TryWrite(path, "good " + std::string(100000, 'x'), IsGood, error);
    // Restored before the checks, since the limit holds for the whole process, test reports
    // included.
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_FALSE(written);
    EXPECT_TRUE(error);
    EXPECT_EQ(Files::Read(path), "good 2");
    EXPECT_EQ(Files::Read(path + ".backup"), "good 1");
    // The two are the primary and the backup; no half-written temporary file may stay.
    EXPECT_EQ(Files::List("", "save.json*").size(), 2u);
}

// Ends a process that saves at each of its system calls in turn.
TEST(SafeJsonFile, AKilledSaveLeavesTheOldOrTheNewGame) {
    // For call = 1, 2, 3 and so on, a child starts the same save and is killed at that stop. The
    // files it leaves are then read as a starting game would read them. The loop ends with the
    // first run in which the child gets to its end.
    Play play;
    const std::string path = Files::Folder() + "/save.json", before = "good old " + std::string(50000, 'o'), after = "good new " + std::string(70000, 'n');
    Text error;
    int olds = 0, news = 0;
    for (int call = 1;; ++call) {
        for (const char* ending : {"", ".backup", ".tmp"}) Files::Delete(path + ending);
        // This text lands in the backup. It would pass IsGood, but falling back to it fails the
        // check below, since a finished save would be lost.
        ASSERT_TRUE(SafeJsonFile::TryWrite(path, "good older", IsGood, error));
        ASSERT_TRUE(SafeJsonFile::TryWrite(path, before, IsGood, error));
        pid_t child = fork();
        if (child == 0) {
            ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
            // Stops the child before its save, so the parent starts counting from a known point.
            raise(SIGSTOP);
            bool written = SafeJsonFile::TryWrite(path, after, IsGood, error);
            // Leaves at once, without the exit handlers that the child copied from the test
            // process.
            _exit(written ? 0 : 1);
        }
        int status;
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSTOPPED(status));
        // It stops on entering and on leaving each call.
        for (int stop = 0; stop < call && WIFSTOPPED(status); ++stop) {
            if (ptrace(PTRACE_SYSCALL, child, nullptr, nullptr) != 0) GTEST_SKIP() << "no process may be traced here";
            waitpid(child, &status, 0);
        }
        bool finished = WIFEXITED(status);
        if (!finished) {
            kill(child, SIGKILL);
            waitpid(child, &status, 0);
        }
        Text found;
        bool fromBackup;
        ASSERT_TRUE(SafeJsonFile::TryReadPrimaryOrBackup(path, IsGood, found, fromBackup, error)) << "call " << call << ": " << error.value_or("");
        // Whole texts are compared because IsGood would pass a cut one. They differ in length as
        // well, 50009 against 70009 characters.
        ASSERT_TRUE(found == before || found == after) << "call " << call;
        ++(found == before ? olds : news);
        if (finished) break;
    }
    EXPECT_GT(olds, 20);
    // The finished run gives at most one new game, so more than one means that a killed save also
    // left the new text whole.
    EXPECT_GT(news, 1);
}

TEST(SavedGame, DamagedFilesNeverCrashTheReader) {
    Play play;
    const std::string good = ToJson(*FromJson<PlayerData>(StoredGame()));
    // Thousands of refused texts would flood the log, so lesser messages are silenced until the
    // test ends.
    Log::lowest = Log::Kind::Exception;
    for (int i = 0; i < 4000; ++i) {
        std::string text = good;
        // One text in four is cut at a random length, one is a short run of noise, and the other
        // two get a few bytes changed. The loop stops on empty text, which has no byte to change.
        if (i % 4 == 0) text.resize(static_cast<size_t>(Random::Range(0, static_cast<int>(good.size()))));
        if (i % 4 == 3) text.assign(static_cast<size_t>(Random::Range(0, 300)), ' ');
        for (int flips = i % 4 == 0 ? 0 : i % 4 == 3 ? 300 : Random::Range(1, 6); flips > 0 && !text.empty(); --flips) {
            text[static_cast<size_t>(Random::Range(0, static_cast<int>(text.size())))] = static_cast<char>(Random::Range(0, 256));
        }
        // The result is ignored, since a changed byte may still leave valid JSON; what counts is
        // that the call returns.
        DataCr::IsValidPlayerDataJson(text);
    }
    // About a million open brackets: a reader that recurses without a depth limit would run out of
    // stack.
    DataCr::IsValidPlayerDataJson(std::string(1 << 20, '['));
    Log::lowest = Log::Kind::Message;
}

// --- The store

TEST(DataCr, ANewGameIsWrittenAndComesBack) {
    Play play;
    Ref<DataCr> store = OpenStore();
    EXPECT_EQ(DataCr::instance, store);
    // Opening an empty slot already writes the new game, which is why the revision is 1 before the
    // test saves anything.
    EXPECT_TRUE(store->LastLocalSaveSucceeded());
    EXPECT_EQ(store->InstDataKlas->Kroki, 1);
    store->SaveInt("Ruda", 7);
    // The stored form has whole seconds, so the 0.75 is dropped and 14:05:09 comes back.
    store->SaveDateTime("When", DateTime(2026, 3, 7, 14, 5, 9) + TimeSpan::FromSeconds(0.75));
    store->SaveString("Bad date", "x");
    EXPECT_EQ(store->LoadInt("missing"), 0);
    // A missing list comes back as a loose empty one: what is pushed into it does not reach the
    // record.
    store->LoadListString("missing")->push_back("x");
    EXPECT_FALSE(store->InstDataKlas->IntDict->Contains("missing") || store->InstDataKlas->StringListDict->Contains("missing"));
    Shared<PlanetaData> planet = New;
    store->SavePlanetData("Zefir", planet);
    EXPECT_FALSE(store->CzyJestPlanetData("Zefir"));
    store->SaveZmienne(true);
    EXPECT_TRUE(store->LastLocalSaveSucceeded());

    DestroyNow(store->object);
    EXPECT_FALSE(DataCr::instance);
    store = OpenStore();
    EXPECT_EQ(store->LoadInt("Ruda"), 7);
    EXPECT_EQ(store->InstDataKlas->DateTimeDict["When"], "03/07/2026 14:05:09");
    EXPECT_EQ(store->LoadDataTime("When"), DateTime(2026, 3, 7, 14, 5, 9));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST(DataCr, ANullListIsAnEmptyOneAndTheRevisionNeverWraps) {
    Play play;
    Ref<DataCr> data = Object::Create("Data")->Add<DataCr>();
    data->InstDataKlas->IntListDict["a"] = nullptr;
    data->InstDataKlas->StringListDict["a"] = nullptr;
    EXPECT_TRUE(data->LoadListInt("a")->empty() && data->LoadListString("a")->empty());
    // One step up from the largest int would overflow. The revision has to stay positive, because
    // it is compared with that of the cloud copy.
    data->InstDataKlas->Kroki = std::numeric_limits<int>::max();
    data->SaveZmienne(false);
    EXPECT_GT(data->InstDataKlas->Kroki, 0);
}

TEST(DataCr, ABurstOfRequestsGivesOneSaveAndQuittingLosesNone) {
    // Declared before play, so it is still alive while the store and its handlers are torn down.
    int events = 0;
    Play play;
    Ref<DataCr> store = OpenStore();
    Actions::BeforeSaveZmienne.Add(store.get(), [&events] { ++events; });
    auto revision = [&] { return store->InstDataKlas->Kroki; };
    store->SaveZmienneWithDelley(true);
    play.Run(4);
    store->SaveZmienneWithDelley(false);
    // 4 + 5.9 = 9.9 seconds after the first request nothing is saved; at 10.1 there is one save.
    // The second request neither put it off nor added another.
    play.Run(5.9f);
    EXPECT_EQ(revision(), 1);
    play.Run(0.2f);
    EXPECT_EQ(revision(), 2);
    // The first request passed true and the later one false; the event is still raised, so a later
    // false does not cancel it.
    EXPECT_EQ(events, 1);

    store->SaveInt("last", 1);
    store->SaveZmienneWithDelley(false);
    // A pause writes the waiting save at once instead of after the delay, because a paused game
    // may never run again.
    Engine::paused.Raise(true);
    EXPECT_EQ(revision(), 3);
    EXPECT_EQ(events, 2);   // everybody writes down what they hold
    Engine::paused.Raise(true);
    EXPECT_EQ(revision(), 3);   // nothing was done since
    EXPECT_EQ(FromJson<PlayerData>(Files::Read(SaveSlotService::GetSavePath(0)))->IntDict["last"], 1);
}

TEST(DataCr, BrokenFilesAreRepairedOrKeptAside) {
    Play play;
    const std::string path = SaveSlotService::GetSavePath(0);
    std::string good = ToJson(*FromJson<PlayerData>(StoredGame()));
    Files::Write(path, good.substr(0, 1000));
    Files::Write(path + ".backup", good);
    Ref<DataCr> store = OpenStore();
    EXPECT_EQ(store->InstDataKlas->Kroki, 340);
    // The primary is repaired from the backup as the store opens, without waiting for the next
    // save.
    EXPECT_EQ(Files::Read(path), good);
    EXPECT_TRUE(play.LogHas("Wczytano ostatnią poprawną kopię zapasową."));

    DestroyNow(store->object);
    Files::Write(path, "{1");
    Files::Write(path + ".backup", "{2");
    store = OpenStore();
    EXPECT_EQ(store->InstDataKlas->Level, 1);
    EXPECT_TRUE(store->LastLocalSaveSucceeded());
    store->SaveZmienne(false);
    EXPECT_TRUE(store->LastLocalSaveSucceeded());
    std::set<std::string> kept;
    // Compares contents, since a name matches by pattern alone. The cut game and both short texts
    // differ, so a lost one would show.
    for (const std::string& name : Files::List("", "*.corrupt-*")) kept.insert(Files::Read(name));
    EXPECT_EQ(kept, (std::set<std::string>{good.substr(0, 1000), "{1", "{2"}));
}

TEST(DataCr, AFullDiskIsToldOnce) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const std::string inTheWay = SaveSlotService::GetSavePath(0) + ".tmp";
    // A folder of this name blocks the temporary file, so the save fails although the disk has
    // room.
    Files::CreateFolder(inTheWay);
    DataCr& store = *DataCr::instance;
    store.SaveZmienne(true);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_ShortInfo"); }, 2));
    play.Run(1.5f);
    play.Picture("save-failed");
    EXPECT_TRUE(play.RunUntil([&] { return !play.IsOpen("UI_ShortInfo"); }));
    // The second failure in a row must stay quiet, or the player would be told again at each save.
    store.SaveZmienne(true);
    play.Run(0.5f);
    EXPECT_FALSE(play.IsOpen("UI_ShortInfo"));
    std::filesystem::remove(inTheWay);
    store.SaveZmienne(true);
    EXPECT_TRUE(store.LastLocalSaveSucceeded());
}

TEST(DataCr, NothingIsWrittenOverAFileThatCannotBeReadOrCopied) {
    Play play;
    const std::string path = SaveSlotService::GetSavePath(0);
    std::filesystem::create_symlink("/proc/self/mem", path);   // is there, and cannot be read
    Ref<DataCr> store = OpenStore();
    EXPECT_FALSE(store->LastLocalSaveSucceeded());
    store->SaveZmienne(false);
    EXPECT_FALSE(store->LastLocalSaveSucceeded());
    // Looks at the link itself, not at its target: a file renamed over the path would have taken
    // the link's place.
    EXPECT_TRUE(std::filesystem::is_symlink(path));
    std::filesystem::remove(path);
    store->SaveZmienne(false);
    EXPECT_TRUE(store->LastLocalSaveSucceeded());
}

TEST(DataCr, AFailedWriteIsToldAndTheNextOneCarriesOn) {
    Play play;
    Ref<DataCr> store = OpenStore();
    const std::string path = SaveSlotService::GetSavePath(0);
    EXPECT_TRUE(store->LastLocalSaveSucceeded());
    std::filesystem::create_directory(path + ".tmp");
    store->SaveZmienne(false);
    EXPECT_FALSE(store->LastLocalSaveSucceeded());
    std::filesystem::remove(path + ".tmp");
    store->SaveZmienne(false);
    EXPECT_TRUE(store->LastLocalSaveSucceeded());
    // The new game is 1, the failed save makes it 2 and the next one 3, so the revision also
    // climbs when a write fails.
    EXPECT_EQ(FromJson<PlayerData>(Files::Read(path))->Kroki, 3);
}

TEST(Dane_Miejsca_Manager, KeepsThePlacesApart) {
    Play play;
    Ref<DataCr> store = OpenStore();
    Ref<Dane_Miejsca_Manager> places = Object::Create("Places")->Add<Dane_Miejsca_Manager>();
    Shared<Dane_Miejsca> ship = New;
    ship->DictInt["a"] = 1;
    store->SaveDaneMiesca("MyShip", ship);
    places->NameMiejsca = "MyShip";
    // No record is loaded yet, so this value must not lead to one that replaces the ship's.
    places->SaveInt("early", 1);
    store->SaveZmienne(true);   // before the place is loaded: the stored record stays
    EXPECT_EQ(store->LoadDaneMiesca("MyShip"), ship);

    places->LoadDane();
    EXPECT_EQ(places->LoadInt("a"), 1);
    places->SaveInt("a", 2);
    // LoadDane works on the stored record itself and not on a copy, so the change shows through
    // ship.
    EXPECT_EQ(ship->DictInt["a"], 2);

    places->NameMiejsca = "Zefir";
    store->SaveZmienne(true);   // still the ship's record
    // A new name does not switch records; the loaded one stays in use until LoadDane is called.
    EXPECT_FALSE(store->CzyJestPlanetDataCr("Zefir"));
    places->LoadDane();
    EXPECT_EQ(places->LoadInt("a"), 0);
    // With false the places are not asked for their data, so Zefir reaches the store with the next
    // save, which passes true.
    store->SaveZmienne(false);
    EXPECT_FALSE(store->CzyJestPlanetDataCr("Zefir"));
    store->SaveZmienne(true);
    EXPECT_TRUE(store->CzyJestPlanetDataCr("Zefir"));
}

// --- Slots

TEST(SaveSlotService, NamesAndSelection) {
    Play play;
    // Slots run from 0 to 2: selecting 3 is refused, while a stored index of 7 is brought down to
    // 2.
    EXPECT_FALSE(SaveSlotService::TrySelectSlot(3));
    Preferences::SetInt("SaveSlots.ActiveSlot.v1", 7);
    EXPECT_EQ(SaveSlotService::ActiveSlotIndex(), 2);
    EXPECT_EQ(SaveSlotService::GetSavePath(0), Files::Folder() + "/Data_Brindlecast.XML");
    // Names count from 1, so index 2 gives slot3. Index 0 has a file name without a number, and
    // changing it would leave players' games unfound.
    EXPECT_EQ(SaveSlotService::GetSavePath(2), Files::Folder() + "/Data_Brindlecast.slot3.json");
    EXPECT_EQ(SaveSlotService::GetGooglePlaySnapshotName(1), "duduzi2_slot2_v1");
    // The outer spaces, the tab and the angle brackets go, while the slash stays. The next line
    // shows the limit: 30 characters become 24.
    EXPECT_EQ(SaveSlotService::NormalizeSlotName(" <b>My\tship</b> "), "bMyship/b");
    EXPECT_EQ(SaveSlotService::NormalizeSlotName(std::string(30, 'x')), std::string(24, 'x'));
    // Nothing is left of this name once the brackets are gone, so the rename is refused and the
    // default name stays.
    EXPECT_FALSE(SaveSlotService::TryRenameSlot(1, "<>"));
    EXPECT_EQ(SaveSlotService::GetSlotDisplayName(1), "Save Slot 2");
    EXPECT_TRUE(SaveSlotService::TryRenameSlot(1, "Ławica"));
    Preferences::Forget();
    // The name is still found after Forget, so the rename must have stored it without a further
    // call.
    EXPECT_EQ(SaveSlotService::GetSlotDisplayName(1, "x"), "Ławica");
    SaveSlotService::MarkCloudDeletionPending(1);
    Preferences::Forget();
    EXPECT_TRUE(SaveSlotService::IsCloudDeletionPending(1));
}

TEST(SaveSlotService, AMarkOfAnEditorIsNoDamage) {
    Play play;
    // The three bytes are the UTF-8 byte order mark. The brace ends the last hex escape, as it is
    // no hex digit.
    Files::Write(SaveSlotService::GetSavePath(0), "\xef\xbb\xbf{\"Level\":4}");
    EXPECT_TRUE(SaveSlotService::InspectSlot(0).IsValid);
}

TEST(SaveSlotService, InspectsCreatesArchivesAndDeletes) {
    Play play;
    Shared<PlayerData> cloud = FromJson<PlayerData>(StoredGame());
    Text error, archive;
    const std::string path = SaveSlotService::GetSavePath(1);
    EXPECT_FALSE(SaveSlotService::InspectSlot(1).Exists);
    EXPECT_TRUE(SaveSlotService::TryCreateLocalSlotFromCloud(1, cloud, error));
    // Creating refuses a slot that is taken. Replacing accepts it and leaves a backup, which the
    // next steps rely on.
    EXPECT_FALSE(SaveSlotService::TryCreateLocalSlotFromCloud(1, cloud, error));
    EXPECT_TRUE(SaveSlotService::TryReplaceLocalSlotFromCloud(1, cloud, error));
    Files::Write(path, "{");
    // Inspecting falls back to the backup as well, but it sets nothing aside: looking at a slot
    // must not change its files.
    SaveSlotInfo info = SaveSlotService::InspectSlot(1);
    EXPECT_TRUE(info.IsValid && info.LoadedFromBackup && info.LastWriteTimeUtc);
    EXPECT_EQ(info.Level, 3);
    EXPECT_EQ(info.CrewCount, 1);
    EXPECT_EQ(info.ProgressRevision, 340);
    EXPECT_TRUE(Files::List("", "*.corrupt-*").empty());
    bool music = false;
    EXPECT_TRUE(SaveSlotService::TryGetSlotBool(1, "Music", music));
    EXPECT_TRUE(music);

    EXPECT_TRUE(SaveSlotService::TryArchiveLocalSlot(1, archive, error));
    // Both files have to move, or the backup left behind could bring the archived game back into
    // the slot.
    EXPECT_FALSE(Files::Exists(path) || Files::Exists(path + ".backup"));
    EXPECT_TRUE(Files::Exists(*archive) && Files::Exists(*archive + ".backup"));
    EXPECT_FALSE(SaveSlotService::TryArchiveLocalSlot(0, archive, error));
    Files::Write(path + ".corrupt-x", "");
    EXPECT_TRUE(SaveSlotService::TryDeleteLocalSlot(1, error));
    // Deleting succeeds with the game's own files already archived, and it spares the damaged
    // copy.
    EXPECT_EQ(Files::List("", "Data_Brindlecast.slot2*"), std::vector<std::string>{"Data_Brindlecast.slot2.json.corrupt-x"});
}

// --- Settings

TEST(GameSettingsService, MigratesOnceAndThenOnlyMirrors) {
    Play play;
    EXPECT_EQ(GameSettingsService::MusicVolume(), 0.3f);
    EXPECT_FALSE(GameSettingsService::HasPreferredControlType());
    Shared<PlayerData> old = FromJson<PlayerData>(StoredGame());
    // Three values that are not taken over as they stand: a switch with the opposite sense, a
    // volume of 0, which becomes 0.001, and a control type of 12, which is not accepted.
    old->VoiceReactionOff = true;
    old->MuzykaValume = 0;
    old->IntDict["ActiveControlType"] = 12;
    Files::Write(SaveSlotService::GetSavePath(0), ToJson(*old));
    Ref<DataCr> store = OpenStore();
    EXPECT_FALSE(GameSettingsService::VoiceReactionsEnabled());
    EXPECT_EQ(GameSettingsService::MusicVolume(), 0.001f);
    EXPECT_FALSE(GameSettingsService::HasPreferredControlType());
    EXPECT_EQ(GameSettingsService::LanguageCode(), "pl");

    GameSettingsService::SetMusicVolume(5);
    // The 5 is cut to 1, and the store's record receives the same value.
    EXPECT_EQ(store->InstDataKlas->MuzykaValume, 1);
    store->InstDataKlas->MuzykaValume = 0.5f;
    // The old values were taken over once already, so the 0.5 is not read as a setting; the record
    // is set back to 1.
    GameSettingsService::MigrateLegacyIfNeeded();
    EXPECT_EQ(store->InstDataKlas->MuzykaValume, 1);

    GameSettingsService::SetAirMomentum(ControlType::VirtualJoystickV2, 0.7f);
    // Momentum is kept apart for these control types: the 0.7 of one leaves the other at 0.5.
    EXPECT_EQ(GameSettingsService::GetAirMomentum(ControlType::KeyboardMouseV2), 0.5f);
    GameSettingsService::SetScreenRelativeDragSensitivity(0.5f);
    EXPECT_EQ(Preferences::GetFloat("Velmor.Settings.ScreenRelativeDragSensitivity"), 0.75f);
}

TEST(ZalogantData, LevelsAndColours) {
    Play play;
    ZalogantData member;
    struct Row {
        int level, health, damage;
        float rate;
    };
    // Levels go down as well as up: after 20 the row for 1 expects a health of 10 again, so the
    // values must follow from the level and not add up from call to call.
    for (Row row : {Row{20, 25, 3, 0.5f}, Row{1, 10, 1, 0.6f}, Row{5, 13, 1, 0.55f}, Row{9, 16, 2, 0.55f}, Row{25, 29, 3, 0.45f}}) {
        member.PrzeliczWlasciwosciNaPodstawieLevelUp(row.level);
        EXPECT_EQ(member.Zdrowie, row.health) << row.level;
        EXPECT_EQ(member.Damage, row.damage) << row.level;
        EXPECT_NEAR(member.FireRate, row.rate, 1e-5f) << row.level;
    }
    using enum ZalogantData::UpgradeStatType;
    EXPECT_EQ(ZalogantData::GetCoMaBycUpgradeNaPoziomie(2), Zdrowie);
    EXPECT_EQ(ZalogantData::GetCoMaBycUpgradeNaPoziomie(4), FireRate);
    EXPECT_EQ(ZalogantData::GetCoMaBycUpgradeNaPoziomie(6), Damage);
    EXPECT_FALSE(ZalogantData::GetCoMaBycUpgradeNaPoziomie(9));
    member.UstawKolor({0, 1, 1, 1});
    // Two hex digits each for red, green, blue and alpha: 0, 1, 1, 1 gives 00, FF, FF, FF.
    EXPECT_EQ(member.KolorKominezonu, "#00FFFFFF");
    EXPECT_EQ(member.PobierzKolor(), Color(0, 1, 1, 1));
    member.KolorKominezonu = "";
    EXPECT_EQ(member.PobierzKolor(), Color(0, 0, 0, 0));
}
