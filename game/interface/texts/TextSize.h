#pragma once

#include "engine/object/Component.h"

class Label;
class RectTransform;

// Makes a box as large as the text in it, within bounds, also once the phone is turned.
class TextSize : public Component {
public:
    Ref<RectTransform> _rectTransform;   // the box
    Ref<Label> Text;
    float MinWidth = 100, MaxWidth = 800, MinHeight = 100, MaxHeight = 100;   // canvas units, like the next ones
    float ExtraWidth = 0, ExtraHeight = 0;
    float OffsetXLeft = 0, OffsetXRight = 0;   // more room on one side
    int stringLength = -1;                     // of the text it last fitted
    bool UpdateOnStart = false;

    void SetSizeOfImageToText();
    void FitEvenly(float widest);      // the same, no wider than its lines need, so that no word stands alone in the last one
    bool CzyBedeUpdatowalWielkosx();   // fits, and answers true, only when the text's length changed

    void Start();
    void LateUpdate();

private:
    bool upright = false;
};

// Holds a text that others fill.
class TextContener : public Component {
public:
    Ref<Label> text;
};
