#pragma once

#include "engine/object/Component.h"

// Which terms of use the player has accepted on this device.
class LegalConsentService {
public:
    static constexpr int CurrentTermsVersion = 1;
    static constexpr int LegacyUnversionedTermsVersion = 1;   // what an acceptance in an old saved game counts as
    static constexpr const char* AcceptedTermsVersionKey = "Velmor.Legal.TermsAcceptedVersion";
    static constexpr const char* LegacyTermsAcceptedKey = "TermsOfUseAccepted";

    static int AcceptedTermsVersion();   // 0: none
    static bool HasAcceptedCurrentTerms() { return AcceptedTermsVersion() >= CurrentTermsVersion; }
    static void AcceptCurrentTerms();
    static bool MigrateLegacyAcceptanceFromSaveSlots();   // true: the current terms count as accepted
};

// Shows the terms of use and waits until they are accepted. There is no way around them.
class MediationConsentForIOS : public Component {
public:
    static inline Ref<MediationConsentForIOS> instance;

    bool userAcceptedTerms = false;

    Routine ShowTermsOfUsePanel();   // ends once they are accepted
    bool OknoTerms();                // false: another window is open, ask again

    void OnCreate() { instance = this; }
};
