#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/data/Set.h"
#include "engine/data/Shared.h"
#include "engine/data/Text.h"
#include "engine/object/Component.h"

struct AchievementState;

// A chain of bombs that set each other off. Enough of them in one visit to a planet make an achievement.
class BombCascade {
public:
    static inline std::shared_ptr<BombCascade> Current;   // whose blast is at work now; may be none

    // Until its end, `now` is the current one.
    class Scope {
    public:
        explicit Scope(std::shared_ptr<BombCascade> now) : previous(std::exchange(Current, std::move(now))) {}
        ~Scope() { Current = std::move(previous); }
        Scope(const Scope&) = delete;

    private:
        std::shared_ptr<BombCascade> previous;
    };

    BombCascade();
    void Exploded(const std::string& bomb);                        // each counts once
    static Scope Blast(Object& source);                            // counts the bomb, if it is one; what it hits until the scope's end belongs to its chain
    static std::shared_ptr<BombCascade> From(Object& source);      // the bomb's own chain, else the current one, else a new one
    static bool IsBomb(const Object& source);                      // it is one, or a part of one
    static void Inherit(Object& spawned, std::shared_ptr<BombCascade> cascade);   // a bomb belongs to this chain from now on

private:
    Set<std::string> bombs;
    const Shared<AchievementState> achievements;                   // to which it counts, in which visit
    Text visit;
};

// Makes its object a bomb.
class BombCascadeMember : public Component {
public:
    std::shared_ptr<BombCascade> Cascade;   // the chain it belongs to; may be none
    std::string BombId;
    void OnEnable();
};
