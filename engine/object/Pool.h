#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/object/Object.h"

// Objects that are used again instead of being made and destroyed. Components hear OnTaken (after they were enabled) and
// OnGivenBack; their fields keep their values in between, so they reset themselves.
class Pool {
public:
    struct Limits {
        int live = 0;         // instances at most; then the oldest live one is used again. 0: no limit
        int unused = 0;       // kept at most; the rest is culled. 0: all
        float cullEvery = 0;  // s of game time
        int cullAtMost = 1;   // each time
    };

    const std::string name;

    explicit Pool(std::string name);
    Ref<Object> Self() const { return self; }   // the pool's own object: parent of what it holds

    Ref<Object> Take(Ref<Object> source, Vector3 position, const Quaternion& rotation = {}, Ref<Object> parent = nullptr);
    Ref<Object> Take(Ref<Object> source, Ref<Object> parent = nullptr);   // at the source's local pose
    // After `delay` seconds of game time; a thing that was taken anew meanwhile stays. Foreign objects are refused.
    bool GiveBack(Ref<Object> object, float delay = 0);
    bool Gave(Ref<Object> object) const;           // it is out and came from here
    int Count(Ref<Object> source) const;           // out, made from this template
    void Fill(Ref<Object> source, int count);      // so many unused ones in advance, those it has included
    void Limit(Ref<Object> source, Limits limits);
    void ReturnAll();
    void Empty();                                  // destroys the unused ones

private:
    friend class Pools;
    struct Kind {
        Ref<Object> source;
        std::vector<Ref<Object>> unused, out;   // out: oldest first
        Limits limits;
        double nextCull = 0;
    };
    struct Return {
        Ref<Object> object;
        int use;
        double at;
    };
    struct Out {
        int source;   // id of the template
        int use;      // counts up at every taking
    };
    Ref<Object> Prepare(Kind& kind);
    Kind& KindOf(const Ref<Object>& source);
    Ref<Object> HandOut(Kind& kind, const Ref<Object>& object);
    void Tick();

    Ref<Object> self;
    std::unordered_map<int, Kind> kinds;
    std::unordered_map<int, Out> taken;   // by the object's id
    std::vector<Return> returns;
    int uses = 0;
};

class Pools {
public:
    static Pool* Find(const std::string& name);   // none when missing, which is normal
    static Pool& Get(const std::string& name);    // made when missing
    static void Destroy(const std::string& name);   // with all it gave out; stays registered until the frame ends
    static Pool* Of(const Ref<Object>& object);   // the pool that gave it out
    static void Tick();                           // delayed returns, culling, destroyed pools; once a frame
    static void Clear();
};

// Back to its pool, or, for an object that no pool gave out, destroyed.
void GiveBackOrDestroy(Ref<Object> object, float delay = 0);
