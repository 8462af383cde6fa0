/*
 * Keeps the named inputs of shaders, loads shader files and answers which value a material draws
 * with. Names become numbers once, so later lookups compare integers instead of text. Shader::Load
 * turns the "value" lines of a file into inputs with start values and uniforms; Material::Value
 * falls back on these when the material has no entry of its own. Changes to the entries of
 * ShaderValues pass through Touch, which takes a new version from one counter shared by all of
 * them.
 */
#include "engine/render/Material.h"

#include <algorithm>
#include <deque>
#include <map>
#include <sstream>
#include <unordered_map>

#include "engine/data/Content.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/Painter.h"
#include "engine/render/Texture.h"

DESCRIBE(Material, shader, texture, textureOffset, textureScale, values, keywords, additive)

namespace {

// The keys of numbers are views into texts, and a number is an index into it. A deque leaves its
// strings in place as it grows; a vector would move them and break the keys. Texts are not
// removed, so numbers stay valid.
struct Names {
    std::deque<std::string> texts;
    std::unordered_map<std::string_view, int> numbers;
};
// Built at first use, because static ShaderNames, such as those in Common, may be made before
// other statics of the program.
Names& AllNames() {
    static Names names;
    return names;
}

// Starts at 0, the version of values that were never changed. A copy takes its source's version
// along with the same content.
int changes = 0;

// { "_Tint": "#ff8800", "_Speed": 2, "_Wave": [1, 0, 2], "_Noise": "texture.png" }
class ShaderValuesValue : public ValueType {
public:
    ShaderValuesValue() : ValueType(typeid(ShaderValues), sizeof(ShaderValues), false) {}
    void Copy(void* to, const void* from) const override { *static_cast<ShaderValues*>(to) = *static_cast<const ShaderValues*>(from); }
    void Write(JsonWriter& to, const void* value) const override {
        to.StartObject();
        // An entry does not remember its kind: a colour or a single number goes out as a Vector4.
        for (const ShaderValues::Entry& entry : static_cast<const ShaderValues*>(value)->All()) {
            to.Key(entry.name.Text());
            if (entry.texture) to.Value(entry.texture->name);
            else ValueTypeOf<Vector4>().Write(to, &entry.value);
        }
        to.EndObject();
    }
    // Adds to what is there and replaces entries of the same name; it does not clear first. If a
    // texture is missing, the entries read before it stay.
    void Read(const Json& from, void* value, Reading& reading) const override {
        auto& values = *static_cast<ShaderValues*>(value);
        for (auto [name, json] : from.Members()) {
            // Must come before the plain string case, or "#ff8800" would be looked up as a
            // texture.
            if (json.IsString() && json.AsString().starts_with('#')) {
                Color color;
                ValueTypeOf<Color>().Read(json, &color, reading);
                values.Set(name, color);
            } else if (json.IsString()) {
                Ref<Texture> texture = Texture::Load(std::string(json.AsString()));
                if (!texture) throw JsonError(json, "there is no texture \"" + std::string(json.AsString()) + "\"");
                values.Set(name, texture);
            } else if (json.IsArray()) {
                float parts[4] = {};
                // Missing parts stay 0 and those after the fourth are ignored: [1, 0, 2] becomes
                // (1, 0, 2, 0).
                for (size_t i = 0; i < std::min<size_t>(json.Size(), 4); ++i) parts[i] = json.At(i).AsFloat();
                values.Set(name, Vector4(parts[0], parts[1], parts[2], parts[3]));
            } else {
                values.Set(name, json.AsFloat());
            }
        }
    }
};

// Every surface knows these: they travel with its corners.
const Shader::Input Common[] = {{"_Color", 4, {1, 1, 1, 1}}, {"_OverlayColor", 4, {}}, {"_Saturation", 1, {1, 0, 0, 0}},
                                {"_Brightness", 1, {1, 0, 0, 0}}, {"_Lit", 1, {1, 0, 0, 0}}};

std::map<std::string, Ref<Shader>> loaded;

}

ShaderName::ShaderName(std::string_view name) {
    Names& names = AllNames();
    auto known = names.numbers.find(name);
    if (known == names.numbers.end()) {
        names.texts.emplace_back(name);
        // The key must view the stored string, as the caller's text may be gone after this call.
        // The first name gets number 0.
        known = names.numbers.emplace(names.texts.back(), static_cast<int>(names.texts.size()) - 1).first;
    }
    number = known->second;
}
const std::string& ShaderName::Text() const { return AllNames().texts[static_cast<size_t>(number)]; }

// --- Values

const ShaderValues::Entry* ShaderValues::Find(ShaderName name) const {
    for (const Entry& entry : entries) {
        if (entry.name == name) return &entry;
    }
    return nullptr;
}

void ShaderValues::Touch() { version = ++changes; }

void ShaderValues::Put(ShaderName name, Vector4 value) {
    if (auto* known = const_cast<Entry*>(Find(name))) {
        // Writing the same value again keeps the version. The texture has to be checked too: its
        // entry holds a zero value, so writing 0 over it would look like no change.
        if (known->value == value && !known->texture) return;
        known->value = value;
        known->texture = nullptr;
    } else {
        entries.push_back({name, value, nullptr});
    }
    Touch();
}

