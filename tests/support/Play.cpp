#include "tests/support/Play.h"

#include <cstdlib>
#include <filesystem>

#include "engine/data/Log.h"

Play::Play(std::string_view scene, Engine::Options options) {
    options.hidden = options.silent = true;
    if (options.seed == 0) options.seed = 1;
    if (options.dataFolder.empty()) {
        std::string pattern = (std::filesystem::temp_directory_path() / "velmor-test-XXXXXX").string();
        options.dataFolder = mkdtemp(pattern.data());
    }
    logToken = Log::AddHandler([this](Log::Kind kind, const std::string& text) {
        if (kind != Log::Kind::Message) log.push_back(text);
    });
    Engine::Start(options);
    if (scene.empty()) return;
    Scenes::Load(scene);
    Frame();
}

Play::~Play() {
    Engine::Stop();
    Log::RemoveHandler(logToken);
    const std::string& folder = Engine::GivenOptions().dataFolder;
    if (folder.find("velmor-test-") != std::string::npos) std::filesystem::remove_all(folder);
}

void Play::Frame(float seconds) { Engine::Frame(seconds); }

void Play::Run(float seconds) {
    for (int left = RoundToInt(seconds * 60); left > 0; --left) Frame();
}

bool Play::RunUntil(const std::function<bool()>& condition, float mostSeconds) {
    for (int left = RoundToInt(mostSeconds * 60); left > 0; --left) {
        if (condition()) return true;
        Frame();
    }
    return condition();
}

bool Play::LogHas(std::string_view part) const {
    for (const std::string& line : log) {
        if (line.find(part) != std::string::npos) return true;
    }
    return false;
}
