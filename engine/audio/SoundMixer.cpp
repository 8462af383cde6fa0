/*
 * Works out how loud mixer groups are and fades them between snapshots. TransitionTo only writes
 * down where each group starts and where it should end; Advance, called with real time, moves the
 * groups' snapshot part along. Decibels adds that part to the authored level and the setting, then
 * does the same for the parents. One list of fades serves all mixers, so a new transition replaces
 * the one under way.
 */
#include "engine/audio/SoundMixer.h"

#include <cmath>

#include "engine/math/Math.h"
#include "engine/object/Describe.h"

DESCRIBE(MixerGroup, level, parent, parameter)
DESCRIBE(SoundMixer, groups)
DESCRIBE(MixerSnapshot::Level, group, level)
DESCRIBE(MixerSnapshot, levels)

namespace {

constexpr float Silence = -80;   // decibels

// Groups on their way from one snapshot to the next.
struct Fade {
    Ref<MixerGroup> group;
    float from, to;
};
std::vector<Fade> fades;
float fadeTime = 0, fadeLength = 0;
Ref<MixerSnapshot> current;

}

float MixerGroup::Decibels() const {
    float sum = level + setting + snapshot;
    // Adding decibels multiplies gains: -6 under a parent at -6 gives -12, about a quarter. The
    // parents must not form a circle, or this never ends.
    return parent ? sum + parent->Decibels() : sum;
}

float MixerGroup::Gain() const {
    float decibels = Decibels();
    // At -80 and below the gain is exactly 0; above that, -20 gives 0.1.
    return decibels <= Silence ? 0 : std::pow(10.0f, decibels / 20);
}

bool SoundMixer::SetLevel(const std::string& parameter, float decibels) {
    bool found = false;
    for (const Ref<MixerGroup>& group : groups) {
        if (!group || group->parameter != parameter) continue;
        // No break here: several groups may share a parameter, and all of them get the level.
        group->setting = decibels;
        found = true;
    }
    return found;
}

bool SoundMixer::Level(const std::string& parameter, float& decibels) const {
    for (const Ref<MixerGroup>& group : groups) {
        if (!group || group->parameter != parameter) continue;
        // The setting alone, without the authored level or the snapshot's part, so it gives back
        // what SetLevel stored.
        decibels = group->setting;
        return true;
    }
    return false;
}

void MixerSnapshot::TransitionTo(float seconds) const {
    // Groups that only the snapshot before named return to 0.
    std::vector<Fade> next;
    for (const Fade& fade : fades) {
        // Starts from the present value, so a transition that interrupts another doesn't jump.
        if (fade.group) next.push_back({fade.group, fade.group->snapshot, 0});
    }
    for (const Level& wanted : levels) {
        if (!wanted.group) continue;
        auto known = std::find_if(next.begin(), next.end(), [&](const Fade& fade) { return fade.group == wanted.group; });
        if (known != next.end()) known->to = wanted.level;
        else next.push_back({wanted.group, wanted.group->snapshot, wanted.level});
    }
    fades = std::move(next);
    fadeTime = 0;
    fadeLength = seconds;
    current = const_cast<MixerSnapshot*>(this);
}

Ref<MixerSnapshot> MixerSnapshot::Current() { return current; }

void MixerSnapshot::Advance(float realSeconds) {
    // Not >=, because a transition of 0 seconds has both at 0 and still needs one pass to take
    // effect.
    if (fadeTime > fadeLength) return;
    fadeTime += realSeconds;
    float part = fadeLength > 0 ? Clamp01(fadeTime / fadeLength) : 1;
    for (Fade& fade : fades) {
        if (fade.group) fade.group->snapshot = Lerp(fade.from, fade.to, part);
    }
}

void MixerSnapshot::Reset() {
    // The groups keep their snapshot part themselves, so clearing the list alone would leave them
    // at their last level.
    for (Fade& fade : fades) {
        if (fade.group) fade.group->snapshot = 0;
    }
    fades.clear();
    fadeTime = fadeLength = 0;
    current = nullptr;
}
