/*
 * Ties plants and other things to the ground's cells and varies their looks.
 * UsuwajNaDestrukcjieCeli remembers cells and removes its object when one of them is destroyed;
 * the two parts that find ground, one straight down and one in four directions, tell it which
 * cells those are. They also have GroundLook make room there. SkalaRoslin keeps a random size and
 * angle in the store, while PictureBySpot derives a picture from the position alone.
 */
#include "game/planet/garden/GroundPlants.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"
#include "game/common/Actions.h"
#include "game/common/OnLayer.h"
#include "game/effects/BombCascade.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GroundLook.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/sky/space/SkyHash.h"

DESCRIBE(UsuwajNaDestrukcjieCeli, SetOnEnableSwojaPozycjeNaGridzie, KierunekGrid, BeforDestroy, PozCeliNaGridzie, Usun)
DESCRIBE(PrzesuwamDoZiemiNaStart, Przesun)
DESCRIBE(PrzyczepiaczDoCells, RotObjekt, MaskaPlanety, MaskNaCoMaSieNieNakladac, Boundry, Dopasuj)
DESCRIBE(SkalaRoslin, obiektZapisywalny, ObiektDoSkaloania, MinMaxSkala, RotujRandomowo, RotZMinMax, Wycztuj, LoadData)
DESCRIBE(PictureBySpot, pictures)

static Ref<Grid> Ground() { return MyGlobalGrid::Instance ? MyGlobalGrid::Instance->grid : nullptr; }

// --- Goes with its cells

void UsuwajNaDestrukcjieCeli::OnEnable() {
    Actions::CellIsDestroy.Add(this, &UsuwajNaDestrukcjieCeli::UsunCeli);
    if (SetOnEnableSwojaPozycjeNaGridzie) SetPozCellPozWorldToWorldGrid(object->Position());
}
void UsuwajNaDestrukcjieCeli::OnDisable() { Actions::CellIsDestroy.Remove(this, &UsuwajNaDestrukcjieCeli::UsunCeli); }

void UsuwajNaDestrukcjieCeli::SetPozCellPozWorldToWorldGrid(Vector3 PozWSwiecie) {
    // Replaces the whole list with one cell, shifted by KierunekGrid: with (0, -1) an object in
    // cell (4, 7) hangs on (4, 6). Without a grid the old list stays.
    if (Ref<Grid> grid = Ground()) PozCeliNaGridzie = {grid->WorldToCell(PozWSwiecie) + KierunekGrid};
}

void UsuwajNaDestrukcjieCeli::UsunCeli(Cell cell) {
    if (std::ranges::count(PozCeliNaGridzie, cell) > 0) Usun();
}

// The identity is struck off and listeners are told while the object is still active; destroying
// comes last.
void UsuwajNaDestrukcjieCeli::Usun() {
    if (BombCascade::IsBomb(*object)) BombCascade::Inherit(*object, BombCascade::From(*object));
    BeforDestroy.Raise();
    if (Ref<ObiektZapisywalny> identity = object->Get<ObiektZapisywalny>()) identity->UsunMnieZBazyDanych();
    object->SetActive(false);   // gone in this very frame
    Destroy(Ref<Object>(object));
}

// --- Finds its ground

void PrzesuwamDoZiemiNaStart::Przesun() {
    constexpr float Reach = 2, Rooted = 0.15f;   // world units
    Ref<UsuwajNaDestrukcjieCeli> holds = object->Get<UsuwajNaDestrukcjieCeli>();
    // Looks at most 2 units down, and only for the Platforms layer.
    RayHit floor = Physics::Ray(object->Position().XY(), {0, -1}, Reach, ContactFilter(LayerMask::Of({OnLayer::Platforms})));
    if (!floor) {
        Log::Message("Nie ma ziemi pod Roslina", object);
        // With no floor in reach the object is removed the same way as if its cell had been
        // destroyed.
        return holds->Usun();
    }
    // Sinks it a little into the floor: a hit at y = 3 puts it at 2.85. That also brings its
    // position into the ground's cell, which the next two lines look up, so the move has to come
    // first.
    object->SetPosition(floor.point - Vector2(0, Rooted));
    holds->SetPozCellPozWorldToWorldGrid(object->Position());
    GroundLook::GiveRoom(Ground()->WorldToCell(object->Position()));
}

void PrzyczepiaczDoCells::Dopasuj() {
    // PozOnGrid is up to date only after a successful probe with a grid, hence the order of the
    // questions.
    if (CzyMogeGoPosadzic() && Ground()) GroundLook::GiveRoom(PozOnGrid);
}

