/*
 * Makes the icons that stand for an area's places and can strew them by chance. MakePlace and
 * AddMiningPlanet fill in a place's data, have an icon copied and hung on a parallax layer, and
 * tie the two together. HangUp records each icon in the area's Icons, and ArrangeMapIcons works
 * from records of that kind, with the size and radius the icon had at first. Layer, size and
 * strewn position come from generators seeded by the place, so the order of the random draws is
 * part of the result.
 */
#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/route/MapRouteBranchLayout.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/save/records/PlanetaData.h"
#include "game/scenery/Parallaxa.h"

// Must be called with index 0, 1, 2 and so on, because GetStagePlace later takes the stage number
// as an index into ListaObiektow. An index from StageCount on means the side place: with four
// stages, index 4 is the side place and takes its order from Branch, which has to be set by then.
void Gen_Mapy_Swiata::MakePlace(ObszarComp& area, size_t index) {
    const Shared<SetMiejsca>& setup = area.AreaSetup.SetyMiejsc[index];
    const bool side = static_cast<int>(index) >= area.StageCount;
    const PlayerData& data = *DataCr::instance->InstDataKlas;
    auto place = Shared<Dane_O_Miejscu>::New();
    place->setMiejsca = setup;
    place->Seed = setup->SeedMiejsca;
    place->Rodzaj = setup->rodzajMiejsca;
    place->RouteOrder = side ? area.Branch->Order : static_cast<int>(index);
    place->RouteNodeId = MapRouteNames::Place(area.ID, place->RouteOrder, side);
    const bool planet = place->Rodzaj == RodzajMiejsca::Rodzaj::Asteroida;
    // This name is the key under which the save keeps both the planet's data and whether the place
    // was taken. With another prefix or seed, the entries already saved would no longer be found.
    place->NamePlanety = (planet ? "Asteroida" : "StatekPiratow") + std::to_string(place->Seed);

    Ref<Object> icon = planet ? SpamujAsteroide(area, *place) : SpamujIkonkeStatku(area, place->Seed);
    icon->name = place->NamePlanety;
    place->ZespIkonkaNaMapie = icon->Get<Iko_NaMapie>();
    Iko_NaMapie& look = *place->ZespIkonkaNaMapie;
    look.DaneOMiejscu = place;
    // Both calls write through DaneOMiejscu, so the icon has to know its place before this.
    if (area.ID == data.Level) look.SetAsUnlocked();
    else look.SetAsLocked();

    if (Shared<PlanetaData> known = DataCr::instance->LoadPlanetData(place->NamePlanety)) {
        place->Zbadana = true;
        place->ListaResourcow = known->ResourceMineraly;
        place->DoZespamowania = known->ZasobyDoZespamowania;
        place->IleWrogowZMiesem = known->IleWrogowZMieskiem;
    }
    area.ListaObiektow.push_back(place);
    // The saved entry has three states: absent is not taken, false is taken but the map has still
    // to show it, true is taken and shown. Only the last is marked here, without animation, and
    // after the lock state was set, since the colour for taken places must replace the one chosen
    // there.
    const bool* shown = data.MiejsceZdobyte->Find(place->NamePlanety);
    place->PokazEfektZdobycia = shown && !*shown;
    if (shown && *shown) ZaznaczJakoZdobyta(place, false, nullptr);
}

// The mining planet is kept out of ListaObiektow, so it never counts as a stage. To have its icon
// last in Icons, this must run after the route's places were made.
void Gen_Mapy_Swiata::AddMiningPlanet(ObszarComp& area) {
    PlayerData& data = *DataCr::instance->InstDataKlas;
    Shared<Dane_O_Miejscu> place = MiningPlanet::CreatePlace(*Bibl_SetPlanet, area.ID, data);
    if (!place) return;
    Ref<Object> icon = SpamujAsteroide(area, *place);
    icon->name = place->NamePlanety;
    place->ZespIkonkaNaMapie = icon->Get<Iko_NaMapie>();
    place->ZespIkonkaNaMapie->DaneOMiejscu = place;
    if (area.ID == data.Level) place->ZespIkonkaNaMapie->SetAsUnlocked();
    else place->ZespIkonkaNaMapie->SetAsLocked();
    MiningPlanet::RefreshIcon(*place);
    area.MiningPlanet = place;
}

