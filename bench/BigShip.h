/*
 * Adds rooms to the ship by pressing the same placement buttons the builder offers, then tops up
 * the crew list to eight.
 */
#pragma once

#include <array>

#include "engine/object/Object.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"

// Whoever is aboard gets a ship of 30 rooms, put wherever one fits, and a crew of 8.
inline Ref<MyShip_Spamer> BuildABigShip() {
    constexpr size_t Rooms = 30, Crew = 8;
    Ref<MyShip_Spamer> builder = FindAny<MyShip_Spamer>();
    const std::array kinds{"KorytarzPionowy", "KorytarzPoziomy", "Magazyn", "Generator", "Kuchnia"};
    // A kind that leaves no button to press adds nothing in that round, hence the limit of 200
    // tries; the ship may then end with fewer than 30 rooms.
    for (size_t i = 0; builder->ListaZespRooms.size() < Rooms && i < 200; ++i) {
        builder->EdytorMyShipSkr->WlaczEdytorDoklejaniaDanegoPokoju(builder->EdytorMyShipSkr->GetIndexFromName(kinds[i % kinds.size()]));
        if (!builder->Buttons().empty()) builder->Buttons()[i % builder->Buttons().size()]->Get<Iko_Plus_PartStatek>()->OnKlikniety();
    }
    while (ZalogaManager::instance->Zespamowani.size() < Crew) ZalogaManager::instance->SpamujZaloganta(ZalogaManager::TrzoeNowegoZaloganta());
    return builder;
}
