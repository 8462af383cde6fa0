/*
 * Draws a text as a Graphic and tells layouts how much room it wants. Drawing, carets and link
 * tests all go through Arranged() with the present rectangle, so they agree on where the letters
 * are.
 */
#include "engine/ui/Label.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/text/Font.h"
#include "engine/text/TextPictures.h"

DESCRIBE_FROM(Label, Graphic, text, font, pictures, fontSize, smallestSize, alignment, bold, upperCase, richText, wrap,
              ellipsis, characterSpacing, lineSpacing, margins)

Label::Label() {
    // Build puts the colour into the corners, so SetColor has to build the mesh anew.
    colorInMesh = true;
    pointerTarget = false;
}

void Label::TextChanged(bool sizeToo) {
    Changed();
    if (sizeToo) Layout::MarkParent(Rectangle());
}

Wanted Label::Wants(Axis axis) {
    // The -1 is no offer: Layout::Ask passes over it and leaves stretching to other components.
    if (axis == Axis::X) return {0, PreferredWidth(), -1};
    // Wrapping makes the height depend on the width, which must be placed before.
    return {0, PreferredHeight(Rectangle().Size().x), -1};
}

void Label::Build(GraphicMesh& mesh, Rect area, float) {
    TextLayout& layout = Arranged(area);
    mesh.Text(layout, color, VisibleCharacters(), material.get());
    if (layout.Moves())
        Tweens::Wait(0, [this] { Changed(); }).SetTarget(this).SetRealTime();   // again in the next frame
}

Rect Label::CaretAt(int character) { return Arranged(Rectangle().GetRect()).CaretAt(character); }
int Label::CharacterAt(Vector2 local) { return Arranged(Rectangle().GetRect()).CharacterAt(local); }
std::vector<Rect> Label::AreasOf(int from, int to) { return Arranged(Rectangle().GetRect()).AreasOf(from, to); }

int Label::LinkAt(Vector2 screen) {
    Vector2 local;
    return Rectangle().ScreenToLocal(screen, local) ? Arranged(Rectangle().GetRect()).LinkAt(local) : -1;
}

const std::string& Label::LinkId(int link) { return Shaped().Links().at(static_cast<size_t>(link)); }
