/*
 * Stages the opening: the ship is dark and hit, sleepers fill the pods, and while the view flies
 * along their row the rooms are torn off one by one. StartMission sets the stage in one go, then
 * starts one routine for the destruction and one for the course of the story. They share
 * ListaKomorRoomHiber, whose first two rooms are spared while each destroyed one is taken out;
 * ListaKomor is filled with it and keeps the pods. Boarding the lander saves the mission as done,
 * and CancelMission stops the routines and gives back view, screen and controls.
 */
#include "game/progress/tutorials/Tu_LecPoZasobyDoNaprStatku.h"

#include <algorithm>
#include <array>

#include "engine/animation/Feedback.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/math/Random.h"
#include "engine/object/Object.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/Lighting.h"
#include "engine/time/Time.h"
#include "engine/ui/WorldText.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/controls/ControlSystemManager.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/flow/camera/CameraControll.h"
#include "game/flow/GameMenager.h"
#include "game/hud/buttons/FilmControls.h"
#include "game/interiors/Room.h"
#include "game/places/view/PlaceView.h"
#include "game/progress/AnalyticsManager.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/tutorials/TutorialHelp.h"
#include "game/save/DataCr.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/DecorationSpawner.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/look/IntroRoomBreakup.h"
#include "game/ship/look/MyShip_Lights.h"
#include "game/ship/machines/Bateria.h"
#include "game/ship/machines/KomoraHibernacyjna.h"
#include "game/ship/rooms/Hangar.h"
#include "game/ship/stores/StatekPaliwo.h"
#include "game/ship/walls/RoomInfo.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "game/sound/AudioManager.h"

using Hub = MyShip_Manager;
using Kind = ShipRooms::RodzajCzesciStatku;

static constexpr float FilmHeight = 30;   // world units from top to bottom, at first

// Minus one or nothing: whatever drifts here drifts one way or not at all.
static float Either() { return static_cast<float>(Random::Range(-1, 1)); }

// --- It begins ----------------------------------------------------------------------------------------------------------

void Tu_LecPoZasobyDoNaprStatku::StartMission(Ref<MissionsManager> missionsManager) {
    // Takes off the listener and stops the routines of an earlier start, so that boarding isn't
    // reported twice.
    CancelMission();
    missionsManagerSkr = missionsManager;
    isMissionActive = true;
    CzyOdlecial = false;
    // With a count of 0 the next shake marks the moment from which the shaking grows calmer, and a
    // time of 0 lets it through without a pause.
    introImpactCount = 0;
    nextIntroImpactTime = 0;
    AnalyticsManager::OnboardingStep("tutorial_start", 0);
    Actions::WsiadlDoStatku.Add(this, &Tu_LecPoZasobyDoNaprStatku::WsiadlDoStatku);
    if (!DataCr::instance->LoadBool("RozwalNaStart")) DataCr::instance->SaveBool("RozwalNaStart", true);

    // The ship: hit, dark, and nobody at the controls.
    Hub& ship = *Hub::instance;
    ship.SetStanStatkuT(Hub::StanStatku::TutorialWylaczonyInterface);
    ship.SetObecnyStanInterfacu(Hub::StanInterfacu::None);
    ship.KamDrag->object->SetActive(false);
    for (const Ref<Object>& board : {ship.UpgradeObjButton, ship.BudowaObjButton, ship.TeamObjButton}) {
        if (board) board->SetActive(false);
    }
    Ref<Object> battery = ship.SO_ShipRooms->GetByRodzaj(Kind::Bateria);
    _roomDestrManager = battery->Get<Room_DestrManager>();
    _roomDestrManager->RozwalRandomSciany(2);
    battery->Get<RoomInfo>()->WlaczAlarm();
    MyShip_Lights::instance->PrzelaczSwiatlo(MyShip_Lights::Rodzaj::Fioletowe);
    if (const Ref<Bateria>& energy = Bateria::instance) {
        energy->DodajEnergie(energy->MaxPoziomBateri);
        energy->UpdatePrell();
    }
    if (StatekPaliwo::instance) StatekPaliwo::instance->PobierzCalePaliwo();   // or it would stand open, and whoever touched it had finished
    const Ref<Statek>& lander = Hangar::instance->MojStatek;
    lander->PlayerTransform->SetActive(false);
    lander->BtnEnter->SetActive(false);

    // Must come before the next steps: it fills the two lists from which the wreckage and the
    // pirates take their places.
    PutSleepersIntoPods();
    ShowFromAfar();
    SpawnWreckage();
    SpawnPirates();
    Log::Message("OdpalajKolejno");
    if (AudioManager::instance) AudioManager::instance->LoadMusic(GameMenager::instance->MuzaIntro, 0);
    introDestruction = missionsManagerSkr->StartRoutine(RozwLosowoStatek());
    _coroutine = missionsManagerSkr->StartRoutine(OdpalajKolejno());
}

