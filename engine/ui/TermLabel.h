#pragma once

#include "engine/object/Component.h"

// Gives the label beside it the text and the font of two terms, and follows the player's language.
class TermLabel : public Component {
public:
    std::string term = "-";       // "-" keeps the text
    std::string fontTerm = "-";   // "-" keeps the font

    void SetTerm(const std::string& newTerm);
    void Show();

    void OnEnable();
    void OnDisable();
};
