/*
 * Grows behaviour trees from JSON text, runs them through frames and compares the steps their
 * tasks wrote down. The tasks append to one shared list when they awake, start and end, and take
 * their answers from tree variables, so a test steers a running tree by setting a value and
 * running another frame. The order in the list is the main evidence; variables, run counts and the
 * log supply the rest. The fixture empties the list for each test, since it outlives every tree.
 */
#include <gtest/gtest.h>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "tests/support/Play.h"

namespace {

// Global because the trees create their tasks from text, which leaves a test no place to hand them
// a list of its own.
std::vector<std::string> steps;

}

// Writes down its steps and answers what its variable says.
class TellingTask : public TreeAction {
public:
    std::string word;
    TreeValue<int> answer = 2;
    TreeValue<Ref<Object>> target;
    // Updates are counted here and not written to steps, so the list stays the same length while a
    // task keeps running.
    int runs = 0;

    void OnAwake() override { steps.push_back(word + " awake"); }
    void OnStart() override { steps.push_back(word + " start"); }
    TaskStatus OnUpdate() override {
        ++runs;
        // The number is cast unchecked, so a tree has to give one that TaskStatus knows. In these
        // trees 1 fails, 2 succeeds and 3 keeps the task running.
        return static_cast<TaskStatus>(answer.Get());
    }
    void OnEnd() override { steps.push_back(word + " end"); }
};
// Makes the task and these three fields available to tree text by name. The run counter is left
// out, so text can't set it.
DESCRIBE_FROM(TellingTask, TreeTask, word, answer, target)

class AskingTask : public TreeCondition {
public:
    TreeValue<bool> open;
    // Reads the variable afresh at each update, which lets a changed value break off other
    // branches.
    TaskStatus OnUpdate() override { return open ? TaskStatus::Success : TaskStatus::Failure; }
};
DESCRIBE_FROM(AskingTask, TreeTask, open)

class ThrowingTask : public TreeAction {
public:
    void OnStart() override {
        // Written before the throw, so every attempt to start leaves a trace.
        steps.push_back("throws");
        throw std::runtime_error("nothing there");
    }
    TaskStatus OnUpdate() override { return TaskStatus::Success; }
};
DESCRIBE_FROM(ThrowingTask, TreeTask)

// Puts another tree in place of its own while it runs, and leaves a routine behind.
class SwappingTask : public TreeAction {
public:
    // Static because the task is created by its tree: the test has to fill it before the task's
    // first update.
    static inline Ref<TreeAsset> next;
    static inline int routineSteps = 0;
    int mine = 5;

    TaskStatus OnUpdate() override {
        // Started before the swap, so the routine belongs to the tree that is about to be replaced
        // and has to go on after it.
        StartRoutine(Go());
        tree->SetTree(next);
        tree->StartTree();
        // Touches the task after its tree was replaced, so the task has to live until OnUpdate
        // returns and as long as its routine runs. The routine waits a frame before its first
        // addition and therefore adds 6, not 5.
        mine = 6;
        return TaskStatus::Success;
    }
    Routine Go() {
        for (int i = 0; i < 3; ++i) {
            co_await NextFrame();
            routineSteps += mine;
        }
    }
};
DESCRIBE_FROM(SwappingTask, TreeTask)

