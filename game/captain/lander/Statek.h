#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "engine/time/Time.h"
#include "game/controls/IStopSterowanie.h"
#include "game/interaction/IInteractable.h"

class Animator;
class AudioEvent_;
class FeedbackPlayer;
class MyFunction;
struct Contact;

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
    void LockIn();                // it leaves: nobody gets out any more
    bool PlayerIsOnShip = false, StopSterowanie = false;
    bool AutoWsiadanie = false;                      // takes him in when he is near
    bool WhenLevelIsFinishedCzekajNaPlayera = false; // and flies off with him
    bool NiePokazujBtnWysiadaniaiWsiadania = false;
    bool NieDodawajDoKamery = false;
    bool AnimujNogiGdyZblizamSieDoZiemi = true;      // legs follow the ground
    bool MozeAutoWchodzic = false;                   // touching it boards him; not yet who has just stepped out
    bool HasDoneEnough = false;                      // what he came for: nobody new attacks him here
    bool Wsiadam = false, WyjsciKlkniete = false;    // he is on the way in, or out
    bool ByloZblizenieDoLotniska = false;            // he was let out on this approach
    float PoJakimCzasiWysuwajNogi = 0.2f, PoJakimCzasiWysiadaj = 0.5f;   // s over ground
    double TimeGdyNieByloZiemi = 0, TimeGdyBylaZIemia = 0;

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
    void LeaveHimAlone();                            // until he has gone away, or wants to get in
    void HeBroughtSomebody();                        // has come for that only, and needn't want to leave
    void SetMozeWchodzic();
    bool TakesHimIn() const { return (MozeAutoWchodzic || staysThere) && !Wsiadam; }   // if he stops at it
    float RingTime() const;                          // s that this takes away from the ship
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
    bool FliesOn() const;         // low over the ground, to another place
    bool Lands(float height) const;
    bool nadLotniskiem = false;   // over a landing pad, where it unloads
    void WatchCaptain();
    void GoToTheShip();
    void ArmBoarding();
    void TakeCorpseAlong() { StartRoutine(NaOdlatywaniePetla()); }
    Routine NaOdlatywaniePetla();
    void AfterLeaving();
    void OnlyTarget(const Ref<Object>& target, float blendTime);
    void ShowButton(const Ref<Object>& button, bool on);
    void Sound(const Ref<AudioEvent_>& sound, int pool = 2);
    void EndHandoff();
    void BoardInTheHangar();
    void BringOutCorpse();
    void Revive();
    bool StandsOn(Object& captain, bool hasToDig);   // beside it, with nothing else to do
    bool HasGone(Object& captain) const;
    bool ComesBack(Object& captain) const;     // he steers to it
    bool IsJustOut() const { return Time::Now() - letOutAt <= 3; }   // he may steer down to the ground
    float letOutAt = -100;                           // game time
    bool staysThere = false, hasWorked = false;      // since then; he dug, or had to
    float idleSince = -100;                          // game time that he has stood beside it
    bool answered = false;                           // he was told what happens if he stays there
    Ref<Object> ZespamowaneZwloki;                   // of the captain, until he gets up
    Ref<ExitCameraHandoff> exitCameraHandoff;
    Tween AnimMovePlayer;
};

// The whole lander as a door. Whoever comes to it and lets go of the controls holds on to it, and a ring shows at once; when it
// has run out he is aboard. Whoever steers on passes by. It waits a moment while ore comes in, and goes on where it was
// after an interruption. Enemies don't stop it, but it isn't offered to who pulls his trigger; whose gun fires by itself has to
// stand still a little longer. Nor is it to who has just stepped out, or, with ore still to dig, steered away from it last.
class WykrywaczWsiadania : public Component, public IInteractable {
public:
    static constexpr float RingTime = 1;   // s, in the hangar as well
    Ref<Statek> statek;
    LayerMask WarstwaPlayera = LayerMask(0);
    void OnTriggerStay(const Contact& contact);
    void Update();
    void OnDisable();

    std::optional<ButtonSets> ButtonSetsT() override;
    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override;

private:
    void Touch(Object& captain);
    bool FloatsBeside(Object& captain) const;
    bool Rests(Object& captain);
    bool StaysAtIt(Object& captain);
    bool Shoots(Object& captain);   // or did a moment ago
    void HoldOn(Object& captain);
    bool MeansIt(Object& captain);
    bool OreComesIn() const;
    bool RingShows() const;
    void OfferRing();
    Vector2 touched{1000, 0};   // where he was then, from the lander's middle
    Vector2 restsAt;        // where he has been since then; game time
    float restsSince = 0;
    bool steeredTo = true, steeredBeside = false;   // the last time that he steered
    double firedAt = -100;  // by hand; game time
    Vector2 holdsOn;        // where he was when he began to; game time when he last did
    float heldAt = -100;
    float ringLeft = 1, heldFor = 0, shownAt = -100;   // part of it; s that it has waited; game time
};
