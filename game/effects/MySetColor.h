#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/math/Color.h"
#include "engine/object/Component.h"
#include "engine/render/Material.h"

class MyFunction;
class Renderer;
class Skeleton;
class SpriteRenderer;

// Something that an effect may hand a colour to.
class ISetKolor {
public:
    virtual ~ISetKolor() = default;
    virtual void SetKolor(Color color) = 0;
};

// Sprites that take one colour together.
class KolorujSprajty : public Component, public ISetKolor {
public:
    std::vector<Ref<SpriteRenderer>> Sprites;
    void SetKolor(Color color) override;
};

// Flashes, tints and greys out the sprites and skeletons of one object. Materials stay shared: all of it happens in the
// renderers' own shader values.
//
// There are two kinds of flash. The usual one puts everything on a material of its own for its time. The shared one leaves
// sprites on their material and in their colour; its owner advances it.
class MySetColor : public Component {
public:
    Ref<MyFunction> MyFuctionSkr;                  // has the materials
    Color MyColor;                                 // taken when switched on, if KolorujNaOnEnable says so
    Color KolorExtra;
    bool KolorujNaOnEnable = false;
    std::vector<Ref<SpriteRenderer>> SpirtisMatSkeletonUnlit;   // always on that material
    std::vector<Ref<SpriteRenderer>> SpirtisSFShadowTlo;        // background shadows, on it from the start
    std::vector<Ref<SpriteRenderer>> SpirtisSFShadow;           // shadows; also those of the shared flash
    std::vector<Ref<SpriteRenderer>> Spirtis;                   // plain ones
    std::vector<Ref<Skeleton>> SkelAnimator, SkelAnim;          // moved by an animator, by their own clip

    Color ColorToAnim{0, 0, 0, 0};                 // the overlay now
    Color ColorToAnim2{0, 0, 0, 0};                // where the last flash went
    Color ColorClear{0, 0, 0, 0};                  // the overlay at rest
    Color NewKolT;                                 // the last plain tint
    float Saturation = 1, Brightness = 1;
    bool BlokujZmianeMaterialu = false;            // a flash ends without putting materials back
    bool Inicjalized = false;
    bool SharedSpriteFlash = false;

    void Inicjalizacja();

    // --- Flashes; times in seconds
    void ChangeKolorOverlayTween(Color Kolor, float Time, float DeleyPowrot, float TimePowrot);   // up, hold, back
    void ChangeKolorOverlayTween_Zopoznieniem(float deley, Color Kolor, float Time, float DeleyPowrot, float TimePowrot);
    void ChangeKolorOverlayTweenOneWay(Color Kolor, float Time);
    void Odhibernowanie();                         // the overlay fades out

    // --- Tints
    void ChangeKolorTint(Color Kolor);
    void ChangeKolorTinTF();                       // with the overlay's colour, a frame later
    void SetOverlayColorTo();
    void SetOverlayColorToKolorExtra();
    void SetLockColor();                           // grey and dark, and back
    void SetUnlockColor();
    void OdlbokujPoCzasie(float Time);

    // --- The shared flash
    bool SharedFlashActive() const { return sharedActive; }
    float SharedFlashWeight() const { return sharedWeight; }
    void InitializeSharedSpriteFlash();
    void TickSharedSpriteFlash(float deltaTime);
    void ClearSharedSpriteFlash();
    void RestoreSharedSpriteBlocks();

    void MyUpdate();                               // shows overlay, saturation and brightness as they are now
    void NaKoniec();                               // the end of a flash

    void Start();
    void OnEnable();
    void OnDisable();
    void OnTaken(Pool&);

private:
    using Group = std::vector<Ref<Renderer>>;
    void Prepare(bool withOwnClips);
    void WriteLook(ShaderValues& block) const;
    void StartLook(float time);
    Routine FlashLater(float delay, Color color, float time, float hold, float back);
    Routine TintNextFrame(bool withOverlay);
    Routine UnlockLater(float time);
    void ResetShared();

    ShaderValues SpriteBlockOrginal, SpriteBlockTemp, SkelBlockOrginal, SkelBlockTemp;
    Group MeshRSKel, MeshSkelAnim;                 // the skeletons' renderers
    Tween TweenColorToAnim, back;                  // the flash, and its end

    struct Shared {
        Ref<SpriteRenderer> sprite;
        ShaderValues original, working;
        Color color;
        float lit = 1;
    };
    std::vector<Shared> shared;
    float sharedElapsed = 0, sharedAttack = 0, sharedHold = 0, sharedRelease = 0, sharedWeight = 0;
    Color sharedPulseColor{0, 0, 0, 0};
    bool sharedActive = false;
};
