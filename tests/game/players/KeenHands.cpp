#include "tests/game/players/KeenHands.h"

#include <algorithm>
#include <cmath>

#include "engine/ai/Paths.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/tiles/Grid.h"
#include "engine/time/Time.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/window/Screen.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/work/PlanetTapRoutePlanner.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/UfoGunControll.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/enemies/ships/Statek2D.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"
#include "game/hud/bars/UI_Weapons.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interaction/InteractionController.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/fights/Arena.h"
#include "game/interiors/fights/BurningWay.h"
#include "game/interiors/rooms/WaysOut.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/windows/UI_Planety.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/UI_Space.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "game/places/landing/Fontanna.h"
#include "game/places/landing/MojaPlaneta.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/scenery/hanging/Ropes.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/Smiec.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/windows/BudowanieUI.h"
#include "game/ship/windows/UI_OknoRoom.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/windows/Team_UI.h"
#include "tests/support/Way.h"

using Kind = ShipRooms::RodzajCzesciStatku;

static bool Playing() { return Captain() && Captain()->Active(); }
static bool Boards(const std::string& wish) { return wish == "go home" || wish == "go aboard" || wish == "leave his planet" || wish == "flee"; }
static bool AtAGun() { return ObslugaDzialek::instance && ObslugaDzialek::instance->WybraneDzialko; }

// The nearest of these that is there; none: none is.
template <class List>
static Ref<Object> Nearest(const List& things, Vector3 to) {
    Ref<Object> best;
    for (const auto& thing : things) {
        if (!thing) continue;
        Ref<Object> object;
        if constexpr (requires { thing->object; }) object = thing->object;
        else object = thing;
        if (object->Active() && (!best || Distance(object->Position(), to) < Distance(best->Position(), to))) best = object;
    }
    return best;
}

// A beam, hot steam or a cannon's ball comes along here, or is about to.
static bool Burns(Vector2 place) {
    constexpr float Body = 1.8f;
    return std::ranges::any_of(BurningWay::Present, [place](const Ref<BurningWay>& way) {
        const Vector2 from = way->object->Position().XY(), along = way->object->PointToWorld(way->end).XY() - from;
        const float part = std::clamp(Dot(place - from, along) / Dot(along, along), 0.0f, 1.0f);
        return Distance(place, from + along * part) < Body;
    });
}

// Somebody has shown that he is about to shoot, or to dash, through there.
static bool LiesOnALineOfFire(Vector2 place) {
    constexpr float Body = 1;   // world units
    const auto shows = [place](const Ref<Object>& on, float wide) {
        const Ref<LineRenderer> line = on ? on->Get<LineRenderer>() : nullptr;
        if (!line || !line->Enabled() || line->points.size() < 2) return false;
        const Vector2 from = line->points[0].XY(), way = (line->points[1].XY() - from).Normalized();
        return Dot(place - from, way) > 0 && std::fabs(Cross(way, place - from)) < wide;
    };
    return std::ranges::any_of(MyFunction::Shared()->EnemyList, [&shows](const Ref<Object>& one) {
        return one && one->Active() && (shows(one->FindChild("Side/Arm/Muzzle/Line"), Body) || shows(one->FindChild("Way"), 1.4f * Body));
    });
}

// The light under a storm tells where its lightning comes down, a mech's ring where it fires; he needs a moment to see that.
static bool WillBeStruck(Vector2 place) {
    if (Burns(place) || LiesOnALineOfFire(place)) return true;
    for (const Ref<CreatureQztAttackWarning2D>& warning : FindAll<CreatureQztAttackWarning2D>()) {
        if (warning->Committed() && warning->ChargeProgress() > 0.35f && Distance(warning->LockedPoint(), place) < 1.2f) return true;
    }
    return std::ranges::any_of(MyFunction::Shared()->EnemyList, [place](const Ref<Object>& one) {
        const Ref<Object> light = one ? one->FindChild("Side/Look/Warning") : nullptr, lightning = light ? one->FindChild("Side/Look/Bite") : nullptr;
        const Vector2 by = one ? one->Position().XY() - place : Vector2();
        return light && (light->Active() || lightning->Active()) && std::fabs(by.x) < 1.2f && by.y > 0 && by.y < 7;
    });
}

// The nearest enemy in one of the ship's rooms.
static Ref<Object> Boarder() {
    std::vector<Ref<Object>> inside = MyFunction::Shared()->EnemyList;
    const std::vector<Ref<Room>>& rooms = MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku;
    std::erase_if(inside, [&](const Ref<Object>& one) {
        return !one || std::ranges::none_of(rooms, [&](const Ref<Room>& room) { return room && room->Contains(one->Position().XY()); });
    });
    return Nearest(inside, Captain()->Position());
}

static bool InSight(Vector2 from, Vector2 to) {
    ContactFilter walls;
    walls.layers = LayerMask::Of({18, 19, 20, 22, 23});   // a shut door, too
    walls.triggers = false;
    return !Physics::Line(from, to, walls);
}

