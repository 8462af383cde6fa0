#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/enemies/minds/paths/PathTask.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"

// Ships that come to a planet and leave it. Elsewhere these tasks fail.

class PlanetFlight : public PathTask {
protected:
    bool OverAPlanet() const { return SpamPozNaPlanecie::instance && agent && Paths::Active(); }
    bool Arrived() const { return agent->ReachedEndOfPath() && agent->ReachedDestination(); }
};

class LeceDoKrawedziSwiata : public PlanetFlight {
public:
    void OnStart() override {
        if (OverAPlanet()) GoTo(SpamPozNaPlanecie::instance->PozycjaPozaMapaLeftTopRight());
    }
    TaskStatus OnUpdate() override {
        if (!OverAPlanet()) return TaskStatus::Failure;
        if (!Arrived()) return TaskStatus::Running;
        Log::Message("Dolecialem na miejsce", tree);
        return TaskStatus::Success;
    }
};

// Looks for a place to land that it can reach. While there is none it waits beyond the edge.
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
        if (searchFailed || !OverAPlanet()) return TaskStatus::Failure;
        if (!ZnalazlPozycjeiLeve || agent->SearchPending() || !(agent->ReachedEndOfPath() || agent->ReachedDestination())) return TaskStatus::Running;
        Log::Message("Dolecialem na miejsce", tree);
        return TaskStatus::Success;
    }

private:
    Routine Search() {
        constexpr float Near = 3;              // a path that ends there leads to the place
        while (OverAPlanet()) {
            const std::vector<Vector3>& places = *SpamPozNaPlanecie::instance->PozycjeNaPowierzchniDlaStatku();
            if (places.empty()) break;
            Vector3 place = Random::Of(places);
            std::shared_ptr<Path> path = Get<PathSeeker>()->StartPath(Position().XY(), place.XY());
            while (!path->Done() && OverAPlanet()) co_await NextFrame();
            if (!OverAPlanet()) break;
            if (!path->error && !path->points.empty() && Distance(path->points.back(), place.XY()) < Near) {
                GoTo(place);
                ZnalazlPozycjeiLeve = true;
                Log::Message("Znalazlem pozycje", tree);
                co_return;
            }
            GoTo(SpamPozNaPlanecie::instance->PozycjaPozaMapaLeftTopRight());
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
