#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/enemies/minds/paths/PathTask.h"
#include "game/interiors/Room.h"
#include "game/ship/attacks/StaysBetweenWalls.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"

// Those who come for the player's ship. Its first path graph leads round the walls, the second one through them: that way they
// get in, but aboard they keep to doors and hatches.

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
    // All doors stand open for them: nobody need break in, nor flee where no shot follows. And nobody can man a gun yet.
    static bool InTheOpening() {
        const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
        return ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface;
    }
    // Who hangs in a hole that was torn into the roof isn't through yet.
    bool Inside() const {
        const Ref<StaysBetweenWalls> walls = Get<StaysBetweenWalls>();
        return walls ? walls->Holds() : ShipRoomsSO->RoomAt(Position().XY()).Alive();
    }
    virtual float Ring() const { return 1; }
    void Use(uint32_t graphs) { Get<PathSeeker>()->graphMask = InTheOpening() ? Outside : graphs; }
    void Approach() {
        const Vector3 prey(ShipRoomsSO->PozycjaAtakuDlaWrogow());
        GoTo(Around(prey, Ring()), prey);
    }
    // By its middle.
    Ref<Room> NearestRoom() const {
        Ref<Room> nearest;
        for (const Ref<Room>& room : ShipRoomsSO->AllRoomsStatku) {
            if (room && (!nearest || Away(*room) < Away(*nearest))) nearest = room;
        }
        return nearest;
    }

private:
    float Away(const Room& room) const { return Distance(room.GetBounds().center.XY(), Position().XY()); }
};

// Comes near first; when it can get no nearer, or after a while, it breaks in.
class AtakujStatek : public BoardingTask {
public:
    float RadoiusOkregu = 3, PoJakimCzasieBedePrzelatywalPrzezSciany = 10;   // units, s
    void OnStart() override {
        BoardingTask::OnStart();
        CzasOstatniegoPrzelotuPrzezSciane = 0;
        breaksIn = false;
    }
    TaskStatus OnUpdate() override {
        CzasOstatniegoPrzelotuPrzezSciane += Time::Delta();
        bool longEnough = CzasOstatniegoPrzelotuPrzezSciane > PoJakimCzasieBedePrzelatywalPrzezSciany;
        if (longEnough) CzasOstatniegoPrzelotuPrzezSciane = 0;
        bool anew = longEnough;
        if (Inside()) {
            if (std::exchange(breaksIn, false)) Use(Outside), anew = true;
        } else if ((longEnough || agent->ReachedEndOfPath()) && !std::exchange(breaksIn, true)) {
            Log::Message("Zmieniam tag seekera", tree);
            Use(ThroughWalls), anew = true;
        }
        if (anew || Due(CoIleGenerujPOozycje)) breaksIn ? BreakIn() : Approach();
        return TaskStatus::Running;
    }

protected:
    float Ring() const override { return RadoiusOkregu; }

private:
    // Through the hull alone: on the straight way to its prey it might pass inner walls too.
    void BreakIn() {
        if (const Ref<Room> room = NearestRoom()) GoTo(room->GetBounds().center);
    }

    float CzasOstatniegoPrzelotuPrzezSciane = 0;
    bool breaksIn = false;
};

class AtakujZaloganta : public BoardingTask {
public:
    Ref<MyFunction> MyFuncionSkr;
    TaskStatus OnUpdate() override {
        if (MyFuncionSkr->Player && Due(CoIleGenerujPOozycje)) Approach();
        return TaskStatus::Running;
    }
};

