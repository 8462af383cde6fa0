/*
 * Writes each product event to the log as its name and one JSON object, and answers readiness
 * checks through Answers.
 */
#include "engine/services/Analytics.h"

#include "engine/Engine.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"

static const EngineHook clear(Engine::Moment::ClearState, [] { Analytics::standIn = StandIn::Works; });

void Analytics::CheckReady(std::function<void(bool)> answer) {
    // Silence is decided at the call, readiness only when the answer is delivered.
    if (standIn != StandIn::Silent) Answers::Later([answer] { answer(standIn == StandIn::Works); });
}

void Analytics::LogEvent(const std::string& name, const Parameters& parameters) {
    JsonWriter json;
    json.StartObject();
    for (const auto& [key, value] : parameters) {
        json.Key(key);
        std::visit([&](const auto& one) { json.Value(one); }, value);
    }
    json.EndObject();
    Log::Message("analytics: " + name + " " + json.Text());
}
