#pragma once

#include "engine/object/Component.h"
#include "game/planet/building/I_OnOsadzony.h"

class MyFunction;

// Buildings of the captain's own planet.
namespace Budynki {

// The landing pad. On the first one that a player sets up the lander appears, and from then on he comes down above it.
class Lotnisko : public Component, public I_OnOsadzony {
public:
    Ref<MyFunction> myFunction;
    Ref<Object> PozStatku;                                // where the lander stands
    Ref<Object> ObiektDoSkasowaniaNaPodstawienie;         // goes once the pad stands; may be none

    void OnOsadzony() override;
};

}
