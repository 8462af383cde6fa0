#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Ref.h"

class Object;
class Sprite;

enum class ShipEventType { ShipAttack, OxygenLeak, DebrisField, Fire, CableDamage, UninhabitedPlanet };
enum class ShipEventCategory { Critical, Warning, Opportunity, Mystery };
enum class ShipEventState { Active, Resolved, Failed };
enum class ShipEventAttentionStyle { None, Urgent, Opportunity };

// One trouble or chance aboard, as long as it lasts: all fires together, all holes together, an attack. Its sources are the
// things that make it up; the camera visits one after the other.
class ShipEvent {
public:
    const std::string EventId;
    const ShipEventType EventType;
    std::string Title, ShortDescription;            // in the player's language
    const Ref<Sprite> Icon;
    const int Priority;                             // higher ones stand above
    const Ref<Object> Target;                       // what began it
    const bool IsUrgent;
    const ShipEventCategory Category;
    const ShipEventAttentionStyle AttentionStyle;

    ShipEvent(std::string eventId, ShipEventType eventType, std::string title, std::string shortDescription, Ref<Sprite> icon, int priority, Ref<Object> target,
              bool isUrgent, ShipEventCategory category, ShipEventAttentionStyle attentionStyle, std::optional<int> remainingSeconds);

    std::optional<int> RemainingSeconds() const { return remainingSeconds; }
    std::optional<int> RemainingRewards() const { return remainingRewards; }
    bool SetRemainingSeconds(std::optional<int> seconds);   // false: it was so already; so do the next ones
    bool SetRemainingRewards(std::optional<int> rewards);

    static bool IsSourceValid(const Ref<Object>& source);   // it is there and switched on
    const std::vector<Ref<Object>>& Sources() const { return sources; }
    int SourceCount() const { return static_cast<int>(sources.size()); }
    bool ContainsSource(const Ref<Object>& source) const;
    bool TryAddSource(const Ref<Object>& source);
    bool TryRemoveSource(const Ref<Object>& source);
    bool PruneInvalidSources();
    bool TryGetNextValidSource(Ref<Object>& source);        // one after the other, then again from the first

    ShipEventState State() const { return state; }
    bool TryFinish(ShipEventState finalState);              // once

private:
    void ClampSourceIndex();
    std::optional<int> remainingSeconds, remainingRewards;
    std::vector<Ref<Object>> sources;
    size_t nextSourceIndex = 0;
    ShipEventState state = ShipEventState::Active;
};

// Events with the words and looks of their type.
namespace ShipEventFactory {

std::shared_ptr<ShipEvent> Create(ShipEventType eventType, const std::string& eventId, const Ref<Object>& target);
void Localize(ShipEvent& event);   // the language has changed

}
