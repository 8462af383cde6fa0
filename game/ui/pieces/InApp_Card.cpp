/*
 * Sells one offer of the store, for gems or for an ad. OnClick checks the price or the ad limit,
 * and the reward then goes through DajNagrode to Give, which adds it to the ship's store, saves
 * and raises the event that refreshes prices. The count of ads and the time of the last one lie in
 * the saved game, under keys shared by all cards, so the limit holds for them together.
 */
#include "game/ui/pieces/InApp_Card.h"

#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/ObslugaReklam.h"
#include "game/interface/Themes.h"
#include "game/save/DataCr.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ui/windows/NeedMoney_UI.h"

DESCRIBE_ENUM(InApp_Card::RodzajKarty, CoinsZaGems, CoinsZaReklame, GemsZaReklame)
DESCRIBE(InApp_Card, IleDostajeKasy, TextIleosc, Btn, GrafikaKont, NaDostanieNagrody, JakiRodzaj, OnClick)

void InApp_Card::Start() {
    TextIleosc->SetText(std::to_string(IleDostajeKasy));
    Btn->object->SetActive(JakiRodzaj != RodzajKarty::CoinsZaGems);   // the whole card is pressed then
    if (JakiRodzaj == RodzajKarty::CoinsZaGems) return;
    Btn->_button->clicked.Add(this, &InApp_Card::OnClick);
    Btn->buttonTextDown->SetText("<sprite name=\"Ad\"> ");
    if (DataCr::instance) CzyMoznaKliknacReklame();
}

bool InApp_Card::CzyMoznaKliknacReklame() {
    DataCr& data = *DataCr::instance;
    const DateTime now = DataCr::UtcNow(), last = data.LoadDataTime(KLUCZ_CZASU);
    // The hour runs from the last ad, since each one renews the time: after ads at 10:00, 10:40
    // and 11:20 the next is possible at 12:20. A saved time at least an hour ahead also starts a
    // new count.
    if (now - last >= TimeSpan::FromHours(1) || last - now >= TimeSpan::FromHours(1)) {   // or the clock was ahead then
        data.SaveInt(KLUCZ_KLIKNIĘĆ, 0);
        data.SaveDateTime(KLUCZ_CZASU, now);
        Btn->ChangeStyle(Style::Secondary);
        Btn->_button->SetInteractable(true);
        return true;
    }
    if (data.LoadInt(KLUCZ_KLIKNIĘĆ) < LIMIT_REKLAM_NA_GODZINE) return true;
    Btn->ChangeStyle(Style::Disable);
    Btn->_button->SetInteractable(false);
    return false;
}

void InApp_Card::ZwiekszLicznikReklam() {
    DataCr& data = *DataCr::instance;
    data.SaveInt(KLUCZ_KLIKNIĘĆ, data.LoadInt(KLUCZ_KLIKNIĘĆ) + 1);
    data.SaveDateTime(KLUCZ_CZASU, DataCr::UtcNow());
}

void InApp_Card::OnClick() {
    if (JakiRodzaj == RodzajKarty::CoinsZaGems) {
        if (ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Gems, PriceInGems)) {
            // The gems are taken before the reward, whose saving then covers both.
            ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Gems, PriceInGems);
            return DajNagrode();
        }
        ZasobyNaStatku::PlayRefused();
        GameMenager& flow = *GameMenager::instance;
        // A shortage window that is still open is closed, and its flag cleared, before the one for
        // gems is asked for.
        if (flow.OtwieramOknoBrakujeKasu && NeedMoney_UI::instance) NeedMoney_UI::instance->BtnExit();
        flow.OtwieramOknoBrakujeKasu = false;
        return flow.BrakujeKasu(Zasoby::Gems, PriceInGems);
    }
    if (!CzyMoznaKliknacReklame()) {
        Log::Message("Limit reklam osiągnięty!");
        return ZasobyNaStatku::PlayRefused();
    }
    // Kind and amount are copied, because the card may be gone when the ad ends; Give can then
    // still pay out without it.
    auto reward = [self = Ref<InApp_Card>(this), kind = JakiRodzaj, amount = IleDostajeKasy] {
        if (!ZasobyNaStatku::instance) return;   // he left the game
        ZwiekszLicznikReklam();   // first: the reward saves the game
        if (self) self->DajNagrode();
        else Give(kind, amount);   // he closed the store meanwhile
    };
    // In debug mode the reward comes at once, without an ad, but still counts towards the limit.
    if (MyFunction::Shared()->DebugMode) reward();
    else if (ObslugaReklam::instance) ObslugaReklam::instance->PokazReklameZNagroda(reward, ZasobyNaStatku::PlayRefused);
}

void InApp_Card::DajNagrode() {
    std::string amount = IleDostajeKasy == 0 ? "" : std::to_string(IleDostajeKasy);
    Log::Message("DajNagrode " + amount);
    if (GrafikaKont) GameMenager::instance->RewardPage(GrafikaKont->object, amount);
    else Log::Error("GrafikaKont == null");
    NaDostanieNagrody();
    if (JakiRodzaj != RodzajKarty::CoinsZaGems) object->SetActive(false);   // until the store opens again
    Give(JakiRodzaj, IleDostajeKasy);
}

void InApp_Card::Give(RodzajKarty kind, int amount) {
    // Saving follows the adding so that it is included, and the event comes last so that its
    // listeners see the new amount.
    ZasobyNaStatku::instance->DodajZasobDoSkrzyni(kind == RodzajKarty::GemsZaReklame ? Zasoby::Gems : Zasoby::Coins, amount);
    DataCr::instance->SaveZmienne(true);
    Actions::SprawdzNaCoMnieStac.Raise();
}
