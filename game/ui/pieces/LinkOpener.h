#pragma once

#include "engine/object/Component.h"

struct PointerEvent;

// Opens the legal pages behind the links "terms" and "privacy" of the text beside it.
class LinkOpener : public Component {
public:
    void OnPointerClick(PointerEvent& event);
};
