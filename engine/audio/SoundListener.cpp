/*
 * Keeps enabled listeners in the order they were enabled; when the first is disabled, the next
 * takes its place.
 */
#include "engine/audio/SoundListener.h"

#include <vector>

#include "engine/object/Describe.h"

DESCRIBE(SoundListener)

namespace {
std::vector<Ref<SoundListener>> enabled;
}

Ref<SoundListener> SoundListener::Current() { return enabled.empty() ? nullptr : enabled.front(); }
void SoundListener::OnEnable() { enabled.emplace_back(this); }
void SoundListener::OnDisable() { std::erase(enabled, this); }
