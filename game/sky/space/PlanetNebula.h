#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/render/Material.h"

class Camera;
class GradientMesh;
class KolorystykaPlanet;
class Mesh;
class MeshRenderer;

// A glowing cloud in space: one square with a nebula material. In content it stands beside a MeshRenderer without a mesh.
class PlanetNebula : public Component {
public:
    // At a place in the world, so many units wide. `index` tells clouds apart: their turn, order and name.
    static Ref<PlanetNebula> Create(const Ref<Object>& parent, Vector3 position, float size, const Ref<Material>& material, float intensity, int index);

    float brightness = 1;          // 0 to 2
    float softness = 3;            // 0 to 5
    float saturationScale = 0.8f;  // times the scheme's
    float opacity = 1;

    void ConfigureGradient(const GradientMesh& gradient, float scale, int seed, int index);   // over a patch of colour
    void ConfigureAtmosphere(float mipSoftness, float saturation);
    void ApplyPalette(const Ref<KolorystykaPlanet>& palette, int index);
    void SetOpacity(float value);
    void SetHaloRenderer(const Ref<MeshRenderer>& renderer);   // fades with it
    void ConfigureSky(const Ref<Camera>& camera, float scale, int seed);   // somewhere in this camera's sky, once it rests

    const Ref<MeshRenderer>& Look() const { return meshRenderer; }
    void SetValue(ShaderName name, Color value);
    void SetValue(ShaderName name, float value);

    void OnCreate();
    void OnDestroy();

private:
    void MakeSquare();
    Routine FadeIn();
    Routine AnchorAfterEntry();
    void PositionInView();

    Ref<Mesh> ownedMesh;
    Ref<MeshRenderer> meshRenderer, haloRenderer;
    Ref<Camera> skyCamera;
    float skyScale = 1, skySizeVariation = 1;
    Vector2 skyPosition;           // in the view, 0 to 1
};
