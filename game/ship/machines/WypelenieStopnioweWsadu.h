#pragma once

#include <vector>

#include "engine/object/Component.h"

// Shows how far something has come by one object of several, the last one from its own share up to 1. At 0 none is seen.
class WypelenieStopnioweWsadu : public Component {
public:
    std::vector<Ref<Object>> ListaDoWlaczania;
    void WypelnijWsad(float Skala);
};
