#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Body;
class FeedbackPlayer;
struct Contact;

// The pilot's seat. The captain sits down when he comes near; when the ship may leave this zone, touching it begins the
// jump. It stands where the middle of a sitting captain comes; its trigger is the seat alone.
class Kokpit : public Component {
public:
    static inline Ref<Kokpit> instance;          // of this ship

    LayerMask WarstwaPlayera = LayerMask(0);     // the captain's
    Ref<Object> GreenLight;                      // on while the ship may jump
    bool GotowyDoSkuku = false;                  // it may: this area is won
    Ref<FeedbackPlayer> NaDoktniecieKokpitu, NaWlaczenieSilnikow;   // he sits down; the engines start
    bool SiedzeWKokpicie = false;
    Ref<Body> RigPlayera;
    Vector3 PlayerPozWKokpicie;                  // where he sits

    void SetPlayerWKokpicie();                   // he sits down, wherever he was
    void WstanZKokpitu();                        // he gets up; walking away does it, too
    bool CzySiedzeWKokpicie() const { return SiedzeWKokpicie; }
    void OdbierajEnergiePodczasLotu();           // what is charged during the jump goes, too

    void OnCreate() { instance = this; }
    void OnEnable();
    void OnTriggerBegin(const Contact& contact);
    void Update();

private:
    void SetReady(bool ready);
    void Leap();
    static void Pose(Object& captain, const char* state);
};
