#include "game/combat/damage/ShowsAttacker.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/fights/DamageInfo.h"
#include "game/common/fights/EnemyAimPoints.h"

DESCRIBE(ShowsAttacker, Ring, Streak, Show)

// The one who did it; a house with a gun and a mech live without the usual end of enemies.
static Ref<Object> EnemyBehind(const Ref<Object>& source) {
    if (!source) return nullptr;
    if (const Ref<DeathEffectManager> one = source->GetAbove<DeathEffectManager>(true)) return one->IsEnemy ? one->object : nullptr;
    if (const Ref<EnemyAimPoints> house = source->GetAbove<EnemyAimPoints>(true)) return house->Enemy();
    const Ref<Life> mech = source->GetAbove<Life>(true);   // its own object stays where it came out
    return mech ? mech->PozBar : nullptr;
}

void ShowsAttacker::Show(DamageInfo& hit) {
    const Ref<Object> enemy = EnemyBehind(hit.Shooter ? hit.Shooter : hit.Obiekt);
    if (!enemy || object->IsBelow(*enemy)) return;
    attacker = enemy;
    fellBefore = !attacker->Active();   // the shot arrived later: he still wants to know where it came from
    place = EnemyAimPoints::PlaceOf(attacker);
    since = 0;
}

bool ShowsAttacker::HasJustHurtHim() const {
    constexpr float Just = 2;   // s
    return since < Just;
}

void ShowsAttacker::LateUpdate() {
    constexpr float Closes = 0.15f, Stays = 0.6f, Fades = 0.3f;   // s
    constexpr float Wide = 2.6f, Close = 1.5f;                    // times the ring's size
    since += Time::Delta();
    const bool shown = since < Stays + Fades && (fellBefore || (attacker && attacker->Active()));   // nobody looks out for one who falls now
    Ring->SetEnabled(shown);
    Streak->SetEnabled(shown);
    if (!shown) return;
    if (!fellBefore) place = EnemyAimPoints::PlaceOf(attacker);
    const float strength = std::clamp((Stays + Fades - since) / Fades, 0.0f, 1.0f);
    Ring->object->SetPosition(place);
    Ring->object->SetLocalScale(Lerp(Wide, Close, std::min(since / Closes, 1.0f)));
    Ring->color.a = strength;
    const Vector3 him = object->Position(), way = him - place;
    const Vector3 rim = place + way.Normalized() * std::min(Close, way.Length());
    Streak->points = {rim, him};
    Streak->look.gradient.alphas = {{strength, 0}, {strength * 0.3f, 1}};
}
