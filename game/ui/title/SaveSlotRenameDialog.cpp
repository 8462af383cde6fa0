/*
 * Builds the dialog that renames a save slot and runs the component living in it. Both ways of
 * showing it share the title and buttons and differ in where the text field comes from; once the
 * field exists, the component is added and Initialize ties it to the field. From then on typing
 * updates the length hint, Save tries the new name, and LateUpdate fits the panel above a screen
 * keyboard. _closing ends all of this: it is set by a successful Save or by OnDisable, and the
 * waiting routines and LateUpdate check it.
 */
#include "game/ui/title/SaveSlotRenameDialog.h"

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "engine/window/Screen.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/save/SaveSlotService.h"
#include "game/ui/settings/SettingsDialogPresentation.h"

DESCRIBE(SaveSlotRenameDialog)

static constexpr int Longest = SaveSlotService::MaxSlotNameLength;

// Counts with the same CountCharacters that LimitName checks, so hint and limit agree.
static std::string Length(const std::string& name) { return Format("{0} / {1}", {static_cast<int>(CountCharacters(name)), Longest}); }

// Beside the dialog's text field, once there is one.
using Editor = std::shared_ptr<Ref<SaveSlotRenameDialog>>;

static DialogBuilder Ask(int slotIndex) {
    DialogBuilder dialog = Dialogs::Create("rename-save-slot");
    dialog.Title(Format(Language::Text("RENAME SAVE SLOT"), {slotIndex + 1}));
    return dialog;
}

// The editor holder is still empty when the buttons are made; the click looks into it later, when
// the text field's callback has filled it. The save button doesn't close the dialog itself,
// because a refused name must leave it open.
static void AddButtons(DialogBuilder& dialog, const Editor& editor) {
    dialog.Button([editor](DialogButtonBuilder& button) {
              button.Id("save").Label(Language::Text("SAVE")).CloseDialogOnClick(false).OnClick([editor] {
                  if (*editor) (*editor)->Save();
              });
          })
        .Button("cancel", Language::Text("CANCEL"), {}, DialogButtonStyle::Cancel)
        .CancelButton("cancel")
        .CloseOnEscape()
        .CloseOnBackdrop(false);
}

static std::string NameOf(int slotIndex) {
    return SaveSlotService::GetSlotDisplayName(slotIndex, Format(Language::Text("Save Slot {0}"), {slotIndex + 1}));
}

Task<> SaveSlotRenameDialog::ShowAsync(int slotIndex) {
    if (!SettingsDialogPresentation::HasPage("rename-save-slot")) co_return co_await ShowLegacyAsync(slotIndex);
    const std::string name = NameOf(slotIndex);
    Editor editor = std::make_shared<Ref<SaveSlotRenameDialog>>();
    DialogBuilder dialog = Ask(slotIndex);
    dialog.TextInput("slot-name", name, Language::Text("SAVE SLOT NAME"), 96, Length(name), [editor, slotIndex](Ref<TextInput> field, Ref<Label> hint) {
        *editor = field->object->Parent()->Add<SaveSlotRenameDialog>();
        (*editor)->Initialize(slotIndex, field, hint);
    });
    AddButtons(dialog, editor);
    dialog.DefaultButton("cancel").CloseButton();
    SettingsDialogPresentation::Apply(dialog);
    co_await dialog.ShowAsync();   // when it goes, OnDisable puts everything back
}

Task<> SaveSlotRenameDialog::ShowLegacyAsync(int slotIndex) {
    Editor editor = std::make_shared<Ref<SaveSlotRenameDialog>>();
    DialogBuilder dialog = Ask(slotIndex);
    dialog.Prefab(Templates::Find("Title/SlotNameInput"), 144, [editor, slotIndex](Ref<Object> made) {
        const Ref<TextInput> field = made->GetBelow<TextInput>(true);
        // The name goes in before Initialize, which reads the field for the first length hint.
        field->SetQuietly(NameOf(slotIndex));
        *editor = made->Add<SaveSlotRenameDialog>();
        (*editor)->Initialize(slotIndex, field, made->FindChild("Hint")->Get<Label>());
    });
    AddButtons(dialog, editor);
    co_await dialog.ShowAsync();
}

void SaveSlotRenameDialog::Initialize(int slotIndex, Ref<TextInput> input, Ref<Label> hint) {
    _slotIndex = slotIndex;
    _input = input;
    _hint = hint;
    _hintNormalColor = hint->GetColor();
    // Control characters and angle brackets are answered with U'\0'. Length is not checked here
    // but in LimitName.
    input->check = [](const std::string&, size_t, char32_t typed) {
        return typed < 32 || typed == 127 || typed == '<' || typed == '>' ? U'\0' : typed;
    };
    input->changed.Add(this, &SaveSlotRenameDialog::LimitName);
    input->submitted.Add([this](const std::string&) { Save(); });
    // Looks upwards from this object for the panel. If there is none, _safeArea stays empty and
    // LateUpdate leaves the layout alone.
    for (Ref<Object> above = object; above && !_panel; above = above->Parent()) {
        if (above->name == "DialogPanel") _panel = above->Get<RectTransform>();
    }
    if (_panel) _safeArea = _panel->ParentRect();
    if (_safeArea) _originalAnchorMin = _safeArea->AnchorMin();
    RefreshHint();
    // An earlier OnEnable finds no _input and does nothing, so the focus is started from here once
    // the field is known.
    OnEnable();
}

