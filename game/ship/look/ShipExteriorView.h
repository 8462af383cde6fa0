#pragma once

#include <unordered_map>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Camera;
class MyShip_Spamer;
class Renderer;
class Room;
class ShipExteriorLibrary;
class Sprite;
class SpriteRenderer;

// Closes the hull over the rooms when the player looks from afar. Beside the ship's builder.
class ShipExteriorView : public Component {
public:
    static constexpr int Order = 100;   // after the camera has moved
    enum class ViewMode { Automatic /* by the camera's zoom */, Interior, Exterior };

    Ref<ShipExteriorLibrary> library;               // none: "ShipExterior/Library"
    Ref<Camera> viewCamera;                         // none: the main one
    ViewMode mode = ViewMode::Automatic;
    float fadeStartSize = 32, fadeEndSize = 48;     // half the height of the view at which the hull begins to close, and is shut
    float fadeSeconds = 0.35f;                      // real time
    float ClosesFrom() const;                       // fadeStartSize on this screen
    bool debugOverviewActive = false;               // shut, whatever else holds

    ViewMode Mode() const { return mode; }
    void SetMode(ViewMode value) { mode = value; }
    void ShowExterior() { mode = ViewMode::Exterior; }
    void ShowInterior() { mode = ViewMode::Interior; }
    void UseCameraZoom() { mode = ViewMode::Automatic; }
    Ref<Camera> ViewCamera() const { return viewCamera; }
    float ExteriorAlpha() const { return alpha; }   // 0 to 1
    int CoverCount() const { return static_cast<int>(covers.size()); }
    bool DebugOverviewActive() const { return debugOverviewActive; }
    void SetDebugOverviewActive(bool on) { debugOverviewActive = on; }
    void RequestRebuild() { dirty = true; }
    bool TryGetExteriorBounds(Bounds& bounds);      // false: there is nothing to cover

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    void Rebuild();
    void CoverRoom(const Ref<Room>& room);
    void CoverDecorations();
    Ref<SpriteRenderer> AddCover(Object& parent, const Ref<Sprite>& sprite, Vector2 center, Vector2 size, const char* name, bool sliced, int order);
    void ShadeHull();
    float Wanted() const;
    void SetOpacity(float value);
    void RestoreInterior();
    void DestroyCovers();

    std::vector<Ref<SpriteRenderer>> covers, indicators;
    std::vector<Ref<Renderer>> interiors;           // hidden while the hull is shut
    std::vector<Ref<Renderer>> plates;              // of the hull around the rooms: objects tagged "Hull"
    struct Hidden {
        Ref<Renderer> renderer;
        bool before;                                // it drew nothing already
    };
    std::vector<Hidden> hidden;
    std::vector<Ref<Object>> roots;
    Ref<MyShip_Spamer> spawner;
    bool dirty = true;
    float alpha = 0;
};
