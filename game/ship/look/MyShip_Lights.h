#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/math/Color.h"
#include "engine/object/Component.h"

class Camera;
class LightSprite;
class ShipRooms;
class ZestawKolorow;

// The light aboard: how dark it is between the lamps, and the colours of the lights on the hull. A set of colours holds the
// lights' own, given out in turn, and then the darkness.
class MyShip_Lights : public Component {
public:
    enum class Rodzaj { Normalne, Fioletowe, Przyciemnione, CalkiemCiemny };   // normal, violet alarm, dimmed, all dark

    static inline Ref<MyShip_Lights> instance;

    Ref<ShipRooms> SO_Statku;
    Color GlobalLightForAnim{0.76f, 0.72f, 0.88f, 1};   // the darkness on its way
    Ref<ZestawKolorow> LightSprajt_Normalny, LightSprajt_Fioletowy, LightSprajt_Przyciemniony, LightSprajt_CalkiemCiemny;
    std::vector<Ref<LightSprite>> LightSprajkt;         // as they were coloured last

    Rodzaj JakiRodzajOswietlenia() const { return JakiiRodzajOswietlenia_Temp; }
    void SetJakiRodzajOswietlenia(Rodzaj rodzaj);
    void PrzelaczSwiatlo(Rodzaj rodzaj) { SetJakiRodzajOswietlenia(rodzaj); }   // for content

    void OnCreate() { instance = this; }
    void OnUpdateKolorow();

private:
    Rodzaj JakiiRodzajOswietlenia_Temp = Rodzaj::Normalne;
    Tween change;
};

// Fades a light in or out.
class LightSpriteAnim : public Component {
public:
    Ref<LightSprite> Light;
    float TimeOn = 1, TimeOff = 1;   // s
    float ValueToTween = 0;          // its strength on the way

    void OnSwiatlo() { FadeTo(0, 1, TimeOn); }
    void OffLight() { FadeTo(1, 0, TimeOff); }

private:
    void FadeTo(float from, float to, float seconds);
    Tween TweenT;
};

// While it is on, lights fill the view of this camera instead of the game's.
class LightKameraMySetOnEnable : public Component {
public:
    Ref<Camera> KamToSetInLightManager;
    void OnEnable();
    void OnDisable();
};
