#pragma once

#include <string>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/math/Vector.h"

// What an animator can do: layers of states, the clips they play and the ways between them. Authored.
struct AnimatorParameter {
    enum class Kind : uint8_t { Bool, Float, Trigger };
    std::string name;
    Kind kind = Kind::Float;
    float value = 0;
};

struct AnimatorMotion {
    std::string clip;
    Vector2 at;         // where it stands among the blended ones
    float speed = 1;
};

struct AnimatorState {
    std::string name;
    std::string clip;                     // or several, blended by one or two parameters
    std::vector<AnimatorMotion> blend;
    std::string blendX, blendY;
    float speed = 1;
    std::string speedBy;                  // a parameter that multiplies the speed
    std::string next;                     // state that follows at its end
    float nextFade = 0.1f;                // s
};

struct AnimatorTransition {
    struct Condition {
        std::string parameter;
        enum class Test : uint8_t { On, Off, Above, Below } test = Test::On;
        float value = 0;
    };
    std::string from;   // empty: from any other state
    std::string to;
    std::vector<Condition> when;
    float fade = 0.1f;      // s
    float after = -1;       // only once this part of the state's length has passed
};

struct AnimatorLayer {
    std::string name;
    float weight = 1;       // the first layer always counts fully
    bool additive = false;
    std::string start;      // empty: the first state
    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> transitions;
};

class AnimatorController : public Asset {
public:
    std::vector<AnimatorParameter> parameters;
    std::vector<AnimatorLayer> layers;
    Ref<ClipLibrary> library;
    Map<std::string, Clip> clips;   // its own, beside the library's

    const Clip* FindClip(const std::string& clip) const;
};
