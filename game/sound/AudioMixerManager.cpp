/*
 * Converts the player's effect and music volumes from a linear scale to decibels and sets them on
 * up to two mixers, at the start and whenever the settings report a change.
 */
#include "game/sound/AudioMixerManager.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/SoundMixer.h"
#include "engine/input/Haptics.h"
#include "engine/object/Describe.h"
#include "game/save/GameSettingsService.h"

DESCRIBE(AudioMixerManager, audioMixer1, audioMixer2)

void AudioMixerManager::OnEnable() { GameSettingsService::VolumesChanged.Add(this, &AudioMixerManager::ApplySettings); }
void AudioMixerManager::OnDisable() { GameSettingsService::VolumesChanged.Remove(this, &AudioMixerManager::ApplySettings); }

void AudioMixerManager::Start() {
    // Has to come before the first read of the volumes, so that migrated settings are the ones
    // applied.
    GameSettingsService::MigrateLegacyIfNeeded();
    ApplySettings();
}

void AudioMixerManager::ApplySettings() { UpdateMusicVolume(GameSettingsService::SfxVolume(), GameSettingsService::MusicVolume()); }

void AudioMixerManager::UpdateMusicVolume(float sfx, float Music) {
    // The lower bound keeps the logarithm finite: 0.001 gives -60 dB, 0.5 about -6 dB and 1 gives
    // 0 dB, so nothing is amplified.
    sfxVolume = std::clamp(sfx, 0.001f, 1.0f);
    musicVolume = std::clamp(Music, 0.001f, 1.0f);
    float effects = 20 * std::log10(sfxVolume), music = 20 * std::log10(musicVolume);
    if (audioMixer1) {
        audioMixer1->SetLevel("SfxVolume", effects);
        audioMixer1->SetLevel("VoiceFX", effects);
        audioMixer1->SetLevel("MusicVolume", music);
    }
    if (audioMixer2) {
        audioMixer2->SetLevel("SfxVolume", effects);
        audioMixer2->SetLevel("MusicVolume", music);
        audioMixer2->SetLevel("UiVolume", effects);
    }
    Haptics::enabled = GameSettingsService::VibrationEnabled();
}
