#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/MainThread.h"
#include "engine/base/Text.h"
#include "engine/base/Worker.h"
#include "engine/resources/Resources.h"
#include "plugins/manager/QVPluginsLogs.h"
#include "plugins/manager/QVZuvioManager.h"
#include "plugins/util/Util.h"

namespace fs = std::filesystem;

bool Util::WriteFile(const std::string& path, std::string_view content, bool append) {
    Result<void> written = append ? Files::Append(path, content) : Files::WriteWhole(path, content);
    if (!written) QVPluginsLogs::LogImportant(written.Error());
    return bool(written);
}

std::string Util::ReadFile(const std::string& path) {
    return IsFileExist(path) ? Files::Read(path).Or({}) : std::string();
}

void Util::ReadFile_Asynchronous(const std::string& path, engine::Callback<const std::string&> callback) {
    if (!callback) return;
    if (!IsFileExist(path)) return callback({});
    engine::Worker::Run([path, callback] {
        std::string text = ReadFile(path);
        engine::MainThread::Post([callback, text = std::move(text)] { callback(text); });
    });
}

std::string Util::ReadFileFromResourceFolder(const std::string& resourcePath) {
    std::size_t dot = resourcePath.rfind('.');
    return Trim(Resources::Text(dot == 0 ? resourcePath : resourcePath.substr(0, dot)));
}

bool Util::IsFileExist(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error) && fs::file_size(path, error) > 0 && !error;
}
bool Util::DeleteFile(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error) && fs::remove(path, error);
}

std::string Util::CombinePersistancePath(const std::string& fileName) {
    return QVZuvioManager::GetQVPluginsDataFolderPath() + "/" + fileName;
}
