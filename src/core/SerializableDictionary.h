#pragma once
#include <algorithm>
#include <stdexcept>
#include <vector>

#include "engine/base/Fields.h"

// A dictionary that is stored as two lists: its keys in rising order, and a value for each.
template <class TKey, class TValue>
class SerializableDictionary {
public:
    std::size_t Count() const { return _keys.size(); }
    const std::vector<TKey>& Keys() const { return _keys; }
    const std::vector<TValue>& Values() const { return _values; }
    bool ContainsKey(const TKey& key) const { return Find(key); }
    void Clear() { _keys.clear(), _values.clear(); }

    void Add(const TKey& key, TValue value) {  // throws when the key is there
        if (Find(key)) throw std::invalid_argument("the key is in the dictionary already");
        Insert(key, std::move(value));
    }
    void Set(const TKey& key, TValue value) {
        if (TValue* found = Find(key)) *found = std::move(value);
        else Insert(key, std::move(value));
    }
    bool Remove(const TKey& key) {
        if (!Find(key)) return false;
        _values.erase(_values.begin() + Place(key));
        _keys.erase(_keys.begin() + Place(key));
        return true;
    }

    TValue* Find(const TKey& key) { return Has(key) ? &_values[std::size_t(Place(key))] : nullptr; }  // or null
    const TValue* Find(const TKey& key) const { return Has(key) ? &_values[std::size_t(Place(key))] : nullptr; }
    const TValue& operator[](const TKey& key) const {  // throws when it is absent
        if (const TValue* found = Find(key)) return *found;
        throw std::out_of_range("the key is not in the dictionary");
    }

private:
    std::ptrdiff_t Place(const TKey& key) const {
        return std::lower_bound(_keys.begin(), _keys.end(), key) - _keys.begin();
    }
    bool Has(const TKey& key) const {  // a stored file may hold fewer values than keys
        auto place = std::size_t(Place(key));
        return place < _keys.size() && place < _values.size() && !(key < _keys[place]);
    }
    void Insert(const TKey& key, TValue value) {
        std::ptrdiff_t place = Place(key);
        _keys.insert(_keys.begin() + place, key);
        _values.insert(_values.begin() + place, std::move(value));
    }

    std::vector<TKey> _keys;
    std::vector<TValue> _values;

public:
    FIELDS(_keys, _values)
};
