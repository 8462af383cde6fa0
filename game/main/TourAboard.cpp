#include "game/main/TourTurns.h"

#include <string_view>
#include <vector>

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/camera/CameraRig.h"
#include "engine/Engine.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/FigureLayer.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/crew/talk/CrewConversationApproach.h"
#include "game/hud/PointerManager.h"
#include "game/save/MyFunction.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/sky/space/MyShipSpaceBackdrop.h"

using namespace TourTurns;

// "MyShip-0s-defence": pirates have come, one is aboard already, and somebody sleeps through it in the tub.
void TourTurns::DefendTheShip() {
    ZalogaManager& crew = *ZalogaManager::instance;
    MyShip_Spamer& builder = *FindAny<MyShip_Spamer>();
    builder.BezWyjscia = true;   // an airlock is nothing to look at
    builder.OsadzWszsytkieZespamowanePokoje();
    crew.UsuwamZEspamowaneZalogantowIKasuje();
    const auto hire = [&](const char* hair, const char* room, Vector2 place, const char* does) {
        const Shared<ZalogantData> member = ZalogaManager::TrzoeNowegoZaloganta();
        member->WybraneWlosy = hair;
        member->WybranyHelm = WygladPostaci::WylosujJedenHelm(hair);
        member->GdziePracuje = room;
        member->BhKtoryWykonuje = does;
        if (does == std::string_view("StanIdeSpac_")) member->Energia = 5;
        member->SetPozycja(RoomAboard(room).object->Position() + Vector3(place));
        crew.SpamujZaloganta(member);
        const Ref<ObslugaZachowania> one = crew.Zespamowani.back();
        one->object->Get<CrewConversationApproach>()->SetEnabled(false);
        one->object->Get<CrewConversation>()->SetEnabled(false);
        return one;
    };
    const auto sit = [](const Ref<ObslugaZachowania>& one, Vector2 place) {
        const Ref<CharacterAnimationController> figure = one->object->Get<CharacterAnimationController>();
        one->object->Get<PathAgent>()->StayAt(place);
        one->object->Get<PathAgent>()->Rest();
        figure->SetKierunek(1);
        figure->Stop = true;
        figure->animator->Play("Siedzi", 0, 0);
        figure->animator->Play("Types", FigureLayer::Work, 0);
        figure->animator->Play("NoGuns", FigureLayer::Gun, 0);   // he may have swept
    };
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Vector2 upstairs = RoomAboard("KorytarzPionowy").object->Position().XY(), gun = RoomAboard("Dzialko").object->Position().XY();
    const Ref<ObslugaZachowania> gunner = hire("GlowaWlosy3", "Dzialko", {2.9f, 1.15f}, "StanPracuje_");
    hire("GlowaWlosy10", "Spa", {5, 1.15f}, "StanIdeSpac_");
    const Ref<ObslugaZachowania> pilot = hire("GlowaWlosy14", "Kokpit", {6, 1.15f}, "StanPracuje_");
    hire("GlowaWlosy8", "Hangar", {12, 1.15f}, "StanPracuje_");
    captain->Get<Body>()->SetPosition(upstairs + Vector2(1, 1.2f));
    Play(6);
    for (const Ref<ObslugaZachowania>& one : crew.Zespamowani) one->BehaviorTreeSkr->SetEnabled(false);
    sit(gunner, gun + Vector2(2.9f, 1.3f));
    sit(pilot, RoomAboard("Kokpit").object->FindChild("Work")->Position().XY());
    const Ref<GunnerSeat> seat = RoomAboard("Dzialko").object->GetBelow<GunnerSeat>();
    seat->RezerwujPomocnika(gunner->object);
    seat->DotarlNaMiejsce();
    RoomAboard("KorytarzPionowy").object->FindChild("Left looks")->SetActive(false);   // people stand there
    const auto come = [](const char* kind, Vector2 place, float turn) {
        const Ref<Object> one = Pools::Get("P").Take(Templates::Find(std::string("Enemies/") + kind), Vector3(place));
        one->Get<BehaviourTree>()->SetEnabled(false);
        one->Get<DeathEffectManager>()->Niesmiertelny = true;
        one->FindChild("Side")->SetLocalEulerAngles({0, turn, 0});
        return one;
    };
    const std::vector<Ref<Object>> pirates{come("CiezkiAbordazysta", upstairs + Vector2(1.7f, 2.4f), 180), come("Kanonierka", gun + Vector2(9.4f, 8.4f), 0)};
    const Ref<CameraRig> view = Camera::Main()->object->Get<CameraRig>();
    FindAny<MyShipSpaceBackdrop>()->showForegroundAsteroids = false;   // the edge would cut them
    Shoot(pirates, [&] {
        captain->Get<Body>()->SetPosition(upstairs + Vector2(7.1f, 1.2f));
        view->RemoveAllTargets();
        view->MoveTo({10.6f, 7});
        view->SetHalfHeight(11);
    });
    TakeDownSigns();
    RoomAboard("Hangar").object->FindChild("Looks")->SetActive(false);   // behind the ladder
    captain->FindChild("Aim")->SetActive(false);
    RoomAboard("Dzialko").object->FindChild("Window")->SetActive(false);   // behind his head
    for (const Ref<Object>& pirate : pirates) PointerManager::instance->RemovePointer(pirate);
    for (const Ref<SpriteRenderer>& far : FindAll<SpriteRenderer>()) {   // in free space
        if (far->object->name == "Station" || far->object->name == "Moon") far->object->SetActive(false);
        if (far->object->name != "Ringed planet") continue;
        const float away = Camera::Main()->WorldToViewport(far->object->Position()).z;
        far->object->SetPosition(Camera::Main()->ViewportToWorld({0.12f, 0.82f, away}));
    }
    Engine::Frame(1 / 60.0f);
}
