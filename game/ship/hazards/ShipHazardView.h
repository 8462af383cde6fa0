#pragma once

#include <utility>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/interaction/IInteractable.h"

class AudioEvent_;
class CeilingCableRopes;
class EfektRozw;
class Life;
class LightSprite;
class OnEnableAddToObiektyInteractable;
class ParticleSystem;
class PlayerStateMenager;
class RoomHazards;
class ShipExtinguisherSpray;
class SoundSource;
class SpriteRenderer;
struct Contact;

// A burning cell or a torn cable as it is seen, and what the captain does about it: close by he takes up his tool by himself.
class ShipHazardView : public Component, public IInteractable {
public:
    Ref<ParticleSystem> Flames, Smoke, Sparks, WeldingParticles;
    Ref<ParticleSystem> Clouds;                        // dark smoke that gathers below the ceiling
    Ref<LightSprite> Glow;
    Ref<SpriteRenderer> Shine;                         // on the wall behind a fire that stands on the floor
    Ref<SpriteRenderer> Indicator;                     // drains while it is put right; of a fire only then to be seen
    Ref<Object> RepairProgressScale;                   // a bar that shrinks meanwhile
    Ref<AudioEvent_> SparkSound;
    Ref<SoundSource> WeldingSound;
    Ref<SoundSource> AmbientSound;                     // a cable's buzz; rests while it can do no harm
    Ref<EfektRozw> SpawnEffect, RepairEffect;          // a cable tears, and is whole again
    Ref<EfektRozw> CableContactEffect;                 // somebody brushes its cables

    void Initialize(Ref<RoomHazards> room, int itsCell, bool isFire);
    bool IsFire() const { return fire; }
    bool IsSimulating() const;                         // it can do harm just now
    void PlaySpawnEffect();
    void PlayCableContactEffect(Vector3 place);
    bool IsExtinguishing() const;                      // foam flies at it
    Vector3 ToolAimPosition() const;                   // where his tool points: along the foam, or at this
    bool CanInteractFrom(Vector3 position) const;

    std::optional<ButtonSets> ButtonSetsT() override { return {}; }
    bool CanInteract(float Dyst) override;             // the captain, from where he is
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override; // he begins
    void OnUnfocused() override;                       // he stops

    void StandIn(const Bounds& room);                  // a fire: tall on the floor, small on the walls and below the ceiling
    void SetFireStrength(float strength);              // 0 to 1
    void ShareGlow(int neighbours);                    // so many burn around it: together they light the room warmly, not white
    void HitByFoam(float amount);
    void Extinguished();
    void Repaired();

    void StopSmoke();
    void Update();
    void OnTriggerBegin(const Contact& contact) { ApplyFireContact(contact); }
    void OnTriggerStay(const Contact& contact) { ApplyFireContact(contact); }
    void OnEnable();
    void OnDisable();

private:
    void LeaveEvent();                                 // it is no trouble any more
    void ShowProgress();
    void Weld(bool on);                                // sparks and their hiss
    bool OwnsTool() const;
    float InteractionRange() const;                    // world units
    void ContinueExtinguishing();
    void ApplyFireContact(const Contact& contact);
    void Finish(float secondsLeft);

    static inline std::vector<std::pair<Ref<Life>, float>> nextBurn;   // game time from which fire hurts somebody again
    Ref<RoomHazards> owner;
    int cell = 0;
    bool fire = false, finished = false;
    static constexpr float Foot = 0.44f;               // of a flame's size lies between its foot and its middle
    float tall = 0, foot = 0;                           // its size while it burns freely; world y
    float nextSpark = 0;                                // s
    float lastFoamHitTime = -1000;                      // game time
    float initialGlow = 0, initialShine = 0, initialBar = 1;
    Ref<OnEnableAddToObiektyInteractable> interaction;  // draws the captain to a cable
    Ref<PlayerStateMenager> player;                     // who works on it
    Ref<ShipExtinguisherSpray> spray;
    Ref<CeilingCableRopes> ropes;
};
