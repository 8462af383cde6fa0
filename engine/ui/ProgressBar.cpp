/*
 * Turns a value into a part from 0 to 1 and hands it to whichever of picture, sprite and
 * seenUntilFull are set. Set draws at once; MoveTo only notes start and goal, and Update eases
 * between them until Set ends the move.
 */
#include "engine/ui/ProgressBar.h"

#include "engine/math/Curve.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/WorldText.h"

DESCRIBE(ProgressBar, picture, sprite, label, sign, seenUntilFull, low, high, seconds, value, Set, MoveTo, SetText, Show, Hide)

void ProgressBar::OnCreate() {
    // Has to come before the first Set, which overwrites the sprite's width.
    if (sprite) fullWidth = sprite->size.x;
    Set(value);
}

// One that is switched off on the way is where it was going when it comes back.
void ProgressBar::OnDisable() {
    if (moving) Set(value);
}

// A reversed range works too: from 10 to 0, the value 4 gives -6 / -10 = 0.6. An empty range
// counts as 0 instead of dividing by zero.
float ProgressBar::Part() const { return low == high ? 0 : Clamp01((value - low) / (high - low)); }

void ProgressBar::Set(float now) {
    value = now;
    moving = false;
    Draw(Part());
}

void ProgressBar::MoveTo(float goal) {
    if (!ActiveAndEnabled() || seconds <= 0) return Set(goal);
    value = goal;
    // Starts from what is shown, so a new goal halfway causes no jump.
    from = part;
    passed = 0;
    moving = true;
}

void ProgressBar::SetRange(float empty, float full) {
    low = empty;
    high = full;
    Set(value);
}

void ProgressBar::SetText(const std::string& text) {
    if (label) label->SetText(text);
    if (sign) sign->SetText(text);
}

void ProgressBar::Show() { object->SetActive(true); }
void ProgressBar::Hide() { object->SetActive(false); }

void ProgressBar::Update() {
    if (!moving) return;
    passed += Time::RealDelta();
    if (passed >= seconds) return Set(value);
    Draw(Lerp(from, Part(), Eased(Ease::OutQuad, passed / seconds)));
}

void ProgressBar::Draw(float now) {
    part = now;
    if (picture && picture->GetMode() != Picture::Mode::Sliced) picture->SetFillAmount(part);
    else if (picture) picture->Rectangle().SetAnchors({0, 0}, {part, 1});
    if (sprite) sprite->size.x = fullWidth * part;
    if (seenUntilFull) seenUntilFull->SetActive(part < 1);
}
