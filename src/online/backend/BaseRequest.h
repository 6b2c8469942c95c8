#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/net/Http.h"
#include "online/backend/ServiceCall.h"

struct OBException;
namespace engine {
class Json;
}

// One call to the service: what it asks for, and what happens with the answer. It is sent again when an attempt fails,
// brings what nobody can read or keeps silent too long, always under the same id, by which the service knows a repeat;
// the first good answer counts, however late. Each call ends in exactly one way: answered, refused, or with an error of
// the connection.
struct BaseRequest {
    using Answered = std::function<void(const engine::Json& reply)>;
    using Unanswered = std::function<void(const OBException&)>;

    REQ_TYPE type;
    std::string path;
    engine::HttpFields fields;  // a name may come several times
    std::string id;       // by which the service knows a repeat, even of an earlier run of the game; none: a new one
    int retry_count = 0;  // attempts, at most; 0: as the manager says
    int connect_timeout = 0;  // seconds until the next attempt starts beside the silent one; 0: as the manager says
    std::string address;      // of another service, which isn't told the key; none: the game's own
    std::string json;         // sent there in place of the fields

    void SetPart(std::string_view name, std::string_view value);  // "{name}" in the path; it can't lead elsewhere
    // One of the two is called, in a later frame.
    void Execute(Answered answered, Unanswered failed) const;

    static double RequestSize, ResponseSize;  // kilobytes sent and received by all calls, repeats included
    static void Reset() { RequestSize = ResponseSize = 0; }
};
