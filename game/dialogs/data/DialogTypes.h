/*
 * Names the choices that dialog requests, results and themes store, each with its number written
 * out, so that reordering the lines doesn't change a value.
 */
#pragma once

// Only Button can make DialogResult::Is() true; with the other reasons a result never counts as
// confirmed, whatever its ButtonId.
enum class DialogCloseReason {
    Button = 0,
    CloseButton = 1,
    Escape = 2,
    Backdrop = 3,
    Replaced = 4,
    AutoClose = 5,
    CancelledByCode = 6
};
// A new style also needs a place in the enum list and in CreateDefaultStyles in DialogTheme.cpp,
// or lookups in a default theme fall back to another style.
enum class DialogButtonStyle {
    Primary = 0,
    Secondary = 1,
    Positive = 2,
    Negative = 3,
    Danger = 4,
    Warning = 5,
    Cancel = 6,
    Custom = 7
};
enum class DialogSectionType {
    Text = 0,
    Image = 1,
    Comparison = 2,
    Prefab = 3,
    Slider = 4,
    Toggle = 5,
    Selector = 6,
    Split = 7,
    TextInput = 8
};
enum class DialogButtonLayout { Auto = 0, Horizontal = 1, Vertical = 2 };   // Auto: a column from three buttons on
enum class DialogPlacement { Center = 0, Top = 1 };
enum class DialogButtonIconPosition { None = 0, Left = 1, Right = 2 };
enum class SecondaryLabelPosition { Above = 0, Below = 1 };
enum class DialogButtonContentLayout { Standard = 0, StackedCentered = 1 };
enum class DialogSplitItemType { Text = 0, Image = 1, Prefab = 2 };
enum class DialogSplitAlignment { Top = 0, Center = 1 };
enum class DialogSplitTextAlignment { Left = 0, Center = 1, Right = 2 };
enum class DialogGroupLayout { Horizontal = 0, Vertical = 1 };
enum class DialogGroupOpenMode { Together = 0, LeftToRight = 1, RandomDelay = 2 };
enum class DialogGroupCloseMode { Together = 0, SelectedFirst = 1 };
enum class DialogOpenAnimation { None = 0, Fade = 1, ScaleFade = 2, Punch = 3 };
enum class DialogCloseAnimation { None = 0, Fade = 1, Scale = 2, ScaleFade = 3, PunchOut = 4 };
