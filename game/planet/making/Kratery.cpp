/*
 * Scatters copies of prefabs over the cells where one kind of ground lies on top, so that no two
 * claim the same cell. SpamujKratery clears the last set, gathers the cells, tests and marks the
 * room for a copy and has Place dress it: colour, picture, a loose pose and drawing order. Once
 * the copies stand, those that overlap ore fall back to the first picture. The small components at
 * the end do the steps for a single copy.
 */
#include "game/planet/making/Kratery.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/Actions.h"
#include "game/planet/garden/GroundPlants.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/sky/space/SkyHash.h"

DESCRIBE(Kratery, tilemapControl, Prefaby, Zespamowane, SpamujKratery, NaKasowanieWszystkiego)
DESCRIBE(MyGridSize, MySize)
DESCRIBE(LosujSprajta, ListaSprajtow, MySpriteRenderer, LosujNaOnEnable)
DESCRIBE(SetKolorSprajtu, MySpriteRenderer)
DESCRIBE(SetSprajtDrawOrder, MySpriteRenderer)

void Kratery::OnEnable() { Actions::ZmianaKoloruZiemi.Add(this, &Kratery::ZmianaKoloruZiemi); }
void Kratery::OnDisable() { Actions::ZmianaKoloruZiemi.Remove(this, &Kratery::ZmianaKoloruZiemi); }

// The three lists go together: a leftover in CzyZajete would keep new copies off cells that are
// free again, and one in shown would deny them pictures.
void Kratery::NaKasowanieWszystkiego() {
    for (const Ref<Object>& one : Zespamowane) {
        if (one) DestroyNow(one);
    }
    Zespamowane.clear();
    CzyZajete.clear();
    shown.clear();
}

void Kratery::SpamujKratery(int SeedT) {
    NaKasowanieWszystkiego();
    SeededRandom random(SeedT);
    std::vector<Cell> cells;
    for (const auto& [at, cell] : tilemapControl->GridCellsDict) {
        if (!cell->warstwy->empty() && cell->warstwy->back() == tilemapControl->JakiRodzaj) cells.push_back(at);   // not under rock
    }
    const Cells free(cells.begin(), cells.end());
    const Ref<Renderer> ground = tilemapControl->object->Get<Renderer>();
    // Prefabs earlier in the list take their room first, and the copies draw from random in turn,
    // so this order decides the result as well as the seed.
    for (const Ref<Object>& source : Prefaby) {
        const Cell size = source->Get<MyGridSize>()->MySize;
        for (const Cell& at : cells) {
            if (!CzyMozeZespamowac(at, size, free)) continue;
            ZaznaczJakoZajete(at, size);
            Place(source, at, random, ground->sortingLayer, ground->order + 3);
        }
    }
    GiveWayToOre();
}

void Kratery::GiveWayToOre() {
    for (const Ref<Object>& one : Zespamowane) {
        if (!one) continue;
        const LosujSprajta& choice = *one->Get<LosujSprajta>();
        const Bounds covered = choice.MySpriteRenderer->WorldBounds();
        const auto under = [&](const auto& deposit) { return deposit.second && covered.Overlaps(deposit.second->template Get<SpriteRenderer>()->WorldBounds()); };
        // The bounds are those after Place has moved and turned the picture. The list must hold at
        // least one picture, here and in Place.
        if (std::ranges::any_of(tilemapControl->ZespamowanySprajtZResourcem, under)) choice.MySpriteRenderer->sprite = choice.ListaSprajtow[0];
    }
}

