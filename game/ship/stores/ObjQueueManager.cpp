/*
 * Keeps the clients who wait at a shelf, with their distance from it on arrival, and apart from
 * them the one being served; serving neither needs nor ends a place in the list.
 */
#include "game/ship/stores/ObjQueueManager.h"

#include "engine/object/Describe.h"

DESCRIBE(ObjQueueManager)

void ObjQueueManager::RegisterClient(Ref<Object> client) {
    // A client who registers again keeps the distance measured the first time.
    if (!clientsToPriority.Contains(client)) clientsToPriority[client] = Distance(client->Position(), object->Position());
}

void ObjQueueManager::UnregisterClient(Ref<Object> client) {
    if (clientsToPriority.Remove(client) && client == Obslugiwany) MamKlienta = false;
}

void ObjQueueManager::UstawMnieZeMnieObslugujesz(Ref<Object> client) {
    Obslugiwany = client;
    MamKlienta = true;
}

void ObjQueueManager::KonczObslugiwanieTegoKlienta(Ref<Object> client) {
    if (client != Obslugiwany) return;
    MamKlienta = false;
    Obslugiwany = nullptr;
}
