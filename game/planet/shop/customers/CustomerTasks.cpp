/*
 * Carries out the steps that a behaviour tree runs for one customer: choosing a shelf, waiting and
 * taking goods there, queuing at the till and flying off. OnAwake looks up the customer's
 * components once, and the steps then work on them and on his list ListZakopowTemp. A choosing
 * step writes a shelf into WybranaPolka, which the shelf steps read, so it has to run first.
 * Movement goes through FlyTo, and steps that wait for its end poll HasArrived. Being served
 * reaches IdzieDoKasy through Actions, not through polling.
 */
#include "game/planet/shop/customers/CustomerTasks.h"

#include <algorithm>

#include "engine/ai/Avoidance.h"
#include "engine/ai/PathAgent.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/planet/shop/KasaSklepu.h"
#include "game/planet/shop/customers/Klient.h"
#include "game/planet/shop/customers/KlientNotyfikacje.h"
#include "game/planet/shop/customers/KoszykKlienta.h"
#include "game/ship/stores/IShelf.h"
#include "game/ship/stores/ObjQueueManager.h"

DESCRIBE_FROM(WybierzPolkeZPierszymProdZListy, TreeTask, WybranaPolka, WybierzPolkeGdzieJestProdukt)
DESCRIBE_FROM(WybieramPolkeKtoraMaNajmniejZainterKlientow, TreeTask, WybranaPolka)
DESCRIBE_FROM(ZnajdzPolkePrzyKtorejNikogoNieMa, TreeTask, WybranaPolka)
DESCRIBE_FROM(CzyJestTowarKtoryChceKupic, TreeTask)
DESCRIBE_FROM(JesliNieMaTowaruToKasujeGoZListy, TreeTask)
DESCRIBE_FROM(CzyMamCosWkoszyku, TreeTask)
DESCRIBE_FROM(BH_ZamigajNotyfikacja, TreeTask)
DESCRIBE_FROM(IdzDoWybranejPolki, TreeTask, WybranaPolka, CzekajAzDojdzie)
DESCRIBE_FROM(IdzWKolejkiDoPolki, TreeTask, WybranaPolka)
DESCRIBE_FROM(RegisterWKolejceDoPolki, TreeTask, WybranaPolka)
DESCRIBE_FROM(UnregisterZKolejkiDoPolki, TreeTask, WybranaPolka)
DESCRIBE_FROM(ZajimijPolke, TreeTask, WybranaPolka)
DESCRIBE_FROM(ZwolnijPolke, TreeTask, WybranaPolka)
DESCRIBE_FROM(BioreTowarZPolki, TreeTask, WybranaPolka, pickupInterval)
DESCRIBE_FROM(IdzieDoBanera, TreeTask)
DESCRIBE_FROM(IdzieDoKasy, TreeTask)
DESCRIBE_FROM(ChangeSortigLayer, TreeTask, ObiektyDoZmiany, SetSortingLayer)
DESCRIBE_FROM(Odlatuje, TreeTask)

// --- What all need

template <class Kind>
void CustomerStep<Kind>::OnAwake() {
    // The shop is copied from the customer here, so his asortymentSklepu has to be set before the
    // step awakes; a later change of it isn't noticed.
    customer = this->template Get<Klient>();
    shop = customer->asortymentSklepu;
    basket = this->template Get<KoszykKlienta>();
    windows = this->template Get<KlientNotyfikacje>();
    agent = this->template Get<PathAgent>();
    follower = this->template Get<DestinationFollower>();
}

template <class Kind>
std::vector<Zasoby::ItemType>& CustomerStep<Kind>::Wanted() const {
    // A reference to the customer's own list: what one step erases is gone for the others, too.
    return customer->ListZakopowTemp;
}

template <class Kind>
void CustomerStep<Kind>::FlyTo(Vector3 place, bool givingWay) const {
    // Whoever wants the customer to follow something has to set the target after FlyTo, because it
    // is cleared here.
    follower->target = nullptr;
    this->template Get<CrowdAvoidance>()->SetEnabled(givingWay);
    agent->destination = place;
    agent->Search();
}

