#pragma once

#include "engine/object/Component.h"
#include "game/ui/Standstill.h"

class InGameUILoader;

// The pause screen: while it is open, the run stands nearly still and the captain can't be hurt.
class Pause_UI : public Component {
public:
    static inline Ref<Pause_UI> instance;

    Ref<InGameUILoader> MojaScenaLoader;

    void BtnExit();     // back into the run
    void BtnGoHome();   // ends it
    void BtnSettings();

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy() { standstill.End(); }

private:
    Standstill standstill;
};
