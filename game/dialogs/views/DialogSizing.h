#pragma once

#include "engine/ui/RectTransform.h"

// Keeps its rectangle within the part of the screen that is free of notches and round corners.
class DialogSafeAreaFitter : public Component {
public:
    using Needs = Types<RectTransform>;
    void Configure(bool enabled, float padding);   // padding: canvas units more on every side
    void Apply();

    void OnCreate();
    void Update();

private:
    Rect lastSafeArea;   // pixels
    int lastWidth = 0, lastHeight = 0;
    bool useSafeArea = true, configured = false;
    float extraPadding = 0;
};

// Gives a dialog's panel the size it wants, as far as the screen has room for it.
class DialogResponsiveSizer : public Component {
public:
    using Needs = Types<RectTransform>;
    Ref<RectTransform> Parent;   // none: its own parent
    float PreferredWidth = 0, PreferredHeight = 400;
    float PreferredMaxHeight = 0;   // 0: no limit
    float MinimumHeight = 240;
    float Margin = 0;   // on each side within the parent

    void Refresh();

    void OnCreate();
    void LateUpdate();

private:
    Vector2 lastParentSize;
};
