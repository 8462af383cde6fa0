#pragma once

#include "engine/object/Component.h"

class GDPR_Script;

// What happens when the gameplay scene has loaded, step by step: an unfinished run is offered again, terms and consent
// are asked for, the saved game is compared with its cloud copy, and the captain wakes up aboard.
class StartupFlowManager : public Component {
public:
    static constexpr float CloudLoadTimeoutSeconds = 15;   // real time

    Ref<GDPR_Script> gdprScript;

    void TestujOknoCloudSave();   // for developers: the choice between two saved games, with sample values

    void Start() { StartRoutine(StartGameFlow()); }

private:
    Routine StartGameFlow();
    Routine OfferToResume();
    Routine CheckCloudSave();
    void ResumeRun(int zone, int sector);
};
