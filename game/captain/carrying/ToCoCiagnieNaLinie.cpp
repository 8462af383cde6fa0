/*
 * Tows things behind a character on springs and brings them into the lander. Take turns an object
 * into a light towed body and lists it with its spring, drawn line and collider. Update then
 * redraws the lines and lets go of broken ones, while the repeating SprawdzajCoChwile pulls stuck
 * things through walls and, near the hold, sends them in one at a time. What is delivered or
 * dropped leaves the list first and then passes through Release, which takes the spring and line
 * off again.
 */
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ParametryPlayera.h"
#include "game/captain/lander/Statek.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/Loot.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/save/DataCr.h"
#include "game/ship/attacks/DebrisField.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(ToCoCiagnieNaLinie, MyFunctionSet, ParametryPlayera, LineRenerSet, CzyJestemPlayerem, ff_Nazlapanielina, SprawdzajCoChwile)

namespace {
constexpr float LineLength = 3;        // world units
constexpr float CheckedEvery = 0.2f;   // s
}

// Aboard or beside the captain, whoever is there is glad.
static void EverybodyCheers() {
    for (const Ref<ObslugaZachowania>& one : FindAll<ObslugaZachowania>()) {
        if (one->ZalogantDataLoaded && one->ZalogantDataLoaded->Zdrowie > 0) one->VoiceHappy();
    }
}

bool ToCoCiagnieNaLinie::CzyMogePrzyjacObiekt(Zasoby::ItemType) const {
    // What is still on its way counts too: with a limit of 4, three on the line and one in flight
    // leave no room. The type makes no difference.
    return static_cast<int>(ListaObiektowKtoreNiose.size()) + ZasobyWLocie < ParametryPlayera->MaxymalnaIloscKtoraMozeNiescNaLinie;
}

void ToCoCiagnieNaLinie::Take(Ref<Object> obiekt, Zasoby::ItemType typ) {
    if (CzyJestemPlayerem) {
        if (ff_Nazlapanielina) ff_Nazlapanielina->Play();
        if (typ == Zasoby::KomoraHiber) {
            EverybodyCheers();
            MenagerPowiadomien::TellOf(*obiekt, "SleeperFound");
        }
    }
    Ref<Collider> shape = obiekt->Get<Collider>();
    if (shape) shape->SetEnabled(true);
    obiekt->layer = OnLayer::TowLine;
    if (obiekt->GetAbove<Room>(true)) obiekt->SetParent(nullptr);   // the room where it lay may blow up behind him
    // The object must have a Body; a collider may be missing, and ComeAlong then leaves the thing
    // alone.
    Ref<Body> body = obiekt->Get<Body>();
    // Next to no mass keeps it from tugging at him through the spring, and the strong damping
    // stops it from swinging for long.
    body->SetMass(0.01f);
    body->gravityScale = 1;
    body->linearDamping = 6;
    body->angularDamping = 2;

    Ref<SpringJoint> spring = obiekt->Add<SpringJoint>();
    spring->connected = object->Get<Body>();
    spring->automaticDistance = false;
    // The length is fixed, so the thing hangs at 3 units however far away it was when he hooked
    // it.
    spring->distance = LineLength;
    spring->frequency = 3;
    spring->damping = 0.5f;
    spring->breakForce = 800;
    Ref<LineRenderer> line = obiekt->Add<LineRenderer>();
    line->TakeLookOf(*LineRenerSet);
    line->points = {obiekt->Position(), object->Position()};

    ListaObiektowKtoreNiose.push_back({typ, obiekt, spring, line, shape});
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    const bool waits = lander && !lander->Get<Statek>()->NiePokazujBtnWysiadaniaiWsiadania;   // pirates' garages are shut behind him
    const bool digsOn = MojaPlaneta::instance && lander && !lander->Get<Statek>()->HasDoneEnough;   // he is told once his ropes are full
    if (CzyJestemPlayerem && typ == Zasoby::Ruda && !digsOn && waits && !IsNearTheHold()) {
        Hints::Tell("TowsOre", [me = Ref<ToCoCiagnieNaLinie>(this)] { return me && !me->ListaObiektowKtoreNiose.empty(); });
    }
    // One repeating call serves the whole line. A second one would make the times in hangs and
    // hidden run twice as fast.
    if (!CallPending("SprawdzajCoChwile")) CallLater("SprawdzajCoChwile", 0.1f, CheckedEvery);
}

bool ToCoCiagnieNaLinie::IsNearTheHold() const {
    const Ref<MenagerMagazynuStatku>& hold = MenagerMagazynuStatku::instance;
    return hold && Distance(hold->object->Position(), object->Position()) <= 15;
}

