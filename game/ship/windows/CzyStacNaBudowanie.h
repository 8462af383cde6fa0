#pragma once

#include "engine/object/Component.h"

class CustomText;
class WorldText;

// On a button: how many things of a kind the player can pay for right now.
class CzyStacNaBudowanie : public Component {
public:
    enum class Rodzaj {
        Budowa,          // new rooms
        UpgradeStatku,   // repairs and upgrades of rooms
        TeamUpgrades     // levels of the crew
    };

    Rodzaj rodzaj = Rodzaj::Budowa;
    Ref<CustomText> customText;      // show the number; all of these may be none
    Ref<WorldText> customText2;
    Ref<Object> objDoWlaczenia;      // shown with it
    Ref<Object> ObjGdyMnieNieStac;   // shown when it is 0

    void StacMnieNaZbudowanie(int ile);
    void OnEnable();
    void Update();
    void OnDisable();
};