// The way out of a room that leads to another one, over any number of rooms; none: he is there, or there is no way.
static Ref<ConnectionPoint> DoorTowards(const Ref<Room>& from, const Ref<Room>& to) {
    std::map<Room*, Ref<ConnectionPoint>> first{{from.get(), nullptr}};
    for (std::vector<Ref<Room>> ahead{from}; !ahead.empty();) {
        std::vector<Ref<Room>> next;
        for (const Ref<Room>& room : ahead) {
            if (room == to) return first[room.get()];
            for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
                const Ref<Room> beyond = point ? point->ConnectedRoom : nullptr;
                if (!beyond || !point->isUsed_ || first.contains(beyond.get())) continue;
                first[beyond.get()] = room == from ? point : first[room.get()];
                next.push_back(beyond);
            }
        }
        ahead = next;
    }
    return nullptr;
}

static constexpr int OnALine = 11;   // layer

// Coins and the like that he sees.
static Ref<Object> LyingAbout(float range) {
    std::vector<Ref<Object>> things = MyFunction::Shared()->ObiektyDoZebrania;
    const Vector3 at = Captain()->Position();
    std::erase_if(things, [&](const Ref<Object>& one) { return !one || one->layer == OnALine || Distance(one->Position(), at) > range || !InSight(at.XY(), one->Position().XY()); });
    return Nearest(things, at);
}

void KeenHands::Move(Player player) {
    const bool out = Captain() && Captain()->Active();
    if (player == Player::Idle && out) return device.LetGo();
    const float seconds = Time::RealDelta();
    for (float* clock : {&sinceThought, &sinceWay, &sinceProgress, &sincePress, &sinceWindow, &here}) *clock += seconds;
    if (sinceThought >= ThinksEvery) {
        sinceThought = 0;
        Think();
    }
    Steer();
}

void KeenHands::Think() {
    going = firing = false;
    if (InAWindow()) return;
    if (UI_Space::instance && Scenes::IsLoaded("UI_Space")) return OnTheMap();
    const std::string now = MyShip_Manager::instance ? "MyShip" : GameMenager::instance && GameMenager::instance->WybraneMiejsceNaMapie ? GameMenager::instance->WybraneMiejsceNaMapie->NamePlanety : "";
    if (place != now) {
        place = now;
        here = 0;
        stay = 60 + 120 * Part();
        taste = Part();
        saves = Part() < 0.5f;
        shopped = delivering = improved = noRoom = false;
        restless = 0;
        looks = 0;
        gear = nullptr;
        tried.clear();
        ++flights;
    }
    if (MyShip_Manager::instance) return Playing() ? Aboard() : void();
    if (MojaPlaneta::instance) return Outside();
    if (Playing()) return AmongPirates();
    const Ref<Lotnisko> pad = FindAny<Lotnisko>();
    if (!pad || !pad->Wykryty || !MyFunction::Shared()->StatekPlayer) return;
    wish = "take off";   // what he left behind may keep the lander waiting
    goal = MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(0, 8);
    going = true;
    way->clear();
}

// --- Windows, the map

bool KeenHands::InAWindow() {
    if (!EventSystem::First() && Time::Scale() > 0.3f) {
        answers.clear();
        steps = 0;
        sinceWindow = 0;
        return false;
    }
    if (std::min(sincePress, sinceWindow) < (steps ? 0.3f : 1.0f)) return true;   // he reads
    constexpr float RoomsCome = 2;   // s until new ones are presented
    if (BudowanieUI::instance && !wantsToBuild && (sinceWindow < RoomsCome || !BudowanieUI::instance->BtnExitObj->Active())) return true;
    if (LookForTheStranded()) return true;
    const Ref<EventSystem> events = EventSystem::Current();
    const Ref<Object> selected = device.with == With::Finger ? Device::ShownFor(Key::Enter) : events ? events->Selected() : nullptr;
    const Ref<Object> choice = wantsToBuild ? nullptr : Choice();
    constexpr int Longest = 80;   // arrows or pulls to what he wants: a long row has many cards
    if (choice && steps < Longest && Press(choice, selected)) {
        ++steps;
        wish = "choose " + choice->name;
        return true;
    }
    const std::string window = selected ? "answer " + selected->name : "look for an answer";
    wish = window;
    const bool unwanted = (BudowanieUI::instance || Team_UI::instance || (UI_OknoRoom::instance && UI_OknoRoom::instance->CzyWlaczoneOkno()) || Scenes::IsLoaded("UI_Equipment") || UI_Planety::instance || SettingsDialogController::IsOpen) && !wantsToBuild;
    if (unwanted || ++answers[window] > 3) PressOnce(Key::Escape);   // it leads nowhere
    else PressOnce(selected ? Key::Enter : Key::Down);
    return true;
}

void KeenHands::OnTheMap() {
    if (const Ref<Object> button = UI_Space::instance->CurrentGameState() == GameMenager::GameState::StronaGlowna ? ChooseOnTheMap() : nullptr) {
        wish = "choose " + button->name;
        const Ref<EventSystem> events = EventSystem::Current();
        if (sincePress > 1 && !Press(button, events ? events->Selected() : nullptr)) PressOnce(Key::Right);
        return;
    }
    wish = "fly on";
    if (UI_Space::instance->ActsByItself() || sincePress <= 2) return;
    const MapRouteChoiceController& fork = *UI_Space::instance->GenMapySwiata->RouteChoice;
    const Ref<Object> place = device.with == With::Finger && fork.IsChoosing() && !fork.HasRoutePreview() ? FindObject("Stop(Clone)") : nullptr;
    if (!place || !Press(place, nullptr)) PressOnce(Key::Enter);
}

