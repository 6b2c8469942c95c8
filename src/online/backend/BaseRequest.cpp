#include "online/backend/BaseRequest.h"

#include "engine/base/Text.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/RequestRun.h"
#include "plugins/internet/Online.h"

std::string OBException::Message() const {
    return fmt::format("OBException(code: {}, err_str: {}, err_msg: {})", err_code, err_str, err_msg);
}

double BaseRequest::RequestSize = 0, BaseRequest::ResponseSize = 0;

BaseRequest::BaseRequest(REQ_TYPE type, std::string_view path, std::initializer_list<std::string_view> values,
                         std::string tag)
    : type_(type), tag_(std::move(tag)) {
    for (auto value = values.begin(); !path.empty(); path.remove_prefix(1)) {
        if (!path.starts_with("{}")) path_ += path.front();
        else if (value != values.end()) path_ += Http::EscapePart(*value++), path.remove_prefix(1);
    }
}

BaseRequest& BaseRequest::AddField(std::string_view name, std::string_view value) {
    fields_.emplace_back(name, value);
    return *this;
}

void BaseRequest::SetPart(std::string_view name, std::string_view value) {
    path_ = engine::Replace(path_, "{" + std::string(name) + "}", Http::EscapePart(value));
}

void BaseRequest::Execute(Answered answered, const Failed& failed) const {
    Execute(std::move(answered), [&failed, tag = tag_](const OBException& error) { failed(error, tag); }, {});
}
void BaseRequest::Execute(Answered answered, Unanswered failed) const { Execute(std::move(answered), failed, failed); }

void BaseRequest::Execute(Answered answered, Unanswered refused, Unanswered broken) const {
    if (!OBManager::instance || !Online()) {
        OBException error{OBException::NoNetwork, "No network connection available.", "E_NO_NETWORK"};
        error.path = path_, error.changes = type_ == REQ_TYPE::HTTP_POST;
        Events::OBManager::OnNetworkError(error, tag_);
        if (broken) broken(error);
        return;
    }
    const TCPSettings& settings = OBManager::instance->connectionSettings;
    bool isOwn = address.empty();
    engine::HttpFields fields = fields_;
    if (isOwn) fields.emplace_back("secret_key", OBManager::instance->secret_key);
    RequestRun::Begin({type_, path_,
                       isOwn ? OBManager::BaseURL() + "/" + OBManager::instance->app_id + "/" + path_ : address,
                       json.empty() ? Http::EncodeForm(fields) : json, !json.empty(), tag_,
                       std::max(retry_count > 0 ? retry_count : settings.retryCount, 1),
                       std::max(connect_timeout > 0 ? connect_timeout : settings.connectTimeout, 1),
                       std::move(answered), std::move(refused), std::move(broken), id});
}
