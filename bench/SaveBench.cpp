/*
 * Compares the records' own ToJson and FromJson with readers and writers spelled out for this
 * data, and times a save through DataCr on the calling thread. LongGame supplies the same content
 * each time; overloads of Write and Read, picked by type, go down through it from WriteByHand and
 * ReadByHand. The handwritten pair covers just the two dictionaries that LongGame fills, so each
 * MB counter belongs to its benchmark's own text. A Write and its Read must agree on the member
 * names.
 */
#include <benchmark/benchmark.h>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <filesystem>

#include "bench/Running.h"
#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/object/Object.h"
#include "engine/object/Record.h"
#include "game/save/DataCr.h"
#include "game/save/records/ComposeObiekt.h"
#include "game/save/records/Dane_Miejsca.h"
#include "game/save/records/PlayerData.h"
#include "game/save/records/SpaceShip_Data.h"

// A saved game of 5 MB, written and read back: by the records' descriptions, and by hand with bare RapidJSON.

namespace {

// Number 100 of Kuchnia becomes Kuchnia(3.50, -100.00, 0.00)_, as 100 % 97 = 3. The whole number
// in second place keeps the names of one kind distinct, so no dictionary entry overwrites another.
std::string Name(const char* kind, int number) { return std::string(kind) + "(" + std::to_string(number % 97) + ".50, -" + std::to_string(number) + ".00, 0.00)_"; }

Shared<PlayerData> LongGame() {
    Shared<PlayerData> data = New;
    data->Reset();
    for (int p = 0; p < 8; ++p) {
        Shared<Dane_Miejsca> place = New;
        for (int i = 0; i < 2000; ++i) {
            std::string object = Name("Kuchnia", i);
            place->DictInt[object + "Poziom"] = i * 31;
            place->DictFloat[object + "Bateria"] = static_cast<float>(i) / 7;
            place->DictBool[object + "On"] = i % 3 == 0;
            // Remainders 0, 1 and 2 each add one entry of a rarer kind and 3 adds none, so a place
            // holds 6,000 + 1,500 = 7,500 entries and the eight places 60,000.
            if (i % 4 == 0) place->DictString[object + "Hazards"] = R"({"Version":1,"Cells":[{"X":1,"Y":2,"Heat":0.5}]})";
            if (i % 4 == 1) place->DictDatatTime[object + "Start"] = "03/07/2026 14:05:09";
            if (i % 4 == 2) *(place->ListDictInt[object + "Polka"] = New) = {1, 2, 3, 14, 14, 15, 3};
        }
        data->DaneMiescDict[Name("Miejsce", p)] = place;
        Shared<SpaceShip_Data> ship = New;
        for (int i = 0; i < 700; ++i) {
            Shared<ComposeObiekt> room = New;
            *room = {Name("Pokoj", i), "Pokoj", Vector3(static_cast<float>(i) * 1.7f, -3.25f), {}, {1, 1, 1}};
            ship->obiektyZespamowane->push_back(room);
        }
        data->SpaceShipDataDict[Name("Statek", p)] = ship;
    }
    return data;
}

// --- By hand

using Writer = rapidjson::Writer<rapidjson::StringBuffer>;

void Text(Writer& to, const std::string& text) { to.String(text.data(), static_cast<unsigned>(text.size())); }
void Write(Writer& to, int value) { to.Int(value); }
void Write(Writer& to, bool value) { to.Bool(value); }
// Widened to double, a float such as 1/7 takes more digits than it needs, but GetFloat narrows it
// back to the same value.
void Write(Writer& to, float value) { to.Double(value); }
// The function Text hides the type of that name in here, hence the leading colons. An unset value
// becomes null and so stays distinct from an empty string.
void Write(Writer& to, const ::Text& value) {
    if (value) Text(to, *value);
    else to.Null();
}
void Write(Writer& to, const List<int>& list) {
    to.StartArray();
    for (int one : list) to.Int(one);
    to.EndArray();
}
void Write(Writer& to, const Shared<ComposeObiekt>& o) {
    to.StartObject();
    to.Key("Name"), Text(to, o->Name);
    to.Key("PrefabName"), Text(to, o->PrefabName);
    to.Key("PositionX"), to.Double(o->PositionX);
    to.Key("PositionY"), to.Double(o->PositionY);
    to.Key("PositionZ"), to.Double(o->PositionZ);
    to.Key("RotationX"), to.Double(o->RotationX);
    to.Key("RotationY"), to.Double(o->RotationY);
    to.Key("RotationZ"), to.Double(o->RotationZ);
    to.Key("RotationW"), to.Double(o->RotationW);
    to.Key("ScaleX"), to.Double(o->ScaleX);
    to.Key("ScaleY"), to.Double(o->ScaleY);
    to.Key("ScaleZ"), to.Double(o->ScaleZ);
    to.EndObject();
}
// Declared early because a Dane_Miejsca holds dictionaries and a dictionary may hold a
// Dane_Miejsca: each needs the other.
template <class V>
void Write(Writer& to, const Dictionary<std::string, V>& map);
void Write(Writer& to, const Shared<Dane_Miejsca>& place) {
    to.StartObject();
    to.Key("DictInt"), Write(to, place->DictInt);
    to.Key("DictFloat"), Write(to, place->DictFloat);
    to.Key("DictBool"), Write(to, place->DictBool);
    to.Key("DictString"), Write(to, place->DictString);
    to.Key("DictDatatTime"), Write(to, place->DictDatatTime);
    to.Key("ListDictInt"), Write(to, place->ListDictInt);
    to.EndObject();
}
void Write(Writer& to, const Shared<SpaceShip_Data>& ship) {
    to.StartObject();
    to.Key("obiektyZespamowane");
    to.StartArray();
    for (const auto& room : ship->obiektyZespamowane) Write(to, room);
    to.EndArray();
    to.EndObject();
}
// The body stands after the other overloads because its inner call sees just those declared above
// it; lookup through an int or bool argument would not find them later.
template <class V>
void Write(Writer& to, const Dictionary<std::string, V>& map) {
    to.StartObject();
    for (const auto& [key, value] : map) {
        to.Key(key.data(), static_cast<unsigned>(key.size()));
        Write(to, value);
    }
    to.EndObject();
}

using Value = rapidjson::Value;
// Takes the stored length, so a zero character inside the text does not cut it short.
std::string Text(const Value& value) { return {value.GetString(), value.GetStringLength()}; }
void Read(const Value& from, int& value) { value = from.GetInt(); }
void Read(const Value& from, bool& value) { value = from.GetBool(); }
void Read(const Value& from, float& value) { value = from.GetFloat(); }
void Read(const Value& from, ::Text& value) {
    if (from.IsNull()) value.reset();
    else value = Text(from);
}
void Read(const Value& from, List<int>& list) {
    list = New;
    for (const Value& one : from.GetArray()) list->push_back(one.GetInt());
}
// Each member is looked up by name, so their order is free, but RapidJSON asserts that it is there
// and of the right type: a missing one does not fall back to a default.
void Read(const Value& from, Shared<ComposeObiekt>& o) {
    o = New;
    o->Name = Text(from["Name"]);
    o->PrefabName = Text(from["PrefabName"]);
    o->PositionX = from["PositionX"].GetFloat();
    o->PositionY = from["PositionY"].GetFloat();
    o->PositionZ = from["PositionZ"].GetFloat();
    o->RotationX = from["RotationX"].GetFloat();
    o->RotationY = from["RotationY"].GetFloat();
    o->RotationZ = from["RotationZ"].GetFloat();
    o->RotationW = from["RotationW"].GetFloat();
    o->ScaleX = from["ScaleX"].GetFloat();
    o->ScaleY = from["ScaleY"].GetFloat();
    o->ScaleZ = from["ScaleZ"].GetFloat();
}
template <class V>
void Read(const Value& from, Dictionary<std::string, V>& map);
void Read(const Value& from, Shared<Dane_Miejsca>& place) {
    place = New;
    Read(from["DictInt"], place->DictInt);
    Read(from["DictFloat"], place->DictFloat);
    Read(from["DictBool"], place->DictBool);
    Read(from["DictString"], place->DictString);
    Read(from["DictDatatTime"], place->DictDatatTime);
    Read(from["ListDictInt"], place->ListDictInt);
}
void Read(const Value& from, Shared<SpaceShip_Data>& ship) {
    ship = New;
    // The list first grows by an empty pointer, and Read then puts the new record into that place.
    for (const Value& room : from["obiektyZespamowane"].GetArray()) Read(room, ship->obiektyZespamowane->emplace_back());
}
template <class V>
void Read(const Value& from, Dictionary<std::string, V>& map) {
    // Indexing creates the entry and Read fills it through the reference; should a name come
    // twice, the later value wins.
    for (const auto& member : from.GetObject()) Read(member.value, map[Text(member.name)]);
}

std::string WriteByHand(const PlayerData& data) {
    rapidjson::StringBuffer buffer;
    Writer to(buffer);
    to.StartObject();
    to.Key("SpaceShipDataDict"), Write(to, data.SpaceShipDataDict);
    to.Key("DaneMiescDict"), Write(to, data.DaneMiescDict);
    to.EndObject();
    return {buffer.GetString(), buffer.GetSize()};
}

Shared<PlayerData> ReadByHand(const std::string& text) {
    rapidjson::Document document;
    // Leaves the text as it is, so the next iteration can parse it again. Read copies the strings
    // it keeps, so the result outlives the document.
    document.Parse(text.data(), text.size());
    Shared<PlayerData> data = New;
    Read(document["SpaceShipDataDict"], data->SpaceShipDataDict);
    Read(document["DaneMiescDict"], data->DaneMiescDict);
    return data;
}

void Sizes(benchmark::State& state, const std::string& text) { state.counters["MB"] = static_cast<double>(text.size()) / 1e6; }

}

