/*
 * Fills a progress bar from its present level to a new one, with sparks and sound, and then calls
 * back. StartNabijDoPoziomu keeps the callback and starts Fill, which slides the panel in if it is
 * hidden and hands over to a half-second tween. The tween writes AktualnyPoziom, and Show draws
 * from it.
 */
#include "game/map/EfektPrzejsciaDoNastArea.h"

#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Panels.h"
#include "game/map/ProgressUIManager.h"
#include "game/map/UI_Space.h"

DESCRIBE(EfektPrzejsciaDoNastArea, Kontener, ProgressBar, Koniec, PartIskry, AudioNabijania, AktualnyPoziom, CoIleEfektPartikli, Wysun, Schowaj, WlaczSpowrotemButtony)

void EfektPrzejsciaDoNastArea::Wysun() {
    if (!Kontener->ActiveSelf()) Panels::Show(Kontener);
}

void EfektPrzejsciaDoNastArea::Schowaj() { Panels::Hide(Kontener); }

void EfektPrzejsciaDoNastArea::UpdatePoziomImidiatly(float level) {
    AktualnyPoziom = level;
    Show();
}

void EfektPrzejsciaDoNastArea::Show() {
    ProgressBar->SetPrelProc(AktualnyPoziom);
    if (Koniec) Koniec->SetPosition(ProgressBar->GetKoniecPoz());
}

void EfektPrzejsciaDoNastArea::StartNabijDoPoziomu(float level, std::function<void()> onComplete) {
    // There is room for one callback: a new start replaces one still waiting.
    NaKoniecNabijania = std::move(onComplete);
    UpdatePoziomImidiatly(AktualnyPoziom);
    StartRoutine(Fill(level));
}

Routine EfektPrzejsciaDoNastArea::Fill(float level) {
    if (!Kontener->ActiveSelf()) {
        Wysun();
        co_await Seconds(0.2f);
    }
    NabijDoPoziomu(level);
}

void EfektPrzejsciaDoNastArea::NabijDoPoziomu(float level) {
    if (AudioNabijania) AudioNabijania->Play();
    // An earlier tween would go on writing AktualnyPoziom against the new one.
    filling.Kill();
    filling = Tweens::To(this, AktualnyPoziom, level, 0.5f);
    filling.OnStep([this] {
        Show();
        // With 0.1 s between bursts, one at 10.00 lets a frame at 10.05 pass without sparks, and
        // 10.12 brings the next.
        if (!PartIskry || Time::RealNow() - CzasOstatniegoEfektu <= static_cast<double>(CoIleEfektPartikli)) return;
        CzasOstatniegoEfektu = Time::RealNow();
        PartIskry->Play();
    });
    filling.OnComplete([this] {
        if (AudioNabijania) AudioNabijania->Stop();
        // The member is emptied before the call, so the callback can start another filling and its
        // new callback is kept.
        if (std::function<void()> done = std::exchange(NaKoniecNabijania, nullptr)) done();
    });
}

void EfektPrzejsciaDoNastArea::WlaczSpowrotemButtony() {
    UI_Space& ui = *UI_Space::instance;
    const Gen_Mapy_Swiata::ObszarComp* area = ui.GenMapySwiata->Area(ui.KtoryLevel);
    if (area) Destroy(area->IkonkaKlodki);
    ui.ShowAllButonosOnMapSide();
}
