#pragma once

#include <string>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"

class Object;
class PerkData;
class Picture;
class Sprite;

// A small bonus for the captain's present trip. Saved lists know it by its asset's name.
class Perk : public Asset {
public:
    std::string ParkName = "New Perk";   // of its terms
    Ref<Sprite> icon;
    bool GO_JakoIkonka = false;          // shown as a thing instead:
    Ref<Object> GO_Ikonka;               // its template, of which the part tagged "Ikonka" is seen
    bool singleUse = false;              // not offered again on the same trip
    int FromLevel = 1;                   // zone from which it is found
    bool OnlyOnPlanets = false;          // of no use on pirate ships

    std::string GetTytulNameForTransl() const { return "_Perk_Tytul_ " + ParkName; }   // terms of its title and description
    std::string GetOpisNameForTransl() const { return "_Perk_Opis_" + ParkName; }
    virtual void Activate(PerkData&, const Ref<Object>& /*captain; may be none*/) {}
    void ShowIcon(const Ref<Picture>& place) const;   // there, as large as fits
};

// Raises one of the trip's whole numbers.
class PerkByName : public Perk {
public:
    std::string VaraiableName;           // a field of PerkData
    void Activate(PerkData& data, const Ref<Object>& captain) override;
};

// A fifth of the life with which a captain begins: he has three times as much at a monitor as on a phone.
class PerkForLife : public PerkByName {
public:
    void Activate(PerkData& data, const Ref<Object>& captain) override;
};

// Brings something along to every place of the trip.
class SpamFlyObiekt : public Perk {
public:
    Ref<Object> PrefabDoZesp;            // template
    void Activate(PerkData& data, const Ref<Object>& captain) override;
};

class FireRateIncrease : public Perk {
public:
    void Activate(PerkData& data, const Ref<Object>& captain) override;
};

class ReloadSpeedIncrease : public Perk {
public:
    void Activate(PerkData& data, const Ref<Object>& captain) override;
};

class Triple_Shot : public Perk {
public:
    void Activate(PerkData& data, const Ref<Object>& captain) override;
};

// On the captain: gives him the extra life of his perks.
class OnEnableSetPlayerPerks : public Component {
public:
    Ref<PerkData> perkData;
    void Refersh();
    void OnEnable() { Refersh(); }
};