// What arrows choose on the map in place of an icon.
static Ref<Object> StopAt(Vector2 icon) {
    std::vector<Ref<Object>> stops;
    for (const Control* one : Control::All()) {
        if (one->object->name == "Stop(Clone)" && EventSystem::Reachable(*one)) stops.push_back(one->object);
    }
    const auto nearest = std::ranges::min_element(stops, {}, [icon](const Ref<Object>& one) { return Distance(Device::PlaceOf(*one), icon); });
    return nearest == stops.end() ? nullptr : *nearest;
}

// He chooses the uninhabited planet, once in each area.
bool KeenHands::LookForTheStranded() {
    const Ref<UI_Space>& map = UI_Space::instance;
    const Ref<Camera> view = Camera::Main();   // none below some windows
    if (!map || !view || !MyShip_Manager::instance || map->ActsByItself() || map->CurrentGameState() == GameMenager::GameState::StronaGlowna || searched >= map->KtoryLevel) return false;
    const Gen_Mapy_Swiata::ObszarComp* area = map->GenMapySwiata->Area(map->KtoryLevel);
    if (!area || !area->MiningPlanet || !area->MiningPlanet->ZespIkonkaNaMapie) return false;
    wish = "look for the stranded";
    const Vector2 icon = view->WorldToScreen(area->MiningPlanet->ZespIkonkaNaMapie->object->Position()).XY();
    const Ref<Object> stop = device.with == With::Gamepad ? StopAt(icon) : nullptr, selected = EventSystem::Current()->Selected();
    if (stop && selected && stop != selected && ++steps < 15 && Press(stop, selected)) return true;
    searched = map->KtoryLevel;
    sincePress = 0;
    if (stop) PressOnce(Key::Enter);
    else device.ClickOn(icon);
    return true;
}

// --- Aboard

void KeenHands::Aboard() {
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    if (ship.ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::WtrakcieBudowania) {
        if (wish != "put the room there") sinceProgress = 0;
        wish = "put the room there";
        crowded = sinceProgress > 10;
        if (crowded) PressOnce(Key::Escape);
        else if (sincePress > 1.5f) PressOnce(Key::Enter);
        return;
    }
    if (ship.ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujStatkiem) return ImproveTheGun();
    if (ship.StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface) return InTheOpening();
    if (ship.StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek) {
        const bool fights = FightBack(AtAGun() ? 30 : 14);
        if (!fights && PutOut()) return;
        if (const Ref<Object> boarder = Boarder()) {
            if (AtAGun() && sincePress > 3) PressOnce(Key::Escape);   // no gun reaches them
            if (!fights) Want("look for the boarder", boarder);
            return;
        }
        // Who has left a gun walks out of its room before he takes it again.
        const bool manned = AtAGun();
        const float aside = !manned && std::fmod(here, 16.0f) > 12 ? -6 : 0;
        if (const Ref<Object> gun = Nearest(ObslugaDzialek::instance->Dzialka, Captain()->Position())) Want(manned ? "shoot with the gun" : "man the gun", gun, {3 + aside, 1.3f});
        return;
    }
    if (AtAGun()) return sincePress > 1 ? PressOnce(Key::Escape) : void();
    if (PutOut() || Weld()) return;
    wantsToBuild = false;
    if (Wake() || Spend() || Rest() || Supply()) return;
    MakeFuel();
}

void KeenHands::InTheOpening() {
    const Vector3 at = Captain()->Position();
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    if (FightBack(30)) return;
    if (const Ref<Object> weapon = FindObject("First weapon(Clone)")) return Want("take the weapon", weapon);
    if (const Ref<Object> junk = Nearest(FindAll<Smiec>(), at)) return Want("clear away", junk, {0.8f, 0.3f});
    if (Weld()) return;
    if (Wake()) return;
    wantsToBuild = !rooms.CzyMamTakaCzesc(Kind::BoilRoom) || !rooms.CzyMamTakaCzesc(Kind::PotatoGreenhouse);
    if (wantsToBuild) return Want("build", MyShip_Manager::instance->BudowaObjButton, {std::fmod(here, 12.0f) > 9 ? -2.6f : 0.0f, 0});   // who still stands there steps aside first
    MakeFuel();
}

// Whoever has thawed in a pod.
bool KeenHands::Wake() {
    constexpr float Patience = 20;   // s
    for (const Ref<KomoraHibernacyjna>& pod : FindAll<KomoraHibernacyjna>()) {
        if (pod->WJakimStanie() != KomoraHibernacyjna::Stan::GotwyDoODbioru || tried[pod->object] > Patience) continue;
        tried[pod->object] += ThinksEvery;
        return Want("wake the other", pod->object), true;
    }
    return false;
}

