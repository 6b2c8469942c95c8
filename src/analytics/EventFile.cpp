#include <filesystem>

#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "platform/manager/QVPluginsCPPManager.h"

// Writes the reports about what the player does into a file in the data folder, one line each. Nothing leaves the
// machine. A full file is renamed, which replaces the file that was renamed before, and a new one begins.
namespace {

constexpr std::uintmax_t FullAt = 2'000'000;  // bytes

// Time, name, values, and three fields about money, separated by tabs.
std::string LineOf(const QVPluginsCPPManager::AnalyticsEvent& event) {
    std::string line = engine::DateTime::FromUnixSeconds(GameClock::Seconds()).Text();
    for (const std::string* text :
         {&event.eventName, &event.subEvent, &event.currencyName, &event.currencyValue, &event.accountBalance})
        line += '\t' + engine::Replace(engine::Replace(*text, "\n", " "), "\t", " ");
    while (line.back() == '\t') line.pop_back();
    return line + '\n';
}

void Write(const QVPluginsCPPManager::AnalyticsEvent& event) {
    std::string path = Files::DataFolder() + "/analytics.txt";
    std::error_code none;
    auto size = std::filesystem::file_size(path, none);
    if (!none && size > FullAt) std::filesystem::rename(path, Files::DataFolder() + "/analytics.old.txt", none);
    (void)Files::Append(path, LineOf(event));
}

[[maybe_unused]] const bool writes = (QVPluginsCPPManager::OnAnalyticsEvent.Add(Write), true);

}  // namespace
