#pragma once
#include "engine/data/Record.h"
#include <concepts>
#include <memory>

// A record that screens and battle units hold on to while the player owns it, or none. Copies are the same record;
// -> on none throws.
template <class T>
class Shared {
public:
    Shared() = default;
    Shared(std::nullptr_t) {}
    template <std::same_as<T> Value>
    Shared(Value value) : kept(std::make_shared<T>(std::move(value))) {}

    explicit operator bool() const { return kept != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!kept) throw Failure("a record that is missing was used");
        return *kept;
    }
    T& emplace() { return *(kept = std::make_shared<T>()); }
    void reset() { kept = nullptr; }
    bool operator==(const Shared&) const = default;

private:
    std::shared_ptr<T> kept;
};
template <class T> struct record::IsOptional<Shared<T>> : std::true_type {};

// A list or map that is made on first use: while it is empty, files hold null.
template <class Collection>
struct OrNull : Collection {
    using Collection::Collection;
    OrNull() = default;
    OrNull(Collection collection) : Collection(std::move(collection)) {}

    explicit operator bool() const { return !this->empty(); }
    Collection& operator*() { return *this; }
    const Collection& operator*() const { return *this; }
    Collection& emplace() { return this->clear(), *this; }
    void reset() { this->clear(); }
};
template <class Collection> struct record::IsOptional<OrNull<Collection>> : std::true_type {};
