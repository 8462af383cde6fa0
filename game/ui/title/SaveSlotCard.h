#pragma once

#include <string>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class Button;
class Label;
class Picture;
class Sprite;
struct PointerEvent;
struct SaveSlotPresentation;
struct SelectEvent;

// Grows when it appears, and a little while it is pointed at or selected; sinks while it is pressed.
class MainMenuSlotVisual : public Component {
public:
    AuthoredEvent<> highlighted;

    void PlayReveal(float delay);   // s of real time

    void OnPointerEnter(PointerEvent&) { Highlight(true); }
    void OnPointerExit(PointerEvent&) { Highlight(false); }
    void OnPointerDown(PointerEvent&) { pressed = true; }
    void OnPointerUp(PointerEvent&) { pressed = false; }
    void OnSelect(SelectEvent& event);
    void OnDeselect(SelectEvent&) { Highlight(false); }
    void Update();
    void OnDisable();

private:
    void Highlight(bool on);
    bool isHighlighted = false, pressed = false;
    float amount = 0, pressAmount = 0;
    float revealTime = -1, revealDelay = 0;   // below 0: none runs
};

// The card of a save slot. One that holds a game can be opened up: then it may be renamed or deleted.
class SaveSlotCard : public Component {
public:
    Ref<Label> Title, Subtitle;
    Ref<Picture> Icon;
    Ref<Sprite> EmptyIcon, FilledIcon;
    Ref<Button> Choose, More, Rename, Delete;
    AuthoredEvent<> chosen, opened, renamed, deleted;

    void Show(const SaveSlotPresentation& presentation, bool empty, bool armed);
    void PlayReveal(float delay);

    void ChooseClicked() { chosen.Raise(); }
    void MoreClicked() { opened.Raise(); }
    void RenameClicked() { renamed.Raise(); }
    void DeleteClicked() { deleted.Raise(); }

private:
    void Switch(const Ref<Button>& button, bool on);
};
