#pragma once

#include <string>

#include "engine/ai/behaviour/TreeTask.h"
#include "engine/object/Component.h"

class BehaviourTree;
class CharacterAnimationController;
class ManagerZadan;
class PathAgent;
class Room;

// On the captain: lets a behaviour tree walk him aboard, as one of the crew, until the player steers him again.
class ObslugaZachowaniaPlayera : public Component {
public:
    static inline Ref<ObslugaZachowaniaPlayera> instance;
    Ref<BehaviourTree> BehaviorTreeSkr;
    Ref<ManagerZadan> ManagerZadanSO;     // has the trees

    void WlaczAutoSterowanie();           // from now on a tree steers him
    void IdzDoKompitu();                  // to the cockpit
    void FormacjaObronna();               // with the crew, against attackers
    void TurnOfAutoSterowanie();          // the player does again

    void OnCreate();

private:
    void Run(const std::string& tree);
    void LetTreeSteer(bool on);
    Ref<PathAgent> agent;
    Ref<CharacterAnimationController> animation;
};

// Walks the captain to the pilot's seat and lets him sit down.
class IdzDoKokpitu : public TreeAction {
public:
    float CoIleGenerujPOozycje = 3;       // s until he looks for the way anew

    void OnStart() override;
    TaskStatus OnUpdate() override;

private:
    void Search();
    float CzasOstatniegoGenerowania = 0;  // game time
};

// As a task of his tree: he goes to the room that the player selected last, at first the cockpit, and stays there.
class GuardsRoom : public TreeAction {
public:
    void OnStart() override { room = nullptr; }
    TaskStatus OnUpdate() override;

private:
    Ref<Room> room;
};
