/*
 * Decides how the captain leaves an interior: by blowing it up or by calling the lander to a pad.
 * LootLeft lists what is still worth fetching and sets arrows to it as a side effect. The
 * detonator asks it for a warning and before it offers itself to the guns. From there control
 * leaves through events that other components listen to.
 */
#include "game/interiors/rooms/WaysOut.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/data/Log.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/PickUps.h"

DESCRIBE(DetonatorStatku, NaKoniecZycia, WysadzStatek)
DESCRIBE(Lotnisko, PozycjaLadowania, Sign, WzywajSamolot)

// What he hasn't picked up, the nearest first.
static std::vector<Ref<Object>> LeftAboard() {
    const MyFunction& board = *MyFunction::Shared();
    const std::vector<Ref<Room>> rooms = FindAll<Room>();
    // A copy, so the shared list keeps what is filtered out here. The order by distance needs a
    // captain on the board.
    std::vector<Ref<Object>> left = board.ObiektyDoZebrania;
    std::erase_if(left, [&](const Ref<Object>& one) {
        return !one || !one->Active() || one->layer != OnLayer::Loot || std::ranges::none_of(rooms, [&](const Ref<Room>& room) { return room->Contains(one->Position().XY()); });
    });
    std::ranges::sort(left, {}, [&](const Ref<Object>& one) { return Distance(one->Position(), board.Player->Position()); });
    return left;
}

static void PointAtLeft(const Ref<Object>& thing) {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (pointers && !pointers->IsThisTargetOnTheList(thing)) pointers->AddPointer(thing, pointers->SmallArrow, true, true, true, 0.04f, false, true);
}

// At the nearest; how many there are.
static int PointAtMissedChest() {
    std::vector<Ref<Object>> chests = LeftAboard();
    // What carries an OnPickUpEvent counts as a chest.
    std::erase_if(chests, [](const Ref<Object>& one) { return !one->Get<OnPickUpEvent>(); });
    if (!chests.empty()) PointAtLeft(chests.front());
    return static_cast<int>(chests.size());
}

std::string LootLeft(Vector2 from, float aFewSteps, bool sentBefore) {
    const int chests = PointAtMissedChest();
    // Whoever was sent back before is not asked again for coins or towed goods, so without a chest
    // the answer is empty.
    if (chests == 0 && sentBefore) return "";
    const std::vector<Ref<Object>> left = LeftAboard();
    const auto isTowed = [](const Ref<Object>& one) {
        const Ref<ItemLoot> loot = one->Get<ItemLoot>();
        return loot && loot->SposobPrzenoszenia() == SposobPrzenoszenia::Lina;
    };
    std::map<Zasoby::ItemType, int> goods;
    int pieces = 0;
    bool near = false;   // what he couldn't tow with the rest
    for (const Ref<Object>& one : left) {
        // Coins count by their amount, towed things by the piece.
        if (const Ref<CoinLoot> coins = one->Get<CoinLoot>()) goods[Zasoby::Coins] += coins->ile;
        if (!isTowed(one)) continue;
        ++goods[one->Get<ItemLoot>()->CoDaje()], ++pieces;
        near |= Distance(one->Position().XY(), from) < aFewSteps;
    }
    constexpr int EnoughPieces = 3, EnoughCoins = 10;
    // Reading by key creates the entry for coins even if there are none, so it has to be erased or
    // a zero would be listed. Nine coins and two towed pieces far off give nothing; a third piece,
    // or one nearby, brings the pieces back without the coins; with ten coins everything is
    // listed.
    if (goods[Zasoby::Coins] < EnoughCoins) {
        goods.erase(Zasoby::Coins);
        if (pieces < EnoughPieces && !near) goods.clear();
    }
    if (chests == 0 && goods.empty()) return "";
    // The list is sorted by distance, so the first match is the nearest among the kinds that are
    // still listed.
    const auto nearest = std::ranges::find_if(left, [&](const Ref<Object>& one) {
        return isTowed(one) ? goods.contains(one->Get<ItemLoot>()->CoDaje()) : goods.contains(Zasoby::Coins) && one->Get<CoinLoot>();
    });
    if (nearest != left.end()) PointAtLeft(*nearest);
    std::string list;
    const auto add = [&](const std::string& picture, int count) {
        list += (list.empty() ? "" : "  ") + ("<nobr><sprite name=" + picture + "> ") + std::to_string(count) + "</nobr>";
    };
    if (chests > 0) add("Chest", chests);
    for (const auto& [item, count] : goods) add(item == Zasoby::Coins ? "LooseCoins" : Zasoby::NameOf(item), count);
    return list;
}

