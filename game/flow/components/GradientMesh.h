#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/render/Gradient.h"
#include "engine/render/SortingLayer.h"

class Material;
class Mesh;
class MeshRenderer;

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

    void BuildMesh();          // after any change
    void UpdateMeshColors();   // after a change of colours alone
    int getTriangleCount() const;
    Ref<Mesh> GetMesh() const { return mesh; }

    void OnCreate();
    void OnDestroy();

private:
    void BuildGradientPoints();
    Ref<MeshRenderer> renderer;
    Ref<Mesh> mesh;
    std::vector<GradientMeshColor> colorPoints;
};
