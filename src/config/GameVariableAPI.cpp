#include "config/GameVariableAPI.h"

#include <algorithm>
#include <optional>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Loop.h"
#include "platform/internet/AskWebService.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/CryptoUtil.h"
#include "platform/util/QVImageUtil.h"

namespace {

constexpr const char *versionKey = "local_game_variable_version", *cohortKey = "local_cohort_id",
                     *buildKey = "qv_plugin_game_balancing_build_version";
constexpr const char* shippedReply = "QuorvelGamesData/game_variable_api_files/game_variable_android";

std::optional<JsonSchema> current;
[[maybe_unused]] const bool variablesReset = (engine::OnReset(&GameVariableAPI::Reset), true);

std::string SavedReplyPath() { return QVZuvioManager::GetQVPluginsDataFolderPath() + "/GameVariable_JSON.bin"; }

// Reads an answer of the service, encrypted or plain. Returns null for any other text and for an answer that reports an
// error.
std::optional<Json> ReadReply(const std::string& text) {
    if (text.empty()) return {};
    Result<Json> json = Json::Parse(CryptoUtil::PlainText(text));
    bool good = json && json->IsObject() && (!json->Has("status") || ToLower((*json)["status"].Text()) == "ok");
    if (!good)
        Log::Debug("GameVariables", "the reply can't be used: {}",
                   json ? "its status is " + (*json)["status"].Text() : json.Error());
    return good ? std::optional(*std::move(json)) : std::nullopt;
}

std::optional<Json> SavedReply() { return ReadReply(CryptoUtil::PlainFile(SavedReplyPath())); }

std::optional<Json> LocalReply() {
    auto saved = SavedReply();
    if (saved && saved->Size() > 0) return saved;
    Json shipped = GameVariableAPI::ShippedReply();
    return shipped.IsObject() ? std::optional(std::move(shipped)) : std::nullopt;
}

// At the first start of each version of the game, stores the version tags of the files that ship with it.
void TakeTagsOfShippedFiles() {
    std::string build = DeviceInfoManager::GetBuildVersion();
    if (QVPlayerPref::GetString(buildKey, "-1") == build) return;
    QVPlayerPref::SetString(buildKey, build);
    Json reply = GameVariableAPI::ShippedReply();
    for (const Json& file : reply["files"].Items())
        CDNFileInfo::UpdateLocalMD5(file["name"].Text(), file["md5"].Text());
}

}  // namespace

CDNFileInfo* JsonSchema::GetFileInfo(const std::string& fileName) {
    for (CDNFileInfo& file : files)
        if (file.name == fileName) return &file;
    return nullptr;
}
bool JsonSchema::IsAllRequiredFilesDownloadComplete() const {
    return std::all_of(files.begin(), files.end(),
                       [](const CDNFileInfo& file) { return !file.isRequiredOnLaunch || file.isFileDownloaded; });
}

Json GameVariableAPI::ShippedReply() {
    std::optional<Json> reply = ReadReply(Resources::Text(shippedReply));
    if (!reply) return {};
    Json variables = (*reply)["gameVariables"];
    for (const std::string& path : Resources::List<Resources::TextAsset>("variables")) {
        Result<Json> family = Json::Parse(Resources::Text(path));
        if (!family) Log::Error("GameBalancing", "{}: {}", path, family.Error());
        else
            for (const auto& [name, value] : family->Members()) variables.Set(name, value);
    }
    reply->Set("gameVariables", std::move(variables));
    return *std::move(reply);
}

