/*
 * Passes the calls of animation clips on to the effects; one that isn't set is skipped.
 */
#include "game/crew/looks/FeedbackFromAnim.h"

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"

DESCRIBE(FeedbackFromAnim, Chrapanie, Jedzenie, Ziewanie, FFTfu, JedzenieF, ChrapanieF, ZiewanieF, Tfu)

void FeedbackFromAnim::Play(const Ref<FeedbackPlayer>& effect) {
    if (effect) effect->Play();
}
