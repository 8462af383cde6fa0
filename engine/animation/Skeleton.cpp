/*
 * Builds a live figure from skeleton data and a drawing, then poses it frame by frame. Building is
 * lazy: Valid compares `built` with `data`, and the lookups go through it. AdvanceOwnClip writes
 * the clip's values into local poses, slot colours and attachments, then FinishPose lets listeners
 * adjust them and works out the world pose from the parents down. `version` goes up with changes
 * to what is shown, so that a drawer can tell when its picture is out of date.
 */
#include "engine/animation/Skeleton.h"

#include <map>

#include "engine/animation/Figure.h"
#include "engine/data/Content.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"

DESCRIBE(BonePose, x, y, rotation, scaleX, scaleY)
DESCRIBE(BoneData, name, parent, part, setup, length)
DESCRIBE(SlotData, name, bone, part, attachment, attachments, color, hidden)
DESCRIBE(SkinData, slots)
DESCRIBE(SkeletonData, figure, bones, slots, skins, library, clips)
DESCRIBE(Skeleton, data, figure, skin, animation, randomStart, flipX, realTime, speed, color, SetToSetupPose)

// --- The drawing

const FigurePart* Figure::Find(const std::string& part) const {
    for (const FigurePart& one : parts) {
        if (one.name == part) return &one;
    }
    return nullptr;
}

const Figure* Figure::Load(const std::string& name) {
    // Filled once and kept, so the pointers handed out stay good for the rest of the run.
    static std::map<std::string, Figure> figures;
    static bool read = false;
    if (!read) {
        // Set before reading, so a file that can't be read isn't tried again; later calls search
        // an empty map and find nothing.
        read = true;
        std::string text;
        if (!Content::Read("pictures.json", text)) return nullptr;
        JsonText json = JsonText::Parse(text, "pictures.json");
        for (auto [figure, parts] : json.Top()["figures"].Members()) {
            for (Json part : parts.Items()) {
                FigurePart one;
                one.name = part["name"].AsString();
                if (part["parent"].IsString()) one.parent = part["parent"].AsString();
                if (part["skin"].IsString()) one.skin = part["skin"].AsString();
                one.pivot = {part["pivot"].At(0).AsFloat(), part["pivot"].At(1).AsFloat()};
                figures[std::string(figure)].parts.push_back(one);
            }
        }
    }
    auto found = figures.find(name);
    return found == figures.end() ? nullptr : &found->second;
}

const Clip* SkeletonData::FindClip(const std::string& clip) const {
    // The skeleton's own clip hides one of the same name in the shared library.
    if (const Clip* own = clips.Find(clip)) return own;
    return library ? library->clips.Find(clip) : nullptr;
}

const SkinData* SkeletonData::FindSkin(std::string_view name) const { return skins.Find(std::string(name)); }

// --- The live one

bool Skeleton::Valid() {
    if (!data) return false;
    // True after `data` was exchanged, and after SetFigure cleared `built`.
    if (built != data) Build();
    return !bones.empty();
}

