/*
 * Records what happens in a played game and writes it out as one line of JSON. Event handlers set
 * up in the constructor note kills, deaths, buildings and missions, while Watch, called once a
 * frame, finds by comparison what no event here reports, such as purchases, payments and trips.
 * Nearly everything goes through Note, which keeps the minute of the first time and a running sum
 * under a text key. The current place ties the two ways together: while it is not empty, the last
 * entry of visits belongs to it, and handlers add to that entry.
 */
#include "tests/game/players/PlayDiary.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/interiors/Room.h"
#include "game/items/perks/Perk.h"
#include "game/items/perks/PerkData.h"
#include "game/items/store/MyResources.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/planet/garden/Grzadka.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/ForFix.h"
#include "tests/game/players/KeenHands.h"

// "Kaktus_Pink(Clone)" is a "Kaktus_Pink", "Zelek2 Variant" a "Zelek2".
static std::string Kind(const Ref<Object>& one) {
    if (!one) return "?";
    // Such parts take the name of their parent. Under "Zelek2 Variant(Clone)" an "Aim point" gives
    // "Zelek2": first the bracket is cut off, then the variant.
    const bool part = one->name == "Aim point" || one->name == "Hitboxes";   // of something large
    const std::string name = one->name.substr(0, one->name.find('('));
    return part ? Kind(one->Parent()) : name.substr(0, name.find(" Variant"));
}

PlayDiary::PlayDiary() : start(Time::RealNow()) {
    // Subscribes and stores the matching removal in one go. The handlers hold this diary's
    // address, so each must be removed before the diary is gone. The removal keeps a reference to
    // the event, which must therefore outlive the diary.
    auto listen = [this](auto& event, auto what) {
        auto token = event.Add(what);
        forget.push_back([&event, token] { event.Remove(token); });
    };
    listen(Actions::PlayerIsDead, [this](Ref<Object>) {
        Note("deaths");
        // The attacker is the one that the hit handler in WatchHits stored last, so it is known
        // only if the captain's hits are being listened to.
        Note("died " + (place.empty() ? "aboard" : place) + ", hit by " + lastAttacker);
        if (!place.empty()) visits.back()["deaths"] = 1;
    });
    listen(Actions::PomocnikIsDead, [this](Ref<Object>, const std::string&) { Note("crew fallen"); });
    listen(Actions::PlayerGetHurth, [this] { Note("hits taken"); });
    listen(Actions::WrogZabity, [this](Ref<Object> enemy) {
        Note("kills");
        Note("killed " + Kind(enemy));
    });
    listen(Actions::NowaCzescStatkuPostawiona, [this](Ref<Room> room) {
        Note("rooms built");
        Note("built " + Kind(room->object));
    });
    listen(Actions::NowaBudowalaPostawiona, [this](const std::string& name) { Note("set up " + name); });
    listen(Actions::AlarmBroncieStatku, [this] {   // the radar's warning, too
        if (ManagerEventowyNaStatku::instance->JestAtakNaStatek) Note("attacks on the ship");
    });
    listen(Actions::MisjaWykonana, [this](MissionsManager::MisionType type) {
        Note("missions done");
        // Indexed by the mission type's number: the order here must follow the enum, and a new
        // type needs a name here.
        static constexpr const char* Kinds[] = {"capsules", "all enemies", "pirate ship", "meat", "uranium", "defence"};
        Note(std::string("mission ") + Kinds[static_cast<int>(type)]);
    });
    listen(Actions::ChangeAmmo, [this](int) {
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        const Ref<PlayerWeapon> hands = captain ? captain->Get<PlayerWeapon>() : nullptr;
        // Counts the event under the name of the weapon in hand. The number that comes with it is
        // not used.
        if (hands && hands->WybranaBrom) Note("fired " + hands->WybranaBrom->weaponName);
    });
    listen(Scenes::loaded, [this](Scene* scene, LoadMode) {
        if (scene->name == "Kosmos_ObcyStatek") Note("pirate ships");
    });
}

PlayDiary::~PlayDiary() {
    for (const auto& one : forget) one();
}

float PlayDiary::Now() const { return static_cast<float>((Time::RealNow() - start) / 60); }

void PlayDiary::Note(const std::string& what, float much) {
    // try_emplace leaves an existing entry alone, so the first time stays while the sum below
    // grows.
    first.try_emplace(what, Now());
    sum[what] += much;
}

