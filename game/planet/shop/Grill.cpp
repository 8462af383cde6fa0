/*
 * Moves one piece at a time from the input shelf to the fire and, when its time is up, to the
 * output shelf. A repeating call looks for work, and each start schedules one finish.
 */
#include "game/planet/shop/Grill.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/effects/EfektRozw.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(Grill, InputPulki, InsidePulka, OutputPulki, EfektNaPrzetwarzanie, _czasPrzetwarzania, Przetwarzanie, KoniecPrzetwarzania)

void Grill::OnEnable() { CallLater("Przetwarzanie", 0, 1.5f); }

void Grill::OnDisable() {
    CancelCalls();
    // The pending finish was cancelled too; if the flag stayed set, StartPrzetwarzanie would
    // return at once for ever.
    InPrzetwarzanie = false;   // what lies on the fire is begun anew
}

void Grill::Przetwarzanie() {
    if (InsidePulka->CzyMamTowar()) return StartPrzetwarzanie();
    // Room for the result is checked before a raw piece is taken.
    if (OutputPulki->CzyMogePrzyjacZasob(OutputPulki->CoPrzyjmujeNaPulke) && InputPulki->CzyMamTowar()) PobieramPorduktDoPrzetwazania();
}

void Grill::PobieramPorduktDoPrzetwazania() {
    InputPulki->PobieramZasobZPulki(object, 1, false);
    InsidePulka->AddPrzedmiotOdrazu(1);
    StartPrzetwarzanie();
}

void Grill::StartPrzetwarzanie() {
    // The check comes every 1.5 s but a piece takes 5 by default, so without this one piece would
    // get several finishes.
    if (InPrzetwarzanie) return;
    InPrzetwarzanie = true;
    if (EfektNaPrzetwarzanie) EfektNaPrzetwarzanie->RozwalTo(object->Position());
    CallLater("KoniecPrzetwarzania", _czasPrzetwarzania);
}

void Grill::KoniecPrzetwarzania() {
    InPrzetwarzanie = false;
    InsidePulka->PobieramZasobZPulki(object, 1, true);
    OutputPulki->AddPrzedmiotOdrazu(1);
}
