#pragma once
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Json.h"

// The service's documents in one file. Each request adds one line with all its changes, so that none is saved half.
class ServiceStore {
public:
    explicit ServiceStore(std::string path);  // empty: only in memory; throws if the file can't be read
    ~ServiceStore();
    ServiceStore(const ServiceStore&) = delete;

    const Json* Find(const std::string& key) const;
    Json Get(const std::string& key) const;  // null if there is none
    void Put(const std::string& key, Json value);
    void Remove(const std::string& key) { Put(key, nullptr); }
    // All documents whose keys begin with `prefix`, sorted by key.
    std::vector<std::pair<std::string, const Json*>> Below(const std::string& prefix) const;

    void Commit();   // writes the changes since the last Commit; if that fails, undoes them and throws
    void Discard();  // undoes the changes since the last Commit
    // Like Commit, but if the disk is full, the changes stay and are written with later ones. Throws only if the file
    // is new and can't be written.
    void CommitOrPostpone();
    bool HasChanges() const { return !before_.empty(); }
    // Where a damaged file was moved to; empty if the file was fine.
    const std::string& Damaged() const { return damaged_; }

private:
    void Load();
    bool Read(std::string_view text);  // false if the text is damaged or incomplete
    bool Rewrite();                    // false if the disk is full; the old file then stays
    std::string KeepDamaged() const;
    bool ReplaceDamaged();  // false if the disk is full
    void Open();
    bool Write();  // false if the changes can't be written
    bool Append(std::string_view line);

    std::string path_, damaged_;
    int file_ = -1;
    bool isNew_ = false;  // the file is new, and Commit hasn't written to it yet
    // The file is damaged and couldn't be replaced yet, so it must be written anew before anything is added.
    bool isDamagedStill_ = false;
    std::size_t fileSize_ = 0, rewrittenSize_ = 0;
    std::map<std::string, Json> documents_;
    std::vector<std::pair<std::string, Json>> before_;  // the old values of changed documents, in order
    std::set<std::string> postponed_;                   // keys of the documents that CommitOrPostpone couldn't write
};
