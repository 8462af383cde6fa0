/*
 * Keeps the preferences in one map in memory, backed by a JSON file. Getters and setters reach the
 * map through Values(), which reads the file on first use; setters only mark it as changed, and
 * Flush writes it out. The flags `loaded`, `changed` and `unread` decide between them whether
 * Flush may write at all.
 */
#include "engine/data/Preferences.h"

#include <climits>
#include <cstdlib>
#include <variant>

#include "engine/data/DateTime.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/data/Map.h"

namespace {

const std::string FileName = "preferences.json";

using Value = std::variant<int, float, std::string>;
Map<std::string, Value> values;
bool loaded = false, changed = false;
bool unread = false;   // the file is damaged, and there is no copy of it yet

void KeepAside() {
    try {
        Files::CopyNew(FileName, FileName + ".corrupt-" + DateTime::UtcNow().Format("yyyyMMdd-HHmmss"));
        // Reached only when the copy was made; after a failure the flag stays up and Flush tries
        // again.
        unread = false;
    } catch (const FileError& problem) {
        Log::Exception(problem);
    }
}

Map<std::string, Value>& Values() {
    if (loaded) return values;
    // Set before reading, so that a damaged file is tried and reported once, not at every access.
    loaded = true;
    changed = unread = false;
    values.Clear();
    if (!Files::Exists(FileName)) return values;
    try {
        JsonText text = JsonText::Parse(Files::Read(FileName), FileName, JsonText::Dialect::Strict);
        for (auto [key, json] : text.Top().Members()) {
            // Key and strings are copied, as the views into `text` end with this block.
            Value& value = values[std::string(key)];
            // Whole numbers up to INT_MAX in size stay int; a larger one such as 3000000000
            // becomes a float.
            if (json.IsString()) value = std::string(json.AsString());
            else if (json.GetKind() == Json::Kind::Integer && std::abs(json.AsInt64()) <= INT_MAX) value = json.AsInt();
            else value = json.AsFloat();
        }
    } catch (const std::exception& error) {
        Log::Error("The preferences cannot be read and start anew; the old file is kept aside: " + std::string(error.what()));
        // Drops the entries that were read before the failure.
        values.Clear();
        unread = true;
        KeepAside();
    }
    return values;
}

template <class T>
void Store(const std::string& key, T value) {
    Value& stored = Values()[key];
    // A new entry starts as Value(), the int 0, so storing 0 under a new key looks like no change.
    // The comparison with Value() marks it as changed all the same. Values of different types are
    // never equal: 1.0f replaces a stored int 1.
    if (stored == Value(value)) return changed = changed || stored == Value(), void();
    stored = std::move(value);
    changed = true;
}

}

int Preferences::GetInt(const std::string& key, int otherwise) {
    const Value* value = Values().Find(key);
    const int* number = value ? std::get_if<int>(value) : nullptr;
    return number ? *number : otherwise;
}

float Preferences::GetFloat(const std::string& key, float otherwise) {
    const Value* value = Values().Find(key);
    if (!value) return otherwise;
    if (const float* number = std::get_if<float>(value)) return *number;
    const int* whole = std::get_if<int>(value);   // 1.0 stands in the file as 1
    return whole ? static_cast<float>(*whole) : otherwise;
}

std::string Preferences::GetString(const std::string& key, const std::string& otherwise) {
    const Value* value = Values().Find(key);
    const std::string* text = value ? std::get_if<std::string>(value) : nullptr;
    return text ? *text : otherwise;
}

void Preferences::SetInt(const std::string& key, int value) { Store(key, value); }
void Preferences::SetFloat(const std::string& key, float value) { Store(key, value); }
void Preferences::SetString(const std::string& key, const std::string& value) { Store(key, value); }

bool Preferences::Has(const std::string& key) { return Values().Contains(key); }
// Values() runs before `changed` is updated, which matters as a first load resets that flag.
void Preferences::Remove(const std::string& key) { changed |= Values().Remove(key); }

void Preferences::Flush() {
    if (!loaded || !changed) return;
    if (unread) KeepAside();
    if (unread) return;   // nothing is written over it
    JsonWriter text(true);
    text.StartObject();
    for (const auto& [key, value] : values) {
        text.Key(key);
        std::visit([&text](const auto& one) { text.Value(one); }, value);
    }
    text.EndObject();
    try {
        Files::CreateFolder("");
        // The new text goes to a second file that takes the old one's place only once complete, so
        // a failed write leaves the old preferences intact. `changed` is cleared last, so the next
        // Flush tries again after a failure.
        Files::Write(FileName + ".tmp", text.Text());
        Files::Flush(FileName + ".tmp");
        Files::Replace(FileName + ".tmp", FileName);
        changed = false;
    } catch (const FileError& error) {
        Log::Error("The preferences cannot be saved: " + std::string(error.what()));
    }
}

// The map keeps its old contents until Values() next clears and reloads it; until then Flush does
// nothing, as it checks `loaded`.
void Preferences::Forget() { loaded = false; }
