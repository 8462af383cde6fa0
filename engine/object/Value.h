#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/Map.h"
#include "engine/data/Set.h"
#include "engine/data/Shared.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"
#include "engine/object/Ref.h"

class Object;
class Type;
class ValueType;

// Reading a file: whose field is being read, and the references that wait until all of the file's objects stand.
class Reading {
public:
    std::string file;
    Object* holder = nullptr;   // references count from here; none in a data asset
    Object* top = nullptr;

    void Later(const ValueType& type, void* value, const Json& json);
    void Finish();
    void Complain(const Json& at, const std::string& what) const;   // logs file, line and text
    int Complaints() const { return complaints; }

    // A saved record instead of content: unknown names are ignored, and what is wrong throws and ends it.
    bool saved = false;

private:
    struct Waiting {
        const ValueType* type;
        void* value;
        Json json;
        Object* holder;
    };
    std::vector<Waiting> waiting;
    mutable int complaints = 0;
};

// How one kind of value is copied, read and written.
class ValueType {
public:
    const std::type_info& cpp;
    const uint32_t size;
    const bool plain;   // a copy of its bytes is a copy
    bool refers = false;   // may hold references to objects or components
    bool shared = false;   // leads to something that others may hold too

    ValueType(const std::type_info& cpp, size_t size, bool plain)
        : cpp(cpp), size(static_cast<uint32_t>(size)), plain(plain) {}
    virtual ~ValueType() = default;

    virtual void Copy(void* to, const void* from) const = 0;   // deep: lists and records are copied, not shared
    virtual void Redirect(void* value) const {}                // after a copy: references into the source lead to its twin
    virtual void Write(JsonWriter& to, const void* value) const = 0;
    virtual void Read(const Json& from, void* value, Reading& reading) const = 0;   // throws JsonError
    virtual const void* SharedTarget(const void* value) const { return nullptr; }
    virtual void Resolve(const Json& from, void* value, Reading& reading) const {}  // what Reading::Later was asked for
    // As key of a map in JSON.
    virtual std::string KeyText(const void* value) const;
    virtual void ReadKey(std::string_view text, void* value) const;
};

template <class T>
const ValueType& ValueTypeOf();

void DescribeEnum(const std::type_info& cpp, std::string_view names, std::vector<int> values);

// --- The kinds of values -------------------------------------------------------------------------------------------

// Numbers, texts, vectors and colours; defined in Value.cpp.
template <class T>
concept SimpleValue =
    std::is_same_v<T, bool> || std::is_same_v<T, int8_t> || std::is_same_v<T, uint8_t> || std::is_same_v<T, int16_t> ||
    std::is_same_v<T, uint16_t> || std::is_same_v<T, int32_t> || std::is_same_v<T, uint32_t> ||
    std::is_same_v<T, int64_t> || std::is_same_v<T, uint64_t> || std::is_same_v<T, float> || std::is_same_v<T, double> ||
    std::is_same_v<T, std::string> || std::is_same_v<T, std::optional<std::string>> || std::is_same_v<T, Vector2> ||
    std::is_same_v<T, Vector3> || std::is_same_v<T, Vector4> || std::is_same_v<T, Cell> || std::is_same_v<T, Color> ||
    std::is_same_v<T, Color32> || std::is_same_v<T, Rect> || std::is_same_v<T, Quaternion>;

template <SimpleValue T>
const ValueType& SimpleValueType();

class EnumValue : public ValueType {
public:
    EnumValue(const std::type_info& cpp, size_t size) : ValueType(cpp, size, true) {}
    void Copy(void* to, const void* from) const override;
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;   // a number or an enumerator's name
    std::string KeyText(const void* value) const override;
    void ReadKey(std::string_view text, void* value) const override;

private:
    int64_t Get(const void* value) const;
    void Set(void* value, int64_t number) const;
};

// A described record held by value.
class RecordValue : public ValueType {
public:
    RecordValue(const std::type_info& cpp, size_t size) : ValueType(cpp, size, false) { refers = true; }
    void Copy(void* to, const void* from) const override;
    void Redirect(void* value) const override;
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;

private:
    const Type& GetType() const;
    mutable const Type* type = nullptr;
};

// References: written and read as paths (objects and components), template names or asset names.
class AnyRefValue : public ValueType {
public:
    AnyRefValue(const std::type_info& cpp, size_t size) : ValueType(cpp, size, true) { refers = true; }
    void Copy(void* to, const void* from) const override;
    void Redirect(void* value) const override;
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;
    void Resolve(const Json& from, void* value, Reading& reading) const override;

protected:
    virtual const Entity* Target(const void* value) const = 0;
    virtual bool Set(void* value, Entity* target) const = 0;   // false when it is of another type
    virtual Entity* FindAsset(const std::string& name) const { return nullptr; }
    virtual Entity* FindOn(Object& object) const = 0;
};