template <class Kind>
bool CustomerStep<Kind>::HasArrived() const {
    // While a search is pending the other two answers may still belong to the path before. The end
    // of the path counts as well, so a place that can't be reached exactly doesn't hold him up
    // forever.
    return !agent->SearchPending() && (agent->ReachedDestination() || agent->ReachedEndOfPath());
}

// The member templates are defined in this .cpp, so both kinds that are in use have to be
// instantiated here; a new kind needs its own line, or it won't link.
template class CustomerStep<TreeAction>;
template class CustomerStep<TreeCondition>;

static TaskStatus Answer(bool yes) { return yes ? TaskStatus::Success : TaskStatus::Failure; }

// --- Choosing a shelf

TaskStatus WybierzPolkeZPierszymProdZListy::OnUpdate() {
    if (Wanted().empty()) return TaskStatus::Failure;
    // PolkiZ gives indices, and the same index fits Asortyment and PulkiObj. With
    // WybierzPolkeGdzieJestProdukt off, an empty shelf for these goods may be chosen, too.
    const std::vector<size_t> shelves = shop->PolkiZ({Wanted().front()}, WybierzPolkeGdzieJestProdukt);
    if (shelves.empty()) return TaskStatus::Failure;
    WybranaPolka = shop->PulkiObj[Random::Of(shelves)];
    return TaskStatus::Success;
}

TaskStatus WybieramPolkeKtoraMaNajmniejZainterKlientow::OnUpdate() {
    const std::vector<size_t> shelves = shop->PolkiZ(Wanted(), true);
    if (shelves.empty()) return TaskStatus::Failure;
    // Among equally short queues the first index wins, since min_element keeps the first of
    // equals: waiting numbers 2, 1, 1 give the second shelf.
    WybranaPolka = shop->PulkiObj[*std::ranges::min_element(shelves, {}, [this](size_t i) { return shop->Asortyment[i]->ObjQueueManagerGet()->clientsToPriority.Size(); })];
    return TaskStatus::Success;
}

TaskStatus ZnajdzPolkePrzyKtorejNikogoNieMa::OnUpdate() {
    std::vector<size_t> shelves = shop->PolkiZ(Wanted(), true);
    // Busy shelves go first, then the nearest of the rest is taken. This step reserves nothing:
    // the shelf is his only after ZajimijPolke has told its queue.
    std::erase_if(shelves, [this](size_t i) { return shop->Asortyment[i]->ObjQueueManagerGet()->CzyMamKlienta(); });
    if (shelves.empty()) return TaskStatus::Failure;
    WybranaPolka = shop->PulkiObj[*std::ranges::min_element(shelves, {}, [this](size_t i) { return Distance(shop->PulkiObj[i]->Position(), Position()); })];
    return TaskStatus::Success;
}

// --- His list

TaskStatus CzyJestTowarKtoryChceKupic::OnUpdate() { return Answer(!Wanted().empty() && !shop->PolkiZ({Wanted().front()}, true).empty()); }

TaskStatus JesliNieMaTowaruToKasujeGoZListy::OnUpdate() {
    if (Wanted().empty()) return TaskStatus::Failure;
    if (!shop->PolkiZ({Wanted().front()}, true).empty()) return TaskStatus::Running;
    // This crosses off a single piece. With three entries of missing goods at the front, the step
    // has to succeed three times before the next kind comes up.
    Wanted().erase(Wanted().begin());
    return TaskStatus::Success;
}

TaskStatus CzyMamCosWkoszyku::OnUpdate() { return Answer(!basket->ProduktyWKoszyku.empty()); }

TaskStatus BH_ZamigajNotyfikacja::OnUpdate() {
    windows->ZamigotajBanerkiem();
    return TaskStatus::Success;
}

// --- At a shelf

