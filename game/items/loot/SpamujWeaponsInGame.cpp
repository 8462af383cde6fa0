/*
 * Drops weapons during a level: from time to time near the captain, from crates and at places
 * chosen by callers. NaStartLewelu fills a weighted list for the timed drops and a short one for
 * crates, then starts the timer. SapmujCoJakisCzas clears away old drops and decides whether a new
 * one is due, and FindPlace finds the spot. The spawning methods share Drop, which does nothing
 * while a mining planet is active.
 */
#include "game/items/loot/SpamujWeaponsInGame.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"

DESCRIBE(SpamujWeaponsInGame, BiblBroniPlayera, BiblAllBroni, PickUpWeapon, SapmujCoJakisCzas)

void SpamujWeaponsInGame::OnEnable() {
    Actions::OnGameIsBegin.Add(this, &SpamujWeaponsInGame::NaStartLewelu);
    Actions::WyjscieZGamePlajuGry.Add(this, &SpamujWeaponsInGame::NaEndLevelu);
}

void SpamujWeaponsInGame::OnDisable() {
    // Stops the timed drops, which would otherwise outlive the switching off.
    CancelCalls();
    Actions::OnGameIsBegin.Remove(this, &SpamujWeaponsInGame::NaStartLewelu);
    Actions::WyjscieZGamePlajuGry.Remove(this, &SpamujWeaponsInGame::NaEndLevelu);
}

void SpamujWeaponsInGame::NaStartLewelu() {
    // Comes before the mining check, so a timer from the previous level stops there as well, and a
    // repeated start does not run two.
    CancelCalls();
    if (MiningPlanet::IsActive()) return;
    ListaZespamowanychBroni.clear();
    ListaDoLosowania.clear();
    ListaBroniKtoraMoznaZnalezcWSkrzyniach.clear();
    const std::vector<WeaponClass>& all = BiblAllBroni->WeaponsInf;
    constexpr int RichFrom = 3;   // level
    bool rich = DataCr::instance->InstDataKlas->Level >= RichFrom;
    // Index 0 is left out here and in the crate draw below.
    for (size_t i = 1; i < all.size(); ++i) {
        bool forBeginners = i <= 2 || i == 7;
        // Weapon 1 goes in six times, the others once. Below level 3, with at least eight weapons
        // in the library, that makes 6 + 1 + 1 = 8 entries, so weapon 1 comes up in 6 of 8 draws.
        if (forBeginners || rich) ListaDoLosowania.insert(ListaDoLosowania.end(), i == 1 ? 6 : 1, all[i]);
    }
    // Two independent draws from the whole library, whatever the level; both may be the same
    // weapon.
    for (int i = 0; i < 2 && all.size() > 1; ++i) ListaBroniKtoraMoznaZnalezcWSkrzyniach.push_back(all[static_cast<size_t>(Random::Range(1, static_cast<int>(all.size())))]);
    // One early try, then the regular ones from 15 on.
    CallLater("SapmujCoJakisCzas", 5);
    CallLater("SapmujCoJakisCzas", 15, 15);
}

void SpamujWeaponsInGame::SapmujCoJakisCzas() {
    constexpr float TooFar = 100;   // world units
    constexpr int MostBadLuck = 10;
    if (MiningPlanet::IsActive()) return;
    Ref<Object> captain = MyFunction::Shared()->Player;
    // Forgets weapons that are gone or switched off and gives back those left too far behind,
    // which makes room under the limit below. Without a captain the active ones stay.
    std::erase_if(ListaZespamowanychBroni, [&captain](const Ref<Object>& weapon) {
        if (!weapon || !weapon->Active()) return true;
        if (!captain || Distance(weapon->Position().XY(), captain->Position().XY()) <= TooFar) return false;
        GiveBackOrDestroy(weapon);
        return true;
    });
    // Ends the try before the luck counter is touched.
    if (BiblBroniPlayera->CzyMamAmmoPozaBroniaPodsawoaa()) return;
    // The draw is 0 to 9, so 7 of 10 tries fail. After ten failures in a row the first condition
    // is false, and the next try passes without a draw.
    if (licznikPechu < MostBadLuck && Random::Range(0, 10) < 7) {
        ++licznikPechu;
        return;
    }
    licznikPechu = 0;
    Vector3 place;
    // At most two timed drops lie about at once. The counter is already back at 0, even if no
    // place is found.
    if (ListaZespamowanychBroni.size() <= 1 && FindPlace(place)) SpamujBronWPozycji(place);
}

