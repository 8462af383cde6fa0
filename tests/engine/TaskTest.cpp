/*
 * Checks the coroutine tasks: how they wait for each other, for time and for answers given by
 * hand, and where results, errors and cancellations end up. Play moves the clock and collects the
 * log, which shows whether a failure was reported.
 */
#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "engine/time/Task.h"
#include "tests/support/Play.h"

namespace {

Task<int> Add(Task<int> a, int b) {
    // The await binds tighter than the plus: b is added to the result.
    int sum = co_await a + b;
    co_await RealSeconds(0.1f);
    co_return sum;
}

Task<> Fails() {
    // Waiting first makes the error come after the call has returned.
    co_await NextFrame();
    throw std::runtime_error("no room left");
}

}

class TaskAsker : public Component {
public:
    std::vector<std::string> heard;
    Task<> Ask(Task<std::string> question) { heard.push_back(co_await question); }
    Routine Wait(Task<std::string> question) {
        co_await question;
        heard.push_back("routine: " + question.Result());
    }
};
DESCRIBE(TaskAsker)

TEST(Tasks, AwaitEachOtherTimeAndAnswersGivenByHand) {
    Play play;
    TaskSource<int> source;
    Task<int> sum = Add(Add(source.GetTask(), 1), 10);
    play.Run(0.5f);
    EXPECT_FALSE(sum.Done());
    EXPECT_TRUE(source.Answer(100));
    EXPECT_FALSE(source.Answer(200));
    play.Frame();
    EXPECT_FALSE(sum.Done());
    // The inner and the outer sum wait 0.1 seconds one after the other, so one frame is too short
    // and 0.3 is enough. The result is 100 + 1 + 10; the second answer was refused.
    play.Run(0.3f);
    ASSERT_TRUE(sum.Done());
    EXPECT_EQ(sum.Result(), 111);
}

TEST(Tasks, OutliveTheirComponentAndReachRoutines) {
    Play play;
    TaskSource<std::string> source;
    Ref<TaskAsker> gone = Object::Create("a")->Add<TaskAsker>(), there = Object::Create("b")->Add<TaskAsker>();
    Task<> asked = gone->Ask(source.GetTask());
    there->StartRoutine(there->Wait(source.GetTask()));
    Destroy(gone->object);
    play.Frame();
    source.Answer("yes");
    // The task goes on inside Answer, even with its component destroyed; the routine needs a frame
    // more.
    EXPECT_TRUE(asked.Done());
    play.Frame();
    EXPECT_EQ(there->heard, std::vector<std::string>{"routine: yes"});
}

TEST(Tasks, FailuresReachWhoeverLooksOrTheLog) {
    Play play;
    Task<> seen = Fails();
    play.Run(0.1f);
    EXPECT_THROW(seen.Result(), std::runtime_error);
    EXPECT_TRUE(play.log.empty());
    // The task is dropped at once, so nobody can ask for its result and the error goes to the log.
    Fails();
    play.Run(0.1f);
    EXPECT_TRUE(play.LogHas("no room left"));
}

TEST(Tasks, EndWhenTheyAreCalledOff) {
    Play play;
    std::stop_source source;
    Task<> wanted = Delay(200), unwanted = Delay(200, source.get_token());
    Delay(200, source.get_token());   // nobody looks at this one
    play.Run(0.1f);
    EXPECT_FALSE(unwanted.Done());
    source.request_stop();
    play.Frame();
    EXPECT_THROW(unwanted.Result(), OperationCancelled);
    EXPECT_FALSE(wanted.Done());
    play.Run(0.1f);
    EXPECT_TRUE(wanted.Done());
    // Being called off is no failure, not even for the task nobody kept.
    EXPECT_TRUE(play.log.empty());
}
