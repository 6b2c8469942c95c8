/*
 * Holds one location for the run, empty until SetUserLocation accepts one. Asking for permission
 * answers within the call, with both states off.
 */
#include "plugins/native/QVLocationManager.h"

#include "engine/base/Json.h"
#include "plugins/manager/QVPluginsLogs.h"

namespace {
QVLocation lastKnownLocation;
}

void QVLocationManager::AskForLocationPermissionAndService(const LocationPopupParams&,
                                                           engine::Callback<bool, bool> callback) {
    if (callback) callback(IsLocationServiceEnabled(), IsLocationPermissionGranted());
    else QVPluginsLogs::Log("QVLocationManager.CallGameCallback()->>Callback is null");
}

const QVLocation& QVLocationManager::GetUserLocation() { return lastKnownLocation; }

void QVLocationManager::SetUserLocation(const std::string& json) {
    Result<QVLocation> location = FromJson<QVLocation>(json);
    // Unreadable JSON, or a position of 0 and 0, leaves the earlier location as it was.
    if (location && (location->latitude > 0 || location->longitude > 0)) lastKnownLocation = *location;
}
