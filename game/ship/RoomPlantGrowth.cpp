/*
 * Grows a vine over a grid, cell by cell, and lets it bear fruit while it has water. Three lists
 * with one entry per tuft hold its cell, its parent cell and the time its fruit is ripe; tufts
 * follows the same order, so an index fits all four. Start restores the lists or plants the seed.
 * Update then drains the water and times the growth, and LookAround handles watering, pleas,
 * ripening and harvest at short intervals.
 */
#include "game/ship/RoomPlantGrowth.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/hud/counters/ManagerPotrzebuje.h"
#include "game/planet/placed/ObiektZapisywalny.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/save/PlayerData.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(RoomPlantGrowth, Columns, Rows, LocalArea, seedCell, node, fruit, harvestSound, waterSound, SecondsBetweenSteps, SecondsBetweenLateSteps,
         EdgeGrowthWeight, MinFruitDelaySeconds, MaxFruitDelaySeconds, MaxWater, WaterPerUse, WaterLifetimeSeconds, reach)

static int UnixNow() { return static_cast<int>((DataCr::UtcNow() - DateTime::FromUnix(0)).TotalSeconds()); }

std::string RoomPlantGrowth::Key(const char* what) const {
    // Without an ObiektZapisywalny the object's name is the key, so two plants of the same name
    // would share their saved state.
    Ref<ObiektZapisywalny> saved = object->Get<ObiektZapisywalny>();
    return (saved ? saved->Nazwa : object->name) + "__PlantGrowth" + what;
}

Vector3 RoomPlantGrowth::GetCellCenter(int cell) const {
    // A little off the middle, always the same for a cell.
    auto off = [cell](int factor) { return static_cast<float>((cell + 1) * factor % 101) / 101 * 0.5f - 0.25f; };
    // The offsets stay within a quarter of a cell, so a tuft never leaves its own. Cell 0 lands at
    // about column 0.43, row 0.54.
    float column = static_cast<float>(cell % Columns) + 0.5f + off(37), row = static_cast<float>(cell / Columns) + 0.5f + off(59);
    return {LocalArea.x + LocalArea.width * column / static_cast<float>(Columns), LocalArea.y + LocalArea.height * row / static_cast<float>(Rows)};
}

void RoomPlantGrowth::Start() {
    Ref<DataCr> data = DataCr::instance;   // none in a scene on its own
    // The lists are the saved game's own from now on.
    auto list = [&](const char* what) -> List<int> {
        if (!data) return New;
        List<int> saved = data->LoadListInt(Key(what));
        // Stored back even when new, so that what Grow appends later reaches the saved game; only
        // the water has to be written separately.
        data->SaveListInt(Key(what), saved);
        return saved;
    };
    OccupiedCells = list("Cells");
    ParentCells = list("Parents");
    FruitReadyAtUnix = list("FruitReadyAt");
    if (data) WaterAmount = data->LoadFloat(Key("Water"));
    if (OccupiedCells->empty()) {
        // No cells means a new plant: it starts with full water and a seed that has no parent,
        // marked -1.
        WaterAmount = MaxWater;
        Grow(seedCell, -1);
    } else {
        // Shown in list order and without animation, which keeps tufts in step with the lists.
        for (size_t i = 0; i < OccupiedCells.size(); ++i) Show(i, false);
    }
}

void RoomPlantGrowth::OnEnable() { Actions::BeforeSaveZmienne.Add(this, &RoomPlantGrowth::SaveWater); }

void RoomPlantGrowth::OnDisable() {
    Actions::BeforeSaveZmienne.Remove(this, &RoomPlantGrowth::SaveWater);
    SaveWater();
}

void RoomPlantGrowth::SaveWater() {
    // The list is null once the variables have been removed, so a later OnDisable does not write
    // the water back.
    if (DataCr::instance && OccupiedCells) DataCr::instance->SaveFloat(Key("Water"), WaterAmount);
}

