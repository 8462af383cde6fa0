/*
 * Keeps the accepted terms version in the device's preferences and holds the startup flow until it
 * is high enough. ShowTermsOfUsePanel first carries over an acceptance from old save slots, then
 * shows the window until its button sets userAcceptedTerms, and only then stores the version.
 */
#include "game/flow/startup/TermsOfUse.h"

#include "engine/data/Preferences.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/save/SaveSlotService.h"

DESCRIBE(MediationConsentForIOS)

int LegalConsentService::AcceptedTermsVersion() { return Preferences::GetInt(AcceptedTermsVersionKey); }

static void Accept(int version) {
    Preferences::SetInt(LegalConsentService::AcceptedTermsVersionKey, version);
    Preferences::Flush();
}

void LegalConsentService::AcceptCurrentTerms() { Accept(CurrentTermsVersion); }

bool LegalConsentService::MigrateLegacyAcceptanceFromSaveSlots() {
    // Ends as soon as the key exists, whether it was there before or Accept has just written it.
    // If only slot 1 holds an acceptance, slot 0 passes, slot 1 writes version 1 and the loop
    // stops.
    for (int slot = 0; !Preferences::Has(AcceptedTermsVersionKey); ++slot) {
        if (slot == SaveSlotService::SlotCount) return false;
        bool accepted = false;
        if (SaveSlotService::TryGetSlotBool(slot, LegacyTermsAcceptedKey, accepted) && accepted) Accept(LegacyUnversionedTermsVersion);
    }
    // Not simply true: should CurrentTermsVersion rise to 2, a carried-over 1 would no longer do.
    return HasAcceptedCurrentTerms();
}

Routine MediationConsentForIOS::ShowTermsOfUsePanel() {
    LegalConsentService::MigrateLegacyAcceptanceFromSaveSlots();
    Log::Message("ShowTermsOfUsePanel accepted version: " + std::to_string(LegalConsentService::AcceptedTermsVersion()) +
                 ", required version: " + std::to_string(LegalConsentService::CurrentTermsVersion));
    if (LegalConsentService::HasAcceptedCurrentTerms()) {
        userAcceptedTerms = true;
        co_return;
    }
    // Escape closes the window without an answer, and another one may stand in its way: then it is shown again.
    for (double next = 0; !userAcceptedTerms; co_await NextFrame()) {
        // `continue` still waits for the next frame, so the loop never spins. `next` begins at 0,
        // which lets the first window open at once.
        if (Time::RealNow() < next || GameMenager::instance->WindowTwoBtn_UI->CzyTakaScenaJestJuzWczytana()) continue;
        OknoTerms();
        // Leaves the window half a second to load before another try.
        next = Time::RealNow() + 0.5;
    }
    LegalConsentService::AcceptCurrentTerms();
}

bool MediationConsentForIOS::OknoTerms() {
    auto link = [](const std::string& id, const std::string& term) { return "<link=" + id + "><u>" + Language::Text(term) + "</u></link>"; };
    std::string text = Language::Text("TermsOfUseText") + "\n\n<size=70%>" + link("terms", "TERMS OF USE") + " | " + link("privacy", "PRIVACY POLICY");
    return GameMenager::instance->WindowOneButtonOneText(Language::Text("TERMS OF USE"), text, Language::Text("Accept"),
                                                         [this] { userAcceptedTerms = true; });
}