// Where there is space for him in that room, near the place.
static Vector2 StandsIn(const Room& room, Vector2 place) {
    const Bounds bounds = room.GetBounds();
    return {Clamp(place.x, bounds.Min().x + 1, bounds.Max().x - 1), Clamp(place.y, bounds.Min().y + 1.2f, bounds.Max().y - 1.8f)};
}

// Fires and torn cables. With his hands full he can do nothing about them.
bool KeenHands::PutOut() {
    const std::vector<Ref<ShipHazardView>> troubles = FindAll<ShipHazardView>();
    const Ref<Object> trouble = Nearest(troubles, Captain()->Position());
    if (!trouble) return false;
    if (AtAGun() && sincePress > 1) PressOnce(Key::Escape);
    if (!Captain()->Get<ToCoNiose>()->items.empty() && sincePress > 1) PressOnce(Key::G);
    const Vector2 at = trouble->Position().XY(), beside = at + Vector2(sinceProgress < 8 ? 2.0f : -2.0f, -0.5f);
    const std::vector<Ref<Room>>& rooms = MyShip_Manager::instance->SO_ShipRooms->AllRoomsStatku;
    const auto room = std::ranges::find_if(rooms, [at](const Ref<Room>& one) { return one && one->Contains(at - Vector2(0, 0.5f)); });   // a cable hangs between two
    Want("put out the last " + std::to_string(troubles.size()), InteractionController::instance->WybranyObiekt == trouble ? Captain()->Position().XY() : room == rooms.end() ? at : StandsIn(**room, beside));   // in reach he lets go: a push would end the work
    return true;
}

// He stands before the nearest hole, where its room has space for him. Every few seconds he tries another place.
bool KeenHands::Weld() {
    const std::vector<Ref<ForFix>> holes = FindAll<ForFix>();
    if (!hole || !hole->Active() || !hole->Get<ForFix>()) hole = Nearest(holes, Captain()->Position());   // he keeps to it: of two as near, each step would change the nearest
    if (!hole || !ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Ruda, 1)) return false;
    const Vector2 at = hole->Position().XY();
    const Room& room = *hole->Get<ForFix>()->roomInfo->object->Get<Room>();
    std::vector<Vector2> places;
    for (Vector2 beside : {Vector2(0, -2.2f), Vector2(-1.7f, 1.9f), Vector2(1.7f, 1.9f), Vector2(-1.9f, 0), Vector2(1.9f, 0), Vector2(0, 2.2f)}) {
        const Vector2 place = StandsIn(room, at + beside);
        constexpr float Reach = 2.7f;
        if (Distance(place, at) < Reach) places.push_back(place);
    }
    constexpr float Patience = 8;   // s
    if (places.empty()) return false;
    const Vector2 place = places[static_cast<size_t>(here / Patience) % places.size()];
    Want("weld the last " + std::to_string(holes.size()), place);
    constexpr float There = 1;   // world units
    if (Distance(place, Captain()->Position().XY()) < There || Captain()->Get<PlayerStateMenager>()->IsRepairing()) going = false;   // whoever steers on passes by
    return true;
}

// There may be no way to the lander. The map has a button of its own.
bool KeenHands::LeaveByTheMap() {
    constexpr float Patience = 60;   // s
    const Ref<Object> button = FindObject("Canvas_OnlyKasa/Safe/Map");
    if ((tried[Hangar::instance->MojStatek->object] += ThinksEvery) < Patience || !button || sincePress < 2) return false;
    wish = "open the map";
    if (device.with == With::Gamepad) return PressOnce(Key::Enter), true;
    sincePress = 0;
    device.ClickOn(Device::PlaceOf(*button));
    return true;
}

void KeenHands::MakeFuel() {
    if (StatekPaliwo::instance->CzyZatankowany() && LeaveByTheMap()) return;
    if (StatekPaliwo::instance->CzyZatankowany()) return Want("leave", Hangar::instance->MojStatek->BtnEnter, {std::fmod(here, 16.0f) > 13 ? 6.0f : 0.0f, 0});   // who has come back steps aside first
    const AsortymentStatkuSO& stock = *MyShip_Manager::instance->Asortyment_Statku;
    const ToCoNiose& hands = *Captain()->Get<ToCoNiose>();
    auto first = [](const std::vector<Ref<IMaszyna>>& machines) { return machines.empty() ? Ref<IMaszyna>() : machines.front(); };
    const Ref<IMaszyna> boiler = first(stock.BoilRoomListPolki), greenhouse = first(stock.GreenHousePotetoList);
    constexpr Vector2 InReach{0, 0.5f};
    auto takesMore = [&](const Ref<IMaszyna>& machine, Zasoby::ItemType type, int wanted) {   // he stands there already
        constexpr float Beside = 2;
        const Ref<Pulki> tray = machine ? machine->OutputShel() : nullptr;
        return hands.CzyMamZasob(type) && hands.IleMamZasobu(type) < wanted && tray && tray->CzyMamTowar() && hands.CzyMogePrzyjacObiekt(type) && Distance(tray->object->Position(), Captain()->Position()) < Beside;
    };
    if (takesMore(boiler, Zasoby::Fuel, StatekPaliwo::instance->IlePotrzebujeT())) return Want("fetch fuel", boiler->OutputShel()->object, InReach);
    if (boiler && takesMore(greenhouse, Zasoby::Potato, boiler->InpuShelf()->MaxLiczbaPrzedmiotowKtoreMogePrzyjac())) return Want("fetch potatoes", greenhouse->OutputShel()->object, InReach);
    if (hands.CzyMamZasob(Zasoby::Fuel)) return Want("fill the lander", StatekPaliwo::instance->InputPulki->object, InReach);
    if (boiler && hands.CzyMamZasob(Zasoby::Potato)) return Want("feed the boiler", boiler->InpuShelf()->object, InReach);
    if (!hands.items.empty() && sincePress > 1) PressOnce(Key::G);   // nobody wants it, and no fuel goes into full hands
    if (boiler && boiler->OutputShel()->CzyMamTowar()) return Want("fetch fuel", boiler->OutputShel()->object, InReach);
    if (greenhouse && greenhouse->OutputShel()->CzyMamTowar()) return Want("fetch potatoes", greenhouse->OutputShel()->object, InReach);
    Want("wait for fuel", StatekPaliwo::instance->InputPulki->object, InReach);
}

