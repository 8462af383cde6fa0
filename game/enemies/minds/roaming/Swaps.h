#pragma once

#include "engine/object/Component.h"

class EfektRozw;

// A conjurer: it changes places with the captain, if both have room there.
class Swaps : public Component {
public:
    Ref<EfektRozw> Puff;              // at both places
    void Swap();
};