namespace {

using Steps = std::vector<std::string>;

class BehaviourTest : public testing::Test {
protected:
    BehaviourTest() { steps.clear(); }
    // Puts a tree on a new object, with the root and the variables given as JSON. Nothing runs
    // until the test advances a frame, so components and values can still be added after this.
    Ref<BehaviourTree> Grow(const std::string& root, const std::string& variables = "{}") {
        Ref<Object> object = Object::Create("owner");
        // Gives the trees something to name: "Arm" as a target stands for this child, and "." for
        // the owner itself.
        Object::Create("Arm", object);
        Ref<BehaviourTree> tree = object->Add<BehaviourTree>();
        tree->SetTree(TreeAsset::FromText("{ \"variables\": " + variables + ", \"root\": " + root + " }", "test"));
        return tree;
    }
    Play play;
};

TEST_F(BehaviourTest, SequencesAndSelectorsRunTheirChildren) {
    Ref<BehaviourTree> tree = Grow(R"({ "Selector": [
        { "Sequence": [ { "TellingTask": { "word": "a" } }, { "TellingTask": { "word": "b", "answer": 1 } }, { "TellingTask": { "word": "never" } } ] },
        { "TellingTask": { "word": "c", "answer": "$Answer" } } ] })", R"({ "Answer": 3 })");
    play.Frame();
    // The whole tree awakes first, in order, including the task that is never reached. Then b
    // answers 1, which ends the sequence before its third child, and the selector moves on to c,
    // which stays running on 3.
    EXPECT_EQ(steps, (Steps{"a awake", "b awake", "never awake", "c awake", "a start", "a end", "b start", "b end", "c start"}));
    play.Run(0.1f);
    EXPECT_EQ(steps.size(), 9u);
    tree->SetValue("Answer", 2);
    play.Frame();
    EXPECT_EQ(tree->LastStatus(), TaskStatus::Success);
    steps.clear();
    play.Frame();   // it starts over, with the same tasks
    // No task awakes a second time. Answer is still 2, so c now starts and ends within the same
    // frame.
    EXPECT_EQ(steps, (Steps{"a start", "a end", "b start", "b end", "c start", "c end"}));
    EXPECT_TRUE(play.log.empty());
}

TEST_F(BehaviourTest, VariablesAreSharedReplacedAndKeptFromOutside) {
    Ref<BehaviourTree> tree = Grow(R"({ "Parallel": [
        { "TellingTask": { "answer": "$A", "target": "Arm" } }, { "TellingTask": { "answer": "$A", "target": "$Who" } } ] })",
                                   R"({ "A": 3, "Who": "." })");
    // Not among the tree's own variables and set before it has started; starting must not wipe it
    // out.
    tree->SetValue("Early", 7);
    play.Frame();
    EXPECT_EQ(tree->Value<int>("Early"), 7);   // set before the start
    auto* first = tree->FindTask<TellingTask>();
    EXPECT_EQ(first->target->name, "Arm");
    EXPECT_EQ(first->target.Text(), "Arm");
    EXPECT_EQ(tree->Value<Ref<Object>>("Who"), tree->object);
    auto other = std::make_shared<TreeVariable<int>>(1);
    // Replaces the variable itself and not just its value. Tasks that named "$A" follow to the new
    // one, in both directions: first reads its 1, and the 3 written through first arrives in
    // other.
    tree->SetVariable("A", other);
    EXPECT_EQ(first->answer, 1);
    first->answer = 3;
    EXPECT_EQ(other->value, 3);
    EXPECT_EQ(first->answer.Text(), "3");
    // A holds an int, and asking for another type throws instead of converting.
    EXPECT_THROW(tree->Value<float>("A"), std::runtime_error);
}

