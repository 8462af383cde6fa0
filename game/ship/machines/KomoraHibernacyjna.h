#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "game/common/goods/Zasoby.h"
#include "game/interaction/IInteractable.h"
#include "game/ship/machines/SavedMachine.h"

class FeedbackPlayer;
class Pulki;
class Skeleton;
class WorldText;
struct Gesture;
struct ZalogantData;

// A hibernation pod. A capsule that was towed home lies down in it and thaws by the clock, also while nobody plays; then the
// pod waits for the captain, opens, and somebody new climbs out. From the eighth area on gems hurry it.
class KomoraHibernacyjna : public SavedMachine, public IInteractable {
public:
    enum class Stan : int { None = 0, CzekamNaWsad = 1, Przetwarzam = 2, AnimWychodzi = 3, GotwyDoODbioru = 4 };   // saved
    static constexpr int SpeedUpPrice = 20, SpeedUpFromLevel = 8;

    Ref<Object> IkoCzegoPotrzebuje;                          // asks for a capsule while it is empty; may be none
    Ref<Pulki> InputPulki;                                   // a storage for one capsule: the lander unloads into it
    Ref<WorldText> TextCzas;                                 // the time that is left
    Ref<Skeleton> SkelAnimPostaci;                           // who sleeps in it
    Ref<Object> next;                                        // another one, who waits for a free pod
    Ref<Object> PozSpamowania;                               // where he climbs out
    Ref<FeedbackPlayer> ImplseFeedback, ImpGotowy;           // a capsule came; somebody is ready to wake, until he is out
    Ref<FeedbackPlayer> Odhinernowanie, Zamkniecie;          // he wakes; the glass shuts after him
    float CzasWychodzenia = 3;                               // s he takes to wake

    DateTime StartPrzetwarzania, KoniecPrzetwarzania;
    float IleSekundTrwaPrzetwarzanie = 5;
    Shared<ZalogantData> ZalogantData_W_Hiber;               // who sleeps in it, or slept last

    // --- The opening: everybody sleeps for a day, nobody is saved, and in one pod lies the captain himself.
    bool UtworzPlayera = false;                              // he does in this one
    bool BedzieSieOtwierac = false;                          // it opens, or has opened
    void WlaczPrzetwarzaniePlayera();
    void PutToSleep(const std::string& hair);                // the person with this hair; empty: a new member of the crew
    void SetGotowaDoODbioru() { SetStan(Stan::GotwyDoODbioru); }

    Stan WJakimStanie() const { return stan; }
    static bool OneIsFreeSoon();                             // within a minute; also if one is empty
    static void TellWhoWaits();                              // somebody found no free pod: what he can do about it
    void WyjimijToCoPrzetwarzal();                           // opens it
    void LetHimBeSeen() const;                               // the captain, who has stopped before it, steps aside and looks there
    void NaKoniecAnimacji();                                 // he is out, and of the crew
    static std::string IlePozostalo(TimeSpan rest);          // "05:09", "23h:59"

    std::optional<ButtonSets> ButtonSetsT() override;
    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override {}
    void UsunZmienneTegoObiektu() override;

    void CoSekunde();
    void Start();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void SetStan(Stan value);
    void OnTapped(const Gesture& gesture);   // wakes who is ready, however far away the captain is, or tells how long it takes
    void TellHowLong(bool asked) const;
    void ClimbOut(float part);
    void LetSleeperBeSeen();
    void ZostalaZaladowana();
    float OkerslamIleCzasuBedziePrzetwarzany() const;
    void SleepForLong();
    void CallHim() const;                                    // the captain, to wake who is ready
    void ShowWhoWaits(Zasoby::ItemType changed, int amount);
    void OfferAgain(Zasoby::ItemType changed, int amount);   // he can pay now, or no longer
    void LetCaptainOut();
    void LosujPostac();
    void LadujWyglad();
    void LoadDane();
    void ZapiszDane(Dane_Miejsca_Manager& place) override;
    void UsunDane(Dane_Miejsca_Manager& place) override;
    Stan stan = Stan::None;
    float restsSince = 0;                                    // game time at which the captain last had something to do
    float wakes = 0;                                         // s since it opened
    Vector3 bed;                                             // where the figure lies
    bool ofTheOpening = false;                               // who sleeps in it
};
