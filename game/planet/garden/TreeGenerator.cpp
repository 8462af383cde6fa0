/*
 * Builds a tree from copies of templates, then bends it and keeps it swaying. Start has Branch lay
 * out the ends, each a child of the one before it, so a turn of one end carries all that grows
 * from it. A moment later RotacjaGalezi curls them and starts the sway. Both walks find their way
 * through Ends, which relies on ListaRozgaleznien.
 */
#include "game/planet/garden/TreeGenerator.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "game/scenery/hanging/SecondOrderDynamics.h"

DESCRIBE(TreeGenerator, Punkt, Lisc, Galaz, initialLength, angle, Wiatr, DeleyStartAnim, RotacjaGalezi)

static constexpr float Curl = 20;   // degrees from branch to branch

void TreeGenerator::Start() {
    const Vector3 foot = object->Position();
    Pien = Copy(Punkt, foot, {}, object);
    ListaRozgaleznien = {Pien};
    Branch(Pien, initialLength, foot, object->Angle());
    CallLater("RotacjaGalezi", 0.1f);
}

// The left branch with all that grows on it first, then this one goes on to the right.
void TreeGenerator::Branch(Ref<Object> MuParent, float len, Vector3 startPos, float currentAngle) {
    constexpr float Shortest = 3, EachNext = 0.8f;   // world units, part of the one before
    // From 10 the lengths run 10, 8, 6.4, 5.12, 4.1, 3.28, and 2.62 is too short. That is six
    // levels that double each time, 63 branches. The recursion takes the left side, the loop the
    // right.
    while (len >= Shortest) {
        const Quaternion way = Quaternion::AroundZ(currentAngle);
        const Vector3 end = startPos + way * Vector3(len, 0, 0);
        Ref<Object> point = Copy(Punkt, end, {}, MuParent);
        ListaRozgaleznien.push_back(point);
        // Hangs on the end where it begins, so it turns with it. A branch of 8 after a first one
        // of 10 is 0.8 as thick.
        if (Galaz) Copy(Galaz, startPos, way, MuParent)->SetLocalScale({len, len / initialLength, 1});
        Copy(Lisc, end, {}, point)->Get<RepelPoint>()->PinPoint = point;
        len *= EachNext;
        Branch(point, len, end, currentAngle + angle);
        MuParent = point;
        startPos = end;
        currentAngle -= angle;
    }
}

std::vector<Ref<Object>> TreeGenerator::Ends(const Ref<Object>& node) const {
    std::vector<Ref<Object>> ends;
    for (Object* child : node->Children()) {
        // Wood and leaves are children as well; only what Branch put on the list is an end.
        if (std::ranges::count(ListaRozgaleznien, Ref<Object>(child)) > 0) ends.emplace_back(child);
    }
    return ends;
}

void TreeGenerator::RotacjaGalezi() {
    IterationThrowChildrenRot(Pien);
    // Replaces the local turn that the foot just got with one in the world.
    Pien->SetAngle(Curl);   // whichever way the ground is
    IterationThrowChildren(Pien);
}

void TreeGenerator::IterationThrowChildrenRot(const Ref<Object>& node) {
    // Local turns add up along the way: 20 degrees at the foot, 40 at the trunk's end, 60 at the
    // next ones.
    node->SetLocalEulerAngles({0, 0, Curl});
    for (const Ref<Object>& end : Ends(node)) IterationThrowChildrenRot(end);
}

// The outermost branches begin first and sway least.
void TreeGenerator::IterationThrowChildren(const Ref<Object>& node) {
    constexpr float More = 0.1f;   // degrees, and s
    for (const Ref<Object>& end : Ends(node)) {
        IterationThrowChildren(end);
        // The sway is copied now, because Wiatr goes on rising during the walk.
        Tweens::Wait(DeleyStartAnim, [self = Ref<TreeGenerator>(this), end, sway = Wiatr] {
            if (self && end) self->SetAnimation(end, sway);
        }).SetTarget(end);
    }
    // One count runs through the whole tree, not one for each level. From 3 and 0, the first tip
    // sways by 3.1 after 0.1 s, and the trunk's end, last of 63, by 9.3 after 6.3 s.
    Wiatr += More;
    DeleyStartAnim += More;
}

void TreeGenerator::SetAnimation(const Ref<Object>& tr, float sway) {
    constexpr float Seconds = 2;
    // Out and back to where it was, then the same to the other side, until the tree or this end is
    // gone.
    Tweens::RotateLocal(tr, {0, 0, -sway}, Seconds).SetRelative().SetEase(Ease::OutQuad).SetLoops(2, LoopKind::ThereAndBack).OnComplete([self = Ref<TreeGenerator>(this), tr, sway] {
        if (self && tr) self->SetAnimation(tr, -sway);
    });
}
