#pragma once

#include <string>

#include "engine/object/Component.h"

struct PointerEvent;

// Opens the legal pages behind the links "terms" and "privacy" of the text beside it.
class LinkOpener : public Component {
public:
    static constexpr const char *Terms = "https://www.example.org/velmor/terms", *Privacy = "https://www.example.org/velmor/privacy";
    std::string termsPage = Terms, privacyPage = Privacy;

    void OnPointerClick(PointerEvent& event);
};
