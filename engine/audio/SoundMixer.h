#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"

// A channel of the mixer: what plays through it is louder or quieter together. Its level is the sum of three, so that
// none undoes another: the authored one, the one that the present snapshot asks for and the player's own setting.
class MixerGroup : public Asset {
public:
    float level = 0;             // decibels
    Ref<MixerGroup> parent;      // whose level counts as well
    std::string parameter;       // the name by which settings reach it: "MusicVolume"

    float Gain() const;          // a factor, parents included
    float Decibels() const;      // the same in decibels

private:
    friend class SoundMixer;
    friend class MixerSnapshot;
    float setting = 0, snapshot = 0;
};

// A set of groups whose levels the settings change by name.
class SoundMixer : public Asset {
public:
    std::vector<Ref<MixerGroup>> groups;

    bool SetLevel(const std::string& parameter, float decibels);          // false: no group has that name
    bool Level(const std::string& parameter, float& decibels) const;
};

// A state of all groups: quiet music during a jingle, muffled effects in the pause.
class MixerSnapshot : public Asset {
public:
    struct Level {
        Ref<MixerGroup> group;
        float level = 0;         // decibels; a group that no line names returns to 0
    };
    std::vector<Level> levels;

    void TransitionTo(float seconds) const;   // real time
    static Ref<MixerSnapshot> Current();      // the one last asked for

    // The engine's side.
    static void Advance(float realSeconds);
    static void Reset();
};
