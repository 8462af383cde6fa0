/*
 * Translates between the names of sorting layers and their numbers. The list is read from its
 * asset on first use and kept, and both directions count from the place of "Default" in it. Saved
 * data goes through SortingLayerValue, which writes names and reads names or plain numbers.
 */
#include "engine/render/SortingLayer.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"

// The planes of the world, back to front.
class SortingLayers : public Asset {
public:
    std::vector<std::string> names;
};
DESCRIBE(SortingLayers, names)

namespace {

struct Table {
    std::vector<std::string> names;
    int standard = 0;   // the place of "Default"
};

const Table& Layers() {
    // Built once, so later changes to the asset have no effect, and references to the names stay
    // good.
    static const Table table = [] {
        Table read;
        if (Ref<SortingLayers> authored = Assets::Find<SortingLayers>("SortingLayers")) read.names = authored->names;
        auto standard = std::find(read.names.begin(), read.names.end(), "Default");
        // Without a "Default" in the list it becomes the rearmost layer, and without a list it is
        // the only one.
        if (standard == read.names.end()) standard = read.names.insert(standard, "Default");
        read.standard = static_cast<int>(standard - read.names.begin());
        return read;
    }();
    return table;
}

class SortingLayerValue : public ValueType {
public:
    SortingLayerValue() : ValueType(typeid(SortingLayer), sizeof(SortingLayer), true) {}
    void Copy(void* to, const void* from) const override { *static_cast<SortingLayer*>(to) = *static_cast<const SortingLayer*>(from); }
    void Write(JsonWriter& to, const void* value) const override { to.Value(static_cast<const SortingLayer*>(value)->Name()); }
    void Read(const Json& from, void* value, Reading&) const override {
        auto& layer = *static_cast<SortingLayer*>(value);
        if (!from.IsString()) {
            // A plain number is taken as it is, without a check that such a layer exists.
            layer.number = from.AsInt();
            return;
        }
        // Checked first because the constructor would only warn and fall back to 0, while wrong
        // data has to stop the reading.
        if (!SortingLayer::Exists(from.AsString())) throw JsonError(from, "there is no sorting layer \"" + std::string(from.AsString()) + "\"");
        layer = SortingLayer(from.AsString());
    }
};

}

const std::vector<std::string>& SortingLayer::All() { return Layers().names; }

SortingLayer::SortingLayer(std::string_view name) {
    auto found = std::find(All().begin(), All().end(), name);
    // The number stays 0 here. In the list "Sky", "Default", "Front" the known names give -1, 0
    // and 1.
    if (found == All().end()) Log::Warning("There is no sorting layer \"" + std::string(name) + "\"");
    else number = static_cast<int>(found - All().begin()) - Layers().standard;
}

bool SortingLayer::Exists() const {
    // Turns the number back into an index: with "Default" at place 1, number -2 gives -1, which is
    // no layer.
    int place = number + Layers().standard;
    return place >= 0 && place < static_cast<int>(All().size());
}

bool SortingLayer::Exists(std::string_view name) { return std::find(All().begin(), All().end(), name) != All().end(); }

std::string SortingLayer::Name() const { return Exists() ? All()[static_cast<size_t>(number + Layers().standard)] : std::string(); }

const ValueType& SortingLayer::OwnValue() {
    static const SortingLayerValue type;
    return type;
}
