#include <SDL_platform.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>

#include "engine/Engine.h"
#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"
#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/render/PackedPicture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/window/Window.h"
#include "game/flow/startup/GameLaunchFlow.h"

namespace {

std::string lastError;
bool refused = false;

// What keeps the game from being played stands before the player, too.
void Refuse(const std::string& why) {
    refused = true;
    Window::Tell(why);
    Engine::Quit();
}

// Large memory pages halve the time until the title is there. The C library reads the setting when a program begins.
void UseLargePages([[maybe_unused]] char** arguments) {
#ifdef __GLIBC__
    constexpr const char *Name = "GLIBC_TUNABLES", *LargePages = "glibc.malloc.hugetlb=1";
    const char* given = std::getenv(Name);
    if (!given) {
        setenv(Name, LargePages, 1);
        std::error_code none;
        execv(std::filesystem::read_symlink("/proc/self/exe", none).c_str(), arguments);   // lists of programs show the name in this path
    }
    if (!given || std::strcmp(given, LargePages) == 0) unsetenv(Name);   // a browser that the game opens needs none of it
#endif
}

void LeaveAtTheTitle() {
    Scenes::loaded.Add([](Scene* loaded, LoadMode) {
        if (loaded->name == GameLaunchFlow::MainMenuSceneName) Engine::Quit();   // behind this frame
    });
}

// Whether there is what nobody can play without.
bool CanBePlayed() {
    if (!Window::IsOpen()) return false;   // the log has told why
    for (const char* scene : {GameLaunchFlow::LoadingSceneName, GameLaunchFlow::MainMenuSceneName, GameLaunchFlow::GameplaySceneName}) {
        if (Scenes::CanLoad(scene)) continue;
        Log::Error("content/scenes/" + std::string(scene) + ".json is missing");
        return false;
    }
    try {
        if (Sprite::AnyPacked()) return Controllers::Ready();
        Log::Error("build/content/pictures.json: expected the game's pictures, there are none");
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
    return false;
}

}

constexpr const char* Usage =
    "Options: --phone (touch controls), --dev (the log, and where a frame's time goes), --until-title (leaves when the title has shown), or a scene of content/scenes";

int main(int count, char** arguments) {
    UseLargePages(arguments);
    Engine::Options options;
#if defined(__ANDROID__) || defined(__IPHONEOS__)
    options.phone = true;
#endif
    std::string scene = GameLaunchFlow::LoadingSceneName;
    for (int i = 1; i < count; ++i) {
        if (std::strcmp(arguments[i], "--phone") == 0) options.phone = true;
        else if (std::strcmp(arguments[i], "--dev") == 0) options.development = true;
        else if (std::strcmp(arguments[i], "--until-title") == 0) LeaveAtTheTitle();
        else if (arguments[i][0] != '-') scene = arguments[i];
        else {
            const bool help = std::strcmp(arguments[i], "--help") == 0 || std::strcmp(arguments[i], "-h") == 0;
            std::fprintf(help ? stdout : stderr, "%s\n", Usage);
            return help ? 0 : 1;
        }
    }
    Log::shown = options.development ? Log::Kind::Message : Log::Kind::Warning;
    if (!Files::ClaimFolder()) {   // two would write over each other's progress
        Log::Error(Language::Text("Already running"));
        Window::Tell(Language::Text("Already running"));
        return 1;
    }
    Log::AddHandler([](Log::Kind kind, const std::string& text) {
        if (kind >= Log::Kind::Error) lastError = text;
    });
    // One object that is missing is passed over. Where a whole scene is, nobody could do anything.
    Scenes::loaded.Add([](Scene* loaded, LoadMode mode) {
        if (mode == LoadMode::Alone && loaded->roots.empty()) Refuse(lastError);
    });
    Engine::Start(options);
    if (PackedPicture face; Window::IsOpen() && face.Read(Content::FullPath("alone/cards/face-captain.pixels"))) Window::SetIcon(face);
    if (CanBePlayed() && Scenes::Load(scene)) Engine::Run();
    else Refuse(lastError);
    return refused ? 1 : 0;
}
