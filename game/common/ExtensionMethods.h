#pragma once

#include <vector>

#include "engine/object/Ref.h"
#include "engine/math/Vector.h"

class Body;
class Object;
class SpriteRenderer;

// Short forms for common edits of objects, and a few formulas. Angles are degrees.
class ExtensionMethods {
public:
    static void ColorA(SpriteRenderer& o, float a);   // opacity, the colour stays
    static void RotEulZ(Object& o, float zz);         // one angle, the others stay
    static void locRotEulZ(Object& o, float zz);
    static void locRotEulY(Object& o, float zz);
    static void locScalX(Object& o, float value);     // one axis, the others stay
    static void locScalY(Object& o, float value);
    static void locPosX(Object& o, float value);
    static void locPosY(Object& o, float value);
    static void locPosZ(Object& o, float value);
    static void PosX(Object& o, float value);
    static void PosY(Object& o, float value);
    static void PosZ(Object& o, float value);

    static void SetLayerRecursively(Object& obj, int layer);        // itself and all below
    static void SetAktywnyRecursively(Object& obj, bool jaki);      // all below, parents first, but not itself
    // Everything below the parent, depth first, behind what the list holds.
    static void GetAllChildren(Object& parent, std::vector<Ref<Object>>& children);

    static float AngleTo(Vector2 from, Vector2 to);   // counter-clockwise from the x axis, 0 up to 360
    static void ObliczKatZ(Object& trans, Vector3 StartPoz, Vector3 EndPoz);   // turns it by two points
    static float ObliczPozZProc(float Min, float Max, float procent) { return Min + (Max - Min) / 100 * procent; }
    static float ObslSkala(float min, float max, float wartoscZmienna) { return (wartoscZmienna - min) / (max - min); }
    static bool IsInView(Vector3 toCheck);            // on the main camera's picture, its edges included
    static float KineticEnergy(const Body& rb);
};
