#pragma once

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/common/fights/Contracts.h"

class Pool;

// Hit points of any actor, with a health bar that shows when they are lost.
class Life : public Component {
public:
    int ExtraLife = 0;            // on top of LifeMax
    int LifeMax = 1;
    int LifeT = 1;                // current; may go below 0
    Event<> HelthChange;          // on every change
    Event<> Zabity;               // killed; once a life
    Ref<Object> PozBar;           // what the bar follows; none: the actor
    float OfsetBar = 0;
    Ref<Object> HealthBarPref;    // template; without it no bar is shown
    Ref<IHealthObserver> HealthBarSkr;
    bool ZabityBool = false;

    int Life_() const { return LifeT; }
    void SetLife_(int value);     // bar, notices, death
    void AddLife(int IleDodac);   // clamped to 0 .. full
    int Full() const { return LifeMax + ExtraLife; }
    void ShowHealthBar();
    bool CreateHealthBar();       // false: there is no bar to show
    Ref<Object> Followed() const { return PozBar ? PozBar : Ref<Object>(object); }   // by the bar

    void OnEnable() { ZabityBool = false; }
    void OnTaken(Pool& pool);

private:
    bool HasBar() const;          // bars come out of a pool and go on to others
    void Show(int lost, bool added);
};

// Shows the bar of a life when its object is switched on.
class ShowLifeOnEnable : public Component {
public:
    Ref<Life> _life;
    void OnEnable() { CallLater("PokazZycie", 0.2f); }
    void PokazZycie();
};
