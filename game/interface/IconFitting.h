#pragma once

#include <vector>

#include "engine/object/Component.h"

class Picture;
class RectTransform;
class Sprite;

// Pieces that show live objects as icons.

// Marks the piece of an icon that it hangs on.
class PivotDol : public Component {};

// Puts the middle of a block of pieces on a centre.
class CenterGameObjectInUI : public Component {
public:
    Ref<Object> ZespKlocekIkonka, centerObject;   // the block; what it is centred on
    Ref<Object> PivotObj;                         // its piece with a PivotDol
    std::vector<Ref<Object>> firstChildren;       // its other pieces

    void Center();
};

// An object grows with the height of a rectangle.
class UiSkaleKont : public Component {
public:
    Ref<RectTransform> Parent;
    Ref<Object> ObjToSkale;
    float Dzielnik = 1.8f;   // canvas units at which its size is 1
    void Skaluj();
};

// The parts of an icon slot.
class Ikonka : public Component {
public:
    Ref<RectTransform> KontenerNaGrfike;   // gets the picture
    Ref<Object> PivotIkontkiCenter, ZespObjekt;
    Ref<UiSkaleKont> SkalowanieIkonki;
    Ref<CenterGameObjectInUI> CentrowanieIkonki;
};

// Tries an object out as an icon.
class SpamIkonkeTest : public Component {
public:
    Ref<Object> Prefab;   // has the points "PivDol", "PivTop" and "PivCenter"
    Ref<::Ikonka> Ikonka;
    Ref<Object> ZespObjekt;   // the last copy

    void SpamIkonke();
    void SkasujIkonki();
    void SpamujPrefabJakoIkonke(Ref<Object> prefab, Ref<RectTransform> KontenerIkonki);
};

// In a picture's place, as large as fits, instead of what it showed before: a sprite, or else the part of a thing's template that
// is tagged "Ikonka".
void ShowIcon(const Ref<Picture>& place, const Ref<Sprite>& sprite, const Ref<Object>& thing);
