#include "game/places/PlaceGate.h"

#include "engine/animation/Spring.h"
#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/captain/lander/Statek.h"
#include "game/flow/GameMenager.h"
#include "game/hud/PointerManager.h"
#include "game/hud/UI_Tlen_Pasek.h"
#include "game/places/UI_Space.h"
#include "game/save/MyFunction.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE_ENUM(PlaceGate::Way, ToTraining, Home, ToMap)
DESCRIBE(PlaceGate, way, seconds, light, lander, entered, left)

static bool IsHero(const Contact& contact) {
    Ref<Object> hero = MyFunction::Shared()->Player;
    return hero && contact.object && contact.object->IsBelow(*hero);
}

void PlaceGate::OnEnable() {
    if (light && fullSize == Vector3()) fullSize = light->LocalScale();
    stayed = 0;
    inside = gone = false;
}

void PlaceGate::Start() {
    if (lander || way == Way::ToMap) return;   // the other way is shown
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (pointers) pointers->AddPointer(object, pointers->ShipArrow, true, true, false, 0.06f, false, true);
}

void PlaceGate::OnTriggerBegin(const Contact& contact) {
    if (!IsHero(contact) || inside) return;
    inside = true;
    entered.Raise();
}

void PlaceGate::OnTriggerEnd(const Contact& contact) {
    if (!IsHero(contact) || !inside) return;
    inside = false;
    left.Raise();
}

void PlaceGate::Update() {
    stayed = Clamp(stayed + (inside ? Time::Delta() : -2 * Time::Delta()), 0, seconds);
    if (light) light->SetLocalScale(fullSize * (stayed / seconds));
    if (stayed >= seconds && !gone) Leave();
}

static void TakeOff(const Ref<Object>& lander) {
    Ref<AudioEvent_> sound = lander->Get<Statek>()->DziekOdlatywanie;
    if (sound) sound->PlayInPoz(lander->Position(), 2, 1);
    lander->Get<SpringPose>()->MoveTo(lander->Position() + Vector3(14, 34, 0));
    Tweens::Wait(1.4f, [] {
        GameMenager::instance->StartSterowanieZajaca();
        GameMenager::instance->BtnKoniecGryPoSukcesie();
    }).SetTarget(lander);
}

void PlaceGate::Leave() {
    gone = true;
    if (way == Way::ToTraining) return GoToTraining();
    if (way == Way::ToMap) return MyShip_Manager::instance->BtnClickedMap();
    FetchCaptain(lander);
}

void PlaceGate::FetchCaptain(const Ref<Object>& lander) {
    if (UI_Tlen_Pasek::Instance) UI_Tlen_Pasek::Instance->Wylacz();   // it can't come twice
    if (!lander || !MiniStatek_Obsluga::instance) {
        ToCoCiagnieNaLinie::WszyscyOddaja();
        return GameMenager::instance->BtnKoniecGryPoSukcesie();
    }
    MiniStatek_Obsluga::instance->ZbierzGracza(lander, MyFunction::Shared()->Player, [lander] { TakeOff(lander); });
}

void PlaceGate::GoToTraining() {
    auto place = Shared<Dane_O_Miejscu>::New();
    place->NamePlanety = "Training";
    place->Seed = 1;
    UI_Space::Launch(place);
}