static void WritingASavedGame(benchmark::State& state) {
    // Declared first and so destroyed last: the data is freed while the engine still runs.
    const Running game;
    Shared<PlayerData> data = LongGame();
    for (auto _ : state) benchmark::DoNotOptimize(ToJson(*data));
    Sizes(state, ToJson(*data));
}
BENCHMARK(WritingASavedGame)->Unit(benchmark::kMillisecond);

static void WritingASavedGameByHand(benchmark::State& state) {
    const Running game;
    Shared<PlayerData> data = LongGame();
    for (auto _ : state) benchmark::DoNotOptimize(WriteByHand(*data));
    Sizes(state, WriteByHand(*data));
}
BENCHMARK(WritingASavedGameByHand)->Unit(benchmark::kMillisecond);

static void ReadingASavedGame(benchmark::State& state) {
    const Running game;
    std::string text = ToJson(*LongGame());
    // The record tree is a temporary, so freeing it counts towards the time as well.
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<PlayerData>(text));
    Sizes(state, text);
}
BENCHMARK(ReadingASavedGame)->Unit(benchmark::kMillisecond);

static void ReadingASavedGameByHand(benchmark::State& state) {
    const Running game;
    std::string text = WriteByHand(*LongGame());
    for (auto _ : state) benchmark::DoNotOptimize(ReadByHand(text));
    Sizes(state, text);
}
BENCHMARK(ReadingASavedGameByHand)->Unit(benchmark::kMillisecond);

// What a save costs the frame it happens in; the disk is written by a thread of its own.
static void SavingOnTheMainThread(benchmark::State& state) {
    // An array and not a pointer to a literal, because mkdtemp writes the chosen name over the
    // X's; remove_all uses that name below.
    char folder[] = "/tmp/velmor-bench-XXXXXX";
    Log::lowest = Log::Kind::Warning;
    Engine::Start({.dataFolder = mkdtemp(folder), .hidden = true, .silent = true});
    Ref<DataCr> store = Object::Create("Store")->Add<DataCr>();
    store->InstDataKlas = LongGame();
    for (auto _ : state) {
        store->SaveZmienne(true);
        state.PauseTiming();
        // A failed save may be quick, so it is reported as an error instead of a time.
        if (!store->LastLocalSaveSucceeded()) state.SkipWithError("the save failed");
        state.ResumeTiming();
    }
    Engine::Stop();
    // Only after Engine::Stop, as a save may until then still be on its way to the folder.
    std::filesystem::remove_all(folder);
}
BENCHMARK(SavingOnTheMainThread)->Unit(benchmark::kMillisecond);
