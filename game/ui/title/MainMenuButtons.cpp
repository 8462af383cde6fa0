// The title's menu, and where logo and menu stand on every shape of screen.
#include "engine/data/Log.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/interface/ButtonBehaviours.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/interface/Themes.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/title/MainMenuParallaxView.h"
#include "game/ui/title/MenuVisuals.h"

// The place in this list is also the index into _menuCustomButtons and the number
// HandleMainMenuButton gets, so a new order must agree with the ...ButtonIndex constants. Each
// entry serves as a translation term and, with some signs replaced, as part of the object's name.
static constexpr const char* TermKeys[] = {"NEW GAME", "Settings", "GameCenter/Achievements", "GameCenter/Leaderboards"};

// Gives null without a template, and also when the template has no CustomButton; CreateMenuButtons
// stops at the first null.
Ref<CustomButton> MainMenuParallaxView::InstantiateMenuButtonPrefab(const std::string& name, const Ref<Object>& parent) const {
    if (!menuButtonPrefab) return nullptr;
    Ref<Object> copy = Copy(menuButtonPrefab->object, parent);
    copy->name = name;
    if (Ref<Button_Sound> sound = copy->GetBelow<Button_Sound>(true)) sound->SetEnabled(false);   // the menu has its own
    return copy->Get<CustomButton>();
}

// Two wide buttons, and a row of two with the player's successes.
void MainMenuParallaxView::CreateMenuButtons() {
    _menuLayout = _menu->object->Add<ColumnLayout>();
    _menuLayout->SetChildAlignment(Alignment::Center);
    _menuLayout->SetExpands(true, false);

    Ref<Object> row;
    for (int i = 0; i < static_cast<int>(_menuCustomButtons.size()); ++i) {
        // From this index on `row` is set, so the remaining buttons become children of the row,
        // while the earlier ones hang directly in the column.
        if (i == AchievementsButtonIndex) {
            row = CreateRect("PlatformButtons", _menu->object)->object;
            _platformButtonsLayout = row->Add<RowLayout>();
            _platformButtonsLayout->SetChildAlignment(Alignment::Center);
            _platformButtonsLayout->SetExpands(true, true);
            _platformButtonsRowElement = row->Add<LayoutElement>();
        }
        // "GameCenter/Achievements" becomes "Button_GameCenter_Achievements". FindChild takes
        // paths parted by slashes, so a slash within a name would be misread.
        std::string name = std::string("Button_") + TermKeys[i];
        std::replace_if(
            name.begin(), name.end(), [](char c) { return c == ' ' || c == '/'; }, '_');
        Ref<CustomButton> button = InstantiateMenuButtonPrefab(name, row ? row : _menu->object);
        if (!button) return Log::Warning("The title's menu has no template for its buttons.", this);
        _menuCustomButtons[static_cast<size_t>(i)] = button;
        ConfigureMenuButton(*button, i);
    }
}

void MainMenuParallaxView::ConfigureMenuButton(CustomButton& button, int index) {
    bool platform = index >= AchievementsButtonIndex;
    button.ChangeStyle(index == ContinueButtonIndex ? Style::Secondary : Style::Primary);
    Ref<LayoutElement> element = button.object->GetOrAdd<LayoutElement>();
    // Both buttons of the row have the weight 1 and thus equal claims to its spare width.
    element->SetFlexible({platform ? 1.0f : 0.0f, 0});
    ConfigureButtonText(button, TermKeys[index], 48, 24, 50);
    // Cleared first, so that configuring a button again doesn't make one press act twice.
    button._button->clicked.RemoveAllCode();
    button._button->clicked.Add([this, index] { HandleMainMenuButton(index); });
    if (!platform) return button.SetLeadingIcon(index == ContinueButtonIndex ? continueIcon : settingsIcon);

    // The two buttons of the row show a centred icon in place of their text. The icon is shifted
    // by half of the theme's ButtonLip, so a lip of 12 gives 6, and without a theme it stays in
    // the middle.
    if (button.TexDownKontener) button.TexDownKontener->SetActive(false);
    Ref<Object> place = button.object->FindChild("Ikonka");
    Ref<Picture> icon = place ? place->Get<Picture>() : nullptr;
    if (!icon) return;
    place->SetActive(true);
    icon->SetSprite(index == AchievementsButtonIndex ? platformAchievementsIcon : platformLeaderboardsIcon);
    icon->SetKeepsAspect(true);
    icon->pointerTarget = false;
    icon->Rectangle().Pin({0.5f, 0.5f}, {0, button.theme ? button.theme->ButtonLip / 2 : 0});
}

