#pragma once
#include <stdexcept>
#include <string>

#include "engine/base/Json.h"

// What a good answer must hold; without it the call counts as failed. Include it in sources only.
inline const Json& Need(const Json& reply, std::string_view name) {
    if (!reply.Has(name)) throw std::runtime_error("\"" + std::string(name) + "\" is missing");
    return reply[name];
}
inline const Json& NeedList(const Json& reply, std::string_view name) {
    if (!Need(reply, name).IsList()) throw std::runtime_error("\"" + std::string(name) + "\" is no list");
    return reply[name];
}
inline const Json& NeedObject(const Json& reply, std::string_view name) {
    if (!Need(reply, name).IsObject()) throw std::runtime_error("\"" + std::string(name) + "\" is no object");
    return reply[name];
}
