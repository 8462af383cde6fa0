/*
 * Fills a window with a title and a description, fits its size to them and types them out one
 * after the other. SetText switches the window on, applies the look, writes both texts, measures
 * them and then starts the typewriters. SetMapText goes the same way after finding a title size at
 * which single words fit. UpdateTextBezSkalowania only exchanges the words and leaves the size
 * alone.
 */
#include "game/interface/texts/OknoZOpisem.h"

#include <algorithm>
#include <sstream>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/text/Font.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Typewriter.h"
#include "engine/window/Screen.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/interface/Rows.h"
#include "game/interface/Themes.h"
#include "game/interface/ZorizudozUrarodiProjectSettings.h"

DESCRIBE(OknoZOpisem, DoaposwywujSzerokosc, Okno, TextUp, TextDown, KontToSapm, VerticalLayoutGroupCustom, settingsTheme, mapSurfaceOpacity, MinWidth, MaxWidth,
         MinHeight, MaxHeight, additionalContentHeight)

void OknoZOpisem::OnCreate() {
    if (!settingsTheme) return;
    for (const Ref<Graphic>& graphic : object->GetAllBelow<Graphic>(true)) graphic->pointerTarget = false;
}

// A negative height counts as 0. The window takes it into account at the next
// CalculateHightOfOkno.
void OknoZOpisem::SetAdditionalContentHeight(float height) { additionalContentHeight = std::max(height, 0.0f); }

// --- Its look ----------------------------------------------------------------------------------------------------------

void OknoZOpisem::ApplySettingsAppearance() {
    Ref<Picture> panel = Okno->object->Get<Picture>();
    // Stands before the check for a theme, so a map description gets its black, partly clear
    // ground without one too. The theme's panel colour is left out for it below.
    if (showingMapDescription) panel->SetColor(Color(0, 0, 0, mapSurfaceOpacity));
    if (!settingsTheme) return;
    const DialogTheme& theme = *settingsTheme;
    panel->SetSprite(theme.PanelSprite);
    panel->SetMode(Picture::Mode::Sliced);
    if (!showingMapDescription) panel->SetColor(theme.PanelColor);
    if (Ref<Object> frame = object->FindChild("Ramka")) frame->Get<Picture>()->SetColor(theme.PanelCornerColor);

    Label &title = *TextUp->_textLabel, &body = *TextDown->_textLabel;
    Ref<ZorizudozUrarodiProjectSettings> project = ZorizudozUrarodiProjectSettings::Current();
    // The project's font goes first, as RefreshLocalizedFont keeps it in step with the language.
    // BodyFont and DisplayMaterial are made for the theme's own font, so with another one title
    // and body share that font and the title's material is left alone.
    Ref<Font> font = project && project->theme && project->theme->Font ? project->theme->Font : theme.Font;
    if (font) {
        bool own = font == theme.Font;
        title.SetFont(font);
        body.SetFont(own && theme.BodyFont ? theme.BodyFont : font);
        if (own && theme.DisplayMaterial) title.SetMaterial(theme.DisplayMaterial);
    }
    title.SetColor(theme.TitleColor);
    body.SetColor(theme.BodyColor);
}

// --- Its texts ---------------------------------------------------------------------------------------------------------

void OknoZOpisem::SetMapText(const std::string& title, const std::string& description) {
    constexpr float TitleSize = 64, BodySize = 32, Spare = 4;
    showingMapDescription = true;
    ofPlace = this;
    object->SetActive(true);
    ApplySettingsAppearance();

    Label& label = *TextUp->_textLabel;
    // Keeps CustomText::Configure from putting back the authored size over the ones chosen here.
    TextUp->AllowChangeFontSize = TextDown->AllowChangeFontSize = true;
    label.SetRichText(true);
    label.SetFontSize(TitleSize);
    float room = label.Rectangle().Size().x - Spare, size = TitleSize;
    std::string whole;
    std::istringstream words(title);
    // Each word is measured alone at the size reached so far, which can only shrink. With room for
    // 400, a word 500 wide at 64 brings the size to 64 * 400 / 500 = 51.2; a later word 300 wide
    // at 51.2 changes nothing.
    for (std::string word; words >> word;) {
        label.SetFontSize(size);
        label.SetText(word);
        float width = label.PreferredWidth();
        if (room > 0 && width > room) size *= room / width;
        // Lines may break between words but not inside one. A title of nothing but spaces leaves
        // this empty, and SetText then treats it as no title.
        whole += (whole.empty() ? "<nobr>" : " <nobr>") + word + "</nobr>";
    }
    label.SetFontSize(size);
    TextDown->_textLabel->SetFontSize(BodySize);
    SetText(whole, description);
}

