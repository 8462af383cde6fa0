/*
 * A routine switches a group of objects off and on together, drawing a new random length for each
 * period.
 */
#include "game/scenery/RandomoweMiganie.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"

DESCRIBE(RandomoweMiganie, ObiektyKtoreWylaczeRandomowo, JakDlugoNieSwieci, JakDlugoSwieci)

void RandomoweMiganie::OnEnable() {
    if (!ObiektyKtoreWylaczeRandomowo.empty()) StartRoutine(MiganieElementow());
}

void RandomoweMiganie::OnDisable() {
    // The routine has to end as well, or its next step would light the objects again while this
    // component is disabled.
    StopRoutines();
    Switch(false);
}

Routine RandomoweMiganie::MiganieElementow() {
    while (true) {
        Switch(false);
        co_await Seconds(Random::Range(JakDlugoNieSwieci.x, JakDlugoNieSwieci.y));
        Switch(true);
        co_await Seconds(Random::Range(JakDlugoSwieci.x, JakDlugoSwieci.y));
    }
}

void RandomoweMiganie::Switch(bool on) const {
    for (const Ref<Object>& one : ObiektyKtoreWylaczeRandomowo) {
        if (one) one->SetActive(on);
    }
}
