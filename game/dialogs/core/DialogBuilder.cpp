/*
 * Builders that fill the description of a dialog, or of a group of dialogs, through chained calls.
 * Each call changes the description and returns the builder, and sections, buttons and cards are
 * kept in the order of the calls. Nested parts come from a configure function, which gets a
 * temporary builder whose content is then taken over. Some calls set several options at once, so a
 * later call can overwrite part of them, and order matters. Nothing is shown before Show or
 * ShowAsync hands the request to Dialogs.
 */
#include "game/dialogs/core/DialogBuilder.h"

#include <stdexcept>

#include "engine/data/Text.h"
#include "game/dialogs/core/Dialogs.h"

struct DialogBuilding {
    // Checks the button only after configure has run, so the calls inside it may come in any
    // order. A blank Id throws. An empty label is replaced by the Id, so a button with only the Id
    // "ok" reads "ok".
    static Shared<DialogButtonSpec> Button(const ConfigureButton& configure) {
        Need(configure, "configure");
        DialogButtonBuilder builder;
        configure(builder);
        if (IsBlank(builder.spec->Id)) throw std::logic_error("Dialog button requires a stable Id.");
        if (builder.spec->Label.empty()) builder.spec->Label = builder.spec->Id;
        return builder.spec;
    }
    // The short form for the usual button; other options, such as an icon or a busy label, need
    // the configure form.
    static Shared<DialogButtonSpec> Button(const std::string& id, const std::string& label, DialogCallback<> onClick,
                                           DialogButtonStyle style) {
        Shared<DialogButtonSpec> button = DialogButtonSpec::Create(id, label);
        button->WhenClicked(std::move(onClick)).WithStyle(style);
        return button;
    }
    // Takes whatever can be tested as a bool, such as a function, a Ref or a Shared. The
    // exception's text is just the name of the missing argument, so callers pass the name their
    // own user knows.
    template <class T>
    static void Need(const T& given, const char* name) {
        if (!given) throw std::invalid_argument(name);
    }
};

// --- Button

DialogButtonBuilder& DialogButtonBuilder::Id(const std::string& id) { return spec->Id = id, *this; }
// Assignment binds tighter than the comma, so these one-line setters store the value first and
// then return the builder.
DialogButtonBuilder& DialogButtonBuilder::Label(const std::string& text) { return spec->Label = text, *this; }
DialogButtonBuilder& DialogButtonBuilder::SecondaryLabel(const std::string& text, SecondaryLabelPosition position) {
    return spec->WithSecondaryLabel(text, position), *this;
}
DialogButtonBuilder& DialogButtonBuilder::Icon(Ref<Sprite> icon, DialogButtonIconPosition position) {
    return spec->WithIcon(icon, position), *this;
}
// The flag goes with the color, so a tint set on purpose can be told from the default even if both
// are the same color.
DialogButtonBuilder& DialogButtonBuilder::IconTint(Color tint) {
    spec->IconTint = tint;
    spec->UseIconTint = true;
    return *this;
}
DialogButtonBuilder& DialogButtonBuilder::IconSize(float width, float height) {
    return spec->IconSize = {width, height}, *this;
}
DialogButtonBuilder& DialogButtonBuilder::ContentLayout(DialogButtonContentLayout layout) {
    return spec->ContentLayout = layout, *this;
}
DialogButtonBuilder& DialogButtonBuilder::Style(DialogButtonStyle style) { return spec->Style = style, *this; }
DialogButtonBuilder& DialogButtonBuilder::Interactable(bool on) { return spec->Interactable = on, *this; }
DialogButtonBuilder& DialogButtonBuilder::CloseDialogOnClick(bool on) { return spec->CloseDialogOnClick = on, *this; }
DialogButtonBuilder& DialogButtonBuilder::PreventDoubleClick(bool on) { return spec->PreventDoubleClick = on, *this; }
// An empty label becomes "...", so that the busy button still has a text.
DialogButtonBuilder& DialogButtonBuilder::BusyOnClick(const std::string& label) {
    spec->ShowBusyOnClick = true;
    spec->BusyLabel = label.empty() ? "..." : label;
    return *this;
}
DialogButtonBuilder& DialogButtonBuilder::OnClick(DialogCallback<> callback) {
    return spec->OnClick = std::move(callback), *this;
}
// The busy display follows the callback: an empty one switches it off, even after BusyOnClick.
// Both methods write BusyLabel, so the later call decides the text.
DialogButtonBuilder& DialogButtonBuilder::OnClickAsync(DialogAsyncCallback callback, const std::string& busyLabel) {
    spec->OnClickAsync = std::move(callback);
    // Asks the stored callback, because the parameter has been moved from and no longer tells
    // whether one was given.
    spec->ShowBusyOnClick = static_cast<bool>(spec->OnClickAsync);
    spec->BusyLabel = busyLabel.empty() ? "..." : busyLabel;
    return *this;
}

