/*
 * Keeps the hose ends of a tool on its target: starting stores the target and shows the hoses,
 * each update moves the ends there, and stopping hides them.
 */
#include "game/captain/carrying/Odkurzacz.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"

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
    Update();   // its ends are there at once
    for (const Ref<Object>& hose : LinaRenders) hose->SetActive(on);
}

void Odkurzacz::Update() {
    if (!Pracuj || !Target) return;
    // Every end gets the same angle, measured in the plane from this object to the target.
    const Vector2 way = (Target->Position() - object->Position()).XY();
    for (const Ref<Object>& end : Tartgets) {
        end->SetPosition(Target->Position());
        end->SetAngle(AngleOf(way));
    }
}
