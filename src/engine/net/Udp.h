#pragma once
#include <string>
#include <string_view>

#include "engine/base/Result.h"

namespace engine::Udp {

// Sends one datagram and waits for one answer. Call this only on other threads than the main one.
Result<std::string> Ask(const std::string& host, int port, std::string_view question, double seconds);

}  // namespace engine::Udp

namespace Udp = engine::Udp;
