#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Room;

// Puts the reward of an interior into the room after the start room: sleepers' pods, fuel and building tokens. Players of the first areas
// get an arrow once they are near.
class DodatkowyPokoj : public Component {
public:
    bool enableFeature = true;
    int IlePokokoiZKomoraHibernacyjna = 0;     // pods
    int IlePokoiZPaliwem = 0;                  // fuel
    int tokens = 0;
    Ref<Object> Komora, Paliwo, token;         // templates of them

    void OnDungeonCreated(std::vector<Ref<Room>>& ZespamowanePokoje);
    void SpamujBezPokoi(const std::vector<Ref<Room>>& rooms);   // into the first of these

private:
    Routine SpamujWPokojachKomore(Ref<Room> room);
    Routine SpamujWPokojach(Ref<Object> source, Ref<Room> room);
    Routine StrzalkaNaKomore(Ref<Object> objZespamowany);
    static Ref<Object> Put(const Ref<Object>& source, const Ref<Room>& room);
    bool pointed = false;                      // at a pod: once is enough
};
