/*
 * Runs a ship body made of blocks on cells and takes it apart as blocks die. ZajetePozycje says
 * which object holds which cells and must stay in step with Tilemap_, which decides what is
 * connected. A block's death goes from its StatekBoxData to UsunObiektOrazJegoDane, which removes
 * it and has SprawdzIntegralnosc look for parts that have come loose. Loose parts become bodies of
 * their own, and a body without a block on the PirateCore layer starts to collapse. The collapse
 * runs as a routine: small explosions first, then block after block, then the body itself.
 */
#include "game/enemies/ships/Statek2D.h"

#include <algorithm>
#include <deque>
#include <iterator>
#include <unordered_set>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"
#include "engine/tiles/Tilemap.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/OnLayer.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/ships/AirEnemy.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/enemies/ships/StatekZbiorczyKontroler.h"
#include "game/hints/PointerManager.h"

DESCRIBE(Statek2D, RuleTile_FoTest, Tilemap_, EfektBefforLongDeath, JestePierwszy, OnStatekZniszczony, RozpocznijRozwalanie)
DESCRIBE(StatekBoxData, mark)

// --- A body begins

void Statek2D::Start() { StartRoutine(Begin()); }

Routine Statek2D::Begin() {
    // Only the first body makes the controller for the whole ship; pieces that break off are
    // registered with it in UtworzNowyStatek. It waits for the battle controller, which it needs
    // in order to register.
    if (JestePierwszy) {
        while (!BitwaKontroler::Instance) co_await NextFrame();
        Ref<Object> group = Object::Create("KontrolerStatku_", object->Parent());
        group->SetPose(object->Position(), object->Rotation());
        Ref<StatekZbiorczyKontroler> all = group->Add<StatekZbiorczyKontroler>();
        all->ZarejestrujFragment(this);
        BitwaKontroler::Instance->ZarejestrujKontroler(all);
    }
    if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->AddPointer(object, pointers->EnemyArrow, true, true, false, 0.04f, false, false);
}

// --- Blocks and cells

std::vector<Ref<Object>> Statek2D::Blocks() const {
    std::vector<Ref<Object>> blocks;
    for (const Block& block : ZajetePozycje) {
        // An entry can outlive its object, so callers get only the objects that still exist.
        if (block.object) blocks.push_back(block.object);
    }
    return blocks;
}

void Statek2D::AddFragment(const std::vector<Cell>& PozLista, const Ref<Object>& ObjZesp) {
    StatekBoxData& block = *ObjZesp->Get<StatekBoxData>();
    block.Statek2D_ = this;
    ZajetePozycje.push_back({ObjZesp, PozLista});
    // A block without a mark gets the plain hull tile, and that tile is how the ship's generator
    // later tells hull from fittings.
    Tilemap_->SetTiles(PozLista, block.mark ? block.mark : RuleTile_FoTest);
}

void Statek2D::UsunObiektOrazJegoDane(const Ref<Object>& obj) {
    // The dying block is still listed here, so the loss of the last core block does not show yet;
    // the check at the end of SprawdzIntegralnosc catches it after the removal.
    const bool falls = SprawdzajCzyRozwalicCalyStatek(Blocks());
    if (falls) RozpocznijRozwalanie();
    auto block = std::ranges::find(ZajetePozycje, obj, &Block::object);
    if (block == ZajetePozycje.end()) {
        // During a collapse RozwalObiekt takes a block off the list before it dies, so a missing
        // entry is expected then and gives no warning.
        if (!falls) Log::Warning("Obiekt nie istnieje w ZajetePozycje: " + obj->name, this);
        return;
    }
    Tilemap_->SetTiles(block->cells, nullptr);
    ZajetePozycje.erase(block);
    Destroy(obj);
    if (!falls) SprawdzIntegralnosc();
}

void Statek2D::UsunFragment(Cell pozycja) {
    Tilemap_->SetTile(pozycja, nullptr);
    UsunPozycje(pozycja, false);
    SprawdzIntegralnosc();
}

void Statek2D::UsunPozycje(Cell pozycja, bool przenoszenieDoNowegoStatku) {
    for (auto block = ZajetePozycje.begin(); block != ZajetePozycje.end(); ++block) {
        if (std::erase(block->cells, pozycja) == 0) continue;
        // A cell belongs to one block, so the search ends at the first hit. A block of 2 x 2
        // survives until its fourth cell is gone.
        if (!block->cells.empty()) return;
        // With true the object is left alive for a new owner, and only the entry goes.
        if (!przenoszenieDoNowegoStatku) Destroy(block->object);
        ZajetePozycje.erase(block);
        return;
    }
}

