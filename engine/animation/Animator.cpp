/*
 * Moves bones, slot colours, objects and component fields along the curves of clips, which layered
 * state machines choose. AdvanceAll steps the layers of each live animator, mixes their clips into
 * one value per channel, writes these values and then calls the events that were passed on the
 * way. Clips are bound when first asked for, to indexes into channel tables shared by the whole
 * animator, so those tables have to be dropped together. Play and the fades change only what a
 * layer remembers; the pose follows at the next Advance. The clip player at the end uses the same
 * machinery with a controller it builds from bare clips.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE(Animator, controller, speed, realTime, alwaysAnimate, PlayState, SetTrigger)
DESCRIBE(ClipPlayer, clips, playOnEnable, realTime, restsUnseen, Play, PlayNamed, Stop)

namespace {

// Enabled animators in the order they were enabled. One that is disabled leaves an empty reference
// in its place, since AdvanceAll may be walking the list by index at that moment; AdvanceAll
// sweeps these out after its walk.
std::vector<Ref<Animator>> animators;

}

// --- Numbers that clips move

float Animator::Channel::Get() const {
    switch (of) {
        case Of::Number: return *number;
        case Of::X: return child->LocalPosition().x;
        case Of::Y: return child->LocalPosition().y;
        case Of::Z: return child->LocalPosition().z;
        case Of::Rotation: return child->LocalEulerAngles().z;
        case Of::ScaleX: return child->LocalScale().x;
        case Of::ScaleY: return child->LocalScale().y;
        case Of::Active: return child->ActiveSelf() ? 1 : 0;
        // BindToField stores the address of an int or a bool in this float pointer, so it has to
        // be cast back before it is read.
        case Of::Integer: return static_cast<float>(*reinterpret_cast<int*>(number));
        case Of::Flag: return *reinterpret_cast<bool*>(number) ? 1 : 0;
    }
    return 0;
}

void Animator::Channel::Set(float value) const {
    // Memory behind number belongs to holder, a component or the skeleton, so the pointer counts
    // only while holder is alive. Channels without number go through child instead.
    if (number ? !holder : !child) return;   // it is gone
    // The setters take whole vectors, so the axes that this channel does not move are read first
    // and written back unchanged.
    Vector3 position = child ? child->LocalPosition() : Vector3(), scale = child ? child->LocalScale() : Vector3();
    switch (of) {
        case Of::Number:
            *number = value;
            if (child) child->SetLocalScale(scale);   // a canvas above it draws anew
            break;
        case Of::X: child->SetLocalPosition({value, position.y, position.z}); break;
        case Of::Y: child->SetLocalPosition({position.x, value, position.z}); break;
        case Of::Z: child->SetLocalPosition({position.x, position.y, value}); break;
        case Of::Rotation: {
            Vector3 angles = child->LocalEulerAngles();
            child->SetLocalEulerAngles({angles.x, angles.y, value});
            break;
        }
        case Of::ScaleX: child->SetLocalScale({value, scale.y, scale.z}); break;
        case Of::ScaleY: child->SetLocalScale({scale.x, value, scale.z}); break;
        case Of::Active: child->SetActive(value > 0.5f); break;
        case Of::Integer: *reinterpret_cast<int*>(number) = RoundToInt(value); break;
        case Of::Flag: *reinterpret_cast<bool*>(number) = value > 0.5f; break;
    }
}

// Binds a part of a bone. Curves for x, y and rotation are offsets from the rest pose and those
// for scale are multipliers of it, which Collect works out. The pointer leads into the skeleton's
// own bones, so it has to be dropped when the skeleton is rebuilt.
bool Animator::Channel::BindTo(Bone& bone, const BonePose& rest, const std::string& property) {
    const std::pair<const char*, float BonePose::*> parts[] = {
        {"x", &BonePose::x}, {"y", &BonePose::y}, {"rotation", &BonePose::rotation}, {"scaleX", &BonePose::scaleX}, {"scaleY", &BonePose::scaleY}};
    for (auto [name, part] : parts) {
        if (property != name) continue;
        number = &(bone.local.*part);
        setup = rest.*part;
        factor = property.starts_with("scale");
        relative = !factor;
        returns = true;
    }
    return number != nullptr;
}

// A slot's colour is taken from the curve as it stands: unlike for a bone, relative, factor and
// returns are not turned on here.
bool Animator::Channel::BindTo(Slot& slot, const std::string& property) {
    const std::pair<const char*, float Color::*> parts[] = {{"r", &Color::r}, {"g", &Color::g}, {"b", &Color::b}, {"a", &Color::a}};
    for (auto [name, part] : parts) {
        if (property == name) number = &(slot.color.*part), setup = slot.data->color.*part;
    }
    return number != nullptr;
}

// A pose, or a field of one of its components: "SpriteRenderer.color.a".
bool Animator::Channel::BindTo(const Ref<Object>& moved, const std::string& property) {
    const std::pair<const char*, Of> parts[] = {
        {"x", Of::X}, {"y", Of::Y}, {"z", Of::Z}, {"rotation", Of::Rotation}, {"scaleX", Of::ScaleX}, {"scaleY", Of::ScaleY}, {"active", Of::Active}};
    const auto part = std::ranges::find(parts, property, [](const auto& one) { return one.first; });
    if (part != std::end(parts)) of = part->second;
    else if (!BindToField(*moved, property)) return false;
    // Fields keep the object too, because Set touches its scale after writing a float.
    child = moved;
    // The rest value is what the object holds at the moment of binding. Get needs the kind and the
    // child or number, so this has to come last.
    setup = Get();
    return true;
}

// Splits the path at its dots. "SpriteRenderer.color.a" gives the component SpriteRenderer, the
// field color and the part a, which is at 3 in "rgba", so number points three floats past the
// start of the field. The path fails without a dot, and when the component or the field does not
// exist.
bool Animator::Channel::BindToField(const Object& owner, const std::string& property) {
    const size_t dot = property.find('.');
    if (dot == std::string::npos) return false;
    const Ref<Component> component = owner.Get(property.substr(0, dot));
    const std::string name = property.substr(dot + 1);
    const size_t last = name.find('.');
    const Field* field = component ? component->GetType().FindField(name.substr(0, last)) : nullptr;
    if (!field) return false;
    const std::type_info& kind = field->value->cpp;
    const std::string_view parts = kind == typeid(Color) ? "rgba" : kind == typeid(Vector3) ? "xyz" : kind == typeid(Vector2) ? "xy" : "";
    const std::string_view part = last == std::string::npos ? std::string_view() : std::string_view(name).substr(last + 1);
    // Just one letter is accepted; without the test of the size, "rg" would be found in "rgba" and
    // pass for r.
    const size_t at = part.size() == 1 ? parts.find(part[0]) : std::string_view::npos;
    // A float, int or bool is moved as a whole. A colour or vector needs its letter, and a plain
    // number must not have one.
    const bool whole = part.empty() && (kind == typeid(float) || kind == typeid(int) || kind == typeid(bool));
    if (!whole && at == std::string_view::npos) return false;
    holder = component;
    number = reinterpret_cast<float*>(reinterpret_cast<std::byte*>(component.get()) + field->offset) + (whole ? 0 : at);
    if (kind == typeid(int)) of = Of::Integer;
    if (kind == typeid(bool)) of = Of::Flag;
    return true;
}

// Gives the index of the channel for a target and property, or -1. The entry is made with -1
// before the search, so a target that cannot be found is warned about once and then skipped until
// the next Rebind.
int Animator::BindChannel(const std::string& target, const std::string& property) {
    auto [known, fresh] = channelIndex.try_emplace({target, property}, -1);
    if (!fresh) return known->second;
    Channel channel;
    channel.holder = skeleton;
    Bone* bone = skeleton ? skeleton->FindBone(target) : nullptr;
    Slot* slot = skeleton && !bone ? skeleton->FindSlot(target) : nullptr;
    // Bones come before slots and slots before child objects. A bone or slot that lacks the
    // property still lets a child object of the same name have it.
    bool found = bone ? channel.BindTo(*bone, skeleton->Setup(*bone), property) : slot && channel.BindTo(*slot, property);
    if (const Ref<Object> child = found ? nullptr : object->FindChild(target)) {
        found = channel.BindTo(child, property);
        channel.returns = skeleton && channel.of == Channel::Of::Active;   // such as teeth that hurt while they snap
    }
    if (!found) {
        Log::Warning(controller->name + ": nothing to move at \"" + target + "\" " + property, this);
        return -1;
    }
    channels.push_back(channel);
    return known->second = static_cast<int>(channels.size()) - 1;
}

// Like BindChannel, but for pictures: a slot of the skeleton, or else the sprite field of a
// child's component. A target with neither gives -1 without a warning.
int Animator::BindPicture(const std::string& target) {
    auto [known, fresh] = pictureIndex.try_emplace(target, -1);
    if (!fresh) return known->second;
    PictureChannel channel;
    if (skeleton && skeleton->FindSlot(target)) {
        channel.slot = target;
    } else if (Ref<Object> child = object->FindChild(target)) {
        for (const char* type : {"SpriteRenderer", "Picture"}) {
            // The first of the two types that the child has is taken, so SpriteRenderer goes
            // before Picture.
            if (!channel.sprite) channel.sprite = child->Get(type);
        }
        if (channel.sprite) channel.field = channel.sprite->GetType().FindField("sprite");
    }
    if (channel.slot.empty() && !channel.field) return -1;
    pictures.push_back(channel);
    return known->second = static_cast<int>(pictures.size()) - 1;
}

// A short cut that compares the addresses of names instead of their text. It needs names that stay
// alive and in place as long as the bindings do, as those within the controller's states; a
// temporary string could leave its address to another name, which would then get the wrong clip.
const Animator::BoundClip* Animator::Bind(const std::string& name) {
    for (auto [text, clip] : asked) {
        if (text == &name) return clip;
    }
    const BoundClip* clip = BindAnew(name);
    asked.emplace_back(&name, clip);
    return clip;
}

const Animator::BoundClip* Animator::BindAnew(const std::string& name) {
    if (auto known = clips.find(name); known != clips.end()) return known->second.clip ? &known->second : nullptr;
    // The entry is made before the clip is known, so a missing clip stays as an entry without one
    // and is neither searched nor warned about again. Pointers to these entries are kept in asked
    // and handed out, so entries must not move when others are added.
    BoundClip& bound = clips[name];
    bound.clip = controller->FindClip(name);
    // The controller's own clips hide those of the same name in the skeleton.
    if (!bound.clip && skeleton && skeleton->data) bound.clip = skeleton->data->FindClip(name);
    if (!bound.clip) {
        // An empty name is a state that has no clip, which is no mistake.
        if (!name.empty()) Log::Warning(controller->name + " has no clip " + name, this);
        return nullptr;
    }
    bound.length = bound.clip->Length();
    for (const auto& [target, properties] : bound.clip->tracks) {
        for (const auto& [property, curve] : properties) {
            // Curves with nothing to move are left out, so every index stored here is a valid one.
            // The curve itself stays in the clip and is pointed to.
            if (int channel = BindChannel(target, property); channel >= 0) bound.curves.emplace_back(&curve, channel);
        }
    }
    for (const auto& [target, cues] : bound.clip->pictures) {
        if (int channel = BindPicture(target); channel >= 0) bound.pictures.emplace_back(&cues, channel);
    }
    return &bound;
}

// --- Getting ready

bool Animator::Ready() {
    if (!controller) return false;
    // A changed controller is noticed here, at the next order or question, so assigning the field
    // is enough. Everything bound or playing points into the old one's data and has to be made
    // anew.
    if (built != controller) {
        built = controller;
        Restart();
        Rebind();
    }
    if (skeleton) skeleton->Valid();   // were it built while a clip is bound, all would have to be bound anew
    return true;
}

// Puts parameters, layer weights and states back to what the controller says. The layers keep
// pointers into the controller's lists, so those must not be changed in size while it is in use.
void Animator::Restart() {
    parameters.clear();
    triggers.clear();
    for (const AnimatorParameter& parameter : controller->parameters) {
        parameters.emplace_back(parameter.name, parameter.value);
        if (parameter.kind == AnimatorParameter::Kind::Trigger) triggers.push_back(parameter.name);
    }
    layers.clear();
    for (const AnimatorLayer& data : controller->layers) {
        Layer layer{&data, data.weight, {}, {}, 0, 0, {}, {}};
        for (const AnimatorState& state : data.states) {
            // The first state is taken for a start and replaced when the one named by start turns
            // up, so a wrong or missing start name still leaves the layer with its first state.
            if (!layer.now.state || state.name == data.start) layer.now.state = &state;
        }
        layers.push_back(std::move(layer));
    }
}

void Animator::OnGivenBack(Pool&) {
    // An animator that comes back from its pool begins afresh but keeps its bindings; before the
    // first Ready there is nothing to reset.
    if (built) Restart();
}

void Animator::SwitchBack() {
    for (Channel& channel : channels) {
        // Undoes what clips switched on or off about a figure, since no ApplyPose will do so once
        // the channels are gone or the animator is disabled. Clearing driven keeps a second call
        // from setting the object again.
        if (channel.of == Channel::Of::Active && channel.returns && std::exchange(channel.driven, false)) channel.Set(channel.setup);
    }
}

// Bound clips hold indexes into channels and pictures, and asked holds pointers to bound clips, so
// all of them go at once. The layers are left alone: the states play on and their clips are bound
// again when next needed. SwitchBack has to come first, while the channels still exist.
void Animator::Rebind() {
    SwitchBack();
    channels.clear();
    channelIndex.clear();
    pictures.clear();
    pictureIndex.clear();
    clips.clear();
    asked.clear();
    skeleton = object->Get<Skeleton>();
}

void Animator::OnEnable() {
    animators.emplace_back(this);
    if (Ref<Skeleton> itsSkeleton = object->Get<Skeleton>()) {
        // Removed first so that enabling again does not connect it twice. OnDisable leaves the
        // connection, so the bindings are also dropped when the skeleton is rebuilt in the
        // meantime.
        itsSkeleton->rebuilt.Remove(this, &Animator::Rebind);
        itsSkeleton->rebuilt.Add(this, &Animator::Rebind);
    }
}

void Animator::OnDisable() {
    auto place = std::find(animators.begin(), animators.end(), Ref<Animator>(this));
    // Emptied rather than erased, which would shift the animators behind it under a running
    // AdvanceAll.
    if (place != animators.end()) *place = nullptr;
    SwitchBack();
}

// This is 32-bit FNV-1a. The cast to an unsigned byte gives the same hash whether char is signed
// or not; the result may be negative as an int.
int Animator::Hash(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    return static_cast<int>(hash);
}

// --- Questions and orders

bool Animator::FindState(std::string_view wanted, int hash, int& layer, const AnimatorState*& found) {
    // Looks by name, or by hash when the name is empty. A layer below zero searches them all in
    // order, and the layer where the state was found is written back; when nothing is found, layer
    // and found stay as they were.
    if (!Ready()) return false;
    size_t dot = wanted.find('.');
    for (int i = 0; i < static_cast<int>(layers.size()); ++i) {
        if (layer >= 0 && layer != i) continue;
        const AnimatorLayer& data = *layers[static_cast<size_t>(i)].data;
        for (const AnimatorState& state : data.states) {
            // Both forms fit, with and without the layer: "Run" and "Base.Run" find the state Run
            // of a layer called Base. The whole text is compared first, so a state with a dot in
            // its own name can be found too.
            bool same = wanted.empty() ? Hash(data.name + "." + state.name) == hash || Hash(state.name) == hash
                                       : state.name == wanted || (dot != wanted.npos && data.name == wanted.substr(0, dot) && state.name == wanted.substr(dot + 1));
            if (!same) continue;
            layer = i;
            found = &state;
            return true;
        }
    }
    return false;
}

// Makes a state the current one, at once or by a fade. Times here are counted in passes of the
// state, so 0.5 is its middle. The last time is set a hair earlier, so the starting moment lies
// within the first stretch that CollectEvents looks through.
void Animator::Begin(Layer& layer, const AnimatorState& state, float time, float fade) {
    Playing fresh{&state, time, time - 0.0001f};
    if (fade <= 0) {
        layer.now = fresh;
        layer.next = {};
        layer.fadeLength = 0;
        layer.frozen.clear();
        return;
    }
    if (layer.next.state) {
        // A fade cut short by another goes on from what showed at that moment.
        Sum sum;
        // A next state is set only together with a fade length above zero, so the division holds.
        // At 0.1 s of a 0.4 s fade, part is 0.25: the old state goes in with 0.75 and the new one
        // with 0.25.
        float part = layer.fade / layer.fadeLength;
        Collect(layer.now, 1 - part, sum);
        Collect(layer.next, part, sum);
        layer.frozen = std::move(sum.value);
        layer.frozenWeights = std::move(sum.weight);
        // The state that was fading in counts as the current one from here on: its time and events
        // go on, while ApplyPose shows the frozen mix in its place until the new fade is over.
        layer.now = layer.next;
    }
    layer.next = fresh;
    layer.fade = 0;
    layer.fadeLength = fade;
}

void Animator::Play(std::string_view name, int layer, float time) {
    const AnimatorState* state = nullptr;
    if (!FindState(name, 0, layer, state)) return;
    Layer& at = layers[static_cast<size_t>(layer)];
    // A time below zero asks for the state without starting it over: nothing happens when it
    // already plays alone, otherwise it begins at 0. A time of 0 or more restarts it in any case.
    if (time < 0 && at.now.state == state && !at.next.state) return;
    Begin(at, *state, std::max(time, 0.0f), 0);
}

void Animator::PlayState(const std::string& name) { Play(name, -1, 0); }

void Animator::Play(int hash, int layer, float time) {
    const AnimatorState* state = nullptr;
    if (!FindState({}, hash, layer, state)) return;
    Layer& at = layers[static_cast<size_t>(layer)];
    if (time < 0 && at.now.state == state && !at.next.state) return;
    Begin(at, *state, std::max(time, 0.0f), 0);
}

void Animator::CrossFade(std::string_view name, float part, int layer, float time) {
    const AnimatorState* state = nullptr;
    if (!FindState(name, 0, layer, state)) return;
    Layer& at = layers[static_cast<size_t>(layer)];
    // The fade is given as a share of the present state's length: 0.25 of a state of 2 s fades for
    // 0.5 s. Without a present state, or with one of no length, the fade is 0 and the change is
    // immediate.
    Begin(at, *state, time, part * (at.now.state ? StateLength(*at.now.state) : 0));
}

void Animator::CrossFadeSeconds(std::string_view name, float seconds, int layer, float secondsIn) {
    const AnimatorState* state = nullptr;
    if (!FindState(name, 0, layer, state)) return;
    float length = StateLength(*state);
    // Turns seconds into passes: 0.5 s into a state of 2 s starts it at 0.25. A state without
    // length has no such share and starts at 0.
    Begin(layers[static_cast<size_t>(layer)], *state, length > 0 ? secondsIn / length : 0, seconds);
}

void Animator::SetFloat(std::string_view name, float value) {
    if (!Ready()) return;
    for (auto& [parameter, present] : parameters) {
        if (parameter != name) continue;
        present = value;
        return;
    }
    // Shared by all animators, so one missing parameter is told once per controller and not each
    // frame by each figure.
    static std::set<std::pair<std::string, std::string>> told;
    if (told.emplace(controller->name, name).second) Log::Warning("content/data/" + controller->name + ".json has no parameter \"" + std::string(name) + '"', this);
}

float Animator::GetFloat(std::string_view name) {
    if (!Ready()) return 0;
    for (const auto& [parameter, value] : parameters) {
        if (parameter == name) return value;
    }
    // An unknown parameter reads as 0 without a warning, also in blends, speeds and conditions.
    return 0;
}

int Animator::LayerIndex(std::string_view name) {
    for (int i = 0; i < LayerCount(); ++i) {
        if (layers[static_cast<size_t>(i)].data->name == name) return i;
    }
    // Passed on to Play or a fade, -1 does not fail but searches all layers.
    return -1;
}

void Animator::SetLayerWeight(int layer, float weight) {
    // The weight of layer 0 is stored but has no effect, as ApplyPose takes that layer in full.
    if (layer >= 0 && layer < LayerCount()) layers[static_cast<size_t>(layer)].weight = Clamp01(weight);
}

bool Animator::HasState(int layer, std::string_view name) {
    const AnimatorState* state = nullptr;
    return FindState(name, 0, layer, state);
}

bool Animator::HasState(int layer, int hash) {
    const AnimatorState* state = nullptr;
    return FindState({}, hash, layer, state);
}

Animator::StateInfo Animator::Info(const Layer& layer, const Playing& playing) {
    if (!playing.state) return {};
    // The time counts passes and goes on past 1, also for a state that does not loop, so 2.5 is
    // the middle of the third pass. The length is in seconds at the present speed: 2 s at a state
    // speed of 2 and an animator speed of 0.5 stay 2 s. The lower bound keeps a halted state from
    // dividing by zero.
    return {playing.state->name, Hash(layer.data->name + "." + playing.state->name), playing.time,
            StateLength(*playing.state) / std::max(std::fabs(StateSpeed(*playing.state) * speed), 0.0001f), StateLoops(*playing.state)};
}

Animator::StateInfo Animator::Current(int layer) {
    if (layer < 0 || layer >= LayerCount()) return {};
    return Info(layers[static_cast<size_t>(layer)], layers[static_cast<size_t>(layer)].now);
}

Animator::StateInfo Animator::Next(int layer) {
    if (layer < 0 || layer >= LayerCount()) return {};
    return Info(layers[static_cast<size_t>(layer)], layers[static_cast<size_t>(layer)].next);
}

bool Animator::Fading(int layer) { return layer >= 0 && layer < LayerCount() && layers[static_cast<size_t>(layer)].next.state; }

// --- States

// The clips that a state plays now: one, or several by how near their places are to the parameters.
const std::vector<Animator::Share>& Animator::Shares(const AnimatorState& state) {
    // The list is a member that the next call overwrites, so a caller has to be done with it
    // before anything asks for shares again. It has at least one entry, which CollectEvents relies
    // on.
    shares.clear();
    if (state.blend.empty()) {
        shares.push_back({&state.clip, 1, 1});
        return shares;
    }
    Vector2 at(GetFloat(state.blendX), state.blendY.empty() ? 0 : GetFloat(state.blendY));
    float sum = 0;
    for (const AnimatorMotion& motion : state.blend) {
        float weight = 1;
        for (const AnimatorMotion& other : state.blend) {
            Vector2 way = other.at - motion.at;
            // Each motion loses weight the further the parameters lie towards another, and its
            // nearest rival decides. With motions at 0, 1 and 2 and a parameter of 0.5, the first
            // two get 0.5 each and the third gets 0. Motions at the same place are passed over, as
            // their distance of 0 cannot be divided by.
            if (way.LengthSquared() > 0) weight = std::min(weight, Clamp01(1 - Dot(at - motion.at, way) / way.LengthSquared()));
        }
        shares.push_back({&motion.clip, motion.speed, weight});
        sum += weight;
    }
    // Brings the weights to a sum of 1; should all be 0, the motions share equally.
    for (Share& share : shares) share.weight = sum > 0 ? share.weight / sum : 1 / static_cast<float>(shares.size());
    return shares;
}

float Animator::StateLength(const AnimatorState& state) {
    float length = 0;
    for (const Share& share : Shares(state)) {
        // The weighted mean of the lengths: shares of 0.75 and 0.25 in clips of 1 s and 2 s give
        // 1.25 s. All clips of a blend run on this one length, which keeps their steps together.
        // Missing clips add nothing, so the result may be 0.
        if (const BoundClip* bound = Bind(*share.clip)) length += share.weight * bound->length / std::max(share.speed, 0.01f);
    }
    return length;
}

float Animator::StateSpeed(const AnimatorState& state) { return state.speed * (state.speedBy.empty() ? 1 : GetFloat(state.speedBy)); }

bool Animator::StateLoops(const AnimatorState& state) const {
    // In a blend the first motion decides for all. The clip is looked up without Bind, which would
    // change the animator.
    const Clip* clip = controller->FindClip(state.blend.empty() ? state.clip : state.blend[0].clip);
    if (!clip && skeleton && skeleton->data) clip = skeleton->data->FindClip(state.blend.empty() ? state.clip : state.blend[0].clip);
    return clip && clip->loop;
}

void Animator::CheckTransitions(Layer& layer) {
    // No way is taken during a fade; a condition that holds then has to hold still when the fade
    // is over.
    if (!layer.now.state || layer.next.state) return;
    for (const AnimatorTransition& way : layer.data->transitions) {
        // A way without a from leads out of every state but its own target, or it would start that
        // state over as long as its conditions hold.
        if (way.from.empty() ? layer.now.state->name == way.to : layer.now.state->name != way.from) continue;
        // Counted in passes, so 0.9 waits for nine tenths of the state; below zero there is no
        // wait. A way without conditions opens as soon as this is met.
        if (way.after >= 0 && layer.now.time < way.after) continue;
        bool open = std::all_of(way.when.begin(), way.when.end(), [&](const AnimatorTransition::Condition& condition) {
            float value = GetFloat(condition.parameter);
            switch (condition.test) {
                case AnimatorTransition::Condition::Test::On: return value > 0.5f;
                case AnimatorTransition::Condition::Test::Off: return value <= 0.5f;
                case AnimatorTransition::Condition::Test::Above: return value > condition.value;
                case AnimatorTransition::Condition::Test::Below: return value < condition.value;
            }
            return false;
        });
        if (!open) continue;
        // Only the triggers that this way asked for are used up; others stay set for a later way.
        for (const auto& condition : way.when) {
            if (std::find(triggers.begin(), triggers.end(), condition.parameter) != triggers.end()) SetFloat(condition.parameter, 0);
        }
        for (const AnimatorState& state : layer.data->states) {
            if (state.name == way.to) return Begin(layer, state, 0, way.fade);
        }
    }
    const AnimatorState& state = *layer.now.state;
    // After a full pass the state's own successor follows, but only if none of the transitions
    // above was taken.
    if (!state.next.empty() && layer.now.time >= 1) {
        for (const AnimatorState& next : layer.data->states) {
            if (next.name == state.next) return Begin(layer, next, 0, state.nextFade);
        }
    }
}

void Animator::Step(Layer& layer, float seconds) {
    for (Playing* playing : {&layer.now, &layer.next}) {
        if (!playing->state) continue;
        float length = StateLength(*playing->state);
        // Turns seconds into passes: 0.1 s at speed 1 in a state of 2 s adds 0.05. A state without
        // length stands still. During a fade both states move on.
        if (length > 0) playing->time += seconds * StateSpeed(*playing->state) / length;
        CollectEvents(*playing);
    }
    if (layer.next.state) {
        // These seconds already contain the animator's speed, so at speed 0 a fade stands still as
        // well.
        layer.fade += seconds;
        if (layer.fade >= layer.fadeLength) {
            layer.now = std::exchange(layer.next, {});
            layer.frozen.clear();
        }
    }
    CheckTransitions(layer);
}

// Every event is called once a pass, however long the frame was.
void Animator::CollectEvents(Playing& playing) {
    float from = std::exchange(playing.last, playing.time), to = playing.time;
    // Just the clip with the largest share gives events, so a blend of several does not call the
    // same step more than once.
    const Share& strongest = *std::ranges::max_element(Shares(*playing.state), {}, &Share::weight);
    if (const BoundClip* bound = Bind(*strongest.clip)) bound->clip->Pass(from, to, bound->clip->loop, due);
}

void Animator::Collect(const Playing& playing, float weight, Sum& sum) {
    if (!playing.state || weight <= 0) return;
    for (const Share& one : Shares(*playing.state)) {
        const BoundClip* bound = Bind(*one.clip);
        const float share = one.weight * weight;
        if (!bound || share <= 0) continue;
        // A loop at 2.25 passes shows a quarter of the clip; one that does not loop stays on its
        // last moment.
        float part = bound->clip->loop ? playing.time - std::floor(playing.time) : Clamp01(playing.time);
        float time = part * bound->length;
        // Bind may just have added channels, so the room is made after it. New places start at 0.
        sum.value.resize(channels.size());
        sum.weight.resize(channels.size());
        for (auto [curve, index] : bound->curves) {
            const Channel& channel = channels[static_cast<size_t>(index)];
            float value = curve->At(time);
            // With a rest x of 10, a curve value of 3 gives 13; with a rest scale of 2, a curve
            // value of 1.5 gives 3.
            if (channel.relative) value += channel.setup;
            if (channel.factor) value *= channel.setup;
            sum.value[static_cast<size_t>(index)] += value * share;
            sum.weight[static_cast<size_t>(index)] += share;
        }
        sum.pictures.resize(pictures.size());
        for (auto [cues, index] : bound->pictures) {
            auto& [strongest, shown] = sum.pictures[static_cast<size_t>(index)];
            // Pictures cannot be mixed, so the largest share wins, and of equal ones the later.
            if (share < strongest) continue;
            // Searched from the end for the last cue that has begun, which needs cues in the order
            // of time. The small margin evens out rounding; before the first cue nothing is shown.
            for (size_t i = cues->size(); i-- > 0;) {
                if ((*cues)[i].time > time + 0.0001f) continue;
                strongest = share;
                shown = &(*cues)[i].name;
                break;
            }
        }
    }
}

void Animator::ApplyPose() {
    auto& [sum, result, touched, shown] = pose;
    result.clear();
    touched.clear();
    shown.clear();
    for (size_t i = 0; i < layers.size(); ++i) {
        Layer& layer = layers[i];
        // The lowest layer is the ground for the others and ignores its weight.
        float layerWeight = i == 0 ? 1 : layer.weight;
        if (layerWeight <= 0) continue;
        sum.value.clear();
        sum.weight.clear();
        sum.pictures.clear();
        float part = layer.next.state ? Clamp01(layer.fade / layer.fadeLength) : 0;
        if (!layer.frozen.empty() && layer.next.state) {
            sum.value = layer.frozen;
            sum.weight = layer.frozenWeights;
            for (float& value : sum.value) value *= 1 - part;
            for (float& weight : sum.weight) weight *= 1 - part;
        } else {
            Collect(layer.now, 1 - part, sum);
        }
        Collect(layer.next, part, sum);
        // Channels start from rest. This stands after Collect because binding there may have added
        // some.
        for (size_t c = result.size(); c < channels.size(); ++c) result.push_back(channels[c].setup);
        touched.resize(channels.size());
        for (size_t c = 0; c < sum.weight.size(); ++c) {
            float weight = sum.weight[c];
            if (weight <= 0) continue;
            touched[c] = true;
            // The sum is divided back into a mean, and the weight then says how far it counts.
            // From 12 with a rest of 10, a clip value of 13 and a layer weight of 0.5, an additive
            // layer gives 13.5 and a plain one 12.5. A channel that only the fading-in clip moves
            // thus eases in.
            float value = sum.value[c] / weight;
            if (layer.data->additive) result[c] += (value - channels[c].setup) * weight * layerWeight;
            else result[c] = Lerp(result[c], value, weight * layerWeight);
        }
        shown.resize(pictures.size());
        for (size_t p = 0; p < sum.pictures.size(); ++p) {
            // A higher layer's picture replaces a lower one's, whatever its weight.
            if (sum.pictures[p].second) shown[p] = sum.pictures[p].second;
        }
    }
    // A figure's bones go back to rest when no clip has them any more, and so does what clips switch on about it; other
    // objects stay as they were left.
    for (size_t c = 0; c < result.size(); ++c) {
        Channel& channel = channels[c];
        // A channel that no clip moves now but one did last time still has its rest value in
        // result, so this sets it back once; after that driven is off and others may move it.
        if (touched[c] || (channel.driven && channel.returns)) channel.Set(result[c]);
        channel.driven = touched[c];
    }
    for (size_t p = 0; p < pictures.size(); ++p) {
        PictureChannel& picture = pictures[p];
        bool slot = !picture.slot.empty(), has = p < shown.size() && shown[p];
        // Remembers what the slot held before the first clip took it, to be put back when no clip
        // shows a picture there. Sprites of other objects keep the last one.
        if (slot && has && !picture.driven) picture.before = skeleton->FindSlot(picture.slot)->Attachment();
        if (has) ShowPicture(picture, *shown[p]);
        else if (slot && picture.driven) ShowPicture(picture, picture.before);
        picture.driven = has;
    }
}

void Animator::ShowPicture(PictureChannel& picture, const std::string& shown) {
    if (!picture.slot.empty()) return skeleton->SetAttachment(picture.slot, shown);
    if (!picture.sprite) return;
    // The field's own reader takes JSON, so the name is written as an array of one, parsed again
    // and its single element read into the field.
    JsonWriter name;
    name.StartArray();
    name.Value(std::string_view(shown));
    name.EndArray();
    JsonText text = JsonText::Parse(name.Take(), controller->name);
    Reading reading;
    picture.field->value->Read(text.Top().At(0), reinterpret_cast<std::byte*>(picture.sprite.get()) + picture.field->offset, reading);
}

void Animator::CallEvents() {
    // The list is emptied before the first call, so events raised by these operations are
    // collected anew, and an exception drops the rest instead of having them called again next
    // time.
    for (const std::string& name : std::exchange(due, {})) CallOperation(*object, name, *this);
}

void Animator::Advance(float seconds) {
    // Events come last, so the operations they call find the new pose in place.
    if (!Ready()) return;
    for (Layer& layer : layers) Step(layer, seconds * speed);
    ApplyPose();
    CallEvents();
}

void Animator::AdvanceAll() {
    // An exception from one component is logged against it and the others still get their turn.
    auto guarded = [](Component& component, auto&& call) {
        try {
            call();
        } catch (const std::exception& error) {
            Log::Exception(error, &component);
        }
    };
    static std::vector<Ref<Skeleton>> posed;   // kept for its room
    // Works on a list of its own, so the same skeletons are begun and finished even if others come
    // up while the animators call their events.
    posed = Skeleton::Live();
    for (const Ref<Skeleton>& skeleton : posed) {
        if (skeleton) skeleton->BeginPose();
    }
    // The count is taken beforehand: animators enabled by an event are appended and wait for the
    // next round. The reference is copied out because appending may move the list's memory.
    for (size_t i = 0, count = animators.size(); i < count; ++i) {
        Ref<Animator> animator = animators[i];
        if (animator) guarded(*animator, [&] { animator->Advance(animator->realTime ? Time::RealDelta() : Time::Delta()); });
    }
    std::erase_if(animators, [](const Ref<Animator>& animator) { return !animator; });
    for (const Ref<Skeleton>& skeleton : posed) {
        if (!skeleton || !skeleton->ActiveAndEnabled()) continue;
        guarded(*skeleton, [&] {
            Ref<Animator> animator = skeleton->object->Get<Animator>();
            // A skeleton without an animator, or with one that has no controller, plays its own
            // clip. Its pose is finished after all animators have written to the bones.
            if (!animator || !animator->controller) skeleton->AdvanceOwnClip(skeleton->realTime ? Time::RealDelta() : Time::Delta());
            skeleton->FinishPose();
        });
    }
}

// --- Clips without states

Ref<Animator> ClipPlayer::ItsAnimator() {
    // Built at the first need and kept, so realTime is handed over just this once.
    if (animator) return animator;
    // A controller made of the clips: one state each, and one that moves nothing.
    auto* controller = new AnimatorController;
    made = controller;
    controller->name = object->name;
    controller->clips = clips;
    AnimatorLayer layer;
    // Stands first so that Restart begins with it, and the object stays as it is until a clip is
    // played.
    layer.states.push_back({"", ""});
    for (const auto& [name, clip] : clips) layer.states.push_back({name, name});
    controller->layers.push_back(layer);
    // An animator that the object already has is taken over and its controller replaced; its next
    // Ready notices the change and binds anew.
    animator = object->GetOrAdd<Animator>();
    animator->controller = controller;
    animator->realTime = realTime;
    animator->alwaysAnimate = true;
    return animator;
}

void ClipPlayer::Play() {
    if (!clips.Empty()) PlayNamed(clips.begin()->first);
}

// States are named after their clips. A time of 0 starts the clip over even while it plays.
void ClipPlayer::PlayNamed(const std::string& clip) { ItsAnimator()->Play(clip, 0, 0); }

void ClipPlayer::Stop() {
    if (animator) animator->Play("", 0, 0);
}

bool ClipPlayer::Playing() {
    if (!animator) return false;
    Animator::StateInfo state = animator->Current();
    // The empty name is the state that moves nothing, so it does not count as playing.
    return !state.name.empty() && (state.loop || state.normalizedTime < 1);
}

void ClipPlayer::OnEnable() {
    if (playOnEnable) Play();
    // Has to follow Play, which makes the animator: without one OnUnseen has nothing to switch
    // off. The clip thus waits at its beginning until the object is seen.
    if (restsUnseen) OnUnseen();
}

void ClipPlayer::OnSeen() {
    if (restsUnseen && animator) animator->SetEnabled(true);
}

void ClipPlayer::OnUnseen() {
    // Disabling leaves the animator's layers alone, so the clip goes on from the same time when
    // OnSeen enables it again.
    if (restsUnseen && animator) animator->SetEnabled(false);
}
