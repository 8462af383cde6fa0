#pragma once

#include <memory>
#include <string>

#include "engine/data/Shared.h"
#include "engine/object/Component.h"
#include "game/crew/mind/IStanZachowania.h"

class Animator;
class AudioEvent_;
class BehaviourTree;
class FeedbackPlayer;
class Life;
class ManagerZadan;
struct ZalogantData;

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
    Ref<AudioEvent_> SoundHappy, SoundSorrow, SoundZly;

    // --- What he does
    template <class T>
    void UstawStan() {
        UstawStan(std::make_shared<T>());
    }
    void UstawStan(std::shared_ptr<IStanZachowania> newState);
    void WczytajZachowanie(const std::string& name);  // the state that a saved tree stands for
    void WlaczZachowanieBH(const std::string& name);  // runs that tree

    bool CanStartConversation() const;
    void TryStartConversation(const std::shared_ptr<StanRozmowa>& talk);   // on top of what he does
    void FinishConversation(const std::shared_ptr<StanRozmowa>& talk);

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

    void Start();
    void Update();
    void OnDestroy();

private:
    void HelthChangeD();
    Routine MoraleSoon(float amount, float delay);
    Ref<Life> _life;
};
