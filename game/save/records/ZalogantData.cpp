/*
 * Keeps a crew member's record: converts position and suit colour, repairs damaged values and
 * applies a level's stats. PrzeliczWlasciwosciNaPodstawieLevelUp takes those from
 * UpgradeStatGenerator, while the static functions compute theirs by formula, and
 * GetCoMaBycUpgradeNaPoziomie compares the formulas at two neighbouring levels.
 */
#include "game/save/records/ZalogantData.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "engine/object/Describe.h"
#include "game/common/UpgradeStatGenerator.h"

DESCRIBE_ENUM(ZalogantData::RodzajJednostki, Pomocnik, Wynalazca)
DESCRIBE(ZalogantData, Version, JestemPlayerem, Index, Name, PozycjaX, PozycjaY, PozycjaZ, BhKtoryWykonuje, ListaRzeczyKtoreNiosa,
         Zdrowie, MaxZdrowie, FireRate, Morale, Energia, Glod, WybraneWlosy, WybranyHelm, WybranaTwarz, KolorKominezonu, LevelUp,
         MaxSpeed, Damage, JakaJednostkaJestem, GdziePracuje)

void ZalogantData::SetPozycja(Vector3 position) {
    PozycjaX = position.x;
    PozycjaY = position.y;
    PozycjaZ = position.z;
}

void ZalogantData::UstawKolor(Color color) {
    auto part = [](float value) { return static_cast<unsigned>(RoundToInt(Clamp01(value) * 255)); };
    // Room for '#', eight digits and the terminating zero. Red 1, green 0.2, blue 0, alpha 1
    // becomes #FF3300FF.
    char text[10];
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", part(color.r), part(color.g), part(color.b), part(color.a));
    KolorKominezonu = text;
}

Color ZalogantData::PobierzKolor() const {
    const std::string& text = KolorKominezonu;
    uint32_t value = 0;
    const char* end = text.data() + text.size();
    // from_chars has to reach the end, so one character that is no hex digit spoils the text.
    // Eight digits at most still fit 32 bits.
    bool good = (text.size() == 7 || text.size() == 9) && text[0] == '#' && std::from_chars(text.data() + 1, end, value, 16).ptr == end;
    if (!good) return {0, 0, 0, 0};
    return text.size() == 7 ? Color::Hex(value) : Color::Hex(value >> 8, static_cast<float>(value & 255) / 255);
}

// Zdrowie is left alone, so a dead member stays dead.
void ZalogantData::Mend(const std::string& key) {
    auto mendNeed = [](float& need, float otherwise) { need = std::isfinite(need) ? Clamp(need, 0, 100) : otherwise; };
    const ZalogantData healthy;
    Name = key;
    mendNeed(Morale, healthy.Morale);
    mendNeed(Energia, healthy.Energia);
    mendNeed(Glod, healthy.Glod);
    if (!std::isfinite(PozycjaX) || !std::isfinite(PozycjaY) || !std::isfinite(PozycjaZ)) SetPozycja({});
    if (!std::isfinite(FireRate) || FireRate <= 0) FireRate = healthy.FireRate;
    if (MaxZdrowie < 1) MaxZdrowie = healthy.MaxZdrowie;
    constexpr int HighestLevel = 9999;
    LevelUp = std::clamp(LevelUp, 1, HighestLevel);
}

// JestemPlayerem picks the stats, so it has to be right before this call.
void ZalogantData::PrzeliczWlasciwosciNaPodstawieLevelUp(int level) {
    const UpgradeStatSnapshot& stats = UpgradeStatGenerator::PobierzOdpLevel(level, JestemPlayerem);
    LevelUp = level;
    Zdrowie = MaxZdrowie = stats.MaxZdrowie;
    Damage = stats.Damage;
    FireRate = stats.FireRate;
}

// Level 2 gives 11, level 5 gives 12, level 8 gives 13.
int ZalogantData::GetZdrowieBaseOnLevel(int level) { return level < 2 ? 10 : 11 + (level - 2) / 3; }

int ZalogantData::GetDamageBaseOnLevel(int level) { return level < 2 ? 1 : std::min(3, 1 + level / 3); }

// Takes off 0.1 s at levels 4, 7, 10 and so on, and stays at 0.08 s from level 31. The test on
// seconds also ends the loop early for huge levels.
float ZalogantData::GetFireRateBaseOnLevel(int level) {
    float seconds = 1;
    for (int l = 4; l <= level && seconds > 0.08f; l += 3) seconds -= 0.1f;
    return std::max(seconds, 0.08f);
}

std::optional<ZalogantData::UpgradeStatType> ZalogantData::GetCoMaBycUpgradeNaPoziomie(int level) {
    if (level < 2) return {};
    constexpr UpgradeStatType Order[] = {UpgradeStatType::FireRate, UpgradeStatType::Zdrowie, UpgradeStatType::Damage};
    // The modulo only sets which stat is asked first. Level 4 asks Damage, which stays at 2, then
    // FireRate, which drops from 1 to 0.9. Level 9 finds nothing, as damage is already at its cap
    // of 3.
    for (int i = 0; i < 3; ++i) {
        UpgradeStatType type = Order[(level - 2 + i) % 3];
        bool grew = type == UpgradeStatType::FireRate  ? GetFireRateBaseOnLevel(level) < GetFireRateBaseOnLevel(level - 1)
                    : type == UpgradeStatType::Zdrowie ? GetZdrowieBaseOnLevel(level) > GetZdrowieBaseOnLevel(level - 1)
                                                       : GetDamageBaseOnLevel(level) > GetDamageBaseOnLevel(level - 1);
        if (grew) return type;
    }
    return {};
}
