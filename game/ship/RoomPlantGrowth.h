#pragma once

#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "game/ship/layout/IUsun.h"

class AudioEvent_;

// The vine of a ship's room. It creeps along the wall from cell to cell, drinks the ship's water when somebody is
// near, and bears fruit that the captain takes in passing. Fruit ripens by the clock, also while nobody plays.
class RoomPlantGrowth : public Component, public IUsun {
public:
    int Columns = 12, Rows = 4;     // cells are numbered from the lower left, row by row
    Rect LocalArea;                 // which they cover, in the room
    int seedCell = 0;
    Ref<Object> node, fruit;        // templates
    Ref<AudioEvent_> harvestSound, waterSound;
    float SecondsBetweenSteps = 4, SecondsBetweenLateSteps = 30;   // until a third of the cells is covered, and then
    int EdgeGrowthWeight = 5;       // how much rather it grows along the edge
    int MinFruitDelaySeconds = 300, MaxFruitDelaySeconds = 480;
    float MaxWater = 10, WaterPerUse = 2, WaterLifetimeSeconds = 300;
    float reach = 3.5f;             // of the captain, for watering and picking

    // The saved state. Cells in the order in which they grew, the one each grew from, and when its fruit is ripe.
    List<int> OccupiedCells, ParentCells, FruitReadyAtUnix;
    float WaterAmount = 0;

    bool IsDry() const { return WaterAmount <= 0.001f; }
    bool GrowOneStep();             // false: there is no room left
    Vector3 GetCellCenter(int cell) const;   // in the room

    void UsunTenObiektGdyWPrieview() override { SetEnabled(false); }
    void UsunZmienneTegoObiektu() override;

    void OnEnable();
    void Start();
    void Update();
    void OnDisable();

private:
    struct Tuft {
        Ref<Object> node, fruit;
    };
    void Grow(int cell, int parent);
    void Show(size_t index, bool growing);
    void SaveWater();
    void LookAround();              // for ripe fruit and for the captain
    void ShowThirst();
    bool CrewIsNear() const;        // they water it too
    int NextRipe() const;
    std::string Key(const char* what) const;

    std::vector<Tuft> tufts;        // as OccupiedCells
    float untilNextStep = 0, nextLook = 0, nextPlea = 0;
    bool thirstShown = false;
};