// One line that follows the language, and moves when the button is pointed at or selected.
void MainMenuParallaxView::ConfigureButtonText(CustomButton& button, const std::string& term, float size, float smallest, float largest) {
    button.SetOneLineText(LocalizedUpper(term));
    Ref<Label> text = button.buttonTextDown;
    if (text) {
        text->SetFontSize(size);
        text->SetAutoSize(smallest, largest);
        text->SetWrap(false);
        text->pointerTarget = false;
        // The text set above holds for the present language only; this ties the label to the term,
        // so that it can change with the language.
        ConfigureLocalizedText(text, term);
    }
    button._button->object->GetOrAdd<MainMenuButtonVisual>()->Initialize(text, nullptr, false, PlaySelectionSound(), false);
}

void MainMenuParallaxView::HandleMainMenuButton(int buttonIndex) {
    PlayClickSound();
    if (buttonIndex == ContinueButtonIndex) return ShowSaveSlots();
    if (buttonIndex == SettingsButtonIndex) return SettingsDialogController::Show();
    // Creates the service if there is none. If there is one that has finished signing in, this
    // also passes its state on again, which can start a new reading of the cloud copies.
    EnsureGooglePlayServices();
    if (!MyGooglePlayServices::instance) return;
    if (buttonIndex == AchievementsButtonIndex) MyGooglePlayServices::instance->showAchievements();
    else MyGooglePlayServices::instance->showLeaderboards();
}

