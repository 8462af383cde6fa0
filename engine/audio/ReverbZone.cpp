/*
 * Keeps a list of the enabled zones and finds the one that is strongest where the listener stands.
 * Zones are not blended: one wins, and its settings come back with its amount.
 */
#include "engine/audio/ReverbZone.h"

#include <vector>

#include "engine/math/Math.h"
#include "engine/object/Object.h"
#include "engine/object/Describe.h"

DESCRIBE(ReverbSettings, room, roomHF, roomLF, decayTime, decayHFRatio, reflections, reflectionsDelay, reverb, reverbDelay,
         hfReference, lfReference, diffusion, density)
DESCRIBE(ReverbZone, minDistance, maxDistance, settings)

namespace {
std::vector<Ref<ReverbZone>> zones;
}

void ReverbZone::OnEnable() { zones.emplace_back(this); }
void ReverbZone::OnDisable() { std::erase(zones, this); }

const ReverbSettings* ReverbZone::At(Vector3 listener, float& amount) {
    const ReverbSettings* strongest = nullptr;
    amount = 0;
    for (const Ref<ReverbZone>& zone : zones) {
        float distance = (zone->object->Position() - listener).Length();
        // With distances 10 and 15, a listener 12 away gets 1 - 0.4 = 0.6.
        float here = distance <= zone->minDistance ? 1 : 1 - InverseLerp(zone->minDistance, zone->maxDistance, distance);
        // Starting from 0, this passes over zones out of reach, and of two equally strong ones the
        // earlier enabled stays.
        if (here <= amount) continue;
        amount = here;
        strongest = &zone->settings;
    }
    return strongest;
}
