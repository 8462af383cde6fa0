#pragma once

#include "engine/object/Component.h"

class CustomText;
class InGameUILoader;

// Stands in the loading scene and hands over to the next one.
class InicjacjaGry : public Component {
public:
    void Start();
};

// Shows which version this is.
class KtoraWersja : public Component {
public:
    Ref<CustomText> Text;
    void OnEnable();
    void OnDisable();

private:
    void Show();
};
