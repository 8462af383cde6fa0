#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/paths/PathTask.h"
#include "game/save/MyFunction.h"
#include "game/ship/layout/ShipRooms.h"

// Those who come for the player's ship. Its first path graph leads round the walls, the second one through them.

class BoardingTask : public PathTask {
public:
    Ref<ShipRooms> ShipRoomsSO;
    float CoIleGenerujPOozycje = 3;                // s
    void OnStart() override {
        Use(Outside);
        Approach();
    }

protected:
    static constexpr uint32_t Outside = 1, ThroughWalls = 2;
    virtual float Ring() const { return 1; }
    void Use(uint32_t graphs) { Get<PathSeeker>()->graphMask = graphs; }
    void Approach() { GoTo(OnRing(Vector3(ShipRoomsSO->PozycjaAtakuDlaWrogow()), Ring())); }
};

// Comes near first; when it can get no nearer, or after a while, it breaks in.
class AtakujStatek : public BoardingTask {
public:
    float RadoiusOkregu = 3, PoJakimCzasieBedePrzelatywalPrzezSciany = 10;   // units, s
    void OnStart() override {
        BoardingTask::OnStart();
        CzasOstatniegoPrzelotuPrzezSciane = 0;
        inside = false;
    }
    TaskStatus OnUpdate() override {
        CzasOstatniegoPrzelotuPrzezSciane += Time::Delta();
        bool longEnough = CzasOstatniegoPrzelotuPrzezSciane > PoJakimCzasieBedePrzelatywalPrzezSciany;
        if (longEnough) CzasOstatniegoPrzelotuPrzezSciane = 0;
        if ((longEnough || agent->ReachedEndOfPath()) && !std::exchange(inside, true)) {
            Log::Message("Zmieniam tag seekera", tree);
            Use(ThroughWalls);
        }
        if (longEnough || Due(CoIleGenerujPOozycje)) Approach();
        return TaskStatus::Running;
    }

protected:
    float Ring() const override { return RadoiusOkregu; }

private:
    float CzasOstatniegoPrzelotuPrzezSciane = 0;
    bool inside = false;
};

class AtakujZaloganta : public BoardingTask {
public:
    Ref<MyFunction> MyFuncionSkr;
    TaskStatus OnUpdate() override {
        if (MyFuncionSkr->Player && Due(CoIleGenerujPOozycje)) Approach();
        return TaskStatus::Running;
    }
};

// From now on it walks on nodes with this tag alone.
class ZmienSeekerGraph : public TreeAction {
public:
    int NaKtory = 0;
    TaskStatus OnUpdate() override {
        Get<PathSeeker>()->tags = 1u << (static_cast<uint32_t>(NaKtory) % 32);
        return TaskStatus::Success;
    }
};

DESCRIBE_FROM(BoardingTask, PathTask, ShipRoomsSO, CoIleGenerujPOozycje)
DESCRIBE_FROM(AtakujStatek, BoardingTask, RadoiusOkregu, PoJakimCzasieBedePrzelatywalPrzezSciany)
DESCRIBE_FROM(AtakujZaloganta, BoardingTask, MyFuncionSkr)
DESCRIBE_FROM(ZmienSeekerGraph, TreeTask, NaKtory)
