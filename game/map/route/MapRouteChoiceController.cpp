/*
 * Runs the choice at a fork of the route. Open builds a session on the area's graph, Restore feeds
 * it the places already passed, and ApplyState carries its state to the layouts, colliders,
 * colours, panels and pointing hand. A tap goes through TryPreviewAtScreenPosition to TryPreview,
 * and ConfirmPreviewForLaunch then writes the chosen stage and saves it. Initialize has to come
 * before Open, because ui and map are used without a check.
 */
#include "game/map/route/MapRouteChoiceController.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/window/Screen.h"
#include "game/flow/GameMenager.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/Themes.h"
#include "game/map/Celownik_Input.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/Panels.h"
#include "game/map/UI_Space.h"
#include "game/map/route/MapNodePreview.h"
#include "game/map/route/MapRouteBranchLayout.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"

DESCRIBE(MapRouteChoiceController)

void MapRouteChoiceController::Initialize(const Ref<UI_Space>& uiT, const Ref<Gen_Mapy_Swiata>& mapT) {
    ui = uiT;
    map = mapT;
}

// --- An area is opened

void MapRouteChoiceController::Open(int area) {
    // Close sets areaId to 0, so it has to run before the new number is stored, which UsesBranch
    // reads.
    Close();
    areaId = area;
    if (!UsesBranch()) return;
    Dictionary<std::string, Text>& choices = DataCr::instance->InstDataKlas->MapRouteChoices;
    if (!choices) choices = New;
    session.emplace(map->Area(area)->RouteGraph, choices);
    Restore(false);
}

void MapRouteChoiceController::Close() {
    StopChoiceHint();
    if (hud) hud->Hide();
    RestorePreviewSprite();
    for (const Ref<MapRouteBranchLayout>& layout : object->GetAll<MapRouteBranchLayout>()) layout->SetChoiceTargets({});
    // Gives each collider the switch it had before ApplyState first touched it; those destroyed
    // meanwhile are passed over.
    for (const auto& [collider, on] : originalColliders) {
        if (collider) collider->SetEnabled(on);
    }
    // An entry left behind would make try_emplace in ApplyState keep an outdated switch when an
    // area is opened again.
    originalColliders.clear();
    session.reset();
    areaId = 0;
}

void MapRouteChoiceController::ShowAnew() {
    if (!session) return;
    session->ClosePreview();
    ApplyState();
}

// True only for a forking area that is also the current Level. Elsewhere no session is made, and
// CanSelect and CanLaunch let ordinary places through.
bool MapRouteChoiceController::UsesBranch() const {
    const Gen_Mapy_Swiata::ObszarComp* area = areaId > 0 ? map->Area(areaId) : nullptr;
    return area && area->Branch && areaId == DataCr::instance->InstDataKlas->Level;
}

// With Stage 3, places of RouteOrder below 3 count as passed; with completedCurrentStage the bound
// is 4, so order 3 counts too.
void MapRouteChoiceController::Restore(bool completedCurrentStage) {
    const int nextStage = DataCr::instance->InstDataKlas->Stage + completedCurrentStage;
    Set<std::string> completed;
    for (const Shared<Dane_O_Miejscu>& place : map->Area(areaId)->ListaObiektow) {
        if (place->RouteOrder < nextStage) completed.Add(place->RouteNodeId);
    }
    session->Restore(completed);
    ApplyState();
}

// Needs a session. Places without an icon are left out, so callers may use ZespIkonkaNaMapie
// unchecked.
std::vector<Shared<Dane_O_Miejscu>> MapRouteChoiceController::Candidates() const {
    std::vector<Shared<Dane_O_Miejscu>> places;
    for (const Shared<Dane_O_Miejscu>& place : map->Area(areaId)->ListaObiektow) {
        if (place->ZespIkonkaNaMapie && session->CanSelect(place->RouteNodeId)) places.push_back(place);
    }
    return places;
}

