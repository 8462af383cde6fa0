/*
 * Listens to the game's events and turns them into progress on the achievements of the live saved
 * game. An event that needs the record goes through Bind first, which ties the tracker to the
 * PlayerData that is loaded now and fills in older deeds once. The tracker then raises Changed,
 * which asks for a save and queues Sync, and Unlocked, which may show a notice. Sync keeps
 * flushing to the games service until nothing is outstanding, while CountDays watches for
 * midnight. The shared state is the bound record, the current place and the binding flag that
 * silences Changed and Show during the backfill.
 */
#include "game/progress/AchievementManager.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/data/Guid.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/interiors/Room.h"
#include "game/progress/AchievementSynchronizer.h"
#include "game/progress/AchievementTracker.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/DataCr.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/ZalogantData.h"
#include "game/save/SavedKeys.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(AchievementConfiguration::PlatformMapping, achievement, googlePlayId)
DESCRIBE(AchievementConfiguration, mappings, architectModuleTypes)
DESCRIBE(AchievementManager)

namespace {

// Ensure looks at Instance first, so calling it again later makes no second manager.
const EngineHook start(Engine::Moment::BeforeFirstScene, AchievementManager::Ensure);

}

void AchievementManager::Ensure() {
    if (!Instance) Object::Create("AchievementManager")->Add<AchievementManager>();
}

// Rows without a service id are skipped, so a later row for the same achievement can still supply
// one. The first filled row wins.
std::string AchievementConfiguration::GetCurrentPlatformId(AchievementId id) const {
    for (const PlatformMapping& one : mappings) {
        if (one.achievement == id && !one.googlePlayId.empty()) return one.googlePlayId;
    }
    return {};
}

// --- Life

AchievementManager::AchievementManager() = default;
// Defined here because the header only declares the tracker and synchronizer, and unique_ptr needs
// their full types to delete them.
AchievementManager::~AchievementManager() = default;

void AchievementManager::OnCreate() {
    Scenes::Keep(object);
    Instance = this;
    Configuration = Assets::Find<AchievementConfiguration>("Achievements/Configuration");
    // Configuration is looked up at each call, not copied. Without one the name is empty, which
    // the synchronizer takes as an achievement that the service doesn't know.
    synchronizer = std::make_unique<AchievementSynchronizer>([this](AchievementId id) { return Configuration ? Configuration->GetCurrentPlatformId(id) : ""; });
}

// Each listener added here has its counterpart in OnDisable. Change both together, or a disabled
// manager goes on hearing events.
void AchievementManager::OnEnable() {
    GameplayMilestones::Raised.Add(this, &AchievementManager::OnMilestone);
    Actions::NaZbudowanieStatku.Add(this, &AchievementManager::CheckWeapons);
    Actions::PlayerIsDead.Add(this, &AchievementManager::OnPlayerDead);
    Actions::BeforeSaveZmienne.Add(this, &AchievementManager::BeforeSave);
    MyGooglePlayServices::AuthenticationChanged.Add(this, &AchievementManager::AuthenticationChanged);
    Engine::focusChanged.Add(this, &AchievementManager::OnFocus);
}

void AchievementManager::OnDisable() {
    GameplayMilestones::Raised.Remove(this, &AchievementManager::OnMilestone);
    Actions::NaZbudowanieStatku.Remove(this, &AchievementManager::CheckWeapons);
    Actions::PlayerIsDead.Remove(this, &AchievementManager::OnPlayerDead);
    Actions::BeforeSaveZmienne.Remove(this, &AchievementManager::BeforeSave);
    MyGooglePlayServices::AuthenticationChanged.Remove(this, &AchievementManager::AuthenticationChanged);
    Engine::focusChanged.Remove(this, &AchievementManager::OnFocus);
}

// --- The saved game

