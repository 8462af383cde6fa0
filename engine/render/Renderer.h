#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/render/DrawList.h"
#include "engine/render/Material.h"
#include "engine/render/SortingLayer.h"

class Camera;

// A component that shows in cameras: sprites, meshes, lines, particles, tilemaps, skeletons, world texts.
class Renderer : public Component {
public:
    Ref<Material> material;                // shared; none: the plain one
    SortingLayer sortingLayer;
    int order = 0;                         // within the layer; higher ones are nearer
    bool forceOff = false;                 // draws nothing, whatever its enabled flag says
    bool lit = true;                       // takes part in darkness and lights
    Masking masking = Masking::Ignored;

    // Its own shader values on top of the material's. Copy them out, edit, put them back whole.
    const ShaderValues& Values() const { return values; }
    void SetValues(const ShaderValues& own) { values = own; }

    virtual Bounds LocalBounds() = 0;      // in the object's space; right at once, also while inactive
    virtual Bounds WorldBounds();
    bool Visible() const { return seen; }  // an enabled camera saw it in the last frame

    // Adds what it shows. The caller has culled it.
    virtual void Draw(DrawList& list) = 0;

    void OnEnable();
    void OnDisable();

    // Set while a canvas draws it, instead of the cameras.
    bool onCanvas = false;
    bool isMask = false, isLight = false;

protected:
    ShaderValues values;
    // An item with this renderer's place, material, look and values filled in.
    DrawItem& AddItem(DrawList& list, const Material* instead = nullptr);

private:
    friend class Rendering;
    Look look;             // what the common shader values amount to
    Color tint;
    int lookVersion = -1, lookMaterial = -1;
    const Material* lookOf = nullptr;
    SortingGroup* group = nullptr;
    int place = -1;        // among the live ones
    bool seen = false;
};

// Makes its object and all below sort as one item among the others. Inside, their own layers and orders hold.
class SortingGroup : public Component {
public:
    static constexpr bool OnlyOne = true;
    SortingLayer sortingLayer;
    int order = 0;
    bool apart = false;                    // below another group: sorts among everything all the same

    void OnEnable();
    void OnDisable();
    const SortingGroup* outer = nullptr;   // the renderer's side: the next one above
};
