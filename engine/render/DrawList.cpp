/*
 * Puts draw items in back-to-front order without moving them: the items stay as added, and a
 * separate list of indices is sorted. Layer, order, distance and id are packed into two 64-bit
 * numbers that compare as plain unsigned integers. Sorting starts from the order of the previous
 * call, then runs one more pass for each nesting level of sorting groups, so that the members of a
 * group end up side by side.
 */
#include "engine/render/DrawList.h"

#include <algorithm>
#include <bit>

#include "engine/object/Object.h"
#include "engine/render/Renderer.h"

// A part number past the end shows the whole mesh. The vertices stay whole either way; a part only
// narrows the range of triangle numbers.
void DrawItem::Show(const Mesh& whole, size_t part) {
    mesh = &whole;
    vertices = whole.vertices.data();
    vertexCount = static_cast<uint32_t>(whole.vertices.size());
    triangles = whole.triangles.data();
    triangleCount = static_cast<uint32_t>(whole.triangles.size());
    if (part < whole.parts.size()) {
        triangles += whole.parts[part].first;
        triangleCount = whole.parts[part].count;
    }
}

namespace {

// A float's bits in an order that grows with its value.
uint32_t Ordered(float value) {
    // Negative floats have larger bits the lower they are, so they are inverted whole: -1 goes
    // from 0xBF800000 to 0x407FFFFF, while 1 goes from 0x3F800000 to 0xBF800000.
    auto bits = std::bit_cast<uint32_t>(value);
    return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

struct Place {
    uint64_t high, low;
};
Place PlaceOf(int layer, int order, float distance, int id) {
    // The offset keeps layers from -65536 up in order once unsigned. Flipping the top bit does the
    // same for the order: -1 becomes 0x7FFFFFFF and 0 becomes 0x80000000.
    return {static_cast<uint64_t>(static_cast<uint32_t>(layer + 0x10000)) << 32 | (static_cast<uint32_t>(order) ^ 0x80000000u),
            static_cast<uint64_t>(~Ordered(distance)) << 32 | static_cast<uint32_t>(id)};
}

}

void DrawList::Sort() {
    // Pictures change little from frame to frame: the last order is nearly right.
    if (sorted.size() != items.size()) KeepOrder();
    keys.resize(items.size());
    size_t nested = 0;
    for (size_t i = 0; i < items.size(); ++i) {
        const DrawItem& item = items[sorted[i]];
        Place place = PlaceOf(item.layer, item.order, item.distance, item.id);
        keys[i] = {place.high, place.low, sorted[i], 0};
        size_t depth = 0;
        for (const SortingGroup* group = item.group; group; group = group->outer) ++depth;
        nested = std::max(nested, depth);
    }
    auto before = [](const Key& a, const Key& b) {
        return a.high != b.high ? a.high < b.high : a.low != b.low ? a.low < b.low : a.item < b.item;
    };
    // Four moves per item are allowed for the insertion sort; a list too far out of order uses
    // them up and gets a full sort instead.
    size_t steps = keys.size() * 4;
    for (size_t i = 1; i < keys.size() && steps > 0; ++i) {
        if (!before(keys[i], keys[i - 1])) continue;
        Key moved = keys[i];
        size_t to = i;
        for (; to > 0 && before(moved, keys[to - 1]) && steps > 0; --to, --steps) keys[to] = keys[to - 1];
        keys[to] = moved;
    }
    if (steps == 0) std::sort(keys.begin(), keys.end(), before);
    // Groups: by the innermost places first, then by those around them, keeping what is settled. Level 0 is the outermost.
    for (size_t level = nested; level-- > 0 && nested > 0;) {
        for (uint32_t at = 0; Key& key : keys) {
            key.at = at++;
            const DrawItem& item = items[key.item];
            size_t depth = 0;
            for (const SortingGroup* group = item.group; group; group = group->outer) ++depth;
            // Items nested less deeply than this level tie here and keep their order; a later pass
            // places them.
            Place place{0, 0};
            if (level == depth) {
                place = PlaceOf(item.layer, item.order, item.distance, item.id);
            } else if (level < depth) {
                const SortingGroup* group = item.group;
                for (size_t up = depth - 1; up > level; --up) group = group->outer;
                Vector3 position = group->object->Position();
                place = PlaceOf(group->sortingLayer.number, group->order, Dot(position - eye, forward), group->Id());
            }
            key.high = place.high;
            key.low = place.low;
        }
        std::sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) {
            return a.high != b.high ? a.high < b.high : a.low != b.low ? a.low < b.low : a.at < b.at;
        });
    }
    for (size_t i = 0; i < keys.size(); ++i) sorted[i] = keys[i].item;
}

void DrawList::KeepOrder() {
    sorted.resize(items.size());
    for (size_t i = 0; i < sorted.size(); ++i) sorted[i] = static_cast<uint32_t>(i);
}
