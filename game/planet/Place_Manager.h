#pragma once

#include <string>

#include "engine/object/Component.h"

class SetMiejsca;

// A visit to a planet. What its objects keep belongs to that planet from here on.
class Place_Manager : public Component {
public:
    float airLasts = 0;   // s, then the lander takes the captain home; 0: for ever
    void StartPlanety(int AreaLevel, bool CzyMojaPlaneta, const std::string& PlanetNameT, int SeedTemp, Ref<SetMiejsca> setMiejsca);

    void OnEnable();
    void OnDisable();

private:
    void NowyLewelRozpoczety(int level);
    void OnShipIsFullEvent();
};
