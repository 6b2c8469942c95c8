#pragma once
#include <memory>
#include <string>

#include "engine/base/JsonForward.h"

// Why a call to the service failed. It isn't thrown: the answer carries it.
struct OBException {
    // Errors that the game finds itself; the service has codes of its own. `Unreadable`: the answer can't be read, or
    // doesn't fit the question. `Nobody`: the call wasn't sent, or named the player by a former name.
    static constexpr int NoNetwork = -10, ServerError = -20, Unreadable = -21, SignedOut = -30, Nobody = -31;
    static constexpr int Full = -4;  // the service's storage is full, so it can't save anything

    int err_code = 0;
    std::string err_str;  // the code as a word, such as "E_NO_PROFILE"
    std::string err_msg;
    // Details from the service, or how the first attempt failed. May be null.
    std::shared_ptr<const engine::Json> extra_data;
    std::string path;
    bool isMaintenance = false;

    // True if the call may have worked, or may work if it is sent again.
    bool IsLost() const {
        return isMaintenance || err_code == NoNetwork || err_code == ServerError || err_code == Unreadable ||
               err_code == SignedOut || err_code == Nobody || err_code == Full;
    }
    std::string Message() const;
};
