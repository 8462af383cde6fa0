#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Clip.h"
#include "engine/math/Vector.h"
#include "engine/math/Color.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

class Sprite;

// The pose of a bone against its parent, in world units and degrees.
struct BonePose {
    float x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1;
};

struct BoneData {
    std::string name;     // the path by which the game finds it
    std::string parent;   // empty: the root
    std::string part;     // of the drawing; its pivot is the bone's place. Empty: `setup` says where
    BonePose setup;
    float length = 0;     // world units
};

struct SlotData {
    std::string name;
    std::string bone;
    std::string part;          // of the drawing: what it shows at first
    std::string attachment;    // that picture's name in the game; empty: the part's
    Map<std::string, std::string> attachments;   // more of them: name to part
    Color color;
    bool hidden = false;       // shows nothing at first
};

// Attachments that are worn together: slot, then attachment name to part.
struct SkinData {
    Map<std::string, Map<std::string, std::string>> slots;
};

// A figure that moves: bones, slots in drawing order, skins, clips. Its parts and their places come from the drawing.
class SkeletonData : public Asset {
public:
    std::string figure;   // picture with data-figure, "figures/captain"
    std::vector<BoneData> bones;   // parents first
    std::vector<SlotData> slots;   // the back one first
    Map<std::string, SkinData> skins;
    Ref<ClipLibrary> library;
    Map<std::string, Clip> clips;

    const Clip* FindClip(const std::string& clip) const;
    const SkinData* FindSkin(std::string_view skin) const;
};

class Bone {
public:
    const BoneData* data = nullptr;
    Bone* parent = nullptr;
    BonePose local;           // changed by clips, then by whoever hooks in
    // In the skeleton's space, y up.
    Vector2 position, right{1, 0}, up{0, 1};
    float Rotation() const { return AngleOf(right); }
};

class Slot {
public:
    const SlotData* data = nullptr;
    Bone* bone = nullptr;
    Color color;

    const std::string& Attachment() const { return attachment; }   // empty: it shows nothing
    const std::string& Part() const { return part; }               // of the drawing

private:
    friend class Skeleton;
    std::string attachment, part;
};

// The live figure. Each frame, after all frame callbacks: `beforeAnimation`, the animator's (or its own) clips,
// `afterLocalPose`, the world pose, `afterWorldPose` (then the world pose once more). Offsets that listeners add to
// bones they take off again in `beforeAnimation`.
class Skeleton : public Component {
public:
    Ref<SkeletonData> data;
    std::string figure;         // another drawing with the same parts; empty: the data's
    std::string skin;
    std::string animation;      // its own clip, when no animator drives it
    bool randomStart = false;
    bool flipX = false;
    bool realTime = false;
    float speed = 1;
    Color color;                // tints the whole figure

    Event<Skeleton&> beforeAnimation, afterLocalPose, afterWorldPose, rebuilt;

    bool Valid();                                    // it has data; builds the bones when needed
    const std::string& Drawing() const { return figure.empty() ? data->figure : figure; }
    Bone* FindBone(std::string_view path);           // none when missing
    Slot* FindSlot(std::string_view name);
    std::vector<Bone>& Bones() { return Valid(), bones; }
    std::vector<Slot>& Slots() { return Valid(), slots; }
    const BonePose& Setup(const Bone& bone) const { return setup[static_cast<size_t>(&bone - bones.data())]; }

    void SetAttachment(std::string_view slot, std::string_view attachment);   // empty: nothing
    void SetSkin(std::string_view name);
    void SetSkin(SkinData combined);                 // put together at run time
    void SetFigure(const std::string& drawing);      // another one from now on
    void SetSlotColor(std::string_view slot, Color tint);
    void WearLike(Skeleton& other);                  // its drawing, skin and colours, on the same bones
    void SetToSetupPose();

    void Play(std::string_view clip, float fromSeconds = 0);   // looping as the clip says
    void PlayOnce(std::string_view clip);
    float ClipTime() const { return time; }

    Vector3 WorldPosition(const Bone& bone) const;
    void OnEnable();
    void OnDisable();

    // The engine's side.
    static const std::vector<Ref<Skeleton>>& Live();
    void BeginPose() { beforeAnimation.RaiseGuarded(*this); }
    void AdvanceOwnClip(float seconds);
    void FinishPose();
    int Version() const { return version; }          // changes whenever it must be drawn anew

private:
    void Build();
    void LeaveClip();
    void UpdateWorldPose();
    std::string PartOf(const Slot& slot, std::string_view attachment) const;   // of the drawing; empty when there is none

    std::vector<Bone> bones;
    std::vector<BonePose> setup;   // of each bone
    std::vector<Slot> slots;
    Ref<SkeletonData> built;
    SkinData worn;
    const Clip* playing = nullptr;
    std::vector<std::pair<std::string, std::string>> covered;   // slots that the clip changes, and what they showed before
    bool loops = false;
    float time = 0;
    float passed = 0;   // s: up to here its events were called
    int version = 0;
};