void Skeleton::Build() {
    // Has to come first: the calls below reach Valid through FindSlot, which would otherwise start
    // building again without end.
    built = data;
    const Figure* drawing = Figure::Load(Drawing());
    auto placeOf = [&](const BoneData& bone) {
        const FigurePart* part = drawing ? drawing->Find(bone.part) : nullptr;
        return part ? part->pivot : Vector2();
    };
    // Sized before any pointer is taken. Parents and slots point into `bones`, so it must not grow
    // or move afterwards.
    bones.assign(data->bones.size(), {});
    slots.assign(data->slots.size(), {});
    std::map<std::string, Bone*, std::less<>> byName;
    for (size_t i = 0; i < bones.size(); ++i) {
        const BoneData& bone = data->bones[i];
        bones[i].data = &bone;
        auto parent = byName.find(bone.parent);
        // Only bones further up the list are known by now. One that stands before its parent is
        // reported and stays a root.
        if (parent != byName.end()) bones[i].parent = parent->second;
        else if (!bone.parent.empty()) Log::Error(data->name + ": the bone " + bone.name + " stands before its parent", this);
        byName[bone.name] = &bones[i];
    }
    for (size_t i = 0; i < slots.size(); ++i) {
        slots[i].data = &data->slots[i];
        auto bone = byName.find(data->slots[i].bone);
        if (bone != byName.end()) slots[i].bone = bone->second;
        else Log::Error(data->name + ": the slot " + data->slots[i].name + " has no bone", this);
    }
    // A drawn part's pivot is given in the figure, a bone's place against its parent.
    setup.resize(bones.size());
    for (size_t i = 0; i < bones.size(); ++i) {
        BonePose pose = data->bones[i].setup;
        if (!data->bones[i].part.empty()) {
            Vector2 place = placeOf(data->bones[i]), parentPlace;
            // Climbs to the nearest ancestor with a drawn part and adds the setup places of the
            // bones without one on the way. With a pivot of (2, 5), a plain parent set up at (0,
            // 1) and a grandparent's pivot of (2, 3), the parent's place is (2, 4), which leaves
            // (0, 1) for this bone. Its own setup comes on top as an offset.
            for (const Bone* up = bones[i].parent; up; up = up->parent) {
                if (up->data->part.empty()) {
                    parentPlace += Vector2(up->data->setup.x, up->data->setup.y);
                    continue;
                }
                parentPlace += placeOf(*up->data);
                break;
            }
            pose.x += place.x - parentPlace.x;
            pose.y += place.y - parentPlace.y;
        }
        setup[i] = pose;
    }
    // Before the setup pose, whose attachments are looked up in the worn skin. Without a name
    // `worn` stays as it was.
    if (!skin.empty()) SetSkin(skin);
    covered.clear();
    // Forgotten without LeaveClip, since the pose is set anew anyway. Play then takes the clip as
    // a new one and notes its covered slots again.
    playing = nullptr;
    SetToSetupPose();
    if (!animation.empty()) Play(animation);
    UpdateWorldPose();
    rebuilt.RaiseGuarded(*this);
}

void Skeleton::SetToSetupPose() {
    for (size_t i = 0; i < bones.size(); ++i) bones[i].local = setup[i];
    for (Slot& slot : slots) {
        slot.color = slot.data->color;
        // The name the game uses goes first; without one the part's own name serves.
        std::string first = !slot.data->attachment.empty() ? slot.data->attachment : slot.data->part;
        SetAttachment(slot.data->name, slot.data->hidden ? "" : first);
    }
}

Bone* Skeleton::FindBone(std::string_view path) {
    if (!Valid()) return nullptr;
    for (Bone& bone : bones) {
        if (bone.data->name == path) return &bone;
    }
    return nullptr;
}

Slot* Skeleton::FindSlot(std::string_view name) {
    if (!Valid()) return nullptr;
    for (Slot& slot : slots) {
        if (slot.data->name == name) return &slot;
    }
    return nullptr;
}

std::string Skeleton::PartOf(const Slot& slot, std::string_view attachment) const {
    std::string name(attachment);
    // The worn skin wins over the default one, then come the slot's own attachments and last the
    // part it was drawn with. An empty result means that there is nothing to show.
    for (const SkinData* from : {&worn, data->FindSkin("default")}) {
        if (!from) continue;
        if (auto* inSlot = from->slots.Find(slot.data->name)) {
            if (auto* part = inSlot->Find(name)) return *part;
        }
    }
    if (auto* part = slot.data->attachments.Find(name)) return *part;
    if (name == slot.data->attachment || name == slot.data->part) return slot.data->part;
    return {};
}

