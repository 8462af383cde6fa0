#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/items/store/MyResources.h"

class PodstronaSklepu;
class Room;
class SO_StoreShipPart;
class ZestawStoreItemsow;
struct KompZestawStoreI;

// The store of rooms: which ones are unlocked, which the ship can pay for, and the bill when one is built. What has just
// been unlocked is announced.
class StoreManager : public Component {
public:
    static inline Ref<StoreManager> instance;
    static constexpr int ProcentOdzyskuZaRozbiorke = 50;          // of its first price, when a room is taken away
    static constexpr float ResourceRefreshIntervalSeconds = 0.25f;   // changes that follow each other closely count once

    Ref<ZestawStoreItemsow> AllPartsSO;
    Ref<PodstronaSklepu> Odblokowane, NieOdblokowane;             // filled here: what is unlocked, the affordable first, and what isn't
    int NaIleRzeczyMnieStac = 0;
    std::vector<Ref<SO_StoreShipPart>> RzeczyKtoreMogeKupic, RzeczyOdblokowane;
    std::string NameCoProbujeBudowac;                             // the room whose place the player is choosing
    std::vector<Ref<SO_StoreShipPart>> DoODblkowania;             // unlocked, not yet announced

    static bool ShouldDeferNewRoomUnlocks();                      // the lander is still being unloaded
    void ZaplanujUpdateNaCoMnieStac();                            // soon
    void UpdateNaCoMnieStacNatychmiast();
    void UpdateNaCoMnieStac();
    void UpdateCzyStacMnieNaTeamUpgrade();                        // tells how many of the crew could be raised

    void ProbujeBudowac(const std::string& name) { NameCoProbujeBudowac = name; }
    void PowstalaNowaCzesc(Ref<Room> room);                       // it stands: the ship pays
    std::vector<ZasobyInfo> PobierzOdzyskZaPokoj(const Ref<Room>& room) const;   // what its removal brings
    static bool CzyZasobPodlegaOdzyskowi(Zasoby::ItemType type);

    void Odblokuj(const Ref<SO_StoreShipPart>& part);
    static bool CzyOdblkowany(SO_StoreShipPart& part);
    static std::string UnlockKey(const SO_StoreShipPart& part);   // in the saved game

    void OnCreate() { instance = this; }
    void OnEnable();
    void Start();
    void OnDisable();

private:
    std::vector<KompZestawStoreI> Parts() const;                  // entries that name a room
    Ref<SO_StoreShipPart> PartNamed(const std::string& name) const;
    void Announce();
};
