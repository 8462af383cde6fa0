#pragma once

#include "engine/object/Component.h"

class FeedbackPlayer;

// Beside the animator of a figure: its clips call these when he chews, snores, yawns and spits.
class FeedbackFromAnim : public Component {
public:
    Ref<FeedbackPlayer> Chrapanie, Jedzenie, Ziewanie, FFTfu;   // snoring, eating, yawning, spitting

    void JedzenieF() { Play(Jedzenie); }
    void ChrapanieF() { Play(Chrapanie); }
    void ZiewanieF() { Play(Ziewanie); }
    void Tfu() { Play(FFTfu); }

private:
    static void Play(const Ref<FeedbackPlayer>& effect);
};
