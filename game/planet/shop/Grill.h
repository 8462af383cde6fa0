#pragma once

#include "engine/object/Component.h"

class EfektRozw;
class Pulki;

// Cooks what lies on one shelf, piece by piece, into what another one is for.
class Grill : public Component {
public:
    Ref<Pulki> InputPulki, InsidePulka, OutputPulki;   // raw, on the fire, done
    Ref<EfektRozw> EfektNaPrzetwarzanie;
    float _czasPrzetwarzania = 5;                      // s a piece takes

    void Przetwarzanie();                              // every now and then
    void KoniecPrzetwarzania();

    void OnEnable();
    void OnDisable();

private:
    void StartPrzetwarzanie();
    void PobieramPorduktDoPrzetwazania();
    bool InPrzetwarzanie = false;
};
