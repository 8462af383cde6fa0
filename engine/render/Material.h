#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"

class Texture;
class ValueType;

// A named input of shaders, found once: `static const ShaderName Tint("_Tint");`
struct ShaderName {
    int number;
    ShaderName(std::string_view name);   // NOLINT: meant to convert
    ShaderName(const char* name) : ShaderName(std::string_view(name)) {}   // NOLINT
    ShaderName(const std::string& name) : ShaderName(std::string_view(name)) {}   // NOLINT
    const std::string& Text() const;
    bool operator==(const ShaderName&) const = default;
};

// Values for a shader: a material's, or a renderer's own on top of them. In content: { "_Tint": "#ff0000", "_Wave": 2 }.
class ShaderValues {
public:
    void Set(ShaderName name, float value) { Put(name, {value, 0, 0, 0}); }
    void Set(ShaderName name, Color value) { Put(name, {value.r, value.g, value.b, value.a}); }
    void Set(ShaderName name, Vector4 value) { Put(name, value); }
    void Set(ShaderName name, Ref<Texture> texture);
    bool Has(ShaderName name) const { return Find(name) != nullptr; }
    // 0 when it was never written.
    float Number(ShaderName name) const { return Vector(name).x; }
    Vector4 Vector(ShaderName name) const;
    Color GetColor(ShaderName name) const;
    void Remove(ShaderName name);
    void Clear();
    bool Empty() const { return entries.empty(); }

    struct Entry {
        ShaderName name;
        Vector4 value;
        Ref<Texture> texture;
    };
    const Entry* Find(ShaderName name) const;
    const std::vector<Entry>& All() const { return entries; }
    int Version() const { return version; }   // another one after each change, unique among all

    static const ValueType& OwnValue();

private:
    void Put(ShaderName name, Vector4 value);
    void Touch();
    std::vector<Entry> entries;
    int version = 0;
};

// How a surface is drawn: content/shaders/<name>.glsl. docs of the few rules: content/shaders/README.md
class Shader : public Asset {
public:
    struct Input {
        ShaderName name;
        int parts;          // 1 to 4 numbers; 0: a texture
        Vector4 start;      // drawn with when nobody writes it
    };
    std::string source;
    std::vector<Input> inputs;

    static Ref<Shader> Load(const std::string& name);   // "Sprites/Plain"; none when it is missing
    const Input* Find(ShaderName name) const;
    bool plain = true;                                  // it draws as sprites do
    bool movesCorners = false;                          // it has a function Place
    bool coversPartly = false;                          // it has a function Cover
};

// A way of drawing that renderers share. Authored as { "type": "Material", "shader": "Sprites/Plain", "values": {...} }.
class Material : public Asset {
public:
    Ref<Shader> shader;              // none: that of sprites
    Ref<Texture> texture;            // none: the sprite's own, or plain white
    Vector2 textureOffset, textureScale{1, 1};
    ShaderValues values;
    std::vector<std::string> keywords;   // switch parts of the shader on
    bool additive = false;           // brightens what is behind it

    static Ref<Material> Make(Ref<Shader> shader = nullptr);
    static Ref<Material> Plain();        // what sprites and meshes have at first
    Ref<Material> Duplicate() const;     // an own copy; free it with Discard

    Vector4 Value(ShaderName name) const;   // what it draws with, unless a renderer has its own
    void SetKeyword(const std::string& keyword, bool on);
};
