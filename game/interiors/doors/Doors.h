#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Animator;
class AudioEvent_;
class Collider;
class Dorr_AutoOpenTriger;
class PreloaderFromSpriteRender;
class SoundSource;
class SpriteRenderer;
struct Contact;

// A door that its animator opens and closes, with lamps that tell whether it is locked.
class Doors : public Component {
public:
    Ref<Animator> Anim;                       // holds it open while its flag "Open" is set
    std::string AnimOpen = "Open_Dorr";       // its open state
    AuthoredEvent<bool> OnOpen;               // opened or closed
    AuthoredEvent<bool> OnLockChange;         // locked or unlocked
    Ref<AudioEvent_> OpenSound, CloseSound;
    Ref<Object> AutoOpenTriger;               // carries its Dorr_AutoOpenTriger
    std::vector<Ref<SpriteRenderer>> LightsSprite;
    Color UnlockedColor{0, 1, 0, 1}, LockedColor{1, 0, 0, 1};

    void SetOpen();                           // nothing when it is open already
    void SetClose();
    void SetLock();
    void SetUnlock();
    bool Locked() const { return locked; }    // then a hatch opens for nobody
    Ref<Dorr_AutoOpenTriger> Opener() const;  // none: nobody opens it by coming near
    static bool Bars(Vector2 place);          // it lies in a door that he still has to hack

private:
    void Set(bool open);
    void Lock(bool on);
    bool locked = false;
    static inline std::vector<Ref<Doors>> lockedOnes;
};

// On a wall that comes and goes: whoever looks for a way knows.
class ChangesWays : public Component {
public:
    void OnEnable();
    void OnDisable() { OnEnable(); }
};

// The zone before a door: opens it for whoever comes near, or for whoever stays until its lock is hacked.
class Dorr_AutoOpenTriger : public Component {
public:
    static constexpr int Order = 100;         // after the camera has moved
    enum class Rodzaj { AllwaysOpen = 0, AutoOpen = 1, CountToOpen = 2, KeyOpen = 3, WylaczOtwieranie = 4 };

    Ref<Doors> doorsScript;
    LayerMask objectsThatTriggerLayer = LayerMask(0);
    float triggerDistance = 3;                // farther ones no longer count
    std::vector<Ref<Object>> triggeringObjects;
    Rodzaj JakOtwierac = Rodzaj::AutoOpen;
    float UnlockingTime = 10, UnlockingTimeLeft = 10;   // s
    Ref<SoundSource> AudioHackingSound;
    AuthoredEvent<bool> EventHakowanie;       // begun, ended
    Ref<PreloaderFromSpriteRender> Prel;      // the bar shown meanwhile
    bool WylaczMolzliwoscOtwierania = false;  // it never opens again
    float checkInterval = 1;                  // s
    Ref<Object> Player;                       // who hacks

    void SetRodzaj(Rodzaj rodzaj);

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void OnTriggerBegin(const Contact& contact);
    void LateUpdate();
    void PulsujKolider();
    void WlaczKolider();

private:
    Routine CloseWhenAlone();
    Routine Hack();
    bool InRange(const Ref<Object>& one) const;
    void BeginHacking();
    void EndHacking();
    Ref<Collider> _collider;
    RoutineHandle rangeCheck;
    bool hacking = false, hacked = false;
    Vector3 overTheDoor;                      // where the bar belongs
};
