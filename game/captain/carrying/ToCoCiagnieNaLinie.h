#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Listed.h"
#include "game/common/goods/Zasoby.h"

class Collider;
class FeedbackPlayer;
class LineRenderer;
class MyFunction;
class ParametryPlayera;
class SpringJoint;

// The tow lines of a character: what he found swings behind him, and leaps into the lander when he comes near it.
class ToCoCiagnieNaLinie : public Component, public Listed<ToCoCiagnieNaLinie> {
public:
    struct ComopTegoCoNiose {
        Zasoby::ItemType itemType = Zasoby::None;
        Ref<Object> transform;            // what hangs there
        Ref<SpringJoint> springJoint2D;
        Ref<LineRenderer> lineRenderer;
        Ref<Collider> collider2D;
        float hidden = 0;                 // s that a wall or a shut door has been between the two
        bool comesThrough = false;        // nothing stops it until it is beside him
        float hangs = 0;                  // s
    };

    Ref<MyFunction> MyFunctionSet;
    Ref<::ParametryPlayera> ParametryPlayera;
    std::vector<ComopTegoCoNiose> ListaObiektowKtoreNiose;
    int ZasobyWLocie = 0;                 // on their way to a line
    Ref<LineRenderer> LineRenerSet;       // every line looks like it
    bool CzyJestemPlayerem = true;        // the captain's
    Ref<FeedbackPlayer> ff_Nazlapanielina;

    bool CzyMogePrzyjacObiekt(Zasoby::ItemType itemType) const;   // there is a line left
    void Take(Ref<Object> obiekt, Zasoby::ItemType typ);
    void WyslijWszystkoDoStatku();        // into the lander, from wherever they hang; without one they are aboard at once
    static void WszyscyOddaja();          // so do all, since they leave this place
    void UsunToCoCiagne();                // all drop where they are, to be collected again

    void SprawdzajCoChwile();
    void Start();
    void Update();
    void OnDisable();
    void OnDestroy();

private:
    void WyslijDoStatku(size_t index);
    void Release(const ComopTegoCoNiose& item, bool collectable);
    void ShowLost(const Ref<Object>& thing) const;
    void GoesAway(const ComopTegoCoNiose& item);
    void ForgetGone();
    bool IsNearTheHold() const;           // from where all flies in
    void ComeAlong(ComopTegoCoNiose& item) const;
};
