#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class FeedbackPlayer;
class Perk;
class RectTransform;

// A perk that was found flies from there to the captain's face. Its rectangle is where it flies.
class PerkCollectEffect : public Component {
public:
    static inline Ref<PerkCollectEffect> instance;

    Ref<Object> prefabIkonkaPerka;   // template of the picture that flies
    Ref<RectTransform> celIkony;
    Ref<FeedbackPlayer> NaZebranie1, NaZebranie2;   // it sets off; it is there

    void PokazAnimacjeZbieraniaPerka(const Ref<Perk>& perk, Vector3 WordPos);
    void OnEnable() { instance = this; }
};
