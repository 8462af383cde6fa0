/*
 * A set made of a Map whose values are empty, so order, lookup and the lifetime of references
 * follow that map's rules.
 */
#pragma once

#include <initializer_list>

#include "engine/data/Map.h"

// Distinct values in the order in which they came.
template <class T>
class Set {
    struct Nothing {};
    using Entries = Map<T, Nothing>;

public:
    // Gives out const references only: a value is the map's key, and changing it in place would
    // leave it in the wrong bucket.
    class iterator {
    public:
        explicit iterator(typename Entries::const_iterator at) : at(at) {}
        const T& operator*() const { return at->first; }
        iterator& operator++() {
            ++at;
            return *this;
        }
        bool operator==(const iterator&) const = default;

    private:
        typename Entries::const_iterator at;
    };

    Set() = default;
    Set(std::initializer_list<T> values) {
        for (const T& value : values) Add(value);
    }

    bool Add(const T& value) {   // false when it was there
        size_t before = entries.Size();
        // Makes the entry when it is missing, so the size grows only for a new value; one added
        // again keeps its old place.
        entries[value];
        return entries.Size() > before;
    }
    bool Remove(const T& value) { return entries.Remove(value); }
    bool Contains(const T& value) const { return entries.Contains(value); }
    void Clear() { entries.Clear(); }
    size_t Size() const { return entries.Size(); }
    size_t size() const { return entries.Size(); }
    bool Empty() const { return entries.Empty(); }
    iterator begin() const { return iterator(entries.begin()); }
    iterator end() const { return iterator(entries.end()); }

private:
    Entries entries;
};
