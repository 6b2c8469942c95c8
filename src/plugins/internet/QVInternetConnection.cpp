#include "plugins/internet/QVInternetConnection.h"

#include "plugins/internet/NetworkUtil.h"
#include "plugins/internet/QVInternet.h"
#include "plugins/manager/QVPluginsLogs.h"

void QVInternetConnection::StartInternetMonitoring() {
    QVPluginsLogs::Log("QVInternetConnection->>StartInternetMonitoring->>Starting");
    QVInternet::Instance().InitializeInternetMonitoring();
}
void QVInternetConnection::StopInternetMonitoring() {
    QVPluginsLogs::Log("QVInternetConnection->>StopInternetMonitoring");
    QVInternet::Instance().TerminateInternetMonitoring();
}
void QVInternetConnection::PauseInternetMonitoring() {
    QVPluginsLogs::Log("QVInternetConnection->>PauseInternetMonitoring");
    QVInternet::Instance().StopInternetMonitoringThread();
}
bool QVInternetConnection::IsInternetConnected() {
    return NetworkUtil::IsNetworkAvailable() && QVInternet::Instance().IsInternetConnected();
}
