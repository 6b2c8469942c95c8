#include "localservice/ServiceStore.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <functional>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"

ServiceStore::ServiceStore(std::string path) : path_(std::move(path)) {
    if (!path_.empty()) Load();
}
ServiceStore::~ServiceStore() {
    if (file_ >= 0) close(file_);
}

const Json* ServiceStore::Find(const std::string& key) const {
    auto found = documents_.find(key);
    return found == documents_.end() ? nullptr : &found->second;
}
Json ServiceStore::Get(const std::string& key) const {
    const Json* found = Find(key);
    return found ? *found : Json();
}

void ServiceStore::Put(const std::string& key, Json value) {
    auto at = documents_.try_emplace(key).first;
    before_.emplace_back(key, std::move(at->second));
    if (value) at->second = std::move(value);
    else documents_.erase(at);
}

std::vector<std::pair<std::string, const Json*>> ServiceStore::Below(const std::string& prefix) const {
    std::vector<std::pair<std::string, const Json*>> found;
    for (auto at = documents_.lower_bound(prefix); at != documents_.end() && at->first.starts_with(prefix); ++at)
        found.emplace_back(at->first, &at->second);
    return found;
}

void ServiceStore::Discard() {
    while (!before_.empty()) {
        auto [key, value] = std::move(before_.back());
        before_.pop_back();
        if (value) documents_[key] = std::move(value);
        else documents_.erase(key);
    }
}

void ServiceStore::Commit() {
    if (before_.empty() || Write()) return;
    Discard();
    throw std::runtime_error("the service's file can't be written");
}

void ServiceStore::CommitOrPostpone() {
    if (isNew_) return Commit();
    if (before_.empty() || Write()) return;
    for (auto& [key, old] : before_) postponed_.insert(key);
    before_.clear();
}

bool ServiceStore::Write() {
    if (isDamagedStill_) {
        if (!ReplaceDamaged()) return false;
    } else if (file_ >= 0) {
        Json changes = Json::Object();
        for (const std::string& key : postponed_) changes.Set(key, Get(key));
        for (auto& [key, old] : before_) changes.Set(key, Get(key));
        if (!Append(changes.Print() + "\n")) return false;
    }
    before_.clear(), postponed_.clear();
    const bool isLarge = fileSize_ > (64u << 20) && fileSize_ > 4 * rewrittenSize_;
    // The first commit to a new file is one very long line. If its end got lost, nobody would notice, so `Rewrite`
    // turns it into many short lines and notes their number.
    if (isLarge || std::exchange(isNew_, false)) Rewrite();
    return true;
}

bool ServiceStore::Append(std::string_view line) {
    std::size_t written = 0;
    while (written < line.size()) {
        ssize_t count = write(file_, line.data() + written, line.size() - written);
        if (count > 0) written += std::size_t(count);
        else if (errno != EINTR) break;
    }
    if (written == line.size()) return fileSize_ += written, true;
    if (ftruncate(file_, off_t(fileSize_)) != 0) Log::Error("LocalService", "half a line stays in {}", path_);
    return false;
}

void ServiceStore::Load() {
    Files::RemoveHalfWritten(path_);  // a program that was killed may have left them, and they could fill the disk
    const bool isNew = !Files::Exists(path_);
    Result<std::string> text = isNew ? std::string() : Files::Read(path_);
    if (!text) throw std::runtime_error(text.Error());  // otherwise an empty file would replace the unreadable one
    isDamagedStill_ = !isNew && !Read(*text);
    if (isDamagedStill_) {
        ReplaceDamaged();
    } else if (!Rewrite()) {  // the disk may be full, so the old file stays, without half a line at its end
        Open();
        fileSize_ = text->rfind('\n') + 1;
        if (file_ >= 0 && ftruncate(file_, off_t(fileSize_)) != 0)
            Log::Error("LocalService", "half a line stays in {}", path_);
    }
    isNew_ = isNew;
}

static std::size_t ReadableBytes(const std::string& text) {
    std::size_t size = 0;
    for (const std::string& line : engine::Split(text, '\n'))
        if (Json::Parse(line)) size += line.size();
    return size;
}

// Limits the copies of damaged files. The newest stays, because the player is told about it, and of the others those
// from which most can be read.
static void LimitCopies(const std::string& path, const std::string& newest) {
    constexpr std::size_t MostOthers = 4;
    std::vector<std::pair<std::size_t, std::string>> others;
    std::set<std::string> known{Files::Read(newest).Or({})};
    for (const std::string& place : Files::PlacesBeside(path, "damaged")) {
        const Result<std::string> text = Files::Read(place);
        if (!text || place == newest) continue;
        if (known.insert(*text).second) others.emplace_back(ReadableBytes(*text), place);
        else Files::Remove(place);
    }
    StableSort(others, std::greater(), [](auto& copy) { return copy.first; });
    for (std::size_t i = MostOthers; i < others.size(); ++i) Files::Remove(others[i].second);
}

// Gives the damaged file a second name, under which it stays when a new file takes its place. Returns the name; empty
// if the disk is full. An earlier start may have given it one already, and then have failed or been killed.
std::string ServiceStore::KeepDamaged() const {
    const Result<std::string> text = Files::Read(path_);
    if (!text) return "";
    for (const std::string& place : Files::PlacesBeside(path_, "damaged"))
        if (Files::Read(place).Or({}) == *text) return place;
    const std::string place = Files::FreePlaceBeside(path_, "damaged");
    std::error_code error;
    std::filesystem::create_hard_link(path_, place, error);
    return !error || Files::WriteWhole(place, *text) ? place : "";
}

bool ServiceStore::ReplaceDamaged() {
    const std::string kept = KeepDamaged();
    if (kept.empty() || !Rewrite()) return false;
    damaged_ = kept;
    Log::Error("LocalService", "{} is damaged; kept as {}", path_, damaged_);
    LimitCopies(path_, damaged_);
    return true;
}

void ServiceStore::Open() {
    if (file_ >= 0) close(file_);
    file_ = open(path_.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
    if (file_ < 0) Log::Error("LocalService", "{} can't be opened: nothing will be kept", path_);
}

constexpr const char* Lines = "#lines";  // the first line of a complete file says how many lines follow

bool ServiceStore::Read(std::string_view text) {
    std::int64_t missing = 0;
    bool isWhole = true;
    std::string_view rest = text;
    for (std::size_t end; (end = rest.find('\n')) != rest.npos; rest.remove_prefix(end + 1), --missing) {
        Result<Json> changes = end ? Json::Parse(rest.substr(0, end)) : Json::Object();
        if (!changes || !changes->IsObject()) isWhole = false;
        else if (changes->Has(Lines)) missing = (*changes)[Lines].Long() + 1;
        else
            for (auto& [key, value] : changes->ChangeMembers()) {
                if (value) documents_[key] = std::move(value);
                else documents_.erase(key);
            }
    }
    // The program may have ended while writing the last line. Half a line at the end is no damage, because that request
    // was never answered.
    return isWhole && missing <= 0 && rest.size() < text.size() && rest.find('\0') == rest.npos;
}

bool ServiceStore::Rewrite() {
    std::string text = Json::Object({{Lines, documents_.size()}}).Print() + "\n";
    for (auto& [key, value] : documents_) text += Json::Object({{key, value}}).Print() + "\n";
    if (Result<void> written = Files::WriteWhole(path_, text); !written) {
        Log::Warn("LocalService", "{}", written.Error());
        return false;
    }
    Open();
    fileSize_ = rewrittenSize_ = text.size();
    isDamagedStill_ = false;
    return true;
}
