/*
 * Gathers a dialog's content, buttons and behaviour into a shared request by chained calls. The
 * smaller builders for buttons, columns and splits are lent by reference to a function of the
 * caller, and the friend named in each one takes out what was gathered. DialogBuilder and
 * DialogGroupBuilder are started by Dialogs; Build hands out their request, which DialogService
 * completes and shows. Copies of these two share one request, so a change through one shows in the
 * other.
 */
#pragma once

#include "game/dialogs/data/DialogRequest.h"

// Describes a dialog in a chain of short calls:
//     Dialogs::Create("leave").Title("Leave?").Text("The fire still burns.").Button("go", "Leave").Button("stay",
//     "Stay").Show();
// Each call writes into the request at once. Misuse throws: std::invalid_argument names the missing argument,
// std::logic_error says what is wrong.

class DialogButtonBuilder {
public:
    DialogButtonBuilder& Id(const std::string& id);
    DialogButtonBuilder& Label(const std::string& text);   // without one the id is shown
    DialogButtonBuilder& SecondaryLabel(const std::string& text,
                                        SecondaryLabelPosition position = SecondaryLabelPosition::Below);
    DialogButtonBuilder& Icon(Ref<Sprite> icon, DialogButtonIconPosition position = DialogButtonIconPosition::Left);
    DialogButtonBuilder& IconTint(Color tint);
    DialogButtonBuilder& IconSize(float width, float height);
    DialogButtonBuilder& ContentLayout(DialogButtonContentLayout layout);
    DialogButtonBuilder& Style(DialogButtonStyle style);
    DialogButtonBuilder& Interactable(bool on);
    DialogButtonBuilder& CloseDialogOnClick(bool on);
    DialogButtonBuilder& PreventDoubleClick(bool on);
    DialogButtonBuilder& BusyOnClick(const std::string& label = "...");
    DialogButtonBuilder& OnClick(DialogCallback<> callback);
    DialogButtonBuilder& OnClickAsync(DialogAsyncCallback callback, const std::string& busyLabel = "...");

private:
    friend struct DialogBuilding;
    // Made together with the builder, so the setters have a spec to write into; a copied builder
    // writes into the same one.
    Shared<DialogButtonSpec> spec = Shared<DialogButtonSpec>::New();
};

using ConfigureButton = std::function<void(DialogButtonBuilder&)>;

// Fills one side of a ComparisonChoice. Its data is held by value, so unlike the button and split
// column builders a copy of this one gathers apart from the original.
class DialogComparisonColumnBuilder {
public:
    DialogComparisonColumnBuilder& Title(const std::string& text);
    DialogComparisonColumnBuilder& Text(const std::string& text);
    DialogComparisonColumnBuilder& Icon(Ref<Sprite> icon);
    DialogComparisonColumnBuilder& Highlight(bool on = true);
    DialogComparisonColumnBuilder& Button(const std::string& id, const std::string& label,
                                          DialogCallback<> onClick = {},
                                          DialogButtonStyle style = DialogButtonStyle::Primary);
    DialogComparisonColumnBuilder& Button(const ConfigureButton& configure);

private:
    friend class DialogBuilder;
    DialogComparisonColumnData data;
};

class DialogSplitColumnBuilder {
public:
    DialogSplitColumnBuilder& Text(const std::string& text,
                                   DialogSplitTextAlignment alignment = DialogSplitTextAlignment::Center);
    DialogSplitColumnBuilder& Image(Ref<Sprite> image, const std::string& caption = "", float height = 220);
    DialogSplitColumnBuilder& Prefab(Ref<Object> prefab, float height = 0,
                                     DialogCallback<Ref<Object>> onInstantiated = {});
    DialogSplitColumnBuilder& Button(const std::string& id, const std::string& label, DialogCallback<> onClick = {},
                                     DialogButtonStyle style = DialogButtonStyle::Primary);
    DialogSplitColumnBuilder& Button(const ConfigureButton& configure);

private:
    friend class DialogSplitBuilder;
    Shared<DialogSplitColumnSpec> column = Shared<DialogSplitColumnSpec>::New();
};

