#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/math/Spline.h"

class LineRenderer;
class Mesh;
class MeshRenderer;
class OutlineShape;
class PostVolume;
class Tilemap;

// Keeps the sample scene "Picture" moving: somebody who walks, water, a rope, a comet, digging with blasts.
class PictureShow : public Component {
public:
    Ref<Object> camera, comet, lamp;
    Ref<MeshRenderer> water, nebula;
    Ref<LineRenderer> rope;
    Ref<OutlineShape> rock;             // turns, and changes its shape
    Ref<Object> ropeStart, ropeEnd;
    Ref<Object> walker;                 // to and fro between two places, along its parent's x
    float walkFrom = 0, walkTo = 1;
    Ref<Tilemap> ground;
    std::vector<Ref<Tilemap>> covers;   // what lies over the ground goes with it
    std::vector<Cell> dug;              // one after the other, then all come back
    std::vector<std::string> effects;   // templates, one for each cell
    Ref<PostVolume> look;

    void Start();
    void Update();
    void OnDestroy();

private:
    void Walk(float time);
    void ShapeRock(float time);
    void ShapeWater(float time);
    Routine Dig();
    Ref<Mesh> waterMesh, nebulaMesh;
    Spline ropeWay;
    std::vector<Vector3> rockAtRest;
};
