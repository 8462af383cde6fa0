/*
 * Holds a charge between 0 and the maximum, and passes each change through DodajEnergie, which
 * saves it, locks or frees the intake and announces it.
 */
#include "game/ship/machines/Bateria.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/ui/ProgressBar.h"
#include "game/common/Actions.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(Bateria, InputPulki, MaxPoziomBateri, progressBar)

static constexpr const char* Saved = "Bateria";

void Bateria::OnCreate() {
    if (InputPulki) InputPulki->NaPrzyjecieEvent.Add(this, &Bateria::NaPobranie);
}

void Bateria::Start() {
    if (instance && instance != this) {
        Log::Error("Więcej niż jedna instancja Bateria na scenie!", this);
        return Destroy(Ref<Object>(object));
    }
    instance = this;
    // Energy that came before Start was not saved, so it is added here: 3 on top of a saved 18.5
    // is cut to 20.
    const float saved = Dane_Miejsca_Manager::instance ? Dane_Miejsca_Manager::instance->LoadFloat(Saved) : 0;
    // What came before this moment is on top of it.
    PoziomNaladowania = std::clamp(PoziomNaladowania + (std::isfinite(saved) ? saved : 0), 0.0f, MaxPoziomBateri);
    if (progressBar) {
        progressBar->SetRange(0, MaxPoziomBateri);
        progressBar->Set(PoziomNaladowania);
    }
    // Adds nothing, but saves the sum, sets the lock and announces the charge.
    DodajEnergie(0);
}

void Bateria::DodajEnergie(float energia) {
    // The clamp would let NaN through, and it would then be saved.
    if (!std::isfinite(energia)) return;
    PoziomNaladowania = std::clamp(PoziomNaladowania + energia, 0.0f, MaxPoziomBateri);
    // Before Start has claimed the instance, saving would overwrite the stored charge.
    if (instance == this && Dane_Miejsca_Manager::instance) Dane_Miejsca_Manager::instance->SaveFloat(Saved, PoziomNaladowania);
    if (InputPulki) InputPulki->Zablokowany = CzyBateriaPelna();
    UpdatePrell();
}

void Bateria::UpdatePrell() {
    Actions::UpdateEnergi.Raise(PoziomNaladowania);
    if (progressBar) progressBar->MoveTo(PoziomNaladowania);
}

void Bateria::NaPobranie(Ref<Pulki> shelf) {
    DodajEnergie(1);
    shelf->UsunPierwszyObiekt();
}