void PlayDiary::Watch(const KeenHands& hands) {
    if (!DataCr::instance || !DataCr::instance->InstDataKlas) return;
    const std::string area = "area " + std::to_string(DataCr::instance->InstDataKlas->Level);
    if (!first.contains(area)) Note(area);
    // These two run on every call: new enemies must be listened to before they are hit, and the
    // waiting time is added up frame by frame. The rest search or compare more and run every half
    // second.
    WatchHits();
    WatchStuck(hands);
    sinceLook += Time::RealDelta();
    constexpr float LooksEvery = 0.5f;   // s
    if (sinceLook < LooksEvery) return;
    // Adds the time since the last look, so it has to come before the reset.
    if (MyShip_Manager::instance) sum["minutes aboard"] += sinceLook / 60;
    sinceLook = 0;
    WatchPlace();
    WatchPerks();
    WatchTrays();
    WatchShop();
    WatchPurse();
    if (MyShip_Manager::instance) WatchLevels();
}

// --- Trips

static float Purse() { return static_cast<float>(MojeZasoby::instance->myResources->GetItemsAmmount(Zasoby::Coins)); }

static std::map<std::string, float> Belongings() {
    // Each key is there from the start, even at zero, so every visit reports the same goods.
    std::map<std::string, float> all{{"ore", 0}, {"fuel", 0}, {"food", 0}, {"coins", Purse()}};
    for (Zasoby::ItemType type : GameMenager::instance->MagazynStatkuOB->CoNaStatku) {
        constexpr Zasoby::ItemType Food[] = {Zasoby::Mieso, Zasoby::Potato, Zasoby::SpaceOwoc1, Zasoby::SpaceOwoc2, Zasoby::SpaceOwoc3, Zasoby::SpaceOwoc4, Zasoby::Burger, Zasoby::Zupa};
        if (type == Zasoby::Ruda) ++all["ore"];
        if (type == Zasoby::Fuel) ++all["fuel"];
        if (std::ranges::count(Food, type)) ++all["food"];
    }
    return all;
}

static std::string KindOfPlace() {
    if (Scenes::IsLoaded("Kosmos_ObcyStatek")) return "pirate ship";
    if (!Scenes::IsLoaded("Planeta") || !MyFunction::Shared()->StatekPlayer) return "";   // nobody has landed yet
    return Place_Manager::instance->CzyJestemSwojaPlaneta ? "own planet" : MiningPlanet::IsActive() ? "mining planet" : "planet";
}

void PlayDiary::WatchPlace() {
    const std::string now = KindOfPlace();
    if (now != place) {
        place = now;
        arrived = Now();
        // What he has on arrival is the base from which this visit's gain is counted.
        brought = Belongings();
        if (!place.empty()) visits.push_back({{"least life, %", 100}, {"zone", static_cast<float>(DataCr::instance->InstDataKlas->Level)}});
        if (place == "planet" || place == "mining planet") Note("planets");
        if (place == "own planet") Note(place);
    }
    // Aboard, the last visit stays as it was at the last look before he left.
    if (place.empty()) return;
    for (const Ref<Grzadka>& bed : FindAll<Grzadka>()) {
        // The set is shared with WatchHits. Insert succeeds only once for an object, so a bed
        // counts once however long it stays sown.
        if (bed->Stan() == Grzadka::JakiStan::Zasiana && watched.insert(bed->object).second) Note("sown beds");
    }
    for (Zasoby::ItemType type : GameMenager::instance->MagazynStatkuOB->CoNaStatku) first.try_emplace("goods " + Zasoby::NameOf(type), Now());
    std::map<std::string, float>& visit = visits.back();
    // Worked out anew from the base at each look, not added up: 3 ore on arrival and 5 now give 2.
    // Coins spent on the way give 0, not a negative gain.
    for (const auto& [what, count] : Belongings()) visit[what] = std::max(0.0f, count - brought[what]);
    visit["minutes"] = Now() - arrived;
    if (const Ref<Life> life = MyFunction::Shared()->Player ? MyFunction::Shared()->Player->Get<Life>() : nullptr) {
        float& least = visit["least life, %"];
        least = std::min(least, 100.0f * static_cast<float>(std::max(life->LifeT, 0)) / static_cast<float>(life->Full()));
    }
    // The map holds only numbers, so the kind of place is stored as a key with the value 1.
    visit[place] = 1;
}

// --- Hits

