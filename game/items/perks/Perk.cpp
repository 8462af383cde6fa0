/*
 * Turns perks into changes of the trip's data, and brings the added life to the captain. Without a
 * captain, as when PerkData begins a trip, only the data change, and OnEnableSetPlayerPerks hands
 * over the sum once it is enabled. With one, a perk that raises a counter refreshes him at once
 * and also fills the life he gained.
 */
#include "game/items/perks/Perk.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Picture.h"
#include "game/captain/Player_Data.h"
#include "game/combat/damage/Life.h"
#include "game/common/UpgradeStatGenerator.h"
#include "game/interface/IconFitting.h"
#include "game/items/perks/PerkData.h"

DESCRIBE(Perk, ParkName, icon, GO_JakoIkonka, GO_Ikonka, singleUse, FromLevel, OnlyOnPlanets)
DESCRIBE_FROM(PerkByName, Perk, VaraiableName)
DESCRIBE_FROM(PerkForLife, PerkByName)
DESCRIBE_FROM(SpamFlyObiekt, Perk, PrefabDoZesp)
DESCRIBE_FROM(FireRateIncrease, Perk)
DESCRIBE_FROM(ReloadSpeedIncrease, Perk)
DESCRIBE_FROM(Triple_Shot, Perk)
DESCRIBE(OnEnableSetPlayerPerks, perkData)

void Perk::ShowIcon(const Ref<Picture>& place) const { ::ShowIcon(place, GO_JakoIkonka ? nullptr : icon, GO_Ikonka); }

void PerkByName::Activate(PerkData& data, const Ref<Object>& captain) {
    Log::Message("Aktywacja Perku: " + VaraiableName);
    const Field* counter = TypeOf<PerkData>().FindField(VaraiableName);
    // The type must be tested before the raw write below: a name such as FireRateIncrease is a
    // float in PerkData and is refused here.
    if (!counter || counter->value != &ValueTypeOf<int>()) {
        Log::Warning("Pole '" + VaraiableName + "' nie istnieje lub nie jest typu int w PerkData.", this);
        return;
    }
    ++*reinterpret_cast<int*>(reinterpret_cast<std::byte*>(&data) + counter->offset);
    const Ref<OnEnableSetPlayerPerks> body = captain ? captain->Get<OnEnableSetPlayerPerks>() : nullptr;
    if (!body) return;
    const Ref<Life> life = captain->Get<Life>();
    // Full is read before and after the refresh, so the gain is measured: from 50 to 53 gives 3. A
    // counter that leaves it unchanged ends at the test below.
    const int before = life->Full();
    body->Refersh();
    const int more = life->Full() - before;
    if (more <= 0) return;
    life->AddLife(more);   // what it grows by is full, at the next place, too
    captain->Get<PlayerHealthManager>()->ModifyHealth(more);
}

void PerkForLife::Activate(PerkData& data, const Ref<Object>& captain) {
    // Whole-number division: 100 gives 20 points, 14 gives 2. Each point goes through the counter
    // by name, with its refresh.
    for (int points = UpgradeStatGenerator::PobierzOdpLevel(1, true).MaxZdrowie / 5; points > 0; --points) PerkByName::Activate(data, captain);
}

// The same perk taken twice puts its template in twice, so two are brought along.
void SpamFlyObiekt::Activate(PerkData& data, const Ref<Object>&) { data.ListaObjDoZespawnowania.push_back(PrefabDoZesp); }
void FireRateIncrease::Activate(PerkData& data, const Ref<Object>&) { data.FireRateIncrease += 0.05f; }
void ReloadSpeedIncrease::Activate(PerkData& data, const Ref<Object>&) { data.ReloadSpeedIncrease += 0.1f; }
void Triple_Shot::Activate(PerkData& data, const Ref<Object>&) { data.TrippleShot = true; }

void OnEnableSetPlayerPerks::Refersh() {
    Ref<Life> life = object->Get<Life>();
    // Sets the sum instead of adding to it, so refreshing again on each enabling doesn't pile it
    // up.
    if (life && perkData && perkData->MaxHealthIncrease >= 1) life->ExtraLife = perkData->MaxHealthIncrease;
}