void Skeleton::SetAttachment(std::string_view slot, std::string_view attachment) {
    Slot* found = FindSlot(slot);
    // The same name is looked up again if it led to no part, as a skin put on since may have one.
    if (!found || (found->attachment == attachment && !found->part.empty())) return;
    found->attachment = attachment;
    found->part = attachment.empty() ? std::string() : PartOf(*found, attachment);
    // A name without a part is dropped, so Attachment() doesn't report a picture that isn't there.
    if (found->part.empty()) found->attachment.clear();
    ++version;
}

void Skeleton::SetSkin(std::string_view name) {
    if (!data) return;
    const SkinData* found = data->FindSkin(name);
    if (!found) {
        Log::Warning(data->name + " has no skin " + std::string(name), this);
        return;
    }
    skin = name;
    SetSkin(*found);
}

void Skeleton::SetSkin(SkinData combined) {
    worn = std::move(combined);
    // Attachment names stay and only their parts change. A name that this skin can't fill is kept
    // too, and may show again with the next skin.
    for (Slot& slot : slots) slot.part = slot.attachment.empty() ? std::string() : PartOf(slot, slot.attachment);
    ++version;
}

void Skeleton::SetFigure(const std::string& drawing) {
    if (figure == drawing) return;
    figure = drawing;
    built = nullptr;   // its limbs may be elsewhere
}

void Skeleton::SetSlotColor(std::string_view slot, Color tint) {
    Slot* found = FindSlot(slot);
    if (!found || found->color == tint) return;
    found->color = tint;
    ++version;
}

void Skeleton::WearLike(Skeleton& other) {
    // Slots are matched by name, so both figures must share the same data.
    if (!other.Valid() || data != other.data) return;
    SetFigure(other.figure);
    color = other.color;
    SetSkin(other.worn);
    for (const Slot& slot : other.slots) SetSlotColor(slot.data->name, slot.color);
}

static std::vector<Ref<Skeleton>> live;

const std::vector<Ref<Skeleton>>& Skeleton::Live() { return live; }

void Skeleton::OnDisable() { std::erase(live, Ref<Skeleton>(this)); }

void Skeleton::OnEnable() {
    live.emplace_back(this);
    // Valid may build, and that starts the clip that `playing` is tested for. Moving `passed`
    // along keeps the events before the random start from being called.
    if (Valid() && randomStart && playing) passed = time = Random::Range(0.0f, playing->Length());
}

void Skeleton::Play(std::string_view clip, float from) {
    animation = clip;
    if (!Valid()) return;
    const Clip* next = data->FindClip(animation);
    if (!next && !clip.empty()) Log::Warning(data->name + " has no clip " + animation, this);
    // Playing the current clip again only rewinds it; what its slots showed before must not be
    // noted anew, or the clip's own pictures would be taken for it.
    if (next != playing) {
        LeaveClip();
        playing = next;
        if (playing) {
            for (const auto& [target, cues] : playing->pictures) {
                if (const Slot* slot = FindSlot(target)) covered.emplace_back(target, slot->Attachment());
            }
        }
    }
    loops = playing && playing->loop;
    time = from;
    // Pass leaves out the place it starts from, so a small step back lets an event exactly at
    // `from` be called.
    passed = from - 0.0001f;
}

// What it moved goes back to rest.
void Skeleton::LeaveClip() {
    if (!playing) return;
    for (const auto& [target, properties] : playing->tracks) {
        if (Bone* bone = FindBone(target)) bone->local = Setup(*bone);
        if (Slot* slot = FindSlot(target)) slot->color = slot->data->color;
    }
    for (const auto& [slot, before] : covered) SetAttachment(slot, before);
    covered.clear();
    playing = nullptr;
}

void Skeleton::PlayOnce(std::string_view clip) {
    Play(clip);
    loops = false;
}

