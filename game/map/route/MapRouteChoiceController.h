#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/map/route/MapRouteChoiceSession.h"

class Camera;
class Canvas;
class Collider;
class Gen_Mapy_Swiata;
class Iko_NaMapie;
class MapNodePreviewHud;
class RectTransform;
class UI_Space;
struct Dane_O_Miejscu;

// Lets the player choose at a fork: only the places that may come next can be touched, a hand points at them, and the one
// that is touched tells of itself. The choice counts, and is saved, when he launches.
class MapRouteChoiceController : public Component {
public:
    static constexpr int Order = -240;       // after the icons
    static constexpr float touchTargetSizeDp = 56;   // a thumb, on a screen of 160 points an inch

    void Initialize(const Ref<UI_Space>& ui, const Ref<Gen_Mapy_Swiata>& map);
    void Open(int areaId);                   // the current area's, if it forks
    void Close();
    void ShowAnew();                         // the icons lie elsewhere now

    bool CanSelect(const Shared<Dane_O_Miejscu>& place) const;
    bool CanLaunch(const Shared<Dane_O_Miejscu>& place) const;
    MapRouteUiState State() const { return session ? session->State() : MapRouteUiState::Normal; }
    bool IsChoosing() const { return session && session->IsChoosing(); }
    bool HasRoutePreview() const;            // a place of the fork is looked at, and may be launched

    void BeginCompletion();                  // a place was won: nothing can be touched until the map has gone on
    bool AdvanceAfterCompletion();           // to what comes next; false: the area has no fork

    bool TryPreviewAtScreenPosition(const Camera& camera, Vector2 screen);   // the candidate nearest to the finger
    bool TryPreview(const Shared<Dane_O_Miejscu>& place);                    // true: the tap has done its work
    void HidePreviewForDestination();
    void ClosePreview();                     // back to the question
    bool ConfirmPreviewForLaunch();          // true: the way is chosen and saved
    void EnforceButtons();                   // hides what can't be pressed during a choice

    // Half a thumb in pixels, on this screen.
    static float TouchRadius();

    void LateUpdate();
    void OnDisable();
    void OnDestroy();

private:
    bool UsesBranch() const;
    void Restore(bool completedCurrentStage);
    void ApplyState();
    std::vector<Shared<Dane_O_Miejscu>> Candidates() const;
    void EnsureHud();
    void RestorePreviewSprite();
    void StartChoiceHint();
    void StopChoiceHint();
    Routine PointAtCandidates();
    Ref<Canvas> ScreenCanvas() const;

    Ref<UI_Space> ui;
    Ref<Gen_Mapy_Swiata> map;
    int areaId = 0;                          // the opened area; 0: none
    std::optional<MapRouteChoiceSession> session;
    Ref<MapNodePreviewHud> hud;
    Shared<Dane_O_Miejscu> previewed;
    std::unordered_map<Ref<Collider>, bool> originalColliders;   // with their switches as authored
    RoutineHandle choiceHint;
    Ref<RectTransform> hintRoot;             // holds the hand
    Ref<Iko_NaMapie> hintTarget;             // the icon it points at
};