// What a hole let in keeps between the walls. It goes for one of those aboard, the captain or another, until it can bite him.
class HuntAboard : public BoardingTask {
public:
    float Reach = 1.6f;
    void OnStart() override {
        Use(Outside);
        prey = nullptr;
    }
    TaskStatus OnUpdate() override {
        if (!prey || !prey->Active()) {
            prey = Choose();
            if (!prey) return TaskStatus::Running;
            GoTo(prey->Position());
        }
        if (Distance(Position().XY(), prey->Position().XY()) < Reach) return TaskStatus::Success;
        if (Due(CoIleGenerujPOozycje)) GoTo(prey->Position());
        return TaskStatus::Running;
    }

private:
    static Ref<Object> Choose() {
        std::vector<Ref<Object>> aboard;
        if (const Ref<Object>& captain = MyFunction::Shared()->Player; captain && captain->Active()) aboard.push_back(captain);
        if (ZalogaManager::instance) {
            for (const Ref<ObslugaZachowania>& member : ZalogaManager::instance->Zespamowani) {
                if (member && member->object->Active()) aboard.emplace_back(member->object);
            }
        }
        return aboard.empty() ? nullptr : Random::Of(aboard);
    }

    Ref<Object> prey;
};

// Flies round the hull to the nearest of the ship's guns and sweeps to and fro before it, once in its life: who sits there has
// his fight. With no gun, or once it has got in, there is nothing to do.
class PassTheGun : public BoardingTask {
public:
    TreeValue<int> Passes = 1;                     // still to come; all tasks of a tree share it
    float Away = 19, Spread = 50;                  // units from the gun; degrees to each side of where it points, at most
    float Pace = 1.7f;                             // times as fast as otherwise
    void OnStart() override {
        gun = nullptr;
        if (Passes < 0 || InTheOpening() || Inside()) return;
        for (const Ref<ShipGuns::Dzialko>& one : ShipGuns::Dzialko::Present) {
            if (!gun || From(one->object) < From(gun)) gun = one->object;
        }
        if (!gun) return;
        Use(Outside);
        agent->pace = Pace;
        if (side == 0) side = SignedAngle(Ahead(), Position().XY() - gun->Position().XY()) < 0 ? -Spread : Spread;
        GoToSide();
    }
    TaskStatus OnUpdate() override {
        if (!gun) return TaskStatus::Success;
        if (!agent->ReachedEndOfPath()) return TaskStatus::Running;
        Passes = Passes - 1;
        if (Passes < 0) return TaskStatus::Success;
        side = -side;
        GoToSide();
        return TaskStatus::Running;
    }
    void OnEnd() override { agent->pace = 1; }

private:
    float From(const Ref<Object>& one) const { return Distance(one->Position().XY(), Position().XY()); }
    Vector2 Ahead() const { return gun->ToWorld().right.XY().Normalized(); }
    void GoToSide() { GoTo(gun->Position() + Vector3(Rotate(Ahead(), side * Random::Range(0.3f, 1.0f)) * Away)); }

    Ref<Object> gun;
    float side = 0;                                // degrees
};

// Takes up a place from which its gun reaches the nearest room: that is its target.
class NaPozycjeStrzalu : public BoardingTask {
public:
    Shared_Object Target;
    float Odleglosc = 13;                          // units from the room's middle
    void OnStart() override {
        const Ref<Room> nearest = NearestRoom();
        Target = nearest ? nearest->RoomBoundry->object : nullptr;
        if (!nearest) return;
        Use(Outside);
        Vector3 middle = nearest->GetBounds().center;
        Vector2 side = Minds::Towards(middle, Position()).XY();
        GoTo(middle + Vector3(Rotate(side, Random::Range(-20.0f, 20.0f)) * Odleglosc));
    }
    TaskStatus OnUpdate() override {
        if (!Target.Get()) return TaskStatus::Failure;
        return agent->ReachedEndOfPath() ? TaskStatus::Success : TaskStatus::Running;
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
DESCRIBE_FROM(HuntAboard, BoardingTask, Reach)
DESCRIBE_FROM(PassTheGun, BoardingTask, Passes, Away, Spread, Pace)
DESCRIBE_FROM(NaPozycjeStrzalu, BoardingTask, Target, Odleglosc)
DESCRIBE_FROM(ZmienSeekerGraph, TreeTask, NaKtory)
