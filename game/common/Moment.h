#pragma once

#include <optional>

#include "engine/math/Math.h"
#include "engine/object/Component.h"
#include "game/common/WayThere.h"

// What the captain does just now, found once a frame before anybody asks. Whoever wants to tell, show or offer him something
// looks here and nowhere else.
class Moment : public Component {
public:
    static constexpr int Order = -90;

    enum class Does {
        Walks,          // or flies about on foot, free for anything
        Fights,         // on a trip: he sees an enemy, or lies there beaten
        Defends,        // aboard: the ship is attacked
        MansGun,        // of the ship
        SitsInLander,
        LooksAtShip,    // all of it, from afar
        PlacesRoom,
        LooksAtMap,
        Reads,          // a window, a popup or a large title
        Nothing         // he isn't there, or something is shown to him
    };

    static Does Captain() { return instance ? instance->does : Does::Walks; }
    static Does Looks() { return instance ? instance->looks : Does::Nothing; }   // at the map, the ship or a place for a room, also behind a window; else Nothing
    static bool Fights() { return Captain() == Does::Fights; }
    static bool IsAt(const Object& thing);   // he sits in it, or mends it: he needn't be led there
    static bool Walks() { return Captain() == Does::Walks; }

    // --- What those who know nothing of ship, places and windows have to ask of them. All of it is answered in flow/Moment.cpp.
    static bool IsAboard();         // his ship is there
    static bool IsFrozen();         // he doesn't listen to the player
    static bool IsPlay();           // no menu and no map is shown; also where no game runs
    static bool MapIsShown();       // it has a view of its own
    static bool IsLab();            // a developer's
    static bool OpeningTells();     // all by itself
    static bool IsNeededAboard();   // by an attack that comes or goes on, by the opening, the cargo or a leap
    static std::optional<WayThere> WayTo(Vector3 thing);   // none: he is locked in elsewhere

    void OnCreate() { instance = this; }
    void Update();

private:
    static inline Ref<Moment> instance;

    Does Find();
    Does FindView() const;
    bool Reads() const;
    bool SeesEnemies();
    Does does = Does::Nothing, looks = Does::Nothing;
    float stillFor = 0;                                // s of real time that the game has stood still
    double foughtAt = -Infinity, lookedAt = -Infinity;   // game time
};