bool AchievementManager::Bind() {
    // Callers use Tracker without a null check after a true result, so each entry point has to
    // come through here first.
    PlayerData* data = DataCr::instance ? DataCr::instance->InstDataKlas.get() : nullptr;
    if (!data) return false;
    // Both pointers are compared: the same PlayerData may have been given another achievement
    // record, and the tracker would go on writing to the old one.
    if (boundData == data && Tracker && Tracker->State == data->Achievements) return true;
    boundData = data;
    // Must come before the tracker is made, since its constructor throws on a null record.
    if (!data->Achievements) data->Achievements = New;
    Tracker = std::make_unique<AchievementTracker>(data->Achievements, Configuration ? Configuration->architectModuleTypes : std::vector<std::string>());
    Tracker->Changed.Add(this, &AchievementManager::Changed);
    Tracker->Unlocked.Add(this, &AchievementManager::Show);
    // What was confirmed for the former saved game says nothing about this one, so its progress is
    // compared and sent afresh. The place is forgotten for the same reason.
    synchronizer->ResetSession();
    location.clear();
    onPirateShip = false;
    binding = true;   // what was done long ago neither saves nor sends by itself
    Backfill(*data);
    binding = false;
    return true;
}

void AchievementManager::Backfill(const PlayerData& data) {
    // The flag lives in the record, so this runs once per saved game and not once per start.
    if (Tracker->State->Backfilled) return;
    for (const auto& [place, conquered] : data.MiejsceZdobyte) {
        bool planet = place.starts_with("Asteroida");
        // A conquered "Asteroida" place counts as a location and as a planet, a "StatekPiratow"
        // place only as a location. Places with another prefix are left out.
        if (conquered && (planet || place.starts_with("StatekPiratow"))) Tracker->VisitLocation(place, planet);
    }
    if (data.BoolDict->Get(SavedKeys::RepairsTaught)) Tracker->Unlock(AchievementId::GoodAsNew);
    Tracker->State->Backfilled = true;
    Tracker->EvaluateTotals();
}

void AchievementManager::Changed() {
    // Backfill raises Changed many times. Without this check, merely binding a record would ask
    // for a save and start a sync.
    if (binding) return;
    if (DataCr::instance) DataCr::instance->SaveZmienneWithDelley(true);
    QueueSync();
}

void AchievementManager::Show(AchievementId id) {
    // The condition covers both binding and phones. With no notice board in the scene the notice
    // is dropped, but the unlock stays in the record.
    Ref<MenagerPowiadomien> notices = binding || Engine::IsPhone() ? nullptr : FindAny<MenagerPowiadomien>();
    if (!notices) return;
    // Relies on the ids starting at 1 and on the catalogue keeping their order: id 1 reads entry
    // 0. A new achievement has to keep both in step.
    const std::string& name = AchievementCatalog::All()[static_cast<size_t>(id) - 1].Name;
    // The name is captured by copy, and the text is put together when the notice calls the
    // function, in the language of that moment. A name without a translation is shown as it is.
    notices->Add(Assets::Find<Sprite>("icons/trophy"), [name] { return Format(Language::Text("AchievementWon"), {Language::Find(name).value_or(name)}); });
}

// --- The games service

void AchievementManager::QueueSync() {
    // One routine is enough: it reads the tracker anew at each round, so changes made while it
    // waits go out with the next Flush.
    if (!syncRoutine.Running() && ActiveAndEnabled()) syncRoutine = StartRoutine(Sync());
}

Routine AchievementManager::Sync() {
    // The waits are 8, 16, 32, 64 and then 120 s each time. The first one also gathers changes
    // that come in quick succession into one round.
    for (float delay = 8;; delay = std::min(delay * 2, 120.0f)) {
        co_await RealSeconds(delay);
        // The saved game may have been replaced or closed during the wait, so the tracker from
        // before it must not be used unchecked.
        if (!Bind()) co_return;
        // Requests that got no answer during the wait leave the pending list here. Otherwise Flush
        // would count them as on their way and not send them again.
        synchronizer->ExpirePending();
        // Flush returns true in the round that sends, so at least one more round follows to see
        // the confirmation. It also returns false when signed out; AuthenticationChanged then
        // starts the routine again.
        if (!synchronizer->Flush(*Tracker)) co_return;
    }
}

void AchievementManager::AuthenticationChanged(bool authenticated) {
    synchronizer->ResetSession();
    if (authenticated && Bind()) QueueSync();
}

// --- Days

void AchievementManager::OnFocus(bool focused) {
    // Stored before the early return, because CountDays reads it even if no saved game was bound
    // at the time.
    inFront = focused;
    if (!focused || !Bind()) return;
    CheckCalendarDay();
    QueueSync();
}

