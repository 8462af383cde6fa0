#include "game/ui/title/SaveSlotRenameDialog.h"

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/save/SaveSlotService.h"

static char32_t WithoutTags(const std::string&, size_t, char32_t typed) { return typed < 32 || typed == '<' || typed == '>' ? 0 : typed; }

// Once the dialog has come in, the name can be typed over.
static Task<> BeginTyping(Ref<TextInput> field) {
    co_await RealSeconds(0.5f);
    if (!field || !field->ActiveAndEnabled()) co_return;
    field->Select();
    field->Begin();
    field->SelectAll();
}

Task<> SaveSlotRenameDialog::ShowAsync(int slotIndex) {
    constexpr int Longest = SaveSlotService::MaxSlotNameLength;
    std::string name = SaveSlotService::GetSlotDisplayName(slotIndex, Format(Language::Text("Save Slot {0}"), {slotIndex + 1}));
    struct Parts {
        Ref<TextInput> field;
        Ref<Label> hint;
        void ShowLength() const { hint->SetText(Format("{0} / {1}", {static_cast<int>(CountCharacters(field->Text())), Longest})); }
    };
    auto parts = std::make_shared<Parts>();
    auto save = [parts, slotIndex] {
        if (!parts->field) return;
        if (SaveSlotService::TryRenameSlot(slotIndex, parts->field->Text())) return Dialogs::CloseCurrent();
        parts->hint->SetText(Language::Text("SAVE SLOT NAME FAILED"));
    };
    co_await Dialogs::Create("rename-save-slot")
        .Title(Format(Language::Text("RENAME SAVE SLOT"), {slotIndex + 1}))
        .TextInput("slot-name", name, Language::Text("SAVE SLOT NAME"), Longest, "",
                   [parts, save](Ref<TextInput> field, Ref<Label> hint) {
                       *parts = {field, hint};
                       field->check = WithoutTags;
                       field->changed.Add([parts](const std::string&) { parts->ShowLength(); });
                       field->ended.Add([save](const std::string&, bool cancelled) {
                           if (!cancelled && Input::WentDown(Key::Enter)) save();
                       });
                       parts->ShowLength();
                       BeginTyping(field);
                   })
        .Button([&](DialogButtonBuilder& button) { button.Id("save").Label(Language::Text("SAVE")).CloseDialogOnClick(false).OnClick(save); })
        .Button("cancel", Language::Text("CANCEL"), {}, DialogButtonStyle::Cancel)
        .DefaultButton("save")
        .CancelButton("cancel")
        .ShowAsync();
}
