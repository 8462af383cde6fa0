/*
 * A button that remembers two doors which fit together, hands them to MyShip_Spamer when pressed,
 * and keeps itself wide enough for a thumb. Ustaw or UstawMove has to come before a press, which
 * uses MyShipSpamer without asking for it.
 */
#include "game/ship/layout/Iko_Plus_PartStatek.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "game/common/AudioEvent_.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/MyShip_Spamer.h"

DESCRIBE(Iko_Plus_PartStatek, Clicked, SoundOnTap, OnKlikniety)

void Iko_Plus_PartStatek::Ustaw(Ref<Room> roomNaScenie, Ref<ConnectionPoint> wybranyDorrNaScenie, Ref<Room> roomPrefab,
                                Ref<ConnectionPoint> wybranyDorrWprefabie, Ref<MyShip_Spamer> myShipSpamer) {
    RoomNaScenie = roomNaScenie;
    WybranyDorrNaScenie = wybranyDorrNaScenie;
    RoomPrefab = roomPrefab;
    WybranyDorrWPrefabie = wybranyDorrWprefabie;
    MyShipSpamer = myShipSpamer;
    _roomToMove = nullptr;
}

void Iko_Plus_PartStatek::UstawMove(Ref<Room> roomToMove, Ref<Room> roomNaScenie, Ref<ConnectionPoint> wybranyDorrNaScenie,
                                    Ref<ConnectionPoint> wybranyDorrWPrzesuwanymPokoju, Ref<MyShip_Spamer> myShipSpamer) {
    Ustaw(roomNaScenie, wybranyDorrNaScenie, roomToMove, wybranyDorrWPrzesuwanymPokoju, myShipSpamer);
    // After Ustaw, which clears it; the other way round the press would build a new room.
    _roomToMove = roomToMove;
}

void Iko_Plus_PartStatek::OnKlikniety() {
    if (Clicked) Clicked->Play(1, 1);
    // Pressing takes this button away: what it calls must not live in it.
    Ref<Room> onShip = RoomNaScenie, room = RoomPrefab;
    Ref<ConnectionPoint> door = WybranyDorrNaScenie, its = WybranyDorrWPrefabie;
    if (_roomToMove) MyShipSpamer->NaClickMoveButton(room, onShip, door, its);
    else MyShipSpamer->NaClickButton(onShip, door, room, its);
    if (SoundOnTap) SoundOnTap->Play(1, 1);
}

void Iko_Plus_PartStatek::OnCreate() { drawn = object->LocalScale(); }

float Iko_Plus_PartStatek::Apart() const {
    // A button on its own gets Infinity, so that only Width limits it.
    float nearest = Infinity;
    for (const Ref<Object>& other : MyShipSpamer->Buttons()) {
        if (other && other != object) nearest = std::min(nearest, Distance(other->Position(), object->Position()));
    }
    return nearest;
}

static constexpr float Drawn = 2.7f;   // world units

float Iko_Plus_PartStatek::Width(Vector2 view) {
    constexpr float Thumb = 0.118f;   // 8 mm, in parts of a phone's shorter side
    // A phone that shows 40 x 30 units gives 0.118 * 30 = 3.54; at 20 x 10 it would be 1.18, so
    // 2.7 stays.
    return Engine::IsPhone() ? std::max(Drawn, Thumb * std::min(view.x, view.y)) : Drawn;
}

void Iko_Plus_PartStatek::LateUpdate() {
    const Ref<Camera> camera = Camera::Main();
    // Counted from the scale at creation, so it doesn't add up over frames. With Width 3.54 and a
    // neighbour 3 away it is 0.95 * 3 = 2.85, a scale of 1.06. Never below the drawn size, however
    // near the neighbour.
    if (camera && MyShipSpamer) object->SetLocalScale(drawn * (std::max(Drawn, std::min(Width(camera->ShownSize()), 0.95f * Apart())) / Drawn));
}