void Skeleton::AdvanceOwnClip(float seconds) {
    if (!Valid() || !playing) return;
    // Pass counts in clip lengths; a clip without length divides by 1 instead of 0.
    float length = playing->Length(), whole = length > 0 ? length : 1;
    time += seconds * speed;
    std::vector<std::string> events;
    // Must see the time before it wraps. In a looping clip of 2 s, going from 1.8 to 2.3 passes
    // 0.9 to 1.15, which includes an event at 0.2 s of the next round, at place 1.1. Only then
    // does the time become 0.3.
    playing->Pass(passed / whole, time / whole, loops, events);
    if (loops && length > 0) time = Repeat(time, length);
    // A clip that doesn't loop stays at its end and goes on writing its last values.
    passed = time = std::min(time, length);
    for (const auto& [target, properties] : playing->tracks) {
        Bone* bone = FindBone(target);
        Slot* slot = FindSlot(target);
        for (const auto& [property, curve] : properties) {
            float value = curve.At(time);
            // Places and rotation add to the setup pose and scales multiply it: 2 at rest and 0.5
            // in the curve give 1. A target that names both a bone and a slot moves the bone.
            if (bone) {
                const BonePose& rest = setup[static_cast<size_t>(bone - bones.data())];
                if (property == "x") bone->local.x = rest.x + value;
                else if (property == "y") bone->local.y = rest.y + value;
                else if (property == "rotation") bone->local.rotation = rest.rotation + value;
                else if (property == "scaleX") bone->local.scaleX = rest.scaleX * value;
                else if (property == "scaleY") bone->local.scaleY = rest.scaleY * value;
            } else if (slot) {
                if (property == "r") slot->color.r = value;
                else if (property == "g") slot->color.g = value;
                else if (property == "b") slot->color.b = value;
                else if (property == "a") slot->color.a = value;
            }
        }
    }
    for (const auto& [target, cues] : playing->pictures) {
        // From the back, the first cue whose time has come is the current one, which needs cues
        // sorted by time. With cues at 0, 0.2 and 0.5, a time of 0.3 shows the second. Before the
        // first cue the slot keeps what it shows.
        for (size_t i = cues.size(); i-- > 0;) {
            if (cues[i].time > time) continue;
            SetAttachment(target, cues[i].name);
            break;
        }
    }
    // Called last, from a list of its own, so an operation may start another clip without
    // disturbing the loops above.
    for (const std::string& name : events) CallOperation(*object, name, *this);
}

void Skeleton::FinishPose() {
    if (!Valid()) return;
    afterLocalPose.RaiseGuarded(*this);
    UpdateWorldPose();
    // Listeners here see the world pose but change local ones, so it is worked out again; without
    // listeners the second pass is spared.
    if (!afterWorldPose.Empty()) {
        afterWorldPose.RaiseGuarded(*this);
        UpdateWorldPose();
    }
    ++version;
}

void Skeleton::UpdateWorldPose() {
    // One pass is enough because parents stand before their children. `right` and `up` carry
    // rotation and scale together: turned by 90 degrees with scaleX 2, `right` is (0, 2), so a
    // child at (1, 0) of a parent at (1, 0) ends up at (1, 2).
    for (Bone& bone : bones) {
        const BonePose& pose = bone.local;
        float c = std::cos(pose.rotation * DegToRad), s = std::sin(pose.rotation * DegToRad);
        Vector2 right = Vector2(c, s) * pose.scaleX, up = Vector2(-s, c) * pose.scaleY, place(pose.x, pose.y);
        if (const Bone* parent = bone.parent) {
            auto out = [parent](Vector2 v) { return parent->right * v.x + parent->up * v.y; };
            right = out(right);
            up = out(up);
            place = parent->position + out(place);
        } else if (flipX) {
            right.x = -right.x;
            up.x = -up.x;
            place.x = -place.x;
        }
        bone.right = right;
        bone.up = up;
        bone.position = place;
    }
}

Vector3 Skeleton::WorldPosition(const Bone& bone) const { return object->PointToWorld(bone.position); }
