#include "engine/base/Files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <map>

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace fs = std::filesystem;

namespace engine::Files {
namespace {

class Descriptor {
public:
    Descriptor(const std::string& path, int flags) : fd_(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() { Close(); }
    bool IsOpen() const { return fd_ >= 0; }
    bool Write(std::string_view text) {
        while (!text.empty()) {
            ssize_t count = write(fd_, text.data(), text.size());
            if (count < 0 && errno == EINTR) continue;
            if (count <= 0) return false;
            text.remove_prefix(std::size_t(count));
        }
        return true;
    }
    bool Flush() { return fsync(fd_) == 0; }
    bool Close() {
        int fd = fd_;
        fd_ = -1;
        return fd < 0 || close(fd) == 0;
    }
    int Number() const { return fd_; }

private:
    int fd_;
};

Failure Reason(std::string_view what, const std::string& path) {
    return Fail("{} {}: {}", what, path, std::strerror(errno));
}

std::string FolderOf(const std::string& path) {
    std::string folder = fs::path(path).parent_path().string();
    return folder.empty() ? "." : folder;
}

std::string GameFolder(const char* variable, const char* belowHome) {
    const char* set = std::getenv(variable);
    const char* home = std::getenv("HOME");
    std::string base = set && set[0] == '/' ? set : std::string(home && *home ? home : "/tmp") + belowHome;
    std::string folder = base + "/robot-fighting";
    if (!MakeFolder(folder)) Log::Error("Files", "can't make the folder {}", folder);
    return folder;
}

}  // namespace

Result<std::string> Read(const std::string& path) {
    Descriptor file(path, O_RDONLY);
    struct stat info {};
    if (!file.IsOpen() || fstat(file.Number(), &info) != 0) return Reason("can't read", path);
    if (S_ISDIR(info.st_mode)) return Fail("can't read {}: it is a folder", path);
    std::string text(std::size_t(std::max<off_t>(info.st_size, 0)), '\0');
    std::size_t size = 0;
    for (;;) {
        if (size == text.size()) text.resize(size + 4096);  // the file may be longer than its size says
        ssize_t count = read(file.Number(), text.data() + size, text.size() - size);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return Reason("can't read", path);
        if (count == 0) break;
        size += std::size_t(count);
    }
    text.resize(size);
    return text;
}

Result<void> WriteWhole(const std::string& path, std::string_view content) {
    static std::atomic<int> counter = 0;
    std::string folder = FolderOf(path);
    if (!MakeFolder(folder)) return Fail("can't make the folder {}", folder);
    std::string beside = fmt::format("{}.{}-{}.new", path, getpid(), ++counter);
    Descriptor file(beside, O_WRONLY | O_CREAT | O_TRUNC);
    bool good = file.IsOpen() && file.Write(content) && file.Flush() && file.Close() &&
                std::rename(beside.c_str(), path.c_str()) == 0;
    if (!good) {
        Failure failure = Reason("can't write", path);
        unlink(beside.c_str());
        return failure;
    }
    // Some file systems can't flush a folder. That is no error: the text itself is already on the disk.
    Descriptor(folder, O_RDONLY | O_DIRECTORY).Flush();
    return {};
}

bool Keep(const std::string& path, std::string_view content) {
    if (content.empty()) return false;
    const auto since = std::chrono::steady_clock::now();
    Result<void> written = WriteWhole(path, content);
    if (!written) Log::Warn("Files", "{}", written.Error());
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - since;
    Log::Debug("Files", "{} written in {:.3f} s", path, passed.count());
    return bool(written);
}

Result<void> Append(const std::string& path, std::string_view content) {
    if (!MakeFolder(FolderOf(path))) return Fail("can't make the folder {}", FolderOf(path));
    Descriptor file(path, O_WRONLY | O_CREAT | O_APPEND);
    if (!file.IsOpen() || !file.Write(content) || !file.Close()) return Reason("can't write", path);
    return {};
}

bool Exists(const std::string& path) {
    std::error_code error;
    return fs::status(path, error).type() != fs::file_type::not_found;
}
bool IsFolder(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}
bool MakeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return IsFolder(path);
}
bool Remove(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
    return !Exists(path);
}

std::vector<std::string> List(const std::string& folder, bool withSubfolders) {
    std::vector<std::string> names;
    std::error_code error;
    auto add = [&](const fs::directory_entry& entry) {
        std::error_code ignored;
        if (entry.is_regular_file(ignored)) names.push_back(fs::path(entry).lexically_relative(folder).string());
    };
    if (withSubfolders)
        for (fs::recursive_directory_iterator at(folder, error), end; !error && at != end; at.increment(error))
            add(*at);
    else
        for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) add(*at);
    std::sort(names.begin(), names.end());
    return names;
}