Ref<ObjQueueManager> ShelfStep::Queue() const { return WybranaPolka.Get() ? WybranaPolka.Get()->Get<ObjQueueManager>() : nullptr; }

void IdzDoWybranejPolki::OnStart() {
    // Without a shelf no flight begins, and OnUpdate reports the failure.
    if (WybranaPolka.Get()) FlyTo(WybranaPolka.Get()->Position(), false);
}

TaskStatus IdzDoWybranejPolki::OnUpdate() {
    if (!WybranaPolka.Get()) return TaskStatus::Failure;
    // Without CzekajAzDojdzie the step succeeds at once while he is still on his way, and a later
    // step such as BioreTowarZPolki waits for the arrival.
    return !CzekajAzDojdzie || HasArrived() ? TaskStatus::Success : TaskStatus::Running;
}

TaskStatus IdzWKolejkiDoPolki::OnUpdate() {
    constexpr float Around = 2;   // world units
    if (!WybranaPolka.Get()) return TaskStatus::Failure;
    // Each run draws another point up to 2 units from the shelf and doesn't wait until he is
    // there. He gives way to others here, unlike on the flight to the shelf itself.
    FlyTo(WybranaPolka.Get()->Position() + Vector3(Random::InUnitCircle() * Around), true);
    return TaskStatus::Success;
}

// Calls one of the queue's methods with this customer. The four steps below differ only in the
// method that they pass; a missing queue makes each of them fail.
static TaskStatus Tell(const Ref<ObjQueueManager>& queue, void (ObjQueueManager::*what)(Ref<Object>), const Ref<Object>& customer) {
    if (!queue) return TaskStatus::Failure;
    ((*queue).*what)(customer);
    return TaskStatus::Success;
}

TaskStatus RegisterWKolejceDoPolki::OnUpdate() { return Tell(Queue(), &ObjQueueManager::RegisterClient, object); }
TaskStatus UnregisterZKolejkiDoPolki::OnUpdate() { return Tell(Queue(), &ObjQueueManager::UnregisterClient, object); }
TaskStatus ZajimijPolke::OnUpdate() { return Tell(Queue(), &ObjQueueManager::UstawMnieZeMnieObslugujesz, object); }
TaskStatus ZwolnijPolke::OnUpdate() { return Tell(Queue(), &ObjQueueManager::KonczObslugiwanieTegoKlienta, object); }

// The shelf is looked up once for the whole visit, so a change of WybranaPolka during it has no
// effect.
void BioreTowarZPolki::OnStart() { WybranaIShelf = WybranaPolka.Get() ? WybranaPolka.Get()->Get<IShelf>() : nullptr; }

TaskStatus BioreTowarZPolki::OnUpdate() {
    if (!WybranaIShelf) return TaskStatus::Failure;   // none was chosen, or it was taken away
    if (!HasArrived()) return TaskStatus::Running;
    // Time counts only after he has arrived. With 0.5 s and three pieces left on his list, all of
    // this shelf's kind, he takes them after about 0.5, 1 and 1.5 s, and the step succeeds after
    // about 2 s, when it finds the list empty.
    TimeToTakeCounter += Time::Delta();
    if (TimeToTakeCounter < pickupInterval) return TaskStatus::Running;
    TimeToTakeCounter = 0;
    if (Wanted().empty()) return TaskStatus::Success;
    // Failure is also the usual end when he has all that he wants from here but still lacks other
    // goods; pieces already taken stay in his basket.
    if (!customer->CzyTakiItemMamWLiscieZakupow(WybranaIShelf->itemType()) || !WybranaIShelf->CzyMamTowar()) return TaskStatus::Failure;
    PickupItem();
    return TaskStatus::Running;
}

