/*
 * Stores crystals, hands out their power in small units and refills from the ship's stock while
 * the captain has it in focus. While enabled it stands in the list of MyFunctionSkr, where the
 * till finds it. Start loads the saved amount, and both the save event and OnDisable write it
 * back. Changes of the amount end in UpdateSkala, which brings gauge, animation and dependent
 * objects in line.
 */
#include "game/planet/shop/GeneratorPradu.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(GeneratorPradu, MyFunctionSkr, PrelSkala, MaxKrszytalow, IleMamKrysztalow, FreePower, JakSZybkooPobieramKrszytalu, MiejsceDoKtoregoLEcaKrysztaly, obiektZapisywalny, MyName, ExtraName,
         WylaczJesliNieMamPradu, AnimNaPrad, SoundNaPobranieKryszt, WlaczGdyNieMamKrysztalow)

void GeneratorPradu::OnEnable() {
    auto& generators = MyFunctionSkr->ListaGeneratorwPradu;
    // Its own entry goes as well as the dead ones, so enabling it again can't list it twice.
    std::erase_if(generators, [this](const Ref<GeneratorPradu>& one) { return !one || one == Ref<GeneratorPradu>(this); });
    // The till stops at the first generator with energy, so crystals aren't burnt while a free one
    // is listed.
    generators.emplace(FreePower ? generators.begin() : generators.end(), this);   // the till asks the first one first
    Actions::BeforeSaveZmienne.Add(this, &GeneratorPradu::ZapiszIleMamTowaru);
    UpdateSkala();
}

void GeneratorPradu::Start() {
    if (obiektZapisywalny) MyName = obiektZapisywalny->Nazwa;
    // Key() is built from MyName, so the name must be settled before this.
    const float saved = Dane_Miejsca_Manager::instance ? Dane_Miejsca_Manager::instance->LoadFloat(Key()) : IleMamKrysztalow;
    // A saved 25 with room for 20 becomes 20, and a value that is not finite becomes 0.
    IleMamKrysztalow = std::isfinite(saved) ? std::clamp(saved, 0.0f, static_cast<float>(MaxKrszytalow)) : 0;
    // Any fuel counts as charged: loaded with 3 of 20, it takes no more until those 3 are burnt.
    Naladowany = CzyMamEnergie();
    loaded = true;
    UpdateSkala();
}

void GeneratorPradu::OnDisable() {
    ZapiszIleMamTowaru();   // the planet may be left before the next save
    std::erase(MyFunctionSkr->ListaGeneratorwPradu, Ref<GeneratorPradu>(this));
    Actions::BeforeSaveZmienne.Remove(this, &GeneratorPradu::ZapiszIleMamTowaru);
}

void GeneratorPradu::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }

void GeneratorPradu::ZapiszIleMamTowaru() {
    // Before Start has loaded the amount, a save would overwrite the stored one with the default.
    if (loaded && Dane_Miejsca_Manager::instance) Dane_Miejsca_Manager::instance->SaveFloat(Key(), IleMamKrysztalow);
}

void GeneratorPradu::UpdateSkala() {
    const Vector3 scale = PrelSkala->LocalScale();
    // 5 of 20 gives 0.25. The max keeps a capacity of 0 from dividing by zero.
    const float full = std::clamp(IleMamKrysztalow / static_cast<float>(std::max(MaxKrszytalow, 1)), 0.0f, 1.0f);
    PrelSkala->SetLocalScale({scale.x, full, scale.z});
    if (AnimNaPrad) AnimNaPrad->SetBool("PowerOn", CzyMamEnergie());
    for (const Ref<Object>& thing : WylaczJesliNieMamPradu) thing->SetActive(CzyMamEnergie());
}

void GeneratorPradu::PoborJednostkiPradu() {
    if (FreePower || !CzyMamEnergie()) return;
    // One crystal lasts for about 100 units. The last draw may end slightly below zero, which
    // counts as empty and which the gauge clamps.
    IleMamKrysztalow -= CrystalsAUnit;
    if (!CzyMamEnergie()) Naladowany = false;
    UpdateSkala();
}

// --- The captain feeds it. His purse holds coins alone: crystals come from the ship.

static bool HasCrystal() { return ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Gems, 1); }

bool GeneratorPradu::GivesWay() const { return !HasCrystal(); }

void GeneratorPradu::OnFocused(Ref<Object>) {
    // Stopped first, so that two routines never pull crystals side by side.
    PobieranieKrysztalow.Stop();
    const bool full = IleMamKrysztalow >= static_cast<float>(MaxKrszytalow);
    if (WlaczGdyNieMamKrysztalow) WlaczGdyNieMamKrysztalow->SetActive(!HasCrystal() && !CzyMamEnergie());
    if (HasCrystal() && !full) PobieranieKrysztalow = StartRoutine(PobierajKrysztalyOdPlayera());
}

void GeneratorPradu::OnUnfocused() { PobieranieKrysztalow.Stop(); }

Routine GeneratorPradu::PobierajKrysztalyOdPlayera() {
    for (;;) {
        co_await NextFrame();
        co_await Seconds(JakSZybkooPobieramKrszytalu);
        // Asked again after each wait, as the stock may have run out meanwhile. This also guards
        // PobieramKrysztaly, which uses the stock unchecked.
        if (Naladowany || !HasCrystal()) co_return;
        PobieramKrysztaly();
    }
}

void GeneratorPradu::PobieramKrysztaly() {
    IleMamKrysztalow += 1;
    Naladowany = IleMamKrysztalow >= static_cast<float>(MaxKrszytalow);   // now: the till draws on while they fly
    ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Gems, 1);
    ZasobyEmiter::instance->SpamujZasony(MyFunctionSkr->Player->Position(), Zasoby::Gems, MiejsceDoKtoregoLEcaKrysztaly, SposobPrzenoszenia::Niewidoczny, 1, 0.1f, true, {0, 1},
                                         [self = Ref<GeneratorPradu>(this)](int) {
        // The crystal lands later, when the generator may be gone. The amount is already booked,
        // so only gauge and sound are left to do.
        if (!self) return;
        self->UpdateSkala();
        if (self->SoundNaPobranieKryszt) self->SoundNaPobranieKryszt->PlayInPoz(self->object->Position(), 2, 1);
    }, {}, true);
}
