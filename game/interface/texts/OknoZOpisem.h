#pragma once

#include <string>

#include "engine/object/Component.h"

class CustomText;
class DialogTheme;
class RectTransform;
class VerticalLayoutGroupCustom;

// A window with a title above a text, as large as they need. It types them out, the title first. Places on the map and
// missions describe themselves in it.
class OknoZOpisem : public Component {
public:
    static inline Ref<OknoZOpisem> ofPlace;   // the last one that told of a place on the map
    bool DoaposwywujSzerokosc = false;   // as wide as its texts, too
    Ref<RectTransform> Okno;
    Ref<CustomText> TextUp, TextDown;
    Ref<RectTransform> KontToSapm;       // for what comes below the texts
    Ref<::VerticalLayoutGroupCustom> VerticalLayoutGroupCustom;   // stacks them

    void SetText(const std::string& textUp, const std::string& textDown);
    void SetMapText(const std::string& title, const std::string& description);   // on a dark, clear ground; the title as large as its longest word allows
    void UpdateTextBezSkalowania(const std::string& textUp, const std::string& textDown);   // at once, the size stays
    void CalculateHightOfOkno(bool DopasujSzerokosc);   // the window grows or shrinks; the argument is ignored, DoaposwywujSzerokosc decides
    float AdditionalContentHeight() const { return additionalContentHeight; }
    void SetAdditionalContentHeight(float height);      // of what comes below the texts
    void ApplySettingsAppearance();

    void OnCreate();

private:
    Ref<DialogTheme> settingsTheme;
    float mapSurfaceOpacity = 0.7f;
    bool showingMapDescription = false;
    float MinWidth = 0, MaxWidth = 600, MinHeight = 100, MaxHeight = 600;   // canvas units
    float additionalContentHeight = 0;
    float lowered = 0;   // the column of texts, below where it was authored
};
