#pragma once

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class AsortymentStatkuSO;
class MyFunction;

// A bin: whatever is thrown in lands on the storage where it belongs, or else in the chest.
class Kosz : public Component {
public:
    Ref<MyFunction> myFunction;
    Ref<AsortymentStatkuSO> asortymentStatkuSo;

    void Przyjmij(Zasoby::ItemType itemT);   // one that has arrived
    void OnEnable();
    void OnDisable();
};