// Nobody looks like his neighbours, nor lies in the same light. Who stays aboard isn't seen to drift away, too.
void Tu_LecPoZasobyDoNaprStatku::PutSleepersIntoPods() {
    constexpr std::array Lights{Color(0.5f, 0.9f, 1), Color(0.75f, 0.65f, 1), Color(0.55f, 1, 0.75f), Color(1, 0.85f, 0.6f), Color(1, 0.65f, 0.85f)};
    // A copy, since persons are struck from it below and the shared asset must stay whole.
    auto persons = Assets::Find<CrewLooks>("Crew/Looks")->persons;
    ListaKomor.clear();
    ListaKomorRoomHiber = Hub::instance->SO_ShipRooms->GetAllRoomInfoKomor();
    // The place in the list gives the role: 0 is the one who joins the crew, 1 is the captain, and
    // all others are sleepers who only drift away.
    for (size_t i = 0; i < ListaKomorRoomHiber.size(); ++i) {
        Ref<KomoraHibernacyjna> pod = ListaKomorRoomHiber[i]->object->GetBelow<KomoraHibernacyjna>(true);
        ListaKomor.push_back(pod);
        if (i == 0) {   // who wakes later, and joins the crew
            pod->PutToSleep("");
            // Takes out everybody with the first one's hair, so that no later pod shows it. The
            // hair is read from the pod's record, hence after PutToSleep.
            std::erase_if(persons, [&](const auto& one) { return one.hair == pod->ZalogantData_W_Hiber->WybraneWlosy; });
        }
        else if (i == 1) pod->WlaczPrzetwarzaniePlayera();
        else pod->PutToSleep(persons[i % persons.size()].hair);
        // The first two pods keep their own light. The others go through the five colours in turn:
        // pod 2 gets colour 2, pod 6 gets colour 1.
        if (Ref<LightSprite> light = i > 1 ? pod->object->GetBelow<LightSprite>() : nullptr) light->color = Lights[i % Lights.size()];
    }
}

// The view flies along the row, and comes to the captain when all is over.
void Tu_LecPoZasobyDoNaprStatku::ShowFromAfar() {
    constexpr float Way = 80, Duration = 13.2f;   // world units, s
    constexpr float Closer = 2, CloserTime = 10.5f;
    MyFunction& board = *MyFunction::Shared();
    Actions::WylaczSledzenieKamery.Raise();
    if (CameraControll::instance) CameraControll::instance->object->SetActive(false);
    ShowScreen(false);
    Vector3 captain = CaptainsPod()->object->Position() + Vector3(0, 1.4f);
    const Ref<Object>& anchor = GameMenager::instance->KamPoz;
    anchor->SetPosition(captain - Vector3(Way, 0));
    // The easing makes the flight slow at both ends. When the rooms begin to break after 6 s, the
    // view has covered about 33 of its 80 units.
    Tweens::Move(anchor, captain, Duration).SetEase(Ease::InOutQuad);
    Ref<::CameraRig> rig = board.CameraRig();
    if (!rig) return;
    rig->RemoveAllTargets();
    rig->AddTarget(anchor);
    board.WylaczZoomToFitTarget();
    // The rig takes half heights: it starts at 15 and closes in to 13, so the view shrinks from 30
    // to 26 units, before the scale for upright screens. That is over before the flight ends.
    rig->SetHalfHeight(FilmHeight / 2 * PlaceView::UprightScale());
    // Put there at once and stripped of its old movement, or the film would begin with a slide
    // from wherever the view was.
    rig->MoveTo(anchor->Position().XY());
    rig->ResetMovement();
    rig->ZoomTo((FilmHeight / 2 - Closer) * PlaceView::UprightScale(), CloserTime);
    rig->FadeFromBlack();
}

void Tu_LecPoZasobyDoNaprStatku::ShowScreen(bool on) {
    // Acts only on a change. Thus each push of the joystick block is met by one pop, even though
    // CancelMission asks for the screen whether or not it was hidden.
    if (std::exchange(screenHidden, !on) == !on) return;
    if (GameMenager::instance && GameMenager::instance->Canvas_OnlyKasa) GameMenager::instance->Canvas_OnlyKasa->SetActive(on);
    if (FilmControls::instance) FilmControls::instance->SetEnabled(!on);
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    if (controls) on ? controls->PopVirtualJoystickBlock() : controls->PushVirtualJoystickBlock();
}

