#pragma once

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"

class FeedbackPlayer;
class Picture;

// A small picture that fills while a gun reloads.
class UI_Reloading : public Component {
public:
    Ref<Object> Kontener;                   // shown meanwhile
    Ref<Picture> IconReload;                // is filled
    bool ForPlayer = true;                  // the captain's gun shows itself; a turret's calls StartReload
    Ref<FeedbackPlayer> EfektNaLadowanie;

    void StartReload(float seconds);

    void OnEnable();
    void OnDisable();

private:
    void Hide();
    Tween filling;
};