// --- Columns

DialogComparisonColumnBuilder& DialogComparisonColumnBuilder::Title(const std::string& text) {
    return data.Title = text, *this;
}
DialogComparisonColumnBuilder& DialogComparisonColumnBuilder::Text(const std::string& text) {
    return data.Text = text, *this;
}
DialogComparisonColumnBuilder& DialogComparisonColumnBuilder::Icon(Ref<Sprite> icon) { return data.Icon = icon, *this; }
DialogComparisonColumnBuilder& DialogComparisonColumnBuilder::Highlight(bool on) {
    return data.Highlighted = on, *this;
}
// A column has a single place for a button, so a second call, in either form, replaces the first.
// The dialog's own Button adds to a list instead.
DialogComparisonColumnBuilder& DialogComparisonColumnBuilder::Button(const std::string& id, const std::string& label,
                                                                     DialogCallback<> onClick,
                                                                     DialogButtonStyle style) {
    return data.Button = DialogBuilding::Button(id, label, std::move(onClick), style), *this;
}
DialogComparisonColumnBuilder& DialogComparisonColumnBuilder::Button(const ConfigureButton& configure) {
    return data.Button = DialogBuilding::Button(configure), *this;
}

// Texts, images and prefabs share one list, so they keep the order in which they were added,
// however they are mixed. The button is held apart from them and may be set at any point.
DialogSplitColumnBuilder& DialogSplitColumnBuilder::Text(const std::string& text, DialogSplitTextAlignment alignment) {
    return column->Items.push_back(DialogSplitItemSpec::TextItem(text, alignment)), *this;
}
DialogSplitColumnBuilder& DialogSplitColumnBuilder::Image(Ref<Sprite> image, const std::string& caption, float height) {
    return column->Items.push_back(DialogSplitItemSpec::ImageItem(image, caption, height)), *this;
}
DialogSplitColumnBuilder& DialogSplitColumnBuilder::Prefab(Ref<Object> prefab, float height,
                                                           DialogCallback<Ref<Object>> onInstantiated) {
    // A missing prefab throws here, at the call that passed it, and not later when the dialog is
    // put together.
    DialogBuilding::Need(prefab, "prefab");
    return column->Items.push_back(DialogSplitItemSpec::PrefabItem(prefab, height, std::move(onInstantiated))), *this;
}
DialogSplitColumnBuilder& DialogSplitColumnBuilder::Button(const std::string& id, const std::string& label,
                                                           DialogCallback<> onClick, DialogButtonStyle style) {
    return column->Button = DialogBuilding::Button(id, label, std::move(onClick), style), *this;
}
DialogSplitColumnBuilder& DialogSplitColumnBuilder::Button(const ConfigureButton& configure) {
    return column->Button = DialogBuilding::Button(configure), *this;
}

// Starts from a new column each time, so a second Left call replaces the whole column and doesn't
// add to it. Right works the same way.
DialogSplitBuilder& DialogSplitBuilder::Left(const Configure& configure) {
    DialogBuilding::Need(configure, "configure");
    DialogSplitColumnBuilder builder;
    configure(builder);
    return data.Left = builder.column, *this;
}
DialogSplitBuilder& DialogSplitBuilder::Right(const Configure& configure) {
    DialogBuilding::Need(configure, "configure");
    DialogSplitColumnBuilder builder;
    configure(builder);
    return data.Right = builder.column, *this;
}
DialogSplitBuilder& DialogSplitBuilder::Ratio(float leftWeight, float rightWeight) {
    data.LeftWeight = std::max(leftWeight, 0.01f);
    data.RightWeight = std::max(rightWeight, 0.01f);
    return *this;
}
// All negative values are stored as the one mark -1, while 0 remains a real spacing: -3 becomes
// -1, and 0 stays 0.
DialogSplitBuilder& DialogSplitBuilder::Spacing(float value) { return data.Spacing = value < 0 ? -1 : value, *this; }
DialogSplitBuilder& DialogSplitBuilder::AlignTop() { return data.Alignment = DialogSplitAlignment::Top, *this; }
DialogSplitBuilder& DialogSplitBuilder::AlignCenter() { return data.Alignment = DialogSplitAlignment::Center, *this; }

