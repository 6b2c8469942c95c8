#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

// The framework that starts before everything else: data folders, the project's configuration, remote variables and
// content files. This is what the rest of the game asks; QVPluginsManager is the object that runs.
class PluginsManager : public Component {
public:
    // The variable's value as the service set it, empty when it set none. "1" means true.
    static std::string GetVariableValue(const std::string& variableName);
    static std::int64_t GetVariableNumber(const std::string& variableName, std::int64_t fallback = 0);

    // A content file by its name with ending, "GameBalancing/_GameVariables.txt": the copy that the service delivered,
    // else the shipped one. Empty when there is neither.
    static std::string GetFileData(const std::string& fileName);

    static bool hasInitilized;  // the framework is ready
    static std::string gameId;
    static const std::string& GetGameId();
    static bool IsApplicationQuit;
    static bool IsBuildVersionChanged() { return isBuildVersionChanged; }

    static engine::Event<bool> OnApplicationPaused;  // true: paused
    static engine::Event<> onBuildVersionChanged;
    static engine::Event<const std::string&> onDeepLinkActivated;  // the game was opened through a link

    static std::string GetQVPluginsDataFolderPath();

    // Another build than at the last start: what was downloaded is thrown away, so that it is fetched anew.
    static bool CheckIfBuildVersionChanged();
    static void DeleteQVPluginsData();
    static std::string BackupQVPluginsData();  // for developers: a copy beside the files from outside, and where it is
    static void ManageQVPluginsDebugger(const std::string& json);

    void Paused(bool paused) override;
    void Quitting() override;
    void Destroyed() override;

protected:
    static bool isBuildVersionChanged;
};
