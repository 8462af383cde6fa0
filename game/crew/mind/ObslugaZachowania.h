#pragma once

#include <memory>
#include <string>

#include "engine/data/Shared.h"
#include "engine/object/Component.h"
#include "game/crew/mind/IStanZachowania.h"
#include "game/save/records/ZalogantData.h"

class Animator;
class AudioEvent_;
class BehaviourTree;
class BoxLife;
class FeedbackPlayer;
class Life;
class ManagerZadan;
class Room;
class ShipEvent;
class ShipEventManager;
class SimpleAudioEvent;
class ToCoNiose;

// A living member of the crew: binds the saved record to the figure aboard. He gets tired and hungry by his work, feels
// well or not, and shows it.
class ObslugaZachowania : public Component {
public:
    Shared<ZalogantData> ZalogantDataLoaded;          // the very record of the saved game
    Ref<BehaviourTree> BehaviorTreeSkr;
    Ref<ManagerZadan> ManagerZadanSO;                 // none: he keeps to the tree he has
    std::shared_ptr<IStanZachowania> obecnyStan;      // none until he is restored from his record
    // Over his head.
    Ref<FeedbackPlayer> KomunikatGlodu, KomunikatSpiacy, KomunikatUsmiech, KomunikatSmutek, KomunikatSpanie, KomunikatPoduszka, KomunikatGarnek;
    Ref<AudioEvent_> SoundHappy, SoundVerryHappy, SoundSorrow, SoundZly, Sound_SomethingWrong, Sound_Impres;
    Ref<SimpleAudioEvent> Sound_Pogaduszki;           // chatter
    bool WaitingForFireSafety = false;                // a fire keeps him from what he does

    // --- What he does
    template <class T>
    void UstawStan() {
        UstawStan(std::make_shared<T>());
    }
    void UstawStan(std::shared_ptr<IStanZachowania> newState);
    void WczytajZachowanie(const std::string& name);  // the state that a saved tree stands for
    void WlaczZachowanieBH(const std::string& name);  // runs that tree
    void BeginAnew();                                 // he gets up, gives back bed or seat, and chooses again what to do

    bool CanStartConversation() const;
    // On top of what he does: a talk, or the way to it. False: not now.
    bool TryStartConversation(const std::shared_ptr<StanNaWierzchu>& talk);
    void FinishConversation(const std::shared_ptr<StanNaWierzchu>& talk);

    void BadzWynalazca();                             // from now on he invents, and wears it
    void BadzPracownikiem();                          // works like everybody again
    void UsunMnieZBazyDanych();                       // he goes; his record stays

    // --- Needs, each from 0 to 100
    void Pracuje();                                   // a frame of work
    void AddOdpoczynek(float amount);
    void Jedz(int amount);
    void AddMorale(float amount);
    void AddMoraleZOpoznieniem(float amount, float delay);

    // --- What he shows
    void WlaczKomunikat(const Ref<FeedbackPlayer>& icon);   // that one alone
    void WylaczAllKomunikaty();
    void SetOdpowiedniaMina();                        // the face for his morale
    static void SetOdpowiedniaMina(const Ref<Animator>& figure, const ZalogantData& data);   // on any figure of him
    void Say(const Ref<AudioEvent_>& voice);
    void VoiceHappy();                                // these two with both arms
    void VoiceSomethingWrong();
    void VoiceImpress() { Say(Sound_Impres); }
    void Gadaj();                                     // chats a while, with whoever is near
    void Greet();                                     // the captain, when he has just come aboard
    void HandsDown();                                 // he drops what he does with them
    bool IsShipAttackActive() const;

    void OnEnable();
    void Start();
    void Update();
    void OnDisable();
    void OnDestroy();

private:
    bool Aboard() const { return ManagerZadanSO.Alive(); }
    bool Alive() const;
    bool ShouldSuppressSmileIcon() const;
    void Gesture(const char* state);                  // with his hands, unless he holds something to eat or carry
    void BecomeA(ZalogantData::RodzajJednostki kind);
    void HelthChangeD();
    void WczytujeToCoNisie();                         // what he held at the last save
    void OnLoadChanged(Zasoby::ItemType);             // his record knows at any moment

    // --- What happens aboard
    void OnShipFireAdded(const std::shared_ptr<ShipEvent>& event);
    void OnShipFireRemoved(const std::shared_ptr<ShipEvent>& event);
    void OnAllShipFiresExtinguished();
    void ReactToFire();
    void CelebrateFireExtinguished();
    void NowaCzescStatkuPostawiona(Ref<Room> room);
    void OnScianaRozwalona(Ref<BoxLife> wall);
    void StartObronaStatku();
    void FinishObronaStatku();
    void UpdateAttackExpression();
    void CancelTalk();
    Ref<ShipEventManager> fireEvents;
    bool reactingToFire = false, appliedAttackFaceState = false, smileIconRequested = false, greets = false;
    Routine StandAndGreet();
    void EndGreeting();
    Routine MoraleSoon(float amount, float delay);
    Ref<Life> _life;
    Ref<ToCoNiose> hands;                             // none on trips
};
