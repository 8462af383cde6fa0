#pragma once

#include "engine/object/Object.h"
#include "game/common/MyFunction.h"

// The captain's component of this kind, such as OfCaptain<Life>(). None while he isn't here.
template <class T>
Ref<T> OfCaptain() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return captain ? captain->Get<T>() : nullptr;
}
