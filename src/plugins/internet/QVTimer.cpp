/*
 * Keeps one server clock for the program and asks for the time again after each pause. Callbacks
 * collect in waiting_ while asking_ marks a question under way, and OnTime() answers them all with
 * the same value, 0 or less on failure.
 */
#include "plugins/internet/QVTimer.h"

#include "engine/scene/Loop.h"
#include "plugins/manager/PluginsManager.h"
#include "plugins/manager/QVPluginsLogs.h"

engine::Event<bool, std::int64_t> QVTimer::OnTimerPause;

QVTimer& QVTimer::Instance() {
    static QVTimer* timer = new QVTimer;  // the monitor's thread may set it until the very end
    return *timer;
}
QVTimer::QVTimer() {
    PluginsManager::OnApplicationPaused.Add(this, &QVTimer::OnPause);
    engine::OnReset([this] { asking_ = false, waiting_.clear(); });  // what was asked then is never answered
}

void QVTimer::Initialize() {
    if (!Instance().IsInitialized()) Instance().RefreshCurrentTimeFromServer();
}

void QVTimer::RefreshCurrentTimeFromServer(engine::Callback<std::int64_t> callback) {
    if (callback) waiting_.push_back(std::move(callback));
    if (std::exchange(asking_, true)) return;
    Timer::RefreshCurrentTimeFromServer({this, &QVTimer::OnTime});
}

void QVTimer::OnTime(std::int64_t time) {
    QVPluginsLogs::Log("QVTimer->>RefreshCurrentTimeFromServer->>Server Time: {0}", time);
    asking_ = false;
    if (time > 0) SetServerTimeInMillis(time, true);
    // The clock is set and asking_ cleared by now, so a callback sees the new time and may ask
    // again. Its new entry goes into the emptied list, not the one being walked.
    for (auto& callback : std::exchange(waiting_, {})) callback(time);
}

void QVTimer::OnPause(bool paused) {
    // Told before the stopwatch stops, so that listeners still get the server's time.
    OnTimerPause(paused, CurrentMilliSeconds());
    if (paused) StopStopwatch();
    else RefreshCurrentTimeFromServer();
}
