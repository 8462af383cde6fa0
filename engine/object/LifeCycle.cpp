/*
 * Takes components from creation to deletion and calls their callbacks on the way. Activate sets
 * the active flags and enables what came on, which queues it in toStart; RunStarts calls Start
 * once and joins the component to the phase lists that Run walks. Destroy queues in doomed, and
 * DestroyMarked ends what is due and deletes it through Release. A callback may switch, make or
 * destroy others, so lists are swapped out or walked by index, flags are set before the call, and
 * Refs are tested again after it.
 */
#include "engine/object/LifeCycle.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/data/Log.h"
#include "engine/scene/Scene.h"
#include "engine/time/DelayedCalls.h"
#include "engine/time/Time.h"

namespace {

// All live components of one type that have a phase's callback, in the order in which they joined.
struct Members {
    Type::Handler handler = nullptr;
    // A component's places[phase] is its index in this list, or -1 once it has left; whoever moves
    // an entry must correct that.
    std::vector<Component*> list;   // none: left while the list was being walked or since the last tidying
    int gone = 0;
};

// For each phase, the lists of the types that ever had members, in the types' order.
std::map<int, Members> lists[LifeCycle::PhaseCount];
// Indexed by phase, so the order must be that of LifeCycle::Phase.
constexpr Callback PhaseCallback[] = {Callback::PhysicsStep, Callback::Update, Callback::LateUpdate};

std::vector<Ref<Component>> toStart;

struct Doomed {
    Ref<Object> object;
    Ref<Component> component;
    double at;   // game time
};
std::vector<Doomed> doomed;
std::vector<Component*> deadComponents;
std::vector<Object*> deadObjects;

}

void CallGuarded(Component& component, Type::Handler handler, void* argument) {
    try {
        handler(&component, argument);
    } catch (const std::exception& error) {
        // The handler may have destroyed its own component; the memory stays until Release, so it
        // can still be logged.
        Log::Exception(error, &component);
    }
}

// --- Coming alive

void LifeCycle::SetActiveBelow(Object& object, bool parentActive, std::vector<Object*>& changed) {
    bool active = parentActive && object.activeSelf && !object.isTemplate;
    // The flag follows from the parent's, so where it doesn't change, nothing below can change
    // either and the walk stops.
    if (active == object.active) return;
    object.active = active;
    changed.push_back(&object);
    for (Object* child : object.children) SetActiveBelow(*child, active, changed);
}

// Everything is created before anything is enabled, so an OnEnable finds the others that came on
// with it created, whatever their order. The sort is stable: components of equal order keep the
// order of the tree, parents first.
void LifeCycle::Activate(const std::vector<Object*>& tops) {
    std::vector<Object*> changed;
    for (Object* top : tops) SetActiveBelow(*top, !top->parent || top->parent->active, changed);
    std::vector<Ref<Component>> fresh;
    for (Object* object : changed) {
        for (Component* component : object->components) fresh.emplace_back(component);
    }
    if (fresh.empty()) return;
    auto earlier = [](const Ref<Component>& a, const Ref<Component>& b) { return a->engineSide.type->order < b->engineSide.type->order; };
    if (!std::is_sorted(fresh.begin(), fresh.end(), earlier)) std::stable_sort(fresh.begin(), fresh.end(), earlier);
    for (const Ref<Component>& component : fresh) {
        // An earlier created call may have switched this one's object off again: then it is created later.
        if (component && component->object->active) Create(*component);
    }
    for (const Ref<Component>& component : fresh) {
        if (component && component->object->active) EnableComponent(*component);
    }
}

void LifeCycle::Create(Component& component) {
    if (component.engineSide.created) return;
    // Set before the call, so that a component that switches itself on in OnCreate isn't created
    // twice.
    component.engineSide.created = true;
    if (Type::Handler handler = (*component.engineSide.type)[Callback::OnCreate]) CallGuarded(component, handler, nullptr);
}

void LifeCycle::EnableComponent(Component& component) {
    if (component.engineSide.live || !component.engineSide.enabled || component.engineSide.dying || !component.object->active) return;
    Create(component);
    if (component.engineSide.live || !component.engineSide.enabled || !component.object->active) return;   // its created call changed its mind
    component.engineSide.live = true;
    if (component.engineSide.started) {
        Join(component);
    } else if (!component.engineSide.waitsForStart) {
        // Stays set if the component goes off and on again before RunStarts, which keeps it from
        // being queued twice.
        component.engineSide.waitsForStart = true;
        toStart.emplace_back(&component);
    }
    if (Type::Handler handler = (*component.engineSide.type)[Callback::OnEnable]) CallGuarded(component, handler, nullptr);
}