// The map shows how far the choice has come.
void MapRouteChoiceController::ApplyState() {
    constexpr Color Rejected{0.22f, 0.22f, 0.28f, 0.35f};
    StopChoiceHint();
    RestorePreviewSprite();
    const Gen_Mapy_Swiata::ObszarComp& area = *map->Area(areaId);

    std::vector<Ref<Object>> targets;
    for (const Shared<Dane_O_Miejscu>& place : Candidates()) {
        if (IsChoosing()) targets.emplace_back(place->ZespIkonkaNaMapie->object);
    }
    for (const Ref<MapRouteBranchLayout>& layout : object->GetAll<MapRouteBranchLayout>()) layout->SetChoiceTargets(targets);

    for (const Shared<Dane_O_Miejscu>& place : area.ListaObiektow) {
        const Ref<Iko_NaMapie>& icon = place->ZespIkonkaNaMapie;
        if (!icon) continue;
        for (const Ref<Collider>& collider : icon->object->GetAllBelow<Collider>(true)) {
            // try_emplace stores the switch only at the first visit. A collider that was on and is
            // turned off here still has true on record at the next call, so it can come on again;
            // one that was off from the start stays off.
            const bool wasOn = originalColliders.try_emplace(collider, collider->Enabled()).first->second;
            collider->SetEnabled(wasOn && session->CanSelect(place->RouteNodeId));
        }
        if (!icon->Sprite) continue;
        // Rejection goes before Zdobyta: a rejected place gets the faded tint even if it was
        // taken.
        if (session->IsRejected(area.RouteGraph.FindNode(place->RouteNodeId))) icon->Sprite->color = Rejected;
        else icon->Sprite->color = place->Zdobyta ? Iko_NaMapie::Taken : Color::White;
    }
    map->RefreshRouteVisuals(area, &*session);
    map->RefreshSelectableIcons();

    if (IsChoosing()) {
        map->EnlargeSelectedLocation(nullptr);
        map->HideSelectionFrame();
        EnsureHud();
        if (hud) hud->ShowChoice();
        ui->Celownik->object->SetActive(true);
        Panels::Show(ui->BtnBackToMyPlanet);
    } else if (hud) {
        hud->Hide();
    }
    EnforceButtons();
    if (State() == MapRouteUiState::ChoosingRoute) StartChoiceHint();
}

// --- What may be touched

bool MapRouteChoiceController::CanSelect(const Shared<Dane_O_Miejscu>& place) const {
    // A mining planet is no part of the fork: it needs only Odblokowany, and is barred just while
    // a won place is being completed.
    if (!place) return false;
    if (place->IsMiningPlanet()) return place->Odblokowany && State() != MapRouteUiState::CompletingNode;
    return !UsesBranch() || !session || session->CanSelect(place->RouteNodeId);
}

bool MapRouteChoiceController::CanLaunch(const Shared<Dane_O_Miejscu>& place) const {
    if (!place) return false;
    if (place->IsMiningPlanet()) return CanSelect(place) && !MiningPlanet::IsDestroyed(place->NamePlanety);
    return !UsesBranch() || !session || session->CanLaunch(place->RouteNodeId);
}

// A selected mining planet overrides the preview. ConfirmPreviewForLaunch then returns false, and
// Stage is not changed for the fork.
bool MapRouteChoiceController::HasRoutePreview() const {
    return State() == MapRouteUiState::PreviewingNode && !(map->DaneZaznaczanego && map->DaneZaznaczanego->IsMiningPlanet() && map->DaneZaznaczanego->Zaznaczony);
}

void MapRouteChoiceController::EnforceButtons() {
    if (!UsesBranch() || !session) return;
    const bool minePicked = map->DaneZaznaczanego && map->DaneZaznaczanego->IsMiningPlanet() && map->DaneZaznaczanego->Zaznaczony;
    // Panels are forced during completion, and during a choice while no mining planet is selected.
    // With one selected during a choice, its buttons stay as they are.
    if (State() != MapRouteUiState::CompletingNode && (!IsChoosing() || minePicked)) return;
    Panels::Hide(ui->KtoryLevelObj);
    if (HasRoutePreview()) Panels::Show(ui->BtnGotOPlanet);
    else Panels::Hide(ui->BtnGotOPlanet);
    Panels::Hide(ui->BtnRight);
    Panels::Hide(ui->BtnLeft);
    Panels::Hide(ui->OknoBoczne);
}

// --- A place was won

void MapRouteChoiceController::BeginCompletion() {
    if (!UsesBranch() || !session) return;
    session->BeginCompletion();
    ApplyState();
}

