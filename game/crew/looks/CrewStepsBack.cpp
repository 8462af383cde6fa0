/*
 * Moves a fade between peace and fight and writes it, with the dusk's colour, into the crew's
 * material.
 */
#include "game/crew/looks/CrewStepsBack.h"

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/time/Time.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/flow/Moment.h"
#include "game/hud/KeptInSight.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/sky/planet/TloGenerator.h"
#include "game/sky/space/PlanetAtmosphere.h"

DESCRIBE(CrewStepsBack, crew)

static Color Dusk() {
    constexpr Color Indoors = Color::Hex(0x6b5c99);
    constexpr float InCaves = 0.8f;   // of the hills' brightness, or they would glow there
    const Ref<TloGenerator>& sky = TloGenerator::instance;
    return sky && sky->WybranaKolorystykaPlanet ? PlanetAtmosphere::ForelandColor(*sky->WybranaKolorystykaPlanet) * InCaves : Indoors;
}

void CrewStepsBack::Update() {
    constexpr float Goes = 0.4f, Returns = 1.5f;      // s
    constexpr float Least = 0.15f, Deepest = 0.78f;   // 1: nothing of them is left
    // The fade stops where it is and goes on from there afterwards.
    if (Moment::Captain() == Moment::Does::Reads) return;   // a title in the middle of a fight
    const bool fights = Moment::Fights();
    // It goes in 0.4 s and returns in 1.5 s, from wherever it stands.
    back = MoveTowards(back, fights ? 1.0f : 0.0f, Time::Delta() / (fights ? Goes : Returns));
    if (const Ref<MiniStatek_Obsluga>& lander = MiniStatek_Obsluga::instance) {
        for (const Ref<Object>& one : lander->PomocnicyZesp) {
            // Switched back on as soon as the fight is over, without waiting for the fade.
            if (const Ref<KeptInSight> kept = one ? one->Get<KeptInSight>() : nullptr) kept->SetEnabled(!fights);
        }
    }
    // The alpha carries the strength: half way it is 0.465, and in peace 0.15 remains.
    crew->values.Set("_Dusk", Dusk().WithAlpha(Lerp(Least, Deepest, back)));
}
