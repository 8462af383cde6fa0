#include "game/flow/GameMenager.h"

#include "engine/object/Describe.h"
#include "game/flow/interface/InGameUILoader.h"
#include "game/flow/values/Values.h"
#include "game/save/MyFunction.h"

DESCRIBE_ENUM(GameMenager::GameState, StronaGlowna, Menu, GamePlay, Setings, MapaLeveli, MapaLeveliStartRozgrywki,
              MapaLeveliPrzejscieDoNextStaga, ShowOnlyKasa)
DESCRIBE(GameMenager, MyFunctionSkr, isTouching, CameraPosrPoc_Disable, GameOverUI, WindowTwoBtn_UI, UI_ShowInfoLoader, NeedMoney_UI, ComercialBreak_UI)