bool MapRouteChoiceController::AdvanceAfterCompletion() {
    if (!UsesBranch() || !session) return false;
    const Ref<GameMenager>& flow = GameMenager::instance;
    // In this one game state the place at the current Stage counts as passed too; otherwise only
    // those before it do.
    Restore(flow && flow->CurrentGameState() == GameMenager::GameState::MapaLeveliPrzejscieDoNextStaga);
    // At a fork nothing is selected for the player; with no choice to make, the first candidate
    // is.
    if (IsChoosing()) return true;
    const std::vector<Shared<Dane_O_Miejscu>> next = Candidates();
    if (!next.empty()) map->ZaznaczObiekt(next.front()->ZespIkonkaNaMapie->object);
    return true;
}

// --- Looking at a place of the fork

float MapRouteChoiceController::TouchRadius() {
    const bool known = Engine::IsPhone() && Screen::dotsPerInch >= 120 && Screen::dotsPerInch <= 1000;
    // A phone with 320 dots an inch gives 2, so a radius of 56 * 2 * 0.5 = 56 pixels. Where the
    // density is unknown or out of range, the shorter side decides: 1080 pixels give 3, so 84. The
    // radius never falls below 28.
    const float scale = known ? Screen::dotsPerInch / 160 : static_cast<float>(std::min(Screen::width, Screen::height)) / 360;
    return touchTargetSizeDp * std::max(1.0f, scale) * 0.5f;
}

bool MapRouteChoiceController::TryPreviewAtScreenPosition(const Camera& camera, Vector2 screen) {
    if (!IsChoosing()) return false;
    const float radius = TouchRadius();
    Shared<Dane_O_Miejscu> best;
    float nearest = Infinity;
    for (const Shared<Dane_O_Miejscu>& place : Candidates()) {
        const Ref<Object> icon = place->ZespIkonkaNaMapie->object;
        const Vector3 at = camera.WorldToScreen(icon->Position());
        // An icon that isn't in front of the camera has no usable screen point.
        if (at.z <= 0) continue;
        // The tap is taken to the icon's own depth, so that Contains compares points at the same
        // distance from the camera.
        const Vector2 world = camera.ScreenToWorld({screen.x, screen.y, at.z});
        const bool hit = std::ranges::any_of(icon->GetAllBelow<Collider>(), [&](const Ref<Collider>& one) { return one->Enabled() && one->Contains(world); });
        const float distance = Distance(at.XY(), screen);
        // A touch on the collider counts even beyond the radius, which helps large icons, but the
        // nearest middle still wins. With a radius of 56, an icon touched 70 pixels from its
        // middle loses to one whose middle is 50 away.
        if ((distance > radius && !hit) || distance >= nearest) continue;
        nearest = distance;
        best = place;
    }
    return best && TryPreview(best);
}

bool MapRouteChoiceController::TryPreview(const Shared<Dane_O_Miejscu>& place) {
    if (place->IsMiningPlanet() || !UsesBranch() || !IsChoosing()) return false;
    // The session refused the preview, so nothing shown changes, yet the tap counts as used up.
    if (!session->Preview(place->RouteNodeId)) return true;
    StopChoiceHint();
    if (map->DaneZaznaczanego) {   // the mining planet was
        map->Odznacz();
        map->DaneZaznaczanego = nullptr;
    }
    // Must come before the new place is stored and enlarged, or it would undo that enlargement.
    RestorePreviewSprite();
    previewed = place;
    const Ref<Object> icon = place->ZespIkonkaNaMapie->object;
    map->EnlargeSelectedLocation(icon);
    map->ShowSelectionFrame(icon);
    EnsureHud();
    if (hud) {
        hud->object->SetActive(true);
        hud->ShowPreview(MapNodePreviewData::FromPlace(*place));
    }
    EnforceButtons();
    return true;
}

// Acts only if a place was previewed, so repeated calls leave an enlargement made for another
// selection alone.
void MapRouteChoiceController::RestorePreviewSprite() {
    if (std::exchange(previewed, nullptr)) map->EnlargeSelectedLocation(nullptr);
}

// Unlike ClosePreview, this leaves the session as it is, so a previewed place can still be
// confirmed.
void MapRouteChoiceController::HidePreviewForDestination() {
    StopChoiceHint();
    RestorePreviewSprite();
    if (hud) hud->Hide();
}

void MapRouteChoiceController::ClosePreview() {
    RestorePreviewSprite();
    // The session goes back first, because EnforceButtons and StartChoiceHint both go by its
    // state.
    if (session) session->ClosePreview();
    map->HideSelectionFrame();
    if (hud) hud->ShowChoice();
    EnforceButtons();
    StartChoiceHint();
}

