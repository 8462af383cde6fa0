#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"

class GunnerSeat;
class Jadalnia;
class LightSprite;
class Room;
class RoomInfo;
class RoomsUpgradeManager;
class Room_DestrManager;
class Sypialnia;
class WynalazkiMaker;
struct KompCzesci;

// The rooms of the player's ship as it stands now, for everybody who wants to know what is aboard. The ship's builder
// keeps the lists. Two flags outlast the ship: they carry news from a trip home.
class ShipRooms : public Asset {
public:
    // Kinds of rooms. Saved as numbers.
    enum class RodzajCzesciStatku {
        Kokpit = 0,
        HangarZeStatkiem = 1,
        Dzialko = 2,              // a gun
        Magazyn = 3,              // stores
        Sypialnia = 4,            // bedroom
        Jadalnia = 5,             // dining room
        Kuchnia = 6,
        Generator = 7,
        Bateria = 8,
        KorytarzPoziomy = 9,      // corridor
        BoilRoom = 10,
        KomoraHibernacji = 11,
        PotatoGreenhouse = 12,
        Grzadka = 13,             // garden bed
        ZestawRoslin1 = 14,       // sets of plants
        ZestawRoslin2 = 15,
        ZestawRoslin3 = 16,
        ZestawRoslin4 = 17,
        ProdGadzetow = 18,        // makes gadgets
        None = 19,
        Radar = 20,
        KorytarzPionowy = 21,     // shaft
        MedJuicer = 22,
        Dzialko2 = 23,
        ShipExit = 24,
        KomoraRozkwitu = 25       // bloom chamber
    };

    std::vector<KompCzesci> ListaCzesciStatku;                        // every room with its kind, in the order in which they came
    std::vector<Ref<Room>> AllRoomsStatku;
    std::vector<Ref<Room_DestrManager>> AllRoomDestroyed;             // of each room
    std::vector<Ref<RoomsUpgradeManager>> AllRoomUpgradeManager;      // of each room; none where it has none
    std::vector<Ref<LightSprite>> LightSprajtStatku;                  // glows of the hull's decorations
    std::vector<Ref<Sypialnia>> ListaSypialni;
    std::vector<Ref<Jadalnia>> ListaJadalni;
    std::vector<Ref<WynalazkiMaker>> ListaObjWynalazPracowni;         // inventors' workshops
    std::vector<Ref<GunnerSeat>> ListaGunnerSeats;                    // at its guns; they keep this list themselves
    Ref<Room> Kokpit;
    Vector3 PozycjaPokojuKtoryJestAtakowany;                          // what attackers head for
    Ref<Object> WybranyZalogantDoAtaku;
    Vector3 PozKliknitegoPokoju;                                      // the room selected last
    Ref<Object> SmiecPrefab;                                          // template: debris

    bool PlayerSiedziWStatku() const { return _playerSiedziWStatku; }   // the captain sits in the lander
    void SetPlayerSiedziWStatku(bool value);
    bool BylNaMisji() const { return _bylNaMisji; }                     // he comes home from a trip
    void SetBylNaMisji(bool value) { _bylNaMisji = value; }

    bool CzyMamTakaCzesc(RodzajCzesciStatku rodzaj) const;
    Ref<Object> GetByRodzaj(RodzajCzesciStatku rodzaj) const;          // the first of this kind; may be none
    int PodajLicznePoRodzaju(RodzajCzesciStatku rodzaj) const;         // how many there are
    Ref<WynalazkiMaker> GetPokojWybalazkiByNamePracownika(const std::string& NamePracownika) const;   // his workshop; may be none
    std::vector<Ref<RoomInfo>> GetAllRoomInfoKomor() const;            // the rooms with sleepers
    Ref<Room> RoomAt(Vector2 place) const;                             // none: outside
    bool IsAboard(Vector2 place) const;                                // in a room, or on the way between two
    // The last sleeping chamber that isn't just blowing up: nobody may take it away.
    bool CzyChronionaOstatniaKomoraHibernacyjna(const Ref<Room>& room) const;

    void LosujPokojDoAtaku();                                          // attackers choose another room
    Vector2 PozycjaAtakuDlaWrogow();                                   // somebody of the crew, or the chosen room

    // For the builder.
    void Register(const Ref<Room>& room);                              // one without a kind stays out
    void Forget(const Ref<Room>& room);
    void ResetKasujWszystko();                                         // before the ship is built anew
    void ClearAll();                                                   // the flags, too: another game begins

private:
    Ref<Room> WybranyPokojDoAtaku;
    bool _playerSiedziWStatku = false, _bylNaMisji = false;
};

struct KompCzesci {
    ShipRooms::RodzajCzesciStatku JakiRodzajCZesci = ShipRooms::RodzajCzesciStatku::None;
    Ref<Object> Objekt;   // the room's
};

// On a room: of which kind it is.
class JakaCzesciaJestem : public Component {
public:
    ShipRooms::RodzajCzesciStatku JakiRodzajCZesci = ShipRooms::RodzajCzesciStatku::None;
};
