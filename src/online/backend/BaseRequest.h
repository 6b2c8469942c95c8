#pragma once
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/net/Http.h"
#include "online/backend/ServiceCall.h"

struct OBException;
namespace engine {
class Json;
}

// One call to the service: what it asks for, and what happens with the answer. It is sent again when an attempt fails
// or keeps silent too long, always under the same id, by which the service knows a repeat; the first good answer
// counts, however late. Each call ends in exactly one way: answered, refused, or with an error of the connection.
class BaseRequest {
public:
    using Answered = std::function<void(const engine::Json& reply)>;  // may throw when the reply lacks something
    using Failed = Event<const OBException&, const std::string& /*tag*/>;
    using Unanswered = std::function<void(const OBException&)>;

    // The values fill "{}" in the path, each escaped, so that none can lead elsewhere.
    BaseRequest(REQ_TYPE type, std::string_view path, std::initializer_list<std::string_view> values, std::string tag);

    void SetPart(std::string_view name, std::string_view value);           // "{name}" in the path
    BaseRequest& AddField(std::string_view name, std::string_view value);  // a name may come several times
    std::string id;       // by which the service knows a repeat, even of an earlier run of the game; none: a new one
    int retry_count = 0;  // attempts, at most; 0: as the manager says
    int connect_timeout = 0;  // seconds until the next attempt starts beside the silent one; 0: as the manager says
    std::string address;      // of another service, which isn't told the key; none: the game's own
    std::string json;         // sent there in place of the fields

    static double RequestSize, ResponseSize;  // kilobytes sent and received by all calls, repeats included
    static void Reset() { RequestSize = ResponseSize = 0; }

    // Returns at once. A refusal raises `failed`; errors of the connection raise those of Events::OBManager.
    void Execute(Answered answered, const Failed& failed) const;
    // As above, but `failed` hears of errors of the connection, too.
    void Execute(Answered answered, Unanswered failed) const;
    const std::string& Path() const { return path_; }

private:
    void Execute(Answered answered, Unanswered refused, Unanswered broken) const;
    REQ_TYPE type_;
    std::string path_, tag_;
    engine::HttpFields fields_;
};