void ToCoCiagnieNaLinie::ForgetGone() {
    // Things that were destroyed or switched off are only struck out, without Release. The callers
    // rely on this before they use the transforms.
    std::erase_if(ListaObiektowKtoreNiose, [](const ComopTegoCoNiose& item) { return !item.transform || !item.transform->Active(); });
}

// What is caught somewhere far behind, or hangs behind a wall, a shut door or a hatch, is drawn to him through all that.
void ToCoCiagnieNaLinie::ComeAlong(ComopTegoCoNiose& item) const {
    constexpr float Caught = 20, Beside = 1.3f, Patience = 0.3f;   // world units, s
    if (!item.collider2D || !item.springJoint2D) return;
    const Vector2 its = item.transform->Position().XY(), his = object->Position().XY();
    static const LayerMask Walls = LayerMask::Of({OnLayer::ShipWalls, OnLayer::Platforms, OnLayer::ShipDoors});
    // Counts the seconds without a clear line to him, and starts again from 0 as soon as there is
    // one. Behind a wall it reads 0.2 and then 0.4, so the second check in a row exceeds the
    // patience of 0.3.
    item.hidden = Physics::Line(his, its, ContactFilter(Walls, false)) ? item.hidden + CheckedEvery : 0;
    // Starting and ending have different bounds, so it doesn't flicker between the two. A thing 21
    // units away begins to come through, goes on at 5 although that is no longer far, and ends at
    // 1.3 or nearer.
    const bool through = item.comesThrough ? Distance(its, his) > Beside : Distance(its, his) > Caught || item.hidden > Patience;
    // The new state is stored and compared with the old one, so collider, spring and gravity are
    // touched only when it changes.
    if (through == std::exchange(item.comesThrough, through)) return;
    item.collider2D->SetEnabled(!through);
    // The short spring has to stay below the 1.3 units that end the passage: at the usual 3 it
    // could come to rest too far out and keep its collider off.
    item.springJoint2D->distance = through ? 0.2f : LineLength;
    item.transform->Get<Body>()->gravityScale = through ? 0 : 1;
}

// He shall see that he has caught a sleeper, who often lies close to the lander.
static bool IsSeen(const ToCoCiagnieNaLinie::ComopTegoCoNiose& item) {
    constexpr float Seen = 1.2f;   // s
    return item.itemType != Zasoby::KomoraHiber || item.hangs > Seen;
}

void ToCoCiagnieNaLinie::SprawdzajCoChwile() {
    ForgetGone();
    if (ListaObiektowKtoreNiose.empty()) return CancelCalls("SprawdzajCoChwile");
    for (ComopTegoCoNiose& item : ListaObiektowKtoreNiose) {
        item.hangs += CheckedEvery;
        ComeAlong(item);
    }
    // He must be within 15 units of the hold, and the thing itself within 12.
    if (!IsNearTheHold()) return;
    const Ref<MenagerMagazynuStatku>& hold = MenagerMagazynuStatku::instance;
    for (size_t i = ListaObiektowKtoreNiose.size(); i-- > 0;) {
        const ComopTegoCoNiose& item = ListaObiektowKtoreNiose[i];
        // Sending erases the entry, so the loop ends here and the next thing waits for the next
        // check. The latest hooked is tried first.
        if (IsSeen(item) && Distance(item.transform->Position(), hold->object->Position()) < 12) return WyslijDoStatku(i);
    }
}

void ToCoCiagnieNaLinie::Update() {
    for (size_t i = ListaObiektowKtoreNiose.size(); i-- > 0;) {
        // A copy is needed, because the entry is erased below and still used by Release. Going
        // backwards keeps the indexes of the entries not yet visited valid.
        ComopTegoCoNiose item = ListaObiektowKtoreNiose[i];
        if (item.transform && item.lineRenderer && item.springJoint2D) {
            item.lineRenderer->points = {item.transform->Position(), object->Position()};
            continue;
        }
        ListaObiektowKtoreNiose.erase(ListaObiektowKtoreNiose.begin() + static_cast<std::ptrdiff_t>(i));   // the line broke
        if (item.transform) Release(item, true);
    }
}

// --- Into the lander

void ToCoCiagnieNaLinie::WyslijWszystkoDoStatku() {
    ForgetGone();
    if (MenagerMagazynuStatku::instance) {
        for (size_t i = ListaObiektowKtoreNiose.size(); i-- > 0;) WyslijDoStatku(i);
        return;
    }
    // Without a hold the things are booked straight into the ship's stores, one each. The list is
    // emptied before the loop runs.
    for (const ComopTegoCoNiose& item : std::exchange(ListaObiektowKtoreNiose, {})) {
        ZasobyNaStatku::Przechowaj(item.itemType, 1);
        GoesAway(item);
    }
}

