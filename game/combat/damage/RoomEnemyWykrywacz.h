#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class EfektRozw;
class RoomInfo;
struct Contact;

// On a trigger that fills a room of the ship, below the room: notices who breaks in during an attack. From the tenth zone
// on the room is told, and may blow itself up together with him.
class RoomEnemyWykrywacz : public Component {
public:
    LayerMask MaskaNaKtoraReaguje = LayerMask(0);   // whom it notices
    std::string TagNaKtoryReaguje;                  // only with this tag; empty: anybody
    Ref<RoomInfo> RoomInfoSkr;                      // none: the one above it
    std::vector<Ref<EfektRozw>> Efekt;

    void Start();
    void OnTriggerBegin(const Contact& contact);
};
