#pragma once

// Starts the chosen saved game. A new one begins behind the opening and the tutorials, with a whole ship and a crew of three.
void StartLaterGame();
