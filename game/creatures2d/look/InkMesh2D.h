#pragma once

#include <span>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Material;
class Mesh;
class MeshRenderer;
class Object;

// A picture of flat coloured shapes, drawn anew each frame as one mesh. Points are world points; widths are measured from
// the middle line; later shapes cover earlier ones.
class InkMesh2D {
public:
    float DetailScale = 1;   // of strokes: the creature's size

    // Draws on the target, with a material of its own when none is given.
    InkMesh2D(Ref<Object> target, Ref<Material> material, int sortingOrder);
    ~InkMesh2D();
    InkMesh2D(const InkMesh2D&) = delete;
    InkMesh2D& operator=(const InkMesh2D&) = delete;

    void Begin();
    void Finish();
    void SetVisible(bool visible);

    int Vertex(Vector2 world, Color32 color);   // its number
    void Triangle(Vector2 a, Vector2 b, Vector2 c, Color32 color);
    void Quad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color32 color);
    // A rectangle with cut corners.
    void Plate(Vector2 center, Vector2 forward, Vector2 up, Vector2 halfSize, float bevel, Color32 color);
    void Ellipse(Vector2 center, Vector2 radius, float degrees, Color32 color, int segments);
    void Disc(Vector2 center, float radius, Color32 color, int segments);
    void Taper(Vector2 a, Vector2 b, float widthA, float widthB, Color32 color, bool rounded = true);
    void Line(Vector2 a, Vector2 b, float width, Color32 color, bool rounded = true) { Taper(a, b, width, width, color, rounded); }
    void Ribbon(std::span<const Vector2> points, float startRadius, float endRadius, Color32 color);

    const Ref<Mesh>& GetMesh() const { return mesh; }

private:
    Ref<Object> target;
    Ref<Mesh> mesh;
    Ref<MeshRenderer> meshRenderer;
    Ref<Material> ownedMaterial;
    Vector2 right{1, 0}, up{0, 1}, origin;      // from the world to the target's space
    Vector2 low, high;
};
