/*
 * Shows what a shelf accepts. A contact that passes the layer mask makes PokazCzegoPolkaPotrzbuje
 * use the shelf's own icon with an amount, or, where there is none, ask ManagerPotrzebuje for one
 * from the pool. Both ways end in UstawIkony, which lays out a single icon or a row with
 * separators. The shelf's own icon ends by a delayed call, the pooled one by the routine Wylacz,
 * which also gives it back.
 */
#include "game/hud/counters/ManagerPotrzebuje.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Feedback.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Contact.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/WorldText.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/common/MyFunction.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(Iko_Potrzebuje, Text, SpriteRenderer, OnStart, OnEnd, Impuls, WylaczPoChwili)
DESCRIBE(ManagerPotrzebuje, PrefabIkoWithText, PrefabIkoPotrzebuje, SkalaIkonki)
DESCRIBE(PokazCzegoPolkaPotrzbuje, Iko_PotrzebujeSkr, I_IlePotrzebujeObk, MaskaNaKtoraReaguje, Polka)

namespace {

constexpr float IconsWidth = 1.8f;       // of a row, against a single icon
constexpr float StepWidth = 1.35f;       // from icon to icon, against its size
constexpr float SeparatorHeight = 0.45f;

void Play(const Ref<FeedbackPlayer>& feedback) {
    if (feedback) feedback->Play();
}

// Used as a divisor, so a sprite without extent must not yield 0.
float LongerSide(const Sprite& sprite) { return std::max({sprite.Size().x, sprite.Size().y, 0.001f}); }

}

// Icons and separators are kept from call to call, so the extra ones are hidden and the main one
// is moved back before anything is laid out. An empty list ends there and leaves the main sprite
// as it was.
void Iko_Potrzebuje::UstawIkony(const std::vector<Zasoby::ItemType>& typy, float mnoznikSkali) {
    ::SpriteRenderer& main = *SpriteRenderer;
    // Read once, before a row can shift the main icon. Read again after a row, it would give the
    // place of the row's first icon, and the next row would be centred there.
    if (!zapamietanaPozycja) pozycjaPojedynczejIkony = main.object->LocalPosition();
    zapamietanaPozycja = true;
    typyIkon.clear();
    for (Zasoby::ItemType type : typy) {
        // Ore, gold, ore becomes ore / gold, in the order of first appearance.
        if (std::find(typyIkon.begin(), typyIkon.end(), type) == typyIkon.end()) typyIkon.push_back(type);
    }
    for (const auto& extra : dodatkoweIkony) extra->object->SetActive(false);
    for (const auto& separator : separatory) separator->object->SetActive(false);
    main.object->SetLocalPosition(pozycjaPojedynczejIkony);
    if (typyIkon.empty()) return;

    Ref<Bibl_AllZasoby> library = Assets::Find<Bibl_AllZasoby>("AllZasoby");
    Shared<ZasobData> first = library->GetZasobyData(typyIkon.front());
    main.sprite = first ? first->icon : nullptr;
    float scale = (first ? first->SkalaIkonki : 1) * mnoznikSkali;
    main.object->SetLocalScale(scale);
    // The row's size is derived from the main sprite, so without one no row can be built.
    if (typyIkon.size() == 1 || !main.sprite) return;

    // A row, centred where the single icon stands.
    auto count = static_cast<float>(typyIkon.size());
    // Solved so that all icons and the gaps between them fill 1.8 times the single icon's longer
    // side. Two icons give 1.8 / (2 + 0.35) = 0.77 of that side for each, and a step of 1.03.
    float size = LongerSide(*main.sprite) * scale * IconsWidth / (count + (StepWidth - 1) * (count - 1)), step = StepWidth * size;
    Quaternion turn = main.object->LocalRotation();
    for (size_t i = 0; i < typyIkon.size(); ++i) {
        Ref<::SpriteRenderer> icon = i == 0 ? SpriteRenderer : ExtraIcon(i - 1);
        icon->sprite = library->GetCurrencyIcon(typyIkon[i]);
        icon->color = main.color;
        icon->sortingLayer = main.sortingLayer;
        icon->order = main.order;
        icon->object->SetLocalRotation(turn);
        icon->object->SetActive(true);
        // Offsets lie evenly about the centre: -0.5 and 0.5 steps for two icons, -1, 0 and 1 for
        // three.
        float offset = step * (static_cast<float>(i) - (count - 1) / 2);
        if (icon->sprite) {
            float fitting = size / LongerSide(*icon->sprite);
            icon->object->SetLocalScale(fitting);
            // The middle of the sprite's bounds is taken off at the icon's own scale, so pictures
            // whose pivot isn't central still line up. The turn is applied to the whole offset,
            // which keeps the row straight when the icon is rotated.
            icon->object->SetLocalPosition(pozycjaPojedynczejIkony + turn * (Vector3(offset, 0) - icon->sprite->GetBounds().center * fitting));
        }
        if (i + 1 < typyIkon.size()) {
            UstawSeparator(i, pozycjaPojedynczejIkony + turn * Vector3(offset + step / 2, 0), turn, SeparatorHeight * size);
        }
    }
}

// Relies on indexes being asked for in rising order: a missing one is then the next, and push_back
// puts it exactly at index.
Ref<SpriteRenderer> Iko_Potrzebuje::ExtraIcon(size_t index) {
    if (index < dodatkoweIkony.size()) return dodatkoweIkony[index];
    Ref<Object> extra = Object::Create("AlternatywnyZasob");
    extra->layer = SpriteRenderer->object->layer;
    extra->SetParent(SpriteRenderer->object->Parent(), false);
    Ref<::SpriteRenderer> icon = extra->Add<::SpriteRenderer>();
    icon->material = SpriteRenderer->material;
    icon->masking = SpriteRenderer->masking;
    icon->lit = SpriteRenderer->lit;
    dodatkoweIkony.push_back(icon);
    return icon;
}

