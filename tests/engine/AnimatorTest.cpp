/*
 * Runs animation frame by frame and checks what it leaves on objects. JSON text is parsed into
 * controllers, skeleton data or clips, components on an object receive them, a Play advances time,
 * and the expectations then read positions, bones, pictures and event counts. HitCounter is the
 * receiving end: clips call its method and drive its field by name. Times are chosen to stop
 * before or after a known key, so changing a clip's length or a key also changes the expected
 * numbers.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/object/LifeCycle.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/ObjectFile.h"
#include "tests/support/Play.h"

class HitCounter : public Component {
public:
    int hits = 0;
    float force = 0;
    void Hit() { ++hits; }
};
// Clips reach these members by name: the "Hit" events need the method and the "HitCounter.force"
// track needs the field, so renaming either also means editing the JSON.
DESCRIBE(HitCounter, hits, force, Hit)

namespace {

// Fills a new asset from JSON through its described type. A complaint about the text marks the
// test as failed, but EXPECT_EQ doesn't stop it, so the caller still gets the partly filled asset.
template <class T>
Ref<T> ReadAsset(const std::string& text) {
    T* asset = new T;
    JsonText json = JsonText::Parse(text, "test");
    Reading reading;
    ReadFields(TypeOf<T>(), asset, json.Top(), reading);
    reading.Finish();
    EXPECT_EQ(reading.Complaints(), 0);
    return asset;
}

class Animating : public testing::Test {
protected:
    Play play;
    // Declared after play, so it is created once the play exists and its reference is released
    // before the play is destroyed.
    Ref<Object> object = Object::Create("figure");

    Ref<Animator> Animate(const std::string& controller) {
        Ref<Animator> animator = object->Add<Animator>();
        animator->controller = ReadAsset<AnimatorController>(controller);
        return animator;
    }
};

// The tracks hold constant values so that blends are easy to predict: "slow" keeps x at 1 and
// "fast" keeps it at 3, so a Speed of 0.5 lies halfway and gives 2. Both carry the same event at
// 0.25. The "Face" layer starts with weight 0 and turns only the child called Head.
const char* const Walker = R"({
  "parameters": [ { "name": "Run", "kind": "Bool" }, { "name": "Speed" } ],
  "clips": {
    "still": { "loop": true, "length": 1, "tracks": { ".": { "x": [[0, 0]] } } },
    "slow": { "loop": true, "length": 1, "tracks": { ".": { "x": [[0, 1]] } }, "events": [[0.25, "Hit"]] },
    "fast": { "loop": true, "length": 1, "tracks": { ".": { "x": [[0, 3]] } }, "events": [[0.25, "Hit"]] },
    "nod": { "length": 1, "tracks": { "Head": { "rotation": [[0, 0], [1, 90]] } } }
  },
  "layers": [
    { "name": "Body",
      "states": [ { "name": "Idle", "clip": "still" },
                  { "name": "Move", "blendX": "Speed", "blend": [ { "clip": "slow", "at": [0, 0] }, { "clip": "fast", "at": [1, 0] } ] } ],
      "transitions": [ { "from": "Idle", "to": "Move", "when": [ { "parameter": "Run" } ], "fade": 0.2 } ] },
    { "name": "Face", "weight": 0, "states": [ { "name": "Nod", "clip": "nod" } ] }
  ] })";

TEST_F(Animating, FadesAndBlendsByParameters) {
    Object::Create("Head", object);
    Ref<Animator> animator = Animate(Walker);
    play.Frame();
    EXPECT_FLOAT_EQ(object->LocalPosition().x, 0);
    animator->SetBool("Run", true);
    animator->SetFloat("Speed", 0.5f);
    // 0.12 s falls inside the 0.2 s fade, so x is somewhere between the 0 of Idle and the 2 of the
    // blend.
    play.Run(0.12f);
    EXPECT_TRUE(animator->Fading());
    EXPECT_GT(object->LocalPosition().x, 0);
    EXPECT_LT(object->LocalPosition().x, 2);
    // 0.42 s in all is past the fade, which leaves the blend alone: 0.5 * 1 + 0.5 * 3 = 2.
    play.Run(0.3f);
    EXPECT_FLOAT_EQ(object->LocalPosition().x, 2);
    EXPECT_TRUE(animator->Current().Is("Move"));

    int face = animator->LayerIndex("Face");
    EXPECT_TRUE(animator->HasState(face, Animator::Hash("Face.Nod")));
    animator->Play("Nod", face, 0.5f);
    // Advancing by 0 applies the pose without moving time on, so Nod stays at 0.5. At weight 0 the
    // head keeps its angle; at weight 1 it gets half of 90, which is 45.
    animator->Advance(0);
    EXPECT_NEAR(object->Child(0)->LocalEulerAngles().z, 0, 0.01f);
    animator->SetLayerWeight(face, 1);
    animator->Advance(0);
    EXPECT_NEAR(object->Child(0)->LocalEulerAngles().z, 45, 0.01f);
}

TEST_F(Animating, CallsEachEventOncePerPassAlsoInLongFrames) {
    Object::Create("Head", object);
    Ref<HitCounter> counter = object->Add<HitCounter>();
    Animate(Walker)->Play("Move", 0, 0);
    // Passes 0.25 once and stops short of 1.25. Two blended clips carry the event at that moment,
    // yet it counts as one hit.
    play.Run(1.1f);
    EXPECT_EQ(counter->hits, 1);
    // Raises the limit on a frame's length so that the single frame of 3 s isn't cut short. It
    // goes from 1.1 to 4.1 and passes 1.25, 2.25 and 3.25, hence 3 more hits.
    Time::SetLargestDelta(10);
    play.Frame(3);
    EXPECT_EQ(counter->hits, 4);
    // The limit is static and would otherwise carry over into later tests.
    Time::SetLargestDelta(Time::BaseLargestDelta);
}

TEST_F(Animating, PosesBonesAndLeavesRoomForOffsets) {
    Ref<Skeleton> skeleton = object->Add<Skeleton>();
    skeleton->data = ReadAsset<SkeletonData>(R"({
      "bones": [ { "name": "hips", "setup": { "y": 1 } }, { "name": "hips/head", "parent": "hips", "setup": { "y": 2 } } ],
      "slots": [ { "name": "mouth", "bone": "hips/head", "part": "mouth", "attachments": { "sad": "mouth_sad" } } ],
      "clips": { "lean": { "loop": true, "length": 1, "tracks": { "hips": { "rotation": [[0, 90]] } }, "pictures": { "mouth": [[0, "sad"]] }, "events": [[0, "Hit"], [0.5, "Hit"]] } } })");
    Ref<HitCounter> counter = object->Add<HitCounter>();
    skeleton->Play("lean");
    int offsets = 0;
    skeleton->afterLocalPose.Add([&](Skeleton& s) { s.FindBone("hips/head")->local.rotation += 10, ++offsets; });
    // Counterpart of the handler above: the 10 degrees added after one pose are taken off before
    // the next animation, so the offset stays at 10 however many frames run. On the first frame
    // nothing has been added yet, hence the check of offsets.
    skeleton->beforeAnimation.Add([&](Skeleton& s) { s.FindBone("hips/head")->local.rotation -= offsets > 0 ? 10 : 0; });
    play.Run(0.2f);
    Bone* head = skeleton->FindBone("hips/head");
    // The head sits 2 above the hips, which are at (0, 1) and turned by 90. That turns (0, 2) into
    // (-2, 0) and puts the head at (-2, 1). Its rotation is the 90 of its parent plus the offset
    // of 10.
    EXPECT_NEAR(head->position.x, -2, 0.001f);
    EXPECT_NEAR(head->position.y, 1, 0.001f);
    EXPECT_NEAR(head->Rotation(), 100, 0.01f);
    EXPECT_EQ(skeleton->FindSlot("mouth")->Part(), "mouth_sad");
    // Its clip calls events without an animator too.
    play.Run(2);
    // After 2.2 s of looping, the events at 0, 0.5, 1, 1.5 and 2 have been called.
    EXPECT_EQ(counter->hits, 5);
    skeleton->PlayOnce("lean");
    play.Run(3);
    // Played once, the clip calls its two events a single time, although 3 s are three times its
    // length and the clip itself is marked as looping.
    EXPECT_EQ(counter->hits, 7);
    skeleton->Play("");
    play.Frame();
    EXPECT_NEAR(head->Rotation(), 10, 0.01f);   // the offset alone
    EXPECT_EQ(skeleton->FindSlot("mouth")->Part(), "mouth");
    skeleton->Play("bow");
    EXPECT_TRUE(play.LogHas("has no clip bow"));
}

TEST_F(Animating, AFigureRestsWhereNoClipMovesIt) {
    Ref<Skeleton> skeleton = object->Add<Skeleton>();
    skeleton->data = ReadAsset<SkeletonData>(R"({
      "bones": [ { "name": "hips", "setup": { "rotation": 5 } } ],
      "slots": [ { "name": "eyes", "bone": "hips", "part": "open", "attachment": "open", "attachments": { "closed": "closed", "wet": "wet" } } ] })");
    // "Up" has no clip, so entering it shows what the figure falls back to.
    Ref<Animator> animator = Animate(R"({
      "clips": { "lie": { "tracks": { "hips": { "rotation": [[0, 90]] } }, "pictures": { "eyes": [[0, "closed"]] } } },
      "layers": [ { "name": "Body", "states": [ { "name": "Up" }, { "name": "Lie", "clip": "lie" } ] } ] })");
    skeleton->SetAttachment("eyes", "wet");
    animator->Play("Lie");
    play.Run(0.1f);
    // A rotation track counts from the bone's setup: 5 + 90 = 95.
    EXPECT_NEAR(skeleton->FindBone("hips")->Rotation(), 95, 0.01f);
    EXPECT_EQ(skeleton->FindSlot("eyes")->Attachment(), "closed");
    animator->Play("Up");
    play.Run(0.1f);
    EXPECT_NEAR(skeleton->FindBone("hips")->Rotation(), 5, 0.01f);
    // The attachment chosen through SetAttachment was only covered by the clip's "closed". It
    // comes back when the clip ends, rather than the "open" of the data.
    EXPECT_EQ(skeleton->FindSlot("eyes")->Attachment(), "wet");
}

// Teeth hurt while they snap: not after a strike broken off, nor in the next life.
TEST_F(Animating, WhatAClipSwitchesOnAboutAFigureGoesOffWithIt) {
    object->Add<Skeleton>()->data = ReadAsset<SkeletonData>(R"({ "bones": [ { "name": "jaw" } ] })");
    Ref<Object> teeth = Object::Create("Teeth");
    teeth->SetParent(object, false);
    // Switched off before any clip plays; this is the state the clip has to give back.
    teeth->SetActive(false);
    Ref<Animator> animator = Animate(R"({
      "clips": { "snap": { "length": 1, "tracks": { "Teeth": { "active": [[0, 0], [0.2, 1], [0.8, 1], [0.9, 0]] } } } },
      "layers": [ { "name": "Body", "states": [ { "name": "Stand" }, { "name": "Snap", "clip": "snap" } ] } ] })");
    auto snap = [&] {
        animator->Play("Snap", 0, 0);
        // Stops at 0.5, between the keys at 0.2 and 0.8, so the clip is broken off while the teeth
        // are on and never reaches its own key that switches them off.
        play.Run(0.5f);
        EXPECT_TRUE(teeth->ActiveSelf());
    };
    snap();
    animator->Play("Stand", 0, 0);
    play.Run(0.1f);
    EXPECT_FALSE(teeth->ActiveSelf());
    snap();
    object->SetActive(false);
    // ActiveSelf is the child's own flag, so an inactive parent alone wouldn't make it false: the
    // clip's change has really been undone.
    EXPECT_FALSE(teeth->ActiveSelf());
}

TEST_F(Animating, AClipLeavesAloneWhatIsGone) {
    Ref<HitCounter> counter = object->Add<HitCounter>();
    Ref<SpriteRenderer> picture = object->Add<SpriteRenderer>();
    Ref<Animator> animator = Animate(R"({
      "clips": { "count": { "length": 1, "tracks": { ".": { "HitCounter.force": [[0, 0], [1, 10]] } }, "pictures": { ".": [[0, "cards/perk"]] } } },
      "layers": [ { "name": "Body", "states": [ { "name": "Count", "clip": "count" } ] } ] })");
    play.Run(0.5f);
    EXPECT_GT(counter->force, 3);
    const HitCounter& gone = *counter;   // its memory stays until the frame ends
    const float last = gone.force;
    for (const Ref<Component>& part : {Ref<Component>(counter), Ref<Component>(picture)}) LifeCycle::DestroyComponent(*part);
    // Advances the animator directly instead of running a frame, because the end of a frame would
    // free the memory that gone still reads.
    animator->Advance(0.3f);
    EXPECT_EQ(gone.force, last);
}

TEST_F(Animating, WhoIsUsedAgainBeginsAnew) {
    Animate(Walker);
    Pool& pool = Pools::Get("P");
    Ref<Object> walker = pool.Take(object);
    walker->Get<Animator>()->SetBool("Run", true);
    play.Run(0.5f);
    EXPECT_EQ(walker->Get<Animator>()->Current().name, "Move");
    pool.GiveBack(walker);
    // The same object must come back; a fresh copy would begin in Idle anyway and prove nothing.
    // Hence ASSERT, which ends the test here.
    ASSERT_EQ(pool.Take(object), walker);
    play.Run(0.5f);
    // Had Run stayed true from its earlier use, half a second would have been enough to reach
    // "Move".
    EXPECT_EQ(walker->Get<Animator>()->Current().name, "Idle");
}

}

TEST(ClipPlayer, RestsWhileNobodySeesItsPicture) {
    Play play;
    Ref<Camera> camera = Object::Create("Camera")->Add<Camera>();
    camera->object->SetPosition({0, 0, -10});
    Ref<Object> coin = Object::Create("Coin");
    // Inactive while it is put together, so that playOnEnable takes effect only when the clip is
    // in place.
    coin->SetActive(false);
    coin->Add<SpriteRenderer>()->sprite = Sprite::Make(Texture::White(), {0, 0, 1, 1}, {0.5f, 0.5f}, 1);
    Ref<ClipPlayer> player = coin->Add<ClipPlayer>();
    player->playOnEnable = player->restsUnseen = true;
    player->clips["float"] = ReadAsset<ClipLibrary>(R"({ "clips": { "float": { "length": 1, "loop": true, "tracks": { ".": { "y": [[0, 0], [1, 1]] } } } } })")->clips["float"];
    coin->SetActive(true);
    play.Run(0.5f);
    EXPECT_GT(coin->Position().y, 0.2f);
    camera->object->SetPosition({500, 0, -10});
    // Gives the player a moment to notice that it is out of view before the height is noted.
    play.Run(0.1f);
    const float height = coin->Position().y;
    // 0.35 s is no whole number of loops, so a player that kept running would show another height.
    play.Run(0.35f);
    EXPECT_EQ(coin->Position().y, height);
    camera->object->SetPosition({0, 0, -10});
    play.Run(0.3f);
    EXPECT_NE(coin->Position().y, height);
}
