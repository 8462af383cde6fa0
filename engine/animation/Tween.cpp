/*
 * Runs values along eased ways over time and lets several of them play as one sequence. A handle
 * shares its TweenState with the running list; the setters only store settings there, and Advance
 * adds the frame's seconds to a clock, which RunTo turns into begin, Apply and the callbacks. A
 * sequence is itself a TweenState whose Apply moves its members, forwards or back, so members
 * leave the running list and hang on their sequence alone. Callbacks may start or kill tweens on
 * the way, so loops work on copies and look at `done` again.
 */
#include "engine/animation/Tween.h"

#include <algorithm>
#include <utility>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/math/Spline.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"

struct TweenState {
    Ref<Entity> target;
    bool hasTarget = false;
    std::function<void(bool)> begin;
    // Gets the shaped way, which can leave 0 to 1 when the ease overshoots or the loop kind is
    // GoOn.
    std::function<void(float)> apply;
    std::function<void()> restore;   // what a kill on the way puts back
    std::function<void()> onStart, onStep, onComplete;
    float duration = 0, delay = 0, overshoot = 1.70158f;
    float clock = 0;     // s since it was made
    float elapsed = 0;   // all rounds, without the delay
    int rounds = 1;
    LoopKind loop = LoopKind::Restart;
    Ease ease = Ease::Default;
    Curve curve;
    TweenTime time = TweenTime::Game;
    // `done` is taken back by RunBack and Rewind when a sequence replays its members; `killed` is
    // for good. `begun` outlasts a rewind, so the start value is read only once. `owned` means
    // that a sequence moves it and Advance must not.
    bool relative = false, begun = false, done = false, killed = false, paused = false, owned = false;

    // Holds either a tween or a call; MoveMembers takes whatever has no tween for a call.
    struct Member {
        float at;
        std::shared_ptr<TweenState> tween;
        std::function<void()> call;
    };
    std::vector<Member> members;   // of a sequence, by time
    int round = 0;                 // and where in it the sequence is; -1 before its start
    // Seconds into the round, not mirrored on a way back. It starts at -1 because a call fires
    // only when its time is later than the old place, and one at 0 must fire too.
    float place = -1;

    float Shape(float t) const { return curve.keys.empty() ? Eased(ease, t, overshoot) : curve.At(t); }

    // Infinity keeps RunTo from ever seeing a last step in an endless tween.
    float Whole() const { return rounds < 0 ? Infinity : duration * static_cast<float>(rounds); }

    // Where the value stands after this much time.
    void Apply(float at) {
        if (!members.empty()) return ApplyMembers(at);
        if (!apply) return;
        // With a duration of 2 and 3 rounds, 5 s is round 2 at t = 0.5. A tween without length
        // stands at the end of its last round at once.
        float round = duration > 0 ? std::floor(at / duration) : static_cast<float>(rounds);
        // At the very end, 6 s, the division gives round 3. Held at 2, t comes out as 1; otherwise
        // the tween would finish on the start value of a round that doesn't exist.
        if (rounds > 0) round = std::min(round, static_cast<float>(rounds - 1));
        float t = duration > 0 ? at / duration - round : 1;
        if (loop == LoopKind::ThereAndBack && std::fmod(round, 2.0f) != 0) t = 1 - t;
        // GoOn adds whole rounds after shaping: halfway through round 2 it gives Shape(0.5) + 2.
        apply(Shape(t) + (loop == LoopKind::GoOn ? round : 0));
    }

    void Add(Member member) {
        // Behind those of the same time, so that equal members run and write in the order they
        // were added.
        auto after = std::upper_bound(members.begin(), members.end(), member.at, [](float at, const Member& other) { return at < other.at; });
        members.insert(after, std::move(member));
    }

