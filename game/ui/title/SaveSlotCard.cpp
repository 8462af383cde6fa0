/*
 * Fills in a save slot's card and animates it and its buttons. Show sets texts, colours and icon
 * and lets Switch turn the buttons on or off; a button that appears plays its own reveal. In
 * MainMenuSlotVisual events set flags, and Update eases the size toward them.
 */
#include "game/ui/title/SaveSlotCard.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/ui/title/SaveSlotMenuPresenter.h"

DESCRIBE(MainMenuSlotVisual, highlighted)
DESCRIBE(SaveSlotCard, Title, Subtitle, Icon, EmptyIcon, FilledIcon, Choose, More, Rename, Delete, chosen, opened, renamed, deleted, ChooseClicked,
         MoreClicked, RenameClicked, DeleteClicked)

static constexpr float GrowSeconds = 0.38f;

void MainMenuSlotVisual::PlayReveal(float delay) {
    revealTime = 0;
    revealDelay = delay;
    // Sets the size at once, so the card is not left at its old size until the next Update.
    Update();
}

void MainMenuSlotVisual::OnSelect(SelectEvent& event) {
    // Selecting by pointer does not light the card; the pointer's enter and exit do that.
    if (!event.byPointer) Highlight(true);
}

void MainMenuSlotVisual::Highlight(bool on) {
    // Raised only on the change from off to on, so enter followed by select tells it once.
    if (on && !isHighlighted) highlighted.Raise();
    isHighlighted = on;
}

void MainMenuSlotVisual::Update() {
    float passed = Time::RealDelta();
    amount = MoveTowards(amount, isHighlighted ? 1.0f : 0.0f, 6.5f * passed);
    pressAmount = MoveTowards(pressAmount, pressed ? 1.0f : 0.0f, (pressed ? 16.0f : 10.0f) * passed);
    float size = 1;
    if (revealTime >= 0) {
        revealTime += passed;
        // With a delay of 0.1, at 0.29 s part is 0.5, x is -0.5 and the size about 0.94. Before
        // the delay is over part is negative and the card has size 0.
        float part = (revealTime - revealDelay) / GrowSeconds, x = std::min(part, 1.0f) - 1;
        size = part < 0 ? 0 : 1 + 1.55f * x * x * x + 0.55f * x * x;   // a little too far, then back
        if (part >= 1) revealTime = -1;
    }
    size *= (1 + 0.018f * amount) * (1 - 0.09f * pressAmount);
    object->SetLocalScale({size, size, 1});
}

void MainMenuSlotVisual::OnDisable() {
    // Without this a card switched off while lit or pressed would come back in that state.
    isHighlighted = pressed = false;
    amount = pressAmount = 0;
    object->SetLocalScale({1, 1, 1});
}

// --- The card

void SaveSlotCard::Switch(const Ref<Button>& button, bool on) {
    // A repeated Show with the same state stops here and does not replay the reveal.
    if (button->object->ActiveSelf() == on) return;
    button->object->SetActive(on);
    if (Ref<MainMenuSlotVisual> visual = button->object->Get<MainMenuSlotVisual>(); on && visual) visual->PlayReveal(0);
}

void SaveSlotCard::Show(const SaveSlotPresentation& presentation, bool empty, bool armed) {
    constexpr Color Gold = Color::Hex(0xffd23e), Cream = Color::Hex(0xfdf3e3);
    Title->SetText(presentation.Title);
    Title->SetColor(empty ? Cream : Gold);
    Subtitle->SetText(presentation.Subtitle);
    Icon->SetSprite(empty ? EmptyIcon : FilledIcon);
    Choose->SetInteractable(presentation.Interactable);
    // Arming swaps More for Rename and Delete. `empty` is not looked at for those two, so the
    // caller should arm only slots that hold a game.
    Switch(More, !empty && !armed);
    Switch(Rename, armed);
    Switch(Delete, armed);
}

void SaveSlotCard::PlayReveal(float delay) {
    if (Ref<MainMenuSlotVisual> visual = object->Get<MainMenuSlotVisual>()) visual->PlayReveal(delay);
}
