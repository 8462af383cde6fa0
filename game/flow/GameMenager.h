#pragma once

#include "engine/object/Component.h"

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
    Ref<InGameUILoader> GameOverUI;

    bool IsPlayerInputStopped() const { return StopSterowanieZajacaaB; }

    void OnCreate() { instance = this; }
};
