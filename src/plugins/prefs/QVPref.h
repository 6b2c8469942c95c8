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
    void SetInt(const std::string& key, int value) { PutValue(key, std::int32_t(value)); }
    void SetBool(const std::string& key, bool value) { PutValue(key, value); }
    void SetFloat(const std::string& key, float value) { PutValue(key, value); }
    void SetLong(const std::string& key, std::int64_t value) { PutValue(key, value); }

    bool HasKey(std::string_view key) const { return values_.contains(key); }
    ObjectStream::Value GetValue(std::string_view key) const;
    std::string GetString(std::string_view key, const std::string& fallback = {}) const;
    int GetInt(std::string_view key, int fallback = 0) const;
    bool GetBool(std::string_view key, bool fallback = false) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::int64_t GetLong(std::string_view key, std::int64_t fallback = 0) const;

    void DeleteKeyWithoutSave(std::string_view key) { values_.erase(key); }
    void DeleteKey(std::string_view key);
    void DeleteAll();
    void DeleteAllKeyIfContains(std::string_view part);
    const ObjectStream::Dictionary& GetDictionary() const { return values_; }
    void Save() const;

private:
    std::string path_;
    ObjectStream::Dictionary values_;
};
