/*
 * Implements how single values are copied, written to JSON and read back, one ValueType per kind
 * of value: simple ones, enumerations, records, lists, references and authored events. Records and
 * lists hand the work on to the types of their parts. References to objects and authored events
 * cannot always be settled while reading, so they queue themselves in Reading::Later, and
 * Reading::Finish resolves them afterwards, relative to the object that held them. Redirect is the
 * counterpart for copied trees: it turns references to originals into references to their copies.
 */
#include "engine/object/Value.h"

#include <charconv>
#include <cstring>
#include <typeindex>
#include <unordered_map>

#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/object/Asset.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Object.h"
#include "engine/object/Record.h"
#include "engine/object/ValueTemplates.h"
#include "engine/scene/ObjectFile.h"
#include "engine/scene/Scene.h"

// --- Numbers, texts, vectors, colours

namespace {

// Lets authored arrays be shorter than the value: [1, 2] read as a Vector3 gets 0 for z.
float Part(const Json& json, size_t index, float otherwise) {
    return index < json.Size() ? json.At(index).AsFloat() : otherwise;
}

void WriteParts(JsonWriter& to, std::initializer_list<float> parts) {
    to.StartArray();
    for (float part : parts) to.Value(part);
    to.EndArray();
}

// "#rrggbb" or "#rrggbbaa", or three or four parts from 0 up.
Color ReadColor(const Json& json) {
    // Missing parts are 1, so [1, 0, 0] is an opaque red.
    if (!json.IsString()) return {Part(json, 0, 1), Part(json, 1, 1), Part(json, 2, 1), Part(json, 3, 1)};
    std::string_view text = json.AsString();
    uint32_t value = 0;
    bool good = text.size() == 7 || text.size() == 9;
    // The digits must reach exactly to the end, so "#12345g" is refused. The length is checked
    // first, which keeps the start behind the '#' inside the text.
    if (good) good = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16).ptr == text.data() + text.size();
    if (!good || text[0] != '#') throw JsonError(json, "a colour is \"#rrggbb\" or \"#rrggbbaa\"");
    if (text.size() == 7) return Color::Hex(value);
    // "#ff000080" is read as 0xff000080: shifted by 8 it leaves the colour 0xff0000, and the last
    // byte, 128, becomes an alpha of about 0.5.
    return Color::Hex(value >> 8, static_cast<float>(value & 255) / 255);
}

template <class T>
void WriteSimple(JsonWriter& to, const T& v) {
    // The integer cases come last and widen to 64 bits, so that 8-bit types are written as numbers
    // and large unsigned values keep their size. Color32 is written as the four parts of a Color.
    if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        if (v) to.Value(std::string_view(*v));
        else to.Null();
    } else if constexpr (std::is_same_v<T, std::string>) to.Value(std::string_view(v));
    else if constexpr (std::is_same_v<T, Vector2>) WriteParts(to, {v.x, v.y});
    else if constexpr (std::is_same_v<T, Vector3>) WriteParts(to, {v.x, v.y, v.z});
    else if constexpr (std::is_same_v<T, Vector4> || std::is_same_v<T, Quaternion>) WriteParts(to, {v.x, v.y, v.z, v.w});
    else if constexpr (std::is_same_v<T, Rect>) WriteParts(to, {v.x, v.y, v.width, v.height});
    else if constexpr (std::is_same_v<T, Color>) WriteParts(to, {v.r, v.g, v.b, v.a});
    else if constexpr (std::is_same_v<T, Color32>) WriteSimple(to, Color(v));
    else if constexpr (std::is_same_v<T, Cell>) {
        to.StartArray();
        for (int part : {v.x, v.y, v.z}) to.Value(part);
        to.EndArray();
    } else if constexpr (std::is_same_v<T, bool> || std::is_floating_point_v<T>) to.Value(v);
    else if constexpr (std::is_unsigned_v<T>) to.Value(static_cast<uint64_t>(v));
    else to.Value(static_cast<int64_t>(v));
}

