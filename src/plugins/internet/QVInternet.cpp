/*
 * Keeps the connection monitor going from one component that outlives scene changes. Each run is a
 * QVInternetThread with its own copy of the settings, so new settings count from the next run.
 * Update() tries StartThread() again and again, which acts only while monitoring is on, no run is
 * in progress and the wait is over. A pause stops the run but leaves monitoring on; terminating
 * turns both off.
 */
#include "plugins/internet/QVInternet.h"

#include "config/GameBalancingPlugin.h"
#include "engine/base/Json.h"
#include "engine/base/Worker.h"
#include "engine/scene/Time.h"
#include "plugins/internet/QVInternetThread.h"
#include "plugins/manager/PluginsManager.h"
#include "plugins/manager/ProjectManager.h"

namespace {
Ref<QVInternet> instance;
}

QVInternetConfigData QVInternetConfigData::GetDefaultData() {
    return {3000, 20000, 5000, {400, 401, 404, 408, 410, 444, 451, 502, 504}, GetDefaultServerList()};
}
std::vector<std::string> QVInternetConfigData::GetDefaultServerList() {
    std::string address = ProjectManager::Full(ProjectManager::GetInstance().internetCheckUrl);
    // An empty address must not get into the list: it doesn't begin with "http", so
    // QVInternetThread would ask it as a time server.
    return address.empty() ? std::vector<std::string>() : std::vector<std::string>{address};
}

QVInternet& QVInternet::Instance() {
    if (!instance) {
        SceneObject* object = SceneObject::New("QVInternetPlugin");
        object->KeepAcrossScenes();
        instance = object->Add<QVInternet>();
    }
    return *instance;
}

void QVInternet::Created() {
    configData_ = QVInternetConfigData::GetDefaultData();
    GameBalancingPlugin::OnGameBalancingInitializeComplete.Add(this, &QVInternet::UpdateConfigData);
    GameBalancingPlugin::OnFileDownloadComplete.Add(this, [this](const std::string& fileName) {
        if (fileName.find(QVInternetConfigData::fileName) != fileName.npos) UpdateConfigData();
    });
    if (GameBalancingPlugin::IsInitialized()) UpdateConfigData();  // its event has passed already
}

void QVInternet::UpdateConfigData() {
    std::string text = PluginsManager::GetFileData(QVInternetConfigData::fileName);
    // Without a file the present settings stay, while a file that can't be read brings back the
    // defaults.
    if (text.empty()) return;
    Result<QVInternetConfigData> read = FromJson<QVInternetConfigData>(text);
    configData_ = read ? *read : QVInternetConfigData::GetDefaultData();
    for (std::string& source : configData_.timeServersList) source = ProjectManager::Full(source);
    // Sources that came out empty are removed, and if none is left the default list steps in, so
    // that one bad file doesn't leave the monitor without a source to ask.
    std::erase(configData_.timeServersList, std::string());
    if (configData_.timeServersList.empty()) configData_.timeServersList = QVInternetConfigData::GetDefaultServerList();
}

void QVInternet::InitializeInternetMonitoring() {
    isInternetMonitoringInitialized_ = true;
    StartThread();
}
void QVInternet::TerminateInternetMonitoring() {
    // Turned off before the run is stopped, or the next Update() would start another.
    isInternetMonitoringInitialized_ = false;
    StopInternetMonitoringThread();
}
void QVInternet::StopInternetMonitoringThread() {
    if (thread_) thread_->Stop();
    // This stop was wanted, so the wait meant for runs that end by themselves is dropped and the
    // next StartThread() may act at once.
    restartNotBefore_ = 0;
}

// A run that ended by itself is started again no sooner than its pause would have been.
void QVInternet::StartThread() {
    if (!isInternetMonitoringInitialized_ || IsInternetMonitoringInProgress() || Time::Wall() < restartNotBefore_)
        return;
    // A setting of 3000 allows the next start 3 seconds from now; anything below 1000 counts as
    // one second, so a run that keeps ending can't be restarted every frame.
    restartNotBefore_ = Time::Wall() + std::max(configData_.updateIntervalInMillisIfNotReachable, 1000) / 1000.0;
    thread_ = std::make_shared<QVInternetThread>(configData_);
    // The task holds its own share of the run, so replacing thread_ doesn't destroy one that is
    // still finishing.
    engine::Worker::Run([thread = thread_] { thread->Run(); });
}

bool QVInternet::IsInternetMonitoringInProgress() const { return thread_ && thread_->IsRunning(); }
// Before the first run the game counts as connected. After a stop the old run's last answer stands
// until a new run replaces it.
bool QVInternet::IsInternetConnected() const { return !thread_ || thread_->IsInternetConnected(); }

void QVInternet::Update() { StartThread(); }
void QVInternet::Paused(bool paused) {
    if (paused) StopInternetMonitoringThread();
    else StartThread();
}
void QVInternet::Quitting() { TerminateInternetMonitoring(); }
void QVInternet::Destroyed() { TerminateInternetMonitoring(); }
