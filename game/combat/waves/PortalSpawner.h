#pragma once

#include <functional>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class AudioEvent_;

// Whoever brings enemies in through portals: a portal opens and hums for a second, then the enemy stands there.
class PortalSpawner : public Component {
public:
    Ref<Object> PortalPartikle;                                  // template
    Ref<AudioEvent_> Audio_TelporeMniStart, Audio_TelporeMniEnd; // it opens, it closes
    std::vector<Ref<Object>> places;                             // where, in a place whose ground was not generated

protected:
    std::vector<Vector3> PlacesOnTheGround() const;
    // The nearest place where a portal is seen whole and covers neither another one nor the lander, and that leaves
    // the captain time, with ground for whoever doesn't fly; the same where there is none.
    Vector3 ClearPlace(Vector3 place, const Ref<Object>& enemy) const;
    static bool HoldsUp(const Ref<Object>& enemy, Vector3 place);   // it flies, or there is ground below
    // `arrives` is called when the portal has closed, unless the spawner was stopped meanwhile.
    void OpenPortal(Vector3 place, std::function<void()> arrives);
    static void FlashAfterTeleport(const Ref<Object>& enemy);    // white, for a moment
    void ClosePortals();                                         // at once, without anybody

private:
    Routine Portal(Vector3 place, std::function<void()> arrives);
    std::vector<Ref<Object>> ZespPartikleList;                   // open now
};
