/*
 * Fills and lays out a room's card in one of two forms: a description with an optional recipe, or
 * a list of values with a button to buy the next level. Both InicjujSamOpis and InicjujKarte go
 * through Fill, which clears the old lines and decides whether the room may be moved or removed,
 * and end with UstawPrezentacjeOkna, which measures the texts and places everything. Whether
 * ZespStatts is empty tells the layout which form it has. Update lays the card out again when the
 * canvas width changes, and clicks are passed on to MyShip_Manager.
 */
#include "game/ship/windows/OknoUpgrade.h"

#include <algorithm>

#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/interface/ScreenPieces.h"
#include "game/interface/texts/TextSize.h"
#include "game/interface/Themes.h"
#include "game/interface/UITweener.h"
#include "game/interiors/Room.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/hub/IUpgradeable.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/windows/TextAndText.h"
#include "game/ship/windows/UI_OknoRoom.h"

DESCRIBE(OknoUpgrade, StatsKontener, TextAndTextStatsPrefab, TextTitle, TextDescription, TextRecipe, RecipeKontener, BtnUpgrade, BtnDestroy,
         BtnMoveExperimental, BtnExitObj, RoomVisualTheme, DeleteActionIcon, MoveActionIcon, DamageStatIcon, FireRateStatIcon, ReloadStatIcon, Zamknij,
         Upgrade, Move, Remove)

// --- What it says -------------------------------------------------------------------------------------------------------

// Also for a preview, whose marker lies above it.
static std::string KindOf(const Ref<Room>& room) {
    // Without a room or a marker the name of None is returned, so callers still get a string to
    // build a key from.
    Ref<JakaCzesciaJestem> kind = room ? room->object->GetAbove<JakaCzesciaJestem>() : nullptr;
    return NameOf(kind ? kind->JakiRodzajCZesci : ShipRooms::RodzajCzesciStatku::None);
}

// Has to run before AddLine, as it throws away the lines of the room shown before.
void OknoUpgrade::Fill(const Ref<Room>& room, const std::string& title, const std::string& description) {
    for (const Ref<TextAndText>& line : ZespStatts) Destroy(Ref<Object>(line->object));
    // Emptied at once, because the layout counts these entries to find the height and the form of
    // the card.
    ZespStatts.clear();
    TextTitle->SetText(title);
    TextDescription->SetText(description);
    MyShip_Spamer& builder = *MyShip_Manager::instance->MyShipSpamer;
    canMove = builder.CzyMoznaPrzesunacPokoj(room);
    // Two separate vetoes: the room's own flag, and the builder's view of the ship as it stands.
    canDestroy = !room->NieMoznaUsuwacZeStatku && builder.CzyMoznaUsunacPokoj(room);
    BtnMoveExperimental->SetOneLineText(Language::Text("PrzesunPokoj"));
    // The disabled look doesn't swallow the click: Move and Remove read the same flags and let the
    // hub answer that it can't be done.
    BtnMoveExperimental->ChangeStyle(canMove ? Style::Secondary : Style::Disable);
    BtnDestroy->SetOneLineText(Language::Text("UsunPokoj"));
    BtnDestroy->ChangeStyle(canDestroy ? Style::Danger : Style::Disable);
    object->Get<UITweener>()->Show();
}

void OknoUpgrade::InicjujSamOpis(const Ref<Room>& room) {
    std::string name = room->object->Get<RoomInfo>()->NameRoom, recipe = "Recipe_" + KindOf(room);
    // Switched off before the layout runs, which gives its space to the other two buttons.
    BtnUpgrade->object->SetActive(false);
    // The plate appears just for kinds with a recipe text in the language table; the layout reads
    // its state to reserve the height.
    RecipeKontener->SetActive(Language::Has(recipe));
    if (RecipeKontener->ActiveSelf()) TextRecipe->SetText(Language::Text(recipe));
    Fill(room, Language::Text("_" + name + "_Tytul"), Language::Text("_" + name + "_Opis"));
    // After all texts are set, since their heights decide the height of the card.
    UstawPrezentacjeOkna();
    DialogNavigationUtility::Select(BtnExitObj);
}

