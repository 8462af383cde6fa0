#pragma once

#include "engine/object/Component.h"

class CharacterFaceController;

// One of the crew is frightened when a fire breaks out aboard, and as long as flames are near.
class CrewFireExpression : public Component {
public:
    void OnEnable();
    void OnDisable();
    void Update();

private:
    void OnFireChanged();
    Ref<CharacterFaceController> Face() const;

    bool shipBurns = false, nearFire = false;
    float nextPoll = 0;   // game time
};