// Shots know no owner: it is the enemy from whose side they come.
static std::string Attacker(const DamageInfo& hit, const Ref<Object>& victim) {
    const std::vector<Ref<Object>>& enemies = MyFunction::Shared()->EnemyList;
    // Tries the surest answer first: the hitting object or one of its parents is a listed enemy.
    // Then comes a living body above it, and last a guess from the shot's direction.
    for (Ref<Object> one = hit.Obiekt; one; one = one->Parent()) {
        if (std::ranges::count(enemies, one)) return Kind(one);
    }
    const Ref<Life> body = hit.Obiekt ? hit.Obiekt->GetAbove<Life>() : nullptr;   // a house's gun
    if (body && body->object != victim) return Kind(body->object);
    Ref<Object> likely;
    float best = 0.9f;   // cosine
    for (const Ref<Object>& enemy : enemies) {
        if (!enemy) continue;
        // Compares the line from enemy to victim with the flight of the shot. With the enemy
        // straight to the left, a shot flying right gives 1, one flying at 45 degrees 0.71, which
        // is below the limit. The best angle wins, whatever the distance.
        const float ahead = Dot((victim->Position() - enemy->Position()).XY().Normalized(), hit.Direction.Normalized());
        if (ahead <= best) continue;
        best = ahead;
        likely = enemy;
    }
    return likely || hit.Obiekt ? Kind(likely ? likely : hit.Obiekt) : "?";
}

void PlayDiary::WatchHits() {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    std::vector<Ref<Object>> about = MyFunction::Shared()->EnemyList;
    about.push_back(captain);
    for (const Ref<Object>& one : about) {
        // Objects seen before are skipped. Without this each frame would add another handler, and
        // one hit would count many times.
        if (!one || !watched.insert(one).second) continue;
        const bool his = one == captain;
        if (!his) Note("met " + Kind(one));
        const Ref<DeathEffectManager> body = one->Get<DeathEffectManager>();
        if (!body) continue;
        auto token = body->OnHitWithReference.Add([this, his, one](DamageInfo& hit) {
            // Stored before the notes below use it, and kept for the note on his death.
            if (his) lastAttacker = Attacker(hit, one);
            if (his && !place.empty()) visits.back()["life lost"] += static_cast<float>(hit.Damage);
            Note(his ? "hit by " + lastAttacker : "hit " + Kind(one));
            if (his) Note("lost to " + lastAttacker, static_cast<float>(hit.Damage));
        });
        forget.push_back([body, token] {
            // The enemy may be gone long before the diary ends, and then there is nothing to
            // remove.
            if (body) body->OnHitWithReference.Remove(token);
        });
    }
}

// --- Aboard, and what he uses

// Machines are at work where something comes to lie on a tray.
void PlayDiary::WatchTrays() {
    // Forgets the counts away from the ship, so that changes during a trip do not pass for work
    // done on his return.
    if (!MyShip_Manager::instance) return trays.clear();
    const bool alarm = FindAny<ShipHazardView>() || FindAny<ForFix>();
    if (alarm && !trouble) Note("alarms aboard");
    // Only the change from calm to alarm counts, not each look while it lasts.
    trouble = alarm;
    for (const Ref<Pulki>& tray : FindAll<Pulki>()) {
        const Ref<Room> room = tray->MagazynNaStatku ? nullptr : tray->object->GetAbove<Room>();
        if (!room) continue;
        // A tray seen for the first time starts at its present count, so what already lies there
        // is no work. Later, 2 and then 5 pieces note 3, and a tray that was emptied notes
        // nothing.
        int& before = trays.try_emplace(tray, tray->IleMamTowaru()).first->second;
        const int more = tray->IleMamTowaru() - std::exchange(before, tray->IleMamTowaru());
        if (more > 0) Note("used " + Kind(room->object), static_cast<float>(more));
    }
}

void PlayDiary::WatchPerks() {
    const Ref<PerkData>& data = GameMenager::instance->PerkDataSO;
    const size_t now = data ? data->Used_perks_List.size() : 0;
    for (; perks < now; ++perks) {
        const std::string& name = data->Used_perks_List[perks]->name;
        Note("perk " + name.substr(name.rfind('/') + 1));
    }
    // If the list has become shorter, the count goes down with it, and perks added afterwards are
    // noted again.
    perks = now;
}

void PlayDiary::WatchShop() {
    const bool open = Scenes::IsLoaded("UI_Equipment");
    for (const Ref<SO_Equipment_Item>& item : Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Items) {
        const std::string name = item->ItemName();
        // The remembered amount follows every change, but only a rise while the equipment window
        // is loaded counts as bought.
        const int now = item->Ile(), before = std::exchange(owned[name], now);
        if (open && now > before) Note("bought " + name);
    }
}

// Looks into a purse again. What leaves it coin by coin, as at a building site, is one bill.
void PlayDiary::Bill(Wallet& wallet, float coins) {
    // For looks at 100, 90, 75 and 75 coins, the first fall opens a bill "of" 100, the second adds
    // to it, and it ends at 25 coins. The look without a fall closes it, so the next payment opens
    // a new one.
    const float before = std::exchange(wallet.coins, coins);
    const bool pays = coins < before, goesOn = std::exchange(wallet.pays, pays);
    if (pays && !goesOn) bills.push_back({{"minute", Now()}, {"coins", 0}, {"of", before}});
    if (pays) bills.back()["coins"] += before - coins;
}

