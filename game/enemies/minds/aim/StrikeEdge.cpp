#include <algorithm>
#include <array>

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/SkeletonRenderer.h"
#include "game/combat/damage/Life.h"
#include "game/combat/damage/TriggerDamage.h"
#include "game/combat/shots/FireBullet.h"

// A bright edge round the figure that it hangs on, from the clip "WindUp" until the strike: before any sky and in any crowd
// one sees at once who is next. Before a light blow it is thin, so that the heavy ones stand out. Who leaps wears it until it
// comes down, and is seen before the captain meanwhile, or his helmet would hide it.
class StrikeEdge : public Renderer {
public:
    bool leaps = false;   // then `sortingLayer` and `order` say where it is seen
    Bounds LocalBounds() override { return Figure() ? figure->LocalBounds() : Bounds(); }
    void Draw(DrawList& list) override {
        if (!Figure() || !WindsUp()) return;
        const bool heavy = HitsHard();
        const float wide = heavy ? 0.14f : 0.05f, line = heavy ? 0.06f : 0.03f;   // units
        Surround(list, outer, wide + line, Color::Hex(0x8a1f3a), 0.02f);
        Surround(list, inner, wide, Color::Hex(0xfff3a0), 0.01f);
        if (!leaps) return;
        const size_t first = list.items.size();
        figure->Draw(list);
        Raise(list, first);
    }

private:
    using Ring = std::array<Matrix, 20>;
    static constexpr int Heavy = 6;   // hearts on a computer

    bool Figure() {
        if (!figure) figure = object->Parent()->Get<SkeletonRenderer>();
        return figure && figure->ActiveAndEnabled();
    }
    bool WindsUp() const {
        const Ref<Animator> animator = figure->object->Get<Animator>();
        const std::string_view state = animator ? animator->Current().name : "";
        return state == "WindUp" || state == "Attack" || (leaps && state == "Strike");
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
    void Raise(DrawList& list, size_t first) const {
        for (size_t i = first; i < list.items.size(); ++i) {
            list.items[i].layer = sortingLayer.number;
            list.items[i].order = order;
        }
    }
    // The figure in one colour, again and again all around it, and behind it by so much.
    void Surround(DrawList& list, Ring& ring, float radius, Color colour, float behind) const {
        for (size_t i = 0; i < ring.size(); ++i) {
            ring[i] = figure->object->ToWorld();
            ring[i].origin += Vector3(Direction(360.0f * static_cast<float>(i) / static_cast<float>(ring.size())) * radius);
            const size_t first = list.items.size();
            figure->Draw(list);
            for (size_t k = first; k < list.items.size(); ++k) {
                DrawItem& item = list.items[k];
                item.matrix = &ring[i];
                item.material = Material::Plain().get();
                item.look = {.overlay = colour};
                item.distance += behind;
            }
            if (leaps) Raise(list, first);
        }
    }

    Ref<SkeletonRenderer> figure;
    Ring outer, inner;
    int most = -1;   // hearts; not known yet
};
DESCRIBE_FROM(StrikeEdge, Renderer, leaps)
