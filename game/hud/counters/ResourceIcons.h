#pragma once

#include "engine/object/Component.h"

class CustomText;
class Label;
class Picture;
class RectTransform;

// What screens fill with the icon of a resource and a text.

// Icon and text side by side, in the middle of their parent.
class IkonZasoby : public Component {
public:
    Ref<Picture> Ikonka;
    Ref<CustomText> customText;
    Ref<RectTransform> Parent, KontenerIkonka, KontenerText;
    void SetSize();   // after the text or the parent changed
};

class IkonkaGola : public Component {
public:
    Ref<RectTransform> Kontener;
};

// A reward: its icon between two lines.
class Ikonka_Nagrody : public Component {
public:
    Ref<Label> text, textDown;
    Ref<Picture> Ikonka;
};