// On a planet somewhere on the ground within his reach, elsewhere near an enemy.
bool SpamujWeaponsInGame::FindPlace(Vector3& place) const {
    Ref<Object> captain = MyFunction::Shared()->Player;
    if (MojaPlaneta::instance && SpamPozNaPlanecie::instance && captain) {
        constexpr float Beside = 8, Reach = 50;   // world units; what appears beside him he would have before he saw it
        // A copy, so that striking out spots leaves the shared list of ground positions whole.
        std::vector<Vector3> ground = *SpamPozNaPlanecie::instance->PozycjeNaPowierzchni();
        std::erase_if(ground, [&](Vector3 spot) {
            const float away = Distance(spot.XY(), captain->Position().XY());
            // A spot 5 away is struck out, one at 20 stays, one at 60 is struck out.
            return away < Beside || away > Reach;
        });
        // There is no falling back to enemies on a planet; the caller skips this drop.
        if (ground.empty()) return false;
        place = Random::Of(ground);
        return true;
    }
    std::vector<Ref<Object>> enemies = MyFunction::Shared()->EnemyList;
    // Works on a copy as well, and empty entries must go before one is drawn and asked for its
    // position.
    std::erase_if(enemies, [](const Ref<Object>& enemy) { return !enemy; });
    if (enemies.empty()) return false;
    place = Random::Of(enemies)->Position();
    // Up to 0.7 to either side and never below the enemy's position.
    place += Vector3(Random::Range(-0.7f, 0.7f), Random::Range(0.0f, 0.7f));
    return true;
}

// --- Dropping one

Ref<Object> SpamujWeaponsInGame::Drop(const WeaponClass& weapon, Vector3 place, int extra) {
    if (MiningPlanet::IsActive()) return nullptr;
    Ref<Object> dropped = Pools::Get("P").Take(PickUpWeapon, place);
    Ref<PickUp_Weapon> pickUp = dropped->Get<PickUp_Weapon>();
    // Ammunition, weapon and picture are set on each drop, because a pick-up from the pool may
    // still hold those of its last use.
    pickUp->ExtraAmmo = extra;
    pickUp->WeponObj = weapon.JakaBron;
    pickUp->SetImage(weapon.JakaBron);
    Log::Message("Spamuje bron " + weapon.JakaBron->weaponName, this);
    return dropped;
}

void SpamujWeaponsInGame::SpamujBronWPozycji(Vector3 Poz) {
    if (ListaDoLosowania.empty()) return;
    // Only these drops are remembered, so only they count towards the limit of two and are cleared
    // by distance.
    if (Ref<Object> dropped = Drop(Random::Of(ListaDoLosowania), Poz)) ListaZespamowanychBroni.push_back(dropped);
}

void SpamujWeaponsInGame::SpamujBronZeSkrzyni(Vector3 Poz) {
    auto& left = ListaBroniKtoraMoznaZnalezcWSkrzyniach;
    if (left.empty()) return;
    auto one = left.begin() + Random::Range(0, static_cast<int>(left.size()));
    // Dropped before it is erased, since erasing would invalidate the iterator. Each entry serves
    // one crate, so after two the crates of this level give no more weapons.
    Drop(*one, Poz);
    left.erase(one);
}

void SpamujWeaponsInGame::SpamujBronNaPozycji(Vector3 Poz, int KtoraBron, int IleExtraAmmo) {
    const auto& all = BiblAllBroni->WeaponsInf;
    // Here index 0 is allowed. An index outside the library is ignored.
    if (KtoraBron >= 0 && static_cast<size_t>(KtoraBron) < all.size()) Drop(all[static_cast<size_t>(KtoraBron)], Poz, IleExtraAmmo);
}

// Acts on the same library that SapmujCoJakisCzas asks before it drops a weapon.
void SpamujWeaponsInGame::UsunAmmoWLepszuchBroniach() { BiblBroniPlayera->ClearAmmoPozaBroniaPodsawoaa(); }
