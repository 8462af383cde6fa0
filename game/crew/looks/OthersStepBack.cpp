/*
 * Sets the light of crew, enemies and dead through values of their shared materials. Update moves
 * two fades by whether the captain fights: back for the enemies' dusk and lamp for the crew's
 * light. FadeEnemies then writes the dusk and the circle around the captain in which enemies keep
 * their colours. It also runs while he reads, when both fades stand still.
 */
#include "game/crew/looks/OthersStepBack.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/time/Time.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/hints/KeptInSight.h"
#include "game/planet/KolorystykaPlanet.h"
#include "game/sky/planet/TloGenerator.h"
#include "game/sky/space/PlanetAtmosphere.h"

DESCRIBE(OthersStepBack, crew, enemies, dead)

static Color Dusk() {
    constexpr float InCaves = 0.8f;   // of the hills' brightness, or they would glow there
    const Ref<TloGenerator>& sky = TloGenerator::instance;
    return sky && sky->WybranaKolorystykaPlanet ? PlanetAtmosphere::ForelandColor(*sky->WybranaKolorystykaPlanet) * InCaves : Color::Black;
}

void OthersStepBack::Update() {
    constexpr float Goes = 0.4f, Returns = 1.5f, Changes = 2;   // s
    constexpr float Least = 0.3f, Strongest = 0.55f;
    constexpr Color Lamp = Color::Hex(0xd8b060);
    if (Moment::Captain() == Moment::Does::Reads) return FadeEnemies(Dusk());   // a title in the middle of a fight
    const bool fights = Moment::Fights();
    back = MoveTowards(back, fights ? 1.0f : 0.0f, Time::Delta() / (fights ? Goes : Returns));
    if (const Ref<MiniStatek_Obsluga>& lander = MiniStatek_Obsluga::instance) {
        for (const Ref<Object>& one : lander->PomocnicyZesp) {
            if (const Ref<KeptInSight> kept = one ? one->Get<KeptInSight>() : nullptr) kept->SetEnabled(!fights);
        }
    }
    // The way from 0.3 to 0.55 takes 2 s, which is 0.125 a second.
    lamp = MoveTowards(lamp, fights ? Strongest : Least, Time::Delta() * (Strongest - Least) / Changes);
    crew->values.Set("_Lamp", Lamp.WithAlpha(lamp));
    FadeEnemies(Dusk());
}

// The nearest one keeps its colours wherever it is, and so does a boss.
void OthersStepBack::FadeEnemies(Color dusk) {
    constexpr float Deepest = 0.55f, Dead = 0.75f;                   // of the dusk
    constexpr float Near = 4, Farthest = 12, Fades = 3, Pace = 20;   // world units, units/s
    const bool onPlanet = TloGenerator::instance.Alive();
    // The dead don't depend on back and are dimmed in peace, too. Away from a planet the alpha of
    // 0 takes the dusk off both materials.
    dead->values.Set("_Dusk", dusk.WithAlpha(onPlanet ? Dead : 0));
    enemies->values.Set("_Dusk", dusk.WithAlpha(onPlanet ? Deepest * back : 0));
    const MyFunction& board = *MyFunction::Shared();
    if (!onPlanet || !board.Player) return;
    const Vector2 him = board.Player->Position().XY();
    // Starting from the limit, enemies farther than 12 change nothing, nor does an empty list.
    float nearest = Farthest;
    for (const Ref<Object>& one : board.EnemyList) {
        if (one && one->Active()) nearest = std::min(nearest, Distance(EnemyAimPoints::PlaceOf(one).XY(), him));
    }
    // The circle reaches 1 beyond the nearest enemy but is never aimed below 4: one at 6 asks for
    // 7, one at 2 for 4. It moves at 20 units/s, so it doesn't jump when another enemy becomes the
    // nearest.
    clear = MoveTowards(clear, WaveBossSpamer::OneFights(him) ? Farthest : std::max(Near, nearest + 1), Time::Delta() * Pace);
    // The last two numbers are the inner and the outer edge, 3 units apart.
    enemies->values.Set("_Him", Vector4{him.x, him.y, clear, clear + Fades});
}
