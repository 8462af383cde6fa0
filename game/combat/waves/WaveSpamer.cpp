/*
 * Brings enemies to a planet through portals, as waves or as chasers, and tells when those it
 * brought are dead. A wave is generated to fit the free places; each entry reserves one, waits in
 * BringIn, and gives it back when its portal delivers him or no ground is found. Chasers have no
 * delay and take points around the camera's view. The free places are the level's limit less the
 * active enemies and the reservations, so each reservation must be released exactly once.
 */
#include "game/combat/waves/WaveSpamer.h"

#include <algorithm>

#include "engine/ai/Paths.h"
#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/waves/EnemyGroup.h"
#include "game/combat/waves/EnemyWaveControler.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"

DESCRIBE_FROM(WaveSpamer, PortalSpawner, WaveTimer, bibl_Wrogow, NaPokonanieFali, MaskaZiemi, BazowyLimitAktywnychWrogow,
              DodatkowiAktywniWrogowieNaLevel, MaksymalnyLimitAktywnychWrogow, BazowyLimitWrogowWFali, DodatkowiWrogowieWFaliNaLevel,
              MaksymalnyLimitWrogowWFali, NextFalata, SpamScigajacaFale)

static int SavedStage() { return DataCr::instance ? DataCr::instance->InstDataKlas->Stage : 0; }

// --- Life

void WaveSpamer::OnEnable() {
    Actions::ObcaPlanetaWlaczona.Add(this, &WaveSpamer::NewPlanet);
    Actions::StartSpamingWave.Add(this, &WaveSpamer::StartSpamingWave);
    Actions::StartSpamingWrogowScigajacych.Add(this, &WaveSpamer::SpamScigajacaFale);
    Actions::WyjscieZGamePlajuGry.Add(this, &WaveSpamer::LeavePlay);
    Actions::WrogZabity.Add(this, &WaveSpamer::WrogZabity);
}

void WaveSpamer::OnDisable() {
    Actions::ObcaPlanetaWlaczona.Remove(this, &WaveSpamer::NewPlanet);
    Actions::StartSpamingWave.Remove(this, &WaveSpamer::StartSpamingWave);
    Actions::StartSpamingWrogowScigajacych.Remove(this, &WaveSpamer::SpamScigajacaFale);
    Actions::WyjscieZGamePlajuGry.Remove(this, &WaveSpamer::LeavePlay);
    Actions::WrogZabity.Remove(this, &WaveSpamer::WrogZabity);
    Stop();
}

void WaveSpamer::Stop() {
    if (WaveTimer) WaveTimer->SetActive(false);
    StopRoutines();
    CancelCalls();
    ClosePortals();
    // The routines and portals that would have released these places are stopped, so without this
    // the places would stay taken on the next planet.
    liczbaZarezerwowanychSpawnow = 0;
}

void WaveSpamer::NewPlanet() {
    // Only the planet's own count starts again. KtoraFalaT runs on until LeavePlay, so the next
    // planet's waves get other seeds.
    KtoraFala = 0;
    if (MiningPlanet::IsActive()) return Stop();
    StartRoutine(FillPools());
}

// While the lander comes down: one a frame, so that nothing halts when a wave arrives, or falls.
Routine WaveSpamer::FillPools() {
    constexpr int MostOfAKind = 4;
    Pools::Get("P").Fill(PortalPartikle, MostOfAKind);
    for (const auto* kinds : {&bibl_Wrogow->ListaNaPlaneecieLatajace, &bibl_Wrogow->ListaNaPlanecieChodzaca, &bibl_Wrogow->LScigajacychNaPlanecie}) {
        for (const CompWroga& kind : *kinds) {
            if (kind.FromLevel > EnemyGroup::ZoneNow()) continue;
            Ref<DeathEffectManager> death = kind.Szablon->Get<DeathEffectManager>();
            // A kind with a MaxIlosc of 7 goes through 1, 2, 3 and 4, one of 2 stops at 2. Each
            // round takes two frames, one for the enemy and one for his corpse.
            for (int ready = 1; ready <= std::min(kind.MaxIlosc, MostOfAKind); ++ready) {
                Pools::Get("P").Fill(kind.Szablon, ready);
                co_await NextFrame();
                if (death && death->Zwloki) Pools::Get("P").Fill(death->Zwloki, ready);
                co_await NextFrame();
            }
        }
    }
}

