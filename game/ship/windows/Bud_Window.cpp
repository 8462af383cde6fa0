/*
 * Shows one ship part as a card with a front and a back, and passes a click on its button to the
 * build menu. Inicjuj has to come first, because ComeIn, ShowPrice and BtnBuduj use the part
 * unchecked. Locking, unlocking and a new price all end in ShowLocked, which sets colours, button
 * and texts together from Locked and the part's czyMnieStac.
 */
#include "game/ship/windows/Bud_Window.h"

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/interface/Themes.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/Spamer_Cen_zeStoreItem.h"

DESCRIBE(Bud_Window, body, buttonBuy, icon, nameText, TextFromLevel, spamerCenZeStoreItem, glow, FF_NiestacMnie, NaOdwrcanie, EfektOdblokowania, KontStrony,
         Tyl_nameText, Tyl_OpisText, Boundry, LockKlodka, CenaKont, KolorStacMnie, KolorNieStacMnie, KolorLock, KolorTlaLock, KolorTlaOdblkowanego, KolorTla, BtnBuduj,
         PokazDrugaStrone)

void Bud_Window::Inicjuj(Ref<BudowanieUI> menu, Ref<SO_StoreShipPart> part, int fromZone) {
    budowanieUI = menu;
    So_Part = part;
    zone = fromZone;
    object->name = part->ItemName();
    spamerCenZeStoreItem->SpamCene(part);
    // The zone has to be set by now, since ShowLocked writes it into the text at once.
    part->Odblkowany ? SetUnLock() : SetLock();
}

// The row keeps the card's place; what moves lies in it. Its room is made just before it can be seen: all of them at once
// would halt the game, and so would the first one while the window still opens.
void Bud_Window::ComeIn(float delay) {
    constexpr float Above = 1000, Opens = 0.05f;   // canvas units, s
    body->SetLocalPosition({0, Above, 0});
    // With a delay of 0.2 the fall begins at 0.2 s, the room is made at 0.25 s and the card comes
    // to rest at 0.6 s.
    Tweens::Wait(delay + Opens, [this] { So_Part->ShowIcon(icon); }).SetRealTime().SetTarget(this);
    Tweens::MoveLocal(body, {0, 0, 0}, 0.4f).SetEase(Ease::OutBack).SetDelay(delay).SetRealTime();
}

void Bud_Window::ShowPrice() {
    spamerCenZeStoreItem->SpamCene(So_Part);
    // This repaints an open card for what he can afford now. A locked one is left alone, as
    // SetUnLock would open it.
    if (!Locked) SetUnLock();
}

void Bud_Window::Select() { buttonBuy->_button->Select(); }

// --- How it looks -------------------------------------------------------------------------------------------------------

void Bud_Window::ShowLocked(bool locked) {
    // Stored before anything else, because RefreshLocalizedText reads it to choose the title.
    Locked = locked;
    LockKlodka->SetActive(locked);
    TextFromLevel->object->SetActive(locked);
    CenaKont->SetActive(!locked);
    buttonBuy->object->SetActive(!locked);
    KolorTla->SetColor(locked ? KolorTlaLock : KolorTlaOdblkowanego);
    // The lock comes before the price: a locked card has the same outline whether or not he could
    // pay.
    Boundry->SetColor(locked ? KolorLock : So_Part->czyMnieStac ? KolorStacMnie : KolorNieStacMnie);
    glow->SetActive(!locked && So_Part->czyMnieStac);
    buttonBuy->ChangeStyle(So_Part->czyMnieStac ? Style::Secondary : Style::Disable);
    RefreshLocalizedText();
}

void Bud_Window::RefreshLocalizedText() {
    // The card can be enabled before Inicjuj has given it a part.
    if (!So_Part) return;
    // A part named "Lab" takes its title from "_Lab_Tytul" and its description from "_Lab_Opis".
    const std::string term = "_" + So_Part->ItemName(), title = Language::Text(term + "_Tytul");
    buttonBuy->SetOneLineText(Language::Text("BuildRoom"));
    // The number already standing appears in a smaller second line, and only on an open card.
    nameText->SetText(Locked ? title : title + "\n<size=60%>" + Format(Language::Text("Build/OwnedCount"), {So_Part->Standing()}) + "</size>");
    TextFromLevel->SetText(Language::Text("Zone") + " " + std::to_string(zone));
    Tyl_nameText->SetText(title);
    Tyl_OpisText->SetText(Language::Text(term + "_Opis"));
}

void Bud_Window::OnEnable() {
    Language::changed.Add(this, &Bud_Window::RefreshLocalizedText);
    RefreshLocalizedText();
}
void Bud_Window::OnDisable() { Language::changed.Remove(this, &Bud_Window::RefreshLocalizedText); }

// --- What it does -------------------------------------------------------------------------------------------------------

void Bud_Window::BtnBuduj() {
    if (Locked) return;
    // A lack of means plays the feedback but doesn't end the call: the menu gets the part all the
    // same and has to deal with that case.
    if (!So_Part->czyMnieStac && FF_NiestacMnie) FF_NiestacMnie->Play();
    budowanieUI->BtnBuduj(So_Part);
}

void Bud_Window::PokazDrugaStrone() {
    // Switches between 0 and 1, which are also the indices of the sides in KontStrony.
    KtoraStronaPokazana = 1 - KtoraStronaPokazana;
    if (NaOdwrcanie) NaOdwrcanie->Play();
    // The card narrows to nothing in 0.1 s, changes sides while it has no width, and widens again
    // in another 0.1 s, so the swap itself isn't seen.
    Tweens::Scale(body, {0, 1, 1}, 0.1f).SetEase(Ease::InQuad).SetRealTime().OnComplete([this] {
        for (size_t i = 0; i < KontStrony.size(); ++i) KontStrony[i]->SetActive(static_cast<int>(i) == KtoraStronaPokazana);
        Tweens::Scale(body, {1, 1, 1}, 0.1f).SetEase(Ease::OutQuad).SetRealTime();
    });
}