void Statek2D::UsunWszystko() {
    Tilemap_->ClearAll();
    // The list is emptied before the first block is destroyed, so whatever that sets off cannot
    // disturb this loop.
    for (const Block& block : std::exchange(ZajetePozycje, {})) {
        if (block.object) DestroyNow(block.object);
    }
}

// --- Does it hold together?

bool Statek2D::SprawdzajCzyRozwalicCalyStatek(const std::vector<Ref<Object>>& blocks) {
    // Also true for an empty list: a body with no blocks left counts as one to blow up.
    return std::ranges::none_of(blocks, [](const Ref<Object>& block) { return block->layer == OnLayer::PirateCore; });
}

// By rows from the lowest one up, each from left to right.
std::vector<Statek2D::Group> Statek2D::Groups() const {
    std::vector<Group> groups;
    std::unordered_set<Cell> visited;
    Tilemap_->Bounds().Each([&](Cell first) {
        if (!Tilemap_->HasTile(first) || !visited.insert(first).second) return;
        Group group{first};
        // The group is its own queue and grows during the loop, so it is walked by index;
        // push_back may move its elements. Only sides connect: tiles on (0, 0) and (1, 1) alone
        // make two groups.
        for (size_t i = 0; i < group.size(); ++i) {
            for (Cell way : {Cell(0, 1, 0), Cell(0, -1, 0), Cell(-1, 0, 0), Cell(1, 0, 0)}) {
                Cell next = group[i] + way;
                if (Tilemap_->HasTile(next) && visited.insert(next).second) group.push_back(next);
            }
        }
        groups.push_back(std::move(group));
    });
    return groups;
}

// Loose parts are destroyed here with their blocks, whereas SprawdzIntegralnosc turns them into
// new bodies. No check for a core follows.
void Statek2D::KeepWhatHoldsTogether() {
    const std::vector<Group> groups = Groups();
    auto stays = std::ranges::max_element(groups, {}, &Group::size);
    for (auto group = groups.begin(); group != groups.end(); ++group) {
        if (group == stays) continue;
        Tilemap_->SetTiles(*group, nullptr);
        for (Cell cell : *group) UsunPozycje(cell, false);
    }
}

void Statek2D::SprawdzIntegralnosc() {
    std::vector<Group> groups = Groups();
    if (groups.size() > 1) {
        // With groups of 3, 7 and 7 cells the second stays, and the first and third break off.
        auto stays = std::ranges::max_element(groups, {}, &Group::size);   // the first of equal ones
        for (auto group = groups.begin(); group != groups.end(); ++group) {
            if (group == stays) continue;
            Log::Message("UtworzNowyStatekNew " + std::to_string(group->size()), this);
            UtworzNowyStatek(*group);
        }
    }
    // Comes after the split, since the core may have left with one of the pieces.
    if (SprawdzajCzyRozwalicCalyStatek(Blocks())) RozpocznijRozwalanie();
}

// The group becomes a body of its own, which lies and turns as this one does.
void Statek2D::UtworzNowyStatek(const Group& group) {
    Ref<Object> source = Templates::Find("Pirates/CzastkaStatku");
    // Returns before anything has changed, so the group simply stays part of this body.
    if (!source) return Log::Error("The template Pirates/CzastkaStatku is missing: no piece breaks off", this);
    Cell sum;
    for (Cell cell : group) sum = sum + cell;
    const int count = static_cast<int>(group.size());
    // The division drops the fraction: x values 3, 4 and 6 give 13 / 3 = 4 and become -1, 0 and 2
    // in the piece. Rounding does no harm, because the piece's position, cells and tiles all use
    // the same middle.
    const Cell middle(sum.x / count, sum.y / count, 0);

    Ref<Object> piece = Copy(source, Tilemap_->CellToWorld(middle), object->Rotation(), object->Parent());
    // Without a parent to place it, the copy may land in another scene than this body.
    if (!object->Parent() && piece->GetScene() != object->GetScene()) Scenes::Move(piece, *object->GetScene());
    piece->name = "Statek2D-Czastka" + std::to_string(Random::Range(0, 1000));
    Ref<Statek2D> body = piece->Get<Statek2D>();
    if (kontroler) kontroler->ZarejestrujFragment(body);
    const float x = Random::Range(-1.0f, 1.0f), y = Random::Range(-1.0f, 1.0f);
    if (Ref<Body> mass = piece->Get<Body>()) mass->AddForce(Vector2(x, y) * static_cast<float>(Random::Range(10, 50)));

    const std::unordered_set<Cell> moving(group.begin(), group.end());
    std::vector<Block> staying;
    for (Block& block : ZajetePozycje) {
        Block gone{block.object, {}};
        // Splits the block's cells: those in the group move to gone, counted from the piece's
        // middle, and the rest stay here. An entry left with no cells is not kept.
        std::erase_if(block.cells, [&](Cell cell) {
            if (!moving.contains(cell)) return false;
            gone.cells.push_back(cell - middle);
            return true;
        });
        if (!block.cells.empty()) staying.push_back(block);
        if (gone.cells.empty() || !gone.object) continue;
        gone.object->SetParent(piece);
        // From now on the block reports its death to the new body.
        gone.object->Get<StatekBoxData>()->Statek2D_ = body;
        body->ZajetePozycje.push_back(std::move(gone));
    }
    ZajetePozycje = std::move(staying);

    for (Cell cell : group) {
        // The tiles are read from this map, so it can be cleared only after the loop.
        body->Tilemap_->SetTile(cell - middle, Tilemap_->GetTile(cell));
        body->Tilemap_->SetTileColor(cell - middle, Color::Red);
    }
    Tilemap_->SetTiles(group, nullptr);

    // A piece that took no core with it stops drifting and collapses at once.
    if (!SprawdzajCzyRozwalicCalyStatek(body->Blocks())) return;
    if (Ref<AirEnemy> drifting = piece->Get<AirEnemy>()) drifting->SetEnabled(false);
    body->RozpocznijRozwalanie();
}

