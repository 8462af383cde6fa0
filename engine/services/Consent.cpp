/*
 * Answers all three consent requests alike through Reply, in a later frame, and notes in updated
 * that one went well.
 */
#include "engine/services/Consent.h"

#include "engine/Engine.h"

static const EngineHook clear(Engine::Moment::ClearState, [] { Consent::Clear(); });

void Consent::Reply(Answer answer) {
    if (standIn == StandIn::Silent) return;
    Answers::Later([answer] {
        // Read on delivery, so a switch of standIn after the request still counts. Refuses is no
        // error here; it only keeps CanRequestAds false.
        bool failed = standIn == StandIn::Fails;
        if (!failed) updated = true;
        answer(failed ? std::optional<std::string>("the stand-in was told to fail") : std::nullopt);
    });
}

void Consent::Update(bool, Answer answer) { Reply(std::move(answer)); }
void Consent::ShowFormIfRequired(Answer answer) { Reply(std::move(answer)); }
void Consent::ShowPrivacyOptions(Answer answer) { Reply(std::move(answer)); }

void Consent::Clear() {
    standIn = StandIn::Works;
    privacyOptions = updated = false;
}
