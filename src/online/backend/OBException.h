#pragma once
#include <memory>
#include <string>

namespace engine {
class Json;
}

// Why a call to the service failed. Not thrown: the answer carries it.
struct OBException {
    // Found by this side; the service has codes of its own. Unreadable: an answer came, but not to what was asked.
    static constexpr int NoNetwork = -10, ServerError = -20, Unreadable = -21, SignedOut = -30, Nobody = -31;
    static constexpr int Full = -4;  // the service's own: it can't write anything down until there is room again

    int err_code = 0;
    std::string err_str;  // the code as a word, such as "E_NO_PROFILE": also where this side has found the error
    std::string err_msg;  // what a person reads
    std::shared_ptr<const engine::Json> extra_data;  // none when the answer gave none
    std::string path;                                // of the call that failed, without its fields
    bool isMaintenance = false;                      // nothing is answered for some time

    // The service itself hasn't refused: what was asked for may have happened.
    bool IsLost() const {
        return isMaintenance || err_code == NoNetwork || err_code == ServerError || err_code == Unreadable ||
               err_code == SignedOut || err_code == Nobody || err_code == Full;
    }
    std::string Message() const;
};