void WaveSpamer::LeavePlay() {
    KtoraFalaT = 0;
    Stop();
}

// --- How many there may be

static int Limit(int base, int more, int most, int level) { return std::clamp(base + more * std::max(level, 0), 1, std::max(most, 1)); }

// With the default values level 5 gives 27 + 3 * 5 = 42, and level 15 would give 72 but is cut to
// 70. A level below 0 counts as 0, and the result is at least 1.
int WaveSpamer::PobierzLimitAktywnychWrogow(int level) const {
    return Limit(BazowyLimitAktywnychWrogow, DodatkowiAktywniWrogowieNaLevel, MaksymalnyLimitAktywnychWrogow, level);
}

int WaveSpamer::PobierzLimitWrogowWFali(int level) const {
    return Limit(BazowyLimitWrogowWFali, DodatkowiWrogowieWFaliNaLevel, MaksymalnyLimitWrogowWFali, level);
}

int WaveSpamer::PobierzLiczbeDostepnychMiejsc(int level) const {
    // Those on their way count like those alive, or portals open at the same time could together
    // pass the limit. With a limit of 42, 30 active and 5 reserved, 7 may come.
    return std::max(0, PobierzLimitAktywnychWrogow(level) - Bibl_Wrogow::PobierzLiczbeAktywnychWrogow() - liczbaZarezerwowanychSpawnow);
}

// True means that the caller now holds one place, which the portal's callback has to give back.
bool WaveSpamer::ZarezerwujMiejsceNaWroga(int level) {
    if (PobierzLiczbeDostepnychMiejsc(level) < 1) return false;
    ++liczbaZarezerwowanychSpawnow;
    return true;
}

void WaveSpamer::ZwolnijRezerwacjeSpawnu() { liczbaZarezerwowanychSpawnow = std::max(0, liczbaZarezerwowanychSpawnow - 1); }

// --- A wave

static bool MechsWait() {
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    return visit && visit->SetMiejscaSkr && visit->SetMiejscaSkr->IsMechFinale;
}

void WaveSpamer::NextFalata() {
    const Ref<EnemyWaveControler> clock = FindAny<EnemyWaveControler>();
    if (WaveTimer && !(clock && clock->BringsMore())) WaveTimer->SetActive(true);
}

void WaveSpamer::StartSpamingWave() {
    if (WaveTimer) WaveTimer->SetActive(false);   // also when nobody comes, or it would stay at 0
    if (MiningPlanet::IsActive()) return;
    // Counts also when the wave is then skipped for want of room, unlike KtoraFalaT, which rises
    // only for a wave that is generated.
    ++KtoraFala;
    StartSpamingWaveLevel(EnemyGroup::ZoneNow(), SavedStage());
}

// After a planet's first wave so many come out within his reach, in his tunnels, too: nobody sits it out in a hole.
static bool Follows(size_t index, size_t count) {
    constexpr size_t OneOf = 4;
    // In a wave of ten those at index 3 and 7 follow. In a wave of three it is the last, index 2,
    // so a small wave has one too.
    return index % OneOf == std::min(OneOf, count) - 1;
}

void WaveSpamer::StartSpamingWaveLevel(int Level, int sstage) {
    int room = PobierzLiczbeDostepnychMiejsc(Level);
    if (room < 1) return Log::Message("Pominieto fale - osiagnieto limit aktywnych wrogow na planecie.", this);
    ++KtoraFalaT;
    // The smaller of the two limits counts: level 5 allows 22 in a wave, but with 7 free places
    // only 7 are asked for.
    bibl_Wrogow->GenerujFale(Level, sstage, KtoraFalaT, std::min(PobierzLimitWrogowWFali(Level), room));
    ListaFalaWrogow = bibl_Wrogow->FalaDoSpamowania;
    // Taken out before the reservation, so that no place is kept for one who won't come.
    if (MechsWait()) std::erase_if(ListaFalaWrogow, [](const WrogDoFali& one) { return one.isGiant; });
    // Reserves for the whole wave before the first delay is over, so chasers called in the
    // meantime can't take its places.
    liczbaZarezerwowanychSpawnow += static_cast<int>(ListaFalaWrogow.size());
    float delay = 0;
    // A copy, because the portals' callbacks erase from ListaFalaWrogow while indexes and delays
    // refer to the full wave.
    const std::vector<WrogDoFali> wave = ListaFalaWrogow;
    for (size_t i = 0; i < wave.size(); ++i) StartRoutine(BringIn(wave[i], delay += wave[i].OpoznienieSpamowania, KtoraFala > 1 && Follows(i, wave.size())));
}