// Grows its list in the same way as ExtraIcon. Font and text are set once at creation; colour,
// order and place are set again at each use, since the main icon may have changed.
void Iko_Potrzebuje::UstawSeparator(size_t index, Vector3 pozycja, const Quaternion& rotacja, float wysokosc) {
    if (index >= separatory.size()) {
        Ref<Object> mark = Object::Create("Lub");
        mark->layer = SpriteRenderer->object->layer;
        mark->SetParent(SpriteRenderer->object->Parent(), false);
        Ref<WorldText> text = mark->Add<WorldText>();
        if (Text) {
            text->SetFont(Text->GetFont());
            text->material = Text->material;
        }
        text->SetText("/");
        text->SetFontSize(10);
        text->SetBox({2, 2});
        separatory.push_back(text);
    }
    WorldText& mark = *separatory[index];
    Color color = Text ? Text->GetColor() : Color(0.52f, 0.27f, 0.93f, 1);
    color.a = 0.65f;
    mark.SetColor(color);
    mark.sortingLayer = SpriteRenderer->sortingLayer;
    mark.order = SpriteRenderer->order;
    mark.object->SetLocalRotation(rotacja);
    mark.object->SetLocalPosition(pozycja);
    // The preferred height is that of the unscaled text, so the quotient brings the mark to
    // wysokosc. The lower bound prevents a division by zero.
    mark.object->SetLocalScale(wysokosc / std::max(mark.PreferredSize().y, 0.001f));
    mark.object->SetActive(true);
}

void Iko_Potrzebuje::PokazZTekstemAlternatywy(int ile, const std::vector<Zasoby::ItemType>& typy) {
    object->SetActive(true);
    UstawIkony(typy, 0.1f);
    if (Text) Text->SetText(std::to_string(ile));
    Play(OnStart);
    Play(Impuls);
    // Another showing within the second starts the time over; without this the earlier call would
    // end the icon too soon.
    CancelCalls("WylaczPoChwili");
    CallLater("WylaczPoChwili", 1);
}

void Iko_Potrzebuje::WylaczPoChwili() { Play(OnEnd); }

void ManagerPotrzebuje::PokazAlternatywy(const std::vector<Zasoby::ItemType>& typy, Vector3 Poz) {
    constexpr float Face = 3, Above = 2;   // world units
    for (const Ref<Object>& shown : ZespamowaneIkonki) {
        // An icon raised above the captain stands exactly 2 units higher than the place asked for,
        // so heights up to that far apart count as the same place. x is never shifted and can be
        // compared exactly.
        if (shown && shown->Position().x == Poz.x && std::fabs(shown->Position().y - Poz.y) <= Above) return;   // whoever stands there asks again and again
    }
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (captain && Distance(captain->Position().XY(), Poz.XY()) < Face) Poz.y += Above;
    Ref<Iko_Potrzebuje> icon = Pools::Get("P").Take(PrefabIkoPotrzebuje, Poz)->Get<Iko_Potrzebuje>();
    icon->UstawIkony(typy, SkalaIkonki);
    ZespamowaneIkonki.push_back(icon->object);
    Play(icon->OnStart);
    StartRoutine(Wylacz(icon));
}

// Both waits leave time for the icon or the pool to disappear, hence the checks after them. The
// 0.1 s lets OnEnd be seen before the icon goes back. The final sweep drops entries whose objects
// were destroyed meanwhile, so the list doesn't grow.
Routine ManagerPotrzebuje::Wylacz(Ref<Iko_Potrzebuje> icon) {
    co_await Seconds(1);
    if (icon) Play(icon->OnEnd);
    co_await Seconds(0.1f);
    Pool* pool = Pools::Find("P");
    if (icon && pool && pool->Gave(icon->object)) {
        std::erase(ZespamowaneIkonki, Ref<Object>(icon->object));
        pool->GiveBack(icon->object);
    }
    std::erase_if(ZespamowaneIkonki, [](const Ref<Object>& shown) { return !shown; });
}

void PokazCzegoPolkaPotrzbuje::OnTriggerBegin(const Contact& contact) {
    if (!contact.object || !MaskaNaKtoraReaguje.Has(contact.object->layer)) return;
    if (!Iko_PotrzebujeSkr) {
        // Without an icon of its own the shelf answers the player alone, not others on the
        // accepted layers.
        if (contact.object->tag == "Player" && !Polka->Zablokowany && ManagerPotrzebuje::instance) {
            ManagerPotrzebuje::instance->PokazAlternatywy(Polka->AkceptowaneTypy(), object->Position());
        }
        return;
    }
    if (Polka->Zablokowany || Polka->CzyJestemPelny()) return;
    Log::Message("OnTriggerEnter2D");
    Ref<I_IlePotrzebuje> need = I_IlePotrzebujeObk->Get<I_IlePotrzebuje>();
    // A shelf with additional types shows all that it accepts; otherwise the single type comes
    // from whatever reports the need.
    if (Polka->DodatkoweAkceptowaneTypy.empty()) Iko_PotrzebujeSkr->PokazZTekstemIlePotrzebuje(need->IlePotrzebujeT(), need->ZasobyInfo());
    else Iko_PotrzebujeSkr->PokazZTekstemAlternatywy(need->IlePotrzebujeT(), Polka->AkceptowaneTypy());
}
