#pragma once

#include <string>
#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class BoxCollider;
class BoxLife;
class FeedbackPlayer;
class LightSprite;
class Room;
class Room_DestrManager;

// What belongs to a room of the ship: its name, the blocks of its walls, its lights and its red alarm. It also blows up.
class RoomInfo : public Component {
public:
    static constexpr int Order = -20;              // before those who ask for its walls

    Ref<Room> RoomSkr;
    std::vector<Ref<BoxLife>> Sciany;              // its walls, those that an opening took aside too; saved by their number here
    std::vector<Ref<LightSprite>> Swiatla;         // those tagged "Light2d" come by themselves
    std::vector<Ref<FeedbackPlayer>> RedLight;     // the alarm: those tagged "RedLight"
    Ref<BoxCollider> WykrywaczWrogowKol;           // notices enemies
    std::string NameRoom;                          // of its template; the terms "_" + NameRoom + "_Tytul" and "_Opis" tell of it
    AuthoredEvent<Ref<BoxLife>> OnScianaRzozwEvent;   // a wall was destroyed
    Ref<Room_DestrManager> roomDestrManager;
    int MaxLife = 4;                               // of a whole wall
    bool LampkaAlarmowaWlaczona = false;           // the alarm is on

    void WlaczAlarm();
    void WylaczAlram();
    void WlaczAllLights();
    void WylaczAllLights();

    void WykrytoWroga(Ref<Object> kol);            // an enemy came in; now and then that blows up the room
    void EfektPrzedSxplozj();                      // announces it: a blast at one of its walls
    void RozwalPokojBezSprawdzaniaCzyMozna();      // at once
    void RozwalPokojBezSprawdzaniaCzyMozna(Vector3 explosionPosition);
    bool CzyTrwaNiszczenie() const { return ZaczynamExplozje; }   // it is just blowing up

    void OnScianaRozwalona(Ref<BoxLife> Sciana);
    void UpdateScianaInfo();                       // rooms were built or moved
    void PoChiwliSprawdzamCzyWylaczycAlarm();

    void OnCreate() { Inicjalizacja(); }
    void OnEnable();
    void OnDisable();

private:
    void Inicjalizacja();
    void AddWalls();
    Routine Exploduje();
    void NaKoniecEXplozji();
    bool ZaczynamExplozje = false;
};
