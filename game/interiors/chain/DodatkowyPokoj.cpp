/*
 * Once an interior is built, copies pods, fuel and tokens to the centre of its second room. Each
 * copy has its own routine, which waits a frame before it calls Put. The first pod that comes out
 * also starts a routine that watches the player's distance and adds the arrow. With fewer than two
 * rooms nothing is placed.
 */
#include "game/interiors/chain/DodatkowyPokoj.h"

#include <utility>

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/common/Values.h"
#include "game/hints/PointerManager.h"
#include "game/interiors/Room.h"
#include "game/save/DataCr.h"

DESCRIBE(DodatkowyPokoj, enableFeature, IlePokokoiZKomoraHibernacyjna, IlePokoiZPaliwem, tokens, Komora, Paliwo, token, OnDungeonCreated)

void DodatkowyPokoj::OnDungeonCreated(std::vector<Ref<Room>>& rooms) {
    if (enableFeature && rooms.size() > 1) SpamujBezPokoi({rooms.begin() + 1, rooms.end()});
}

void DodatkowyPokoj::SpamujBezPokoi(const std::vector<Ref<Room>>& rooms) {
    for (int i = 0; i < IlePokokoiZKomoraHibernacyjna; ++i) StartRoutine(SpamujWPokojachKomore(rooms.front()));
    for (int i = 0; i < IlePokoiZPaliwem; ++i) StartRoutine(SpamujWPokojach(Paliwo, rooms.front()));
    for (int i = 0; i < tokens; ++i) StartRoutine(SpamujWPokojach(token, rooms.front()));
}

Ref<Object> DodatkowyPokoj::Put(const Ref<Object>& source, const Ref<Room>& room) {
    if (!source || !room) return nullptr;
    Ref<Object> made = Copy(source, room->GetBounds().center);
    made->SetParent(room->object);
    return made;
}

// The room comes by value because the routine goes on a frame later, when the list that
// OnDungeonCreated made for the call is gone.
Routine DodatkowyPokoj::SpamujWPokojachKomore(Ref<Room> room) {
    co_await NextFrame();
    Ref<Object> pod = Put(Komora, room);
    // The flag is set only if a pod was made, so a Put that gives null leaves the arrow to the
    // next pod.
    if (pod && !std::exchange(pointed, true)) StartRoutine(StrzalkaNaKomore(pod));
}

Routine DodatkowyPokoj::SpamujWPokojach(Ref<Object> source, Ref<Room> room) {
    co_await NextFrame();
    Put(source, room);
}

Routine DodatkowyPokoj::StrzalkaNaKomore(Ref<Object> pod) {
    constexpr int LastHelpedLevel = 10;
    constexpr float Near = 8;
    co_await NextFrame();
    if (DataCr::instance && DataCr::instance->InstDataKlas->Level > LastHelpedLevel) co_return;
    do {
        co_await Seconds(1);
        // Looked at again after each wait, as the pod can go away or be towed during that second.
        if (!pod || pod->layer == OnLayer::TowLine) co_return;   // it hangs behind him already
    } while (Distance(pod->Position().XY(), MyFunction::Shared()->PlayerPoz->position.XY()) >= Near);
    if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->AddPointer(pod, pointers->RegularArrow, true, true, true, 0.05f, false, false);
}
