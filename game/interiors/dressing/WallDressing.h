#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"
#include "game/common/OnLayer.h"

class DungeonCrator;
class MyFunction;
class Room;

// Puts windows into walls of an interior that face open space.
class WlaczanieOkien : public Component {
public:
    bool EnableFeature = true;
    LayerMask MaskiPlatform = LayerMask::Of({OnLayer::Platforms});
    void OnDungeonCreated(std::vector<Ref<Room>>& ZespamowanePokoje);
};

// Hooks the hanging cables of an interior to holders below them, one each, and takes away those that find none.
class WlaczenieLin : public Component {
public:
    LayerMask MaskiPlatform = LayerMask::Of({OnLayer::Platforms});     // what is in a cable's way
    Ref<DungeonCrator> DungeonCratorSkr;
    Ref<MyFunction> MyFunctionSkr;
    std::vector<Ref<Room>> ZespamowanePokoje;
    void OnDungeonCreated(std::vector<Ref<Room>>& ZespamowanePokoje);
    void WlaczLinyTeraz();
};

// Hangs a lit arrow beside each door that leads on to where the chain begins: to the captain's goal.
// Only that of his room is seen, and not while he faces an enemy there.
class WayOutSigns : public Component {
public:
    Ref<Object> sign;                                  // template; it points to the right
    void OnDungeonCreated(std::vector<Ref<Room>>& rooms);
    void LookRound();

private:
    struct Hung {
        Ref<Room> room;
        Ref<Object> arrow;
        bool shown = true;
    };
    std::vector<Hung> hung;
};