// It hovers behind the rooms, unseen until these are gone.
void Tu_LecPoZasobyDoNaprStatku::SpawnWreckage() {
    const GameMenager& flow = *GameMenager::instance;
    ZespKoniecStatkuDoIntro = Copy(flow.KoncowkaNAIntro, ListaKomor.front()->object->Position() + Vector3(0.1f, 0));
    if (Ref<FeedbackPlayer> effect = ZespKoniecStatkuDoIntro->Get<FeedbackPlayer>()) effect->Play();
    for (int i = 1; i <= 10; ++i) {
        // Ten pieces at steps of 6 units, from 6 to 60 units left of the captain's pod, along the
        // way that the view takes.
        Vector3 place = CaptainsPod()->object->Position() + Vector3(static_cast<float>(-6 * i), Random::Range(0.8f, 3.6f));
        Ref<Object> piece = Copy(flow.WnetrzeKapsulDoIntro, place);
        piece->SetParent(Hub::instance->ScenKontener);
        wreckage.push_back(piece);
        Ref<Body> body = piece->Get<Body>();
        float speed = Random::Range(0.1f, 0.2f);
        body->SetAngle(static_cast<float>(Random::Range(0, 360)));
        // The two directions are drawn separately, so a piece can drift left, down, both ways or
        // not at all.
        body->SetVelocity({speed * Either(), speed * Either()});
        body->SetAngularVelocity(Random::Range(0.5f, 1.5f) * Either());
    }
}

// They come down while he sleeps, and gather round the lander. Their leader is the last one.
void Tu_LecPoZasobyDoNaprStatku::SpawnPirates() {
    const auto& kinds = Assets::Find<Bibl_Wrogow>("Enemies/All")->WrogowieDoIntro;
    // The captain's room; at() throws if there are fewer than two rooms.
    const Vector3 room = ListaKomorRoomHiber.at(1)->RoomSkr->GetBounds().center;
    // The lander is what they are to go for; CancelMission clears this again.
    Hub::instance->SO_ShipRooms->WybranyZalogantDoAtaku = Hangar::instance->MojStatek->object;
    ZespKosmici.clear();
    // Four places 3 units apart, 30 units above the room. Only the last, at 22, takes the first
    // kind; the others take the second, so the list of kinds needs at least two entries.
    for (const float right : {13.0f, 16.0f, 19.0f, 22.0f}) ZespKosmici.push_back(Pools::Get("P").Take(kinds.at(right == 22 ? 0 : 1), room + Vector3(right, 30)));
}

// --- The row is torn apart ----------------------------------------------------------------------------------------------

Routine Tu_LecPoZasobyDoNaprStatku::RozwLosowoStatek() {
    co_await Seconds(6);
    MyShip_Lights::instance->PrzelaczSwiatlo(MyShip_Lights::Rodzaj::Fioletowe);
    Log::Message("RozwLosowoStatek ListaKomorRoomHiber " + std::to_string(ListaKomorRoomHiber.size()));
    for (const Ref<KomoraHibernacyjna>& pod : ListaKomor) {
        if (pod != ListaKomor.front()) pod->TextCzas->object->SetActive(false);   // no power
    }
    // Losowo takes exactly one room out of the list, which is what ends this loop. Ten rooms make
    // eight rounds, with 0.8 to 4 s of pauses altogether.
    while (ListaKomorRoomHiber.size() > 2) {
        co_await Seconds(Random::Range(0.1f, 0.5f));
        Losowo();
        // The breakup is made once, after the first room has gone, and only if there is still a
        // room to tear off. With three rooms at the start there is none, so the other methods must
        // do without it.
        if (introBreakup || ListaKomorRoomHiber.size() <= 2) continue;
        introBreakup = MyShipPage::instance->object->Add<IntroRoomBreakup>();
        introBreakup->Begin(ListaKomorRoomHiber, ListaKomorRoomHiber[1]);
    }
}

