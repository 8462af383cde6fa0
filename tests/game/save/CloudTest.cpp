/*
 * Runs the store, DataCr, against MyGooglePlayServices in game time and checks which saved game
 * may pass between disk and cloud, and when. An answer may come frames later, so a test asks, lets
 * Play run, and then looks at CachedCloudData, LastCloudLoadError or what OnCloudDataLoaded was
 * given. Kroki is the revision by which the local game and its cloud copy are compared. The
 * LaunchFlow tests cover scene requests that wait in GameLaunchFlow until they are taken.
 */
#include <gtest/gtest.h>

#include "engine/object/Record.h"
#include "engine/services/GamesServices.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"
#include "tests/support/Way.h"

namespace {

struct Session : Play {
    Ref<MyGooglePlayServices> services = Object::Create("Services")->Add<MyGooglePlayServices>();
    Ref<DataCr> data = Object::Create("Data")->Add<DataCr>();
};

}

TEST(CloudCopy, FollowsTheSavedGameAndComesBack) {
    Session play;
    int changes = 0;
    MyGooglePlayServices::AuthenticationChanged.Add([&](bool) { ++changes; });
    play.Frame();                   // it signs in by itself
    // A second attempt while the first is under way must not raise a second event, so changes ends
    // at 1.
    play.services->AuthAllways();   // one attempt at a time
    play.Run(11);
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(play.data->CachedCloudData);

    // What was saved so far is sent; for a while nothing else is.
    play.data->LastLocalSaveSucceeded();
    ASSERT_TRUE(play.RunUntil([&] { return !play.data->WysylamDane; }, 15));
    play.data->InstDataKlas->Level = 7;
    play.data->SaveZmienne(false);
    ASSERT_TRUE(play.data->LastLocalSaveSucceeded());
    bool told = false;
    // At most 100 tries of 0.2 s, 20 seconds of game time. An older copy has another Level and
    // leaves told false, so the loop asks again.
    for (int tries = 0; tries < 100 && !told; ++tries) {   // it goes up when the disk is done
        play.data->OnCloudDataLoaded = [&](const Shared<PlayerData>& copy) { told = copy && copy->Level == 7; };
        play.data->LoadDataFromCloud();
        play.Run(0.2f);
    }
    EXPECT_TRUE(told);

    // An answer that arrived but cannot be parsed: the copy from the last load must be dropped,
    // not kept beside the error.
    play.data->loadSnapshotSucceededEvent("{ broken");
    EXPECT_FALSE(play.data->CachedCloudData);
    EXPECT_TRUE(play.data->LastCloudLoadError->starts_with("Cloud save JSON is invalid: "));
    play.data->SkasujCloudDate();
    play.Run(0.2f);
    play.data->LoadDataFromCloud();
    play.Run(0.2f);
    // A missing snapshot is an ordinary answer with no copy and no error, so the JSON error from
    // before must be gone too.
    EXPECT_FALSE(play.data->CachedCloudData || play.data->LastCloudLoadError);
    // The event is static and its handler refers to the local changes, so the handler must not
    // outlive this test.
    MyGooglePlayServices::AuthenticationChanged.Clear();
}

// The cloud answers late, or the player signs in later: an older game must not replace a newer one.
TEST(CloudCopy, NothingGoesUpBeforeBothWereCompared) {
    Session play;
    play.Run(0.5f);
    play.data->AwaitComparison();
    // The round trip through JSON gives a separate record, so the 50 below leaves the live game's
    // revision alone.
    auto ahead = FromJson<PlayerData>(ToJson(*play.data->InstDataKlas));
    ahead->Kroki = 50;
    play.services->saveSnapshot(play.data->SnapshotName(), ToJson(*ahead), "another device");
    play.Run(0.2f);
    // This send must be held back; had it gone up, the load below would not find 50.
    play.data->SendDataToCloud();
    play.Run(0.2f);
    play.data->LoadDataFromCloud();
    play.Run(0.2f);
    ASSERT_TRUE(play.data->CachedCloudData);
    EXPECT_EQ(play.data->CachedCloudData->Kroki, 50);
    EXPECT_TRUE(SaveSlotService::IsCloudUnseen(0)) << "the player chooses";
    play.data->InstDataKlas->Kroki = 60;
    play.data->LoadDataFromCloud();
    play.Run(0.2f);
    EXPECT_FALSE(SaveSlotService::IsCloudUnseen(0)) << "the copy is older";
}

