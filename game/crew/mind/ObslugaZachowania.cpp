/*
 * Runs one crew member: his state chooses the behaviour tree, events of the ship break into it,
 * and his record follows his health, load and needs. Start restores him from ZalogantDataLoaded
 * and does nothing without it, so the record has to be there first. Update then runs the state
 * each frame. UstawStan replaces a state, while TryStartConversation lays a talk on top of it and
 * FinishConversation takes that off again. A living ManagerZadanSO is what counts as being aboard;
 * without it he hears no events of the ship and carries nothing.
 */
#include "game/crew/mind/ObslugaZachowania.h"

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/crew/looks/WygladPostaci.h"
#include "game/crew/mind/ManagerZadan.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/crew/talk/CrewConversationApproach.h"
#include "game/crew/talk/CrewConversationNeeds.h"
#include "game/crew/talk/CrewConversationVoice.h"
#include "game/hints/Hints.h"
#include "game/save/DataCr.h"
#include "game/save/GameSettingsService.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/StatusCheck.h"
#include "game/ship/stores/ZasobyNaStatku.h"
#include "game/sound/SimpleAudioEvent.h"

DESCRIBE(ObslugaZachowania, BehaviorTreeSkr, ManagerZadanSO, KomunikatGlodu, KomunikatSpiacy, KomunikatUsmiech, KomunikatSmutek,
         KomunikatSpanie, KomunikatPoduszka, KomunikatGarnek, SoundHappy, SoundVerryHappy, SoundSorrow, SoundZly, Sound_SomethingWrong, Sound_Impres, Sound_Pogaduszki, VoiceHappy, VoiceSomethingWrong,
         VoiceImpress, Gadaj, ReactToFire, CelebrateFireExtinguished, UsunMnieZBazyDanych)

void ObslugaZachowania::OnEnable() {
    if (!Aboard()) return;
    RoomHazards::AllShipFiresExtinguished.Add(this, &ObslugaZachowania::OnAllShipFiresExtinguished);
    Actions::NowaCzescStatkuPostawiona.Add(this, &ObslugaZachowania::NowaCzescStatkuPostawiona);
    Actions::OnScianaStatkuRozwalona.Add(this, &ObslugaZachowania::OnScianaRozwalona);
    Actions::AlarmBroncieStatku.Add(this, &ObslugaZachowania::StartObronaStatku);
    Actions::FinishObronaStatku.Add(this, &ObslugaZachowania::FinishObronaStatku);
    fireEvents = ShipEventManager::GetOrCreate();
    fireEvents->EventAdded.Add(this, &ObslugaZachowania::OnShipFireAdded);
    fireEvents->EventRemoved.Add(this, &ObslugaZachowania::OnShipFireRemoved);
    // A fire that broke out before he was enabled sent its event without him, so he asks for it
    // here.
    if (ShipEventManager::Held fire = fireEvents->TryGetEvent(ShipEventGameplayBridge::FireEventId)) OnShipFireAdded(fire);
}

void ObslugaZachowania::OnDisable() {
    CancelTalk();
    EndGreeting();   // the map opens: he would stand there for ever
    RoomHazards::AllShipFiresExtinguished.Remove(this, &ObslugaZachowania::OnAllShipFiresExtinguished);
    Actions::NowaCzescStatkuPostawiona.Remove(this, &ObslugaZachowania::NowaCzescStatkuPostawiona);
    Actions::OnScianaStatkuRozwalona.Remove(this, &ObslugaZachowania::OnScianaRozwalona);
    Actions::AlarmBroncieStatku.Remove(this, &ObslugaZachowania::StartObronaStatku);
    Actions::FinishObronaStatku.Remove(this, &ObslugaZachowania::FinishObronaStatku);
    if (fireEvents) {
        fireEvents->EventAdded.Remove(this, &ObslugaZachowania::OnShipFireAdded);
        fireEvents->EventRemoved.Remove(this, &ObslugaZachowania::OnShipFireRemoved);
    }
    CancelCalls("ReactToFire");
    CancelCalls("CelebrateFireExtinguished");
    // Both start afresh with the next OnEnable. Were reactingToFire still set, OnShipFireAdded
    // would take a burning fire for one he knows and do nothing.
    reactingToFire = appliedAttackFaceState = false;
}

