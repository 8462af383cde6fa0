/*
 * Holds the state of one ship event and makes events from a table of types. The setters, TryFinish
 * and the methods that add or remove sources answer whether they changed anything. The sources
 * form a ring that TryGetNextValidSource walks, and each removal brings nextSourceIndex back into
 * range. ShipEventFactory::Create takes looks and countdown from GetDefinition and leaves the
 * words to Localize, which can be run again on an existing event.
 */
#include "game/ship/events/ShipEvent.h"

#include <algorithm>
#include <stdexcept>

#include "engine/language/Language.h"
#include "engine/object/Object.h"
#include "engine/render/Sprite.h"

ShipEvent::ShipEvent(std::string eventId, ShipEventType eventType, std::string title, std::string shortDescription, Ref<Sprite> icon, int priority,
                     Ref<Object> target, bool isUrgent, ShipEventCategory category, ShipEventAttentionStyle attentionStyle, std::optional<int> remainingSeconds)
    : EventId(std::move(eventId)), EventType(eventType), Title(std::move(title)), ShortDescription(std::move(shortDescription)), Icon(icon), Priority(priority),
      Target(target), IsUrgent(isUrgent), Category(category), AttentionStyle(attentionStyle), remainingSeconds(remainingSeconds) {
    // Looks at the member, since the parameter has been moved from. An id of nothing but white
    // space is refused too.
    if (EventId.find_first_not_of(" \t\r\n") == std::string::npos) throw std::invalid_argument("Ship event id cannot be empty. (eventId)");
}

// Negative numbers become 0 before the comparison, so going from 0 to -1 is no change. No value at
// all differs from 0: going from 0 to none is a change.
static bool Change(std::optional<int>& value, std::optional<int> to) {
    if (to) to = std::max(*to, 0);
    if (value == to) return false;
    value = to;
    return true;
}

bool ShipEvent::SetRemainingSeconds(std::optional<int> seconds) { return Change(remainingSeconds, seconds); }
bool ShipEvent::SetRemainingRewards(std::optional<int> rewards) { return Change(remainingRewards, rewards); }

bool ShipEvent::TryFinish(ShipEventState finalState) {
    // An event ends once and keeps its first end: after Resolved, a call with Failed answers
    // false. Active is no end and is refused.
    if (finalState == ShipEventState::Active || state != ShipEventState::Active) return false;
    state = finalState;
    return true;
}

// --- Sources -----------------------------------------------------------------------------------------------------------------

bool ShipEvent::IsSourceValid(const Ref<Object>& source) { return source && source->Active(); }

bool ShipEvent::ContainsSource(const Ref<Object>& source) const { return std::ranges::find(sources, source) != sources.end(); }

bool ShipEvent::TryAddSource(const Ref<Object>& source) {
    // A source is listed only once, so a second call with the same one answers false.
    if (!IsSourceValid(source) || ContainsSource(source)) return false;
    sources.push_back(source);
    return true;
}

bool ShipEvent::TryRemoveSource(const Ref<Object>& source) {
    auto found = std::ranges::find_if(sources, [&](const Ref<Object>& one) { return one.Id() == source.Id(); });   // it may be gone by now
    if (found == sources.end()) return false;
    sources.erase(found);
    ClampSourceIndex();
    return true;
}

// Keeps the index below the size for the next read; an empty list is handled apart because a
// remainder by 0 is undefined. With index 2 and only two sources left it becomes 0.
void ShipEvent::ClampSourceIndex() { nextSourceIndex = sources.empty() ? 0 : nextSourceIndex % sources.size(); }

bool ShipEvent::PruneInvalidSources() {
    bool any = std::erase_if(sources, [](const Ref<Object>& source) { return !IsSourceValid(source); }) > 0;
    ClampSourceIndex();
    return any;
}

// Sources can go or be switched off without a call to TryRemoveSource, so they are sorted out
// before the read. With three of them the index runs 0, 1, 2, 0. When none is left, the caller's
// reference stays as it was.
bool ShipEvent::TryGetNextValidSource(Ref<Object>& source) {
    PruneInvalidSources();
    if (sources.empty()) return false;
    source = sources[nextSourceIndex];
    nextSourceIndex = (nextSourceIndex + 1) % sources.size();
    return true;
}

// --- Types -------------------------------------------------------------------------------------------------------------------

namespace {

// What sets one type of event apart from another. An empty InitialCountdownSeconds starts the
// event without a countdown.
struct ShipEventDefinition {
    const char *name, *icon;   // of its terms and its picture
    int Priority;
    bool IsUrgent;
    ShipEventCategory Category;
    ShipEventAttentionStyle AttentionStyle;
    std::optional<int> InitialCountdownSeconds;
};

ShipEventDefinition GetDefinition(ShipEventType eventType) {
    using Category = ShipEventCategory;
    using Attention = ShipEventAttentionStyle;
    switch (eventType) {
        case ShipEventType::ShipAttack: return {"ShipAttack", "icons/ufo", 100, true, Category::Critical, Attention::Urgent, {}};
        case ShipEventType::OxygenLeak: return {"OxygenLeak", "icons/hole", 90, true, Category::Critical, Attention::Urgent, {}};
        // The only type that starts with a countdown, the 30 at the end.
        case ShipEventType::DebrisField: return {"DebrisField", "icons/junk", 30, false, Category::Opportunity, Attention::Opportunity, 30};
        case ShipEventType::Fire: return {"Fire", "icons/fire", 95, true, Category::Critical, Attention::Urgent, {}};
        case ShipEventType::CableDamage: return {"CableDamage", "icons/energy", 85, true, Category::Critical, Attention::Urgent, {}};
        case ShipEventType::UninhabitedPlanet: return {"UninhabitedPlanet", "icons/map", 25, false, Category::Opportunity, Attention::Opportunity, {}};
    }
    // Reached only by a value that no case names.
    throw std::out_of_range("eventType: " + std::to_string(static_cast<int>(eventType)));
}

}

std::shared_ptr<ShipEvent> ShipEventFactory::Create(ShipEventType eventType, const std::string& eventId, const Ref<Object>& target) {
    ShipEventDefinition type = GetDefinition(eventType);
    auto event = std::make_shared<ShipEvent>(eventId, eventType, "", "", Sprite::Load(type.icon), type.Priority, target, type.IsUrgent, type.Category, type.AttentionStyle, type.InitialCountdownSeconds);
    // The words were left empty above, so they are set in one place for a new event and for a
    // change of language.
    Localize(*event);
    return event;
}

void ShipEventFactory::Localize(ShipEvent& event) {
    // Fire gives "ShipEvents/Fire/Title" and "ShipEvents/Fire/Description".
    const std::string terms = std::string("ShipEvents/") + GetDefinition(event.EventType).name;
    event.Title = Language::Text(terms + "/Title");
    event.ShortDescription = Language::Text(terms + "/Description");
}
