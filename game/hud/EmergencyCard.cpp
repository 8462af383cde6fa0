/*
 * Looks through the active rooms for a fire or a torn cable and shows one of them on a card with a
 * picture, a text and the room's title. The chosen room is kept between looks, so that a touch can
 * show it.
 */
#include "game/hud/EmergencyCard.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/interiors/Room.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(EmergencyCard, card, icon, fire, cable, what, where, ShowPlace, Look)

void EmergencyCard::Look() {
    Ref<RoomHazards> worst;   // a burning room before one with a torn cable
    for (const Ref<RoomHazards>& one : RoomHazards::ActiveRooms()) {
        // Among burning rooms the last in the list wins, among those with torn cables the first.
        if (one->HasFire()) worst = one;
        else if (!worst && one->State.Cables.size() > 0) worst = one;
    }
    const Ref<AudioEvent_>& lookHere = MyFunction::Shared()->SoundWykrzyknik;
    // Asked before the card is switched on, so the sound marks its appearance and isn't repeated
    // at each look while it stays.
    if (worst && !card->ActiveSelf() && lookHere) lookHere->Play(4, 1);
    card->SetActive(worst != nullptr);
    room = worst ? worst->object->Get<Room>() : nullptr;
    if (!worst) return;
    icon->SetSprite(worst->HasFire() ? fire : cable);
    what->SetText(Language::Text(worst->HasFire() ? "ShipFire" : "ShipCable"));
    where->SetText(Language::Text("_" + room->object->Get<RoomInfo>()->NameRoom + "_Tytul"));
}

void EmergencyCard::ShowPlace() {
    if (MyShip_Manager::instance) MyShip_Manager::instance->ShowRoom(room);
}
