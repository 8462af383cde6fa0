#include "game/interface/BeginnersHint.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "game/interface/ShortTexts.h"
#include "game/save/DataCr.h"

bool TellABeginner(const std::string& key, const std::string& term, int most, float seconds) {
    if (!DataCr::instance || !MagaerKomunikatow::instance) return false;
    const int told = std::max(DataCr::instance->LoadInt(key), 0);
    if (told >= most) return false;
    DataCr::instance->SaveInt(key, told + 1);
    MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text(term), seconds);
    return true;
}