    // Goes on round by round, so that a long frame leaves nothing out.
    void ApplyMembers(float at) {
        // The round to end up in, capped like in Apply so that the end belongs to the last round.
        float wanted = duration > 0 ? std::floor(at / duration) : 0;
        if (rounds > 0) wanted = std::min(wanted, static_cast<float>(rounds - 1));
        // Each round is played to its end before the next, so its calls fire even if one frame
        // spans several rounds. A call may kill the sequence, hence the look at `done`.
        while (!done && static_cast<float>(round) < wanted) {
            MoveMembers(duration);
            ++round;
            // The way back starts from the turning point, so a call lying right on it isn't made
            // twice. The other kinds start afresh from -1, and calls at 0 fire again.
            if (loop == LoopKind::ThereAndBack) place = 0;
            else RewindMembers();
        }
        // Only when this sequence is itself a member and its parent goes back: leaves the round
        // through its start and enters the one before at its end.
        while (!done && static_cast<float>(round) > wanted) {
            MoveMembers(0);
            --round;
            place = duration;
        }
        if (!done) MoveMembers(Clamp(at - wanted * duration, 0.0f, duration));
    }

    // To a moment of this round. Members later in time write last; on the way back they write first.
    void MoveMembers(float to) {
        // The place is stored before any member runs, and mirrored only afterwards.
        float from = std::exchange(place, to);
        // In odd rounds time is reflected: with a duration of 10, going from 2 to 3 moves the
        // members from 8 back to 7.
        if (loop == LoopKind::ThereAndBack && round % 2) from = duration - from, to = duration - to;
        if (to >= from) {
            for (size_t i = 0; i < members.size() && members[i].at <= to && !done; ++i) {
                // A copy, since a call may add members to this sequence and so move the vector's
                // contents.
                Member member = members[i];
                // Tweens are told the time on each move and ignore it when done; a call fires only
                // if its time lies after `from` and not after `to`.
                if (member.tween) member.tween->RunTo(to - member.at);
                else if (member.at > from) member.call();
            }
        } else {
            for (size_t i = members.size(); i-- > 0 && !done;) {
                Member member = members[i];
                // The mirror image: a call fires if its time lies before `from` and not before
                // `to`.
                if (member.tween) member.tween->RunBack(to - member.at);
                else if (member.at < from && member.at >= to) member.call();
            }
        }
    }

    void RewindMembers() {
        place = -1;
        // From the last to the first, so that where two members move the same thing, the earlier
        // one's start value is written last and stays.
        for (size_t i = members.size(); i-- > 0;) {
            if (members[i].tween) members[i].tween->Rewind();
        }
    }

    // Back to `at` seconds after its start, delay included.
    void RunBack(float at) {
        at = std::max(at - delay, 0.0f);
        // A member that hasn't begun has nothing to undo. One that ended earlier than this moment
        // stays at its end: with a length of 1 s, a step back to 1.5 s does nothing.
        if (killed || !begun || at >= elapsed || (hasTarget && !target)) return;
        // Lets it end again, with its onComplete, when the sequence comes forward once more.
        done = false;
        Apply(elapsed = at);
        if (onStep) onStep();
    }

    // To its start, without any calls.
    void Rewind() {
        if (killed || !begun || (hasTarget && !target)) return;
        done = false;
        elapsed = 0;
        round = 0;
        // A plain tween writes its start value; a sequence hands the rewind on to its members.
        if (members.empty()) Apply(0);
        else RewindMembers();
    }

    // Brings the tween to `at` seconds after its start, delay included.
    void RunTo(float at) {
        // Until the delay is over nothing happens, not even reading the start value.
        if (done || killed || at < delay) return;
        if (hasTarget && !target) {
            done = true;
            return;
        }
        at -= delay;
        // Once in its life, also when a sequence plays it again. The start value is read before
        // onStart is called, so what onStart changes in the value doesn't count as the start.
        if (!begun) {
            begun = true;
            if (begin) begin(relative);
            if (onStart) onStart();
        }
        float whole = Whole();
        bool last = at >= whole;
        // Cut to the whole length, so that a frame reaching too far still lands on the end value.
        elapsed = last ? whole : at;
        Apply(elapsed);
        if (onStep) onStep();
        // Apply or onStep may have killed the tween or completed it; then onComplete isn't called
        // from here.
        if (done || !last) return;
        // Set before the call, so that inside onComplete the tween is no longer active and killing
        // it there does nothing.
        done = true;
        if (onComplete) onComplete();
    }
};

