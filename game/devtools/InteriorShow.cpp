/*
 * Loads the pirate ship scene on top of the current one, builds an interior in it and fits the
 * camera to the result. Update polls until the place turns up, shows the first interior, and from
 * then on rebuilds at each key press. With a room set, the seed is not used.
 */
#include "game/devtools/InteriorShow.h"

#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/chain/RoomListContener.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"

DESCRIBE(InteriorShow, room, purpose, seed)

void InteriorShow::Start() { Scenes::Load("Kosmos_ObcyStatek", LoadMode::OnTop); }

void InteriorShow::Show() {
    DungeonCrator& ship = *place->CreateDungeonSkr;
    if (room) {
        // Works on a copy, so that replacing the room sets does not change the loaded asset.
        ship.RoomListContener = Assets::Copy(Assets::Find<::RoomListContener>("Pirates/Ruin"));
        ship.RoomListContener->ZbioryPokoi = {{{room}, purpose}};
        ship.CreateDungeon();
    } else {
        constexpr int Kinds = 3;
        place->Seed = seed;
        // The seed also picks the stage type: seeds 3, 4 and 5 give 0, 1 and 2.
        place->SetupStageData = {RodzajPrzejscia::Statek, static_cast<GameStageType>(seed % Kinds), RodzajPrzejscia::Statek};
        place->StartGenerowanieMiejsca(1, 1);
    }
    Ref<CameraRig> rig = Camera::Main()->object->Get<CameraRig>();
    const Bounds all = ship.GetShipBoundaries(3);
    rig->MoveTo(all.center.XY());
    // Takes whichever half-height shows everything. Extents of 30 by 10 at an aspect of 2 need
    // max(10, 15) = 15.
    rig->SetHalfHeight(std::max(all.extents.y, all.extents.x / Camera::Main()->Aspect()));
}

void InteriorShow::Update() {
    if (!place) {
        place = FindAny<Kosmos_ObcyStatekPiracki>();
        if (place) Show();
        return;
    }
    const int step = Input::WentDown(Key::Space) || Input::WentDown(Key::Right) ? 1 : Input::WentDown(Key::Left) ? -1 : 0;
    if (step == 0) return;
    // Seeds stop at 1; going back from there builds the same one again.
    seed = std::max(1, seed + step);
    Show();
}
