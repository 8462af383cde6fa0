/*
 * Finds font files by name and builds fonts that fall back on others for missing characters.
 * Font::Load asks Typeface::Find for its own face and for the fallbacks; that one looks the name
 * up in Files and opens the file with HarfBuzz. Both keep their results in static maps, failures
 * included, so a name is searched for once, a missing font is logged once, and the pointers stay
 * good while the program runs.
 */
#include "engine/text/Font.h"

#include <harfbuzz/hb-ot.h>
#include <harfbuzz/hb.h>

#include <filesystem>
#include <unordered_map>

#include "engine/data/Content.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"

DESCRIBE(Font)

namespace {

// Stand in for characters that a font lacks, in this order; those that aren't installed are left out.
const char* const Fallbacks[] = {"DejaVuSans-Bold", "DejaVuSans", "NotoSansCJK-Bold", "NotoSansCJK-Regular"};

// Font files by name: the game's own ones go before the system's.
const std::unordered_map<std::string, std::string>& Files() {
    // Gathered at the first call and not renewed. emplace keeps the first entry of a name, so the
    // order of the loops decides: the game's .otf, its .ttf, then the system's folders.
    static const std::unordered_map<std::string, std::string> files = [] {
        std::unordered_map<std::string, std::string> found;
        for (const char* ending : {".otf", ".ttf"}) {
            for (const std::string& path : Content::List("fonts", ending)) {
                found.emplace(std::filesystem::path(path).stem().string(), Content::FullPath(path));
            }
        }
        std::error_code error;
        for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"}) {
            std::filesystem::recursive_directory_iterator at(folder, error), end;
            for (; !error && at != end; at.increment(error)) {
                std::string ending = at->path().extension().string();
                if (ending == ".otf" || ending == ".ttf" || ending == ".ttc")
                    found.emplace(at->path().stem().string(), at->path().string());
            }
        }
        return found;
    }();
    return files;
}

std::unique_ptr<Typeface> Open(const std::string& path) {
    hb_blob_t* blob = hb_blob_create_from_file_or_fail(path.c_str());
    if (!blob) return nullptr;
    // Index 0 takes the first face of a collection (.ttc). HarfBuzz counts references, so each
    // object can be given up here as soon as the next one holds it.
    hb_face_t* source = hb_face_create(blob, 0);
    hb_blob_destroy(blob);
    auto face = std::make_unique<Typeface>();
    face->shaper = hb_font_create(source);
    face->unit = static_cast<float>(hb_face_get_upem(source));
    hb_face_destroy(source);
    hb_position_t capHeight = 0;
    // A font that doesn't tell its cap height keeps the default of 0.7. With 1000 units, a height
    // of 716 gives 0.716.
    if (hb_ot_metrics_get_position(face->shaper, HB_OT_METRICS_TAG_CAP_HEIGHT, &capHeight) && capHeight > 0) {
        face->capHeight = static_cast<float>(capHeight) / face->unit;
    }
    return face;
}

}

bool Typeface::Has(char32_t character) const {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(shaper, character, &glyph);
}

Typeface* Typeface::Find(const std::string& name) {
    static std::unordered_map<std::string, std::unique_ptr<Typeface>> faces;
    auto [at, added] = faces.try_emplace(name);
    if (added) {
        auto file = Files().find(name);
        if (file != Files().end()) at->second = Open(file->second);
        // Counts from 1 and differs for each face, which GlyphAtlas::Get needs for its keys. Names
        // that couldn't be opened leave gaps.
        if (at->second) at->second->number = static_cast<int>(faces.size());
    }
    return at->second.get();
}

Ref<Font> Font::Load(const std::string& name) {
    static std::unordered_map<std::string, std::unique_ptr<Font>> fonts;
    auto [at, added] = fonts.try_emplace(name);
    if (!added) return at->second.get();

    auto font = std::make_unique<Font>();
    font->name = name;
    Typeface* own = Typeface::Find(name);
    if (own) font->faces.push_back(own);
    for (const char* other : Fallbacks) {
        Typeface* face = Typeface::Find(other);
        // A fallback font that is asked for by its own name would otherwise be listed twice.
        if (face && face != own) font->faces.push_back(face);
    }
    if (Content::Exists("data/text/" + name + ".json")) font->material = Assets::Find<Material>("text/" + name);
    if (!own)
        Log::Error("The font \"" + name + "\" is not installed" +
                   (font->faces.empty() ? "" : "; another one steps in"));
    // A font is handed out only with at least one face, as FaceFor, Ascent and Descent take
    // faces.front() without asking.
    if (!font->faces.empty()) at->second = std::move(font);
    return at->second.get();
}

Ref<Font> Font::Standard() { return Load("Quicksand-Bold"); }

Typeface& Font::FaceFor(char32_t character) const {
    for (Typeface* face : faces) {
        if (face->Has(character)) return *face;
    }
    return *faces.front();
}
