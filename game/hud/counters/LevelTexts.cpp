/*
 * Two texts follow game events while they are enabled. TextKtoryLewel keeps the last zone
 * announced and writes it again when the language changes; TextLevel reads level or stage from the
 * save data at its start and at each UpdateTextLevel.
 */
#include "game/hud/counters/LevelTexts.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/common/Actions.h"
#include "game/save/DataCr.h"

DESCRIBE(TextKtoryLewel, Text)
DESCRIBE_ENUM(TextLevel::TypTextu, Level, Stage)
DESCRIBE(TextLevel, TextLeve, TypTextuSet)

void TextKtoryLewel::OnEnable() {
    Actions::NowyLewelRozpoczety.Add(this, &TextKtoryLewel::NowyLewelRozpoczety);
    Language::changed.Add(this, &TextKtoryLewel::Write);
}

void TextKtoryLewel::OnDisable() {
    Actions::NowyLewelRozpoczety.Remove(this, &TextKtoryLewel::NowyLewelRozpoczety);
    Language::changed.Remove(this, &TextKtoryLewel::Write);
}

// The number is stored before Write, which reads it, and the text is filled before its object is
// shown.
void TextKtoryLewel::NowyLewelRozpoczety(int Lewel) {
    level = Lewel;
    Write();
    Text->object->SetActive(true);
}

void TextKtoryLewel::Write() {
    // A change of language before the first zone begins would otherwise write a zone 0.
    if (level > 0) Text->SetText(Language::Text("Zone") + " " + std::to_string(level));
}

void TextLevel::OnEnable() { Actions::UpdateTextLevel.Add(this, &TextLevel::UpdateTextLevel); }
void TextLevel::OnDisable() { Actions::UpdateTextLevel.Remove(this, &TextLevel::UpdateTextLevel); }
void TextLevel::UpdateTextLevel() {
    if (!DataCr::instance) return;
    const PlayerData& data = *DataCr::instance->InstDataKlas;
    TextLeve->SetText(TypTextuSet == TypTextu::Level ? "Level: " + std::to_string(data.Level) : "Stage: " + std::to_string(data.Stage));
}