template <class T>
class RefValue : public AnyRefValue {
public:
    RefValue() : AnyRefValue(typeid(Ref<T>), sizeof(Ref<T>)) {}

protected:
    const Entity* Target(const void* value) const override;
    bool Set(void* value, Entity* target) const override;
    Entity* FindAsset(const std::string& name) const override;
    Entity* FindOn(Object& object) const override;

private:
    static Ref<T>& At(void* value) { return *static_cast<Ref<T>*>(value); }
    static const Ref<T>& At(const void* value) { return *static_cast<const Ref<T>*>(value); }
};

// Lists of any kind, seen through three functions.
class AnyListValue : public ValueType {
public:
    AnyListValue(const std::type_info& cpp, size_t size, const ValueType& element) : ValueType(cpp, size, false), element(element) {
        refers = element.refers;
    }
    void Copy(void* to, const void* from) const override;
    void Redirect(void* value) const override;
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;

protected:
    const ValueType& element;
    virtual size_t Count(const void* value) const = 0;
    virtual void SetCount(void* value, size_t count) const = 0;
    virtual void* First(void* value) const = 0;
};

template <class T>
class VectorValue : public AnyListValue {
public:
    VectorValue() : AnyListValue(typeid(std::vector<T>), sizeof(std::vector<T>), ValueTypeOf<T>()) {}

protected:
    size_t Count(const void* value) const override { return static_cast<const std::vector<T>*>(value)->size(); }
    void SetCount(void* value, size_t count) const override { static_cast<std::vector<T>*>(value)->resize(count); }
    void* First(void* value) const override { return static_cast<std::vector<T>*>(value)->data(); }
};

// One byte a flag in JSON and in memory alike would cost a list type of its own; flags are few, so they go one by one.
template <>
class VectorValue<bool> : public ValueType {
public:
    VectorValue() : ValueType(typeid(std::vector<bool>), sizeof(std::vector<bool>), false) {}
    void Copy(void* to, const void* from) const override;
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;
};

template <class T, size_t N>
class ArrayValue : public AnyListValue {
public:
    ArrayValue() : AnyListValue(typeid(std::array<T, N>), sizeof(std::array<T, N>), ValueTypeOf<T>()) {}

protected:
    size_t Count(const void*) const override { return N; }
    void SetCount(void*, size_t) const override {}
    void* First(void* value) const override { return static_cast<std::array<T, N>*>(value)->data(); }
};

template <class K, class V>
class MapValue : public ValueType {
public:
    MapValue() : ValueType(typeid(Map<K, V>), sizeof(Map<K, V>), false), key(ValueTypeOf<K>()), item(ValueTypeOf<V>()) {
        refers = key.refers || item.refers;
    }
    void Copy(void* to, const void* from) const override;
    void Redirect(void* value) const override;
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;

private:
    const ValueType& key;
    const ValueType& item;
};

// Lists in JSON.
template <class T>
class SetValue : public ValueType {
public:
    SetValue() : ValueType(typeid(Set<T>), sizeof(Set<T>), false) {}
    void Copy(void* to, const void* from) const override { *static_cast<Set<T>*>(to) = *static_cast<const Set<T>*>(from); }
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;
};

// A shared record, list or map; absent is null. A reference back to what is just being written is left out.
template <class T>
class SharedValue : public ValueType {
public:
    SharedValue() : ValueType(typeid(Shared<T>), sizeof(Shared<T>), false) { refers = shared = true; }
    const void* SharedTarget(const void* value) const override { return static_cast<const Shared<T>*>(value)->get(); }
    void Copy(void* to, const void* from) const override;
    void Redirect(void* value) const override;
    void Write(JsonWriter& to, const void* value) const override;
    void Read(const Json& from, void* value, Reading& reading) const override;
};

namespace detail {
template <class T>
struct ValueTypeFor {
    static const ValueType& Get() {
        if constexpr (requires { T::OwnValue(); }) {   // events, curves and their like bring their own
            return T::OwnValue();
        } else if constexpr (SimpleValue<T>) {
            return SimpleValueType<T>();
        } else if constexpr (std::is_enum_v<T>) {
            static const EnumValue type(typeid(T), sizeof(T));
            return type;
        } else {
            static_assert(std::is_class_v<T>, "No way is known to copy and store a field of this type");
            static const RecordValue type(typeid(T), sizeof(T));
            return type;
        }
    }
};
#define VALUE_TEMPLATE(parameters, cppType, valueType) \
    template <parameters>                              \
    struct ValueTypeFor<cppType> {                     \
        static const ValueType& Get() {                \
            static const valueType type;               \
            return type;                               \
        }                                              \
    };
#define COMMA ,
VALUE_TEMPLATE(class T, Ref<T>, RefValue<T>)
VALUE_TEMPLATE(class T, std::vector<T>, VectorValue<T>)
VALUE_TEMPLATE(class T COMMA size_t N, std::array<T COMMA N>, ArrayValue<T COMMA N>)
VALUE_TEMPLATE(class K COMMA class V, Map<K COMMA V>, MapValue<K COMMA V>)
VALUE_TEMPLATE(class T, Set<T>, SetValue<T>)
VALUE_TEMPLATE(class T, Shared<T>, SharedValue<T>)
#undef VALUE_TEMPLATE
#undef COMMA
}

template <class T>
const ValueType& ValueTypeOf() {
    return detail::ValueTypeFor<T>::Get();
}
