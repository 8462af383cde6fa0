/*
 * Shows one object out of a list, picked by a share from 0 to 1, and switches the others off.
 */
#include "game/ship/machines/WypelenieStopnioweWsadu.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"

DESCRIBE(WypelenieStopnioweWsadu, ListaDoWlaczania, WypelnijWsad)

void WypelenieStopnioweWsadu::WypelnijWsad(float Skala) {
    const size_t count = ListaDoWlaczania.size();
    const auto stage = static_cast<size_t>(std::clamp(Skala, 0.0f, 1.0f) * static_cast<float>(count));
    // With four objects, 0.5 gives stage 2, the third one; 1 gives 4, which min brings back to the
    // last, 3.
    for (size_t i = 0; i < count; ++i) ListaDoWlaczania[i]->SetActive(Skala > 0 && i == std::min(stage, count - 1));
}
