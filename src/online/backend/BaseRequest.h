#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/JsonForward.h"
#include "engine/net/Http.h"
#include "online/backend/ServiceCall.h"

struct OBException;

// One call to the service. It is sent again if an attempt fails, brings an unreadable answer or stays without an answer
// too long.
struct BaseRequest {
    using Answered = std::function<void(const engine::Json& reply)>;
    using Unanswered = std::function<void(const OBException&)>;

    REQ_TYPE type;
    std::string path;
    engine::HttpFields fields;  // a name may come several times
    // The service recognises a repeated call by its id, even from an earlier run of the game. If empty, the call gets a
    // new one.
    std::string id;
    int retry_count = 0;  // largest number of attempts; 0: `OBManager::connectionSettings` decides
    // Seconds without an answer until another attempt starts in parallel; 0: `OBManager::connectionSettings` decides.
    int connect_timeout = 0;
    std::string address;  // of another service, which doesn't get the secret key; empty: the game's own service
    std::string json;     // sent to `address` in place of the fields

    // Fills in "{name}" in the path. Escapes the value, so that a "/" in it can't lead to another path.
    void SetPart(std::string_view name, std::string_view value);
    void Execute(Answered answered, Unanswered failed) const;

    static double RequestSize, ResponseSize;  // kilobytes sent and received by all calls, including repeated attempts
    static void Reset() { RequestSize = ResponseSize = 0; }
};
