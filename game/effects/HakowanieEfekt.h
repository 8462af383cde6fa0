/*
 * Offers listeners two hacking events, raised through one call that remembers no earlier state.
 */
#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class HakowanieEfekt : public Component {
public:
    AuthoredEvent<bool> EventHakowanie;   // hacking began or ended
    AuthoredEvent<> EventNaKoniec;        // ended
    void WlaczHakoanieEfekt(bool isHakowanie);
};
