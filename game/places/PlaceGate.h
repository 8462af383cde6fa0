#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

struct Contact;

// A gate through which the hero goes home: he stands in it for a moment, its light fills up, and he is gone.
class PlaceGate : public Component {
public:
    float seconds = 0.9f;      // he has to stay
    Ref<Object> light;         // grows to its full size meanwhile
    AuthoredEvent<> entered, left;

    void OnEnable();
    void Start();              // an arrow at the edge of the screen leads there
    void OnTriggerBegin(const Contact& contact);
    void OnTriggerEnd(const Contact& contact);
    void Update();

private:
    void Leave();
    float stayed = 0;
    bool inside = false, gone = false;
    Vector3 fullSize;
};
