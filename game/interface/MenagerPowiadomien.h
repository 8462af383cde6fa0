#pragma once

#include <deque>
#include <string>

#include "engine/object/Component.h"
#include "game/items/store/Zasoby.h"

class CustomText;
class MyFunction;
class Picture;
class Sprite;

// One line of the stack: what was collected.
class Powiadomienie : public Component {
public:
    Ref<CustomText> customText;
    Ref<Picture> Ikonka;
    float stays = 4;   // s, then it shrinks away

    void OnEnable();
};

// A short stack of what the player gathered, the newest on top.
class MenagerPowiadomien : public Component {
public:
    static constexpr int maksymalnaLiczbaPowiadomien = 4;   // more push the oldest out

    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> notice;      // template of one

    void DodajPowiadomienie(Zasoby::ItemType item, int ile);
    void Add(Ref<Sprite> icon, const std::string& text);
    void UpdatePowiadomieniePasek(Zasoby::ItemType, int) {}

    void OnEnable();
    void OnDisable();

private:
    std::deque<Ref<Powiadomienie>> aktywnePowiadomienia;   // the oldest first
};
