#pragma once

#include <vector>

#include "engine/camera/CameraRig.h"

class DungeonCrator;

// On the camera, in a pirate ship or ruin: the view ends between decks, never amid a room, and shows the captain's deck and the next
// one: the lower one while he stands at a hatch. It rests while he flies about in his room.
class DeckView : public Component, public CameraOverrider {
public:
    std::vector<Ref<DungeonCrator>> ships;   // none: the view is as usual

    int OverrideOrder() const override { return 20; }   // after all that widens it
    float OverrideHalfHeight(float wanted, float seconds) override;
    Vector2 OverridePosition(Vector2 wanted, float seconds) override;

private:
    bool Frame();              // finds the edges; false: he is outside, or somebody else leads the view
    bool EnemyOn(float roof, float left, float right) const;
    float low = 0, high = 0;   // edges of the view
    float middle = 0, half = 0, middleSpeed = 0, halfSpeed = 0;
    bool frames = false, leaves = false;
    bool watched = false;      // an enemy is on the roof
};