void DetonatorStatku::Update() {
    constexpr float Beside = 3.3f, Reads = 4, Insists = 20, Aside = -3;   // world units, s; what a second aside counts
    MyFunction& board = *MyFunction::Shared();
    std::vector<Ref<Object>>& targets = board.EnemyListOutside;
    // Taken out every frame and put back at the very end, so each early return leaves it no
    // target. It must also be out before the search for enemies below, or it would count itself as
    // one in its own room.
    std::erase(targets, Ref<Object>(object));
    const Ref<Room> room = object->GetAbove<Room>();
    if (!room) return;
    const auto isHere = [&](const Ref<Object>& one) { return one && one->Active() && room->Contains(one->Position().XY()); };
    const bool comes = isHere(board.Player);
    // Once he has been there he may step back and shoot through the door, as long as he sees no enemy.
    const auto fightsHim = [&](const Ref<Object>& one) { return isHere(one) || (!comes && one && one->Active() && board.CzyWKamerze(one->Position())); };
    const bool fights = std::ranges::any_of(board.EnemyList, fightsHim) || std::ranges::any_of(targets, fightsHim);
    if (comes && !told) TellWhatGoesWithIt();
    // A fight sets the time back to zero; being out of the room in peace merely stops it.
    inPeaceFor = fights ? 0 : inPeaceFor + (comes ? Time::Delta() : 0);
    const bool beside = comes && Distance(board.Player->Position(), object->Position()) < Beside;
    // Time beside it is lost three times as fast as it is gained: 12 s are gone after 4 s away.
    // Clamp returns the upper bound itself, which is why the comparison with == below works.
    besideFor = Clamp(besideFor + (beside ? 1 : Aside) * Time::Delta(), 0, Insists);
    const bool insists = besideFor == Insists, canBeHit = inPeaceFor > Reads || insists;
    object->layer = canBeHit ? OnLayer::Enemies : OnLayer::Furniture;   // which shots fly past: it shields nobody
    // Shots may hit it after he has moved away, but to become a target it needs him beside it and
    // 4 s on that clock.
    if (!canBeHit || !beside || besideFor < Reads) return;
    const PlayerWeapon& gun = *board.Player->Get<PlayerWeapon>();
    const bool fires = gun.FiresByHand() || gun.WasTouched();
    // LootLeft stands last because it searches all rooms and sets arrows, which is needed only if
    // he neither insists nor fires. With Infinity every towed piece counts as near, so a single
    // one is enough to hold the guns back.
    if (insists || fires || LootLeft(object->Position().XY(), Infinity, false).empty()) targets.emplace_back(object);
}

void DetonatorStatku::TellWhatGoesWithIt() {
    // Set even if nothing is left aboard, so the loot is looked up for the warning just once.
    told = true;
    const std::string loot = LootLeft(object->Position().XY(), Infinity, false);
    if (!loot.empty()) Actions::Warn.Raise(Format(Language::Text("LootInTheBlast"), {loot}));
}

void DetonatorStatku::NaKoniecZycia() {
    Actions::WysadzStatek.Raise();
    Actions::NiechStatekPodleciPodPlayera.Raise();
}

// The shared list would otherwise keep a target that is no longer there.
void DetonatorStatku::OnDisable() { std::erase(MyFunction::Shared()->EnemyListOutside, Ref<Object>(object)); }

void Lotnisko::OnTriggerStay(const Contact& contact) {
    constexpr float Anywhere = 5, Slow = 4, Beside = 1.2f;   // world units, units/s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain || !contact.object || !contact.object->IsBelow(*captain)) return;   // his companions come and go
    // The lander is called at the first touch, while the pull towards the landing place below is
    // renewed at every contact.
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
        // A way counts if it is in use, has a door, that door stands open and he is less than 5
        // units from it.
        return way->isUsed_ && way->Door && way->Door->Anim->GetBool("Open") && Distance(way->object->Position().XY(), place) < Before;
    });
}

void Lotnisko::Update() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (Wykryty || !captain || !captain->Active() || !LiesOpenFrom(captain->Position().XY())) return;
    // The hint gets a condition that fails once he has touched the pad. It holds a reference and
    // tests it, since the pad may be gone by then.
    Hints::Tell("StandOnThePad", [pad = Ref<Lotnisko>(this)] { return pad && !pad->Wykryty; });
}