void LifeCycle::DisableComponent(Component& component) {
    if (!component.engineSide.live) return;
    component.engineSide.live = false;
    Leave(component);
    if (Type::Handler handler = (*component.engineSide.type)[Callback::OnDisable]) CallGuarded(component, handler, nullptr);
}

void LifeCycle::Deactivate(Object& top) {
    std::vector<Object*> changed;
    SetActiveBelow(top, !top.dying && (!top.parent || top.parent->active), changed);
    std::vector<Ref<Component>> all;
    for (Object* object : changed) {
        for (Component* component : object->components) all.emplace_back(component);
    }
    for (const Ref<Component>& component : all) {
        if (!component || component->object->active) continue;
        DisableComponent(*component);
        if (component) Routines::StopAll(*component);   // it may have destroyed itself
    }
}

void LifeCycle::RunStarts() {
    // A start may make objects, whose starts then follow in the same round of the frame.
    for (int round = 0; round < 100 && !toStart.empty(); ++round) {
        // Swapped out, since a start may queue more. The limit of 100 rounds keeps starts that
        // endlessly make objects from holding up the frame; what is left waits for the next call.
        std::vector<Ref<Component>> now = std::exchange(toStart, {});
        // The sort reads through the Refs, so empty ones must go first.
        std::erase_if(now, [](const Ref<Component>& component) { return !component; });
        std::stable_sort(now.begin(), now.end(), [](const Ref<Component>& a, const Ref<Component>& b) {
            return a->engineSide.type->order < b->engineSide.type->order;
        });
        for (const Ref<Component>& component : now) {
            if (!component) continue;
            component->engineSide.waitsForStart = false;
            if (!component->engineSide.live || component->engineSide.started) continue;   // switched off meanwhile: it starts when it is on again
            component->engineSide.started = true;
            if (Type::Handler handler = (*component->engineSide.type)[Callback::Start]) CallGuarded(*component, handler, nullptr);
            // Joining only now keeps Update from coming before Start. If the start switched the
            // component off and on again, EnableComponent has joined it already, and Join passes
            // over phases that have a place.
            if (component && component->engineSide.live) Join(*component);
        }
    }
}

// --- Running

void LifeCycle::Join(Component& component) {
    for (int phase = 0; phase < PhaseCount; ++phase) {
        const Type& type = *component.engineSide.type;
        if (!type[PhaseCallback[phase]] || component.engineSide.places[phase] >= 0) continue;
        Members& members = lists[phase][type.number];
        members.handler = type[PhaseCallback[phase]];
        component.engineSide.places[phase] = static_cast<int>(members.list.size());
        members.list.push_back(&component);
    }
}

void LifeCycle::Leave(Component& component) {
    for (int phase = 0; phase < PhaseCount; ++phase) {
        int place = std::exchange(component.engineSide.places[phase], -1);
        if (place < 0) continue;
        Members& members = lists[phase][component.engineSide.type->number];
        // Emptied and not erased: the places of the others stay right, and Run may be in the
        // middle of this list.
        members.list[static_cast<size_t>(place)] = nullptr;
        ++members.gone;
    }
}

void LifeCycle::Run(Phase phase) {
    // A map's entries stay where they are, so a callback may add a type's first member during the
    // walk.
    for (auto& [type, members] : lists[phase]) {
        if (members.list.empty()) continue;
        // Those that join on the way are called from the next round on.
        size_t count = members.list.size();
        // The try encloses the inner loop, not each call. If the member at index 3 of 10 throws,
        // it is logged, i becomes 4 and the loop goes on from there.
        for (size_t i = 0; i < count;) {
            try {
                for (; i < count; ++i) {
                    if (Component* component = members.list[i]) members.handler(component, nullptr);
                }
            } catch (const std::exception& error) {
                Log::Exception(error, members.list[i++]);
            }
        }
        // Tidies once a quarter is gone: with 8 entries, 1 gone gives 4 < 8 and waits, while 2
        // give 8 and the list shrinks to 6.
        if (members.gone * 4 < static_cast<int>(members.list.size())) continue;
        size_t kept = 0;
        for (Component* component : members.list) {
            if (!component) continue;
            component->engineSide.places[phase] = static_cast<int>(kept);
            members.list[kept++] = component;
        }
        members.list.resize(kept);
        members.gone = 0;
    }
}