bool GameVariableAPI::ParseJSONData(const Json& reply, bool isServerData, JsonSchema& schema) {
    if (!reply.IsObject()) return false;
    schema.status = reply["status"].Text();
    schema.gameVariableVersion = reply["gameVariableVersion"].Float(-1);
    schema.cohortId = reply["cohortId"].Int(-1);
    if (!reply["files"].IsList()) Log::Debug("GameVariables", "the reply has no list of files");
    for (const Json& entry : reply["files"].Items()) {
        CDNFileInfo file(entry);
        if (file.LocalPath().empty()) Log::Debug("GameVariables", "the file name \"{}\" is refused", file.name);
        else schema.files.push_back(std::move(file));
    }
    schema.newsFeedList = QVPlugins::NewsFeed::FromReply(reply);
    Json variables = reply["gameVariables"];
    if (variables.Size() == 0)
        if (auto local = LocalReply()) variables = (*local)["gameVariables"];
    for (const auto& [name, value] : variables.Members())
        schema.gameVariables[name] = value.IsObject() || value.IsList() ? value.Print() : value.Text();

    if (isServerData && schema.gameVariableVersion != GetLocalGameVariablesVersion()) {
        Json kept = reply;
        // If the answer contains no variables, the previous ones stay valid.
        kept.Set("gameVariables", std::move(variables));
        if (Files::Keep(SavedReplyPath(), CryptoUtil::EncryptData(kept.Print())))
            QVPlayerPref::SetFloat(versionKey, schema.gameVariableVersion);
    }
    if (schema.cohortId != GetLocalCohortId()) QVPlayerPref::SetInt(cohortKey, schema.cohortId);
    return true;
}

float GameVariableAPI::GetLocalGameVariablesVersion() { return QVPlayerPref::GetFloat(versionKey); }
int GameVariableAPI::GetLocalCohortId() { return std::max(0, QVPlayerPref::GetInt(cohortKey)); }

static HttpRequest Question(bool isNewsFeedsEnabled, double deadline) {
    std::string url = ProjectManager::GetInstance().gameVariableApiUrl;
    url += "?gameId=" + ProjectManager::GetInstance().GameId() +
           "&uniqueId=" + DeviceInfoManager::GetDeviceUniqueIdentifier() +
           "&gameVariableVersion=" + Json(GameVariableAPI::GetLocalGameVariablesVersion()).Text() +
           "&cohortId=" + std::to_string(GameVariableAPI::GetLocalCohortId()) +
           "&buildVersion=" + DeviceInfoManager::GetBuildVersion() +
           "&isNewsFeedRequired=" + (isNewsFeedsEnabled ? "true" : "false") +
           "&language=" + DeviceInfoManager::GetLanguage();
    return HttpRequest::Get(url, deadline);
}

bool GameVariableAPI::IsAllRequiredFilesDownload() { return current && current->IsAllRequiredFilesDownloadComplete(); }
bool GameVariableAPI::FetchesRequiredFiles() {
    auto isWaitedFor = [](const CDNFileInfo& file) { return file.isRequiredOnLaunch && file.isOnItsWay; };
    return current && std::ranges::any_of(current->files, isWaitedFor);
}
static bool IsStillFetching() {
    return current && !std::ranges::all_of(current->files, &CDNFileInfo::isFileDownloaded);
}

void GameVariableAPI::Initialize(const std::string& language, bool shouldDownloadNewsFeedImages,
                                 engine::Callback<> callback, bool isNewsFeedsEnabled) {
    DeviceInfoManager::language = language;
    if (IsStillFetching()) {
        Log::Debug("GameVariables", "they are being fetched already");
        return callback();
    }
    TakeTagsOfShippedFiles();
    // Seconds. The player is waiting, and the game can also start without the service.
    constexpr double Patience = 5;
    AskWebService(Question(isNewsFeedsEnabled, Patience), [=](const std::string& told) {
        auto reply = ReadReply(told);
        bool isServerData = reply.has_value();
        if (!isServerData) {
            Log::Debug("GameVariables", "the service doesn't answer: the last good answer counts");
            reply = LocalReply();
        }
        JsonSchema schema;
        if (reply) ParseJSONData(*reply, isServerData, schema);
        current = std::move(schema);
        if (reply) QVPlugins::NewsFeed::UpdateLocalNewsFeedData(*reply, current->newsFeedList);
        if (shouldDownloadNewsFeedImages)
            for (auto& feed : current->newsFeedList) feed.DownloadImages();
        DownloadFiles();
        OnInitialized();
        callback();
    });
}

JsonSchema* GameVariableAPI::Current() { return current ? &*current : nullptr; }
void GameVariableAPI::Reset() { current.reset(); }

// Downloads the files that the start needs. If none of them is missing, downloads the others.
void GameVariableAPI::DownloadFiles() {
    bool complete = current->IsAllRequiredFilesDownloadComplete();
    std::vector<std::string> names;
    for (const CDNFileInfo& file : current->files)
        if (file.ShouldDownloadFile() && file.isRequiredOnLaunch != complete) names.push_back(file.name);
    for (const std::string& name : names) DownloadFile(name);
}
void GameVariableAPI::DownloadNonRequiredFiles() {
    std::vector<std::string> names;
    for (const CDNFileInfo& file : current ? current->files : std::vector<CDNFileInfo>())
        if (file.ShouldDownloadFile() && !file.isRequiredOnLaunch) names.push_back(file.name);
    for (const std::string& name : names) DownloadFile(name);
}

