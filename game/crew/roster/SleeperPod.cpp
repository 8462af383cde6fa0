/*
 * Ties a pod to the crew roster: a member already working in the pod's room means the sleeper has
 * left, so Start hides glass and figure. WakeUp creates that member, gives him the room, and sends
 * the figure upwards.
 */
#include "game/crew/roster/SleeperPod.h"

#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/roster/ZalogantData.h"
#include "game/interface/ShortTexts.h"
#include "game/progress/GameplayMilestones.h"
#include "game/save/DataCr.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(SleeperPod, room, thanks, glass, sleeper, voice, WakeUp)

void SleeperPod::Start() {
    // Without a loaded save there is no roster to compare with, and the pod stays closed.
    if (!DataCr::instance) return;
    for (const auto& [name, member] : DataCr::instance->InstDataKlas->DictMyZaloganci) {
        if (member->GdziePracuje != room) continue;
        glass->SetActive(false);
        sleeper->object->SetActive(false);
    }
}

void SleeperPod::WakeUp() {
    ZalogaManager::TrzoeNowegoZaloganta()->GdziePracuje = room;
    GameplayMilestones::Report(MilestoneKind::CapsuleDelivered);
    if (voice) voice->PlayInPoz(object->Position(), 2, 1);
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->WyswietlKomunikat(Language::Text(thanks), 6);
    if (const Ref<PlayerVoiceManager>& captain = PlayerVoiceManager::instance) captain->PlayZOpoznieniem(captain->newZalogantList, 1.7f);
    sleeper->Play("Fall");
    if (Ref<Object> jets = sleeper->object->FindChild("Jets")) jets->SetActive(true);
    constexpr float Away = 14, Long = 1.8f;
    // Height is relative to where he lies: from y = 3 he ends at 17. Destroy waits the same 1.8 s,
    // so he vanishes as the flight ends.
    Tweens::MoveY(sleeper->object, sleeper->object->Position().y + Away, Long).SetEase(Ease::InQuad);
    Destroy(sleeper->object, Long);
}
