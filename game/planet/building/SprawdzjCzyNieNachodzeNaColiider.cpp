/*
 * Decides whether a building fits where it stands, from the bounds of its Boundry picture: nothing
 * forbidden may overlap them and, if Podloze is set, ground must lie under both lower corners.
 * Once it is placed, OnOsadzony clears the ground's growth around its foot.
 */
#include "game/planet/building/SprawdzjCzyNieNachodzeNaColiider.h"

#include <algorithm>
#include <array>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GroundLook.h"

DESCRIBE(SprawdzjCzyNieNachodzeNaColiider, MaskaZKtorymiNieMozeKolidowac, Podloze, Boundry, KolideryDoIgnorowania)

bool SprawdzjCzyNieNachodzeNaColiider::CanIPlaceThis() {
    Bounds room = Boundry->WorldBounds();
    // Two slots are enough: one hit may be the ignored collider, but a second means that something
    // else is in the way.
    Ref<Collider> found[2];
    int count = Physics::OverlapBox(room.center.XY(), room.Size().XY(), 0, ContactFilter(MaskaZKtorymiNieMozeKolidowac), found);
    if (count > 1 || (count == 1 && found[0] != KolideryDoIgnorowania)) return false;
    constexpr float Reach = 0.8f;   // world units
    if (Podloze == LayerMask(0)) return true;
    // Each ray starts 0.4 above the lower edge and ends 0.4 below it, so slight gaps or overlaps
    // pass: with the edge at y = 10 it runs from 10.4 to 9.6. Ground between the corners isn't
    // looked at.
    return std::ranges::all_of(std::array{room.Min().x, room.Max().x}, [&](float x) { return Physics::Ray({x, room.Min().y + Reach / 2}, {0, -1}, Reach, ContactFilter(Podloze)).operator bool(); });
}

void SprawdzjCzyNieNachodzeNaColiider::OnOsadzony() {
    const Ref<Grid> grid = MyGlobalGrid::Instance ? MyGlobalGrid::Instance->grid : nullptr;
    // The cell below the one it stands in, which is the ground's own.
    if (grid) GroundLook::GiveRoom(grid->WorldToCell(object->Position()) - Cell(0, 1));
}
