/*
 * Stacks an icon for each piece that the customer takes, and brings unpaid goods back to the
 * ship's store when he is disabled. ProduktyWKoszyku is what counts; the icons only show it, and
 * Unpaid adds it up over all baskets present.
 */
#include "game/planet/shop/customers/KoszykKlienta.h"

#include <algorithm>
#include <utility>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/planet/shop/customers/KlientNotyfikacje.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(KoszykKlienta, klientNotyfikacje, Kontener, PrefabSprajt)

void KoszykKlienta::WzialemTowarZPulki(Zasoby::ItemType Typ) {
    // The windows count ProduktyWKoszyku, so the caller has to add the piece first.
    klientNotyfikacje->UpdateCoPotrzebuje();
    SpamujWkoszyuIkonke(Typ);
}

void KoszykKlienta::SpamujWkoszyuIkonke(Zasoby::ItemType Typ) {
    constexpr float Step = 0.5f;   // world units from one to the next, at full size
    Shared<ZasobData> kind = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetZasobyData(Typ);
    const float scale = kind ? kind->SkalaIkonki : 1;
    Ref<Object> piece = Copy(PrefabSprajt, Kontener);
    if (kind) piece->Get<SpriteRenderer>()->sprite = kind->icon;
    piece->SetLocalScale({scale, scale, 1});
    // At a scale of 0.8 the third piece stands at 0.8 * 0.5 * 2 = 0.8.
    piece->SetLocalPosition({0, scale * Step * static_cast<float>(ZespWKoszykuIkonki.size())});
    ZespWKoszykuIkonki.push_back(piece);
}

void KoszykKlienta::OnDisable() {
    for (const Ref<Object>& piece : std::exchange(ZespWKoszykuIkonki, {})) Destroy(piece);
    Listed::OnDisable();
    // The basket is emptied before the first piece is stored, so Unpaid doesn't count stored goods
    // again and a second disabling returns nothing twice.
    for (Zasoby::ItemType unpaid : std::exchange(ProduktyWKoszyku, {})) {
        if (Engine::Playing()) ZasobyNaStatku::Przechowaj(unpaid, 1);   // when the game ends they are saved already
    }
}

int KoszykKlienta::Unpaid(Zasoby::ItemType type) {
    int count = 0;
    for (const Ref<KoszykKlienta>& basket : Present) count += static_cast<int>(std::ranges::count(basket->ProduktyWKoszyku, type));
    return count;
}
