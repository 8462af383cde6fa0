#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class CustomText;
class MyFunction;
class Picture;
class Sprite;

// One line of the stack: what was collected.
class Powiadomienie : public Component {
public:
    Ref<CustomText> customText;
    Ref<Picture> Ikonka;
    float stays = 3;   // s, then it shrinks away
    std::function<std::string()> text;   // in the player's language, which may change meanwhile

    void OnEnable();
    void OnDisable();
    void Show();
};

// A short stack of what the player gathered, the newest on top.
class MenagerPowiadomien : public Component {
public:
    static constexpr int maksymalnaLiczbaPowiadomien = 4;   // more push the oldest out, but first those that explain nothing

    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> notice;      // template of one

    static std::string NameOf(Zasoby::ItemType item, int count);   // "Potato", "Potatoes"
    void DodajPowiadomienie(Zasoby::ItemType item, int ile);
    void Add(Ref<Sprite> icon, std::function<std::string()> text, bool tellsOfAll = false);   // tellsOfAll: takes the place of an older one with this icon
    static void TellOf(Object& thing, const char* term);   // with its picture
    void UpdatePowiadomieniePasek(Zasoby::ItemType, int) {}

    void OnEnable();
    void OnDisable();

private:
    std::deque<Ref<Powiadomienie>> aktywnePowiadomienia;   // the oldest first
};
