#pragma once
#include <string>
#include <string_view>

#include "engine/base/Result.h"

namespace engine::Udp {

// Sends a datagram and waits for the answer.
Result<std::string> Ask(const std::string& host, int port, std::string_view question, double seconds);

}  // namespace engine::Udp

namespace Udp = engine::Udp;
