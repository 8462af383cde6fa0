#pragma once

#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "game/dialogs/core/DialogCallback.h"
#include "game/dialogs/data/DialogTypes.h"

class DialogTheme;
class Label;
class Object;
class Sprite;
class TextInput;

// Dialogs as plain data: whoever asks fills these records (mostly through the builders), the views show them. A record
// is shared with the library for as long as its dialog waits or is open. Empty texts, pictures and callbacks are absent
// ones.

struct DialogResult {
    std::string DialogId;
    std::string ButtonId;   // empty unless a button closed the dialog
    DialogCloseReason CloseReason = DialogCloseReason::CancelledByCode;

    bool Confirmed() const { return Is("confirm"); }
    bool Is(std::string_view buttonId) const {
        return CloseReason == DialogCloseReason::Button && ButtonId == buttonId;
    }
};

struct DialogButtonSpec {
    std::string Id, Label, SecondaryLabel;
    ::SecondaryLabelPosition SecondaryLabelPosition = ::SecondaryLabelPosition::Below;
    Ref<Sprite> Icon;
    Ref<Sprite> TrailingIcon;   // at the right end, in place of an icon on the right
    bool AlignLabelLeft = false;
    DialogButtonIconPosition IconPosition = DialogButtonIconPosition::None;
    DialogButtonContentLayout ContentLayout = DialogButtonContentLayout::Standard;
    bool PreserveIconAspect = true;
    Color IconTint;
    bool UseIconTint = false;   // else the style's icon colour
    Vector2 IconSize;           // (0, 0): the theme's
    DialogButtonStyle Style = DialogButtonStyle::Primary;
    bool Interactable = true;
    bool CloseDialogOnClick = true;
    bool PreventDoubleClick = true;
    bool ShowBusyOnClick = false;
    std::string BusyLabel = "...";
    DialogCallback<> OnClick;
    DialogAsyncCallback OnClickAsync;   // goes before OnClick; the dialog closes when it is done

    static Shared<DialogButtonSpec> Create(const std::string& id, const std::string& label);

    // Changes in a chain.
    DialogButtonSpec& WithStyle(DialogButtonStyle style);
    DialogButtonSpec& WhenClicked(DialogCallback<> onClick);
    DialogButtonSpec& WithSecondaryLabel(const std::string& label,
                                         ::SecondaryLabelPosition position = ::SecondaryLabelPosition::Below);
    DialogButtonSpec& WithIcon(Ref<Sprite> icon, DialogButtonIconPosition position = DialogButtonIconPosition::Left);
    DialogButtonSpec& WithContentLayout(DialogButtonContentLayout layout);
};

// --- Two columns

struct DialogSplitItemSpec {
    DialogSplitItemType Type = DialogSplitItemType::Text;
    std::string Text;
    DialogSplitTextAlignment TextAlignment = DialogSplitTextAlignment::Center;
    Ref<Sprite> Image;
    std::string Caption;
    float ImageHeight = 220;
    Ref<Object> Prefab;
    float PrefabHeight = 0;
    DialogCallback<Ref<Object>> OnPrefabInstantiated;

    static Shared<DialogSplitItemSpec> TextItem(const std::string& text,
                                                DialogSplitTextAlignment alignment = DialogSplitTextAlignment::Center);
    static Shared<DialogSplitItemSpec> ImageItem(Ref<Sprite> image, const std::string& caption = "",
                                                 float height = 220);
    static Shared<DialogSplitItemSpec> PrefabItem(Ref<Object> prefab, float height = 0,
                                                  DialogCallback<Ref<Object>> onInstantiated = {});
};

struct DialogSplitColumnSpec {
    std::vector<Shared<DialogSplitItemSpec>> Items;
    Shared<DialogButtonSpec> Button;   // below the items
};

struct DialogSplitData {
    Shared<DialogSplitColumnSpec> Left = Shared<DialogSplitColumnSpec>::New(),
                                  Right = Shared<DialogSplitColumnSpec>::New();
    float LeftWeight = 1, RightWeight = 1;
    float Spacing = -1;   // negative: the theme's
    DialogSplitAlignment Alignment = DialogSplitAlignment::Top;
};

struct DialogComparisonColumnData {
    std::string Title, Text;
    Ref<Sprite> Icon;
    bool Highlighted = false;
    Shared<DialogButtonSpec> Button;
};

// --- Sections

// A part of a dialog's body. It is also the live state of its control: values that the player changes are written here
// before the callback is called.
struct DialogSectionSpec {
    DialogSectionType Type = DialogSectionType::Text;
    std::string Id, Label, Description;
    Ref<Sprite> RowIcon;
    std::string Text;

    std::string InputValue, InputPlaceholder, InputHint;
    int InputCharacterLimit = 0;                                            // 0: none
    std::function<void(Ref<TextInput>, Ref<::Label>)> OnTextInputCreated;   // the field and the hint below it

    Ref<Sprite> Image;
    std::string Caption;
    float ImageHeight = 220;
    Ref<Object> Prefab;
    float PrefabHeight = 0;

    std::string LeftTitle, LeftText;
    Ref<Sprite> LeftIcon;
    std::string RightTitle, RightText;
    Ref<Sprite> RightIcon;
    bool HighlightLeft = false, HighlightRight = false;
    Shared<DialogButtonSpec> LeftButton, RightButton;

    float SliderValue = 0, SliderMin = 0, SliderMax = 1;
    bool SliderWholeNumbers = false;
    std::string SliderValueFormat;   // empty: a whole percentage
    bool ToggleValue = false;
    std::vector<std::string> SelectorOptions;
    int SelectorIndex = 0;   // -1 without options
    bool SelectorWrapAround = true;