// A coin that he finds is in both: his own buy gear and buildings, the ship's buy rooms, better guns and a better crew.
void PlayDiary::WatchPurse() {
    Bill(purse, Purse());
    if (MyShip_Manager::instance && ZasobyNaStatku::instance) Bill(chest, static_cast<float>(ZasobyNaStatku::instance->IleTegoMamWZasobach(Zasoby::Coins)));
    constexpr float Hour = 60;   // minutes
    // The number of entries tells which hour is due: the first is written at minute 60, the second
    // at 120.
    if (Now() < Hour * static_cast<float>(hours.size() + 1)) return;
    const PlayerData& saved = *DataCr::instance->InstDataKlas;
    hours.push_back({{"purse", purse.coins}, {"area", static_cast<float>(saved.Level)}, {"crew", static_cast<float>(saved.DictMyZaloganci->size())}, {"fallen", static_cast<float>(saved.DeathZaloganci->size())}});
}

// What got a level more.
void PlayDiary::WatchLevels() {
    const PlayerData& saved = *DataCr::instance->InstDataKlas;
    auto look = [this](const std::string& what, int level) {
        // All crew members share one key, and so do all guns: only a level above the highest so
        // far counts. With 3 reached, raising another from 1 to 2 notes nothing. The first look
        // only sets the mark.
        int& highest = owned.try_emplace(what, level).first->second;
        if (level > highest) Note("improved " + what);
        highest = std::max(highest, level);
    };
    if (saved.PlayerZalogData) look("captain", saved.PlayerZalogData->LevelUp);
    for (const auto& [name, member] : saved.DictMyZaloganci) look("crew", member->LevelUp);
    for (const Ref<ShipGuns::Dzialko>& gun : FindAll<ShipGuns::Dzialko>()) look("gun", gun->GetUpgradeData().at(0).CurrentLevel);
}

// --- Where he is stuck

void PlayDiary::WatchStuck(const KeenHands& hands) {
    // A new wish starts the clock again and allows a new report.
    if (hands.Wish() != lastWish) {
        lastWish = hands.Wish();
        waited = 0;
        stuckHere = false;
    }
    waited += Time::RealDelta();
    if (lastWish.starts_with("wait")) sum["minutes of waiting"] += Time::RealDelta() / 60;
    constexpr float Long = 90, LongAway = 480;
    // Once he has moved on, a later long stay may be reported again.
    if (hands.Away() < LongAway) stuckAway = false;
    const bool away = hands.Away() > LongAway && !stuckAway;
    // Reports the same wish held for 90 s, or 480 s in one place even if his wishes change. The
    // two flags keep either from being repeated each frame.
    if (!away && (waited < Long || stuckHere)) return;
    stuckHere = true;
    stuckAway |= away;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Vector3 at = captain ? captain->Position() : Vector3();
    std::ostringstream line;
    // Seconds divided by 6, rounded, then by 10 are minutes with one decimal: 95 s give 16, and so
    // 1.6.
    line << "minute " << std::round((Time::RealNow() - start) / 6) / 10 << ": " << lastWish << (away ? " for eight minutes in one place" : "") << " at " << std::round(at.x) << ", " << std::round(at.y);
    stuck.push_back(line.str());
}

std::string PlayDiary::Line(int seed) const {
    std::ostringstream line;
    auto values = [&line](const std::map<std::string, float>& all) {
        line << "{";
        const char* between = "";
        // The exchange hands out an empty text before the first entry and a comma before each
        // later one, so none is left at the end.
        for (const auto& [what, value] : all) line << std::exchange(between, ", ") << '"' << what << "\": " << value;
        line << "}";
    };
    line << "{\"seed\": " << seed << ", \"first\": ";
    values(first);
    line << ", \"sum\": ";
    values(sum);
    // The three lists have the same shape, an array of maps, so one loop over pointers writes them
    // without copying.
    for (const auto& [name, list] : {std::pair{"visits", &visits}, {"hours", &hours}, {"bills", &bills}}) {
        line << ", \"" << name << "\": [";
        const char* comma = "";
        for (const auto& one : *list) {
            line << std::exchange(comma, ", ");
            values(one);
        }
        line << "]";
    }
    line << ", \"stuck\": [";
    const char* between = "";
    for (const std::string& one : stuck) line << std::exchange(between, ", ") << '"' << one << '"';
    line << "]}";
    return line.str();
}