// Keeps a need within its range: 98 and 5 more give 100, 3 less 10 give 0.
static float Need(float value) { return Clamp(value, 0.0f, 100.0f); }

void ObslugaZachowania::Start() {
    if (!ZalogantDataLoaded) return;
    WczytujeToCoNisie();
    _life = object->Get<Life>();
    _life->LifeMax = ZalogantDataLoaded->MaxZdrowie;
    _life->LifeT = ZalogantDataLoaded->Zdrowie;
    // Listens only after both values are set, so that restoring them does not run HelthChangeD.
    _life->HelthChange.Add(this, &ObslugaZachowania::HelthChangeD);
    if (ManagerZadanSO) {
        WczytajZachowanie(ZalogantDataLoaded->BhKtoryWykonuje.value_or(""));
        if (!obecnyStan) UstawStan<StanPracuje>();   // the saved one is unknown
    }
    SetOdpowiedniaMina();
}

// These were added in Start and not in OnEnable, so they last while he is disabled, and changes of
// health and load still reach his record then.
void ObslugaZachowania::OnDestroy() {
    if (_life) _life->HelthChange.Remove(this, &ObslugaZachowania::HelthChangeD);
    if (!hands) return;
    hands->PrzyjalNowaRzecz.Remove(this, &ObslugaZachowania::OnLoadChanged);
    hands->UsunalRzecz.Remove(this, &ObslugaZachowania::OnLoadChanged);
}

void ObslugaZachowania::WczytujeToCoNisie() {
    hands = Aboard() ? object->Get<ToCoNiose>() : nullptr;
    if (!hands) return;
    hands->bearerIsSaved = true;
    for (Zasoby::ItemType type : *ZalogantDataLoaded->ListaRzeczyKtoreNiosa) {
        // A type out of range is skipped. OnLoadChanged must not listen yet: it clears the very
        // list that this loop walks through.
        if (type >= 0 && type < Zasoby::ItemTypeCount) hands->TakeZasoby(0, type);
    }
    hands->PrzyjalNowaRzecz.Add(this, &ObslugaZachowania::OnLoadChanged);
    hands->UsunalRzecz.Add(this, &ObslugaZachowania::OnLoadChanged);
}

void ObslugaZachowania::OnLoadChanged(Zasoby::ItemType) {
    ZalogantDataLoaded->ListaRzeczyKtoreNiosa->clear();
    for (const ToCoNiose::itemsData& item : hands->items) ZalogantDataLoaded->ListaRzeczyKtoreNiosa->push_back(item.typ);
}

void ObslugaZachowania::HelthChangeD() {
    ZalogantDataLoaded->Zdrowie = _life->Life_();
    if (_life->Life_() > 0) return;
    if (hands) {   // the ship has what he held, others his bed or seat
        BehaviorTreeSkr->StopTree();
        // Each thing goes to the stores before the hands are emptied, because the loop reads what
        // they hold.
        for (const ToCoNiose::itemsData& item : hands->items) ZasobyNaStatku::Przechowaj(item.typ, 1);
        hands->UsuwamWszsytkoCoMam();
    }
    // Saved last, when the record already has the health he died with.
    DataCr::instance->SaveDabeOLudku(*ZalogantDataLoaded->Name, ZalogantDataLoaded);
}

void ObslugaZachowania::Update() {
    UpdateAttackExpression();
    // The smile may have been shown in good times; it goes as soon as he is sad, or the ship burns
    // or is attacked.
    if (smileIconRequested && ShouldSuppressSmileIcon()) WylaczAllKomunikaty();
    std::shared_ptr<IStanZachowania> state = obecnyStan;   // it may replace itself
    // While a fire holds him, his state stands still, and with it the hunger and tiredness that it
    // counts. A talk on top goes on.
    if (state && (!WaitingForFireSafety || dynamic_cast<StanNaWierzchu*>(state.get()))) state->Update(*this);
}

// --- What he does

void ObslugaZachowania::UstawStan(std::shared_ptr<IStanZachowania> newState) {
    // The local copy keeps the old state alive until it has closed, even if obecnyStan changes
    // meanwhile.
    if (std::shared_ptr<IStanZachowania> old = obecnyStan) old->WylaczZachowanie(*this);
    // Set before the new state starts: if that one picks another state at once, the later choice
    // stays.
    obecnyStan = newState;
    newState->WlaczZachowanie(*this);
}

