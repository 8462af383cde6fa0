/*
 * Shows a button when a touch starts and hides it four seconds after the latest one began,
 * listening only while enabled.
 */
#include "game/hud/buttons/FilmControls.h"

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"

DESCRIBE(FilmControls, button, Hide)

void FilmControls::OnEnable() { Gestures::touchStarted.Add(this, &FilmControls::Show); }

void FilmControls::OnDisable() {
    Gestures::touchStarted.Remove(this, &FilmControls::Show);
    CancelCalls("Hide");
    Hide();
}

void FilmControls::Show(const Gesture&) {
    constexpr float Stays = 4;   // s
    button->SetActive(true);
    // Each touch starts the time anew; the older call would hide the button too early.
    CancelCalls("Hide");
    CallLater("Hide", Stays);
}

void FilmControls::Hide() {
    if (button) button->SetActive(false);
}
