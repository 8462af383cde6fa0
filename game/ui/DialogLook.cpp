/*
 * Gives the dialogs their theme before the first scene can show one.
 */
#include "engine/Engine.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/dialogs/themes/DialogTheme.h"

static const EngineHook useOurTheme(Engine::Moment::BeforeFirstScene, [] { Dialogs::Configure(Assets::Find<DialogTheme>("dialogs/Theme")); });