template <class T>
void ReadSimple(const Json& json, T& v) {
    // Null means no text for an optional string, but an empty text for a plain one.
    if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        if (json.IsNull()) v.reset();
        else v = std::string(json.AsString());
    } else if constexpr (std::is_same_v<T, std::string>) v = json.IsNull() ? std::string() : std::string(json.AsString());
    else if constexpr (std::is_same_v<T, bool>) v = json.AsBool();
    else if constexpr (std::is_same_v<T, float>) v = json.AsFloat();
    else if constexpr (std::is_same_v<T, double>) v = json.AsDouble();
    else if constexpr (std::is_same_v<T, Vector2>) v = {Part(json, 0, 0), Part(json, 1, 0)};
    else if constexpr (std::is_same_v<T, Vector3>) v = {Part(json, 0, 0), Part(json, 1, 0), Part(json, 2, 0)};
    else if constexpr (std::is_same_v<T, Vector4>) v = {Part(json, 0, 0), Part(json, 1, 0), Part(json, 2, 0), Part(json, 3, 0)};
    else if constexpr (std::is_same_v<T, Rect>) v = {Part(json, 0, 0), Part(json, 1, 0), Part(json, 2, 0), Part(json, 3, 0)};
    else if constexpr (std::is_same_v<T, Quaternion>) {
        // Four parts as written; an angle about z or three Euler angles as authored.
        if (!json.IsArray()) v = Quaternion::AroundZ(json.AsFloat());
        else if (json.Size() == 3) v = Quaternion::Euler(Part(json, 0, 0), Part(json, 1, 0), Part(json, 2, 0));
        else v = {Part(json, 0, 0), Part(json, 1, 0), Part(json, 2, 0), Part(json, 3, 1)};
    } else if constexpr (std::is_same_v<T, Color> || std::is_same_v<T, Color32>) v = ReadColor(json);
    else if constexpr (std::is_same_v<T, Cell>) {
        // The first two parts are read without a fallback; z alone may be missing and is then 0.
        v = {json.At(0).AsInt(), json.At(1).AsInt(), json.Size() > 2 ? json.At(2).AsInt() : 0};
    } else {
        int64_t number = json.AsInt64();
        // Converts there and back to see whether the number fits: 300 as uint8_t becomes 44, which
        // is not 300, and -1 as uint32_t comes back as 4294967295, so both are refused.
        if (!std::is_same_v<T, uint64_t> && static_cast<int64_t>(static_cast<T>(number)) != number) {
            throw JsonError(json, "the number is too large here");
        }
        v = static_cast<T>(number);
    }
}

template <class T>
class Simple : public ValueType {
public:
    // Trivially copyable types are marked plain, which lets lists copy them as one block and
    // authored events keep them in raw memory.
    Simple() : ValueType(typeid(T), sizeof(T), std::is_trivially_copyable_v<T>) {}
    void Copy(void* to, const void* from) const override { At(to) = At(from); }
    void Write(JsonWriter& to, const void* value) const override { WriteSimple(to, At(value)); }
    void Read(const Json& from, void* value, Reading&) const override { ReadSimple(from, At(value)); }
    // Map keys are texts in JSON, so strings stand as they are and integers in decimal; other
    // types go to the base, which throws.
    std::string KeyText(const void* value) const override {
        if constexpr (std::is_same_v<T, std::string>) return At(value);
        else if constexpr (std::is_integral_v<T>) return std::to_string(At(value));
        else return ValueType::KeyText(value);
    }
    void ReadKey(std::string_view text, void* value) const override {
        // from_chars leaves the value untouched when the text does not begin with a number. It
        // takes no bool, hence the exception.
        if constexpr (std::is_same_v<T, std::string>) At(value) = text;
        else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) std::from_chars(text.data(), text.data() + text.size(), At(value));
        else ValueType::ReadKey(text, value);
    }

private:
    static T& At(void* value) { return *static_cast<T*>(value); }
    static const T& At(const void* value) { return *static_cast<const T*>(value); }
};

}

template <SimpleValue T>
const ValueType& SimpleValueType() {
    // One instance for each T, so its address can be kept for the whole run.
    static const Simple<T> type;
    return type;
}

// The template's body is visible in this file alone, so a simple type missing from this list fails
// to link where it is used.
#define SIMPLE(T) template const ValueType& SimpleValueType<T>();
SIMPLE(bool) SIMPLE(int8_t) SIMPLE(uint8_t) SIMPLE(int16_t) SIMPLE(uint16_t) SIMPLE(int32_t) SIMPLE(uint32_t)
SIMPLE(int64_t) SIMPLE(uint64_t) SIMPLE(float) SIMPLE(double) SIMPLE(std::string) SIMPLE(std::optional<std::string>)
SIMPLE(Vector2) SIMPLE(Vector3) SIMPLE(Vector4) SIMPLE(Cell) SIMPLE(Color) SIMPLE(Color32) SIMPLE(Rect) SIMPLE(Quaternion)
#undef SIMPLE

