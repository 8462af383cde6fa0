#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Body;
class EfektRozw;
class ParticleSystem;
class UfoControll;
struct Gesture;
struct RayHit;

// The hero falls when there is ground below him within reach, and hovers on his jets when he is higher up.
class CzyWylaczycGrawitacje : public Component {
public:
    LayerMask WarstawZiemi;                    // ground
    float RaycastDistance = 20;                // how far below it counts
    Ref<Body> Rig;
    Ref<EfektRozw> EfektNaWlaczenie;           // the jets start
    std::vector<Ref<ParticleSystem>> PartToPlay;   // and burn while he hovers
    Ref<EfektRozw> EfektNaZiemi;               // dust that they blow off the ground
    float CzestotliwoscEfektu = 0.1f;          // s between two puffs
    float IleNadZiemiaWlaczajSilnikiNaTouch = 3;   // while he is steered he blows dust from this height on
    float TimeToReesetVel = 1;                 // s in which he comes to rest when he begins to hover

    bool WylazcamGrawitacje = false;           // he hovers
    bool StopStpawdzanie = false;              // others decide

    // true: he hovers until it is called with false, whatever is below.
    void WylaczGrawitacje(bool Wlacz);

    void OnCreate();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void WylaczamGrawitacje();
    void SetJets(bool on);
    void GroundPuff(const RayHit& ground);
    void OnTouchStarted(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);

    Ref<UfoControll> hero;
    float GrawitacjaNaSTracie = 1;             // the body's own
    float TimeToReesetVelLeft = 0, CzestotliwoscEfektuLeft = 0;
    bool CzyIsTouching = false;
};
