#include "game/hud/SeeThrough.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "game/hud/PointerManager.h"
#include "game/save/MyFunction.h"

DESCRIBE(SeeThrough, opacity)

bool SeeThrough::HidesSomebody(const Rect& covered) {
    constexpr float Body = 1;   // world units around his middle
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return false;
    const Vector2 low = camera->ScreenToPlane(covered.Min(), 0), high = camera->ScreenToPlane(covered.Max(), 0);
    auto below = [&](const Ref<Object>& one) {
        if (!one || !one->Active()) return false;
        const Vector2 at = one->Position().XY();
        return at.x > low.x - Body && at.x < high.x + Body && at.y > low.y - Body && at.y < high.y + Body;
    };
    const MyFunction& board = *MyFunction::Shared();
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (pointers) {
        for (const auto& [target, pointer] : pointers->pointers) {
            if (pointer.Template == pointers->Celowniczek && below(target)) return true;
        }
    }
    return below(board.Player) || std::ranges::any_of(board.EnemyList, below) || std::ranges::any_of(board.EnemyListOutside, below);
}

void SeeThrough::Update() {
    constexpr float Speed = 4;   // 1/s
    const Ref<OpacityGroup> group = object->GetOrAdd<OpacityGroup>();
    group->SetAlpha(MoveTowards(group->Alpha(), HidesSomebody(RectTransform::Of(*object)->WorldRect()) ? opacity : 1, Speed * Time::RealDelta()));
}
