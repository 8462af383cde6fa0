#pragma once

#include <string>

// Starts the chosen saved game. A new one begins behind the opening and the tutorials, with a whole ship and a crew of three.
void StartLaterGame(const std::string& ship = "Ship/Start");

// The running game stands in that zone, so many of its places behind him.
void ReachZone(int zone, int places = 0);

// For sample scenes: from now on saved games lie in a folder of that name, and the first one is new.
void UseOwnSavedGames(const std::string& name);