std::string ValueType::KeyText(const void*) const { throw std::logic_error("This type cannot be the key of a map in a file"); }
void ValueType::ReadKey(std::string_view, void*) const { throw std::logic_error("This type cannot be the key of a map in a file"); }

// --- Enumerations: numbers in saved games, names in what people write

namespace {

std::unordered_map<std::type_index, std::vector<std::pair<std::string, int>>>& Enumerators() {
    // Made on first use, so enumerations can be described from static initialisers in any order.
    static std::unordered_map<std::type_index, std::vector<std::pair<std::string, int>>> enumerators;
    return enumerators;
}

}

// Names and values are paired by position: "Idle, Run" with {0, 5} makes Idle 0 and Run 5.
// Describing the same enumeration again adds to its list.
void DescribeEnum(const std::type_info& cpp, std::string_view names, std::vector<int> values) {
    auto& list = Enumerators()[cpp];
    for (int value : values) {
        size_t comma = std::min(names.find(','), names.size());
        std::string_view name = names.substr(0, comma);
        while (name.starts_with(' ')) name.remove_prefix(1);
        list.emplace_back(name, value);
        names.remove_prefix(std::min(comma + 1, names.size()));
    }
}

// When two names share a value, the first described wins. A value without a name comes out as its
// decimal number.
std::string EnumName(const std::type_info& type, int value) {
    for (const auto& [name, number] : Enumerators()[type]) {
        if (number == value) return name;
    }
    return std::to_string(value);
}

std::optional<int> EnumValueOf(const std::type_info& type, std::string_view wanted) {
    for (const auto& [name, number] : Enumerators()[type]) {
        if (name == wanted) return number;
    }
    return {};
}

// Copies the enumeration's bytes into the low end of a 64-bit number, which takes a little-endian
// machine, and then extends the sign. A one-byte -1 arrives as 255; shifted up by 56 bits and back
// down by 56 it is -1 again.
int64_t EnumValue::Get(const void* value) const {
    int64_t number = 0;
    std::memcpy(&number, value, size);
    int unused = 64 - static_cast<int>(size) * 8;
    return static_cast<int64_t>(static_cast<uint64_t>(number) << unused) >> unused;
}

// Stores the low `size` bytes, so a number from Get goes back as the same bytes.
void EnumValue::Set(void* value, int64_t number) const { std::memcpy(value, &number, size); }
void EnumValue::Copy(void* to, const void* from) const { std::memcpy(to, from, size); }
void EnumValue::Write(JsonWriter& to, const void* value) const { to.Value(Get(value)); }

void EnumValue::Read(const Json& from, void* value, Reading&) const {
    // Numbers are taken as they are, without a check that the enumeration has such a value; names
    // must be known.
    if (!from.IsString()) return Set(value, from.AsInt64());
    if (std::optional<int> number = EnumValueOf(cpp, from.AsString())) return Set(value, *number);
    throw JsonError(from, "unknown name \"" + std::string(from.AsString()) + "\"");
}

std::string EnumValue::KeyText(const void* value) const { return std::to_string(Get(value)); }

void EnumValue::ReadKey(std::string_view text, void* value) const {
    // Names come first, then decimal numbers as KeyText writes them. A text that is neither gives
    // 0.
    if (std::optional<int> named = EnumValueOf(cpp, text)) return Set(value, *named);
    int64_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    Set(value, number);
}

// --- Records

const Type& RecordValue::GetType() const {
    // Looked up on first use and not on construction, because a look-up closes the type registry,
    // which has to wait until all static initialisers have run.
    if (!type) type = &Type::Of(cpp);
    return *type;
}

// Copies the described fields alone; any other member of the target keeps what it had.
void RecordValue::Copy(void* to, const void* from) const {
    for (const Field& field : GetType().fields) {
        field.value->Copy(static_cast<std::byte*>(to) + field.offset, static_cast<const std::byte*>(from) + field.offset);
    }
}

void RecordValue::Redirect(void* value) const {
    for (const Field& field : GetType().fields) {
        // Skips fields without references, so that copying a tree does not walk through plain
        // data.
        if (field.value->refers) field.value->Redirect(static_cast<std::byte*>(value) + field.offset);
    }
}

