#pragma once

#include <string>

#include "engine/data/Map.h"
#include "engine/data/Shared.h"
#include "engine/data/Text.h"

struct ZalogantData;

// What the objects of one place keep, each under its own name and a suffix.
struct Dane_Miejsca {
    Dictionary<std::string, List<int>> ListDictInt = New;
    Dictionary<std::string, List<std::string>> ListDictString = New;
    Dictionary<std::string, int> DictInt = New;
    Dictionary<std::string, bool> DictBool = New;
    Dictionary<std::string, float> DictFloat = New;
    Dictionary<std::string, Text> DictString = New;
    Dictionary<std::string, Text> DictDatatTime = New;
    Dictionary<std::string, Shared<ZalogantData>> DictZalogantData = New;   // crew members inside an object, such as a hibernation pod
    bool PierwszeSpamowanieZalogi = false;                                 // in the files; the game does not use it
    Dictionary<std::string, Shared<ZalogantData>> DictZaloganci = New;      // crew members at the place, by name

    void AfterRead();   // makes what a file has as null
};
