#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Random.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Camera;
class CameraStarfield;

// A piece of an endless background. Its box is as large as the piece and stands in its middle.
class Objekt_Bg : public Component {
public:
    Ref<Object> boundry;
    Vector3 PozycjaXStart() const;     // lower left corner
    Vector3 PozycjaXKoncowa() const;   // upper right corner
    Vector3 PozycjaYDol() const { return PozycjaXStart(); }
    float Width() const;
};

// An endless background: a row of pieces below its object that follows the camera's view to both sides.
class BacgroundScroller : public Component {
public:
    static constexpr int Order = 100;           // after the camera has moved

    std::string SpawnPoolName = "Background";
    std::vector<Ref<Objekt_Bg>> Prefaby;        // templates
    std::vector<Ref<Objekt_Bg>> activeObjects;  // left to right; the scene has the first one
    Ref<CameraStarfield> sharedStarfield;       // draws the stars instead of the pieces
    float PozYToSpam = 10;                      // height of new pieces
    Ref<Camera> myCamera;                       // none: the main one
    bool NieLosuj = false;                      // they come in turn, not by chance
    int IndexPrefUzyty = 0;                     // whose turn it is
    bool WszystkoJestOk = true;                 // the last look changed nothing

    void BeginWith(int index);                  // with this template, where the row stands; numbers beyond the last go round
    bool Sprawdzaj();                           // adds and removes what the view asks for; true: nothing
    void SpamujZPrawej();
    void SpamujeZLewej();
    void UsunZlewej();
    void UsunZPrawej();
    Vector3 PointOnScreen(Vector3 world) const;

    void OnCreate();
    void OnEnable();
    void LateUpdate();

private:
    Ref<Objekt_Bg> Add(int index, float x);
    void Remove(const Ref<Objekt_Bg>& piece);
    std::optional<SeededRandom> MyRand;
    Vector3 lookedFrom;            // seen from the row
    bool looks = false;
};