// --- Dialog

DialogBuilder& DialogBuilder::Add(Shared<DialogSectionSpec> section) {
    // Each new section goes to the end of the list. RowDetails relies on this to find the row it
    // belongs to.
    return request->Sections.push_back(std::move(section)), *this;
}

DialogBuilder& DialogBuilder::Title(const std::string& text) { return request->Title = text, *this; }
DialogBuilder& DialogBuilder::Subtitle(const std::string& text) { return request->Subtitle = text, *this; }
DialogBuilder& DialogBuilder::Text(const std::string& text) { return Add(DialogSectionSpec::TextSection(text)); }
DialogBuilder& DialogBuilder::TextInput(const std::string& id, const std::string& value, const std::string& placeholder,
                                        int characterLimit, const std::string& hint,
                                        std::function<void(Ref<::TextInput>, Ref<Label>)> onCreated) {
    return Add(DialogSectionSpec::TextInputSection(id, value, placeholder, characterLimit, hint, std::move(onCreated)));
}
DialogBuilder& DialogBuilder::Image(Ref<Sprite> image, const std::string& caption, float height) {
    return Add(DialogSectionSpec::ImageSection(image, caption, height));
}
DialogBuilder& DialogBuilder::Prefab(Ref<Object> prefab, float height, DialogCallback<Ref<Object>> onInstantiated) {
    DialogBuilding::Need(prefab, "prefab");
    return Add(DialogSectionSpec::PrefabSection(prefab, height, std::move(onInstantiated)));
}
// This form has no buttons in its columns, so it leaves AllowNoButtons alone, unlike
// ComparisonChoice.
DialogBuilder& DialogBuilder::Comparison(const std::string& leftTitle, const std::string& leftText,
                                         const std::string& rightTitle, const std::string& rightText,
                                         Ref<Sprite> leftIcon, Ref<Sprite> rightIcon) {
    return Add(DialogSectionSpec::ComparisonSection(leftTitle, leftText, rightTitle, rightText, leftIcon, rightIcon));
}

DialogBuilder& DialogBuilder::ComparisonChoice(const ConfigureColumn& configureLeft,
                                               const ConfigureColumn& configureRight) {
    // Both functions are checked before either of them runs, so a missing right one throws before
    // the left one has had any effect.
    DialogBuilding::Need(configureLeft, "configureLeft");
    DialogBuilding::Need(configureRight, "configureRight");
    DialogComparisonColumnBuilder left, right;
    configureLeft(left);
    configureRight(right);
    // Buttons below the columns are the dialog's actions: no "OK" is added.
    if (left.data.Button || right.data.Button) request->Behavior->AllowNoButtons = true;
    return Add(DialogSectionSpec::ComparisonChoiceSection(left.data, right.data));
}

// Wraps the two functions into one and leaves the work to the other overload. The checks are made
// here as well, so that the exception names the side that is missing and not just "configure".
DialogBuilder& DialogBuilder::Split(const DialogSplitBuilder::Configure& configureLeft,
                                    const DialogSplitBuilder::Configure& configureRight) {
    DialogBuilding::Need(configureLeft, "configureLeft");
    DialogBuilding::Need(configureRight, "configureRight");
    // Capturing by reference is enough, since the other overload calls the function before it
    // returns and doesn't keep it.
    return Split([&](DialogSplitBuilder& split) { split.Left(configureLeft).Right(configureRight); });
}