void OknoUpgrade::InicjujKarte(const Ref<Room>& room, const std::vector<Ref<IUpgradeable>>& Listupgradeable, const std::string& RoomName, bool CzyMnieStacc) {
    RecipeKontener->SetActive(false);
    // The first line of the first device gives level, price and currency for the whole card. So
    // the list must not be empty, and that device must have at least one line.
    DaneOUpgradzie next = Listupgradeable.front()->GetUpgradeData().at(0);
    // Levels count from 0 inside and from 1 on the card: CurrentLevel 0 reads as 1.
    std::string level = Language::Text("Level") + " " + std::to_string(next.CurrentLevel + 1);
    Fill(room, Language::Text("_" + RoomName + "_Tytul") + "\n<size=65%><color=#F1EAFB>" + level + "</color></size>", Language::Text(RoomName + "Desc_Upgr_"));
    bool higher = false;
    for (const Ref<IUpgradeable>& device : Listupgradeable) {
        for (const DaneOUpgradzie& line : device->GetUpgradeData()) {
            AddLine(line);
            // One rising value among all devices is enough to offer the upgrade.
            higher |= line.Rises();
        }
    }
    BtnUpgrade->object->SetActive(higher);   // at its highest level there is nothing to buy
    BtnUpgrade->SetTextUpAndDown(Language::Text("Upgrade"), "<sprite name=" + MyShip_Manager::PobierzNazweZasobu(next.CuurrencyType) + ">" + std::to_string(next.Cena));
    BtnUpgrade->ChangeStyle(CzyMnieStacc ? Style::Secondary : Style::Disable);
    UstawPrezentacjeOkna();
    // The keys must not land on the upgrade button when it has just been hidden.
    DialogNavigationUtility::Select(higher ? BtnUpgrade->_button->object : BtnExitObj);
}

void OknoUpgrade::AddLine(const DaneOUpgradzie& line) {
    Ref<TextAndText> row = Copy(TextAndTextStatsPrefab, StatsKontener)->Get<TextAndText>();
    std::string value = Language::Number(line.CurrentValue, "F2");
    // NextValue is what the upgrade adds, not the new value: 10 with a NextValue of 2.5 leads to
    // 12.5. A line that doesn't rise shows its current value alone.
    if (line.Rises()) value += " <color=#49FF00>→ " + Language::Number(line.CurrentValue + line.NextValue, "F2") + "</color>";
    row->UpdateTexts(line.NameToDisplay, value);
    // Not placed yet; PlaceLines does that once all lines are there.
    ZespStatts.push_back(row);
}

// --- What it does -------------------------------------------------------------------------------------------------------

void OknoUpgrade::Zamknij() { UI_OknoRoom::instance->WylaczOknoZUpgradami(); }
void OknoUpgrade::Upgrade() { MyShip_Manager::instance->BtnUpgradeClicked(); }
// The hub is called either way; `canMove`, set in Fill, decides between moving and the refusal.
void OknoUpgrade::Move() { canMove ? MyShip_Manager::instance->BtnMoveOnClick() : MyShip_Manager::instance->BtnMoveCantMove(); }
void OknoUpgrade::Remove() { canDestroy ? MyShip_Manager::instance->BtnDestroyOnClick() : MyShip_Manager::instance->BtnDestroyCantDestroy(); }

// Measured at the canvas, not the card, so it is in the same units as the layout and doesn't
// depend on the card's own size.
static float ScreenWidth(const Object& card) { return RectTransform::Of(*RectTransform::Of(card)->GetCanvas()->object)->Size().x; }

void OknoUpgrade::Update() {
    if (ScreenWidth(*object) != placedFor) UstawPrezentacjeOkna();   // he turned his phone
    bool opening = MyShip_Manager::instance && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface;
    // While the ship is in that tutorial state the card can't be left by cancelling: this shuts
    // one way, and the check for Escape below the other.
    BtnExitObj->Get<SelectOnCanel>()->SetEnabled(!opening);
    if (Input::WentDown(Key::Escape) && !opening && EventSystem::Reachable(*BtnExitObj->Get<Button>())) Zamknij();   // a window in front takes the key
}

// --- How it looks -------------------------------------------------------------------------------------------------------

