/*
 * Loads authored assets from JSON files on demand and shares one live object for each name. Find
 * looks in the table first, and otherwise reads the file, creates the type it names, registers the
 * object and fills its fields. Restore reads the files again and copies the values into the living
 * objects, so references to them stay good. Copies made at run time never enter the table, so
 * neither Find nor Restore reaches them.
 */
#include "engine/object/Asset.h"

#include <map>

#include "engine/data/Content.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/object/Record.h"
#include "engine/scene/ObjectFile.h"

namespace {

// By asset name. An entry whose asset was deleted reads as none and counts as not loaded, so the
// next Find reads the file again.
std::map<std::string, Ref<Asset>> loaded;

// Fills the asset from its file; its fields keep what the file leaves out.
void Fill(Asset& asset, const Type& type, const Json& json, const std::string& file) {
    Reading reading;
    reading.file = file;
    ReadFields(type, &asset, json, reading);
    reading.Finish();
}

}

Ref<Asset> Assets::Find(const std::string& name, const Type& wanted) {
    auto known = loaded.find(name);
    if (known != loaded.end() && known->second) {
        const Asset& present = *known->second;
        // typeid on a reference gives the type of the actual object, not Asset, so an asset asked
        // for as one of its base types is found too.
        const Type* type = Type::Find(typeid(present));
        return type && type->Is(wanted) ? known->second : nullptr;
    }
    std::string file = "data/" + name + ".json", text;
    if (!Content::Read(file, text)) return nullptr;
    try {
        JsonText json = JsonText::Parse(text, file);
        Json top = json.Top();
        std::string typeName(top["type"].AsString());
        const Type* type = Type::Find(typeName);
        if (!type || !type->create) {
            Log::Error(file + ":" + std::to_string(top["type"].Line()) + ": there is no asset type \"" + typeName + "\"");
            return nullptr;
        }
        // Checked before anything is created, so a request for the wrong type leaves no entry
        // behind.
        if (!type->Is(wanted)) return nullptr;
        auto* asset = static_cast<Asset*>(type->create());
        asset->name = name;
        loaded[name] = asset;   // before its fields, which may lead back to it
        Fill(*asset, *type, top, file);
        return asset;
    } catch (const JsonError& error) {
        Log::Error(error.what());
        return nullptr;
    }
}

std::vector<Ref<Asset>> Assets::FindAll(const std::string& folder, const Type& type) {
    constexpr size_t Front = std::string_view("data/").size(), Back = std::string_view(".json").size();
    std::vector<Ref<Asset>> found;
    for (const std::string& path : Content::List("data/" + folder, ".json")) {
        // Cuts a path back to the name Find expects: "data/ui/dark.json" has 17 characters, and 17
        // - 5 - 5 = 7 from position 5 give "ui/dark".
        if (Ref<Asset> asset = Find(path.substr(Front, path.size() - Front - Back), type)) found.push_back(asset);
    }
    return found;
}

// Copies the described fields only, by their offset in the object. Both assets must therefore be
// of exactly this type.
static void CopyFields(const Type& type, const Asset& from, Asset& to) {
    for (const Field& field : type.fields) {
        field.value->Copy(reinterpret_cast<std::byte*>(&to) + field.offset, reinterpret_cast<const std::byte*>(&from) + field.offset);
    }
}

void Assets::CopyValues(const Asset& from, Asset& to) { CopyFields(Type::Of(typeid(from)), from, to); }

Ref<Asset> Assets::Copy(const Asset& source) {
    const Type& type = Type::Of(typeid(source));
    auto* copy = static_cast<Asset*>(type.create());
    copy->name = source.name + " (copy)";
    CopyFields(type, source, *copy);
    return copy;
}

// Authored values are first read into a separate object, because a file may leave fields out and
// those must return to their defaults, not keep what play has made of them.
void Assets::Restore() {
    // Filling may load further assets into the table during this loop; inserting into a std::map
    // leaves its iterators valid.
    for (const auto& [name, asset] : loaded) {
        if (!asset) continue;
        const Asset& present = *asset;
        const Type& type = Type::Of(typeid(present));
        std::string file = "data/" + name + ".json", text;
        if (!Content::Read(file, text)) continue;
        auto* fresh = static_cast<Asset*>(type.create());
        try {
            JsonText json = JsonText::Parse(text, file);
            Fill(*fresh, type, json.Top(), file);
            // Animators and their like point into assets that never change.
            if (RecordToJson(type, fresh) != RecordToJson(type, &present)) CopyFields(type, *fresh, *asset);
            if (type.afterRead) type.afterRead(asset.get());   // what follows from its fields
        } catch (const JsonError& error) {
            Log::Error(error.what());
        }
        // Reached after a failed read too, so the temporary object is freed either way.
        delete fresh;
    }
}