namespace {

std::vector<std::shared_ptr<TweenState>> running;   // in order of starting: the later one writes last

const EngineHook clear(Engine::Moment::ClearState, Tweens::Clear);

// Ignores an empty handle, so that chained setters need no check of their own.
template <class Change>
Tween& With(Tween& tween, TweenState* state, Change change) {
    if (state) change(*state);
    return tween;
}

}

bool Tween::Active() const { return state && !state->done && (!state->hasTarget || state->target); }

Tween& Tween::SetEase(Ease ease, float overshoot) {
    // Drops the curve, because Shape would prefer it to the ease.
    return With(*this, state.get(), [&](TweenState& s) { s.ease = ease, s.overshoot = overshoot, s.curve = {}; });
}
Tween& Tween::SetEase(Curve curve) {
    return With(*this, state.get(), [&](TweenState& s) { s.curve = std::move(curve); });
}
Tween& Tween::SetDelay(float seconds) {
    return With(*this, state.get(), [&](TweenState& s) { s.delay = seconds; });
}
Tween& Tween::SetLoops(int rounds, LoopKind kind) {
    return With(*this, state.get(), [&](TweenState& s) { s.rounds = rounds == 0 ? 1 : rounds, s.loop = kind; });
}
Tween& Tween::SetRelative(bool on) {
    return With(*this, state.get(), [&](TweenState& s) { s.relative = on; });
}
Tween& Tween::SetTime(TweenTime time) {
    return With(*this, state.get(), [&](TweenState& s) { s.time = time; });
}
Tween& Tween::SetTarget(Ref<Entity> target) {
    // `hasTarget` remembers that there was a target, which tells one that has died from none at
    // all.
    return With(*this, state.get(), [&](TweenState& s) { s.target = target, s.hasTarget = static_cast<bool>(target); });
}
Tween& Tween::OnStart(std::function<void()> call) {
    return With(*this, state.get(), [&](TweenState& s) { s.onStart = std::move(call); });
}
Tween& Tween::OnStep(std::function<void()> call) {
    return With(*this, state.get(), [&](TweenState& s) { s.onStep = std::move(call); });
}
Tween& Tween::OnComplete(std::function<void()> call) {
    return With(*this, state.get(), [&](TweenState& s) { s.onComplete = std::move(call); });
}

void Tween::Kill(bool complete) {
    if (!Active()) return;
    // Holds the state on its own, as a callback may assign something else to this very handle.
    auto tween = state;
    if (!complete) {
        tween->done = tween->killed = true;
        if (tween->begun && tween->restore) tween->restore();
        return;
    }
    // An endless loop ends its present leg.
    if (tween->rounds < 0) tween->rounds = static_cast<int>(tween->duration > 0 ? tween->elapsed / tween->duration : 0) + 1;
    tween->RunTo(tween->delay + tween->Whole());
}

void Tween::Pause(bool on) {
    if (state) state->paused = on;
}
float Tween::Duration() const { return state ? state->duration : 0; }
float Tween::Elapsed() const { return state ? state->elapsed : 0; }

// --- Sequences

TweenSequence::TweenSequence() : Tween(Tweens::Make(nullptr, 0, nullptr, nullptr)) { SetEase(Ease::Linear); }

