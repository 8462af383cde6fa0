/*
 * Lets a crew member greet a captain within reach: he stops, turns, smiles and speaks, then keeps
 * silent for the length of the pause.
 */
#include "game/crew/CrewGreeting.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CharacterFaceController.h"
#include "game/crew/CrewWalk.h"
#include "game/crew/ObslugaZachowania.h"
#include "game/presentation/AudioEvent_.h"
#include "game/save/MyFunction.h"

DESCRIBE(CrewGreeting, distance, pause, hello)

void CrewGreeting::Update() {
    Ref<Object> captain = MyFunction::Shared()->Player;
    if (Time::Now() < next || !captain || Distance(captain->Position(), object->Position()) > distance) return;
    Ref<ObslugaZachowania> host = object->Get<ObslugaZachowania>();
    // Asked before next is set, so that a captain who passes outside working hours doesn't use up
    // the pause. Without a state the cast gives null, too.
    if (!dynamic_cast<StanPracuje*>(host->obecnyStan.get())) return;
    next = Time::Now() + pause;
    constexpr float Long = 1.8f;
    // Walk and face share one duration, so he goes on when the smile ends.
    object->Get<CrewWalk>()->Pause(Long);
    Ref<CharacterAnimationController> figure = object->Get<CharacterAnimationController>();
    figure->SetKierunek(captain->Position().x < object->Position().x ? -1 : 1);
    if (figure->FaceController) figure->FaceController->PlayReaction(CharacterFaceController::Expression::TalkingHappy, Long);
    host->WlaczKomunikat(host->KomunikatUsmiech);
    host->Say(hello);
}
