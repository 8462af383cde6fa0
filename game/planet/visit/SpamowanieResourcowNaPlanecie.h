#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class Object;

// Template of what lies about of one resource.
struct CompResourcowDoSpamowanie {
    Zasoby::ItemType ItemType = Zasoby::Empty;
    Ref<Object> Prefab;
};

// On what lies about on a planet: once it is taken, the planet has one less to give.
class OdejmiZasobZPlanetyGdyZebrany_ICollect : public Component {
public:
    bool counts = false;   // once: it may fall off a line, or come from the pool again as something dug out

    void OnEnable();
    void OnDisable();
    void OnZebrany();
};

// Scatters over a planet's surface what its record still has to give, once a visit.
class SpamowanieResourcowNaPlanecie : public Component {
public:
    std::vector<CompResourcowDoSpamowanie> ResourcyDoSpamowania;
    Ref<Object> guaranteedMeatPrefab;   // when the list has no meat

    void Start() { CallLater("SpamujResourcy", 0.6f); }   // it is known by then where he lands
    void SpamujResourcy();
    bool CzyMamTakiPrefabWResourceDoSpamowania(Zasoby::ItemType typ) const { return static_cast<bool>(PrefabOf(typ)); }

    void OnDisable() { CancelCalls(); }

private:
    Ref<Object> PrefabOf(Zasoby::ItemType type) const;
};
