/*
 * Builds a flag's mesh and passes its waving to the shader as values on the renderer. Every setter
 * stores its clamped input and ends in ApplySettings, which combines the authored settings with
 * the response to motion. The two kinds of motion response replace each other, and
 * ClearMotionResponse returns to neutral.
 */
#include "game/scenery/hanging/MobileFlag2D.h"

#include <cmath>

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

DESCRIBE(MobileFlag2D, flagMaterial, includePole, windStrength, windSpeed, frequency, flutter, bend, phase, randomizePhase, tint, sortingLayerID,
         orderInLayer, ApplySettings, ClearMotionResponse)

// --- Mesh

Ref<Mesh> MobileFlagMesh::Create(bool includePole) {
    Ref<Mesh> mesh = Mesh::Make(includePole ? "PirateFlag_25v" : "PirateCloth_21v");
    // Without a pole the cloth is centred on the object's origin.
    float bottom = includePole ? 0.14953271f : -ClothHeight / 2;
    auto byte = [](float part) { return static_cast<uint8_t>(RoundToInt(part * 255)); };
    for (int row = 0; row < Rows; ++row) {
        for (int column = 0; column < Columns; ++column) {
            float t = static_cast<float>(column) / (Columns - 1), h = static_cast<float>(row) * 0.5f;
            // The colour carries the place on the cloth: red runs from 0 to 255 along it, green
            // from bottom to top.
            mesh->vertices.push_back({{t * Width, bottom + h * ClothHeight, 0}, {(t * 428 + 76) / 512, (h * 330 + 94) / 512}, {byte(t), byte(h), 255, 255}, {}});
        }
    }
    for (uint32_t row = 0; row + 1 < Rows; ++row) {
        for (uint32_t column = 0; column + 1 < Columns; ++column) {
            uint32_t v = row * Columns + column;
            // Two triangles for each field; the 7 is the number of columns, so v + 7 is the corner
            // above v. The first field gives 0, 7, 1 and 1, 7, 8.
            for (uint32_t corner : {v, v + 7, v + 1, v + 1, v + 7, v + 8}) mesh->triangles.push_back(corner);
        }
    }
    if (includePole) {
        for (int corner = 0; corner < 4; ++corner) {
            float x = corner % 2 ? 0.009345794f : -0.26168224f, y = corner < 2 ? 0 : PoleHeight;
            mesh->vertices.push_back({{x, y, 0}, {(corner % 2 ? 64.0f : 6.0f) / 512, (corner < 2 ? 62.0f : 452.0f) / 512}, {0, 0, 0, 255}, {}});
        }
        // The pole's corners follow the 21 of the cloth. These indices must change along with
        // Columns or Rows.
        for (uint32_t corner : {21u, 23u, 22u, 22u, 23u, 24u}) mesh->triangles.push_back(corner);
    }
    // Room for what the shader does to it.
    mesh->bounds = Bounds({0, includePole ? 0.920561f : 0, 0}, {4.64f, 4.2f, 0.2f});
    mesh->Changed(false);
    return mesh;
}

// --- Flag

void MobileFlag2D::OnEnable() {
    cachedRenderer = object->Get<MeshRenderer>();
    // A mesh set beforehand is kept. Only one made here goes into fallbackMesh, which OnDestroy
    // discards.
    if (cachedRenderer && !cachedRenderer->mesh) cachedRenderer->mesh = fallbackMesh = MobileFlagMesh::Create(includePole);
    ApplySettings();
}

void MobileFlag2D::OnDestroy() { Discard(fallbackMesh); }

void MobileFlag2D::SetWindStrength(float value) {
    windStrength = Clamp(value, 0, 2);
    ApplySettings();
}

void MobileFlag2D::ApplySettings() {
    if (!cachedRenderer) cachedRenderer = object->Get<MeshRenderer>();
    if (!cachedRenderer) return;
    if (flagMaterial) cachedRenderer->material = flagMaterial;
    cachedRenderer->sortingLayer = sortingLayerID;
    cachedRenderer->order = orderInLayer;

    static const ShaderName Wave("_Wave"), Response("_Response"), Motion("_Motion"), Tint("_Tint");
    // Limited again after adding, as two values within range can exceed it together: 1.5 and 1
    // give 2.
    float wind = Clamp(windStrength + motionWind, 0, 2);
    // Taken from the object's id, so it stays the same at every call: an id of 1025 leaves 1, an
    // offset of 0.017.
    float offset = randomizePhase ? static_cast<float>(object->Id() & 1023) * 0.017f : 0;
    static ShaderValues values;   // kept for its room
    // Starts from what the renderer already has, so other values on it are kept and nothing of the
    // previous flag remains.
    values = cachedRenderer->Values();
    values.Set(Wave, Vector4(wind * 0.065f, Clamp(windSpeed, 0, 12), Clamp(frequency, 0.5f, 10), Clamp(flutter, 0, 0.5f)));
    values.Set(Response, Vector4(phase + offset, bend + Clamp(motionBend, -0.18f, 0.18f), wind * 0.01f, 0));
    values.Set(Motion, directionalResponse);
    values.Set(Tint, tint);
    cachedRenderer->SetValues(values);
}

void MobileFlag2D::SetMotionResponse(float windBoost, float verticalBend) {
    // Back to neutral, so an earlier directional response does not mix with this one.
    directionalResponse = {1, 1, 0, 0};
    motionWind = Clamp(windBoost, 0, 2);
    motionBend = Clamp(verticalBend, -0.18f, 0.18f);
    ApplySettings();
}

void MobileFlag2D::SetDirectionalResponse(float nearDirection, float tailDirection, float verticalOffset, float fold, float windBoost) {
    // The directional response has its own vertical offset and fold, so the plain bend is dropped.
    motionBend = 0;
    motionWind = Clamp(windBoost, 0, 2);
    directionalResponse = {Clamp(nearDirection, -1.12f, 1.12f), Clamp(tailDirection, -1.12f, 1.12f), Clamp(verticalOffset, -0.45f, 0.45f), Clamp(fold, -0.28f, 0.28f)};
    ApplySettings();
}

void MobileFlag2D::ClearMotionResponse() {
    directionalResponse = {1, 1, 0, 0};
    motionWind = motionBend = 0;
    ApplySettings();
}

void MobileFlag2D::OnSeen() {
    // The motion component is optional; without it, coming into view changes nothing here.
    if (Ref<MobileFlagMotion> motion = object->Get<MobileFlagMotion>()) motion->ResumeForVisibility();
}

void MobileFlag2D::OnUnseen() {
    if (Ref<MobileFlagMotion> motion = object->Get<MobileFlagMotion>()) motion->SuspendForVisibility();
}
