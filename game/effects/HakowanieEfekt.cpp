/*
 * Turns one flag into authored events: the one carrying the flag goes first, and the end one
 * follows only for false.
 */
#include "game/effects/HakowanieEfekt.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"

DESCRIBE(HakowanieEfekt, EventHakowanie, EventNaKoniec, WlaczHakoanieEfekt)

void HakowanieEfekt::WlaczHakoanieEfekt(bool isHakowanie) {
    EventHakowanie.Raise(isHakowanie);
    Log::Message(std::string("WlaczHakoanieEfekt ") + (isHakowanie ? "True" : "False"), this);
    if (!isHakowanie) EventNaKoniec.Raise();
}