void PrzyczepiaczDoCells::OnEnable() {
    // Turns it to its ground at once; the answer isn't needed here. Dopasuj probes again 0.1 s
    // later and only then makes room.
    CzyMogeGoPosadzic();
    CallLater("Dopasuj", 0.1f);
}

// Tries down, right, left and up, and settles for the first side with ground within 1.8 units.
// Besides answering, it turns RotObjekt and records direction and cell, even when the room turns
// out to be taken. If that side doesn't fit, the others aren't tried.
bool PrzyczepiaczDoCells::CzyMogeGoPosadzic() {
    constexpr float Reach = 1.8f;   // world units
    for (Vector2 way : {Vector2(0, -1), Vector2(1, 0), Vector2(-1, 0), Vector2(0, 1)}) {
        if (!Physics::Ray(object->Position().XY(), way, Reach, ContactFilter(MaskaPlanety))) continue;
        Kierunek = way;
        // Down gives 0, up 180, right 90 and left -90 degrees, so RotObjekt has to be drawn
        // standing on a floor.
        if (RotObjekt) RotObjekt->SetAngle(way.x == 0 ? (way.y < 0 ? 0.0f : 180.0f) : way.x * 90);
        const Bounds room = Boundry ? Boundry->WorldBounds() : Bounds();
        // Without a Boundry nothing can be in its way.
        const bool fits = !Boundry || !Physics::OverlapBox(room.center.XY(), room.Size().XY(), 0, ContactFilter(MaskNaCoMaSieNieNakladac));
        Ref<Grid> grid = Ground();
        if (!grid) return fits;
        // One cell's width towards the hit: with cells of 3, ground on the right is looked up 3
        // units to the right.
        PozOnGrid = grid->WorldToCell(object->Position() + Vector3(way * grid->cellSize.x));
        // From now on the object goes when this very cell is destroyed, whatever was recorded
        // before.
        if (Ref<UsuwajNaDestrukcjieCeli> holds = object->Get<UsuwajNaDestrukcjieCeli>()) holds->SetPozCeliNaGridzie({PozOnGrid});
        return fits;
    }
    return false;
}

bool PrzyczepiaczDoCells::CanIPlaceThis() {
    constexpr Vector2 Root(0.2f, 0.2f);   // world units
    // The small box keeps it from being placed with its root inside the rock, where a ray alone
    // could still report ground.
    return CzyMogeGoPosadzic() && !Physics::OverlapBox(object->Position().XY(), Root, 0, ContactFilter(MaskaPlanety));
}

// --- Looks like no other

void SkalaRoslin::OnEnable() {
    if (Wycztuj) LoadData();
}

void SkalaRoslin::LoadData() {
    Ref<Dane_Miejsca_Manager> store = Dane_Miejsca_Manager::instance;
    auto chosen = [&](const char* key, Vector2 range) {
        // Size and angle share the object's name, so the endings "S" and "R" keep their entries
        // apart.
        std::string name = (obiektZapisywalny ? obiektZapisywalny->Name() : object->name) + key;
        float value = store ? store->LoadFloat(name) : 0;
        // Zero stands for nothing saved, so a value is drawn then and stored for the next time.
        // Without a store each load draws anew.
        if (value != 0) return value;
        value = Random::Range(range.x, range.y);
        if (store) store->SaveFloat(name, value);
        return value;
    };
    Object& scaled = ObiektDoSkaloania ? *ObiektDoSkaloania : *object;
    MojaSkala = chosen("S", MinMaxSkala);
    scaled.SetLocalScale(MojaSkala);
    // The angle is neither drawn nor stored unless it is wanted; the size is in either case.
    if (!RotujRandomowo) return;
    RotZ = chosen("R", RotZMinMax);
    scaled.SetAngle(RotZ);
}

void PictureBySpot::Start() {
    // On the player's own planet the picture stays as it was set. The empty list has to be ruled
    // out as well, since the remainder below would divide by zero.
    if (pictures.empty() || (Place_Manager::instance && Place_Manager::instance->CzyJestemSwojaPlaneta)) return;
    const Vector3 place = object->Position();
    const uint32_t number = SkyHash::OfCell(RoundToInt(place.x), RoundToInt(place.y), 0);
    // The same rounded spot gives the same number and so the same picture, with nothing saved: 17
    // with five pictures takes index 2.
    object->Get<SpriteRenderer>()->sprite = pictures[number % pictures.size()];
}
