/*
 * Shows over each customer one window per kind of goods, and keeps the windows of neighbours
 * apart. The counts come from the customer's full list and his basket; windows and products are
 * matched by index, so the windows have to be rebuilt whenever the list is drawn anew. All enabled
 * ones share Shown, whose order decides who has to give way in Update.
 */
#include "game/planet/shop/customers/KlientNotyfikacje.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/WorldText.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/planet/shop/customers/Klient.h"
#include "game/planet/shop/customers/KoszykKlienta.h"

DESCRIBE(OknoNadUfo, Ikonka_NieOk, Ikonka_Ok, Ikonka, TextIlosc)
DESCRIBE(KlientNotyfikacje, Prefab, OknoParent, klient, koszykKlienta)

// --- Where they stand

void KlientNotyfikacje::OnEnable() {
    // Read only once, because Update moves OknoParent and a later reading would take a shifted
    // height for the resting one.
    if (rest == 0) rest = OknoParent->LocalPosition().y;
    OknoParent->SetLocalPosition({0, rest});
    Shown.emplace_back(this);
}

void KlientNotyfikacje::OnDisable() { std::erase(Shown, Ref<KlientNotyfikacje>(this)); }

void KlientNotyfikacje::Update() {
    constexpr float Width = 2.2f, Speed = 8, Highest = 5.5f;   // world units; 1/s
    const Vector3 here = object->Position();
    const float lowest = foot = here.y + rest;
    const std::ranges::subrange earlier(Shown.begin(), std::ranges::find(Shown, Ref<KlientNotyfikacje>(this)));
    auto inTheWay = [&](const Ref<KlientNotyfikacje>& other) {
        return other->OknoParent->Active() && std::abs(other->object->Position().x - here.x) < Width && foot < other->Top() && other->foot < Top();
    };
    // Each rise may lead into another one, so the search starts again from the first. It ends
    // because foot only grows: over windows from 0 to 2 and from 2 to 5 it goes to 2, then to 5.
    for (auto other = std::ranges::find_if(earlier, inTheWay); other != earlier.end(); other = std::ranges::find_if(earlier, inTheWay)) foot = (*other)->Top();
    // Three windows raised by 2 reach 5 and are shown; raised by 3 they reach 6, over the 5.5
    // allowed, and are hidden. Hidden ones block nobody.
    OknoParent->SetActive(foot == lowest || Top() <= lowest + Highest);   // else his turn comes once others are served
    const float now = OknoParent->LocalPosition().y;
    // Turns the world height into a local one and covers a part of the way per frame; the limit of
    // 1 keeps a long frame from overshooting.
    OknoParent->SetLocalPosition({0, now + (foot - here.y - now) * std::min(1.0f, Speed * Time::Delta())});
}

// --- What they show

std::vector<KlientNotyfikacje::Produkt> KlientNotyfikacje::TworzeListeProdukotow() const {
    std::vector<Produkt> products;
    for (Zasoby::ItemType wanted : klient->listaZakupow) {
        // Pieces are grouped in the order in which their kinds first appear: A, A, B with one A in
        // the basket gives A 1 / 2 and B 0 / 1.
        auto known = std::ranges::find(products, wanted, &Produkt::itemType);
        if (known != products.end()) ++known->ilosc;
        else products.push_back({wanted, 1, static_cast<int>(std::ranges::count(koszykKlienta->ProduktyWKoszyku, wanted))});
    }
    return products;
}

void KlientNotyfikacje::SpamujOknaTegoCoPotrzebuje() {
    // The list is emptied first, since its size is the height of the next window: 0, 1, 2.
    for (const Ref<OknoNadUfo>& window : std::exchange(ZespamowaneOkna, {})) {
        if (window) Destroy(Ref<Object>(window->object));
    }
    for (const Produkt& product : TworzeListeProdukotow()) {
        Ref<OknoNadUfo> window = Copy(Prefab, OknoParent)->Get<OknoNadUfo>();
        window->object->SetLocalPosition({0, static_cast<float>(ZespamowaneOkna.size()), 0});
        window->Ikonka->sprite = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetCurrencyIcon(product.itemType);
        ZespamowaneOkna.push_back(window);
    }
    UpdateCoPotrzebuje();
}

void KlientNotyfikacje::UpdateCoPotrzebuje() {
    const std::vector<Produkt> products = TworzeListeProdukotow();
    for (size_t i = 0; i < std::min(products.size(), ZespamowaneOkna.size()); ++i) {
        OknoNadUfo& window = *ZespamowaneOkna[i];
        window.IleJuzKupione = products[i].IleJuzKupione;
        window.TextIlosc->SetText(std::to_string(products[i].IleJuzKupione) + " / " + std::to_string(products[i].ilosc));
    }
}

void KlientNotyfikacje::ZamigotajBanerkiem() {
    constexpr float Large = 1.5f, Seconds = 0.5f;
    for (const Ref<OknoNadUfo>& window : ZespamowaneOkna) {
        window->Ikonka_NieOk->SetActive(true);
        Tweens::Kill(window->object, true);
        Tweens::Scale(window->object, Large, Seconds).SetLoops(2, LoopKind::ThereAndBack);
    }
}

void KlientNotyfikacje::ZostalemObsluzony() {
    for (const Ref<OknoNadUfo>& window : ZespamowaneOkna) {
        // The number is the one from the last UpdateCoPotrzebuje, so the basket may be empty by
        // now. One piece of five is enough for the tick.
        if (window->IleJuzKupione <= 0) continue;
        window->Ikonka_NieOk->SetActive(false);
        window->Ikonka_Ok->SetActive(true);
    }
}
