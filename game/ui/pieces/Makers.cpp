/*
 * Fetches the Makers asset, which must exist, as a reference.
 */
#include "game/ui/pieces/Makers.h"

#include "engine/object/Describe.h"

DESCRIBE(Makers, mail, storePage, termsPage, privacyPage)

const Makers& Makers::Ours() { return *Assets::Find<Makers>("Makers"); }
