#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "game/common/IUsun.h"

class ProgressBar;
class Pulki;

// Keeps the ship's energy. There is one aboard; a second one removes the object it is on. A piece that comes to lie on its
// intake becomes a unit of energy at once; a full battery takes none.
class Bateria : public Component, public IUsun {
public:
    static inline Ref<Bateria> instance;

    Ref<Pulki> InputPulki;
    float MaxPoziomBateri = 20;     // units of energy
    float PoziomNaladowania = 0;
    Ref<ProgressBar> progressBar;   // its charge

    void DodajEnergie(float energia);
    void OdejmijEnergie(float energia) { DodajEnergie(-energia); }
    bool CzyBateriaPelna() const { return PoziomNaladowania >= MaxPoziomBateri; }
    void UpdatePrell();             // tells everybody the charge, and shows it

    void UsunTenObiektGdyWPrieview() override { Destroy(Ref<Component>(this)); }
    void UsunZmienneTegoObiektu() override {}   // the charge is the ship's, and waits for the next battery

    void OnCreate();
    void Start();

private:
    void NaPobranie(Ref<Pulki> shelf);
};
