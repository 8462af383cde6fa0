#include "game/crew/mind/ObslugaZachowania.h"

#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterFaceController.h"
#include "game/combat/damage/Life.h"
#include "game/crew/mind/ManagerZadan.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/save/DataCr.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(ObslugaZachowania, BehaviorTreeSkr, ManagerZadanSO, KomunikatGlodu, KomunikatSpiacy, KomunikatUsmiech, KomunikatSmutek,
         KomunikatSpanie, KomunikatPoduszka, KomunikatGarnek, SoundHappy, SoundSorrow, SoundZly)

static float Need(float value) { return Clamp(value, 0.0f, 100.0f); }

void ObslugaZachowania::Start() {
    if (!ZalogantDataLoaded) return;
    _life = object->Get<Life>();
    _life->LifeMax = ZalogantDataLoaded->MaxZdrowie;
    _life->LifeT = ZalogantDataLoaded->Zdrowie;
    _life->HelthChange.Add(this, &ObslugaZachowania::HelthChangeD);
    if (ManagerZadanSO) {
        WczytajZachowanie(ZalogantDataLoaded->BhKtoryWykonuje.value_or(""));
        if (!obecnyStan) UstawStan<StanPracuje>();   // the saved one is unknown
    }
    SetOdpowiedniaMina();
}

void ObslugaZachowania::OnDestroy() {
    if (_life) _life->HelthChange.Remove(this, &ObslugaZachowania::HelthChangeD);
}

void ObslugaZachowania::HelthChangeD() {
    ZalogantDataLoaded->Zdrowie = _life->Life_();
    if (_life->Life_() <= 0) DataCr::instance->SaveDabeOLudku(*ZalogantDataLoaded->Name, ZalogantDataLoaded);
}

void ObslugaZachowania::Update() {
    std::shared_ptr<IStanZachowania> state = obecnyStan;   // it may replace itself
    if (state) state->Update(*this);
}

// --- What he does

void ObslugaZachowania::UstawStan(std::shared_ptr<IStanZachowania> newState) {
    if (std::shared_ptr<IStanZachowania> old = obecnyStan) old->WylaczZachowanie(*this);
    obecnyStan = newState;
    newState->WlaczZachowanie(*this);
}

void ObslugaZachowania::WczytajZachowanie(const std::string& name) {
    if (name == "StanPracuje_" || name == "IdzZaPlayerem" || name == "IdzRobWynalazki_") UstawStan<StanPracuje>();
    else if (name == "StanChceJesc_") UstawStan<StanChceJesc>();
    else if (name == "StanIdeSpac_") UstawStan<StanIdeSpac>();
    else Log::Error("Nie ma takiego zachowania " + name, this);
}

void ObslugaZachowania::WlaczZachowanieBH(const std::string& name) {
    Ref<TreeAsset> tree = ManagerZadanSO->GetByName(name);
    if (!tree) Log::Error("Nie ma takiego zachowania " + name, this);
    BehaviorTreeSkr->SetTree(tree);
    BehaviorTreeSkr->StartTree();
}

bool ObslugaZachowania::CanStartConversation() const {
    return ZalogantDataLoaded && ZalogantDataLoaded->Zdrowie > 0 && obecnyStan && !dynamic_cast<StanRozmowa*>(obecnyStan.get());
}

void ObslugaZachowania::TryStartConversation(const std::shared_ptr<StanRozmowa>& talk) {
    if (!CanStartConversation()) return;
    talk->Previous = std::exchange(obecnyStan, talk);
    talk->WlaczZachowanie(*this);
}

void ObslugaZachowania::FinishConversation(const std::shared_ptr<StanRozmowa>& talk) {
    if (obecnyStan != talk) return;
    std::shared_ptr<StanRozmowa> ended = talk;
    ended->WylaczZachowanie(*this);
    obecnyStan = ended->Previous;
}

// --- Needs

void ObslugaZachowania::Pracuje() {
    if (DataCr::instance->InstDataKlas->Level < 2) return;   // the first area is for learning
    ZalogantDataLoaded->Energia = Need(ZalogantDataLoaded->Energia - Time::Delta());
    ZalogantDataLoaded->Glod = Need(ZalogantDataLoaded->Glod + Time::Delta());
}

void ObslugaZachowania::AddOdpoczynek(float amount) { ZalogantDataLoaded->Energia = Need(ZalogantDataLoaded->Energia + amount); }
void ObslugaZachowania::Jedz(int amount) { ZalogantDataLoaded->Glod = Need(ZalogantDataLoaded->Glod - static_cast<float>(amount)); }

void ObslugaZachowania::AddMorale(float amount) {
    float& morale = ZalogantDataLoaded->Morale;
    if (amount < 0) Say(SoundZly);
    else if (amount > 0 && morale != 40) Say(morale > 40 ? SoundHappy : SoundSorrow);
    morale = Need(morale + amount);
    SetOdpowiedniaMina();
}

void ObslugaZachowania::AddMoraleZOpoznieniem(float amount, float delay) {
    if (object->Active()) StartRoutine(MoraleSoon(amount, delay));
}

Routine ObslugaZachowania::MoraleSoon(float amount, float delay) {
    co_await Seconds(delay);
    if (amount != 0) WlaczKomunikat(amount < 0 ? KomunikatSmutek : KomunikatUsmiech);
    co_await Seconds(1);
    AddMorale(amount);
}

// --- What he shows

void ObslugaZachowania::WlaczKomunikat(const Ref<FeedbackPlayer>& icon) {
    if (!icon) return;
    WylaczAllKomunikaty();
    icon->Play();
}

void ObslugaZachowania::WylaczAllKomunikaty() {
    for (const Ref<FeedbackPlayer>& icon : {KomunikatGlodu, KomunikatSpiacy, KomunikatUsmiech, KomunikatSmutek, KomunikatSpanie, KomunikatPoduszka, KomunikatGarnek}) {
        if (icon) icon->Stop();
    }
}

void ObslugaZachowania::SetOdpowiedniaMina() { SetOdpowiedniaMina(object->GetBelow<Animator>(), *ZalogantDataLoaded); }

void ObslugaZachowania::SetOdpowiedniaMina(const Ref<Animator>& figure, const ZalogantData& data) {
    using Expression = CharacterFaceController::Expression;
    float morale = data.Morale;
    if (Ref<CharacterFaceController> face = CharacterFaceController::GetOrCreate(figure)) {
        face->SetMood(morale < 30 ? Expression::Sad : morale <= 60 ? Expression::Neutral : morale <= 95 ? Expression::Happy : Expression::VeryHappy);
    }
}

void ObslugaZachowania::Say(const Ref<AudioEvent_>& voice) {
    if (voice) voice->PlayInPoz(object->Position(), 2, 1);
}
