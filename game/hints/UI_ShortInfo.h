#pragma once

#include <string>

#include "engine/object/Component.h"

class InGameUILoader;
class TextSize;

// A short text at the top, in the middle or at the bottom of the screen. It goes by itself after three seconds.
class UI_ShortInfo : public Component {
public:
    static inline Ref<UI_ShortInfo> instance;

    Ref<TextSize> OpisTextSizeUp, OpisTextSizeMiddle, OpisTextSizeDown;
    Ref<InGameUILoader> MyLoader;

    void SetOpisTextSizeUp(const std::string& textT, bool Animuj);   // Animuj: typed out
    void SetOpisTextSizeMiddle(const std::string& textT, bool Animuj);
    void SetOpisTextSizeDown(const std::string& textT, bool Animuj);
    void Usun();

    void OnCreate();

private:
    Routine RemoveLater();
};