TweenSequence& TweenSequence::Insert(float at, Tween tween) {
    if (!tween.state) return *this;
    // From now on Advance skips it and takes it off the list; the sequence keeps it alive.
    tween.state->owned = true;
    state->Add({at, tween.state, nullptr});
    // Measured now: a delay or loops set on the tween afterwards don't lengthen the sequence. At 1
    // s, a delay of 0.5 and two rounds of 2 s end at 5.5.
    float length = tween.state->delay + tween.state->Whole();
    // An endless member adds no length, so the sequence can end before it does.
    if (std::isfinite(length)) state->duration = std::max(state->duration, at + length);
    return *this;
}
// `last` is the old end, where this one begins; Join puts its tween at the same time.
TweenSequence& TweenSequence::Append(Tween tween) { return Insert(last = state->duration, tween); }
TweenSequence& TweenSequence::Join(Tween tween) { return Insert(last, tween); }
TweenSequence& TweenSequence::AppendPause(float seconds) {
    // Moves `last` behind the pause, so a Join that follows starts there.
    last = state->duration += seconds;
    return *this;
}
// Leaves `last` alone: a Join after it still goes beside the last appended tween or pause.
TweenSequence& TweenSequence::AppendCall(std::function<void()> call) { return InsertCall(state->duration, std::move(call)); }
TweenSequence& TweenSequence::InsertCall(float at, std::function<void()> call) {
    state->Add({at, nullptr, std::move(call)});
    state->duration = std::max(state->duration, at);
    return *this;
}

// --- Making them

Tween Tweens::Make(Ref<Entity> target, float duration, std::function<void(bool)> begin, std::function<void(float)> apply) {
    auto state = std::make_shared<TweenState>();
    state->duration = std::max(duration, 0.0f);
    state->begin = std::move(begin);
    state->apply = std::move(apply);
    // On the list at once, but `begin` waits for an Advance, so settings chained to the returned
    // handle still count.
    running.push_back(state);
    Tween tween(state);
    tween.SetTarget(target);
    return tween;
}

Tween Tweens::Wait(float seconds, std::function<void()> then) { return Make(nullptr, seconds, nullptr, nullptr).OnComplete(std::move(then)); }

namespace {

// In a physics step a body travels there, and so touches what is on its way.
void Put(Object& object, Vector3 position) {
    Ref<Body> body = Time::InPhysicsStep() ? object.Get<Body>() : nullptr;
    if (body && body->Kind() != BodyKind::Static) body->MoveTo(position);
    else object.SetPosition(position);
}

}

Tween Tweens::Move(Ref<Object> object, Vector3 goal, float duration) {
    return To(object, [object] { return object->Position(); }, [object](Vector3 now) { Put(*object, now); }, goal, duration);
}

Tween Tweens::MoveX(Ref<Object> object, float goal, float duration) {
    return To(
        object, [object] { return object->Position().x; },
        [object](float now) {
            // Read anew on each step, so that y and z stay free for others to move.
            const Vector3 position = object->Position();
            Put(*object, {now, position.y, position.z});
        },
        goal, duration);
}

Tween Tweens::MoveLocal(Ref<Object> object, Vector3 goal, float duration) {
    return To(object, [object] { return object->LocalPosition(); }, [object](Vector3 now) { object->SetLocalPosition(now); }, goal, duration);
}

namespace {

// Inside 0 to 1 an absolute turn takes Slerp. Beyond it, when the ease overshoots, it goes on by
// angles: from 350 to 10, `by` is 20 and t = 1.1 gives 372. A relative turn always counts by
// angles, so 720 really is two turns.
struct Turn {
    Quaternion from, to;
    Vector3 angles, by;
    bool relative = false;

    Quaternion At(float t) const {
        if (relative) return Quaternion::Euler(angles + by * t);
        return t < 0 || t > 1 ? Quaternion::Euler(angles + by * t) : Slerp(from, to, t);
    }
};

Tween RotateBy(Ref<Object> object, Vector3 goal, float duration, bool local) {
    // Shared, because `begin` fills it and `apply` reads it, and each is a closure of its own.
    auto turn = std::make_shared<Turn>();
    return Tweens::Make(
        object, duration,
        [=](bool relative) {
            turn->from = local ? object->LocalRotation() : object->Rotation();
            turn->angles = turn->from.ToEuler();
            turn->relative = relative;
            turn->to = Quaternion::Euler(goal);
            turn->by = relative ? goal : Vector3(DeltaAngle(turn->angles.x, goal.x), DeltaAngle(turn->angles.y, goal.y), DeltaAngle(turn->angles.z, goal.z));
        },
        [=](float t) {
            if (local) object->SetLocalRotation(turn->At(t));
            else object->SetRotation(turn->At(t));
        });
}

}

