/*
 * Setters for angles, scale and position read the whole vector, swap one component through With
 * and write the whole vector back, so the other two survive. The tree helpers recurse through
 * Children(), and the rest turn points and bodies into an angle, a view test or an energy. No
 * state is kept between calls.
 */
#include "game/common/ExtensionMethods.h"

#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"

namespace {

// `v` is a copy, so the caller's vector stays as it was; `part` picks the axis. With({1, 2, 3},
// &Vector3::y, 5) gives {1, 5, 3}.
Vector3 With(Vector3 v, float Vector3::*part, float value) {
    v.*part = value;
    return v;
}

}

void ExtensionMethods::ColorA(SpriteRenderer& o, float a) { o.color.a = a; }
void ExtensionMethods::RotEulZ(Object& o, float zz) { o.SetEulerAngles(With(o.EulerAngles(), &Vector3::z, zz)); }
void ExtensionMethods::locRotEulZ(Object& o, float zz) { o.SetLocalEulerAngles(With(o.LocalEulerAngles(), &Vector3::z, zz)); }
void ExtensionMethods::locRotEulY(Object& o, float zz) { o.SetLocalEulerAngles(With(o.LocalEulerAngles(), &Vector3::y, zz)); }
void ExtensionMethods::locScalX(Object& o, float value) { o.SetLocalScale(With(o.LocalScale(), &Vector3::x, value)); }
void ExtensionMethods::locScalY(Object& o, float value) { o.SetLocalScale(With(o.LocalScale(), &Vector3::y, value)); }
void ExtensionMethods::locPosX(Object& o, float value) { o.SetLocalPosition(With(o.LocalPosition(), &Vector3::x, value)); }
void ExtensionMethods::locPosY(Object& o, float value) { o.SetLocalPosition(With(o.LocalPosition(), &Vector3::y, value)); }
void ExtensionMethods::locPosZ(Object& o, float value) { o.SetLocalPosition(With(o.LocalPosition(), &Vector3::z, value)); }
void ExtensionMethods::PosX(Object& o, float value) { o.SetPosition(With(o.Position(), &Vector3::x, value)); }
void ExtensionMethods::PosY(Object& o, float value) { o.SetPosition(With(o.Position(), &Vector3::y, value)); }
void ExtensionMethods::PosZ(Object& o, float value) { o.SetPosition(With(o.Position(), &Vector3::z, value)); }

void ExtensionMethods::SetLayerRecursively(Object& obj, int layer) {
    obj.layer = layer;
    for (Object* child : obj.Children()) SetLayerRecursively(*child, layer);
}

void ExtensionMethods::SetAktywnyRecursively(Object& obj, bool jaki) {
    // Walks a copy, because activation callbacks may add or remove children and upset a loop over
    // the live list. Children added meanwhile aren't visited.
    for (const Ref<Object>& child : std::vector<Ref<Object>>(obj.Children().begin(), obj.Children().end())) {
        if (!child) continue;   // a callback took it away
        child->SetActive(jaki);
        SetAktywnyRecursively(*child, jaki);
    }
}

// Each child is followed by its own subtree before the next sibling: A with a child A1, then B,
// gives A, A1, B.
void ExtensionMethods::GetAllChildren(Object& parent, std::vector<Ref<Object>>& children) {
    for (Object* child : parent.Children()) {
        children.emplace_back(child);
        GetAllChildren(*child, children);
    }
}

float ExtensionMethods::AngleTo(Vector2 from, Vector2 to) {
    // atan2 answers from -180 to 180, so the lower half is lifted by a full turn: from (0, 0) to
    // (0, -1) gives -90, hence 270.
    float angle = std::atan2(to.y - from.y, to.x - from.x) * 57.29578f;
    return angle < 0 ? angle + 360 : angle;
}

// The angle lies between StartPoz, taken as an arrow from the origin, and the way from EndPoz to
// StartPoz. Start (1, 0) and end (0, 1) give 45, and the positive cross product makes it 315.
void ExtensionMethods::ObliczKatZ(Object& trans, Vector3 StartPoz, Vector3 EndPoz) {
    Vector3 way = (StartPoz - EndPoz).Normalized();
    float lengths = StartPoz.Length() * way.Length();
    // A start at the origin has no direction to divide by and counts as 0. The clamp keeps
    // rounding from pushing the quotient past 1, where acos gives NaN.
    float angle = lengths < 1e-15f ? 0 : std::acos(Clamp(Dot(StartPoz, way) / lengths, -1, 1)) * RadToDeg;
    // acos covers only 0 to 180; the side on which EndPoz lies picks the other half.
    if (Cross(StartPoz.XY(), EndPoz.XY()) > 0) angle = 360 - angle;
    locRotEulZ(trans, angle);
}

bool ExtensionMethods::IsInView(Vector3 toCheck) {
    Ref<Camera> camera = Camera::Main();
    if (!camera) return false;
    Vector3 place = camera->WorldToViewport(toCheck);
    return place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

float ExtensionMethods::KineticEnergy(const Body& rb) { return 0.5f * rb.Mass() * rb.Velocity().LengthSquared(); }
