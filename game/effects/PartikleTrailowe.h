#pragma once

#include <vector>

#include "engine/object/Component.h"

class ParticleSystem;
class TrailRenderer;

// A pooled trail of particles that follows something for a while, fades and goes back to the pool "Part".
class PartikleTrailowe : public Component {
public:
    Ref<Object> Target;                              // followed
    Ref<ParticleSystem> PartikleStartowy;
    std::vector<Ref<ParticleSystem>> PartikleWhite, PartikleGlow;
    Ref<ParticleSystem> Smoke_Trail;                 // only its emission is switched
    Ref<TrailRenderer> Trail;
    float jakDlugo = 0;                              // s of emission
    float DespawnPoCzasieT = 0;                      // s from the stop to the return
    bool zatrzymanie = false;                        // stopped

    void SpamF(Ref<Object> Target, float jakDlugo, float DespawnPoCzasie);
    void Stop();
    void CleanPartikle();

    void Update();
    void OnDisable();

private:
    Routine Emituj();
    Routine DespawnPoCzasie();
    void Switch(bool emitting);
};