Tween Tweens::Rotate(Ref<Object> object, Vector3 goal, float duration) { return RotateBy(object, goal, duration, false); }
Tween Tweens::RotateLocal(Ref<Object> object, Vector3 goal, float duration) { return RotateBy(object, goal, duration, true); }

Tween Tweens::Scale(Ref<Object> object, Vector3 goal, float duration) {
    return To(object, [object] { return object->LocalScale(); }, [object](Vector3 now) { object->SetLocalScale(now); }, goal, duration);
}

Tween Tweens::Path(Ref<Object> object, std::vector<Vector3> points, float duration, bool facing) {
    auto way = std::make_shared<Spline>();
    return Make(
        object, duration,
        [=, points = std::move(points)](bool) {
            *way = Spline(points);
            // The way begins where the object stands when the delay is over. The points are taken
            // as they are, even if the tween is set relative.
            way->knots.insert(way->knots.begin(), {object->Position()});
        },
        [=](float t) {
            Vector2 ahead = way->Direction(t);
            // Where the way has no direction the object keeps its angle.
            if (facing && ahead.LengthSquared() > 0) object->SetAngle(AngleOf(ahead));
            Put(*object, way->At(t));
        });
}

namespace {

enum class Part { Position, Rotation, Scale };

Vector3 Get(Object& object, Part part) {
    switch (part) {
        case Part::Position: return object.LocalPosition();
        case Part::Rotation: return object.LocalEulerAngles();
        default: return object.LocalScale();
    }
}

void SetPart(Object& object, Part part, Vector3 value) {
    switch (part) {
        case Part::Position: object.SetLocalPosition(value); break;
        case Part::Rotation: object.SetLocalEulerAngles(value); break;
        default: object.SetLocalScale(value);
    }
}

}

// Adds an offset that is zero at the end to one part of the object's pose. Each frame the last offset is taken off
// first, so that others may move the object meanwhile.
static Tween Swing(Ref<Object> object, Part part, float duration, std::function<Vector3(float)> offset,
                   std::shared_ptr<TweenState> (*stateOf)(Tween&)) {
    // The offset now contained in the pose; the steps and `restore` must share the same one.
    auto added = std::make_shared<Vector3>();
    auto put = [=](Vector3 now) {
        // With 1 added and the object since moved to 7, a new offset of 0.5 gives 7 - 1 + 0.5 =
        // 6.5: the other's movement survives.
        SetPart(*object, part, Get(*object, part) - *added + now);
        *added = now;
    };
    // Zero is forced at the end, as a shake that doesn't fade has no zero of its own there before
    // the last point.
    Tween tween = Tweens::Make(object, duration, nullptr, [=](float t) { put(t >= 1 ? Vector3() : offset(t)); });
    tween.SetEase(Ease::Linear);
    // A kill on the way takes the last offset off again; the object may already be gone.
    stateOf(tween)->restore = [=] {
        if (object) put({});
    };
    return tween;
}

static std::function<Vector3(float)> Punch(Vector3 strength, int vibrations, float elasticity) {
    return [=](float t) {
        // Half waves that shrink towards the end: 10 vibrations cross zero every tenth of the way,
        // and the first peak, near t = 0.05, reaches about 0.95 of the strength.
        float wave = std::sin(t * static_cast<float>(vibrations) * Pi) * (1 - t);
        // Elasticity scales only the swing to the far side; at 0 the object never passes its
        // resting place.
        return strength * (wave < 0 ? wave * elasticity : wave);
    };
}

