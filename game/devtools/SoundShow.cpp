/*
 * Lists all sound events and tunes as clickable rows, and shows what is heard as a row of bars.
 * Start builds the rows and bars and sets up a ship with a single room. Update then carries the
 * sliders and room toggles over to the mixer and to that room in every frame.
 */
#include "game/devtools/SoundShow.h"

#include "engine/audio/Sound.h"
#include "engine/data/Content.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Slider.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/RoomAcousticsManager.h"
#include "game/sound/AudioManager.h"
#include "game/sound/AudioMixerManager.h"
#include "game/sound/SimpleAudioEvent.h"

DESCRIBE(SoundShow, sounds, tunes, row, effects, music, side, rooms, room, bar)

void SoundShow::Start() {
    for (const Ref<SimpleAudioEvent>& event : Assets::FindAll<SimpleAudioEvent>("Sounds")) {
        // The label drops the part up to the first slash. Without a slash, find gives npos, and
        // adding 1 wraps to 0, so the whole name stays.
        AddRow(sounds, event->name.substr(event->name.find('/') + 1), "icons/speaker", [this, event] {
            bool isInterface = event->AcousticsSoundType == RoomAcousticsSoundType::Interface;
            // Interface sounds have no place in the world, so the side slider does not apply to
            // them.
            if (isInterface) event->Play(1, 1);
            else event->PlayInPoz({side->Value(), 0}, 1, 1);
        });
    }
    for (const std::string& path : Content::List("sounds/Muzyka", ".ogg")) {
        // Cuts off the first folder and the extension: "sounds/Muzyka/tytul.ogg" becomes
        // "Muzyka/tytul", the form LoadMusic is given below. The label then shows "tytul".
        std::string name = path.substr(path.find('/') + 1, path.rfind('.') - path.find('/') - 1);
        AddRow(tunes, name.substr(name.find('/') + 1), "icons/music", [name] { AudioManager::instance->LoadMusic(name, 0.3f); });
    }
    for (size_t i = 0; i < bars.size(); ++i) {
        bars[i] = i == 0 ? bar : Copy(bar->object, bar->object->Parent())->Get<RectTransform>();
        // Anchors each bar in the middle of its share of the width: the first at 0.5 / 24, the
        // last at 23.5 / 24.
        bars[i]->SetAnchors({(static_cast<float>(i) + 0.5f) / Bars, 0});
    }
    AudioManager::instance->LoadMusic("Muzyka/tytul", 0.5f);
    // Code that asks the ship manager for rooms finds just this one.
    Ref<ShipRooms> ship = new ShipRooms;
    ship->AllRoomsStatku = {room};
    object->GetOrAdd<MyShip_Manager>()->SO_ShipRooms = ship;
}

void SoundShow::AddRow(Ref<Object> list, const std::string& text, const char* icon, std::function<void()> clicked) {
    Ref<Object> one = Copy(Templates::Find(row), list);
    one->GetBelow<Label>()->SetText(text);
    one->FindChild("Icon")->Get<Picture>()->SetSprite(Sprite::Load(icon));
    one->Get<Button>()->clicked.Add(this, std::move(clicked));
}

void SoundShow::ShowSpectrum() {
    std::array<float, Bars> heard;
    Sound::Spectrum(heard);
    for (size_t i = 0; i < bars.size(); ++i) {
        // A bar jumps up at once but sinks by at most 1.5 per second, so a full one takes about
        // 0.67 s to empty.
        heights[i] = std::max(heard[i], heights[i] - 1.5f * Time::RealDelta());   // falls slowly
        bars[i]->SetSize({bars[i]->Size().x, 14 + 230 * heights[i]});
    }
}

void SoundShow::Update() {
    ShowSpectrum();
    if (AudioMixerManager::instance) AudioMixerManager::instance->UpdateMusicVolume(effects->Value(), music->Value());
    for (size_t i = 0; i < rooms.size(); ++i) {
        // The toggles must stand in the order of the profiles, beginning with Dry, because the
        // index is added to it.
        auto profile = static_cast<RoomAcousticsProfile>(static_cast<int>(RoomAcousticsProfile::Dry) + static_cast<int>(i));
        // Passing over the profile already set keeps the refresh to actual changes. This counts on
        // one toggle being on at a time; two would swap the profile in every frame.
        if (!rooms[i]->IsOn() || room->AcousticsProfile == profile) continue;
        room->AcousticsProfile = profile;
        if (RoomAcousticsManager::Instance) RoomAcousticsManager::Instance->ForceRefresh();
    }
}
