#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class ProjectManager;

// The framework that starts before everything else: data folders, the project's configuration, remote variables and
// content files. This is what the rest of the game asks; QVPluginsManager is the object that runs.
class PluginsManager : public Component {
public:
    // The variable's value as the service set it, empty when it set none. "1" means true.
    static std::string GetVariableValue(const std::string& variableName);
    static std::int64_t GetVariableNumber(const std::string& variableName, std::int64_t fallback = 0);

    // A content file by its name with ending, "GameBalancing/_GameVariables.txt": the copy that the service delivered,
    // else the shipped one. Empty when there is neither.
    static std::string GetFileData(const std::string& fileName, bool isLocalFileEncrypted = false);
    static std::string GetFileData_Bytes(const std::string& fileName, bool isLocalFileEncrypted = false);
};