// --- Away

// The nearest of those who must fall before the area is won: parts of the ship, or mechs that an arrow leads to. Others of a wave
// may be mechs, too.
static Ref<Object> LastOfTheArea() {
    if (!Captain() || !BitwaKontroler::Rages() || GameMenager::instance->TripGoesOn()) return nullptr;
    const PointerManager& arrows = *PointerManager::instance;
    std::vector<Ref<Object>> left;
    for (const Ref<Object>& enemy : MyFunction::Shared()->EnemyList) {
        const PointerManager::Pointer* arrow = enemy ? arrows.pointers.Find(enemy) : nullptr;
        if (enemy && (enemy->GetAbove<Statek2D>() || (arrow && arrow->Template == arrows.EnemyArrow))) left.push_back(enemy);
    }
    return Nearest(left, Captain()->Position());
}

// He had better come back with his life full. Who is clumsy sees that only in the battles that close a zone.
bool KeenHands::Flees() const {
    const Ref<Life> life = Captain() && (!clumsy || LastOfTheArea()) ? Captain()->Get<Life>() : nullptr;
    return life && life->LifeT < life->Full() / 4;
}

void KeenHands::Outside() {
    const MojaPlaneta& land = *MojaPlaneta::instance;
    const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
    if (!Playing()) {
        // Who only touched the lander gets out again by its button, or where it comes down beside the gate.
        const bool wantsMore = !Flees() && (LastOfTheArea() || (here < stay && !GameMenager::instance->MagazynStatkuOB->JestemPelny));
        const bool byMistake = !Place_Manager::instance->CzyJestemSwojaPlaneta && land.WyszedlPierwszyRazZEStatku && !land.JuzOdlecialem && wantsMore;
        wish = byMistake ? "step out again" : "fly off";
        if (byMistake && lander) {
            const bool shown = PressTheDoor(lander->Get<Statek>()->BtnExit);
            goal = lander->Position().XY() + (std::fmod(here, 6.0f) < 3 ? Vector2(8, 8) : Vector2(0, -8));
            going = !shown;
            way->clear();
            return;
        }
        if (land.WyszedlPierwszyRazZEStatku && lander && land.EnterExitFromPlanetSkr) {
            // Straight up; in a shaft that is wider below he also tries beside it.
            const float aside = here > stay + 20 && std::fmod(here, 6.0f) < 3 ? (std::fmod(here, 12.0f) < 6 ? -5.0f : 5.0f) : 0;
            goal = aside != 0 ? lander->Position().XY() + Vector2(aside, 3) : land.EnterExitFromPlanetSkr->object->Position().XY();
            going = true;
            way->clear();
        }
        return;
    }
    if (Place_Manager::instance->CzyJestemSwojaPlaneta) return FightBack(6) ? void() : AtHome();
    const bool boards = Boards(wish) && lander && Distance(lander->Position(), Captain()->Position()) < 5;   // nobody does who fires
    if (boards) PressTheDoor(lander->Get<Statek>()->BtnEnter);
    const bool sees = FightBack(12);
    const bool beset = sees && (device.with == With::Finger || FightBack(7));   // a phone's gun fires by itself, but not while he digs
    if (!sees) device.Fire(firing = !boards, Camera::Main()->WorldToScreen(Vector3(goal, 0)).XY(), (goal - Captain()->Position().XY()).Normalized());   // he digs
    DrawAGun();
    // Who has just dug presses the button himself.
    const Ref<UI_Weapons> shown = device.with == With::Finger && beset && Captain()->Get<PlayerStateMenager>()->GunWaits() ? FindAny<UI_Weapons>() : nullptr;
    if (shown) device.Touch(firing = true, Device::PlaceOf(*shown->trigger->object));
    fought = std::max(fought + (beset ? ThinksEvery : -ThinksEvery / 2), 0.0f);
    constexpr float Patience = 25;   // s; some can't be reached
    if (beset && fought < Patience && !Flees() && !LastOfTheArea()) return;
    if (Notices() && WillBeStruck(Captain()->Position().XY())) return Dodge({0, 5});
    const Ref<DropButtonManager>& buttons = DropButtonManager::instance;
    if ((wish == "go home" || wish == "flee") && buttons && buttons->actions.Find(MojaPlaneta::instance) && sincePress > 2) PressOnce(Key::G);   // "Depart"
    // Who stands at the lander since he came out steps aside before he boards.
    const Vector2 aside(std::fmod(here, 12.0f) > 9 ? 6.0f : 0.0f, 0);
    if (lander && Flees()) return Want("flee", lander, aside);
    if (const Ref<Object> foe = LastOfTheArea()) {
        constexpr float Blast = 7;   // he shoots from farther away
        const Vector2 by = (foe->Position() - Captain()->Position()).XY();
        firing = true;
        const Ref<UI_Weapons> gun = device.with == With::Finger ? FindAny<UI_Weapons>() : nullptr;
        if (gun) device.Touch(true, Device::PlaceOf(*gun->trigger->object));   // also at hull that hides the rest from him
        else device.Fire(true, Camera::Main()->WorldToScreen(foe->Position()).XY(), by.Normalized());
        const bool buried = static_cast<bool>(Physics::Line(Captain()->Position().XY(), foe->Position().XY(), ContactFilter(OnLayer::Walls, false)));
        Vector2 post = by.Normalized() * -Blast;
        if (sinceProgress > 15 && std::fmod(here, 8.0f) < 3) post = {post.y, -post.x};   // a button or a wall may lie between: he goes round
        Want("win the area", foe, buried ? Vector2() : post);   // to whoever fell into a cave he digs
        if (InSight(Captain()->Position().XY(), goal)) way->clear();   // ships hang above where ways are known
        return;
    }
    if (here > stay || GameMenager::instance->MagazynStatkuOB->JestemPelny) return lander ? Want("go home", lander, aside) : void();
    // Full lines: the lander takes what comes near, and he goes on.
    const ToCoCiagnieNaLinie& lines = *Captain()->Get<ToCoCiagnieNaLinie>();
    const size_t towed = lines.ListaObiektowKtoreNiose.size();
    delivering = towed > 0 && (delivering || !lines.CzyMogePrzyjacObiekt(Zasoby::Ruda));
    if (delivering && lander) return Want("bring home " + std::to_string(towed), lander, {Captain()->Position().x < lander->Position().x ? -5.0f : 5.0f, 0});
    const Ref<ObjectPullerLina> rope = Captain()->GetBelow<ObjectPullerLina>();
    if (rope && rope->Target && lander) return Want("bring the castaway home", lander, {Captain()->Position().x < lander->Position().x ? -4.0f : 4.0f, 0});
    std::vector<Ref<Object>> finds;
    for (const auto& [cell, deposit] : Place_Manager::instance->generatorPlanety->TmapContrZiemia->ZespamowanySprajtZResourcem) finds.push_back(deposit);
    for (const Ref<ItemLoot>& thing : FindAll<ItemLoot>()) {
        if (thing->object->layer != OnALine) finds.push_back(thing->object);
    }
    for (const Ref<PickUp_Weapon>& gun : FindAll<PickUp_Weapon>()) finds.push_back(gun->object);
    if (const Ref<Object> near = LyingAbout(9)) finds.push_back(near);
    for (const Ref<Object>& thing : Place_Manager::instance->ZespObiektyWPlanecie) {   // chests and capsules can be seen in the ground
        const Ref<Object> buried = thing ? thing->FindChild("InGround") : nullptr;
        if (buried && buried->Active()) finds.push_back(buried);
    }
    constexpr float Longest = 10;   // s that he tries to reach one thing; rock may lie before it
    std::erase_if(finds, [this](const Ref<Object>& one) { return tried.contains(one) && tried[one] > Longest; });
    constexpr float Seen = 25;   // a token is worth a way
    const Ref<Object> token = FindObject("Token(Clone)");
    if (token && Distance(token->Position(), Captain()->Position()) < Seen) return Want("dig for the token", token);
    const Ref<Fontanna> fountain = FindAny<Fontanna>();   // it can be seen in the ground, too
    const Ref<Object> basin = fountain ? fountain->object->FindChild("Basin") : nullptr;
    constexpr float Daring = 0.2f;   // on so many planets: who comes for it is strong
    if (basin && basin->Active() && taste < Daring && tried[basin] < 2 * Longest && Distance(basin->Position(), Captain()->Position()) < Seen && Captain()->Get<Life>()->LifeT > Captain()->Get<Life>()->Full() / 2) {
        tried[basin] += ThinksEvery;
        const Ref<InteractionController>& prompts = InteractionController::instance;
        if (prompts && prompts->WybranyObiekt == basin && sincePress > 1) PressOnce(Key::E);
        return Want("wake the fountain", basin);
    }
    const Ref<Object> castaway = Nearest(MyFunction::Shared()->ObiektyZasobyDoZebrania, Captain()->Position());   // so is somebody
    if (castaway && tried[castaway] < 4 * Longest && Distance(castaway->Position(), Captain()->Position()) < (MiningPlanet::IsActive() ? 3 * Seen : Seen)) {   // he has time to look about
        tried[castaway] += ThinksEvery;
        return Want("fetch the castaway", castaway);
    }
    const Ref<Life> life = Captain()->Get<Life>();
    std::vector<Ref<Object>> hearts = MyFunction::Shared()->ObiektyDoZebrania;   // all that he sees, in caves, too
    std::erase_if(hearts, [this](const Ref<Object>& one) { return !one || !one->name.starts_with("Heart") || tried[one] > Longest || !MyFunction::Shared()->CzyWKamerze(one->Position()); });
    if (life->LifeT < life->Full() * 2 / 3 && !hearts.empty()) finds = hearts;   // he is hurt
    if (const Ref<Object> find = Nearest(finds, Captain()->Position())) {
        tried[find] += ThinksEvery;
        return Want("dig for " + find->name, find);
    }
    if (lander) Want("go home", lander, aside);
}

