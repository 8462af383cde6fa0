#pragma once

#include <functional>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Camera;
class GameStageManager;
class LineRenderer;
class ParticleSystem;
class Progress_Ikon;
class RectTransform;
class Sprite;

// Between two stages: the level as a small solar system. Home circles far out, the last stage next to the sun, and a
// spark flies from the stage that was won to the next.
class ProgressUIManager : public Component {
public:
    static inline Ref<ProgressUIManager> instance;

    Ref<::GameStageManager> GameStageManager;
    Ref<ParticleSystem> PartiklePlayer;
    Ref<Object> IkonProgresPrefab;
    std::vector<Ref<Progress_Ikon>> ZespamowaneIkonki;   // home, then stage 1 and so on
    Ref<Object> Slonce;                                  // the icons are its children
    Ref<::LineRenderer> LineRenderer;                    // through the stages
    Ref<::LineRenderer> orbit;                           // copies of it show the orbits
    std::vector<Ref<Sprite>> kinds;                      // pictures of the kinds of stages
    Ref<Camera> view;                                    // sees all of them, however many
    int StageNaKtorymJestm = 0;
    std::function<void()> OnCompleteAnimation;
    std::vector<Vector3> Pozycje;                        // the line's points

    void UpdateProgressUI(int Level, int Stage);         // 0: at home
    void AnimPrzejsciaDoNowegoStagu(int level, int StaryStage, int NowyStage, std::function<void()> OnComplete);
    void UnloadMap();

    void OnCreate();
    void Update();

private:
    void RemoveIcons();
    void DrawOrbits(int count);
    void FitView();
    void ZaznaczGdzieJestem(int Stage);
    Ref<Progress_Ikon> MakeIcon(int orbit, int count);
    void Turn(Object& icon, float degrees) const;        // around the sun
    std::vector<Ref<Object>> orbits;
};

// A bar that fills from the left.
class UI_prelRect : public Component {
public:
    Ref<RectTransform> MatkaRec, PrelRect;   // the full bar, the filled part inside it
    float Offeset = 5;                       // free at the right end of a full bar
    Ref<RectTransform> Koniec;               // where the filled part ends

    void SetPrelProc(float SetProc);         // 0 to 1
    Vector3 GetKoniecPoz() const;
};
