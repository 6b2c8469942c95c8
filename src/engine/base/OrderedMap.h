/*
 * Keeps the entries in a linked list, in order of insertion, and finds them through a hash index
 * from key to list node. The index holds each list iterator as an untyped pointer, which `PlaceOf`
 * and `At` convert. Whatever adds or removes a list entry must do the same in the index, or a
 * lookup would miss an entry or reach a freed one.
 */
#pragma once
#include <bit>
#include <list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace engine {

// Finds the entries of an `OrderedMap` by their keys. It doesn't know the type of the values, so maps with the same
// type of key share this code, which is slow to compile.
template <class K>
class OrderedIndex {
public:
    using Place = void*;  // where an entry is; null if there is none

    Place Find(const auto& key) const {
        auto at = places_.find(key);
        return at == places_.end() ? nullptr : at->second;
    }
    void Add(const K& key, Place place) { places_.emplace(key, place); }
    void Remove(const K& key) { places_.erase(key); }
    void Clear() { places_.clear(); }
    void Swap(OrderedIndex& other) noexcept { places_.swap(other.places_); }

private:
    struct Hash {
        using is_transparent = void;
        template <class Key>
        std::size_t operator()(const Key& key) const {
            // Whatever converts to a string view is hashed as one, so a literal finds a
            // `std::string` key without a temporary string. Equal keys must hash alike whatever
            // their types.
            if constexpr (std::convertible_to<const Key&, std::string_view>) return std::hash<std::string_view>{}(key);
            else return std::hash<K>{}(key);
        }
    };
    struct Equal {
        using is_transparent = void;
        bool operator()(const auto& a, const auto& b) const { return a == b; }
    };
    std::unordered_map<K, Place, Hash, Equal> places_;
};

// A map that keeps the order of insertion. References to a value stay valid until its entry is erased.
template <class K, class V>
class OrderedMap {
    using Entries = std::list<std::pair<const K, V>>;

public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<const K, V>;
    using iterator = typename Entries::iterator;
    using const_iterator = typename Entries::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> values) {
        // A repeated key keeps its first position but takes the last value: {a, 1}, {b, 2}, {a, 3}
        // gives a = 3, b = 2.
        for (auto& [key, value] : values) (*this)[key] = value;
    }
    OrderedMap(const OrderedMap& other) : entries_(other.entries_) {
        // The copied list has nodes of its own, so the index is built anew. A copied index would
        // point into the other map.
        for (auto at = entries_.begin(); at != entries_.end(); ++at) index_.Add(at->first, PlaceOf(at));
    }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    // Taking `other` by value serves both copying and moving, and makes assigning a map to itself
    // harmless.
    OrderedMap& operator=(OrderedMap other) noexcept {
        swap(other);
        return *this;
    }
    // Swapping lists hands over the nodes without moving them, so the stored places stay valid.
    void swap(OrderedMap& other) noexcept { entries_.swap(other.entries_), index_.Swap(other.index_); }

    iterator begin() { return entries_.begin(); }
    iterator end() { return entries_.end(); }
    const_iterator begin() const { return entries_.begin(); }
    const_iterator end() const { return entries_.end(); }
    std::size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }
    void clear() { entries_.clear(), index_.Clear(); }

    bool contains(const auto& key) const { return index_.Find(key); }
    iterator find(const auto& key) {
        auto place = index_.Find(key);
        return place ? At(place) : entries_.end();
    }
    const_iterator find(const auto& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    V* Find(const auto& key) {
        auto place = index_.Find(key);
        return place ? &At(place)->second : nullptr;
    }
    const V* Find(const auto& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    V& at(const auto& key) {
        if (V* value = Find(key)) return *value;
        throw std::out_of_range("no such key in the map");
    }
    const V& at(const auto& key) const { return const_cast<OrderedMap*>(this)->at(key); }
    // Appends a default value if the key is new, so use `Find` or `at` for a lookup that mustn't
    // change the map.
    V& operator[](const K& key) {
        if (V* value = Find(key)) return *value;
        entries_.emplace_back(key, V());
        index_.Add(key, PlaceOf(--entries_.end()));
        return entries_.back().second;
    }
    bool erase(const auto& key) {
        auto place = index_.Find(key);
        if (place) erase(At(place));
        return place;
    }
    iterator erase(iterator at) {
        // The index goes first, because `at->first` lives in the node that the next line frees.
        index_.Remove(at->first);
        return entries_.erase(at);
    }
    // Entries that are equal keep their order.
    template <class Less>
    void Sort(Less less) {
        // A list sorts by relinking its nodes, so the index needs no change. `less` gets whole
        // pairs, not keys.
        entries_.sort(less);
    }

    // The order counts too: the same entries in another order aren't equal.
    bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

private:
    static iterator At(void* place) { return std::bit_cast<iterator>(place); }
    static void* PlaceOf(iterator at) { return std::bit_cast<void*>(at); }

    Entries entries_;
    OrderedIndex<K> index_;
};

}  // namespace engine

using engine::OrderedMap;
