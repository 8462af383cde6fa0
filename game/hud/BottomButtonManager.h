#pragma once

#include "engine/object/Component.h"

class CustomButton;
class RoomInfo;
class UITweener;

// The bar at the bottom of the ship's view: what can be done with the selected room.
class BottomButtonManager : public Component {
public:
    static inline Ref<BottomButtonManager> instance;
    Ref<UITweener> UITweenerSkr;   // slides the bar in and out
    Ref<CustomButton> Btn;

    void ShowButtom(Ref<RoomInfo> roomInfo);
    void Hide();
    void OnClick();

    void OnCreate() { instance = this; }
};
