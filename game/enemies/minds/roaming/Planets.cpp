#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/enemies/minds/paths/PathTask.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"

// Ships that come to a planet and leave it. Elsewhere these tasks fail.

class PlanetFlight : public PathTask {
protected:
    bool OverAPlanet() const { return SpamPozNaPlanecie::instance && agent && Paths::Active(); }
    bool Arrived() const { return agent->ReachedEndOfPath() && agent->ReachedDestination(); }
    void FlyTo(Vector3 place) {
        GoTo(place);
        held = Position();
        heldSince = Time::Now();
    }
    // s for which it hasn't got on: it hangs on some ground.
    float HeldFor() {
        if (Distance(Position(), held) > 1) {
            held = Position();
            heldSince = Time::Now();
        }
        return Time::Now() - heldSince;
    }

private:
    Vector3 held;
    float heldSince = 0;
};

class LeceDoKrawedziSwiata : public PlanetFlight {
public:
    void OnStart() override {
        edges = 0;
        if (OverAPlanet()) FlyTo(SpamPozNaPlanecie::instance->PozycjaPozaMapaLeftTopRight());
    }
    // Where it can't get on it tries another edge, and in the end it is gone when nobody looks.
    TaskStatus OnUpdate() override {
        constexpr float Patience = 4;          // s
        constexpr int MostEdges = 3;
        if (!OverAPlanet()) return TaskStatus::Failure;
        if (!Arrived()) {
            if (HeldFor() <= Patience) return TaskStatus::Running;
            if (++edges < MostEdges || MyFunction::Shared()->CzyWKamerze(Position())) {
                FlyTo(SpamPozNaPlanecie::instance->PozycjaPozaMapaLeftTopRight());
                return TaskStatus::Running;
            }
        }
        Log::Message("Dolecialem na miejsce", tree);
        return TaskStatus::Success;
    }

private:
    int edges = 0;                             // tried in vain
};

// Looks for a place to land that it can reach. While there is none it waits beyond the edge, and gives up in the end.
class PodlatujeNaPlanete : public PlanetFlight {
public:
    bool ZnalazlPozycjeiLeve = false;          // it has found one and flies there

    void OnStart() override {
        ZnalazlPozycjeiLeve = searchFailed = false;
        search = StartRoutine(Search());
    }
    void OnEnd() override {
        search.Stop();
        ZnalazlPozycjeiLeve = false;
    }
    TaskStatus OnUpdate() override {
        constexpr float Patience = 8;          // s
        if (searchFailed || !OverAPlanet()) return TaskStatus::Failure;
        if (!ZnalazlPozycjeiLeve || agent->SearchPending()) return TaskStatus::Running;
        if (!agent->ReachedEndOfPath() && !agent->ReachedDestination()) return HeldFor() > Patience ? TaskStatus::Failure : TaskStatus::Running;
        Log::Message("Dolecialem na miejsce", tree);
        return TaskStatus::Success;
    }

private:
    Routine Search() {
        constexpr float Near = 3;              // a path that ends there leads to the place
        constexpr int Tries = 12;
        for (int tries = 0; tries < Tries && OverAPlanet(); ++tries) {
            const std::vector<Vector3>& places = *SpamPozNaPlanecie::instance->PozycjeNaPowierzchniDlaStatku();
            if (places.empty()) break;
            Vector3 place = Random::Of(places);
            std::shared_ptr<Path> path = Get<PathSeeker>()->StartPath(Position().XY(), place.XY());
            while (!path->Done() && OverAPlanet()) co_await NextFrame();
            if (!OverAPlanet()) break;
            if (!path->error && !path->points.empty() && Distance(path->points.back(), place.XY()) < Near) {
                FlyTo(place);
                ZnalazlPozycjeiLeve = true;
                Log::Message("Znalazlem pozycje", tree);
                co_return;
            }
            if (tries == 0) GoTo(SpamPozNaPlanecie::instance->PozycjaPozaMapaLeftTopRight());
            co_await Seconds(3);
        }
        searchFailed = true;
    }
    RoutineHandle search;
    bool searchFailed = false;
};

DESCRIBE_FROM(PlanetFlight, PathTask)
DESCRIBE_FROM(LeceDoKrawedziSwiata, PlanetFlight)
DESCRIBE_FROM(PodlatujeNaPlanete, PlanetFlight)
