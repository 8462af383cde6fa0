#pragma once

#include <functional>

#include "engine/object/Component.h"

class CustomButton;
class CustomText;
class MyShip_Manager;
class RectTransform;
class RoomInfo;
class Room_DestrManager;
class UITweener;

// The bar at the bottom of the ship's view: what can be done with the selected room, or with the whole ship.
class BottomButtonManager : public Component {
public:
    static inline Ref<BottomButtonManager> instance;
    Ref<UITweener> UITweenerSkr;           // slides the bar in and out
    Ref<RectTransform> BtnKontener;        // as wide as its buttons need
    Ref<CustomButton> Btn, extinguishButton;
    Ref<CustomText> CzyMnieStacText;       // tells why a room can't be repaired
    Ref<Object> affordable;                // marks a room whose next level he can pay for
    Ref<Object> about;                     // there is nothing to buy now: it only tells about the room
    Ref<Object> backKey;                   // what leaves a gun, on the main button

    void ShowButtom(Ref<RoomInfo> roomInfo, bool improvable); // tells about a room
    void ShoFixButton(Ref<Room_DestrManager> room_DestrManager);    // repairs one
    void ShowFixAllButton(int koszt) { ShowShipServiceButtons(koszt, true, false, false); }
    void ShowShipServiceButtons(int repairCost, bool showFix, bool showFire, bool canExtinguish);
    void ShowExitDzialkoBtn();                                // leaves a gun
    bool HasTwo() const { return serviceButtonCount > 1; }
    void Hide();

    void OnClick();                        // the main button
    void OnClickExtinguish();
    void OnCreate() { instance = this; }
    void LateUpdate();

private:
    void Show(bool main, bool extinguish);
    void PutAt(float part, float x, float lower = 0);   // x: from that part of the screen's width; lower than usual
    std::function<void()> click;           // what the main button does
    int serviceButtonCount = 0;            // 0: not the ship's own buttons
};
