#include <algorithm>
#include <array>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/combat/damage/TriggerDamage.h"
#include "game/combat/shots/FireBullet.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/enemies/worm/SegmentedWorm2D.h"
#include "game/sky/planet/TloGenerator.h"

// An edge round a figure, which is then seen before all others that have this renderer's place.
class FigureEdge : public Renderer {
protected:
    void DrawWith(DrawList& list, Renderer& figure, float wide, Color colour, float line, Color outside) {
        constexpr float Nearer = 0.1f;
        const size_t first = list.items.size();
        Surround(list, figure, outer, wide + line, outside, 0.02f);
        Surround(list, figure, inner, wide, colour, 0.01f);
        figure.Draw(list);
        const size_t marks = list.items.size();   // on it: plasters and cracks
        for (const Ref<Renderer>& mark : figure.object->GetAllBelow<Renderer>()) {
            if (mark->material && mark->material == figure.material && mark->order > figure.order) mark->Draw(list);
        }
        for (size_t i = marks; i < list.items.size(); ++i) list.items[i].distance -= 0.01f;
        for (size_t i = first; i < list.items.size(); ++i) {
            list.items[i].layer = sortingLayer.number;
            list.items[i].order = order;
            list.items[i].distance -= Nearer;
        }
    }
    static std::string_view Does(const Renderer& figure) {   // nothing: it is frozen
        const Ref<Animator> animator = figure.object->Get<Animator>();
        return animator && animator->Enabled() ? animator->Current().name : std::string_view();
    }
    static bool WindsUp(const Renderer& figure) { return Does(figure) == "WindUp" || Does(figure) == "Attack"; }

private:
    using Ring = std::array<Matrix, 20>;

    // The figure in one colour, again and again all around it, and behind it by so much.
    static void Surround(DrawList& list, Renderer& figure, Ring& ring, float radius, Color colour, float behind) {
        for (size_t i = 0; i < ring.size(); ++i) {
            ring[i] = figure.object->ToWorld();
            ring[i].origin += Vector3(Direction(360.0f * static_cast<float>(i) / static_cast<float>(ring.size())) * radius);
            const size_t first = list.items.size();
            figure.Draw(list);
            for (size_t k = first; k < list.items.size(); ++k) {
                DrawItem& item = list.items[k];
                item.matrix = &ring[i];
                item.material = Material::Plain().get();
                item.look = {.overlay = colour};
                item.distance += behind;
            }
        }
    }

    Ring outer, inner;
};

// A bright edge round the figure that it hangs on, from the clip "WindUp" until the strike: before any sky and in any crowd
// one sees at once who is next. Before a light blow it is thin, so that the heavy ones stand out. Who leaps wears it until it
// comes down, and is seen before the captain meanwhile, or his helmet would hide it.
class StrikeEdge : public FigureEdge {
public:
    bool leaps = false;
    Bounds LocalBounds() override { return Figure() ? figure->LocalBounds() : Bounds(); }
    void Draw(DrawList& list) override {
        if (!Figure() || !(WindsUp(*figure) || (leaps && Does(*figure) == "Strike"))) return;
        const bool heavy = HitsHard();
        DrawWith(list, *figure, heavy ? 0.14f : 0.065f, Color::Hex(0xfff3a0), heavy ? 0.06f : 0.03f, Color::Hex(0x8a1f3a));
    }

private:
    static constexpr int Heavy = 5;   // hearts on a computer

    bool Figure() {
        if (!figure) figure = object->Parent()->Get<SkeletonRenderer>();
        return figure && figure->ActiveAndEnabled();
    }
    // By the most that its bite or its shots take.
    bool HitsHard() {
        if (most >= 0) return most >= Heavy;
        most = 0;
        const Ref<Life> life = object->GetAbove<Life>(true);
        if (!life) return false;
        for (const Ref<OnTriggerDamage>& bite : life->object->GetAllBelow<OnTriggerDamage>(true)) most = std::max(most, bite->Damage.OnComputer());
        for (const Ref<FireBullet>& muzzle : life->object->GetAllBelow<FireBullet>(true)) most = std::max(most, muzzle->DamageT.OnComputer());
        return most >= Heavy;
    }

    Ref<SkeletonRenderer> figure;
    int most = -1;   // hearts; not known yet
};

// On planets one in the danger colour round the enemy that is nearest to the captain, on whom it hangs, while several are near and none
// of them is about to strike: the eye finds it at once, however many there are.
class NearestEdge : public FigureEdge {
public:
    Bounds LocalBounds() override { return Bounds(); }
    Bounds WorldBounds() override { return figure ? figure->WorldBounds() : Bounds(); }
    void LateUpdate() {
        constexpr float Pause = 0.1f;              // s
        if (Time::Now() < next) return;
        next = Time::Now() + Pause;
        figure = Find();
    }
    void Draw(DrawList& list) override {
        if (figure && figure->ActiveAndEnabled()) DrawWith(list, *figure, 0.11f, Color::Hex(0xff3a1e), 0.04f, Color::Hex(0xffe2b8));
    }

private:
    Ref<Renderer> Find() const {
        constexpr float Far = 9, Keeps = 1.5f;     // units; so much nearer must another one be
        if (!TloGenerator::instance) return nullptr;
        Ref<Renderer> nearest;
        float least = Far;
        int near = 0;
        for (const Ref<Object>& one : MyFunction::Shared()->EnemyList) {
            const float far = one && one->Active() ? Distance(EnemyAimPoints::PlaceOf(one).XY(), object->Position().XY()) : Far;
            if (far >= Far || Hides(*one)) continue;
            const Ref<Renderer> its = FigureOf(*one);
            if (its && (WindsUp(*its) || Glows(*its))) return nullptr;
            ++near;
            const float counts = its && its == figure ? far - Keeps : far;
            if (counts >= least) continue;
            least = counts;
            nearest = its;
        }
        return near > 1 ? nearest : nullptr;
    }
    // Of a worm its head. A mech has none: while it is the nearest, nobody has an edge.
    static Ref<Renderer> FigureOf(const Object& enemy) {
        if (const Ref<SegmentedWorm2D> worm = enemy.GetBelow<SegmentedWorm2D>()) return worm->headRenderer;
        return enemy.GetBelow<SkeletonRenderer>();
    }
    // Who is but a shadow in the rock, or passes for a chest.
    static bool Hides(const Object& enemy) {
        constexpr float Clear = 0.9f;
        const Ref<Skeleton> figure = enemy.GetBelow<Skeleton>();
        const Ref<BehaviourTree> mind = enemy.Get<BehaviourTree>();
        return (figure && figure->color.a < Clear) || (mind && mind->Tree() && mind->Value<bool>("Lurks"));
    }
    // A worm's maw does, before it bites.
    static bool Glows(const Renderer& head) {
        const Ref<Object> glow = head.object->FindChild("Maw/Charge/Glow");
        return glow && glow->Active();
    }

    Ref<Renderer> figure;
    float next = 0;                                // when it looks again
};

DESCRIBE_FROM(StrikeEdge, Renderer, leaps)
DESCRIBE_FROM(NearestEdge, Renderer)