void RecordValue::Write(JsonWriter& to, const void* value) const { WriteRecord(GetType(), value, to); }

void RecordValue::Read(const Json& from, void* value, Reading& reading) const {
    // Saved games and authored files have different readers; the flag set at the start of the
    // reading decides for nested records as well.
    if (reading.saved) ReadRecord(GetType(), value, from, reading);
    else ReadFields(GetType(), value, from, reading);
}

// --- Lists

void AnyListValue::Copy(void* to, const void* from) const {
    size_t count = Count(from);
    // Before First is asked for, since resizing may move the elements.
    SetCount(to, count);
    auto* target = static_cast<std::byte*>(First(to));
    auto* source = static_cast<std::byte*>(First(const_cast<void*>(from)));
    if (element.plain) {
        // An empty list may have no storage, and memcpy must not get a null pointer even for 0
        // bytes.
        if (count > 0) std::memcpy(target, source, count * element.size);
        return;
    }
    for (size_t i = 0; i < count; ++i) element.Copy(target + i * element.size, source + i * element.size);
}

void AnyListValue::Redirect(void* value) const {
    if (!element.refers) return;
    auto* first = static_cast<std::byte*>(First(value));
    for (size_t i = 0; i < Count(value); ++i) element.Redirect(first + i * element.size);
}

void AnyListValue::Write(JsonWriter& to, const void* value) const {
    to.StartArray();
    auto* first = static_cast<std::byte*>(First(const_cast<void*>(value)));
    for (size_t i = 0, count = Count(value); i < count; ++i) {
        const void* one = first + i * element.size;
        // A shared element that is being written further out is skipped, not written as null, so
        // the array may come out shorter than the list.
        if (!element.shared || !to.IsOpen(element.SharedTarget(one))) element.Write(to, one);
    }
    to.EndArray();
}

void AnyListValue::Read(const Json& from, void* value, Reading& reading) const {
    // Going through 0 lets a list that can shrink make its elements anew; otherwise members that
    // the text lacks would keep values of the old elements.
    SetCount(value, 0);
    SetCount(value, from.Size());
    auto* at = static_cast<std::byte*>(First(value));
    // What the list really has room for, which may differ from the size asked for. With room for 3
    // and four items in the text, the fourth is ignored; with two items, the last place is not
    // read into.
    size_t room = Count(value);
    for (Json one : from.Items()) {
        if (room-- == 0) break;   // an array of fixed length
        element.Read(one, at, reading);
        at += element.size;
    }
}

void VectorValue<bool>::Copy(void* to, const void* from) const {
    *static_cast<std::vector<bool>*>(to) = *static_cast<const std::vector<bool>*>(from);
}

void VectorValue<bool>::Write(JsonWriter& to, const void* value) const {
    // std::vector<bool> packs its elements into bits, so they have no addresses that the general
    // list code could step through.
    to.StartArray();
    for (bool one : *static_cast<const std::vector<bool>*>(value)) to.Value(one);
    to.EndArray();
}

void VectorValue<bool>::Read(const Json& from, void* value, Reading&) const {
    auto& list = *static_cast<std::vector<bool>*>(value);
    list.clear();
    for (Json one : from.Items()) list.push_back(one.AsBool());
}

// --- References

void Reading::Later(const ValueType& type, void* value, const Json& json) { waiting.push_back({&type, value, json, holder}); }

void Reading::Finish() {
    // The queue is taken out first, because resolving may queue more; such entries wait for the
    // next Finish.
    for (const Waiting& one : std::exchange(waiting, {})) {
        // Paths are relative to the object that was being read when the value was queued, not to
        // the last one read.
        holder = one.holder;
        // Caught for each entry, so that a bad reference costs itself and the others are still
        // resolved.
        try {
            one.type->Resolve(one.json, one.value, *this);
        } catch (const JsonError& error) {
            Complain(one.json, error.what());
        }
    }
}

void Reading::Complain(const Json& at, const std::string& what) const {
    ++complaints;
    // An error from further inside brings its own, more exact place along.
    size_t inner = what.find(file + ":"), end = inner == std::string::npos ? inner : what.find(": ", inner);
    // For the file "a.json" and the message "in x a.json:12: bad", `inner` is where "a.json:12: "
    // starts and `end` is the colon that closes it. That piece moves to the front, giving
    // "a.json:12: in x bad". Without such a place inside, the line of `at` is put in front.
    if (end == std::string::npos) Log::Error(file + ":" + std::to_string(at.Line()) + ": " + what);
    else Log::Error(what.substr(inner, end + 2 - inner) + what.substr(0, inner) + what.substr(end + 2));
}

