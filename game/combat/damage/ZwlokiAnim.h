#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/math/Vector.h"
#include "engine/physics/Layers.h"
#include "game/interaction/IInteractable.h"

class Animator;
class AudioEvent_;
class Body;
class Collider;
class MySetColor;
class Skeleton;

// A corpse: it tumbles through the air and comes to lie on the ground. Aboard, the captain can revive a member of the crew
// there.
class ZwlokiAnim : public Component, public IInteractable {
public:
    Ref<AudioEvent_> SoundHitGr;
    Ref<Object> Kont;                                  // turned as the dead one was
    Ref<Body> rb;
    Ref<Animator> Anim;
    std::string AnimToStart = "FlyRot";
    std::vector<std::string> AnimHitGround{"HitGround"};   // one of them, when it lands
    Ref<Skeleton> SkelAnim;
    Ref<MySetColor> MySetKolorSkr;
    LayerMask GroundLayer = LayerMask(0);
    Ref<Collider> MyKol;
    float RayDyst = 2;                                 // how far below it the ground counts, world units
    bool Ground = false;
    float JakDlugoNaZiemi = 0;                         // s without a break

    void ChangeSkin(const std::string& skin);

    // --- Reviving
    void BindCrewRevive(const std::string& name);      // this is where he can be brought back
    bool IsCrewCorpse(const std::string& name) const { return !crewName.empty() && crewName == name; }
    Vector3 InteractionPosition() const;
    bool IsVisibleForRevive(Vector3 playerPosition, LayerMask obstacles);   // near, level with him, and nothing between

    std::optional<ButtonSets> ButtonSetsT() override { return reviveButton; }
    bool CanInteract(float distance) override;
    void OnClick(int index) override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override {}

    void OnEnable();
    void OnDisable();

private:
    bool IsRegistered() const;                         // the ship page knows this very corpse under his name
    std::string crewName;                              // whose corpse it is; empty: nobody's of the crew
    std::optional<ButtonSets> reviveButton;
    Routine Fall();
    void Lift(float height);
    void LieOnTop();
    void KeepOffWalls();
    void Brake();
    float lift = 0, aside = 0;                         // of `Kont`, world units
    bool OverGround() const;
};
