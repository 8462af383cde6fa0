/*
 * Answers two questions from the shared lists: which bin is nearest, and whether any storage holds
 * fuel. Both skip empty references.
 */
#include "game/ship/stores/AsortymentStatkuSO.h"

#include <algorithm>

#include "engine/object/Describe.h"

DESCRIBE(AsortymentStatkuSO)

Ref<Object> AsortymentStatkuSO::GetNajblizszyKosz(Vector3 Pozycja) const {
    Ref<Object> nearest;
    float best = 0;
    for (const Ref<Object>& bin : Kosze) {
        if (!bin) continue;
        float distance = Distance(bin->Position(), Pozycja);
        // The first bin is taken at any distance, as best means nothing before it. At equal
        // distance the earlier one stays.
        if (nearest && distance >= best) continue;
        nearest = bin;
        best = distance;
    }
    return nearest;
}

bool AsortymentStatkuSO::CzyJestPaliwo() const {
    return std::any_of(Magazyny.begin(), Magazyny.end(), [](const Ref<IShelf>& shelf) { return shelf && shelf->itemType() == Zasoby::Fuel && shelf->CzyMamTowar(); });
}
