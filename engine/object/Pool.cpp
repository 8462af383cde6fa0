/*
 * Keeps objects for reuse, grouped by the template they were copied from, in pools registered by
 * name. Both ways of taking run through Prepare, which finds or copies an inactive object, and
 * HandOut, which books it in `taken` and in its kind's `out` list, switches it on and tells its
 * components. GiveBack undoes this and moves the object to `unused`. Callbacks run in the middle
 * of these steps and may give back, take or destroy objects, so the books are changed before the
 * callbacks and the references checked after them. Pools::Tick carries out delayed returns and
 * culling.
 */
#include "engine/object/Pool.h"

#include <algorithm>
#include <map>
#include <memory>
#include <utility>

#include "engine/animation/Tween.h"
#include "engine/time/Time.h"

namespace {

std::map<std::string, std::unique_ptr<Pool>> pools;

}

// `name` is declared before `self` and so is set first; the object's name is built from it because
// poolName has been moved from by then.
Pool::Pool(std::string poolName) : name(std::move(poolName)), self(Object::Create("Pool " + name)) {}

// Makes an empty entry on first use. The reference stays good while callbacks add further kinds,
// as an unordered_map does not move its elements.
Pool::Kind& Pool::KindOf(const Ref<Object>& source) {
    Kind& kind = kinds[source->Id()];
    kind.source = source;
    return kind;
}

// An unused one, or the oldest that is out when no more may live, or a new copy; switched off.
Ref<Object> Pool::Prepare(Kind& kind) {
    // Objects destroyed while they were out would otherwise count against the limit.
    std::erase_if(kind.out, [](const Ref<Object>& one) { return !one; });
    // With live = 3 and three out, the oldest goes through a full GiveBack, lands at the end of
    // `unused` and is normally the one taken from there just below.
    if (kind.limits.live > 0 && static_cast<int>(kind.out.size()) >= kind.limits.live) GiveBack(kind.out.front());
    while (!kind.unused.empty()) {
        Ref<Object> last = kind.unused.back();
        kind.unused.pop_back();
        if (last) return last;
    }
    return CopyInactive(kind.source, self);
}

Ref<Object> Pool::HandOut(Kind& kind, const Ref<Object>& object) {
    // Booked before SetActive, so that a component that gives the object back while being enabled
    // finds it as taken. The new use number tells this taking from earlier ones of the same
    // object.
    taken[object->Id()] = {kind.source->Id(), ++uses};
    kind.out.push_back(object);
    object->SetActive(true);
    if (!object || !Gave(object)) return nullptr;   // it gave itself back at once
    for (const Ref<Component>& component : object->GetAllBelow<Component>()) {
        if (component && component->ActiveAndEnabled()) component->Notify(Callback::OnTaken, this);
    }
    return object;
}

Ref<Object> Pool::Take(Ref<Object> source, Vector3 position, const Quaternion& rotation, Ref<Object> parent) {
    Kind& kind = KindOf(source);
    Ref<Object> object = Prepare(kind);
    // A reused object still has the parent and scale of its last use or of resting, so both are
    // set anew before it is switched on.
    object->SetParent(parent ? parent : self, false);
    object->SetLocalScale(source->LocalScale());
    object->SetPose(position, rotation);
    return HandOut(kind, object);
}

Ref<Object> Pool::Take(Ref<Object> source, Ref<Object> parent) {
    Kind& kind = KindOf(source);
    Ref<Object> object = Prepare(kind);
    object->SetParent(parent ? parent : self, false);
    object->SetLocalScale(source->LocalScale());
    object->SetLocalRotation(source->LocalRotation());
    object->SetLocalPosition(source->LocalPosition());
    return HandOut(kind, object);
}

bool Pool::Gave(Ref<Object> object) const { return object && taken.contains(object->Id()); }

bool Pool::GiveBack(Ref<Object> object, float delay) {
    if (!Gave(object)) return false;
    // A copy, because the entry is erased below while its source is still needed.
    Out out = taken[object->Id()];
    if (delay > 0) {
        returns.push_back({object, out.use, Time::NowExact() + delay});
        return true;
    }
    // Erased before the callbacks, so that a component that gives the object back again from
    // OnGivenBack gets false instead of starting a second return.
    taken.erase(object->Id());
    Kind& kind = kinds[out.source];
    std::erase(kind.out, object);
    for (const Ref<Component>& component : object->GetAllBelow<Component>()) {
        if (component && component->ActiveAndEnabled()) component->Notify(Callback::OnGivenBack, this);
    }
    // A callback may have destroyed it. It still counts as given back, but must not get into
    // `unused`.
    if (!object) return true;
    Tweens::KillBelow(*object);
    // After the callbacks, since these go to active components alone.
    object->SetActive(false);
    object->SetParent(self, false);
    kind.unused.push_back(object);
    return true;
}

