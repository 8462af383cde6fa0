/*
 * Answers a body entering the trigger during an attack on the ship: it sets off the effects and,
 * at higher levels, passes the intruder to the room.
 */
#include "game/combat/damage/RoomEnemyWykrywacz.h"

#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "game/effects/EfektRozw.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(RoomEnemyWykrywacz, MaskaNaKtoraReaguje, TagNaKtoryReaguje, RoomInfoSkr, Efekt)

void RoomEnemyWykrywacz::Start() {
    if (!RoomInfoSkr) RoomInfoSkr = object->GetAbove<RoomInfo>();
}

void RoomEnemyWykrywacz::OnTriggerBegin(const Contact& contact) {
    constexpr int LastQuietLevel = 9;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    bool attacked = ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek;
    // All must fit: the attack, the layer and, unless it is empty, the tag.
    if (!attacked || !MaskaNaKtoraReaguje.Has(contact.object->layer) || (!TagNaKtoryReaguje.empty() && contact.object->tag != TagNaKtoryReaguje)) return;
    for (const Ref<EfektRozw>& effect : Efekt) {
        if (effect) effect->RozwalTo(object->Position());
    }
    // Up to level 9 only the effects play, and the same holds when no room was found.
    if (RoomInfoSkr && DataCr::instance && DataCr::instance->InstDataKlas->Level > LastQuietLevel) RoomInfoSkr->WykrytoWroga(Ref<Object>(contact.object));
}