void RoomPlantGrowth::UsunZmienneTegoObiektu() {
    OccupiedCells = nullptr;   // it keeps nothing from now on
    if (!DataCr::instance) return;
    const PlayerData& saved = *DataCr::instance->InstDataKlas;
    for (const char* what : {"Cells", "Parents", "FruitReadyAt"}) saved.IntListDict->Remove(Key(what));
    saved.FloatDict->Remove(Key("Water"));
}

// A point in real time rather than a countdown, so fruit goes on ripening while the game is
// closed. The integer Range leaves out its upper bound, hence the + 1.
int RoomPlantGrowth::NextRipe() const { return UnixNow() + Random::Range(MinFruitDelaySeconds, MaxFruitDelaySeconds + 1); }

// --- Growth

void RoomPlantGrowth::Update() {
    float seconds = Time::Delta();
    // A full plant is dry after WaterLifetimeSeconds, however large MaxWater is.
    WaterAmount = std::max(WaterAmount - MaxWater / WaterLifetimeSeconds * seconds, 0.0f);
    // Little water slows growth: half full, the countdown runs at 0.575 of its speed. Dry, it
    // stands still.
    if (!IsDry()) untilNextStep -= seconds * Lerp(0.15f, 1.0f, WaterAmount / MaxWater);
    if (untilNextStep <= 0) {
        // From a third of the grid on: with 30 cells, once 10 are taken.
        bool late = OccupiedCells.size() * 3 >= static_cast<size_t>(Columns * Rows);
        untilNextStep = late ? SecondsBetweenLateSteps : SecondsBetweenSteps;
        GrowOneStep();
    }
    if (Time::Now() >= nextLook) LookAround();
}

// Along the diagonals while it can; then one step aside, and on along the next ones.
bool RoomPlantGrowth::GrowOneStep() {
    struct Way {
        int cell, parent, weight;
    };
    std::vector<Way> ways;
    int total = 0;
    for (bool diagonal : {true, false}) {
        for (int from : OccupiedCells) {
            for (int dy = -1; dy <= 1; ++dy) {
                for (int dx = -1; dx <= 1; ++dx) {
                    int x = from % Columns + dx, y = from / Columns + dy, cell = y * Columns + x;
                    // The sideways pass also lets through dx = dy = 0, but that is the occupied
                    // cell itself and drops out in the next test.
                    if ((dx && dy) != diagonal || x < 0 || x >= Columns || y < 0 || y >= Rows) continue;
                    if (std::find(OccupiedCells.begin(), OccupiedCells.end(), cell) != OccupiedCells.end()) continue;
                    bool edge = x == 0 || y == 0 || x == Columns - 1 || y == Rows - 1;
                    // A free cell next to several occupied ones is entered once for each, which
                    // raises its chance.
                    ways.push_back({cell, from, edge ? EdgeGrowthWeight : 1});
                    total += ways.back().weight;
                }
            }
        }
        // Sideways steps are looked for only when no diagonal is free.
        if (!ways.empty()) break;
    }
    // Weights 1, 3, 1 make a total of 5: roll 0 picks the first way, 1 to 3 the second, 4 the
    // third. On a full grid there are no ways, and the result is false.
    int roll = total > 0 ? Random::Range(0, total) : 0;
    for (const Way& way : ways) {
        if (roll < way.weight) return Grow(way.cell, way.parent), true;
        roll -= way.weight;
    }
    return false;
}

void RoomPlantGrowth::Grow(int cell, int parent) {
    // All three lists must grow before Show, which reads them by index and adds the matching tuft.
    OccupiedCells->push_back(cell);
    ParentCells->push_back(parent);
    FruitReadyAtUnix->push_back(NextRipe());
    Show(OccupiedCells.size() - 1, true);
}

// --- Looks

