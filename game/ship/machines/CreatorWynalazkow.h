#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class BiblioBroni;
class PerkData;

// Thinks gadgets up and makes them: weapons, perks and life shots, as things to pick up. What one is stands in a short text
// that can be saved: "WeaponPickUp|Rifle".
class CreatorWynalazkow : public Component, public IUsun {
public:
    enum class Typ : int { WeaponPickUp = 0, PerkPickUp = 1, Lifeshot = 2 };

    Ref<BiblioBroni> AllBron;                                  // the first weapon is never drawn
    Ref<PerkData> _PerkData;
    Ref<Object> PickUpWeapon, PerPickUpPref, LifeShotPref;     // templates
    std::vector<Typ> CoMogeProdukowac;                         // these only

    std::string CoBedeGenerowal() const;                       // a new idea; empty: there is nothing to make
    Ref<Object> SpamWynalazekByName(const std::string& nameWynalazku, Vector3 place);   // hangs on this object; none: unknown

    void UsunTenObiektGdyWPrieview() override {}
    void UsunZmienneTegoObiektu() override;                    // the room goes: what still lies here is the captain's

    static std::string Serialize(Typ typ, const std::string& name);
    static bool Deserialize(std::string_view data, Typ& typ, std::string& name);
};
