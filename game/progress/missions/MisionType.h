#pragma once

// What a place can ask of the captain beside getting through.
enum class MisionType : int {
    RescueMission = 0,          // collect every capsule of the place
    KillAllEnemy = 1,           // clear the place of enemies
    DestroyTheShip = 2,         // blow up the pirate ship
    HuntDownTheBugsMision = 3,  // kill the enemies that carry meat
    WydobadzCaleZloto = 4,      // mine all the uranium of the planet
    ObronaStatku = 5            // survive the attack on the own ship
};
