#include "game/captain/carrying/Odkurzacz.h"

#include "engine/object/Describe.h"

DESCRIBE(Odkurzacz, LinaRenders, Tartgets)

void Odkurzacz::StartOdkurzanie(Ref<Object> targ) {
    Target = targ;
    Show(true);
}

void Odkurzacz::StopOdkurzanie() {
    Target = nullptr;
    Show(false);
}

void Odkurzacz::Show(bool on) {
    Pracuj = on;
    for (const Ref<Object>& hose : LinaRenders) hose->SetActive(on);
}

void Odkurzacz::Update() {
    if (!Pracuj || !Target) return;
    for (const Ref<Object>& end : Tartgets) end->SetPosition(Target->Position());
}
