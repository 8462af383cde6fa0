#pragma once

#include "engine/object/Component.h"
#include "game/interiors/ConnectionPoint.h"

class AudioEvent_;
class MyShip_Spamer;
class Room;

// The plus at a door where a room fits: pressed, it puts the room there.
class Iko_Plus_PartStatek : public Component {
public:
    Ref<MyShip_Spamer> MyShipSpamer;
    Ref<Room> RoomNaScenie;                                  // the room it marks, and the door there
    Ref<ConnectionPoint> WybranyDorrNaScenie;
    Ref<Room> RoomPrefab;                                    // what is built or moved, and its door that will join
    Ref<ConnectionPoint> WybranyDorrWPrefabie;
    Ref<AudioEvent_> Clicked, SoundOnTap;                    // before and after

    void Ustaw(Ref<Room> roomNaScenie, Ref<ConnectionPoint> wybranyDorrNaScenie, Ref<Room> roomPrefab, Ref<ConnectionPoint> wybranyDorrWprefabie,
               Ref<MyShip_Spamer> myShipSpamer);
    void UstawMove(Ref<Room> roomToMove, Ref<Room> roomNaScenie, Ref<ConnectionPoint> wybranyDorrNaScenie,
                   Ref<ConnectionPoint> wybranyDorrWPrzesuwanymPokoju, Ref<MyShip_Spamer> myShipSpamer);
    void OnKlikniety();
    static float Width(Vector2 view);                        // world units, as wide as a thumb needs it when so much is shown

    void OnCreate();
    void LateUpdate();

private:
    float Apart() const;                                     // world units up to the middle of the nearest other one
    Vector3 drawn;
    Ref<Room> _roomToMove;                                   // none: a new room
};
