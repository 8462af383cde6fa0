#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/AnimatorController.h"
#include "engine/object/Component.h"

class Bone;
class Skeleton;
class Slot;
struct BonePose;

// Plays the states of a controller on the skeleton of its object, or on the object and its children.
class Animator : public Component {
public:
    struct StateInfo {
        std::string_view name;
        int hash = 0;               // of "Layer.State"
        float normalizedTime = 0;   // in lengths; above 1 from the second round on
        float length = 0;           // s, at its present speed
        bool loop = false;
        bool Is(std::string_view wanted) const { return name == wanted; }
    };

    Ref<AnimatorController> controller;
    float speed = 1;
    bool realTime = false;
    bool alwaysAnimate = false;   // poses also where no camera looks; time and events go on in any case

    // `state` is a name or "Layer.Name"; layer -1 looks through all. A negative time keeps what plays already.
    void Play(std::string_view state, int layer = -1, float normalizedTime = -1);
    void PlayState(const std::string& state);   // from its beginning; for authored events
    void Play(int stateHash, int layer = -1, float normalizedTime = -1);
    void CrossFade(std::string_view state, float partOfLength, int layer = -1, float normalizedTime = 0);
    void CrossFadeSeconds(std::string_view state, float seconds, int layer = -1, float secondsIn = 0);

    void SetBool(std::string_view parameter, bool value) { SetFloat(parameter, value ? 1 : 0); }
    bool GetBool(std::string_view parameter) { return GetFloat(parameter) > 0.5f; }
    void SetFloat(std::string_view parameter, float value);
    float GetFloat(std::string_view parameter);
    void SetTrigger(const std::string& parameter) { SetFloat(parameter, 1); }

    int LayerCount() { return Ready() ? static_cast<int>(layers.size()) : 0; }
    int LayerIndex(std::string_view name);       // -1 when missing
    void SetLayerWeight(int layer, float weight);
    bool HasState(int layer, std::string_view state);
    bool HasState(int layer, int stateHash);
    StateInfo Current(int layer = 0);
    StateInfo Next(int layer = 0);               // while it fades; else without a name
    bool Fading(int layer = 0);

    void Advance(float seconds);                 // by 0 s: applies the pose at once
    void Rebind();                               // after children or components changed

    static int Hash(std::string_view fullName);
    static void AdvanceAll();                    // the engine's side: animators, then skeletons

    void OnEnable();
    void OnDisable();
    void OnGivenBack(Pool& pool);   // who is used again begins anew

private:
    // One number that clips move.
    struct Channel {
        float* number = nullptr;                     // of a bone, slot or component
        Ref<Component> holder;                       // whose memory the number is in
        Ref<Object> child;
        enum class Of : uint8_t { Number, X, Y, Z, Rotation, ScaleX, ScaleY, Active, Integer, Flag } of = Of::Number;
        bool relative = false, factor = false;       // to the setup pose
        bool returns = false;                        // to it, once no clip has it any more
        float setup = 0;
        bool driven = false;                         // by a clip in the last frame
        float Get() const;
        void Set(float value) const;
        // False: it has no such property.
        bool BindTo(Bone& bone, const BonePose& rest, const std::string& property);
        bool BindTo(Slot& slot, const std::string& property);
        bool BindTo(const Ref<Object>& moved, const std::string& property);
        bool BindToField(const Object& owner, const std::string& property);
    };
    struct PictureChannel {
        std::string slot;
        Ref<Component> sprite;
        const struct Field* field = nullptr;
        bool driven = false;
        std::string before;                          // what the slot showed until a clip took it
    };
    struct BoundClip {
        const Clip* clip;
        float length = 0;    // s
        std::vector<std::pair<const Curve*, int>> curves;
        std::vector<std::pair<const std::vector<Cue>*, int>> pictures;
    };
    struct Share {
        const std::string* clip;
        float speed, weight;
    };
    struct Playing {
        const AnimatorState* state = nullptr;
        float time = 0;      // normalised
        float last = -0.0001f;
    };
    struct Layer {
        const AnimatorLayer* data;
        float weight;
        Playing now, next;
        float fade = 0, fadeLength = 0;
        std::vector<float> frozen, frozenWeights;    // what showed when a fade was cut short by another
    };
    struct Sum {
        std::vector<float> value, weight;
        std::vector<std::pair<float, const std::string*>> pictures;
    };

    bool Ready();
    void Restart();   // all layers at their first states
    void Begin(Layer& layer, const AnimatorState& state, float time, float fade);
    bool FindState(std::string_view state, int hash, int& layer, const AnimatorState*& found);
    const std::vector<Share>& Shares(const AnimatorState& state);   // until it is asked again
    float StateLength(const AnimatorState& state);
    float StateSpeed(const AnimatorState& state);
    bool StateLoops(const AnimatorState& state) const;
    const BoundClip* Bind(const std::string& clip);   // a name of the controller's own
    const BoundClip* BindAnew(const std::string& clip);
    int BindChannel(const std::string& target, const std::string& property);
    int BindPicture(const std::string& target);
    void Step(Layer& layer, float seconds);
    void CheckTransitions(Layer& layer);
    void Collect(const Playing& playing, float weight, Sum& sum);
    void CollectEvents(Playing& playing);
    void ApplyPose();
    struct Pose {                  // what ApplyPose puts together; kept for its room
        Sum sum;
        std::vector<float> result;
        std::vector<bool> touched;
        std::vector<const std::string*> shown;
    } pose;
    void SwitchBack();
    void ShowPicture(PictureChannel& picture, const std::string& shown);
    void CallEvents();
    StateInfo Info(const Layer& layer, const Playing& playing);

    Ref<AnimatorController> built;
    Ref<Skeleton> skeleton;
    std::vector<Layer> layers;
    std::vector<std::pair<std::string, float>> parameters;
    std::vector<std::string> triggers;
    std::vector<Channel> channels;
    std::map<std::pair<std::string, std::string>, int> channelIndex;
    std::vector<PictureChannel> pictures;
    std::map<std::string, int> pictureIndex;
    std::map<std::string, BoundClip> clips;
    std::vector<std::pair<const std::string*, const BoundClip*>> asked;   // by where the controller has the name: a state asks often
    std::vector<std::string> due;    // events of this frame
    std::vector<Share> shares;       // kept for their room
};

// Plays clips on its object without a controller of its own: doors, timelines, small props. It brings an animator along.
class ClipPlayer : public Component {
public:
    Map<std::string, Clip> clips;    // the first one is the default
    bool playOnEnable = false;
    bool realTime = false;
    bool restsUnseen = false;        // stands still while no camera sees its object's picture

    void Play();                             // the first configured one
    void PlayNamed(const std::string& clip);
    void Stop();
    bool Playing();

    void OnEnable();
    void OnSeen();
    void OnUnseen();
    void OnDestroy() { Discard(made); }

private:
    Ref<Animator> ItsAnimator();
    Ref<Animator> animator;
    Ref<AnimatorController> made;    // of the clips
};
