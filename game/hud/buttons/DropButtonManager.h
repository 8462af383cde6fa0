#pragma once

#include <functional>
#include <string>

#include "engine/data/Map.h"
#include "engine/object/Component.h"

class CustomButton;
class RectTransform;

// One button for whatever can be done here and now: drop what is carried, trim a plant, fly home. Many ask for it; the
// most urgent one has it, and of equally urgent ones the last that asked.
class DropButtonManager : public Component {
public:
    struct BottomAction {
        std::string Label;   // a term, else it is shown as it is
        std::function<void()> Callback;
        int Priority = 0;   // 50 to 110; a larger one wins
        int64_t Sequence = 0;
    };
    static constexpr int Order = 10;                 // after those who leave it the gamepad's B
    static constexpr const char* ThrowAway = "Wyrzuć";   // label for whatever he holds
    static constexpr int DropsGoods = 100;           // priority from which on that means goods; a tool can always be put away
    static inline Ref<DropButtonManager> instance;
    Ref<CustomButton> dropButton;
    Ref<Object> KontenerDropButtonManager;
    Ref<RectTransform> aboard;                       // where it moves there
    Ref<Object> IkonkaB;                             // which key or button of a gamepad presses it
    Map<Ref<Entity>, BottomAction> actions;          // by who asked

    // Again by the same one: in place of what it had asked for.
    void RequestAction(Ref<Entity> owner, std::string label, std::function<void()> callback, int priority);
    void ReleaseAction(Ref<Entity> owner);
    void OnClick();
    void ApplyDropLabel();
    static bool ShouldHideTutorialDrop();            // aboard on the first level nothing can be dropped

    void OnCreate();
    void Start();
    void Update();

private:
    void RefreshActiveAction();
    const BottomAction* ActiveAction() const { return actions.Find(activeOwner); }
    Ref<Entity> activeOwner;                         // whose button it is
    int64_t actionSequence = 0;
    bool hideTutorialDrop = false;
};
