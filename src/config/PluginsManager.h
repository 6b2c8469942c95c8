#pragma once
#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

// What starts before everything else: stored values, the developers' file, marks that follow the player, his country.
// The rest of the game asks here for remote variables and content files.
class PluginsManager : public Component {
public:
    // The game calls it first of all; a second call gives the running one.
    static PluginsManager& Initialize();

    // The variable's value as the service set it, empty when it set none. "1" means true.
    static std::string GetVariableValue(const std::string& variableName);
    static std::int64_t GetVariableNumber(const std::string& variableName, std::int64_t fallback = 0);
    static int GetVariableInt(const std::string& variableName, int fallback = 0);

    // A content file by its name with ending, "GameBalancing/_GameVariables.txt": the copy that the service delivered,
    // else the shipped one. Empty when there is neither.
    static std::string GetFileData(const std::string& fileName);

    static void DeleteQVPluginsData();  // what was downloaded: it is fetched anew

private:
    Routine SendQVAEventForCountry();
};
