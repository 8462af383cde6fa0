#pragma once

#include <string>

class DrawList;
class Renderer;

// Something that paints over the cameras' picture: overlay canvases, then panels. Its items are in pixels, origin lower
// left; they are drawn in the order in which they were added.
class Overlay {
public:
    int paintOrder = 0;   // higher ones lie on top
    virtual void Paint(DrawList& list) = 0;

protected:
    ~Overlay() = default;
};

// The picture of each frame: who is seen by which camera, then all of it drawn back to front.
class Rendering {
public:
    static void Frame();                               // the engine calls it once all places are settled
    // Off screen, frames are drawn only when somebody wants to see one. Both show the world as it stands.
    static bool Paint();                               // false where there are no graphics
    static bool SavePicture(const std::string& file);  // as PNG

    // What was seen last fades away over what comes now: a new place doesn't jump at the player, half made.
    static void FadeFromLast(float seconds = 0.3f);

    static void Join(Overlay& overlay);
    static void Leave(Overlay& overlay);

    static inline double seconds = 0;                  // processor time of the last frame, the graphics driver left out

private:
    friend class Renderer;
    friend class SortingGroup;
    static void Join(Renderer& renderer);
    static void Leave(Renderer& renderer);
    static void GroupsChanged();
    static void FindGroup(Renderer& renderer);
    static void Frame(bool drawing);
    static void Look(bool drawing);
};
