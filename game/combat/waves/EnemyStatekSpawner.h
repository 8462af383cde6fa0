#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/combat/waves/EnemyGroup.h"
#include "game/common/fights/Contracts.h"

class AudioEvent_;

// The bay of a ship that drops enemies: a group each time it is switched on, then it switches itself off. The ship's mind
// asks I_CzyMamJeszczeJednostki whether it is worth it.
class EnemyStatekSpawner : public Component, public I_CzyMamJeszczeJednostki {
public:
    using CompEnemyFromStatek = EnemyGroup;
    std::vector<CompEnemyFromStatek> DoWyboruWrogowie;   // whatever the level
    Ref<Object> PozycjaZrzutu;                  // where they fall out; none: here
    int IleMaBycZrzutow = 10;                   // groups it holds
    int IleJuzZrzucilem = 0;                    // in this life of the ship
    Ref<AudioEvent_> EnemySpawnSound;

    bool CzyMamJeszczeJednostki() const override;

    void OnEnable();
    void OnGivenBack(Pool&) { object->SetActive(false); }   // shot down while it dropped them

private:
    std::string LifeOfShip() const;
    Routine Drop(Ref<Object> kind, int count);
    std::string life;                           // when it dropped the last one
};
