#include "game/items/loot/ZbieraczLootow.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/hints/Hints.h"
#include "game/interiors/Room.h"
#include "game/items/loot/Collect.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(ZbieraczLootow, myFunction, OdKierdyPrzyciaga, MaskaScian, JestemPlayeram, ToCoNioseSkr, ToCoCiagnieNaLinie, przyciaganieSpeed, timeToReachSet, SprawdzajCoJakisCzas)
DESCRIBE(OnEnableAddToObiektyDoZebrania, myFunction)

static void SwitchCollider(const Ref<Object>& loot, bool on) {
    if (Ref<Collider> collider = loot ? loot->Get<Collider>() : nullptr) collider->SetEnabled(on);
}

bool ZbieraczLootow::CanCollectLoot() const {
    Ref<PlayerStateMenager> state = JestemPlayeram ? object->GetAbove<PlayerStateMenager>() : nullptr;
    return !state || state->CanCollectLoot();
}

void ZbieraczLootow::OnEnable() {
    ListaPrzyciaganych.clear();
    amongPirates = JestemPlayeram && FindAny<Kosmos_ObcyStatekPiracki>();
    CallLater("SprawdzajCoJakisCzas", 0.1f, 0.1f);
}

void ZbieraczLootow::OnDisable() {
    CancelCalls();
    for (const Ref<Object>& loot : ListaPrzyciaganych) SwitchCollider(loot, true);
    ListaPrzyciaganych.clear();
    if (ToCoCiagnieNaLinie) ToCoCiagnieNaLinie->ZasobyWLocie = 0;
}

bool ZbieraczLootow::HasRoom(const ICollect& collectable) const {
    Zasoby::ItemType type = collectable.CoDaje();
    if (type == Zasoby::None) return true;
    switch (collectable.SposobPrzenoszenia()) {
        case SposobPrzenoszenia::Reka: return ToCoNioseSkr && ToCoNioseSkr->CzyMogePrzyjacObiekt(type);
        case SposobPrzenoszenia::Lina: return ToCoCiagnieNaLinie && ToCoCiagnieNaLinie->CzyMogePrzyjacObiekt(type);
        default: return true;
    }
}

// Once a battle is won, the lander is on its way: all coins hurry to the captain, also through the ground.
static bool BattleIsWon() { return BitwaKontroler::Instance && BitwaKontroler::Instance->KoniecBitwy; }
constexpr float ThroughWalls = 20, TileDown = 2;   // world units; ore that he digs slantwise falls farther from him

float ZbieraczLootow::Reach(const ICollect& collectable, bool dugOut) const {
    return std::min(OdKierdyPrzyciaga + (dugOut ? TileDown : 0), collectable.OdKiedyPrzyciagam());
}

// Straight, or over the edge of the ledge below which he has dug it.
bool ZbieraczLootow::HasWayTo(Vector2 place, bool dugOut) const {
    constexpr float Lying = 0.2f;   // the ground under it hides nothing
    const Vector2 here = object->Position().XY(), edge(place.x, here.y);
    const auto free = [&](Vector2 from, Vector2 to) {
        const float distance = Distance(from, to);
        return distance < Lying || !Physics::Ray(from, (to - from) * (1 / distance), distance - Lying, MaskaScian);
    };
    return free(here, place) || (dugOut && free(here, edge) && free(edge, place));
}

// Whoever falls in a wall, before the ship's gun or outside a pirate ship leaves things where the captain can't go. They come
// to him through the hull: small ones aboard from anywhere, others once he is near.
bool ZbieraczLootow::LiesBeyond(Object& loot, const ICollect& collectable) const {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!JestemPlayeram || !(ship || amongPirates) || !collectable.Przyciagalny()) return false;   // a chest stays where it stands
    const Vector2 place = loot.Position().XY();
    const bool small = collectable.SposobPrzenoszenia() == SposobPrzenoszenia::Niewidoczny;
    if (!(ship && small) && Distance(place, object->Position().XY()) > ThroughWalls) return false;
    if (Physics::OverlapPoint(place, ContactFilter(MaskaScian, false))) return true;
    if (ship) return small && !ship->SO_ShipRooms->RoomAt(place);
    return std::ranges::none_of(FindAll<Room>(), [place](const Ref<Room>& room) { return room->Contains(place); });
}