// One that the player sees, if there is such.
Ref<RoomInfo> Tu_LecPoZasobyDoNaprStatku::PickRoom() const {
    // Skips the two rooms that stay. The caller must see to it that there are more than two, or
    // nothing would be left to draw from.
    std::vector<Ref<RoomInfo>> all(ListaKomorRoomHiber.begin() + 2, ListaKomorRoomHiber.end()), seen;
    std::ranges::copy_if(all, std::back_inserter(seen), [this](const Ref<RoomInfo>& room) {
        Vector3 middle = room->RoomSkr->GetBounds().center;
        // Once the breakup has begun, a room is seen somewhere else than its bounds say, so the
        // place where it is shown decides.
        return MyFunction::Shared()->CzyWKamerze(introBreakup ? introBreakup->VisualPosition(room, middle) : middle);
    });
    const auto& from = seen.empty() ? all : seen;
    return Random::Of(from);
}

// Its pod flies off, and who sleeps in it sleeps on.
void Tu_LecPoZasobyDoNaprStatku::Losowo() {
    Log::Message("AAA!! " + std::to_string(ListaKomorRoomHiber.size()));
    Ref<RoomInfo> room = PickRoom();
    Ref<KomoraHibernacyjna> pod = room->object->GetBelow<KomoraHibernacyjna>(true);
    Vector3 place = pod->PozSpamowania->Position(), middle = room->RoomSkr->GetBounds().center;
    if (introBreakup) {
        // The shown place must be asked for before Remove takes the room out of the breakup;
        // Remove itself returns the middle to use for the destruction.
        place = introBreakup->VisualPosition(room, place);
        middle = introBreakup->Remove(room);
    }
    if (const Ref<FeedbackPlayer>& laser = MyShipPage::instance->LaserIntro) {
        laser->object->SetPosition(place);
        laser->Play();
    }
    Ref<Object> capsule = Copy(GameMenager::instance->KomorHiberIntro, place);
    capsule->SetParent(Hub::instance->ScenKontener);
    // The flying capsule is a copy, so it is given the looks of whoever lies in the pod. This and
    // the place are read before the room is torn down below.
    if (Ref<Skeleton> sleeper = capsule->GetBelow<Skeleton>()) WygladPostaci::WczytahWyglad(*sleeper, *pod->ZalogantData_W_Hiber);
    Ref<Body> body = capsule->Get<Body>();
    body->SetAngularVelocity(Random::Range(10.5f, 40.0f) * Either());
    float rise = Random::Range(2.5f, 5.5f) * Either();
    // Either() leaves 0 or a fall of 2.5 to 5.5. A drawn 4 becomes 0 or -4, and the 0 is turned
    // into a slow rise of 1, so no capsule hangs still.
    body->SetVelocity({0, std::abs(rise) < 1 ? 1 : rise});
    room->RozwalPokojBezSprawdzaniaCzyMozna(middle);
    std::erase(ListaKomorRoomHiber, room);
    if (Ref<DecorationSpawner> dresser = Hub::instance->MyShipSpamer->object->GetBelow<DecorationSpawner>()) dresser->UsunOzdoby();   // the hull is dressed anew once it is whole
    // Asked after the room has left the list, so the last one to go, which leaves two, gives the
    // final impact.
    PlayIntroImpact(ListaKomorRoomHiber.size() == 2);
}

// Violent at first, calmer within five seconds.
void Tu_LecPoZasobyDoNaprStatku::PlayIntroImpact(bool finalImpact) {
    constexpr float CalmsWithin = 5, Pause = 0.4f;   // s
    Ref<CameraShake> camera = MyFunction::Shared()->CameraRigShake();
    const auto now = static_cast<float>(Time::Now());
    // Rooms can go faster than the pause of 0.4 s; impacts that fall into it are dropped, not put
    // off. The final one ignores the pause.
    if (DataCr::instance->InstDataKlas->CameraShakeOff || (!finalImpact && now < nextIntroImpactTime) || !camera || !camera->object->Active()) return;
    camera->SetEnabled(true);
    if (introImpactCount == 0) introShakeStartedAt = now;
    // These are the values of the final impact; any earlier one overwrites most of them below.
    ShakePreset shake{.duration = 1.8f, .strength = {0.2f, 0.15f}, .vibrations = 8, .randomness = 0.85f, .rotation = 0.35f, .smoothness = 0.12f};
    if (!finalImpact) {
        float calm = SmoothStep(0, 1, (now - introShakeStartedAt) / CalmsWithin);
        // With a film height of 30 it starts at about 2.29, is about 1.23 after 2.5 s and stays at
        // about 0.18 from 5 s on. The turning falls from 7 to 0.45 in the same way.
        float strength = (3.2f - 2.95f * calm) * FilmHeight / 42;   // in a view of 42 units it is right
        shake.duration = 1.35f;
        shake.strength = {strength, 0.75f * strength};
        shake.vibrations = 11;
        shake.rotation = 7 - 6.55f * calm;
    }
    camera->Shake(shake);
    ++introImpactCount;
    nextIntroImpactTime = now + Pause;
}

