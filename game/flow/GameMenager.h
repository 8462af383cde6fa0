#pragma once

#include <functional>
#include <string>

#include "engine/object/Component.h"
#include "game/items/Zasoby.h"

class Bool_Var;
class InGameUILoader;
class MyFunction;

// The game's flow: which state it is in, and whether the hero listens to the player.
class GameMenager : public Component {
public:
    enum class GameState {
        StronaGlowna,   // the space map is being loaded
        Menu,
        GamePlay,       // a place is being played
        Setings,
        MapaLeveli,     // the space map, opened from the ship
        MapaLeveliStartRozgrywki,
        MapaLeveliPrzejscieDoNextStaga,   // the space map, between two stages
        ShowOnlyKasa    // aboard the player's ship
    };

    static inline Ref<GameMenager> instance;
    static inline bool DebugPlaceBootstrapMode = false;   // the developers' lab is being opened

    GameState CurrentGameStateT = GameState::Menu;
    bool StopSterowanieZajacaaB = false;   // the hero is frozen
    bool DebugPlaceMode = false;           // runs inside the developers' lab
    Ref<MyFunction> MyFunctionSkr;
    Ref<Bool_Var> isTouching;              // a finger is on the screen
    Ref<Object> CameraPosrPoc_Disable;     // the post-processing camera

    // Windows, each a scene of its own
    Ref<InGameUILoader> GameOverUI, WindowTwoBtn_UI, UI_ShowInfoLoader, NeedMoney_UI, ComercialBreak_UI;
    bool OtwieramOknoBrakujeKasu = false;   // the shortage window is open or on its way
    bool ComercialBreakOpen = false;        // and so the ad break

    bool IsPlayerInputStopped() const { return StopSterowanieZajacaaB; }

    // --- Questions and messages (GameMenagerWindows.cpp). Texts are shown as they come; actions may be empty. False: a
    // message is open already, this one isn't shown and none of its actions runs.
    using Action = std::function<void()>;
    bool Window2ButtonsInfo(const std::string& Title, const std::string& Text, const std::string& BtnYestText,
                            const std::string& BtnNoText, Action OnYes, Action OnNo, Action onClosed);
    bool WindowWithTwoTextAndTwoButtons(const std::string& Title, const std::string& TextUp, const std::string& TextLeft,
                                        const std::string& TextRight, const std::string& BtnLeftText, const std::string& BtnRightText,
                                        Action OnLeft, Action OnRight);
    bool WindowThreTextAndOnaButtons(const std::string& Title, const std::string& TextUp, const std::string& TextLeft,
                                     const std::string& TextRight, const std::string& BtnLeftText, Action OnRight);
    bool WindowOneButtonOneText(const std::string& Title, const std::string& Text, const std::string& BtnRightText, Action OnYes);
    void OpenShowInfoOpisTop(const std::string& Text, bool Animuj);      // a short text at the top, with Animuj typed out
    void OpenShowInfoOpisMiddle(const std::string& Text, bool Animuj);
    void OpenShowInfoOpisDown(const std::string& Text, bool Animuj);
    void AskForRateApp() { AskForRateApp(nullptr); }
    void AskForRateApp(Action onFinished);   // when it is time for it; onFinished runs in every case
    void OknoExitGame();
    void TryOpenComercialBreak();            // when an interstitial is due

    void OnCreate() { instance = this; }
};
