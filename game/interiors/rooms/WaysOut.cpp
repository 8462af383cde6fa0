#include "game/interiors/rooms/WaysOut.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "game/captain/UfoControll.h"
#include "game/captain/lander/Statek.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/items/loot/PickUps.h"

DESCRIBE(DetonatorStatku, NaKoniecZycia, WysadzStatek)
DESCRIBE(Lotnisko, PozycjaLadowania, Sign, WzywajSamolot)

std::vector<Ref<Object>> LeftAboard() {
    const MyFunction& board = *MyFunction::Shared();
    const std::vector<Ref<Room>> rooms = FindAll<Room>();
    std::vector<Ref<Object>> left = board.ObiektyDoZebrania;
    std::erase_if(left, [&](const Ref<Object>& one) {
        return !one || !one->Active() || one->layer != OnLayer::Loot || std::ranges::none_of(rooms, [&](const Ref<Room>& room) { return room->Contains(one->Position().XY()); });
    });
    std::ranges::sort(left, {}, [&](const Ref<Object>& one) { return Distance(one->Position(), board.Player->Position()); });
    return left;
}

void PointAtLeft(const Ref<Object>& thing) {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (pointers && !pointers->IsThisTargetOnTheList(thing)) pointers->AddPointer(thing, pointers->SmallArrow, true, true, true, 0.04f, false, true);
}

int PointAtMissedChest() {
    std::vector<Ref<Object>> chests = LeftAboard();
    std::erase_if(chests, [](const Ref<Object>& one) { return !one->Get<OnPickUpEvent>(); });
    if (!chests.empty()) PointAtLeft(chests.front());
    return static_cast<int>(chests.size());
}

void DetonatorStatku::Update() {
    MyFunction& board = *MyFunction::Shared();
    if (seen || !board.Player || !board.Player->Active() || !board.CzyWKamerze(object->Position())) return;
    seen = true;
    PointAtMissedChest();
}

void DetonatorStatku::NaKoniecZycia() {
    Actions::WysadzStatek.Raise();
    Actions::NiechStatekPodleciPodPlayera.Raise();
}

void DetonatorStatku::OnEnable() { DungeonCratorAcions::DungeonWasCreated_Yield2.Add(this, &DetonatorStatku::ShowToGuns); }

void DetonatorStatku::OnDisable() {
    DungeonCratorAcions::DungeonWasCreated_Yield2.Remove(this, &DetonatorStatku::ShowToGuns);
    std::erase(MyFunction::Shared()->EnemyListOutside, Ref<Object>(object));
}

void DetonatorStatku::ShowToGuns() {
    auto& targets = MyFunction::Shared()->EnemyListOutside;
    if (std::ranges::find(targets, Ref<Object>(object)) == targets.end()) targets.emplace_back(object);
}

void Lotnisko::OnTriggerStay(const Contact& contact) {
    constexpr float Anywhere = 5, Slow = 4, Beside = 1.2f;   // world units, units/s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain || !contact.object || !contact.object->IsBelow(*captain)) return;   // his companions come and go
    if (!std::exchange(Wykryty, true)) WzywajSamolot();
    if (const Ref<UfoControll> hero = captain->Get<UfoControll>()) hero->RequestInteractionAttraction(PozycjaLadowania->Position().XY(), Anywhere, Slow, Beside, 0.1f);
}

void Lotnisko::WzywajSamolot() {
    Log::Message("WzywajSamolot", this);
    if (Sign) Sign->SetActive(false);
    Actions::StatekLecNaLotnisko.Raise(this);
}

// From an open door to its room, or from within.
bool Lotnisko::LiesOpenFrom(Vector2 place) const {
    constexpr float Before = 5;   // world units
    const Ref<Room> room = object->GetAbove<Room>();
    if (!room) return false;
    return room->Contains(place) || std::ranges::any_of(room->ConnectionPoints, [&](const Ref<ConnectionPoint>& way) {
        return way->isUsed_ && way->Door && way->Door->Anim->GetBool("Open") && Distance(way->object->Position().XY(), place) < Before;
    });
}

void Lotnisko::Update() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (Wykryty || !captain || !captain->Active() || !LiesOpenFrom(captain->Position().XY())) return;
    Hints::Tell("StandOnThePad", [pad = Ref<Lotnisko>(this)] { return pad && !pad->Wykryty; });
}