class DialogSplitBuilder {
public:
    using Configure = std::function<void(DialogSplitColumnBuilder&)>;
    DialogSplitBuilder& Left(const Configure& configure);
    DialogSplitBuilder& Right(const Configure& configure);
    DialogSplitBuilder& Ratio(float leftWeight, float rightWeight);
    DialogSplitBuilder& Spacing(float value);   // negative: the theme's
    DialogSplitBuilder& AlignTop();
    DialogSplitBuilder& AlignCenter();

private:
    friend class DialogBuilder;
    DialogSplitData data;
};

class DialogBuilder {
public:
    // --- Content, from top to bottom
    DialogBuilder& Title(const std::string& text);
    DialogBuilder& Subtitle(const std::string& text);
    DialogBuilder& Text(const std::string& text);
    // ::TextInput names the type outside the class; without the colons the name would mean this
    // method. onCreated is a plain function, not a DialogCallback that can hold several listeners.
    DialogBuilder& TextInput(const std::string& id, const std::string& value, const std::string& placeholder,
                             int characterLimit = 0, const std::string& hint = "",
                             std::function<void(Ref<::TextInput>, Ref<Label>)> onCreated = {});
    DialogBuilder& Image(Ref<Sprite> image, const std::string& caption = "", float height = 220);
    DialogBuilder& Prefab(Ref<Object> prefab, float height = 0, DialogCallback<Ref<Object>> onInstantiated = {});
    DialogBuilder& Comparison(const std::string& leftTitle, const std::string& leftText, const std::string& rightTitle,
                              const std::string& rightText, Ref<Sprite> leftIcon = nullptr,
                              Ref<Sprite> rightIcon = nullptr);
    using ConfigureColumn = std::function<void(DialogComparisonColumnBuilder&)>;
    DialogBuilder& ComparisonChoice(const ConfigureColumn& configureLeft, const ConfigureColumn& configureRight);
    DialogBuilder& Split(const DialogSplitBuilder::Configure& configureLeft,
                         const DialogSplitBuilder::Configure& configureRight);
    // Hands over the whole split, so Ratio, Spacing and the alignment can be set here; the form
    // with two functions reaches only the columns.
    DialogBuilder& Split(const std::function<void(DialogSplitBuilder&)>& configure);
    // The callback stands before the range, so a range without a listener needs an empty one:
    // Slider("volume", "Volume", 50, {}, 0, 100, true) asks for whole numbers from 0 to 100, while
    // Slider("volume", "Volume", 0.5f) keeps 0 to 1.
    DialogBuilder& Slider(const std::string& id, const std::string& label, float value,
                          DialogCallback<float> onChanged = {}, float min = 0, float max = 1,
                          bool wholeNumbers = false);
    DialogBuilder& Toggle(const std::string& id, const std::string& label, bool value,
                          DialogCallback<bool> onChanged = {});
    DialogBuilder& Selector(const std::string& id, const std::string& label, std::vector<std::string> options,
                            int selectedIndex = 0, DialogCallback<int, const std::string&> onChanged = {},
                            bool wrapAround = true);
    DialogBuilder& Selector(const std::string& id, std::vector<std::string> options, int selectedIndex = 0,
                            DialogCallback<int, const std::string&> onChanged = {}, bool wrapAround = true);
    DialogBuilder& RowDetails(const std::string& description = "",
                              Ref<Sprite> icon = nullptr);   // of the slider or toggle just added

    // --- Buttons
    DialogBuilder& Button(const std::string& id, const std::string& label, DialogCallback<> onClick = {},
                          DialogButtonStyle style = DialogButtonStyle::Primary);
    // For what the short form has no parameter for, such as an icon, a busy label or an async
    // click.
    DialogBuilder& Button(const ConfigureButton& configure);
    DialogBuilder& ButtonsLayout(DialogButtonLayout layout);
    DialogBuilder& DefaultButton(const std::string& buttonId);
    DialogBuilder& CancelButton(const std::string& buttonId);
    // Without this, DialogService adds an OK button to a dialog that has no button of its own or
    // in its columns, no close button and no auto close.
    DialogBuilder& AllowNoButtons(bool on = true);