void BioreTowarZPolki::PickupItem() {
    const Zasoby::ItemType type = WybranaIShelf->itemType();
    WybranaIShelf->PobieramZasobZPulki(object, 1, true);
    // The piece has to be in the basket before WzialemTowarZPulki, because the windows count the
    // basket anew in there.
    basket->ProduktyWKoszyku.push_back(type);
    basket->WzialemTowarZPulki(type);
    // Takes off one entry, not all of the kind. The iterator is valid only because OnUpdate has
    // just found the type on the list.
    Wanted().erase(std::ranges::find(Wanted(), type));
    if (const Ref<AudioEvent_>& sound = MyFunction::Shared()->TakeTowearSound) sound->PlayInPoz(Position(), 1, 1);
}

// --- From the entrance to the till and off

void IdzieDoBanera::OnStart() {
    // Destroyed banners leave the shop's list for good, so the random choice can't hit one.
    std::erase_if(shop->Banery, [](const Ref<Object>& banner) { return !banner; });
    Cel = shop->Banery.empty() ? nullptr : Random::Of(shop->Banery);
    if (!Cel) return;
    FlyTo(Cel->Position(), false);
    // It has to come after FlyTo, which clears the target.
    follower->target = Cel;
}

TaskStatus IdzieDoBanera::OnUpdate() {
    if (!Cel) return TaskStatus::Failure;
    return HasArrived() ? TaskStatus::Success : TaskStatus::Running;
}

void IdzieDoKasy::OnStart() {
    ZostalemObsluzony = false;
    // Both listeners stay until OnEnd takes them off.
    Actions::KlientObsluzony.Add(this, &IdzieDoKasy::KlientObsluzony);
    Actions::PopchnijKolejke.Add(this, &IdzieDoKasy::PopchnijKolejke);
    // He joins the queue first, because GoToMyPlace derives his place from his index in it.
    shop->AddToKolejka(object);
    GoToMyPlace();
    if (KasaSklepu::instance) KasaSklepu::instance->CallCaptain();
}

void IdzieDoKasy::OnEnd() {
    Actions::KlientObsluzony.Remove(this, &IdzieDoKasy::KlientObsluzony);
    Actions::PopchnijKolejke.Remove(this, &IdzieDoKasy::PopchnijKolejke);
}

void IdzieDoKasy::GoToMyPlace() {
    const auto place = std::ranges::find(shop->KlienciWKolejce, Ref<Object>(object));
    // The queue stretches to the right of the till: the first stands at it, the third, with index
    // 2, 12 units beside it. Somebody who isn't in the queue gets the place behind the last.
    if (shop->Kasa) FlyTo(shop->Kasa->Position() + Vector3(Step * static_cast<float>(place - shop->KlienciWKolejce.begin()), 0), false);
}

void IdzieDoKasy::KlientObsluzony(Ref<Object> served) {
    // Every customer who queues hears this, so each has to look whether it is about him.
    if (served != object) return;
    ZostalemObsluzony = true;
    windows->ZostalemObsluzony();
}

void IdzieDoKasy::PopchnijKolejke(Ref<Object> served) {
    // The others work out their places anew; the one who was served keeps his until his next step.
    if (served != object) GoToMyPlace();
}

TaskStatus IdzieDoKasy::OnUpdate() { return ZostalemObsluzony ? TaskStatus::Success : TaskStatus::Running; }

TaskStatus ChangeSortigLayer::OnUpdate() {
    for (const Ref<Object>& thing : ObiektyDoZmiany) {
        if (Ref<Renderer> renderer = thing ? thing->Get<Renderer>() : nullptr) renderer->sortingLayer = SetSortingLayer;
    }
    return TaskStatus::Success;
}

void Odlatuje::OnStart() {
    constexpr float Away = 50;   // world units
    // He leaves to the left, away from the queue, which stretches to the right.
    if (shop->Kasa) FlyTo(shop->Kasa->Position() - Vector3(Away, 0), false);
    if (const Ref<AudioEvent_>& sound = MyFunction::Shared()->FlyOutSound) sound->PlayInPoz(Position(), 1, 2);
}

TaskStatus Odlatuje::OnUpdate() {
    if (!HasArrived()) return TaskStatus::Running;
    GiveBackOrDestroy(object);
    return TaskStatus::Success;
}
