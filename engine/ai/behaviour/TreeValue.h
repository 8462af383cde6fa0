#pragma once

#include <memory>
#include <string>
#include <typeinfo>

#include "engine/object/Object.h"
#include "engine/object/Value.h"

// A variable of a behaviour tree as an object: it can be made by code and put in the place of another.
class AnyTreeVariable {
public:
    explicit AnyTreeVariable(const std::type_info& type) : type(type) {}
    virtual ~AnyTreeVariable() = default;
    const std::type_info& type;
};

template <class T>
class TreeVariable : public AnyTreeVariable {
public:
    explicit TreeVariable(T value = {}) : AnyTreeVariable(typeid(T)), value(std::move(value)) {}
    T value;
};

// The variables of one loaded tree, by name.
class TreeVariables {
public:
    struct Slot {
        std::string name;
        std::shared_ptr<AnyTreeVariable> now;
        Json start;          // what the tree's file says
        Object* owner = nullptr;   // objects are found from here
    };

    std::shared_ptr<Slot> Find(const std::string& name);   // made when missing
    template <class T>
    static TreeVariable<T>& In(Slot& slot);                 // throws when it is of another type

    std::vector<std::shared_ptr<Slot>> slots;
    static inline TreeVariables* loading = nullptr;         // the ones that fields are bound to
};

std::string TreeText(const Entity* target);
std::string TreeText(const ValueType& type, const void* value);
template <class T>
std::string TreeText(const Ref<T>& ref) {
    if constexpr (std::is_convertible_v<T*, const Entity*>) return TreeText(static_cast<const Entity*>(ref.get()));
    else return TreeText(dynamic_cast<const Entity*>(ref.get()));
}
template <class T>
std::string TreeText(const T& value) {
    return TreeText(ValueTypeOf<T>(), &value);
}

// A field of a task: bound to a variable of the tree, which all tasks bound to it share, or with a value of its own. In
// content "$Name" binds it; anything else is its own value.
template <class T>
class TreeValue {
public:
    TreeValue() = default;
    TreeValue(T value) : own(std::move(value)) {}   // NOLINT: meant to convert

    const T& Get() const { return slot ? TreeVariables::In<T>(*slot).value : own; }
    void Set(T value) { (slot ? TreeVariables::In<T>(*slot).value : own) = std::move(value); }
    operator const T&() const { return Get(); }     // NOLINT: meant to convert
    TreeValue& operator=(T value) {
        Set(std::move(value));
        return *this;
    }
    decltype(auto) operator->() const
        requires requires(const T& value) { value.operator->(); }
    {
        return Get().operator->();
    }
    std::string Text() const { return TreeText(Get()); }   // "null" for an empty reference

    static const ValueType& OwnValue();

private:
    template <class U>
    friend class TreeValueKind;
    T own{};
    std::shared_ptr<TreeVariables::Slot> slot;
};

// --- How it works -----------------------------------------------------------------------------------------------------

template <class T>
TreeVariable<T>& TreeVariables::In(Slot& slot) {
    if (!slot.now) {
        auto made = std::make_shared<TreeVariable<T>>();
        slot.now = made;
        if (!slot.start.IsMissing()) {
            Reading reading;
            reading.holder = reading.top = slot.owner;
            ValueTypeOf<T>().Read(slot.start, &made->value, reading);
            reading.Finish();
        }
    }
    if (slot.now->type != typeid(T)) {
        throw std::runtime_error("the tree's variable " + slot.name + " is used with two types: " + slot.now->type.name() + " and " +
                                 typeid(T).name());
    }
    return static_cast<TreeVariable<T>&>(*slot.now);
}

template <class T>
class TreeValueKind : public ValueType {
public:
    TreeValueKind() : ValueType(typeid(TreeValue<T>), sizeof(TreeValue<T>), false) { refers = ValueTypeOf<T>().refers; }
    void Copy(void* to, const void* from) const override { At(to) = At(from); }
    void Redirect(void* value) const override { ValueTypeOf<T>().Redirect(&At(value).own); }
    void Write(JsonWriter& to, const void* value) const override { ValueTypeOf<T>().Write(to, &At(value).Get()); }
    void Read(const Json& from, void* value, Reading& reading) const override {
        TreeValue<T>& field = At(value);
        if (from.IsString() && !from.AsString().empty() && from.AsString()[0] == '$') {
            std::string name(from.AsString().substr(1));
            if (!TreeVariables::loading) return;   // only looked through
            field.slot = TreeVariables::loading->Find(name);
            TreeVariables::In<T>(*field.slot);
            return;
        }
        field.slot = nullptr;
        ValueTypeOf<T>().Read(from, &field.own, reading);
    }
    void Resolve(const Json& from, void* value, Reading& reading) const override { ValueTypeOf<T>().Resolve(from, &At(value).own, reading); }

private:
    static TreeValue<T>& At(void* value) { return *static_cast<TreeValue<T>*>(value); }
    static const TreeValue<T>& At(const void* value) { return *static_cast<const TreeValue<T>*>(value); }
};

template <class T>
const ValueType& TreeValue<T>::OwnValue() {
    static const TreeValueKind<T> type;
    return type;
}
