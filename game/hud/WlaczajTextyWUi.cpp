#include "game/hud/WlaczajTextyWUi.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"

DESCRIBE(WlaczajTextyWUi, TextLevelClearObj, TextGameOverObj, TextShipIsFull, TextNaKoniec, WlaczNapisyKoncowe)

void WlaczajTextyWUi::OnEnable() {
    Actions::TextLevelClear.Add(this, &WlaczajTextyWUi::TextLevelClear);
    Actions::TextGameOver.Add(this, &WlaczajTextyWUi::TextGameOver);
    Actions::ShipIsFullText.Add(this, &WlaczajTextyWUi::ShipIsFull);
    for (const Ref<Object>& text : {TextLevelClearObj, TextGameOverObj, TextShipIsFull, Ref<Object>(TextNaKoniec->object)}) text->SetActive(false);
}

void WlaczajTextyWUi::OnDisable() {
    CancelCalls();
    Actions::TextLevelClear.Remove(this, &WlaczajTextyWUi::TextLevelClear);
    Actions::TextGameOver.Remove(this, &WlaczajTextyWUi::TextGameOver);
    Actions::ShipIsFullText.Remove(this, &WlaczajTextyWUi::ShipIsFull);
}

void WlaczajTextyWUi::TextLevelClear() { TextLevelClearObj->SetActive(true); }
void WlaczajTextyWUi::ShipIsFull() { TextShipIsFull->SetActive(true); }

void WlaczajTextyWUi::TextGameOver() {
    TextGameOverObj->SetActive(true);
    CallLater("WlaczNapisyKoncowe", 1);
}

// "Enemies: 12", with a mark when that was never more.
static std::string Reached(const char* term, int value, const char* record) {
    std::string line = Language::Text(term) + ": " + std::to_string(value);
    DataCr& store = *DataCr::instance;
    if (value <= store.LoadInt(record)) return line;
    store.SaveInt(record, value);
    return line + " <color=#ffd23e>" + Language::Text("Leaderboard/NewBest") + "</color>";
}

void WlaczajTextyWUi::WlaczNapisyKoncowe() {
    const MyFunction& board = *MyFunction::Shared();
    TextNaKoniec->SetText(Reached("Sector", DataCr::instance->InstDataKlas->Stage, "LevelRekord") + "\n" + Reached("Enemies", board.Kills, "KillsRekord") + "\n" +
                          Reached("Coins", board.CoinCollected, "CoinsRekord"));
    TextNaKoniec->object->SetActive(true);
}
