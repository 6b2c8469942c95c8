#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Json.h"

// The service's documents by key, in memory and in one file. The file only grows by whole lines, one for all changes of
// a request, so that a kill at any moment loses no request that was answered, and never half of one.
class ServiceStore {
public:
    explicit ServiceStore(std::string path);  // empty: in memory only; throws for a file that can't be read
    ~ServiceStore();
    ServiceStore(const ServiceStore&) = delete;

    const Json* Find(const std::string& key) const;
    Json Get(const std::string& key) const;  // null when there is none
    void Put(const std::string& key, Json value);
    void Remove(const std::string& key) { Put(key, nullptr); }
    // All documents whose keys begin so, in the order of their keys.
    std::vector<std::pair<std::string, const Json*>> Below(const std::string& prefix) const;

    void Commit();   // writes what was put since the last time; throws, and takes it back, when it can't
    void Discard();  // takes it back
    bool HasChanges() const { return !before_.empty(); }
    // Where the file is kept that was found damaged; empty when it was whole. What could be read of it is here.
    const std::string& Damaged() const { return damaged_; }

private:
    void Load();
    bool Read(std::string_view text);  // false when something is missing
    void Rewrite();
    bool Append(std::string_view line);

    std::string path_, damaged_;
    int file_ = -1;
    std::size_t fileSize_ = 0, rewrittenSize_ = 0;
    std::map<std::string, Json> documents_;
    std::vector<std::pair<std::string, Json>> before_;  // what the changes replaced, in order
};