static constexpr std::string_view TemplateMark = "template:";

// References of all types lie alike in memory.
void AnyRefValue::Copy(void* to, const void* from) const {
    *static_cast<Ref<std::byte>*>(to) = *static_cast<const Ref<std::byte>*>(from);
}

// Works while a tree is being copied, when each original knows its copy. A reference to something
// outside the tree finds no twin and goes on pointing to the same target.
void AnyRefValue::Redirect(void* value) const {
    auto& ref = *static_cast<Ref<std::byte>*>(value);
    if (!ref.Alive()) return;
    // The slot leads to the start of the whole entity, whereas `target` may point to an interface
    // somewhere inside it.
    Entity* source = Living::entities[ref.slot];
    Entity* twin = Living::Twin(*source);
    if (!twin) return;
    // Both are of one type, so the part that the reference leads to lies at the same distance.
    ref.target = reinterpret_cast<std::byte*>(twin) + (ref.target - reinterpret_cast<std::byte*>(source));
    // Slot and id must change along with the target, since Alive compares them and would otherwise
    // follow the life of the original.
    ref.slot = Living::Slot(*twin);
    ref.id = twin->Id();
}

void AnyRefValue::Write(JsonWriter& to, const void* value) const {
    const Entity* target = Target(value);
    // A dynamic_cast of null is null, so an empty reference falls through all cases and is written
    // as null.
    auto* component = dynamic_cast<const Component*>(target);
    auto* object = component ? component->object : dynamic_cast<const Object*>(target);
    // A component is written by the template name of its object; which component it was follows
    // from the field's type on reading. An object that is no template has no name here and is
    // written as null.
    std::string name = object ? Templates::NameOf(*object) : "";
    if (auto* asset = dynamic_cast<const Asset*>(target)) to.Value(std::string_view(asset->name));
    else if (!name.empty()) to.Value(std::string(TemplateMark) + name);
    else to.Null();
}

void AnyRefValue::Read(const Json& from, void* value, Reading& reading) const {
    if (from.IsNull()) {
        Set(value, nullptr);
        return;
    }
    std::string name(from.AsString());
    if (Entity* asset = FindAsset(name)) {
        Set(value, asset);
        return;
    }
    // Not an asset, so it names an object that may not have been read yet. The address of the
    // value is kept until Finish, so whatever holds it must not move or be resized before then.
    reading.Later(*this, value, from);
}

// Knows three kinds of path: "template:Orc" names a template, "/Level/Door" starts at a root
// object, and "Door/Knob" starts below the holder. The last two need a holder; without one they
// lead to nothing and throw.
void AnyRefValue::Resolve(const Json& from, void* value, Reading& reading) const {
    std::string_view path = from.AsString();
    Object* object = nullptr;
    if (path.starts_with(TemplateMark)) {
        object = Templates::Find(std::string(path.substr(TemplateMark.size()))).get();
    } else if (reading.holder && path.starts_with('/')) {
        std::string_view rest = path.substr(1);
        // The holder's own root serves when it stands in no scene or no root of the scene has the
        // name. Its name is still compared below.
        Object* top = reading.holder->Root().get();
        // In "/Level/Door/Knob" the root is "Level" and "Door/Knob" is searched below it. The
        // limits to the size keep substr in range when there is no second slash.
        size_t slash = std::min(rest.find('/'), rest.size());
        if (reading.holder->GetScene()) {
            for (const Ref<Object>& root : reading.holder->GetScene()->Roots()) {
                if (root->name == rest.substr(0, slash)) top = root.get();
            }
        }
        if (top->name == rest.substr(0, slash)) object = top->FindChild(rest.substr(std::min(slash + 1, rest.size()))).get();
    } else if (reading.holder) {
        object = reading.holder->FindChild(path).get();
    }
    // Turns the object into what the field refers to, such as one of its components; an object
    // without a fitting one is an error, just like a path that leads nowhere.
    Entity* target = object ? FindOn(*object) : nullptr;
    if (!target || !Set(value, target)) throw JsonError(from, "\"" + std::string(path) + "\" leads to nothing that fits here");
}

