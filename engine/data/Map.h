#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <utility>
#include <vector>

// A map that keeps the order in which its keys came: saved texts, lists on screen and seeded picks depend on it. One
// allocation an entry; references to values stay good until their entry goes. An entry must not be removed while a loop
// stands on it, others may.
template <class K, class V>
class Map {
    struct Node {
        std::pair<const K, V> entry;
        size_t hash;
        Node* chain;        // next one in the same bucket
        Node *before, *after;   // in order of arrival
    };

public:
    template <class Entry>
    class Walker {
    public:
        explicit Walker(Node* node) : node(node) {}
        Entry& operator*() const { return node->entry; }
        Entry* operator->() const { return &node->entry; }
        Walker& operator++() {
            node = node->after;
            return *this;
        }
        bool operator==(const Walker&) const = default;

    private:
        Node* node;
    };
    using iterator = Walker<std::pair<const K, V>>;
    using const_iterator = Walker<const std::pair<const K, V>>;

    Map() = default;
    Map(std::initializer_list<std::pair<const K, V>> entries) {
        for (const auto& [key, value] : entries) (*this)[key] = value;
    }
    Map(const Map& other) {
        for (const auto& [key, value] : other) (*this)[key] = value;
    }
    Map(Map&& other) noexcept { Swap(other); }
    Map& operator=(Map other) noexcept {
        Swap(other);
        return *this;
    }
    ~Map() { Clear(); }

    size_t Size() const { return count; }
    size_t size() const { return count; }
    bool Empty() const { return count == 0; }

    V* Find(const K& key) { return const_cast<V*>(std::as_const(*this).Find(key)); }   // none when missing
    const V* Find(const K& key) const {
        Node* node = FindNode(key, Hash(key));
        return node ? &node->entry.second : nullptr;
    }
    bool Contains(const K& key) const { return Find(key) != nullptr; }
    V& At(const K& key) {
        if (V* value = Find(key)) return *value;
        throw std::out_of_range("a key is missing in a map");
    }
    V Get(const K& key, V otherwise = V()) const {
        const V* value = Find(key);
        return value ? *value : otherwise;
    }

    V& operator[](const K& key) {   // made when missing
        size_t hash = Hash(key);
        if (Node* node = FindNode(key, hash)) return node->entry.second;
        if (count >= buckets.size()) Grow();
        Node*& bucket = buckets[hash & (buckets.size() - 1)];
        Node* node = new Node{{key, V()}, hash, bucket, last, nullptr};
        bucket = node;
        (last ? last->after : first) = node;
        last = node;
        ++count;
        return node->entry.second;
    }

    bool Remove(const K& key) {
        if (buckets.empty()) return false;
        size_t hash = Hash(key);
        for (Node** link = &buckets[hash & (buckets.size() - 1)]; *link; link = &(*link)->chain) {
            Node* node = *link;
            if (node->hash != hash || !std::equal_to<K>()(node->entry.first, key)) continue;
            *link = node->chain;
            (node->before ? node->before->after : first) = node->after;
            (node->after ? node->after->before : last) = node->before;
            delete node;
            --count;
            return true;
        }
        return false;
    }

    void Clear() {
        while (first) delete std::exchange(first, first->after);
        last = nullptr;
        count = 0;
        buckets.clear();
    }

    iterator begin() { return iterator(first); }
    iterator end() { return iterator(nullptr); }
    const_iterator begin() const { return const_iterator(first); }
    const_iterator end() const { return const_iterator(nullptr); }

private:
    // Buckets go by the low bits, in which many a hash is poor: for cells they tell the row alone.
    static size_t Hash(const K& key) {
        uint64_t hash = std::hash<K>()(key);
        return static_cast<size_t>(hash ^ hash >> 32);
    }
    Node* FindNode(const K& key, size_t hash) const {
        if (buckets.empty()) return nullptr;
        for (Node* node = buckets[hash & (buckets.size() - 1)]; node; node = node->chain) {
            if (node->hash == hash && std::equal_to<K>()(node->entry.first, key)) return node;
        }
        return nullptr;
    }
    void Grow() {
        buckets.assign(buckets.empty() ? 8 : buckets.size() * 2, nullptr);
        for (Node* node = first; node; node = node->after) {
            Node*& bucket = buckets[node->hash & (buckets.size() - 1)];
            node->chain = bucket;
            bucket = node;
        }
    }
    void Swap(Map& other) noexcept {
        std::swap(buckets, other.buckets);
        std::swap(first, other.first);
        std::swap(last, other.last);
        std::swap(count, other.count);
    }

    std::vector<Node*> buckets;   // a power of two of them
    Node *first = nullptr, *last = nullptr;
    size_t count = 0;
};