bool ZbieraczLootow::WouldTake(Object& loot, const ICollect& collectable) const {
    if (loot.layer != OnLayer::Loot) return false;
    if (const Ref<Collider> shape = loot.Get<Collider>(); shape && !shape->Enabled()) return false;   // it flies to somebody else
    if (!JestemPlayeram && (!collectable.CzyMoogaGoZbieracPomocnicy() || collectable.CoDaje() == Zasoby::None)) return false;
    auto* policy = dynamic_cast<const IPlayerAutoCollectPolicy*>(&collectable);
    if (JestemPlayeram && policy && !policy->CzyGraczMozeZbieracAutomatycznie()) return false;
    const bool spoils = JestemPlayeram && collectable.CoDaje() == Zasoby::Coins && BattleIsWon();
    if (spoils || LiesBeyond(loot, collectable)) return true;
    const Vector2 place = loot.Position().XY(), here = object->Position().XY();
    const bool dugOut = collectable.SposobPrzenoszenia() == SposobPrzenoszenia::Lina && place.y < here.y;   // not what lies on a hatch over him
    return Distance(place, here) <= Reach(collectable, dugOut) && HasWayTo(place, dugOut);
}

// Beside the shuttle they are empty again in a moment.
void ZbieraczLootow::TellThatRopesAreFull(int lessons) {
    constexpr float Sure = 1;   // s
    const auto helps = [me = Ref<ZbieraczLootow>(this)] {
        const Ref<Object> lander = MyFunction::Shared()->StatekPlayer;
        if (lander && lander->Get<Statek>()->HasDoneEnough) return false;   // he is told to go home, and needn't fetch the rest
        if (!me) return false;
        const bool full = me->ToCoCiagnieNaLinie && !me->ToCoCiagnieNaLinie->CzyMogePrzyjacObiekt(Zasoby::Ruda);
        return full;
    };
    if (Time::Now() - hadRoom > Sure && helps()) Hints::Tell("RopesFull", helps);
}

void ZbieraczLootow::SprawdzajCoJakisCzas() {
    auto& list = myFunction->ObiektyDoZebrania;
    std::erase_if(list, [](const Ref<Object>& loot) { return !loot; });
    if (!CanCollectLoot()) return;
    if (JestemPlayeram && ToCoCiagnieNaLinie) {
        if (ToCoCiagnieNaLinie->CzyMogePrzyjacObiekt(Zasoby::Ruda)) hadRoom = Time::Now();
        else TellThatRopesAreFull(1);   // the first time also with nothing left to take
    }
    const Vector2 here = object->Position();
    const float farthest = std::max(BattleIsWon() ? Infinity : amongPirates ? ThroughWalls : 0, OdKierdyPrzyciaga + TileDown);
    const bool aboard = MyShip_Manager::instance.Alive();   // where coins come from outside, too
    for (const Ref<Object>& loot : std::vector(list)) {   // collecting takes them off
        if (!loot || (!aboard && Distance(loot->Position().XY(), here) > farthest)) continue;   // a planet may hold thousands
        Ref<ICollect> collectable = loot->Get<ICollect>();
        if (!collectable || std::ranges::find(ListaPrzyciaganych, loot) != ListaPrzyciaganych.end() || !WouldTake(*loot, *collectable)) continue;
        const bool towed = JestemPlayeram && collectable->SposobPrzenoszenia() == SposobPrzenoszenia::Lina;
        if (!HasRoom(*collectable)) {
            if (towed) TellThatRopesAreFull(5);
            continue;
        }
        if (!collectable->Przyciagalny()) collectable->Collect(object);
        else StartRoutine(Pull(loot));
    }
}

Routine ZbieraczLootow::Pull(Ref<Object> loot) {
    ListaPrzyciaganych.push_back(loot);
    SwitchCollider(loot, false);
    bool toLine = loot->Get<ICollect>()->SposobPrzenoszenia() == SposobPrzenoszenia::Lina;
    if (toLine) ++ToCoCiagnieNaLinie->ZasobyWLocie;
    Vector3 from = loot->Position();
    const float farther = Clamp(Distance(from, object->Position()) / OdKierdyPrzyciaga, 1, 5);   // it takes so much longer
    for (float part = 0; part < 1 && loot && CanCollectLoot(); part += Time::Delta() * przyciaganieSpeed / (timeToReachSet * farther)) {
        loot->SetPosition(Lerp(from, object->Position(), part));
        co_await NextFrame();
    }
    std::erase(ListaPrzyciaganych, loot);
    if (toLine) --ToCoCiagnieNaLinie->ZasobyWLocie;
    if (!loot) co_return;
    SwitchCollider(loot, true);   // a pooled one is used again
    if (!loot->Active() || !CanCollectLoot()) co_return;
    Log::Message("Zbieram loot", this);
    loot->Get<ICollect>()->Collect(object);
}

void OnEnableAddToObiektyDoZebrania::OnEnable() {
    auto& list = myFunction->ObiektyDoZebrania;
    if (std::find(list.begin(), list.end(), Ref<Object>(object)) == list.end()) list.emplace_back(object);
}

void OnEnableAddToObiektyDoZebrania::OnDisable() { std::erase(myFunction->ObiektyDoZebrania, Ref<Object>(object)); }
