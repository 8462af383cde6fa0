#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/render/Gradient.h"
#include "engine/render/SortingLayer.h"
#include "engine/ui/Graphic.h"

class MeshRenderer;

// A mesh on a canvas, stretched from one unit to its rectangle.
class MeshGraphic : public Graphic {
public:
    Ref<::Mesh> shown;
    void Build(GraphicMesh& mesh, Rect area, float pixelsPerUnit) override;
};

// A soft patch of colour: a square that changes from bottom to top, or a disc from its middle outwards. One unit wide.
class GradientMesh : public Component {
public:
    enum class GradientType { Linear, Radial };
    struct GradientMeshColor {
        Color color;
        float position = 0;   // 0 to 1
    };

    Gradient gradient;                               // without keys: green to red
    GradientType gradientType = GradientType::Linear;
    int sectorCount = 36;                            // of the disc, at least 3
    SortingLayer sortingLayer;
    int orderInLayer = 0;
    Ref<Material> useMaterial;                       // for a renderer that has none
    bool isCanvas = false;                           // an element of the interface: as large as its rectangle

    void BuildMesh();          // after any change
    void UpdateMeshColors();   // after a change of colours alone
    int getTriangleCount() const;
    Ref<Mesh> GetMesh() const { return mesh; }

    void OnCreate();
    void OnDestroy();

private:
    void BuildGradientPoints();
    Ref<MeshRenderer> renderer;
    Ref<MeshGraphic> graphic;     // one of the two
    Ref<Mesh> mesh;
    std::vector<GradientMeshColor> colorPoints;
};
