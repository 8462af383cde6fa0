#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/controls/IStopSterowanie.h"

class Animator;
class AudioEvent_;
class FeedbackPlayer;
class MyFunction;
struct RayHit;

// Holds the camera where it was while the captain steps out, then lets it go softly. It lies on the camera's object.
class ExitCameraHandoff : public Component, public CameraOverrider {
public:
    static constexpr float BlendDuration = 0.45f;   // s
    Vector2 startPosition;
    float startSize = 0, elapsed = 0;
    bool released = false;

    static Ref<ExitCameraHandoff> Begin(CameraRig& rig);
    int OverrideOrder() const override { return 2147483647; }
    Vector2 OverridePosition(Vector2 wanted, float seconds) override;
    float OverrideHalfHeight(float wanted, float seconds) override;

private:
    float Blend() const;
};

// The lander: takes the captain aboard and lets him out, its legs follow the ground below.
class Statek : public Component, public IStopSterowanie {
public:
    Ref<MyFunction> MyFunctionSkr;
    LayerMask MaskaGround = LayerMask(0);            // for legs, and what hides the captain
    Ref<Animator> AnimStatku;                        // "Open": canopy, "Fly": legs in
    std::vector<Ref<Object>> GrLegs;
    Ref<Object> NigiFalowEfekt;                      // on while the legs are out
    Ref<Object> SkeletonWSrodku;                     // the captain as seen through the window
    Ref<Object> BtnEnter, BtnExit, KontEnterDoStatku;   // buttons in the world; what holds the first one
    Ref<Object> WlaczGdyNieWSwoimStatku;             // on away from the ship
    Ref<Object> Hovers;                              // on while it stands about with no ground under its legs
    Ref<FeedbackPlayer> PrzyjecieEfekt;              // somebody boards or leaves
    Ref<AudioEvent_> StartEngin, DziekOdlatywanie, DzwiekPrzylatywanie, DzwiekNaRozlozeniNog, DzwiekNaZlozeniNog, DzwiekNaOtwarcieOkna,
        DzwiekNaZamkniecieOkna;
    AuthoredEvent<> OtwieramSzybe, OnWysunNogi, OnSchowajNogi, OnExit, OnEnter;

    Ref<Object> PlayerTransform;                     // who is or was aboard
    static bool HoldsCaptain();   // the lander of this place, if there is one
    bool SitsInside() const { return PlayerIsOnShip && !WyjsciKlkniete; }   // and isn't climbing out
    bool SteersUp() const;        // by stick or finger
    bool SteersAway() const;      // aside or down
    void LockIn();                // it leaves: nobody gets out any more
    bool PlayerIsOnShip = false, StopSterowanie = false;
    bool AutoWsiadanie = false;                      // takes him in when he is near
    bool WhenLevelIsFinishedCzekajNaPlayera = false; // and flies off with him
    bool NiePokazujBtnWysiadaniaiWsiadania = false;
    bool NieDodawajDoKamery = false;
    bool AnimujNogiGdyZblizamSieDoZiemi = true;      // legs follow the ground
    bool MozeAutoWchodzic = false;                   // touching it boards him; not yet who has just stepped out
    bool HasDoneEnough = false;                      // what he came for
    bool Wsiadam = false, WyjsciKlkniete = false;    // he is on the way in, or out
    bool ByloZblizenieDoLotniska = false;            // he was let out on this approach
    float PoJakimCzasiWysuwajNogi = 0.2f, PoJakimCzasiWysiadaj = 0.5f;   // s over ground
    double TimeGdyNieByloZiemi = 0, TimeGdyBylaZIemia = 0;

    void PressDoor();                                // the button over its roof, out or in
    void OnOnEnterClicked();
    void OnOnExitClicked();
    void Wysiadaj() { OnOnExitClicked(); }
    void WsiadlDoStatku(bool SendMassegWsiadlDoStatku);
    void WysunNogi();
    void SchowajNogi();
    void SchowajNogiImidiatly();
    void WylaczNogiPoSekundzie() { CallLater("SchowajNogiImidiatly", 1); }
    void AnimujOdlatywanie();
    void OtwieranieSzyby();
    void SetStatekOtwartyNaStart();                  // parked, the captain is about
    void SetMozeWchodzic();
    void ShowWayIn(bool on);
    bool TakesHimIn() const { return MozeAutoWchodzic && !Wsiadam; }   // if he touches it
    void SetPlayerIsOut();
    void SetPlayerOutsideAndOpenTheStatek(Vector3 PlayerPoz);
    void CancelBoardingForHangarReturn();            // he isn't aboard, nor on the way
    void OdradzajZeZwlok();                          // who died on a trip gets up from his corpse, aboard
    void OdradzajNaStatku(Vector3 Poz);              // who died aboard is there again, in full life
    void WlaczBtnEnter() { KontEnterDoStatku->SetActive(true); }
    void WylaczBtnEnter() { KontEnterDoStatku->SetActive(false); }
    void iSterowanie(bool Stop) override { StopSterowanie = Stop; }

    void OnEnable();
    void OnDisable();
    void Sprawdzaj();
    void StepOut();

private:
    void WatchBelow();
    RayHit GroundBelow() const;
    bool FliesOn() const;         // low over the ground, to another place
    bool Lands(const RayHit& ground);
    Vector2 Steered() const;      // where to, from its middle
    void StayInside();            // he steers up while it opens
    bool hasBeenOut = false;      // he has arrived
    float passedAt = -Infinity, holdsDownSince = 0;   // game time; its door, and on the ground
    bool opensByItself = false;   // it has landed; nobody asked for it
    bool nadLotniskiem = false;   // over a landing pad, where it unloads
    void WatchCaptain();
    void GoToTheShip();
    void ArmBoarding();
    void TakeCorpseAlong() { StartRoutine(NaOdlatywaniePetla()); }
    Routine NaOdlatywaniePetla();
    void AfterLeaving();
    void OnlyTarget(const Ref<Object>& target, float blendTime);
    void ShowButton(const Ref<Object>& button, bool on);
    void CloseCanopy();
    void Sound(const Ref<AudioEvent_>& sound, int pool = 2);
    void EndHandoff();
    void BoardInTheHangar();
    void BringOutCorpse();
    void Revive();
    Ref<Object> ZespamowaneZwloki;                   // of the captain, until he gets up
    Ref<ExitCameraHandoff> exitCameraHandoff;
    Tween AnimMovePlayer;
};
