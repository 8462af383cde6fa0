#include <algorithm>
#include <array>
#include <string_view>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"

// Beside a figure. While it winds up and strikes it isn't in the dusk (`OthersStepBack`), however far off; nor is its board or tail.
class ShowsItsColours : public Component {
public:
    void LateUpdate() {   // after flashes, which write the same values
        constexpr float Comes = 0.15f, Goes = 0.6f;   // s
        constexpr std::array<std::string_view, 5> Blows{"WindUp", "Attack", "Strike", "Dash", "Roll"};
        static const ShaderName Shown("_Shown");
        if (parts.empty()) FindParts();
        const bool strikes = std::ranges::find(Blows, animator->Current().name) != Blows.end();
        if (!strikes && shown == 0) return;
        shown = MoveTowards(shown, strikes ? 1.0f : 0.0f, Time::Delta() / (strikes ? Comes : Goes));
        for (const Ref<Renderer>& part : parts) {
            ShaderValues values = part->Values();
            values.Set(Shown, shown);
            if (shown == 0) values.Remove(Shown);
            part->SetValues(values);
        }
    }

private:
    void FindParts() {
        animator = object->Get<Animator>();
        parts = object->Parent()->GetAllBelow<Renderer>(true);
        const Ref<Material> own = object->Get<Renderer>()->material;
        std::erase_if(parts, [&own](const Ref<Renderer>& part) { return part->material != own; });
    }

    Ref<Animator> animator;
    std::vector<Ref<Renderer>> parts;
    float shown = 0;   // 0 to 1
};
DESCRIBE(ShowsItsColours)
