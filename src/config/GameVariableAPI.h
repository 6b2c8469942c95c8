#pragma once
#include <string>
#include <vector>

#include "config/CDNFileInfo.h"
#include "config/VariableNewsFeed.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"

namespace engine {
class Json;
struct HttpReply;
}  // namespace engine

// The service's answer: variables that configure the game, and the content files that it offers.
struct JsonSchema {
    std::string status;
    float gameVariableVersion = -1;
    int cohortId = -1;
    OrderedMap<std::string, std::string> gameVariables;
    std::vector<CDNFileInfo> files;
    std::vector<QVPlugins::NewsFeed> newsFeedList;  // sorted by position

    CDNFileInfo* GetFileInfo(const std::string& fileName);
    bool IsAllRequiredFilesDownloadComplete() const;
};

// Asks the game-variable service at each start. If it doesn't answer, the last good answer is used, or else the one
// that ships with the game.
class GameVariableAPI {
public:
    // `callback` is called once, also after a failure. Files may still be downloading then.
    static void Initialize(const std::string& language, bool shouldDownloadNewsFeedImages, engine::Callback<> callback,
                           bool isNewsFeedsEnabled);
    static inline engine::Event<> OnInitialized;
    static inline engine::Event<const std::string& /*name*/> OnFileFetched;
    static bool IsAllRequiredFilesDownload();  // whether all files that the start waits for have arrived
    static bool FetchesRequiredFiles();

    static std::string GetVariableValue(const std::string& variableName);  // empty if there is none

    static std::string GetFileData(const std::string& fileName);
    static std::string GetLocalFileData(const std::string& fileName);  // the file that ships with the game
    // Path of the local copy, even if it doesn't exist yet. Empty if the service doesn't offer the file.
    static std::string GetFilePath(const std::string& fileName);

    // Checks whether the service has a new version of a file that the start needs, without downloading it.
    static void IsAnyRequiredFileChangeOnServer(engine::Callback<bool> callback);
    static void DownloadNonRequiredFiles();

    static engine::Json ShippedReply();  // all variables that ship with the game; null if they can't be read
    static JsonSchema* Current();        // null before `Initialize` has called back
    static bool ParseJSONData(const engine::Json& reply, bool isServerData, JsonSchema& schema);
    static float GetLocalGameVariablesVersion();
    static int GetLocalCohortId();
    static void Reset();

private:
    static void DownloadFiles();
    static void DownloadFile(const std::string& name);
    static void Finish(const std::string& name, const engine::HttpReply& reply);
};
