#pragma once

#include <functional>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"

class ParticleSystem;
class SoundSource;
class UI_prelRect;

// The bar that fills as an area's places are taken.
class EfektPrzejsciaDoNastArea : public Component {
public:
    Ref<Object> Kontener;              // slides in and out
    Ref<UI_prelRect> ProgressBar;
    Ref<Object> Koniec;                // where the filled part ends: sparks fly there
    Ref<ParticleSystem> PartIskry;
    Ref<SoundSource> AudioNabijania;   // while it fills
    float AktualnyPoziom = 0;          // 0 to 1
    float CoIleEfektPartikli = 0.1f;   // s between two bursts of sparks

    void UpdatePoziomImidiatly(float level);
    void SetPoziom(float level) { UpdatePoziomImidiatly(level); }
    void StartNabijDoPoziomu(float level, std::function<void()> onComplete);   // shows itself first
    void Wysun();                      // in
    void Schowaj();                    // out
    void WlaczSpowrotemButtony();      // the map's controls come back

private:
    Routine Fill(float level);
    void NabijDoPoziomu(float level);
    void Show();
    Tween filling;
    double CzasOstatniegoEfektu = -1;  // real time
    std::function<void()> NaKoniecNabijania;
};
