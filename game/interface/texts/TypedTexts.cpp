/*
 * Restarts typewriters when their objects are switched on; the delayed second restart does nothing
 * if its object is inactive by then.
 */
#include "game/interface/texts/TypedTexts.h"

#include "engine/object/Describe.h"
#include "engine/ui/Typewriter.h"

DESCRIBE(OnEnableResetTextAnimations, ResetTextAnimation)
DESCRIBE(OnEnableTextAppearance, textToAppear)

void OnEnableResetTextAnimations::ResetTextAnimation() {
    if (object->Active()) object->Get<Typewriter>()->Restart();
}

void OnEnableTextAppearance::OnEnable() { textToAppear->Restart(); }