TEST_F(BehaviourTest, LeavesCompareNumbersCallOperationsAndWaitForClips) {
    Ref<BehaviourTree> tree = Grow(R"({ "Selector": [
        { "Sequence": [ { "Compare": { "value": "$Distance", "is": "Greater", "than": 3 } }, { "TellingTask": { "word": "far", "answer": 3 } } ] },
        { "Sequence": [ { "CompareWhole": { "value": "$Side", "is": "Equal", "than": -1 } }, { "PlayState": { "state": "Bite", "fade": 0 } },
                        { "Call": { "calls": [ { "target": "Arm", "call": "ClipPlayer.Play" } ] } }, { "TellingTask": { "word": "bitten", "answer": 3 } } ] },
        { "TellingTask": { "word": "near", "answer": 3 } } ] })", R"({ "Distance": 5, "Side": -1 })");
    Ref<Animator> animator = tree->object->Add<Animator>();
    auto* controller = new AnimatorController;
    JsonText json = JsonText::Parse(R"({ "clips": { "Rest": { "length": 1, "loop": true }, "Bite": { "length": 0.5 } },
        "layers": [ { "name": "Body", "states": [ { "name": "Rest", "clip": "Rest" }, { "name": "Bite", "clip": "Bite" } ] } ] })", "test");
    Reading reading;
    ReadFields(TypeOf<AnimatorController>(), controller, json.Top(), reading);
    animator->controller = controller;
    Ref<ClipPlayer> arm = tree->object->Child(0)->Add<ClipPlayer>();
    // Long enough to be still playing when the test looks, well after the call.
    arm->clips["Wave"].length = 9;
    auto last = [] { return steps.empty() ? "" : steps.back(); };
    play.Frame();
    EXPECT_EQ(last(), "far start");
    tree->StopTree();
    tree->StartTree();
    // Set after the restart but before the next frame, so that the first comparison already sees
    // it. 3 isn't greater than 3, so the "far" branch fails and the one for Side -1 gets its turn.
    tree->SetValue("Distance", 3.0f);
    // 0.4 s is less than the 0.5 s of "Bite". PlayState is still waiting, so the call after it
    // hasn't been made and the arm is quiet.
    play.Run(0.4f);
    EXPECT_TRUE(animator->Current().Is("Bite"));
    EXPECT_NE(last(), "bitten start");
    EXPECT_FALSE(arm->Playing());
    // 0.6 s is past the end of the clip, so the sequence goes on to the call and the last task.
    play.Run(0.2f);
    EXPECT_EQ(last(), "bitten start");
    EXPECT_TRUE(arm->Playing());
    tree->StopTree();
    tree->StartTree();
    tree->SetValue("Distance", 3.0f);
    // Now both sequences fail at their first child, 3 > 3 and 1 == -1, which leaves the last child
    // of the selector.
    tree->SetValue("Side", 1);
    play.Frame();
    EXPECT_EQ(last(), "near start");
    EXPECT_TRUE(play.log.empty());
}

TEST_F(BehaviourTest, ConditionsBreakOffWhatRunsAfterThem) {
    const char* root = R"({ "Selector": [
        { "Sequence": { "abort": "Both", "children": [ { "AskingTask": { "open": "$Open" } }, { "TellingTask": { "word": "in", "answer": 3 } } ] } },
        { "TellingTask": { "word": "out", "answer": 3 } } ] })";
    Ref<BehaviourTree> tree = Grow(root, R"({ "Open": false })");
    play.Run(0.1f);
    EXPECT_EQ(steps.back(), "out start");
    tree->SetValue("Open", true);
    play.Frame();
    // One frame is enough: the condition that turned true ends the lower branch first and then
    // starts its own.
    EXPECT_EQ(steps, (Steps{"in awake", "out awake", "out start", "out end", "in start"}));
    tree->SetValue("Open", false);
    play.Frame();
    EXPECT_EQ(steps.back(), "out start");
    // "Both" also works the other way: once the condition turns false, the running task of its own
    // sequence is ended before the selector goes on.
    EXPECT_EQ(steps[steps.size() - 2], "in end");
}

TEST_F(BehaviourTest, WatchesConditionsWhoseAnswerIsChangedAndOnlyThoseItReached) {
    // The Inverter turns the answer of its condition round: with Closed false the sequence may
    // pass, and a change of Closed has to be judged by the inverted answer.
    const char* root = R"({ "Selector": [
        { "Sequence": { "abort": "LowerPriority", "children": [
            { "Inverter": [ { "AskingTask": { "open": "$Closed" } } ] }, { "AskingTask": { "open": "$Near" } },
            { "TellingTask": { "word": "in", "answer": "$Answer" } } ] } },
        { "TellingTask": { "word": "out", "answer": 3 } } ] })";
    Ref<BehaviourTree> tree = Grow(root, R"({ "Closed": false, "Near": true, "Answer": 3 })");
    play.Frame();
    EXPECT_EQ(steps.back(), "in start");
    // The sequence fails; the next round gets no farther than its first condition.
    tree->SetValue("Closed", true);
    // Makes the running task fail, since 1 stands for failure.
    tree->SetValue("Answer", 1);
    play.Run(0.1f);
    EXPECT_EQ(steps.back(), "out start");
    size_t count = steps.size();
    tree->SetValue("Near", false);
    play.Frame();
    // Near comes after the condition that stopped the sequence, so changing it neither ends nor
    // starts anything.
    EXPECT_EQ(steps.size(), count);
    tree->SetValue("Near", true);
    tree->SetValue("Closed", false);
    // Back to 3 so that "in" keeps running; with 1 it would fail at once and "out start" would
    // again be the last step.
    tree->SetValue("Answer", 3);
    play.Frame();
    EXPECT_EQ(steps.back(), "in start");
}

