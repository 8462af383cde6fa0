#include "game/ship/layout/Iko_Plus_PartStatek.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/sound/AudioEvent_.h"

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
    float nearest = Infinity;
    for (const Ref<Object>& other : MyShipSpamer->Buttons()) {
        if (other && other != object) nearest = std::min(nearest, Distance(other->Position(), object->Position()));
    }
    return nearest;
}

void Iko_Plus_PartStatek::LateUpdate() {
    constexpr float Wide = 2.7f;   // world units, as it is drawn
    const Ref<Camera> camera = Camera::Main();
    if (!Engine::IsPhone() || !camera || !MyShipSpamer) return;
    const Vector2 view = camera->ShownSize();
    object->SetLocalScale(drawn * (std::max(Wide, std::min(Thumb * std::min(view.x, view.y), 0.95f * Apart())) / Wide));
}
