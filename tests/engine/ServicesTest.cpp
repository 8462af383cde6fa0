/*
 * Checks the services that answer through callbacks, and the escaping of text for links. Calls
 * return before their answer is there, and the answers arrive while Play runs frames, so the tests
 * ask, run a frame or more, and only then look at what the callbacks stored.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/data/Files.h"
#include "engine/services/Ads.h"
#include "engine/services/Consent.h"
#include "engine/services/GamesServices.h"
#include "engine/services/Web.h"
#include "tests/support/Play.h"

namespace {

// Reading is asked for from within the answer to opening, so it takes more than one frame. The
// player must be signed in, since value() throws without a snapshot. "no answer" tells a missing
// callback from an empty snapshot.
std::string ReadSnapshot(Play& play, const std::string& name) {
    std::string found = "no answer";
    GamesServices::OpenSnapshot(name, [&](ServiceStatus, std::optional<Snapshot> snapshot) {
        GamesServices::ReadSnapshot(snapshot.value(), [&](ServiceStatus, std::string bytes) { found = bytes; });
    });
    play.Run(0.1f);
    return found;
}

}

TEST(Answers, ComeInALaterFrameAlsoFromOtherThreads) {
    Play play;
    int answers = 0;
    // The inner answer is queued while the outer one runs, and must wait for the next frame
    // instead of joining the current one: 1 after the first frame, 2 after the second.
    std::thread([&] { Answers::Later([&] { Answers::Later([&] { ++answers; }), ++answers; }); }).join();
    EXPECT_EQ(answers, 0);
    play.Frame();
    EXPECT_EQ(answers, 1);
    play.Frame();
    EXPECT_EQ(answers, 2);
}

TEST(GamesServices, KeepSavedGamesByName) {
    Play play;
    ServiceStatus status{};
    GamesServices::OpenSnapshot("slot", [&](ServiceStatus now, std::optional<Snapshot>) { status = now; });
    play.Frame();
    EXPECT_EQ(status, ServiceStatus::NotSignedIn);
    GamesServices::SignIn(false, nullptr);
    EXPECT_EQ(GamesServices::AccountId(), "");
    play.Frame();
    EXPECT_NE(GamesServices::AccountId(), "");

    // The explicit length keeps the zero byte and the c after it; a plain literal would end at the
    // b.
    const std::string name = "../slot 1", bytes("a\nb\0c", 5);
    EXPECT_EQ(ReadSnapshot(play, name), "");
    GamesServices::CommitSnapshot({name, "day 1\nnight"}, bytes, nullptr);
    GamesServices::CommitSnapshot({"other", ""}, "x", nullptr);
    EXPECT_EQ(ReadSnapshot(play, name), bytes);
    EXPECT_TRUE(Files::List(Files::Folder(), "*slot*").empty());   // not among the local ones

    std::vector<Snapshot> all;
    GamesServices::ListSnapshots([&](ServiceStatus, std::vector<Snapshot> found) { all = found; });
    play.Frame();
    // Stops the test here on a wrong count, because all[0] is read below.
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0].name, name);
    EXPECT_EQ(all[0].description, "day 1 night");
    GamesServices::DeleteSnapshot(all[0]);
    // Deleting a second time must do no harm, and the name then reads as empty, like one never
    // saved.
    GamesServices::DeleteSnapshot(all[0]);
    EXPECT_EQ(ReadSnapshot(play, name), "");
}

TEST(Ads, APlaceholderOpensRewardsAndCloses) {
    Play play;
    std::string told;
    Ads::rewardedOpened.Add([&](const AdInfo& ad) { told += "opened " + ad.auctionId + ", "; });
    Ads::rewarded.Add([&](const std::string&, const AdInfo& ad) { told += "rewarded " + ad.auctionId + ", "; });
    Ads::rewardedClosed.Add([&](const AdInfo&) { told += "closed"; });
    Ads::rewardedFailed.Add([&](const std::string&, const AdInfo&) { told += "failed, "; });
    Ads::Start("key");
    Ads::PauseGameWhileShown(true);
    Ads::ShowRewarded();
    play.Frame();
    EXPECT_EQ(told, "failed, ");

    told.clear();
    Ads::standIn = StandIn::Works;
    Ads::ShowRewarded();
    play.Run(1);
    // Game time stands still while the ad is open, yet the ad closes within the next two seconds,
    // so its own clock cannot depend on the scale.
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_TRUE(play.Picture("ad"));
    play.Run(2);
    EXPECT_EQ(told, "opened auction-1, rewarded auction-1, closed");
    EXPECT_EQ(Time::Scale(), 1);
}

TEST(Web, TextInLinksIsEscaped) {
    // Escaping works on UTF-8 bytes, so ż becomes the two codes %C5%BC, and a space becomes %20,
    // not a plus.
    EXPECT_EQ(Web::Escape("Zażółć & co?"), "Za%C5%BC%C3%B3%C5%82%C4%87%20%26%20co%3F");
    EXPECT_EQ(Web::Unescape(Web::Escape("100% ż/..\n")), "100% ż/..\n");
    Play play;
    Web::OpenPage("file:///etc/passwd");
    EXPECT_TRUE(play.LogHas("not a web address"));
}