DialogBuilder& DialogBuilder::Split(const std::function<void(DialogSplitBuilder&)>& configure) {
    DialogBuilding::Need(configure, "configure");
    DialogSplitBuilder builder;
    configure(builder);
    const DialogSplitData& data = builder.data;
    // As in ComparisonChoice, a button in a column is action enough for the dialog. The flag is
    // only raised here: a split without buttons keeps what an earlier call has set, and a later
    // AllowNoButtons(false) still wins.
    if (data.Left->Button || data.Right->Button) request->Behavior->AllowNoButtons = true;
    return Add(DialogSectionSpec::SplitSection(data.Left, data.Right, data.LeftWeight, data.RightWeight, data.Spacing,
                                               data.Alignment));
}

DialogBuilder& DialogBuilder::Slider(const std::string& id, const std::string& label, float value,
                                     DialogCallback<float> onChanged, float min, float max, bool wholeNumbers) {
    return Add(DialogSectionSpec::SliderSection(id, label, value, std::move(onChanged), min, max, wholeNumbers));
}
DialogBuilder& DialogBuilder::Toggle(const std::string& id, const std::string& label, bool value,
                                     DialogCallback<bool> onChanged) {
    return Add(DialogSectionSpec::ToggleSection(id, label, value, std::move(onChanged)));
}
DialogBuilder& DialogBuilder::Selector(const std::string& id, const std::string& label,
                                       std::vector<std::string> options, int selectedIndex,
                                       DialogCallback<int, const std::string&> onChanged, bool wrapAround) {
    return Add(DialogSectionSpec::SelectorSection(id, label, std::move(options), selectedIndex, std::move(onChanged),
                                                  wrapAround));
}
// The same selector with an empty label.
DialogBuilder& DialogBuilder::Selector(const std::string& id, std::vector<std::string> options, int selectedIndex,
                                       DialogCallback<int, const std::string&> onChanged, bool wrapAround) {
    return Selector(id, "", std::move(options), selectedIndex, std::move(onChanged), wrapAround);
}

// Belongs to the section added last, so it must come straight after its Slider or Toggle. Toggle,
// Text, RowDetails throws, because the text is then the last section, and so does a call on a
// dialog without sections. A second call for the same row overwrites the first.
DialogBuilder& DialogBuilder::RowDetails(const std::string& description, Ref<Sprite> icon) {
    // A plain pointer will do, as the request keeps the section alive and the list isn't changed
    // here.
    DialogSectionSpec* last = request->Sections.empty() ? nullptr : request->Sections.back().get();
    if (!last || (last->Type != DialogSectionType::Slider && last->Type != DialogSectionType::Toggle)) {
        throw std::logic_error("RowDetails requires a slider or toggle.");
    }
    last->Description = description;
    last->RowIcon = icon;
    return *this;
}

DialogBuilder& DialogBuilder::Button(const std::string& id, const std::string& label, DialogCallback<> onClick,
                                     DialogButtonStyle style) {
    return request->Buttons.push_back(DialogBuilding::Button(id, label, std::move(onClick), style)), *this;
}
DialogBuilder& DialogBuilder::Button(const ConfigureButton& configure) {
    return request->Buttons.push_back(DialogBuilding::Button(configure)), *this;
}
DialogBuilder& DialogBuilder::ButtonsLayout(DialogButtonLayout layout) { return request->ButtonLayout = layout, *this; }
// A blank id, even one of spaces, is stored as empty. The id isn't looked up among the buttons
// here, so this call may come before the button is added; the same goes for CancelButton.
DialogBuilder& DialogBuilder::DefaultButton(const std::string& buttonId) {
    return request->DefaultButtonId = IsBlank(buttonId) ? "" : buttonId, *this;
}
DialogBuilder& DialogBuilder::CancelButton(const std::string& buttonId) {
    return request->CancelButtonId = IsBlank(buttonId) ? "" : buttonId, *this;
}
DialogBuilder& DialogBuilder::AllowNoButtons(bool on) { return request->Behavior->AllowNoButtons = on, *this; }

