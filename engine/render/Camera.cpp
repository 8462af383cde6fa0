/*
 * Keeps the list of enabled cameras and converts between world, viewport and screen. Viewport
 * coordinates run from 0 to 1 across the picture, with the distance ahead of the camera as z; the
 * screen functions only scale them by the window's pixels. The shown sizes of a perspective camera
 * hold for the plane z = 0, seen straight on.
 */
#include "engine/render/Camera.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/window/Screen.h"

DESCRIBE_ENUM(Camera::Kind, Perspective, Orthographic)
DESCRIBE_ENUM(Camera::Clear, Color, DepthOnly, Nothing)
DESCRIBE(Camera, kind, fieldOfView, halfHeight, nearDistance, farDistance, depth, layers, layersLeftByOthers, darkened, clear, background, aspect)

namespace {

std::vector<Ref<Camera>> cameras;   // in order of switching on

}

void Camera::OnEnable() { cameras.emplace_back(this); }
void Camera::OnDisable() { std::erase(cameras, Ref<Camera>(this)); }

Ref<Camera> Camera::Main() {
    for (const Ref<Camera>& camera : cameras) {
        if (camera && camera->object->tag == "MainCamera") return camera;
    }
    return nullptr;
}

std::vector<Ref<Camera>> Camera::All() {
    std::vector<Ref<Camera>> all = cameras;
    // Stable, so that cameras of equal depth stay in the order of switching on.
    std::stable_sort(all.begin(), all.end(), [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->depth < b->depth; });
    return all;
}

void Camera::Collect(std::vector<Camera*>& byDepth) {
    for (const Ref<Camera>& camera : cameras) {
        if (!camera) continue;
        // Needs a list already sorted by depth. Going before the first greater one puts equals
        // behind each other: depths 0, 1, 0 end as first, third, second.
        auto place = std::find_if(byDepth.begin(), byDepth.end(), [&](const Camera* other) { return other->depth > camera->depth; });
        byDepth.insert(place, camera.get());
    }
}

float Camera::Aspect() const { return aspect > 0 ? aspect : Screen::Aspect(); }

float Camera::ShownHalfHeight() const {
    if (kind == Kind::Orthographic) return halfHeight;
    return std::fabs(object->Position().z) * std::tan(fieldOfView * DegToRad / 2);
}

void Camera::ShowHalfHeight(float worldUnits) {
    if (kind == Kind::Orthographic) {
        halfHeight = worldUnits;
        return;
    }
    Vector3 position = object->Position();
    // The inverse of ShownHalfHeight, on the negative side of the plane: 5 units at a field of
    // view of 90 degrees put the camera at z = -5.
    position.z = -worldUnits / std::tan(fieldOfView * DegToRad / 2);
    object->SetPosition(position);
}

Vector2 Camera::ShownSize() const {
    float height = 2 * ShownHalfHeight();
    return {height * Aspect(), height};
}

Rect Camera::ShownRect() const {
    Vector2 size = ShownSize(), middle = object->Position();
    return Rect::FromCorners(middle - size / 2, middle + size / 2);
}

Vector3 Camera::WorldToViewport(Vector3 world) const {
    // The camera's own scale plays no part.
    Vector3 seen = object->Rotation().Inverse() * (world - object->Position());
    // Half the height seen at the point's own distance; in perspective it is negative behind the
    // camera, which still divides out to a place on the picture, so callers have to look at z.
    float half = kind == Kind::Orthographic ? halfHeight : seen.z * std::tan(fieldOfView * DegToRad / 2);
    // A point level with a perspective camera has no place in the picture; the middle stands in
    // for a division by zero.
    if (half == 0) return {0.5f, 0.5f, seen.z};
    return {seen.x / (half * Aspect()) / 2 + 0.5f, seen.y / half / 2 + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(Vector3 viewport) const {
    float half = kind == Kind::Orthographic ? halfHeight : viewport.z * std::tan(fieldOfView * DegToRad / 2);
    Vector3 seen((viewport.x - 0.5f) * 2 * half * Aspect(), (viewport.y - 0.5f) * 2 * half, viewport.z);
    return object->Position() + object->Rotation() * seen;
}

Vector3 Camera::WorldToScreen(Vector3 world) const {
    Vector3 viewport = WorldToViewport(world);
    return {viewport.x * static_cast<float>(Screen::width), viewport.y * static_cast<float>(Screen::height), viewport.z};
}

Vector3 Camera::ScreenToWorld(Vector3 screen) const {
    return ViewportToWorld({screen.x / static_cast<float>(Screen::width), screen.y / static_cast<float>(Screen::height), screen.z});
}

Vector3 Camera::ScreenToPlane(Vector2 screen, float z) const {
    // Two points under the same pixel give its ray, for either kind of camera. From z = -10,
    // looking along z, they lie at -9 and -8, so the plane 0 is 9 such steps from the first.
    Vector3 from = ScreenToWorld({screen.x, screen.y, 1}), to = ScreenToWorld({screen.x, screen.y, 2});
    float way = to.z - from.z;
    // A ray along the plane never meets it and yields its first point. The factor may be negative,
    // for a plane behind.
    return way == 0 ? from : from + (to - from) * ((z - from.z) / way);
}