Routine WaveSpamer::BringIn(WrogDoFali entry, float delay, bool follows) {
    co_await Seconds(delay);
    // One without a place is given up, not tried again. If a portal was opened, its callback
    // releases the reservation instead.
    if (!SpamujWroga(entry, follows)) ZwolnijRezerwacjeSpawnu();
}

// In a sealed cave nobody would ever meet them.
static bool LeadsToHim(Vector3 place) {
    const Ref<Paths> paths = Paths::Active();
    const Ref<Vector3Var>& captain = MyFunction::Shared()->PlayerPoz;
    // Without paths or a captain there is nothing to compare, and every place passes.
    return !paths || !captain || paths->Connected(paths->Nearest(place.XY()), paths->Nearest(captain->position.XY()));
}

static Vector3 OneThatLeadsToHim(const std::vector<Vector3>& places) {
    constexpr int Tries = 20;
    // Tests up to 19 random places instead of searching a path from all of them. If none leads to
    // him, any place is taken, so the enemy still comes. The list must not be empty.
    for (int i = 1; i < Tries; ++i) {
        const Vector3 place = Random::Of(places);
        if (LeadsToHim(place)) return place;
    }
    return Random::Of(places);
}

bool WaveSpamer::SpamujWroga(const WrogDoFali& entry, bool follows) {
    constexpr float TooNear = 9;
    constexpr int LeastSteps = 4, MostSteps = 6;   // cells
    const Ref<Vector3Var>& captain = MyFunction::Shared()->PlayerPoz;
    const auto besideHim = [&](Vector3 place) { return captain && Distance(place.XY(), captain->position.XY()) < TooNear; };
    std::vector<Vector3> points;
    if (follows && captain && SpamPozNaPlanecie::instance) {
        points = SpamPozNaPlanecie::instance->WithinReach(captain->position, LeastSteps, MostSteps);
        std::erase_if(points, [&](Vector3 place) { return besideHim(place) || !HoldsUp(entry.Szablon, place); });
    }
    // Also the way out for a follower when nothing within reach is far enough from the captain and
    // can hold him.
    if (points.empty()) {
        points = PlacesOnTheGround();
        std::erase_if(points, besideHim);
    }
    if (points.empty()) return false;
    SpamujWrogaOnPosytion(entry, OneThatLeadsToHim(points), true);
    return true;
}

void WaveSpamer::SpamujWrogaOnPosytion(const WrogDoFali& entry, Vector3 place, bool reserved) {
    place = ClearPlace(place, entry.Szablon);
    OpenPortal(place, [this, entry, place, reserved] {
        // Only for those who hold a reservation. The chasers of the intro have none, and releasing
        // here would free somebody else's place.
        if (reserved) ZwolnijRezerwacjeSpawnu();
        Ref<Object> enemy = Pools::Get("P").Take(entry.Szablon, place);
        ZespamowaniWrogowie.push_back(enemy);
        Zespamowal = true;
        FlashAfterTeleport(enemy);
        auto waiting = std::ranges::find(ListaFalaWrogow, entry.Szablon, &WrogDoFali::Szablon);
        if (waiting != ListaFalaWrogow.end()) ListaFalaWrogow.erase(waiting);
    });
}

void WaveSpamer::WrogZabity(Ref<Object> enemy) {
    std::erase(ZespamowaniWrogowie, enemy);
    // Entries still waiting don't hold this back: if the first of a wave dies before the second
    // has come, the event is raised, and again when the second dies. Zespamowal keeps deaths of
    // enemies from elsewhere from raising it when nobody was brought in.
    if (!ZespamowaniWrogowie.empty() || !Zespamowal) return;
    Zespamowal = false;
    NaPokonanieFali.Raise();
}

// --- Chasers