// Its size is that of the planet.
Ref<Object> Gen_Mapy_Swiata::SpamujAsteroide(ObszarComp& area, const Dane_O_Miejscu& place) {
    // A planet of size 50 gets the plain multiplier as its scale; one of 75 is drawn at 1.5 times
    // that.
    constexpr float UsualRadius = 50;
    const SetMiejsca& setup = *place.setMiejsca;
    const int seed = place.Seed;
    SeededRandom random(seed);
    const Ref<SO_SetPlanety>& preset = setup.WybranySetPlanety;
    if (!preset) Log::Error("Brak Setu Planety " + std::to_string(area.ID) + "  seed " + std::to_string(seed));
    // The same seed picks the same layer as long as this stays the first draw and the number of
    // layers stays the same. Plany must not be empty, or at() throws.
    const Ref<Parallaxa>& layer = Plany.at(static_cast<size_t>(random.Range(0, static_cast<int>(Plany.size()))));
    // The look comes from a seed that the save supplies, while layer and size follow the place's
    // own seed.
    Ref<Object> icon = Copy(preset->IconOnMap(DataCr::instance->InstDataKlas->GetPlanetAppearanceSeed(seed, place.NamePlanety)));
    HangUp(icon, area, layer, planetIconScaleMultiplier * static_cast<float>(preset->GetSizePlanety(seed)) / UsualRadius, seed);

    auto holds = [&setup](Zasoby::ItemType type) { return std::ranges::any_of(setup.ZasobyDoZespamowania, [type](const IleResourcow& one) { return one.Typ == type; }); };
    std::vector<Ref<Object>> marks;
    if (holds(Zasoby::BuildingTokens)) marks.push_back(IkoToken);
    if (holds(Zasoby::KomoraHiber)) marks.push_back(Iko_KomoraHiber);
    AddMarks(icon, marks);
    return icon;
}

Ref<Object> Gen_Mapy_Swiata::SpamujIkonkeStatku(ObszarComp& area, int seed) {
    SeededRandom random(seed);
    // The layer is drawn before the size; swapping the two would change both for a given seed. A
    // sample of 0 gives a scale of 0.5, one of 0.5 gives 1.25.
    const Ref<Parallaxa>& layer = Plany.at(static_cast<size_t>(random.Range(0, static_cast<int>(Plany.size()))));
    Ref<Object> icon = Copy(Bibl_SetPlanet->IkoStatkuKosmicznego);
    HangUp(icon, area, layer, shipIconScaleMultiplier * (static_cast<float>(random.Sample()) * 1.5f + 0.5f), seed);
    return icon;
}

// Every icon starts at the area's centre and stays there until a layout moves it. The radius
// recorded is the collider's times the scale, so 2 at scale 1.5 counts as 3; without a collider
// the scale itself serves as the radius.
void Gen_Mapy_Swiata::HangUp(const Ref<Object>& icon, ObszarComp& area, const Ref<Parallaxa>& layer, float scale, int seed) {
    icon->SetParent(layer->object, false);
    icon->SetLocalPosition(layer->GetAdjustedPosition(area.CenterPoz));
    icon->SetLocalScale(scale);
    const Ref<CircleCollider> touched = icon->Get<CircleCollider>();
    if (touched) touched->SetTrigger(true);
    area.Icons.push_back({icon, layer, icon->LocalScale(), touched ? touched->Radius() * scale : scale, seed});
}

// Marks are children of the icon, so their distances shrink and grow with it. The height is set
// here and the row's x afterwards. marksEnd is touched only if there is a mark, and HeightAbove
// reads it to clear them.
void Gen_Mapy_Swiata::AddMarks(const Ref<Object>& icon, const std::vector<Ref<Object>>& templates) {
    constexpr float Between = 4.5f;   // world units, before the icon's scale
    std::vector<Ref<Object>> marks;
    for (const Ref<Object>& one : templates) {
        marks.push_back(Copy(one, icon));
        marks.back()->name = "IkoToken";
        marks.back()->SetLocalPosition({0, 1, 0});
    }
    if (marks.empty()) return;
    constexpr float End = 4.3f;
    icon->Get<Iko_NaMapie>()->marksEnd = End;
    CenterAndSpaceObjects(marks, Between);
}

// Three objects 4.5 apart land at -4.5, 0 and 4.5, two at -2.25 and 2.25. A null entry keeps its
// gap in the row, and y and z stay as they were.
void Gen_Mapy_Swiata::CenterAndSpaceObjects(const std::vector<Ref<Object>>& objects, float space) {
    if (objects.empty()) return Log::Warning("The object list is null or empty.");
    const float first = -static_cast<float>(objects.size() - 1) * space * 0.5f;
    for (size_t i = 0; i < objects.size(); ++i) {
        if (!objects[i]) {
            Log::Warning("Object at index " + std::to_string(i) + " is null. Skipping.");
            continue;
        }
        Vector3 place = objects[i]->LocalPosition();
        place.x = first + static_cast<float>(i) * space;
        objects[i]->SetLocalPosition(place);
    }
}

// --- Strewn by chance

static Vector2 Pace(const Parallaxa& layer) { return {layer.ParallaxEffect, layer.ParlaaxEffectY}; }

// So far two layers shift against each other while the camera leans to its farthest.
static float Drift(const Parallaxa& a, const Parallaxa& b, Vector2 travel) { return ((Pace(a) - Pace(b)) * travel).Length(); }

