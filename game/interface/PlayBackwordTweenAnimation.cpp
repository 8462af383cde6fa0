/*
 * Plays a set of tweens back together and, if asked, calls back once the longest has had its time.
 */
#include "game/interface/PlayBackwordTweenAnimation.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "game/interface/UITweener.h"

DESCRIBE(PlayBackwordTweenAnimation, AnimationsT, OdpaAkcje)

void PlayBackwordTweenAnimation::PlayBackWordAnimations(std::function<void()> NaKoniec) {
    float longest = 0;
    for (const Ref<UITweener>& one : AnimationsT) {
        // A Fade counts with duration, the others with BackWordDuration: a fade of 0.3 and a move
        // of 0.5 wait 0.5.
        longest = std::max(longest, one->animationType == UIAnimationTypes::Fade ? one->duration : one->BackWordDuration);
        one->Disable({});
    }
    if (!NaKoniec) return;
    NaKoniecT = std::move(NaKoniec);
    CallLater("OdpaAkcje", longest);
}

void PlayBackwordTweenAnimation::OdpaAkcje() {
    if (NaKoniecT) NaKoniecT();
}
