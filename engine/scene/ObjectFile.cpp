/*
 * Turns JSON into object trees and keeps finished templates. Build runs one ObjectFile over a
 * file: BuildObject makes or copies an object, Fill hands its keys out, and children and mixed-in
 * files lead back into these two. Copying a base calls Templates::Find, which calls Build again,
 * so `inTheMaking` guards against circles. Faults are collected in `reading` while the rest goes
 * on, and references are settled once the whole file is built.
 */
#include "engine/scene/ObjectFile.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/data/Content.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/object/LifeCycle.h"
#include "engine/scene/Scene.h"

namespace {

// With two numbers, z stays as handed in: a scale of [2, 3] becomes (2, 3, 1), a position of [2,
// 3] becomes (2, 3, 0).
Vector3 ReadVector(const Json& json, Vector3 value) {
    value.x = json.At(0).AsFloat();
    value.y = json.At(1).AsFloat();
    if (json.Size() > 2) value.z = json.At(2).AsFloat();
    return value;
}

// An entry can be null, while its object isn't made yet or after a failed try; Find then reads the
// file.
std::map<std::string, Ref<Object>> templates;
std::set<std::string> inTheMaking;

}

std::vector<Object*> ObjectFile::Build(const Json& json, Scene* scene, const std::string& file, int* complaints, Ref<Object>* top) {
    ObjectFile builder(scene, file);
    builder.top = top;
    std::vector<Object*> tops;
    auto build = [&](const Json& one) {
        // An error that gets this far costs one entry; the ones after it are still built.
        try {
            tops.push_back(builder.BuildObject(one, nullptr));
        } catch (const JsonError& error) {
            builder.reading.Complain(one, error.what());
        }
    };
    if (json.IsArray()) {
        for (Json one : json.Items()) build(one);
    } else {
        build(json);
    }
    // Has to wait until all entries stand, since a reference may point to an object further down
    // the file.
    builder.reading.Finish();
    if (complaints) *complaints += builder.reading.Complaints();
    return tops;
}

Object* ObjectFile::BuildObject(const Json& json, Object* parent) {
    Object* object = nullptr;
    std::string base;
    if (json.IsString()) base = json.AsString();   // a scene may name a template and no more
    else if (Json name = json["template"]; !name.IsMissing()) base = name.AsString();
    if (!base.empty()) {
        // Asked before Find. If A stands on B and B on A, `top` hasn't been told of A yet, so Find
        // would read the two files round and round. If a child of A stands on A, Find would return
        // the half-filled A. In both cases a plain object takes the place.
        bool unfinished = inTheMaking.contains(base);
        Ref<Object> source = unfinished ? nullptr : Templates::Find(base);
        if (source) {
            object = CopyInactive(source, nullptr).get();
            object->Detach();
            object->Attach(parent, scene);
            object->name = source->name;
            object->activeSelf = source->activeSelf;
        } else {
            reading.Complain(json, unfinished ? "the template " + base + " builds on itself" : "there is no template \"" + base + "\"");
        }
    }
    if (!object) {
        object = new Object;
        object->name = "Object";
        // Just a start: "layer" in the child's own fields overrides it.
        if (parent) object->layer = parent->layer;
        object->Attach(parent, scene);
    }
    // The exchange empties `top`, so children built further down don't overwrite the first object.
    // It comes before Fill, whose fields may look this template up.
    if (Ref<Object>* told = std::exchange(top, nullptr)) *told = object;
    if (json.IsObject()) Fill(*object, json);
    return object;
}

void ObjectFile::Fill(Object& object, const Json& json) {
    // Keys apply in the order of the file, so a later one overrides what "with" brought in before
    // it. Each has its own try: a bad value loses that key and no other.
    for (auto [key, value] : json.Members()) {
        try {
            if (key == "name") object.name = value.AsString();
            else if (key == "tag") object.tag = value.AsString();
            else if (key == "layer") object.layer = value.AsInt();
            else if (key == "active") object.activeSelf = value.AsBool();
            else if (key == "position") object.SetLocalPosition(ReadVector(value, {}));
            else if (key == "rotation") object.rotation = value.IsArray() ? Quaternion::Euler(ReadVector(value, {})) : Quaternion::AroundZ(value.AsFloat());
            else if (key == "scale") object.scale = value.IsArray() ? ReadVector(value, {1, 1, 1}) : Vector3(value.AsFloat(), value.AsFloat(), value.AsFloat());
            else if (key == "with") FillWith(object, value);
            else if (key == "components") FillComponents(object, value);
            else if (key == "children") FillChildren(object, value);
            else if (key != "template" && key != "note") reading.Complain(value, "an object has no field \"" + std::string(key) + "\"");
        } catch (const JsonError& error) {
            reading.Complain(value, std::string(key) + ": " + error.what());
        }
    }
    // Rotation and scale were written straight into the object, without a setter that could note
    // the move.
    object.MarkMoved();
}

