#pragma once

#include "engine/object/Asset.h"
#include "engine/object/Component.h"

class Life;

// The captain's life, over scenes and respawns.
class Player_Data : public Asset {
public:
    int Life = 0;
    int lifeMax = 5;
    void ResetLife();   // full, as the captain's record says for his level
};

// Hands that life to the captain's body and takes back what is left of it.
class PlayerHealthManager : public Component {
public:
    Ref<Player_Data> playerData;
    Ref<::Life> lifeScript;   // on the same object

    void ResetLifeToMax();
    void ModifyHealth(int amount);   // the asset takes over the body's life
    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void GiveLife();
};
