#pragma once
#include <string>

#include "engine/base/Event.h"

// The front of the remote configuration: started once at launch, then asked how far the
// files are. What they say, PluginsManager tells.
class GameBalancingPlugin {
public:
    static engine::Event<> OnGameBalancingInitializeComplete;
    static engine::Event<> OnAllRequiredFilesDownloadComplete;
    static engine::Event<const std::string&> OnFileDownloadComplete;  // written, with its name

    // The callback comes once, whatever the outcome; the files may still be on their way then.
    static void Initialize(const std::string& language, bool shouldDownloadNewsFeedImages, engine::Callback<> callback,
                           bool isNewsFeedsEnabled);
    static bool IsInitialized();
    static bool IsBuildVersionChanged();
    static bool IsAllRequiredFilesDownload();  // those that the start should wait for
    static bool IsAllFilesDownloaded();
    static void IsAnyRequiredFileChangeOnServer(engine::Callback<bool> callback);

    static void Reset();

private:
    static void OnInitialized(const engine::Callback<>& callback);
};
