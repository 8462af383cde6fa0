#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class RectTransform;

// Rows that are laid out when somebody says so, each in its own way. `spacing` is in canvas units.

// Active children around its origin.
class CustomHorizontalLayoutGroup : public Component {
public:
    float spacing = 5, offsetX = 0;   // offsetX: added to the width
    bool ReverseChildOrder = false;   // from right to left
    std::vector<Ref<RectTransform>> children;
    Ref<RectTransform> MyRectTransform;   // gets the row's width

    void LayoutElements();   // collects the children first
    void UpdateChilds();
    void OnCreate() { LayoutElements(); }
};

// The same, where a child with a text is as wide as that.
class CustomHorizontalLayoutWithText : public Component {
public:
    float spacing = 5, offsetX = 0;
    std::vector<Ref<RectTransform>> children;
    Ref<RectTransform> MyRectTransform;   // gets the row's width
    std::string ignoreTag = "ignore";     // children with it stay where they are

    void LayoutElements();
    void UpdateChilds();
    void OnCreate() { LayoutElements(); }

private:
    bool IsValidChild(const Ref<RectTransform>& child) const;
    static float GetChildWidth(const RectTransform& child);
};

// Active children from its right edge to the left. A row longer than its parent shrinks to fit.
class HorizontalLayGroupCustom : public Component {
public:
    float spacing = 5;
    std::vector<Ref<RectTransform>> children;

    void ArrangeChildren();   // collects the children first
    void UpdateChilds();
    void OnCreate() { ArrangeChildren(); }
    void LateUpdate();
};

// All children from left to right, the row centred on its anchor.
class HorizontalLayoutGrupCusNew : public Component {
public:
    float spacing = 5;
    std::vector<Ref<RectTransform>> children;

    void ArrangeChildren();   // collects the children first
    void UpdateChildren();
    void OnCreate() { ArrangeChildren(); }
};
