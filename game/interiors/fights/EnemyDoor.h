#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/combat/waves/Bibl_Wrogow.h"

class Doors;
class DungeonCrator;
class SpriteRenderer;
class Vector3Var;

// A door that lets enemies out when the player comes near: one kind at a time, the next group once the last one is dead.
class DorrSpamujaceWrogow : public Component {
public:
    Ref<SpriteRenderer> Swiatelko;       // black: at rest; green: somebody comes; red: more are waiting
    Ref<Bibl_Wrogow> bibl_Wrogow;
    Ref<Doors> DorrsSkr;
    Ref<Vector3Var> PlayerPoz;
    int Seed = 0;                        // of the list
    bool StartOnEnable = false;          // armed at once, its place being the seed; else when a chain of rooms is ready

    std::vector<CompWroga> ListaWrogowDoZesp;              // still to come, the last one first
    std::vector<Ref<Object>> ListaZespamowanychWrogow;     // alive
    bool ograniczajJakStatekPiracki = false;               // keeps to the limit of enemies aboard
    bool WTrakcieSpamowania = false;                       // armed, or letting a group out

    Ref<Object> SpawnEnemyAt(Ref<Object> source, Vector3 position);
    Ref<Object> SpamEnemy(Ref<Object> source);             // above the door
    void SpamujWrogow() { StartRoutine(LetOut()); }

    void OnEnable();
    void OnDisable();
    void SprawdzCzyPlayerBlisko();
    void SprawdzCzyKoniec();

private:
    void Arm(int seed);
    void WaitForPlayer();
    void OnRoomsReady(Ref<DungeonCrator> rooms);
    void OnKilled(Ref<Object> enemy);
    bool RoomForMore() const;
    Routine LetOut();
    static void Kick(const Ref<Object>& enemy);
};
