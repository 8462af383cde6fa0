/*
 * Keeps count of the enemies that carry meat and supplies the first of them. WrogZMieskiem listens
 * to the Life beside it, and a death lowers the number stored for the planet before the new number
 * is announced. Spamowanie_Robali_Tutorial starts from the building event or from LookForShop,
 * then repeats SpamujRobale until a sale is recorded.
 */
#include "game/combat/waves/MeatCarriers.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/SavedKeys.h"

DESCRIBE(WrogZMieskiem, life)
DESCRIBE(Spamowanie_Robali_Tutorial, Robale, LookForShop, SpamujRobale)

// --- One of them

bool WrogZMieskiem::SomeAreAbout(const std::vector<Ref<Object>>& carriers) {
    // Carriers that are gone or switched off stay in the list but don't count. With a single
    // active one the answer is still no, so new ones come before the last has died.
    return std::ranges::count_if(carriers, [](const Ref<Object>& one) { return one && one->ActiveSelf(); }) > 1;
}

void WrogZMieskiem::OnCreate() { life = object->Get<Life>(); }
void WrogZMieskiem::OnEnable() {
    // Paired with the removal in OnDisable: an enemy switched off and on again is registered once,
    // and its death takes one off the planet and not two.
    if (life) life->Zabity.Add(this, &WrogZMieskiem::Killed);
}
void WrogZMieskiem::OnDisable() {
    if (life) life->Zabity.Remove(this, &WrogZMieskiem::Killed);
}

void WrogZMieskiem::Killed() {
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    if (!visit || !visit->LoadedPlanetData) return;
    // A reference, so the new number goes straight into the planet's data. It stops at 0 when more
    // carriers die than the planet had left.
    int& left = visit->LoadedPlanetData->IleWrogowZMieskiem;
    left = std::max(0, left - 1);
    Actions::WrogZMieskiemZabity.Raise(left);
}

// --- The first ones

static constexpr const char* Shop = "Sklepik";

static bool OnOwnPlanet() { return Place_Manager::instance && Place_Manager::instance->CzyJestemSwojaPlaneta; }
static bool HasSold() { return DataCr::instance && DataCr::instance->LoadBool(SavedKeys::FirstSale); }

void Spamowanie_Robali_Tutorial::OnEnable() { Actions::NowaBudowalaPostawiona.Add(this, &Spamowanie_Robali_Tutorial::NowaBudowalaPostawiona); }
void Spamowanie_Robali_Tutorial::OnDisable() {
    Actions::NowaBudowalaPostawiona.Remove(this, &Spamowanie_Robali_Tutorial::NowaBudowalaPostawiona);
    CancelCalls();
}

void Spamowanie_Robali_Tutorial::LookForShop() {
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    const Ref<OB_ObiektyZespamowane> standing = place ? place->OB_ObiektyZaspamowanyScrOBj : nullptr;
    // Finds a shop that stood before this component was listening; the event alone would miss it.
    if (standing && standing->CzyJestObiektOImieniu(Shop)) NowaBudowalaPostawiona(Shop);
}

void Spamowanie_Robali_Tutorial::NowaBudowalaPostawiona(const std::string& name) {
    // The pending call shows that the supply is already running. Without that test a second shop
    // would bring an extra group at once.
    if (name != Shop || !OnOwnPlanet() || HasSold() || CallPending("SpamujRobale")) return;
    SpamujRobale();
    CallLater("SpamujRobale", 3, 3);
}

void Spamowanie_Robali_Tutorial::SpamujRobale() {
    // The repetition ends itself here, at the first run after the sale.
    if (HasSold()) return CancelCalls("SpamujRobale");
    const EnemyGroup* group = EnemyGroup::Any(Robale, DataCr::instance ? DataCr::instance->InstDataKlas->Level : 0);
    const Ref<SpamPozNaPlanecie>& finder = SpamPozNaPlanecie::instance;
    if (!group || !finder || WrogZMieskiem::SomeAreAbout(ZespamowaniWrogowieNaPlanecie)) return;
    std::vector<Vector3> points = *finder->DostepnePozycje();
    for (int left = group->Count(); left > 0 && !points.empty(); --left) {
        Ref<Object> crawler = Pools::Get("P").Take(group->Szablon, Random::Of(points));
        std::erase(ZespamowaniWrogowieNaPlanecie, crawler);   // it may have been one of them before
        ZespamowaniWrogowieNaPlanecie.push_back(crawler);
        // A crawler from the pool may still have the mark from an earlier use. A second mark would
        // count its death twice.
        crawler->GetOrAdd<WrogZMieskiem>();
    }
}
