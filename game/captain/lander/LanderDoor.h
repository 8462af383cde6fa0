#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "engine/time/Time.h"
#include "game/interaction/IInteractable.h"

class Statek;
struct Contact;

// When the lander takes in again who has stepped out. He has to go away first, or he would fall right back in: aside, or down a
// shaft that he digs. Whoever stays and steers back to it later on has thought better of it, and who has done enough is done.
class WayBack {
public:
    explicit WayBack(Statek& of) : lander(of) {}
    void Begin();                              // he is out now
    void Watch(const Ref<Object>& captain);    // from then on, all the time: whether he works
    bool IsOpen(const Ref<Object>& captain) const;
    void AnswerWhoStays(Object& captain);      // beside it on a foreign planet, and does nothing

private:
    bool HasGone(Object& captain) const;
    bool ComesBack(Object& captain) const;     // he steers to it
    bool IsJustOut() const { return Time::Now() - letOutAt <= 3; }   // he may steer down to the ground
    Statek& lander;
    float letOutAt = -100;                     // game time
    bool hasWorked = false;                    // since then: he dug, or had to
    float idleSince = -100;                    // game time that he has stood beside it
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
    bool FloatsBeside(Object& captain) const;
    void Touch(Object& captain);
    bool StaysAtIt(Object& captain);
    bool MeansIt(Object& captain);
    bool Rests(Object& captain);
    void HoldOn(Object& captain);
    bool Shoots(Object& captain);   // or did a moment ago
    void OfferRing();
    bool RingShows() const;
    bool OreComesIn() const;
    Vector2 touched{1000, 0};   // where he was then, from the lander's middle
    Vector2 restsAt;        // where he has been since then; game time
    float restsSince = 0;
    bool steeredTo = true, steeredBeside = false;   // the last time that he steered
    double firedAt = -100;  // by hand; game time
    Vector2 holdsOn;        // where he was when he began to; game time when he last did
    float heldAt = -100;
    float ringLeft = 1, heldFor = 0, shownAt = -100;   // part of it; s that it has waited; game time
};
