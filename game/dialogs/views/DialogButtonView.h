#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Picture.h"
#include "game/dialogs/data/DialogRequest.h"
#include "game/dialogs/themes/DialogTheme.h"

// An action button of a dialog: built in code, coloured by the theme, safe against double clicks, busy while its action
// runs.
class DialogButtonView : public Component {
public:
    using Click = std::function<Task<>()>;

    static Ref<DialogButtonView> Create(Ref<Object> parent, Ref<DialogTheme> theme, Shared<DialogButtonSpec> spec,
                                        Click onClick);
    static std::string SafeName(const std::string& value);

    Ref<Button> UIButton() const { return button; }
    void FitWidthToContent(const DialogTheme& theme);   // of a lone button
    void KeepHeight(const DialogTheme& theme);          // that its texts need at the width it has now
    void SetBusy(bool busy, const std::string& busyText = "");

    void LateUpdate();   // colours follow when the button is switched on or off

private:
    void Build(const DialogTheme& theme);
    void Bind(DialogTheme& theme, Shared<DialogButtonSpec> spec, Click onClick);
    void BindTexts(const DialogTheme& theme, const DialogButtonSpec& spec);
    void BindIcons(const DialogTheme& theme, const DialogButtonSpec& spec);
    void ColorStates(Color base);
    Task<> HandleClick(Shared<DialogButtonSpec> spec, Click onClick);
    static void ConfigureIconLayout(const Ref<Object>& icon, Vector2 size);
    void ApplyIcon(const Ref<Picture>& image, Ref<Sprite> sprite, const DialogButtonSpec& spec,
                   const DialogTheme& theme);
    static Color RelativeTint(Color value, Color normal);

    Ref<Button> button;
    Ref<LayoutElement> layoutElement;
    Ref<Picture> background, leftIcon, rightIcon, secondaryIcon;
    Ref<Label> label, secondaryLabel;
    Ref<Object> secondaryRowObject;
    Shared<DialogButtonStyleDefinition> visualStyle;
    bool lastInteractable = true;
    bool clicked = false;   // an action runs
    std::string normalLabel;
    bool normalSecondaryVisible = false, normalLeftIconVisible = false, normalRightIconVisible = false,
         normalSecondaryIconVisible = false;
};
