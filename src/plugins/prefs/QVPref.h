#pragma once
#include <cstdint>
#include <string>

#include "plugins/util/ObjectStream.h"

// Stored values in a file of their own, as one JSON object. Every change is written, on another thread and whole.
class QVPref {
public:
    explicit QVPref(std::string path);

    void PutValue(const std::string& key, ObjectStream::Value value);  // an empty key is refused
    void SetString(const std::string& key, const std::string& value) { PutValue(key, value); }
    bool HasKey(std::string_view key) const { return values_.contains(key); }
    const ObjectStream::Dictionary& GetDictionary() const { return values_; }
    void Save() const;

private:
    std::string path_;
    ObjectStream::Dictionary values_;
};
