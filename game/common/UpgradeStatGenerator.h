#pragma once

// What a level is worth.
struct UpgradeStatSnapshot {
    int MaxZdrowie;    // health
    int Damage;
    float FireRate;    // s between two shots
};

// Levels improve health, fire rate and damage in a fixed pattern. One table for the crew, one for the captain.
class UpgradeStatGenerator {
public:
    static constexpr int MAX_DAMAGE = 3;
    static constexpr float MIN_FIRERATE = 0.08f;

    static const UpgradeStatSnapshot& PobierzOdpLevel(int level, bool CzyToPlayer);   // from 1
};
