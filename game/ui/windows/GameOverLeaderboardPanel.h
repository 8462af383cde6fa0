#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/object/Component.h"
#include "game/progress/LeaderboardTracker.h"

class AudioEvent_;
class Label;
class OpacityGroup;
class RectTransform;
class Sprite;

// On the card of a won run: how many enemies he beat, and the best of all runs. It takes the place of the button, which lies further down.
class GameOverLeaderboardPanel : public Component {
public:
    // Invisible until Reveal. Its texts look like `textTemplate`.
    static Ref<GameOverLeaderboardPanel> Create(Ref<RectTransform> parent, Ref<RectTransform> continueButton, Ref<Sprite> frameSprite, Ref<Label> textTemplate,
                                                const LeaderboardResult& result);
    void Reveal(Ref<AudioEvent_> revealSound, Ref<AudioEvent_> newBestSound);   // once
    void SetBeastwatchWorldRank(std::optional<int64_t> rank);

private:
    void AddScore(const Ref<Label>& textTemplate);
    void ShowNewBest(const Ref<AudioEvent_>& sound);
    std::string BestText() const;

    Ref<OpacityGroup> canvasGroup;
    Ref<Label> title, subtitle;
    LeaderboardResult result;
    bool revealed = false;
};
