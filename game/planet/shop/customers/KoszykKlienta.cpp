#include "game/planet/shop/customers/KoszykKlienta.h"

#include <utility>

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/items/store/Bibl_AllZasoby.h"
#include "game/planet/shop/customers/KlientNotyfikacje.h"

DESCRIBE(KoszykKlienta, klientNotyfikacje, Kontener, PrefabSprajt)

void KoszykKlienta::WzialemTowarZPulki(Zasoby::ItemType Typ) {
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
    piece->SetLocalPosition({0, scale * Step * static_cast<float>(ZespWKoszykuIkonki.size())});
    ZespWKoszykuIkonki.push_back(piece);
}

void KoszykKlienta::OnDisable() {
    for (const Ref<Object>& piece : std::exchange(ZespWKoszykuIkonki, {})) Destroy(piece);
    ProduktyWKoszyku.clear();
}