void OknoZOpisem::SetText(const std::string& textUp, const std::string& textDown) {
    object->SetActive(true);
    ApplySettingsAppearance();
    Ref<Label> title = TextUp->_textLabel, body = TextDown->_textLabel;
    title->SetText(textUp);
    body->SetText(textDown);
    CalculateHightOfOkno(DoaposwywujSzerokosc);
    Ref<Typewriter> upper = title->object->GetOrAdd<Typewriter>(), lower = body->object->GetOrAdd<Typewriter>();
    if (textUp.empty()) {
        Log::Message("Tylko dol", this);
        return lower->Restart();
    }
    // Typing left over from an earlier text ends first; then the body is hidden until the title is
    // written out.
    lower->Finish();
    body->SetVisibleCharacters(0);
    upper->Restart([lower] { lower->Restart(); });
}

void OknoZOpisem::UpdateTextBezSkalowania(const std::string& textUp, const std::string& textDown) {
    for (const auto& [text, words] : {std::pair(TextUp, &textUp), std::pair(TextDown, &textDown)}) {
        // An earlier typing is ended before the new words go in, and none is started for them.
        if (Ref<Typewriter> typing = text->_textLabel->object->Get<Typewriter>()) typing->Finish();
        text->_textLabel->SetText(*words);
    }
}

// --- Its size ----------------------------------------------------------------------------------------------------------

void OknoZOpisem::CalculateHightOfOkno(bool) {
    constexpr float AroundWidth = 100, BelowBody = 50, AboveTitle = 10, AroundTitle = 15;   // canvas units
    Label &title = *TextUp->_textLabel, &body = *TextDown->_textLabel;
    float textWidth = title.Rectangle().Size().x, width = Okno->Size().x;
    if (DoaposwywujSzerokosc) {
        constexpr float BesideNotices = 280;   // on an upright phone what he collected is told on the left
        const float widest = Screen::Upright() ? std::min(MaxWidth, BesideNotices) : MaxWidth;
        // With limits of 200 and 500, a longest line of 350 gives a text width of 350 and a window
        // of 450. On an upright phone the same text is held to 280, the window is 380 and the body
        // wraps.
        textWidth = Clamp(std::max(title.PreferredWidth(), body.PreferredWidth()), MinWidth, widest);
        width = textWidth + AroundWidth;
        body.SetWrap(body.PreferredWidth() > textWidth);   // a count that gets wider breaks no line
    }
    // Heights depend on the width, so that is settled first. An empty text takes no height, and an
    // empty body drops the space below it as well.
    float HeightTextUp = title.Text().empty() ? 0 : title.PreferredHeight(textWidth);
    float HeightTextDown = body.Text().empty() ? 0 : body.PreferredHeight(textWidth) + BelowBody;
    title.Rectangle().SetSize({textWidth, HeightTextUp});
    body.Rectangle().SetSize({textWidth, HeightTextDown});
    VerticalLayoutGroupCustom->ArrangeChildren();

    float height = Clamp(HeightTextUp + HeightTextDown + additionalContentHeight, MinHeight, MaxHeight);
    bool titled = !title.Text().empty();
    // Added after the limits, so a window with a title can be 15 higher than MaxHeight.
    if (titled) height += AroundTitle;
    RectTransform& column = *VerticalLayoutGroupCustom->object->Get<RectTransform>();
    float wanted = titled ? -AboveTitle : 0;
    // Only the difference to the last shift is added, so repeated calls don't push the column
    // further: from 0 a title moves it by -10, a second title by 0, and a text without title by
    // +10 back.
    column.SetAnchoredPosition(column.AnchoredPosition() + Vector2(0, wanted - lowered));
    lowered = wanted;
    Log::Message("Height " + std::to_string(height) + " offset_RamkiNaY " + std::to_string(-wanted) + " HeightTextUp " + std::to_string(HeightTextUp) +
                 " HeightTextDown " + std::to_string(HeightTextDown));

    Ref<RectTransform> window = Okno;
    // A resize still under way is stopped, so two tweens don't set the same size; the new one
    // starts from the size reached.
    Tweens::Kill(window);
    Tweens::To(window, [window] { return window->Size(); }, [window](Vector2 now) { window->SetSize(now); }, {width, height}, 0.5f).SetRealTime();
}