// Points beyond the edges of what the camera shows, two units apart.
static std::vector<Vector3> AroundTheView(float beyond, bool onlyLeft) {
    constexpr float Step = 2;
    std::vector<Vector3> points;
    Ref<Camera> camera = MyFunction::Shared()->WorldCamera();
    if (!camera) return points;
    Rect view = camera->ShownRect();
    Vector2 low = view.Min(), high = view.Max();
    // A view from x 0 to 20 gives 11 points in each row. Rows and columns are only as long as the
    // view, so the corners outside it stay empty.
    for (float side : onlyLeft ? std::vector<float>{} : std::vector<float>{high.y + beyond, low.y - beyond}) {
        for (float x = low.x; x <= high.x; x += Step) points.emplace_back(x, side, 0);
    }
    for (float side : onlyLeft ? std::vector<float>{low.x - beyond} : std::vector<float>{low.x - beyond, high.x + beyond}) {
        for (float y = low.y; y <= high.y; y += Step) points.emplace_back(side, y, 0);
    }
    return points;
}

void WaveSpamer::SpamScigajacaFale() {
    int level = EnemyGroup::ZoneNow(), room = PobierzLiczbeDostepnychMiejsc(level);
    if (MiningPlanet::IsActive() || room < 1) return;
    constexpr float Beyond = 8;
    // On level 5 half of 22 is 11, and with 7 free places 7 come. The minimum of 4 never goes
    // beyond the room there is.
    bibl_Wrogow->GenerujFaleScigajaca(level, SavedStage(), 0, std::min(room, std::max(4, PobierzLimitWrogowWFali(level) / 2)));
    SendChasers(AroundTheView(Beyond, false), true, level);
}

void WaveSpamer::SpamScigajacaFaleForIntro(int TrusnoscExtra, float OffsetZaEkran) {
    constexpr int Level = 3;
    ++KtoraFala;
    // The number of the wave stands where the other call passes the saved stage. These chasers
    // reserve nothing, so the level's limit doesn't stop them.
    bibl_Wrogow->GenerujFaleScigajaca(Level, KtoraFala, TrusnoscExtra, -1);
    SendChasers(AroundTheView(OffsetZaEkran, true), false, Level);
}

void WaveSpamer::SendAway() {
    constexpr float Longest = 1.5f, Pause = 0.15f;   // s until the last one turns; from one to the next
    // Emptied at once, so that a second call can't send the same ones away again.
    const std::vector<Ref<Object>> all = std::exchange(ZespamowaniWrogowie, {});
    // Five leave 0.15 s apart; thirty leave 0.05 s apart, the last after 1.45 s.
    const float pause = std::min(Pause, Longest / static_cast<float>(std::max<size_t>(all.size(), 1)));
    for (size_t i = 0; i < all.size(); ++i) StartRoutine(GoBack(all[i], pause * static_cast<float>(i)));
}

// The portal draws him in before it closes.
Routine WaveSpamer::GoBack(Ref<Object> enemy, float delay) {
    constexpr float Opens = 0.5f, Drawn = 0.4f;   // s
    co_await Seconds(delay);
    if (!enemy || !enemy->Active()) co_return;
    // Remembered as a fixed point, since he may walk on until the pull begins.
    const Vector3 portal = enemy->Position();
    OpenPortal(portal, [enemy] {
        // Asked again, because he may have been killed since the portal was opened.
        if (enemy && enemy->Active()) GiveBackOrDestroy(enemy);
    });
    Tweens::Move(enemy, portal, Drawn).SetDelay(Opens).SetEase(Ease::InQuad);
    Tweens::Scale(enemy, 0.05f, Drawn).SetDelay(Opens).SetEase(Ease::InQuad);
}

void WaveSpamer::SendChasers(std::vector<Vector3> around, bool limited, int level) {
    std::vector<WrogDoFali> chasers = bibl_Wrogow->FalaScigajacychDoSpamwania;
    for (size_t n = around.size(); n > 1; --n) std::swap(around[static_cast<size_t>(Random::Range(0, static_cast<int>(n)))], around[n - 1]);
    // After the shuffle, points with a way to the captain move to the front in their random order.
    // The others serve only when these run out.
    std::ranges::stable_partition(around, LeadsToHim);
    auto next = chasers.begin();
    for (Vector3 point : around) {
        if (next == chasers.end()) return;
        if (Physics::OverlapCircle(point.XY(), 0.5f, MaskaZiemi) || (GridManager::instance && !GridManager::instance->GetBounds().Contains(point))) continue;
        // Reserved only after the point has passed, so that each reservation gets its portal.
        // Chasers for whom no point or room is left don't come.
        if (limited && !ZarezerwujMiejsceNaWroga(level)) return;
        SpamujWrogaOnPosytion(*next++, point, limited);
    }
}
