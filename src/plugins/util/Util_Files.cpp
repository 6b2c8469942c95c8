#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/MainThread.h"
#include "engine/base/Text.h"
#include "engine/base/Worker.h"
#include "engine/resources/Resources.h"
#include "plugins/manager/QVPluginsLogs.h"
#include "plugins/manager/QVZuvioManager.h"
#include "plugins/native/AndroidNativeManager.h"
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

std::vector<std::string> Util::ReadLines(const std::string& path) {
    std::string text = engine::Replace(engine::Replace(ReadFile(path), "\r\n", "\n"), "\r", "\n");
    if (text.ends_with('\n')) text.pop_back();
    return text.empty() ? std::vector<std::string>() : Split(text, '\n');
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
bool Util::IsDirectoryExist(const std::string& folder) { return Files::IsFolder(folder); }
void Util::CreateDirectory(const std::string& filePath) {
    if (!filePath.empty()) Files::MakeFolder(fs::path(filePath).parent_path().string());
}
bool Util::DeleteFile(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error) && fs::remove(path, error);
}

bool Util::DeleteFileRegex(const std::string& pathPrefix) {
    std::string folder = fs::path(pathPrefix).parent_path().string();
    for (const std::string& name : Files::List(folder))
        if ((folder + "/" + name).starts_with(pathPrefix)) DeleteFile(folder + "/" + name);
    return true;
}
bool Util::DeleteDirectory(const std::string& folder) {
    return IsDirectoryExist(folder) && Files::Remove(folder) && Files::MakeFolder(folder);
}
bool Util::CopyDirectory(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::create_directories(to, error);
    fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::overwrite_existing, error);
    if (error) QVPluginsLogs::LogImportant("CopyDirectory " + from + ": " + error.message());
    return !error;
}
std::vector<std::string> Util::SearchFileAtPath(const std::string& folder, std::string_view ending) {
    std::vector<std::string> found;
    for (const std::string& name : Files::List(folder, true))
        if (name.ends_with(ending)) found.push_back(folder + "/" + name);
    return found;
}

std::string Util::CombinePersistancePath(const std::string& fileName) {
    return QVZuvioManager::GetQVPluginsDataFolderPath() + "/" + fileName;
}
std::string Util::GetExternalStoragePath() { return AndroidNativeManager::GetExternalStoragePath(); }
std::string Util::WriteFileInExternal_Android(const std::string& fileName, const std::string& text) {
    return AndroidNativeManager::CallStatic<std::string>(AndroidNativeManager::CLASS_UTIL, "writeFileInExternalStorage",
                                                         {fileName, text});
}
