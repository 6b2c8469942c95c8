#pragma once
#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

// Starts what everything else needs: stored values, the settings for debugging, and the player's country. Variables and
// content files can be read here once `GameVariableAPI::OnInitialized` was raised.
class PluginsManager : public Component {
public:
    // The game calls this first. Further calls return the existing instance.
    static PluginsManager& Initialize();

    // The value of this variable, as the service has set it or as it ships with the game. Empty if there is none.
    static std::string GetVariableValue(const std::string& variableName);
    static std::int64_t GetVariableNumber(const std::string& variableName, std::int64_t fallback = 0);
    static int GetVariableInt(const std::string& variableName, int fallback = 0);

    // The contents of a content file, such as "GameBalancing/_GameVariables.txt": the downloaded version, or else the
    // shipped one. Empty if there is neither.
    static std::string GetFileData(const std::string& fileName);

    static void DeleteQVPluginsData();  // deletes downloaded files, so that they are downloaded again

private:
    Routine SendQVAEventForCountry();
};