// --- His eyes open ------------------------------------------------------------------------------------------------------

Routine Tu_LecPoZasobyDoNaprStatku::ShowAwakeningCloseup(Ref<KomoraHibernacyjna> pod, float lingers, float width) {
    constexpr float Part = 0.32f, Least = 3.2f;   // of the height, world units
    co_await Seconds(0.4f);
    const auto wakes = [pod] { return pod && pod->WJakimStanie() == KomoraHibernacyjna::Stan::AnimWychodzi; };
    // If he isn't climbing out by now, no camera is kept, and there is nothing to restore later.
    awakeningCamera = wakes() ? MyFunction::Shared()->CameraRig() : nullptr;
    if (!awakeningCamera) co_return;
    // Stored before the zoom, because CancelMission may restore it at any moment from then on.
    awakeningOriginalHeight = MyShipPage::ViewHeight * PlaceView::UprightScale();   // from now on he is near
    const Vector2 screen = awakeningCamera->ScreenSize();
    // Takes the largest of the three heights, but not more than the present one, so it doesn't
    // zoom out. On a view of 40 by 20 with a width of 16: 6.4, 3.2 and 8 give 8, which is a half
    // height of 4 and shows just 16 across.
    awakeningCamera->ZoomTo(std::min(std::max({Part * screen.y, Least, width * screen.y / screen.x}), screen.y) / 2, 0.45f);
    while (wakes()) co_await NextFrame();
    co_await Seconds(lingers);
    RestoreAwakeningZoom(0.65f);
}

void Tu_LecPoZasobyDoNaprStatku::RestoreAwakeningZoom(float duration) {
    // An empty awakeningCamera means that no close-up is on. Emptying it first lets the end of the
    // routine and CancelMission both call this, with only one of them acting.
    Ref<::CameraRig> camera = std::exchange(awakeningCamera, nullptr);
    if (!camera || !camera->object->Active() || !MyShipPage::instance) return;
    if (duration > 0) camera->ZoomTo(awakeningOriginalHeight / 2, duration);
    else camera->SetHalfHeight(awakeningOriginalHeight / 2);
}

// --- It ends ------------------------------------------------------------------------------------------------------------

void Tu_LecPoZasobyDoNaprStatku::WsiadlDoStatku() {
    Log::Message("WsiadlDoStatku");
    SayNothing();
    CzyOdlecial = true;
    AnalyticsManager::OnboardingStep("first_expedition_started", 7);
    // Saved before the mission is reported as done, so that whatever follows finds the key set.
    DataCr::instance->SaveBool(Done, true);
    missionsManagerSkr->MisjaWykonana(this);
}

void Tu_LecPoZasobyDoNaprStatku::CancelMission() {
    if (!std::exchange(isMissionActive, false)) return;
    Actions::WsiadlDoStatku.Remove(this, &Tu_LecPoZasobyDoNaprStatku::WsiadlDoStatku);
    // The routines stop before anything they use is taken away; the destruction could otherwise go
    // on with the breakup, or make a new one.
    for (RoutineHandle* steps : {&awakeningCloseup, &introDestruction, &showsControls, &tellsInTheFight, &_coroutine}) steps->Stop();
    // Without a duration the height is set at once, since no routine is left to wait for a zoom.
    RestoreAwakeningZoom(0);
    if (Ref<IntroRoomBreakup> breakup = std::exchange(introBreakup, nullptr)) {
        breakup->Clear();
        Destroy(Ref<Component>(breakup));
    }
    ForgetPointers();
    ShowScreen(true);
    // What the opening held comes back to life.
    if (CameraControll::instance) CameraControll::instance->object->SetActive(true);
    Actions::WlaczSledzenieKamery.Raise();
    // The game's managers and the ship may be gone by now, so each is checked before use.
    if (const Ref<Object>& hint = GameMenager::instance ? GameMenager::instance->HowToMoveKontrols : nullptr) hint->SetActive(false);
    if (Hub::instance) {
        Hub::instance->SetStanStatkuT(Hub::StanStatku::None);
        Hub::instance->SO_ShipRooms->WybranyZalogantDoAtaku = nullptr;
    }
    // Cleared whatever it was, so that he can't leave the opening unable to die.
    if (Ref<DeathEffectManager> life = OfCaptain<DeathEffectManager>()) life->Niesmiertelny = false;
}
