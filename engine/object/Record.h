#pragma once

#include <string>
#include <string_view>

#include "engine/data/Shared.h"
#include "engine/object/Type.h"

class Json;
class JsonWriter;
class Reading;

// Described records as JSON text and back, the way saved games hold them: members in the order of the DESCRIBE line.

std::string RecordToJson(const Type& type, const void* record, bool indented = false);
// False when the text is null. Members that it lacks keep their values, unknown ones are ignored; anything else that is
// wrong throws a JsonError.
bool FillRecord(const Type& type, void* record, std::string json, const std::string& name);

// A damaged record of this type makes nothing else unreadable: it keeps what could be read of it, and a warning tells the rest.
// Always true, so that a constant can say so once.
bool ForgiveDamage(std::string_view typeName);

// The same for a part of a larger text.
void WriteRecord(const Type& type, const void* record, JsonWriter& to);
void ReadRecord(const Type& type, void* record, const Json& from, Reading& reading);

template <class T>
std::string ToJson(const T& record, bool indented = false) {
    return RecordToJson(TypeOf<T>(), &record, indented);
}

// Absent when the text is null. `name` is what errors call the text.
template <class T>
Shared<T> FromJson(std::string json, const std::string& name = "JSON") {
    Shared<T> record = Shared<T>::New();
    if (!FillRecord(TypeOf<T>(), &*record, std::move(json), name)) return nullptr;
    return record;
}
