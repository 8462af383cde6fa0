/*
 * Lays one shadow sprite on the ground beneath each visible figure, anew in each LateUpdate. Lay
 * casts rays down from the figure's collider to find the ground, its height and how far the shadow
 * may reach to both sides. The sprites are kept in a pool: `laid` counts those used in this frame,
 * and whatever lies beyond it is switched off at the end.
 */
#include "game/planet/making/ContactShadows.h"

#include <cmath>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/MyFunction.h"

DESCRIBE(ContactShadows)

void ContactShadows::LateUpdate() {
    const Ref<MyFunction> board = MyFunction::Shared();
    laid = 0;
    Lay(board->Player);
    Lay(board->StatekPlayer);
    for (const Ref<Object>& enemy : board->EnemyList) Lay(enemy);
    for (size_t i = laid; i < shadows.size(); ++i) shadows[i]->SetEnabled(false);
}

void ContactShadows::Lay(const Ref<Object>& figure) {
    constexpr float Inside = 0.3f, Highest = 2, Near = 0.7f;   // units above the ground
    constexpr float Aside = 0.45f, Thick = 1.6f, Strength = 0.5f;
    static const ContactFilter Ground(Layers::Mask({"19_WallPlatform"}), false);
    const Ref<Camera> camera = Camera::Main();
    if (!figure || !figure->Active() || !camera || !camera->ShownRect().Contains(figure->Position().XY())) return;
    const Ref<Collider> body = figure->Get<Collider>();
    if (!body) return;
    const Bounds bounds = body->GetBounds();
    // The ray starts 0.3 above the collider's bottom, so ground that the body has sunk into
    // slightly is still met. Its length grows by the same amount to reach 2 units below the
    // bottom.
    const auto below = [&](float x) { return Physics::Ray({x, bounds.Min().y + Inside}, {0, -1}, Highest + Inside, Ground); };
    const RayHit ground = below(bounds.center.x);
    if (!ground || ground.distance <= 0) return;
    float ends[] = {-1, 1};
    for (float& end : ends) {   // none hangs over an edge
        // A body 1 wide at x = 10 starts with its right end at 10 + 0.5 + 0.45 = 10.95. While
        // there is no ground of about the same height below, the end moves halfway to the middle:
        // 10.475, 10.2375, and at last 10.11875, which is taken untested.
        end = bounds.center.x + end * ((bounds.Max().x - bounds.Min().x) / 2 + Aside);
        for (int i = 0; i < 3; ++i) {
            const RayHit there = below(end);
            if (there && std::fabs(there.point.y - ground.point.y) < Inside) break;
            end = (end + bounds.center.x) / 2;
        }
    }
    if (laid == shadows.size()) {
        const Ref<SpriteRenderer> made = Object::Create("Contact shadow", object)->Add<SpriteRenderer>();
        made->sprite = Sprite::Load("effects/contact-shadow");
        made->sortingLayer = "Default";
        made->order = 2;   // over moss
        shadows.push_back(made);
    }
    const Ref<SpriteRenderer>& shadow = shadows[laid++];
    // Takes off the 0.3 by which the ray started higher, leaving the gap below the body.
    const float height = ground.distance - Inside;
    shadow->SetEnabled(true);
    // Full strength up to a gap of 0.7, nothing from 2 on: at 1.35 the factor is 0.65 / 1.3 = 0.5,
    // so alpha is 0.25.
    shadow->color = Color(1, 1, 1, Strength * Clamp01((Highest - height) / (Highest - Near)));
    // The middle of the two ends, not of the body, so at an edge the shadow shifts towards the
    // side that has ground.
    shadow->object->SetPosition({(ends[0] + ends[1]) / 2, ground.point.y});
    shadow->object->SetLocalScale({(ends[1] - ends[0]) / 2, Thick, 1});
}