void RoomPlantGrowth::Show(size_t index, bool growing) {
    int cell = OccupiedCells[index], parent = ParentCells[index];
    Ref<Object> shown = Copy(node, object);
    Vector3 place = GetCellCenter(cell), root = parent < 0 ? place : GetCellCenter(parent);
    shown->SetLocalPosition(place);
    // The stem's far end is relative to the tuft, so it reaches back to the parent; for the seed
    // its length is zero.
    shown->FindChild("Stem")->Get<LineRenderer>()->SetPoint(1, root - place);
    shown->FindChild("Leaf")->SetAngle(static_cast<float>(cell * 51831 % 70 - 35));   // always the same for a cell
    if (growing) {
        constexpr float Long = 3;
        // A new tuft starts tiny at its parent and slides to its own place.
        shown->SetLocalPosition(root);
        shown->SetLocalScale(0.05f);
        Tweens::Scale(shown, Vector3(1, 1, 1), Long).SetEase(Ease::OutCubic);
        Tweens::MoveLocal(shown, place, Long).SetEase(Ease::OutCubic);
    }
    tufts.push_back({shown, nullptr});
}

void RoomPlantGrowth::ShowThirst() {
    // Repaints the leaves only when the state has changed.
    if (thirstShown == IsDry()) return;
    thirstShown = IsDry();
    for (const Tuft& tuft : tufts) tuft.node->FindChild("Leaf")->Get<SpriteRenderer>()->color = thirstShown ? Color(0.75f, 0.55f, 0.35f) : Color();
}

// --- Fruit and water

bool RoomPlantGrowth::CrewIsNear() const {
    if (!ZalogaManager::instance) return false;
    for (const Ref<ObslugaZachowania>& member : ZalogaManager::instance->Zespamowani) {
        if (member && Distance(member->object->Position().XY(), tufts.front().node->Position().XY()) <= reach) return true;
    }
    return false;
}

void RoomPlantGrowth::LookAround() {
    nextLook = Time::Now() + 0.2f;
    ShowThirst();
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<ZasobyNaStatku> stock = ZasobyNaStatku::instance;
    // False without a captain or a stock, so code behind a true result may use both.
    auto near = [&](const Ref<Object>& what) { return captain && stock && Distance(what->Position().XY(), captain->Position().XY()) <= reach; };
    // Waits until a whole portion fits: with a maximum of 10 and 4 per use, the level must be down
    // to 6. Crew can water too, while harvesting needs the captain.
    if (WaterAmount + WaterPerUse <= MaxWater && (near(tufts.front().node) || CrewIsNear()) && stock && stock->CzyMamToWZasobach(Zasoby::Water, 1)) {
        stock->PobierzZasoby(Zasoby::Water, 1);
        WaterAmount += WaterPerUse;
        if (waterSound) waterSound->PlayInPoz(tufts.front().node->Position(), 2, 1);
    }
    if (IsDry() && near(tufts.front().node) && ManagerPotrzebuje::instance && Time::Now() >= nextPlea) {
        nextPlea = Time::Now() + 4;
        ManagerPotrzebuje::instance->PokazCoPotrzebuje(Zasoby::Water, tufts.front().node->Position() + Vector3(0, 1.4f));
    }
    int now = UnixNow();
    for (size_t i = 0; i < tufts.size(); ++i) {
        Tuft& tuft = tufts[i];
        // The ripening time may pass during a drought, but the fruit appears only once there is
        // water again.
        if (!tuft.fruit && !IsDry() && FruitReadyAtUnix[i] <= now) {
            tuft.fruit = Copy(fruit, tuft.node);
        } else if (tuft.fruit && near(tuft.fruit)) {
            stock->DodajZasobDoSkrzyni(Zasoby::SpaceOwoc2, 1);
            if (harvestSound) harvestSound->PlayInPoz(tuft.fruit->Position(), 2, 1);
            Tweens::Scale(tuft.fruit, Vector3(), 0.2f);
            // Destroyed just after the shrinking ends. The reference is cleared at once, so the
            // same fruit is not harvested again meanwhile.
            Destroy(tuft.fruit, 0.25f);
            tuft.fruit = nullptr;
            FruitReadyAtUnix[i] = NextRipe();
            return;   // one after the other
        }
    }
}
