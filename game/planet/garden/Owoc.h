#pragma once

#include <functional>

#include "engine/object/Event.h"
#include "game/items/loot/Collect.h"

class AudioEvent_;

// A plant that wants to know when one of its fruits was picked.
class OwocZebrany {
public:
    virtual ~OwocZebrany() = default;
    virtual void Zebrany() = 0;
};

// A ripe fruit. Whoever picks it gets what it gives by air; it hides until its plant shows it again.
class Owoc : public Component, public ICollect, public IPlayerAutoCollectPolicy {
public:
    Zasoby::ItemType CoDajeT = Zasoby::SpaceOwoc1;
    int IleDaje = 1;
    Ref<Object> Roslina;                            // carries an OwocZebrany; may be none
    Ref<AudioEvent_> ZebranySound;
    bool WymagaRecznegoZebraniaPrzezGracza = false; // the captain doesn't take it in passing
    AuthoredEvent<> OnZebranyT;
    Event<Ref<Owoc>> CollectedRuntime;

    void Collect(Ref<Object> collector) override { Collect(collector, {}); }
    void Collect(const Ref<Object>& collector, const std::function<void(int)>& onComplete);   // called with 1 for each unit that arrives
    void SetRuntimeManualCollectForPlayer(bool value) { manual = value; }   // the same until it hides

    AuthoredEvent<>& OnZebrany() override { return OnZebranyT; }
    ::SposobPrzenoszenia SposobPrzenoszenia() const override { return ::SposobPrzenoszenia::Reka; }
    bool Przyciagalny() const override { return false; }
    Zasoby::ItemType CoDaje() const override { return CoDajeT; }
    bool CzyGraczMozeZbieracAutomatycznie() const override { return !WymagaRecznegoZebraniaPrzezGracza && !manual; }

    void OnDisable() { manual = false; }

private:
    bool manual = false;
};
