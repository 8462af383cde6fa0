#pragma once

#include <functional>
#include <vector>

#include "engine/data/Map.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "game/items/loot/Collect.h"

class ForceField;

// What each resource looks like on its way: templates with a PartLotSpawner.
class Bibl_PartLootZasobow : public Asset {
public:
    struct PartLootComposet {
        Zasoby::ItemType type = Zasoby::Empty;
        Ref<Object> PartLoot;
    };
    std::vector<PartLootComposet> PartLootComposets;   // of two for one type the first counts
    Ref<Object> OtherPartLoot;                         // for all types without one of their own
    Ref<Object> GetPartLoot(Zasoby::ItemType type) const;   // none is logged
};

// Lets resources fly from one place to another, a particle for each unit: they burst out and are drawn to the receiver.
//
// Nothing gets lost on the way. Take the units away where they were, send them, and book them where they arrive: in the
// receiver's ITakeZasoby, or in OnComplete. Each unit arrives once, also when its particle dies or the flight is cut short.
// If the receiver is gone by then, the unit goes into the ship's chest, on trips into the lander's hold, and OnComplete
// isn't called. A game that is saved meanwhile counts it as chest stock.
class ZasobyEmiter : public Component {
public:
    struct ComposerForceField {
        Ref<ForceField> forceField;
        float TimeJakDlugoMaSledziec = 0;   // s it still follows its receiver
    };
    using Arrived = std::function<void(int)>;                        // called with 1 for each unit
    using Observer = std::function<std::function<void()>()>;         // called just before a unit is handed over; what it returns, just after

    static inline Ref<ZasobyEmiter> instance;
    Ref<Bibl_PartLootZasobow> BiblPartLootZasobow;
    Ref<Object> ForceFieldObj;                                       // template: what draws them
    Map<Ref<Object>, ComposerForceField> ZasobySpawnerDict;          // by receiver

    // `Deley` s after the burst they are drawn to `odbiorca`. The burst is a narrow cone along `Direction`, or with
    // InToDirection off goes all round. `naPokaz`: mere show, such as water that was paid for and goes to a plant; it is
    // nobody's stock on the way.
    void SpamujZasony(Vector3 StartPoz, Zasoby::ItemType typ, Ref<Object> odbiorca, SposobPrzenoszenia sposobPrzenoszenia, int Ile, float Deley,
                      bool InToDirection, Vector2 Direction, Arrived OnComplete = {}, Observer observeDelivery = {}, bool naPokaz = false);
    void UsunForceField(Ref<Object> target);
    static bool CosLeci();                                           // something of it is in the air
    static int WLocie(Zasoby::ItemType typ);   // so many are in the air that belong to the ship

    void OnCreate();
    void Update();
};