void ObslugaZachowania::WczytajZachowanie(const std::string& name) {
    // All three mean work, since StanPracuje itself chooses between the worker's and the
    // inventor's tree. An unknown name changes nothing, so after loading obecnyStan may still be
    // empty, and Start looks for that.
    if (name == "StanPracuje_" || name == "IdzZaPlayerem" || name == "IdzRobWynalazki_") UstawStan<StanPracuje>();
    else if (name == "StanChceJesc_") UstawStan<StanChceJesc>();
    else if (name == "StanIdeSpac_") UstawStan<StanIdeSpac>();
    else if (name == "ObronaStatku_") UstawStan<CrewStates::ObronaStatku>();
    else Log::Error("Nie ma takiego zachowania " + name, this);
}

void ObslugaZachowania::WlaczZachowanieBH(const std::string& name) {
    Ref<TreeAsset> tree = ManagerZadanSO->GetByName(name);
    if (!tree) Log::Error("Nie ma takiego zachowania " + name, this);
    BehaviorTreeSkr->SetTree(tree);
    BehaviorTreeSkr->StartTree();
}

void ObslugaZachowania::BeginAnew() {
    CancelTalk();
    // Enters the same state again without closing it: the tree starts over, but what the state has
    // counted so far stays.
    if (std::shared_ptr<IStanZachowania> state = obecnyStan) state->WlaczZachowanie(*this);
}

bool ObslugaZachowania::CanStartConversation() const {
    // With a fire aboard only a talk about the alarm may begin.
    if ((reactingToFire || WaitingForFireSafety) && !CrewConversationNeeds::HasFireAlarm()) return false;
    if (!Aboard() || !ZalogantDataLoaded || ZalogantDataLoaded->Zdrowie <= 0) return false;
    const IStanZachowania* state = obecnyStan.get();
    // Defence is not interrupted. A talk or an approach does not count either, so the approach has
    // to be finished before the talk itself can start.
    return dynamic_cast<const StanPracuje*>(state) || dynamic_cast<const StanChceJesc*>(state) || dynamic_cast<const StanIdeSpac*>(state);
}

bool ObslugaZachowania::TryStartConversation(const std::shared_ptr<StanNaWierzchu>& talk) {
    if (!CanStartConversation()) return false;
    // The state below is not closed. It waits in Previous with all that it has counted.
    talk->Previous = std::exchange(obecnyStan, talk);
    talk->WlaczZachowanie(*this);
    return true;
}

void ObslugaZachowania::FinishConversation(const std::shared_ptr<StanNaWierzchu>& talk) {
    // An alarm may have put another state in place through UstawStan, which has closed the talk
    // already. Then the state that waited below must not come back.
    if (obecnyStan != talk) return;
    // The caller's pointer may be cleared while the talk closes; this copy keeps it alive until
    // Previous is read.
    std::shared_ptr<StanNaWierzchu> ended = talk;
    ended->WylaczZachowanie(*this);
    // He goes on where he was: WlaczZachowanie is not called, so this does not start the tree
    // over.
    obecnyStan = ended->Previous;
}

void ObslugaZachowania::BecomeA(ZalogantData::RodzajJednostki kind) {
    // The record changes first, because the figure is dressed from it.
    ZalogantDataLoaded->JakaJednostkaJestem = kind;
    if (Ref<Skeleton> figure = object->GetBelow<Skeleton>(true)) WygladPostaci::WczytahWyglad(*figure, *ZalogantDataLoaded);
}
void ObslugaZachowania::BadzWynalazca() { BecomeA(ZalogantData::RodzajJednostki::Wynalazca); }
void ObslugaZachowania::BadzPracownikiem() { BecomeA(ZalogantData::RodzajJednostki::Pomocnik); }

void ObslugaZachowania::UsunMnieZBazyDanych() {
    if (ZalogaManager::instance) ZalogaManager::instance->UsunZaloganta(this);
}

// --- Needs

void ObslugaZachowania::Pracuje() {
    if (DataCr::instance->InstDataKlas->Level < 2) return;   // the first area is for learning
    // Both move by 1 a second. From full energy and no hunger he is hungry after 80 s, and would
    // be tired after 85.
    ZalogantDataLoaded->Energia = Need(ZalogantDataLoaded->Energia - Time::Delta());
    ZalogantDataLoaded->Glod = Need(ZalogantDataLoaded->Glod + Time::Delta());
}

