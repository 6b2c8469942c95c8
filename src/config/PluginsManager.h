#pragma once
#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

class PluginsManager : public Component {
public:
    static PluginsManager& Initialize();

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