// From room to room, to the one where the chain begins.
void KeenHands::AmongPirates() {
    const Vector2 at = Captain()->Position().XY();
    DrawAGun();
    const Ref<DungeonCrator> ship = FindAny<DungeonCrator>();
    const std::vector<Ref<Room>> rooms = ship ? ship->spawnedRooms : std::vector<Ref<Room>>();
    const auto inside = std::ranges::find_if(rooms, [at](const Ref<Room>& room) { return room && room->Contains(at); });
    float& foughtHere = tried[inside == rooms.end() ? nullptr : Ref<Object>((*inside)->object)];
    const bool sees = FightBack(10);
    if (sees) foughtHere += ThinksEvery;
    const bool fights = sees && foughtHere < 15;   // then he goes on, shooting
    const bool greedy = !fights && std::fmod(here, 16.0f) < 4;   // or he would stay for what he can't reach
    if (const Ref<Object> near = greedy ? LyingAbout(7) : nullptr) return Want("pick up", near);
    if (fights || rooms.empty()) return;
    if (Notices() && WillBeStruck(at)) return Dodge({5, 0});
    for (const Ref<ArenaManager>& arena : FindAll<ArenaManager>()) {   // locked in: he goes to whoever is left
        const std::vector<Ref<Object>>& left = arena->ArenaWaveSpamer->WrogowieZespamowani;
        if (const Ref<Object> enemy = arena->AktywnaArena ? Nearest(left, Captain()->Position()) : nullptr) return Want("beat the last " + std::to_string(left.size()), enemy);
    }
    if (const Ref<Lotnisko> pad = FindAny<Lotnisko>(); pad && pad->Wykryty) {
        const Ref<Object>& lander = MyFunction::Shared()->StatekPlayer;
        return Want("go aboard", lander ? lander->Position().XY() : pad->object->Position().XY());
    }
    const Ref<Room> last = rooms.front();
    if (inside == rooms.end()) return Want("cross the ship", last->GetBounds().center.XY());
    const Ref<ConnectionPoint> door = DoorTowards(*inside, last);
    if (!door) {
        const Ref<Lotnisko> pad = FindAny<Lotnisko>();
        const Ref<DetonatorStatku> bomb = FindAny<DetonatorStatku>();
        if (!pad && bomb) return Want("blow up the ship", bomb->object, {-2.2f, 0.6f});
        return Want("leave the ship", pad ? pad->object->Position().XY() : last->GetBounds().center.XY());
    }
    const Vector2 threshold = door->object->Position().XY(), outwards = door->GetDirectionVector().XY();
    const bool before = Distance(at, threshold) < 2.2f;   // straight through from there
    Want("go on to " + door->ConnectedRoom->object->name, threshold + outwards * (before ? 3.0f : -1.5f));
    if (before) way->clear();
}