// --- Going

void Destroy(Ref<Object> object, float delay) {
    // Only queued; DestroyMarked does the work. A delay of 2 at game time 12.5 gives 14.5; zero or
    // less gives 0, which is due at the next call.
    if (object) doomed.push_back({object, nullptr, delay > 0 ? Time::NowExact() + delay : 0});
}

void Destroy(Ref<Component> component, float delay) {
    if (component) doomed.push_back({nullptr, component, delay > 0 ? Time::NowExact() + delay : 0});
}

void DestroyNow(Ref<Object> object) {
    if (object) LifeCycle::DestroyTree(*object);
}

void LifeCycle::DestroyMarked() {
    // Destroying may mark more; those go in the same frame.
    for (int round = 0; round < 100; ++round) {
        std::vector<Doomed> now;
        std::erase_if(doomed, [&now](const Doomed& one) {
            if (one.at > Time::NowExact()) return false;
            now.push_back(one);
            return true;
        });
        if (now.empty()) break;
        for (const Doomed& one : now) {
            if (one.object) DestroyTree(*one.object);
            if (one.component) DestroyComponent(*one.component);
        }
    }
    // Runs even with nothing due: DestroyNow, or a keeper that let go, may have left something to
    // delete.
    Release();
}

void LifeCycle::DestroyTree(Object& top) {
    if (top.dying) return;
    // First everything is switched off while all of it still stands, then it goes, parents first.
    std::vector<Object*> all{&top};
    for (size_t i = 0; i < all.size(); ++i) {
        all[i]->dying = true;
        all.insert(all.end(), all[i]->children.begin(), all[i]->children.end());
    }
    Deactivate(top);   // its own flag stays: components can tell this from a switch-off
    auto destroyComponents = [](Object& object) {
        for (size_t i = 0; i < object.components.size(); ++i) DestroyComponent(*object.components[i]);   // they stay listed
    };
    for (Object* object : all) destroyComponents(*object);
    // What callbacks made here on the way goes too.
    for (Object* object : all) {
        destroyComponents(*object);
        // Walked as a copy, because destroying a child detaches it. Those from the first pass are
        // dying already and return at once, so only new ones are treated.
        for (Object* child : std::vector<Object*>(object->children)) DestroyTree(*child);
    }
    top.Detach();
    for (Object* object : all) {
        object->EndLife();
        deadObjects.push_back(object);
    }
}

void LifeCycle::DestroyComponent(Component& component) {
    if (component.engineSide.dying) return;
    component.engineSide.dying = true;
    DisableComponent(component);
    Routines::StopAll(component);
    DelayedCalls::Cancel(component);
    if (component.engineSide.created) {
        if (Type::Handler handler = (*component.engineSide.type)[Callback::OnDestroy]) CallGuarded(component, handler, nullptr);
    }
    Object& object = *component.object;
    std::vector<std::pair<Object*, Vector3>> below;
    if (object.pose && object.pose == dynamic_cast<PoseSource*>(&component)) {   // its object stays where it is, and so do those that hang on it
        // Must be read while the pose is still set, and stored in the object before the pose goes.
        object.position = object.LocalPosition();
        object.pose = nullptr;
        for (Object* child : object.children) {
            if (child->pose && !object.dying) below.emplace_back(child, child->LocalPosition());
        }
    }
    component.EndLife();
    deadComponents.push_back(&component);
    // A dying object keeps its list, which DestroyTree is walking by index.
    if (object.dying) return;
    std::erase(object.components, &component);
    ++Object::componentsVersion;
    for (auto [child, place] : below) {
        child->pose->ParentChanged();
        child->SetLocalPosition(place);
    }
}

void LifeCycle::Release() {
    std::erase_if(deadComponents, [](Component* component) {
        // A component with keepers waits for a later call, and one such component holds back all
        // dead objects: of three, two are deleted, one stays, and no object goes.
        if (component->engineSide.keepers > 0) return false;
        delete component;
        return true;
    });
    // A routine that still runs may ask its component for the object.
    if (!deadComponents.empty()) return;
    for (Object* object : deadObjects) delete object;
    deadObjects.clear();
}
