/*
 * Needs both the network and the monitor's last answer; asking may create the monitor but doesn't
 * start it.
 */
#include "plugins/internet/QVInternetConnection.h"

#include "plugins/internet/NetworkUtil.h"
#include "plugins/internet/QVInternet.h"

void QVInternetConnection::StartInternetMonitoring() { QVInternet::Instance().InitializeInternetMonitoring(); }
bool QVInternetConnection::IsInternetConnected() {
    return NetworkUtil::IsNetworkAvailable() && QVInternet::Instance().IsInternetConnected();
}