// --- Authored events

void AuthoredCalls::RaiseAuthored(void* const* arguments, const std::type_info* const* types, size_t count) const {
    // Walks a copy, because a listener may change or destroy the list it is called from.
    for (const Listener& listener : std::vector<Listener>(authored)) {
        if (!listener.target || !listener.operation) continue;
        const auto& wanted = listener.operation->arguments;
        void* self = listener.target.get();
        // The choice goes by order: an operation without arguments ignores those of the event, an
        // authored value takes precedence over them, and otherwise they are passed on. An
        // operation may want fewer than the event has: one that takes a single argument can hear
        // an event raised with two.
        if (wanted.empty()) {
            listener.operation->call(self, nullptr);
        } else if (listener.value) {
            // One entry is enough, as Resolve accepts a value only for operations with exactly one
            // argument.
            void* fixed[] = {listener.value.get()};
            listener.operation->call(self, fixed);
        } else if (wanted.size() <= count && *wanted[0].cpp == *types[0]) {
            listener.operation->call(self, arguments);
        } else {
            Log::Error("An authored listener of " + listener.operation->name + " gets no argument that fits", listener.target.get());
        }
    }
}

void AuthoredCallsValue::Copy(void* to, const void* from) const {
    // The authored values are held by shared pointers, so copies of an event share them; an
    // operation that changed its argument would change it for all of them.
    static_cast<AuthoredCalls*>(to)->authored = static_cast<const AuthoredCalls*>(from)->authored;
}

void AuthoredCallsValue::Redirect(void* value) const {
    for (auto& listener : static_cast<AuthoredCalls*>(value)->authored) ValueTypeOf<Ref<Component>>().Redirect(&listener.target);
}

void AuthoredCallsValue::Write(JsonWriter& to, const void*) const { to.Null(); }

void AuthoredCallsValue::Read(const Json& from, void* value, Reading& reading) const {
    // Old listeners go at once, while the new ones wait until the objects they name exist.
    static_cast<AuthoredCalls*>(value)->authored.clear();
    reading.Later(*this, value, from);
}

void AuthoredCallsValue::Resolve(const Json& from, void* value, Reading& reading) const {
    auto& calls = *static_cast<AuthoredCalls*>(value);
    for (Json one : from.Items()) {
        std::string_view call = one["call"].AsString();
        // "Door.Open" asks for the component Door on the target and its operation Open. Without a
        // dot the whole text is the component's name and the operation's name is empty.
        size_t dot = std::min(call.find('.'), call.size());
        Ref<Object> object;
        // Throws when the path leads to no object, so `object` can be used below without a check.
        ValueTypeOf<Ref<Object>>().Resolve(one["target"], &object, reading);
        AuthoredCalls::Listener listener;
        listener.target = object->Get(call.substr(0, dot));
        if (!listener.target) throw JsonError(one, "\"" + object->name + "\" has no " + std::string(call.substr(0, dot)));
        listener.operation = listener.target->GetType().FindOperation(call.substr(std::min(dot + 1, call.size())));
        if (!listener.operation) throw JsonError(one, "there is no operation \"" + std::string(call) + "\"");
        // Without "value" the listener hears the event's own arguments. With it, the operation
        // must take exactly one argument, of a type that can be authored.
        if (Json given = one["value"]; !given.IsMissing()) {
            const auto& wanted = listener.operation->arguments;
            if (wanted.size() != 1 || !wanted[0].value) throw JsonError(given, std::string(call) + " takes no authored value");
            const ValueType& type = *wanted[0].value;
            // A string needs a real object with a destructor, which make_shared provides.
            if (type.cpp == typeid(std::string)) {
                listener.value = std::make_shared<std::string>(given.AsString());
            } else if (type.plain) {
                // Raw memory of the type's size will do for a plain type, which needs no
                // destructor; the deleter matches the way it was allocated.
                listener.value = std::shared_ptr<void>(::operator new(type.size), [](void* p) { ::operator delete(p); });
                type.Read(given, listener.value.get(), reading);
            } else {
                throw JsonError(given, "a value of this type cannot be authored");
            }
        }
        // Added only once it is complete. When a later entry throws, the listeners before it stay,
        // and those after it are not read.
        calls.authored.push_back(std::move(listener));
    }
}
