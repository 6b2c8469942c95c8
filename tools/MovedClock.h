#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <string>

#include "engine/base/Dates.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

// The machine's clock plus an offset, which is kept in a file.
class MovedClock {
public:
    explicit MovedClock(std::string file) : file_(std::move(file)) {
        ahead_ = kept_ = engine::ParseLong(engine::Files::Read(file_).Or({}));
    }
    std::int64_t Seconds() const { return engine::DateTime::Now().UnixSeconds() + ahead_; }
    void Pass(std::int64_t seconds) { ahead_ += seconds, Keep(); }
    // Moves the clock forward to this moment, but never back. `Keep` saves the change.
    void Reach(std::int64_t moment) { ahead_ += std::max<std::int64_t>(0, moment - Seconds()); }
    void Keep() {
        if (kept_ != ahead_) (void)engine::Files::WriteWhole(file_, fmt::format("{}", kept_ = ahead_.load()));
    }

private:
    std::string file_;
    std::int64_t kept_ = 0;
    std::atomic<std::int64_t> ahead_ = 0;
};
