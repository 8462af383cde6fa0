#include "game/interface/ShortTexts.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Typewriter.h"
#include "engine/window/Screen.h"
#include "game/captain/lander/Statek.h"
#include "game/flow/MyEventManager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/UITweener.h"
#include "game/map/UI_Space.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ui/pieces/TextSize.h"

DESCRIBE(MagaerKomunikatow, TextSizeSkr, UITweenerSkr, row, Schowaj)
DESCRIBE(MessagesKeepOff, onlyInFlight)
DESCRIBE(UI_ShortInfo, OpisTextSizeUp, OpisTextSizeMiddle, OpisTextSizeDown, MyLoader, Usun)

// The box takes its final size before the first letter shows.
static void Write(const Ref<TextSize>& box, const std::string& text, bool typed) {
    box->Text->SetText(text);
    box->SetSizeOfImageToText();
    if (typed) box->Text->object->GetOrAdd<Typewriter>()->Type(text);
}

// --- The banner ------------------------------------------------------------------------------------------------------

// A large title or the popup at the top: one thing at a time is read.
static bool AnotherSpeaks() {
    const Ref<MyEventManager>& events = MyEventManager::instance;
    if (events && events->TextInTheMiddle && events->TextInTheMiddle->object->Active()) return true;
    return UI_ShortInfo::instance && UI_ShortInfo::instance->OpisTextSizeUp->object->Active();
}

void MagaerKomunikatow::WyswietlKomunikat(const std::string& Komunikat) { WyswietlKomunikat(Komunikat, Infinity); }

void MagaerKomunikatow::WyswietlKomunikat(const std::string& Komunikat, float WylaczPo) {
    Log::Message("WyswietlKomunikat");
    if (AnotherSpeaks()) {
        Schowaj();
        next = {Komunikat, WylaczPo};
        return;
    }
    next = {};
    below = false;
    remains = WylaczPo;
    UITweenerSkr->Show();
    Write(TextSizeSkr, Komunikat, true);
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
float MagaerKomunikatow::Raised() {
    using Shown = MyShip_Manager::StanInterfacu;
    constexpr float ToTheTop = 116, FromBelow = 56;   // canvas units
    const float usual = Screen::Upright() ? 332 : 172, overButtons = Screen::Upright() ? 450 : 150;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || !ship->ScenKontener->Active()) {
        const float scale = object->Get<Canvas>()->ScaleFactor();
        const Vector2 size = UITweenerSkr->object->Get<RectTransform>()->Size() * scale;
        auto hides = [&](float middle) { return MessagesKeepOff::AnyBehind({(static_cast<float>(Screen::width) - size.x) / 2, middle - size.y / 2, size.x, size.y}); };
        const bool hidesAbove = hides(static_cast<float>(Screen::height) - usual * scale);
        below = below ? hidesAbove || !hides(overButtons * scale) : hidesAbove;   // it stays where it is as long as it can be seen past
        return below ? usual + overButtons - object->Get<RectTransform>()->Size().y : 0;
    }
    if (Screen::Upright()) return 0;
    if (ship->ObecnyStanInterfacu() == Shown::None) return ToTheTop;
    return ship->ObecnyStanInterfacu() == Shown::WtrakcieBudowania ? usual + FromBelow - object->Get<RectTransform>()->Size().y : 0;
}

void MagaerKomunikatow::Update() {
    constexpr float Least = 3;   // s that it comes back for
    if (UITweenerSkr->StartAnimation && AnotherSpeaks()) WyswietlKomunikat(std::string(TextSizeSkr->Text->Text()), std::max(remains, Least));
    if (!next.text.empty() && !AnotherSpeaks() && !UI_Space::instance) {   // a leap's title leads to the map
        const Message now = next;
        WyswietlKomunikat(now.text, now.seconds);
    }
    remains -= Time::Delta();
    if (remains <= 0) Schowaj();
    constexpr float Speed = 8;   // 1/s
    const float here = row->AnchoredPosition().y;
    row->SetAnchoredPosition({0, here + (Raised() - here) * std::min(1.0f, Speed * Time::RealDelta())});
}

void MagaerKomunikatow::SayAgain() {
    if (saidTerm.empty() || TextSizeSkr->Text->Text() != saidText) return;   // something else was said since
    saidText = Language::Text(saidTerm);
    Write(TextSizeSkr, saidText, true);
}

void MagaerKomunikatow::Schowaj() {
    Log::Message("Schowaj");
    if (next.seconds == Infinity) next = {};   // one that has its time still comes
    remains = Infinity;
    UITweenerSkr->Disable(nullptr);
}

bool MessagesKeepOff::AnyBehind(const Rect& message) {
    const Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    const bool flies = Statek::HoldsCaptain();
    return camera && std::ranges::any_of(shown, [&](const Ref<MessagesKeepOff>& one) {
        if (one->onlyInFlight && !flies) return false;
        constexpr float Heart = 0.7f;   // of its size: its rim may be touched
        const Bounds area = one->object->Get<SpriteRenderer>()->WorldBounds();
        const Vector3 half = area.extents * Heart;
        return Rect::FromCorners(camera->WorldToScreen(area.center - half).XY(), camera->WorldToScreen(area.center + half).XY()).Overlaps(message);
    });
}

// --- The popup -------------------------------------------------------------------------------------------------------

void UI_ShortInfo::OnCreate() {
    instance = this;
    StartRoutine(RemoveLater());
}

Routine UI_ShortInfo::RemoveLater() {
    constexpr float Least = 3;   // s
    co_await RealSeconds(Least);
    co_await RealSeconds(readIn - Least);
    Usun();
}

void UI_ShortInfo::Usun() { MyLoader->UnloadUI(); }

void UI_ShortInfo::ShowArea(const Ref<TextSize>& area, const std::string& text, bool typed) {
    constexpr float EachLetter = 0.08f;   // s, for who plays meanwhile
    readIn = std::max(readIn, EachLetter * static_cast<float>(text.size()));
    area->Text->object->Parent()->SetActive(true);
    Write(area, text, typed);
}

void UI_ShortInfo::SetOpisTextSizeUp(const std::string& textT, bool Animuj) {
    constexpr float Usual = -130, Upright = -330;   // canvas units from the top; below all bars and counters
    ShowArea(OpisTextSizeUp, textT, Animuj);
    OpisTextSizeUp->object->Get<RectTransform>()->SetAnchoredPosition({0, Screen::Upright() ? Upright : Usual});
}
void UI_ShortInfo::SetOpisTextSizeMiddle(const std::string& textT, bool Animuj) { ShowArea(OpisTextSizeMiddle, textT, Animuj); }
void UI_ShortInfo::SetOpisTextSizeDown(const std::string& textT, bool Animuj) {
    constexpr float Usual = 64, Upright = 320;   // canvas units from the bottom; above the stick
    ShowArea(OpisTextSizeDown, textT, Animuj);
    OpisTextSizeDown->object->Get<RectTransform>()->SetAnchoredPosition({0, Screen::Upright() ? Upright : Usual});
}
