#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/common/AudioEvent_.h"
#include "game/items/loot/ZasobyEmiter.h"

class ParticleSystem;
struct ParticleHit;

// One flight of resources. ZasobyEmiter starts it; it comes from the pool "ZasobyLot" and goes back when all have arrived.
class PartLotSpawner : public Component {
public:
    ::SposobPrzenoszenia SposobPrzenoszeniaT = ::SposobPrzenoszenia::Niewidoczny;
    Ref<Object> Target;                             // the receiver
    Zasoby::ItemType Type = Zasoby::Empty;
    Ref<::ForceField> ForceField;
    bool NaPokaz = false;                           // mere show
    bool PokazujIkone = true;                       // particles look like the resource's icon
    bool WlaczaTrialsy = true;                      // they draw trails once they are pulled
    Ref<ParticleSystem> Part;
    LayerMask MaskaKolizjiNaStart = LayerMask(0);   // what they bounce off while they burst out
    LayerMask MaskaKolizjiOnEnd = LayerMask(0);     // and on the last bit of their way
    int Ile = 0;                                    // not yet handed over
    AudioEvent_::AudioEventComposet _AudioOnStart, _AudioOnColision, OnCollect;

    void Spawn(int ile, float Deley1, ZasobyEmiter::Arrived OnComplete, ZasobyEmiter::Observer observeDelivery);
    void PoChwili();                                // now they are drawn to the receiver
    void PoChwili2();
    static const std::vector<Ref<PartLotSpawner>>& All() { return flying; }

    void OnTaken(Pool& pool);
    void OnEnable();
    void Update();
    void OnParticleHit(const ParticleHit& hit);
    void OnDisable();

private:
    void HandOver();                                // one unit
    void Finish();

    static inline std::vector<Ref<PartLotSpawner>> flying;
    ZasobyEmiter::Arrived OnCompleT;
    ZasobyEmiter::Observer observe;
    int spawnVersion = 0;                           // counts up whenever it is used again or switched off
    bool MoznaZbierac = false, collecting = false;
    float TimeAudioColision = 0;                    // game time of the last such sound
};
