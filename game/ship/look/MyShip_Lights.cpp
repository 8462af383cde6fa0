/*
 * Switches the ship between sets of colours: the lights on the hull change at once, while the
 * darkness moves to its new value over a second and is handed to LightingManager at each step. Two
 * small components beside it fade a single light and lend the lighting another camera.
 */
#include "game/ship/look/MyShip_Lights.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "game/flow/GameMenager.h"
#include "game/planet/shop/ZestawKolorow.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE_ENUM(MyShip_Lights::Rodzaj, Normalne, Fioletowe, Przyciemnione, CalkiemCiemny)
DESCRIBE(MyShip_Lights, SO_Statku, GlobalLightForAnim, LightSprajt_Normalny, LightSprajt_Fioletowy, LightSprajt_Przyciemniony, LightSprajt_CalkiemCiemny,
         LightSprajkt, PrzelaczSwiatlo)
DESCRIBE(LightSpriteAnim, Light, TimeOn, TimeOff, ValueToTween, OnSwiatlo, OffLight)
DESCRIBE(LightKameraMySetOnEnable, KamToSetInLightManager)

void MyShip_Lights::OnUpdateKolorow() { LightingManager::SetDarkness(GlobalLightForAnim); }

void MyShip_Lights::SetJakiRodzajOswietlenia(Rodzaj rodzaj) {
    JakiiRodzajOswietlenia_Temp = rodzaj;
    if (SO_Statku) LightSprajkt = SO_Statku->LightSprajtStatku;
    const Ref<ZestawKolorow>* sets[] = {&LightSprajt_Normalny, &LightSprajt_Fioletowy, &LightSprajt_Przyciemniony, &LightSprajt_CalkiemCiemny};
    auto number = static_cast<size_t>(rodzaj);
    if (number >= std::size(sets)) return;
    const std::vector<ZestawKolorow::ZestawK>& colors = (*sets[number])->ZestawyKolorow;

    // Ends the change still under way, so that two of them don't write to GlobalLightForAnim at
    // once. A set needs a second entry for the darkness, or at() throws.
    change.Kill();
    change = Tweens::To(this, GlobalLightForAnim, colors.at(1).Kolor.at(0), 1).OnStep([this] { OnUpdateKolorow(); });
    size_t next = 0;
    for (const Ref<LightSprite>& light : LightSprajkt) {
        if (!light) continue;   // its decoration is gone
        light->color = colors[0].Kolor.at(next);
        // Three colours on five lights go 0, 1, 2, 0, 1. A light that is gone uses up none.
        next = (next + 1) % colors[0].Kolor.size();
    }
}

void LightSpriteAnim::FadeTo(float from, float to, float seconds) {
    ValueToTween = from;
    TweenT.Kill();
    TweenT = Tweens::To(this, ValueToTween, to, seconds).OnStep([this] { Light->color.a = ValueToTween; });
}

void LightKameraMySetOnEnable::OnEnable() { GameMenager::instance->SetKamera2dCustom(KamToSetInLightManager); }
// The manager may already be gone when this is switched off.
void LightKameraMySetOnEnable::OnDisable() { if (GameMenager::instance) GameMenager::instance->SetKamera2dFixTo3d(); }
