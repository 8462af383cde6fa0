#pragma once

#include <cmath>
#include <string>
#include <vector>

#include "game/common/goods/Zasoby.h"

// What the next level of a device brings, as one line of a room's card.
struct DaneOUpgradzie {
    std::string NameToDisplay;
    int CurrentLevel = 0;                               // from 0; players see one more
    float CurrentValue = 0, NextValue = 0;              // now, and what the next level adds
    int Cena = 0;
    Zasoby::ItemType CuurrencyType = Zasoby::Empty;

    bool Rises() const { return std::abs(NextValue) > 0.001f; }   // the next level changes it
};

// A device of a room that can be raised level by level.
class IUpgradeable {
public:
    virtual ~IUpgradeable() = default;
    virtual std::vector<DaneOUpgradzie> GetUpgradeData() = 0;   // readers show the first line
    virtual void OnUpgrade() = 0;                               // one level up; it is paid
};
