#pragma once

#include <vector>

#include "engine/object/Component.h"

class Camera;
class Canvas;
class ShipIntroStage;
struct Gesture;

// Shows the player's ship as it stands now, as a miniature in flight. Beside the ship's builder. Meanwhile nothing else is
// drawn. A tap comes nearer; back, by key or button, ends it.
class ShipIntroPreview : public Component {
public:
    static inline Ref<ShipIntroPreview> shown;            // the one that fills the screen
    Ref<Object> controls;                                 // template: has the button that leads back

    static constexpr int Order = 50;                      // whoever else listens to back asks first whether it is visible

    void ShowPreview() { ShowPreview(false); }
    void ShowPreview(bool pauseGameplay);
    void HidePreview();
    void ToggleDistance();                                // nearer, and back
    bool IsVisible() const { return stage.Alive(); }
    const Ref<Object>& Model() const { return model; }
    const Ref<ShipIntroStage>& Flight() const { return flight; }
    Ref<Object> CreateSnapshot(const Ref<Object>& parent) const;   // the miniature alone; may be none

    void Update();
    void OnDisable() { HidePreview(); }

private:
    void OnTapped(const Gesture&) { ToggleDistance(); }
    Ref<Object> stage, model;
    Ref<ShipIntroStage> flight;
    std::vector<Ref<Camera>> suspendedCameras;
    std::vector<Ref<Canvas>> suspendedCanvases;
    bool pausedByUs = false;
    float previousTimeScale = 1;
};

// The button that shows it. It is there while the player looks at the whole ship.
class ShipIntroButton : public Component {
public:
    Ref<Object> button;
    void Show();
    void Update();
};
