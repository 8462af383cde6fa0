/*
 * Brings a wave of bosses through portals and tells once when they are beaten. Aktywuj starts a
 * routine for each entry, which waits its turn, finds a place and opens a portal; the portal's
 * callback takes the boss from the pool and moves him from ListaFalaWrogow to ListaZesp. Deaths
 * shorten ListaZesp, and when it is empty with Zespamowal set, NaPokonanieBossa is raised.
 * LifeLeft and OneFights read the same two lists, so a boss still on his way counts as fully
 * alive.
 */
#include "game/combat/waves/WaveBossSpamer.h"

#include <algorithm>
#include <optional>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/hints/PointerManager.h"
#include "game/planet/terrain/Hollow.h"
#include "game/save/DataCr.h"

DESCRIBE_FROM(WaveBossSpamer, PortalSpawner, bibl_Wrogow, Aktywuj)

void WaveBossSpamer::Aktywuj() {
    // Ends what an earlier call left running, or its routines would bring their bosses into the
    // new lists.
    OnDisable();
    woken = this;
    Actions::WrogZabity.Add(this, &WaveBossSpamer::WrogZabity);
    Actions::WyjscieZGamePlajuGry.Add(this, &WaveBossSpamer::OnDisable);   // who flies off hasn't beaten them
    ListaZesp.clear();
    bibl_Wrogow->GenerujBossa(DataCr::instance ? DataCr::instance->InstDataKlas->Level : 1);
    ListaFalaWrogow = bibl_Wrogow->FalaBossow;
    // Kept as the divisor for LifeLeft, since ListaFalaWrogow shrinks as they come out.
    called = ListaFalaWrogow.size();
    Zespamowal = told = false;
    float delay = 0;
    // The delays add up: entries of 2, 3 and 1 seconds come after 2, 5 and 6. The loop runs over a
    // copy because the portals' callbacks erase from the list.
    for (const WrogDoFali& entry : std::vector(ListaFalaWrogow)) StartRoutine(BringIn(entry, delay += entry.OpoznienieSpamowania));
    if (ListaFalaWrogow.empty()) StartRoutine(NobodyCame());
}

void WaveBossSpamer::OnDisable() {
    Actions::WrogZabity.Remove(this, &WaveBossSpamer::WrogZabity);
    Actions::WyjscieZGamePlajuGry.Remove(this, &WaveBossSpamer::OnDisable);
    StopRoutines();
    ClosePortals();
}

// Whoever woke them listens by then.
Routine WaveBossSpamer::NobodyCame() {
    co_await NextFrame();
    // An empty wave has no portal callback to set this.
    Zespamowal = true;
    TellWhenBeaten();
}

// Holds its own copy of the entry, as it outlives the loop that started it. Until a place is found
// the entry stays in ListaFalaWrogow, so the fight can't count as won without him.
Routine WaveBossSpamer::BringIn(WrogDoFali entry, float delay) {
    co_await Seconds(delay);
    while (!SpamujWroga(entry)) co_await Seconds(1);   // all dug away just now, perhaps
}

// The nearest ones that leave him time to turn round.
static std::vector<Vector3> NearCaptain(std::vector<Vector3> points, Vector3 captain) {
    constexpr float Nearest = 9;   // world units
    constexpr size_t Choice = 6;
    const auto distance = [captain](Vector3 point) { return Distance(point, captain); };
    // Of points 4, 9 and 12 away only the first is dropped. If all are too near, the list ends
    // empty and BringIn tries again.
    std::erase_if(points, [&](Vector3 point) { return distance(point) < Nearest; });
    std::ranges::sort(points, {}, distance);
    points.resize(std::min(points.size(), Choice));
    return points;
}

// Beside him, else as near as there is ground: from elsewhere they would need a minute, and never find into some caves.
static std::vector<Vector3> PlacesFor(std::vector<Vector3> points) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!captain) return points;
    const std::optional<Hollow> hollow = Hollow::Beside(captain->Position());
    if (!hollow) return NearCaptain(std::move(points), captain->Position());
    hollow->Open();
    return {hollow->place};
}

// A mech's own object stays where it came out. Its life bar goes with it.
static Ref<Object> BodyOf(const Ref<Object>& boss) {
    const Ref<Life> life = boss ? boss->Get<Life>() : nullptr;
    return life ? life->Followed() : boss;
}

bool WaveBossSpamer::SpamujWroga(const WrogDoFali& entry) {
    const std::vector<Vector3> points = PlacesFor(PlacesOnTheGround());
    if (points.empty()) return false;
    Vector3 place = Random::Of(points);
    OpenPortal(place, [this, entry, place] {
        Ref<Object> boss = Pools::Get("P").Take(entry.Szablon, place);
        const Ref<PointerManager>& pointers = PointerManager::instance;
        if (pointers) pointers->AddPointer(BodyOf(boss), pointers->EnemyArrow, true, true, false, 0.04f, false, false);
        FlashAfterTeleport(boss);
        ListaZesp.push_back(boss);
        // Matched by template: of two alike either entry may go, since only the number left
        // matters.
        auto waiting = std::ranges::find(ListaFalaWrogow, entry.Szablon, &WrogDoFali::Szablon);
        if (waiting != ListaFalaWrogow.end()) ListaFalaWrogow.erase(waiting);
        Zespamowal = ListaFalaWrogow.empty();
    });
    return true;
}

float WaveBossSpamer::LifeLeft() const {
    // With three called, one still to come, one at half life and one dead, this gives (1 + 0.5) /
    // 3 = 0.5.
    float left = static_cast<float>(ListaFalaWrogow.size());
    for (const Ref<Object>& boss : ListaZesp) {
        const Ref<Life> life = boss ? boss->Get<Life>() : nullptr;
        if (life) left += Clamp01(static_cast<float>(life->LifeT) / static_cast<float>(life->Full()));
    }
    return called > 0 ? left / static_cast<float>(called) : 0;
}

bool WaveBossSpamer::AreInPicture() const {
    const auto isSeen = [](const Ref<Object>& boss) { return boss && boss->Active() && MyFunction::Shared()->CzyWKamerze(EnemyAimPoints::PlaceOf(BodyOf(boss))); };
    return std::ranges::any_of(ListaZesp, isSeen);
}

// Those still to come will come out beside him.
bool WaveBossSpamer::OneFights(Vector2 him) {
    constexpr float Near = 25;   // world units
    const auto isNear = [him](const Ref<Object>& boss) { return boss && boss->Active() && Distance(EnemyAimPoints::PlaceOf(BodyOf(boss)).XY(), him) < Near; };
    return woken && (!woken->ListaFalaWrogow.empty() || std::ranges::any_of(woken->ListaZesp, isNear));
}

void WaveBossSpamer::WrogZabity(Ref<Object> enemy) {
    std::erase(ListaZesp, enemy);
    TellWhenBeaten();
}

void WaveBossSpamer::TellWhenBeaten() {
    // told is set only when the first two tests pass, so a death while others are still to come
    // doesn't use it up.
    if (!ListaZesp.empty() || !Zespamowal || std::exchange(told, true)) return;
    NaPokonanieBossa.Raise();
}
