/*
 * Lets hand-made ground be dug cell by cell. A blow goes through TryMineCellAt, which asks
 * MogeKopac, lowers the cell's life and, once that is used up, hands over to BreakCell; there the
 * tile, its cover and the loot in it go, and the rest of the game is told. A quake is separate: it
 * only throws up sand and breaks nothing.
 */
#include "game/planet/TrainingGround.h"

#include "engine/ai/Paths.h"
#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Tilemap.h"
#include "game/effects/EfektRozw.h"
#include "game/flow/values/Values.h"
#include "game/hud/UI_Tlen_Pasek.h"
#include "game/items/loot/Collect.h"
#include "game/items/loot/Loot.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE_FROM(TrainingGround, TilemapControl, back, cover, dug, deposits, cellLife, border)

bool TrainingGround::MogeKopac(Vector3 PozHit) const {
    Cell cell = tilemap->WorldToCell(PozHit);
    CellBounds all = tilemap->Bounds();
    Cell inner = cell - all.low;
    // The upper edge has no margin, so the surface can be dug. With border 1 and a width of 10,
    // columns 1 to 8 can be broken.
    return tilemap->HasTile(cell) && inner.x >= border && inner.x < all.size.x - border && inner.y >= border;
}

Vector3 TrainingGround::GetPozOfCell(Vector3 PozHit) const { return tilemap->CellCenter(tilemap->WorldToCell(PozHit)); }

bool TrainingGround::TryMineCellAt(Vector3 worldPoint, const DamageInfo& damageInfo, Vector3& cellCenter, bool& destroyed) {
    destroyed = false;
    // On this way out cellCenter keeps whatever the caller had in it; only destroyed is set.
    if (damageInfo.Damage < 1 || !MogeKopac(worldPoint)) return false;
    Cell cell = tilemap->WorldToCell(worldPoint);
    cellCenter = tilemap->CellCenter(cell);
    if (!lives.Find(cell)) lives[cell] = cellLife;
    // Life is entered at the first hit. With 3 lives, blows of 1 leave 2, then 1, and the third
    // breaks the cell; a single blow of 5 breaks it at once.
    if ((lives[cell] -= damageInfo.Damage) < 1) {
        BreakCell(cell, cellCenter);
        destroyed = true;
        return true;
    }
    tilemap->SetTileColor(cell, Color(0.5f, 0.5f, 0.5f));
    Tweens::Wait(0.1f, [this, cell] { tilemap->SetTileColor(cell, Color::White); }).SetTarget(this);
    for (const Ref<EfektRozw>& effect : EfektNaHit) effect->RozwalTo(cellCenter);
    return true;
}

// What shines sounds of gold, stones and seeds are glassy; water is silent.
static void PlayBreaking(const LootSpawner& deposit) {
    Ref<MyFunction> board = MyFunction::Shared();
    // The first loot item speaks for the whole deposit; an empty list counts as Empty and still
    // makes a sound.
    Ref<ICollect> loot = deposit.lootItems.empty() ? nullptr : deposit.lootItems[0].ItemPrefab->Get<ICollect>();
    Zasoby::ItemType type = loot ? loot->CoDaje() : Zasoby::Empty;
    if (!board->Player || type == Zasoby::Water) return;
    bool shines = type == Zasoby::Gems || type == Zasoby::Uranium || type == Zasoby::Coins;
    const Ref<AudioEvent_>& sound = shines ? board->RozwaloneZloto : board->RozwaloneDiamenty;
    if (sound) sound->PlayInPoz(board->Player->Position(), 2, 1);
}

void TrainingGround::PrzedRozwalEfekt() {
    // Quake uses the effect without asking, so it is checked before the routine starts.
    if (EfeknNaRozwPlanetyPiach) StartRoutine(Quake());
}

Routine TrainingGround::Quake() {
    constexpr float Reach = 30, Lasts = 1;   // world units, s
    constexpr size_t Most = 25;
    Vector2 captain = MyFunction::Shared()->PlayerPoz->position.XY();
    std::vector<Vector3> shaken;
    CellBounds all = tilemap->Bounds();
    for (int x = 0; x < all.size.x; ++x) {
        for (int y = 0; y < all.size.y; ++y) {
            Cell cell = all.low + Cell(x, y), above = cell + Cell(0, 1);
            Vector3 top = tilemap->CellCenter(cell) + Vector3(0, tilemap->Pitch().y / 2);
            // Only the surface counts: a tile with nothing right above it, whose upper edge is
            // within reach of the captain.
            if (tilemap->HasTile(cell) && !tilemap->HasTile(above) && (top.XY() - captain).Length() < Reach) shaken.push_back(top);
        }
    }
    for (size_t count = std::min(shaken.size(), Most), i = 0; i < count; ++i) {
        // A partial shuffle: each step draws from the places not yet used, so none erupts twice.
        std::swap(shaken[i], shaken[static_cast<size_t>(Random::Range(static_cast<int>(i), static_cast<int>(shaken.size())))]);
        EfeknNaRozwPlanetyPiach->RozwalTo(shaken[i]);
        // Spreads the bursts over one second: 25 places wait 0.04 s each, 10 places 0.1 s. With no
        // places the loop never runs, so nothing is divided by zero.
        co_await Seconds(Lasts / static_cast<float>(count));
    }
}

void TrainingGround::BreakCell(Cell cell, Vector3 center) {
    // Forgetting the count gives a tile set here later its full life again.
    lives.Remove(cell);
    tilemap->SetTile(cell, nullptr);
    Vector3 corner = tilemap->CellToWorld(cell), pitch = tilemap->Pitch();
    // The tile must be gone before the paths are refreshed over its rectangle.
    Paths::Refresh({corner.x, corner.y, pitch.x, pitch.y});
    // Each layer converts the world position itself, as its grid need not match this one.
    for (const Ref<Tilemap>& one : cover) one->SetTile(one->WorldToCell(center), nullptr);
    if (back) back->SetTile(back->WorldToCell(center), dug);
    if (deposits) {
        size_t left = 0;
        for (const Ref<LootSpawner>& deposit : deposits->GetAllBelow<LootSpawner>()) {
            if (tilemap->WorldToCell(deposit->object->Position()) != cell) {
                ++left;
                continue;
            }
            PlayBreaking(*deposit);
            deposit->SpawnLoot();
            Destroy(Ref<Object>(deposit->object));
        }
        constexpr size_t TooFew = 2;
        // Counts deposits in other cells only: of three, digging out one leaves two, which is few
        // enough.
        if (left <= TooFew && UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->WczesniejszeRozwalniePlanety();
    }
    for (const Ref<EfektRozw>& effect : EfektNaRozwalony) effect->RozwalTo(center);
    Actions::CellIsDestroy.Raise(cell);
}
