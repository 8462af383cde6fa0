#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/combat/waves/EnemyGroup.h"

class Life;

// Marks an enemy that carries meat: hunters look for it, and the planet has one fewer when it dies.
class WrogZMieskiem : public Component {
public:
    Ref<Life> life;

    static bool SomeAreAbout(const std::vector<Ref<Object>>& carriers);   // more than one

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void Killed();
};

// Keeps crawlers with meat coming on the captain's own planet as soon as the little shop stands, until he has sold
// something for the first time.
class Spamowanie_Robali_Tutorial : public Component {
public:
    std::vector<EnemyGroup> Robale;
    std::vector<Ref<Object>> ZespamowaniWrogowieNaPlanecie;

    void Start() { CallLater("LookForShop", 1); }
    void OnEnable();
    void OnDisable();

private:
    void LookForShop();
    void NowaBudowalaPostawiona(const std::string& name);
    void SpamujRobale();        // every 3 s
};
