#pragma once

#include "game/save/MyFunction.h"
#include "tests/support/Play.h"

// From the kitchen aboard to the ladder, down it, and out through the hatch. False: he never got there.
inline bool WalkToTheTrainingPlace(Play& play) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    play.Hold(Key::D);
    bool atTheLadder = play.RunUntil([&] { return captain && captain->Position().x > 3.7f; }, 5);
    play.Release(Key::D);
    play.Hold(Key::S);
    bool down = play.RunUntil([&] { return captain && captain->Position().y < -3; }, 5);
    play.Release(Key::S);
    if (!atTheLadder || !down) return false;
    play.Hold(Key::D);
    bool out = play.RunUntil([] { return Scenes::IsLoaded("Planeta"); }, 12);
    play.Release(Key::D);
    return out;
}
