/*
 * Makes the views of a room's fires and cables and runs the one sound that all its flames share.
 * ShowFire and ShowCable add a view for a cell that has none yet, and each new fire has the glow
 * shared out again. LateUpdate sets the volume by the flame nearest to the captain.
 */
#include <algorithm>

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/interiors/Room.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/sound/AudioManager.h"

// What is seen and heard of a room's fires and cables.

// --- What is seen of them ----------------------------------------------------------------------------------------------

Ref<ShipHazardView> RoomHazards::MakeView(const Ref<Object>& source, Vector3 place, int cell, bool fire) {
    Ref<ShipHazardView> view = Copy(source, place, {}, object)->Get<ShipHazardView>();
    view->Initialize(this, cell, fire);
    return view;
}

void RoomHazards::ShowCable(const CableDamageState& cable) {
    if (cables.Find(cable.Cell)) return;
    constexpr float Beside = 2.1f;   // world units that the cables reach to each side, and the wall
    // The middle one of the cable's three cells.
    Vector3 place = CellWorld(cable.Cell + 1), low = room->GetBounds().Min(), high = room->GetBounds().Max();
    // In a room from x = 0 to 10 the place is kept within 2.1 to 7.9. In one only 4 wide those
    // limits would cross (2.1 and 1.9), so both become the centre, 2.
    place.x = Clamp(place.x, std::min(low.x + Beside, room->GetBounds().center.x), std::max(high.x - Beside, room->GetBounds().center.x));
    cables[cable.Cell] = MakeView(Settings().CablePrefab, place, cable.Cell, false);
}

void RoomHazards::ShowFire(const FireCellState& fire) {
    if (fires.Find(fire.Cell)) return;
    Ref<ShipHazardView> view = MakeView(Settings().FirePrefab, FireWorld(fire.Cell), fire.Cell, true);
    view->StandIn(room->GetBounds());
    fires[fire.Cell] = view;
    // Must follow the insertion, as the new fire also changes its neighbours' counts.
    ShareGlow();
}

// Tells each flame how many of the eight cells around it burn.
void RoomHazards::ShareGlow() {
    for (const auto& [cell, view] : fires) {
        int neighbours = 0, column = cell % Columns();
        for (int next : {cell - Columns(), cell, cell + Columns()}) {
            for (int side = -1; side <= 1; ++side) {
                // The column check keeps rows apart: with 10 columns, 19 + 1 is 20, the far end of
                // the next row. Rows need no check, as cells outside the grid are not found in
                // `fires`.
                bool there = column + side >= 0 && column + side < Columns() && (next != cell || side != 0);
                if (there && fires.Find(next + side)) ++neighbours;
            }
        }
        if (view) view->ShareGlow(neighbours);
    }
}

// --- How it sounds -----------------------------------------------------------------------------------------------------

float RoomHazards::Loudness() const {
    constexpr float Reach = 22;   // world units
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // Starting at Reach makes the result 0 when there is no captain or no flame within 22 units.
    // At 5.5 units it is 0.75.
    float nearest = Reach;
    for (const auto& [cell, view] : fires) {
        if (view && captain) nearest = std::min(nearest, (view->object->Position() - captain->Position()).XY().Length());
    }
    return 1 - nearest / Reach;
}

void RoomHazards::LateUpdate() {
    constexpr float Pause = 0.1f;
    // An existing sound is still looked after when the last fire is gone, or it would never be
    // paused.
    if (!fireSound && fires.size() == 0) return;
    if ((soundTimer -= Time::RealDelta()) > 0) return;
    soundTimer = Pause;
    float volume = IsSimulating() ? Loudness() * Settings().FireVolume : 0;
    if (volume <= 0) {
        if (fireSound && fireSound->Playing()) fireSound->Pause();
        return;
    }
    // Made when first heard, then paused and resumed rather than made again.
    if (!fireSound) {
        fireSound = Object::Create("Sound of fire", object)->Add<SoundSource>();
        fireSound->clip = Settings().FireSound;
        fireSound->loop = true;
        fireSound->priority = 180;
        if (AudioManager::instance) fireSound->group = AudioManager::instance->FxGroup;
        fireSound->Play();
    }
    fireSound->volume = volume;
    if (!fireSound->Playing()) fireSound->Resume();
}
