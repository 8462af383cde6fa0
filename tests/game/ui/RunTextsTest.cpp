/*
 * Raises the actions behind the texts of a run and checks what is shown, saved and marked.
 */
#include <gtest/gtest.h>

#include "engine/ui/Label.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/hud/WlaczajTextyWUi.h"
#include "game/save/DataCr.h"
#include "tests/support/Way.h"

TEST(RunTexts, TellThatAllIsDoneAndMarkOnlyWhatWasBeaten) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const WlaczajTextyWUi& texts = *play.FindA<WlaczajTextyWUi>();
    EXPECT_FALSE(texts.TextLevelClearObj->Active());
    Actions::TextLevelClear.Raise();
    play.Run(0.5f);
    EXPECT_TRUE(texts.TextLevelClearObj->Active());
    play.Picture("all-done");
    texts.TextLevelClearObj->SetActive(false);

    DataCr& store = *DataCr::instance;
    store.InstDataKlas->Stage = 7;
    MyFunction::Shared()->Kills = 12;
    MyFunction::Shared()->CoinCollected = 30;
    // One case of each kind: level 7 equals its record, 12 kills beat 10, and 30 coins fall short
    // of 40. Only the kills may change what is saved.
    store.SaveInt("LevelRekord", 7);
    store.SaveInt("KillsRekord", 10);
    store.SaveInt("CoinsRekord", 40);
    Actions::TextGameOver.Raise();
    play.Run(1.2f);
    play.Picture("run-summary");
    EXPECT_EQ(store.LoadInt("LevelRekord"), 7);
    EXPECT_EQ(store.LoadInt("KillsRekord"), 12);
    EXPECT_EQ(store.LoadInt("CoinsRekord"), 40);
    const std::string shown = texts.TextNaKoniec->Text();
    // The tag must stand right behind the 12, with one character between them. The first and the
    // last tag found are the same, so there is just one.
    EXPECT_EQ(shown.find("<color"), shown.find("12") + 3) << shown;
    EXPECT_EQ(shown.rfind("<color"), shown.find("<color")) << shown;
}