void ShaderValues::Set(ShaderName name, Ref<Texture> texture) {
    // Makes the entry if needed and zeroes its numbers. Touch follows once more below, so that the
    // final version belongs to the entry with its texture in place.
    Put(name, {});
    const_cast<Entry*>(Find(name))->texture = texture;
    Touch();
}

// A missing name and a stored zero look alike here; Has tells them apart.
Vector4 ShaderValues::Vector(ShaderName name) const {
    const Entry* entry = Find(name);
    return entry ? entry->value : Vector4(0, 0, 0, 0);
}

Color ShaderValues::GetColor(ShaderName name) const {
    Vector4 value = Vector(name);
    return {value.x, value.y, value.z, value.w};
}

void ShaderValues::Remove(ShaderName name) {
    if (std::erase_if(entries, [&](const Entry& entry) { return entry.name == name; })) Touch();
}

void ShaderValues::Clear() {
    if (entries.empty()) return;
    entries.clear();
    Touch();
}

const ValueType& ShaderValues::OwnValue() {
    static const ShaderValuesValue type;
    return type;
}

// --- Shaders

Ref<Shader> Shader::Load(const std::string& name) {
    auto known = loaded.find(name);
    if (known != loaded.end()) return known->second;
    std::string text;
    // A missing file is remembered as none, so later calls do not try to read it again.
    if (!Content::Read("shaders/" + name + ".glsl", text)) return loaded[name] = nullptr;
    auto* shader = new Shader;
    shader->name = name;
    // "value vec4 _Tint = 1, 1, 1, 1;" tells an input and what it is when nobody writes it.
    std::istringstream lines(text);
    std::string line;
    while (std::getline(lines, line)) {
        std::istringstream words(line);
        std::string word, type, input;
        // The name runs up to the next blank, so the = needs one before it. Without a start value
        // the semicolon sticks to the name and is cut off.
        if (words >> word && word == "value" && words >> type >> input) {
            if (input.ends_with(';')) input.pop_back();
            Input added{input, type == "sampler2D" ? 0 : type == "float" ? 1 : type == "vec2" ? 2 : type == "vec3" ? 3 : 4, {}};
            size_t equals = line.find('=');
            if (equals != std::string::npos) {
                std::istringstream numbers(line.substr(equals + 1));
                int read = 0;
                // "= 1, 0.5;" on a vec4 gives (1, 0.5, 0, 0): after each number the text up to the
                // comma is skipped, and parts without a number stay 0. "= vec4(1)" fails at the
                // first one and is logged.
                for (float* part : {&added.start.x, &added.start.y, &added.start.z, &added.start.w}) {
                    if (!(numbers >> *part)) break;
                    ++read;
                    numbers.ignore(8, ',');
                }
                if (read == 0) Log::Error("shaders/" + name + ".glsl: expected plain numbers after the = of \"" + line + "\"");
            }
            shader->inputs.push_back(added);
            // Takes the place of the line it came from, so the other lines keep their numbers in
            // source.
            shader->source += "uniform " + type + " " + input + ";\n";
        } else {
            shader->source += line + "\n";
        }
    }
    // These look for the exact text, including its single blank, anywhere in the file.
    shader->plain = text.find("vec4 Surface(") == std::string::npos;
    shader->movesCorners = text.find("vec3 Place(") != std::string::npos;
    shader->coversPartly = text.find("float Cover(") != std::string::npos;
    return loaded[name] = shader;
}

const Shader::Input* Shader::Find(ShaderName name) const {
    for (const Input& input : inputs) {
        if (input.name == name) return &input;
    }
    return nullptr;
}

// --- Materials

Ref<Material> Material::Make(Ref<Shader> shader) {
    auto* material = new Material;
    material->shader = shader;
    return material;
}

// One material for all callers: a change to it shows on everything that uses it. Duplicate gives
// one to change alone.
Ref<Material> Material::Plain() {
    static Ref<Material> plain;
    if (!plain) {
        plain = Make();
        plain->name = "plain";
    }
    return plain;
}

Ref<Material> Material::Duplicate() const {
    Ref<Material> copy = Make(shader);
    copy->name = name;
    copy->texture = texture;
    copy->textureOffset = textureOffset;
    copy->textureScale = textureScale;
    copy->values = values;
    copy->keywords = keywords;
    copy->additive = additive;
    return copy;
}

// The common inputs go first, so a shader that declares one of their names does not change the
// start value found here.
static const Shader::Input* FindInput(const Shader* shader, ShaderName name) {
    for (const Shader::Input& input : Common) {
        if (input.name == name) return &input;
    }
    return shader ? shader->Find(name) : nullptr;
}

Vector4 Material::Value(ShaderName name) const {
    if (const ShaderValues::Entry* own = values.Find(name)) return own->value;
    const Shader::Input* input = FindInput(shader.get(), name);
    return input ? input->start : Vector4(0, 0, 0, 0);
}

void Material::SetKeyword(const std::string& keyword, bool on) {
    // Taking it out first avoids a second copy, and sorting makes the list the same whatever the
    // order of calls: B then A gives A, B.
    std::erase(keywords, keyword);
    if (on) keywords.push_back(keyword);
    std::sort(keywords.begin(), keywords.end());
}
