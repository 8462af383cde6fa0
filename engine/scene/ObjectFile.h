#pragma once

#include <string>

#include "engine/data/Json.h"
#include "engine/object/Object.h"
#include "engine/object/Value.h"

// Builds objects from content files. An entry that is wrong is logged with file and line; the rest still stands.
class ObjectFile {
public:
    // Everything the file describes, switched off as far as callbacks go: LifeCycle::Activate brings it to life. `top` is
    // told the first object before its fields are read.
    static std::vector<Object*> Build(const Json& json, Scene* scene, const std::string& file, int* complaints = nullptr, Ref<Object>* top = nullptr);

private:
    ObjectFile(Scene* scene, const std::string& file) : scene(scene) { reading.file = file; }
    Object* BuildObject(const Json& json, Object* parent);
    void Fill(Object& object, const Json& json);
    void FillWith(Object& object, const Json& json);
    void FillComponents(Object& object, const Json& json);
    void FillChildren(Object& object, const Json& json);

    Scene* scene;
    Ref<Object>* top = nullptr;
    Reading reading;
    std::vector<JsonText> mixedIn;   // until all references are found
};

// Reads the fields of a described type from a JSON object; unknown names are complained about.
void ReadFields(const Type& type, void* target, const Json& json, Reading& reading);

namespace Templates {

// content/templates/<name>.json as a live tree that never runs: read it, write to it, copy it. None when it is missing.
Ref<Object> Find(const std::string& name);
std::string NameOf(const Object& templateTop);   // none: empty
void Restore();                                  // forgets what was written to templates; between tests

}
