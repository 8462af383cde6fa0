#pragma once

#include <string>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"

struct PointerEvent;

// Where the makers are found: content/data/Makers.json.
class Makers : public Asset {
public:
    std::string mail, storePage, termsPage, privacyPage;
    static const Makers& Ours();
};

// Opens the legal pages behind the links "terms" and "privacy" of the text beside it.
class LinkOpener : public Component {
public:
    void OnPointerClick(PointerEvent& event);
};