void Kratery::Place(const Ref<Object>& source, Cell at, SeededRandom& random, SortingLayer layer, int order) {
    const Ref<Object> one = Copy(source, object);
    one->SetPose(MyGlobalGrid::Instance->grid->CellToWorld(at), {});
    one->Get<SetKolorSprajtu>()->SetKolorSpratuF(tilemapControl->tilemap->color);
    one->Get<LosujSprajta>()->LosujSpraity(random);
    const LosujSprajta& choice = *one->Get<LosujSprajta>();
    SpriteRenderer& picture = *choice.MySpriteRenderer;
    constexpr int Wide = 12, High = 8;   // cells: about what the screen shows has each only once; the first picture goes anywhere
    // Columns 12 to 23 share a block, so a picture drawn at 13 and again at 20 gives way to the
    // first one the second time, if the rows share a block too.
    if (!shown.insert({at.x / Wide, at.y / High, picture.sprite.get()}).second) picture.sprite = choice.ListaSprajtow[0];
    const uint32_t own = SkyHash::OfCell(at.x, at.y, 0);
    // Shifts of 8, 16 and 24 pick separate bytes, and bit 0 is left for the flip. A byte of 255
    // gives 0.5, thus 0.8 units or 12 degrees. The seed has no part in it.
    const auto part = [own](int bits) { return static_cast<float>(own >> bits & 255) / 255 - 0.5f; };
    constexpr float Loose = 1.6f, Turn = 24;   // units, degrees: all in one row would look stamped
    picture.flipX = own & 1;
    picture.object->SetLocalPosition(picture.object->LocalPosition() + Vector3(part(8), part(16)) * Loose);
    picture.object->SetAngle(part(24) * Turn);
    // It works out the cells from the position, so it must follow SetPose.
    one->Get<MyGridSize>()->SetUsuwajNaDestrCeli();
    one->Get<SetSprajtDrawOrder>()->SetSprajtDrawOrderF(order, layer);
    Zespamowane.push_back(one);
}

// startPozycja is the lower left cell: a size of 2 by 2 at (4, 7) reaches to (5, 8).
bool Kratery::CzyMozeZespamowac(Cell startPozycja, Cell rozmiar, const Cells& wolnePozycje) const {
    for (int i = 0; i < rozmiar.x; ++i) {
        for (int j = 0; j < rozmiar.y; ++j) {
            const Cell at = startPozycja + Cell(i, j);
            if (CzyZajete.contains(at) || !wolnePozycje.contains(at)) return false;
        }
    }
    return true;
}

void Kratery::ZaznaczJakoZajete(Cell startPozycja, Cell rozmiar) {
    for (int i = 0; i < rozmiar.x; ++i) {
        for (int j = 0; j < rozmiar.y; ++j) CzyZajete.insert(startPozycja + Cell(i, j));
    }
}

void Kratery::ZmianaKoloruZiemi(Color) {
    // Null entries go first, since the loop uses what is left untested. The colour comes from the
    // tilemap, not from the event.
    std::erase_if(Zespamowane, [](const Ref<Object>& one) { return !one; });
    for (const Ref<Object>& one : Zespamowane) one->Get<SetKolorSprajtu>()->SetKolorSpratuF(tilemapControl->tilemap->color);
}

void MyGridSize::SetUsuwajNaDestrCeli() {
    const Cell first = MyGlobalGrid::Instance->grid->WorldToCell(object->Position());
    std::vector<Cell> cells;
    for (int i = 0; i < MySize.x; ++i) {
        for (int j = 0; j < MySize.y; ++j) cells.push_back({first.x + i, first.y + j});
    }
    object->Get<UsuwajNaDestrukcjieCeli>()->SetPozCeliNaGridzie(std::move(cells));
}

void LosujSprajta::LosujSpraity(SeededRandom& random) {
    // An empty list draws nothing from random and leaves the picture as it was.
    if (!ListaSprajtow.empty()) MySpriteRenderer->sprite = ListaSprajtow[static_cast<size_t>(random.Range(0, static_cast<int>(ListaSprajtow.size())))];
}

void LosujSprajta::OnEnable() {
    if (!LosujNaOnEnable) return;
    SeededRandom random(static_cast<int32_t>(Random::Bits()));
    LosujSpraity(random);
}

void SetKolorSprajtu::SetKolorSpratuF(Color kolor) { MySpriteRenderer->color = kolor; }

void SetSprajtDrawOrder::SetSprajtDrawOrderF(int order, SortingLayer layer) {
    MySpriteRenderer->sortingLayer = layer;
    MySpriteRenderer->order = order;
}
