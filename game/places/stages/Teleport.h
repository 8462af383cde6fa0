#pragma once

#include "engine/animation/Tween.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"
#include "game/common/OnLayer.h"

class EfektRozw;
struct Contact;

// Brings the captain into a pirate ship, or takes him out of it: he steps in, is pulled onto it and is gone.
class Teleport : public Component {
public:
    Ref<Object> StartPoz;                    // where he is set down
    AuthoredEvent<> WszedlDoTeleportuE;      // he has gone through the way out
    LayerMask WarstwaGracza = LayerMask::Of({OnLayer::Hero});
    bool TeleportDoWychodzenia = false;      // it is a way out
    Ref<EfektRozw> EfektWielokrotny, EfektNaWejscie, EfektNaWejscie2, EfektNaWyjscieZTeleportu;   // again and again; he comes: at the teleport, where he appears; he is gone

    void EfektNaWyjscie(Ref<Object> player); // he arrives
    void OnTriggerBegin(const Contact& contact);
    void SetDown();

private:
    static void Flash(const Ref<Object>& captain);
    Routine Bursts();
    Ref<Object> playerTemp;                  // who is on his way
    Tween jump;                              // one at a time
};
