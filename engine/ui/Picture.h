#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

class Sprite;

// Shows a sprite, or a plain area without one.
class Picture : public Graphic, public LayoutSource {
public:
    enum class Mode : uint8_t { Simple, Sliced, Tiled, Filled };
    enum class Fill : uint8_t { Horizontal, Vertical, Radial };

    Ref<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> value);
    Mode GetMode() const { return mode; }
    void SetMode(Mode value);            // Sliced needs a sprite with borders, else it is simple
    void SetBorderScale(float factor);   // of sliced borders; 2: half as thick
    void SetKeepsAspect(bool on);

    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float part);   // 0 to 1
    void SetFill(Fill kind,
                 bool fromEnd = false);   // from the left, the bottom, or the top clockwise; or the other way

    Vector2 NativeSize() const;   // canvas units
    void SetNativeSize();

    Wanted Wants(Axis axis) override;
    void Build(GraphicMesh& mesh, Rect area, float pixelsPerUnit) override;

private:
    void BuildRadial(GraphicMesh& mesh, Rect area, Rect uv) const;
    Ref<Sprite> sprite;
    Mode mode = Mode::Simple;
    Fill fill = Fill::Horizontal;
    bool fillFromEnd = false, keepsAspect = false;
    float fillAmount = 1, borderScale = 1;
};
