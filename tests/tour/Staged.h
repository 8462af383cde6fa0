#pragma once

class Hands;

// The two pictures of the README: composed, without the interface. All others show the game as it is played.
void StageTheShip(Hands& play);    // everybody is at his work or at table, while the captain puts out a fire
void StageAPlanet(Hands& play);    // he works in his mine beside the lander; a pirate keeps watch above, a beetle has crept in
