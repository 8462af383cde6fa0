#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/render/Mesh.h"
#include "engine/ui/RectTransform.h"

class Material;
class TextLayout;
class Texture;

// The triangles of one interface element, in its own space.
class GraphicMesh {
public:
    struct Part {
        const Texture* texture;
        const Material* material;
        uint32_t first;   // in `triangles`; it reaches to the next part
    };
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    std::vector<Part> parts;

    // What follows is drawn with these; none: white, the plain material.
    void Use(const Texture* texture, const Material* material = nullptr);
    void Quad(Rect area, float u0, float v0, float u1, float v1, Color32 color = {});
    uint32_t Corner(Vector2 position, Vector2 uv = {}, Color32 color = {});
    void Triangle(uint32_t a, uint32_t b, uint32_t c) { triangles.insert(triangles.end(), {a, b, c}); }
    // An arranged text; `visible` letters at most, -1: all. Without a material letters are plain.
    void Text(const TextLayout& layout, Color color, int visible, const Material* material);
    void Clear();
};

// Something to see on a canvas: pictures, labels, and own shapes, which only write Build.
class Graphic : public Component {
public:
    using Needs = Types<RectTransform>;
    // False: pointers go through it. Whether it can be seen plays no part: a picture of alpha 0 makes a touch area.
    bool pointerTarget = true;

    Color GetColor() const { return color; }
    void SetColor(Color value);
    void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }
    Ref<Material> GetMaterial() const { return material; }   // none: the plain one
    void SetMaterial(Ref<Material> value);

    // Times its colour; controls show their state by it. Over a fade of real time, or at once.
    Color Tint() const { return tint; }
    void SetTint(Color value);
    void FadeTint(Color value, float seconds);

    RectTransform& Rectangle() const;
    void Changed();   // its mesh is built anew, once, later in this frame

    // `area` is its rectangle around the pivot. It is called again when that changed, or the pixels in a canvas unit.
    virtual void Build(GraphicMesh& mesh, Rect area, float pixelsPerUnit) = 0;
    virtual bool Hit(Vector2 local) { return true; }   // a point of its rectangle

    const GraphicMesh& Mesh(float pixelsPerUnit);   // the canvas's side
    bool ColorInMesh() const { return colorInMesh; }
    void OnEnable();
    void OnDisable();

protected:
    bool colorInMesh = false;   // Build has coloured the corners itself

    Color color;
    Ref<Material> material;

private:
    Color tint;
    int fades = 0;   // the newest one counts
    GraphicMesh mesh;
    Rect builtArea;
    float builtPixels = 0;
    bool changed = true;
};
