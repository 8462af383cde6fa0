#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class EfektRozw;
class LightSprite;
class ParticleSystem;

// A light that flashes whenever its object is switched on, in the colour of the last light explosion.
class LightExplo : public Component {
public:
    Ref<LightSprite> SfLightSkr;
    float Intens = 0;            // its size now
    float StartTime = 0.1f;      // s to grow
    float ExitTime = 0.5f;       // s to shrink

    void OnCreate();
    void OnEnable();
    void UpdateF();
    void NaKoniec();
    void NaKoniec2();

private:
    float StartIntensity = 0;
};

// Gives its object back to a pool some time after it was switched on.
class UsunPoCzasie : public Component {
public:
    std::string PoolName = "P";
    float TimeToDespawen = 1;    // s
    float RandomTime = 0;        // s, up to so much more
    std::vector<Ref<EfektRozw>> EfektRozwNaKoniec;   // fired just before

    void OnEnable();
    void Usun();

private:
    Routine Poczkeaj();
    float TimeToDespaweTTn = 0;
};

// The particle systems of an effect, so that they take a colour together.
class Partikle : public Component {
public:
    std::vector<Ref<ParticleSystem>> PartikleZesaw;
};
