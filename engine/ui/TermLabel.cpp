/*
 * Looks up a text and a font by their terms and gives them to the TextBody on the same object, on
 * enabling, on SetTerm() and whenever the language changes.
 */
#include "engine/ui/TermLabel.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/text/Font.h"
#include "engine/text/TextBody.h"

DESCRIBE(TermLabel, term, fontTerm)

void TermLabel::SetTerm(const std::string& newTerm) {
    term = newTerm;
    Show();
}

void TermLabel::Show() {
    Ref<TextBody> label = object->Get<TextBody>();
    if (!label) return;
    if (term != "-" && !term.empty()) label->SetText(Language::Text(term));
    if (fontTerm == "-" || fontTerm.empty()) return;
    // A font that isn't found leaves the present one.
    if (Ref<Font> font = Language::FindFont(fontTerm)) label->SetFont(font);
}

void TermLabel::OnEnable() {
    Language::changed.Add(this, &TermLabel::Show);
    Show();
}

void TermLabel::OnDisable() { Language::changed.Remove(this, &TermLabel::Show); }