void GameVariableAPI::DownloadFile(const std::string& name) {
    CDNFileInfo& file = *current->GetFileInfo(name);
    file.isOnItsWay = true;
    std::string url = Http::EscapeAddress(ProjectManager::Full(file.cdnUrl));
    const bool isThere = Files::Exists(file.LocalPath());
    Log::Debug("GameVariables", "{} is fetched: {}", name, isThere ? "it has changed" : "it isn't here");
    Http::Send(HttpRequest::Get(url, 300), [name](const HttpReply& reply) { Finish(name, reply); });
}

void GameVariableAPI::Finish(const std::string& name, const HttpReply& reply) {
    CDNFileInfo* file = current ? current->GetFileInfo(name) : nullptr;
    if (!file) return;  // the game has restarted, or the file is no longer offered
    file->isOnItsWay = false;
    if (!reply.error.empty() || !file->Save(file->Unpack(reply.body))) {
        Log::Debug("GameVariables", "{} can't be fetched: {}", name,
                   reply.error.empty() ? "it is empty, or can't be unpacked" : reply.error);
        return;  // keeps the old tag, so that the next start tries again
    }
    Log::Debug("GameVariables", "{} has been fetched: {} bytes in {:.1f} s", name, reply.body.size(), reply.seconds);
    bool completes = file->isRequiredOnLaunch && current->IsAllRequiredFilesDownloadComplete();
    if (completes) DownloadNonRequiredFiles();
    OnFileFetched(name);
}

// Whether the game should restart because of this file: the start needs it, and the service didn't offer this version
// yet when the game started.
static bool CallsForANewStart(const CDNFileInfo& file) {
    const CDNFileInfo* known = current ? current->GetFileInfo(file.name) : nullptr;
    return file.isRequiredOnLaunch && file.isFileChangedOnServer && !file.LocalPath().empty() &&
           !(known && known->md5 == file.md5);
}

void GameVariableAPI::IsAnyRequiredFileChangeOnServer(engine::Callback<bool> callback) {
    if (IsStillFetching()) return callback(false);  // files of an earlier change are still on their way
    AskWebService(Question(false, 20), [callback](const std::string& told) {
        std::string changed;
        if (auto reply = ReadReply(told); reply && reply->Has("status"))
            for (const Json& entry : (*reply)["files"].Items())
                if (CDNFileInfo file(entry); changed.empty() && CallsForANewStart(file)) changed = file.name;
        if (!changed.empty()) Log::Info("GameVariables", "{} has changed: the game begins anew", changed);
        callback(!changed.empty());
    });
}

std::string GameVariableAPI::GetVariableValue(const std::string& variableName) {
    if (!current) Log::Debug("GameVariables", "{} is asked for too early", variableName);
    const std::string* value = current ? current->gameVariables.Find(variableName) : nullptr;
    return value ? *value : std::string();
}

std::string GameVariableAPI::GetFilePath(const std::string& fileName) {
    CDNFileInfo* file = current ? current->GetFileInfo(fileName) : nullptr;
    return file ? file->LocalPath() : std::string();
}

std::string GameVariableAPI::GetFileData(const std::string& fileName) {
    if (fileName.find('.') == fileName.npos) {
        Log::Debug("GameVariables", "the file name \"{}\" lacks its ending", fileName);
        return {};
    }
    std::string path = GetFilePath(fileName), text = path.empty() ? path : Files::Read(path).Or({});
    return text.empty() ? GetLocalFileData(fileName) : text;
}

std::string GameVariableAPI::GetLocalFileData(const std::string& fileName) {
    const std::string folder = "QuorvelGamesData/game_variable_api_files/cdn_files",
                      name = "/" + fileName.substr(0, fileName.rfind('.'));
    std::string special = folder + "_android" + name;
    const std::string& text = Resources::Text(Resources::Has<Resources::TextAsset>(special) ? special : folder + name);
    return text;
}
