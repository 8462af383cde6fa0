#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"

class ICollect;
class MyFunction;
class ToCoCiagnieNaLinie;
class ToCoNiose;

// Pulls what lies about to its object and collects it.
class ZbieraczLootow : public Component {
public:
    Ref<MyFunction> myFunction;
    float OdKierdyPrzyciaga = 4;        // world units
    LayerMask MaskaScian = LayerMask(0);   // what hides loot
    bool JestemPlayeram = true;         // the captain, not one of the crew
    Ref<ToCoNiose> ToCoNioseSkr;        // his hands: they may be full
    Ref<::ToCoCiagnieNaLinie> ToCoCiagnieNaLinie;   // and so may his tow lines
    float przyciaganieSpeed = 5;
    float timeToReachSet = 0.5f;        // s, at speed 1

    bool CanCollectLoot() const;
    void SprawdzajCoJakisCzas();
    void OnEnable();
    void OnDisable();

private:
    float Reach(const ICollect& collectable, bool dugOut) const;   // world units
    bool LiesBeyond(Object& loot, const ICollect& collectable) const;
    bool HasWayTo(Vector2 place, bool dugOut) const;
    bool WouldTake(Object& loot, const ICollect& collectable) const;
    bool HasRoom(const ICollect& collectable) const;
    void TellThatRopesAreFull(int lessons);   // at most so many
    Routine Pull(Ref<Object> loot);
    std::vector<Ref<Object>> ListaPrzyciaganych;   // on their way
    double hadRoom = 0;                // game time when his ropes last had
    bool amongPirates = false;         // on a ship that he can't fly around
};

// Can be collected while it is active.
class OnEnableAddToObiektyDoZebrania : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
    void OnDisable();
};
