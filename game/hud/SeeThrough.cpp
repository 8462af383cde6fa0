/*
 * Fades a piece of the interface while something the player has to see lies beneath it. Update
 * takes its rectangle in pixels, Below turns that into an area of the world, and the tests look
 * there for people, marked targets, signs and loot. What they find sets the opacity towards which
 * the plate and the whole group move.
 */
#include "game/hud/SeeThrough.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/hints/KeptInSight.h"
#include "game/hints/PointerManager.h"

DESCRIBE(SeeThrough, opacity, plate)

// The part of the world below it; empty: nothing is seen.
static Rect Below(const Rect& covered) {
    const Ref<Camera> camera = Camera::Main();
    return camera ? Rect::FromCorners(camera->ScreenToPlane(covered.Min(), 0), camera->ScreenToPlane(covered.Max(), 0)) : Rect();
}

// The area is widened by `around` on each side, so a thing counts as soon as its rim reaches
// below. An empty area, as without a camera, hides nothing.
static bool Hides(const Rect& area, Vector2 at, float around) {
    return area.width > 0 && at.x > area.x - around && at.x < area.Max().x + around && at.y > area.y - around && at.y < area.Max().y + around;
}

static bool Hides(const Rect& area, const Ref<Object>& one) {
    constexpr float Body = 1;   // world units around its middle
    const Ref<KeptInSight> kept = one ? one->Get<KeptInSight>() : nullptr;
    return one && one->Active() && Hides(area, one->Position().XY(), kept ? kept->size : Body);
}

static bool HidesWhatMustBeSeen(const Rect& area) {
    return std::ranges::any_of(KeptInSight::Present, [&](const Ref<KeptInSight>& one) { return one->fadesButtons && Hides(area, one->Middle().XY(), one->size); });
}

bool SeeThrough::HidesSomebody(const Rect& covered) {
    const Rect area = Below(covered);
    auto below = [&](const Ref<Object>& one) { return Hides(area, one); };
    const MyFunction& board = *MyFunction::Shared();
    if (below(board.Player) || below(board.StatekPlayer)) return true;
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (pointers) {
        for (const auto& [target, pointer] : pointers->pointers) {
            // The template is compared, not the arrow: only targets marked with the crosshair
            // count, not those that other arrows lead to.
            if (pointer.Template == pointers->Celowniczek && below(target)) return true;
        }
    }
    return HidesWhatMustBeSeen(area) || std::ranges::any_of(board.EnemyList, below) || std::ranges::any_of(board.EnemyListOutside, below);
}

bool SeeThrough::HidesFinds(const Rect& covered) {
    const Rect area = Below(covered);
    return area.width > 0 && Physics::OverlapBox(area.Center(), {area.width, area.height}, 0, ContactFilter(LayerMask::Of({OnLayer::Loot})));
}

void SeeThrough::Update() {
    constexpr float Speed = 4, AllOfIt = 0.2f;   // 1/s, opacity
    const Rect covered = RectTransform::Of(*object)->WorldRect();
    // Real time, so it also fades while the game is paused. From 1 to 0.35 takes 0.65 / 4, about
    // 0.16 s.
    const float wanted = HidesSomebody(covered) || HidesFinds(covered) ? opacity : 1, step = Speed * Time::RealDelta();
    const bool gives = HidesWhatMustBeSeen(Below(covered)) && !Moment::Fights();   // in a fight he needs his buttons
    // With a plate the group stays at 1 and the plate alone fades, unless a sign lies below
    // outside a fight: then everything goes down to 0.2. Without a plate the group itself takes
    // the wanted opacity.
    const float all = gives ? AllOfIt : plate ? 1 : wanted;
    if (plate) plate->SetAlpha(MoveTowards(plate->GetColor().a, wanted, step));
    const Ref<OpacityGroup> group = object->GetOrAdd<OpacityGroup>();
    group->SetAlpha(MoveTowards(group->Alpha(), all, step));
}
