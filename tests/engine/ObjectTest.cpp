/*
 * Checks the life of objects and components: creation, switching, destruction, references, delayed
 * calls, routines, pools, events and building from files. A test component writes the callbacks it
 * gets into one shared list or into counters, and the tests compare these with what they expect.
 * The fixture empties the list before each of its tests and owns the running game, which moves on
 * only when a test asks for a frame or a span of time. Whatever waits for a frame, such as a start
 * or a delayed destruction, therefore has to be checked after one.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/data/Content.h"
#include "engine/object/Asset.h"
#include "engine/animation/AnimatorController.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "tests/support/Play.h"

namespace {

// Shared by all witnesses, so the entries show the order between components as well as within one.
// An entry is the witness's word and the callback, as in "a enable".
std::vector<std::string> calls;

}

// Writes down what the engine calls on it.
class Witness : public Component {
public:
    std::string word = "w";
    float number = 0;
    Ref<Object> friendly, heir;
    Ref<Witness> other;
    std::vector<Ref<Object>> crowd;
    AuthoredEvent<int> rung;
    int pings = 0, sum = 0;
    bool switchesOffFriend = false, throws = false, destroysItself = false;

    void OnCreate() {
        Note("create");
        if (switchesOffFriend) friendly->SetActive(false);
    }
    void OnEnable() { Note("enable"); }
    void Start() { Note("start"); }
    void Update() {
        ++updates;
        // The tests leave other empty here, so the call itself throws. The update is counted
        // before that, which lets a throwing witness be compared with a working one.
        if (throws) other->Ping();
    }
    void OnDisable() {
        // Tells the two causes apart: "disable self" means that the object's own switch is off,
        // while plain "disable" means that it is still on and a parent's switch or a destruction
        // is behind the call.
        Note(object->ActiveSelf() ? "disable" : "disable self");
        if (destroysItself) DestroyNow(object);
    }
    void OnDestroy() {
        Note("destroy");
        // Tries to move a child out from under an object that is already being destroyed.
        if (heir) friendly->SetParent(heir);
        if (atTheEnd) atTheEnd();
    }

    void Ping() { ++pings; }
    void Take(int value) { sum += value; }
    Routine Count(int times) {
        for (int i = 0; i < times; ++i) {
            ++pings;
            co_await NextFrame();
        }
    }
    Routine Outer() {
        co_await Count(2);
        pings += 100;
    }
    // Switching the object off ends the routine, but the step under way still runs up to the next
    // co_await. So pings becomes 7, and an 8 would mean that the routine was resumed after its
    // end.
    Routine OffItself() {
        object->SetActive(false);
        pings = 7;
        co_await NextFrame();
        pings = 8;
    }
    int updates = 0;
    std::function<void()> atTheEnd;

private:
    void Note(const char* what) { calls.push_back(word + " " + what); }
};
// These are the names that text can reach, such as "Ping" in CallLater or "Witness.Take" in an
// object file. A member used that way must be listed; heir, pings and sum are set or read only
// from code.
DESCRIBE(Witness, word, number, friendly, other, crowd, rung, switchesOffFriend, throws, Ping, Take, Count)

class EarlyWitness : public Witness {
public:
    // The lower number puts its create, enable and start before those of a plain Witness, even
    // when it was added later. Disable and destroy don't follow it: there "a" comes before
    // "early", in the order of adding.
    static constexpr int Order = -5;
};
DESCRIBE_FROM(EarlyWitness, Witness)

// Data that several share.
class Recipe : public Asset {
public:
    int salt = 0;
};
DESCRIBE(Recipe, salt)

namespace {

// Switches the object off while adding, so that OnCreate waits until the word is set; otherwise
// the list would say "w create". The object's own switch is then put back: if it was on and its
// parents are on too, create and enable are noted before this returns, and if it was off, nothing
// is noted yet.
Ref<Witness> AddWitness(Ref<Object> object, const std::string& word) {
    bool active = object->ActiveSelf();
    object->SetActive(false);
    Ref<Witness> witness = object->Add<Witness>();
    witness->word = word;
    object->SetActive(active);
    return witness;
}

class Objects : public testing::Test {
protected:
    void SetUp() override { calls.clear(); }
    Play play;
};

TEST_F(Objects, RunThroughTheirLifeInOrder) {
    Ref<Object> top = Object::Create("top");
    top->SetActive(false);
    AddWitness(top, "a");
    AddWitness(Object::Create("child", top), "b");
    top->Add<EarlyWitness>()->word = "early";
    EXPECT_TRUE(calls.empty());
    top->SetActive(true);
    // The whole tree is created before anything in it is enabled, so an OnEnable may count on its
    // neighbours having been created.
    EXPECT_EQ(calls, (std::vector<std::string>{"early create", "a create", "b create", "early enable", "a enable", "b enable"}));
    calls.clear();
    play.Frame();
    EXPECT_EQ(calls, (std::vector<std::string>{"early start", "a start", "b start"}));
    calls.clear();
    // Gives "b disable self" at once. The destruction below then notes only a destroy for b, since
    // it is already disabled.
    top->Child(0)->SetActive(false);
    Destroy(top);
    // Destroy only marks the object; the reference holds until the frame has run.
    EXPECT_TRUE(top);
    play.Frame();
    EXPECT_FALSE(top);
    EXPECT_EQ(calls, (std::vector<std::string>{"b disable self", "a disable", "early disable", "a destroy", "early destroy", "b destroy"}));
}

TEST_F(Objects, AreCreatedLaterWhenAnEarlierOneSwitchesThemOff) {
    Ref<Object> top = Object::Create("top");
    top->SetActive(false);
    Ref<Witness> first = AddWitness(Object::Create("first", top), "first");
    first->friendly = Object::Create("second", top);
    first->switchesOffFriend = true;
    AddWitness(first->friendly, "second");
    // The first child's OnCreate switches the second off while the tree is still being woken. The
    // second hasn't had its turn yet, so it gets neither create nor enable.
    top->SetActive(true);
    EXPECT_EQ(calls, (std::vector<std::string>{"first create", "first enable"}));
}

TEST_F(Objects, MayDestroyThemselvesWhileTheyAreSwitchedOff) {
    Ref<Object> top = Object::Create("top"), first = Object::Create("first", top);
    // The object vanishes from the parent's children while the parent is telling them that they
    // are off. The second child must still be told, and the first must not hear a second disable
    // for its destruction.
    AddWitness(first, "first")->destroysItself = true;
    AddWitness(Object::Create("second", top), "second");
    calls.clear();
    top->SetActive(false);
    EXPECT_FALSE(first);
    EXPECT_EQ(calls, (std::vector<std::string>{"first disable", "first destroy", "second disable"}));
    EXPECT_TRUE(play.log.empty());
}

TEST_F(Objects, TakeAlongWhatIsMadeBelowThemWhileTheyGo) {
    Ref<Object> top = Object::Create("top"), late;
    Ref<Witness> later;
    // Runs from the child's OnDestroy, when top is already going, and adds both an object and a
    // component to it. Both have to go in the same frame, or they would outlive their owner. The
    // captured locals are still alive, because that frame runs inside this test.
    AddWitness(Object::Create("child", top), "child")->atTheEnd = [&] {
        late = Object::Create("late", top);
        later = top->Add<Witness>();
    };
    Destroy(top);
    play.Frame();
    EXPECT_FALSE(late);
    EXPECT_FALSE(later);
}

TEST_F(Objects, ReadAsNoneOnceDestroyedAndStillServeAsKeys) {
    Ref<Object> object = Object::Create("gone");
    Map<Ref<Object>, int> map;
    map[object] = 5;
    DestroyNow(object);
    EXPECT_FALSE(object);
    EXPECT_TRUE(object == nullptr);
    EXPECT_THROW(object->SetActive(true), MissingReference);
    // The reference compares equal to null by now, yet the map still finds its entry. Hashing and
    // comparing keys must therefore not depend on whether the object lives, or entries for
    // destroyed objects could never be removed.
    EXPECT_TRUE(map.Contains(object));
    map.Remove(object);
    EXPECT_EQ(map.Size(), 0u);
}

TEST_F(Objects, LogAnEmptyReferenceAndGoOn) {
    Ref<Witness> broken = AddWitness(Object::Create("broken"), "broken"), fine = AddWitness(Object::Create("fine"), "fine");
    broken->throws = true;
    play.Run(0.1f);
    EXPECT_TRUE(play.LogHas("Witness"));
    // The failure costs the broken witness only the rest of that one update. It is called again in
    // the next frame, and so is the other.
    EXPECT_EQ(fine->updates, broken->updates);
    EXPECT_GT(fine->updates, 3);
}

TEST_F(Objects, CopiesLeadTheirReferencesToTheCopy) {
    Ref<Object> top = Object::Create("Lamp"), bulb = Object::Create("Bulb", top), outside = Object::Create("Outside");
    Ref<Witness> witness = AddWitness(top, "x");
    witness->friendly = bulb;
    witness->crowd = {bulb, outside, nullptr};
    witness->other = AddWitness(bulb, "y");
    Ref<Object> copy = Copy(top, Vector3(3, 4), Quaternion::AroundZ(90));
    Ref<Witness> twin = copy->Get<Witness>();
    EXPECT_EQ(copy->name, "Lamp(Clone)");
    EXPECT_EQ(copy->Position(), Vector3(3, 4));
    // References to anything inside the copied tree lead to the matching part of the copy, in
    // single fields and in lists, for objects and components alike. What lies outside the tree,
    // like "Outside", stays the same object.
    EXPECT_EQ(twin->friendly, copy->Child(0));
    EXPECT_EQ(twin->crowd[0], copy->Child(0));
    EXPECT_EQ(twin->crowd[1], outside);
    EXPECT_EQ(twin->other, copy->Child(0)->Get<Witness>());
}

TEST_F(Objects, KeepTheirPlaceInTheWorldWhenTheyChangeParents) {
    Ref<Object> parent = Object::Create("parent"), child = Object::Create("child");
    parent->SetPose({10, 0}, Quaternion::AroundZ(90));
    parent->SetLocalScale(Vector3(2, 2, 1));
    child->SetPosition({1, 2, 3});
    child->SetParent(parent);
    EXPECT_EQ(child->Position(), Vector3(1, 2, 3));
    EXPECT_NEAR(child->Angle(), 0, 0.001f);
    // From the parent at (10, 0) the child lies at (-9, 2); turning that back by 90 degrees gives
    // (2, 9), and halving it for the scale gives (1, 4.5). The z scale is 1, so z stays 3.
    EXPECT_EQ(child->LocalPosition(), Vector3(1, 4.5f, 3));
    parent->SetPosition({11, 0});
    EXPECT_EQ(child->Position(), Vector3(2, 2, 3));
    // With false the local values are kept instead of the place in the world, so the local (1,
    // 4.5, 3) becomes the world position.
    child->SetParent(nullptr, false);
    EXPECT_EQ(child->Position(), Vector3(1, 4.5f, 3));
}

TEST_F(Objects, TakeAllBelowThemAlongWhenTheyGo) {
    Ref<Object> parent = Object::Create("Parent"), child = Object::Create("Child", parent), heir = Object::Create("Heir");
    Ref<Witness> witness = parent->Add<Witness>();
    witness->friendly = child;
    witness->heir = heir;
    Destroy(parent);
    play.Frame();
    EXPECT_FALSE(child);
    // The witness hands the child to the heir from its OnDestroy, but the child was already bound
    // to go with its parent, so the heir ends up with nothing.
    EXPECT_EQ(heir->ChildCount(), 0);
}

TEST_F(Objects, TellWatchersOfEveryMove) {
    Ref<Object> parent = Object::Create("parent"), child = Object::Create("child", parent);
    child->Watch(Watcher::Physics);
    std::vector<Ref<Object>> moved;
    // Takes away whatever is waiting from the setup, so that the loop sees only its own moves.
    Object::TakeMoved(Watcher::Physics, moved);
    for (int i = 0; i < 3; ++i) {
        parent->SetPosition(parent->Position() + Vector3(1, 0));
        Object::TakeMoved(Watcher::Physics, moved);
        // Only the parent is moved, but the child is the one that watches, so it alone is
        // reported. Each take leaves just the moves since the last one in the list; without that
        // the size would grow with every round.
        ASSERT_EQ(moved.size(), 1u);
        EXPECT_EQ(moved[0], child);
    }
    Object::TakeMoved(Watcher::Physics, moved);
    EXPECT_TRUE(moved.empty());
}

TEST_F(Objects, CallLaterByNameAndMakeUpMissedPeriods) {
    Ref<Witness> witness = AddWitness(Object::Create("o"), "o");
    witness->CallLater("Ping", 0.05f, 0.1f);
    // Even a delay of zero waits for the next frame, so pings is still 0 right after it.
    witness->CallLater("Ping", 0);
    EXPECT_EQ(witness->pings, 0);
    play.Frame();
    EXPECT_EQ(witness->pings, 1);
    witness->SetEnabled(false);
    play.Frame(0.3f);   // due at 0.05, 0.15 and 0.25
    // The one ping from before and three from this long frame, one for each missed period.
    // Disabling the component doesn't hold its delayed calls back; only cancelling ends them.
    EXPECT_EQ(witness->pings, 4);
    EXPECT_TRUE(witness->CallPending("Ping"));
    witness->CancelCalls("Ping");
    play.Run(1);
    EXPECT_EQ(witness->pings, 4);
}

TEST_F(Objects, RunRoutinesFrameByFrame) {
    Ref<Witness> witness = AddWitness(Object::Create("o"), "o");
    RoutineHandle count = witness->StartRoutine(witness->Count(3));
    // StartRoutine runs the first step at once, up to the first co_await.
    EXPECT_EQ(witness->pings, 1);
    play.Frame();
    EXPECT_EQ(witness->pings, 2);
    witness->object->SetActive(false);
    // Switching the object off ends its routines for good: pings stays at 2 after it is switched
    // on again, though the count had one more round to go.
    EXPECT_FALSE(count.Running());
    witness->object->SetActive(true);
    play.Run(0.1f);
    EXPECT_EQ(witness->pings, 2);

    witness->pings = 0;
    witness->StartRoutine(witness->Outer());
    play.Frame();
    EXPECT_EQ(witness->pings, 2);
    play.Frame();
    EXPECT_EQ(witness->pings, 102);   // in the frame in which the inner one ended

    RoutineHandle both = witness->StartRoutine(witness->Outer());
    // Starting it raised pings from 102 to 103 through the first step of Count. Had the inner
    // routine gone on alone, a second ping would follow.
    both.Stop();
    play.Run(0.1f);
    EXPECT_EQ(witness->pings, 103) << "the inner one stops with it";

    witness->StartRoutine(witness->OffItself());
    EXPECT_EQ(witness->pings, 7);     // the step is finished
    play.Run(0.1f);
    EXPECT_EQ(witness->pings, 7);
}

TEST_F(Objects, ComeFromPoolsAndGoBack) {
    Ref<Object> source = Object::Create("Shot");
    AddWitness(source, "shot");
    source->SetActive(false);
    source->SetActive(true);
    Pool& pool = Pools::Get("P");
    Ref<Object> first = pool.Take(source, {1, 2});
    EXPECT_EQ(first->Position(), Vector3(1, 2));
    EXPECT_TRUE(pool.GiveBack(first, 0.5f));
    EXPECT_TRUE(first->Active());
    // Goes back at once while the return due in half a second is still waiting, and the next Take
    // hands out the same object. When the old return falls due, it must leave this new use alone.
    pool.GiveBack(first);
    Ref<Object> again = pool.Take(source, {0, 0});
    EXPECT_EQ(again, first);
    play.Run(1);   // the late return meant its earlier use
    EXPECT_TRUE(again->Active());
    // The source was never taken from the pool, so the pool refuses it.
    EXPECT_FALSE(pool.GiveBack(source));
}

TEST_F(Objects, EventsCallTheListenersOfThatMoment) {
    Event<int> event;
    Ref<Witness> a = AddWitness(Object::Create("a"), "a"), b = AddWitness(Object::Create("b"), "b");
    event.Add(a, &Witness::Take);
    event.Add(a, &Witness::Take);
    // Removes b in the middle of a raise. The raise goes through the listeners it began with, so b
    // still gets this 2 but not the 1 of the next raise.
    event.Add([&](int) { event.Remove(b, &Witness::Take); });
    event.Add(b, &Witness::Take);
    event.Raise(2);
    EXPECT_EQ(a->sum, 4);
    EXPECT_EQ(b->sum, 2);
    // The same listener was added twice and called twice, giving 4. Removing takes away one of the
    // two entries, so the next raise adds 1 and not 2.
    event.Remove(a, &Witness::Take);
    event.Raise(1);
    EXPECT_EQ(a->sum, 5);
    EXPECT_EQ(b->sum, 2);
    DestroyNow(a->object);
    // The remaining entry of a now belongs to a destroyed object, and the raise has to get past it
    // without throwing.
    event.Raise(1);
}

TEST_F(Objects, AreBuiltFromFilesThatNameWhatIsWrong) {
    const char* text = R"([
      { "name": "Door", "position": [1, 2], "components": { "Witness": {
          "word": "door", "friendly": "Leaf", "other": "/Bell", "size": 3 } },
        "children": [ { "name": "Leaf" } ] },
      { "name": "Bell", "components": { "Witness": { "word": "bell", "number": "x",
          "rung": [ { "target": "/Door", "call": "Witness.Take" }, { "target": ".", "call": "Witness.Take", "value": 40 } ] },
          "Nothing": {} } } ])";
    JsonText json = JsonText::Parse(text, "door.json");
    int complaints = 0;
    auto tops = ObjectFile::Build(json.Top(), Scenes::Active(), "door.json", &complaints);
    ASSERT_EQ(tops.size(), 2u);
    // One for the unknown field "size", one for the text given to number and one for the unknown
    // component "Nothing". None of them stops the rest from being built.
    EXPECT_EQ(complaints, 3);
    EXPECT_TRUE(play.LogHas("door.json:3: Witness has no field \"size\""));
    EXPECT_TRUE(play.LogHas("door.json:5"));
    Ref<Witness> door = tops[0]->Get<Witness>(), bell = tops[1]->Get<Witness>();
    // "Leaf" is found below the object that names it, "/Bell" at the top of the file and "." is
    // the object itself. Door names Bell before the file gets to it, so such names can only be
    // resolved once everything is built.
    EXPECT_EQ(door->friendly, tops[0]->Child(0));
    EXPECT_EQ(door->other, bell);
    bell->rung.Raise(2);
    // Without an authored value the listener gets what was raised, here 2; with one it gets that
    // value, here 40.
    EXPECT_EQ(door->sum, 2);
    EXPECT_EQ(bell->sum, 40);
    for (Object* top : tops) DestroyNow(top);
}

TEST_F(Objects, TakeNoDataAssetForAComponent) {
    JsonText json = JsonText::Parse(R"({ "components": { "Recipe": {} } })", "pot.json");
    int complaints = 0;
    auto tops = ObjectFile::Build(json.Top(), Scenes::Active(), "pot.json", &complaints);
    // Recipe is described just as components are, but it is an Asset, so its name alone must not
    // get it onto an object. The object itself is still built.
    EXPECT_EQ(complaints, 1);
    EXPECT_TRUE(tops.at(0)->Components().empty());
    DestroyNow(tops[0]);
}

// A template may name itself in its fields, but can't be made of itself.
TEST_F(Objects, TemplatesMayLeadBackToThemselves) {
    namespace fs = std::filesystem;
    // Going up past the file, scenes and content gives the root folder that SetRoot expects.
    fs::path game = fs::path(Content::FullPath("scenes/Title.json")).parent_path().parent_path().parent_path();
    OwnFolder folder;
    fs::path own = folder.path;
    fs::create_directories(own / "content/templates");
    // The unnamed stream closes at the end of the statement, so the text is on disk before the
    // template is looked up.
    std::ofstream(own / "content/templates/Seed.json") << R"({ "name": "Seed", "components": { "Witness": { "friendly": "template:Seed" } } })";
    std::ofstream(own / "content/templates/Snake.json") << R"({ "name": "Snake", "children": [ { "template": "Snake" } ] })";
    Content::SetRoot(own.string());
    Ref<Object> seed = Templates::Find("Seed");
    Templates::Find("Snake");
    // Put back before the first ASSERT, which leaves the test when it fails and would otherwise
    // keep later tests in the temporary folder.
    Content::SetRoot(game.string());
    ASSERT_TRUE(seed);
    // The field holds the template itself and not a copy of it, which is why this circle can end
    // while Snake's can't.
    EXPECT_EQ(seed->Get<Witness>()->friendly, seed);
    EXPECT_TRUE(play.LogHas("the template Snake builds on itself"));
}

TEST(SharedData, GetsItsAuthoredValuesBackAndStaysInPlaceWhenUnchanged) {
    Play play;
    auto shake = Assets::Find<ShakePresetAsset>("Shakes/Shot");
    auto door = Assets::Find<AnimatorController>("Animators/Door");
    ASSERT_TRUE(shake && door);
    float authored = std::exchange(shake->shake.duration, 99);
    // Restoring must write back only what has changed: rebuilding an untouched controller would
    // move its states and leave the animators with dangling pointers.
    const AnimatorState* state = door->layers[0].states.data();   // animators keep such places
    Assets::Restore();
    EXPECT_EQ(shake->shake.duration, authored);
    EXPECT_EQ(door->layers[0].states.data(), state);
}

}

// A new game's scenes may stand where the last one's kept objects did.
TEST(KeptObjects, HaveAPlaceOfTheirOwnInEachGame) {
    // The second round is the one that matters, since only then is there an earlier game whose
    // places can be taken again.
    for (int game = 0; game < 2; ++game) {
        Play play;
        for (int i = 0; i < 100; ++i) Scenes::Make("House");
        Ref<Object> guest = Object::Create("Guest");
        Scenes::Keep(guest);
        EXPECT_EQ(guest->GetScene()->name, "Kept");
    }
}
