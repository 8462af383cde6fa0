#include "game/places/Generowanie_Miejsca.h"

#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/flow/GameMenager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/places/DaneWygMiejsca.h"
#include "game/places/view/PlaceView.h"
#include "game/progress/GameplayMilestones.h"
#include "game/sound/AudioManager.h"

DESCRIBE(DaneWygMiejsca)
DESCRIBE(Generowanie_Miejsca, Seed, CamLeftBoundry, CamRightBoundry, CamTopBoundry, CamBottomBoundry, PunktStartu, PunktKamery, ZalogaIdzieZNim)

// Places that count as visited are told by their scene: a planet to land on, or a pirate ship.
static void ReportArrival(const Object& place) {
    const std::string& scene = place.GetScene()->name;
    const Shared<Dane_O_Miejscu>& chosen = GameMenager::instance->WybraneMiejsceNaMapie;
    const std::string name = chosen && !chosen->NamePlanety.empty() ? chosen->NamePlanety : scene;
    if (scene == "Kosmos_ObcyStatek") {
        if (AudioManager::instance) AudioManager::instance->LoadMusic(GameMenager::instance->MuzkaStatekPiracki, 0);
        GameplayMilestones::Report(MilestoneKind::PirateShipEntered, nullptr, name);
    }
    if (scene != "Planeta" && scene != "Arena_Na_Planecie") return;
    GameplayMilestones::Report(MilestoneKind::PlanetReady, nullptr, name);
    GameplayMilestones::Report(MilestoneKind::PlanetLanded);
}

void Generowanie_Miejsca::StartGenerowanieMiejsca(int, int) {
    PlayerSpamPoz = (PunktStartu ? PunktStartu.get() : object)->Position();
    CameraStartPozystion = PunktKamery ? PunktKamery->Position() : PlayerSpamPoz;
    if (Ref<PlaceView> view = object->Get<PlaceView>()) view->CloseField();
    GameMenager::instance->SpamPlayer(GameMenager::instance->WybraneSterowanie);
    ReportArrival(*object);
    if (ZalogaIdzieZNim && MiniStatek_Obsluga::instance) MiniStatek_Obsluga::instance->SpamujPomocnikowNaPozycji(PlayerSpamPoz);
}

void Generowanie_Miejsca::UsuwanieMiejsca() {
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Wylacz();
    if (MiniStatek_Obsluga::instance) MiniStatek_Obsluga::instance->Reset();
}
