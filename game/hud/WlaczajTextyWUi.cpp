/*
 * Switches the large texts of a run on when the matching events in Actions are raised. They start
 * hidden at each enabling. The end of the game also starts a short wait, after which the summary
 * is put together from the stage, the kills and the coins, and new records are saved on the way.
 */
#include "game/hud/WlaczajTextyWUi.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/save/DataCr.h"

DESCRIBE(WlaczajTextyWUi, TextLevelClearObj, TextGameOverObj, TextShipIsFull, TextNaKoniec, WlaczNapisyKoncowe)

void WlaczajTextyWUi::OnEnable() {
    Actions::TextLevelClear.Add(this, &WlaczajTextyWUi::TextLevelClear);
    Actions::TextGameOver.Add(this, &WlaczajTextyWUi::TextGameOver);
    Actions::ShipIsFullText.Add(this, &WlaczajTextyWUi::ShipIsFull);
    for (const Ref<Object>& text : {TextLevelClearObj, TextGameOverObj, TextShipIsFull, Ref<Object>(TextNaKoniec->object)}) text->SetActive(false);
}

void WlaczajTextyWUi::OnDisable() {
    // Drops a summary still waiting from TextGameOver, so that it can't appear after this was
    // switched off.
    CancelCalls();
    Actions::TextLevelClear.Remove(this, &WlaczajTextyWUi::TextLevelClear);
    Actions::TextGameOver.Remove(this, &WlaczajTextyWUi::TextGameOver);
    Actions::ShipIsFullText.Remove(this, &WlaczajTextyWUi::ShipIsFull);
}

void WlaczajTextyWUi::TextLevelClear() { TextLevelClearObj->SetActive(true); }
void WlaczajTextyWUi::ShipIsFull() { TextShipIsFull->SetActive(true); }

void WlaczajTextyWUi::TextGameOver() {
    TextGameOverObj->SetActive(true);
    // Called by its name: whoever renames the method has to change this string too.
    CallLater("WlaczNapisyKoncowe", 1);
}

// A mark when that was never more.
static std::string NewRecord(int value, const char* record) {
    DataCr& store = *DataCr::instance;
    // Reaching the old record again isn't a new one. A higher value is saved at once, so asking a
    // second time with the same value gives no mark.
    if (value <= store.LoadInt(record)) return "";
    store.SaveInt(record, value);
    return "<color=#ff0000>New Record</color=#ff0000>";
}

void WlaczajTextyWUi::WlaczNapisyKoncowe() {
    const MyFunction& board = *MyFunction::Shared();
    const int level = DataCr::instance->InstDataKlas->Stage;
    TextNaKoniec->SetText("Level:" + std::to_string(level) + " " + NewRecord(level, "LevelRekord") +
                          "\nKills:" + std::to_string(board.Kills) + " " + NewRecord(board.Kills, "KillsRekord") +
                          "\nCoins:<size=120%><incr><sprite name=coins>" + std::to_string(board.CoinCollected) + "</incr><size=100%> " +
                          NewRecord(board.CoinCollected, "CoinsRekord"));
    TextNaKoniec->object->SetActive(true);
}
