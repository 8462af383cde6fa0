/*
 * Turns described records into JSON and back by walking the fields of their Type, each field's
 * ValueType doing the work at its offset. RecordToJson and FillRecord handle whole texts,
 * WriteRecord and ReadRecord also records nested in them. The names given to ForgiveDamage decide
 * whether a JsonError stops at the record or goes on to the caller.
 */
#include "engine/object/Record.h"

#include <set>

#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/object/Type.h"
#include "engine/object/Value.h"

std::string RecordToJson(const Type& type, const void* record, bool indented) {
    JsonWriter text(indented);
    // Marks the record itself as open, so that a shared member leading back to it is left out
    // instead of being written without end.
    text.open.push_back(record);
    WriteRecord(type, record, text);
    return text.Take();
}

bool FillRecord(const Type& type, void* record, std::string json, const std::string& name) {
    JsonText text = JsonText::Parse(std::move(json), name, JsonText::Dialect::Strict);
    if (text.Top().IsNull()) return false;
    Reading reading;
    reading.file = name;
    // Makes nested records come back through ReadRecord too.
    reading.saved = true;
    ReadRecord(type, record, text.Top(), reading);
    return true;
}

void WriteRecord(const Type& type, const void* record, JsonWriter& to) {
    to.StartObject();
    for (const Field& field : type.fields) {
        const void* at = static_cast<const std::byte*>(record) + field.offset;
        if (type.leavesOut && type.leavesOut(record, field)) continue;
        if (field.value->shared && to.IsOpen(field.value->SharedTarget(at))) continue;
        to.Key(field.name);
        field.value->Write(to, at);
    }
    to.EndObject();
}

static std::set<std::string, std::less<>>& Forgiven() {
    // Made on first call, so static initialisers may already add names.
    static std::set<std::string, std::less<>> names;
    return names;
}

bool ForgiveDamage(std::string_view typeName) { return Forgiven().emplace(typeName), true; }

static void ReadMembers(const Type& type, void* record, const Json& from, Reading& reading) {
    size_t next = 0;   // members mostly come in the order in which they were written
    for (auto [key, json] : from.Members()) {
        // Tries the field after the last match first and searches by name when the order differs.
        // After a match at index 2 the next guess is 3; unknown keys leave the guess as it was.
        const Field* field = next < type.fields.size() && type.fields[next].name == key ? &type.fields[next] : type.FindField(key);
        if (!field) continue;
        next = static_cast<size_t>(field - type.fields.data()) + 1;
        if (!field->onlyWritten) field->value->Read(json, static_cast<std::byte*>(record) + field->offset, reading);
    }
}

void ReadRecord(const Type& type, void* record, const Json& from, Reading& reading) {
    if (!Forgiven().contains(type.name)) {
        ReadMembers(type, record, from, reading);
    } else {
        // Members read before the error keep their new values, and afterRead still runs below.
        try {
            ReadMembers(type, record, from, reading);
        } catch (const JsonError& problem) {
            Log::Warning("Part of a damaged " + std::string(type.name) + " is lost: " + problem.what());
        }
    }
    if (type.afterRead) type.afterRead(record);
}
