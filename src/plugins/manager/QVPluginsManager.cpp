/*
 * Brings the framework up and gives the rest of the game one running object. Initialize prepares
 * preferences and the debug configuration first, then adds the component to an object that
 * survives scene changes; Created does the remaining steps and makes the component the current
 * one. Analytics events go from here to QVPluginsCPPManager.
 */
#include "plugins/manager/QVPluginsManager.h"

#include "engine/base/Files.h"
#include "plugins/manager/QVPluginsCPPManager.h"
#include "plugins/manager/QVZuvioManager.h"
#include "plugins/native/AndroidNativeManager.h"
#include "plugins/prefs/PluginsCloudPref.h"
#include "plugins/prefs/QVCountryUtil.h"
#include "plugins/prefs/QVPlayerPref.h"

namespace {
Ref<QVPluginsManager> current;
}

void QVPluginsManager::InitializeUtilClasses() {
    QVPlayerPref::CreateInstance();
    // With no such file in either folder the debugger is handed an empty text.
    ManageQVPluginsDebugger(ReadFromExternalStorage("QVPluginsConfig.txt"));
}

QVPluginsManager& QVPluginsManager::Initialize() {
    if (current) return *current;
    InitializeUtilClasses();
    PluginsCloudPref::Initialize();
    SceneObject* object = SceneObject::New("QVPluginManager");
    object->KeepAcrossScenes();
    return *object->Add<QVPluginsManager>();
}

Ref<QVPluginsManager> QVPluginsManager::Instance() { return current; }

void QVPluginsManager::Created() {
    current = this;
    IsApplicationQuit = false;
    QVZuvioManager::Initialize(this);
    QVCountryUtil::Instance().Initialize();
    GetGameId();
    isBuildVersionChanged = CheckIfBuildVersionChanged();
    // Set after the build check, so that whoever sees the framework ready can already read
    // IsBuildVersionChanged.
    hasInitilized = true;
    QVPluginsCPPManager::Initialize();
    StartRoutine(SendQVAEventForCountry());
}

Routine QVPluginsManager::SendQVAEventForCountry() {
    // Reading the country does not wait for the service, so the pause gives its answer time to
    // arrive. The event then carries name and code in one text, such as "GERMANY;DE".
    co_await RealSeconds(5);
    SendAnalyticsEvent("Player_Data", QVCountryUtil::GetCountry() + ";" + QVCountryUtil::GetCountryCode());
}

std::string QVPluginsManager::ReadFromExternalStorage(const std::string& fileName) {
    using Native = AndroidNativeManager;
    std::string text = Native::CallStatic<std::string>(Native::CLASS_UTIL, "readFileFromExternalStorage",
                                                       {Native::GetContextForAndroid(), fileName});
    // An empty file from outside counts as none, and the player's own folder is tried next.
    if (!text.empty()) return text;
    Result<std::string> path = Files::Below(Files::DataFolder(), fileName);
    return path && Files::Exists(*path) ? Files::Read(*path).Or({}) : std::string();
}

void QVPluginsManager::SendAnalyticsEvent(const std::string& eventName, const std::string& subEventName,
                                          const std::string& currencyName, const std::string& currencyValue,
                                          const std::string& accountBalance) {
    QVPluginsCPPManager::SendQVAEvent(eventName, subEventName, currencyName, currencyValue, accountBalance);
}
