#pragma once

#include "engine/ui/Graphic.h"

// A thin rounded outline around its parent, sharp at any size.
class RoundedButtonStroke : public Graphic {
public:
    static Ref<RoundedButtonStroke> Create(Ref<Object> parent);
    void Configure(Color tint, float width, float radius);   // canvas units

    void Build(GraphicMesh& mesh, Rect area, float pixelsPerUnit) override;

private:
    static constexpr int SegmentsPerCorner = 16;
    float strokeWidth = 1.5f, cornerRadius = 18;
};
