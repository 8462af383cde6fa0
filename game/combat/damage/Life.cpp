/*
 * Keeps the hit points and lends them a bar from the pool "GUI". Changes made by damage, healing
 * and refilling all run through SetLife_, which updates the bar, stores the value and then raises
 * the events.
 */
#include "game/combat/damage/Life.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/ui/RectTransform.h"
#include "game/common/MyFunction.h"

DESCRIBE(Life, ExtraLife, LifeMax, LifeT, PozBar, OfsetBar, HealthBarPref, AddLife, ShowHealthBar)
DESCRIBE(ShowLifeOnEnable, _life, PokazZycie)

void Life::Show(int lost, bool added) {
    HealthBarSkr->ZespamowanyHealthBar()->SetActive(true);
    HealthBarSkr->SetHealth(static_cast<float>(LifeT) / static_cast<float>(Full()), LifeT, lost, added);
}

void Life::SetLife_(int value) {
    int lost = LifeT - value;
    float part = static_cast<float>(value) / static_cast<float>(Full());
    // Only a loss that is survived brings up the bar.
    if (value > 0 && lost > 0 && HealthBarPref && CreateHealthBar() && HealthBarSkr) {
        HealthBarSkr->ZespamowanyHealthBar()->SetActive(true);
        HealthBarSkr->SetHealth(part, value, lost, false);
    }
    // HasBar first: a bar that has gone on to another actor must not be taken from it.
    if (value <= 0 && HasBar()) GiveBackOrDestroy(HealthBarSkr->ZespamowanyHealthBar());
    LifeT = value;
    HelthChange.Raise();
    // With no listener ZabityBool stays off, so one that joins later can still hear of the death.
    if (LifeT > 0 || Zabity.Empty() || ZabityBool) return;
    ZabityBool = true;
    Zabity.Raise();
}

void Life::AddLife(int IleDodac) {
    // Healing stops at full: 4 of 5 plus 3 gives 5.
    SetLife_(Clamp(LifeT + IleDodac, 0, Full()));
    if (HealthBarPref && CreateHealthBar() && HealthBarSkr) Show(0, true);
}

void Life::ShowHealthBar() {
    if (HealthBarPref && CreateHealthBar()) Show(0, true);
}

// The target is compared because a pooled bar may be active but follow somebody else by now.
bool Life::HasBar() const { return HealthBarSkr && HealthBarSkr->ZespamowanyHealthBar()->Active() && HealthBarSkr->Target_() == Followed(); }

bool Life::CreateHealthBar() {
    if (HasBar()) return true;
    Pool* pool = Pools::Find("GUI");
    if (!pool) {
        Log::Message("Brak Pooli GUI", this);
        return false;
    }
    Ref<RectTransform> overWorld = MyFunction::Shared()->UIPool();
    Ref<Object> bar = pool->Take(HealthBarPref, overWorld ? Ref<Object>(overWorld->object) : nullptr);
    HealthBarSkr = bar ? bar->GetBelow<IHealthObserver>(true) : nullptr;
    if (!HealthBarSkr) return false;
    HealthBarSkr->SetTarget(Followed());
    HealthBarSkr->SetOffset(OfsetBar);
    return true;
}

void Life::OnTaken(Pool&) {
    // Cleared first, so that the new life can raise Zabity again.
    ZabityBool = false;
    SetLife_(Full());
}

void ShowLifeOnEnable::PokazZycie() {
    _life->ShowHealthBar();
    Log::Message("Pokazuje zycie", object);
}
