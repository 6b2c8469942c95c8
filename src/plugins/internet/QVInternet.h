#pragma once
#include <memory>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "plugins/internet/QVInternetConfigData.h"

class QVInternetThread;

// Keeps an eye on the connection and the time, on a thread of its own: whether the last source that was asked answered,
// and what time it told. Asked again every few seconds, less often while all goes well.
class QVInternet : public Component {
public:
    static QVInternet& Instance();

    void InitializeInternetMonitoring();
    void TerminateInternetMonitoring();
    void StopInternetMonitoringThread();  // starts again by itself while monitoring is on
    bool IsInternetMonitoringInProgress() const;
    bool IsInitialized() const { return isInternetMonitoringInitialized_; }

    bool IsInternetConnected() const;  // true until a walk over the sources has failed

    void UpdateConfigData();  // from the content files

    void Created() override;
    void Update() override;
    void Paused(bool paused) override;
    void Quitting() override;
    void Destroyed() override;

private:
    void StartThread();

    QVInternetConfigData configData_;
    std::shared_ptr<QVInternetThread> thread_;
    bool isInternetMonitoringInitialized_ = false;
    double restartNotBefore_ = 0;
};
