/*
 * Numbers tilemaps as they are enabled, with a counter for each category that outlives the
 * components.
 */
#include "game/places/TilemapLayerOrder.h"

#include <array>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/render/TilemapRenderer.h"

DESCRIBE_ENUM(RenderOdKategoria, Default, Sciany, Podogi)
DESCRIBE(TilemapLayerOrder, category)

namespace {

struct Counter {
    int next = 0, shown = 0;
};
std::array<Counter, 3> counters;
const EngineHook clear(Engine::Moment::ClearState, [] { counters = {}; });

}

void TilemapLayerOrder::OnEnable() {
    Counter& counter = counters.at(static_cast<size_t>(category));
    ++counter.shown;
    // Three tilemaps get 0, 1 and 2. If the second goes, the next one gets 3, as numbers aren't
    // reused while others are shown.
    object->Get<TilemapRenderer>()->order = counter.next++;
}

void TilemapLayerOrder::OnDisable() {
    Counter& counter = counters.at(static_cast<size_t>(category));
    if (--counter.shown <= 0) counter = {};
}
