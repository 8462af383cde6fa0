/*
 * Opens and closes the shop by its power and serves those who queue. OnCreate makes the first till
 * the only one and resets the shared assortment; Start then has the shelves register and begins to
 * draw power. That routine runs on by itself, while a second one, started by focus and stopped
 * when it ends, passes customers to Obsluzony. Other parts learn of the state through
 * CzySklepJestCzynny.
 */
#include "game/planet/shop/KasaSklepu.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/hints/Hints.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/planet/shop/GeneratorPradu.h"
#include "game/planet/shop/ShopParts.h"

DESCRIBE(KasaSklepu, asortymentSklepu, SpamKlienciPoz, WejscieDoSklepu, KasaPozycja, MonetyLecaDoTegoObiektu, EfeknNaNaliczenie, myFunction, PowerOn, PowerOff, AlarmNoPower)

static constexpr float Step = 0.3f;   // s from one unit of power to the next, and from customer to customer

void KasaSklepu::OnCreate() {
    // A second till goes before it can reset the shelves and queue of the first.
    if (instance) return Destroy(Ref<Object>(object));
    instance = this;
    AsortymentSklepu& shop = *asortymentSklepu;
    shop.Initialize();
    shop.SpamPozKlienci = SpamKlienciPoz;
    shop.Wejscie = WejscieDoSklepu;
    shop.Kasa = KasaPozycja;
    shop.MonetyLecaDoTegoObiektu = MonetyLecaDoTegoObiektu;
}

void KasaSklepu::Start() {
    if (instance != Ref<KasaSklepu>(this)) return;
    // Shelves that started before the till existed found nobody to register with. For the others
    // it does no harm, as AddPulkeSklepowoa replaces the entry.
    for (const Ref<PulkaSklepowa>& shelf : FindAll<PulkaSklepowa>()) shelf->Register();   // built before it
    SetSklepCzynny(false);
    StartRoutine(PobierajPradCoChwile());
}

void KasaSklepu::OnDisable() {
    if (instance == Ref<KasaSklepu>(this)) OnUnfocused();
}

// --- Power

void KasaSklepu::SetSklepCzynny(bool open) {
    // Set before the event, so that listeners who ask SklepCzynny() get the new state.
    SkelCzynnyT = open;
    if (open && PowerOn) PowerOn->PlayInPoz(object->Position(), 3, 1);
    Actions::CzySklepJestCzynny.Raise(open);
}

// Only asks and draws nothing, unlike CzyJestPradJesliTakWezGo.
bool KasaSklepu::CzyJestPrad() const {
    for (const Ref<GeneratorPradu>& generator : myFunction->ListaGeneratorwPradu) {
        if (generator && generator->CzyMamEnergie()) return true;
    }
    return false;
}

bool KasaSklepu::CzyJestPradJesliTakWezGo() {
    for (const Ref<GeneratorPradu>& generator : myFunction->ListaGeneratorwPradu) {
        if (!generator || !generator->CzyMamEnergie()) continue;
        // One unit from one generator: with 0 and 5 crystals in the list, the second drops to 4.99
        // and the first is passed over.
        generator->PoborJednostkiPradu();
        return true;
    }
    return false;
}

void KasaSklepu::NoPower() {
    Log::Message("CzyJestPrad == false");
    if (AlarmNoPower) AlarmNoPower->Play(4, 1);
    Actions::ShowNoPower.Raise();
}

Routine KasaSklepu::PobierajPradCoChwile() {
    co_await Seconds(Step);
    // Asked after a pause, as a generator whose Start has not yet loaded its crystals would look
    // empty and set off the alarm.
    if (!CzyJestPrad()) NoPower();
    for (;;) {
        co_await Seconds(Step);
        const bool power = CzyJestPradJesliTakWezGo();
        // Power is drawn at each step, but only a change is announced.
        if (power == SkelCzynnyT) continue;
        SetSklepCzynny(power);
        if (power) continue;
        Log::Message("NieMamEnergii");
        if (PowerOff) PowerOff->PlayInPoz(object->Position(), 3, 1);
    }
}

// --- The captain at the till

void KasaSklepu::OnFocused(Ref<Object> ObiektPlayer) {
    constexpr float WidensBy = 7;   // world units of half height
    if (!CzyJestPrad()) NoPower();
    // Anyone in focus gets the queue served; camera and PlayerObslugujeKase are for the player
    // alone.
    if (ObiektPlayer == myFunction->Player) {
        PlayerObslugujeKase = true;
        myFunction->ZoomToTarget(KasaPozycja, WidensBy, 1);
    }
    SprawdzajKlienta.Stop();
    SprawdzajKlienta = StartRoutine(ObslugujKolejke());
}

Routine KasaSklepu::ObslugujKolejke() {
    constexpr float Reach = 4.5f;   // world units
    for (;;) {
        co_await Seconds(Step);
        const auto& queue = asortymentSklepu->KlienciWKolejce;
        // A front customer who is out of reach holds up the line. An empty reference is let
        // through, because Obsluzony sweeps such entries out; waiting for it would block the queue
        // for good.
        if (queue.empty() || (queue.front() && Distance(queue.front()->Position().XY(), KasaPozycja->Position().XY()) >= Reach)) continue;
        if (EfeknNaNaliczenie && queue.front()) EfeknNaNaliczenie->RozwalTo(object->Position());
        asortymentSklepu->Obsluzony();
    }
}

void KasaSklepu::OnUnfocused() {
    // The exchange clears the flag as it reads it, so the camera is sent back once, even if
    // OnDisable calls this again.
    if (std::exchange(PlayerObslugujeKase, false) && Camera::Main()) myFunction->KameraBackToPlayer(1);   // none: the whole place goes
    // When the till itself is being switched off, the camera is all there is to give back.
    if (!object->Active()) return;
    SprawdzajKlienta.Stop();
    SetSklepCzynny(false);   // with power it is open again in a moment
    CallCaptain();
}

void KasaSklepu::CallCaptain() {
    // The condition is kept and asked later, so it holds its own reference and checks that the
    // till still exists.
    const auto waits = [till = Ref<KasaSklepu>(this)] { return till && !till->PlayerObslugujeKase && !till->asortymentSklepu->KlienciWKolejce.empty(); };
    Hints::Lead("CustomerPays", {MonetyLecaDoTegoObiektu}, waits);
}

void KasaSklepu::UsunTenObiektGdyWPrieview() {
    Log::Message("UsunTenObiektGdyWPrieview");
    Destroy(Ref<Object>(object));
}
