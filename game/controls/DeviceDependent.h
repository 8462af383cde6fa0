#pragma once

#include "engine/object/Component.h"

class ScrollView;

// Small components that adapt an object to the device and the control type.

// A list doesn't spring back at its ends for those who play with keys or a mouse.
class SetScrollNoElastic : public Component {
public:
    Ref<ScrollView> scrollRect;
    void Start();
};

// A screen that covers the game. The on-screen joystick stays away meanwhile.
class CoversTheGame : public Component {
public:
    void OnEnable();
    void OnDisable();

private:
    bool blocks = false;
};

// Only on phones.
class WylaczJesliNieMobile : public Component {
public:
    void OnCreate();
};

// Not for those who play with a gamepad. Once hidden, it stays hidden until something shows it again.
class WylaczJesliSterowanieJoystikiem : public Component {
public:
    void Check();
    void SprawdzZOpoznieniem() { Check(); }

    void OnEnable();
    void OnDisable();
};
