/*
 * Dresses a figure once at the start by its hair, then lets it cheer whenever the lander is near.
 */
#include "game/crew/looks/Townsman.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/captain/FigureLayer.h"
#include "game/common/MyFunction.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/save/records/ZalogantData.h"

DESCRIBE(Townsman, hair)

void Townsman::Start() {
    // This record only carries the choice to WczytahWyglad and isn't kept.
    ZalogantData looks;
    looks.WybraneWlosy = hair;
    looks.WybranyHelm = WygladPostaci::WylosujJedenHelm(hair);
    looks.UstawKolor(WygladPostaci::Worker);
    WygladPostaci::WczytahWyglad(*object->Get<Skeleton>(), looks);
}

void Townsman::Update() {
    constexpr float Near = 9;   // units
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    const Ref<Animator> figure = object->Get<Animator>();
    // Only the sideways distance counts, not the height. Asking for Idle keeps a running cheer
    // from starting anew on every frame.
    if (lander && std::fabs(lander->Position().x - object->Position().x) < Near && figure->Current(FigureLayer::Work).Is("Idle")) figure->Play("Rejoices", FigureLayer::Work, 0);
}
