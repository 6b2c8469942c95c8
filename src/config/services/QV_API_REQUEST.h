#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {
class Json;
class Component;
}  // namespace engine

ENUM(QV_API, NONE, PARTICIPATE, UPDATE_PARTICIPATION, GET_PARTICIPATION_INFO, GET_MATCH_MAKE_INFO, MAX)

// Why a call gave no data.
class QV_API_Exception {
public:
    int err_code = 0;
    std::string err_str, err_msg;  // the first is what the player is shown
    QV_API api = QV_API::NONE;
    std::string tag;

    bool IsNetworkError() const { return err_code == -10; }
    bool IsServerError() const { return err_code == -20; }
    std::string ToString() const;
    static QV_API_Exception GetException_ServerError(QV_API api, const std::string& tag);
    static QV_API_Exception GetException_NetworkError(QV_API api, const std::string& tag);
};

// One call of the makers' JSON services. All answers come to the two events, with the call and the caller's tag.
class QV_API_REQUEST {
public:
    static engine::Event<const engine::Json&, QV_API, const std::string&> OnSuccessResponse;
    static engine::Event<const QV_API_Exception&, QV_API, const std::string&> OnFailureResponse;

    // With a body it is sent as a POST. Nothing is told once the owner is gone.
    QV_API_REQUEST(engine::Component* owner, std::string url, std::string postData, QV_API api, std::string tag);
    void Execute();  // once; further ones do nothing
    bool IsBusy() const { return busy_; }

private:
    static void ParseResponse(const std::string& output, QV_API api, const std::string& tag);
    engine::Component* owner_;
    std::weak_ptr<const void> alive_;
    std::string url_, postData_, tag_;
    QV_API api_;
    bool busy_ = false;
};
