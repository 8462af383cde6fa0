#include <SDL_platform.h>

#include <cstring>
#include <string>

#include "engine/Engine.h"
#include "engine/scene/Scene.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/main/Tour.h"

// velmor                 the game
// velmor SCENE           another scene by its name in content/scenes
// velmor --phone [SCENE] as on a phone, with touch controls
// velmor --dev [SCENE]   shows developers where a frame's time goes
// velmor --tour FOLDER   off screen: visits the scenes of the tour and leaves a picture of each
int main(int count, char** arguments) {
    Engine::Options options;
#if defined(__ANDROID__) || defined(__IPHONEOS__)
    options.phone = true;
#endif
    std::string scene = GameLaunchFlow::LoadingSceneName;
    for (int i = 1; i < count; ++i) {
        if (std::strcmp(arguments[i], "--tour") == 0) return PlayTour(i + 1 < count ? arguments[i + 1] : "out/tour");
        if (std::strcmp(arguments[i], "--phone") == 0) options.phone = true;
        else if (std::strcmp(arguments[i], "--dev") == 0) options.development = true;
        else scene = arguments[i];
    }
    Engine::Start(options);
    if (!Scenes::Load(scene)) return 1;
    Engine::Run();
    return 0;
}
