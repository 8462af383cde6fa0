#include "game/interiors/rooms/WaysOut.h"

#include <algorithm>
#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "game/captain/UfoControll.h"
#include "game/captain/lander/Statek.h"
#include "game/interface/BeginnersHint.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"

DESCRIBE(DetonatorStatku, NaKoniecZycia, WysadzStatek)
DESCRIBE(Lotnisko, WarstwaGracza, PozycjaLadowania, Sign, WzywajSamolot, Explain, CallForHim)

void DetonatorStatku::NaKoniecZycia() {
    Actions::WysadzStatek.Raise();
    Actions::NiechStatekPodleciPodPlayera.Raise();
}

void DetonatorStatku::OnEnable() { DungeonCratorAcions::DungeonWasCreated_Yield2.Add(this, &DetonatorStatku::ShowToGuns); }

void DetonatorStatku::OnDisable() {
    DungeonCratorAcions::DungeonWasCreated_Yield2.Remove(this, &DetonatorStatku::ShowToGuns);
    std::erase(MyFunction::Shared()->EnemyListOutside, Ref<Object>(object));
}

void DetonatorStatku::ShowToGuns() {
    auto& targets = MyFunction::Shared()->EnemyListOutside;
    if (std::ranges::find(targets, Ref<Object>(object)) == targets.end()) targets.emplace_back(object);
}

void Lotnisko::OnTriggerBegin(const Contact& contact) {
    constexpr float RunsPast = 0.8f;   // s
    if (!Wykryty && WarstwaGracza.Has(contact.Layer())) CallLater("CallForHim", RunsPast);
}

void Lotnisko::OnTriggerStay(const Contact& contact) {
    constexpr float Anywhere = 5, Slow = 4, Beside = 1.2f;   // world units, units/s
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<UfoControll> hero = captain && contact.object && contact.object->IsBelow(*captain) ? captain->Get<UfoControll>() : nullptr;
    if (Wykryty && hero) hero->RequestInteractionAttraction(PozycjaLadowania->Position().XY(), Anywhere, Slow, Beside, 0.1f);
}

void Lotnisko::OnTriggerEnd(const Contact& contact) {
    if (WarstwaGracza.Has(contact.Layer())) CancelCalls("CallForHim");
}

void Lotnisko::CallForHim() {
    if (!std::exchange(Wykryty, true)) WzywajSamolot();
}

void Lotnisko::WzywajSamolot() {
    Log::Message("WzywajSamolot", this);
    if (Sign) Sign->SetActive(false);
    Actions::StatekLecNaLotnisko.Raise(this);
}

void Lotnisko::Explain() {
    constexpr int Lessons = 3;
    if (!Wykryty) TellABeginner("PadTold", "StandOnThePad", Lessons, 6, [] { return !Statek::HoldsCaptain(); });
}
