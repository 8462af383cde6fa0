#pragma once

#include <string>

#include "game/enemies/minds/Conventions.h"

// A task that moves a body, with an animator that knows when it does.
class MovingTask : public TreeAction {
public:
    Shared_Object ObiektZRig, ObjWithAnim;   // none: the tree's own object, and whatever animates it
    TreeValue<int> Kierunek = 1;
    Shared_Object Konterner;
    TreeValue<float> Speed = 3.0f;           // units/s
    std::string SetAnimParamBool;            // true while it runs; may be empty

    void OnAwake() override;
    void OnStart() override { Animate(true); }
    void OnEnd() override;                   // it stands

protected:
    void Animate(bool on);
    void Walk(float speed);                  // to the side; falling goes on
    void Turn(int side);
    bool FacesHim(const Shared_Vector3Var& him) const;
    static bool Meets(const Ref<Object>& checker, Vector2 way, float distance, LayerMask layers);

    Ref<Body> body;
    Ref<Animator> animator;
};
