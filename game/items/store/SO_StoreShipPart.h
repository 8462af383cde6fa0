#pragma once

#include "game/items/store/SO_StoreItem.h"

class OB_ObiektyZespamowane;

// A room that can be built into the ship. Each further one costs more.
class SO_StoreShipPart : public SO_StoreItem {
public:
    PriceData PriceSet_Podstawowa;          // of the first one
    PriceData priceDoOdblokowania;
    ZasobyInfo DodatkowaCenaDoPrzemnazania; // more for each one that stands
    int JesliWiecejObjNaScenieTo = 3;       // from so many on,
    ZasobyInfo DodatkowaCenaDoPrzemnazania2;   // this, too, for each one
    int DodatkowaRudaZaEgzemplarz = 0;      // ore for each one that stands
    int DostepnyOdLeelu = 0;                // the area from which it can be unlocked
    int MaxIleMozeBycNaStatku = 1000;
    bool PierwszyEgzemplarzZaDarmo = false; // the first one is free
    Ref<::OB_ObiektyZespamowane> OB_ObiektyZespamowane;   // counts those that stand
    ShipRooms::RodzajCzesciStatku JakaCzesciaJestem = ShipRooms::RodzajCzesciStatku::None;

    int Standing() const;                   // so many
    void UpdateCene();                      // of the next one
    static int FirstZoneForTokens();        // from which on there are rooms that take a building token
    bool CzyMogeToKupicB() const;           // from the ship's stock
    bool CzyMogeOdblokowacTaCzescStatku() const;
};