TEST(CloudCopy, WithoutAnAccountEveryRequestStillEnds) {
    Session play;
    GamesServices::standIn = StandIn::Refuses;
    play.Run(0.2f);
    std::string error, deleted;
    play.services->LoadSnapshotBytes("slot", nullptr, [&](const std::string& why) { error = why; });
    EXPECT_TRUE(error.ends_with(" user is not signed in."));
    // The name is checked before the account: nobody is signed in, yet the error is about the
    // blank name.
    play.services->DeleteSnapshot(" ", nullptr, [&](const std::string& why) { deleted = why; });
    EXPECT_TRUE(deleted.ends_with(" snapshot name is empty."));
    bool told = false;
    play.data->OnCloudDataLoaded = [&](const Shared<PlayerData>& copy) { told = !copy; };
    play.data->LoadDataFromCloud();
    // No frame has run since the request, so the refusal must come back within the call itself.
    EXPECT_TRUE(told);
}

TEST(LaunchFlow, RequestsAreTakenOnce) {
    Play play;
    EXPECT_EQ(GameLaunchFlow::ResolveGameplayScene("loading"), "GamePlay");
    EXPECT_EQ(GameLaunchFlow::ResolveGameplayScene({}), "GamePlay");
    EXPECT_EQ(GameLaunchFlow::ResolveGameplayScene("Arena"), "Arena");
    GameLaunchFlow::StartSelectedSlot("VirtualJoystick");
    GameLaunchFlow::ReloadGameplayThroughLoading();
    EXPECT_TRUE(GameLaunchFlow::IsGameplayReloadPending());
    GameLaunchFlow::ContinueFromLoading();
    EXPECT_FALSE(GameLaunchFlow::IsGameplayReloadPending());
    EXPECT_TRUE(GameLaunchFlow::ConsumeEnterMyShipRequest());
    EXPECT_FALSE(GameLaunchFlow::ConsumeEnterMyShipRequest());
}

TEST(LaunchFlow, ANewSavedGameBeginsAboardWhateverThePlayerWasAt) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    GameLaunchFlow::ReloadGameplayThroughLoading();
    play.Frame();
    EXPECT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 5));
    EXPECT_FALSE(play.IsOpen("Planeta"));
}

// A late answer of the games service must not bring one slot's game into another.
TEST(CloudCopy, AnAnswerForAnotherSlotIsDropped) {
    Play play;
    Object::Create("Services")->Add<MyGooglePlayServices>();
    Ref<DataCr> store = Object::Create("First")->Add<DataCr>();
    play.Run(11);
    store->SaveZmienne(false);
    ASSERT_TRUE(store->LastLocalSaveSucceeded());
    play.Run(3);
    store->LoadDataFromCloud();
    // The first store goes while its request is open, so the answer comes when slot 1 is selected.
    DestroyNow(store->object);
    SaveSlotService::TrySelectSlot(1);
    store = Object::Create("Second")->Add<DataCr>();
    play.Run(1);
    EXPECT_FALSE(store->CachedCloudData);
    SaveSlotService::TrySelectSlot(0);
    DestroyNow(store->object);
    store = Object::Create("Third")->Add<DataCr>();
    // Back in slot 0 the copy does arrive, so it was in the cloud and the second store was kept
    // from it.
    store->LoadDataFromCloud();
    play.Run(1);
    EXPECT_TRUE(store->CachedCloudData);
}