static std::function<Vector3(float)> Shake(Vector3 strength, int vibrations, float duration, float randomness, bool fading) {
    // 10 vibrations a second for 0.5 s make 5 steps and 6 points. At least 2 steps are needed to
    // have a point between the ends.
    int steps = std::max(2, RoundToInt(static_cast<float>(vibrations) * std::max(duration, 0.1f)));
    std::vector<Vector3> points(static_cast<size_t>(steps) + 1);
    float angle = Random::Range(0.0f, 360.0f);
    // The first and last points stay zero, so it starts and ends at rest.
    for (size_t i = 1; i + 1 < points.size(); ++i) {
        // Roughly opposite to the last side, off by up to `randomness` degrees.
        angle += 180 + Random::Range(-randomness, randomness);
        Vector2 side = Direction(angle);
        points[i] = {side.x * strength.x, side.y * strength.y, Random::Range(-1.0f, 1.0f) * strength.z};
    }
    return [=](float t) {
        float place = t * static_cast<float>(steps);
        // Stops one short of the last point, so that i + 1 exists at t = 1 too.
        auto i = std::min(static_cast<size_t>(place), points.size() - 2);
        return Lerp(points[i], points[i + 1], place - static_cast<float>(i)) * (fading ? 1 - t : 1);
    };
}

// Takes `duration` from the method it is used in. The lambda stands inside a member of Tweens, a
// friend of Tween, and so may reach the private state that Swing, a free function, can't.
#define SWING(object, part, offset) Swing(object, Part::part, duration, offset, [](Tween& tween) { return tween.state; })
Tween Tweens::PunchPosition(Ref<Object> object, Vector3 strength, float duration, int vibrations, float elasticity) {
    return SWING(object, Position, Punch(strength, vibrations, elasticity));
}
Tween Tweens::PunchRotation(Ref<Object> object, Vector3 strength, float duration, int vibrations, float elasticity) {
    return SWING(object, Rotation, Punch(strength, vibrations, elasticity));
}
Tween Tweens::PunchScale(Ref<Object> object, Vector3 strength, float duration, int vibrations, float elasticity) {
    return SWING(object, Scale, Punch(strength, vibrations, elasticity));
}
Tween Tweens::ShakePosition(Ref<Object> object, Vector3 strength, float duration, int vibrations, float randomness, bool fading) {
    return SWING(object, Position, Shake(strength, vibrations, duration, randomness, fading));
}
Tween Tweens::ShakeRotation(Ref<Object> object, Vector3 strength, float duration, int vibrations, float randomness, bool fading) {
    return SWING(object, Rotation, Shake(strength, vibrations, duration, randomness, fading));
}
#undef SWING

// --- All of them

int Tweens::Kill(Ref<Entity> target, bool complete) {
    int count = 0;
    // Over a copy, since completing runs callbacks that may start tweens and so change the list.
    for (const auto& state : std::vector(running)) {
        if (!state->hasTarget || state->target != target || state->done) continue;
        Tween(state).Kill(complete);
        ++count;
    }
    return count;
}

void Tweens::KillBelow(Object& top) {
    for (const auto& state : std::vector(running)) {
        if (!state->hasTarget || state->done || !state->target) continue;
        Entity* target = state->target.get();
        // A tween can aim at a component or at an object; a component counts by the object it sits
        // on. Other targets are passed over.
        auto* component = dynamic_cast<Component*>(target);
        auto* object = component ? component->object : dynamic_cast<Object*>(target);
        if (object && object->IsBelow(top)) Tween(state).Kill();
    }
}

void Tweens::Advance(TweenTime time, float seconds) {
    // Those that are started on the way begin in the next frame.
    for (size_t i = 0, count = running.size(); i < count; ++i) {
        // Its own pointer, because an append may move the list's contents while this tween runs.
        auto state = running[i];
        if (state->done || state->owned || state->paused || state->time != time) continue;
        // Runs through the delay as well, but stands still while paused.
        state->clock += seconds;
        try {
            state->RunTo(state->clock);
        } catch (const std::exception& error) {
            Log::Exception(error, state->target.get());
            // One that throws is ended, and the others still get their turn.
            state->done = true;
        }
    }
    // Erased only after the loop, so the indices hold while tweens run.
    std::erase_if(running, [](const auto& state) { return state->done || state->owned; });
}

// Puts nothing back and calls nothing; handles still hold their states, but nothing advances them.
void Tweens::Clear() { running.clear(); }