void AchievementManager::CheckCalendarDay() {
    // Needs a bound tracker; both callers have gone through Bind.
    Tracker->RecordCalendarDay(DateTime::LocalNow());
    if (!calendarRoutine.Running() && ActiveAndEnabled()) calendarRoutine = StartRoutine(CountDays());
}

Routine AchievementManager::CountDays() {
    constexpr float Longest = 60;   // s: the computer may sleep meanwhile, and no clock of the game runs in the background
    while (true) {
        DateTime now = DateTime::LocalNow(), midnight = now.Date() + TimeSpan::FromDays(1);
        // At 23:59:30 it waits 30 s, at noon the full 60. The lower bound of 1 s keeps the loop
        // from spinning when midnight is a fraction of a second away.
        co_await RealSeconds(Clamp(static_cast<float>((midnight - now).TotalSeconds()), 1, Longest));
        if (!Bind()) co_return;
        // Recording the same date every minute does no harm, as the tracker keeps a set of dates.
        // In the background nothing is recorded; OnFocus makes up for it on return.
        if (inFront) Tracker->RecordCalendarDay(DateTime::LocalNow());
    }
}

// --- What happens

static int LivingCrew() {
    // Counts crew who are present, active, have their data loaded and have health left. Someone
    // whose data is still to be loaded isn't counted yet.
    if (!ZalogaManager::instance) return 0;
    const auto& crew = ZalogaManager::instance->Zespamowani;
    return static_cast<int>(std::count_if(crew.begin(), crew.end(), [](const Ref<ObslugaZachowania>& one) {
        return one && one->object->Active() && one->ZalogantDataLoaded && one->ZalogantDataLoaded->Zdrowie > 0;
    }));
}

void AchievementManager::OnMilestone(const GameplayMilestone& fact) {
    if (!Bind()) return;
    AchievementTracker& tracker = *Tracker;
    // References into the live record, not copies: they show what the tracker has changed by the
    // time a case reads them.
    const Text &visit = tracker.State->VisitId, &planet = tracker.State->PlanetId;
    switch (fact.Kind) {
        case MilestoneKind::SaveLoaded:
            CheckCalendarDay();
            QueueSync();
            break;
        case MilestoneKind::PlanetReady:
            // PlanetLanded carries on with this location, so PlanetReady has to come before it. A
            // landing with a blank location is ignored by the tracker.
            location = fact.Id;
            onPirateShip = false;
            // A planet that is loaded again after a restart goes on with its visit.
            tracker.BeginVisit(location, planet == fact.Id && !visit.value_or("").empty() ? *visit : Guid::New());
            break;
        case MilestoneKind::PlanetLanded: tracker.VisitLocation(location, true); break;
        case MilestoneKind::PirateShipEntered:
            location = fact.Id;
            onPirateShip = true;
            // Clears the planet of the visit, so that kills and bomb cascades aboard the pirate
            // ship don't count as done on a planet.
            tracker.EndVisit();
            tracker.VisitLocation(location, false);
            break;
        case MilestoneKind::LeaveExpedition:
            tracker.EndVisit();
            location.clear();
            onPirateShip = false;
            break;
        case MilestoneKind::ShipHistoryLoaded: tracker.BackfillShipHistory(fact.After); break;
        case MilestoneKind::ModuleMoved: tracker.Unlock(AchievementId::MovingDay); break;
        case MilestoneKind::ModuleRepaired: tracker.Unlock(AchievementId::GoodAsNew); break;
        case MilestoneKind::ModuleSalvaged: tracker.Unlock(AchievementId::Salvager); break;
        case MilestoneKind::CapsuleDelivered: tracker.Unlock(AchievementId::NewRecruit); break;
        case MilestoneKind::FuelAdded: tracker.Refuel(fact.Before, fact.After, fact.Maximum, true); break;
        case MilestoneKind::EnemyDied: EnemyDied(dynamic_cast<const DeathEffectManager*>(fact.Source.get()), fact.Id); break;
        case MilestoneKind::AttackStarted: tracker.BeginAttack(fact.Id); break;
        case MilestoneKind::AttackWon: tracker.FinishAttack(fact.Id, true); break;
        // The running attack is taken from the record, not from the event. If there is none, the
        // empty id makes FinishAttack do nothing.
        case MilestoneKind::AttackAborted: tracker.FinishAttack(tracker.State->AttackId.value_or(""), false); break;
        case MilestoneKind::PlayerDefense: tracker.PlayerDefenseAction(); break;
        case MilestoneKind::ShipEmergencyResolved: tracker.CompleteShipEvent(fact.Id, true); break;
        case MilestoneKind::ShipOpportunityCompleted: tracker.CompleteShipEvent(fact.Id, false); break;
        case MilestoneKind::MissionCompleted: {
            Ref<Life> life = OfCaptain<Life>();
            if (life) tracker.MissionCompleted(static_cast<float>(life->LifeT), static_cast<float>(life->Full()));
            break;
        }
        case MilestoneKind::MegaBossDefeated: tracker.Unlock(AchievementId::BigGameHunter); break;
        case MilestoneKind::BombCascade: tracker.BombCascade(fact.After, !planet.value_or("").empty()); break;
        case MilestoneKind::DayReached: tracker.DayReached(fact.After); break;
        case MilestoneKind::CrewChanged: tracker.CrewOnShip(LivingCrew()); break;
        case MilestoneKind::ModuleBuilt: OnModuleBuilt(dynamic_cast<const Room*>(fact.Source.get())); break;
    }
}

