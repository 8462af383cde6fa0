#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Asset.h"

class Material;
struct hb_font_t;

// One font file: it shapes texts and draws glyphs.
class Typeface {
public:
    hb_font_t* shaper = nullptr;   // its scale is `unit`
    float unit = 1000;             // font units in the font size
    float capHeight = 0.7f;        // of capital letters, in parts of the font size
    int number = 0;

    bool Has(char32_t character) const;
    static Typeface* Find(const std::string& name);   // none when no such file is installed
};

// A typeface with others that step in for characters it lacks. Its name is the file's, without the ending:
// "Velmor".
class Font : public Asset {
public:
    std::vector<Typeface*> faces;   // its own first
    Ref<Material> material;         // for texts without one: content/data/text/<name>.json, if there is one

    static Ref<Font> Load(const std::string& name);
    static Ref<Font> Standard();   // for running text

    // The first face that has the character; its own when none has it, which then shows a box.
    Typeface& FaceFor(char32_t character) const;

    // A line of text, in parts of the font size: capital letters stand in its middle.
    static constexpr float LineHeight = 1.25f;
    float Ascent() const { return (LineHeight + faces.front()->capHeight) / 2; }
    float Descent() const { return (LineHeight - faces.front()->capHeight) / 2; }
};
