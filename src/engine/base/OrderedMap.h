#pragma once
#include <list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace engine {

// A map that is walked in the order of insertion. References to its values stay good until that entry is erased.
template <class K, class V>
class OrderedMap {
    struct Hash {
        using is_transparent = void;
        template <class Key>
        std::size_t operator()(const Key& key) const {
            if constexpr (std::convertible_to<const Key&, std::string_view>) return std::hash<std::string_view>{}(key);
            else return std::hash<K>{}(key);
        }
    };
    struct Equal {
        using is_transparent = void;
        bool operator()(const auto& a, const auto& b) const { return a == b; }
    };
    using Entries = std::list<std::pair<const K, V>>;

public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<const K, V>;
    using iterator = typename Entries::iterator;
    using const_iterator = typename Entries::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> values) {
        for (auto& [key, value] : values) (*this)[key] = value;
    }
    OrderedMap(const OrderedMap& other) : entries_(other.entries_) { Index(); }
    OrderedMap(OrderedMap&& other) noexcept : entries_(std::move(other.entries_)), index_(std::move(other.index_)) {
        other.clear();
    }
    OrderedMap& operator=(OrderedMap other) noexcept {
        entries_.swap(other.entries_);
        index_.swap(other.index_);
        return *this;
    }

    iterator begin() { return entries_.begin(); }
    iterator end() { return entries_.end(); }
    const_iterator begin() const { return entries_.begin(); }
    const_iterator end() const { return entries_.end(); }
    std::size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }
    void clear() { entries_.clear(), index_.clear(); }

    bool contains(const auto& key) const { return index_.find(key) != index_.end(); }
    iterator find(const auto& key) {
        auto at = index_.find(key);
        return at == index_.end() ? entries_.end() : at->second;
    }
    const_iterator find(const auto& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    // The value, or null.
    V* Find(const auto& key) {
        auto at = index_.find(key);
        return at == index_.end() ? nullptr : &at->second->second;
    }
    const V* Find(const auto& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    V& at(const auto& key) {
        if (V* value = Find(key)) return *value;
        throw std::out_of_range("no such key in the map");
    }
    const V& at(const auto& key) const { return const_cast<OrderedMap*>(this)->at(key); }
    V& operator[](const K& key) {
        if (V* value = Find(key)) return *value;
        auto at =
            entries_.emplace(entries_.end(), std::piecewise_construct, std::forward_as_tuple(key), std::tuple<>());
        index_.emplace(key, at);
        return at->second;
    }
    bool erase(const auto& key) {
        auto at = index_.find(key);
        if (at == index_.end()) return false;
        entries_.erase(at->second);
        index_.erase(at);
        return true;
    }
    iterator erase(iterator at) {
        index_.erase(at->first);
        return entries_.erase(at);
    }
    // Stable: equal entries keep their order.
    template <class Less>
    void Sort(Less less) {
        entries_.sort(less);
    }

    bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

private:
    void Index() {
        for (auto at = entries_.begin(); at != entries_.end(); ++at) index_.emplace(at->first, at);
    }

    Entries entries_;
    std::unordered_map<K, iterator, Hash, Equal> index_;
};

}  // namespace engine

using engine::OrderedMap;
