#include "online/backend/QV_TestProfile.h"

#include "config/PluginsManager.h"
#include "engine/base/Text.h"

QV_TestProfile QV_TestProfile::Read(const std::string& lines) {
    QV_TestProfile profile;
    std::string* fields[] = {&profile.Username,    &profile.DeviceID, &profile.Platform,
                             &profile.SaveVersion, &profile.GameID,   &profile.Version};
    std::vector<std::string> values = Split(lines, '\n');
    for (std::size_t i = 0; i < std::min(values.size(), std::size(fields)); ++i)
        if (std::string value = Trim(values[i]); !value.empty()) *fields[i] = value;
    return profile;
}

QV_TestProfile QV_TestProfile::LoadTestProfile() {
    return Read(PluginsManager::GetVariableValue("OB_LOAD_TEST_PROFILE"));
}
