#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/map/route/MapRoute.h"
#include "game/places/SetMiejsca.h"

class Bibl_SetPlanet;
class CustomText;
class Iko_NaMapie;
class Label;
class MapRouteBranchLayout;
class MapRouteChoiceController;
class MapRouteChoiceSession;
class MapRouteRenderer;
class Parallaxa;
class ParticleSystem;
class Sprite;
class TextSize;
class UI_Space;
struct Dane_O_Miejscu;

// The map: areas side by side, each with the icons of its places and the way between them. An area is made when it is
// first looked at.
//   Gen_Mapy_Swiata.cpp            where areas lie, how they are made, moving from one to another
//   Gen_Mapy_SwiataIcons.cpp       the icons of an area, and how they can be strewn
//   Gen_Mapy_SwiataSelection.cpp   which place is chosen, what has been taken, the lock that bursts
class Gen_Mapy_Swiata : public Component {
public:
    static constexpr int Order = -250;        // after the icons

    struct MapIconLayoutItem {                // an icon as it was made
        Ref<Object> Icon;
        Ref<Parallaxa> Plan;                  // the layer on which it hangs
        Vector3 BaseScale;
        float BaseRadius = 0;
        int Seed = 0;
    };

    struct ObszarComp {
        int ID = 0;
        Vector3 CenterPoz;
        ::AreaSetup AreaSetup;                // with the side place at the end
        std::vector<Shared<Dane_O_Miejscu>> ListaObiektow;   // by stage, then the side place
        Shared<Dane_O_Miejscu> MiningPlanet;  // on no route; may be none
        std::vector<MapIconLayoutItem> Icons; // of the places, the mining planet's last
        Ref<MapRouteBranchLayout> Layout;     // keeps them in their places
        Ref<Object> IkonkaKlodki;             // the lock; none once the area is open
        MapRouteGraph RouteGraph;
        int StageCount = 0;
        std::optional<MapRouteBranchPlan> Branch;

        std::vector<Shared<Dane_O_Miejscu>> AllPlaces() const;      // the mining planet last
        Shared<Dane_O_Miejscu> PlaceOf(const Ref<Object>& icon) const;   // absent: it isn't one of its icons
    };

    // --- Authored with the map
    Ref<::Bibl_SetPlanet> Bibl_SetPlanet;
    std::vector<Ref<Parallaxa>> Plany;        // the layers on which icons hang, three at least; the third carries the locks
    float Offset = 50;                        // world units from one area to the next
    Vector2 mapPlacementHalfSize{12, 5};
    Vector2 uprightPlacementHalfSize;         // of a route's places on an upright screen, which has room above each other; 0: the same
    float minimumNodeDistance = 3;
    int mapPlacementAttempts = 256;           // for each icon that is strewn
    float mapReservedCenterRadius = 3.5f;     // strewn icons leave the area's middle free
    Vector2 expectedMapCameraTravel{4, 2};
    float verticalJitter = 3, horizontalJitter = 0.6f, branchVerticalSeparation = 3.5f, mapSafePadding = 0.8f;
    Rect miningPlanetHeaderExclusion{0.32f, 0.76f, 0.36f, 0.24f};   // of the view
    float miningPlanetHeaderPadding = 0.03f, miningPlanetHeaderTweenDuration = 0.35f;
    float planetIconScaleMultiplier = 1, shipIconScaleMultiplier = 1;
    float routeBranchChance = 0.4f;           // of an area with a fork
    bool forceRouteBranch = false;            // every area has one, in debug mode
    Ref<Object> Zaznaczenie;                  // the frame around the chosen place
    Ref<Object> lander;                       // the captain's, beside the place where he is
    float uprightLanderSize = 0.36f;          // its scale on an upright screen, where places are small
    Ref<Label> TextKtoryArea;
    Ref<TextSize> TextKtorySektor;
    Ref<Object> IkoKlodka, IkoToken, Iko_KomoraHiber;   // templates: a lock; marks for a token and a frozen crew member
    Ref<Sprite> mineSign;                     // on the mining planet, which has no number
    Ref<ParticleSystem> SparkleExploPart;     // when a place is taken

