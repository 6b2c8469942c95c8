/*
 * Writes the framework's log lines to the engine log and, for those that pass the switch, also to
 * one text file per run. The atomic switch is read without a lock, while one mutex guards the
 * file's folder and path. The file gets its name with the first line written after SetBaseFolder;
 * earlier lines reach the engine log only.
 */
#include "plugins/manager/QVPluginsLogs.h"

#include <atomic>
#include <ctime>
#include <mutex>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/resources/Settings.h"

namespace {

std::atomic<bool> enabled = false;

struct LogFile {
    std::mutex mutex;
    std::string baseFolder, path;  // the path is named by the first line and kept for the run
};
LogFile& TheFile() {
    static LogFile file;
    return file;
}

// localtime_r fills the caller's own struct, so threads do not share the static buffer of
// localtime.
std::tm LocalTime() {
    std::time_t now = std::time(nullptr);
    std::tm time{};
    localtime_r(&now, &time);
    return time;
}

void AppendLine(const std::string& line) {
    constexpr const char* days[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    std::lock_guard lock(TheFile().mutex);
    if (TheFile().baseFolder.empty()) return;
    if (TheFile().path.empty()) {
        std::tm now = LocalTime();
        // Numbers are not padded: Monday at 09:05:07 gives Log_Monday_9_5_7.txt.
        TheFile().path = fmt::format("{}/LogFiles/Log_{}_{}_{}_{}.txt", TheFile().baseFolder, days[now.tm_wday],
                                     now.tm_hour, now.tm_min, now.tm_sec);
        // Lines can come from any thread, so the count of log files is raised on the main one.
        engine::MainThread::Post([] { Settings::SetInt("log_file_count", Settings::GetInt("log_file_count") + 1); });
    }
    Result<void> written = Files::Append(TheFile().path, line + "\n");
    // This goes straight to the engine log: Write would lock the same mutex again on this thread.
    if (!written) Log::Warn("Plugins", "{}", written.Error());
}

}  // namespace

bool QVPluginsLogs::DebugLogEnabled() { return enabled; }
void QVPluginsLogs::SetDebugLogEnabled(bool value) { enabled = value; }

void QVPluginsLogs::LogImportant(std::string_view message) {
    if (!message.empty()) Log::Info("Plugins", "{}", message);
}

void QVPluginsLogs::Write(const std::string& message) {
    if (message.empty()) return;
    AppendLine("QV_Logger: " + message);
    Log::Info("Plugins", "{}", message);
}

void QVPluginsLogs::SetBaseFolder(const std::string& folder) {
    std::lock_guard lock(TheFile().mutex);
    TheFile().baseFolder = folder;
}

void QVPluginsLogs::Destroy() {
    std::lock_guard lock(TheFile().mutex);
    // With the switch off at the end, the run's file is deleted; with it on, the file stays.
    if (!enabled && !TheFile().path.empty()) Files::Remove(TheFile().path);
}
