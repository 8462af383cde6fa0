#pragma once

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

// On a shelf of the shop: who waits here, and who is being served.
class ObjQueueManager : public Component {
public:
    Map<Ref<Object>, float> clientsToPriority;   // how far from the shelf each one was when he came
    Ref<Object> Obslugiwany;                     // he is served; may be none
    bool MamKlienta = false;                     // somebody is

    void RegisterClient(Ref<Object> client);
    void UnregisterClient(Ref<Object> client);
    bool CzyMamKlienta() const { return MamKlienta; }
    void UstawMnieZeMnieObslugujesz(Ref<Object> client);
    void KonczObslugiwanieTegoKlienta(Ref<Object> client);
};
