/*
 * Reacts to a landing pad being put down: it removes a leftover object each time, but brings the
 * lander and moves the arrival point only once per save.
 */
#include "game/planet/building/Lotnisko.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "game/captain/lander/Statek.h"
#include "game/common/MyFunction.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/save/DataCr.h"

DESCRIBE(Budynki::Lotnisko, myFunction, PozStatku, ObiektDoSkasowaniaNaPodstawienie)

void Budynki::Lotnisko::OnOsadzony() {
    constexpr const char* Done = "LotniskoPostawione";
    if (ObiektDoSkasowaniaNaPodstawienie) Destroy(ObiektDoSkasowaniaNaPodstawienie);
    const Ref<Object>& lander = myFunction->StatekPlayer;
    // Without a lander nothing is saved, so a later pad can still bring it.
    if (!lander || DataCr::instance->LoadBool(Done)) return;
    DataCr::instance->SaveBool(Done, true);
    lander->SetPosition(PozStatku->Position());
    lander->SetActive(true);
    lander->Get<Statek>()->SetStatekOtwartyNaStart();
    Tweens::PunchScale(lander, {0.2f, 0.2f, 0.2f}, 1, 4);
    if (MojaPlaneta::instance) MojaPlaneta::instance->SetPzycjeTeleprtuu(object);
}