TEST_F(BehaviourTest, ATaskThatThrowsFailsAndStartsAgainTheNextTime) {
    // The returned tree isn't kept; its object in the scene holds it. A task without fields may be
    // written as its bare name.
    Grow(R"({ "Selector": [ "ThrowingTask", { "TellingTask": { "word": "else", "answer": 2 } } ] })");
    play.Frame();
    play.Frame();
    // The exception counts as a failure, so the selector tries its second child, which succeeds
    // and finishes the tree. The second frame repeats this without awaking anything again.
    EXPECT_EQ(steps, (Steps{"else awake", "throws", "else start", "else end", "throws", "else start", "else end"}));
    EXPECT_TRUE(play.LogHas("nothing there"));
}

TEST_F(BehaviourTest, PausesAndKeepsItsState) {
    Ref<BehaviourTree> tree = Grow(R"({ "TellingTask": { "word": "a", "answer": 3 } })");
    play.Run(0.1f);
    int runs = tree->FindTask<TellingTask>()->runs;
    tree->SetEnabled(false);
    play.Run(0.1f);
    tree->SetEnabled(true);
    // Follows SetEnabled(true) with no frame in between, so neither way of pausing lets an update
    // slip through.
    tree->PauseTree();
    play.Run(0.1f);
    EXPECT_EQ(tree->FindTask<TellingTask>()->runs, runs);
    tree->ResumeTree();
    play.Frame();
    EXPECT_EQ(tree->FindTask<TellingTask>()->runs, runs + 1);
    // Neither pause ended the task or started it again: it went on from where it stood.
    EXPECT_EQ(steps, (Steps{"a awake", "a start"}));
}

TEST_F(BehaviourTest, ATaskMaySwapTheTreeItRunsIn) {
    SwappingTask::next = TreeAsset::FromText(R"({ "root": { "TellingTask": { "word": "new", "answer": 3 } } })", "next");
    SwappingTask::routineSteps = 0;
    Ref<BehaviourTree> tree = Grow(R"({ "Sequence": [ "SwappingTask", { "TellingTask": { "word": "never" } } ] })");
    play.Run(0.2f);
    // "never" awoke together with the old tree but doesn't start, although the task before it
    // returned Success: its tree was no longer the current one.
    EXPECT_EQ(steps, (Steps{"never awake", "new awake", "new start"}));
    // Three steps of 6 each. With the value from before the swap it would be 15.
    EXPECT_EQ(SwappingTask::routineSteps, 18);
    EXPECT_EQ(tree->Tree()->name, "next");
    EXPECT_TRUE(play.log.empty());
}

TEST_F(BehaviourTest, IsLoadedAnewWhenItsObjectComesFromAPool) {
    Ref<BehaviourTree> source = Grow(R"({ "TellingTask": { "word": "a", "answer": 3 } })");
    source->object->SetActive(false);
    source->object->SetActive(true);
    Pool& pool = Pools::Get("P");
    Ref<Object> out = pool.Take(source->object, Vector3());
    play.Run(0.05f);
    pool.GiveBack(out);
    // Cleared after the object went back, so what follows was written by the second Take alone.
    steps.clear();
    pool.Take(source->object, Vector3());
    // Taking the object again ends the task left over from its first life and loads the tree anew.
    // There is no start yet, as no frame has run since.
    EXPECT_EQ(steps, (Steps{"a end", "a awake"}));
}

TEST_F(BehaviourTest, NamesWhatIsWrongInATree) {
    Grow("{ \"Sequence\": [\n { \"TellingTask\": { \"colour\": 3 } },\n { \"NoSuchTask\": {} } ] }");
    play.Frame();
    EXPECT_TRUE(play.LogHas("TellingTask has no field \"colour\""));
    EXPECT_TRUE(play.LogHas("test:3: there is no task \"NoSuchTask\""));
}

}