    // --- Where areas lie. The origin is the area drawn at x = 0: fixed before the first one is made.
    void InitializeCoordinateOrigin(int area);
    Vector3 CentralnaPozycjaObszaru(int n) const { return {AreaX(n), 2, 0}; }
    Vector3 PozycjaMenu(int n) const { return {AreaX(n), 20, 0}; }
    int AreaAtWorldPosition(Vector3 world) const;
    void UstawKamereNaObszarze(int n);
    void UstawKamereNaMenu(int n);

    // --- Areas
    int WybranyObszar = 1;                    // the one that is shown
    const ObszarComp* Area(int n) const;      // none until it was made
    const ObszarComp* AreaOf(const Shared<Dane_O_Miejscu>& place) const;
    void GnerujArea(int n);
    void MoveToArea(int n);
    void ArrangeAnew();                       // for a screen that was turned
    void ShowAreas(bool shown);               // off: the sky is empty, for the main page
    void BtnRight();
    void BtnLeft();
    void InitializeRouteChoice(const Ref<UI_Space>& ui);
    void RefreshRouteVisuals(const ObszarComp& area, const MapRouteChoiceSession* session);
    bool ArrangeMapIcons(const ObszarComp& area, const std::vector<MapIconLayoutItem>& items);   // by chance, apart from each other; false: no room
    void ScatterIcons();                      // for developers: the shown area is laid out like that
    static void CenterAndSpaceObjects(const std::vector<Ref<Object>>& objects, float space);   // in a row, around x = 0

    // --- The chosen place
    Shared<Dane_O_Miejscu> DaneZaznaczanego;  // absent: none is
    Ref<MapRouteChoiceController> RouteChoice;
    void SelectDestinationFromInput(const Ref<Object>& icon);   // a tap; on any place of the route it means the next one
    void ZaznaczObiekt(const Ref<Object>& icon);
    void Odznacz();
    void OdswiezZaznaczenie();
    void EnlargeSelectedLocation(const Ref<Object>& location);  // none: the enlarged one shrinks
    void ShowSelectionFrame(const Ref<Object>& location);
    void HideSelectionFrame();
    void RefreshSelectableIcons();

    // --- Stages
    Shared<Dane_O_Miejscu> GetStagePlace(int areaId, int stage) const;      // as the player chose at a fork; absent without one
    std::vector<Shared<Dane_O_Miejscu>> GetActivePlaces(int areaId) const;   // of all stages
    bool CzyTakieStageJest(int level, int stage) const;
    void ZaznaczNaKtorymStaguPlanecieJestem(int level, int stage);
    void ZaznaczKolejneMiejsceNaTymArea();    // the next that isn't taken
    void ZaznaczJakoZdobyta(const Shared<Dane_O_Miejscu>& place, bool withAnimation, std::function<void()> onComplete);
    void SetZaznaczonaJakoZdobyta();          // for developers: the chosen place was just taken
    void UpdateWyswietlacz(int area);
    void EfektOdlokowaniaDanegoArea(std::function<void()> onComplete);      // the shown area's lock shakes and bursts

    void OnCreate();
    void Update();
    void LateUpdate();

private:
    bool upright = false;                     // what its areas were laid out for
    float landerSize = 0;                     // its scale on a flat screen
    float AreaX(int n) const { return Offset * static_cast<float>(n - coordinateOriginArea); }
    std::optional<MapRouteBranchPlan> DecideBranch(int area, int stageCount) const;
    void MakePlace(ObszarComp& area, size_t index);
    void AddMiningPlanet(ObszarComp& area);
    void ArrangeRouteIcons(ObszarComp& area);
    void BuildAndRenderRoute(ObszarComp& area);
    void AddLock(ObszarComp& area);

    Ref<Object> SpamujAsteroide(ObszarComp& area, const Dane_O_Miejscu& place);
    Ref<Object> SpamujIkonkeStatku(ObszarComp& area, int seed);
    void HangUp(const Ref<Object>& icon, ObszarComp& area, const Ref<Parallaxa>& layer, float scale, int seed);
    void AddMarks(const Ref<Object>& icon, const std::vector<Ref<Object>>& templates);

    void Zaznacz(const Shared<Dane_O_Miejscu>& place);
    void ShowChosenPlace();
    void KeepFrameSize();
    void ParkTheLander();
    Routine BurstLock(std::function<void()> onComplete);

    std::map<int, ObszarComp> AreaCompDict;
    int coordinateOriginArea = 1;
    Ref<MapRouteRenderer> mapRouteRenderer;
    Ref<Iko_NaMapie> enlarged;
};
