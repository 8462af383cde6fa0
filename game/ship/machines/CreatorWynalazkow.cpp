/*
 * Draws ideas for gadgets and turns such an idea into an object to pick up. CoBedeGenerowal picks
 * a type and a name and packs them into one text with Serialize. SpamWynalazekByName unpacks that
 * text, looks the name up again and copies the fitting template below this object, where
 * UsunZmienneTegoObiektu later finds what is left.
 */
#include "game/ship/machines/CreatorWynalazkow.h"

#include <array>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/MyFunction.h"
#include "game/items/loot/PickUp_Perk.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"

DESCRIBE_ENUM(CreatorWynalazkow::Typ, WeaponPickUp, PerkPickUp, Lifeshot)
DESCRIBE(CreatorWynalazkow, AllBron, _PerkData, PickUpWeapon, PerPickUpPref, LifeShotPref, CoMogeProdukowac)

static constexpr std::array<const char*, 3> Names{"WeaponPickUp", "PerkPickUp", "Lifeshot"};

// The type is the index into Names, so both must keep the same order. The name must hold no bar,
// or Deserialize refuses the text.
std::string CreatorWynalazkow::Serialize(Typ typ, const std::string& name) { return std::string(Names[static_cast<size_t>(typ)]) + "|" + name; }

bool CreatorWynalazkow::Deserialize(std::string_view data, Typ& typ, std::string& name) {
    const size_t bar = data.find('|');
    // Exactly one bar is accepted. On failure typ and name stay as they were.
    if (bar == data.npos || data.find('|', bar + 1) != data.npos) return false;
    for (size_t i = 0; i < Names.size(); ++i) {
        if (data.substr(0, bar) != Names[i]) continue;
        typ = static_cast<Typ>(i);
        name = data.substr(bar + 1);
        return true;
    }
    return false;
}

std::string CreatorWynalazkow::CoBedeGenerowal() const {
    if (CoMogeProdukowac.empty()) return "";
    // The type is drawn before the name, so a long list of weapons doesn't make perks rarer. If
    // the drawn type offers no names the result is empty, even when another type has some.
    const Typ typ = Random::Of(CoMogeProdukowac);
    std::vector<std::string> ideas;
    if (typ == Typ::Lifeshot) ideas.emplace_back("Lifeshot");
    if (typ == Typ::WeaponPickUp) {
        for (size_t i = 1; i < AllBron->WeaponsInf.size(); ++i) ideas.push_back(AllBron->WeaponsInf[i].JakaBron->weaponName);
    }
    if (typ == Typ::PerkPickUp) {
        for (const Ref<Perk>& perk : _PerkData->Found()) {
            if (perk->ParkName != "MoreTime") ideas.push_back(perk->name);
        }
    }
    return ideas.empty() ? "" : Serialize(typ, Random::Of(ideas));
}

Ref<Object> CreatorWynalazkow::SpamWynalazekByName(const std::string& nameWynalazku, Vector3 place) {
    Typ typ = Typ::WeaponPickUp;
    std::string name;
    const bool known = Deserialize(nameWynalazku, typ, name);
    const Ref<WeaponObject> weapon = known && typ == Typ::WeaponPickUp ? AllBron->GetGunByName(name) : nullptr;
    const Ref<Perk> perk = known && typ == Typ::PerkPickUp ? _PerkData->GetPerkByName(name) : nullptr;
    // At most one of weapon and perk is set, as each is looked up only for its own type; a life
    // shot needs no lookup.
    if (!weapon && !perk && !(known && typ == Typ::Lifeshot)) {
        Log::Error("Nie ma takiej broni w AllBron bilbi  " + nameWynalazku, this);
        return nullptr;
    }
    // The copy stays inactive until its content and place are set.
    Ref<Object> made = CopyInactive(weapon ? PickUpWeapon : perk ? PerPickUpPref : LifeShotPref, object);
    if (weapon) made->Get<PickUp_Weapon>()->WeponObj = weapon;
    if (perk) made->Get<PickUp_Perk>()->WybranyPerk = perk;
    made->SetPosition(place);
    made->SetActive(true);
    return made;
}

void CreatorWynalazkow::UsunZmienneTegoObiektu() {
    for (const Ref<ICollect>& gadget : object->GetAllBelow<ICollect>()) {
        if (gadget) gadget->Collect(MyFunction::Shared()->Player);
    }
}
