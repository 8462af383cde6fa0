/*
 * Two ways to bring customers into the scene. A banner takes them from a pool at intervals while
 * the shop is open, up to a limit of active ones, and banners share a list through the assortment.
 * SpamerKlientow makes a fixed number of copies, one a second, and then stops.
 */
#include "game/planet/shop/customers/CustomerSpawners.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/planet/shop/KasaSklepu.h"
#include "game/planet/shop/customers/Klient.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"

DESCRIBE(BanerSpamujacyKlientow, AsortymentSklepu, CoIleSekSpamuje, MaxLiczbaKlientowNaScenie)
DESCRIBE(SpamerKlientow, StartPoz, PrefabKlienta, SpamowanieKlientow)

// --- A banner

void BanerSpamujacyKlientow::OnEnable() {
    // Read here because the event brings only later announcements.
    CzyJestCzynny = KasaSklepu::instance && KasaSklepu::instance->SklepCzynny();
    Odliczanie = 0;
    Actions::CzySklepJestCzynny.Add(this, &BanerSpamujacyKlientow::CzySklepJestCzynny);
    std::erase(AsortymentSklepu->Banery, Ref<Object>(object));
    AsortymentSklepu->Banery.emplace_back(object);
}

void BanerSpamujacyKlientow::OnDisable() {
    Actions::CzySklepJestCzynny.Remove(this, &BanerSpamujacyKlientow::CzySklepJestCzynny);
    std::erase(AsortymentSklepu->Banery, Ref<Object>(object));
}

void BanerSpamujacyKlientow::Update() {
    if (!CzyJestCzynny) return;
    if (Odliczanie > 0) {
        Odliczanie -= Time::Delta();
        return;
    }
    SpamujeKlientow();
    // Starts again even when the limit let nobody in, so a place that falls free may stay empty
    // for up to this long.
    Odliczanie = CoIleSekSpamuje;
}

void BanerSpamujacyKlientow::SpamujeKlientow() {
    // Customers who were switched off or destroyed no longer count towards the limit.
    std::erase_if(ZespamowaniKlients, [](const Ref<Object>& one) { return !one || !one->Active(); });
    if (static_cast<int>(ZespamowaniKlients.size()) >= MaxLiczbaKlientowNaScenie) return;
    // The zero vector stands for "not chosen yet"; the place is picked once and then kept.
    if (StartPoz == Vector3()) StartPoz = SpamPozNaPlanecie::instance->PozycjaPozaMapaLeftTopRight();
    const Ref<Object> customer = Pools::Get("P").Take(AsortymentSklepu->KlientPrefab, StartPoz);
    for (const Ref<Object>& banner : AsortymentSklepu->Banery) {   // which may have brought him before
        // The pool can hand out an object that another banner still lists. Active again, he would
        // count there too and use up a place of that banner.
        if (banner) std::erase(banner->Get<BanerSpamujacyKlientow>()->ZespamowaniKlients, customer);
    }
    ZespamowaniKlients.push_back(customer);
}

void BanerSpamujacyKlientow::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }

// --- A few customers

void SpamerKlientow::OnEnable() {
    WejscieKlientowPoz = SpamPozNaPlanecie::instance->PozycjaPozaMapaLeftTopRight();
    CallLater("SpamowanieKlientow", 1, 1);
}

void SpamerKlientow::SpamowanieKlientow() {
    // The list is never thinned out, so the limit counts all copies made, not those still present.
    // With a limit of 3 they come after 1, 2 and 3 s, and the fourth call ends the repetition.
    if (static_cast<int>(ZespamowaniKlients.size()) >= MaxLiczbaKlientow) return CancelCalls();
    ZespamowaniKlients.push_back(Copy(PrefabKlienta, WejscieKlientowPoz, {}, StartPoz->Parent()->Root())->Get<Klient>());
}