// Its saved name is the receipt: no room counts twice.
void AchievementManager::OnModuleBuilt(const Room* room) {
    Ref<ObiektZapisywalny> saved = room ? room->object->Get<ObiektZapisywalny>() : nullptr;
    if (!saved || saved->Name().empty()) return;
    Ref<JakaCzesciaJestem> kind = room->object->Get<JakaCzesciaJestem>();
    // Building counts as helping in a running attack. This comes before the receipt check inside
    // ModuleBuilt, so it doesn't depend on the room being new.
    Tracker->PlayerDefenseAction();
    // A room without a kind still adds to the number of modules, but the empty type isn't entered
    // among the built types.
    Tracker->ModuleBuilt(saved->Name(), kind ? ::NameOf(kind->JakiRodzajCZesci) : "");
    CheckWeapons();
}

void AchievementManager::CheckWeapons() {
    if (!MyShip_Manager::instance || !Bind()) return;
    const ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
    using enum ShipRooms::RodzajCzesciStatku;
    // Both kinds of weapon go into one sum: four of one and three of the other reach the 7 that
    // the tracker asks for.
    Tracker->WeaponsOnShip(rooms.PodajLicznePoRodzaju(Dzialko) + rooms.PodajLicznePoRodzaju(Dzialko2));
}

void AchievementManager::EnemyDied(const DeathEffectManager* enemy, const std::string& id) {
    if (!enemy || enemy->JestemPlayerem || enemy->JestemPomocnikiemPlayera) return;
    std::string name = enemy->object->name;
    constexpr std::string_view Mark = "(Clone)";
    // Instances carry the mark after their template's name, and copies of copies carry it
    // repeatedly. "Pajak(Clone)(Clone)" becomes "Pajak", which the exact comparisons below need.
    for (size_t at; (at = name.find(Mark)) != std::string::npos;) name.erase(at, Mark.size());
    name = Trim(name);
    // The family alone doesn't make a pirate: the same creature killed on a planet is passed on as
    // none.
    Tracker->EnemyKilled(id, onPirateShip && IsPirateFamily(name), IsCactusHunterTarget(name), onPirateShip, !Tracker->State->PlanetId.value_or("").empty());
}

bool AchievementManager::IsPirateFamily(const std::string& templateName) {
    // Whole names are compared, including case and the " Variant" ending, so renaming a template
    // means changing it here too.
    static const Set<std::string> family = {"Kaktus_Enemy", "Kaktus_EnemyDlugi", "Kaktus_Wysoki", "Kaktus_Wysoki_Madry", "Kaktus_Pink",
                                            "Latwy",        "Pajak",             "Zelek",         "Zelek2 Variant",      "Zelek3 Variant"};
    return family.Contains(templateName);
}

bool AchievementManager::IsCactusHunterTarget(const std::string& templateName) { return templateName == "Drzewo_Kaktusowate"; }

void AchievementManager::OnPlayerDead(Ref<Object>) {
    if (!Bind()) return;
    // The attack is closed as not survived. An AttackWon that arrives later with the same id finds
    // no running attack and unlocks nothing.
    Tracker->FinishAttack(Tracker->State->AttackId.value_or(""), false);
    Tracker->EndVisit();
}