    // --- Behaviour
    DialogBuilder& FitContent(bool on = true);
    DialogBuilder& NoScroll(bool on = true);
    DialogBuilder& TopBanner(float topOffset = 24);   // a notice that takes no input
    DialogBuilder& Pause(bool on = true);
    // This and CloseOnEscape do not count as a way out: a dialog with nothing else still gets the
    // OK button.
    DialogBuilder& CloseOnBackdrop(bool on = true);
    DialogBuilder& CloseOnEscape(bool on = true);
    DialogBuilder& CloseButton(bool on = true);
    // DialogService applies the rule when the dialog is shown, before it looks for a way out, so
    // the place in the chain does not matter.
    DialogBuilder& RequireChoice(bool on = true);
    // Wins over Queue when both are set. If another dialog is already waiting to replace the
    // current one, that one is cancelled.
    DialogBuilder& ReplaceCurrent(bool on = true);
    // With neither this nor ReplaceCurrent, a dialog that comes while another is open or closing
    // is not shown: its task is answered at once with CancelledByCode and its OnClosed runs.
    DialogBuilder& Queue(bool on = true);
    DialogBuilder& AutoClose(float seconds);
    DialogBuilder& OnClosed(DialogCallback<const DialogResult&> callback);

    Shared<DialogRequest> Build() const { return request; }   // always the same one
    void Show() const;
    Task<DialogResult> ShowAsync() const;

private:
    friend class Dialogs;
    explicit DialogBuilder(const std::string& id) : request(Shared<DialogRequest>::New(id)) {}
    DialogBuilder& Add(Shared<DialogSectionSpec> section);
    Shared<DialogRequest> request;
};

// Gathers several dialogs into one modal with a single answer. It needs at least one card, or
// showing it throws std::logic_error; each card is completed like a dialog of its own, so one
// without a way out gets an OK button.
class DialogGroupBuilder {
public:
    // Passes the request itself, so later calls on that dialog's builder still change the card.
    DialogGroupBuilder& Add(const DialogBuilder& dialog) { return Add(dialog.Build()); }
    DialogGroupBuilder& Add(Shared<DialogRequest> dialog);
    DialogGroupBuilder& Horizontal();
    DialogGroupBuilder& Vertical();
    DialogGroupBuilder& Spacing(float value);
    DialogGroupBuilder& Padding(float value);
    DialogGroupBuilder& AutoStackOnNarrowScreen(bool on = true);
    DialogGroupBuilder& OpenTogether();
    DialogGroupBuilder& OpenLeftToRight(float delayBetweenCards = -1);
    DialogGroupBuilder& OpenRandom(float minDelay = -1, float maxDelay = -1);
    DialogGroupBuilder& CloseTogether();
    DialogGroupBuilder& CloseSelectedFirst(float delayBetweenCards = -1);
    DialogGroupBuilder& Pause(bool on = true);
    DialogGroupBuilder& CloseOnBackdrop(bool on = true);
    DialogGroupBuilder& CloseOnEscape(bool on = true);
    DialogGroupBuilder& RequireChoice(bool on = true);
    DialogGroupBuilder& ReplaceCurrent(bool on = true);
    DialogGroupBuilder& Queue(bool on = true);
    DialogGroupBuilder& AutoClose(float seconds);
    // Runs first; then the card whose id is in the result's DialogId has its own OnClosed called.
    DialogGroupBuilder& OnClosed(DialogCallback<const DialogResult&> callback);

    Shared<DialogGroupRequest> Build() const { return request; }
    void Show() const;
    Task<DialogResult> ShowAsync() const;

private:
    friend class Dialogs;
    explicit DialogGroupBuilder(const std::string& id) : request(Shared<DialogGroupRequest>::New(id)) {}
    Shared<DialogGroupRequest> request;
};
