#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/progress/LeaderboardTracker.h"
#include "game/ui/windows/Standstill.h"

class Animator;
class AudioEvent_;
class CustomHorizontalLayoutGroup;
class FeedbackPlayer;
class GameOverLeaderboardPanel;
class Label;
class RectTransform;
class Sprite;

// The card at the end of a run: what he brings home, what his death cost, his bests. Aboard it tells that the ship can leap.
class GameOver_UI : public Component {
public:
    enum JakaKarta { GameOver, Sukcess, NewAreaUnlock };

    struct Cargo {
        Zasoby::ItemType type;
        int count, lost;
        Ref<Sprite> icon;    // of a perk
        std::string name;    // of that; a term
    };

    Ref<Object> PrefabTextIcon;                                  // a kind of goods and how many
    Ref<CustomHorizontalLayoutGroup> horizontalLayGroupCustom, more;   // their row, and what an upright screen has no room for there
    Ref<FeedbackPlayer> FeedbackOnSpamIkon;
    Ref<Label> TextTop, TextBot;
    Ref<Object> AnimRzeton, AnimPasek;                           // rays behind a winner; the band behind the goods
    Ref<RectTransform> upper;                                    // all that stands above the band
    Ref<Label> fall;                                             // what his death means for the trip
    Ref<Object> nextZone;                                        // its world, with its number
    Ref<Object> plaster;                                         // on his helmet
    Ref<Animator> captain;
    Ref<RectTransform> continueButton;
    Ref<Sprite> scorePanelFrameSprite;
    Ref<AudioEvent_> scoresRevealSound, newBestSound;

    std::vector<Cargo> DoZesp;                                   // still to be shown
    Ref<GameOverLeaderboardPanel> leaderboardPanel;
    LeaderboardResult leaderboardResult;
    JakaKarta JakaKartaJestem = GameOver;

    void BtnContinue();   // works once
    void UpdateLayoutElementS();
    void InvokeUnscaled(std::function<void()> method, float delay);   // s, real time

    void Start();
    void Update();
    void OnDestroy() { standstill.End(); }

private:
    void ChooseCard();
    void ShowTexts();
    void ShowCaptain();
    void CloseExpedition();
    void CountCargo();
    void AddPerks();
    void MakeRoom();
    void ShowCargo();
    void ShowNextIcon();
    void ShowScores();

    Standstill standstill;
    size_t inFirstRow = 0;
    float bandWidth = 0, secondRow = 0;   // canvas units; how high that is
    bool left = false;
};
