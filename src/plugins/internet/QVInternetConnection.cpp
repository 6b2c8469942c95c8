#include "plugins/internet/QVInternetConnection.h"

#include "plugins/internet/NetworkUtil.h"
#include "plugins/internet/QVInternet.h"
#include "plugins/manager/QVPluginsLogs.h"

void QVInternetConnection::StartInternetMonitoring() {
    QVPluginsLogs::Log("QVInternetConnection->>StartInternetMonitoring->>Starting");
    QVInternet::Instance().InitializeInternetMonitoring();
}
bool QVInternetConnection::IsInternetConnected() {
    return NetworkUtil::IsNetworkAvailable() && QVInternet::Instance().IsInternetConnected();
}
