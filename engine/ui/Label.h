#pragma once

#include "engine/text/TextBody.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

// A text on a canvas.
class Label : public Graphic, public TextBody, public LayoutSource {
public:
    Label();

    // The link under a point of the screen, -1 without one, and its id.
    int LinkAt(Vector2 screen);
    const std::string& LinkId(int link);

    // Places of letters in the label's space, for carets and selections.
    Rect CaretAt(int character);
    int CharacterAt(Vector2 local);
    std::vector<Rect> AreasOf(int from, int to);

    Wanted Wants(Axis axis) override;
    void Build(GraphicMesh& mesh, Rect area, float pixelsPerUnit) override;

protected:
    void TextChanged(bool sizeToo) override;
};
