#pragma once

// What the games service shows on phones: the player's achievements and bests, here from the saved game played last.
namespace ProgressScreens {

void ShowAchievements();
void ShowLeaderboards();

}