void ObslugaZachowania::AddOdpoczynek(float amount) { ZalogantDataLoaded->Energia = Need(ZalogantDataLoaded->Energia + amount); }
void ObslugaZachowania::Jedz(int amount) { ZalogantDataLoaded->Glod = Need(ZalogantDataLoaded->Glod - static_cast<float>(amount)); }

void ObslugaZachowania::AddMorale(float amount) {
    if (ZalogantDataLoaded->Zdrowie <= 0) return;   // it was his death that ended what he did
    float& morale = ZalogantDataLoaded->Morale;
    if (amount < 0) {
        Say(SoundZly);
        Gesture("Droops");
    }
    // Judged by the morale before the gain: 38 with 5 more ends at 43 but still sounds sorry. At
    // exactly 40 he says nothing.
    if (amount > 0 && morale != 40) Say(morale > 40 ? SoundHappy : SoundSorrow);
    morale = Need(morale + amount);
    SetOdpowiedniaMina();
}

void ObslugaZachowania::AddMoraleZOpoznieniem(float amount, float delay) {
    if (object->Active()) StartRoutine(MoraleSoon(amount, delay));
}

// The icon comes first and the change a second later: with a delay of 2 he shows it after 2 s, and
// his morale moves after 3.
Routine ObslugaZachowania::MoraleSoon(float amount, float delay) {
    co_await Seconds(delay);
    if (amount != 0) WlaczKomunikat(amount < 0 ? KomunikatSmutek : KomunikatUsmiech);
    if (amount < 0 && Check_LowFood::FoodIsMissing()) Hints::Tell("HungryCrew", Check_LowFood::FoodIsMissing);
    co_await Seconds(1);
    AddMorale(amount);
}

// --- What he shows

static Ref<CharacterFaceController> FaceOf(const Object& figure) { return CharacterFaceController::GetOrCreate(figure.GetBelow<Animator>()); }

void ObslugaZachowania::WlaczKomunikat(const Ref<FeedbackPlayer>& icon) {
    // Tested before the others are stopped, so a smile that is refused leaves the icon that is
    // already there.
    if (!icon || (icon == KomunikatUsmiech && ShouldSuppressSmileIcon())) return;
    WylaczAllKomunikaty();
    // Has to follow WylaczAllKomunikaty, which clears it.
    smileIconRequested = icon == KomunikatUsmiech;
    icon->Play();
}

void ObslugaZachowania::WylaczAllKomunikaty() {
    smileIconRequested = false;
    for (const Ref<FeedbackPlayer>& icon : {KomunikatGlodu, KomunikatSpiacy, KomunikatUsmiech, KomunikatSmutek, KomunikatSpanie, KomunikatPoduszka, KomunikatGarnek}) {
        if (icon) icon->Stop();
    }
}

void ObslugaZachowania::SetOdpowiedniaMina() {
    if (!ZalogantDataLoaded) return;
    Ref<Animator> figure = object->GetBelow<Animator>();
    SetOdpowiedniaMina(figure, *ZalogantDataLoaded);
    // Fire outweighs morale: the mood just set is replaced by a sad one, however happy he is.
    if (!reactingToFire && !WaitingForFireSafety) return;
    if (Ref<CharacterFaceController> face = CharacterFaceController::GetOrCreate(figure)) face->SetMood(CharacterFaceController::Expression::Sad);
}

void ObslugaZachowania::SetOdpowiedniaMina(const Ref<Animator>& figure, const ZalogantData& data) {
    using Expression = CharacterFaceController::Expression;
    float morale = data.Morale;
    if (Ref<CharacterFaceController> face = CharacterFaceController::GetOrCreate(figure)) {
        // The limits belong to the middle: 30 and 60 are neutral, 61 and 95 happy, 96 very happy.
        face->SetMood(morale < 30 ? Expression::Sad : morale <= 60 ? Expression::Neutral : morale <= 95 ? Expression::Happy : Expression::VeryHappy);
    }
}

void ObslugaZachowania::Say(const Ref<AudioEvent_>& voice) {
    if (voice && GameSettingsService::VoiceReactionsEnabled()) voice->PlayInPoz(object->Position(), 2, 1);
}

