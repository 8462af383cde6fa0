/*
 * Shows the mining planet on the map and lets a finger choose a place there. Icon and description
 * both follow the saved record: none means unvisited, and its Destroyed mark turns the icon grey
 * and replaces the numbers by a message. The choice by finger measures on the screen and hands the
 * nearest place to the map.
 */
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/Themes.h"
#include "game/items/store/MyResources.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/Panels.h"
#include "game/map/UI_Space.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/save/records/PlanetaData.h"

void MiningPlanet::RefreshIcon(Dane_O_Miejscu& place) {
    constexpr Color Dead{0.5f, 0.5f, 0.5f}, Rich{0.55f, 1, 0.8f};
    const Shared<PlanetaData> known = DataCr::instance->LoadPlanetData(place.NamePlanety);
    // Set before the icon is looked for, so the place knows that it was visited even while no icon
    // is there.
    place.Zbadana = static_cast<bool>(known);
    const Ref<Iko_NaMapie>& icon = place.ZespIkonkaNaMapie;
    if (!icon) return;
    if (icon->ZdobytySprite) icon->ZdobytySprite->object->SetActive(place.Zbadana);
    // Just an unlocked place gets its colour here; the icon of a locked one keeps what it has.
    if (icon->Sprite && place.Odblokowany) icon->Sprite->color = known && known->Destroyed ? Dead : Rich;
}

void MiningPlanet::ShowDescription(const UI_Space& ui, Dane_O_Miejscu& place) {
    // The icon is brought up to date first, so that it agrees with the text about to be shown.
    RefreshIcon(place);
    const Shared<PlanetaData> known = DataCr::instance->LoadPlanetData(place.NamePlanety);
    const bool destroyed = known && known->Destroyed;
    std::string text = Text("Bez wrogów i limitu czasu.", "No enemies or time limit.") + "\n";
    // Destroyed is asked first, since such a planet has a record as well and would otherwise be
    // described as merely visited.
    if (destroyed) text += DestroyedMessage();
    else if (known) text += Text("Planeta odwiedzona. Pozostało do wykopania:", "Previously visited. Mineable terrain remaining:") + " " + std::to_string(known->RemainingMineableCells);
    else text += Text("Planeta nieodwiedzona. Złoża: ruda, uran i woda.", "Unvisited planet. Deposits: ore, uranium and water.");
    // The library gives the names for the resource pictures. Without it the description goes
    // without the list of deposits.
    const Ref<Bibl_AllZasoby> library = MojeZasoby::instance ? MojeZasoby::instance->myResources->biblAllZasoby : nullptr;
    if (known && !destroyed && library && known->ResourceMineraly) {
        for (const IleResourcow& one : known->ResourceMineraly) {
            // Used up deposits with an amount of 0 are not listed.
            if (one.Ilosc >= 1) text += "\n<sprite name=" + library->GetItemName(one.Typ) + "> " + std::to_string(one.Ilosc);
        }
    }
    Panels::Show(ui.OknoBoczne);
    ui.OknoBoczne->SetMapText(Text("Planeta niezamieszkana", "Uninhabited planet"), text);
    Panels::Show(ui.BtnGotOPlanet);
}

bool MiningPlanet::TrySelectAtScreenPosition(Gen_Mapy_Swiata& map, const Camera& camera, Vector2 position) {
    const Gen_Mapy_Swiata::ObszarComp* area = map.Area(map.WybranyObszar);
    if (!area) return false;
    Ref<Object> best;
    // Starting from the touch radius makes it the limit: a place farther off can't win, one
    // exactly at the radius still can.
    float nearest = MapRouteChoiceController::TouchRadius();
    for (const Shared<Dane_O_Miejscu>& place : area->AllPlaces()) {
        if (!place->Odblokowany || !place->ZespIkonkaNaMapie) continue;
        const Vector3 at = camera.WorldToScreen(place->ZespIkonkaNaMapie->object->Position());
        const float distance = Distance(at.XY(), position);
        // A place with z of 0 or less isn't in front of the camera, though its screen position
        // might look near. Of two equally near places the first stays chosen, so with 30 and 30
        // the order of the list decides.
        if (at.z <= 0 || distance > nearest || (best && distance == nearest)) continue;
        nearest = distance;
        best = place->ZespIkonkaNaMapie->object;
    }
    // The map is told once, after all places were compared, and not for each nearer one along the
    // way.
    if (best) map.SelectDestinationFromInput(best);
    return static_cast<bool>(best);
}
