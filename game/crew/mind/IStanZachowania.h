#pragma once

#include <memory>

#include "engine/object/Ref.h"

class CrewConversation;
class CrewConversationApproach;
class ObslugaZachowania;

// What a crew member aboard is up to: it picks his behaviour tree, and the next state from his needs.
class IStanZachowania {
public:
    virtual ~IStanZachowania() = default;
    virtual void WlaczZachowanie(ObslugaZachowania&) {}
    virtual void Update(ObslugaZachowania&) {}   // each frame
    virtual void WylaczZachowanie(ObslugaZachowania&) {}
};

class StanPracuje : public IStanZachowania {     // works
public:
    float LastTimeGdySprawdzalCzyJestGlod = 0;   // s of game time
    void WlaczZachowanie(ObslugaZachowania& obsluga) override;
    void Update(ObslugaZachowania& obsluga) override;
};

class StanChceJesc : public IStanZachowania {    // wants to eat
public:
    void WlaczZachowanie(ObslugaZachowania& obsluga) override;
    void Update(ObslugaZachowania& obsluga) override;
};

class StanIdeSpac : public IStanZachowania {     // goes to sleep
public:
    void WlaczZachowanie(ObslugaZachowania& obsluga) override;
    void Update(ObslugaZachowania& obsluga) override;
};

namespace CrewStates {

class ObronaStatku : public IStanZachowania {    // defends the ship, as long as it is attacked
public:
    float CoIleSekSprawdzam = 2, CzasOstatniegoSprawdzenia = 0;   // s from one look at that to the next, since the last one
    void WlaczZachowanie(ObslugaZachowania& obsluga) override;
    void Update(ObslugaZachowania& obsluga) override;
};

}

// Lies on top of another state, which waits and goes on afterwards.
class StanNaWierzchu : public IStanZachowania {
public:
    std::shared_ptr<IStanZachowania> Previous;
};

class StanPodejdzDoRozmowy : public StanNaWierzchu {   // walks up to the captain, to talk
public:
    explicit StanPodejdzDoRozmowy(Ref<CrewConversationApproach> approach);
    Ref<CrewConversationApproach> approach;
    void WlaczZachowanie(ObslugaZachowania& obsluga) override;
    void Update(ObslugaZachowania& obsluga) override;
    void WylaczZachowanie(ObslugaZachowania& obsluga) override;
};

class StanRozmowa : public StanNaWierzchu {            // talks with him
public:
    explicit StanRozmowa(Ref<CrewConversation> conversation);
    Ref<CrewConversation> conversation;
    void WlaczZachowanie(ObslugaZachowania& obsluga) override;
    void Update(ObslugaZachowania& obsluga) override;
    void WylaczZachowanie(ObslugaZachowania& obsluga) override;
};
