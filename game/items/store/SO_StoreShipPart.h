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
    Ref<SO_StoreShipPart> worksFor;         // the only room that it is of use to; none: it is of use by itself

    int Standing() const;                   // so many
    bool OnlyLeadsOn() const;               // to other rooms
    bool WouldStayEmpty() const;            // a pod, while no capsule waits or another pod is free in a moment
    std::string Need() const;               // why the ship lacks one now; empty: it doesn't
    bool IsUrgent() const;                  // it can't do without it
    bool IsProductUsed() const { return !worksFor || worksFor->Standing() > 0; }
    std::string Purpose() const;            // what it is for, or what must be found first
    void UpdateCene();                      // of the next one
    bool TakesToken() const;                // the next one
    static int FirstZoneForTokens();        // from which on there are rooms that take one
    bool CzyMogeToKupicB() const;           // from the ship's stock
    bool CzyMogeOdblokowacTaCzescStatku() const;
};