// Works out all lengths first, then places logo and menu, and sizes the picture last. `upright`
// decides where things stand, `mobile` which spacings count; spacingMode can force the second
// against the shape of the screen.
void MainMenuParallaxView::ApplyResponsiveLayout() {
    _lastScreenWidth = Screen::width;
    _lastScreenHeight = Screen::height;
    float aspect = Screen::height < 1 ? 16 / 9.0f : Screen::Aspect();
    bool upright = aspect < 1.2f;   // a tablet held sideways has room beside the picture
    bool mobile = spacingMode == MenuSpacingMode::Mobile || (spacingMode == MenuSpacingMode::Auto && upright);
    float rowHeight = mobile ? mobileMenuButtonHeight : desktopMenuButtonHeight;
    float rowSpacing = mobile ? mobileButtonSpacing : desktopButtonSpacing;
    float logoSpacing = mobile ? mobileLogoMenuSpacing : desktopLogoMenuSpacing;
    auto [width, height] = RectTransform::Of(*_previewRoot)->Size();
    // A height of 1080 with a padding of 48 or more leaves 984. Very low views are treated as if
    // they had 480.
    float room = std::max((height > 1 ? height : 1080) - 2 * std::min(verticalEdgePadding, 48.0f), 480.0f);
    constexpr float LogoAspect = 1008.0f / 266;
    float logoWidth = upright ? width * 0.92f : std::min(width * 0.7f, 1100.0f), logoHeight = logoWidth / LogoAspect;

    auto needed = [&] { return logoHeight + 3 * rowHeight + logoSpacing + 2 * rowSpacing; };
    // Too tall a stack shrinks as a whole: 1200 needed in a room of 984 gives 0.82, and since
    // every term of the sum is scaled, it then fits exactly.
    if (float factor = room / needed(); factor < 1) {
        for (float* length : {&logoWidth, &logoHeight, &rowHeight, &rowSpacing, &logoSpacing}) *length *= factor;
    }
    // Beside the picture all gaps share the spare height. Before it, the crew is seen between the logo and the menu.
    float spare = std::max(room - needed(), 0.0f) * Clamp01(mobile ? mobileVerticalSpread : desktopVerticalSpread);
    float used = needed() + spare;
    // Only two of the three parts go between the rows. The last remains between logo and menu,
    // because `used` holds the whole spare height: of 192, each of the three gaps gets 64.
    if (!mobile) rowSpacing += spare / 3;
    float menuHeight = 3 * rowHeight + 2 * rowSpacing;

    // Beside the picture both begin at one line on the left, above the hills at the bottom, and the logo reaches over the mouth of the cave.
    const float middle = upright ? 0 : std::max(height - used, 0.0f) / 4;
    const float menuWidth = mobile ? mobileMenuWidth : std::min(desktopMenuWidth, width * 0.3f);
    // On a width of 1920 the margin is 86.4. A safe area that begins at a twentieth of the screen
    // raises the share from 0.045 to 0.06.
    const float left = width * std::max(0.045f, Screen::safeArea.x / std::max(Screen::width, 1) + 0.01f);
    _logo->SetAnchors(upright ? Vector2(0.5f, 0.5f) : Vector2(0, 0.5f));
    _logo->SetSizeDelta({logoWidth, logoHeight});
    // Positions are those of centres, measured from the middle of the view. With 800 used, a logo
    // of 300, a menu of 400 and `middle` 0, the logo's centre is at 250 and the menu's at -200, so
    // they end at 400 and -400. On an upright screen the logo's lower edge is held at 24% of the
    // height above the middle at most.
    const float highest = middle + (used - logoHeight) / 2, overTheCave = height * 0.24f + logoHeight / 2;
    _logo->SetAnchoredPosition(upright ? Vector2(0, std::min(highest, overTheCave)) : Vector2(left + logoWidth / 2, highest));
    _menu->SetAnchors(upright ? Vector2(0.5f, 0.5f) : Vector2(0, 0.5f));
    _menu->SetSizeDelta({menuWidth, menuHeight});
    _menu->SetAnchoredPosition({upright ? 0 : left + menuWidth / 2, middle + (menuHeight - used) / 2});

    _menuLayout->SetSpacing(rowSpacing);
    if (_platformButtonsLayout) {
        _platformButtonsLayout->SetSpacing(platformButtonSpacing);
        // Minimum and preferred height are the same, so the layout has no reason to squeeze the
        // row.
        _platformButtonsRowElement->SetMinimum(Axis::Y, rowHeight);
        _platformButtonsRowElement->SetPreferred(Axis::Y, rowHeight);
    }
    for (size_t i = 0; i < _menuCustomButtons.size(); ++i) {
        // CreateMenuButtons gives up at the first missing copy, so nothing follows an empty place.
        if (!_menuCustomButtons[i]) break;
        Ref<LayoutElement> element = _menuCustomButtons[i]->object->Get<LayoutElement>();
        element->SetMinimum(Axis::Y, rowHeight);
        element->SetPreferred(Axis::Y, rowHeight);
        if (i >= AchievementsButtonIndex) ApplyPlatformIconSize(*_menuCustomButtons[i], rowHeight);
    }
    ApplySlotScreenLayout(mobile);
    ApplyLayerSizing();
}

void MainMenuParallaxView::ApplyPlatformIconSize(CustomButton& button, float buttonHeight) {
    Ref<Object> place = button.object->FindChild("Ikonka");
    Ref<Picture> icon = place ? place->Get<Picture>() : nullptr;
    if (!icon || !icon->GetSprite()) return;
    Vector2 size = icon->GetSprite()->Size();
    // A button 100 high gets an icon 62 high; a sprite of 128 by 64 then becomes 124 wide. A
    // sprite without height counts as square.
    float height = 0.62f * buttonHeight;
    icon->Rectangle().SetSizeDelta({height * (size.y > 0 ? size.x / size.y : 1), height});
}
