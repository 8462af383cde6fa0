#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// Grows a tree when it starts: each branch splits in two shorter ones. It curls, sways in the wind for ever, and its leaves
// shy from the captain.
class TreeGenerator : public Component {
public:
    Ref<Object> Punkt, Lisc;               // templates: the end of a branch; a leaf with a RepelPoint
    Ref<Object> Galaz;                     // template of the wood between two ends: one unit long, to the right
    float initialLength = 10, angle = 30;  // of the first branch, world units; to each side, degrees
    float Wiatr = 3;                       // it sways by so much, degrees; more near the trunk
    float DeleyStartAnim = 0;              // s until the first branch begins

    Ref<Object> Pien;                      // the trunk's foot
    std::vector<Ref<Object>> ListaRozgaleznien;   // all ends, the trunk's first

    void Start();
    void RotacjaGalezi();

private:
    void Branch(Ref<Object> MuParent, float len, Vector3 startPos, float currentAngle);
    void IterationThrowChildrenRot(const Ref<Object>& node);
    void IterationThrowChildren(const Ref<Object>& node);
    void SetAnimation(const Ref<Object>& tr, float sway);
    std::vector<Ref<Object>> Ends(const Ref<Object>& node) const;   // of the branches that grow from there
};
