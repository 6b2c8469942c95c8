#pragma once
#include <memory>
#include <string>

namespace engine {
class Json;
}

// Why a call to the service failed. Not thrown: failure events carry it.
struct OBException {
    static constexpr int NoNetwork = -10, ServerError = -20;  // found by this side; the service has codes of its own

    int err_code = 0;
    std::string err_str;  // the code as a word, such as "E_NO_PROFILE"; what happened, when this side found it
    std::string err_msg;
    std::shared_ptr<const engine::Json> extra_data;  // none when the answer gave none
    std::string path;                                // of the call that failed, without its fields
    bool changes = false;                            // that call was to change something
    std::string error_output;                        // what came in place of an answer

    std::string Message() const;
    std::string ToString() const { return Message(); }
};
