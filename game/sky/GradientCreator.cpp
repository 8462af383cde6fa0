/*
 * Builds a vertical colour gradient as a mesh of horizontal bands, one between each two
 * neighbouring colour keys, and hangs it on a child object in a layer of its own. OnCreate does so
 * unless a ready sky is set, and OnDestroy discards the mesh. TworzenieKamery divides the layers
 * between the main camera and a second one that draws the sky.
 */
#include "game/sky/GradientCreator.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

DESCRIBE(GradientCreator, PrefNiebo, gradient, mat, gradientLayer, wysokosc, width, TworzenieMesha)

void GradientCreator::OnCreate() {
    if (!PrefNiebo) TworzenieMesha();
}

void GradientCreator::OnDestroy() {
    if (mesh) Discard(mesh);
}

void GradientCreator::TworzenieMesha() {
    CreateGradientMesh();
    const Ref<Object> plane = Object::Create("Gradient Plane", object);
    plane->layer = gradientLayer;
    plane->SetLocalScale({20, 1.01f, 1});
    const Ref<MeshRenderer> look = plane->Add<MeshRenderer>();
    look->mesh = mesh;
    look->material = mat;
    look->lit = false;
    look->sortingLayer = "Tlo";
    look->order = -200;
}

void GradientCreator::CreateGradientMesh() {
    if (!mesh) mesh = Mesh::Make("Gradient");
    mesh->Clear();
    colors.clear();
    const std::vector<Gradient::ColorKey>& keys = gradient.colors;
    const float right = width / 2, top = wysokosc / 2;
    // Keeps colors in step with the vertices, one for each.
    auto add = [this](float x, float y, Color color) {
        mesh->vertices.push_back({{x, y, 1}, {}, Color32(color), {}});
        colors.push_back(color);
    };
    if (!keys.empty()) {
        for (float y : {-top, top}) {   // no triangle has these: they make the bounds as large as the plane
            add(-right, y, keys.front().color);
            add(right, y, keys.front().color);
        }
    }
    for (size_t k = 0; k < keys.size(); ++k) {
        // Key times run from 0 to 1 and the plane is centred: at a height of 100, time 0.25 lies
        // at -25.
        const float y = keys[k].time * wysokosc - top;
        add(-right, y, keys[k].color);
        // The right corner takes the next key's colour, which slants the gradient; the last key
        // has no next one and repeats its own.
        add(right, y, keys[std::min(k + 1, keys.size() - 1)].color);
    }
    // Starts at 4 to leave out the corners for the bounds. Three keys give ten vertices and two
    // bands; a single key gives none.
    for (uint32_t i = 4; i + 2 < mesh->vertices.size(); i += 2) mesh->triangles.insert(mesh->triangles.end(), {i, i + 1, i + 2, i + 1, i + 3, i + 2});
    mesh->Changed();
}

Ref<Camera> GradientCreator::TworzenieKamery() {
    const Ref<Camera> main = Camera::Main();
    if (!main) return nullptr;
    main->depth = 0;
    main->clear = Camera::Clear::DepthOnly;
    main->layers = main->layers.Without(gradientLayer);
    const Ref<Camera> camera = Object::Create("Gradient Cam", object)->Add<Camera>();
    camera->clear = Camera::Clear::Color;
    // The lower depth draws first, and the main camera clears depth only, so the sky's colours
    // stay behind its picture.
    camera->depth = main->depth - 3;
    camera->layers = LayerMask::Of({gradientLayer});
    return camera;
}