DialogBuilder& DialogBuilder::FitContent(bool on) { return request->FitContent = on, *this; }
// The request stores the opposite: NoScroll(true) makes AllowContentScrolling false.
DialogBuilder& DialogBuilder::NoScroll(bool on) { return request->AllowContentScrolling = !on, *this; }
// Makes the dialog a compact strip at the top that leaves the game running and reachable: no
// backdrop, no blocked raycasts, no pause. The close button, Escape and the backdrop are ruled out
// as ways to close it, and it may do without buttons. These values replace earlier settings, so a
// banner that should differ, say by having a close button, needs that call after this one.
DialogBuilder& DialogBuilder::TopBanner(float topOffset) {
    request->ShowBackdrop = request->BlockRaycasts = request->ShowCloseButton = false;
    request->Placement = DialogPlacement::Top;
    // A negative offset counts as 0.
    request->PlacementOffset = std::max(topOffset, 0.0f);
    request->CompactHeight = request->FitContent = true;
    DialogBehavior& behavior = *request->Behavior;
    behavior.CloseOnEscape = behavior.CloseOnBackdrop = behavior.PauseGame = false;
    behavior.AllowNoButtons = true;
    return *this;
}
DialogBuilder& DialogBuilder::Pause(bool on) { return request->Behavior->PauseGame = on, *this; }
DialogBuilder& DialogBuilder::CloseOnBackdrop(bool on) { return request->Behavior->CloseOnBackdrop = on, *this; }
DialogBuilder& DialogBuilder::CloseOnEscape(bool on) { return request->Behavior->CloseOnEscape = on, *this; }
DialogBuilder& DialogBuilder::CloseButton(bool on) { return request->ShowCloseButton = on, *this; }
// The rule changes the request at once, so a setter called afterwards can write over what it set.
// RequireChoice(false) only clears the flag and doesn't bring back the values from before.
DialogBuilder& DialogBuilder::RequireChoice(bool on) {
    request->RequireChoice = on;
    if (on) DialogRules::RequireChoice(*request);
    return *this;
}
DialogBuilder& DialogBuilder::ReplaceCurrent(bool on) { return request->Behavior->ReplaceCurrentDialog = on, *this; }
DialogBuilder& DialogBuilder::Queue(bool on) { return request->Behavior->QueueIfAnotherIsOpen = on, *this; }
// Delays below 0 are stored as 0. A positive one also allows a dialog without buttons, as it goes
// away by itself. AutoClose(0) clears the delay but doesn't take that permission back.
DialogBuilder& DialogBuilder::AutoClose(float seconds) {
    request->Behavior->AutoCloseDelay = std::max(seconds, 0.0f);
    if (seconds > 0) request->Behavior->AllowNoButtons = true;
    return *this;
}
DialogBuilder& DialogBuilder::OnClosed(DialogCallback<const DialogResult&> callback) {
    return request->OnClosed = std::move(callback), *this;
}

// Gives nothing back, so a caller who needs the outcome sets OnClosed first or awaits ShowAsync.
void DialogBuilder::Show() const { Dialogs::Show(request); }
Task<DialogResult> DialogBuilder::ShowAsync() const { return Dialogs::ShowAsync(request); }

// --- Group

