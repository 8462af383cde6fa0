#pragma once

#include <vector>

#include "engine/render/Renderer.h"
#include "engine/render/Rendering.h"
#include "engine/ui/RectTransform.h"

class Camera;
class Control;
class Graphic;
class RectMask;

// Draws the interface elements below it, in the order of the tree. World objects below it, a live ship room as an icon,
// are drawn in their parent's place and cut by the masks above. Switched off, it is hidden and its components run on.
// A canvas below another one is part of that.
class Canvas : public Renderer, public Overlay {
public:
    using Needs = Types<RectTransform>;
    enum class Kind : uint8_t {
        Overlay,   // over all cameras; positions are pixels of the screen
        Camera,    // fills a camera's view, in its picture
        World      // an object in the world like others
    };

    Kind kind = Kind::Overlay;
    // `order` of the base sorts canvases; overlays by it alone.
    Ref<Camera> camera;          // none: the main one; also hands on the pointer of world canvases
    float planeDistance = 100;   // from the camera
    Vector2 referenceSize;       // canvas units that the screen shows at this size; 0: units are pixels
    float match = 0.5f;          // 0: the width decides, 1: the height
    bool takesPointers = true;
    Ref<Control> firstSelected;   // where arrow keys and gamepads enter it; none: they don't

    // Pixels in a canvas unit.
    float ScaleFactor() const { return factor; }
    Ref<Camera> ViewCamera() const;           // none for overlays
    Canvas* Outer() const { return outer.get(); }   // the one that draws it; none: it does itself

    // The topmost element under a point of the screen that takes pointers; every kind of canvas counts.
    static Graphic* GraphicAt(Vector2 screen);
    // In the order in which they are drawn, the last one lies on top.
    static std::vector<Canvas*> All();

    void MarkChanged();
    static void FollowScreens();   // screen size, orientation, cameras
    static void UpdateAll();       // layout, then what will be drawn; the engine calls it once a frame

    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;
    void Paint(DrawList& list) override { Draw(list); }

    void Attached() override;
    void OnEnable();
    void OnDisable();
    void OnDestroy();

private:
    struct Inherited {
        int clip = -1;
        const RectMask* fades = nullptr;   // the innermost mask
        float alpha = 1;
        bool blocks = true, takes = true;
    };
    struct Target {
        Graphic* graphic;
        Rect area;   // around it
        int clip;
    };
    // Triangles of neighbours that are drawn alike, or a world object among them.
    struct Batch {
        const Texture* texture = nullptr;
        const Material* material = nullptr;
        int clip = -1;
        float gain = 1;   // times the vertices' colours, which hold no part above 1
        std::vector<Vertex> vertices;
        std::vector<uint32_t> triangles;
        std::vector<Rect> areas;            // where something of it lies
        std::vector<Ref<Renderer>> icons;   // not empty: only these
        float alpha = 1;
    };

    void JoinPicture(bool joins);
    void Follow();
    void Refresh();
    void Gather(Object& object, Inherited from);
    void GatherIcons(Object& object, const Inherited& from);
    void AddIcon(Renderer& renderer, const Inherited& from);
    void Hold(Renderer& renderer);
    void HoldAllBelow(Object& object);
    void Add(Graphic& graphic, const Inherited& from);
    Batch& BatchFor(const Texture* texture, const Material* material, int clip, float gain, Rect area);
    Batch& NewBatch(int clip);
    int AddClip(int outerClip, const RectTransform& rect);
    Rect AreaInRoot(const RectTransform& rect) const;
    void DrawIcons(DrawList& list, const Batch& batch, int clip, const DrawItem& place);
    Graphic* Find(Vector2 screen);

    float factor = 1;
    Ref<Canvas> outer;
    bool changed = true, joined = false;
    Kind joinedAs = Kind::Overlay;
    Matrix toRoot;   // from the world, while gathering
    std::vector<Batch> batches;
    size_t batchCount = 0;
    std::vector<Rect> clips;           // in its own space
    std::vector<Target> targets;       // back to front
    std::vector<Ref<Renderer>> held;   // world objects that it draws or hides instead of the cameras
};

// Cuts everything below it to its rectangle: skeletons, particles and world sprites too. It stands upright.
class RectMask : public Component {
public:
    // Texts fade out towards an edge over this many canvas units, to tell that there is more behind it.
    float FadeBelow() const { return fadeBelow; }
    float FadeAbove() const { return fadeAbove; }
    void SetFades(float below, float above);

    void OnEnable();
    void OnDisable();

private:
    float fadeBelow = 0, fadeAbove = 0;
};

// Fades a part of the interface, switches its controls off, lets pointers through: each by itself.
class OpacityGroup : public Component {
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    bool Interactable() const { return interactable; }
    void SetInteractable(bool on);
    bool BlocksPointers() const { return blocksPointers; }
    void SetBlocksPointers(bool on);

    void OnEnable();
    void OnDisable();

private:
    void Redraw();
    void ControlsChanged();
    float alpha = 1;
    bool interactable = true, blocksPointers = true;
};
