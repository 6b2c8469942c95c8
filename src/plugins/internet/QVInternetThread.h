#pragma once
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <string>

#include "plugins/internet/QVInternetConfigData.h"

// One run of the monitor. The main thread only reads its answers and tells it to stop; a new run is a new object, so
// that one that is still finishing never meets the next.
class QVInternetThread {
public:
    explicit QVInternetThread(QVInternetConfigData config) : config_(std::move(config)) {}

    void Run();   // on the worker's thread, until it is stopped
    void Stop();  // a request to a web server ends within a second, one to a time server in its time

    bool IsRunning() const { return !stopped_ && !ended_; }
    bool IsInternetConnected() const { return connected_; }

    // One walk over the sources, to the first that tells a time. `status` is the last one's.
    std::int64_t GetCurrentMillis(int& status);
    static std::int64_t GetTimeFromNTPServerResponse(const std::string& reply);  // 0 or less when it tells none
    static int NextInterval(const QVInternetConfigData& config, int interval, int& increment, bool success);

private:
    std::int64_t GetMillisFromHTTPServer(const std::string& address, int& status) const;
    std::int64_t GetMillisFromNTPServer(const std::string& host, int& status) const;
    void Sleep(int milliseconds);

    const QVInternetConfigData config_;
    std::mutex mutex_;
    std::condition_variable wake_;
    std::atomic<bool> stopped_ = false, ended_ = false, connected_ = true;
    std::atomic<std::int64_t> millis_ = 0;
};
