#include "online/backend/BaseRequest.h"

#include "engine/base/MainThread.h"
#include "engine/base/Text.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/RequestRun.h"
#include "platform/internet/Online.h"

std::string OBException::Message() const {
    return fmt::format("OBException(code: {}, err_str: {}, err_msg: {})", err_code, err_str, err_msg);
}

double BaseRequest::RequestSize = 0, BaseRequest::ResponseSize = 0;

void BaseRequest::SetPart(std::string_view name, std::string_view value) {
    path = engine::Replace(path, "{" + std::string(name) + "}", Http::EscapePart(value));
}

void BaseRequest::Execute(Answered answered, Unanswered failed) const {
    if (OBManager::instance && Online()) return RequestRun::Begin(*this, std::move(answered), std::move(failed));
    MainThread::Post([failed, path = path] {
        failed({OBException::NoNetwork, "E_NO_NETWORK", "No network connection available.", nullptr, path});
    });
}
