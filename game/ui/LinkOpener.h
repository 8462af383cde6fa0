#pragma once

#include <string>

#include "engine/object/Component.h"

struct PointerEvent;

// Opens the legal pages behind the links "terms" and "privacy" of the text beside it.
class LinkOpener : public Component {
public:
    std::string termsPage = "https://www.example.org/velmor/terms";
    std::string privacyPage = "https://www.example.org/velmor/privacy";

    void OnPointerClick(PointerEvent& event);
};
