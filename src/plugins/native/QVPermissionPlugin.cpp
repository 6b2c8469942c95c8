/*
 * Runs the start screen: prepares preferences and log, shows the background, asks for permissions
 * and moves on.
 */
#include "plugins/native/QVPermissionPlugin.h"

#include "engine/scene/Scenes.h"
#include "plugins/manager/NativeOverlays.h"
#include "plugins/manager/QVPluginsManager.h"
#include "plugins/native/AndroidPermissionUtil.h"

void QVPermissionPlugin::Start() {
    QVPluginsManager::InitializeUtilClasses();
    ZuvioBGImageManager::ShowImage("zuvio_bg_image.jpg");
    // Set before asking, because the answer comes inside the next call.
    AndroidPermissionUtil::onAllRequiredPermissionGrantedCallback = {this, &QVPermissionPlugin::StartGame};
    AndroidPermissionUtil::AskAndroidPermissionsOnStart();
}

void QVPermissionPlugin::StartGame(bool) {
    // The scene is loaded here only when no download was started.
    if (!OBBDownloader::StartOBBDownload()) Scenes::Load(firstScene_);
}
