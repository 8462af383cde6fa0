#pragma once

#include "game/flow/startup/GameLaunchFlow.h"
#include "game/places/PlaceGate.h"
#include "game/places/UI_Space.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "tests/support/Play.h"

// A new game, up to the captain in his cockpit.
inline bool BeginAboard(Play& play) {
    GameLaunchFlow::StartSelectedSlot("GamePlay");
    bool aboard = play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5);
    play.Run(1);
    return aboard;
}

// A new game, up to the captain on the ground of the training place.
inline bool BeginInTheTrainingPlace(Play& play) {
    if (!BeginAboard(play)) return false;
    PlaceGate::GoToTraining();
    bool there = play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5);
    play.Run(1.5f);
    return there;
}

// From the ship to the map, which can be used then.
inline bool OpenMap(Play& play) {
    MyShip_Manager::instance->BtnClickedMap();
    bool open = play.RunUntil([] { return UI_Space::instance.Alive(); }, 5);
    play.Run(0.5f);
    return open;
}

// From the cockpit to the shaft, down through its hatch, and out through the one in the hangar. False: he never got there.
inline bool WalkToTheTrainingPlace(Play& play) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    play.Hold(Key::A);
    bool inTheShaft = play.RunUntil([&] { return captain && captain->Position().x < 1.3f; }, 12);
    play.Release(Key::A);
    play.Hold(Key::S);
    bool down = play.RunUntil([&] { return captain && captain->Position().y < -4; }, 5);
    play.Release(Key::S);
    if (!inTheShaft || !down) return false;
    play.Hold(Key::A);
    play.RunUntil([&] { return !captain || captain->Position().x < -5; }, 5);
    play.Release(Key::A);
    return play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 5);
}
