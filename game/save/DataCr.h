#pragma once

#include <deque>
#include <functional>
#include <future>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/save/records/PlayerData.h"
#include "game/save/SafeJsonFile.h"

// The save store: owns the saved game of the active slot while the gameplay scene lives. Subsystems keep what they like
// in it under keys of their own. Loading a missing key gives 0, false, an empty text or list, or none, and stores
// nothing; lists and records are shared, so that changing a loaded one changes the saved game.
class DataCr : public Component {
public:
    static constexpr int Order = -10000;   // loaded before anybody reads it

    using PlayerData = ::PlayerData;
    using ShipAttackProgress = ::ShipAttackProgress;

    static inline Ref<DataCr> instance;
    static inline Event<PlayerData&> BeforeWriting;   // the last chance to take out what is out of date
    static inline Event<> Replaced;                   // by its copy in the cloud: play begins anew with that

    Shared<PlayerData> InstDataKlas;       // the live record; replaced as a whole, so nobody keeps it
    Shared<PlayerData> PlayerDataHolder;   // the same
    std::string SciezkaDoXml = "/Data_Brindlecast.XML";   // of the first slot's file
    float saveDelay = 6;                                  // s of game time without a request before a delayed save

    void LoadZmienne();                             // the active slot, or a new game
    void SaveZmienne(bool wywolajBeforeSave);       // now; with `true`, everybody first writes down what they hold
    void SaveZmienneWithDelley(bool wywolajBeforeSave);
    bool LastLocalSaveSucceeded();                  // of the latest SaveZmienne; waits for the disk
    bool TakeFailure() { return std::exchange(tellOfFailure, false); }   // to write, once for any number in a row: who asks tells the player
    void RestujDane();                              // a new game, not yet saved
    void Delete();                                  // a new game, saved
    Routine ZresetujGre();                          // to the title screen
    static bool IsValidPlayerDataJson(const std::string& json);
    static DateTime UtcNow() { return DateTime::UtcNow().WholeSeconds(); }

    // Where saved games lie. Developer labs keep theirs apart.
    static std::string LocalSaveDirectory();
    static bool IsLocalSaveIsolated() { return !isolatedLocalSaveDirectory.empty(); }
    static void UseIsolatedLocalSaveDirectory(const std::string& directory);
    static void ResetIsolatedLocalSaveDirectory() { isolatedLocalSaveDirectory.clear(); }

    void SaveInt(const std::string& Key, int Value);
    int LoadInt(const std::string& Key) const;
    void UsunDaneZInt(const std::string& Key);   // removes it; so do all that begin with Usun

    void SaveBool(const std::string& Key, bool Value);
    bool LoadBool(const std::string& Key) const;
    void UsunDaneZBool(const std::string& Key);

    void SaveFloat(const std::string& Key, float Value);
    float LoadFloat(const std::string& Key) const;

    void SaveString(const std::string& Key, const std::string& Value);
    std::string LoadString(const std::string& Key) const;
    void UsunDaneZString(const std::string& Key);

    void SaveListInt(const std::string& Key, List<int> Value);
    List<int> LoadListInt(const std::string& Key) const;
    void SaveListString(const std::string& Key, List<std::string> Value);
    List<std::string> LoadListString(const std::string& Key) const;

    void SaveDateTime(const std::string& Key, DateTime Value);   // UTC, to the second
    DateTime LoadDataTime(const std::string& Key) const;         // now, when there is none
    bool CzyDatatTimeZawietaKlucz(const std::string& Key) const;
    void UsunDaneZDataTime(const std::string& Key);

    void SaveSpaceShipData(const std::string& Key, Shared<SpaceShip_Data> Value);
    Shared<SpaceShip_Data> LoadSpaceShipData(const std::string& Key) const;
    bool CzyJestSpaceShipData(const std::string& Key) const;
    void UsunSpaceShipData(const std::string& Key);
    void UsunWszystkieDaneOStatku();

    void SavePlanetData(const std::string& Key, Shared<PlanetaData> Value);   // mining planets only
    Shared<PlanetaData> LoadPlanetData(const std::string& Key) const;
    bool CzyJestPlanetData(const std::string& Key) const;
    void UsunPlanetData(const std::string& Key);

    void SaveDaneMiesca(const std::string& Key, Shared<Dane_Miejsca> Value);
    Shared<Dane_Miejsca> LoadDaneMiesca(const std::string& Key) const;
    bool CzyJestPlanetDataCr(const std::string& Key) const;
    void UsunDaneMiejsca(const std::string& Key);
    void UsunWszystkieDaneMiejsc();

    // --- Its copy at the games service (cloud/DataCrCloud.cpp). It goes up a second after a save, and comes down after the player
    // has signed in or when somebody asks.
    Shared<PlayerData> Clouddata, CachedCloudData;   // as read last; absent after a failure or when there is none
    std::function<void(const Shared<PlayerData>& data)> OnCloudDataLoaded;   // who waits for it, once
    Text LastCloudLoadError;
    bool WysylamDane = false;                        // an upload is under way, or was a moment ago
    void SendDataToCloud();
    void LoadDataFromCloud();
    void SprawdzChmure() { LoadDataFromCloud(); }
    void SkasujCloudDate();
    void NadpiszLocalDate();                         // takes the copy instead of the local game, and starts that
    std::string SnapshotName() const;                // of this slot's copy
    void LookBeforeUpload();
    // The copy may be ahead of this game: nothing goes up before both were compared. Settled is what isn't newer; else the
    // player chooses.
    void AwaitComparison();
    void SettleComparison(const Shared<PlayerData>& copy);   // none: there is no copy
    // What a player may choose between, when the copy is newer.
    Text CloudMesage, LocalMesage;
    bool OtwieramOknowCloud = false;                 // it was asked for once
    void ZapytakCzyNadpisac();
    void authenticationSucceededEvent();
    void loadSnapshotSucceededEvent(const std::string& snapshot);
    void loadSnapshotFailedEvent(const std::string& error);

    void SaveDabeOLudku(const std::string& name, Shared<ZalogantData> data);
    bool CzyTakiLudekIstniatje(const std::string& name) const;

    void OnCreate();
    void Update();
    void OnDestroy();

private:
    void OnPaused(bool pause);
    void OnQuit();
    bool KeepBrokenFilesAside();
    void FinishWrites(bool wait);
    void Fail(const std::string& why);
    void UploadSoon();
    Routine WysylamDaneWChmure();
    void CompleteCloudLoad(const Shared<PlayerData>& data, const Text& error);

    static inline std::string isolatedLocalSaveDirectory;

    int slot = 0;       // the loaded one
    std::string path;   // its file
    std::vector<std::string> brokenFiles;   // nothing is written before copies of them stand aside
    bool lastSaveSucceeded = false, failing = false, tellOfFailure = false;
    bool comparisonOpen = false;
    std::deque<std::future<SafeJsonFile::Outcome>> writes;

    bool pendingSave = false, pendingWithEvent = false;
    float lastSaveRequestTime = 0;
};
