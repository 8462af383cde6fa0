#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/time/Task.h"

class Label;
class RectTransform;
class TextInput;

// Asks for a save slot's new name. It sits beside the dialog's text field, watches what is typed, and keeps the dialog
// above the keyboard of a phone.
class SaveSlotRenameDialog : public Component {
public:
    static Task<> ShowAsync(int slotIndex);         // done when the dialog is closed
    static Task<> ShowLegacyAsync(int slotIndex);   // the same where the presentation has no page for it

    void Initialize(int slotIndex, Ref<TextInput> input, Ref<Label> hint);
    void Save();   // closes the dialog, unless the name won't do
    void RestoreSafeArea();

    void OnEnable();
    void LateUpdate();
    void OnDisable();

private:
    Routine Focus();
    Routine TypeOn();
    void LimitName(const std::string& value);
    void RefreshHint();

    Ref<TextInput> _input;
    Ref<Label> _hint;   // how long the name is, or what is wrong with it
    Color _hintNormalColor;
    int _slotIndex = 0;
    bool _closing = false;
    Ref<RectTransform> _panel, _safeArea;   // the dialog, and what it keeps within
    Vector2 _originalAnchorMin;
    int _viewportWidth = 0, _viewportHeight = 0;   // pixels, without a keyboard
    bool _keyboardLayoutActive = false;
};
