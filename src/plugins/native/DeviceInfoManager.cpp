#include "plugins/native/DeviceInfoManager.h"

#include <chrono>
#include <map>

#include "plugins/native/AndroidNativeManager.h"

std::string DeviceInfoManager::language;

namespace {

using Native = AndroidNativeManager;

// Asked until there is an answer, then kept.
const std::string& Known(const char* method) {
    static std::map<std::string, std::string> values;
    std::string& value = values[method];
    if (value.empty() || value == "null")
        value =
            Native::CallStatic<std::string>(Native::CLASS_DEVICE_UTILITIES, method, {Native::GetContextForAndroid()});
    if (value.empty()) value = "null";
    return value;
}

}  // namespace

std::string DeviceInfoManager::GetDeviceUniqueIdentifier() {
    const std::string& id = Known("getAndroidId");
    return id.size() > 60 ? id.substr(0, 59) : id;  // the services keep identifiers cut like this
}
std::string DeviceInfoManager::GetBuildVersion() { return Known("getBuildVersion"); }