static void PlaceFromTop(const Ref<Object>& what, Vector2 size, float top) {
    // Anchors and pivot go to the middle of the upper edge, so `top` is the distance down from the
    // parent's top. It is negated because y grows upwards.
    RectTransform& rect = *RectTransform::Of(*what);
    rect.SetAnchors({0.5f, 1});
    rect.SetPivot({0.5f, 1});
    rect.SetSizeDelta(size);
    rect.SetAnchoredPosition({0, -top});
}

// The theme's fonts, or that of a language whose letters they lack.
void OknoUpgrade::UstawFontOpisu() {
    const DialogTheme& theme = *RoomVisualTheme;
    Ref<Font> display = Language::FindFont("Lilita_One_UI");
    if (!display) display = theme.Font;
    TextTitle->SetFont(display);
    TextTitle->SetUpperCase(theme.TitleUpperCase);
    // The theme's body font goes only with the theme's own title font. If the language brings
    // another font, both texts use that one.
    TextDescription->SetFont(display == theme.Font && theme.BodyFont ? theme.BodyFont : display);
}

void OknoUpgrade::UstawPrezentacjeOkna() {
    constexpr float Narrowest = 600, TitleReserve = 176, Gap = 28, AboveButtons = 40, Recipe = 136;   // canvas units
    const DialogTheme& theme = *RoomVisualTheme;
    // Before any measuring, as the preferred heights depend on the font.
    UstawFontOpisu();
    float pad = theme.DialogPadding;
    RectTransform& card = *RectTransform::Of(*object);
    const bool upgrade = !ZespStatts.empty();
    // Remembered so that Update runs the layout again only when this width has changed.
    placedFor = ScreenWidth(*object);
    // As wide as the theme allows and the screen has room for, but never below 600. With a maximum
    // of 900 and margins of 40, a screen of 800 gives 720, and one of 600 gives 600 instead of
    // 520.
    float width = std::max(std::min(theme.FitContentMaxWidth, placedFor - 2 * theme.ScreenMargin), Narrowest), inner = width - 2 * pad;
    // The title is centred, so the reserve leaves 88 units free on either side of it. It must be
    // measured at this narrower width, or its line breaks would not match.
    float title = std::max(TextTitle->PreferredHeight(inner - TitleReserve) + 8, 84.0f);
    float description = std::max(TextDescription->PreferredHeight(inner) + 12, 64.0f);
    float lines = LineHeight * static_cast<float>(ZespStatts.size());
    // Lines and recipe share one place, as only one of them is shown. Three lines take 3 * 72 + 2
    // * 16 = 248; a card with neither gets 0.
    float block = upgrade ? std::max(lines + 2 * LinesMargin, 100.0f) : RecipeKontener->ActiveSelf() ? Recipe : 0;
    float blockTop = pad + title + Gap + description + Gap;
    // The sum of all parts from top to bottom. With a padding of 40, a title of 84, a description
    // of 64 and three lines: blockTop is 244, and the height 244 + 248 + 40 + 128 + 40 = 700.
    card.SetSize({width, blockTop + block + AboveButtons + ButtonHeight + pad});

    PlaceFromTop(TextTitle->object, {inner - TitleReserve, title}, pad);
    PlaceFromTop(TextDescription->object, {inner, description}, pad + title + Gap);
    PlaceFromTop(RecipeKontener, {inner, block}, blockTop);
    StatsKontener->SetActive(upgrade);
    PlaceFromTop(StatsKontener, {inner, block}, blockTop);
    PlaceLines(inner - 2 * LinesMargin);
    UstawLayoutPrzyciskow(inner, upgrade && BtnUpgrade->object->ActiveSelf());
}

