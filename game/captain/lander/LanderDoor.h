#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/time/Time.h"
#include "game/interaction/IInteractable.h"

class Statek;

// When the lander takes in again who has stepped out. He has to go away first, or he would fall right back in: aside, or down a
// shaft that he digs. Whoever stays and steers back to it later on, or flies up and stops on it again, has thought better of it, and who
// has done enough is done. Who flees as soon as he is out, or fights there and loses, needn't come back: it takes him in from where he stands.
class WayBack {
public:
    explicit WayBack(Statek& of) : lander(of) {}
    void Begin();                              // he is out now
    void Watch(const Ref<Object>& captain);    // from then on, all the time: whether he works, flies or flees
    bool IsOpen(const Ref<Object>& captain) const;
    bool HasLanded() const;                    // he flew up, and stays where he came down on it; until he does something else
    void AnswerWhoStays(Object& captain);      // beside it on a foreign planet, and does nothing
    static bool Flees();                       // from a fight in which he lost half his life, or a planet that breaks up

private:
    static bool LosesFight();                  // half his life is gone, and he is still in the fight
    void WatchFlight(Object& captain);
    Vector2 From(Object& captain) const;       // where he is, from its middle
    bool HasGone(Object& captain) const;
    bool ComesBack(Object& captain) const;     // he steers to it
    bool IsJustOut() const { return Time::Now() - letOutAt <= 3; }   // he may steer down to the ground
    Statek& lander;
    float letOutAt = -100;                     // game time
    bool hasWorked = false;                    // since then: he dug, or had to
    bool hurries = false;                      // he flees while he is just out, or has fought since then and loses
    bool hasFired = false;                     // since then, he himself
    float leapsTo = Infinity;                  // world units; whoever is higher has flown
    float flewAt = -Infinity, stoppedAt = 0;   // game time; since the second he has been still on it
    float idleSince = -100;                    // game time that he has stood beside it
};

// The whole lander as a door. Whoever touches it sees a ring at once, also while he steers or shoots, and is aboard when it has
// run out. It waits for who flies past its middle, and begins anew as long as he steers elsewhere or pulls the trigger, and for a moment
// while his gun fires by itself or ore comes in. Whoever flees needn't wait for that.
class WykrywaczWsiadania : public Component, public IInteractable {
public:
    static constexpr float RingTime = 1;   // s, in the hangar as well
    Ref<Statek> statek;
    void Update();
    void OnDisable();

    std::optional<ButtonSets> ButtonSetsT() override;
    bool CanInteract(float Dyst) override;
    void OnClick(int IndexBtnu) override;
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override;

private:
    bool IsAtIt(Object& captain);
    void HoldOn(Object& captain);
    void OfferRing();
    void RunRing(Object& captain, bool isThere);
    bool MayStay(Object& captain) const;   // he needn't mean to board
    bool OreComesIn() const;
    Vector2 holdsOn, cameBy;               // where he let go; how he steered to it
    float cameAt = -100, touchedAt = -100, dugAt = -100;   // game time: at it since then, and last; when he dug there
};