static std::map<int, std::string> NumberedBeside(const std::string& path, std::string_view kind) {
    const std::string begin = fmt::format("{}.{}-", path, kind), nameBegins = fs::path(begin).filename().string();
    std::map<int, std::string> found;
    std::error_code error;
    for (fs::directory_iterator at(FolderOf(path), error), end; !error && at != end; at.increment(error)) {
        std::string name = at->path().filename().string(),
                    number = name.substr(std::min(name.size(), nameBegins.size()));
        if (int value = ParseInt(number); name.starts_with(nameBegins) && value > 0) found[value] = begin + number;
    }
    return found;
}
std::vector<std::string> PlacesBeside(const std::string& path, std::string_view kind) {
    std::vector<std::string> places;
    for (auto& [number, place] : NumberedBeside(path, kind)) places.push_back(place);
    return places;
}
std::string FreePlaceBeside(const std::string& path, std::string_view kind) {
    const auto taken = NumberedBeside(path, kind);
    return fmt::format("{}.{}-{}", path, kind, taken.empty() ? 1 : taken.rbegin()->first + 1);
}

Result<std::string> SetAside(const std::string& path, const std::string& beside) {
    std::string place = FreePlaceBeside(beside.empty() ? path : beside, "damaged");
    if (std::rename(path.c_str(), place.c_str()) != 0) return Reason("can't set aside", path);
    return place;
}

void RemoveHalfWritten(const std::string& path) {
    std::string folder = IsFolder(path) ? path + "/" : FolderOf(path) + "/",
                begin = IsFolder(path) ? folder : path + ".";
    for (const std::string& name : List(folder))
        if ((folder + name).starts_with(begin) && name.ends_with(".new")) Remove(folder + name);
}

bool Claim(const std::string& path) {
    // Once claimed, the file stays open, because the open file holds the claim.
    int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    return file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK || (close(file), false);
}

std::string DataFolder() { return GameFolder("XDG_DATA_HOME", "/.local/share"); }
std::string CacheFolder() { return GameFolder("XDG_CACHE_HOME", "/.cache"); }
std::string ContentFolder() {
    const char* set = std::getenv("GAME_CONTENT");
    if (set && *set) return set;
    static const std::string beside = [] {
        std::error_code error;
        fs::path folder = fs::path(Program()).parent_path().parent_path(),
                 installed = folder / "share/games/iron-night";
        return (fs::is_directory(installed, error) ? installed : folder / "content").string();
    }();
    return beside;
}
const std::string& Program() {
    static const std::string program = [] {
        std::error_code error;
        return fs::read_symlink("/proc/self/exe", error).string();
    }();
    return program;
}
// Asks for the program's path at the start, because an update may replace the program later.
[[maybe_unused]] static const std::string& askedAtTheStart = Program();

Result<std::string> Below(const std::string& folder, std::string_view name) {
    fs::path path(name);
    bool sound = !name.empty() && name.find('\0') == name.npos && name.find('\\') == name.npos && path.is_relative();
    for (const fs::path& part : path) sound = sound && part != "..";
    if (!sound) return Fail("\"{}\" is no name of a file below {}", name, folder);
    return (fs::path(folder) / path).string();
}

}  // namespace engine::Files
