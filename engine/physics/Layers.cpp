/*
 * Turns the authored layer rows into names and a 32 by 32 bit table of which layers meet, and
 * reads and writes layer masks as content. Lookups go through Current(), which builds the table
 * from the "Layers" asset on first use and keeps it until ClearState drops it. Names in content,
 * in Mask and in Find are therefore resolved against the same rows.
 */
#include "engine/physics/Layers.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "engine/Engine.h"
#include "engine/object/Describe.h"

// One row of content/data/Layers.json.
struct LayerRow {
    int number = 0;
    std::vector<std::string> names;
    std::vector<int> only;      // meets these alone; empty: all
    std::vector<int> without;   // but not these
    bool meetsNothing = false;
};
DESCRIBE(LayerRow, number, names, only, without, meetsNothing)

class LayerTable : public Asset {
public:
    std::vector<LayerRow> layers;
};
DESCRIBE(LayerTable, layers)

namespace {

struct Table {
    std::array<std::vector<std::string>, 32> names;
    std::array<uint32_t, 32> meet;

    Table() {
        // Without the asset this is the whole result: every pair meets and no layer has a name,
        // until the table is dropped and built again.
        meet.fill(~0u);
        Ref<LayerTable> authored = Assets::Find<LayerTable>("Layers");
        if (!authored) return;
        for (const LayerRow& row : authored->layers) {
            if (row.number < 0 || row.number > 31) continue;
            names[static_cast<size_t>(row.number)] = row.names;
            // With only [1, 2] and without [2] the mask goes from 6 to 2, so this row's layer
            // keeps layer 1 alone.
            uint32_t mask = row.only.empty() ? ~0u : 0;
            for (int other : row.only) mask |= 1u << (other & 31);
            for (int other : row.without) mask &= ~(1u << (other & 31));
            if (row.meetsNothing) mask = 0;
            // Bits are only ever cleared here, and on both sides. Two layers meet when neither row
            // rules the other out, whatever the order of the rows.
            for (int other = 0; other < 32; ++other) {
                if (!(mask >> other & 1)) Set(row.number, other, false);
            }
        }
    }
    void Set(int a, int b, bool on) {
        auto set = [on](uint32_t& bits, int at) { bits = on ? bits | 1u << at : bits & ~(1u << at); };
        set(meet[static_cast<size_t>(a & 31)], b & 31);
        set(meet[static_cast<size_t>(b & 31)], a & 31);
    }
};

std::unique_ptr<Table> table;
const EngineHook clear(Engine::Moment::ClearState, [] { table.reset(); });

Table& Current() {
    // The pointer is still null while Table's constructor runs, so nothing called from there may
    // come back here, or building would start over.
    if (!table) table = std::make_unique<Table>();
    return *table;
}

// A name that several layers share means all of them.
LayerMask Named(std::string_view name) {
    const auto& names = Current().names;
    LayerMask mask;
    for (int layer = 0; layer < 32; ++layer) {
        if (std::ranges::find(names[static_cast<size_t>(layer)], name) != names[static_cast<size_t>(layer)].end()) mask = mask.With(layer);
    }
    // Find matters only when no layer bears the name, and then reads it as digits: "7" becomes
    // layer 7. Failing that the mask stays empty, which Read refuses and Mask passes over.
    int number = mask.bits ? -1 : Layers::Find(name);
    return number >= 0 ? mask.With(number) : mask;
}

class LayerMaskValue : public ValueType {
public:
    LayerMaskValue() : ValueType(typeid(LayerMask), sizeof(LayerMask), true) {}
    void Copy(void* to, const void* from) const override {
        *static_cast<LayerMask*>(to) = *static_cast<const LayerMask*>(from);
    }
    void Write(JsonWriter& to, const void* value) const override {
        // Widened from unsigned, so all layers are written as 4294967295 and not as -1.
        to.Value(static_cast<int64_t>(static_cast<const LayerMask*>(value)->bits));
    }
    void Read(const Json& from, void* value, Reading& reading) const override {
        LayerMask& mask = *static_cast<LayerMask*>(value);
        if (from.IsObject()) {
            Read(from["allBut"], value, reading);
            // Flips what the inner value gave: [3] reads as 8 and leaves every bit but bit 3. An
            // empty list gives all layers.
            mask.bits = ~mask.bits;
            return;
        }
        if (!from.IsArray()) {
            mask.bits = static_cast<uint32_t>(from.AsInt64());
            return;
        }
        // Collected aside, so an unknown layer throws before the old value is touched.
        LayerMask read;
        for (Json item : from.Items()) {
            int layer = item.IsString() ? 0 : item.AsInt();
            LayerMask named = item.IsString() ? Named(item.AsString()) : layer >= 0 && layer < 32 ? LayerMask::Of({layer}) : LayerMask();
            if (!named.bits) throw JsonError(item, "there is no such layer");
            read.bits |= named.bits;
        }
        mask = read;
    }
};

}

const ValueType& LayerMask::OwnValue() {
    static const LayerMaskValue type;
    return type;
}

int Layers::Find(std::string_view name) {
    const auto& names = Current().names;
    for (size_t layer = 0; layer < names.size(); ++layer) {
        for (const std::string& known : names[layer]) {
            if (known == name) return static_cast<int>(layer);
        }
    }
    int number = -1;
    auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    // The whole text must be a number from 0 to 31: "7a", "32" and an empty name all give -1.
    return error == std::errc() && end == name.data() + name.size() && number >= 0 && number < 32 ? number : -1;
}

std::string Layers::Name(int layer) {
    if (layer < 0 || layer > 31) return {};
    const auto& names = Current().names[static_cast<size_t>(layer)];
    return names.empty() ? std::string() : names.front();
}

LayerMask Layers::Mask(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    for (std::string_view name : names) mask.bits |= Named(name).bits;
    return mask;
}

bool Layers::Meet(int a, int b) { return Current().meet[static_cast<size_t>(a & 31)] >> (b & 31) & 1; }
LayerMask Layers::MeetWith(int layer) { return Current().meet[static_cast<size_t>(layer & 31)]; }
