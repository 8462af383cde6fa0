#pragma once

#include <string>

#include "engine/object/Asset.h"

// Where the makers are found: content/data/Makers.json.
class Makers : public Asset {
public:
    std::string mail, storePage, termsPage, privacyPage;
    static const Makers& Ours();
};
