#pragma once

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/interaction/IInteractable.h"

class EfektRozw;
class FeedbackPlayer;
class PlayerStateMenager;

// Junk that lies aboard. The captain clears it away with his tool, and finds something of use in it.
class Smiec : public Component, public IInteractable {
public:
    Zasoby::ItemType CoDajeZaUsuniecie = Zasoby::MetalJunk;
    float IlePracyDoWykonania = 1, WykonanaPraca = 0;         // s of work it takes, that were done
    bool JestemUsuwany = false;                               // he works on it
    Ref<Object> DoUsniecia;                                   // goes when it is cleared; none: its object
    Ref<EfektRozw> EfektNaRozb, NaKoniec;                     // now and then while he works, and at the end
    Ref<FeedbackPlayer> EfektFeedback;                        // while he works

    void AllowCollectionOutsideTutorial() { allowCollectionOutsideTutorial = true; }   // whatever the captain has learnt
    void Zebrany();

    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }
    bool CanInteract(float Dyst) override;
    void OnClick(int) override {}
    void OnFocused(Ref<Object> ObiektPlayer) override;
    void OnUnfocused() override;
    void OnEnable();
    void Update();

private:
    bool Allowed(const PlayerStateMenager& captain) const;
    bool IsWorkedOn() const;
    bool Sees(Object& captain) const;                         // no wall between them
    void Rest();
    Ref<PlayerStateMenager> playerStateMenager;               // of the captain
    bool allowCollectionOutsideTutorial = false, workFeedbackPlaying = false;
    float nextBurst = 0;                                      // game time
};
