#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/places/stages/GameStageManager.h"

// The base of every place: a component on the top object of its scene, which is tagged "Generowanie_Miejsca". The game's
// flow hands it seed and stage, then starts it; the place builds itself, fills in where the hero appears and how far the
// camera goes, and brings the hero in.
class Generowanie_Miejsca : public Component {
public:
    int Seed = 0;
    SetupStage SetupStageData;          // of pirate ships
    Vector3 PlayerSpamPoz;              // where the hero appears
    Vector3 CameraStartPozystion;       // where the camera begins
    float CamLeftBoundry = 0, CamRightBoundry = 0, CamTopBoundry = 0, CamBottomBoundry = 0;   // world units; `CameraSetBoundry` applies them

    virtual void StartGenerowanieMiejsca(int /*stage*/, int /*Lewel*/) {}
    virtual void UsuwanieMiejsca() {}   // takes away what it made outside its own scene, before that is unloaded
};
