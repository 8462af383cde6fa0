#include "game/hud/SeeThrough.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/hud/PointerManager.h"
#include "game/save/MyFunction.h"

DESCRIBE(SeeThrough, opacity, plate)
DESCRIBE(SeenBelowButtons)

bool SeeThrough::HidesSomebody(const Rect& covered) {
    constexpr float Body = 1, Lander = 1.8f;   // world units around its middle
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return false;
    const Vector2 low = camera->ScreenToPlane(covered.Min(), 0), high = camera->ScreenToPlane(covered.Max(), 0);
    auto hides = [&](Vector2 at, float around) { return at.x > low.x - around && at.x < high.x + around && at.y > low.y - around && at.y < high.y + around; };
    auto below = [&](const Ref<Object>& one) { return one && one->Active() && hides(one->Position().XY(), Body); };
    auto unread = [&](const Ref<Object>& sign) { return hides(SeenBelowButtons::BoardOf(*sign).XY(), SeenBelowButtons::BoardSize); };
    const MyFunction& board = *MyFunction::Shared();
    if (board.StatekPlayer && board.StatekPlayer->Active() && hides(board.StatekPlayer->Position().XY(), Lander)) return true;
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (pointers) {
        for (const auto& [target, pointer] : pointers->pointers) {
            if (pointer.Template == pointers->Celowniczek && below(target)) return true;
        }
    }
    return below(board.Player) || std::ranges::any_of(SeenBelowButtons::shown, unread) || std::ranges::any_of(board.EnemyList, below) || std::ranges::any_of(board.EnemyListOutside, below);
}

void SeeThrough::Update() {
    constexpr float Speed = 4;   // 1/s
    const float wanted = HidesSomebody(RectTransform::Of(*object)->WorldRect()) ? opacity : 1, step = Speed * Time::RealDelta();
    if (plate) return plate->SetAlpha(MoveTowards(plate->GetColor().a, wanted, step));
    const Ref<OpacityGroup> group = object->GetOrAdd<OpacityGroup>();
    group->SetAlpha(MoveTowards(group->Alpha(), wanted, step));
}