void ObslugaZachowania::Gesture(const char* state) {
    Ref<CharacterAnimationController> figure = Aboard() ? object->Get<CharacterAnimationController>() : nullptr;
    if (!figure || figure->Stop || !figure->animator) return;
    const std::string_view doing = figure->animator->Current(FigureLayer::Work).name;
    // A gesture plays on the same layer as carrying and eating, and would cut them off.
    if (doing != "Niesie" && doing != "JedzNaStojaco" && doing != "Fuj2") figure->animator->CrossFadeSeconds(state, 0.1f, FigureLayer::Work);
}

void ObslugaZachowania::HandsDown() {
    Ref<Animator> figure = object->GetBelow<Animator>();
    figure->CrossFadeSeconds("Idle", 0.2f, FigureLayer::Work);
    figure->Play("NoGuns", FigureLayer::Gun, 0);
}

void ObslugaZachowania::VoiceHappy() {
    Say(SoundHappy);
    Gesture("Rejoices");
}

void ObslugaZachowania::Greet() { StartRoutine(StandAndGreet()); }

// Holds his tree and his feet for 2.2 s, in which he cheers twice, and turns him and the captain
// to each other. OnDisable may end it early through EndGreeting.
Routine ObslugaZachowania::StandAndGreet() {
    constexpr float Again = 1.2f, Longer = 1;   // s
    co_await NextFrame();   // he has only just come to life
    const Ref<PathAgent> agent = object->Get<PathAgent>();
    const Ref<Animator> figure = object->GetBelow<Animator>();
    BehaviorTreeSkr->PauseTree();
    agent->stopped = greets = true;
    if (const Ref<Object>& captain = MyFunction::Shared()->Player) {
        object->Get<CharacterAnimationController>()->SetKierunek(captain->Position().x < object->Position().x ? -1 : 1);
        captain->Get<PlayerStateMenager>()->OdwrocWKierunkucelu(object->Position());
    }
    Tweens::PunchScale(figure->object, {0.3f, 0.3f}, Again, 1);
    VoiceHappy();   // without a bubble: it would hide how long the next one sleeps
    co_await Seconds(Again);
    VoiceHappy();
    co_await Seconds(Longer);
    EndGreeting();
}

void ObslugaZachowania::EndGreeting() {
    // Both the routine and OnDisable come here. The flag lets only the first of them through, so
    // disabling him does not resume a tree that was paused for another reason.
    if (!std::exchange(greets, false)) return;
    if (const Ref<PathAgent> agent = object->Get<PathAgent>()) agent->stopped = false;
    if (BehaviorTreeSkr) BehaviorTreeSkr->ResumeTree();
}

void ObslugaZachowania::VoiceSomethingWrong() {
    Say(Sound_SomethingWrong);
    Gesture("Panics");
}

void ObslugaZachowania::Gadaj() {
    constexpr float Chats = 4;   // s
    if (Ref<CharacterFaceController> face = FaceOf(*object)) face->PlayReaction(CharacterFaceController::Expression::Talking, Chats);
    CrewConversationVoice::GetOrCreate(object)->Speak(Sound_Pogaduszki);
}

bool ObslugaZachowania::ShouldSuppressSmileIcon() const {
    if (Aboard() && (reactingToFire || WaitingForFireSafety || IsShipAttackActive())) return true;
    Ref<CharacterFaceController> face = FaceOf(*object);
    // Without a face his morale decides, with the same limit of 30 below which SetOdpowiedniaMina
    // makes him sad.
    return face ? face->HasSadOrScaredExpression() : ZalogantDataLoaded && ZalogantDataLoaded->Morale < 30;
}

// --- What happens aboard

bool ObslugaZachowania::Alive() const { return object->Active() && ZalogantDataLoaded && ZalogantDataLoaded->Zdrowie > 0; }

void ObslugaZachowania::CancelTalk() {
    if (Ref<CrewConversationApproach> approach = object->Get<CrewConversationApproach>()) approach->Cancel();
    if (Ref<CrewConversation> talk = object->Get<CrewConversation>()) talk->Cancel();
}

