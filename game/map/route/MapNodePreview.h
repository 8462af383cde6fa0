#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/animation/Tween.h"
#include "engine/data/Shared.h"
#include "engine/data/Text.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/goods/IleResourcow.h"

class CustomButton;
class CustomText;
class OknoZOpisem;
class RectTransform;
struct Dane_O_Miejscu;

// What is known of a place before anybody was there.
struct MapNodePreviewData {
    std::string Title;
    Text Description, Difficulty;
    List<IleResourcow> Resources;   // absent: not known
    bool ResourcesKnown = false;

    static MapNodePreviewData FromPlace(const Dane_O_Miejscu& place);
    static std::string Translate(const std::string& term, const std::string& fallback);
};

// The panel beside a fork: asks for a choice, then tells of the place that is looked at.
class MapNodePreviewHud : public Component {
public:
    Ref<CustomText> choiceTitle;
    Ref<RectTransform> panel;                 // with the details
    Ref<OknoZOpisem> descriptionWindow;       // types them out; without it they stand in the two texts below
    Ref<CustomText> placeTitle, details;
    Ref<CustomButton> confirmButton, closeButton;
    float slideDuration = 0.2f;               // s

    void Initialize(std::function<void()> close);
    void ShowChoice();
    void ShowPreview(const MapNodePreviewData& data);
    void Hide();
    void ClosePreview();

    void OnEnable();
    void OnDisable();
    void OnDestroy();

private:
    std::string Describe(const MapNodePreviewData& data) const;
    void StartPulse();
    void StopPulse();
    std::function<void()> close;
    Vector2 restingPosition;
    Vector3 titleRestingScale{1, 1, 1};
    Tween titlePulse;
};