DialogGroupBuilder& DialogGroupBuilder::Add(Shared<DialogRequest> dialog) {
    DialogBuilding::Need(dialog, "dialog");
    // Cards added after RequireChoice get the rule here, those added before it get it in
    // RequireChoice itself, so both orders lead to the same cards. It has to happen before the
    // move below, which leaves dialog empty.
    if (request->RequireChoice) DialogRules::RequireChoiceOfCard(*dialog);
    return request->Dialogs.push_back(std::move(dialog)), *this;
}
DialogGroupBuilder& DialogGroupBuilder::Horizontal() { return request->Layout = DialogGroupLayout::Horizontal, *this; }
DialogGroupBuilder& DialogGroupBuilder::Vertical() { return request->Layout = DialogGroupLayout::Vertical, *this; }
// Negative values become 0 here and in Padding, not -1 as in the spacing of a split.
DialogGroupBuilder& DialogGroupBuilder::Spacing(float value) { return request->Spacing = std::max(value, 0.0f), *this; }
DialogGroupBuilder& DialogGroupBuilder::Padding(float value) { return request->Padding = std::max(value, 0.0f), *this; }
DialogGroupBuilder& DialogGroupBuilder::AutoStackOnNarrowScreen(bool on) {
    return request->AutoStackOnNarrowScreen = on, *this;
}
// The override flag marks the opening mode as chosen for this group. All three Open methods set
// it, and the last one called decides the mode.
DialogGroupBuilder& DialogGroupBuilder::OpenTogether() {
    request->OverrideOpenMode = true;
    return request->OpenMode = DialogGroupOpenMode::Together, *this;
}
// Any negative delay is stored as -1, while 0 is kept as a delay of its own.
DialogGroupBuilder& DialogGroupBuilder::OpenLeftToRight(float delayBetweenCards) {
    request->OverrideOpenMode = true;
    request->OpenCascadeDelay = delayBetweenCards < 0 ? -1 : delayBetweenCards;
    return request->OpenMode = DialogGroupOpenMode::LeftToRight, *this;
}
// Two negative delays are stored as -1 each, which leaves the choice to the theme. Otherwise the
// range is put in order: (-1, 0.5) becomes 0 to 0.5, and (0.3, 0.1) becomes 0.3 to 0.3, so the
// maximum is never below the minimum.
DialogGroupBuilder& DialogGroupBuilder::OpenRandom(float minDelay, float maxDelay) {
    request->OverrideOpenMode = true;
    request->OpenMode = DialogGroupOpenMode::RandomDelay;
    bool ofTheme = minDelay < 0 && maxDelay < 0;
    request->OpenRandomDelayMin = ofTheme ? -1 : std::max(minDelay, 0.0f);
    // Uses the minimum as stored by the line above, already freed of negative values, so the two
    // lines can't change places.
    request->OpenRandomDelayMax = ofTheme ? -1 : std::max(maxDelay, request->OpenRandomDelayMin);
    return *this;
}
DialogGroupBuilder& DialogGroupBuilder::CloseTogether() {
    request->OverrideCloseMode = true;
    return request->CloseMode = DialogGroupCloseMode::Together, *this;
}
// Closing has its own flag, mode and delay, so it can be set without touching how the group opens.
// The delay follows the rule of OpenLeftToRight.
DialogGroupBuilder& DialogGroupBuilder::CloseSelectedFirst(float delayBetweenCards) {
    request->OverrideCloseMode = true;
    request->CloseCascadeDelay = delayBetweenCards < 0 ? -1 : delayBetweenCards;
    return request->CloseMode = DialogGroupCloseMode::SelectedFirst, *this;
}
// This and the other behavior switches of the group write to the group's own Behavior and leave
// those of its cards as they are.
DialogGroupBuilder& DialogGroupBuilder::Pause(bool on) { return request->Behavior->PauseGame = on, *this; }
DialogGroupBuilder& DialogGroupBuilder::CloseOnBackdrop(bool on) {
    return request->Behavior->CloseOnBackdrop = on, *this;
}
DialogGroupBuilder& DialogGroupBuilder::CloseOnEscape(bool on) { return request->Behavior->CloseOnEscape = on, *this; }
// Treats the group first and then the cards added so far; Add takes care of later ones through the
// stored flag. Switching it off returns early and undoes nothing in the group or its cards.
DialogGroupBuilder& DialogGroupBuilder::RequireChoice(bool on) {
    request->RequireChoice = on;
    if (!on) return *this;
    DialogRules::NoOtherWayOut(*request->Behavior);
    for (const Shared<DialogRequest>& dialog : request->Dialogs) DialogRules::RequireChoiceOfCard(*dialog);
    return *this;
}
DialogGroupBuilder& DialogGroupBuilder::ReplaceCurrent(bool on) {
    return request->Behavior->ReplaceCurrentDialog = on, *this;
}
DialogGroupBuilder& DialogGroupBuilder::Queue(bool on) { return request->Behavior->QueueIfAnotherIsOpen = on, *this; }
// Sets only the delay. Unlike the dialog's AutoClose it doesn't touch AllowNoButtons, neither for
// the group nor for its cards.
DialogGroupBuilder& DialogGroupBuilder::AutoClose(float seconds) {
    return request->Behavior->AutoCloseDelay = std::max(seconds, 0.0f), *this;
}
DialogGroupBuilder& DialogGroupBuilder::OnClosed(DialogCallback<const DialogResult&> callback) {
    return request->OnClosed = std::move(callback), *this;
}

// The cards go along inside the group's request, and ShowAsync yields one result for the whole
// group, not one for each card.
void DialogGroupBuilder::Show() const { Dialogs::Show(request); }
Task<DialogResult> DialogGroupBuilder::ShowAsync() const { return Dialogs::ShowAsync(request); }