bool MapRouteChoiceController::ConfirmPreviewForLaunch() {
    if (!HasRoutePreview() || !session->Confirm()) return false;
    for (const Shared<Dane_O_Miejscu>& place : map->Area(areaId)->ListaObiektow) {
        if (place->RouteNodeId != session->PreviewNodeId()) continue;
        // The choice is kept as the place's RouteOrder in Stage and saved before the map is
        // redrawn.
        DataCr::instance->InstDataKlas->Stage = place->RouteOrder;
        DataCr::instance->SaveZmienne(true);
        ApplyState();
        // Comes after ApplyState, which takes back the preview's enlargement.
        if (place->ZespIkonkaNaMapie) map->ZaznaczObiekt(place->ZespIkonkaNaMapie->object);
    }
    return true;
}

// The panel is made once, at first need. Without a template hud stays empty, which is why callers
// test it.
void MapRouteChoiceController::EnsureHud() {
    if (hud) return;
    if (!ui->RoutePreviewPrefab) return Log::Error("The map has no template of the panel that tells of a place (RoutePreviewPrefab)", this);
    hud = Copy(ui->RoutePreviewPrefab->object, ScreenCanvas()->object)->Get<MapNodePreviewHud>();
    hud->Initialize([this] { ClosePreview(); });
    hud->ShowChoice();
}

Ref<Canvas> MapRouteChoiceController::ScreenCanvas() const { return ui->BtnGotOPlanet->object->GetAbove<Canvas>(true); }

// --- A hand points at the places, one after the other

void MapRouteChoiceController::StartChoiceHint() {
    StopChoiceHint();
    if (ActiveAndEnabled() && State() == MapRouteUiState::ChoosingRoute) choiceHint = StartRoutine(PointAtCandidates());
}

Routine MapRouteChoiceController::PointAtCandidates() {
    // With two candidates the hand shows for 2.6 s and then rests for 5, so a round takes 7.6 s.
    constexpr float EachFor = 1.3f, Pause = 5;   // s of real time
    while (State() == MapRouteUiState::ChoosingRoute) {
        const Ref<Object> hand = GameMenager::instance ? GameMenager::instance->RekaTutorial : nullptr;
        if (!hand) co_return;
        const Ref<Object> holder = Object::Create("Route choice tutorial hand", ScreenCanvas()->object);
        hintRoot = holder->Add<RectTransform>();
        const Ref<Object> pointing = Copy(hand, holder);
        // Otherwise the hand would catch the taps meant for the icon beneath it.
        for (const Ref<Graphic>& graphic : pointing->GetAllBelow<Graphic>(true)) graphic->pointerTarget = false;
        // The state isn't read again within a round, so whatever ends the choice midway has to
        // call StopChoiceHint.
        for (const Shared<Dane_O_Miejscu>& place : Candidates()) {
            hintTarget = place->ZespIkonkaNaMapie;
            co_await RealSeconds(EachFor);
        }
        Destroy(holder);
        co_await RealSeconds(Pause);
    }
}

void MapRouteChoiceController::StopChoiceHint() {
    choiceHint.Stop();
    // A routine stopped midway never reaches its own Destroy, so the hand is removed here.
    if (hintRoot) {
        hintRoot->object->SetActive(false);
        Destroy(hintRoot->object);
    }
    hintRoot = nullptr;
    hintTarget = nullptr;
}

void MapRouteChoiceController::LateUpdate() {
    const Ref<Camera> camera = Camera::Main();
    if (!hintRoot || !hintTarget || !camera) return;
    // Worked out anew each frame, so the hand follows when the camera or icon moves. A middle at
    // (2, 3) with a lower edge at 2.2 gives the point (2, 2.2).
    const Bounds place = hintTarget->PictureAndNumber();   // from below
    hintRoot->object->SetPosition(Vector3(camera->WorldToScreen({place.center.x, place.Min().y, place.center.z}).XY()));
}

// Enabling the component again doesn't bring the hand back by itself; the next ApplyState or
// ClosePreview does, if a choice is open.
void MapRouteChoiceController::OnDisable() { StopChoiceHint(); }

void MapRouteChoiceController::OnDestroy() {
    // Close only hides the panel. Its callback holds this controller, so it must not outlive it.
    if (hud) Destroy(hud->object);
}