// --- It blows up

void Statek2D::RozpocznijRozwalanie() {
    // Several paths lead here, some of them repeatedly during a collapse; the flag lets the
    // routine start just once.
    if (!std::exchange(RozoczeteRozwalanie, true)) StartRoutine(LongDethStart());
}

Routine Statek2D::LongDethStart() {
    const std::vector<Ref<Object>> blocks = Blocks();
    // Three per block within 1 to 15: two blocks give 6, five or more give 15, and none gives 1,
    // which ends after its wait.
    const int explosions = std::clamp(3 * static_cast<int>(blocks.size()), 1, 15);
    for (int i = 0; i < explosions; ++i) {
        co_await Seconds(Random::Range(0.05f, 0.15f));
        if (blocks.empty()) break;
        const Ref<Object>& block = Random::Of(blocks);
        // The list was taken before the waits, so a block may have been destroyed since; that
        // round is skipped.
        if (!block || !EfektBefforLongDeath) continue;
        const float x = Random::Range(-0.5f, 0.5f), y = Random::Range(-0.5f, 0.5f);
        EfektBefforLongDeath->object->SetPosition(block->Position() + Vector3(x, y, 0));
        EfektBefforLongDeath->RozwalTo(EfektBefforLongDeath->object->Position());
    }
    co_await RozwalanieE();
}

Routine Statek2D::RozwalanieE() {
    while (!ZajetePozycje.empty()) {
        // Each round removes at least one entry, so the loop ends. Listeners and the controller
        // hear of the end before the body is destroyed.
        co_await Seconds(Random::Range(0.1f, 0.25f));
        RozwalObiekt();
    }
    OnStatekZniszczony.Raise();
    if (kontroler) kontroler->ZglosZniszczenieFragmentu(this);
    Log::Message("OnStatekZniszczony", this);
    Destroy(object);
}

void Statek2D::RozwalObiekt() {
    std::erase_if(ZajetePozycje, [](const Block& block) { return !block.object; });
    // The clean-up above may have emptied the list, and there would be nothing to pick from.
    if (ZajetePozycje.empty()) return;
    auto one = ZajetePozycje.begin() + Random::Range(0, static_cast<int>(ZajetePozycje.size()));
    const Block block = *one;
    // The entry goes before TestDeath, which may lead back into UsunObiektOrazJegoDane and change
    // the list; the copy stays valid through that.
    ZajetePozycje.erase(one);
    Tilemap_->SetTiles(block.cells, nullptr);
    block.object->Get<DeathEffectManager>()->TestDeath();
    // TestDeath may already have destroyed the object, so it is checked again.
    if (block.object) Destroy(block.object);
}

// --- A block

void StatekBoxData::OnCreate() { Life = object->Get<::Life>(); }
void StatekBoxData::OnEnable() { Life->Zabity.Add(this, &StatekBoxData::OnDeath); }
// Undoes OnEnable, so a block that is switched off and on again still reports its death once.
void StatekBoxData::OnDisable() { Life->Zabity.Remove(this, &StatekBoxData::OnDeath); }

void StatekBoxData::OnDeath() {
    // The body is set by AddFragment, or by UtworzNowyStatek when the block changes ship; a block
    // that went through neither has no one to report to.
    if (!Statek2D_) return Log::Error("Statek2D_ == null", this);
    Statek2D_->UsunObiektOrazJegoDane(object);
}
