#pragma once

#include <string>
#include <vector>

#include "engine/ai/behaviour/TreeTask.h"
#include "game/common/goods/Zasoby.h"

class AsortymentSklepu;
class DestinationFollower;
class IShelf;
class Klient;
class KlientNotyfikacje;
class KoszykKlienta;
class ObjQueueManager;
class PathAgent;

// What customers of the shop do, step by step. Their tree (Shop/Shops) puts the steps in order; a shelf that one step chose
// is the variable that the next ones share.

// What all steps need of the customer. Conditions are steps, too.
template <class Kind>
class CustomerStep : public Kind {
public:
    void OnAwake() override;

protected:
    std::vector<Zasoby::ItemType>& Wanted() const;                  // what he still lacks
    void FlyTo(Vector3 place, bool givingWay) const;                // and follows nobody
    bool HasArrived() const;

    Ref<Klient> customer;
    Ref<AsortymentSklepu> shop;
    Ref<KoszykKlienta> basket;
    Ref<KlientNotyfikacje> windows;
    Ref<PathAgent> agent;
    Ref<DestinationFollower> follower;
};
using CustomerAction = CustomerStep<TreeAction>;
using CustomerCondition = CustomerStep<TreeCondition>;

// --- Choosing a shelf

// One for the first thing on his list, whether or not it has any.
class WybierzPolkeZPierszymProdZListy : public CustomerAction {
public:
    TreeValue<Ref<Object>> WybranaPolka;
    bool WybierzPolkeGdzieJestProdukt = false;      // only one that has it
    TaskStatus OnUpdate() override;
};

// Of those that have something for him, the one where the fewest wait.
class WybieramPolkeKtoraMaNajmniejZainterKlientow : public CustomerAction {
public:
    TreeValue<Ref<Object>> WybranaPolka;
    TaskStatus OnUpdate() override;
};

// The nearest that has something for him and serves nobody.
class ZnajdzPolkePrzyKtorejNikogoNieMa : public CustomerCondition {
public:
    TreeValue<Ref<Object>> WybranaPolka;
    TaskStatus OnUpdate() override;
};

// --- His list

class CzyJestTowarKtoryChceKupic : public CustomerCondition {      // is the first thing on it to be had?
public:
    TaskStatus OnUpdate() override;
};

// Crosses the first thing off when it isn't to be had. It runs on as long as it is: ask CzyJestTowarKtoryChceKupic before.
class JesliNieMaTowaruToKasujeGoZListy : public CustomerCondition {
public:
    TaskStatus OnUpdate() override;
};

class CzyMamCosWkoszyku : public CustomerCondition {
public:
    TaskStatus OnUpdate() override;
};

class BH_ZamigajNotyfikacja : public CustomerAction {              // his windows call for what he lacks
public:
    TaskStatus OnUpdate() override;
};

// --- At a shelf

// Steps that need the chosen shelf; without one they fail.
class ShelfStep : public CustomerAction {
public:
    TreeValue<Ref<Object>> WybranaPolka;

protected:
    Ref<ObjQueueManager> Queue() const;             // none: no shelf was chosen, or it is gone
};

class IdzDoWybranejPolki : public ShelfStep {
public:
    bool CzekajAzDojdzie = false;                   // it lasts until he is there
    void OnStart() override;
    TaskStatus OnUpdate() override;
};

class IdzWKolejkiDoPolki : public ShelfStep {       // somewhere near it, where he is in nobody's way
public:
    TaskStatus OnUpdate() override;
};

class RegisterWKolejceDoPolki : public ShelfStep {
public:
    TaskStatus OnUpdate() override;
};

class UnregisterZKolejkiDoPolki : public ShelfStep {
public:
    TaskStatus OnUpdate() override;
};

class ZajimijPolke : public ShelfStep {             // it serves him, and nobody else
public:
    TaskStatus OnUpdate() override;
};

class ZwolnijPolke : public ShelfStep {
public:
    TaskStatus OnUpdate() override;
};

// Takes piece by piece what he wants of it.
class BioreTowarZPolki : public ShelfStep {
public:
    float pickupInterval = 0.5f;                    // s
    void OnStart() override;
    TaskStatus OnUpdate() override;

private:
    void PickupItem();
    Ref<IShelf> WybranaIShelf;
    float TimeToTakeCounter = 0;
};

// --- From the entrance to the till and off

class IdzieDoBanera : public CustomerAction {       // one of the shop's; fails when there is none
public:
    void OnStart() override;
    TaskStatus OnUpdate() override;

private:
    Ref<Object> Cel;
};

// Queues until he was served.
class IdzieDoKasy : public CustomerAction {
public:
    static constexpr float Step = 6;                // world units from one in the queue to the next
    void OnStart() override;
    TaskStatus OnUpdate() override;
    void OnEnd() override;

private:
    void KlientObsluzony(Ref<Object> served);
    void PopchnijKolejke(Ref<Object> served);
    void GoToMyPlace();
    bool ZostalemObsluzony = false;
};

class ChangeSortigLayer : public TreeAction {
public:
    std::vector<Ref<Object>> ObiektyDoZmiany;       // of the customer; each has a renderer
    std::string SetSortingLayer;
    TaskStatus OnUpdate() override;
};

class Odlatuje : public CustomerAction {            // back to his pool
public:
    void OnStart() override;
    TaskStatus OnUpdate() override;
};
