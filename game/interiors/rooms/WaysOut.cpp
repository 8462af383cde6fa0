#include "game/interiors/rooms/WaysOut.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "game/save/Actions.h"

DESCRIBE(DetonatorStatku, NaKoniecZycia, WysadzStatek)
DESCRIBE(Lotnisko, WarstwaGracza, PozycjaLadowania, WzywajSamolot)

void DetonatorStatku::NaKoniecZycia() {
    Actions::WysadzStatek.Raise();
    Actions::NiechStatekPodleciPodPlayera.Raise();
}

void Lotnisko::OnTriggerBegin(const Contact& contact) {
    if (Wykryty || !WarstwaGracza.Has(contact.Layer())) return;
    Wykryty = true;
    WzywajSamolot();
}

void Lotnisko::WzywajSamolot() {
    Log::Message("WzywajSamolot", this);
    Actions::StatekLecNaLotnisko.Raise(this);
}
