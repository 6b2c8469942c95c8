#include "online/backend/BaseRequest.h"

#include "engine/base/MainThread.h"
#include "engine/base/Text.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/RequestRun.h"
#include "plugins/internet/Online.h"

std::string OBException::Message() const {
    return fmt::format("OBException(code: {}, err_str: {}, err_msg: {})", err_code, err_str, err_msg);
}

double BaseRequest::RequestSize = 0, BaseRequest::ResponseSize = 0;

void BaseRequest::AddField(std::string_view name, std::string_view value) { fields_.emplace_back(name, value); }
void BaseRequest::SetPart(std::string_view name, std::string_view value) {
    path_ = engine::Replace(path_, "{" + std::string(name) + "}", Http::EscapePart(value));
}

void BaseRequest::Execute(Answered answered, Unanswered failed) const {
    if (!OBManager::instance || !Online())
        return MainThread::Post([failed, path = path_] {
            failed({OBException::NoNetwork, "E_NO_NETWORK", "No network connection available.", nullptr, path});
        });
    const TCPSettings& settings = OBManager::instance->connectionSettings;
    bool isOwn = address.empty();
    engine::HttpFields fields = fields_;
    if (isOwn) fields.emplace_back("secret_key", OBManager::instance->secret_key);
    RequestRun::Begin({type_, path_,
                       isOwn ? OBManager::BaseURL() + "/" + OBManager::instance->app_id + "/" + path_ : address,
                       json.empty() ? Http::EncodeForm(fields) : json, !json.empty(),
                       std::max(retry_count > 0 ? retry_count : settings.retryCount, 1),
                       std::max(connect_timeout > 0 ? connect_timeout : settings.connectTimeout, 1),
                       std::move(answered), std::move(failed), id});
}
