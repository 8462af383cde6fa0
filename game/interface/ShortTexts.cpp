#include "game/interface/ShortTexts.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Typewriter.h"
#include "engine/window/Screen.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/UITweener.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ui/pieces/TextSize.h"

DESCRIBE(MagaerKomunikatow, TextSizeSkr, UITweenerSkr, row, Schowaj)
DESCRIBE(UI_ShortInfo, OpisTextSizeUp, OpisTextSizeMiddle, OpisTextSizeDown, MyLoader, Usun)

// The box takes its final size before the first letter shows.
static void Write(const Ref<TextSize>& box, const std::string& text, bool typed) {
    box->Text->SetText(text);
    box->SetSizeOfImageToText();
    if (typed) box->Text->object->GetOrAdd<Typewriter>()->Type(text);
}

// --- The banner ------------------------------------------------------------------------------------------------------

void MagaerKomunikatow::WyswietlKomunikat(const std::string& Komunikat) {
    Log::Message("WyswietlKomunikat");
    UITweenerSkr->Show();
    Write(TextSizeSkr, Komunikat, true);
}

void MagaerKomunikatow::WyswietlKomunikat(const std::string& Komunikat, float WylaczPo) {
    WyswietlKomunikat(Komunikat);
    StartRoutine(HideLater(Komunikat, WylaczPo));
}

void MagaerKomunikatow::WyswietlTermin(const std::string& term) {
    saidTerm = term;
    saidText = Language::Text(term);
    WyswietlKomunikat(saidText);
}

void MagaerKomunikatow::OnEnable() { Language::changed.Add(this, &MagaerKomunikatow::SayAgain); }
void MagaerKomunikatow::OnDisable() { Language::changed.Remove(this, &MagaerKomunikatow::SayAgain); }

// Below the counters, but not before the ship. In the first fight it stays for long, and pirates come on the upper deck, too;
// who places a room needs to see every deck.
float MagaerKomunikatow::Raised() const {
    using Shown = MyShip_Manager::StanInterfacu;
    constexpr float ToTheTop = 116, Usual = 172, FromBelow = 56;   // canvas units
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (Screen::Upright() || !ship || !ship->ScenKontener->Active()) return 0;
    if (ship->ObecnyStanInterfacu() == Shown::None) return ToTheTop;
    return ship->ObecnyStanInterfacu() == Shown::WtrakcieBudowania ? Usual + FromBelow - object->Get<RectTransform>()->Size().y : 0;
}

void MagaerKomunikatow::Update() {
    constexpr float Speed = 8;   // 1/s
    const float here = row->AnchoredPosition().y;
    row->SetAnchoredPosition({0, here + (Raised() - here) * std::min(1.0f, Speed * Time::RealDelta())});
}

void MagaerKomunikatow::SayAgain() {
    if (saidTerm.empty() || TextSizeSkr->Text->Text() != saidText) return;   // something else was said since
    saidText = Language::Text(saidTerm);
    Write(TextSizeSkr, saidText, true);
}

Routine MagaerKomunikatow::HideLater(std::string text, float seconds) {
    co_await Seconds(seconds);
    if (TextSizeSkr->Text->Text() == text) Schowaj();
}

void MagaerKomunikatow::Schowaj() {
    Log::Message("Schowaj");
    UITweenerSkr->Disable(nullptr);
}

// --- The popup -------------------------------------------------------------------------------------------------------

void UI_ShortInfo::OnCreate() {
    instance = this;
    StartRoutine(RemoveLater());
}

Routine UI_ShortInfo::RemoveLater() {
    co_await RealSeconds(3);
    Usun();
}

void UI_ShortInfo::Usun() { MyLoader->UnloadUI(); }

static void ShowArea(const Ref<TextSize>& area, const std::string& text, bool typed) {
    area->Text->object->Parent()->SetActive(true);
    Write(area, text, typed);
}

void UI_ShortInfo::SetOpisTextSizeUp(const std::string& textT, bool Animuj) {
    ShowArea(OpisTextSizeUp, textT, Animuj);
    Update();
}

// What lies at the top makes room for the banner.
void UI_ShortInfo::Update() {
    constexpr float Usual = -130, Upright = -330, Gap = 12;   // canvas units from the top; below all bars and counters
    RectTransform& box = *OpisTextSizeUp->object->Get<RectTransform>();
    const Ref<MagaerKomunikatow>& banner = MagaerKomunikatow::instance;
    float place = Screen::Upright() ? Upright : Usual;
    if (Time::Scale() > 0 && banner && banner->UITweenerSkr->object->Active()) {   // windows cover it
        const float below = (banner->UITweenerSkr->object->Get<RectTransform>()->WorldRect().y - static_cast<float>(Screen::height)) / object->Get<Canvas>()->ScaleFactor();
        place = std::min(place, below - Gap - box.Size().y / 2);
    }
    box.SetAnchoredPosition({0, place});
}
void UI_ShortInfo::SetOpisTextSizeMiddle(const std::string& textT, bool Animuj) { ShowArea(OpisTextSizeMiddle, textT, Animuj); }
void UI_ShortInfo::SetOpisTextSizeDown(const std::string& textT, bool Animuj) { ShowArea(OpisTextSizeDown, textT, Animuj); }