// Tries to place all icons at full size, then at nine tenths, and so on down to three tenths.
// Positions are only collected at first, so on failure no icon has been moved or scaled. An empty
// list succeeds at once.
bool Gen_Mapy_Swiata::ArrangeMapIcons(const ObszarComp& area, const std::vector<MapIconLayoutItem>& items) {
    struct MapIconPlacement {
        Vector2 Position;   // from the middle of the view
        float Radius = 0;
        Ref<Parallaxa> Plan;
    };
    // Positions count from CentralnaPozycjaObszaru, which lies at y = 2, so this is world height
    // 0.
    const Vector2 middle{0, -2};   // of the area
    std::vector<const MapIconLayoutItem*> order;
    for (const MapIconLayoutItem& item : items) order.push_back(&item);
    std::ranges::stable_sort(order, std::greater(), &MapIconLayoutItem::BaseRadius);   // the largest first

    auto findRoom = [&](const MapIconLayoutItem& item, float size, const std::vector<MapIconPlacement>& placed, Vector2& found) {
        const float radius = item.BaseRadius * size;
        const Vector2 pace = Pace(*item.Plan), lean = expectedMapCameraTravel * Vector2(std::fabs(1 - pace.x), std::fabs(1 - pace.y));
        // The room shrinks by the radius and by how far the layer shifts as the camera leans. With
        // a half size of 12 by 5, radius 1, pace 0.5 and travel 4 by 2, it is 9 by 3. If nothing
        // is left, the icon is too large for this size step.
        const Vector2 half = mapPlacementHalfSize - Vector2(radius, radius) - lean;
        if (half.x <= 0 || half.y <= 0) return false;
        // Unsigned arithmetic lets the product wrap without undefined behaviour. The generator
        // starts again for each size step, so an icon's candidates don't depend on how many tries
        // the others needed.
        SeededRandom random(static_cast<int32_t>(static_cast<uint32_t>(item.Seed) + static_cast<uint32_t>(area.ID) * 486187739u));
        for (int attempt = 0; attempt < mapPlacementAttempts; ++attempt) {
            // Two separate draws keep x before y; as arguments of one constructor call in
            // parentheses, their order would be open.
            const float x = random.Range(-half.x, half.x), y = random.Range(-half.y, half.y);
            found = {x, y};
            // The middle is measured against the third layer, as the lock there drifts against the
            // icon.
            if (Distance(found, middle) < Drift(*item.Plan, *Plany.at(2), expectedMapCameraTravel) + radius + mapReservedCenterRadius) continue;
            const bool free = std::ranges::none_of(placed, [&](const MapIconPlacement& other) {
                // Two icons of radius 1 on the same layer don't drift apart, so with a minimum
                // distance of 3 their centres need at least 5.
                return Distance(found, other.Position) < Drift(*item.Plan, *other.Plan, expectedMapCameraTravel) + radius + other.Radius + minimumNodeDistance;
            });
            if (free) return true;
        }
        return false;
    };

    constexpr int Largest = 10, Smallest = 3;   // tenths of their size
    // Counting whole tenths gives exactly eight steps, free of rounding in the loop condition.
    for (int tenths = Largest; tenths >= Smallest; --tenths) {
        const float size = static_cast<float>(tenths) / 10;
        std::vector<MapIconPlacement> placed;
        for (const MapIconLayoutItem* item : order) {
            Vector2 at;
            // One icon without room spoils this size; the short list is noticed below and the next
            // smaller size is tried.
            if (!findRoom(*item, size, placed, at)) break;
            placed.push_back({at, item->BaseRadius * size, item->Plan});
        }
        if (placed.size() < order.size()) continue;
        for (size_t i = 0; i < order.size(); ++i) {
            const MapIconLayoutItem& item = *order[i];
            // The scale is taken from BaseScale, so arranging again doesn't shrink icons further.
            // It goes through the icon, which needs it as the base for breathing and growth.
            item.Icon->Get<Iko_NaMapie>()->SetMapDisplayScale(item.BaseScale * size);
            item.Icon->SetLocalPosition(item.Plan->GetAdjustedPosition(CentralnaPozycjaObszaru(area.ID) + Vector3(placed[i].Position)));
        }
        return true;
    }
    Log::Error("Nie udalo sie bezpiecznie rozmiescic ikon obszaru " + std::to_string(area.ID) + ".");
    return false;
}

void Gen_Mapy_Swiata::ScatterIcons() {
    const ObszarComp* area = Area(WybranyObszar);
    // The layout is given up only after the icons found new places; if there was no room, it goes
    // on holding them.
    if (!area || !ArrangeMapIcons(*area, area->Icons) || !area->Layout) return;
    area->Layout->SetEnabled(false);   // it would put them back, in this frame too
    Destroy(area->Layout);
}
