#pragma once
#include <string>

#include "plugins/native/AndroidNativeManager.h"

// Shortcuts beside the game's icon that open it in one of its modes.
class QVNativeShortcutIconUtil {
public:
    static constexpr const char* CLASS_NAME = "com.quorvelgames.plugins.appshortcuts.QVAppShortcutsUtil";

    static void AddHomeScreenIcon(const std::string& title, const std::string& subTitle,
                                  const std::string& developerData, const std::string& imageName) {
        AndroidNativeManager::CallStatic(
            CLASS_NAME, "setDynamicShortcut",
            {AndroidNativeManager::GetContextForAndroid(), developerData, title, subTitle, imageName});
    }
};