    Shared<DialogSplitColumnSpec> SplitLeft, SplitRight;
    float SplitLeftWeight = 1, SplitRightWeight = 1;
    float SplitSpacing = -1;
    DialogSplitAlignment SplitAlignment = DialogSplitAlignment::Top;

    DialogCallback<Ref<Object>> OnPrefabInstantiated;
    DialogCallback<float> OnSliderValueChanged;
    DialogCallback<bool> OnToggleValueChanged;
    DialogCallback<int, const std::string&> OnSelectorValueChanged;

    using Made = Shared<DialogSectionSpec>;
    static Made TextSection(const std::string& text);
    static Made ImageSection(Ref<Sprite> image, const std::string& caption = "", float height = 220);
    static Made PrefabSection(Ref<Object> prefab, float height = 0, DialogCallback<Ref<Object>> onInstantiated = {});
    static Made ComparisonSection(const std::string& leftTitle, const std::string& leftText,
                                  const std::string& rightTitle, const std::string& rightText,
                                  Ref<Sprite> leftIcon = nullptr, Ref<Sprite> rightIcon = nullptr);
    static Made ComparisonChoiceSection(const DialogComparisonColumnData& left,
                                        const DialogComparisonColumnData& right);
    static Made SliderSection(const std::string& id, const std::string& label, float value,
                              DialogCallback<float> onChanged = {}, float min = 0, float max = 1,
                              bool wholeNumbers = false);
    static Made ToggleSection(const std::string& id, const std::string& label, bool value,
                              DialogCallback<bool> onChanged = {});
    static Made SelectorSection(const std::string& id, const std::string& label, std::vector<std::string> options,
                                int selectedIndex = 0, DialogCallback<int, const std::string&> onChanged = {},
                                bool wrapAround = true);
    static Made SplitSection(Shared<DialogSplitColumnSpec> left, Shared<DialogSplitColumnSpec> right,
                             float leftWeight = 1, float rightWeight = 1, float spacing = -1,
                             DialogSplitAlignment alignment = DialogSplitAlignment::Top);
    static Made TextInputSection(const std::string& id, const std::string& value, const std::string& placeholder,
                                 int characterLimit = 0, const std::string& hint = "",
                                 std::function<void(Ref<TextInput>, Ref<::Label>)> onCreated = {});
};

// --- Requests

struct DialogBehavior {
    bool CloseOnEscape = true;   // or it presses the cancel button
    bool CloseOnBackdrop = false;
    bool PauseGame = false;
    bool QueueIfAnotherIsOpen = true;    // else it is cancelled at once
    bool ReplaceCurrentDialog = false;   // goes before queuing
    bool AllowNoButtons = false;         // else an "OK" button is added
    float AutoCloseDelay = 0;            // s of real time; 0: never
};

struct DialogRequest {
    std::string Id;
    std::string Title, Subtitle;
    std::vector<Shared<DialogSectionSpec>> Sections;
    std::vector<Shared<DialogButtonSpec>> Buttons;
    Shared<DialogBehavior> Behavior = Shared<DialogBehavior>::New();
    DialogButtonLayout ButtonLayout = DialogButtonLayout::Auto;
    bool ShowCloseButton = false;
    bool FitContent = false;   // as wide as it needs to be
    DialogPlacement Placement = DialogPlacement::Center;
    float PlacementOffset = 0;   // from the top, when placed there
    bool ShowBackdrop = true;
    bool BlockRaycasts = true;   // takes all pointers from what lies behind
    bool CompactHeight = false;
    bool AllowContentScrolling = true;
    std::string DefaultButtonId;   // selected first for keys and gamepads
    std::string CancelButtonId;    // pressed by Escape
    bool RequireChoice = false;    // only its buttons lead out
    Ref<DialogTheme> ThemeOverride;
    Ref<Sprite> BodyIcon;   // left of the first text
    Color BodyIconColor;
    float BodyIconSize = 144, BodyIconHorizontalPadding = 0;
    DialogCallback<const DialogResult&> OnClosed;

    explicit DialogRequest(const std::string& id = "");   // a blank id becomes "dialog"
};

// Several dialogs side by side, answered as one.
struct DialogGroupRequest {
    std::string Id;
    std::vector<Shared<DialogRequest>> Dialogs;
    DialogGroupLayout Layout = DialogGroupLayout::Horizontal;
    float Spacing = -1, Padding = -1;   // negative, here and below: the theme's
    bool AutoStackOnNarrowScreen = true;
    bool RequireChoice = false;
    bool OverrideOpenMode = false;
    DialogGroupOpenMode OpenMode = DialogGroupOpenMode::Together;
    float OpenCascadeDelay = -1, OpenRandomDelayMin = -1, OpenRandomDelayMax = -1;
    bool OverrideCloseMode = false;
    DialogGroupCloseMode CloseMode = DialogGroupCloseMode::Together;
    float CloseCascadeDelay = -1;
    Shared<DialogBehavior> Behavior = Shared<DialogBehavior>::New();
    DialogCallback<const DialogResult&> OnClosed;

    explicit DialogGroupRequest(const std::string& id = "");   // a blank id becomes "dialog_group"
};

// A required choice leaves no way out but the buttons.
struct DialogRules {
    static void NoOtherWayOut(DialogBehavior& behavior);   // Escape, backdrop, time
    static void RequireChoice(DialogRequest& request);
    static void RequireChoiceOfCard(DialogRequest& request);   // one of a group
};
