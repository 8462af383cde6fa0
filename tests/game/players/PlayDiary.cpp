#include "tests/game/players/PlayDiary.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/interiors/Room.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "tests/game/players/KeenHands.h"

// "Kaktus_Pink(Clone)" is a "Kaktus_Pink".
static std::string Kind(const Ref<Object>& one) { return one ? one->name.substr(0, one->name.find('(')) : "?"; }

PlayDiary::PlayDiary() : start(Time::RealNow()) {
    auto listen = [this](auto& event, auto what) {
        auto token = event.Add(what);
        forget.push_back([&event, token] { event.Remove(token); });
    };
    listen(Actions::PlayerIsDead, [this](Ref<Object>) { Note("deaths"); });
    listen(Actions::PlayerGetHurth, [this] { Note("hits taken"); });
    listen(Actions::WrogZabity, [this](Ref<Object> enemy) {
        Note("kills");
        Note("killed " + Kind(enemy));
    });
    listen(Actions::NowaCzescStatkuPostawiona, [this](Ref<Room>) { Note("rooms built"); });
    listen(Actions::AlarmBroncieStatku, [this] { Note("attacks on the ship"); });
    listen(Actions::MisjaWykonana, [this](MissionsManager::MisionType) { Note("missions done"); });
    listen(Actions::ZasobZebranyPrzezStatek, [this](Ref<Object>) { Note("finds brought home"); });
    listen(Scenes::loaded, [this](Scene* scene, LoadMode) {
        if (scene->name == "Planeta") Note("planets");
        if (scene->name == "Kosmos_ObcyStatek") Note("pirate ships");
    });
}

PlayDiary::~PlayDiary() {
    for (const auto& one : forget) one();
}

void PlayDiary::Note(const std::string& what, float much) {
    first.try_emplace(what, static_cast<float>((Time::RealNow() - start) / 60));
    sum[what] += much;
}

void PlayDiary::Watch(const KeenHands& hands) {
    if (DataCr::instance && DataCr::instance->InstDataKlas) {
        const std::string area = "area " + std::to_string(DataCr::instance->InstDataKlas->Level);
        if (!first.contains(area)) Note(area);
    }
    if (hands.Wish() != lastWish) {
        lastWish = hands.Wish();
        waited = 0;
        stuckHere = false;
    }
    waited += Time::RealDelta();
    if (lastWish.starts_with("wait")) sum["minutes of waiting"] += Time::RealDelta() / 60;
    constexpr float Long = 90;
    if (waited < Long || stuckHere) return;
    stuckHere = true;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Vector3 at = captain ? captain->Position() : Vector3();
    std::ostringstream line;
    line << "minute " << std::round((Time::RealNow() - start) / 6) / 10 << ": " << lastWish << " at " << std::round(at.x) << ", " << std::round(at.y);
    stuck.push_back(line.str());
}

std::string PlayDiary::Line(int seed) const {
    std::ostringstream line;
    auto list = [&line](const char* name, const std::map<std::string, float>& values) {
        line << ", \"" << name << "\": {";
        const char* between = "";
        for (const auto& [what, value] : values) line << std::exchange(between, ", ") << '"' << what << "\": " << value;
        line << "}";
    };
    line << "{\"seed\": " << seed;
    list("first", first);
    list("sum", sum);
    line << ", \"stuck\": [";
    const char* between = "";
    for (const std::string& one : stuck) line << std::exchange(between, ", ") << '"' << one << '"';
    line << "]}";
    return line.str();
}
