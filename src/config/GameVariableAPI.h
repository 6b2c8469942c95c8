#pragma once
#include <functional>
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

// The service's reply: variables that switch and tune the game, and the content files that it offers.
struct JsonSchema {
    std::string status;
    float gameVariableVersion = -1;
    int cohortId = -1;
    OrderedMap<std::string, std::string> gameVariables;
    std::vector<CDNFileInfo> files;
    std::vector<QVPlugins::NewsFeed> newsFeedList;  // by position

    CDNFileInfo* GetFileInfo(const std::string& fileName);
    bool IsAllRequiredFilesDownloadComplete() const;
};

// Asks the game-variable service once a launch. When it does not answer, its last good reply counts, and without one
// the reply that ships with the game: a variable or a file always has an answer.
class GameVariableAPI {
public:
    // The callback comes once, whatever the outcome; the files may still be on their way then.
    static void Initialize(const std::string& language, bool shouldDownloadNewsFeedImages, engine::Callback<> callback,
                           bool isNewsFeedsEnabled);
    static inline engine::Event<> OnInitialized;
    static inline engine::Event<const std::string& /*name*/> OnFileFetched;  // a newer one, which counts from now on
    static bool IsAllRequiredFilesDownload();                                // those that the start should wait for
    static bool FetchesRequiredFiles();                                      // false also when one has failed

    static std::string GetVariableValue(const std::string& variableName);  // empty when there is none
    static std::string GetVariableValue(const std::string& variableName, const std::string& fallback);

    static std::string GetFileData(const std::string& fileName);
    static std::string GetLocalFileData(const std::string& fileName);  // the shipped
    static std::string GetFilePath(
        const std::string& fileName);  // of the local copy, there or not; empty: no such file

    // The reply's news with their pictures; (none, false) without any. The game asks for none here: its home page shows
    // those of a service of their own, NewsFeedManager.
    static void GetNewsFeedList(engine::Callback<const std::vector<QVPlugins::NewsFeed>&, bool> callback);

    // Whether a file that the start needs has another version now. Changes nothing.
    static void IsAnyRequiredFileChangeOnServer(engine::Callback<bool> callback);
    static void DownloadNonRequiredFiles();

    static engine::Json ShippedReply();  // all variables that the game ships; empty when they can't be read
    static JsonSchema* Current();        // none before the first start has finished
    static bool ParseJSONData(const engine::Json& reply, bool isServerData, JsonSchema& schema);
    static float GetLocalGameVariablesVersion();
    static int GetLocalCohortId();
    static void Reset();  // forgets the run's state: for tests and a restart

private:
    static void DownloadFiles();
    static void DownloadFile(const std::string& name);
    static void Finish(const std::string& name, const engine::HttpReply& reply);
};
