/*
 * Learns the time and the state of the connection from the same questions, in a loop on a worker's
 * thread. Each round walks the sources in order, keeps the outcome in atomics that the main thread
 * can read, posts the time there and sleeps. Stop() sets a flag that the loop and the walk check,
 * and wakes the sleeper.
 */
#include "plugins/internet/QVInternetThread.h"

#include <chrono>

#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/base/MainThread.h"
#include "engine/net/Http.h"
#include "engine/net/Udp.h"

void QVInternetThread::Run() {
    int interval = config_.updateIntervalInMillisIfNotReachable, increment = 0;
    while (!stopped_) {
        int status = 404;
        std::int64_t millis = GetCurrentMillis(status);
        // A stop may have cut the walk short, so its result is dropped and the last complete
        // answer stays.
        if (stopped_) break;
        millis_ = millis;
        // The status decides, not the time: a good reply without a readable date gives 0
        // milliseconds but keeps its own status.
        connected_ = config_.IsHttpCodeValid(status);
        interval = NextInterval(config_, interval, increment, millis > 0);
        // Takes the number by value and not the object, since the task may run after this run is
        // gone. A round without an answer posts 0.
        engine::MainThread::Post([millis] { GameClock::Hear(millis / 1000); });
        Sleep(interval);
    }
    ended_ = true;
}

// The pause grows by a second with each success in a row, until it is above the most.
int QVInternetThread::NextInterval(const QVInternetConfigData& config, int interval, int& increment, bool success) {
    if (!success) {
        increment = 0;
        return config.updateIntervalInMillisIfNotReachable;
    }
    // With a base of 3000 and a most of 5000, successes in a row give 3000, 4000, 5000 and 6000.
    // Then the increment is 0 and the pause stays at 6000 until a failure brings back 3000.
    interval += increment;
    increment = interval > config.maxUpdateIntervalInMillis ? 0 : 1000;
    return interval;
}

void QVInternetThread::Stop() {
    // Without the lock the flag could change between Sleep()'s check and its wait; the wake-up
    // would be lost and the pause slept to its end.
    std::lock_guard lock(mutex_);
    stopped_ = true;
    wake_.notify_all();
}

void QVInternetThread::Sleep(int milliseconds) {
    std::unique_lock lock(mutex_);
    wake_.wait_for(lock, std::chrono::milliseconds(milliseconds), [this] { return stopped_.load(); });
}

std::int64_t QVInternetThread::GetCurrentMillis(int& status) {
    std::int64_t millis = 0;
    status = 404;
    for (const std::string& source : config_.timeServersList) {
        if (stopped_) break;
        millis = source.starts_with("http") ? GetMillisFromHTTPServer(source, status)
                                            : GetMillisFromNTPServer(source, status);
        if (millis > 0) break;
        // Stop() cuts this second short too. It also passes after the last source has failed, on
        // top of the pause in Run().
        Sleep(1000);
    }
    return millis;
}

std::int64_t QVInternetThread::GetMillisFromHTTPServer(const std::string& address, int& status) const {
    HttpRequest request = HttpRequest::Head(address);
    request.deadline = std::max(config_.timeoutInMillis, 1000) / 1000.0;
    request.headers = {{"Cache-Control", "no-cache, no-store"}};
    HttpReply reply = engine::Http::SendAndWait(request, &stopped_);
    status = reply.Ok() ? reply.status : 404;
    auto date = DateTime::Parse(reply.Header("Date"));
    return date && reply.Ok() ? date->UnixMilliseconds() : 0;
}

std::int64_t QVInternetThread::GetMillisFromNTPServer(const std::string& host, int& status) const {
    std::string question(48, '\0');
    question[0] = 0x1B;  // version 3, from a client
    Result<std::string> reply = engine::Udp::Ask(host, 123, question, 5);
    std::int64_t millis = reply ? GetTimeFromNTPServerResponse(*reply) : 0;
    // Time servers have no status codes, so 200 and 404 stand in and Run() can judge both kinds of
    // source alike.
    status = millis > 0 ? 200 : 404;
    return millis;
}

std::int64_t QVInternetThread::GetTimeFromNTPServerResponse(const std::string& reply) {
    if (reply.size() < 48) return 0;
    auto number = [&reply](std::size_t at) {
        std::uint64_t value = 0;
        // The bytes come highest first. The cast keeps those above 127 from turning negative and
        // spoiling the value.
        for (std::size_t i = at; i < at + 4; ++i) value = value << 8 | static_cast<unsigned char>(reply[i]);
        return value;
    };
    constexpr std::int64_t from1900To1970 = 2208988800000;
    // Seconds since 1900 stand at byte 40, and at 44 their fraction in parts of 2^32: 0x80000000 *
    // 1000 >> 32 is 500 milliseconds. Zeros in both give a negative result, which callers take as
    // no time.
    return std::int64_t(number(40) * 1000 + (number(44) * 1000 >> 32)) - from1900To1970;
}
