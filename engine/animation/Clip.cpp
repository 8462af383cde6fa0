/*
 * Works out how long a clip is and which of its events a stretch of playing time passes, calls
 * such events as operations on an object's components, and looks up a controller's clips by name.
 * Times given to Pass are in clip lengths, while cues hold theirs in the unit of Length, so Pass
 * divides by it.
 */
#include "engine/animation/Clip.h"

#include "engine/animation/AnimatorController.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"

DESCRIBE(Clip, length, loop, tracks, pictures, events)
DESCRIBE(ClipLibrary, clips)
DESCRIBE_ENUM(AnimatorParameter::Kind, Bool, Float, Trigger)
DESCRIBE(AnimatorParameter, name, kind, value)
DESCRIBE(AnimatorMotion, clip, at, speed)
DESCRIBE(AnimatorState, name, clip, blend, blendX, blendY, speed, speedBy, next, nextFade)
DESCRIBE_ENUM(AnimatorTransition::Condition::Test, On, Off, Above, Below)
DESCRIBE(AnimatorTransition::Condition, parameter, test, value)
DESCRIBE(AnimatorTransition, from, to, when, fade, after)
DESCRIBE(AnimatorLayer, name, weight, additive, start, states, transitions)
DESCRIBE(AnimatorController, parameters, layers, library, clips)

float Clip::Length() const {
    if (length > 0) return length;
    float longest = 0;
    for (const auto& [target, properties] : tracks) {
        for (const auto& [property, curve] : properties) longest = std::max(longest, curve.Length());
    }
    for (const auto& [target, cues] : pictures) {
        // Only the last cue is looked at, so cues must be sorted by time; the same goes for the
        // events below.
        if (!cues.empty()) longest = std::max(longest, cues.back().time);
    }
    if (!events.empty()) longest = std::max(longest, events.back().time);
    return longest;
}

void Clip::Pass(float from, float to, bool inRounds, std::vector<std::string>& passed) const {
    // The stretch excludes its start and includes its end: if each call starts where the one
    // before ended, no event comes twice. An event at time 0 therefore needs a start below 0.
    if (events.empty() || to <= from) return;
    float whole = Length();
    // Without rounds only round 0 counts, so nothing comes after 1. A start just below 0 would
    // floor to -1, hence the max.
    int firstRound = inRounds ? std::max(FloorToInt(from), 0) : 0, lastRound = inRounds ? FloorToInt(to) : 0;
    for (int round = firstRound; round <= lastRound; ++round) {
        for (const Cue& event : events) {
            // Length 2 and an event at 0.5 give 0.25 in round 0 and 1.25 in round 1; from 0.9 to
            // 1.3 passes only the second. With length 0 events fall on the start of their round.
            float at = static_cast<float>(round) + (whole > 0 ? event.time / whole : 0);
            if (at > from && at <= to) passed.push_back(event.name);
        }
    }
}

void CallOperation(Object& object, const std::string& name, const Component& about) {
    bool called = false;
    for (const Component* component : std::vector<Component*>(object.Components())) {
        Ref<Component> still = const_cast<Component*>(component);
        const Operation* operation = still ? still->GetType().FindOperation(name) : nullptr;
        // The call below hands over no arguments, so operations that take some are passed over and
        // don't count as found.
        if (!operation || !operation->arguments.empty()) continue;
        // Set before the call: an operation that throws was still found, and gets its exception
        // logged instead of the warning. The remaining components are called all the same.
        called = true;
        try {
            operation->call(still.get(), nullptr);
        } catch (const std::exception& error) {
            Log::Exception(error, still.get());
        }
    }
    if (!called) Log::Warning("No component here has the operation " + name + " that an animation calls", &about);
}

const Clip* AnimatorController::FindClip(const std::string& clip) const {
    // The controller's own clip hides one of the same name in the library. Null when neither has
    // it.
    if (const Clip* own = clips.Find(clip)) return own;
    return library ? library->clips.Find(clip) : nullptr;
}

namespace {

// Stores a cue as an array of time and name, in that order; Write and Read must agree on it.
class CueValue : public ValueType {
public:
    CueValue() : ValueType(typeid(Cue), sizeof(Cue), false) {}
    void Copy(void* to, const void* from) const override { *static_cast<Cue*>(to) = *static_cast<const Cue*>(from); }
    void Write(JsonWriter& to, const void* value) const override {
        const auto& cue = *static_cast<const Cue*>(value);
        to.StartArray();
        to.Value(cue.time);
        to.Value(std::string_view(cue.name));
        to.EndArray();
    }
    void Read(const Json& from, void* value, Reading&) const override {
        *static_cast<Cue*>(value) = {from.At(0).AsFloat(), std::string(from.At(1).AsString())};
    }
};

}

const ValueType& Cue::OwnValue() {
    static const CueValue type;
    return type;
}