// Damage, fire rate, reloading, then whatever else there is, every second line striped.
void OknoUpgrade::PlaceLines(float width) {
    struct Known {
        const char* term;
        Ref<Sprite> icon;
    };
    // The order here is the order on the card.
    const Known known[] = {{"DAMAGE", DamageStatIcon}, {"FIRE RATE", FireRateStatIcon}, {"Reloading", ReloadStatIcon}};
    // The place in `known`, or 3 for a name that isn't there. The line shows a finished text, so
    // both the term itself and its translation are compared.
    auto rank = [&](const Ref<TextAndText>& line) {
        std::string name = line->text1->Text->Text();
        return std::ranges::find_if(known, [&](const Known& one) { return name == one.term || name == Language::Text(one.term); }) - known;
    };
    std::vector<Ref<TextAndText>> sorted = ZespStatts;
    // Stable, so unknown lines, which all rank 3, keep the order they were added in. A copy is
    // sorted; ZespStatts stays as it was.
    std::ranges::stable_sort(sorted, {}, rank);
    for (size_t i = 0; i < sorted.size(); ++i) {
        const Ref<Object> line = sorted[i]->object;
        // The first line starts at 16, the second at 88, the third at 160.
        PlaceFromTop(line, {width, LineHeight}, LinesMargin + LineHeight * static_cast<float>(i));
        line->Get<Picture>()->SetEnabled(i % 2 == 1);
        Ref<Object> icon = line->FindChild("RoomStatIcon");
        // An unknown line must not reach the lookup below, where rank 3 would lie past the end of
        // `known`.
        icon->SetActive(rank(sorted[i]) < std::ssize(known));
        if (icon->ActiveSelf()) icon->Get<Picture>()->SetSprite(known[rank(sorted[i])].icon);
    }
}

// As its label: whoever can't press it sees that at the icon, too.
void OknoUpgrade::OdswiezKolorIkonyAkcji(const CustomButton& button) {
    const ButtonVisualDefinition* visual = button.theme->TryGetButtonVisual(button.style);
    // A theme without an entry for this style leaves the colours as they are.
    if (!visual) return;
    const bool usable = button.style != Style::Disable && button._button->Interactable();
    Color color = usable ? visual->LabelColor : visual->DisabledLabelColor;
    button.object->FindChild("RoomActionIcon")->Get<Picture>()->SetColor(color);
    constexpr float Faint = 0.2f;
    // Applied after the icon has got its colour; the separator takes the same one at a fifth of
    // its opacity.
    color.a *= Faint;
    button.object->FindChild("Ikonka/RoomActionSeparator")->Get<Picture>()->SetColor(color);
}

static void PlaceButton(const Ref<CustomButton>& button, float width, float x, const Ref<Sprite>& icon, bool onlyIcon) {
    RectTransform& rect = *RectTransform::Of(*button->object);
    rect.SetSizeDelta({width, OknoUpgrade::ButtonHeight});
    // Only x is set; the height at which the button sits stays as it was.
    rect.SetAnchoredPosition({x, rect.AnchoredPosition().y});
    Ref<Picture> alone = button->object->FindChild("RoomActionIcon")->Get<Picture>();
    alone->object->SetActive(onlyIcon);
    alone->SetSprite(icon);
    button->object->FindChild("Text")->SetActive(!onlyIcon);
    // The icon is shown in one of two places: alone in the middle, or leading the text. The other
    // is cleared, or it would appear twice.
    button->SetLeadingIcon(onlyIcon ? nullptr : icon);
    button->object->FindChild("Ikonka")->SetActive(!onlyIcon);
    // Takes the colour from the button's style, so Fill must have set that before the layout runs.
    OknoUpgrade::OdswiezKolorIkonyAkcji(*button);
}

// Remove and move stand left and right; between them, where there is something to buy, the wide button for that.
void OknoUpgrade::UstawLayoutPrzyciskow(float width, bool threeButtons) {
    constexpr float Gap = 32, Side = 168;
    // Two buttons share the width: 700 gives 334 each, centred at -183 and 183, with 32 between
    // them. With three, the outer ones are 168 wide at -266 and 266, and the middle one gets 700 -
    // 2 * 200 = 300.
    float side = threeButtons ? Side : (width - Gap) / 2, x = (width - side) / 2;
    PlaceButton(BtnDestroy, side, -x, DeleteActionIcon, threeButtons);
    PlaceButton(BtnMoveExperimental, side, x, MoveActionIcon, threeButtons);
    if (threeButtons) RectTransform::Of(*BtnUpgrade->object)->SetSizeDelta({width - 2 * (Side + Gap), ButtonHeight});
}
