#pragma once

#include <array>
#include <string>

#include "engine/math/Color.h"
#include "engine/render/DrawList.h"
#include "engine/render/Texture.h"
#include "engine/time/ProcessorClock.h"

class Camera;
class Material;
struct PictureLook;

// From the world to the picture: a point's x, y (-1 to 1) and w, its distance in front.
struct View {
    std::array<float, 16> matrix{};   // columns
    Vector3 eye, forward{0, 0, 1};

    static View Of(const Camera& camera);
    static View Pixels(int width, int height);   // for overlays, origin lower left
    Vector2 ToPixel(Vector3 world, int width, int height) const;
};

// What a picture cost.
struct PaintCount {
    int calls = 0, vertices = 0;
    double driverSeconds = 0;   // spent in the graphics driver
};

// Sends draw lists to the graphics card, in as few calls as their order allows. It paints into a picture of its own that
// is then shown in the window, so that it looks the same off screen.
class Painter {
public:
    static bool Ready() { return ready; }     // false without a window: then nothing is drawn
    static void Start();                      // a graphics context is current
    static void Stop();
    static void Prepare(const Material& material, bool packed);   // compiles its program; `packed`: for pictures of an atlas

    static void BeginPicture(int width, int height);
    static void Clear(Color color);
    static void ClearMasks();
    static void Draw(const DrawList& list, const View& view);
    static void EndPicture();                 // into the window
    static bool Save(const std::string& file);        // the finished picture as PNG
    static std::vector<Color32> Read();               // the same, the lowest row first

    // What the lit surfaces of the following lists are multiplied with: drawn by `lights` over the darkness colour.
    static void DrawLights(const DrawList& lights, const View& view, Color darkness);
    static void NoDarkness();

    static void Apply(const PictureLook& look);   // to all that was drawn so far

    static void Keep();                       // the finished picture, for later ones
    static void LayKept(float strength);      // over all that was drawn so far; 1: hides it

    static void Forget(Texture::Device& device);
    static void Forget(Mesh::Device& device);

    static inline PaintCount count;           // of the last picture

private:
    static inline bool ready = false;
};

// Adds the time since it was made to what the graphics driver took. One within another counts once.
struct DriverTime {
    ProcessorClock::time_point start = ProcessorClock::now();
    double before = Painter::count.driverSeconds;
    void Count() const { Painter::count.driverSeconds = before + ProcessorClock::SecondsSince(start); }
};