// Dead references can stay in `out` until the next Prepare, so they are left out of the count. No
// source, or one never used here, gives 0.
int Pool::Count(Ref<Object> source) const {
    auto kind = source ? kinds.find(source->Id()) : kinds.end();
    if (kind == kinds.end()) return 0;
    return static_cast<int>(std::count_if(kind->second.out.begin(), kind->second.out.end(), [](const Ref<Object>& one) { return static_cast<bool>(one); }));
}

// The count is for the unused ones alone: with 3 unused and a count of 5 it makes 2 copies,
// however many are out.
void Pool::Fill(Ref<Object> source, int count) {
    Kind& kind = KindOf(source);
    while (static_cast<int>(kind.unused.size()) < count) kind.unused.push_back(CopyInactive(source, self));
}

void Pool::Limit(Ref<Object> source, Limits limits) { KindOf(source).limits = limits; }

void Pool::ReturnAll() {
    std::vector<Ref<Object>> out;   // who is told of it may take others
    for (const auto& [id, kind] : kinds) out.insert(out.end(), kind.out.begin(), kind.out.end());
    for (const Ref<Object>& object : out) GiveBack(object);
}

void Pool::Empty() {
    // The list is emptied before anything is destroyed, so no destroyed object can be handed out
    // from it.
    for (auto& [id, kind] : kinds) {
        for (const Ref<Object>& object : std::exchange(kind.unused, {})) ::Destroy(object);
    }
}

void Pool::Tick() {
    // Collected first and given back afterwards, because a callback may ask for another delayed
    // return and so add to `returns`.
    std::vector<Return> due;
    std::erase_if(returns, [&due](const Return& one) {
        if (one.at > Time::NowExact()) return false;
        due.push_back(one);
        return true;
    });
    for (const Return& one : due) {
        auto out = taken.find(one.object.Id());
        // Taken as use 7 and due in 2 s, but given back early and taken again as use 8: 7 is not
        // 8, so the old return lapses and the object stays out.
        if (one.object && out != taken.end() && out->second.use == one.use) GiveBack(one.object);
    }
    for (auto& [id, kind] : kinds) {
        if (kind.limits.unused <= 0 || Time::NowExact() < kind.nextCull) continue;
        kind.nextCull = Time::NowExact() + kind.limits.cullEvery;
        // With 10 unused, a limit of 4 and cullAtMost 3, the first culling leaves 7, the next 4,
        // and then it rests. A cullEvery of 0 culls at every tick.
        for (int i = 0; i < kind.limits.cullAtMost && static_cast<int>(kind.unused.size()) > kind.limits.unused; ++i) {
            ::Destroy(kind.unused.back());
            kind.unused.pop_back();
        }
    }
}

Pool* Pools::Find(const std::string& name) {
    auto found = pools.find(name);
    // A pool whose own object is gone counts as missing, even while it is still registered.
    return found == pools.end() || !found->second->self ? nullptr : found->second.get();
}

Pool& Pools::Get(const std::string& name) {
    if (Pool* pool = Find(name)) return *pool;
    // Replaces a dead pool of the same name that Tick has not removed yet; pointers to the old one
    // end here.
    return *(pools[name] = std::make_unique<Pool>(name));
}

void Pools::Destroy(const std::string& name) {
    Pool* pool = Find(name);
    if (!pool) return;
    for (auto& [id, kind] : pool->kinds) {
        // Those that are out may hang below other parents, so they are destroyed one by one; the
        // unused ones hang below `self`.
        for (const Ref<Object>& object : kind.out) ::Destroy(object);
    }
    ::Destroy(pool->self);
}

Pool* Pools::Of(const Ref<Object>& object) {
    for (const auto& [name, pool] : pools) {
        if (pool->Gave(object)) return pool.get();
    }
    return nullptr;
}

void Pools::Tick() {
    // Before the ticks, so that no pool works on with a destroyed object of its own.
    std::erase_if(pools, [](const auto& entry) { return !entry.second->self; });
    for (const auto& [name, pool] : pools) pool->Tick();
}

void Pools::Clear() { pools.clear(); }

// A pool is found only while the object is out of it.
void GiveBackOrDestroy(Ref<Object> object, float delay) {
    if (Pool* pool = Pools::Of(object)) pool->GiveBack(object, delay);
    else Destroy(object, delay);
}