void SaveSlotRenameDialog::OnEnable() {
    if (_input && ActiveAndEnabled()) StartRoutine(Focus());
}

// Once the dialog has come in, the name can be typed over.
Routine SaveSlotRenameDialog::Focus() {
    co_await RealSeconds(0.5f);
    co_await Until([this] { return _closing || !_input || _input->Usable(); });
    co_await NextFrame();   // the dialog selects a button first
    // Checked again after the waits, since the dialog may have closed or the field gone meanwhile.
    if (_closing || !_input) co_return;
    _input->Select();
    _input->Begin();
    co_await NextFrame();
    if (_input) _input->SelectAll();
}

void SaveSlotRenameDialog::LimitName(const std::string& value) {
    // Cut before the hint is refreshed, so the count shown never exceeds the limit.
    if (CountCharacters(value) > Longest) _input->SetQuietly(std::string(FirstCharacters(value, Longest)));
    RefreshHint();
}

void SaveSlotRenameDialog::RefreshHint() {
    _hint->SetText(Length(_input->Text()));
    _hint->SetColor(_hintNormalColor);
}

// Reached from the button and from submitting the field; _closing makes a second call after a
// success do nothing. It is set before the layout is restored, so that LateUpdate can't move it
// again. After a refusal the message stays until the next change of the text refreshes the hint.
void SaveSlotRenameDialog::Save() {
    if (_closing || !_input) return;
    if (SaveSlotService::TryRenameSlot(_slotIndex, _input->Text())) {
        _closing = true;
        RestoreSafeArea();
        return Dialogs::CloseCurrent();
    }
    _hint->SetText(Language::Text("ENTER A SAVE SLOT NAME"));
    _hint->SetColor({1, 112 / 255.0f, 124 / 255.0f});
    StartRoutine(TypeOn());
}

// The dialog is locked while its button acts.
Routine SaveSlotRenameDialog::TypeOn() {
    co_await Until([this] { return _closing || !_input || _input->Usable(); });
    if (_closing || !_input) co_return;
    _input->Select();
    _input->Begin();
}

// --- The keyboard of a phone

// Part of the screen's height below the device's safe area.
static float SafeBottom() { return Screen::safeArea.y / static_cast<float>(Screen::height); }

void SaveSlotRenameDialog::LateUpdate() {
    if (_closing || !_safeArea || Screen::height < 1) return;
    // A press on a button closes the keyboard: the button stays under the finger until it is lifted.
    if (_keyboardLayoutActive && !Input::ScreenKeyboardShown() && (Input::Held(MouseButton::Left) || !Input::Touches().empty())) return;
    // A new width means a turned screen, and the first frame counts as one too. Otherwise the
    // greatest height seen is kept, as the height without a keyboard.
    const bool turned = std::exchange(_viewportWidth, Screen::width) != Screen::width;
    _viewportHeight = turned ? Screen::height : std::max(_viewportHeight, Screen::height);
    // With 2000 as the greatest height the bound is 1700: a screen of 1600 counts as shrunk, one
    // of 1800 does not.
    bool shrunk = static_cast<float>(_viewportHeight) * 0.85f > static_cast<float>(Screen::height);   // by the system, for its keyboard
    bool covered = Input::ScreenKeyboardShown() && !shrunk;
    float bottom = SafeBottom();
    if (covered) {
        Rect keyboard = Input::ScreenKeyboardArea();
        // A keyboard that reports no height is taken to cover half the screen.
        bottom = std::max(bottom, keyboard.height > 0 ? keyboard.Max().y / static_cast<float>(Screen::height) : 0.5f);
    }
    // The bottom stays at least 0.15 below the top anchor, so a tall keyboard can't squeeze the
    // area to nothing.
    _safeArea->SetAnchors({_safeArea->AnchorMin().x, std::min(bottom, _safeArea->AnchorMax().y - 0.15f)}, _safeArea->AnchorMax());

    bool typing = shrunk || Input::ScreenKeyboardShown();
    float wanted = typing ? Layout::Preferred(*_panel, Axis::Y) : 0;
    if (wanted > 0) {
        _panel->SetSize(Axis::Y, wanted);
        // Shrinks but never enlarges: a panel wanting 800 in an area of 600 gets a scale of 0.75.
        _panel->object->SetLocalScale(std::min(1.0f, std::max(1.0f, _safeArea->Size().y) / wanted));
    } else if (!typing && _keyboardLayoutActive) {
        _panel->object->SetLocalScale(1);
    }
    _keyboardLayoutActive = typing;
}

void SaveSlotRenameDialog::RestoreSafeArea() {
    if (_panel && std::exchange(_keyboardLayoutActive, false)) _panel->object->SetLocalScale(1);
    if (!_safeArea) return;
    // Worked out from the present screen, which may have been turned since the dialog opened. The
    // remembered anchor serves only when there is no height to divide by.
    float bottom = Screen::height < 1 ? _originalAnchorMin.y : SafeBottom();
    _safeArea->SetAnchors({_safeArea->AnchorMin().x, bottom}, _safeArea->AnchorMax());
}

void SaveSlotRenameDialog::OnDisable() {
    _closing = true;
    RestoreSafeArea();
}