void ObslugaZachowania::OnShipFireAdded(const std::shared_ptr<ShipEvent>& event) {
    // The id is compared first, so that other events leave the flag alone. exchange then sets it
    // and turns away a fire event that comes while he already reacts.
    if (event->EventId != ShipEventGameplayBridge::FireEventId || std::exchange(reactingToFire, true)) return;
    CancelCalls("CelebrateFireExtinguished");
    CancelTalk();
    CallLater("ReactToFire", Random::Range(0.1f, 1.5f));
    // A second fright, about when the 3 s of horror from the first run out. The random delays keep
    // the crew from crying out all at once.
    CallLater("ReactToFire", Random::Range(3.1f, 5.5f));
}

// Whoever paused in his work looks up, and leaves if it burns where he is.
void ObslugaZachowania::ReactToFire() {
    if (!reactingToFire || !Alive()) return;
    constexpr float Horror = 3;   // s
    SetOdpowiedniaMina();
    VoiceSomethingWrong();
    if (Ref<CharacterFaceController> face = FaceOf(*object)) face->PlayReaction(CharacterFaceController::Expression::Scared, Horror);
    // Starts the work tree from its beginning, in the same state. Whoever eats, sleeps or talks
    // keeps to that, and whoever already waits for safety is not started again by the second call.
    if (!WaitingForFireSafety && dynamic_cast<StanPracuje*>(obecnyStan.get())) obecnyStan->WlaczZachowanie(*this);
}

void ObslugaZachowania::OnShipFireRemoved(const std::shared_ptr<ShipEvent>& event) {
    if (event->EventId != ShipEventGameplayBridge::FireEventId || !std::exchange(reactingToFire, false)) return;
    CancelCalls("ReactToFire");
    // The flag has fallen by now; before that the face would have turned sad again.
    SetOdpowiedniaMina();
}

void ObslugaZachowania::OnAllShipFiresExtinguished() {
    if (!Alive()) return;
    // Added directly and not by AddMorale, which would make a sound at once; the cheering follows
    // a little later. 97 becomes 100.
    ZalogantDataLoaded->Morale = Need(ZalogantDataLoaded->Morale + 5);
    // Only one celebration may wait, even if the fires go out twice in a short time.
    CancelCalls("CelebrateFireExtinguished");
    CallLater("CelebrateFireExtinguished", Random::Range(0.1f, 0.5f));
}

void ObslugaZachowania::CelebrateFireExtinguished() {
    // A new fire may have broken out during the delay.
    if (reactingToFire || !Alive()) return;
    SetOdpowiedniaMina();
    VoiceHappy();
    Ref<CharacterAnimationController> figure = object->Get<CharacterAnimationController>();
    if (figure && !figure->Stop) figure->PlayAnimation("Store_Happy", false);   // unless he sits or sleeps
}

void ObslugaZachowania::NowaCzescStatkuPostawiona(Ref<Room>) { CallLater("VoiceImpress", Random::Range(1.5f, 2.5f)); }
void ObslugaZachowania::OnScianaRozwalona(Ref<BoxLife>) { CallLater("VoiceSomethingWrong", Random::Range(0.8f, 1.5f)); }

void ObslugaZachowania::StartObronaStatku() {
    CallLater("VoiceSomethingWrong", Random::Range(0.1f, 1.5f));
    CallLater("VoiceSomethingWrong", Random::Range(3.1f, 5.5f));
    const bool defends = dynamic_cast<CrewStates::ObronaStatku*>(obecnyStan.get());   // the radar has called before
    // This closes a talk that lies on top, and the state that waited below it is dropped.
    if (Alive() && !defends) WczytajZachowanie("ObronaStatku_");
}

void ObslugaZachowania::FinishObronaStatku() {
    CallLater("VoiceHappy", Random::Range(0.1f, 0.5f));
    // He need not wait for the next look of the defence state. If he is tired by now, StanPracuje
    // sends him to sleep in its next Update.
    if (Alive()) WczytajZachowanie("StanPracuje_");
}

bool ObslugaZachowania::IsShipAttackActive() const { return Aboard() && ManagerEventowyNaStatku::ShipIsAttacked(); }

void ObslugaZachowania::UpdateAttackExpression() {
    bool attacked = IsShipAttackActive();
    if (attacked == appliedAttackFaceState) return;
    Ref<CharacterFaceController> face = FaceOf(*object);
    if (!face) return;
    face->SetShipAttackActive(attacked);
    // Noted only once a face has taken it; while there is none, each frame tries again.
    appliedAttackFaceState = attacked;
}
