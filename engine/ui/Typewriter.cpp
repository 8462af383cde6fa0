/*
 * Counts letters up by real time and shows that many of the label's characters until the count
 * reaches them all or the label is gone; then Finish lifts the limit and calls whenShown once.
 */
#include "engine/ui/Typewriter.h"

#include <utility>

#include "engine/object/Describe.h"
#include "engine/text/TextBody.h"
#include "engine/time/Time.h"

DESCRIBE(Typewriter, lettersPerSecond, Finish)

void Typewriter::Type(const std::string& text, std::function<void()> shown) {
    if (Ref<TextBody> label = object->Get<TextBody>()) label->SetText(text);
    Restart(std::move(shown));
}

void Typewriter::Restart(std::function<void()> shown) {
    whenShown = std::move(shown);
    letters = 0;
    typing = true;
    if (Ref<TextBody> label = object->Get<TextBody>()) label->SetVisibleCharacters(0);
}

void Typewriter::Finish() {
    if (!typing) return;
    typing = false;
    if (Ref<TextBody> label = object->Get<TextBody>()) label->SetVisibleCharacters(-1);
    // Emptied before the call, so that the callback may start the next text with a callback of its
    // own.
    if (auto shown = std::exchange(whenShown, nullptr)) shown();
}

void Typewriter::OnDisable() {
    if (!typing) return;
    // Cleared first: disabling shows the whole text but tells nobody.
    whenShown = nullptr;
    Finish();
}

void Typewriter::Update() {
    if (!typing) return;
    Ref<TextBody> label = object->Get<TextBody>();
    letters += lettersPerSecond * Time::RealDelta();
    if (!label || letters >= static_cast<float>(label->CharacterCount())) return Finish();
    label->SetVisibleCharacters(static_cast<int>(letters));
}
