/*
 * Makes sprites from the list of packed pictures. The list is parsed on first use, and a sprite is
 * built from its entry when its name is first loaded, then shared by later calls. Sprites from
 * Make take their values directly and are not entered under a name.
 */
#include "engine/render/Sprite.h"

#include <map>

#include "engine/data/Content.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/render/Texture.h"

namespace {

// What the picture packer wrote down: build/content/pictures.json. Kept parsed; sprites are made when first asked for.
struct Index {
    JsonText text;
    std::map<std::string, Json, std::less<>> pictures;
};

const Index& Pictures() {
    static const Index index = [] {
        Index read;
        std::string text;
        // An unreadable list counts as an empty one, so AnyPacked is false and each name loads as
        // missing.
        if (!Content::Read("pictures.json", text)) return read;
        read.text = JsonText::Parse(std::move(text), "pictures.json");
        for (auto [name, picture] : read.text.Top()["pictures"].Members()) read.pictures.emplace(name, picture);
        return read;
    }();
    return index;
}

std::map<std::string, Ref<Sprite>> loaded;

Rect ReadRect(const Json& json) { return {json.At(0).AsFloat(), json.At(1).AsFloat(), json.At(2).AsFloat(), json.At(3).AsFloat()}; }

}

bool Sprite::AnyPacked() { return !Pictures().pictures.empty(); }
bool Sprite::Exists(const std::string& name) { return Pictures().pictures.contains(name); }

bool Sprite::Repeats(const std::string& name) {
    auto found = Pictures().pictures.find(name);
    // A "repeat" text that is empty marks a picture with a texture of its own that does not tile.
    return found != Pictures().pictures.end() && found->second["repeat"].IsString() && !found->second["repeat"].AsString().empty();
}

Ref<Sprite> Sprite::Load(const std::string& name) {
    // A reference into the map, so that setting `known` also stores the sprite. Entries of a
    // std::map do not move when others are added.
    Ref<Sprite>& known = loaded[name];
    if (known) return known;
    auto found = Pictures().pictures.find(name);
    if (found == Pictures().pictures.end()) {
        Log::Warning("There is no picture \"" + name + "\"");
        // Stored like a real sprite, which keeps the warning to one per name. Its 8 pixels at 8
        // per unit cover one unit, hung at the centre.
        known = Make(Texture::Missing(), {0, 0, 8, 8}, {4, 4}, 8);
        known->name = name;
        return known;
    }
    const Json& json = found->second;
    auto* sprite = new Sprite;
    sprite->name = name;
    known = sprite;
    bool alone = json["repeat"].IsString();   // too large for a page, or repeating
    std::string file(json["page"].AsString());
    sprite->texture = alone ? Texture::Load(file) : Texture::AtlasPage(file);
    if (!sprite->texture) sprite->texture = Texture::Missing();
    sprite->filled = ReadRect(json["rect"]);
    Vector2 size(json["size"].At(0).AsFloat(), json["size"].At(1).AsFloat());
    Vector2 trimmed = json["offset"].IsArray() ? Vector2(json["offset"].At(0).AsFloat(), json["offset"].At(1).AsFloat()) : Vector2();
    // Restores the rectangle from before the empty edges were trimmed: filled at (100, 40) with
    // offset (3, 5) starts at (97, 35). On a page this may reach over other pictures, so drawing
    // has to keep to `filled`.
    sprite->rect = {sprite->filled.x - trimmed.x, sprite->filled.y - trimmed.y, size.x, size.y};
    sprite->pivot = {json["pivot"].At(0).AsFloat(), json["pivot"].At(1).AsFloat()};
    if (json["border"].IsArray()) {
        Rect border = ReadRect(json["border"]);
        // The Rect only carries the four numbers here: its width and height are the right and top
        // borders.
        sprite->borders = {border.x, border.y, border.width, border.height};
    }
    sprite->pixelsPerUnit = json["pixelsPerUnit"].AsFloat();
    return known;
}

Ref<Sprite> Sprite::Make(Ref<Texture> texture, Rect pixels, Vector2 pivot, float pixelsPerUnit, Borders borders) {
    auto* sprite = new Sprite;
    sprite->texture = texture;
    sprite->rect = sprite->filled = pixels;
    sprite->pivot = pivot;
    sprite->pixelsPerUnit = pixelsPerUnit;
    sprite->borders = borders;
    return sprite;
}

Rect Sprite::Area() const {
    // The pivot becomes the origin: pivot (50, 0) in 100 x 200 pixels at 100 per unit gives an
    // area from (-0.5, 0), 1 wide and 2 high.
    return {-pivot.x / pixelsPerUnit, -pivot.y / pixelsPerUnit, rect.width / pixelsPerUnit, rect.height / pixelsPerUnit};
}
