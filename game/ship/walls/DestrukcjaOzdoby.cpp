/*
 * Keeps itself in MyFunction's ListaOzdobDoZniszczenia while enabled; Rozwal sets off the effect
 * first and then destroys the whole object.
 */
#include "game/ship/walls/DestrukcjaOzdoby.h"

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(DestrukcjaOzdoby, MyFunctionSkr, EfektRozw, Rozwal)

void DestrukcjaOzdoby::OnEnable() { MyFunctionSkr->ListaOzdobDoZniszczenia.emplace_back(this); }
void DestrukcjaOzdoby::OnDisable() { std::erase(MyFunctionSkr->ListaOzdobDoZniszczenia, Ref<DestrukcjaOzdoby>(this)); }

void DestrukcjaOzdoby::Rozwal() {
    EfektRozw->Rozwal();
    Destroy(object);
}
