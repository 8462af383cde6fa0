#pragma once

#include "engine/object/Component.h"
#include "engine/object/Listed.h"

class AsortymentSklepu;
class MyFunction;
class TakeZasobyCollector;

// On one of the crew: what his tasks need of him.
class PomocnikPlayera : public Component, public Listed<PomocnikPlayera> {
public:
    Ref<AsortymentSklepu> Asortyment_;                 // the captain's shop; none aboard
    Ref<MyFunction> MyFunction_;
    Ref<TakeZasobyCollector> TakeZasobyCollectorSkr;   // his hands

};