// --- Wishes

void KeenHands::Want(const std::string& name, const Ref<Object>& thing, Vector2 beside) { Want(name, thing->Position().XY() + beside); }

void KeenHands::Want(const std::string& name, Vector2 where) {
    const float distance = Distance(where, Captain()->Position().XY());
    if (wish != name || distance < best - 0.5f) {
        best = distance;
        sinceProgress = 0;
    }
    if (wish != name || Distance(goal, where) > 0.5f) sinceWay = 1;
    wish = name;
    goal = where;
    going = true;
    LookForAWay();
}

// Shoots at the nearest enemy that he sees; false: there is none.
bool KeenHands::FightBack(float range) {
    const Vector3 at = Captain()->Position();
    std::vector<Ref<Object>> seen = MyFunction::Shared()->EnemyList;
    for (const Ref<DetonatorStatku>& bomb : FindAll<DetonatorStatku>()) {
        if (bomb->object->layer == OnLayer::Enemies) seen.push_back(bomb->object);   // or shots fly past it
    }
    const auto distance = [at](const Ref<Object>& one) { return Distance(EnemyAimPoints::PlaceOf(one), at); };
    std::erase_if(seen, [&](const Ref<Object>& one) { return !one || !one->Active() || distance(one) > range || (!AtAGun() && !InSight(at.XY(), EnemyAimPoints::PlaceOf(one).XY())); });
    const Ref<Camera> camera = Camera::Main();
    if (seen.empty() || !camera) return false;
    if (!Notices()) return false;
    const Ref<Object> enemy = *std::ranges::min_element(seen, {}, distance);
    const Vector3 target = EnemyAimPoints::PlaceOf(enemy);
    const Vector3 thumb = Vector3(Part() - 0.5f, Part() - 0.5f) * (clumsy ? 4.0f : 1.0f);   // world units that he misses by
    const Vector2 aim = (target + thumb - (AtAGun() ? ObslugaDzialek::instance->Celownik->Position() : Captain()->Get<UfoGunControll>()->RotLufa->Position())).XY();
    constexpr float Pushes = 5;   // the mark of a ship's gun, from so far at full speed
    device.Fire(true, camera->WorldToScreen(target + thumb).XY(), AtAGun() ? aim / std::max(aim.Length(), Pushes) : aim.Normalized());
    firing = true;
    wish = "shoot " + enemy->name;
    Dodge(target.XY() - at.XY());
    return true;
}