// Another template's file, read onto this object, but for its name. What stands after it wins.
void ObjectFile::FillWith(Object& object, const Json& json) {
    const std::string base(json.AsString()), file = "templates/" + base + ".json";
    std::string text;
    if (!Content::Read(file, text)) return reading.Complain(json, "there is no template \"" + base + "\"");
    // Kept in the builder rather than in this call, because references read from the text are
    // settled at the end of Build.
    mixedIn.push_back(JsonText::Parse(std::move(text), file));
    const Json fields = mixedIn.back().Top();
    if (!fields["template"].IsMissing()) reading.Complain(json, "a template that stands on another one can't be mixed in");
    // Put aside because Fill would take over the other file's "name".
    std::string name = object.name;
    Fill(object, fields);
    object.name = std::move(name);
}

void ObjectFile::FillComponents(Object& object, const Json& json) {
    for (auto [key, fields] : json.Members()) {
        // "Lamp#2" is the second of its type.
        size_t mark = std::min(key.find('#'), key.size());
        // "Lamp#2" has its mark at 4, giving "Lamp" and 2. For plain "Lamp", `find` gives npos,
        // min cuts that to the length, and the number is 1.
        std::string_view name = key.substr(0, mark);
        int wanted = mark < key.size() ? std::atoi(std::string(key.substr(mark + 1)).c_str()) : 1;
        const Type* type = Type::Find(name);
        if (!type || !type->create || !type->isComponent) {
            reading.Complain(fields, "there is no component \"" + std::string(name) + "\"");
            continue;
        }
        Component* component = nullptr;
        int present = 0;
        // Counts those already there, such as the ones copied from a template, so that the entry
        // changes the existing component. If there are too few, one is added whatever the number:
        // "Lamp#3" on an object with one lamp adds a single lamp.
        for (Component* one : object.components) {
            if (one->engineSide.type == type && ++present == wanted) component = one;
        }
        if (!component) component = object.Add(*type).get();
        if (!component) continue;
        reading.holder = &object;
        // "enabled" is the engine's switch unless the type describes a field of that name; then
        // ReadFields fills that field instead.
        if (Json on = fields["enabled"]; !on.IsMissing() && !type->FindField("enabled")) component->engineSide.enabled = on.AsBool();
        ReadFields(*type, component, fields, reading);
    }
}

void ObjectFile::FillChildren(Object& object, const Json& json) {
    std::vector<Object*> present = object.children;   // of the template; two new ones may share a name
    for (Json child : json.Items()) {
        auto named = [&](Object* one) { return child.IsObject() && !child["name"].IsMissing() && one->name == child["name"].AsString(); };
        auto found = std::find_if(present.begin(), present.end(), named);
        // A match is changed in place, and its "template" key has no effect. A bare template name
        // or an entry without "name" is built as a new child.
        if (found != present.end()) Fill(**found, child);
        else BuildObject(child, &object);
    }
}

// `target` must point to an object of exactly this type, as values are written at the offsets the
// type describes.
void ReadFields(const Type& type, void* target, const Json& json, Reading& reading) {
    for (auto [key, value] : json.Members()) {
        const Field* field = type.FindField(key);
        if (!field) {
            if (key != "enabled" && key != "type" && key != "note") {
                reading.Complain(value, type.name + " has no field \"" + std::string(key) + "\"");
            }
            continue;
        }
        try {
            field->value->Read(value, static_cast<std::byte*>(target) + field->offset, reading);
        } catch (const JsonError& error) {
            reading.Complain(value, type.name + "." + field->name + ": " + error.what());
        }
    }
    // Runs even after complaints, so it may meet fields that kept their earlier values.
    if (type.afterRead) type.afterRead(target);
}

Ref<Object> Templates::Find(const std::string& name) {
    if (auto found = templates.find(name); found != templates.end() && found->second) return found->second;
    std::string file = "templates/" + name + ".json";
    std::string text;
    if (!Content::Read(file, text)) return nullptr;
    try {
        JsonText json = JsonText::Parse(text, file);
        inTheMaking.insert(name);
        // Takes the name out again on each way out, errors included; otherwise later objects
        // standing on this template would be told that it builds on itself.
        struct Done {
            const std::string& name;
            ~Done() { inTheMaking.erase(name); }
        } done{name};
        // It is known before its fields are read: they may lead back to it.
        auto tops = ObjectFile::Build(json.Top(), nullptr, file, nullptr, &templates[name]);
        if (tops.empty()) return nullptr;
        tops[0]->MarkTemplate();
        // The entry was filled through `top` during Build and is the same object as tops[0].
        return templates[name];
    } catch (const JsonError& error) {
        Log::Error(error.what());
        return nullptr;
    }
}

std::string Templates::NameOf(const Object& top) {
    // Compares addresses, so copies of a template and objects inside it have no name here.
    for (const auto& [name, object] : templates) {
        if (object == &top) return name;
    }
    return {};
}

void Templates::Restore() {
    for (const auto& [name, object] : templates) DestroyNow(object);
    templates.clear();
}
