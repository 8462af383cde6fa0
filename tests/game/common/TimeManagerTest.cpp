/*
 * Drives a set clock past a due time and checks when the events fire and in what order, then how a
 * server's time is parsed.
 */
#include <gtest/gtest.h>

#include "game/common/TimeManager.h"
#include "tests/support/Play.h"

TEST(TimeManager, FiresWhatIsDueTheNewestFirst) {
    Play play;
    Time::SetUtcMicroseconds(1'000'000'000'000'000);
    Ref<Object> clocks = Object::Create("Clocks");
    clocks->Add<TimeFromSerwer>();
    Ref<TimeManager> manager = clocks->Add<TimeManager>();
    std::string order;
    double left = 0;
    DateTime due = DateTime::UtcNow() + TimeSpan::FromSeconds(2.5);
    manager->SheduleEvent([&] { order += "a"; }, due, [&](TimeSpan rest) { left = rest.TotalSeconds(); });
    manager->SheduleEvent([&] {
        order += "b";
        // Already due when it is added, c still waits for the next round and must not disturb the
        // one under way.
        manager->SheduleEvent([&] { order += "c"; }, due);
    }, due);
    play.Run(2.1f);
    EXPECT_EQ(order, "");
    // The rest is told about once a second: the last report came at 2.0 s, hence 0.5 and not 0.4.
    EXPECT_NEAR(left, 0.5, 0.05);
    play.Run(1);
    EXPECT_EQ(order, "ba");
    play.Run(1);
    EXPECT_EQ(order, "bac");
    EXPECT_TRUE(manager->events.empty());
    // 14:05:09 at +01:00 is 13:05:09 in UTC.
    EXPECT_EQ(TimeFromSerwer::ExtractDateTimeFromJson(R"({"datetime":"2026-03-07T14:05:09+01:00"})"), DateTime(2026, 3, 7, 13, 5, 9));
    EXPECT_THROW(TimeFromSerwer::ExtractDateTimeFromJson("{}"), std::exception);
}
