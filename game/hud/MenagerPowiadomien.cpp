/*
 * Shows short-lived notices, for gathered goods or for whatever other code passes in. Each entry
 * into the stack ends in Add, which clears out dead or replaced notices, makes room, and fills a
 * copy of the template before switching it on. From then on a notice runs by itself: it grows,
 * shrinks and is destroyed on its own timer. Its text is a function, called again whenever the
 * language changes.
 */
#include "game/hud/MenagerPowiadomien.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Tween.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Picture.h"
#include "game/common/Actions.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/common/MyFunction.h"
#include "game/hints/Hints.h"
#include "game/interface/Themes.h"
#include "game/items/store/SO_StoreShipPart.h"
#include "game/save/DataCr.h"

DESCRIBE(Powiadomienie, customText, Ikonka, stays)
DESCRIBE(MenagerPowiadomien, MyFunctionSkr, notice)

void Powiadomienie::OnEnable() {
    constexpr float ShrinkTime = 0.25f, ReadsLine = 2;   // s
    // Each line break adds reading time: one break makes 3 s into 5, and shrinking starts at 4.75.
    // The text must therefore be set before the notice is enabled.
    stays += ReadsLine * static_cast<float>(std::ranges::count(text(), '\n'));
    object->SetLocalScale(0.6f);
    Tweens::Scale(object, 1, 0.3f).SetEase(Ease::OutBack);
    Tweens::Scale(object, 0, ShrinkTime).SetEase(Ease::InQuad).SetDelay(stays - ShrinkTime);
    Destroy(object, stays);
    Language::changed.Add(this, &Powiadomienie::Show);
    Show();
}

void Powiadomienie::OnDisable() { Language::changed.Remove(this, &Powiadomienie::Show); }

// A long name makes its plate longer, not its letters smaller; a sentence gets more lines, none wider than the stack.
void Powiadomienie::Show() {
    constexpr float Shortest = 200, Around = 72, TwoLines = 50, Rims = 15, RoundRims = 30;   // canvas units; the icon and the rims
    // The text wraps at the parent's width less the 72 for icon and rims. A text of 100 by 30 gets
    // a plate of 200 by 45, one of 300 by 60 gets 372 by 90.
    customText->_textLabel->SetText(text());
    const Vector2 size = customText->_textLabel->PreferredSize(RectTransform::Of(*object->Parent())->Size().x - Around);
    object->Get<LayoutElement>()->SetPreferred({std::max(Shortest, size.x + Around), size.y + (size.y < TwoLines ? Rims : RoundRims)});
}

void MenagerPowiadomien::OnEnable() { Actions::ZebranoTakieZasoby.Add(this, &MenagerPowiadomien::DodajPowiadomienie); }
void MenagerPowiadomien::OnDisable() { Actions::ZebranoTakieZasoby.Remove(this, &MenagerPowiadomien::DodajPowiadomienie); }

// Once, at home, and not before they are of use.
static void TellWhatTokensAreFor() {
    const int zone = SO_StoreShipPart::FirstZoneForTokens();
    // One level ahead is enough: for zone 5 the hint comes from level 4 on.
    const bool soon = DataCr::instance && DataCr::instance->InstDataKlas->Level + 1 >= zone;
    if (soon) Hints::Tell("TokensPay", {}, {zone});
}

// Neither its name nor its picture says what it is for.
static bool NeedsExplaining(Zasoby::ItemType item) { return item == Zasoby::BuildingTokens || item == Zasoby::LifeShot || item == Zasoby::Uranium; }

std::string MenagerPowiadomien::NameOf(Zasoby::ItemType item, int count) {
    // A count of 0 takes the plural too. Languages without the counted entry fall back to the
    // plain name.
    const std::string name = Zasoby::NameOf(item), counted = name + (count == 1 ? "/1" : "/Many");
    return Language::Text(Language::Has(counted) ? counted : name);
}

void MenagerPowiadomien::DodajPowiadomienie(Zasoby::ItemType item, int ile) {
    if (item == Zasoby::BuildingTokens) TellWhatTokensAreFor();
    if (Zasoby::IsSeed(item)) Hints::Tell("OwnPlanet");
    Ref<Bibl_AllZasoby> resources = Assets::Find<Bibl_AllZasoby>("AllZasoby");
    // Item and count are captured by value, since the text is built again long after this call.
    // The line break before an explanation also matters elsewhere: it prolongs the stay and
    // protects the notice from being pushed out early.
    Add(resources ? resources->GetCurrencyIcon(item) : nullptr, [=] {
        return Format(Language::Text("Zebrano"), {ile, NameOf(item, ile)}) + (NeedsExplaining(item) ? "\n" + Language::Text("HaulFor/" + Zasoby::NameOf(item)) : "");
    });
}

void MenagerPowiadomien::TellOf(Object& thing, const char* term) {
    const Ref<MenagerPowiadomien> notices = FindAny<MenagerPowiadomien>();
    const Ref<SpriteRenderer> look = thing.GetBelow<SpriteRenderer>();
    // Only the pointer is captured, so term has to outlive the notice, as a string literal does.
    if (notices && look) notices->Add(look->sprite, [term] { return Language::Text(term); });
}

void MenagerPowiadomien::Add(Ref<Sprite> icon, std::function<std::string()> text, bool tellsOfAll) {
    // Has to come first: the loop below calls text() on every entry left and may not meet a null
    // one.
    std::erase_if(aktywnePowiadomienia, [&](const Ref<Powiadomienie>& one) {
        if (one && tellsOfAll && one->Ikonka->GetSprite() == icon) Destroy(one->object);
        return !one || (tellsOfAll && one->Ikonka->GetSprite() == icon);   // gone by themselves, or replaced
    });
    const auto onlyCounts = [](const Ref<Powiadomienie>& one) { return one->text().find('\n') == std::string::npos; };
    // Room is made before the new one joins, so the limit includes it. With the oldest explaining
    // something and the next a mere count, the second goes; if all explain, the oldest does.
    while (std::ssize(aktywnePowiadomienia) >= maksymalnaLiczbaPowiadomien) {
        auto out = std::ranges::find_if(aktywnePowiadomienia, onlyCounts);
        if (out == aktywnePowiadomienia.end()) out = aktywnePowiadomienia.begin();
        Destroy((*out)->object);
        aktywnePowiadomienia.erase(out);
    }
    // Copied inactive, because OnEnable already calls text() and would fail on an empty function.
    Ref<Powiadomienie> one = CopyInactive(notice, object)->Get<Powiadomienie>();
    // First among the siblings but last in the deque: the two orders run against each other.
    one->object->SetSiblingIndex(0);
    if (icon) one->Ikonka->SetSprite(icon);
    one->text = std::move(text);
    one->object->SetActive(true);
    aktywnePowiadomienia.push_back(one);
}