void ToCoCiagnieNaLinie::WszyscyOddaja() {
    // A copy again, as lines may leave the list of those present while they hand over.
    for (const Ref<ToCoCiagnieNaLinie>& line : std::vector(Present)) line->WyslijWszystkoDoStatku();
}

// The hold must exist and the index be valid; both callers see to that.
void ToCoCiagnieNaLinie::WyslijDoStatku(size_t index) {
    ComopTegoCoNiose item = ListaObiektowKtoreNiose[index];
    Ref<MenagerMagazynuStatku> hold = MenagerMagazynuStatku::instance;
    // The entry goes before the hold is asked, so a refused thing is off the line as well and
    // isn't offered again at the next check.
    ListaObiektowKtoreNiose.erase(ListaObiektowKtoreNiose.begin() + static_cast<std::ptrdiff_t>(index));
    if (!hold->CzyMogePrzyjacRzeczyNaStatek(item.itemType)) {
        Release(item, false);   // it stays here
        return hold->KomunikatBrakMiejsca();
    }
    if (CzyJestemPlayerem && item.itemType == Zasoby::KomoraHiber) MenagerPowiadomien::TellOf(*item.transform, "SleeperInShuttle");
    // This needs the thing's position, so it comes before GoesAway, which may destroy it.
    ZasobyEmiter::instance->SpamujZasony(item.transform->Position(), item.itemType, hold->object, SposobPrzenoszenia::Niewidoczny, 1, 0.05f, true, {0, 1});
    GoesAway(item);
}

void ToCoCiagnieNaLinie::GoesAway(const ComopTegoCoNiose& item) {
    if (Ref<DebrisFieldLootItem> find = item.transform->Get<DebrisFieldLootItem>()) find->ConfirmDelivered();
    Release(item, false);
    // A pooled thing goes back to its pool; others are only switched off.
    if (Pools::Of(item.transform)) GiveBackOrDestroy(item.transform);
    else item.transform->SetActive(false);
}

// --- Off the line

// An arrow leads back to it, until somebody catches it.
void ToCoCiagnieNaLinie::ShowLost(const Ref<Object>& thing) const {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (CzyJestemPlayerem && pointers && !MyShip_Manager::instance) pointers->AddPointer(thing, pointers->SmallArrow, true, true, true, 0.04f, false, false);
}

// With `collectable` the thing becomes loot again that others can find. Without it, only the
// towing is undone, which suits what is delivered or refused.
void ToCoCiagnieNaLinie::Release(const ComopTegoCoNiose& item, bool collectable) {
    if (item.collider2D) item.collider2D->SetEnabled(true);
    item.transform->layer = OnLayer::Loot;
    if (Ref<Body> body = item.transform->Get<Body>()) body->gravityScale = 1;
    Destroy(item.springJoint2D);
    Destroy(item.lineRenderer);
    if (!collectable) return;
    auto& list = MyFunctionSet->ObiektyDoZebrania;
    // It may still be listed from before it was hooked, and must not appear twice.
    if (std::find(list.begin(), list.end(), item.transform) == list.end()) list.push_back(item.transform);
    if (Ref<ItemLoot> loot = item.transform->Get<ItemLoot>()) loot->PrzywrocMozliwoscZebraniaPoUpuszczeniu();
    // A thing that is switched off neither falls nor gets an arrow.
    if (!item.transform->Active()) return;
    if (Ref<LootDropHandler> falls = item.transform->Get<LootDropHandler>()) falls->Drop();
    ShowLost(item.transform);
}

void ToCoCiagnieNaLinie::UsunToCoCiagne() {
    for (const ComopTegoCoNiose& item : std::exchange(ListaObiektowKtoreNiose, {})) {
        if (item.transform) Release(item, true);
    }
}

// This stays subscribed while the component is disabled, up to OnDestroy, so boarding is heard
// even then.
void ToCoCiagnieNaLinie::Start() { Actions::WsiadlDoStatku.Add(this, &ToCoCiagnieNaLinie::WyslijWszystkoDoStatku); }

void ToCoCiagnieNaLinie::OnDisable() {
    Listed::OnDisable();
    if (CzyJestemPlayerem && Statek::HoldsCaptain()) WyslijWszystkoDoStatku();   // he has just boarded it
    else if (CzyJestemPlayerem) SprawdzajCoChwile();
    CancelCalls();
    UsunToCoCiagne();
}

void ToCoCiagnieNaLinie::OnDestroy() { Actions::WsiadlDoStatku.Remove(this, &ToCoCiagnieNaLinie::WyslijWszystkoDoStatku); }
