#pragma once
#include "engine/base/Basics.h"
#include <algorithm>
#include <memory>
#include <unordered_map>
#include <vector>

// A vector whose index is checked: a bad one throws.
template <class T>
class List : public std::vector<T> {
public:
    using Base = std::vector<T>;
    using Base::Base;

    decltype(auto) operator[](std::ptrdiff_t i) { return check(i), Base::operator[](size_t(i)); }
    decltype(auto) operator[](std::ptrdiff_t i) const { return check(i), Base::operator[](size_t(i)); }
    int count() const { return int(Base::size()); }
    bool contains(const T& value) const { return indexOf(value) >= 0; }
    int indexOf(const T& value) const {
        const auto at = std::find(Base::begin(), Base::end(), value);
        return at == Base::end() ? -1 : int(at - Base::begin());
    }
    void add(T value) { Base::push_back(std::move(value)); }
    void insertAt(std::ptrdiff_t i, T value) {
        if (i != count()) check(i);
        Base::insert(Base::begin() + i, std::move(value));
    }
    void removeAt(std::ptrdiff_t i) { check(i); Base::erase(Base::begin() + i); }
    bool remove(const T& value) {  // the first one
        const int i = indexOf(value);
        if (i >= 0) removeAt(i);
        return i >= 0;
    }

private:
    void check(std::ptrdiff_t i) const {
        if (i < 0 || size_t(i) >= Base::size())
            throw Failure("index " + std::to_string(i) + " of a list of " + std::to_string(Base::size()));
    }
};

// A map walked in insertion order, but a new key takes the place that was freed last: the order in players' saves relies
// on that. It may change while it is walked: removed entries are skipped, new ones wait for the next walk.
// References to values stay good until their key is removed.
template <class Key, class Value>
class Dict {
    struct Node {
        Key first{};
        Value second{};
        uint64_t birth = 0;  // which entry it is of all ever made, from 1; 0 = free place
    };

public:
    using key_type = Key;
    using mapped_type = Value;

    // What a walk yields: `for (auto [id, value] : dict)`; both are references.
    struct Entry {
        const Key& first;
        Value& second;
    };
    struct ConstEntry {
        const Key& first;
        const Value& second;
    };
    template <class Owner, class Yield>
    class Walk {
    public:
        Walk(Owner* owner, size_t at, uint64_t until) : owner(owner), at(at), until(until) { skip(); }
        Yield operator*() const { return {owner->nodes[at]->first, owner->nodes[at]->second}; }
        Walk& operator++() { ++at; skip(); return *this; }
        // Only asked about the end, which moves when entries are added.
        bool operator!=(const Walk&) const { return at < owner->nodes.size(); }
        bool operator==(const Walk& o) const { return !(*this != o); }

    private:
        void skip() {
            while (at < owner->nodes.size() && (owner->nodes[at]->birth == 0 || owner->nodes[at]->birth > until)) ++at;
        }
        Owner* owner;
        size_t at;
        uint64_t until;      // the last birth before the walk began
    };
    auto begin() { return Walk<Dict, Entry>(this, 0, births); }
    auto end() { return Walk<Dict, Entry>(this, nodes.size(), births); }
    auto begin() const { return Walk<const Dict, ConstEntry>(this, 0, births); }
    auto end() const { return Walk<const Dict, ConstEntry>(this, nodes.size(), births); }

    Dict() = default;
    Dict(std::initializer_list<std::pair<Key, Value>> entries) {
        for (const auto& [key, value] : entries) set(key, value);
    }
    Dict(const Dict& o) { *this = o; }
    Dict(Dict&&) noexcept = default;
    Dict& operator=(Dict&&) noexcept = default;
    Dict& operator=(const Dict& o) {
        if (this == &o) return *this;
        clear();
        for (const auto& [key, value] : o) set(key, value);
        return *this;
    }

    int count() const { return int(places.size()); }
    size_t size() const { return places.size(); }
    bool empty() const { return places.empty(); }
    bool has(const Key& key) const { return places.contains(key); }
    Value* find(const Key& key) {
        const auto at = places.find(key);
        return at == places.end() ? nullptr : &nodes[at->second]->second;
    }
    const Value* find(const Key& key) const { return const_cast<Dict*>(this)->find(key); }
    Value& at(const Key& key) {  // throws when the key is missing
        if (Value* value = find(key)) return *value;
        missing(key);
    }
    const Value& at(const Key& key) const { return const_cast<Dict*>(this)->at(key); }
    const Value& get(const Key& key, const Value& otherwise) const { const Value* v = find(key); return v ? *v : otherwise; }
    Value& operator[](const Key& key) {  // makes the entry when it is missing
        if (Value* value = find(key)) return *value;
        const uint32_t place = takePlace();
        Node& node = *nodes[place];
        node.first = key;
        node.birth = ++births;
        places.emplace(key, place);
        return node.second;
    }
    void set(const Key& key, Value value) { (*this)[key] = std::move(value); }
    bool remove(const Key& key) {
        const auto at = places.find(key);
        if (at == places.end()) return false;
        Node& node = *nodes[at->second];
        node.birth = 0;
        node.second = Value{};
        freed.push_back(at->second);
        places.erase(at);
        return true;
    }
    void clear() {
        // Nodes stay, so that a walk under way ends well and a warm map does not allocate.
        for (auto& node : nodes)
            if (node->birth) { node->birth = 0; node->second = Value{}; }
        places.clear();
        freed.clear();
        // In reverse, so that the first place is taken first.
        for (uint32_t i = uint32_t(nodes.size()); i-- > 0;) freed.push_back(i);
    }
    List<Key> keys() const {
        List<Key> all;
        for (const auto& [key, value] : *this) all.add(key);
        return all;
    }
    bool operator==(const Dict& o) const {
        if (size() != o.size()) return false;
        auto b = o.begin();
        for (const auto& [key, value] : *this) {
            const auto [otherKey, otherValue] = *b;
            if (!(key == otherKey) || !(value == otherValue)) return false;
            ++b;
        }
        return true;
    }

private:
    uint32_t takePlace() {
        if (!freed.empty()) {
            const uint32_t place = freed.back();
            freed.pop_back();
            return place;
        }
        nodes.push_back(std::make_unique<Node>());
        return uint32_t(nodes.size() - 1);
    }
    [[noreturn]] static void missing(const Key& key) {
        if constexpr (std::is_arithmetic_v<Key>) throw Failure("no entry " + std::to_string(key));
        else if constexpr (std::is_enum_v<Key>) throw Failure("no entry " + std::to_string(int64_t(key)));
        else throw Failure("no entry " + std::string(key));
    }

    std::vector<std::unique_ptr<Node>> nodes;
    std::vector<uint32_t> freed;                // free places in `nodes`; the last is taken next
    std::unordered_map<Key, uint32_t> places;   // in `nodes`
    uint64_t births = 0;                        // entries ever made
};
