#pragma once

#include <vector>

#include "engine/object/Event.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/combat/waves/PortalSpawner.h"

// The bosses that somebody wakes on a planet, each with an arrow that leads to it.
class WaveBossSpamer : public PortalSpawner {
public:
    Ref<Bibl_Wrogow> bibl_Wrogow;
    std::vector<WrogDoFali> ListaFalaWrogow;   // still to come
    std::vector<Ref<Object>> ListaZesp;        // here and alive
    Event<> NaPokonanieBossa;                  // all are beaten; once for each Aktywuj, also when nobody came
    bool Zespamowal = false;                   // all have come

    void Aktywuj();
    float LifeLeft() const;                    // 0 to 1, of all of them together, also those still to come
    bool AreInPicture() const;                 // one of them at least
    static bool OneFights(Vector2 him);        // so near that the others leave him to it

    void OnDisable();

private:
    Routine BringIn(WrogDoFali entry, float delay);
    Routine NobodyCame();
    bool SpamujWroga(const WrogDoFali& entry);
    void WrogZabity(Ref<Object> enemy);
    void TellWhenBeaten();
    bool told = false;
    size_t called = 0;
    static inline Ref<WaveBossSpamer> woken;   // the last one
};
