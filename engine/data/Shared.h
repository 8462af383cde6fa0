#pragma once

#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

template <class K, class V>
class Map;

// `List<int> cells = New;` starts with an empty one instead of none.
struct NewTag {};
inline constexpr NewTag New;

// A record, list or map that several holders keep and edit: the saved game and whoever plays with its parts. It can be
// absent; using an absent one throws.
template <class T>
class Shared {
public:
    Shared() = default;
    Shared(std::nullptr_t) {}   // NOLINT: meant to convert
    Shared(NewTag) : target(std::make_shared<T>()) {}   // NOLINT: meant to convert

    template <class... A>
    static Shared New(A&&... arguments) {
        Shared made;
        made.target = std::make_shared<T>(std::forward<A>(arguments)...);
        return made;
    }

    explicit operator bool() const { return target != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!target) throw std::runtime_error("an absent record or list was used");
        return *get();
    }
    T* get() const { return static_cast<T*>(target.get()); }
    bool operator==(const Shared& other) const = default;   // the same one, not equal contents
    bool operator==(std::nullptr_t) const { return !target; }

    // Lists and maps, without a star.
    template <class Key>
    decltype(auto) operator[](Key&& key) const {
        return (**this)[std::forward<Key>(key)];
    }
    auto begin() const requires requires(T& t) { t.begin(); } { return (**this).begin(); }
    auto end() const requires requires(T& t) { t.end(); } { return (**this).end(); }
    size_t size() const { return (**this).size(); }

private:
    std::shared_ptr<void> target;   // a T; one kind of pointer for all spares the compiler a lot
};

template <class T>
using List = Shared<std::vector<T>>;
template <class K, class V>
using Dictionary = Shared<Map<K, V>>;
