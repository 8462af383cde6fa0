#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/ui/Layout.h"

// Rows and a column that are laid out when somebody says so, each in its own way. `spacing` is in canvas units.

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

// Active children from its right edge to the left. A row longer than its parent goes on below, and shrinks to fit. On an
// upright screen it rather shrinks, as long as it can be read.
class HorizontalLayGroupCustom : public Component {
public:
    float spacing = 5;
    int lines = 1;        // at most
    std::vector<Ref<RectTransform>> children;

    void ArrangeChildren();   // collects the children first
    void UpdateChilds();
    void OnCreate() { ArrangeChildren(); }
    void LateUpdate();

private:
    float arranged = 0;   // width
    bool upright = false;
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

// A grid that can make itself as high as all its children need, hidden ones included.
class AutoHeightGridLayoutGroup : public GridLayout {
public:
    void AdjustHeight();
};

// Active children from top to bottom, each by its height. It becomes as high as all of them.
class VerticalLayoutGroupCustom : public Component {
public:
    float spacing = 5;
    bool StartFromBottom = false;   // half its height further up
    bool Centruj = false;           // the column's middle lies where its top would be
    bool Animuj = false;            // things glide to their places

    void ArrangeChildren();
    void OnCreate() { ArrangeChildren(); }

private:
    Vector2 StartPoz;               // where it hangs when it isn't centred
    Ref<RectTransform> MyRect;
    float raised = 0;               // by centring it, so far
};
