#pragma once

#include "engine/object/Object.h"
#include "game/interface/UITweener.h"

// Parts of a screen slide in and out where they have a tweener, else they are switched on and off.
namespace Panels {

inline void Show(const Ref<Object>& panel) {
    if (!panel) return;
    if (Ref<UITweener> slide = panel->Get<UITweener>()) slide->Show();
    else panel->SetActive(true);
}

inline void Hide(const Ref<Object>& panel) {
    if (!panel) return;
    Ref<UITweener> slide = panel->Get<UITweener>();
    if (slide && panel->Active()) return slide->Disable(nullptr);
    if (slide) slide->StartAnimation = false;   // nobody sees it go
    panel->SetActive(false);
}

template <class T>
void Show(const Ref<T>& part) {
    if (part) Show(Ref<Object>(part->object));
}
template <class T>
void Hide(const Ref<T>& part) {
    if (part) Hide(Ref<Object>(part->object));
}

}