// To and fro across the line of fire, and back from who comes near; into no wall, or he would dig there.
void KeenHands::Dodge(Vector2 enemy) {
    const Vector2 at = Captain()->Position().XY(), line = enemy.Normalized(), back = line * (enemy.Length() < 4 ? -1.5f : 0.0f);
    const Vector2 across = Vector2(-line.y, line.x) * (std::fmod(here, 1.6f) < 0.8f ? 1.5f : -1.5f);
    goal = at;
    for (Vector2 by : {across + back, back - across, Vector2(), Vector2(3, 0), Vector2(-3, 0)}) {
        if (goal == at && !WillBeStruck(at + by) && InSight(at, at + by * 1.5f)) goal = at + by;
    }
    for (Vector2 by : {Vector2(1, 0), Vector2(-1, 0), Vector2(0, 2)}) {   // to the other side of a shaft, or over it
        if (goal == at && WillBeStruck(at) && !WillBeStruck(at + by) && InSight(at, at + by * 1.3f)) goal = at + by;
    }
    if (goal == at && WillBeStruck(at)) goal = at + Vector2(3, 0);   // out of a shaft he digs aside
    going = goal != at;
    way->clear();
}

void KeenHands::PressOnce(Key key) {
    sincePress = 0;
    device.Strike(key);
}

bool KeenHands::PressTheDoor(const Ref<Object>& button) {
    const bool shown = button && button->Active();
    if (!shown || sincePress <= 1) return shown;
    if (device.with == With::Finger) device.ClickOn(Camera::Main()->WorldToScreen(button->Position()).XY());
    PressOnce(Key::E);
    return true;
}

// --- Ways

// On a planet he digs straight ahead, and round rock once he has seen that it holds.
void KeenHands::LookForAWay() {
    if (sinceWay < 0.7f) return;
    const Ref<GeneratorPlanety> ground = Place_Manager::instance ? Place_Manager::instance->generatorPlanety : nullptr;
    std::vector<Cell> cells;
    const bool stuck = ground && sinceProgress > 3;
    if (stuck && PlanetTapRoutePlanner::TryFindPath(ground, ground->Grid->WorldToCell(Captain()->Position()), ground->Grid->WorldToCell(Vector3(goal, 0)), cells)) {
        way->clear();
        for (Cell cell : cells) way->push_back(ground->Grid->CellCenter(cell).XY());
        sinceWay = -8;   // s that he keeps to it
        return;
    }
    if (!Paths::Active()) return;
    sinceWay = 0;
    Paths::Find(Captain()->Position().XY(), goal, [found = way](const std::shared_ptr<Path>& path) { *found = path->points; }, 1);
}

void KeenHands::Steer() {
    if (!firing) device.Fire(false);
    const Ref<Object>& flown = Playing() ? Captain() : MyFunction::Shared()->StatekPlayer;
    if (!going || !flown || AtAGun()) return device.Steer({});
    const Vector2 at = flown->Position().XY();
    constexpr float Passed = 0.9f;
    while (!way->empty() && Distance(way->front(), at) < Passed) way->erase(way->begin());
    const float near = !way->empty() ? 0.15f : Boards(wish) ? 1.0f : 0.35f;   // or he stands on the edge of a hatch; at the lander he lets go
    const bool caught = !way->empty() && sinceProgress > 6 && std::fmod(here, 2.0f) < 0.5f;   // at an edge: he tries beside it, over and under it
    if (caught) return device.Steer({std::fmod(here, 4.0f) < 2 ? 1.0f : -1.0f, std::fmod(here, 8.0f) < 4 ? 0.5f : -0.7f});
    const Vector2 by = (way->empty() ? goal : way->front()) - at;
    const Vector2 ahead = by.Normalized(), before = at + ahead * 2;   // whoever points at an enemy shoots on: to dig he points there
    if (firing && device.with != With::Finger && wish.starts_with("dig") && !InSight(at, before)) device.Fire(true, Camera::Main()->WorldToScreen(Vector3(before, 0)).XY(), ahead);
    const bool intoLightning = Notices() && !WillBeStruck(at) && WillBeStruck(at + Vector2(Sign(by.x), 0));   // he lets it pass
    device.Steer({std::fabs(by.x) > near && !intoLightning ? Sign(by.x) : 0, std::fabs(by.y) > near ? Sign(by.y) : 0});
}
