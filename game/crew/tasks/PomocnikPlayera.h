#pragma once

#include <vector>

#include "engine/object/Component.h"

class AsortymentSklepu;
class MyFunction;
class TakeZasobyCollector;

// On one of the crew: what his tasks need of him.
class PomocnikPlayera : public Component {
public:
    Ref<AsortymentSklepu> Asortyment_;                 // the captain's shop; none aboard
    Ref<MyFunction> MyFunction_;
    Ref<TakeZasobyCollector> TakeZasobyCollectorSkr;   // his hands
    static inline std::vector<Ref<PomocnikPlayera>> Present;

    void OnEnable() { Present.push_back(this); }
    void OnDisable() { std::erase(Present, this); }
};
