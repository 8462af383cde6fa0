#pragma once

#include <string>

#include "engine/object/Component.h"

class CustomHorizontalLayoutGroup;
class TextSize;

// A name and a value side by side, each as wide as its text.
class TextAndText : public Component {
public:
    Ref<TextSize> text1, text2;
    Ref<CustomHorizontalLayoutGroup> horizontalLayGroupCustom;

    void UpdateTexts(const std::string& name, const std::string& value);
};
